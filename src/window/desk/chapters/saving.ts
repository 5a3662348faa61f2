import { extent, type Doc } from '../../../common/editor'
import { failed, type ChapterRead, type ChapterWritten, type Clash, type Or } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, run, showStrip, t, type StripButton } from '../../page'
import { hideStrip, thisStripStands } from '../../page/strip'
import { state } from '../../working'
import { extentInto, extentMoved, titleOf, tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { everyView } from '../views'
import { leaveDesk, writeOrder } from './place'

// The one road by which the author's text reaches the disk. A chapter is written whole, as the model it is, one write at
// a time. What a write needs is taken when it is handed over, since the next step may open another chapter or volume.
// What did not reach the disk stays here and is tried again until it does.

/** The pause after the last change, and the longest any change waits, in milliseconds. */
const SAVE_QUIET = 2000
const SAVE_LATEST = 30000
/** Before a refused write is tried once more: a sync program lets go of a file soon. */
const SAVE_AGAIN = 500
/** The main process waits so long for an answer before it closes the window all the same; it is told sooner. */
const FLUSH_MOST = 2500

export interface WriteJob {
  dir: string
  id: string
  /** The model itself: the write sends it as it is when its turn comes. */
  doc: Doc
  mtime: number
  /** By the time a sentence is said about it, another volume may be open. */
  title: string
}

let quietTimer: ReturnType<typeof setTimeout> | undefined
let latestTimer: ReturnType<typeof setTimeout> | undefined
let writing: Promise<unknown> = Promise.resolve()

const keyOf = ({ dir, id }: { dir: string; id: string }) => `${dir}\n${id}`
/** The text that stands in no file, by volume and chapter. Only the chapter's own write takes it out. */
const lostJobs = new Map<string, WriteJob>()
/** How often the text of each chapter was handed over. A read that began before the last time is out of date. */
const handed = new Map<string, number>()
/** What the author agreed to lose rather than keep the window open. Further writing in it takes that back. */
const agreed = new Set<string>()
/** The time this window's last write left on a model's file. Later jobs of the model are compared with it. */
const ownWrites = new WeakMap<Doc, { key: string; mtime: number }>()
/** The second version a chapter's writes go into while its file was changed by somebody else. */
const clashes = new Map<string, { read: number; clash: Clash }>()
/** Whether the author is being asked about text that would be lost with the window. */
let asking = () => false
/** The second version the strip last named. */
let conflicted: string | null = null

/** A chapter is shown afresh: its next clash is told again, and goes into a version of its own. Answers whether it had one. */
export function forgetClash(dir: string, id: string): boolean {
  conflicted = null
  return clashes.delete(keyOf({ dir, id }))
}

/** Waits until everything handed over so far was written or refused. */
export const written = (): Promise<unknown> => writing

/** Does something with chapter files when every write before it is through, and before any later one. */
export function inTurn<T>(turn: () => Promise<T>): Promise<T> {
  const done = writing.then(turn)
  writing = done.catch(() => {})
  return done
}

/** The model of the chapter in force was changed. */
export function markDirty(): void {
  const { view } = desk
  if (view.dir && view.shownDocId) agreed.delete(keyOf({ dir: view.dir, id: view.shownDocId }))
  dirtied(view)
}

function dirtied(view: View): void {
  view.dirty = true
  clearTimeout(quietTimer)
  quietTimer = setTimeout(saveChapter, SAVE_QUIET)
  latestTimer ??= setTimeout(saveChapter, SAVE_LATEST)
}

/** Hands every changed chapter to the queue, and again what was refused before. Settles when all is written or refused. */
export function saveChapter(): Promise<unknown> {
  clearTimeout(quietTimer)
  clearTimeout(latestTimer)
  quietTimer = latestTimer = undefined
  const now = new Set(everyView().map(handOver))
  for (const [key, job] of lostJobs) if (!now.has(key)) tryAgain(job)
  return writing
}

/** A chapter's text changes without a view of it: whoever is reading it now reads it again. */
export const outdate = (dir: string, id: string): void => void handed.set(keyOf({ dir, id }), (handed.get(keyOf({ dir, id })) ?? 0) + 1)

/** Hands the changed text of one view over; answers the chapter it belongs to. A chapter nobody wrote in is never written. */
export function handOver(view: View): string | null {
  const { openDoc: doc, shownDocId: id, dir } = view
  if (!view.dirty || !doc || !id || !dir) return null
  // What is typed while the write is out is a change of its own.
  view.dirty = false
  const job = { dir, id, doc, mtime: view.chapterMtime, title: titleOf(treeNode(id)) }
  outdate(dir, id)
  void inTurn(() => write(job))
  return keyOf(job)
}

const tryAgain = (job: WriteJob) => void inTurn(async () => { if (lostJobs.get(keyOf(job)) === job) await write(job) })

/** The time a write is compared with. Asked at its turn: an earlier job of the same model has moved it by then. */
function writeBase(job: WriteJob): number {
  const own = ownWrites.get(job.doc)
  return own?.key === keyOf(job) ? own.mtime : job.mtime
}

/** The chapter's file has gone to the bin: the next write of this model finds none, and that is as it should be. */
export const expectNoFile = (dir: string, id: string, doc: Doc): void => void ownWrites.set(doc, { key: keyOf({ dir, id }), mtime: 0 })

/** Writes one chapter, within a turn of the queue. Answers null where its text did not get to a file. */
export async function write(job: WriteJob): Promise<ChapterWritten | null> {
  const { dir, id, doc } = job
  const key = keyOf(job)
  // Its file lies in the bin: what was still typed joins the text that is held of it.
  if (rooms.tree.holdsText(id, doc)) {
    lostJobs.delete(key)
    return null
  }
  const base = writeBase(job)
  const held = clashes.get(key)
  const send = async (): Promise<Or<ChapterWritten>> => {
    try {
      return await api.manuscript.writeChapter(dir, id, doc, base, held?.read === base ? held.clash : null)
    } catch (fault) {
      return { error: { code: 'noAnswer', message: String((fault as Error)?.message ?? fault) } }
    }
  }
  let answer = await send()
  if (failed(answer)) {
    console.error('The chapter stays unwritten:', answer.error.code, answer.error.message ?? '')
    // Within the turn, so that no younger text of the chapter can be overtaken by this one.
    await new Promise(done => setTimeout(done, SAVE_AGAIN))
    answer = await send()
  }
  if (failed(answer)) {
    console.error('The chapter stays unwritten twice:', answer.error.code, answer.error.message ?? '')
    lose(job)
    return null
  }
  lostJobs.delete(key)
  agreed.delete(key)
  if (!lostJobs.size && asking()) hideStrip()
  if ('conflict' in answer) {
    clashed(job, base, answer.conflict, answer.clash)
    return answer
  }

  ownWrites.set(doc, { key, mtime: answer.mtime })
  // A view that has read the chapter again since holds another model and keeps the time of its read.
  const view = everyView().find(one => one.openDoc === doc)
  if (view) view.chapterMtime = answer.mtime
  rooms.writing.textStackOf(id).mtime = answer.mtime
  if (state.book?.dir !== dir || tree.loading) return answer
  const node = treeNode(id)
  const counted = everyView().filter(one => one.pagesDirty)
  if (!(isChapter(node) && extentMoved(node, answer)) && !counted.length) return answer
  if (isChapter(node)) extentInto(node, answer)
  for (const one of counted) one.pagesDirty = false
  rooms.tree.paintTree()
  await writeOrder()
  return answer
}

function lose(job: WriteJob): void {
  const key = keyOf(job)
  const view = everyView().find(one => one.openDoc === job.doc)
  // Said each time while it is on the paper, and once where the author has gone on to another chapter.
  if (!asking() && (view || !lostJobs.has(key))) showStrip('strip.writeBroke', { title: job.title })
  lostJobs.set(key, job)
  // No file carries what its text steps belong to.
  rooms.writing.textStackOf(job.id).mtime = NaN
  if (view) dirtied(view)
  else latestTimer ??= setTimeout(saveChapter, SAVE_LATEST)
}

/** The strip's button that leads to a chapter's second versions, as long as its volume is open. */
export const secondView = (dir: string, id: string): StripButton => ({
  label: t('second.view'),
  act: () => { if (state.book?.dir === dir) void run('Showing a second version', rooms.halves.showSeconds(id)) },
})

/** Somebody else changed the file since it was read. The author's text lies beside it, and goes on doing so. */
function clashed({ dir, id, title }: WriteJob, read: number, name: string, clash: Clash): void {
  clashes.set(keyOf({ dir, id }), { read, clash })
  if (conflicted === name) return
  conflicted = name
  showStrip('strip.conflict', { title }, secondView(dir, id), { corner: true })
  if (state.book?.dir === dir) void run('Counting second versions', rooms.halves.fetchSeconds())
}

/** The text of a chapter that stands in no file. */
export const unwritten = (dir: string, id: string): Doc | null => lostJobs.get(keyOf({ dir, id }))?.doc ?? null

/** A chapter as the author last left it. `stale` tells whether its text was handed over anew since it was read. */
export type Read = ChapterRead & { unwritten?: true; stale(): boolean }

/** Reads a chapter from its file, or from here where its text could not be written. */
export async function readChapter(dir: string, id: string): Promise<Or<Read>> {
  const key = keyOf({ dir, id })
  const times = handed.get(key)
  const stale = () => handed.get(key) !== times
  const job = lostJobs.get(key)
  if (job) tryAgain(job)
  await writing
  const lost = lostJobs.get(key)
  if (lost) return { doc: lost.doc, ...extent(lost.doc), mtime: writeBase(lost), unwritten: true, stale }
  const read = await api.manuscript.chapter(dir, id)
  return failed(read) ? read : { ...read, stale }
}

/** The chapter is on the paper again with text that stands in no file. */
export const stillUnwritten = (view: View) => dirtied(view)

/**
 * Saves, and answers text of the open volume that is on no disk, having said so. Whoever works with chapters by their
 * files asks first and stops there.
 */
export async function lostWrite(): Promise<WriteJob | null> {
  await saveChapter()
  const job = [...lostJobs.values()].find(one => one.dir === state.book?.dir) ?? null
  if (job) showStrip('strip.writeBroke', { title: job.title })
  return job
}

window.addEventListener('blur', () => void saveChapter())
api.window.onSave(() => void saveChapter().then(() => api.window.saved()))

/** The window is to close, or an update to begin, which ends the program. */
async function flush(why: 'close' | 'update'): Promise<void> {
  const goOn = () => why === 'close' ? api.window.control('close') : void run('Update', api.update.go(true))
  const saved = Promise.all([saveChapter(), leaveDesk()]).then(() => rooms.tree.treeWritten())
  const slow = await Promise.race([saved.then(() => false), new Promise(late => setTimeout(late, FLUSH_MOST, true))])
  // A slow disk must not cost the text: the window stays until all is written, and then goes by itself.
  if (slow) {
    api.window.flushed(false)
    await saved
  }
  const job = [...lostJobs].find(([key]) => !agreed.has(key))?.[1]
  if (!job) return slow ? goOn() : api.window.flushed(true)
  if (!slow) api.window.flushed(false)
  showStrip(why === 'close' ? 'strip.closeUnwritten' : 'strip.updateUnwritten', { title: job.title }, [
    { label: t('strip.closeStay'), quiet: true, act() {} },
    {
      label: t(why === 'close' ? 'strip.closeGo' : 'strip.updateGo'),
      act() {
        for (const key of lostJobs.keys()) agreed.add(key)
        goOn()
      },
    },
  ], { corner: true, stay: true })
  asking = thisStripStands()
}
api.window.onFlush(why => void run('Writing before the end', flush(why)))
