import { blockText, cutAt, empty, joinDocs, type Doc, type Place } from '../../../common/editor'
import { failed, type ChapterWritten } from '../../../common/records'
import { isChapter } from '../../../common/tree'
import { api, run, showStrip } from '../../page'
import { state } from '../../working'
import { notesAlong, type Cut } from '../cards'
import { besideOf, binnedText, holdsTyped, inTurn, known, latest, layBinned, markDirty, modelOf, outdate, repaginate, saveChapter, showing, takeWaiting, unwritten, write, writeIn, written } from '../chapters'
import { extentInto, titleOf, tree, treeNode } from '../order'
import { rooms } from '../rooms'
import { dropCount } from '../sheets'
import type { View } from '../state'
import { inView } from '../views'
import { bringBack, sendOff, stands, tellStayed } from './files'

// The text of a chapter that was cut in two follows the steps of the order: taken back, the halves are one chapter again,
// and redone they part at the same place. Each does all of its work in one turn of the queue by which chapters are written.

/** A chapter cut in two. All steps that part its halves and join them again share the record, which tells where the text is. */
export interface Split {
  id: string
  other: string
  merge: boolean
  /** What the note cards of the second one go by. */
  cut: Cut
  /** Where the halves meet while the first one holds the text of both; null while each has its own. */
  at: Place | null
  /** The paragraphs the first one had when they were joined. */
  joined?: readonly string[]
  /** The second one's text that no file took when the step was redone. Until it stands in one, the first holds it too. */
  owed: Doc | null
  /** The second version that was cut, where the author's text lay in one. */
  beside: string | null
  /** How often one of the steps was put back. Of several on their way only the last may change the order. */
  walks: number
}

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
function forgetCount(id: string | null): void {
  const node = treeNode(id)
  if (!isChapter(node)) return
  delete node.pages
  dropCount(node)
}

