import { typesetInto, type TypesetValues } from '../../../common/typeset'
import { CUSTOM, FORMAT_MM, PAGE_FORMATS, pageMm, type Millimetres } from '../../../common/volume'
import type { VolumeKind } from '../../../common/records'
import { el, faceOf } from '../../page'
import type { Values } from './values'
import '../../pour'
import './paper.css'

// The sample sheet: a page of the volume's paper, set by the values the dialog holds through the same call that sets the
// desk's sheets, and made smaller. The text on it is always the example, never the author's.

/** The room a sheet has, in pixels. The tallest format of a kind fills the height, and every other stands really smaller. */
const SIDE_HIGH = 418
const SIDE_WIDE = 320
/** How much of the type area the text fills, so that the chapter reads on overleaf. */
const SHEET_FILL = 0.75
/** The space behind a sentence, with its closing quote. */
export const SENTENCE = /(?<=[.!?…]["“”»]?)\s+/
const PX_PER_MM = 96 / 25.4
const PX_PER_PT = 96 / 72
/** The character an anchor stands on. */
const ANCHOR = '\uFFFC'

/** A reference as the volume's citation style writes it, in a footnote where `foot` says so. */
export interface Reference { text: string; foot: boolean }

type Set = Partial<Pick<Values, 'kind' | 'typeset' | 'paragraphs' | 'chapterHead' | 'countStyle' | 'pageNumbers'>> & { wide?: number }

/** A sheet with its words on it, not yet in the page and not yet sized. */
export function bookPaper(set: Set, text: readonly string[], chapter: string, countWord: string, reference?: Reference | null): HTMLElement {
  const { kind, typeset, wide = 170, paragraphs = 'indent', chapterHead = 'title', countStyle = 'plain', pageNumbers = 'center' } = set
  const paper = el('div', 'bookpaper')
  typesetInto(paper, typeset, kind, wide, { own: { paragraphs, chapterHead, countStyle, pageNumbers } as Partial<TypesetValues>, face: faceOf })
  if (chapterHead !== 'none') {
    const head = paper.appendChild(el('div', 'paperhead'))
    if (chapterHead !== 'title') head.append(el('div', 'pnum', countWord))
    if (chapterHead !== 'count') head.append(el('div', 'ptitle', chapter))
  }
  paper.append(...text.map(paragraph => el('p', '', paragraph)))
  if (reference) citeOnto(paper, reference)
  return paper
}

/** Puts a reference behind the first sentence. Its note stands before the text, which the trim takes from the end. */
function citeOnto(paper: HTMLElement, { text, foot }: Reference): void {
  const first = paper.querySelector('p')
  if (!first) return
  if (!foot) {
    const mark = el('span', 'citemark', ANCHOR)
    mark.dataset.cite = text
    return markInto(first, mark)
  }
  markInto(first, footMark(1))
  const note = el('p', 'footline', text)
  note.dataset.num = '1'
  const box = el('div', 'footbox')
  box.append(note)
  first.before(box)
}

function footMark(num: number): HTMLElement {
  const mark = el('span', 'footmark', ANCHOR)
  mark.dataset.num = String(num)
  return mark
}

/** Hangs an anchor on the first sentence of a paragraph, or on its end where no sentence is seen to end before. */
export function markInto(paragraph: Element, mark: HTMLElement): void {
  const text = paragraph.firstChild
  const stop = text instanceof Text ? text.data.indexOf('. ') : -1
  if (stop < 0) paragraph.append(mark)
  else (text as Text).splitText(stop + 1).before(mark)
}

/** The tallest page the volume is measured against: that of its kind's formats, or its own where that is taller. */
function biggestOf(kind: VolumeKind, book: Partial<Values>): number {
  const fixed = PAGE_FORMATS[kind].filter(format => format !== CUSTOM) as (keyof typeof FORMAT_MM)[]
  return Math.max(...fixed.map(format => FORMAT_MM[format][1]), pageMm(book)[1])
}

/** The pixels a page takes in its room. One much wider than tall is held by the room's width. */
function paperPx(kind: VolumeKind, book: Partial<Values>): Millimetres {
  const [wide, high] = pageMm(book)
  const scale = Math.min(SIDE_HIGH / biggestOf(kind, book), SIDE_WIDE / wide)
  return [wide * scale, high * scale]
}

/** Sizes a sheet that stands in the page, and trims its text. */
export function dressPaper(paper: HTMLElement, book: Partial<Values>, kind: VolumeKind): void {
  const [width, height] = paperPx(kind, book)
  paper.style.width = `${width}px`
  paper.style.height = `${height}px`
  paper.style.setProperty('--paper-scale', String(height / pageMm(book)[1] / PX_PER_MM))
  const { fontSize } = getComputedStyle(paper)
  const points = parseFloat(paper.style.getPropertyValue('--book-size'))
  paper.style.setProperty('--type-scale', String(parseFloat(fontSize) / (points * PX_PER_PT)))
  paper.style.setProperty('--book-size', fontSize)
  const { paddingTop, paddingBottom } = getComputedStyle(paper)
  const [top, bottom] = [parseFloat(paddingTop), parseFloat(paddingBottom)]
  fillTo(paper, top + (height - top - bottom) * SHEET_FILL)
}

/** Takes sentences from the end of a sheet until its text ends so many pixels below its top edge. A trim is for good. */
function fillTo(paper: HTMLElement, target: number): void {
  const { top } = paper.getBoundingClientRect()
  const last = () => paper.lastElementChild
  const reach = () => (last()?.getBoundingClientRect().bottom ?? top) - top
  for (let step = 0; step < 400 && reach() > target; step++) {
    const paragraph = last()
    // Neither the head nor what carries an anchor is cut.
    if (paragraph?.tagName !== 'P' || paragraph.firstElementChild) return
    const sentences = paragraph.textContent!.split(SENTENCE)
    if (sentences.length > 1) paragraph.textContent = sentences.slice(0, -1).join(' ')
    else paragraph.remove()
  }
}
