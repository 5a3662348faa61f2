import { blockText, changesIn, footOrder, type Doc } from '../../../common/editor'
import type { Passage } from '../../../common/records'
import { api } from '../../page'
import { titleOf, treeNode } from '../order'
import { desk, type View } from '../state'
import { canWait, known, leftBehind, lengthOf, timeKnown, tookTime, unwritten } from './latest'
import { inTurn, outdate, saveChapter, saveTyped, takeWaiting, write, written } from './saving'
import { tellNow, tellSoon } from './typed'

// A passage is cut out of one chapter and pasted into another. The disk has it all the while: the chapter that it leaves is
// written only after the one that it has come into. Where none does in time, the main process still knows the passage, and lays it
// beside its chapter if the program is killed.

/** So long a passage may be on its way, in milliseconds. Then it was deleted, as far as anybody can tell. */
const ON_ITS_WAY = 30_000
let timer: ReturnType<typeof setTimeout> | undefined
/** Counts the passages cut out: while one comes into a chapter, the next may be on its way already. */
let cuts = 0

/** Does something that takes a passage out of the chapter in force, or brings it back. */
export function movePassage(change: () => unknown): void {
  const { view } = desk
  const { openDoc: doc, shownDocId: id, dir } = view
  if (!doc || !id || !dir) return void change()
  const was = structuredClone(doc)
  saveBefore(view, dir, id, doc)
  change()
  const length = lengthOf(doc)
  if (length >= lengthOf(was)) return void passageCame()
  cuts++
  api.manuscript.cut(dir, id, lostOf(was, doc))
  known(dir, id).left = { doc, length }
  clearTimeout(timer)
  timer = setTimeout(letGo, ON_ITS_WAY)
}

/** What a text has lost to one change of it. */
function lostOf(was: Doc, now: Doc): Passage {
  const { at, removed, laid } = changesIn(now, was, Infinity).changes.find(({ list }) => list === 'blocks')!
  const blocks = laid as Doc['blocks']
  const [before, after] = [blocks, now.blocks.slice(at, at + removed)].map(blocks => blocks.map(blockText).join('\n'))
  let head = 0
  while (head < after.length && before[head] === after[head]) head++
  let tail = 0
  while (tail < after.length - head && before.at(-1 - tail) === after.at(-1 - tail)) tail++
  const feet = footOrder(blocks)
  return { doc: { ...was, blocks, notes: [], textures: [], footnotes: was.footnotes.filter(({ id }) => feet.has(id)) }, said: before.slice(head, before.length - tail) }
}

/** What was typed until now goes to its file with the passage still in it. */
function saveBefore(view: View, dir: string, id: string, doc: Doc): void {
  // A file that still holds a passage this text has lost keeps it until the text has one again.
  if (!takeWaiting(dir, id) && (!view.dirty || canWait(dir, id, doc))) return
  const model = { dir, id, doc, mtime: view.chapterMtime }
  tellNow(model)
  view.dirty = false
  outdate(dir, id)
  known(dir, id).leaving = true
  const job = { dir, id, doc: structuredClone(doc), mtime: 0, title: titleOf(treeNode(id)) }
  void inTurn(async () => {
    const answer = await write({ ...job, mtime: timeKnown({ id, doc, mtime: view.chapterMtime }) })
    const chapter = known(dir, id)
    chapter.leaving = false
    tellSoon(model)
    // The text itself goes on from there, or is what no file took.
    if (answer && 'mtime' in answer) {
      tookTime({ id, doc }, answer.mtime)
      if (view.openDoc === doc) view.chapterMtime = answer.mtime
    } else if (chapter.lost) Object.assign(chapter, { left: null, lost: { ...chapter.lost, doc } })
  })
}

/** Text from elsewhere stands in the chapter in force: it is saved at once, and after it the chapters that it may have left. */
export async function passageCame(): Promise<void> {
  const { view } = desk
  const { shownDocId: id, dir, openDoc: doc } = view
  if (!dir || !id || !doc) return
  const before = cuts
  // A long one takes a while to tell, and is painted first.
  await new Promise(done => setTimeout(done))
  // With both texts known, a kill from here on leaves the passage in one place.
  tellNow({ dir, id, doc, mtime: view.chapterMtime }, Infinity)
  if (cuts === before) api.manuscript.cut(dir, id, null)
  // Where one paste follows another, the next write takes them all.
  await written()
  await saveTyped()
  // An undo may have taken it out again meanwhile: then it is on its way once more.
  if (unwritten(dir, id) || cuts !== before) return
  letGo()
  api.manuscript.cut(dir, id, null)
}

function letGo(): void {
  clearTimeout(timer)
  const left = leftBehind()
  for (const chapter of left) chapter.left = null
  if (left.length) void saveChapter()
}
