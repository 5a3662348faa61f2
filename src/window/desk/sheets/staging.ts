import { compare } from '../../../common/editor'
import { clockOf } from '../../page'
import { steadyFloating } from '../../page/floating'
import { watchLateFaces } from '../../pour'
import { state } from '../../working'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { everyView, inView, standing } from '../views'
import { CHUNK_FROM, drawSeen, drawSheets, emptyFar, isNear, onReach, seenSheets, waits, watchedBy } from './chunks'
import { fitAround, fitPaper, viewAtDeskMiddle, viewRead } from './fitting'
import { keepReading, onLaid } from './keeping'
import { beginOf, bodyOf, pour, pourOn, settled } from './pages'
import { isOld, renew } from './renewing'
import { paintHead, readDrawing } from './typesetting'

// What is not needed at once is poured when the window has time, one sheet after the other, in every chapter on the
// paper. And work in a chapter that is not in force.

/** The latest a booked pour begins, however busy the window is, in milliseconds. */
const SETTLE_LATEST = 100
/** A slice of idle time with less left than this begins no further sheet. */
const SLICE_LEAST = 2
/** No sheet begins after so much of it: what is done behind the last one takes its time, too. */
const SLICE_MOST = 25
/** So long after a key the author may be at a pause, in milliseconds. */
const PAUSE = 150
const paused = clockOf(() => settle())
/** Whether a key or a press waits for the slice to end. */
const awaited = (): boolean => (navigator as { scheduling?: { isInputPending(): boolean } }).scheduling?.isInputPending() === true
/** Begins a slice. What it answers tells whether another sheet has room in it. */
export function sliceOf(deadline: IdleDeadline): () => boolean {
  const began = performance.now()
  return () => deadline.timeRemaining() > SLICE_LEAST && performance.now() - began < SLICE_MOST && !awaited()
}

/**
 * Does something that draws or measures in another chapter, in whichever half it stands, and puts the one in force back.
 * For work that waits for nothing.
 */
export function withView<T>(view: View, work: () => T): T {
  if (view === desk.view) return work()
  try {
    return inView(view, () => {
      const done = work()
      settle()
      return done
    })
  } finally {
    rooms.writing.layCaret()
  }
}

/**
 * Ends in a chapter what was begun there before a wait, wherever the caret has gone since. Answers nothing where the
 * chapter has left the paper.
 */
export const atHome = <T>(home: View, work: () => T): T | undefined => standing(home) ? withView(home, work) : undefined

/** The chapter whose sheets are to follow next: the one in force, then the nearest to what the author sees. */
function owing(): View | null {
  const views = everyView()
  if (!settled()) return desk.view
  if (views.every(settled)) return null
  const seen = views.indexOf(viewAtDeskMiddle()!)
  const away = (view: View) => Math.abs(views.indexOf(view) - seen)
  return views.reduce<View | null>((nearest, view) => settled(view) || (nearest && away(nearest) <= away(view)) ? nearest : view, null)
}

/** One for all chapters: each would begin a sheet of its own, however late it is. */
let booked = false

/** Books the rest of the pours, where any chapter on the paper owes one. */
export function settle(): void {
  if (booked || rooms.writing.composing() || (settled() && everyView().every(settled))) return
  booked = true
  requestIdleCallback(deadline => {
    booked = false
    const view = owing()
    if (view) atHome(view, () => catchUp(deadline))
  }, { timeout: SETTLE_LATEST })
}

function catchUp(deadline: IdleDeadline): void {
  // Hidden, every height is 0, and all the rest would land on one sheet. The next paint of the desk books it again.
  if (rooms.writing.composing() || !desk.view.openDoc || settled() || state.view !== 'manuscript') return
  // A shorter paper may roll the desk, and a roll ends the list that the author is in: the next letter would go into the text.
  steadyFloating()
  if (!isOld(desk.view)) closeSeam()
  // What the author sees is measured with every key. The rest is for a pause.
  if (rooms.writing.typing()) return paused.set(PAUSE)
  if (isOld(desk.view)) {
    renewOwed()
    return settle()
  }
  const hasRoom = sliceOf(deadline)
  const { known, pages: { length: before } } = desk.view
  const read = viewRead()
  const follow = keepReading()
  rooms.writing.keepSelection(() => {
    // The seam may have been the last of it: behind the end of the chapter no sheet begins.
    for (let some = false; !settled() && (!some || hasRoom()); some = true) pourOn(1)
  })
  const grown = desk.view.pages.length !== before
  if (!grown) rooms.footnotes.bibliographyOn()
  if (grown && (settled() || read)) fitAround(read)
  const poured = desk.view.pages.length
  follow()
  emptyFar(known, Math.min(desk.view.known, poured))
  // Those that had to be laid for the place the author reads are to be drawn.
  if (settled() || desk.view.pages.length !== poured) watchSheets()
  if (settled()) {
    rooms.writing.layCaret()
    rooms.finds.paintFinds()
  }
  settle()
}

