/*
 * Checks tables on one shared page: adding and dropping rows and columns, dragging the boundary
 * between two columns, and moving the whole table from beside it. `table` writes cells parted by
 * '|', and `laid` reads the table back in the same form, always from block 1. `steps` counts what
 * can be undone, because an action that changes nothing must leave no step.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block } from '../../../../src/common/editor'
import { pullTo } from '../../../../src/window/desk/blocks/tables/splits'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

/**
 * In a block the cells are parted by the character U+001F; '|' only makes the tests readable.
 */
const table = (text: string, more: Partial<Block> = {}): Partial<Block> => ({ form: 'table', ...more, runs: [{ t: text.replaceAll('|', '\u001F') }] })
const laid = async () => {
  // A block without `cols` has two columns, and one without `widths` shares its width evenly,
  // shown here as null.
  const { cols = 2, widths, runs } = (await desk.blocks())[1]
  return [cols, widths ?? null, runs.map(run => run.t).join('').replaceAll('\u001F', '|')]
}
const steps = () => desk.run(() => (window as any).writing.textUndone().length)

test('a column more than a table can have is no step', async () => {
  await desk.show('one', table('a|b', { cols: 12 }), 'two')
  // The table has 12 columns already, so the grip must refuse another.
  await desk.clickOn('.tgrip-col')
  assert.equal(await steps(), 0)
})

test('a dragged boundary moves its two columns alone, and never closes one', () => {
  // With a width of 100 an x of 70 is a share of 0.7. No column goes below 0.05, and its neighbour
  // takes the rest: in the third case 0.3 + 0.5 is 0.8, which leaves 0.75 and 0.05.
  const cases: [shares: number[], col: number, x: number, now: number[]][] = [
    [[0.5, 0.5], 0, 70, [0.7, 0.3]],
    [[0.5, 0.5], 0, -500, [0.05, 0.95]],
    [[0.2, 0.3, 0.5], 1, 500, [0.2, 0.75, 0.05]],
    // What columns added since have left narrower than the least.
    [[0.025, 0.025, 0.95], 0, 500, [0.025, 0.025, 0.95]],
  ]
  for (const [shares, col, x, now] of cases) {
    const got = pullTo({ col, shares, left: 0, width: 100 }, x)
    assert.deepEqual(got.map(share => Math.round(share * 1000) / 1000), now)
  }
})

test('rows and columns come by the grips and go by the menu, each as one step', async () => {
  await desk.show('one', table('a|b|c|d'), 'two')
  await desk.clickOn('.tgrip-row')
  assert.deepEqual(await laid(), [2, null, 'a|b|c|d||'])
  // Four letters and four separators lie in front, so 8 is the first cell of the new row.
  assert.deepEqual(await desk.caret(), [1, 8])
  await desk.clickOn('.tgrip-col')
  // Three rows of three cells need eight separators.
  assert.deepEqual(await laid(), [3, null, 'a|b||c|d||||'])
  await desk.keys('2*Ctrl+z')
  assert.deepEqual(await laid(), [2, null, 'a|b|c|d'])

  // Cells are counted from 0 along the rows, so 2 is 'c' and 3 is 'd'.
  const picks: [cell: number, row: string, laid: unknown[]][] = [
    [2, ':rowAbove', [2, null, 'a|b|||c|d']],
    [2, ':rowBelow', [2, null, 'a|b|c|d||']],
    [2, ':rowDrop', [2, null, 'a|b']],
    [3, ':colBefore', [3, null, 'a||b|c||d']],
    [3, ':colAfter', [3, null, 'a|b||c|d|']],
    [3, ':colDrop', [1, null, 'a|c']],
  ]
  for (const [cell, row, after] of picks) {
    // `nth-child` counts from 1 and one other element stands in front of the cells, hence + 2.
    assert.deepEqual(await desk.menu(`.cell:nth-child(${cell + 2})`), [':rowAbove', ':rowBelow', ':rowDrop', ':colBefore', ':colAfter', ':colDrop', ':drop'])
    await desk.pick(`[data-row="${row}"]`)
    assert.deepEqual(await laid(), after, row)
    await desk.keys('Ctrl+z')
    assert.deepEqual(await laid(), [2, null, 'a|b|c|d'], row)
  }
  await desk.menu('.cell')
  await desk.pick('[data-row=":drop"]')
  assert.deepEqual(await desk.lines(), ['one', 'two'])
  await desk.keys('Ctrl+z')
  assert.deepEqual(desk.said, [])
})

