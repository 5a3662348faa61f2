import type { Doc } from '../../../common/editor'
import { failed, type ChapterWritten, type Failure } from '../../../common/records'
import { api, notice, run, showStrip } from '../../page'
import { state } from '../../working'
import { expectNoFile, inTurn, outdate, secondView, unwritten, write } from '../chapters'
import { titleOf, tree, treeNode } from '../order'
import { rooms } from '../rooms'
import type { View } from '../state'
import { everyView } from '../views'

// The chapters' files follow the order. What leaves it goes to the system's recycle bin, and its text is held here first:
// an undo writes it again out of that, and the bin is a second net. All of it happens in turns of the queue by which
// chapters are written, so no late write lays a file down again, and no paper reads one that is still on its way back.

/** What a chapter held when it last left the order, for as long as the program runs. */
const kept = new Map<string, Doc>()
const keptSeconds = new Map<string, Doc[]>()
/** The chapters whose file lies in the bin. */
const away = new Set<string>()

/** The text of a chapter that lies in the bin. */
export const heldText = (id: string): Doc | null => away.has(id) ? kept.get(id) ?? null : null

/** Sheets may still stand, and writes be under way, when their chapter has gone: the newest text is the one that is held. */
export function holdsText(id: string, doc: Doc): boolean {
  if (!away.has(id)) return false
  kept.set(id, structuredClone(doc))
  return true
}

/** The view that holds a chapter's model, also while the next chapter is on its way into it. */
export const modelOf = (dir: string, id: string): View | null => everyView().find(view => view.shownDocId === id && view.dir === dir && view.openDoc) ?? null

/** A chapter's text as it was last typed, where it is newer than its file. */
export const newestText = (dir: string, id: string): Doc | null => modelOf(dir, id)?.openDoc ?? unwritten(dir, id)

/** Holds a chapter's text as it is now; false where it cannot be read. */
async function keep(dir: string, id: string): Promise<boolean> {
  const model = newestText(dir, id)
  if (model) {
    kept.set(id, structuredClone(model))
    return true
  }
  const read = await api.manuscript.chapter(dir, id)
  if (failed(read)) {
    console.error('The chapter stays unread:', read.error.code)
    return false
  }
  // Where there is no file the chapter reads as empty, and what is held of it may be all there is.
  if (read.mtime || !kept.has(id)) kept.set(id, read.doc)
  return true
}

/** Holds a chapter's text and sends its file to the bin, second versions with it. Within a turn; answers what hindered it. */
export async function sendOff(dir: string, id: string): Promise<Failure | null> {
  // A file that goes unread is a text that no undo can bring back.
  if (!await keep(dir, id)) return { error: { code: 'unreadable' } }
  const answer = await api.manuscript.trash(dir, id)
  if (failed(answer)) return answer
  away.add(id)
  // Whoever was reading it found no file.
  outdate(dir, id)
  const seconds = await api.manuscript.trashSeconds(dir, id)
  if (!failed(seconds) && seconds.docs.length) keptSeconds.set(id, seconds.docs)
  return null
}

/** Writes a chapter again out of what is held of it. Within a turn; null where that did not reach a file, undefined where its own never went. */
export async function bringBack(dir: string, id: string, title = titleOf(treeNode(id))): Promise<ChapterWritten | null | undefined> {
  const held = kept.get(id)
  if (!held || !away.delete(id)) return undefined
  // Sheets that still stand may have been written on, and go on with the file that is written now.
  const view = modelOf(dir, id)
  const doc = view?.openDoc ?? structuredClone(held)
  if (view) view.dirty = false
  outdate(dir, id)
  expectNoFile(dir, id, doc)
  const answer = await write({ dir, id, doc, mtime: 0, title })
  const seconds = keptSeconds.get(id)
  keptSeconds.delete(id)
  if (seconds && failed(await api.manuscript.putSeconds(dir, id, seconds))) keptSeconds.set(id, seconds)
  return answer
}

/** Whether a chapter stands in the order now: work in the queue may have been overtaken. Of a volume that was left, what held `before` holds. */
export const stands = (dir: string, id: string, before: boolean): boolean => state.book?.dir === dir && !tree.loading ? treeNode(id) !== null : before

/** Makes the files follow from one set of chapters to another; null where both are the same. */
export function matchFiles(before: readonly string[], after: readonly string[]): Promise<void> | null {
  const [had, has] = [new Set(before), new Set(after)]
  const returning = after.filter(id => !had.has(id))
  const leaving = before.filter(id => !has.has(id))
  const dir = state.book?.dir
  if (!dir || (!returning.length && !leaving.length)) return null
  return inTurn(async () => {
    const back = returning.filter(id => stands(dir, id, true))
    const gone = leaving.filter(id => !stands(dir, id, false))
    const [written, stayed] = await Promise.all([
      Promise.all(back.map(id => bringBack(dir, id))),
      Promise.all(gone.map(id => sendOff(dir, id))),
    ])
    tellBack(dir, back, written)
    const failure = stayed.find(Boolean)
    if (failure) void run('Telling of a file that stayed', tellStayed(failure))
    void run('Counting second versions', rooms.halves.fetchSeconds())
  })
}

/** One sentence for all the chapters brought back, the failure first. */
function tellBack(dir: string, ids: readonly string[], answers: readonly (ChapterWritten | null | undefined)[]): void {
  const lost = answers.indexOf(null)
  if (lost >= 0) return showStrip('strip.writeBroke', { title: titleOf(treeNode(ids[lost])) })
  const beside = ids[answers.findIndex(answer => answer && 'conflict' in answer)]
  if (beside) showStrip('strip.secondBeside', { title: titleOf(treeNode(beside)) }, secondView(dir, beside), { corner: true })
}

export const tellStayed = ({ error }: Failure): Promise<unknown> =>
  notice('notice.tree.trash.title', 'notice.tree.trash.body', { message: error.message ?? '' }, true, state.book?.kind)