/**
 * An earlier pour may have ended between two sheets that the author has come to since. The lower one would say lines twice, and what
 * is written there would stand on the other alone.
 */
function closeSeam(): void {
  const { pages } = desk.view
  const seen = seenSheets()
  const first = seen.find(index => index && compare(pages[index].from, pages[index - 1].to) !== 0)
  if (first === undefined) return
  const [before, read, follow] = [pages.length, viewRead(), keepReading()]
  rooms.writing.keepSelection(() => pour(first, pages[first - 1].to, null, seen.at(-1)! + 1 - first))
  if (desk.view.pages.length === before) rooms.footnotes.bibliographyOn()
  else {
    fitAround(read)
    watchSheets()
  }
  follow()
}

/** Lays the chapter in force anew, where it still stands as before a change. */
export function renewOwed(): void {
  if (!isOld(desk.view)) return
  fitAround(viewRead(), renew)
  watchSheets()
  drawSeen()
}

/**
 * Notes or citations of the chapter in force say something else, though no word of its text has changed. The sheets the author
 * sees are poured at once, the others when the window has time.
 */
export const pourFigures = (): void => pourSeen(readDrawing())

function pourSeen(moved: boolean): void {
  const { pages, known } = desk.view
  const seen = moved ? seenSheets().filter(index => index >= known) : []
  if (seen.length) rooms.writing.keepSelection(() => pour(seen[0], beginOf(seen[0]), pages[seen.at(-1)!].from, 1))
  fitPaper()
  settle()
}

// The words are the same, and may take more lines or fewer than were measured.
watchLateFaces(() => ({ docs: everyView().flatMap(view => view.openDoc ?? []), body: bodyOf(0) }), () => {
  for (const view of everyView()) atHome(view, () => {
    Object.assign(view, { known: 0, stale: true })
    paintHead()
    if (state.view === 'manuscript' && !rooms.writing.composing()) pourSeen(true)
  })
})

/** Forgets what was measured of the chapter in force. */
export function dropSettling(): void {
  Object.assign(desk.view, { known: 0, stale: false, countedId: null })
}

/** Begins to watch the sheets of the chapter in force anew: after their number, their height or their desk changed. */
export function watchSheets(): void {
  const { view } = desk
  view.loader?.disconnect()
  if (view.pages.length < CHUNK_FROM && !waits(view.stack)) {
    view.loader = null
    // Those that were emptied while the chapter was longer.
    return drawSheets()
  }
  view.loader = watchedBy(reports => atHome(view, () => {
    const now = reports.filter(({ target }) => !counted(target))
    if (now.length < reports.length) document.addEventListener('compositionend', () => atHome(view, watchSheets), { once: true })
    drawNear(view, onReach(now))
    settle()
  }))
}

onLaid(watchSheets)

/**
 * Whether a sheet stands in front of a character half built. The browser has counted the text up to there, and where some of it comes
 * or goes it writes elsewhere.
 */
const counted = (sheet: Element): boolean =>
  rooms.writing.composing() && Boolean(sheet.compareDocumentPosition(getSelection()!.focusNode ?? sheet) & Node.DOCUMENT_POSITION_FOLLOWING)

/** Draws sheets that are not seen yet, when the window has time. The author may have gone on from them. */
function drawNear(view: View, sheets: readonly number[]): void {
  if (sheets.length) requestIdleCallback(deadline => atHome(view, () => {
    if (rooms.writing.composing()) return document.addEventListener('compositionend', () => drawNear(view, sheets), { once: true })
    steadyFloating()
    const left = sheets.filter(index => view.stack.children[index] && isNear(view.stack.children[index]))
    const hasRoom = sliceOf(deadline)
    // One above those that are seen may hand text on to them.
    const follow = keepReading()
    do drawSheets(left.splice(0, 1))
    while (left.length && hasRoom())
    follow()
    drawNear(view, left)
  }), { timeout: SETTLE_LATEST })
}

/** Draws the text of a sheet that stands empty. */
export function fillSheet(index: number): void {
  drawSheets([index])
  settle()
}

/** Ends the watch of a chapter that leaves the paper. */
export function stopView(view: View): void {
  view.loader?.disconnect()
  view.loader = null
}
