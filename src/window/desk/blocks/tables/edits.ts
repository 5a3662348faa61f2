import {
  addCol, addRow, blockLength, blockText, CELL, cellAt, colsOf, dropCol, dropRow, insert, setWidths, type Place,
} from '../../../../common/editor'
import { desk } from '../../state'
import { applyAside, applyEdit, oneStep } from '../../writing'

// Rows and columns come and go, and columns share the measure anew: each time one step.

const TABLE_STEPS = { addRow, dropRow, addCol, dropCol } as const
export type TableStep = keyof typeof TABLE_STEPS

const tableAt = (index: number) => {
  const block = desk.view.openDoc?.blocks[index]
  return block?.form === 'table' ? block : null
}

/** Carries a step out at a row or column; any number past the last means the end. */
export function tableStep(index: number, step: TableStep, at: number): void {
  if (!tableAt(index)) return
  const doc = desk.view.openDoc!
  // Tried on the side, for one that is refused, as a column too many, is no step.
  const tried = { ...doc, blocks: [...doc.blocks] }
  const place = TABLE_STEPS[step](tried, index, at)
  if (!place) return
  const head: Place = [index, 0]
  oneStep(() => applyEdit(head, head, () => {
    doc.blocks[index] = tried.blocks[index]
    return place
  }))
}

/** What Tab does behind the last cell: a row more, with the caret in its first cell. */
export function growTable(index: number): void {
  const table = tableAt(index)
  if (!table) return
  const end: Place = [index, blockLength(table)]
  oneStep(() => applyEdit(end, end, at => {
    insert(desk.view.openDoc!, at, CELL.repeat(colsOf(table)))
    return [index, at[1] + 1]
  }))
}

/** The row and column of a place in a table, and how many columns there are; null outside of one. */
export function cellNow([index, offset]: Place): { row: number; col: number; cols: number } | null {
  const table = tableAt(index)
  if (!table) return null
  const cols = colsOf(table)
  const cell = cellAt(blockText(table), offset)
  return { row: Math.floor(cell / cols), col: cell % cols, cols }
}

/** Gives a table's columns their shares of the measure; null is the even split. */
export function widthStep(index: number, shares: readonly number[] | null): void {
  const table = tableAt(index)
  if (!table) return
  applyAside([index, 0], [index, blockLength(table)], doc => setWidths(doc, index, shares))
}
