import type { TreeChapter, TreeEntry, TreeSection } from '../records'

// Questions asked of a volume's tree. Reading order is an entry, then what it holds, then the entry below it.
// An entry of a third type is neither section nor chapter: every walk treats it as a leaf that holds writing.

/** Where an entry stands: the section that holds it (null on the top level), its list and its place there. */
export interface Location { parent: TreeSection | null; list: TreeEntry[]; index: number }

export const isSection = (node: TreeEntry | null | undefined): node is TreeSection => node?.type === 'section'
export const isChapter = (node: TreeEntry | null | undefined): node is TreeChapter => node?.type === 'chapter'

const itemsOf = (node: TreeEntry): TreeEntry[] => isSection(node) ? node.items ?? [] : []

/** Every entry, folded or not. */
export const rowsOf = (tree: readonly TreeEntry[]): TreeEntry[] => tree.flatMap(node => [node, ...rowsOf(itemsOf(node))])

/** The ids one can see: a folded section itself, and nothing inside it. */
export function idsVisible(tree: readonly TreeEntry[], folded: ReadonlySet<string>): string[] {
  return tree.flatMap(node => [node.id, ...(folded.has(node.id) ? [] : idsVisible(itemsOf(node), folded))])
}

export function whereIn(tree: TreeEntry[], id: string, parent: TreeSection | null = null): Location | null {
  const index = tree.findIndex(node => node.id === id)
  if (index >= 0) return { parent, list: tree, index }
  for (const node of tree) {
    const found = isSection(node) && whereIn(itemsOf(node), id, node)
    if (found) return found
  }
  return null
}

export function nodeOf(tree: TreeEntry[], id: string): TreeEntry | null {
  const at = whereIn(tree, id)
  return at && at.list[at.index]
}

/** Whether the entry holds one of that id, however deep. */
export const carries = (node: TreeEntry, id: string): boolean => itemsOf(node).some(item => item.id === id || carries(item, id))

/** The ids of everything inside that section. */
export function idsWithin(tree: TreeEntry[], id: string): string[] {
  const node = nodeOf(tree, id)
  return node ? rowsOf(itemsOf(node)).map(row => row.id) : []
}

/** The chosen entries that no other chosen one holds. An action on a section means all it holds, so each is met once. */
export function topmostOf(tree: readonly TreeEntry[], chosen: ReadonlySet<string>): TreeEntry[] {
  return tree.flatMap(node => chosen.has(node.id) ? [node] : topmostOf(itemsOf(node), chosen))
}

/** Whether the entries may move into the section, or onto the top level where there is none: nothing lands inside itself. */
export function mayEnterInto(tree: TreeEntry[], ids: readonly string[], into: TreeSection | null | undefined): boolean {
  for (let section = into; section; section = whereIn(tree, section.id)?.parent) {
    if (ids.includes(section.id)) return false
  }
  return true
}

/** The section right above the entry in its own list. */
export function sectionOver(tree: TreeEntry[], id: string): TreeSection | null {
  const at = whereIn(tree, id)
  const above = at?.list[at.index - 1]
  return isSection(above) ? above : null
}

/** Everything that is no section, in reading order. */
export const chaptersIn = (nodes: readonly TreeEntry[]): TreeChapter[] =>
  nodes.flatMap(node => isSection(node) ? chaptersIn(itemsOf(node)) : [node])

export const chapterIds = (tree: readonly TreeEntry[]): string[] => chaptersIn(tree).map(chapter => chapter.id)

/** The id where it names a chapter of the tree; nothing else can be open. */
export const openOf = (id: unknown, tree: readonly TreeEntry[]): string | null => chapterIds(tree).find(chapter => chapter === id) ?? null
