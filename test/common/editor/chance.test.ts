/*
 * Tests the editor with chapters, places and edits drawn from seeded dice, so that a failure can
 * be repeated from its seed. Besides soundness, the tests compare each result with one worked out
 * independently: text cut and glued as strings, marks spread over single characters, tables edited
 * as plain grids. The expected side is taken from the document before the edit, because the editor
 * functions change the document in place.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import {
  ALIGNS, CELL, addCol, addRow, cellAligns, clamp, dropCol, dropRow, empty, insert, order, read, remove, setMark, sliceRuns, tableGrid, text, write,
  type Block, type Doc, type Place, type Run,
} from '../../../src/common/editor'
import { normalise } from '../../../src/common/editor/invariant'
import { EDITS, anyDoc, anyFile, anyPlace, anyRange, dice, pick, soundDoc, steady } from './chance'

/** Runs a case for many seeds and names the one that fails. */
function seeds(count: number, run: (roll: ReturnType<typeof dice>) => void) {
  for (let seed = 1; seed <= count; seed++) {
    try { run(dice(seed)) } catch (fault) { throw new Error(`seed ${seed}`, { cause: fault }) }
  }
}

test('whatever a file holds, the chapter read from it is sound and comes back from its own file', () => {
  seeds(1500, roll => {
    const file = anyFile(roll)
    const before = JSON.stringify(file)
    // Reading must not alter its argument, hence the comparison with the text of the file taken
    // beforehand.
    const answer = read(file)
    assert.ok('doc' in answer)
    assert.equal(JSON.stringify(file), before)
    soundDoc(answer.doc)
    const again = read(JSON.parse(JSON.stringify(write(answer.doc))))
    assert.ok('doc' in again)
    assert.deepEqual(steady(again.doc), steady(answer.doc))
    answer.doc.blocks.forEach(({ widths = [] }, index) => widths.forEach((share, column) => {
      // The comparison above levels the widths and checks only how many there are, so the shares
      // are compared here, with room for rounding.
      assert.ok(Math.abs(share - again.doc.blocks[index].widths![column]) < 0.00011)
    }))
  })
})

test('every edit leaves a sound chapter, in whatever order they come', () => {
  const names = Object.keys(EDITS)
  seeds(250, roll => {
    const doc = anyDoc(roll)
    const done: string[] = []
    try {
      for (let step = 0; step < 40; step++) {
        const name = pick(roll, names)
        // Noted before the edit runs, so the last name in the message is the edit that failed.
        done.push(name)
        EDITS[name](doc, roll)
        soundDoc(doc)
      }
    } catch (fault) { throw new Error(done.join(' '), { cause: fault }) }
  })
})

test('text goes in and out exactly where it is asked for, and no other paragraph is touched', () => {
  // Cells keep their separators or become spaces, so both are left out of the comparison.
  const bare = (words: string) => words.replaceAll(CELL, '').replaceAll(' ', '')
  seeds(1500, roll => {
    const doc = anyDoc(roll)
    const records = [...doc.blocks]
    // The place may lie past the end or at Infinity; clamping it first lets the expected text be
    // cut at the spot the edit will use.
    const at = clamp(doc, anyPlace(roll, doc))
    const [head, tail] = [text(doc, [0, 0], at), text(doc, at)]
    const behind = insert(doc, at, 'one\ntwo')
    assert.deepEqual([text(doc), text(doc, [0, 0], behind)], [`${head}one\ntwo${tail}`, `${head}one\ntwo`])
    // The two lines turn one paragraph into two, at[0] and the one after it. All others must still
    // be the very same objects, since includes compares by identity and an equal copy would fail.
    assert.deepEqual([doc.blocks.slice(0, at[0]), doc.blocks.slice(at[0] + 2)].flat().filter(block => !records.includes(block)), [])

    const [a, b] = order(...anyRange(roll, doc).map(place => clamp(doc, place)) as [typeof at, typeof at])
    const rest = text(doc, [0, 0], a) + text(doc, b)
    // The ends are handed over back to front on purpose: the answer must still be the earlier one.
    assert.deepEqual(remove(doc, b, a), a)
    assert.equal(bare(text(doc)), bare(rest))
  })
})

test('a mark reaches every character of its range and no other', () => {
  // Spreads a range into single characters with their marks, so that runs split differently
  // compare as equal. Only the first paragraph starts at a[1] and only the last stops at b[1].
  const letters = ({ blocks }: Doc, a: Place, b: Place) => blocks.slice(a[0], b[0] + 1).map(({ runs }, at) =>
    sliceRuns(runs, at ? 0 : a[1], a[0] + at === b[0] ? b[1] : Infinity).flatMap(({ t, ...marks }) => t.split('').map(char => ({ ...marks, char }))))
  seeds(1500, roll => {
    const doc = anyDoc(roll)
    const [a, b] = order(...anyRange(roll, doc).map(place => clamp(doc, place)) as [Place, Place])
    const outside = () => [letters(doc, [0, 0], a), letters(doc, b, [Infinity, Infinity])]
    const before = outside()
    const held = letters(doc, a, b)
    const bold = roll(2) === 0
    setMark(doc, b, a, 'b', bold)
    assert.deepEqual(outside(), before)
    // The mark is stripped from the old letters and put back only when it was being set; every
    // other mark has to survive.
    assert.deepEqual(letters(doc, a, b), held.map(line => line.map(({ b: _, ...letter }) => ({ ...letter, ...bold && { b: true } }))))
  })
})

test('rows and columns come and go, and every other cell keeps its words, marks, alignment and column', () => {
  interface Cell { runs: Run[], align: string }
  // Alignments are one flat list in reading order, so the counter runs on across rows. The list
  // may be shorter than the table, and a missing entry reads as no alignment.
  const cellsOf = (table: Block): Cell[][] => {
    const aligns = cellAligns(table) ?? []
    let count = 0
    return tableGrid(table).map(row => row.map(runs => ({ runs, align: aligns[count++] || '' })))
  }
  seeds(400, roll => {
    const cols = 1 + roll(4)
    // Every cell but the first opens with the separator, so the number of cells is exactly columns
    // times rows.
    const cells = Array.from({ length: cols * (1 + roll(4)) }, (_, at): Run => ({ t: (at ? CELL : '') + (roll(3) ? `cell ${at}` : ''), ...roll(3) ? {} : { i: true } }))
    const doc: Doc = { ...empty(), blocks: [normalise({ form: 'table', cols, aligns: cells.map(() => pick(roll, [...ALIGNS, ''])), runs: cells })] }
    for (let edit = 0; edit < 8; edit++) {
      const grid = cellsOf(doc.blocks[0])
      const width = grid[0].length
      const [row, col] = [roll(grid.length), roll(width)]
      const fresh = (): Cell => ({ runs: [], align: '' })
      // The list holds functions and only the picked one is called, so one edit touches the
      // document each time round.
      const [done, wanted] = pick(roll, [
        () => [addRow(doc, 0, row), grid.toSpliced(row, 0, Array.from({ length: width }, fresh))],
        () => [addCol(doc, 0, col), grid.map(cells => cells.toSpliced(col, 0, fresh()))],
        () => [dropRow(doc, 0, row), grid.toSpliced(row, 1)],
        () => [dropCol(doc, 0, col), grid.map(cells => cells.toSpliced(col, 1))],
      ] as (() => [Place | null, Cell[][]])[])()
      // An edit that answers null has declined, and the table must then be as it was.
      assert.deepEqual(cellsOf(doc.blocks[0]), done ? wanted : grid)
    }
  })
})
