import { state } from '../../working'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { inView, standing } from '../views'
import { CHUNK_FROM, drawSheets, onReach, watchedBy } from './chunks'
import { fitAround, viewAtDeskMiddle } from './fitting'
import { pourContext, pourOn, settled } from './pages'

// What is not needed at once is poured when the window has time, one sheet after the other, in every chapter on the
// paper. And work in a chapter that is not in force.

/** The latest a booked pour begins, however busy the window is, in milliseconds. */
const SETTLE_LATEST = 100
/** A slice of idle time with less left than this begins no further sheet. */
const SLICE_LEAST = 2
/** Whether a key or a press waits for the slice to end. */
const awaited = (): boolean => (navigator as { scheduling?: { isInputPending(): boolean } }).scheduling?.isInputPending() === true

/**
 * Does something that draws or measures in another chapter, in whichever half it stands, and puts the one in force back.
 * For work that waits for nothing.
 */
export function withView<T>(view: View, work: () => T): T {
  if (view === desk.view) return work()
  try {
    return inView(view, () => {
      pourContext()
      const done = work()
      settle()
      return done
    })
  } finally {
    pourContext()
    rooms.writing.layCaret()
  }
}

/**
 * Ends in a chapter what was begun there before a wait, wherever the caret has gone since. Answers nothing where the
 * chapter has left the paper.
 */
export const atHome = <T>(home: View, work: () => T): T | undefined => standing(home) ? withView(home, work) : undefined

/** Books the rest of a pour, where the chapter in force owes one. */
export function settle(): void {
  const { view } = desk
  if (view.idler !== null || rooms.writing.composing() || !view.openDoc || settled()) return
  view.idler = requestIdleCallback(deadline => {
    view.idler = null
    atHome(view, () => catchUp(deadline))
  }, { timeout: SETTLE_LATEST })
}

function catchUp(deadline: IdleDeadline): void {
  // Hidden, every height is 0, and all the rest would land on one sheet. The next paint of the desk books it again.
  if (rooms.writing.composing() || !desk.view.openDoc || settled() || state.view !== 'manuscript') return
  // What the author sees is measured with every key. The rest is for a pause.
  if (rooms.writing.typing()) return settle()
  const { stack } = desk.view
  const before = stack.childElementCount
  rooms.writing.keepSelection(() => {
    do pourOn(1)
    while (!settled() && deadline.timeRemaining() > SLICE_LEAST && !awaited())
  })
  const grown = stack.childElementCount !== before
  // The chapters below are placed by this one's height.
  if (grown && (settled() || desk.half.paperViews.length > 1)) fitAround(desk.half.paperViews.length > 1 ? viewAtDeskMiddle() : null)
  if (!settled()) return settle()
  watchSheets()
  rooms.writing.layCaret()
}

/** Forgets what was measured of the chapter in force. */
export function dropSettling(): void {
  const { view } = desk
  if (view.idler !== null) cancelIdleCallback(view.idler)
  Object.assign(view, { idler: null, known: 0, countedId: null })
}

/** Begins to watch the sheets of the chapter in force anew: after their number, their height or their desk changed. */
export function watchSheets(): void {
  const { view } = desk
  view.loader?.disconnect()
  if (view.pages.length < CHUNK_FROM) {
    view.loader = null
    // Those that were emptied while the chapter was longer.
    return drawSheets()
  }
  view.loader = watchedBy(reports => atHome(view, () => {
    onReach(reports)
    settle()
  }))
}

/** Draws the text of a sheet that stands empty. */
export function fillSheet(index: number): void {
  drawSheets([index])
  settle()
}

/** Ends all that still runs for a chapter that leaves the paper. */
export function stopView(view: View): void {
  if (view.idler !== null) cancelIdleCallback(view.idler)
  view.idler = null
  view.loader?.disconnect()
  view.loader = null
}
