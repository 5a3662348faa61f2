import { citedSources, citeEntry, type Source } from '../../../common/cite'
import { citedIn } from '../../../common/editor'
import { chapterIds } from '../../../common/tree'
import { sourcesTitleKey } from '../../../common/typeset'
import { t } from '../../page'
import { bibliographyNode, paperInto, partBibliography } from '../../pour'
import { tree } from '../order'
import { bodyOf, drawSheets, fitPaper, typesetHeld } from '../sheets'
import { desk } from '../state'
import { citeStyleNow } from './citations'
import { shelf } from './sources'
import './bibliography.css'

// The list of sources under the volume's last chapter, as the book will end with it. It is no sheet of the chapter: a pour takes it
// off first and the next fitting of the paper draws it again.

const LEAF = ':scope > .bibliography, :scope > .sheet:not(.bibliography) > .sheet-body > .bibflow'

export function bibliographyOff(): void {
  for (const leaf of desk.view.stack.querySelectorAll(LEAF)) leaf.remove()
}

/** The sources to list under the chapter in force: none unless it is the volume's last. */
function sourcesHere(): Source[] {
  const { openDoc, shownDocId, pages, citedElsewhere } = desk.view
  if (!openDoc || !pages.length || chapterIds(tree.chapterTree).at(-1) !== shownDocId) return []
  return citedSources([new Map(citedElsewhere.map(id => [id, 1])), citedIn(openDoc)], shelf, typesetHeld?.sourcesOrder as string | undefined)
}

/** The leaves that the paper of each chapter was last fitted to. */
const fitted = new WeakMap<HTMLElement, number>()

/** Draws the list. The paper is fitted where the list has become longer or shorter by a leaf, unless that is what goes on already. */
export function bibliographyOn(fitting = false): void {
  const { stack, pages } = desk.view
  const sources = sourcesHere()
  const ownPage = typesetHeld?.sourcesOwnPage !== false
  // The text it follows may stand empty, far from what the author sees.
  if (sources.length && !ownPage) drawSheets([pages.length - 1])
  bibliographyOff()
  const sheets = stack.childElementCount
  if (sources.length) drawList(sources, ownPage)
  const leaves = stack.childElementCount - sheets
  if (fitting) fitted.set(stack, leaves)
  else if (leaves !== (fitted.get(stack) ?? 0)) fitPaper()
}

/** The list of each chapter as last drawn, and what it was made of. Most pours change nothing of it. */
const drawn = new WeakMap<HTMLElement, { from: string; list: HTMLElement; leaves: readonly HTMLElement[] }>()

function drawList(sources: readonly Source[], ownPage: boolean): void {
  const { stack, drawing } = desk.view
  const last = stack.lastElementChild as HTMLElement
  const body = bodyOf(stack.childElementCount - 1)!
  const style = citeStyleNow()
  const title = t(sourcesTitleKey(typesetHeld))
  const entries = sources.map(source => citeEntry(source, style))
  // Under a text it matters how much of the sheet is left.
  const room = ownPage ? 0 : body.getBoundingClientRect().bottom - (body.lastElementChild ?? body).getBoundingClientRect().bottom
  const from = JSON.stringify([title, entries, ownPage, Math.round(room), stack.className, stack.style.cssText, last.dataset.page])
  const before = drawn.get(stack)
  if (before?.from === from) {
    if (!ownPage && !before.leaves.some(leaf => leaf.contains(before.list))) body.append(before.list)
    stack.append(...before.leaves)
    return
  }
  const list = bibliographyNode(title, entries, ownPage)
  ;(ownPage ? stack : body).append(list)
  partBibliography(stack, list)
  const leaves = [...stack.children].slice([...stack.children].indexOf(last) + 1) as HTMLElement[]
  for (const leaf of leaves) {
    leaf.dataset.page = last.dataset.page ?? '0'
    paperInto(leaf, drawing)
  }
  drawn.set(stack, { from, list, leaves })
}
