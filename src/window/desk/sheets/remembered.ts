import { compare, endOf, type Doc, type Place } from '../../../common/editor'
import { isChapter } from '../../../common/tree'
import { headLines } from '../../pour'
import { state } from '../../working'
import { tree, treeNode } from '../order'
import { desk, type Page, type View } from '../state'
import { CHUNK_FROM } from './chunks'
import { oweCount } from './pages'
import { breakKey, chapterNumber, fnv, headOf, pourPrelude } from './typesetting'

// Where the sheets of long chapters end, kept from one opening to the next, also over a restart. Without it, the way to
// a page far down would have to be measured first. It is no truth of its own: a sheet is measured when it is drawn.

/** The chapters whose pages are kept, the latest first. */
const KEPT_MOST = 100
const STORE = 'breaks'

/**
 * Where each page ends. `known` of them were measured when the chapter was left, the others follow when it is back: some
 * may not begin where the one before ends, and only that tells how far the measuring still has to go.
 */
type Kept = [id: string, key: string, known: number, ends: number[], seams: [page: number, ...from: Place][]]

// The scripts of add-ons beside the text share this storage: it may hold anything, or be full.
function read(): Kept[] {
  try {
    return (JSON.parse(localStorage.getItem(STORE) ?? '[]') as Kept[]).filter(Array.isArray)
  } catch {
    return []
  }
}
function write(kept: Kept[]): void {
  try {
    localStorage.setItem(STORE, JSON.stringify(kept))
  } catch (fault) {
    console.warn('The ends of the pages could not be kept:', fault)
  }
}

/** Names all that decides where the chapter's sheets end. */
function keyOf(id: string | null, doc: Doc): string {
  const node = treeNode(id)
  const head = isChapter(node) ? headLines(headOf(node), state.book ?? {}) : []
  const about = [breakKey(), head, isChapter(node) && chapterNumber(node), [...pourPrelude(doc, node).citeTexts], doc.blocks, doc.footnotes, doc.elements]
  return fnv(JSON.stringify(about)).toString(36)
}

/** Keeps the pages of a chapter that is about to leave the paper, as long as its volume is the one in force. */
export function rememberPages(view: View): void {
  oweCount(view)
  const { shownDocId: id, dir, openDoc: doc, pages, known, stale, stack } = view
  if (!id || !doc || stale || dir !== state.book?.dir || tree.loading) return
  if (pages.length < CHUNK_FROM || compare(pages.at(-1)!.to, endOf(doc)) < 0) return
  // Notes that go on overleaf are known from the sheet before, which would have to be drawn.
  if (stack.querySelector('.footbox[data-carry]')) return
  const seams = pages.flatMap(({ from }, at): Kept[4] => at && compare(from, pages[at - 1].to) !== 0 ? [[at, ...from]] : [])
  const kept: Kept = [id, keyOf(id, doc), known, pages.flatMap(({ to }) => to), seams]
  write([kept, ...read().filter(([other]) => other !== id)].slice(0, KEPT_MOST))
}

/** Forgets the pages of chapters: a face has changed that still goes by its name. */
export function forgetPages(...ids: (string | null)[]): void {
  write(read().filter(([id]) => !ids.includes(id)))
}

/** The pages the chapter in force had when it was last left, where nothing has moved a break since. */
export function recallPages(): Pick<View, 'pages' | 'known'> | null {
  const { shownDocId, openDoc } = desk.view
  const kept = read().find(([id]) => id === shownDocId)
  if (!kept || !openDoc || kept[1] !== keyOf(shownDocId, openDoc)) return null
  const [, , known, ends, seams] = kept
  const pages: Page[] = []
  for (let at = 0; at < ends.length; at += 2) pages.push({ from: pages.at(-1)?.to ?? [0, 0], to: [ends[at], ends[at + 1]] })
  for (const [at, ...from] of seams) pages[at].from = from
  return { pages, known }
}
