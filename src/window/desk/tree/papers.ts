import { chapterIds, isChapter } from '../../../common/tree'
import { closeHalf } from '../halves'
import { tree, treeNode } from '../order'
import { desk } from '../state'
import { inOtherHalf } from '../views'

/**
 * No paper goes on showing a chapter that has left the order: what is typed there would belong to none. The half in force
 * turns to the first chapter left, and a half with nothing to show closes. Called before the tree is painted.
 */
export function leavePapers(): void {
  const other = desk.halves.find(half => half !== desk.half)
  const stale = other?.paperViews.some(({ shownId }) => !isChapter(treeNode(shownId)))
  if (!isChapter(treeNode(tree.openId))) tree.openId = chapterIds(tree.chapterTree).find(id => stale || !inOtherHalf(id)) ?? null
  if (other && stale) closeHalf(other)
  else if (other && !tree.openId) closeHalf(desk.half)
}
