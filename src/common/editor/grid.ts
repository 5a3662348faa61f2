// Rows and columns coming and going, and what a paragraph's text becomes when it turns into a table or stops being one.
// An edit that is refused answers null and changes nothing. A table that gains or loses cells is a new paragraph record.
import type { SpokenRun } from './counts'
import { CELL, COLS_MOST, blockText, copyRun, inherits, type Align, type Block, type Doc, type Place, type Run } from './doc'
import { normalise } from './invariant'
import { blockLength, into } from './places'
import { alignRows, cellAligns, cellCount, colWidths, colsOf } from './tables'

/** A table taken apart, so that its shape can be changed list by list. */
interface Parts {
  cols: number
  /** Each cell's runs with the separator that closes it, which only the last cell lacks; null is a cell yet to be made. */
  cells: (Run[] | null)[]
  aligns: (Align | '')[]
  widths: number[] | null
}

const BEHIND_CELL = new RegExp(`(?<=${CELL})`)
const TAIL_CELLS = new RegExp(`${CELL}+$`)

/** The table's rows of cells, each cell the runs of its text; an empty cell has none. */
export function tableGrid(table: Block): Run[][][] {
  const cells = closedCells(table).map(cell => cell.map(run => copyRun(run, run.t.replace(CELL, ''))).filter((run: SpokenRun) => run.t || run.piece))
  return alignRows(cells, colsOf(table))
}

/** Sets the columns' shares of the measure; null gives the even split back. */
export function setWidths(doc: Doc, index: number, widths: readonly number[] | null): Place | null {
  const table = doc.blocks[index]
  if (table?.form !== 'table') return null
  if (widths) table.widths = [...widths]
  else delete table.widths
  normalise(table)
  return [index, 0]
}

/** Puts an empty row in above `row`, or under the last for any number past it. Answers the place of its first cell. */
export function addRow(doc: Doc, index: number, row: number): Place | null {
  const parts = partsOf(doc, index)
  if (!parts) return null
  const { cols, cells, aligns } = parts
  const at = cols * into(row, Math.ceil(cells.length / cols))
  const offset = at < cells.length ? lengthOf(cells.slice(0, at)) : lengthOf(cells) + 1
  rebuild(doc, index, { ...parts, cells: cells.toSpliced(at, 0, ...Array(cols).fill(null)), aligns: aligns.toSpliced(at, 0, ...Array(cols).fill('')) })
  return [index, offset]
}

/** Takes a row out; the last one standing stays. Answers a place for the caret. */
export function dropRow(doc: Doc, index: number, row: number): Place | null {
  const parts = partsOf(doc, index)
  if (!parts) return null
  const { cols, cells, aligns } = parts
  const at = row * cols
  if (cells.length <= cols || !cells[at]) return null
  const kept = cells.toSpliced(at, cols)
  if (at + cols >= cells.length) openLast(kept)
  const offset = lengthOf(kept.slice(0, at))
  rebuild(doc, index, { ...parts, cells: kept, aligns: aligns.toSpliced(at, cols) })
  return [index, offset]
}

/** Puts an empty column in before `col`, or behind the last for any number past it; it takes an even share of the measure. */
export function addCol(doc: Doc, index: number, col: number): Place | null {
  const parts = partsOf(doc, index)
  if (!parts || parts.cols === COLS_MOST) return null
  const { cols, cells, aligns, widths } = parts
  const at = into(col, cols)
  const widened = <T>(list: T[], fresh: T) => alignRows(list, cols).flatMap(row => row.toSpliced(at, 0, fresh))
  return rebuild(doc, index, {
    cols: cols + 1,
    cells: widened(cells, null),
    aligns: widened(aligns, ''),
    widths: widths && widths.map(share => share * cols / (cols + 1)).toSpliced(at, 0, 1 / (cols + 1)),
  })
}

/** Takes a column out; the last one standing stays. The others keep their proportions. */
export function dropCol(doc: Doc, index: number, col: number): Place | null {
  const parts = partsOf(doc, index)
  if (!parts || parts.cols < 2) return null
  const { cols, cells, aligns, widths } = parts
  const at = into(col, cols - 1)
  const narrowed = <T>(list: T[]) => alignRows(list, cols).flatMap(row => row.toSpliced(at, 1))
  const kept = narrowed(cells)
  if ((cells.length - 1) % cols === at) openLast(kept)
  return rebuild(doc, index, {
    cols: cols - 1,
    cells: kept,
    aligns: narrowed(aligns),
    widths: widths && widths.toSpliced(at, 1),
  })
}

/** Gives a paragraph that has just become a table two full rows; the text it had is the first cell. */
export function fillTable(block: Block): void {
  const missing = 2 * colsOf(block) - cellCount(blockText(block))
  // A run of their own: added to an anchor's they would cost it its element.
  if (missing > 0) block.runs.push({ t: CELL.repeat(missing) })
}

/** Gives up the cells of a paragraph that has just stopped being a table: empty ones at its end go, the others part by a space. */
export function emptyTable(block: Block): void {
  let left = blockText(block).replace(TAIL_CELLS, '').length
  for (const run of block.runs) {
    const text = run.t.slice(0, left)
    left -= text.length
    run.t = text.replaceAll(CELL, ' ')
  }
}

function partsOf(doc: Doc, index: number): Parts | null {
  const table = doc.blocks[index]
  if (table?.form !== 'table') return null
  return { cols: colsOf(table), cells: closedCells(table), aligns: cellAligns(table) ?? [], widths: colWidths(table) }
}

function closedCells(table: Block): Run[][] {
  const cells: Run[][] = [[]]
  for (const run of table.runs) {
    for (const text of run.t.split(BEHIND_CELL)) {
      cells[cells.length - 1].push(copyRun(run, text))
      if (text.endsWith(CELL)) cells.push([])
    }
  }
  return cells
}

/** Takes the separator behind the last cell off, the cell it parted from it being gone. */
function openLast(cells: (Run[] | null)[]): void {
  const run = cells.at(-1)?.at(-1)
  if (run) run.t = run.t.slice(0, -1)
}

const lengthOf = (cells: (Run[] | null)[]) => blockLength({ runs: cells.flatMap(cell => cell ?? []) })

/** Puts the changed table in place of the one it was taken from. */
function rebuild(doc: Doc, index: number, { cols, cells, aligns, widths }: Parts): Place {
  const table = doc.blocks[index]
  const runs: Run[] = []
  for (const cell of cells) {
    if (cell) runs.push(...cell)
    else runs.push(writtenLike(runs.at(-1) ?? table.runs[0], CELL))
  }
  doc.blocks[index] = normalise({ ...table, runs, cols, aligns, widths: widths ?? undefined })
  return [index, 0]
}

/** A run of this text with the marks that text typed behind another run takes over. */
function writtenLike(run: Run, text: string): Run {
  return { ...Object.fromEntries(Object.entries(run).filter(([name]) => inherits(name))), t: text }
}
