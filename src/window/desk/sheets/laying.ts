import type { Doc, Place } from '../../../common/editor'
import { el } from '../../page'
import { imageHomeOf, loadFaces, newSheetIn } from '../../pour'
import { state } from '../../working'
import { workspace } from '../frame'
import { rooms } from '../rooms'
import { desk, type Page, type View } from '../state'
import { eachPane, everyView, inView } from '../views'
import { drawSeen, markUndrawn, seenSheets } from './chunks'
import { fitAround, fitPaper, viewAtDeskMiddle, viewRead } from './fitting'
import { countSheets, laySheets, newSheet, pour, POUR_OPEN, pourOn, settled } from './pages'
import { reckon, sheetWith } from './reckoning'
import { forgetPages, recallPages } from './remembered'
import { emptyOld, formatHere, renewLater } from './renewing'
import { dropSettling, settle, watchSheets } from './staging'
import { paintHead, sheetsOf, typesetOn } from './typesetting'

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

/** Lays the sheets of a chapter beside the one in force. They are drawn when they are seen, and measured in idle time. */
export function layBeside(doc: Doc): void {
  paperFor(doc)
  const recalled = recallPages()
  if (recalled) layRecalled(recalled)
  else reckon(0)
  watchSheets()
  rooms.finds.paintFinds()
  settle()
}

/**
 * Lays every chapter on the paper anew, after a change of format or typesetting or of texts. What the author sees of them and where
 * they write is drawn at once, the rest follows when the window has time.
 */
export function layAnew(): void {
  const views = everyView().filter(view => view.openDoc)
  forgetPages(...views.map(view => view.shownDocId))
  const now = views.filter(view => view === desk.view || inView(view, seenSheets).length)
  for (const view of views) now.includes(view) ? inView(view, emptyOld) : renewLater(view)
  // Each head is measured. Once all sheets stand in the new format, that takes one layout.
  for (const view of now) inView(view, paintHead)
  eachPane(() => fitAround(viewAtDeskMiddle()))
  for (const view of now) inView(view, () => {
    watchSheets()
    drawSeen()
  })
  // A short chapter stands whole at once.
  if (!settled() && !isWide(desk.view.pages.length)) fitAround(viewRead(), () => pourOn(POUR_OPEN))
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
  laySheets(view.pages.length)
  sheetsOf(view.stack).forEach(markUndrawn)
  if (settled()) countSheets()
}

/** A change over more sheets than this is not poured in one go. */
const WIDE = 12
/** Whether so many sheets are too many to be measured while the author waits. */
export const isWide = (sheets: number): boolean => sheets > WIDE

/**
 * Draws the chapter in force anew from a sheet on, after a change all over it. The author sees it at once where the desk stands;
 * where each sheet ends now is measured when the window has time, and until then `moved` says about where.
 */
export function drawAnew(first: number, moved: (place: Place) => Place): void {
  rooms.checks.clearWaves()
  layReckoned(first, desk.view.pages.map((page, index) => index < first ? page : { from: page.from, to: moved(page.to) }))
  drawSeen()
  settle()
}

/** Lays the sheets that are still to be measured for about the text they will hold. Emptied as they are, a caret on them keeps its place. */
const layRest = () => rooms.writing.keepSelection(() => layReckoned(desk.view.known))

function layReckoned(first: number, pages?: readonly Page[]): void {
  if (reckon(first, pages)) fitPaper()
  else rooms.footnotes.bibliographyOn()
  // The sheets next to those in view were near before, and are to be reported once more.
  watchSheets()
}

/** Rolls the desk to an offset, pouring on until it reaches so far, as long as that takes no more than a moment. */
export function rollTo(place: number): void {
  const surface = desk.half.desk
  const short = () => place > surface.scrollHeight - surface.clientHeight && !settled()
  for (const { known } = desk.view; short() && !isWide(desk.view.known - known);) {
    pourOn(POUR_OPEN)
    fitPaper()
  }
  if (short()) layRest()
  surface.scrollTop = place
  drawSeen()
  settle()
}

/**
 * Has a place of the chapter stand on a sheet, though that may not be measured yet. Whoever puts something there asks first, and has
 * the sheet drawn.
 */
export function reach(place: Place): void {
  const { openDoc, pages } = desk.view
  if (!openDoc || !pages.length || sheetWith(place) >= 0) return
  layRest()
  rooms.finds.paintFinds()
}
