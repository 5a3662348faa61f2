// Where a paragraph may part between two sheets, and the largest piece of it that still fits. Every answer is
// measured on the drawn piece: a face, a size or a picture in the line simply makes fewer lines to the page.
import { ANCHOR, CELL, SOFT, colsOf, tableCells, type Block } from '../../common/editor'
import type { Drawing } from './drawing'
import { cutPiece, drawPiece, isText } from './lines'
import { isPlain } from './runs'

/** A piece of a paragraph as its line holds it at the moment. */
export interface Piece {
  line: HTMLElement
  drawing: Drawing
  block: Block
  /** The paragraph's whole text. */
  text: string
  start: number
  end: number
  /** Its lines are of one height, and nothing above it on the sheet hangs down into them. */
  calm?: boolean
  /** How many lines were drawn down to its cut and behind that, where the drawn ones told it. */
  rows?: [above: number, below: number]
}

const WHITE = '\\t-\\r \\u00A0\\u1680\\u2000-\\u200A\\u2029\\u202F\\u205F\\u3000\\uFEFF'
/** Where words part, and where the author ended a line: verses stay whole. */
const PARTS = new RegExp(`[${WHITE}]+|${SOFT}`, 'g')
const WHITE_REST = new RegExp(`^[${WHITE}${SOFT}]*$`)
// A line never breaks before these, so no page does: they keep "10 km" together.
const GLUE = '\u00A0\u2007\u202F\uFEFF'
/** Few lines hold as many characters, and none of any paper as many as these. */
const LINE_LIKELY = 200
const LINE_MOST = 1000

/** Whether what stands in a box is taller than the box. */
export function overflows(box: Element): boolean {
  return box.scrollHeight > box.clientHeight
}

/** Draws the piece up to another offset. */
export function show(piece: Piece, end: number): void {
  if (end === piece.end) return
  const draw = end < piece.end ? cutPiece : drawPiece
  draw(piece.line, piece.block, piece.start, end, piece.drawing)
  piece.end = end
}

/** The offsets from `start` on at which a page may part a text, up to `end`: in front of white space or a soft break. */
export function wordBreaks(text: string, start: number, end = text.length): number[] {
  const breaks: number[] = []
  PARTS.lastIndex = start
  for (let run = PARTS.exec(text); run && run.index < end; run = PARTS.exec(text)) {
    if (!GLUE.includes(run[0][0])) breaks.push(run.index)
  }
  return breaks
}

/** The offsets at which every row of a table but the first begins. */
export function rowEdges(text: string, cols: number): number[] {
  return tableCells(text).filter((_, index) => index > 0 && index % cols === 0).map(([from]) => from)
}

/** The first place behind an offset at which a paragraph may part, or its end. */
export function nextEdge({ block, text }: Pick<Piece, 'block' | 'text'>, from: number): number {
  if (block.form === 'table') return rowEdges(text, colsOf(block)).find(edge => edge > from) ?? text.length
  return isText(block) ? nextWord(text, from) : text.length
}

/** The first break between two words behind an offset, or the text's end. */
export function nextWord(text: string, from: number): number {
  PARTS.lastIndex = from
  for (let run = PARTS.exec(text); run; run = PARTS.exec(text)) {
    if (run.index > from && !GLUE.includes(run[0][0])) return run.index
  }
  return text.length
}

/**
 * The largest word break up to which the piece fits the box, or its start where not a word does. The line holds more
 * than fits when this is called, and the answer's piece when it comes back. `read` is called when the drawn lines have
 * been read and the trials begin.
 */
export function fits(piece: Piece, box: Element, read?: () => void): number {
  const breaks = wordBreaks(piece.text, piece.start, piece.end)
  if (breaks[0] === piece.start) breaks.shift()
  // In lines of one height the drawn ones tell the answer. Where they differ it is a guess to search from.
  const even = piece.block.runs.every(run => isPlain(run) || !(run.s || run.f || run.t === ANCHOR))
  const [guess, rows] = standing(piece, box, breaks)
  // The page breaks the last word of a text only where it must: one about as long as a line may take one more when the text ends with it.
  const word = breaks[guess - 1] - (breaks[guess - 2] ?? piece.start)
  const short = rows && word * (rows[0] + rows[1]) < 0.7 * (piece.end - piece.start)
  read?.()
  if (piece.calm && short) {
    show(piece, breaks[guess - 1])
    piece.rows = rows
    return breaks[guess - 1]
  }
  return largest(piece, box, breaks, guess, even ? guess : breaks.length)
}

