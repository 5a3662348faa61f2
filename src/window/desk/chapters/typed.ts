import { changesIn, takeChanges, type Doc } from '../../../common/editor'
import { api, run } from '../../page'
import type { View } from '../state'
import { binnedText, canWait, known, timeKnown } from './latest'

// Until it is saved, what the author types is known to the main process as well, which writes it where this page is gone before
// it can: with Chromium at a logout, or by itself. Only what has changed is told, in between two keystrokes.

/** A busy page tells it after so many milliseconds all the same, and no more paragraphs at once than cost it next to nothing. */
const TOLD_BY = 400
const MOST = 100

/** What the main process knows of each model. */
const told = new WeakMap<Doc, Partial<Doc>>()
const waiting = new Set<View>()
let asked = false

/** The text of this view was changed. */
export function tellTyped(view: View): void {
  waiting.add(view)
  if (asked) return
  asked = true
  requestIdleCallback(() => {
    asked = false
    const views = [...waiting]
    waiting.clear()
    for (const one of views) void run('Telling what was typed', tell(one))
  }, { timeout: TOLD_BY })
}

/** The text is about to be written: whatever has changed in it is known first, so that a kill behind the write finds both alike. */
export function tellNow(view: View | undefined, most = MOST): void {
  if (view?.openDoc && (waiting.delete(view) || told.has(view.openDoc))) void run('Telling what was typed', tell(view, true, most))
}

async function tell(view: View, writes = false, most = MOST): Promise<void> {
  const { openDoc: doc, shownDocId: id, dir } = view
  // What lies in the bin is not written from there.
  if (!doc || !id || !dir || binnedText(dir, id) || known(dir, id).leaving) return
  const before = told.get(doc)
  const state = before ?? {}
  const { changes, more } = changesIn(state, doc, most)
  const { waiting: jobs, clash } = known(dir, id)
  const waits = canWait(dir, id, doc)
  const unwritten = (writes || view.dirty || jobs.length > 0) && !waits
  // The same text is told again where a write of it was refused, or had only an older one to write.
  if (before && !changes.length && (writes || !unwritten)) return
  takeChanges(state, structuredClone(changes))
  told.set(doc, state)
  const mtime = timeKnown({ id, doc, mtime: view.chapterMtime })
  const since = before ? null : { mtime, clash: clash?.read === mtime ? clash.clash : null }
  const lost = api.manuscript.typed(dir, id, { changes, whole: !more, unwritten, waits, since })
  if (more) tellTyped(view)
  if (!await lost) return
  told.delete(doc)
  tellTyped(view)
}
