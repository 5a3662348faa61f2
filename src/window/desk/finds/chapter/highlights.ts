import type { Hit } from '../../../../common/editor'
import { desk } from '../../state'
import { boxesOf, boxLength, inText, numberAt, PIECE, pointIn } from '../../writing'

// The matches as they are marked on the sheets. The browser holds the marks to their letters, so there is nothing to lay anew
// when a sheet moves or is scaled.

interface Box { box: HTMLElement; head: number; length: number }

/** The drawn boxes of each of these paragraphs. */
function boxesHere(blocks: ReadonlySet<number>): Map<number, Box[]> {
  const found = new Map<number, Box[]>()
  for (const piece of desk.view.stack.querySelectorAll<HTMLElement>(PIECE)) {
    const block = Number(piece.dataset.block)
    if (!blocks.has(block)) continue
    const boxes = boxesOf(piece).map(box => ({ box, head: numberAt(box), length: boxLength(box) }))
    found.set(block, [...found.get(block) ?? [], ...boxes])
  }
  return found
}

/** Where a match stands; on two sheets in two parts, and nowhere where it is not drawn. */
function rangesOf({ at, length }: Hit, boxes: readonly Box[]): Range[] {
  const first = boxes.find(({ head, length }) => at >= head && at < head + length)
  const last = boxes.find(({ head, length: most }) => at + length > head && at + length <= head + most)
  if (!first || !last) return []
  const range = document.createRange()
  range.setStart(...pointIn(first.box, at - first.head))
  range.setEnd(...pointIn(last.box, at + length - last.head))
  return first === last ? [range] : inText(range)
}

/** The marks by the index of their match, the drawn ones alone. */
const marks = new Map<number, Range[]>()
/** A needle of one letter has thousands of matches: a step touches two of them. */
const sets = { others: new Highlight(), now: new Highlight() }

export function paintMarks(hits: readonly Hit[], now: number): void {
  const boxes = boxesHere(new Set(hits.map(({ block }) => block)))
  marks.clear()
  hits.forEach((hit, index) => {
    const drawn = boxes.get(hit.block)
    if (drawn && hit.length) marks.set(index, rangesOf(hit, drawn))
  })
  sets.others = new Highlight(...[...marks.values()].flat())
  sets.now = new Highlight()
  CSS.highlights.set('find', sets.others)
  CSS.highlights.set('findnow', sets.now)
  markNow(now)
}

/** Marks another match as the one the bar stands on. */
export function markNow(now: number): void {
  for (const range of sets.now) sets.others.add(range)
  sets.now.clear()
  for (const range of marks.get(now) ?? []) {
    sets.others.delete(range)
    sets.now.add(range)
  }
}

export function dropMarks(): void {
  CSS.highlights.delete('find')
  CSS.highlights.delete('findnow')
}
