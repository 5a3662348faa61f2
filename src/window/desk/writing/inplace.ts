import { ANCHOR, blockText, compare, elementIdOf, SOFT, type Block, type Place } from '../../../common/editor'
import { redrawLine, wordBreaks } from '../../pour'
import { bodyOf } from '../sheets'
import { desk } from '../state'
import { openingIn } from './dropcap'
import { lineBreakAt } from './spot'

// Most keystrokes leave every line of the chapter where it is but a few of their own paragraph. Then only these are drawn
// anew, and no sheet is measured: what stands as high as before moves nothing below it.

/** A piece of the paragraph being changed as it is drawn before the change. */
interface Drawn {
  line: HTMLElement
  start: number
  height: number
  /** How high its notes are anchored, where that decides what stands on the sheet; else null. */
  anchors: string | null
}
/** What of the paragraph stands on the sheet of the change, and overleaf where it goes on there. */
export interface Piece extends Drawn {
  sheet: number
  index: number
  end: number
  rest: Drawn | 'far' | null
  shape: string
  last: LastLine | null
  /** How many characters follow the word that the sheet begins with, where something is written into it; else null. */
  behind: number | null
}

/** How many words a keystroke may send over a page break before the sheets are measured after all. */
const WORDS_OVER = 3
const SAME = 0.01

/** The sheet the last pour of a change ended on. It is measured, though those above it may not be yet. */
let lately: HTMLElement | null = null
export const measuredLately = (sheet: number): void => { lately = bodyOf(sheet) }

/** All but a paragraph's words that decides how it is set, on whichever sheet. */
export const lookOf = ({ runs, ...marks }: Block): string => JSON.stringify([marks, runs.some(run => run.t.includes(SOFT))])

/** Besides, what is anchored in it: that may stand at the foot of its sheet. */
const shapeOf = (block: Block) => `${lookOf(block)} ${block.runs.flatMap(run => run.t === ANCHOR ? [run.o ?? elementIdOf(run)] : [])}`

function drawnOn(sheet: number, index: number, start: number): Drawn | null {
  const line = bodyOf(sheet)?.querySelector<HTMLElement>(`p[data-block="${index}"]`)
  if (!line) return null
  const shares = !line.previousElementSibling || line.closest('.sheet')!.querySelector(':scope > .footbox') !== null
  const { height } = line.getBoundingClientRect()
  return height ? { line, start, height, anchors: shares ? anchorsOf(line) : null } : null
}

function anchorsOf(line: HTMLElement): string {
  const { top } = line.getBoundingClientRect()
  return [...line.querySelectorAll('.footmark')].map(mark => Math.round(mark.getBoundingClientRect().top - top)).join(' ')
}

/** Where the last line of a piece begins, kept on its letters while they change; and how far below the piece's head it stands. */
interface LastLine { from: Range; down: number }
/** The one found last. Mostly it is asked for again with the next letter. */
let lastFound: { piece: Drawn; last: LastLine } | null = null

function downTo({ startContainer, startOffset }: Range, line: HTMLElement): number | null {
  const broken = lineBreakAt(startContainer, startOffset)
  return broken && broken.after.top - line.getBoundingClientRect().top
}

const stays = ({ from, down }: LastLine, line: HTMLElement) => Math.abs((downTo(from, line) ?? Infinity) - down) < 1

/** The last line of a piece, if no more than words stand in it. */
function lastLineOf(piece: Drawn): LastLine | null {
  const { line, height } = piece
  if (lastFound?.piece.line === line && lastFound.piece.height === height && stays(lastFound.last, line)) return lastFound.last
  const text = line.lastChild
  if (!(text instanceof Text) || text.length < 2) return null
  const from = document.createRange()
  const topOf = (letter: number) => {
    from.setStart(text, letter)
    from.setEnd(text, letter + 1)
    return [...from.getClientRects()].at(-1)?.top ?? -Infinity
  }
  let [above, begins] = [0, text.length - 1]
  const last = topOf(begins) - SAME
  if (topOf(above) >= last) return null
  while (above + 1 < begins) {
    const middle = (above + begins) >> 1
    if (topOf(middle) < last) above = middle
    else begins = middle
  }
  from.setStart(text, begins)
  from.collapse(true)
  const down = downTo(from, line)
  if (down === null) return null
  lastFound = { piece, last: { from, down } }
  return lastFound.last
}

/** The breaks of a text behind one it has, whose white space may be several characters long. */
const breaksBehind = (text: string, cut: number): number[] => wordBreaks(text, cut).filter(at => at > cut)
/** Where the first word ends that stands on a sheet, in a text that goes on there at an offset. */
const firstBreak = (text: string, start: number): number => breaksBehind(text, start)[0] ?? text.length

