// Putting a chapter onto sheets, one sheet at a time: paragraphs are drawn into the sheet's body until the page's own
// layout says that it is full. The same chapter with the same typesetting always breaks at the same places, which is
// what lets the desk, the silent count of sheets and the printed book agree to the line.
import { blockText, compare, type Block, type Doc, type Place } from '../../common/editor'
import { edgesOf, fits, noLoneLine, overflows, show, tableCut, type Piece } from './breaks'
import { carryOf, footBoxOf, footBreakIn, footInto, footMost, footShare, footSpaceInto } from './foot'
import { drawLine, drawPiece, isText, layMarks } from './lines'

/** Most rounds in which text and notes of one sheet settle how they share it. */
const FOOT_ROUNDS = 8
/** Characters of a long paragraph that are drawn at first; more than most sheets hold. */
const REACH = 4000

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
  let room = Math.min(carried, footMost(body, 0))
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
  for (let index = from, start = at; index < blocks.length; index++, start = 0) {
    const piece = layPiece(body, blocks, index, start)
    if (!overflows(body)) continue
    const alone = body.childElementCount === 1
    const block = blocks[index]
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
    if (behind < piece.text.length) return { to: [index, behind], needs: 0 }
    return { to: index + 1 < blocks.length ? [index + 1, 0] : [index, piece.text.length], needs: 0 }
  }
  return { to: docEnd(doc), needs: 0 }
}

/** Draws a paragraph from an offset on, as much of it as the sheet can hold and a little more. */
function layPiece(body: HTMLElement, blocks: readonly Block[], index: number, start: number): Piece {
  const block = blocks[index]
  const text = blockText(block)
  const piece: Piece = { line: null!, block, text, start, end: reachOf(block, text, start, REACH) }
  piece.line = drawLine(block, index, start, piece.end, blocks)
  body.append(piece.line)
  for (let reach = REACH * 2; piece.end < text.length && !overflows(body); reach *= 2) show(piece, reachOf(block, text, start, reach))
  return piece
}

/** Where a first drawing of a long paragraph may end: at a place it can part, `reach` characters on. */
function reachOf(block: Block, text: string, start: number, reach: number): number {
  if (text.length - start <= reach) return text.length
  const piece = { line: null!, block, text, start: start + reach, end: Math.min(text.length, start + reach * 2) }
  return edgesOf(piece)[0] ?? text.length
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
 * further sheet and answers its body. `filled` hears of each sheet with the stretch it holds.
 */
export function pourChapter(doc: Doc, first: HTMLElement, next: () => HTMLElement, loneLines: boolean, filled?: (body: HTMLElement, from: Place, to: Place) => void): void {
  const end = docEnd(doc)
  let from: Place = [0, 0]
  for (let body = first, carry = ''; ; body = next()) {
    const to = fillFrom(body, doc, from, loneLines)
    filled?.(body, from, to)
    // A sheet that moves neither the text nor its notes on would be followed by the same one for ever.
    const moves = compare(to, from) > 0 || carryOf(body) !== carry
    if (holdsEnd(body, end, to) || !moves) return
    from = to
    carry = carryOf(body)
  }
}
