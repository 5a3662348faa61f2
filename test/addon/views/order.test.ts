/*
 * Checks how a dragged item finds its new place, with plain numbers and no page. landing() turns
 * boxes and a pointer position into an index and the item the mark stands beside; moved() turns
 * two indexes into a new order, or null.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { landing, moved } from '../../../src/addon/views/order'

test('a carried item lands before the first whose middle lies beyond the hand, in a grid within the row it is held over', () => {
  // Five boxes of 100 by 100 in two rows of three columns; the second is short.
  const box = (column: number, row: number, height = 100) => ({ left: column * 110, right: column * 110 + 100, top: row * 110, bottom: row * 110 + height })
  const grid = [box(0, 0), box(1, 0, 40), box(2, 0), box(0, 1), box(1, 1)]
  const list = [box(0, 0), box(0, 1), box(0, 2)]
  // At x 140, y 90 the hand is below the short second box yet still in its row, and left of its
  // middle at 160, so the item lands at 1.
  const cases: [typeof grid, x: number, y: number, across: boolean, at: number, beside: number, after: boolean][] = [
    [grid, 10, 50, true, 0, 0, false], [grid, 140, 90, true, 1, 1, false], [grid, 300, 50, true, 3, 2, true], [grid, 10, 105, true, 3, 3, false],
    [grid, 300, 150, true, 5, 4, true], [grid, 10, 900, true, 3, 3, false], [grid, 10, -50, true, 0, 0, false],
    [list, 900, 49, false, 0, 0, false], [list, 0, 51, false, 1, 1, false], [list, 0, 900, false, 3, 2, true],
  ]
  for (const [boxes, x, y, across, at, beside, after] of cases) assert.deepEqual(landing(boxes, x, y, across), { at, beside, after }, `${x}, ${y}`)

  const order = ['a', 'b', 'c']
  // Landed counts gaps in the old order: 'a' put at 3 gives 'bca', while 'b' put at 1 or 2 stays
  // where it is and gives null.
  const put = (from: number, landed: number) => moved(order, from, landed)?.join('') ?? null
  assert.deepEqual([put(0, 3), put(2, 0), put(1, 2), put(1, 1), put(0, -1), put(2, 4)], ['bca', 'cab', null, null, null, null])
})
