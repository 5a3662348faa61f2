import type { Extent, TreeEntry } from '../../../common/records'
import { chaptersIn } from '../../../common/tree'
import { EXTENTS, tree } from '../order'
import { breakKey, outOfCount, pagesFresh } from '../sheets'

// What the column counts: words of a row, and how long the book is.

/** The words of a chapter, or of everything in a section: a folded one still shows what it holds. */
export const treeWords = (node: TreeEntry): number => chaptersIn([node]).reduce((sum, { words }) => sum + (words ?? 0), 0)

const counted = (nodes: readonly TreeEntry[]) => chaptersIn(nodes).filter(chapter => !outOfCount(chapter))

/** The volume's extent, without the chapters that are out of the count. */
export function bookExtent(nodes: readonly TreeEntry[] = tree.chapterTree): Extent {
  const sum: Extent = { words: 0, chars: 0, tight: 0 }
  for (const chapter of counted(nodes)) for (const key of EXTENTS) sum[key] += chapter[key] ?? 0
  return sum
}

/** How many sheets the counted chapters stand on; null as long as one of them has no figure that still holds. */
export function bookPages(): number | null {
  const key = breakKey()
  const chapters = counted(tree.chapterTree)
  return chapters.every(chapter => pagesFresh(chapter, key)) ? chapters.reduce((sum, { pages }) => sum + pages!, 0) : null
}