/** The same for a table, which parts between two rows only. */
export function tableCut(piece: Piece, box: Element, read?: () => void): number {
  const edges = rowEdges(piece.text, colsOf(piece.block)).filter(edge => edge > piece.start)
  const limit = box.getBoundingClientRect().bottom + 0.4
  const rows = Array.from(piece.line.querySelectorAll('.fore')).slice(1)
  const over = rows.findIndex(cell => cell.getBoundingClientRect().top > limit)
  const standing = over < 0 ? rows.length : over
  read?.()
  return largest(piece, box, edges, standing, standing)
}

/**
 * The same where no sheet has room for the smallest piece: the row of a table parts between the words in its cells, and
 * a word parts anywhere. Answers the start only where not a single sign fits.
 */
export function partFits(piece: Piece, box: Element): number {
  const { block, text, start } = piece
  const edge = Math.min(piece.end, nextEdge(piece, start))
  // A picture, or a line without a word.
  if (edge === start) return start
  const crossing = block.form === 'table' ? crossingIn(piece, box) : null
  const guess = (edges: readonly number[]) => edges.findLastIndex(edge => edge <= crossing!) + 1
  if (crossing !== null) {
    const words = wordBreaks(text, start + 1, edge)
    const cut = largest(piece, box, words, guess(words), words.length)
    if (cut > start) return cut
  }
  // What is one sign to the reader may be several characters.
  const signs = Array.from(new Intl.Segmenter().segment(text.slice(start, edge)), ({ index }) => start + index)
    .filter(at => at > start && text[at] !== CELL)
  return largest(piece, box, signs, crossing === null ? standing(piece, box, signs)[0] : guess(signs), signs.length)
}

/**
 * About where the drawn row of a table crosses the foot of a box, its end where it does not. Each of its cells begins at the top
 * again, and the first that is too tall counts.
 */
function crossingIn({ line, text, start, end }: Piece, box: Element): number {
  const texts = textsIn(line).filter(({ length }) => length)
  const footOf = (drawn: Text, at = drawn.length - 1) => boxAt([drawn], at)!.bottom
  // What a cell has below its last line goes with it.
  const limit = footOfBox(box as HTMLElement).foot - line.getBoundingClientRect().bottom + Math.max(...texts.map(drawn => footOf(drawn)))
  let from = start
  for (const drawn of texts) {
    while (text[from] === CELL) from++
    if (footOf(drawn) > limit) {
      let low = 0
      for (let high = drawn.length - 1; low < high;) {
        const at = (low + high) >> 1
        if (footOf(drawn, at) > limit) high = at
        else low = at + 1
      }
      return from + low
    }
    from += drawn.length
  }
  return end
}

/** Whether a word in a box is wider than the box, where none may be broken. */
export const isWide = (box: Element): boolean => box.scrollWidth > box.clientWidth

/** Sets what no room could hold as small as it takes to stand in a box. */
export function shrink(node: HTMLElement, box: Element, over = overflows): void {
  for (let zoom = 0.9; over(box) && zoom > 0.02; zoom *= 0.9) node.style.zoom = String(zoom)
}

/** Searches outwards from a guess; both numbers count edges, and more than `high` of them do not fit. */
function largest(piece: Piece, box: Element, edges: readonly number[], guess: number, high: number): number {
  let low = 0
  let next = Math.min(guess, high) || 1
  for (let step = 1; low < high; step *= 2) {
    show(piece, edges[next - 1])
    if (overflows(box)) high = next - 1
    else low = next
    next = low === next ? Math.min(high, next + step) : Math.max(low + 1, next - step)
  }
  if (!low) return piece.start
  show(piece, edges[low - 1])
  return edges[low - 1]
}

/**
 * The foot of a box (neither a sheet's body nor a foot box has a border), and what a pixel of the sheet measures on the screen:
 * the desk shows it through a scale, by which no page may break elsewhere.
 */
export function footOfBox(box: HTMLElement): { foot: number; pixel: number } {
  const { bottom, width } = box.getBoundingClientRect()
  return { foot: bottom, pixel: width / box.offsetWidth || 1 }
}

/**
 * How many of the breaks end in a line that still stands within the box, as the piece is drawn now. Where the last of these
 * lines is wholly within it, also how many lines of one height stand down to it and behind it.
 */
