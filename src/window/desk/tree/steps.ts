import type { TreeChapter, TreeEntry } from '../../../common/records'
import { stepsOf, type Steps } from '../../../common/steps'
import { chapterIds, chaptersIn, mergeTrees, nodeOf } from '../../../common/tree'
import { checksOf } from '../../../common/volume'
import { run, say, showStrip } from '../../page'
import { closeFloating } from '../../page/floating'
import { state } from '../../working'
import { saveChapter } from '../chapters'
import { titleOf, tk, tree, treeLocate, treeNode, type Kept } from '../order'
import { rooms } from '../rooms'
import { matchFiles } from './files'
import { splitAfter, type Split } from './joining'
import { leavePapers } from './papers'
import { focusLater, paintTree } from './rows'

// Taking back what was done to the order. A step holds a state of the whole tree and no command; putting it back answers
// the same for what it replaced. It carries the order and not the texts: those follow in `files.ts`.

export interface TreeStep {
  /** The text that names what the step takes back. */
  label: string
  tree: TreeEntry[]
  open: string | null
  focus: string | null
  anchor: string | null
  chosen: string[]
  folded: string[]
  split?: Split
  kept?: Kept
}

type TreeSteps = Steps<TreeStep, TreeStep | false>

/** A volume's steps outlive its leaving; they write its own order and reach no other. */
const treeStacks = new Map<string, TreeSteps>()
function treeStackOf(dir: string): TreeSteps {
  let stack = treeStacks.get(dir)
  if (!stack) treeStacks.set(dir, stack = stepsOf(applyTreeStep))
  return stack
}
let treeSteps = treeStackOf('')
export const useSteps = (dir: string | null): void => { treeSteps = treeStackOf(dir ?? '') }

export const undone = (): readonly TreeStep[] => treeSteps.back
export const redone = (): readonly TreeStep[] => treeSteps.ahead

/** The state that stands now. */
const snapshot = (label: string): TreeStep => ({
  label, tree: structuredClone(tree.chapterTree), open: tree.openId, focus: tree.focusId, anchor: tree.anchorId, chosen: [...tree.chosen], folded: [...tree.folded],
})

/** Takes a step of what stands now. Called once for every change, before it. */
export function pushUndo(label: string, texts: Pick<TreeStep, 'split' | 'kept'> = {}): void {
  // While an order is being read none stands that a step could bring back.
  if (!tree.loading) treeSteps.push({ ...snapshot(label), ...texts })
}

/**
 * Begins a step whose change comes after a wait, and answers what pushes it then. Choice and paper come back as they stand
 * now; the order as it stands then, with all that the author and other devices changed meanwhile.
 */
export function beginStep(label: string): () => void {
  const begun = snapshot(label)
  return () => treeSteps.push({ ...begun, tree: structuredClone(tree.chapterTree) })
}

/** Gives every step of a volume what another device changed, or an undo would take that back with it. */
export function stepsTake(dir: string, lastSeen: TreeEntry[], theirs: TreeEntry[]): void {
  const stack = treeStackOf(dir)
  for (const step of [...stack.back, ...stack.ahead]) step.tree = mergeTrees(lastSeen, step.tree, theirs)
}

/** Takes out of a map by folders what has moved, and answers it by where it lies now. */
export const rekeyed = <T>(map: Map<string, T>, there: (dir: string) => string): [dir: string, value: T][] =>
  [...map].flatMap(([dir, value]) => there(dir) !== dir && map.delete(dir) ? [[there(dir), value]] : [])

export function stepsMoved(there: (dir: string) => string): void {
  for (const [dir, stack] of rekeyed(treeStacks, there)) treeStacks.set(dir, stack)
}

/** What belongs to a chapter's text, or to its reader, and not to the order. */
export const KEPT_FIELDS = ['pages', 'pagesKey', 'words', 'chars', 'tight', 'place', 'caret'] as const

function applyTreeStep(step: TreeStep): TreeStep | false {
  // Where no volume stands on the desk there is nothing that could be taken back.
  if (tree.loading || !state.book) return false
  const { split, kept } = step
  const inverse: TreeStep = { ...snapshot(step.label), split, kept }
  restore(step, inverse)
  const titles = new Map(chaptersIn(inverse.tree).map(node => [node.id, titleOf(node)]))
  const renamed = chaptersIn(tree.chapterTree).flatMap(node => {
    const from = titles.get(node.id)
    return from === undefined || from === titleOf(node) ? [] : { id: node.id, from, to: titleOf(node) }
  })
  if (renamed.length) void run('Following the titles', rooms.blocks.retitleLinks(renamed))
  return inverse
}

