import type { ExportVolume } from '../../common/export'
import { el } from '../page/elements'
import { bibliographyNode, fitHead, newSheetIn, overflows, partBibliography } from '../pour'

// The leaves of a book that hold no chapter: the title, the lists in front, and the sources at the end.

/**
 * Marks a place of the book with a heading that nobody sees. The outline of the PDF is made of these marks, and links jump
 * to those with an id.
 */
export function markInto(box: HTMLElement, title: string, id?: string): void {
  const mark = el('h1', 'bookmark', title)
  if (id !== undefined) mark.id = id
  box.prepend(mark)
}

/** The title, as large as its longest word and the leaf let it be. */
export function titleLeaf(stack: HTMLElement, { title = '', subtitle, author }: ExportVolume): void {
  const leaf = newSheetIn(stack).parentElement!
  leaf.classList.add('titlepage')
  const set = el('div', 'titleset')
  set.append(el('div', 'booktitle', title))
  if (subtitle) set.append(el('div', 'booksub', subtitle))
  if (author) set.append(el('div', 'bookauthor', author))
  leaf.replaceChildren(set)
  fitHead(set)
  markInto(leaf, title)
}

/** A row of a list in front: what stands on which sheet. */
export interface Row {
  /** The element it links to. */
  id: string
  title: string
  /** The number it wears. */
  mark?: string
  /** The level of a heading, from 1. */
  step?: number
  sheet: HTMLElement
}

export function rowNode({ id, title, mark, step }: Row, page: string): HTMLElement {
  const row = el('a', 'crow')
  row.href = `#${encodeURIComponent(id)}`
  const name = el('span', 'cname')
  if (mark) name.append(el('span', 'cmark', mark))
  name.append(title)
  row.append(name, el('span', 'cpage', page))
  if (step) row.dataset.step = String(step)
  return row
}

/** Appends a leaf of a list and answers its body; only the first one wears the list's name. */
function leafOn(stack: HTMLElement, word?: string): HTMLElement {
  const leaf = el('div', 'sheet contents')
  const body = el('div', 'sheet-body')
  leaf.append(body)
  stack.append(leaf)
  if (word !== undefined) {
    nameLeaf(leaf, word)
    markInto(leaf, word)
  }
  return body
}

function nameLeaf(leaf: HTMLElement, word: string): void {
  const head = el('div', 'chead')
  head.append(el('div', 'ctitle', word))
  leaf.prepend(head)
  fitHead(head)
}

const isNamed = (sheet: HTMLElement) => sheet.querySelector(':scope > .chead') !== null

/** The body of an empty document's sheet, without its empty lines. */
function bodyFor(opening: HTMLElement): HTMLElement {
  const body = opening.querySelector<HTMLElement>(':scope > .sheet-body')!
  body.replaceChildren()
  return body
}

/**
 * Appends the contents or a list of figures or tables, and answers its leaves; `opening` is the sheet that keeps its place. What has
 * no room on one leaf goes onto further ones, and a row too tall for any stands alone on one.
 */
export function listLeaves(stack: HTMLElement, word: string, rows: readonly HTMLElement[], opening: HTMLElement | null = null): HTMLElement[] {
  const before = stack.childElementCount
  if (opening) stack.append(opening)
  if (opening && !isNamed(opening)) nameLeaf(opening, word)
  let body = opening ? bodyFor(opening) : leafOn(stack, word)
  for (const row of rows) {
    body.append(row)
    if (!row.previousElementSibling || !overflows(body)) continue
    body = leafOn(stack)
    body.append(row)
  }
  return (Array.from(stack.children) as HTMLElement[]).slice(before)
}

/**
 * Lays the sources behind the last sheet that stands: on leaves of their own, from under its text on, or onto the sheet itself where
 * it keeps their place.
 */
export function bibliography(stack: HTMLElement, entries: readonly string[], word: string, on: 'leaf' | 'text' | 'place'): void {
  const last = stack.lastElementChild as HTMLElement
  const body = on === 'leaf' ? stack : on === 'place' ? bodyFor(last) : last.querySelector('.sheet-body')!
  const list = bibliographyNode(on === 'place' && isNamed(last) ? '' : word, entries, on === 'leaf')
  body.append(list)
  if (on !== 'place') markInto(list, word)
  partBibliography(stack, list)
}