test('a row goes off the paper, also in a table that begins a sheet', async () => {
  const lines = Array.from({ length: 80 }, (_, at) => `Line ${at}`)
  await desk.show(...lines)
  // More lines than one sheet holds are laid first, to learn which block begins the second sheet.
  const first = await desk.run(() => (window as any).desk.view.pages[1].from[0] as number)
  // The table goes in front of that block and so begins the second sheet itself, which the next
  // line makes sure of.
  await desk.show(...lines.slice(0, first), table('a|b|c|d||'), ...lines.slice(first))
  assert.deepEqual(await desk.run(() => (window as any).desk.view.pages[1].from), [first, 0])
  // Offset 8 is the first cell of the empty third row. Backspace there takes the row away and
  // leaves four of six cells.
  await desk.at(first, 8)
  await desk.keys('Backspace')
  assert.deepEqual(await desk.run(() => [document.querySelectorAll('.cell').length, (window as any).disagreement()]), [4, ''])
})

test('a boundary is dragged on the paper and written when it is let go', async () => {
  await desk.show('one', table('a|b|c|d'), 'two')
  await desk.at(1, 3)
  const width = await desk.run(() => document.querySelector('.form-table')!.getBoundingClientRect().width)
  // A press that moves nothing is no drag and must leave no step.
  await desk.drag('.tsplit', 0, 0)
  assert.equal(await steps(), 0)
  // A quarter of the table to the right makes the halves 0.75 and 0.25, so the first cell is three
  // times as wide; 2.8 leaves room for rounding and borders. While the boundary is held, the block
  // has no widths yet.
  await desk.drag('.tsplit', width / 4, 0, async () => {
    const [first, second] = await desk.run(() => [...document.querySelectorAll('.cell')].slice(0, 2).map(cell => cell.getBoundingClientRect().width))
    assert.ok(first > 2.8 * second, 'it shows at once')
    assert.deepEqual(await laid(), [2, null, 'a|b|c|d'])
  })
  const [, widths] = await laid() as [number, number[]]
  assert.ok(Math.abs(widths[0] - 0.75) < 0.01, String(widths))
  assert.deepEqual(await desk.caret(), [1, 3])
  await desk.menu('.cell')
  await desk.pick('[data-row=":colsEven"]')
  assert.deepEqual(await laid(), [2, null, 'a|b|c|d'])
  // The drag and the evening out are one step each.
  await desk.keys('2*Ctrl+z')
  assert.deepEqual(await laid(), [2, null, 'a|b|c|d'])
  assert.deepEqual(desk.said, [])
})

test('a press in the margin stands the caret beside the table', async () => {
  await desk.show('one', table('a|b|c|d|e|f'), 'two')
  await desk.clickOn('.tedge-head', 0.5, 0.5)
  assert.equal(await desk.run(() => (window as any).writing.tableEdge()), 'head')
  await desk.clickOn('.tedge-tail', 0.7, 0.2)
  assert.equal(await desk.run(() => (window as any).writing.tableEdge()), 'tail')
})

test('from beside it a table is moved by keys, with its caption and its columns', async () => {
  const captioned = table('a|b', { source: 'Words', widths: [0.3, 0.7] })
  await desk.show('one', 'two', captioned, 'three')
  // The caret stands at the start of the first cell, so one ArrowLeft brings it out beside the
  // table, where Alt+Arrow moves the table.
  await desk.at(2, 0)
  await desk.keys('ArrowLeft Alt+ArrowUp Alt+ArrowUp')
  assert.deepEqual(await desk.blocks(), [captioned, ...['one', 'two', 'three'].map(t => ({ runs: [{ t }] }))])
  // The table goes back under 'one'. ArrowLeft then leaves it for the end of that paragraph, where
  // the '!' lands.
  await desk.keys('Alt+ArrowDown ArrowLeft «!»')
  assert.deepEqual(await desk.lines(), ['one!', 'table a|b', 'two', 'three'])
  // Three moves and the typed sign are four steps.
  await desk.keys('4*Ctrl+z')
  assert.deepEqual(await desk.lines(), ['one', 'two', 'table a|b', 'three'])
})
