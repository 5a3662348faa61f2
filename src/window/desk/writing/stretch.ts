import { blockLength, blockText, clamp, compare, type Block, type Place } from '../../../common/editor'
import { rooms } from '../rooms'
import { desk } from '../state'
import { layCaret } from './caret'
import { cursorPlace, onEdge, rangePlaces, setCursor, tableEdge } from './cursor'
import { isBlank, isClosed } from './edits'

// The stretch of the chapter an input is about. The browser announces it and knows letters, words and selections; where
// paragraphs, sheets and tables meet, the chapter knows better.

export type Stretch = [a: Place, b: Place]

/** The stretch of an input, or null where it does nothing more. A key that only leads the caret on has done so. */
export function stretchOf(event: InputEvent): Stretch | null {
  const stretch = wantedBy(event)
  const link = stretch && rooms.blocks.linkAtom(...stretch)
  return link === false ? null : link ?? stretch
}

function wantedBy(event: InputEvent): Stretch | null {
  const [target] = event.getTargetRanges()
  const said = target ? rangePlaces(target) : null
  const caret = getSelection()!.isCollapsed ? cursorPlace() : null
  if (!caret) return said
  const at = clamp(desk.view.openDoc!, caret)
  // What the browser writes in place of a word it has just taken back reaches over that word.
  if (!event.inputType.startsWith('delete')) return said && compare(...said) !== 0 ? said : [at, at]
  const back = event.inputType.endsWith('Backward')
  const byWord = event.inputType.includes('Word')
  const sound = said && compare(...said) !== 0 && compare(said[back ? 1 : 0], at) === 0
  return besideSolid(at, back, sound ? said : nextTo(at, back, byWord))
}

/** What is more than its text: a table, a picture, a scene rule. */
const isSolid = (block: Block) => block.form === 'table' || isClosed(block)

/**
 * A deletion from a bare caret never joins a sentence to a table or takes what stands for more than text along: there it
 * leads the caret on. Only a blank paragraph beside it goes.
 */
function besideSolid(at: Place, back: boolean, stretch: Stretch | null): Stretch | null {
  const { blocks } = desk.view.openDoc!
  if (!stretch || stretch[0][0] === stretch[1][0] || !blocks.slice(stretch[0][0], stretch[1][0] + 1).some(isSolid)) return stretch
  const over = back ? at[0] - 1 : at[0] + 1
  const [here, next] = [blocks[at[0]], blocks[over]]
  // Where it stands further on, a deletion by words goes as far as the next paragraph.
  if (!(isSolid(here) || isSolid(next)) || isBlank(here) || isBlank(next)) return breakBeside(at, back)
  // Out of a table over its own edge, into one onto the edge that is near.
  const onTable = here.form === 'table' && !tableEdge() ? onEdge(at[0], back ? 'head' : 'tail') : next.form === 'table' && onEdge(over, back ? 'tail' : 'head')
  if (onTable) layCaret()
  else setCursor([over, back ? Infinity : 0])
  return null
}

/** The break between a paragraph and the one above or below it; null at either end of the chapter. */
function breakBeside([block]: Place, back: boolean): Stretch | null {
  const { blocks } = desk.view.openDoc!
  const upper = back ? block - 1 : block
  return blocks[upper] && blocks[upper + 1] ? [[upper, blockLength(blocks[upper])], [upper + 1, 0]] : null
}

const LETTERS = new Intl.Segmenter(undefined, { granularity: 'grapheme' })
/** No letter is written with as many characters. */
const LETTER_MOST = 64
const WORD_BACK = /(?:[\p{L}\p{M}\p{N}_'’‘]+|[^\p{L}\p{M}\p{N}_'’‘\s]+|^)\s*$/u
const WORD_ON = /^\s*(?:[\p{L}\p{M}\p{N}_'’‘]+|[^\p{L}\p{M}\p{N}_'’‘\s]+|$)/u

/** The letter, word or break next to a place, for where the browser sees two lines and the chapter one, as at a page break. */
export function nextTo(at: Place, back: boolean, byWord: boolean): Stretch | null {
  const [block, offset] = at
  const text = blockText(desk.view.openDoc!.blocks[block])
  if (offset === (back ? 0 : text.length)) return breakBeside(at, back)
  const beside = back ? text.slice(0, offset) : text.slice(offset)
  const length = byWord ? (back ? WORD_BACK : WORD_ON).exec(beside)?.[0].length || 1 : letterOf(beside, back)
  return back ? [[block, offset - length], at] : [at, [block, offset + length]]
}

function letterOf(beside: string, last: boolean): number {
  const near = last ? beside.slice(-LETTER_MOST) : beside.slice(0, LETTER_MOST)
  const letters = [...LETTERS.segment(near)]
  return letters[last ? letters.length - 1 : 0].segment.length
}
