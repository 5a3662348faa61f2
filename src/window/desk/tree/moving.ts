import type { TreeEntry, TreeSection } from '../../../common/records'
import { isSection } from '../../../common/tree'
import { clamp } from '../../../common/number'
import { number, say, t } from '../../page'
import { chosenNodes, mayEnter, sectionAbove, titleOf, tree, treeLocate, treeNode, treeRows } from '../order'
import { saidOf, takeOut } from './making'
import { focusRow, paintTree } from './rows'
import { pushUndo } from './steps'
import { saveTree } from './writes'

// Entries change their place by key, by menu and under the pointer. All three end here.

/** A place in the tree: a section, or none for the top level, and before which of its entries, counted before the move. */
export interface TreePlace { parent: TreeSection | null; index: number }

/** The moves of the keyboard and of the menu, by their commands. */
export const MOVES: Readonly<Record<string, Move>> = { moveUp: 'up', moveDown: 'down', moveIn: 'in', moveOut: 'out' }
export type Move = 'up' | 'down' | 'in' | 'out'

export async function treeMove(ids: readonly string[], { parent, index }: TreePlace, label: string): Promise<void> {
  if (!ids.length || !mayEnter(ids, parent)) return
  pushUndo(label)
  const list = parent ? parent.items : tree.chapterTree
  const before = list.slice(0, index).filter(node => ids.includes(node.id)).length
  const nodes = takeOut(treeRows().filter(node => ids.includes(node.id)))
  list.splice(clamp(index - before, 0, list.length), 0, ...nodes)
  if (parent) tree.folded.delete(parent.id)
  tree.focusId = nodes[0].id
  paintTree()
  focusRow(nodes[0].id)
  sayMove(nodes)
  await saveTree()
}

/** Says where moved entries stand now. */
function sayMove(nodes: readonly TreeEntry[]): void {
  const { parent, list, index } = treeLocate(nodes[0].id)!
  const key = `${nodes.length > 1 ? 'tree.movedMany' : 'tree.moved'}.${parent ? 'in' : 'free'}`
  say(t(key, { ...saidOf(nodes), index: number(index + 1), total: number(list.length), section: parent ? titleOf(parent) : '' }))
}

/** Where a move would lead the chosen entries; null where they cannot go. */
export function moveTarget(move: Move): TreePlace | null {
  const nodes = chosenNodes()
  if (!nodes.length) return null
  const first = treeLocate(nodes[0].id)!
  const last = treeLocate(nodes.at(-1)!.id)!
  switch (move) {
    case 'up': return first.index > 0 ? { parent: first.parent, index: first.index - 1 } : null
    case 'down': return last.index < last.list.length - 1 ? { parent: last.parent, index: last.index + 2 } : null
    case 'in': return endOf(sectionAbove(nodes[0].id))
    case 'out': {
      const section = first.parent && treeLocate(first.parent.id)
      return section ? { parent: section.parent, index: section.index + 1 } : null
    }
  }
}

const endOf = (section: TreeEntry | null): TreePlace | null => isSection(section) ? { parent: section, index: section.items.length } : null

const chosenIds = () => chosenNodes().map(node => node.id)

export async function doMove(move: Move): Promise<void> {
  const place = moveTarget(move)
  if (place) await treeMove(chosenIds(), place, `tree.move.${move}`)
}

/** Moves the chosen entries to the end of a section, however far away it stands. */
export async function moveIntoSection(id: string): Promise<void> {
  const place = endOf(treeNode(id))
  if (place) await treeMove(chosenIds(), place, 'tree.move.in')
}
