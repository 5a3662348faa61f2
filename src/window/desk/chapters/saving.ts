import { extent, type Doc, type Untouched } from '../../../common/editor'
import { failed, type ChapterRead, type ChapterWritten, type Clash, type Failure, type Or } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { turns } from '../../../common/turns'
import { api, clockOf, run, showStrip, t, type StripButton } from '../../page'
import { hideStrip, thisStripAway } from '../../page/strip'
import { state } from '../../working'
import { extentInto, extentMoved, titleOf, tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import { everyView } from '../views'
import { canWait, chaptersMoved, holdsTyped, known, lostJobs, modelOf, timeKnown, tookTime, type WriteJob } from './latest'
import { writeOrder } from './place'
import { tellNow, tellTyped } from './typed'

// The one road by which the author's text reaches the disk. A chapter is written whole, as the model it is, one write at
// a time. What a write needs is taken when it is handed over, since the next step may open another chapter or volume.
// What did not reach the disk stays here and is tried again until it does.

/** The pause after the last change, and the longest any change waits, in milliseconds. */
const SAVE_QUIET = 2000
const SAVE_LATEST = 30000
/** Before a refused write is tried once more: a sync program lets go of a file soon. */
const SAVE_AGAIN = 500

const quiet = clockOf(() => void saveTyped())
let latestTimer: ReturnType<typeof setTimeout> | undefined
/** Whether the author is being asked about text that would be lost with the window. */
let asking = () => false
export const askedWhile = (stands: () => boolean): void => { asking = stands }
/** Takes the strip away that named a text on no disk. */
let unsay = () => {}
/** The second version the strip last named. */
let conflicted: string | null = null

/** A chapter is shown afresh: its next clash is told again, and goes into a version of its own. Answers whether it had one. */
export function forgetClash(dir: string, id: string): boolean {
  conflicted = null
  const found = known(dir, id)
  const had = found.clash !== null
  found.clash = null
  return had
}

/** Does something with chapter files when every write before it is through, and before any later one. */
export const inTurn = turns()

/** Settles when everything handed over so far was written or refused. */
export const written = inTurn.over

/** The model of the chapter in force was changed. A keystroke says which paragraphs it left alone. */
export function markDirty(untouched?: Untouched): void {
  const { view } = desk
  rooms.checks.textChanged()
  rooms.finds.textChanged()
  if (view.dir && view.shownDocId) known(view.dir, view.shownDocId).agreed = false
  dirtied(view, untouched)
}

function dirtied(view: View, untouched?: Untouched): void {
  view.dirty = true
  tellTyped(view, untouched)
  quiet.set(SAVE_QUIET)
  latestTimer ??= setTimeout(saveTyped, SAVE_LATEST)
}

/** Hands every changed chapter to the queue, and again what was refused before. Settles when all is written or refused. */
export const saveChapter = (): Promise<unknown> => save(false)

/** The same by itself, while the author goes on: chapters whose files can wait do. */
export const saveTyped = (): Promise<unknown> => save(true)

function save(waits: boolean): Promise<unknown> {
  quiet.stop()
  clearTimeout(latestTimer)
  latestTimer = undefined
  const now = everyView().map(view => waits && view.openDoc && canWait(view.dir!, view.shownDocId!, view.openDoc) ? null : handOver(view))
  for (const job of lostJobs()) {
    if (!now.some(one => one?.dir === job.dir && one.id === job.id) && !(waits && canWait(job.dir, job.id, job.doc))) tryAgain(job)
  }
  return written()
}

/** A chapter's text changes without a view of it: whoever is reading it now reads it again. */
export const outdate = (dir: string, id: string): void => void known(dir, id).handed++

/** Hands the changed text of one view over; answers its write. A chapter nobody wrote in is never written. */
function handOver(view: View): WriteJob | null {
  const { openDoc: doc, shownDocId: id, dir } = view
  if (!view.dirty || !doc || !id || !dir) return null
  tellNow({ dir, id, doc, mtime: view.chapterMtime })
  // What is typed while the write is out is a change of its own.
  view.dirty = false
  const job = { dir, id, doc, mtime: view.chapterMtime, title: titleOf(treeNode(id)) }
  outdate(dir, id)
  const { waiting } = known(dir, id)
  waiting.push(job)
  void inTurn(async () => {
    // Whoever changed the chapter in a turn before has written it already.
    if (waiting[0] !== job) return
    waiting.shift()
    await write(job)
  })
  return job
}

/** The same for a view that parts with its chapter. Where the file can wait, the text stands here as if no file had taken it. */
export function partWith(view: View): void {
  const { openDoc: doc, shownDocId: id, dir, chapterMtime: mtime } = view
  if (!view.dirty || !doc || !id || !dir || !canWait(dir, id, doc)) return void handOver(view)
  view.dirty = false
  outdate(dir, id)
  known(dir, id).lost = { dir, id, doc, mtime, title: titleOf(treeNode(id)) }
}

/** Takes the text that waits for its turn, if any, for one that changes and writes it now. */
export const takeWaiting = (dir: string, id: string): WriteJob | null => known(dir, id).waiting.splice(0).at(-1) ?? null

const tryAgain = (job: WriteJob) => void inTurn(async () => { if (known(job.dir, job.id).lost === job) await write(job) })

/** Writes one chapter, within a turn of the queue. Answers null where its text did not get to a file. */
export async function write(job: WriteJob): Promise<ChapterWritten | null> {
  const { dir, id, doc } = job
  const chapter = known(dir, id)
  // Its file lies in the bin: what was still typed joins the text that is held of it.
  if (holdsTyped(dir, id, doc)) {
    chapter.lost = null
    return null
  }
  tellNow(job)
  const base = timeKnown(job)
  const { clash, left } = chapter
  const send = async (text: Doc): Promise<Or<ChapterWritten>> => {
    try {
      return await api.manuscript.writeChapter(dir, id, text, base, clash?.read === base ? clash.clash : null)
    } catch (fault) {
      return { error: { code: 'noAnswer', message: String((fault as Error)?.message ?? fault) } }
    }
  }
  let answer = await send(doc)
  if (failed(answer)) {
    // A passage that is cut out meanwhile goes to the disk with the rest.
    const text = structuredClone(doc)
    console.error('The chapter stays unwritten:', answer.error.code, answer.error.message ?? '')
    // Within the turn, so that no younger text of the chapter can be overtaken by this one.
    await new Promise(done => setTimeout(done, SAVE_AGAIN))
    answer = await send(text)
  }
  if (failed(answer)) {
    console.error('The chapter stays unwritten twice:', answer.error.code, answer.error.message ?? '')
    job.broke = brokeBy(answer)
    lose(job)
    return null
  }
  // The main process takes all that it was told of for written. What was typed while the write was out is not.
  const typedOn = modelOf(dir, id)
  if (typedOn?.dirty) tellTyped(typedOn)
  Object.assign(chapter, { lost: null, agreed: false })
  // Not where the passage was cut out while the text with it was on its way.
  if (left?.doc === doc && chapter.left === left) chapter.left = null
  const refused = lostJobs().some(({ dir, id, doc }) => !canWait(dir, id, doc))
  if (!refused) unsay()
  if (asking() && !refused && !rooms.tree.lostOrder()) hideStrip()
  if ('conflict' in answer) {
    clashed(job, base, answer.conflict, answer.clash)
    return answer
  }

  tookTime(job, answer.mtime)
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

/** What the author can do about it depends on what hindered the write. */
function brokeBy({ error: { code, message = '' } }: Failure): string {
  if (code === 'unknown') return 'strip.writeGone'
  return /^(ENOSPC|EDQUOT)\b/.test(message) ? 'strip.writeFull' : 'strip.writeBroke'
}

function lose(job: WriteJob): void {
  const chapter = known(job.dir, job.id)
  const view = everyView().find(one => one.openDoc === job.doc)
  // Said each time while it is on the paper, and once where the author has gone on to another chapter.
  if (!asking() && (view || !chapter.lost)) sayLost(job)
  chapter.lost = job
  // No file carries what its text steps belong to.
  rooms.writing.textStackOf(job.id).mtime = NaN
  if (view) dirtied(view)
  else latestTimer ??= setTimeout(saveTyped, SAVE_LATEST)
}

/** The strip's button that leads to a chapter's second versions, as long as its volume is open. */
export const secondView = (dir: string, id: string): StripButton => ({
  label: t('second.view'),
  act: () => { if (state.book?.dir === dir) void run('Showing a second version', rooms.halves.showSeconds(id)) },
})

/** Somebody else changed the file since it was read. The author's text lies beside it, and goes on doing so. */
function clashed({ dir, id, title }: WriteJob, read: number, name: string, clash: Clash): void {
  known(dir, id).clash = { read, clash }
  if (conflicted === name) return
  conflicted = name
  showStrip('strip.conflict', { title }, secondView(dir, id), { corner: true })
  if (state.book?.dir === dir) void run('Counting second versions', rooms.halves.fetchSeconds())
}

/** A chapter as the author last left it. `stale` tells whether its text was handed over anew since it was read. */
export type Read = ChapterRead & { unwritten?: true; stale(): boolean }

/** Reads a chapter from its file, or from here where its text could not be written. */
export async function readChapter(dir: string, id: string): Promise<Or<Read>> {
  const chapter = known(dir, id)
  const { handed } = chapter
  const stale = () => chapter.handed !== handed
  if (chapter.lost && !canWait(dir, id, chapter.lost.doc)) tryAgain(chapter.lost)
  await written()
  const { lost, binned } = chapter
  if (lost) return { doc: lost.doc, ...extent(lost.doc), mtime: timeKnown(lost), unwritten: true, stale }
  // Its file is on the way to the bin with others, or back: an empty sheet would be one to write on.
  if (binned?.away) {
    Object.assign(binned, { onPaper: true, own: -1 })
    return { doc: structuredClone(binned.text), ...extent(binned.text), mtime: 0, stale }
  }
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
  const job = lostJobs().find(one => one.dir === state.book?.dir) ?? null
  if (job) sayLost(job)
  return job
}

function sayLost({ title, broke = 'strip.writeBroke' }: WriteJob): void {
  showStrip(broke, { title })
  unsay = thisStripAway()
}

/** A project was found again in another folder: what did not reach the disk goes there now. */
export function textsMoved(there: (dir: string) => string): void {
  chaptersMoved(there)
  for (const view of everyView()) if (view.dir) view.dir = there(view.dir)
  // Once more for what was on its way to the old folder.
  void inTurn(async () => chaptersMoved(there)).then(saveChapter)
}

window.addEventListener('blur', () => void saveTyped())
api.window.onSave(() => void saveTyped().then(() => api.window.saved()))
