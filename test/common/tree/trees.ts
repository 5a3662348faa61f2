import { isSection } from '../../../src/common/tree'
import type { TreeEntry } from '../../../src/common/records'

/** A tree from its ids: 'A S(B C)' is a chapter and a section of two. `fields` adds to single entries. */
export function tree(text: string, fields: Record<string, object> = {}): TreeEntry[] {
  const levels: TreeEntry[][] = [[]]
  for (const [, id, open] of text.matchAll(/(\w+)(\()?|\)/g)) {
    if (!id) {
      levels.pop()
      continue
    }
    const entry = open ? { type: 'section', id, title: id, items: [] as TreeEntry[] } : { type: 'chapter', id, title: id, words: 1, place: 0 }
    levels.at(-1)!.push(Object.assign(entry, fields[id]) as TreeEntry)
    if (open) levels.push((entry as { items: TreeEntry[] }).items)
  }
  return levels[0]
}

export const shape = (nodes: TreeEntry[]): string => nodes.map(node => isSection(node) ? `${node.id}(${shape(node.items)})` : node.id).join(' ')
