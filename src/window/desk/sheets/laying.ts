import { clamp, compare, endOf, type Doc, type Place } from '../../../common/editor'
import { pageMm } from '../../../common/volume'
import { el } from '../../page'
import { imageHomeOf, loadFaces, newSheetIn } from '../../pour'
import { state } from '../../working'
import { workspace } from '../frame'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { eachPane, inView } from '../views'
import { CHUNK_FROM, drawSeen, markUndrawn } from './chunks'
import { fitAround, fitPaper, viewAtDeskMiddle } from './fitting'
import { bodyOf, countSheets, newSheet, pour, POUR_OPEN, pourOn, settled } from './pages'
import { recallPages } from './remembered'
import { dropSettling, settle, watchSheets } from './staging'
import { paintHead, paintRunhead, readDrawing, sheetsOf, typesetHere, typesetOn } from './typesetting'

// A chapter laid onto fresh paper. All that its sheets are measured in comes first, so that between the paper's old text
// and its new one nobody finds it empty, and no key is struck at nothing.

/** Waits for what the sheets of these chapters are measured in. Answers whether any of it had still to come. */
export function facesCome(docs: readonly Doc[]): Promise<boolean> {
  const stack = el('div', 'stack')
  stack.hidden = true
  workspace.append(stack)
  typesetOn(stack)
  const come = loadFaces(docs, newSheetIn(stack), imageHomeOf(state.book?.dir))
  stack.remove()
  return come
}

/**
 * Empties the stack in force and lays the first sheet for a chapter, head and typesetting on it, since both decide how
 * much text it takes.
 */
function paperFor(doc: Doc): void {
  const { view } = desk
  const { stack } = view
  stack.replaceChildren()
  view.pages = []
  dropSettling()
  // They were measured against paragraphs that are gone.
  rooms.checks.clearWaves()
  view.openDoc = doc
  formatHere()
  paintHead(newSheet().parentElement)
}

/** Format and typesetting of the volume, on the stack in force. */
function formatHere(): void {
  const { style } = desk.view.stack
  const [width, height] = pageMm(state.book)
  style.setProperty('--page-width', `${width}mm`)
  style.setProperty('--page-height', `${height}mm`)
  typesetHere()
}

/** Lays a chapter on the stack in force and pours as much of it as an offset of the desk needs; the rest follows in idle time. */
export function paginate(doc: Doc, place = 0): void {
  paperFor(doc)
  pourFirst()
  fitPaper()
  rollTo(place)
  watchSheets()
  rooms.cards.paintNotes()
  rooms.finds.paintFinds()
}

/** Lays a chapter beside the one in force. What is not known of it or seen follows in idle time. */
export function pourBeside(doc: Doc): void {
  paperFor(doc)
  pourFirst()
  watchSheets()
  rooms.finds.paintFinds()
  settle()
}

/**
 * Empties the sheets of chapters beside the one in force, after a change of format or typesetting, and leaves them standing for
 * about the text they held. Nothing is measured: with the text still on them, all of it would be laid out once more.
 */
export function emptyBeside(views: readonly View[]): void {
  for (const view of views) inView(view, () => {
    rooms.footnotes.bibliographyOff()
    rooms.checks.clearWaves()
    dropSettling()
    view.stale = true
    const { openDoc, pages } = view
    view.pages = pages.map(({ from, to }) => ({ from: clamp(openDoc!, from), to: clamp(openDoc!, to) }))
    sheetsOf(view.stack).forEach(markUndrawn)
    formatHere()
  })
}

/** Draws at once what the author sees of these chapters. The rest follows when the window has time. */
export function drawBeside(views: readonly View[]): void {
  // Each head is measured. Once all sheets stand in the new format, that takes one layout.
  for (const view of views) inView(view, paintHead)
  eachPane(() => fitAround(viewAtDeskMiddle()))
  for (const view of views) inView(view, () => {
    watchSheets()
    drawSeen()
  })
  settle()
}

function pourFirst(): void {
  const recalled = recallPages()
  if (recalled) layRecalled(recalled)
  else pour(0, [0, 0], null, POUR_OPEN)
}

/** Lays the sheets of a chapter whose pages are remembered. Each is drawn when it is first seen. */
function layRecalled(recalled: Pick<View, 'pages' | 'known'>): void {
  const { view } = desk
  Object.assign(view, recalled)
  while (view.stack.childElementCount < view.pages.length) newSheet()
  sheetsOf(view.stack).forEach((sheet, index) => {
    markUndrawn(sheet)
    paintRunhead(sheet, index)
  })
  if (settled()) countSheets()
}

/** A change over more sheets than this is not poured in one go. */
const WIDE = 12
/** Whether a change between two sheets is one that `drawAnew` is for. */
export const isWide = (from: number, to: number): boolean => to - from > WIDE && desk.view.pages.length >= CHUNK_FROM

/**
 * Draws the chapter in force anew from a sheet on, after a change all over it. The author sees it at once where the desk stands;
 * where each sheet ends now is measured when the window has time, and until then `moved` says about where.
 */
export function drawAnew(first: number, moved: (place: Place) => Place): void {
  const { view } = desk
  rooms.footnotes.bibliographyOff()
  rooms.checks.clearWaves()
  for (let index = first; index < view.pages.length; index++) {
    const { from, to } = view.pages[index]
    view.pages[index] = { from: index > first ? moved(from) : from, to: moved(to) }
    markUndrawn(bodyOf(index)!.parentElement!)
  }
  view.known = Math.min(view.known, first)
  view.stale = true
  readDrawing()
  drawSeen()
  rooms.footnotes.bibliographyOn()
  // The sheets next to those in view were near before, and are to be reported once more.
  watchSheets()
  settle()
}

/** Rolls the desk to an offset, pouring on until it reaches so far or the chapter ends. */
export function rollTo(place: number): void {
  const surface = desk.half.desk
  while (place > surface.scrollHeight - surface.clientHeight && !settled()) {
    pourOn(POUR_OPEN)
    fitPaper()
  }
  surface.scrollTop = place
  drawSeen()
  settle()
}

/**
 * Pours on until a place of the chapter stands on a sheet. Whoever puts something there asks first. Sheets below the
 * measured ones hold their text all the same, so a place on them costs nothing.
 */
export function reach(place: Place): void {
  const { view } = desk
  if (!view.openDoc || !view.pages.length) return
  const end = endOf(view.openDoc)
  const before = view.pages.length
  const stands = () => view.pages.some(({ from, to }) => compare(from, place) <= 0 && (compare(place, to) < 0 || compare(to, end) >= 0))
  while (!settled() && !stands()) pourOn(POUR_OPEN)
  if (view.pages.length === before) return rooms.footnotes.bibliographyOn()
  fitPaper()
  watchSheets()
  rooms.finds.paintFinds()
}
