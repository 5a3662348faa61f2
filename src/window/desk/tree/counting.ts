import { showsNothing, type Doc } from '../../../common/editor'
import { listNamed } from '../../../common/export'
import { failed, type TreeChapter } from '../../../common/records'
import { chaptersIn, isChapter } from '../../../common/tree'
import { pageMm } from '../../../common/volume'
import { api, el, run } from '../../page'
import { loadFaces, newSheetIn } from '../../pour'
import { state } from '../../working'
import { written } from '../chapters'
import { workspace } from '../frame'
import { extentInto, tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { bodyOf, breakKey, dropsOf, pagesFresh, paintAllFolios, paintHead, pour, pourPrelude, rememberPages, sliceOf, typesetOn } from '../sheets'
import { desk, freshView } from '../state'
import { inView, viewAnywhere } from '../views'
import { paintExtent } from './ends'
import { paintTree } from './rows'

// Chapters that nobody has opened in this format have no count of sheets yet, and the volume's page numbers run through
// them. They are poured on a stack that nobody sees, one at a time, while the window has nothing better to do.

/** The latest a slice of idle time begins, in milliseconds. */
const SLICE_LATEST = 200

/** So often what was counted goes into the order's file, in milliseconds: a long volume takes minutes, and nobody waits for it. */
const STORED_EVERY = 5000

const idleSlice = () => new Promise<() => boolean>(done => requestIdleCallback(deadline => done(sliceOf(deadline)), { timeout: SLICE_LATEST }))

/** A count is under way. */
let owing = false
/** Some of what was counted stands in no file yet. */
let unstored = false
export const countsUnstored = (): boolean => unstored
/** Chapters whose file could not be read. They are not asked again. */
const unreadChapters = new Set<string>()

const owes = (node: TreeChapter, key: string) => !pagesFresh(node, key) && !node.unprinted && !unreadChapters.has(node.id)
  && node.id !== tree.openId && node.id !== desk.view.shownDocId && !viewAnywhere(node.id)

/** The chapters owed a count now, in reading order. */
function owedChapters(): TreeChapter[] {
  const key = breakKey()
  return chaptersIn(tree.chapterTree).filter(node => owes(node, key))
}

/** Gives every chapter its count of sheets in idle time. */
export function countOwed(): void {
  if (owing || state.view !== 'manuscript' || !state.book || tree.loading || !owedChapters().length) return
  owing = true
  const { dir } = state.book
  void run('Counting the sheets', count(dir).finally(() => {
    owing = false
    // Another volume was turned away meanwhile, and a count under a typesetting that has changed since was dropped.
    countOwed()
  }))
}

async function count(dir: string): Promise<void> {
  // A desk that is hidden lays nothing out: everything would land on one sheet.
  const goesOn = () => state.view === 'manuscript' && state.book?.dir === dir && !tree.loading
  await idleSlice()
  await rooms.footnotes.loadSources(state.project?.dir ?? null)
  if (!goesOn()) return
  const holder = el('div', 'counting')
  holder.setAttribute('aria-hidden', 'true')
  const scratch = holder.appendChild(el('div', 'stack'))
  workspace.append(holder)
  let storedAt = performance.now()
  /** Words were counted that no row shows yet. */
  let worded = false
  const store = () => {
    storedAt = performance.now()
    unstored = false
    rooms.tree.saveCounts()
    if (worded) paintTree()
    else paintExtent()
    worded = false
    paintAllFolios()
  }
  try {
    for (let found = true; found;) {
      found = false
      for (const { id } of owedChapters()) {
        // One just taken off the paper is counted as it was left.
        await written()
        if (!goesOn()) return
        const node = treeNode(id)
        if (!isChapter(node) || !owes(node, breakKey())) continue
        const drops = dropsOf(id)
        const read = await api.manuscript.chapter(dir, id)
        if (!goesOn()) return
        if (failed(read)) {
          unreadChapters.add(id)
          continue
        }
        const key = breakKey()
        const pages = await sheetsOn(scratch, node, read.doc, goesOn)
        if (pages === null) return
        const now = treeNode(id)
        // The desk may have counted it meanwhile, or what it was counted with may have changed.
        if (!isChapter(now) || pagesFresh(now, key) || key !== breakKey() || drops !== dropsOf(id)) continue
        now.pages = pages
        now.pagesKey = key
        // An order written by hand or by an older program holds no words either.
        if (!now.words && read.words) {
          extentInto(now, read)
          worded = true
        }
        found = unstored = true
        if (performance.now() - storedAt > STORED_EVERY) store()
      }
    }
  } finally {
    holder.remove()
    if (unstored && goesOn()) store()
    // Whoever left the desk has written it with the place.
    unstored = false
  }
}

function listSheets(): number {
  rooms.footnotes.bibliographyOn(true)
  return rooms.footnotes.listSheets() ?? 0
}

/** Pours a chapter onto the unseen stack, exactly as the desk would, and answers its sheets; null where that has to end. */
async function sheetsOn(scratch: HTMLElement, node: TreeChapter, doc: Doc, goesOn: () => boolean): Promise<number | null> {
  scratch.replaceChildren()
  // Each time anew: the author may have changed format or typesetting since the chapter before.
  const [width, height] = pageMm(state.book)
  scratch.style.setProperty('--page-width', `${width}mm`)
  scratch.style.setProperty('--page-height', `${height}mm`)
  typesetOn(scratch)
  const drawing = pourPrelude(doc, node)
  const first = newSheetIn(scratch, drawing)
  await loadFaces([doc], first, drawing.imageHome)
  paintHead(first.parentElement, node)
  // Its count is taken here and not by the pour.
  const view = { ...freshView(scratch), dir: state.book!.dir, openDoc: doc, shownId: node.id, shownDocId: node.id, countedId: '', drawing }
  // An empty document may keep the place of the list of sources, which fills its sheets then.
  const keepsList = showsNothing(doc) && listNamed(node.title) === 'sources'
  if (keepsList) view.citedElsewhere = await api.sources.cited(view.dir, node.id)
  for (let hasRoom = await idleSlice(); goesOn();) {
    const owes = inView(view, () => {
      const { pages } = view
      const more = pour(pages.length, pages.at(-1)?.to ?? [0, 0], null, 1)
      // Of the sheets above only what their notes hand on is still asked for.
      bodyOf(pages.length - 2)?.replaceChildren()
      return more
    })
    if (!owes) {
      // The way to a page far down is known before the chapter is opened.
      rememberPages(view)
      return view.pages.length + (keepsList ? inView(view, listSheets) : 0)
    }
    if (!hasRoom()) hasRoom = await idleSlice()
  }
  return null
}