const checksSaid = (id: string | null) => JSON.stringify(checksOf(treeNode(id) as TreeChapter | null))

function restore(step: TreeStep, inverse: TreeStep): void {
  // A menu over the rows is about entries that are replaced now.
  closeFloating()
  // What was typed last goes along, under its chapter's own name.
  void saveChapter()
  const { openId } = tree
  const checks = checksSaid(openId)
  const before = chapterIds(tree.chapterTree)
  const live = new Map(chaptersIn(tree.chapterTree).map(node => [node.id, node]))
  for (const node of chaptersIn(step.tree)) {
    const now = live.get(node.id)
    if (now) keepFields(node, now)
  }
  Object.assign(tree, { chapterTree: step.tree, openId: step.open, focusId: step.focus, anchorId: step.anchor } satisfies Partial<typeof tree>)
  for (const [set, ids] of [[tree.chosen, step.chosen], [tree.folded, step.folded]] as const) {
    set.clear()
    ids.forEach(id => set.add(id))
  }
  // Before anything is drawn: the paper reads a chapter brought back only when its file stands again.
  const { split, kept } = step
  const files = split ? splitAfter(split, before.includes(split.other), () => orderAsText(split, nodeOf(inverse.tree, split.other))) : matchFiles(before, chapterIds(tree.chapterTree), kept)
  if (files) void run('Putting the chapter back', files)
  leavePapers()
  paintTree()
  // One that could not be put back walks by itself, and the author may be writing.
  if (tree.focusId) focusLater(null)(tree.focusId)
  if (openId === tree.openId && checks !== checksSaid(openId)) rooms.checks.checksSwitched()
  void rooms.tree.saveTree()
}

/**
 * The text could not follow a split that was taken back, or redone. The step is as good as not put back then, and can be
 * tried again. `half` is the second half's entry before it was.
 */
function orderAsText(split: Split, half: TreeEntry | null): void {
  // A volume that was left lists the file when it is read again.
  if (tree.loading || !state.book) return
  const { back, ahead, undo, redo } = treeSteps
  const parted = treeNode(split.other) !== null
  if (parted && split.owed) owedTimer ??= setTimeout(partOwed, PART_AGAIN)
  if ((parted ? back : ahead).at(-1)?.split === split) return void (parted ? undo : redo)()
  const at = treeLocate(split.id)
  if (parted || !at || !half) return
  // The author has gone on. The second half comes back as if another device had laid it there, and goes with the first.
  const now = structuredClone(tree.chapterTree)
  at.list.splice(at.index + 1, 0, half)
  // The first half may itself come from a split: taken back, that leaves this text nowhere else to stand.
  const whole = (half: string): string => {
    const cut = back.find(({ split }) => split?.other === half)?.split
    return cut ? whole(cut.id) : half
  }
  const origin = whole(split.id)
  for (const step of [...back, ...ahead]) if (nodeOf(step.tree, origin)) step.tree = mergeTrees(now, step.tree, tree.chapterTree)
  paintTree()
  void rooms.tree.saveTree()
}

/** The pause before halves are parted once more whose text the disk refused, in milliseconds. */
const PART_AGAIN = 30_000
let owedTimer: ReturnType<typeof setTimeout> | undefined

/** Parts the text of splits that were redone while no file took the second half, and whose author has gone on or left the volume since. */
export async function partOwed(): Promise<void> {
  clearTimeout(owedTimer)
  owedTimer = undefined
  const steps = treeSteps
  const owed = () => steps.back.flatMap(({ split }) => split?.owed && treeNode(split.other) ? split : [])
  if (!owed().length) return
  await saveChapter()
  // A volume that was left parts them when it is read again.
  if (steps !== treeSteps || tree.loading || !state.book) return
  for (const split of owed()) void run('Parting the text', splitAfter(split, false, () => orderAsText(split, null)))
}

function keepFields(node: TreeChapter, now: TreeEntry): void {
  for (const key of KEPT_FIELDS) {
    if (now[key] === undefined) delete node[key]
    else (node as Record<string, unknown>)[key] = now[key]
  }
}

/** Says a sentence where it is seen and where it is heard: a strip is not read out by itself. */
export function toldStep(key: string, values?: Record<string, string | number>): void {
  say(tk(key, values))
  showStrip(key, values)
}

function tell(step: TreeStep | false, told: string, nothing: string): void {
  if (step === false) toldStep(nothing)
  else toldStep(told, { what: tk(step.label) })
}
export const doUndo = (): void => tell(treeSteps.undo(), 'step.undone', 'step.nothingUndo')
export const doRedo = (): void => tell(treeSteps.redo(), 'step.redone', 'step.nothingRedo')
