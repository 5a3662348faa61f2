import { compare, endOf, type Place } from '../../../common/editor'
import { isChapter } from '../../../common/tree'
import { carryOf, fillFrom, holdsEnd, newSheetIn, stalls } from '../../pour'
import { treeNode } from '../order'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { breakKey, dropCount, paintAllFolios, paintRunhead, readDrawing } from './typesetting'

// The register of a chapter's pages: which stretch of it stands on which sheet. Where a sheet ends is measured on the
// sheet itself, so only as much of the register is measured as the author can see, and the rest follows when the window
// has time. Everything here is about the chapter in force.

/** Sheets measured at once after an edit: the desk shows two at most. */
export const POUR_NOW = 3
/** Sheets measured in one go on the way to a place. */
export const POUR_OPEN = 5

/** Sheets that stand for a remembered or reckoned stretch, whose text was not drawn yet. */
export const undrawn = new WeakSet<Element>()

/** The body of a sheet; the first one carries the chapter's head before it. */
export const bodyOf = (index: number): HTMLElement | null => desk.view.stack.children[index]?.querySelector<HTMLElement>(':scope > .sheet-body') ?? null

/** Where a sheet begins. Under the last measured one the register may still say where the text stood before. */
export function beginOf(index: number): Place {
  const { pages, known } = desk.view
  return index && index <= known ? pages[index - 1].to : pages[index].from
}

/** Whether a sheet holds no text, but the rest of the notes or the chapter's head alone. */
export const isBare = (index: number): boolean => desk.view.stack.children[index]?.hasAttribute('data-bare') === true

/** Appends a sheet. This, `laySheets` and `dropSheets` are the only ways in and out of a stack. */
export function newSheet(): HTMLElement {
  const body = newSheetIn(desk.view.stack, desk.view.drawing)
  sheetsMoved(1)
  return body
}

/** Appends sheets until so many stand, their running heads on them. */
export function laySheets(count: number): void {
  const { stack, drawing } = desk.view
  const were = stack.childElementCount
  for (let index = were; index < count; index++) paintRunhead(newSheetIn(stack, drawing).parentElement, index)
  if (count > were) sheetsMoved(count - were)
}

/** Takes sheets off the end until so many stand. */
export function dropSheets(keep: number): void {
  // The leaf of sources is no sheet of the chapter and does not count.
  rooms.footnotes.bibliographyOff()
  const { stack } = desk.view
  const gone = stack.childElementCount - keep
  for (let count = 0; count < gone; count++) stack.lastElementChild!.remove()
  if (gone > 0) sheetsMoved(-gone)
}

/** Whether a whole chapter stands on measured sheets, by default the one in force. */
export function settled({ openDoc, pages, known } = desk.view): boolean {
  return !pages.length || !openDoc || (known === pages.length && compare(pages[known - 1].to, endOf(openDoc)) >= 0)
}

/**
 * Pours from sheet `at`, beginning at a place. `past` is where the change being poured ends; `limit` how many sheets may
 * be measured now, 0 for as many as it takes. Answers whether it stopped there and still owes sheets.
 */
export function pour(at: number, from: Place, past: Place | null = null, limit = 0): boolean {
  const { view } = desk
  const doc = view.openDoc!
  const { pages } = view
  const end = endOf(doc)
  readDrawing()
  rooms.footnotes.bibliographyOff()
  /** From this sheet on a break that stands says nothing. */
  const stale = view.stale && at <= view.known ? view.known : Infinity
  let before = at ? carryOf(bodyOf(at - 1)!) : ''
  for (let index = at; ; index++) {
    const body = bodyOf(index) ?? newSheet()
    const old = pages[index] as typeof pages[number] | undefined
    const carried = carryOf(body)
    // An empty last paragraph ends where it begins: as it goes overleaf the break says nothing of it.
    const ended = old !== undefined && holdsEnd(body, end, old.to)
    const to = fillFrom(body, doc, from, view.drawing)
    undrawn.delete(body.parentElement!)
    const carry = carryOf(body)
    pages[index] = { from, to }
    paintRunhead(body.parentElement, index)
    if (holdsEnd(body, end, to) || stalls(body, from, to, before)) {
      dropSheets(index + 1)
      pages.length = index + 1
      if (index >= stale) view.stale = false
      measured(at, index, true)
      return false
    }
    // An earlier pour may have stopped here, and the sheet below begin elsewhere.
    const goesOn = !pages[index + 1] || compare(pages[index + 1].from, to) === 0
    const sameBreak = index < stale && old && !ended && goesOn && compare(old.to, to) === 0
    if (sameBreak && carried === carry && (!past || compare(past, to) < 0)) {
      measured(at, index, true)
      return false
    }
    from = to
    before = carry
    // Where the break stands as it was, nothing would show later that the sheet below was left unmeasured.
    if (limit && index + 1 - at >= limit && !sameBreak && compare(to, end) < 0 && (!past || compare(past, to) <= 0)) {
      // Sheets that began within the change show text that is gone. They are poured with the rest.
      for (let below = index + 1; past && below < pages.length && compare(pages[below].from, past) <= 0; below++) bodyOf(below)?.replaceChildren()
      measured(at, index, false)
      return true
    }
  }
}

/** Pours on from where the measured part ends. */
export function pourOn(limit: number): void {
  const { known, pages } = desk.view
  pour(known, known ? pages[known - 1].to : [0, 0], null, limit)
}

/**
 * Records that the sheets `at` to `through` were measured; `whole` where nothing below them moved any more. It never
 * claims too much: a break that was not measured would stand in the wrong place, and the caret with it.
 */
export function measured(at: number, through: number, whole: boolean): void {
  const { view } = desk
  const { pages } = view
  if (at <= view.known) {
    if (!whole) view.known = through + 1
    else if (through >= view.known) view.known = seamBelow(through + 1)
  }
  view.known = Math.min(view.known, pages.length)
  if (view.countedId === null && settled()) countSheets()
}

/**
 * The first sheet from `index` on that does not begin where the one before it ends: an earlier pour stopped above it. One that
 * holds no text may be left of a passage that is gone.
 */
function seamBelow(index: number): number {
  const { pages } = desk.view
  while (index < pages.length && compare(pages[index].from, pages[index - 1].to) === 0 && compare(pages[index].from, pages[index].to) < 0) index++
  return index
}

/** Takes the chapter's count of sheets into its entry; from here on it follows every sheet that comes or goes. */
export function countSheets(): void {
  const { view } = desk
  const node = treeNode(view.shownDocId)
  if (!isChapter(node)) return
  view.countedId = node.id
  const key = breakKey()
  const list = rooms.footnotes.listSheets()
  const count = view.pages.length + (list ?? 0)
  if (list === null || (node.pages === count && node.pagesKey === key)) return
  node.pages = count
  node.pagesKey = key
  rooms.tree.paintExtent()
  paintAllFolios()
  rooms.tree.saveCounts()
}

/** A chapter is left before all of its sheets were measured. How many they are is counted when the window has time. */
export function oweCount(view: View): void {
  const node = treeNode(view.countedId)
  if (!isChapter(node) || settled(view)) return
  view.countedId = null
  dropCount(node)
  rooms.tree.saveCounts()
  // Only then is it off the paper.
  requestIdleCallback(() => rooms.tree.countOwed())
}

function sheetsMoved(count: number): void {
  const { view } = desk
  const node = treeNode(view.countedId)
  if (!isChapter(node) || !Number.isFinite(node.pages)) return
  node.pages! += count
  view.pagesDirty = true
  rooms.tree.paintExtent()
  paintAllFolios()
}
