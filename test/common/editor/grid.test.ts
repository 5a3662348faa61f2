/*
 * Covers tables, which are stored as one paragraph whose cells are parted by a separator
 * character, with rows following from the column count. Reading comes first: cells, rows, columns
 * and shares from possibly unsound values. The edits then rewrite that text in place and must
 * carry alignments, held by cell index, and width shares along with it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { addCol, addRow, cellAt, colsOf, colWidths, dropCol, dropRow, setWidths, tableCells, tableGrid, tableRows, type Block, type Doc, type Place } from '../../../src/common/editor'
import { chapter, lines } from './notation'

test('cells, rows and columns are read from the text, whatever a file says of them', () => {
  // Cells are start and end offsets without the separators, so a trailing separator opens one more
  // empty cell at 5.
  const texts: [text: string, cells: number[][]][] = [['', [[0, 0]]], ['|', [[0, 0], [1, 1]]], ['ab|c|', [[0, 2], [3, 4], [5, 5]]]]
  for (const [text, cells] of texts) assert.deepEqual(tableCells(text.replaceAll('|', '\u001F')), cells)
  assert.deepEqual(tableRows('\u001F'.repeat(4), 2).map(row => row.length), [2, 2, 1])
  // An offset right before a separator belongs to the cell it closes, and offsets outside the text
  // fall to the first or last cell.
  assert.deepEqual([-1, 0, 2, 3, 9].map(offset => cellAt('ab\u001Fc', offset)), [0, 0, 0, 1, 1])
  // Too large a count is capped at 12, but one below 1 or not finite falls back to 2.
  const counts: [cols: unknown, read: number][] = [[undefined, 2], [0, 2], [-3, 2], ['word', 2], [Infinity, 2], [{}, 2], [2.9, 2], [1, 1], ['3', 3], [13, 12], [40000, 12]]
  for (const [cols, read] of counts) assert.equal(colsOf({ cols }), read, String(cols))
  const shares: [widths: unknown, read: number[] | null][] = [[[1, 1, 2], [0.25, 0.25, 0.5]], [[1, 1], null], [[1, 0, 1], null], [[1, 'x', 1], null], ['111', null]]
  for (const [widths, read] of shares) assert.deepEqual(colWidths({ cols: 3, widths }), read)
})

test('a table is read as rows of cells, each keeping its marks', () => {
  const [table] = chapter('table> a*b|*|c').blocks
  // The bold run reaches across the separator and is cut there, leaving the empty cell without
  // runs.
  assert.deepEqual(tableGrid(table), [[[{ t: 'a' }, { t: 'b', b: true }], []], [[{ t: 'c' }]]])
})

test('rows and columns come and go with their alignments and shares', () => {
  type Edit = (doc: Doc, index: number, at: number) => Place | null
  // Alignments move with their cells: a row added on top shifts center from index 0 to 2. A new
  // column takes an equal share, here a quarter, and the others shrink to three quarters, so 0.5
  // becomes 0.375. Dropping a column scales the rest back up, 0.5 / 0.75 being 0.6667, and shares
  // that turn out even vanish. The last row or column cannot be dropped, nor a thirteenth column
  // added.
  const rows: [before: string, edit: Edit, at: number, after: string | null][] = [
    ['table> A|B|C|D', addRow, Infinity, 'table> A|B|C|D|[|'],
    ['table aligns=center> A|B|C|D', addRow, 0, 'table aligns=,,center> [||A|B|C|D'],
    ['table aligns=,,,right> A|B|C|D', addRow, 1, 'table aligns=,,,,,right> A|B|[||C|D'],
    ['table> A|*B|C*|D', addRow, 1, 'table> A|*B|[||C*|D'],
    ['table> A|B|C', addRow, 2, 'table> A|B|C|[|'],
    ['table aligns=left,,right> A|B|C|D', dropRow, 0, 'table aligns=right> [C|D'],
    ['table> A|B|C|D', dropRow, 1, 'table> A|B['],
    ['table> A|B|C|D|E', dropRow, 1, 'table> A|B|[E'],
    ['table> A|B|C', dropRow, 1, 'table> A|B['],
    ['table> A|B|C|D', dropRow, 2, null],
    ['table> A|B', dropRow, 0, null],
    ['table aligns=,center> A|B|C|D', addCol, 0, 'table aligns=,,center cols=3> [|A|B||C|D'],
    ['table> A|B|C', addCol, 1, 'table cols=3> [A||B|C|'],
    ['table cols=3 widths=0.5,0.25,0.25> A|B|C', addCol, Infinity, 'table cols=4 widths=0.375,0.1875,0.1875,0.25> [A|B|C|'],
    ['table cols=12> A', addCol, 0, null],
    ['table cols=3 widths=0.5,0.25,0.25> A|B|C|D', dropCol, 0, 'table> [B|C'],
    ['table cols=3 widths=0.5,0.25,0.25> A|B|C|D', dropCol, 1, 'table widths=0.6667,0.3333> [A|C|D'],
    ['table aligns=left,right> A|B', dropCol, 1, 'table aligns=left cols=1> [A'],
    ['table> A', dropCol, 0, 'table cols=1> ['],
    ['table cols=1> A|B', dropCol, 0, null],
    ['A', addRow, 0, null], ['A', dropRow, 0, null], ['A', addCol, 0, null], ['A', dropCol, 0, null],
  ]
  for (const [before, edit, at, after] of rows) {
    const doc = chapter(before)
    const place = edit(doc, 0, at)
    assert.equal(place === null, after === null)
    // A refused edit returns null and must leave the table as it was, so the text before is
    // expected again.
    assert.deepEqual(lines(doc, place ?? undefined), [after ?? before], `${before} ${edit.name} ${at}`)
  }
  assert.equal(addRow(chapter('table> A'), 1, 0), null)
})

test('shares that do not fit or are even are not kept', () => {
  const rows: [cols: number, widths: number[] | null, kept: number[] | undefined][] = [
    [3, [1, 1, 1], undefined], [2, [2, 1], [0.6667, 0.3333]], [3, [2, 1], undefined], [2, [1, 0], undefined], [2, null, undefined],
  ]
  for (const [cols, widths, kept] of rows) {
    // The table starts with rising widths, so a missing field afterwards shows that unfit or even
    // shares clear the old ones.
    const doc = chapter(`table cols=${cols} widths=${Array(cols).fill(0).map((_, at) => at + 1)}> A`)
    doc.blocks[0].cols = cols
    assert.deepEqual(setWidths(doc, 0, widths), [0, 0])
    assert.deepEqual((doc.blocks[0] as Block).widths, kept)
  }
})
