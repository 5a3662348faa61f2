// Where the cells, rows and columns of a table lie. A table is one paragraph whose text holds its cells in order,
// parted by separators; the rows follow from the column count. So a caret in a cell is a place like any other.
import { ALIGNS, CELL, COLS_BASE, COLS_MOST, blockText, type Align, type Block, type Place } from './doc'
import { looseNumber } from './number'

/** A cell as offsets into the table's text; `to` is the separator that closes it, or the text's end. */
export type Cell = [from: number, to: number]

const SAID: ReadonlySet<unknown> = new Set(ALIGNS)

/** The cells of a table's text, at least one: the empty text is one empty cell. */
export function tableCells(text: string): Cell[] {
  const cells: Cell[] = []
  let from = 0
  for (let to = text.indexOf(CELL); to >= 0; to = text.indexOf(CELL, from)) {
    cells.push([from, to])
    from = to + 1
  }
  cells.push([from, text.length])
  return cells
}

/** The cells in rows; the last row is short where the text ends in the middle of it. */
export function tableRows(text: string, cols: number): Cell[][] {
  return alignRows(tableCells(text), colsOf({ cols }))
}

/** The number of the cell that holds an offset: on a separator the cell it closes, past the end the last. */
export function cellAt(text: string, offset: number): number {
  let cell = 0
  for (let at = text.indexOf(CELL); at >= 0 && at < offset; at = text.indexOf(CELL, at + 1)) cell++
  return cell
}

/** The column count of a table, whatever a file says. */
export function colsOf(block: { cols?: unknown } | null | undefined): number {
  const cols = Math.trunc(looseNumber(block?.cols))
  return cols >= 1 && cols < Infinity ? Math.min(cols, COLS_MOST) : COLS_BASE
}

/** The columns' shares of the measure, adding up to 1, or null for the even split. */
export function colWidths(block: { cols?: unknown, widths?: unknown } | null | undefined): number[] | null {
  const widths = block?.widths
  if (!Array.isArray(widths) || widths.length !== colsOf(block)) return null
  const shares = widths.map(looseNumber)
  const whole = shares.reduce((sum, share) => sum + share, 0)
  return shares.every(share => share > 0) && whole < Infinity ? shares.map(share => share / whole) : null
}

/** What the cells of a table say of their alignment, no longer than its cells, or null where none says anything. */
export function cellAligns(block: Block | null | undefined): (Align | '')[] | null {
  if (block?.form !== 'table' || !Array.isArray(block.aligns)) return null
  const aligns = block.aligns.slice(0, cellCount(blockText(block))).map(align => SAID.has(align) ? align : '')
  while (aligns.length && !aligns[aligns.length - 1]) aligns.pop()
  return aligns.length ? aligns : null
}

/** The first and last cell that an ordered range touches in the table at `index`. */
export function cellSpan(block: Block, index: number, a: Place, b: Place): [first: number, last: number] {
  const text = blockText(block)
  return [cellAt(text, index === a[0] ? a[1] : 0), cellAt(text, index === b[0] ? b[1] : text.length)]
}

/** How many cells a table's text holds. */
export function cellCount(text: string): number {
  return cellAt(text, Infinity) + 1
}

/** The entries of a table's cells (alignments, offsets) in rows of `cols`, the last possibly short. */
export function alignRows<T>(list: readonly T[], cols: number): T[][] {
  const rows: T[][] = []
  for (let at = 0; at < list.length; at += cols) rows.push(list.slice(at, at + cols))
  return rows
}
