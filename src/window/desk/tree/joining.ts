import { cutAt, joinDocs, type Doc, type Place } from '../../../common/editor'
import { failed } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, run, showStrip } from '../../page'
import { state } from '../../working'
import { inTurn, markDirty, repaginate, saveChapter, showing, unwritten } from '../chapters'
import { extentInto, titleOf, treeNode } from '../order'
import { rooms } from '../rooms'
import { inView } from '../views'
import { bringBack, modelOf, newestText, sendOff, tellStayed } from './files'

// The text of a chapter that was cut in two follows the steps of the order: taken back, the halves are one chapter again,
// and redone they part at the same place.

/** A chapter cut in two. `at` is where the halves met when they were last joined. */
export interface Split { id: string; other: string; merge: boolean; at: Place | null }

/**
 * Changes a chapter's text wherever it lives: in the model on the paper, or in its file. Answers whether the new text
 * stands in the file. `pours` is false where the view is about to show another chapter.
 */
export async function changeChapter(dir: string, id: string, change: (doc: Doc) => Doc, pours = true): Promise<boolean> {
  const view = modelOf(dir, id)
  if (!view) return changeFile(dir, id, change)
  dropSteps(id)
  inView(view, () => {
    rooms.writing.closeStep()
    const model = view.openDoc! as unknown as Record<string, unknown>
    const changed = structuredClone(change(view.openDoc!))
    for (const key of Object.keys(model)) delete model[key]
    Object.assign(model, changed)
    markDirty()
  })
  if (pours && !view.readTurn) repaginate()
  await saveChapter()
  return !unwritten(dir, id)
}

/** They fit the text they were taken from and no other. */
const dropSteps = (id: string) => rooms.writing.textStackOf(id).steps.clear()

/** The same in the chapter's file, in one turn of the queue, so that no save overtakes it. */
function changeFile(dir: string, id: string, change: (doc: Doc) => Doc | Promise<Doc>): Promise<boolean> {
  dropSteps(id)
  return inTurn(async () => {
    const read = await api.manuscript.chapter(dir, id)
    // What no file has taken yet is newer than the file.
    if (failed(read) || unwritten(dir, id)) return false
    const answer = await api.manuscript.writeChapter(dir, id, await change(read.doc), read.mtime)
    const node = treeNode(id)
    if (failed(answer)) {
      showStrip('strip.writeBroke', { title: titleOf(node) })
      return false
    }
    if (state.book?.dir === dir && isChapter(node)) {
      extentInto(node, answer)
      rooms.tree.paintTree()
    }
    return !('conflict' in answer)
  })
}

/**
 * Lets the text follow a step of a split that was just put back; `ahead` goes onto the step for the other way. Answers
 * false where the text could not follow: the second half is a chapter as before then.
 */
export function splitAfter(split: Split, ahead: Split): Promise<boolean> {
  const dir = state.book!.dir
  return treeNode(split.other) ? partAgain(dir, split) : joinAgain(dir, split, ahead)
}

async function partAgain(dir: string, split: Split): Promise<boolean> {
  const { id, other } = split
  const back = inTurn(() => bringBack(dir, other))
  const cut = (doc: Doc) => split.at ? cutAt(doc, split.at).kept : doc
  // While the halves are still being joined, where they meet is known only when that turn is through.
  if (!split.at && modelOf(dir, id)) await back
  await changeChapter(dir, id, cut, false)
  await back
  return true
}

/** The second half's file goes only when its text stands in the first one's. */
async function joinAgain(dir: string, { id, other, merge }: Split, ahead: Split): Promise<boolean> {
  const stack = modelOf(dir, other)?.stack
  // Its sheets stand until the paper has moved on, and what was typed on them now would be in neither half.
  if (stack) stack.contentEditable = 'false'
  const join = (doc: Doc, tail: Doc) => {
    const joined = joinDocs(doc, tail, merge)
    ahead.at = joined.at
    return joined.doc
  }
  const reading = async () => {
    const read = await api.manuscript.chapter(dir, other)
    if (failed(read)) throw new Error(`the second half does not read: ${read.error.code}`)
    return read.doc
  }
  try {
    const newest = newestText(dir, other)
    const tail = newest ? structuredClone(newest) : modelOf(dir, id) ? await inTurn(reading) : null
    // Asked for before anything else can be: the paper is about to read the first half, or the window to close.
    const joined = tail && modelOf(dir, id)
      ? changeChapter(dir, id, doc => join(doc, tail))
      : changeFile(dir, id, async doc => join(doc, tail ?? await reading()))
    const done = await inTurn(async () => {
      if (!await joined) return false
      const stayed = await sendOff(dir, other)
      if (stayed) void run('Telling of a file that stayed', tellStayed(stayed))
      return true
    })
    if (done) return true
  } catch (fault) {
    console.error('The halves stay apart:', fault)
  } finally {
    if (stack) void showing.then(() => { stack.contentEditable = 'true' })
  }
  const { at } = ahead
  if (at && modelOf(dir, id)) void changeChapter(dir, id, doc => cutAt(doc, at).kept)
  ahead.at = null
  return false
}
