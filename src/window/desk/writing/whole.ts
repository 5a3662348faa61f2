import { compare, endOf } from '../../../common/editor'
import { bodyOf, drawSheets, fitPaper, isBare, pour, reach, watchSheets } from '../sheets'
import { desk } from '../state'
import { PIECE } from './places'

// A whole sheet or chapter, selected. What that holds is read off the chapter and not off its sheets, so of those only the first and
// the last have to stand drawn.

/** The boxes of text that a selection begins and ends in. */
type Boxes = readonly [first: Element, last: Element]

/** The ends lie in the boxes: one among the notes or the list of sources is none that the browser lets an author type or delete at. */
const endsOf = ([first, last]: Boxes) => [first, 0, last, [...last.children].findLastIndex(child => child.matches(PIECE)) + 1] as const

export const selectBoxes = (boxes: Boxes): void => getSelection()!.setBaseAndExtent(...endsOf(boxes))

export function holdsBoxes(boxes: Boxes): boolean {
  const { startContainer, startOffset, endContainer, endOffset } = getSelection()!.getRangeAt(0)
  return [startContainer, startOffset, endContainer, endOffset].every((end, at) => end === endsOf(boxes)[at])
}

/** The first box with text from a sheet on. The chapter's head may fill a sheet of its own, and so may notes. */
function boxFrom(index: number, step: 1 | -1, draws: boolean): Element | null {
  for (; desk.view.pages[index]; index += step) {
    if (draws) drawSheets([index])
    if (!isBare(index)) return bodyOf(index)
  }
  return null
}

/** The boxes that the chapter in force begins and ends in. */
function chapterBoxes(draws = false): Boxes | null {
  const [first, last] = [boxFrom(0, 1, draws), boxFrom(desk.view.pages.length - 1, -1, draws)]
  return first && last && [first, last]
}

/** Whether the whole chapter in force is selected. A caret in a box that was emptied is none. */
export function chapterSelected(): boolean {
  const boxes = getSelection()?.isCollapsed === false ? chapterBoxes() : null
  return boxes !== null && holdsBoxes(boxes)
}

/** Selects the whole chapter in force, however much of it is still to be measured. */
export function selectChapter(): void {
  const { view } = desk
  if (!view.openDoc) return
  const end = endOf(view.openDoc)
  reach(end)
  chapterBoxes(true)
  // More may follow on the last sheet than was reckoned.
  const ends = view.pages.at(-1)!.to
  if (compare(ends, end) < 0) {
    pour(view.pages.length, ends)
    fitPaper()
    watchSheets()
  }
  const boxes = chapterBoxes(true)
  if (boxes) selectBoxes(boxes)
}
