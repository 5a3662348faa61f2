// Putting a chapter onto sheets, one sheet at a time: paragraphs are drawn into the sheet's body until the page's own
// layout says that it is full. The same chapter with the same typesetting always breaks at the same places, which is
// what lets the desk, the silent count of sheets and the printed book agree to the line.
import { HEADS, blockText, colsOf, compare, endOf, type Block, type Doc, type Place } from '../../common/editor'
import { fits, footOfBox, nextEdge, nextWord, noLoneLine, overflows, partFits, rowEdges, show, shrink, tableCut, type Piece } from './breaks'
import type { Drawing } from './drawing'
import { carryOf, footBoxOf, footBreakIn, footCarryInto, footInto, footMost, footShare, footSpaceInto } from './foot'
import { drawLine, endWith, isText, layBelow, layMarks } from './lines'
import { isPlain } from './runs'

/** Most rounds in which text and notes of one sheet settle how they share it. */
const FOOT_ROUNDS = 8
/** Sheets laid at once when a whole chapter is poured: at least, and at most for each that is filled. */
const AHEAD = 12
/** What the short last line of a paragraph leaves empty, in characters. */
const SHORT_LINE = 25
/** What a row of a table takes, however little stands in it. */
const SHORT_ROW = 40
/** A line more, drawn where no line may stand alone: two behind the cut tell that none does. */
const LINE_MORE = 60
/** A longer word is drawn in parts, so that a sheet never lays out a whole file that somebody pasted. */
const WORD_MOST = 500
/** On the first sheet of a chapter whose initial has no room. */
const UNDROPPED = 'undropped'
/** Pixels by which a piece is surely too tall, however the page rounds. */
const SURE = 2

/** The characters a full sheet holds, as the last ones did. */
let held = 1500
/** Fewer stand on a sheet of pictures, which says nothing of the others: for a long text thousands would be reckoned. */
const HELD_LEAST = 200

/** How often sheets were filled, the rounds that took, and the most a single one did. They only grow. */
export const footTurns = { sheets: 0, rounds: 0, most: 0 }

/**
 * Whether the chapter is through with this sheet: its last paragraph stands here or before, and no note goes on. `to` is
 * what the fill of the sheet answered.
 */
export function holdsEnd(body: HTMLElement, end: Place, to: Place): boolean {
  return compare(to, end) >= 0 && textEnded(body.parentElement) && !carryOf(body)
}

// An empty last paragraph, or a picture, ends at the place where it begins, so the place alone cannot tell.
const textEnded = (sheet: Element | null | undefined) => sheet?.hasAttribute('data-ended') === true

/** Whether a sheet has brought neither the text nor its notes on, and would be followed by the same one for ever. */
export const stalls = (body: HTMLElement, from: Place, to: Place, carry: string): boolean =>
  compare(to, from) <= 0 && carryOf(body) === carry && !hasHead(body)

/** What has no room below the head of a chapter has more on the next sheet. */
const hasHead = (body: HTMLElement) => body.parentElement!.querySelector(':scope > .chead') !== null

/**
 * Fills one sheet from a place of the chapter and answers where the next one begins. Its notes stand at its foot, its
 * signs are hung. The sheets before it have been filled. The body stays empty where the head of the chapter fills the sheet,
 * and where the text has ended and notes go on.
 */
