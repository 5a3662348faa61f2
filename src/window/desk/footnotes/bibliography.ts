import { citedSources, citeEntry, type Source } from '../../../common/cite'
import { citedIn, showsNothing, type Doc } from '../../../common/editor'
import { listNamed } from '../../../common/export'
import type { TreeChapter } from '../../../common/records'
import { chapterIds, chaptersIn } from '../../../common/tree'
import { sourcesTitleKey } from '../../../common/typeset'
import { t } from '../../page'
import { bibliographyNode, foliosOver, paperInto, partBibliography } from '../../pour'
import { tree } from '../order'
import { rooms } from '../rooms'
import { bodyOf, countSheets, drawSheets, dropCount, fitPaper, typesetHeld } from '../sheets'
import { desk } from '../state'
import { inView, viewAnywhere } from '../views'
import { citeStyleNow } from './citations'
import { shelf } from './sources'
import './bibliography.css'

// The list of sources as the book will have it: in an empty document that keeps its place, else under the volume's last chapter. It
// is no sheet of the chapter: a pour takes it off first and the next fitting of the paper draws it again.

export function bibliographyOff(): void {
  const { stack } = desk.view
  while (stack.lastElementChild?.matches('.bibliography')) stack.lastElementChild.remove()
  stack.lastElementChild?.querySelector(':scope > .sheet-body > .bibflow')?.remove()
}

/** The empty document that keeps the place of the list. What the author types is in no count yet. */
const placeOfList = (): TreeChapter | undefined => chaptersIn(tree.chapterTree).find(({ id, title, words, unprinted }) =>
  (id === desk.view.shownDocId ? showsNothing(desk.view.openDoc!) : !words) && !unprinted && listNamed(title) === 'sources')

/** Where the list stands in the chapter in force: in place of its text, on leaves behind it, or from under its last line on; null where it does not. */
function listHere(): 'place' | 'leaf' | 'text' | null {
  const { openDoc, shownDocId, pages } = desk.view
  if (!openDoc || !pages.length) return null
  const place = placeOfList()
  if (place) return place.id === shownDocId ? 'place' : null
  return chapterIds(tree.chapterTree).at(-1) !== shownDocId ? null : typesetHeld?.sourcesOwnPage === false ? 'text' : 'leaf'
}

function sourcesNow(): Source[] {
  const { openDoc, citedElsewhere } = desk.view
  return citedSources([new Map(citedElsewhere.map(id => [id, 1])), citedIn(openDoc!)], shelf, typesetHeld?.sourcesOrder as string | undefined)
}

/** The leaves that the paper of each chapter was last fitted to. */
const fitted = new WeakMap<HTMLElement, number>()
/** The leaves that belong to a chapter because it keeps the place of the list. */
const placed = new WeakMap<Doc, number>()

/** What the list held when the sheets of the document that keeps its place were last counted from elsewhere. */
let counted = ''

/**
 * How many sheets the list adds to the chapter in force; null where it keeps the place of one that is still to be drawn. Asked
 * once for every chapter that is opened, which is when the sources cited in all the others are known.
 */
export function listSheets(): number | null {
  const own = placed.get(desk.view.openDoc!)
  if (own !== undefined) return own
  const place = placeOfList()
  if (place?.id === desk.view.shownDocId) return null
  const now = place ? JSON.stringify([place.id, sourcesNow().map(({ id }) => id)]) : counted
  if (place && now !== counted && !viewAnywhere(place.id)) {
    dropCount(place)
    rooms.tree.countOwed()
  }
  counted = now
  return 0
}

/** Draws the list. The paper is fitted where the list has become longer or shorter by a leaf, unless that is what goes on already. */
export function bibliographyOn(fitting = false): void {
  const { stack, openDoc, pages, countedId } = desk.view
  const where = listHere()
  const sources = where ? sourcesNow() : []
  // The text it follows may stand empty, far from what the author sees.
  if (sources.length && where !== 'leaf') drawSheets([pages.length - 1])
  bibliographyOff()
  const sheets = stack.childElementCount
  if (sources.length) drawList(sources, where!)
  const leaves = stack.childElementCount - sheets
  if (leaves) foliosOver(stack)
  const own = where === 'place' ? leaves : 0
  if (openDoc && own !== (placed.get(openDoc) ?? (where === 'place' ? null : 0))) {
    placed.set(openDoc, own)
    if (countedId) countSheets()
  }
  if (fitting) fitted.set(stack, leaves)
  else if (leaves !== (fitted.get(stack) ?? 0)) fitPaper()
}

/**
 * Draws the list in the half in force before its paper is fitted. No other chapters are asked than the one that carries it, the ones
 * that may keep its place, and those where it has stood.
 */
export function bibliographiesOn(): void {
  const chapters = chaptersIn(tree.chapterTree)
  const named = new Set(chapters.filter(({ title }) => listNamed(title) === 'sources').map(({ id }) => id)).add(chapters.at(-1)?.id ?? '')
  for (const view of desk.half.paperViews) {
    if (drawn.has(view.stack) || named.has(view.shownDocId ?? '')) inView(view, () => bibliographyOn(true))
  }
}

/** The list of each chapter as last drawn, and what it was made of. Most pours change nothing of it. */
const drawn = new WeakMap<HTMLElement, { from: string; list: HTMLElement; leaves: readonly HTMLElement[] }>()

function drawList(sources: readonly Source[], where: 'place' | 'leaf' | 'text'): void {
  const { stack, drawing } = desk.view
  const last = stack.lastElementChild as HTMLElement
  const body = bodyOf(stack.childElementCount - 1)!
  const ownPage = where === 'leaf'
  const style = citeStyleNow()
  // In its place the list goes by the document's own head.
  const title = where === 'place' && last.querySelector(':scope > .chead') ? '' : t(sourcesTitleKey(typesetHeld))
  const entries = sources.map(source => citeEntry(source, style))
  // Under a text it matters how much of the sheet is left.
  const room = ownPage ? 0 : body.getBoundingClientRect().bottom - (body.lastElementChild ?? body).getBoundingClientRect().bottom
  // Where the chapter lies on its paper changes nothing of the list.
  const set = stack.style.cssText.replace(/(?<![\w-])(?:transform|position|left|top): [^;]*;/g, '')
  const from = JSON.stringify([title, entries, where, Math.round(room), stack.className, set, last.dataset.page])
  const before = drawn.get(stack)
  if (before?.from === from) {
    if (!ownPage && !before.leaves.some(leaf => leaf.contains(before.list))) body.append(before.list)
    stack.append(...before.leaves)
    return
  }
  const list = bibliographyNode(title, entries, ownPage)
  // It begins on the empty lines, which the book leaves out.
  if (where === 'place') list.style.marginTop = `${-blankHeight(body)}px`
  ;(ownPage ? stack : body).append(list)
  partBibliography(stack, list)
  const leaves = [...stack.children].slice([...stack.children].indexOf(last) + 1) as HTMLElement[]
  for (const leaf of leaves) {
    leaf.dataset.page = last.dataset.page ?? '0'
    paperInto(leaf, drawing)
  }
  drawn.set(stack, { from, list, leaves })
}

/** How high a body is filled with lines, in its own pixels. */
function blankHeight(body: HTMLElement): number {
  const [first, last] = [body.firstElementChild, body.lastElementChild] as (HTMLElement | null)[]
  return first && last ? last.offsetTop + last.offsetHeight - first.offsetTop : 0
}
