import { failed } from '../../../common/records'
import { chaptersIn } from '../../../common/tree'
import { api, notice, run, showStrip } from '../../page'
import { state } from '../../working'
import { tk, tree, treeNode, treeVisible } from '../order'
import { rooms } from '../rooms'
import { typesetHere } from '../sheets'
import { desk } from '../state'
import { chooseOnly } from './choosing'
import { dropShowing, dropViewsBut } from './paper'
import { inTurn } from './saving'
import { shut } from './showing'

/** Counts the volumes being loaded; only the latest may touch the desk. */
let loadTurn = 0

/** What the volume's file said about two halves when it was opened. */
let halvesAsked: { dir: string; open: string | null; halves: readonly string[] } | null = null
export function takeHalvesAsked(): typeof halvesAsked {
  const asked = halvesAsked
  halvesAsked = null
  return asked
}

/**
 * Reads the open volume onto an emptied desk. `bare` lays no first document into an empty volume, where an import is
 * about to fill it. Answers false where another volume was opened meanwhile.
 */
export async function loadManuscript(bare = false): Promise<boolean> {
  const turn = ++loadTurn
  const dir = state.book?.dir
  const current = () => turn === loadTurn && state.book?.dir === dir
  clearDesk()
  rooms.tree.useSteps(dir ?? null)
  if (!dir) return false

  // So that the read sees what an earlier write leaves.
  await rooms.tree.treeWritten()
  if (!current()) return false
  // In its turn: a file just made, or on its way to the bin, would be listed as a chapter.
  const answer = await run('Reading the order', inTurn(() => api.manuscript.read(dir))) ?? { error: { code: 'noAnswer' } }
  if (!failed(answer)) rooms.tree.tookRead(dir, answer)
  if (!current()) return false
  if (failed(answer)) {
    // Of a folder that is gone nobody can say that the text still lies in it.
    showStrip(answer.error.code === 'unknown' ? 'strip.openGone' : 'strip.openBroke', { title: state.book!.title })
    return true
  }
  tree.chapterTree = answer.tree
  void fetchTreeMarks()
  void run('Counting second versions', rooms.halves.fetchSeconds())
  halvesAsked = Array.isArray(answer.halves) ? { dir, open: answer.open, halves: answer.halves as string[] } : null
  for (const problem of answer.problems) {
    await notice(`notice.tree.${problem}.title`, `notice.tree.${problem}.body`, {}, false, state.book!.kind)
    if (!current()) return false
  }
  // Before a row is painted: a chapter's count of sheets holds under this volume's typesetting alone.
  typesetHere()
  tree.loading = false
  void run('Parting the text', rooms.tree.partOwed())
  if (!bare) await ensureChapter(current)
  if (!current()) return false
  const open = answer.open && treeNode(answer.open) ? answer.open : chaptersIn(tree.chapterTree)[0]?.id
  if (open) chooseOnly(open)
  tree.focusId = treeVisible()[0] ?? null
  return true
}

/** Takes down what belongs to the volume left. What was typed in it goes to its own files. */
function clearDesk(): void {
  // First of all: the order that still stands here is the other volume's, and would be written over that of the one being opened.
  tree.loading = true
  dropShowing()
  rooms.halves.forgetHalves()
  desk.half.shownWant = []
  dropViewsBut(desk.view)
  // A new list and not the old one emptied: a write of that volume may still wait for its turn with it.
  Object.assign(tree, {
    chapterTree: [], openId: null, focusId: null, anchorId: null, secondCounts: new Map(), loneSeconds: [], treeMarksHeld: [],
  } satisfies Partial<typeof tree>)
  tree.folded.clear()
  tree.chosen.clear()
  shut()
  desk.view.shownId = null
  desk.view.readTurn = 0
}

/** Lays a first chapter into a volume that has none; answers whether it did. */
export async function ensureChapter(inForce = () => true): Promise<boolean> {
  const dir = state.book?.dir
  if (!dir || chaptersIn(tree.chapterTree).length) return false
  const made = await run('Making the first chapter', api.manuscript.create(dir, null))
  if (!made || failed(made)) {
    console.error('No chapter could be laid out:', made?.error.code ?? 'no answer')
    return false
  }
  // The file stays in its volume, which lists it at the foot when it is read again, and has been perhaps.
  if (state.book?.dir !== dir || !inForce() || chaptersIn(tree.chapterTree).length) return false
  tree.chapterTree.push({ type: 'chapter', id: made.id, title: tk('tree.firstChapter'), words: 0 })
  await rooms.tree.saveTree()
  return true
}

/** Reads the marks that add-ons laid at the rows of the open volume. */
async function fetchTreeMarks(): Promise<void> {
  const dir = state.book?.dir
  if (!dir) return
  try {
    const entries = await api.treeMarks.entries(dir)
    if (state.book?.dir !== dir) return
    tree.treeMarksHeld = entries
    rooms.tree.paintTreeMarks()
  } catch (fault) {
    console.error('the marks of the add-ons at the tree did not come:', fault)
  }
}
api.treeMarks.onChanged(() => void fetchTreeMarks())
