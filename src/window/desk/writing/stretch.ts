import { blockLength, blockText, clamp, compare, type Place } from '../../../common/editor'
import { rooms } from '../rooms'
import { desk } from '../state'
import { cursorPlace, rangePlaces, selectionRange } from './cursor'

// The stretch of the chapter an input is about. The browser announces it and knows letters, words and selections; where
// paragraphs, sheets and tables meet, the chapter knows better.

export type Stretch = [a: Place, b: Place]
/** What an input takes, and the hold of a table that the caret stands on afterwards. */
export type Taken = [...Stretch, edge?: 'head' | 'tail']

/** The stretch of an input, or null where it does nothing more. A key that only leads the caret on has done so. */
export function stretchOf(event: InputEvent): Taken | null {
  const stretch = wantedBy(event)
  const link = stretch && rooms.blocks.linkAtom(stretch[0], stretch[1])
  return link === false ? null : link ?? stretch
}

function wantedBy(event: InputEvent): Taken | null {
  const [target] = event.getTargetRanges()
  const { isCollapsed, focusNode, focusOffset } = getSelection()!
  // Mostly a letter is written where the caret is, which is known.
  const atCaret = isCollapsed && target?.collapsed && target.startContainer === focusNode && target.startOffset === focusOffset
  const said = target && !atCaret ? rangePlaces(target) : null
  // What is selected the chapter knows: of a picture alone the browser says that it reaches into the next paragraph.
  if (!isCollapsed) return selectionRange() ?? said
  const caret = cursorPlace()
  if (!caret) return said
  const at = clamp(desk.view.openDoc!, caret)
  // What the browser writes in place of a word it has just taken back reaches over that word.
  if (!event.inputType.startsWith('delete')) return said && compare(...said) !== 0 ? said : [at, at]
  const back = event.inputType.endsWith('Backward')
  const byWord = event.inputType.includes('Word')
  const sound = said && compare(...said) !== 0 && compare(said[back ? 1 : 0], at) === 0
  return rooms.blocks.besideSolid(at, back, sound ? said : nextTo(at, back, byWord))
}

/** The break between a paragraph and the one above or below it; null at either end of the chapter. */
export function breakNext([block]: Place, back: boolean): Stretch | null {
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
export function nextTo(at: Place, back: boolean, byWord: boolean, { blocks } = desk.view.openDoc!): Stretch | null {
  const [block, offset] = at
  const text = blockText(blocks[block])
  if (offset === (back ? 0 : text.length)) return breakNext(at, back)
  const beside = back ? text.slice(0, offset) : text.slice(offset)
  const length = byWord ? (back ? WORD_BACK : WORD_ON).exec(beside)?.[0].length || 1 : letterOf(beside, back)
  return back ? [[block, offset - length], at] : [at, [block, offset + length]]
}

function letterOf(beside: string, last: boolean): number {
  const near = last ? beside.slice(-LETTER_MOST) : beside.slice(0, LETTER_MOST)
  const letters = [...LETTERS.segment(near)]
  return letters[last ? letters.length - 1 : 0].segment.length
}
