import { compare, endOf, type Doc, type Place } from '../../../common/editor'
import { holdsEnd, reckonEnds } from '../../pour'
import { rooms } from '../rooms'
import { desk, type Page } from '../state'
import { markUndrawn } from './chunks'
import { bodyOf, dropSheets, laySheets } from './pages'
import { readDrawing, sheetsOf } from './typesetting'

// Sheets that stand for about the text they will hold. To measure all that a wide change has moved would take seconds, so the register
// is reckoned at once, what the author sees is drawn, and the rest is measured when the window has time.

/**
 * The register in the place of one that a wide change has left about true from a sheet on: what stood on a sheet and is gone takes
 * none, and what came in takes as many as it is likely to need.
 */
function reckonPages(doc: Doc, pages: readonly Page[], first: number): Page[] {
  const laid = pages.slice(0, first)
  const end = endOf(doc)
  for (const to of [...pages.slice(first, -1).map(page => page.to), end]) {
    const from = laid.at(-1)?.to ?? [0, 0]
    // An empty last paragraph takes a sheet all the same, where it does not stand on the one before.
    if (compare(to, from) <= 0 && (to !== end || laid.length > first || first && holdsEnd(bodyOf(first - 1)!, end, from))) continue
    for (const edge of [...reckonEnds(doc, from, to), to]) laid.push({ from: laid.at(-1)?.to ?? [0, 0], to: edge })
  }
  return laid
}

/**
 * Lays the sheets of the chapter in force from one on, for about the text that these pages say. Answers whether their number has
 * changed: who calls draws what is seen, fits the paper and watches the sheets.
 */
export function reckon(first: number, pages: readonly Page[] = desk.view.pages): boolean {
  const { view } = desk
  rooms.footnotes.bibliographyOff()
  const sheetsWere = view.pages.length
  view.pages = reckonPages(view.openDoc!, pages, first)
  view.known = Math.min(view.known, first)
  view.stale = true
  readDrawing()
  dropSheets(view.pages.length)
  laySheets(view.pages.length)
  sheetsOf(view.stack).slice(first).forEach(markUndrawn)
  return view.pages.length !== sheetsWere
}

/** The sheet of the chapter in force that a place stands on; -1 where the measured ones end above it and the others begin below. */
export function sheetWith(place: Place): number {
  const { openDoc, pages } = desk.view
  const end = endOf(openDoc!)
  return pages.findIndex(({ from, to }) => compare(from, place) <= 0 && (compare(place, to) < 0 || compare(to, end) >= 0))
}
