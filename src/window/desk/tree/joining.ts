import { blockText, cutAt, joinDocs, type Doc, type Place } from '../../../common/editor'
import { failed, type ChapterWritten } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, run, showStrip } from '../../page'
import { state } from '../../working'
import { besideOf, binnedText, holdsTyped, inTurn, known, latest, layBinned, markDirty, modelOf, outdate, repaginate, saveChapter, showing, takeWaiting, unwritten, write } from '../chapters'
import { extentInto, titleOf, treeNode } from '../order'
import { rooms } from '../rooms'
import type { View } from '../state'
import { inView } from '../views'
import { bringBack, sendOff, stands, tellStayed } from './files'

// The text of a chapter that was cut in two follows the steps of the order: taken back, the halves are one chapter again,
// and redone they part at the same place. Each does all of its work in one turn of the queue by which chapters are written.

/**
 * A chapter cut in two. `at` is where the halves met when they were last joined, and `joined` the paragraphs of then.
 * `beside` names the second version that was cut, where the author's text lay in one.
 */
export interface Split { id: string; other: string; merge: boolean; at: Place | null; joined?: readonly string[]; beside: string | null }

const paragraphs = (doc: Doc) => doc.blocks.map(blockText)

/** Where the halves meet in a text that may have been written on since. What is new before that place moves it along. */
function meeting(doc: Doc, at: Place, joined: readonly string[]): Place {
  const now = paragraphs(doc)
  const [block, offset] = at
  const upTo = (texts: readonly string[]) => [...texts.slice(0, block), texts[block]?.slice(0, offset)].join('\n')
  if (upTo(now) === upTo(joined)) return at
  const moved = block + now.length - joined.length
  return moved < 0 ? [0, 0] : [moved, Math.max(0, offset + (now[moved]?.length ?? 0) - (joined[block]?.length ?? 0))]
}

type Change = (doc: Doc) => Doc

/** Changes a chapter's text wherever it lives: in the model on the paper, or in its file. `pours` is false where the paper is about to show another chapter. */
export async function changeChapter(dir: string, id: string, change: Change, pours = true): Promise<void> {
  const view = modelOf(dir, id)
  if (!view) return void await inTurn(() => changeFile(dir, id, change))
  changeModel(view, change, pours)
  inView(view, markDirty)
  await saveChapter()
}

/**
 * The same within a turn of the queue. Answers whether the new text stands in the file. Where it does not, it is tried
 * again like any other text, or where nothing `insists` on it, given up.
 */
async function changeNow(dir: string, id: string, change: Change, insists = true): Promise<boolean> {
  const view = modelOf(dir, id)
  if (!view) return changeFile(dir, id, change, insists)
  changeModel(view, change, true)
  view.dirty = false
  const beside = besideOf(dir, id)
  const answer = await write({ dir, id, doc: view.openDoc!, mtime: view.chapterMtime, title: titleOf(treeNode(id)) })
  // Where its file lies in the bin, the text is held and comes back with it.
  return reached(answer, beside) || binnedText(dir, id) !== null
}

/** Whether a text stands where the chapter's own does: in its file, or in the second version it lies in already. */
const reached = (written: ChapterWritten | null, beside: string | null = null) =>
  written !== null && (!('conflict' in written) || written.conflict === beside)

/** They fit the text they were taken from and no other. */
const dropSteps = (id: string | null) => rooms.writing.textStackOf(id).steps.clear()

/** Its sheets were counted with another text. */
function dropCount(id: string | null): void {
  const node = treeNode(id)
  if (!isChapter(node)) return
  delete node.pages
  delete node.pagesKey
}

function changeModel(view: View, change: Change, pours: boolean): void {
  dropSteps(view.shownDocId)
  dropCount(view.shownDocId)
  inView(view, () => {
    rooms.writing.closeStep()
    changeHere(view.openDoc!, change)
  })
  if (pours && !view.readTurn) repaginate()
}

/** The document stays the same record: the paper and the writes under way go on with it. */
function changeHere(doc: Doc, change: Change): void {
  const changed = structuredClone(change(doc))
  for (const key of Object.keys(doc)) delete (doc as unknown as Record<string, unknown>)[key]
  Object.assign(doc, changed)
}

