// A sheet is one page of the volume's paper in a stack. What is hung onto it stands before its body, never behind: the
// desk reads a sheet's children in their order.
import type { Texture } from '../../common/editor'
import { headLines as linesOf, type HeadChapter, type HeadLine, type HeadVolume } from '../../common/pour'
import { t } from '../page/texts'
import { el } from '../page/elements'
import { findSource } from './pictures'

/** The paper picture of single sheets by their number in the stack. */
const paperOf = new Map<number, string>()
/** The paper a sheet was last given; it may still be on its way. */
const papers = new WeakMap<HTMLElement, string | undefined>()
/** How many leading sheets carry Roman figures; endless where the whole stack stands before the turn. */
let romanTo = 0

/** Appends a sheet to a stack and answers its body. */
export function newSheetIn(stack: Element): HTMLElement {
  const sheet = el('div', 'sheet')
  const body = el('div', 'sheet-body')
  const number = stack.childElementCount
  sheet.dataset.page = String(number)
  sheet.append(body)
  paperInto(sheet)
  folioInto(sheet, number)
  stack.append(sheet)
  return body
}

/** Lays a paper picture under one sheet or under a whole stack, or takes it away. */
export function textureInto(node: HTMLElement, url: string | null | undefined): void {
  node.classList.toggle('papered', Boolean(url))
  if (url) node.style.setProperty('--paper', `url("${url}")`)
  else node.style.removeProperty('--paper')
}

/** Puts a chapter's own papers in force, and lays them at once where its sheets stand. */
export function papersFrom(textures: readonly Texture[] | null | undefined, stack?: Element | null): void {
  paperOf.clear()
  papersAdd(textures, 0)
  if (stack) for (const sheet of sheetsOf(stack)) paperInto(sheet)
}

/** Adds the papers of a chapter whose first written sheet is number `base` of the stack. */
export function papersAdd(textures: readonly Texture[] | null | undefined, base: number): void {
  for (const { page, image } of textures ?? []) paperOf.set(base + page, image)
}

/** Drops the papers from a sheet on: a chapter may have named sheets that it no longer fills. */
export function papersCut(count: number): void {
  for (const page of [...paperOf.keys()]) if (page >= count) paperOf.delete(page)
}

export function paperInto(sheet: HTMLElement): void {
  const name = paperOf.get(Number(sheet.dataset.page))
  papers.set(sheet, name)
  findSource(name, source => { if (papers.get(sheet) === name) textureInto(sheet, source) })
}

export function foliosFrom(count: number): void {
  romanTo = count > 0 ? count : 0
}

/** The shape of a sheet's page figure by its place in the stack; the first behind the Roman ones counts from 1 again. */
export function folioInto(sheet: Element, position: number): void {
  sheet.classList.toggle('roman', position < romanTo)
  sheet.classList.toggle('renum', romanTo > 0 && position === romanTo)
}

export function foliosOver(stack: Element): void {
  sheetsOf(stack).forEach(folioInto)
}

const sheetsOf = (stack: Element) => Array.from(stack.children) as HTMLElement[]

export const headLines = (chapter: HeadChapter, volume: HeadVolume): HeadLine[] => linesOf(chapter, volume, t)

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