function standing(piece: Piece, box: Element, breaks: readonly number[]): [count: number, rows: [above: number, below: number] | null] {
  const { line, start, end } = piece
  const texts = textsIn(line)
  const { top, bottom } = line.getBoundingClientRect()
  const { foot, pixel } = footOfBox(box as HTMLElement)
  const last = boxAt(texts, end - start - 1)
  const slack = 0.5 * pixel
  const limit = (last?.top ?? Infinity) - (bottom - foot) + slack
  // Lines are about equally full, so the last that stands ends near its share of the text.
  const [low, lowest] = reaching(texts, breaks, start, limit, Math.floor(breaks.length * (foot - top) / (bottom - top)))
  if (!last || !lowest || lowest.top > limit - slack || lowest.bottom > foot) return [low, null]
  const lead = bottom - last.bottom
  const pitch = last.height + 2 * lead
  return [low, [1 + Math.round((lowest.top - lead - top) / pitch), Math.round((last.top - lowest.top) / pitch)]]
}

/** How many of the breaks end in a line whose letters begin at a height or above it, and the last letter before them; `next` is a guess. */
function reaching(texts: readonly Text[], breaks: readonly number[], start: number, limit: number, next: number): [count: number, lowest: DOMRect | null] {
  let low = 0
  let high = breaks.length
  let lowest: DOMRect | null = null
  for (let step = 1; low < high; step *= 2) {
    next = Math.min(high, Math.max(low + 1, next))
    const found = boxAt(texts, breaks[next - 1] - start - 1)
    if ((found?.top ?? Infinity) <= limit) {
      low = next
      lowest = found
      next += step
    } else {
      high = next - 1
      next -= step
    }
  }
  return [low, lowest]
}

function textsIn(line: HTMLElement): Text[] {
  const walker = document.createTreeWalker(line, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  return texts
}

const ranged = document.createRange()

/** The box of the character at an offset of the drawn text. */
function boxAt(texts: readonly Text[], offset: number): DOMRect | null {
  for (const text of texts) {
    if (offset < text.length) {
      ranged.setStart(text, offset)
      ranged.setEnd(text, offset + 1)
      return ranged.getBoundingClientRect()
    }
    offset -= text.length
  }
  return null
}

/** How many lines a drawn piece takes. */
export function rows(line: HTMLElement): number {
  ranged.selectNodeContents(line)
  let count = 0
  let last: DOMRect | null = null
  for (const box of ranged.getClientRects()) {
    if (!box.height) continue
    const shared: number = last ? Math.min(box.bottom, last.bottom) - Math.max(box.top, last.top) : 0
    if (!last || shared < Math.min(box.height, last.height) / 2) count++
    last = box
  }
  return count
}

/**
 * Keeps a single line of a paragraph off the foot of this sheet and off the head of the next: answers where the break
 * falls instead of `cut`, the piece's start for the whole piece going over. What stands `alone` on its sheet is never
 * moved off it, or it would travel from sheet to sheet.
 */
export function noLoneLine(piece: Piece, cut: number, alone: boolean): number {
  const { line, text, start } = piece
  if (WHITE_REST.test(text.slice(cut))) return cut
  const over = alone ? cut : start
  const [above, below] = piece.rows ?? []
  if (above === 1) return over
  // With two lines behind it the rest takes two overleaf, also where a word that was broken at its end goes over whole.
  if (above && below! > 1) return cut
  show(piece, cut)
  if (rows(line) === 1) return over
  if (rowsBehind(piece, cut) > 1) return cut
  const back = backOne(piece, cut)
  return back ?? over
}

/** How many lines the rest of the paragraph takes overleaf; more than one may stand for any number. */
function rowsBehind(piece: Piece, cut: number): number {
  const { line, drawing, block, text } = piece
  const first = !line.classList.contains('flush')
  line.classList.add('flush')
  let count = 0
  for (const most of [LINE_LIKELY, LINE_MOST]) {
    drawPiece(line, block, cut, Math.min(text.length, cut + most), drawing)
    count = rows(line)
    if (count > 1 || cut + most >= text.length) break
  }
  if (first) line.classList.remove('flush')
  piece.end = NaN
  return count
}

/** The nearest break before the cut at which the piece is a line shorter and still more than one line. */
function backOne(piece: Piece, cut: number): number | null {
  drawPiece(piece.line, piece.block, piece.start, cut, piece.drawing)
  piece.end = cut
  const target = rows(piece.line) - 1
  if (target < 2) return null
  let edges = wordBreaks(piece.text, piece.start + 1, cut)
  if (piece.calm) {
    // All that end in the last line leave it standing.
    const texts = textsIn(piece.line)
    const { top, height } = boxAt(texts, cut - piece.start - 1)!
    edges = edges.slice(0, reaching(texts, edges, piece.start, top - height / 2, edges.length - 5)[0])
  }
  for (const edge of edges.reverse()) {
    show(piece, edge)
    if (rows(piece.line) <= target) return edge
  }
  return null
}
