import { failed, type Made, type Or, type TreeEntry, type TreeSection } from '../../../common/records'
import { clamp } from '../../../common/number'
import { chapterIds, chaptersIn, isSection } from '../../../common/tree'
import { api, hideStrip, run, say, showStrip, t } from '../../page'
import { state } from '../../working'
import { besideOf, lostWrite } from '../chapters'
import { chosenNodes, tree, treeLocate, treeNode, type Kept } from '../order'
import { rooms } from '../rooms'
import { carryOff } from './binning'
import { saidOf, takeOut } from './making'
import type { TreePlace } from './moving'
import { focusLater, focusRow, levelOf, paintTree } from './rows'
import { beginStep, pushUndo } from './steps'
import { saveTree } from './writes'

// Whole chapters are copied onto a shelf of the main process, which carries them into any volume of any window. This page
// never holds them; it knows only whether something lies there.

export let clipHas = false
const holdClip = (has: boolean) => { clipHas = has }
void run('Asking the shelf', api.clip.has().then(holdClip))
api.clip.onChanged(holdClip)

/** Where entries come in, and how deep that is. */
export interface PastePlace extends TreePlace { level?: number }

/** The volume, once everything typed in it stands in its files; null where it does not, or where another was opened. */
async function savedVolume(): Promise<string | null> {
  const dir = state.book?.dir
  return dir && !await lostWrite() && state.book?.dir === dir ? dir : null
}

/** Says something of one entry by its name, or of several by their number. */
const sayOf = (key: string, nodes: readonly TreeEntry[]): void => say(t(nodes.length > 1 ? `${key}Many` : key, saidOf(nodes)))

/** The second versions in which the author's own texts stand, by their chapters. */
const seenIn = (dir: string, nodes: readonly TreeEntry[]): Record<string, string> =>
  Object.fromEntries(chapterIds(nodes).flatMap(id => {
    const name = besideOf(dir, id)
    return name ? [[id, name]] : []
  }))

async function ontoShelf(dir: string, nodes: TreeEntry[], whole = false): Promise<boolean> {
  const broke = failed(await api.clip.copy(dir, nodes, seenIn(dir, nodes), whole))
  if (broke) showStrip('strip.copyBroke')
  return !broke
}

export async function doCopy(): Promise<void> {
  const nodes = chosenNodes()
  const dir = nodes.length ? await savedVolume() : null
  if (dir && await ontoShelf(dir, nodes)) sayOf('tree.sayCopied', nodes)
}

export async function doCut(): Promise<void> {
  const nodes = chosenNodes()
  const focus = focusLater()
  const dir = nodes.length ? await savedVolume() : null
  if (!dir) return
  const push = beginStep('tree.cut')
  // What did not reach the shelf does not leave the tree.
  if (!await ontoShelf(dir, nodes, true)) return
  const left = await carryOff(push, nodes, chaptersIn(nodes), { focus, strip: ['strip.cut', 'strip.cutMany'] })
  if (left.length) sayOf('tree.sayCut', left)
  else sayOf('tree.sayCopied', nodes)
}

export async function doPaste(place: PastePlace): Promise<void> {
  const dir = state.book?.dir
  if (!clipHas || !dir) return
  const focus = focusLater()
  await takeMade(dir, await api.clip.paste(dir, place.level ?? 0), place, PASTED, focus)
}

export async function doDuplicate(): Promise<void> {
  const nodes = chosenNodes()
  const focus = focusLater()
  const dir = nodes.length ? await savedVolume() : null
  if (!dir) return
  const place = behind(nodes.at(-1)!.id)
  await takeMade(dir, await api.clip.duplicate(dir, nodes, place.level!, seenIn(dir, nodes)), place, DUPLICATED, focus)
}

/** The step of entries that came in, and what is said of them. */
const PASTED = { label: 'tree.pasted', broke: 'strip.pasteBroke', says: 'tree.sayPasted' }
const DUPLICATED: typeof PASTED = { label: 'tree.duplicated', broke: 'strip.duplicateBroke', says: 'tree.sayDuplicated' }

/** Takes what the main process has written into the tree. What was written before a failure stands in it all the same. */
async function takeMade(dir: string, answer: Or<Made>, place: PastePlace, { label, broke, says }: typeof PASTED, focus: typeof focusRow): Promise<void> {
  if (failed(answer)) showStrip(answer.error.code === 'deep' ? 'strip.pasteDeep' : broke)
  const made = 'made' in answer ? answer.made as TreeEntry[] : []
  if (!made.length || state.book?.dir !== dir || tree.loading) return
  if (!failed(answer)) hideStrip()
  const placed = placeMade(made, place, label, undefined, focus)
  void run('Counting second versions', rooms.halves.fetchSeconds())
  sayOf(says, made)
  await placed
}

/** Puts entries whose files are written into the tree, chosen. The paper goes on showing what it shows. */
export async function placeMade(made: readonly TreeEntry[], { parent, index }: PastePlace, label: string, kept?: Kept, focus = focusRow): Promise<void> {
  // An order read while the files were being written lists them already, untitled at its foot.
  takeOut(chaptersIn(made))
  pushUndo(label, { kept })
  // An undo may have put another tree in force since the place was read.
  const section = treeNode(parent?.id)
  const list = isSection(section) ? section.items : tree.chapterTree
  list.splice(clamp(index, 0, list.length), 0, ...made)
  if (section) tree.folded.delete(section.id)
  tree.chosen.clear()
  for (const { id } of made) tree.chosen.add(id)
  tree.anchorId = tree.focusId = made[0].id
  paintTree()
  focus(made[0].id)
  await saveTree()
}

const atEnd = (): PastePlace => ({ parent: null, index: tree.chapterTree.length, level: 0 })
const inside = (section: TreeSection): PastePlace => ({ parent: section, index: section.items.length, level: levelOf(section.id) + 1 })

/** Right behind an entry, in its own list. */
function behind(id: string): PastePlace {
  const at = treeLocate(id)
  return at ? { parent: at.parent, index: at.index + 1, level: levelOf(id) } : atEnd()
}

/** Where the keyboard pastes: into the focused section, or behind the focused chapter. */
export function focusTarget(): PastePlace {
  const at = tree.focusId ? treeLocate(tree.focusId) : null
  if (!at) return atEnd()
  const node = at.list[at.index]
  return isSection(node) ? inside(node) : behind(node.id)
}