export function fillFrom(body: HTMLElement, doc: Doc, place: Place, drawing: Drawing): Place {
  const sheet = body.parentElement!
  const end = endOf(doc)
  const onlyNotes = compare(place, end) >= 0 && textEnded(sheet.previousElementSibling)
  let filled: Filled = { to: end, needs: 0 }
  let most = held * 1.05 + (drawing.noLoneLines ? LINE_MORE : 0)
  if (onlyNotes) empty(body)
  if (sheet.classList.contains(UNDROPPED)) sheet.classList.remove(UNDROPPED)
  footSpaceInto(body, 0)
  const carried = footCarryInto(sheet).length ? footInto(sheet, body, doc, drawing, []) : 0
  let room = carried && Math.min(carried, footMost(body, 0))
  let rounds = 0
  for (let settled = false; ;) {
    rounds++
    footSpaceInto(body, room)
    if (!onlyNotes) filled = fillBody(body, doc, place, drawing, room, most)
    if (filled.needs && !carried && rounds < FOOT_ROUNDS) {
      // The sheet's own notes left no room for the very piece they belong to.
      room += body.clientHeight - filled.needs
      settled = true
      continue
    }
    const wanted = footInto(sheet, body, doc, drawing)
    if (wanted <= room) break
    const share = settled || rounds >= FOOT_ROUNDS ? room : footShare(footBoxOf(sheet)!, body, room, drawing)
    if (share <= room) {
      footBreakIn(footBoxOf(sheet)!, body, doc, drawing, room)
      break
    }
    room = share
    // Where the text ends with less room is found in what stood with more.
    most = Math.max(1, body.textContent!.length + SHORT_LINE * (body.childElementCount - 1) - 1)
  }
  footTurns.sheets++
  footTurns.rounds += rounds
  footTurns.most = Math.max(footTurns.most, rounds)

  const ended = onlyNotes || (compare(filled.to, end) >= 0 && Number((body.lastElementChild as HTMLElement | null)?.dataset.block) === end[0])
  sheet.toggleAttribute('data-ended', ended)
  sheet.toggleAttribute('data-bare', !body.firstChild)
  layMarks(body, doc, drawing)
  return filled.to
}

/** What a paragraph takes of a sheet, in characters. A picture is about as high as a third of one. */
const weightOf = (block: Block, from: number, to: number) => (block.image ? held / 3 : to - from) + SHORT_LINE

/**
 * Where the sheets end that a stretch of the chapter takes, but the last of them, reckoned by what the last ones held. Nothing is
 * drawn or measured for it.
 */
export function reckonEnds({ blocks }: Doc, from: Place, to: Place): Place[] {
  const weights = blocks.slice(from[0], to[0] + 1).map((block, at) =>
    weightOf(block, at ? 0 : from[1], from[0] + at < to[0] ? blockText(block).length : to[1]))
  const all = weights.reduce((sum, weight) => sum + weight, 0)
  const each = all / (Math.round(all / held) || 1)
  const ends: Place[] = []
  let above = 0
  for (const [at, weight] of weights.entries()) {
    const index = from[0] + at
    const text = blockText(blocks[index])
    const start = at ? 0 : from[1]
    for (let want = each * (ends.length + 1); want < above + weight && want < all - SHORT_LINE; want = each * (ends.length + 1)) {
      const least = start + Math.ceil(want - above)
      const edge = withinRow(text, least, nextEdge({ block: blocks[index], text }, least), WORD_MOST)
      ends.push(edge < text.length ? [index, edge] : [index + 1, 0])
    }
    above += weight
  }
  return ends.filter((end, at) => compare(end, at ? ends[at - 1] : from) > 0 && compare(end, to) < 0)
}

interface Placed extends Piece {
  /** The paragraph's index. */
  index: number
  /** How many characters stand above it on the sheet. */
  above: number
}

interface Filled {
  to: Place
  /** The height the first piece needs, where only the room kept for notes made it too tall; the body is empty then. */
  needs: number
}

/** To ask first is far cheaper where nothing stands. */
function empty(body: HTMLElement): void {
  if (body.firstChild) body.replaceChildren()
}

/** Fills the body alone, which has `room` less than without notes. About `most` characters have room there. */
function fillBody(body: HTMLElement, doc: Doc, [from, at]: Place, drawing: Drawing, room: number, most: number): Filled {
  const full = layUntilFull(body, doc.blocks, from, at, drawing, most)
  const drops = body.parentElement!.matches(`.dropCap-true > .opens:not(.${UNDROPPED})`)
  if (!drops || !opensWide(body)) {
    if (!full) return { to: endOf(doc), needs: 0 }
    const filled = partAt(body, doc.blocks, ...full, room)
    if (!drops || body.firstChild || filled.needs) return filled
  }
  // An initial that is wider than the lines, or fits no more than its paragraph does, is a letter like the others.
  body.parentElement!.classList.add(UNDROPPED)
  return fillBody(body, doc, [from, at], drawing, room, most)
}

/** Whether the first letter alone is wider than a line. */
function opensWide(body: HTMLElement): boolean {
  const text = document.createTreeWalker(body, NodeFilter.SHOW_TEXT).nextNode()
  if (!text) return false
  const range = document.createRange()
  range.selectNodeContents(text)
  const [letter] = range.getClientRects()
  return letter !== undefined && letter.width > body.getBoundingClientRect().width
}

