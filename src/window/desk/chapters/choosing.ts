import { chaptersIn, isChapter } from '../../../common/tree'
import { chosenNodes, tree, treeNode, treeVisible, withInner } from '../order'
import { viewAtDeskMiddle } from '../sheets'
import { desk } from '../state'
import { inOtherHalf } from '../views'

// What the author has chosen in the column, and how the paper follows it. Nothing here draws.

const choose = (ids: readonly string[]) => {
  tree.chosen.clear()
  for (const id of withInner(ids)) tree.chosen.add(id)
}

/** Chooses one entry with everything inside it. */
export function chooseOnly(id: string): void {
  const { view } = desk
  // One that could not be read is tried again.
  if (view.shownId === id && !view.openDoc && !view.readTurn) view.shownId = null
  choose([id])
  tree.anchorId = id
  if (isChapter(treeNode(id))) tree.openId = id
  wantChosen()
}

/** Chooses every row from the anchor to this one. */
export function chooseRange(to: string): void {
  const ids = treeVisible()
  const ends = [ids.indexOf(tree.anchorId ?? ''), ids.indexOf(to)]
  if (ends.includes(-1)) return chooseOnly(to)
  choose(ids.slice(Math.min(...ends), Math.max(...ends) + 1))
  wantChosen()
}

/** Takes one entry in or out of the choice. */
export function chooseAlso(id: string): void {
  // Adding one must not take the chapter off the paper that the author is writing in.
  if (!tree.chosen.size) choose(desk.half.paperViews.flatMap(view => view.shownId ?? []))
  const out = tree.chosen.has(id)
  for (const inner of withInner([id])) out ? tree.chosen.delete(inner) : tree.chosen.add(inner)
  tree.anchorId = id
  wantChosen()
}

/** Chooses the drawn rows that a band of the window touches. */
export function chooseInside(rows: Iterable<HTMLElement>, { top, bottom }: { top: number; bottom: number }): void {
  const hit = [...rows].filter(row => {
    const box = row.getBoundingClientRect()
    return box.bottom > top && box.top < bottom
  }).map(row => row.dataset.id!)
  choose(hit)
  if (hit.length) tree.anchorId = hit[0]
}

/** The paper is asked for the chosen chapters. One that stands in the other half stays there. */
export function wantChosen(): void {
  const ids = chaptersIn(chosenNodes()).map(chapter => chapter.id).filter(id => !inOtherHalf(id))
  if (!ids.length) return
  desk.half.shownWant = ids
  if (!tree.openId || !ids.includes(tree.openId)) tree.openId = ids[0]
}

/** The paper goes back to one chapter: the one the author is looking at. */
export function paperToOne(): void {
  const seen = viewAtDeskMiddle()?.shownId
  if (seen && desk.half.shownWant.includes(seen)) tree.openId = seen
  desk.half.shownWant = tree.openId ? [tree.openId] : []
}
