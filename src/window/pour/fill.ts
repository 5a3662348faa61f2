// Putting a chapter onto sheets, one sheet at a time: paragraphs are drawn into the sheet's body until the page's own
// layout says that it is full. The same chapter with the same typesetting always breaks at the same places, which is
// what lets the desk, the silent count of sheets and the printed book agree to the line.
import { blockText, colsOf, compare, type Block, type Doc, type Place } from '../../common/editor'
import { LINE_MOST, edgesOf, fits, innerBottom, noLoneLine, overflows, rowEdges, show, tableCut, type Piece } from './breaks'
import { carryOf, footBoxOf, footBreakIn, footInto, footMost, footShare, footSpaceInto } from './foot'
import { drawLine, drawPiece, isText, layMarks } from './lines'

/** Most rounds in which text and notes of one sheet settle how they share it. */
const FOOT_ROUNDS = 8
/** Sheets laid at once when a whole chapter is poured. */
const AHEAD = 12
/** What the short last line of a paragraph takes, in characters. */
const SHORT_LINE = 40

/** The characters the last full sheet held. */
let held = 1500

/** How often sheets were filled, the rounds that took, and the most a single one did. They only grow. */
export const footTurns = { sheets: 0, rounds: 0, most: 0 }

/** The place after the last character of a chapter. */
export function docEnd(doc: Doc): Place {
  const last = doc.blocks.length - 1
  return [last, blockText(doc.blocks[last]).length]
}

/**
 * Whether the chapter is through with this sheet: its last paragraph stands here or before, and no note goes on. `to` is
 * what the fill of the sheet answered.
 */
export function holdsEnd(body: HTMLElement, end: Place, to: Place): boolean {
  return compare(to, end) >= 0 && textEnded(body.parentElement) && !carryOf(body)
}

// An empty last paragraph, or a picture, ends at the place where it begins, so the place alone cannot tell.
const textEnded = (sheet: Element | null | undefined) => sheet?.hasAttribute('data-ended') === true

/**
 * Fills one sheet from a place of the chapter and answers where the next one begins. Its notes stand at its foot, its
 * signs are hung. The sheets before it have been filled. Where the text has ended and notes go on, the body stays empty.
 */
export function fillFrom(body: HTMLElement, doc: Doc, place: Place, loneLines: boolean): Place {
  const sheet = body.parentElement!
  const end = docEnd(doc)
  const onlyNotes = compare(place, end) >= 0 && textEnded(sheet.previousElementSibling)
  let filled: Filled = { to: end, needs: 0 }
  body.replaceChildren()
  footSpaceInto(sheet, 0)
  const carried = footInto(sheet, body, doc)
  let room = carried && Math.min(carried, footMost(body, 0))
  let rounds = 0
  for (let settled = false; ;) {
    rounds++
    footSpaceInto(sheet, room)
    if (!onlyNotes) filled = fillBody(body, doc, place, loneLines, room)
    if (filled.needs && !carried) {
      // The sheet's own notes left no room for the very piece they belong to.
      room += body.clientHeight - filled.needs
      settled = true
      continue
    }
    const wanted = footInto(sheet, body, doc)
    if (wanted <= room) break
    const share = settled || rounds >= FOOT_ROUNDS ? room : footShare(footBoxOf(sheet)!, body, room)
    if (share <= room) {
      footBreakIn(footBoxOf(sheet)!, doc, room)
      break
    }
    room = share
  }
  footTurns.sheets++
  footTurns.rounds += rounds
  footTurns.most = Math.max(footTurns.most, rounds)

  const ended = onlyNotes || (compare(filled.to, end) >= 0 && Number((body.lastElementChild as HTMLElement | null)?.dataset.block) === end[0])
  sheet.toggleAttribute('data-ended', ended)
  layMarks(body, doc)
  return filled.to
}

/** A piece and its paragraph's index. */
interface Placed extends Piece { index: number }

interface Filled {
  to: Place
  /** The height the first piece needs, where only the room kept for notes made it too tall; the body is empty then. */
  needs: number
}

/** Fills the body alone; its notes are not looked at. */
export function fillSheetFrom(body: HTMLElement, doc: Doc, place: Place, loneLines: boolean): Place {
  return fillBody(body, doc, place, loneLines, 0).to
}

function fillBody(body: HTMLElement, doc: Doc, [from, at]: Place, loneLines: boolean, room: number): Filled {
  body.replaceChildren()
  const { blocks } = doc
  const piece = layUntilFull(body, blocks, from, at)
  if (!piece) return { to: docEnd(doc), needs: 0 }
  const { block, index, start, text } = piece
  const alone = body.childElementCount === 1
  let cut = isText(block) ? fits(piece, body) : block.form === 'table' ? tableCut(piece, body) : start
  if (loneLines && cut > start && isText(block)) cut = noLoneLine(piece, cut, alone)
  if (cut > start) {
    show(piece, cut)
    return { to: [index, cut], needs: 0 }
  }
  if (!alone) {
    piece.line.remove()
    return { to: start ? [index, start] : [headingsOff(body, index), 0], needs: 0 }
  }
  const behind = smallest(piece)
  const needs = body.scrollHeight
  if (room && needs <= body.clientHeight + room) {
    body.replaceChildren()
    return { to: [index, start], needs }
  }
  // It fits on no sheet at all, so it stands here cut off; what follows it loses nothing.
  if (behind < text.length) return { to: [index, behind], needs: 0 }
  return { to: index + 1 < blocks.length ? [index + 1, 0] : [index, text.length], needs: 0 }
}

