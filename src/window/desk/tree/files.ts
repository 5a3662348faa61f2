import { failed, type ChapterWritten, type Failure, type TreeEntry } from '../../../common/records'
import { chapterIds, nodeOf } from '../../../common/tree'
import { api, notice, run, showStrip } from '../../page'
import { state } from '../../working'
import { binnedText, holdsTyped, inTurn, known, latest, modelOf, outdate, secondView, takeWaiting, timeKnown, tookBinned, tookTime, write, type Binned } from '../chapters'
import { leaveBeside } from '../halves'
import { orders, titleOf, tree, treeNode, type Kept } from '../order'
import { rooms } from '../rooms'

// The chapters' files follow the order. What leaves it goes to the system's recycle bin, and its text is held here first:
// an undo writes it again out of that, and the bin is a second net. All of it happens in turns of the queue by which
// chapters are written, so no late write lays a file down again, and no paper reads one that is still on its way back.

/** Writes what was typed last in a chapter, within a turn. Answers whether nothing of it is left that stands in no file. */
async function writeLast(dir: string, id: string): Promise<boolean> {
  const { binned, lost } = known(dir, id)
  if (binned?.away) return true
  const view = modelOf(dir, id)
  const waiting = takeWaiting(dir, id)
  const job = view?.dirty ? { dir, id, doc: view.openDoc!, mtime: view.chapterMtime, title: titleOf(treeNode(id)) } : waiting ?? lost
  if (view) view.dirty = false
  return !job || await write(job) !== null
}

/** Holds a chapter's text and sends its files to the bin. Within a turn; answers what hindered it. `joined` is a text that stands in another chapter as well. */
export async function sendOff(dir: string, id: string, joined = false): Promise<Failure | null> {
  // Once the program has ended the bin is the only way back.
  if (!await writeLast(dir, id) && !joined) return { error: { code: 'write' } }
  const found = await latest(dir, id)
  // A file that goes unread is a text that no undo can bring back.
  if (failed(found)) {
    console.error('The chapter stays unread:', found.error.code)
    return { error: { code: 'unreadable' } }
  }
  const answer = await api.manuscript.trash(dir, id)
  if (failed(answer)) return answer
  const seconds = await api.manuscript.trashSeconds(dir, id)
  const { docs, names } = failed(seconds) ? { docs: [], names: [] } : seconds
  tookBinned(dir, id, found, docs, names)
  // Whoever was reading it found no file.
  outdate(dir, id)
  return null
}

/** Writes a chapter again out of what is held of it. Within a turn; null where that did not reach a file, undefined where its own never went. */
export async function bringBack(dir: string, id: string, title = titleOf(treeNode(id))): Promise<ChapterWritten | null | undefined> {
  const chapter = known(dir, id)
  const { binned } = chapter
  if (!binned?.away) return undefined
  // Sheets may have been written on that still stand, or stood until a moment ago. They go on with the file that is written now.
  const view = modelOf(dir, id)
  const last = takeWaiting(dir, id)
  const typed = view?.dirty ? view.openDoc : last?.doc
  if (typed) holdsTyped(dir, id, typed)
  if (view) view.dirty = false
  binned.away = false
  outdate(dir, id)
  const doc = view && binned.onPaper ? view.openDoc! : structuredClone(binned.text)
  tookTime({ id, doc }, 0)
  const answer = await write({ dir, id, doc, mtime: 0, title })
  // The steps on the paper are those of another text.
  if (!binned.onPaper) rooms.writing.textStackOf(id).mtime = NaN
  if (binned.seconds.length) await bringSeconds(dir, id, chapter, binned)
  return answer
}

/** Lays the second versions beside their chapter again. The one the paper shows goes on being written. */
async function bringSeconds(dir: string, id: string, chapter: ReturnType<typeof known>, binned: Binned): Promise<void> {
  const answer = await api.manuscript.putSeconds(dir, id, binned.seconds)
  if (failed(answer)) return
  const view = modelOf(dir, id)
  const clash = answer.put[binned.own]
  if (view && clash) chapter.clash = { read: timeKnown({ id, doc: view.openDoc!, mtime: view.chapterMtime }), clash }
  Object.assign(binned, { seconds: [], own: -1 })
}

/** Chapters being sent to the bin one after the other. They stand in the order until the last has gone. */
export const going = new Set<string>()

/** What stands in an order that was read, or merged with another device's, has its file, though this window has sent it to the bin. */
export function filesStand(dir: string, order: readonly TreeEntry[]): void {
  for (const id of chapterIds(order)) if (binnedText(dir, id) !== null && !going.has(id)) void run('Putting the chapter back', bringStanding(dir, id))
}

/** Writes a chapter again, in a turn of its own, unless it has left the order meanwhile. */
export const bringStanding = (dir: string, id: string, title?: string): Promise<unknown> =>
  inTurn(async () => { if (stands(dir, id)) await bringBack(dir, id, title) })

/** Whether a chapter stands in its volume's order now: work in the queue may have been overtaken. */
export const stands = (dir: string, id: string): boolean => nodeOf(state.book?.dir === dir && !tree.loading ? tree.chapterTree : orders.get(dir) ?? [], id) !== null

/** Lays a second version that was kept as a chapter beside its old one again, as it reads now, and sends the chapter off. */
async function unkeep(dir: string, kept: Kept): Promise<Failure | null> {
  const { id, of, beside } = kept
  if (!await writeLast(dir, id)) return { error: { code: 'write' } }
  const found = await latest(dir, id)
  const lies = beside && await api.manuscript.readSecond(dir, of, beside.name)
  if (!failed(found) && !(lies && !failed(lies) && JSON.stringify(lies.doc) === JSON.stringify(found.text))) {
    const laid = await api.manuscript.putSeconds(dir, of, [found.text])
    if (failed(laid)) return laid
    kept.beside = laid.put[0]
  }
  return sendOff(dir, id)
}

/** The files of so many chapters move at once. Those of a whole book would keep the main process from every other answer. */
const AT_ONCE = 8

/** Does the same for each chapter, and answers what came of it in their order. */
async function forEach<T>(ids: readonly string[], work: (id: string) => Promise<T>): Promise<T[]> {
  const answers: T[] = []
  const left = ids.entries()
  const some = async () => { for (const [at, id] of left) answers[at] = await work(id) }
  await Promise.all(Array.from({ length: AT_ONCE }, some))
  return answers
}

/** Makes the files follow from one set of chapters to another; null where both are the same. */
export function matchFiles(before: readonly string[], after: readonly string[], kept?: Kept): Promise<void> | null {
  const [had, has] = [new Set(before), new Set(after)]
  const returning = after.filter(id => !had.has(id))
  const leaving = before.filter(id => !has.has(id))
  const dir = state.book?.dir
  if (!dir || (!returning.length && !leaving.length)) return null
  return inTurn(async () => {
    const back = returning.filter(id => stands(dir, id))
    const gone = leaving.filter(id => !stands(dir, id))
    const [written, stayed] = await Promise.all([
      forEach(back, id => bringBack(dir, id)),
      // The author may have brought the rest back meanwhile.
      forEach(gone, async id => stands(dir, id) ? null : id === kept?.id ? unkeep(dir, kept) : sendOff(dir, id)),
    ])
    if (kept && written[back.indexOf(kept.id)]) await leaveBeside(dir, kept)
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
