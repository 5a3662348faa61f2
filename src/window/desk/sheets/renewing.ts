import { clamp } from '../../../common/editor'
import { pageMm } from '../../../common/volume'
import { state } from '../../working'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { reckon } from './reckoning'
import { paintHead, typesetHere } from './typesetting'

// Chapters on the paper that still stand as before a change of format, typesetting or text. One that nobody sees is laid anew when the
// window has time, or before the author writes there.

const old = new WeakSet<View>()

/** A chapter is to be laid anew when the window has time. */
export function renewLater(view: View): void {
  old.add(view)
  Object.assign(view, { known: 0, stale: true })
}

export const isOld = (view: View): boolean => old.has(view)

/** Format and typesetting of the volume, on the stack in force. */
export function formatHere(): void {
  const { style } = desk.view.stack
  const [width, height] = pageMm(state.book)
  style.setProperty('--page-width', `${width}mm`)
  style.setProperty('--page-height', `${height}mm`)
  typesetHere()
}

/**
 * Empties the sheets of the chapter in force, and leaves them standing in the format of now for about the text they held. Nothing is
 * measured: with the text still on them, all of it would be laid out once more.
 */
export function emptyOld(): void {
  const { view } = desk
  old.delete(view)
  rooms.checks.clearWaves()
  Object.assign(view, { known: 0, countedId: null })
  reckon(0, view.pages.map(({ from, to }) => ({ from, to: clamp(view.openDoc!, to) })))
  formatHere()
}

/** The same with its head on it. Whoever calls fits the paper. */
export function renew(): void {
  emptyOld()
  paintHead()
}
