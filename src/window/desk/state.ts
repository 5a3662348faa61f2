import type { Doc, Place } from '../../common/editor'
import { PLAIN, type Drawing } from '../pour'

// What the desk works on: chapters standing on paper, on one desk or on two side by side. One chapter is in force, the one
// the caret stands in, and every room of the desk works on `desk.view`. To work on another, point at it and back again.

/** A stretch of the chapter as it stands on one sheet: where its text begins, and where the next sheet's does. */
export interface Page { from: Place; to: Place }

/** One chapter on the paper: its stack of sheets, its document, and how far both agree. */
export interface View {
  readonly stack: HTMLElement
  /** Watches which sheets are near the window; long chapters only. */
  loader: IntersectionObserver | null
  openDoc: Doc | null
  /** The chapter the view shows; set before its file is read. */
  shownId: string | null
  /** The chapter `openDoc` was read from. Differs from `shownId` while the next one is still on its way. */
  shownDocId: string | null
  /** The folder of the volume `openDoc` belongs to: its text is written there, whichever volume is open by then. */
  dir: string | null
  /** The number of the read this view waits for, 0 when it waits for none. */
  readTurn: number
  /** What its sheets show beside its paragraphs, as they were last measured. */
  drawing: Drawing
  pages: Page[]
  /** How many entries of `pages`, from the top, are measured. The rest is reckoned and holds its text all the same. */
  known: number
  /** Whether sheets below the measured ones were drawn with numbers and citations that have moved since. */
  stale: boolean
  /** The chapter whose figure in the tree follows new and dropped sheets; none before its first whole pour. */
  countedId: string | null
  /** The number of sheets moved since the tree was last written. */
  pagesDirty: boolean
  dirty: boolean
  /** The file's time when this window last read or wrote it; 0 without a file. */
  chapterMtime: number
  /** The paragraph of the picture that stands picked. */
  pickedAt: number | null
  /** Sources that the volume's other chapters cite. */
  citedElsewhere: readonly string[]
}

/** One desk with its paper, its layers and its chapters. There is one, or two side by side. */
export interface Half {
  /** Another one where the half moves into the first desk, which stays in the window for good. */
  desk: HTMLElement
  readonly paper: HTMLElement
  readonly caretLayer: HTMLElement
  /** How large the caret layer is shown. A quotient of widths would be off by more and more towards the sheet's right edge. */
  scale: number
  readonly caretPin: HTMLElement
  readonly caret: HTMLElement
  /** Layers of marks, each drawn by its own room. */
  readonly waves: HTMLElement
  readonly hints: HTMLElement
  readonly checkLayer: HTMLElement
  readonly offers: HTMLElement
  readonly emptySel: HTMLElement
  readonly holdSel: HTMLElement
  readonly noteLayer: HTMLElement
  /** The chapters on the paper in the tree's order, top to bottom. */
  paperViews: View[]
  viewNow: View
  /** The chapters the paper was asked to show, as the author chose them. */
  shownWant: readonly string[]
}

export interface Desk {
  /** Left to right. */
  halves: Half[]
  half: Half
  /** The chapter in force; setting it puts another of the half's chapters in force and does nothing else. */
  view: View
}

export const desk: Desk = {
  halves: [],
  half: null as unknown as Half,
  get view() { return this.half.viewNow },
  set view(view) { this.half.viewNow = view },
}

/** A view that shows nothing yet. */
export const freshView = (stack: HTMLElement): View => ({
  stack, loader: null, openDoc: null, shownId: null, shownDocId: null, dir: null, readTurn: 0, drawing: PLAIN, pages: [], known: 0, stale: false, countedId: null,
  pagesDirty: false, dirty: false, chapterMtime: 0, pickedAt: null, citedElsewhere: [],
})
