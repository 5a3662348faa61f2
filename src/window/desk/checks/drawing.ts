import { isHollow } from '../../pour'
import { desk } from '../state'
import { boxesOf, boxLength, layerScale, numberAt, openingOf, PIECE, textsIn } from '../writing'
import './marks.css'

// Marks under drawn text. They lie in layers over the sheets that are scaled along with them, so a mark is measured on the
// screen and laid in the sheets' own units. Their thickness is the screen's, by the style sheet.

/** Where a stretch of text stands in one line, in pixels of the window. */
export interface Row { left: number; right: number; top: number; bottom: number }

const measured = document.createRange()

/** The lines that a stretch of a drawn box stands in. */
export function rowsOf(box: HTMLElement, from: number, to: number): Row[] {
  const rows: Row[] = []
  let behind = 0
  // The browser says that an opening letter stands above its paragraph; the rest of the word is marked.
  from = Math.max(from, openingOf(box))
  for (const text of textsIn(box)) {
    if (isHollow(text)) continue
    const at = behind
    behind += text.length
    if (behind <= from) continue
    if (at >= to) break
    measured.setStart(text, Math.max(from - at, 0))
    measured.setEnd(text, Math.min(to - at, text.length))
    for (const { left, right, top, bottom } of measured.getClientRects()) if (right > left) addRow(rows, { left, right, top, bottom })
  }
  return rows
}

/** Letters of two formats in one line get one mark. */
function addRow(rows: Row[], row: Row): void {
  const last = rows.at(-1)
  const middle = (row.top + row.bottom) / 2
  if (!last || middle >= last.bottom || middle <= last.top) rows.push(row)
  else Object.assign(last, { left: Math.min(last.left, row.left), right: Math.max(last.right, row.right), top: Math.min(last.top, row.top), bottom: Math.max(last.bottom, row.bottom) })
}

/** How far a mark lies above the lower edge of its letters' box, as a share of the box. */
const SIT = 0.1
/** Half a wave, in pixels of the screen, and how far its control point rises as a share of it. */
const WAVE = 3
const RISE = 0.5

/** How a row is marked: as a path in units of the layer, from a place `left` `foot` for so many units on. */
type Pen = (left: number, foot: number, width: number, scale: number) => string

/** Whole waves only, so that it ends where the word does. */
export const wave: Pen = (left, foot, width, scale) => {
  const pairs = Math.max(1, Math.round(width * scale / (2 * WAVE)))
  const step = width / pairs / 2
  const half = (rise: number) => `q${(step / 2).toFixed(2)} ${rise.toFixed(2)} ${step.toFixed(2)} 0`
  return `M${left.toFixed(2)} ${foot.toFixed(2)}${(half(-step * RISE) + half(step * RISE)).repeat(pairs)}`
}
export const line: Pen = (left, foot, width) => `M${left.toFixed(2)} ${foot.toFixed(2)}h${width.toFixed(2)}`

const SVG = 'http://www.w3.org/2000/svg'

/**
 * So many marks are one shape. A passage in a language the volume does not speak has thousands, and the next keystroke takes
 * them all away; a shape over many sheets would be painted whole for each.
 */
const TOGETHER = 40

/** The marks of rows that were measured just now. They hold wherever the desk rolls on to, which the rows do not. */
export function marksOf(rows: readonly Row[], pen: Pen): string[] {
  if (!rows.length) return []
  const scale = layerScale()
  const origin = desk.half.caretLayer.getBoundingClientRect()
  return rows.map(({ left, right, top, bottom }) =>
    pen((left - origin.left) / scale, (bottom - origin.top - SIT * (bottom - top)) / scale, (right - left) / scale, scale))
}

/** Draws marks into a layer of the half in force, beside what it holds. */
export function drawMarks(layer: HTMLElement, marks: readonly string[]): void {
  if (!marks.length) return
  const surface = layer.firstElementChild ?? layer.appendChild(document.createElementNS(SVG, 'svg'))
  for (let from = 0; from < marks.length; from += TOGETHER) {
    const shape = document.createElementNS(SVG, 'path')
    shape.setAttribute('d', marks.slice(from, from + TOGETHER).join(''))
    surface.append(shape)
  }
}

/** Every keystroke wipes, and mostly there is nothing left to take away. */
export function wipe(layer: HTMLElement): void {
  if (layer.firstChild) layer.replaceChildren()
}

/** Where in a paragraph something was found. */
export interface Stretch { at: number; length: number }

/** The drawn pieces of all paragraphs, or of one. */
export const drawnPieces = (index?: number): HTMLElement[] =>
  [...desk.view.stack.querySelectorAll<HTMLElement>(index === undefined ? PIECE : `p[data-block="${index}"]`)]

/** Draws a line into a layer under what `foundIn` knows of the paragraphs that these pieces belong to. */
export function drawFindings(layer: HTMLElement, pieces: readonly HTMLElement[], foundIn: (index: number) => readonly Stretch[]): void {
  const known = new Map<string, readonly Stretch[]>()
  const rows = pieces.flatMap(piece => {
    const { block = '' } = piece.dataset
    const found = known.get(block) ?? foundIn(Number(block))
    known.set(block, found)
    return found.length ? boxesOf(piece).flatMap(box => rowsIn(box, found)) : []
  })
  drawMarks(layer, marksOf(rows, line))
}

/** A finding may go on in the next piece of its paragraph, on another sheet. */
function rowsIn(box: HTMLElement, found: readonly Stretch[]): Row[] {
  const start = numberAt(box)
  const length = boxLength(box)
  return found.flatMap(({ at, length: long }) => at < start + length && start < at + long ? rowsOf(box, Math.max(at - start, 0), Math.min(at + long - start, length)) : [])
}
