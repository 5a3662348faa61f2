import assert from 'node:assert/strict'
import { test } from 'node:test'
import { dragFloating, placeFloating } from '../../../src/window/page/floating/edges'

const viewport = { width: 1000, height: 700 }

test('a list flips at the far edges, stays off the near ones and never covers the title bar', () => {
  const cases: [at: Parameters<typeof placeFloating>[0], left: number, top: number, maxHeight?: number][] = [
    [{ x: 300, y: 200, width: 200, height: 300, viewport }, 300, 200],
    [{ x: 900, y: 600, width: 200, height: 300, viewport }, 700, 300],
    [{ x: 4, y: 10, width: 200, height: 300, viewport }, 8, 42],
    [{ x: 300, y: 200, width: 200, height: 900, viewport }, 300, 42],
    // A submenu goes to the other side of its head, which spans 700 to 900.
    [{ x: 896, y: 200, width: 176, height: 100, viewport, flipX: 704 - 176 }, 528, 200],
    // What hangs under the line from 576 to 600 stands above it where there is no room below.
    [{ x: 300, y: 600, width: 200, height: 300, viewport, over: 576 }, 300, 276, 534],
    // A longer one than either side has room for stands on the roomier and leaves the line free.
    [{ x: 300, y: 400, width: 200, height: 500, viewport, over: 376 }, 300, 42, 334],
    [{ x: 300, y: 300, width: 200, height: 500, viewport, over: 276 }, 300, 300, 392],
  ]
  for (const [at, left, top, maxHeight = 650] of cases) assert.deepEqual(placeFloating(at), { left, top, maxHeight })
})

test('a dragged list is pulled to the edges and never changes sides', () => {
  assert.deepEqual(dragFloating({ left: 950, top: 650, width: 200, height: 300, viewport }), { left: 792, top: 392 })
  assert.deepEqual(dragFloating({ left: -50, top: 0, width: 200, height: 300, viewport }), { left: 8, top: 42 })
})
