import { blockLength, type Place } from '../../../../common/editor'
import { applyEdit, cursorPlace, elementOf, followCaret, layCaret, oneStep, onEdge, openBlank, setCursor, setRange, tableEdge } from '../../writing'
import { blockAt, openKind, type Kind } from '../kinds'
import { goTo, nextPlace, type Way } from './sides'

// Keys in a table and on the two holds beside it. A hold and the cell next to it are one place in the chapter, so it is the
// drawing that tells them apart. No key takes the caret from a hold into a cell unasked.

export type Edge = 'head' | 'tail'
export const outward = (edge: Edge): Way => edge === 'head' ? -1 : 1

/** Where the caret stands in a table. */
export interface Inside { index: number; offset: number; length: number; edge: Edge | null; cells: (readonly [from: number, to: number])[]; cols: number; cell: number; spec: Kind }

/** Null outside of one. */
export function insideHere(): Inside | null {
  const place = cursorPlace()
  const kind = place && openKind(place[0])
  if (!place || !kind) return null
  const [index, offset] = place
  const block = blockAt(index)!
  const cells = [...kind.spec.block!.cells!(block)]
  return {
    index, offset, length: blockLength(block), edge: tableEdge(), cells, cols: kind.spec.block!.cols?.(block) ?? 1, spec: kind.spec,
    cell: Math.max(0, cells.findIndex(([from, to]) => from <= offset && offset <= to)),
  }
}

export function onHold(index: number, edge: Edge): boolean {
  if (!onEdge(index, edge)) return false
  layCaret()
  return true
}

/** An arrow at the table's edges leads out, over a hold. */
export function stepOut({ index, offset, length, edge }: Inside, way: Way): boolean {
  if (edge && way === outward(edge)) {
    const to = nextPlace([index, way < 0 ? 0 : length], way)
    return to !== null && goTo(to)
  }
  if (edge) return setCursor([index, edge === 'head' ? 0 : length])
  return offset === (way < 0 ? 0 : length) && onHold(index, way < 0 ? 'head' : 'tail')
}

/** Shift and Enter on a hold push the table down a line. Enter is the text's own, on the holds and in the cells. */
export function breakInside({ index, edge }: Inside, soft: boolean): boolean {
  if (!edge || !soft) return false
  oneStep(() => applyEdit([index, 0], [index, 0], () => openBlank(index, false)))
  onHold(index + 1, edge)
  followCaret()
  return true
}

/** Tab selects the next cell, and behind the last has the table grow. */
export function walkCells({ index, cells, cell, edge, spec }: Inside, way: Way): boolean {
  const from = edge === 'head' ? 0 : edge === 'tail' ? cells.length - 1 : cell
  const next = cells[from + way]
  if (!next) {
    if (way > 0) spec.block!.grow?.(index)
    return true
  }
  setRange([index, next[0]], [index, next[1]])
  // The desk follows a caret, and a selection has none.
  elementOf(getSelection()!.focusNode)?.closest('.cell')?.scrollIntoView({ block: 'nearest' })
  return true
}

/** A blank paragraph under the table, whatever stands there. */
export function leaveUnder({ index, length }: Inside): boolean {
  const end: Place = [index, length]
  oneStep(() => applyEdit(end, end, () => openBlank(index, true)))
  return true
}