/**
 * Draws paragraphs from a place on until the body is full; answers the piece that crosses its foot, the last one drawn,
 * or null where the chapter ends before. Each measurement is a layout of the sheet, so about as much is drawn before
 * the first one as the last sheet held. That is no more than a start: what stands is always measured.
 */
function layUntilFull(body: HTMLElement, blocks: readonly Block[], from: number, at: number): Placed | null {
  const pieces: Placed[] = []
  let standing = 0
  let want = held
  for (;;) {
    for (let last = pieces.at(-1); want > 0; last = pieces.at(-1)) {
      if (last && last.end < last.text.length) {
        const end = reachOf(last, last.end, want)
        want -= end - last.end
        show(last, end)
        continue
      }
      const index = last ? last.index + 1 : from
      if (index === blocks.length) break
      const piece = layPiece(blocks, index, last ? 0 : at, want)
      want -= piece.end - piece.start + SHORT_LINE
      body.append(piece.line)
      pieces.push(piece)
    }
    if (overflows(body)) {
      const limit = innerBottom(body)
      const crossing = pieces.findIndex(({ line }, at) => at >= standing && line.getBoundingClientRect().bottom > limit + 0.1)
      for (const { line } of pieces.splice(crossing + 1 || pieces.length)) line.remove()
      if (overflows(body)) {
        held = pieces.reduce((sum, { start, end }) => sum + end - start + SHORT_LINE, 0)
        return pieces.at(-1)!
      }
      standing = pieces.length
    } else if (want > 0) return null
    want = Math.max(held / 4, LINE_MOST)
  }
}

/** Draws a paragraph from an offset on: all of it, or a little more than `want` characters. */
function layPiece(blocks: readonly Block[], index: number, start: number, want: number): Placed {
  const block = blocks[index]
  const text = blockText(block)
  const end = reachOf({ block, text }, start, want)
  return { line: drawLine(block, index, start, end, blocks), block, index, text, start, end }
}

/** Where a paragraph may part once about `want` characters of it are drawn. */
function reachOf({ block, text }: Pick<Piece, 'block' | 'text'>, from: number, want: number): number {
  const start = Math.ceil(from + want)
  if (block.form === 'table') {
    const edges = rowEdges(text, colsOf(block)).filter(edge => edge > from)
    return edges.find((edge, rows) => edge + rows * SHORT_LINE >= start) ?? text.length
  }
  if (start >= text.length) return text.length
  for (let reach = LINE_MOST; ; reach *= 2) {
    const edge = edgesOf({ line: null!, block, text, start, end: start + reach })[0]
    if (edge || start + reach >= text.length) return edge ?? text.length
  }
}

/** Leaves the smallest piece that can stand in the line, and answers where it ends. */
function smallest(piece: Piece): number {
  const { line, block, text, start } = piece
  const end = edgesOf({ ...piece, end: text.length })[0] ?? text.length
  drawPiece(line, block, start, end)
  piece.end = end
  return end
}

/** A heading never stays behind at the foot of a sheet when its text goes over. Answers the first paragraph that goes. */
function headingsOff(body: HTMLElement, index: number): number {
  for (let last = body.lastElementChild; last?.previousElementSibling && last.classList.contains('heading'); last = body.lastElementChild) {
    if ((last as HTMLElement).dataset.at !== '0') break
    last.remove()
    index--
  }
  return index
}

/**
 * Pours a chapter to its end, from its first sheet's body on; the head stands on that sheet already. `next` appends a
 * further sheet and answers its body. It is asked for some ahead, since every new sheet has the whole stack laid out,
 * and those left over are taken off again. `filled` hears of each sheet with the stretch it holds.
 */
export function pourChapter(doc: Doc, first: HTMLElement, next: () => HTMLElement, loneLines: boolean, filled?: (body: HTMLElement, from: Place, to: Place) => void): void {
  const end = docEnd(doc)
  const stack = first.parentElement!.parentElement!
  stack.classList.add('pouring')
  const ahead = [first]
  let from: Place = [0, 0]
  for (let carry = ''; ;) {
    if (!ahead.length) for (let count = 0; count < AHEAD; count++) ahead.push(next())
    const body = ahead.shift()!
    const to = fillFrom(body, doc, from, loneLines)
    filled?.(body, from, to)
    // A sheet that moves neither the text nor its notes on would be followed by the same one for ever.
    const moves = compare(to, from) > 0 || carryOf(body) !== carry
    if (holdsEnd(body, end, to) || !moves) break
    from = to
    carry = carryOf(body)
  }
  for (const body of ahead) body.parentElement!.remove()
  stack.classList.remove('pouring')
}