/** Where a chapter goes on behind a piece. */
const behind = (blocks: readonly Block[], { index, end, text }: Placed): Place => end < text.length || index + 1 === blocks.length ? [index, end] : [index + 1, 0]

/** Ends the sheet in the piece that crosses its foot, or above that. A heading goes over whole, as it would with its text. */
function partAt(body: HTMLElement, blocks: readonly Block[], pieces: readonly Placed[], crossing: number, room: number): Filled {
  const [piece, ...below] = pieces.slice(crossing)
  const { drawing, block, index, start } = piece
  const clear = () => { for (const { line } of below) line.remove() }
  let cut = cutOf(piece, body, clear)
  const alone = body.childElementCount === 1
  if (cut > start && !alone && levelOf(block) < HEADS.length) cut = start
  if (drawing.noLoneLines && cut > start && isText(block)) cut = noLoneLine(piece, cut, alone)
  const holds = piece.above + cut - start
  if (holds >= HELD_LEAST) held = (held + holds) / 2
  if (cut > start) {
    show(piece, cut)
    return { to: [index, cut], needs: 0 }
  }
  if (!alone) {
    piece.line.remove()
    // By a fraction of a pixel, or with letters that reach below their line, the one above may be too tall itself.
    if (overflows(body)) return partAt(body, blocks, pieces, crossing - 1, room)
    return { to: start ? [index, start] : [headingsOff(body, blocks, index), 0], needs: 0 }
  }

  // Not the smallest piece fits, unless no more than that was drawn.
  show(piece, Math.min(nextEdge(piece, start), piece.end))
  if (!overflows(body)) return { to: behind(blocks, piece), needs: 0 }
  /** Empties the sheet where what is drawn would fit without the notes. */
  const waits = (): Filled | null => {
    const needs = body.scrollHeight
    if (!room || needs > body.clientHeight + room) return null
    body.replaceChildren()
    return { to: [index, start], needs }
  }
  const whole = waits()
  if (whole) return whole
  if (hasHead(body)) {
    body.replaceChildren()
    return { to: [index, start], needs: 0 }
  }
  // It would on no sheet.
  let part = partFits(piece, body)
  if (part > start) return { to: [index, part], needs: 0 }
  // The smallest part of it was tried last.
  const sign = waits()
  if (sign) return sign
  // Not even that would: it is set as small as it takes.
  shrink(piece.line, body)
  if (block.image || block.rule) return { to: behind(blocks, piece), needs: 0 }
  show(piece, reachOf(piece, start, held))
  part = overflows(body) ? cutOf(piece, body) : piece.end
  if (part === start) part = partFits(piece, body)
  return { to: [index, part], needs: 0 }
}

/** Where the piece that crosses the foot of a sheet parts, its start where it does not. `read` is called when the drawn lines have been read. */
function cutOf(piece: Piece, body: HTMLElement, read?: () => void): number {
  if (isText(piece.block)) return fits(piece, body, read)
  if (piece.block.form === 'table') return tableCut(piece, body, read)
  read?.()
  return piece.start
}

/**
 * Draws paragraphs from a place on until the body is full; answers them and which of them crosses its foot, or
 * null where the chapter ends before. Those that stand there already stay. Each measurement is a layout of the sheet, so `want` characters are drawn
 * before the first one: about what a sheet holds. That is no more than a start: what stands is always measured.
 */
function layUntilFull(body: HTMLElement, blocks: readonly Block[], from: number, at: number, drawing: Drawing, want: number): [pieces: Placed[], crossing: number] | null {
  const pieces: Placed[] = []
  let standing = 0
  let more = held / 8 + SHORT_LINE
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
      const piece = layPiece(blocks, index, last ? 0 : at, drawing, want, last?.calm !== false, last ? last.above + last.end - last.start + SHORT_LINE : 0)
      want -= piece.end - piece.start + SHORT_LINE
      piece.line = layBelow(body, last?.line, piece.line)
      pieces.push(piece)
    }
    endWith(body, pieces.at(-1)!.line)
    if (overflows(body)) {
      const { foot: limit, pixel } = footOfBox(body)
      let crossing = pieces.length
      let bottom = -Infinity
      for (let at = crossing - 1; at >= standing; at--) {
        const foot = pieces[at].line.getBoundingClientRect().bottom
        if (foot <= limit + 0.1 * pixel) break
        crossing = at
        bottom = foot
      }
      if (bottom > limit + SURE * pixel) return [pieces, crossing]
      // So little that the page may not call it too much.
      for (const { line } of pieces.splice(crossing + 1)) line.remove()
      if (overflows(body)) return [pieces, pieces.length - 1]
      standing = pieces.length
    } else if (want > 0) return null
    want = more
    more *= 2
  }
}

