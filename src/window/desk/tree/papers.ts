import { chapterIds, isChapter } from '../../../common/tree'
import { followAside, nextOnPaper } from '../chapters'
import { closeHalf } from '../halves'
import { tree, treeNode } from '../order'
import { desk } from '../state'
import { inOtherHalf } from '../views'

/**
 * No paper goes on showing a chapter that has left the order: what is typed there would belong to none. The others on it
 * stay. The half in force turns to the next of them, or to the first chapter left, and a half with nothing to show closes.
 * Called before the tree is painted.
 */
export function leavePapers(): void {
  const other = desk.halves.find(half => half !== desk.half)
  const empty = other && !followAside(other)
  if (!isChapter(treeNode(tree.openId))) {
    tree.openId = nextOnPaper(desk.half)?.shownId ?? chapterIds(tree.chapterTree).find(id => empty || !inOtherHalf(id)) ?? null
  }
  if (empty) closeHalf(other)
  else if (other && !tree.openId) closeHalf(desk.half)
}
