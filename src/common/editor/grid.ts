// Rows and columns coming and going, and what a paragraph's text becomes when it turns into a table or stops being one.
// An edit that is refused answers null and changes nothing.
import { CELL, COLS_MOST, blockText, copyRun, type Block, type Doc, type Place, type Run } from './doc'
import { insert, remove } from './edits'
import { normalise } from './invariant'
import { into } from './places'
import { alignRows, cellAligns, cellCount, colWidths, colsOf, tableRows, type Cell } from './tables'

const TAIL_CELLS = new RegExp(`${CELL}+$`)

/** The table's rows of cells, each cell the runs of its text; an empty cell has none. */
export function tableGrid(table: Block): Run[][][] {
  const cells: Run[][] = [[]]
  for (const run of table.runs) {
    run.t.split(CELL).forEach((text, at) => {
      if (at) cells.push([])
      if (text) cells[cells.length - 1].push(copyRun(run, text))
    })
  }
  return alignRows(cells, colsOf(table))
}

/** Sets the columns' shares of the measure; null gives the even split back. */
export function setWidths(doc: Doc, index: number, widths: readonly number[] | null): Place | null {
  const table = tableAt(doc, index)
  if (!table) return null
  if (widths) table.widths = [...widths]
  else delete table.widths
  normalise(table)
  return [index, 0]
}

/** Puts an empty row in above `row`, or under the last for any number past it. Answers the place of its first cell. */
export function addRow(doc: Doc, index: number, row: number): Place | null {
  const table = tableAt(doc, index)
  if (!table) return null
  const text = blockText(table)
  const cols = colsOf(table)
  const rows = tableRows(text, cols)
  const aligns = cellAligns(table)
  const at = into(row, rows.length)
  const under = at === rows.length
  const offset = under ? text.length : rows[at][0][0]
  insert(doc, [index, offset], CELL.repeat(cols))
  // Under the last row there is nothing whose alignment would have to move.
  if (aligns && !under) reshape(doc, index, { aligns: aligns.toSpliced(at * cols, 0, ...Array(cols).fill('')) })
  return [index, under ? offset + 1 : offset]
}

/** Takes a row out; the last one standing stays. Answers a place for the caret. */
export function dropRow(doc: Doc, index: number, row: number): Place | null {
  const table = tableAt(doc, index)
  if (!table) return null
  const cols = colsOf(table)
  const rows = tableRows(blockText(table), cols)
  if (rows.length < 2 || !rows[row]) return null
  const aligns = cellAligns(table)
  const [from, to] = withSeparator(rows[row][0][0], rows[row].at(-1)![1], row === rows.length - 1)
  remove(doc, [index, from], [index, to], true)
  if (aligns) reshape(doc, index, { aligns: aligns.toSpliced(row * cols, cols) })
  return [index, Math.min(from, blockText(doc.blocks[index]).length)]
}

/** Puts an empty column in before `col`, or behind the last for any number past it; it takes an even share of the measure. */
export function addCol(doc: Doc, index: number, col: number): Place | null {
  const table = tableAt(doc, index)
  const cols = colsOf(table)
  if (!table || cols === COLS_MOST) return null
  const at = into(col, cols)
  const widths = colWidths(table)?.map(share => share * cols / (cols + 1)).toSpliced(at, 0, 1 / (cols + 1))
  const aligns = cellAligns(table)
  const text = blockText(table)
  // From the last row to the first, so that the offsets of the others stay true.
  for (const row of tableRows(text, cols).reverse()) {
    const offset = row[at] ? row[at][0] : Math.min(row.at(-1)![1] + 1, text.length)
    insert(doc, [index, offset], CELL)
  }
  return reshape(doc, index, { cols: cols + 1, widths, aligns: aligns && alignRows(aligns, cols).flatMap(row => row.toSpliced(at, 0, '')) })
}

/** Takes a column out; the last one standing stays. The others keep their proportions. */
export function dropCol(doc: Doc, index: number, col: number): Place | null {
  const table = tableAt(doc, index)
  const cols = colsOf(table)
  if (!table || cols < 2) return null
  const at = into(col, cols - 1)
  const widths = colWidths(table)?.toSpliced(at, 1)
  const aligns = cellAligns(table)
  const text = blockText(table)
  for (const row of tableRows(text, cols).reverse()) {
    const cell = row[at]
    if (!cell) continue
    const [from, to] = withSeparator(...cell, cell[1] === text.length)
    remove(doc, [index, from], [index, to], true)
  }
  return reshape(doc, index, { cols: cols - 1, widths, aligns: aligns && alignRows(aligns, cols).flatMap(row => row.toSpliced(at, 1)) })
}

/** Gives a paragraph that has just become a table two full rows; the text it had is the first cell. */
export function fillTable(block: Block): void {
  const missing = 2 * colsOf(block) - cellCount(blockText(block))
  // A run of their own: added to an anchor's they would cost it its element.
  if (missing > 0) block.runs.push({ t: CELL.repeat(missing) })
}

/** Gives up the cells of a paragraph that has just stopped being a table: empty ones at its end go, the others part by a space. */
export function emptyTable(block: Block): void {
  let end = blockText(block).replace(TAIL_CELLS, '').length
  for (const run of block.runs) {
    const text = run.t.slice(0, end)
    end -= text.length
    run.t = text.replaceAll(CELL, ' ')
  }
}

const tableAt = (doc: Doc, index: number): Block | null => doc.blocks[index]?.form === 'table' ? doc.blocks[index] : null

/** A stretch of cells with the one separator that goes with it: the one behind, at the table's end the one in front. */
const withSeparator = (from: number, to: number, last: boolean): Cell => last ? [Math.max(0, from - 1), to] : [from, to + 1]

/** Writes the moved fields onto the table as it stands after an edit, which may have made a new record of it. */
function reshape(doc: Doc, index: number, fields: { [Name in 'cols' | 'widths' | 'aligns']?: Block[Name] | null }): Place {
  const table = doc.blocks[index]
  for (const name of ['cols', 'widths', 'aligns'] as const) {
    if (fields[name]) Object.assign(table, { [name]: fields[name] })
  }
  normalise(table)
  return [index, 0]
}
