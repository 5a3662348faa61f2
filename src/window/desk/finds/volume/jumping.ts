import type { FoundAt } from '../../../../common/records'
import { desk } from '../../state'
import { onStack } from '../../views'
import { NO_CHAPTER, NO_PLACE, openChapter, revealFoot, revealNote, revealSpot, type Went } from '../revealing'
import { backToText } from '../selecting'
import { ask } from './asking'
import { nearestIn, nearestInFoot } from './nearest'
import { list } from './panel'
import { about, draw, focusRow, type RowOf } from './rows'
import { finds } from './state'

/** The number of the latest jump. It alone decides where paper, list and focus end. */
let going = 0
/** What the author has typed while the latest jump was on its way to another chapter: it is meant for the place there. Null while none is. */
let typed: string | null = null

/** Keeps a letter for the place that is still being gone to; false where none is. */
export function typeThere(letter: string): boolean {
  if (typed === null || (letter === ' ' && !typed)) return false
  typed += letter
  return true
}
// Who writes on in the text has given the jump up.
onStack('beforeinput', () => {
  if (typed !== null) going++
  typed = null
})

const spotAt = (doc: string, at: number) => finds.answer.docs.find(({ id }) => id === doc)?.spots[at]
/** Whether the place gone to last stands in text that can be typed over. A note is written on its card. */
export const stoodInText = (): boolean => finds.here !== null && spotAt(finds.here.doc, finds.here.at)?.where !== 'note'

async function goTo(spot: FoundAt, needle: string): Promise<Went> {
  const { chapter } = spot
  if (spot.where === 'note') return revealNote(chapter, spot.note)
  const turn = going
  if (!await openChapter(chapter)) return NO_CHAPTER
  // A later jump has taken the paper.
  if (turn !== going) return NO_PLACE
  const doc = desk.view.openDoc!
  if (spot.where === 'footnote') {
    const hit = nearestInFoot(doc, needle, spot)
    return hit ? revealFoot(spot.foot, hit.at, hit.length) : NO_PLACE
  }
  const hit = nearestIn(doc, needle, spot, spot.from)
  return hit ? revealSpot({ chapter, from: [hit.block, hit.at], to: [hit.block, hit.at + hit.length] }) : NO_PLACE
}

/** Goes to a place of the list. The row that led there keeps the focus, so that the arrow keys go on from it. */
export async function jump(doc: string, at: number): Promise<void> {
  const spot = spotAt(doc, at)
  if (!spot) return
  const turn = ++going
  const held = document.activeElement
  const row: RowOf = (held && list.contains(held) && about(held)) || { kind: 'spot', doc, at }
  finds.openDocs.add(doc)
  finds.here = { doc, at }
  typed = spot.where === 'note' ? null : ''
  let went = false
  let waits = ''
  try {
    ({ went } = await goTo(spot, finds.needle))
  } finally {
    if (turn === going) {
      waits = typed ?? ''
      typed = null
    }
  }
  if (turn !== going) return
  // The text has moved on since it was searched: no row is left that leads nowhere.
  if (!went) return ask()
  draw()
  focusRow(row)
  if (!waits) return
  backToText()
  const targetRanges = [new StaticRange(getSelection()!.getRangeAt(0))]
  desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: waits, targetRanges, bubbles: true, cancelable: true }))
}
