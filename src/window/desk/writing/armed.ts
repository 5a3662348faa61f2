import { compare, inheritedAt, inherits, marksOver, type Mark, type Marks, type MarksOver, type Place } from '../../../common/editor'
import { onKey, onSelection } from '../../page'
import { desk } from '../state'
import { selectionRange } from './cursor'

// What the next keystroke is written in. A tool used where nothing is selected changes no text: it arms marks for whatever
// is typed at that very place, and any step of the caret lets them go.

/** Marks laid over those of the place; null takes one off. */
export type Armed = { [M in Mark]?: Marks[M] | null }

export interface Pen {
  armed: Armed | null
  armedAt: Place | null
  /** The ink and the highlighter last picked, which the two colour tools wear. Null is the default colour. */
  lastColour: { c: string | null; m: string | null }
}

export const pen: Pen = { armed: null, armedAt: null, lastColour: { c: '#A8342A', m: '#FFE9A3' } }

export function disarm(): void {
  pen.armed = pen.armedAt = null
}

/** The marks a character typed at a place takes where something is armed there; null where nothing is. */
export function armedMarks(place: Place): Marks | null {
  const { armed, armedAt } = pen
  if (!armed || !armedAt || compare(place, armedAt) !== 0) return null
  const marks = Object.entries({ ...inheritedAt(desk.view.openDoc!, place), ...armed })
  return Object.fromEntries(marks.filter(([, value]) => value !== null && value !== undefined)) as Marks
}

/** Arms what all of a text that was taken out agreed on, so that a size the author chose outlives the last word set in it. */
export function armAgain(place: Place, over: MarksOver): void {
  const kept = Object.entries(over).filter(([name, value]) => inherits(name) && value !== null && value !== undefined)
  if (kept.length) Object.assign(pen, { armed: Object.fromEntries(kept) as Armed, armedAt: place })
}

/** The marks over a range as an edit reads them before it takes the range out. */
export const marksOf = (a: Place, b: Place): MarksOver => marksOver(desk.view.openDoc!, a, b)

function disarmWhereMoved(): void {
  if (!pen.armed) return
  // With the selection in a field of the toolbar, the caret still is where it was.
  const range = selectionRange()
  if (range && range.some(place => compare(place, pen.armedAt!) !== 0)) disarm()
}
onSelection(disarmWhereMoved)
// The browser tells of a step of the caret later than of a key that follows it fast.
onKey(disarmWhereMoved, true)
