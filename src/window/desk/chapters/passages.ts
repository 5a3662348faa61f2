import type { Doc } from '../../../common/editor'
import { titleOf, treeNode } from '../order'
import { desk, type View } from '../state'
import { canWait, known, leftBehind, lengthOf, timeKnown, tookTime, unwritten } from './latest'
import { inTurn, outdate, saveChapter, saveTyped, takeWaiting, write, written } from './saving'

// A passage is cut out of one chapter and pasted into another. The disk has it all the while: the chapter that it leaves is
// written only after the one that it has come into.

/** So long a passage may be on its way, in milliseconds. Then it was deleted, as far as anybody can tell. */
const ON_ITS_WAY = 30_000
let timer: ReturnType<typeof setTimeout> | undefined

/** Does something that takes a passage out of the chapter in force, or brings it back. */
export function movePassage(change: () => unknown): void {
  const { view } = desk
  const { openDoc: doc, shownDocId: id, dir } = view
  if (!doc || !id || !dir) return void change()
  const before = lengthOf(doc)
  saveBefore(view, dir, id, doc)
  change()
  const length = lengthOf(doc)
  if (length >= before) return void passageCame()
  known(dir, id).left = { doc, length }
  clearTimeout(timer)
  timer = setTimeout(letGo, ON_ITS_WAY)
}

/** What was typed until now goes to its file with the passage still in it. */
function saveBefore(view: View, dir: string, id: string, doc: Doc): void {
  // A file that still holds a passage this text has lost keeps it until the text has one again.
  if (!takeWaiting(dir, id) && (!view.dirty || canWait(dir, id, doc))) return
  view.dirty = false
  outdate(dir, id)
  const job = { dir, id, doc: structuredClone(doc), mtime: 0, title: titleOf(treeNode(id)) }
  void inTurn(async () => {
    const answer = await write({ ...job, mtime: timeKnown({ id, doc, mtime: view.chapterMtime }) })
    const chapter = known(dir, id)
    // The text itself goes on from there, or is what no file took.
    if (answer && 'mtime' in answer) {
      tookTime({ id, doc }, answer.mtime)
      if (view.openDoc === doc) view.chapterMtime = answer.mtime
    } else if (chapter.lost) Object.assign(chapter, { left: null, lost: { ...chapter.lost, doc } })
  })
}

/** Text from elsewhere stands in the chapter in force: it is saved at once, and after it the chapters that it may have left. */
export async function passageCame(): Promise<void> {
  const { shownDocId: id, dir } = desk.view
  if (!dir || !id) return
  const { left } = known(dir, id)
  // Where one paste follows another, the next write takes them all.
  await written()
  await saveTyped()
  // An undo may have taken it out again meanwhile: then it is on its way once more.
  const now = known(dir, id).left
  if (!unwritten(dir, id) && (!now || now === left)) letGo()
}

function letGo(): void {
  clearTimeout(timer)
  const left = leftBehind()
  for (const chapter of left) chapter.left = null
  if (left.length) void saveChapter()
}
