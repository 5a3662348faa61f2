import type { Hit } from '../../../../common/editor'
import { desk } from '../../state'
import { boxesOf, boxLength, numberAt, PIECE, pointIn } from '../../writing'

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

function rangeOf({ at, length }: Hit, boxes: readonly Box[]): Range | null {
  const first = boxes.find(({ head, length }) => at >= head && at < head + length)
  const last = boxes.find(({ head, length: most }) => at + length > head && at + length <= head + most)
  if (!first || !last) return null
  const range = document.createRange()
  range.setStart(...pointIn(first.box, at - first.head))
  range.setEnd(...pointIn(last.box, at + length - last.head))
  return range
}

export function paintMarks(hits: readonly Hit[], now: number): void {
  const boxes = boxesHere(new Set(hits.map(({ block }) => block)))
  const marks: Range[] = []
  const current: Range[] = []
  hits.forEach((hit, index) => {
    const drawn = boxes.get(hit.block)
    const range = drawn && hit.length ? rangeOf(hit, drawn) : null
    if (range) (index === now ? current : marks).push(range)
  })
  CSS.highlights.set('find', new Highlight(...marks))
  CSS.highlights.set('findnow', new Highlight(...current))
}

export function dropMarks(): void {
  CSS.highlights.delete('find')
  CSS.highlights.delete('findnow')
}
