// A sheet is one page of the volume's paper in a stack. What is hung onto it stands before its body, never behind: the
// desk reads a sheet's children in their order.
import { roman } from '../../common/editor'
import { headLines as linesOf, type HeadChapter, type HeadLine, type HeadVolume } from '../../common/pour'
import { t } from '../page/texts'
import { el } from '../page/elements'
import { isWide, shrink } from './breaks'
import { PLAIN, type Drawing } from './drawing'
import { findSource } from './pictures'

/** The paper a sheet was last given; it may still be on its way. */
const papers = new WeakMap<HTMLElement, string | undefined>()

/** Appends a sheet to a stack and answers its body; without a drawing it is one of no chapter. */
export function newSheetIn(stack: Element, drawing: Drawing = PLAIN): HTMLElement {
  const sheet = el('div', 'sheet')
  const body = el('div', 'sheet-body')
  const number = stack.childElementCount
  sheet.dataset.page = String(number)
  sheet.append(body)
  paperInto(sheet, drawing)
  folioInto(sheet, number, folios.get(stack))
  stack.append(sheet)
  return body
}

/** Lays a paper picture under one sheet or under a whole stack, or takes it away. */
export function textureInto(node: HTMLElement, url: string | null | undefined): void {
  node.classList.toggle('papered', Boolean(url))
  if (url) node.style.setProperty('--paper', `url("${url}")`)
  else node.style.removeProperty('--paper')
}

/** Lays the paper of a single sheet under it. */
export function paperInto(sheet: HTMLElement, { paperOf, imageHome }: Drawing): void {
  const name = paperOf.get(Number(sheet.dataset.page))
  papers.set(sheet, name)
  findSource(name, imageHome, source => { if (papers.get(sheet) === name) textureInto(sheet, source) })
}

/** How a stack counts its sheets: so many of the book stand before it, and so many of its own lead with Roman figures. */
interface Folios { before?: number; romanTo?: number }
const folios = new WeakMap<Element, Folios>()

/**
 * The page figure of a sheet by its place in the stack; the first behind the Roman ones counts from 1 again. It is written here:
 * with a counter of the style sheet, each new sheet would have the whole page counted.
 */
function folioInto(sheet: HTMLElement, position: number, { before = 0, romanTo = 0 }: Folios = {}): boolean {
  const place = before + position + 1
  const folio = position < romanTo ? roman(place).toLowerCase() : String(romanTo ? position - romanTo + 1 : place)
  if (sheet.dataset.folio === folio) return false
  sheet.dataset.folio = folio
  return true
}

/**
 * Writes the page figures of the sheets that stand, and of those to come; as they were counted before, where nothing else is said.
 * Ends after so many that had another one, and answers how many had.
 */
export function foliosOver(stack: Element, counted = folios.get(stack), most = Infinity): number {
  if (counted) folios.set(stack, counted)
  let written = 0
  for (let position = 0; position < stack.childElementCount && written < most; position++) {
    if (folioInto(stack.children[position] as HTMLElement, position, counted)) written++
  }
  return written
}

export const headLines = (chapter: HeadChapter, volume: HeadVolume): HeadLine[] => linesOf(chapter, volume, t)

/** Sets a head that stands on its sheet as small as it takes: no word of it is broken, and it leaves the sheet for none of them. */
export function fitHead(head: HTMLElement): void {
  head.classList.add('whole')
  for (const line of head.children) shrink(line as HTMLElement, line, isWide)
  shrink(head, head)
}

/** Draws the head of a chapter over its first sheet, before that is filled: it takes room from the text. */
export function headInto(sheet: HTMLElement, chapter: HeadChapter, volume: HeadVolume): HTMLElement | null {
  const lines = headLines(chapter, volume)
  if (!lines.length) return null
  const head = el('div', 'chead')
  head.contentEditable = 'false'
  for (const { kind, text } of lines) {
    const line = el('div', kind === 'count' ? 'ccount' : 'ctitle')
    line.append(text)
    head.append(line)
  }
  sheet.prepend(head)
  fitHead(head)
  return head
}

/**
 * Draws the running head of a sheet, or takes it away; `both` names the book on a left-hand page and the chapter on a
 * right-hand one. One that stands is written anew: a head that comes or goes has the whole stack laid out.
 */
export function runheadInto(sheet: HTMLElement, position: unknown, chapter: string, book: string, verso: boolean): HTMLElement | null {
  const text = position === 'chapter' ? chapter : position === 'book' ? book : position === 'both' ? (verso ? book : chapter) : ''
  const old = sheet.querySelector<HTMLElement>(':scope > .runhead')
  if (!text) {
    old?.remove()
    return null
  }
  const head = old ?? el('div', 'runhead')
  if (head.textContent !== text) head.replaceChildren(text)
  if (old) return head
  head.contentEditable = 'false'
  sheet.prepend(head)
  return head
}
