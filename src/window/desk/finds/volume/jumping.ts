import type { Spot } from '../../../../common/records'
import { desk } from '../../state'
import { NO_CHAPTER, NO_PLACE, openChapter, revealFoot, revealNote, revealSpot, type Went } from '../revealing'
import { ask } from './asking'
import { nearestIn, nearestInFoot } from './nearest'
import { list } from './panel'
import { about, draw, focusRow, type RowOf } from './rows'
import { finds } from './state'

/** The number of the latest jump. It alone decides where paper, list and focus end. */
let going = 0

async function goTo(spot: Spot, needle: string): Promise<Went> {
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
  const spot = finds.answer.docs.find(({ id }) => id === doc)?.spots[at]
  if (!spot) return
  const turn = ++going
  const held = document.activeElement
  const row: RowOf = (held && list.contains(held) && about(held)) || { kind: 'spot', doc, at }
  finds.openDocs.add(doc)
  finds.here = { doc, at }
  const { went } = await goTo(spot, finds.needle)
  if (turn !== going) return
  // The text has moved on since it was searched: no row is left that leads nowhere.
  if (!went) return ask()
  draw()
  focusRow(row)
}
