import { changesIn, copyData, takeChanges, type Doc, type Untouched } from '../../../common/editor'
import { api, run } from '../../page'
import type { View } from '../state'
import { binnedText, canWait, known, modelOf, timeKnown, type WriteJob } from './latest'

// Until it is saved, what the author types is known to the main process as well, which writes it where this page is gone before
// it can: with Chromium at a logout, or by itself. Only what has changed is told, behind the keystrokes of a moment.

/** So many milliseconds of keystrokes are told at once: what has changed is looked for in the whole chapter. */
const TOGETHER = 50
/** A busy page tells it after so many milliseconds all the same, and no more paragraphs at once than cost it next to nothing. */
const TOLD_BY = 400
const MOST = 300

/** What the main process knows of each model. */
const told = new WeakMap<Doc, Partial<Doc>>()
/** Those of which a change was not told when it was its turn. */
const missed = new WeakSet<Doc>()
/** A model with its chapter, and the time of the file it was read from. It may have left the paper before it is told. */
type Model = Omit<WriteJob, 'title'>
const waiting = new Map<Doc, { model: Model; untouched: Untouched }>()
let asked = false

/** The text of this view was changed, and nothing of the paragraphs named. */
export function tellTyped({ openDoc: doc, shownDocId: id, dir, chapterMtime: mtime }: View, untouched?: Untouched): void {
  if (doc && id && dir) tellSoon({ dir, id, doc, mtime }, untouched)
}

export function tellSoon(model: Model, [head, end]: Untouched = [0, 0]): void {
  const before = waiting.get(model.doc)?.untouched ?? [head, end]
  waiting.set(model.doc, { model, untouched: [Math.min(head, before[0]), Math.min(end, before[1])] })
  if (asked) return
  asked = true
  setTimeout(() => requestIdleCallback(() => {
    asked = false
    const models = [...waiting.values()]
    waiting.clear()
    for (const { model, untouched } of models) void run('Telling what was typed', tell(model, untouched))
  }, { timeout: TOLD_BY }), TOGETHER)
}

/** The text is about to be written: whatever has changed in it is known first, so that a kill behind the write finds both alike. */
export function tellNow(model: Model, most = MOST): void {
  if (waiting.delete(model.doc) || told.has(model.doc)) void run('Telling what was typed', tell(model, undefined, true, most))
}

async function tell(model: Model, untouched?: Untouched, writes = false, most = MOST): Promise<void> {
  const { dir, id, doc } = model
  const { waiting: jobs, clash, leaving, lost } = known(dir, id)
  const view = modelOf(dir, id)
  // What lies in the bin is not written from there. And a chapter that was read anew since has another model.
  if (binnedText(dir, id) || leaving || (view && view.openDoc !== doc)) return void missed.add(doc)
  const before = told.get(doc)
  const state = before ?? {}
  const { changes, more } = changesIn(state, doc, most, missed.delete(doc) ? undefined : untouched)
  const waits = canWait(dir, id, doc)
  const unwritten = !waits && (writes || jobs.length > 0 || lost?.doc === doc || view?.dirty === true)
  // The same text is told again where a write of it was refused, or had only an older one to write.
  if (before && !changes.length && (writes || !unwritten)) return
  takeChanges(state, copyData(changes))
  told.set(doc, state)
  const mtime = timeKnown(model)
  const since = before ? null : { mtime, clash: clash?.read === mtime ? clash.clash : null }
  const forgotten = api.manuscript.typed(dir, id, { changes, whole: !more, unwritten, waits, since })
  if (more) tellSoon(model)
  if (!await forgotten) return
  told.delete(doc)
  tellSoon(model)
}