function changeModel(view: View, change: Change, pours: boolean): void {
  dropSteps(view.shownDocId)
  forgetCount(view.shownDocId)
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
  forgetCount(id)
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

/** The text that `changeNow` would change; null where it cannot be read. */
async function textNow(dir: string, id: string): Promise<Doc | null> {
  const held = modelOf(dir, id)?.openDoc ?? known(dir, id).waiting.at(-1)?.doc ?? binnedText(dir, id) ?? unwritten(dir, id)
  if (held) return held
  const beside = besideOf(dir, id)
  const read = beside ? await api.manuscript.readSecond(dir, id, beside) : await api.manuscript.chapter(dir, id)
  return failed(read) ? null : read.doc
}

/**
 * Gives a chapter this text, within a turn, wherever its own lies. Where its file cannot be read, or holds what another device
 * has written there, the text goes beside it; `was` is what the file may hold of ours. Answers whether it stands on the disk.
 */
async function layText(dir: string, id: string, doc: Doc, was = doc): Promise<boolean> {
  if (layBinned(dir, id, doc)) {
    const view = modelOf(dir, id)
    if (view) changeModel(view, () => doc, true)
    return await bringBack(dir, id) !== null
  }
  let laid = false
  const own = [doc, was, empty()].map(said)
  const reached = await changeNow(dir, id, now => {
    laid = own.includes(said(now))
    return laid ? doc : now
  }) && laid
  return reached || (!laid && await write({ dir, id, doc, mtime: 0, title: titleOf(treeNode(id)) }) !== null)
}

const said = ({ blocks }: Doc): string => blocks.map(blockText).join('\n')

/**
 * Lets the text follow a step of a split that was just put back; `stood` tells whether the second half stood in the order
 * before. Where the text cannot follow, `refused` is called, within the turn that tried: the order is to say again what is.
 */
export function splitAfter(split: Split, stood: boolean, refused: () => void): Promise<unknown> {
  const dir = state.book!.dir
  const walk = ++split.walks
  const last = () => { if (walk === split.walks) refused() }
  const parts = treeNode(split.other) !== null
  const done = inTurn(() => {
    api.manuscript.halves(dir, split.other, split.id)
    const walked = parts ? partAgain(dir, split, stood, last) : joinAgain(dir, split, last)
    return walked.finally(() => api.manuscript.halves(dir, split.other, null))
  })
  holdSheets(modelOf(dir, split.other)?.stack, done)
  return done
}

/** Stacks on which nobody may type, until no text is on its way between two halves any more. */
const held = new Set<HTMLElement>()
let walking = 0
let free: Promise<unknown> = Promise.resolve()

/** The second half's sheets may stand until the paper has moved on. What was typed on them meanwhile would be in neither half. */
function holdSheets(stack: HTMLElement | undefined, done: Promise<unknown>): void {
  walking++
  if (stack) held.add(stack).forEach(one => { one.contentEditable = 'false' })
  free = done.catch(() => {}).then(written).then(() => showing).then(() => {
    if (--walking) return
    for (const one of held) one.contentEditable = 'true'
    held.clear()
  })
}

// Whoever presses on them wants to write in what comes in their place.
window.addEventListener('mousedown', event => {
  const stack = (event.target as Element).closest<HTMLElement>('.stack')
  if (!stack || !held.has(stack) || !tree.openId) return
  event.preventDefault()
  void run('Leading into the chapter', writeIn(tree.openId, free))
})

/** Parts the text that the halves were joined to, as it reads now: it may have been written on since. */
function parted(doc: Doc, { at, joined = [], cut }: Split) {
  const halves = cutAt(doc, meeting(doc, at!, joined))
  return { ...halves, moved: notesAlong(halves.moved, cut, 1) }
}

/**
 * The second half's text stands in its own file before it is taken out of the first one's. That goes too where the next step
 * has taken the second half away already: it sends the file after it.
 */
async function partAgain(dir: string, split: Split, stood: boolean, refused: () => void): Promise<void> {
  const { id, other } = split
  // A file that the bin refused comes back when its volume is read, as a chapter with a text of its own.
  if (split.at && !stood) {
    const whole = await textNow(dir, id)
    const laid = split.owed ?? (whole && parted(whole, split).moved)
    const stands = laid && (split.owed ? !unwritten(dir, other) : await layText(dir, other, laid))
    split.owed = stands ? null : laid
    if (!stands) return refused()
    let tail: Doc | null = null
    await changeNow(dir, id, doc => {
      const { kept, moved } = parted(doc, split)
      split.at = null
      tail = moved
      return kept
    })
    if (!tail) return refused()
    if (JSON.stringify(tail) !== JSON.stringify(laid)) await layText(dir, other, tail, laid)
  } else if (stands(dir, other)) await bringBack(dir, other)
  rooms.tree.countOwed()
}

/** The second half's file goes only when its text stands in the first one's, or is held with it where that goes too. */
async function joinAgain(dir: string, split: Split, refused: () => void): Promise<void> {
  const { id, other } = split
  if (stands(dir, other)) return
  // No paper shows it any more out of a read that has just come.
  outdate(dir, other)
  // The first half still has the text that no file took for the second one, whose author may have gone on there.
  if (split.owed) await join(dir, split, true)
  split.owed = null
  if (!split.at && !await join(dir, split, false) && stands(dir, id)) {
    await bringBack(dir, other)
    if (stands(dir, id)) return refused()
  }
  // The next step has taken the first half away too. It goes whole, also where no file takes it any more.
  if (!split.at) await join(dir, split, true)
  const stayed = await sendOff(dir, other, split.at !== null)
  if (stayed) void run('Telling of a file that stayed', tellStayed(stayed))
}

/** Joins the halves; answers whether the first one has the whole text now. In `hand` that counts also before it is written. */
async function join(dir: string, split: Split, hand: boolean): Promise<boolean> {
  const { id, other, merge, cut, beside } = split
  const found = await latest(dir, other)
  // Two texts cannot both go into the first half, nor one into a text it was never cut from.
  if (failed(found) || found.own || besideOf(dir, other) || (beside !== null && beside !== besideOf(dir, id))) return false
  let model: Doc | null = null
  const reached = await changeNow(dir, id, doc => {
    model = doc
    const own = split.owed ? parted(doc, split).kept : doc
    const { doc: whole, at } = joinDocs(own, notesAlong(found.text, cut, -1), merge)
    Object.assign(split, { at, joined: paragraphs(whole), owed: null } satisfies Partial<Split>)
    return whole
  }, hand)
  if (reached || (hand || !stands(dir, id)) && split.at && unwritten(dir, id)) return true
  await apart(dir, split, model)
  split.at = null
  return false
}

/**
 * In a model the text was joined before the disk refused it, and the paper may have parted with it since. What was typed
 * there goes where it stands now.
 */
async function apart(dir: string, split: Split, model: Doc | null): Promise<void> {
  const { id, other, at } = split
  const view = modelOf(dir, id)
  const onPaper = view?.openDoc === model
  if (!model || !at || (!onPaper && unwritten(dir, id) !== model)) return
  let tail: Doc | null = null
  const cut = (doc: Doc) => {
    const { kept, moved } = parted(doc, split)
    tail = moved
    return kept
  }
  if (view && onPaper) {
    changeModel(view, cut, true)
    inView(view, markDirty)
  } else changeHere(model, cut)
  await layText(dir, other, tail!)
}
