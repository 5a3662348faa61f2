import { citeEntry, type Source } from '../../common/cite'
import type { ExportVolume } from '../../common/export'
import { el } from '../page/elements'
import { drawRuns, newSheetIn, overflows, PLAIN } from '../pour'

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

export function titleLeaf(stack: HTMLElement, { title = '', subtitle, author }: ExportVolume): void {
  const leaf = newSheetIn(stack).parentElement!
  leaf.classList.add('titlepage')
  const set = el('div', 'titleset')
  set.append(el('div', 'booktitle', title))
  if (subtitle) set.append(el('div', 'booksub', subtitle))
  if (author) set.append(el('div', 'bookauthor', author))
  leaf.replaceChildren(set)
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

type Kind = 'contents' | 'bibliography'

/** Appends a leaf of a list and answers its body; only the first one wears the list's name. */
function leafOn(stack: HTMLElement, kind: Kind, word?: string): HTMLElement {
  const leaf = el('div', `sheet ${kind}`)
  const body = el('div', 'sheet-body')
  leaf.append(body)
  if (word !== undefined) {
    const head = el('div', 'chead')
    head.append(el('div', 'ctitle', word))
    leaf.prepend(head)
    markInto(leaf, word)
  }
  stack.append(leaf)
  return body
}

/** Lays rows into a box, and what has no room on its sheet onto further leaves. A row too tall for any leaf stands alone on one. */
function layRows(stack: HTMLElement, kind: Kind, rows: readonly HTMLElement[], box: HTMLElement): void {
  let body = box.closest<HTMLElement>('.sheet-body')!
  for (const row of rows) {
    box.append(row)
    if (!row.previousElementSibling || !overflows(body)) continue
    box = body = leafOn(stack, kind)
    box.append(row)
  }
}

/** Appends the contents or a list of figures or tables, and answers its leaves. */
export function listLeaves(stack: HTMLElement, word: string, rows: readonly HTMLElement[]): HTMLElement[] {
  const before = stack.childElementCount
  layRows(stack, 'contents', rows, leafOn(stack, 'contents', word))
  return (Array.from(stack.children) as HTMLElement[]).slice(before)
}

/** Ends the book with its sources: on leaves of their own, or from under the last line of the text on. */
export function bibliography(stack: HTMLElement, sources: readonly Source[], style: unknown, word: string, ownPage: boolean): void {
  const rows = sources.map(source => {
    const row = el('p', 'bibrow')
    drawRuns(row, [{ t: citeEntry(source, style) }], PLAIN)
    return row
  })
  if (ownPage) return layRows(stack, 'bibliography', rows, leafOn(stack, 'bibliography', word))
  const last = stack.lastElementChild!.querySelector('.sheet-body')!
  const flow = el('div', 'bibflow')
  flow.append(el('p', 'bibhead heading form-h1', word), rows[0])
  markInto(flow, word)
  last.append(flow)
  // Its name never stays behind alone.
  if (overflows(last)) leafOn(stack, 'bibliography').append(flow)
  layRows(stack, 'bibliography', rows.slice(1), flow)
}