/** Draws a paragraph from an offset on: all of it, or a little more than `want` characters. */
function layPiece(blocks: readonly Block[], index: number, start: number, drawing: Drawing, want: number, calm: boolean, above: number): Placed {
  const block = blocks[index]
  const text = blockText(block)
  const end = reachOf({ block, text }, start, want)
  return { line: drawLine(block, index, start, end, drawing, blocks), drawing, block, index, text, start, end, above, calm: calm && index > 0 && isCalm(block) }
}

/** Whether a paragraph has lines of one height. The opening letter of a chapter, a large word or a picture may hang down into the next. */
const isCalm = ({ form, image, rule, runs }: Block) => !form && !image && !rule && runs.length === 1 && isPlain(runs[0])

/** Where about `want` more characters of a paragraph are drawn: at a place where it may part, if one is near. */
function reachOf(piece: Pick<Piece, 'block' | 'text'>, from: number, want: number): number {
  const { block, text } = piece
  const least = Math.ceil(from + want)
  if (block.form !== 'table') return least < text.length ? Math.min(nextEdge(piece, least), least + WORD_MOST) : text.length
  const edges = rowEdges(text, colsOf(block)).filter(edge => edge > from)
  return withinRow(text, least, edges.find((edge, rows) => edge + rows * SHORT_ROW >= least) ?? text.length, WORD_MOST)
}

/** A row that holds more than a sheet parts between two words: a whole book may have been pasted into its cell. */
const withinRow = (text: string, least: number, edge: number, most: number): number => edge - least > held ? Math.min(nextWord(text, least), least + most) : edge

/** How deep a paragraph stands below the headings, the text deepest. */
function levelOf({ form }: Block): number {
  const level = (HEADS as readonly unknown[]).indexOf(form)
  return level < 0 ? HEADS.length : level
}

/**
 * A heading never stays behind at the foot of a sheet when its text, or the first heading below it, goes over. One that is
 * followed by its like has nothing to wait for. Answers the first paragraph that goes.
 */
function headingsOff(body: HTMLElement, blocks: readonly Block[], index: number): number {
  for (let last = body.lastElementChild; last?.previousElementSibling && levelOf(blocks[index - 1]) < levelOf(blocks[index]); last = body.lastElementChild) {
    if ((last as HTMLElement).dataset.at !== '0') break
    last.remove()
    index--
  }
  return index
}

/** How many sheets to lay for what is still to come, where `done` hold the paragraphs above: every batch has the whole stack laid out. */
function aheadOf({ blocks }: Doc, [index]: Place, done: number): number {
  const left = Math.ceil(done * (blocks.length - index) / (index || 1))
  return Math.max(AHEAD, Math.min(left, AHEAD * done))
}

/**
 * Pours a chapter to its end, from its first sheet's body on; the head stands on that sheet already. `next` appends a
 * further sheet and answers its body. It is asked for some ahead, since every new sheet has the whole stack laid out,
 * and those left over are taken off again. `filled` hears of each sheet with the stretch it holds.
 */
export function pourChapter(doc: Doc, first: HTMLElement, next: () => HTMLElement, drawing: Drawing, filled?: (body: HTMLElement, from: Place, to: Place) => void): void {
  const end = endOf(doc)
  const ahead = [first]
  let from: Place = [0, 0]
  let carry = ''
  for (let done = 0; ; done++) {
    if (!ahead.length) for (let count = aheadOf(doc, from, done); count; count--) ahead.push(next())
    const body = ahead.shift()!
    const to = fillFrom(body, doc, from, drawing)
    filled?.(body, from, to)
    if (holdsEnd(body, end, to) || stalls(body, from, to, carry)) break
    from = to
    carry = carryOf(body)
  }
  for (const body of ahead) body.parentElement!.remove()
}
