/*
 * Checks the plain arithmetic behind sizing a picture, with no page open: where a grip leads, how
 * a proportion becomes a ratio in whole numbers, and how a typed ratio is read.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { gripTo, ratioPair, typedRatio, type GripWay, type Pressed } from '../../../../src/window/desk/blocks/sizing'

test('a picture follows the grip in the hand', () => {
  // Half of a block of 300 is 150 wide, and with a shape of 1.5 that is 100 high. A pull of 30 to
  // the east gives 180 / 300 = 0.6 and 180 / 100 = 9:5; with factor 2 it counts as 60.
  const half = { x: 100, y: 100, share: 0.5, shape: 1.5, block: 300, factor: 1 as const }
  const rows: [way: GripWay, dx: number, dy: number, share: number, ratio: string | null, pressed?: Partial<Pressed>][] = [
    ['e', 30, 0, 0.6, '9:5'],
    ['w', -30, 0, 0.6, '9:5'],
    ['e', 30, 0, 0.7, '21:10', { factor: 2 }],
    ['e', 75, 0, 0.75, '3:2', { shape: 1 }],
    ['s', 0, 100, 0.5, '1000:1333'],
    ['n', 0, 90, 0.5, '25:4'],
    ['se', 30, 5, 0.6, null],
    ['se', 0, 20, 0.6, null],
    ['nw', -900, 0, 1, null],
    ['se', -900, 0, 0.08, null],
  ]
  for (const [way, dx, dy, share, ratio, pressed] of rows) {
    const size = gripTo({ ...half, way, ...pressed }, 100 + dx, 100 + dy)
    assert.deepEqual([Number(size.share.toFixed(6)), size.ratio], [share, ratio], `${way} ${dx} ${dy}`)
  }
})

test('a proportion becomes a ratio that a chapter holds', () => {
  // 0.75 does not come out as 3:4. Neither side of a ratio goes above 9999, and what is no
  // positive finite number gives null.
  const rows: [number, string | null][] = [
    [1.5, '3:2'], [0.5, '1:2'], [0.75, '1000:1333'], [20, '20:1'], [12000, '9999:1'], [1 / 12000, '1:9999'], [0, null], [NaN, null], [Infinity, null],
  ]
  for (const [shape, ratio] of rows) assert.equal(ratioPair(shape), ratio)
  for (const typed of ['16 x 9', '16/9', '16×9', ' 16 : 9 ']) assert.equal(typedRatio(typed), '16:9')
  for (const typed of ['0:4', '16:9:1', 'wide', '10000:1']) assert.equal(typedRatio(typed), null)
  assert.equal(typedRatio(' '), '')
})