/** The piece of a measured sheet that holds a change from `a` to `b`, or null where the change may move more than that. */
export function pieceAt(sheet: number, a: Place, b: Place): Piece | null {
  const { openDoc, pages, known, stack } = desk.view
  const [index] = a
  const block = openDoc!.blocks[index]
  const { from, to } = pages[sheet]
  const text = blockText(block)
  const start = from[0] === index ? from[1] : 0
  const end = to[0] === index ? to[1] : text.length
  if ((sheet >= known && bodyOf(sheet) !== lately) || a[1] < start || b[1] > end || block.form === 'table' || block.image || block.rule) return null
  // Another opening letter may be wider than the lines, or have room where the last one had none.
  if (!index && a[1] <= openingIn(text) && stack.matches('.dropCap-true')) return null
  const word = sheet && start ? firstBreak(text, start) : -1
  if (a[1] <= word && (a[1] === start || b[1] > a[1])) return null
  const goesOn = end < text.length
  if (goesOn && sheet + 1 === pages.length) return null
  // Overleaf still stands what an earlier pour has not come to. It may be this very paragraph once more, and the author be writing there.
  if (sheet + 1 < pages.length && compare(pages[sheet + 1].from, to) !== 0) return null
  const drawn = drawnOn(sheet, index, start)
  const last = goesOn && drawn ? lastLineOf(drawn) : null
  // Where letters are taken from it, the line may have room for the next word.
  const taken = last && b[1] > a[1] && b[1] > end - (last.from.startContainer as Text).length + last.from.startOffset
  const rest = goesOn ? (pages[sheet + 1]?.to[0] !== index && drawnOn(sheet + 1, index, end)) || 'far' : null
  return drawn && { ...drawn, sheet, index, end, rest, shape: shapeOf(block), last: taken ? null : last, behind: a[1] <= word ? text.length - word : null }
}

/**
 * Draws nothing but the piece that was changed, and what of its paragraph stands overleaf. It ended at `end` where the
 * paragraph goes on. Answers its line, or null where more has moved, and the sheets have to be poured.
 */
export function drawnInPlace({ sheet, index, rest, shape, last: lastLine, behind, ...piece }: Piece, end: number): HTMLElement | null {
  const { openDoc, pages, drawing } = desk.view
  const block = openDoc!.blocks[index]
  if (shapeOf(block) !== shape) return null
  const text = blockText(block)
  // The word a sheet begins with may have room in the last line of the one before as soon as it is shorter.
  if (behind !== null && text.length - firstBreak(text, piece.start) !== behind) return null
  // A sheet ends in front of all the white space between two words.
  if (rest && /\s/.test(text[end - 1])) return null
  /** Draws a piece up to an offset and answers by how much it is higher now. */
  const draw = (piece: Drawn, start: number, to: number) => {
    piece.line = redrawLine(piece.line, block, index, start, to, drawing, openDoc!.blocks)
    return piece.line.getBoundingClientRect().height - piece.height
  }
  const stands = ({ line, anchors }: Drawn) => anchors === null || anchorsOf(line) === anchors
  const last = { to: -1, higher: 0 }
  const drawTo = (to: number) => {
    if (to !== last.to) Object.assign(last, { to, higher: draw(piece, piece.start, to) })
    return last.higher
  }
  const keeps = (to: number) => Math.abs(drawTo(to)) < SAME && stands(piece)
  /** Gives up. The pour may part the sheets where they did, and then it draws the lower one no more. */
  const undrawn = (): null => {
    if (rest && rest !== 'far') redrawLine(rest.line, block, index, end, text.length, drawing, openDoc!.blocks)
    return null
  }
  let cut = text.length
  if (rest) {
    // As long as the last line begins where it did, with nothing taken from it, it has no more room than it had.
    const full = lastLine !== null && drawTo(end) <= SAME && stays(lastLine, piece.line)
    const found = full ? end : last.to === end && last.higher > SAME ? breakBack(text, end, drawTo) : breakNear(text, end, drawTo)
    if (found === null || (found !== end && rest === 'far')) return null
    if (found !== end && rest !== 'far' && (Math.abs(draw(rest, found, text.length)) >= SAME || !stands(rest))) return undrawn()
    cut = found
    // A note goes over with its word.
    if (text.slice(Math.min(cut, end), Math.max(cut, end)).includes(ANCHOR)) return undrawn()
  }
  if (!keeps(cut)) return cut === end ? null : undrawn()
  const ends: Place = [index, cut]
  if (pages[sheet].to[0] === index) pages[sheet].to = ends
  if (rest) pages[sheet + 1].from = ends
  // Below the chapter's last word stands no more than the rest of its notes.
  else if (index + 1 === openDoc!.blocks.length) for (let below = sheet + 1; below < pages.length; below++) pages[below] = { from: ends, to: ends }
  return piece.line
}

/** What is longer is no word. Drawn whole on one sheet, it would be measured for seconds at each letter; the pour parts it. */
const WORD_MOST = 500

/** The last break up to which the piece is no higher than it was, looked for around the one it had. */
function breakNear(text: string, end: number, higher: (to: number) => number): number | null {
  const breaks = breaksBehind(text, end)
  const [next, ...further] = [...breaks.slice(0, WORDS_OVER), text.length]
  if (next - end > WORD_MOST) return null
  // Mostly it stays. Then it is what was drawn last, and need not be drawn again.
  if (higher(next) > SAME) {
    return higher(end) <= SAME ? end : breakBack(text, end, higher)
  }
  // The first ones overleaf have room now.
  let cut = next
  for (const on of further) {
    // More of them may have than were tried.
    if (higher(on) > SAME) return on === text.length && breaks.length > WORDS_OVER ? null : cut
    cut = on
  }
  return null
}

/** The same where it is higher up to the break it had: the last words go over. */
const breakBack = (text: string, end: number, higher: (to: number) => number): number | null =>
  wordBreaks(text, 0, end).slice(-WORDS_OVER).reverse().find(back => higher(back) <= SAME) ?? null
