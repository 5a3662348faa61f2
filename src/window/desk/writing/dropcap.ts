import { blockLength, blockText } from '../../../common/editor'
import { desk } from '../state'
import { domPlace, lineOf, placeDom } from './places'

// The opening letter of a chapter may stand over several lines. To the browser it is a line of its own above all others: from it
// End and the arrow down would leave the paragraph, and Home on the first line leads no further than behind it.

/** What the style sheet makes large, and the blank behind it, which has no width. */
const OPENING = /^[\p{Ps}\p{Pe}\p{Pi}\p{Pf}\p{Po}]*.\p{M}*[\p{Ps}\p{Pe}\p{Pi}\p{Pf}\p{Po}]* */u

/** How many characters of a text stand large where its opening letter does, with the blank behind it. */
export const openingIn = (text: string): number => OPENING.exec(text)?.[0].length ?? 0

/** How many characters the opening letter takes in the paragraph of a node, with the blank behind it; 0 where there is none. */
export function openingOf(node: Node | null): number {
  const line = lineOf(node)
  if (line?.dataset.block !== '0' || line.dataset.at !== '0') return 0
  const lines = getComputedStyle(line, '::first-letter').getPropertyValue('initial-letter')
  return !lines || lines === 'normal' ? 0 : openingIn(blockText(desk.view.openDoc!.blocks[0]))
}

function goTo(offset: number, extend: boolean): void {
  const position = placeDom([0, offset])
  if (position) extend ? getSelection()!.extend(...position) : getSelection()!.collapse(...position)
}

/** Whether the selection's moving end stands no further in than behind the opening letter. */
function atOpening(opening: number): boolean {
  const { focusNode, focusOffset } = getSelection()!
  return opening > 0 && (domPlace(focusNode, focusOffset)?.[1] ?? Infinity) <= opening
}

/** Steps from the opening letter onto the line beside it, from where the browser goes on; false where nothing stands there. */
export function leaveOpening(extend: boolean): boolean {
  const opening = openingOf(getSelection()!.focusNode)
  if (!atOpening(opening)) return true
  const length = blockLength(desk.view.openDoc!.blocks[0])
  const position = placeDom([0, opening])
  // Where the letter is set apart from the words, the place behind it is still its own.
  const own = position?.[0] instanceof Text && position[1] === position[0].length
  goTo(Math.min(length, opening + Number(own)), extend)
  return length > opening
}

/** To the head of a line, which on the first one is in front of the opening letter. */
export function toLineHead(extend: boolean): void {
  const selection = getSelection()!
  const opening = openingOf(selection.focusNode)
  selection.modify(extend ? 'extend' : 'move', 'backward', 'lineboundary')
  if (atOpening(opening)) goTo(0, extend)
}
