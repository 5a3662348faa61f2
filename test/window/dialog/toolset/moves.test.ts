/*
 * Checks the two pure functions that work out the rows of a toolbar set: `carried` for a tool that
 * is dragged and `swapped` for one that is moved by a single step. The same `rows` go into each
 * call and the expected results all start from them, so neither function may change what it is
 * given.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { carried, swapped, type ToolPlace } from '../../../../src/window/dialog/toolset/moves'

const rows = { tools: ['undo', 'sep', 'bold', 'italic', 'ink'], box: ['ink', 'sep'] }
const tools = (at: number): ToolPlace => ({ row: 'tools', at })
const box = (at: number): ToolPlace => ({ row: 'box', at })

test('where a carried tool lands', () => {
  // `to` counts the gaps of the row as it stands before the tool is lifted. “undo” carried from 0
  // to 5 therefore ends up last, and to 1, the gap right behind itself, it stays. Without `from`
  // the tool comes from the palette; without `to` it is let go outside. “sep” may stand in a row
  // repeatedly, any other tool here just once.
  const cases: [id: string, from: ToolPlace | null, to: ToolPlace | null, tools: string, box: string][] = [
    ['undo', tools(0), tools(5), 'sep bold italic ink undo', 'ink sep'],
    ['undo', tools(0), tools(0), 'undo sep bold italic ink', 'ink sep'],
    ['undo', tools(0), tools(1), 'undo sep bold italic ink', 'ink sep'],
    ['ink', tools(4), tools(1), 'undo ink sep bold italic', 'ink sep'],
    ['bold', tools(2), null, 'undo sep italic ink', 'ink sep'],
    ['bold', tools(2), box(1), 'undo sep italic ink', 'ink bold sep'],
    ['ink', tools(4), box(0), 'undo sep bold italic ink', 'ink sep'],
    ['sep', tools(1), box(2), 'undo bold italic ink', 'ink sep sep'],
    ['bold', null, tools(0), 'undo sep bold italic ink', 'ink sep'],
    ['sep', null, tools(0), 'sep undo sep bold italic ink', 'ink sep'],
    ['h1', null, null, 'undo sep bold italic ink', 'ink sep'],
  ]
  for (const [id, from, to, ...after] of cases) {
    const now = carried(rows, id, from, to)
    assert.deepEqual([now.tools.join(' '), now.box.join(' ')], after, `${id} from ${JSON.stringify(from)} to ${JSON.stringify(to)}`)
  }
})

test('a tool changes places with its neighbour, and at an end with nobody', () => {
  // Position 2 is “bold”: -1 swaps it with the “sep” before it, 1 with the “italic” behind it.
  const moved = (at: number, by: -1 | 1) => swapped(rows, tools(at), by).tools.join(' ')
  assert.equal(moved(2, -1), 'undo bold sep italic ink')
  assert.equal(moved(2, 1), 'undo sep italic bold ink')
  assert.equal(moved(0, -1), rows.tools.join(' '))
  assert.equal(moved(4, 1), rows.tools.join(' '))
})
