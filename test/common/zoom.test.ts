/*
 * Checks the window's zoom steps and the reading of typed sizes, mainly at the edges where
 * rounding meets a limit.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import { clampZoom, minimumSize, stepZoom, zoomFactor } from '../../src/common/zoom'
import { readNumber, readSize } from '../../src/common/sizes'

test('scales stand on their stops', () => {
  for (const [value, scale] of [[95, 100], [94, 90], [105, 110], [45, 50], [-5, 50], [205, 200], ['90', 100], [undefined, 100], [Infinity, 100]]) equal(clampZoom(value), scale, String(value))
  // A step starts from the nearest stop: 57 counts as 60 and goes to 70, and a missing value
  // counts as 100.
  deepEqual([stepZoom(200, 1), stepZoom(57, 1), stepZoom(undefined, -1)], [200, 70, 90])
  deepEqual([zoomFactor(80), zoomFactor()], [1.04, 1.3])
  deepEqual(minimumSize(100), { width: 1076, height: 624 })
})

test('a typed size', () => {
  // The limits of 5 and 72 apply before rounding to tenths: 4,96 and 72,04 are refused although
  // they would round to 5 and 72.
  for (const [raw, size] of [
    ['10,5', 10.5], [' 10.5 ', 10.5], [12, 12], ['5', 5], ['72', 72], ['71,96', 72], ['9,25', 9.3], ['10,05', 10.1],
    ['4,9', null], ['72,04', null], ['4,96', null], ['0', null], ['', null], ['pt', null], ['10 pt', null], ['-10', null], ['+10', null], ['1e1', null],
    [',5', null], ['10,', null], ['1,0,5', null], ['1.234,5', null], [null, null],
  ] as const) equal(readSize(raw), size, String(raw))
  deepEqual([readNumber('0'), readNumber('100')], [0, 100])
})