async function changeFile(dir: string, id: string, change: Change, insists = true): Promise<boolean> {
  dropSteps(id)
  dropCount(id)
  // The author has left the chapter, and what they wrote last waits for a later turn.
  const last = takeWaiting(dir, id)
  if (last) holdsTyped(dir, id, last.doc)
  const held = binnedText(dir, id)
  if (held) return layBinned(dir, id, change(held))
  if (last) {
    outdate(dir, id)
    const beside = besideOf(dir, id)
    changeHere(last.doc, change)
    return reached(await write(last), beside)
  }
  // Newer than the file, and tried again until it is written.
  const lost = unwritten(dir, id)
  if (lost && insists) changeHere(lost, change)
  if (lost) return false
  // A paper that is reading it reads it again, and one whose read had just come holds its text now.
  outdate(dir, id)
  const chapter = known(dir, id)
  const beside = besideOf(dir, id)
  const read = beside ? await api.manuscript.readSecond(dir, id, beside) : await api.manuscript.chapter(dir, id)
  if (modelOf(dir, id) || chapter.waiting.length) return changeNow(dir, id, change, insists)
  if (failed(read)) return false
  const node = treeNode(id)
  const doc = change(read.doc)
  const mtime = chapter.clash?.read ?? read.mtime
  if (insists) return reached(await write({ dir, id, doc, mtime, title: titleOf(node) }), beside)
  const answer = await api.manuscript.writeChapter(dir, id, doc, mtime, chapter.clash?.clash)
  if (failed(answer)) {
    showStrip('strip.writeBroke', { title: titleOf(node) })
    return false
  }
  if ('conflict' in answer) chapter.clash = { read: mtime, clash: answer.clash }
  else if (state.book?.dir === dir && isChapter(node)) {
    extentInto(node, answer)
    rooms.tree.paintTree()
  }
  return reached(answer, beside)
}

/** Gives a chapter this text, within a turn. Where its file cannot be read the text goes beside it. */
async function layText(dir: string, id: string, doc: Doc): Promise<void> {
  let laid = false
  await changeNow(dir, id, () => {
    laid = true
    return doc
  })
  if (!laid) await write({ dir, id, doc, mtime: 0, title: titleOf(treeNode(id)) })
}

/**
 * Lets the text follow a step of a split that was just put back; `ahead` goes onto the step for the other way, and `stood`
 * tells whether the second half stood in the order before. Answers false where the text could not follow: the second half
 * is a chapter as before then.
 */
export function splitAfter(split: Split, ahead: Split, stood: boolean): Promise<boolean> {
  const dir = state.book!.dir
  return treeNode(split.other) ? partAgain(dir, split, stood) : joinAgain(dir, split, ahead)
}

const partAgain = (dir: string, split: Split, stood: boolean): Promise<boolean> => inTurn(async () => {
  // Known only now, where the halves were still being joined when the step was put back.
  const { id, other, at, joined = [] } = split
  let stayed: Doc | null = null
  const cut = (doc: Doc) => {
    const { kept, moved } = cutAt(doc, meeting(doc, at!, joined))
    // The text has been written on since they were joined: the second half is what stands there now.
    if (!layBinned(dir, other, moved)) stayed = moved
    return kept
  }
  // A file that the bin refused comes back when its volume is read, as a chapter with a text of its own.
  if (at && !stood) await changeNow(dir, id, cut)
  if (stayed) await layText(dir, other, stayed)
  // The next step may have taken the second half away already. What is held of it is right then too.
  if (stands(dir, other, true)) await bringBack(dir, other)
  rooms.tree.countOwed()
  return true
})

/** The second half's file goes only when its text stands in the first one's. */
async function joinAgain(dir: string, { id, other, merge, beside }: Split, ahead: Split): Promise<boolean> {
  const stack = modelOf(dir, other)?.stack
  // Its sheets stand until the paper has moved on, and what was typed on them now would be in neither half.
  if (stack) stack.contentEditable = 'false'
  try {
    return await inTurn(async () => {
      if (stands(dir, other, false)) return true
      const found = await latest(dir, other)
      // Two texts cannot both go into the first half, nor one into a text it was never cut from.
      const fits = !failed(found) && !found.own && !besideOf(dir, other) && (beside === null || beside === besideOf(dir, id))
      const tail = fits ? found.text : null
      let model: Doc | null = null
      const joined = tail !== null && await changeNow(dir, id, doc => {
        model = doc
        const { doc: whole, at } = joinDocs(doc, tail, merge)
        Object.assign(ahead, { at, joined: paragraphs(whole) } satisfies Partial<Split>)
        return whole
      }, false)
      if (!joined) {
        await apart(dir, ahead, model)
        ahead.at = null
        // Where the next step has taken the first half away too, the second goes with it, text and all.
        if (stands(dir, id, true)) {
          await bringBack(dir, other)
          return false
        }
      }
      const stayed = await sendOff(dir, other)
      if (stayed) void run('Telling of a file that stayed', tellStayed(stayed))
      return true
    })
  } finally {
    if (stack) void showing.then(() => { stack.contentEditable = 'true' })
  }
}

/**
 * In a model the text was joined before the disk refused it, and the paper may have parted with it since. What was typed
 * there goes where it stands now.
 */
async function apart(dir: string, { id, other, at, joined = [] }: Split, model: Doc | null): Promise<void> {
  const view = modelOf(dir, id)
  const onPaper = view?.openDoc === model
  if (!model || !at || (!onPaper && unwritten(dir, id) !== model)) return
  let tail: Doc | null = null
  const cut = (doc: Doc) => {
    const { kept, moved } = cutAt(doc, meeting(doc, at, joined))
    tail = moved
    return kept
  }
  if (view && onPaper) changeModel(view, cut, true)
  else changeHere(model, cut)
  await layText(dir, other, tail!)
}
