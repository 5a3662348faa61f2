import { barOk, type BarRow } from '../../../common/toolbar'

// How a single tool comes into a row, moves in it and leaves it. Every answer is a new pair of rows; where a tool cannot go it
// is the old one.

export type Rows = Readonly<Record<BarRow, readonly string[]>>
/** A tool in a row, or the gap before it; the gap behind the last is the row's length. */
export interface ToolPlace { row: BarRow; at: number }

/** A tool let go at a gap. One from the palette has no place it came from, and beside the rows a tool has none to go to. */
export function carried(rows: Rows, id: string, from: ToolPlace | null, to: ToolPlace | null): Rows {
  const left = from ? { ...rows, [from.row]: rows[from.row].toSpliced(from.at, 1) } : rows
  if (!to) return left
  // The tool has left its own row before it is laid in again.
  const at = from?.row === to.row && from.at < to.at ? to.at - 1 : to.at
  const row = left[to.row].toSpliced(at, 0, id)
  return barOk(row) ? { ...left, [to.row]: row } : rows
}

/** A tool that changes places with its neighbour. */
export function swapped(rows: Rows, { row, at }: ToolPlace, by: -1 | 1): Rows {
  const beside = at + by
  if (beside < 0 || beside >= rows[row].length) return rows
  return carried(rows, rows[row][at], { row, at }, { row, at: by > 0 ? at + 2 : beside })
}
