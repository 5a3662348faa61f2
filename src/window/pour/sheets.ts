// A sheet is one page of the volume's paper in a stack. What is hung onto it stands before its body, never behind: the
// desk reads a sheet's children in their order.
import { headLines as linesOf, type HeadChapter, type HeadLine, type HeadVolume } from '../../common/pour'
import { t } from '../page/texts'
import { el } from '../page/elements'
import { shrink } from './breaks'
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
  folioInto(sheet, number, drawing.romanTo)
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

/** The shape of a sheet's page figure by its place in the stack; the first behind the Roman ones counts from 1 again. */
function folioInto(sheet: Element, position: number, romanTo: number): void {
  sheet.classList.toggle('roman', position < romanTo)
  sheet.classList.toggle('renum', romanTo > 0 && position === romanTo)
}

/** The same on every sheet that stands. */
export function foliosOver(stack: Element, romanTo: number): void {
  Array.from(stack.children).forEach((sheet, position) => folioInto(sheet, position, romanTo))
}

export const headLines = (chapter: HeadChapter, volume: HeadVolume): HeadLine[] => linesOf(chapter, volume, t)

/** Draws the head of a chapter over its first sheet, before that is filled: it takes room from the text. A longer one than the sheet has room for is set smaller. */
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
  shrink(head, head)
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
