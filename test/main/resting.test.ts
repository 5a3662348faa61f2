/*
 * Checks that clearAtRest gets unreachable memory collected after the main process has been busy.
 */
import { test } from 'node:test'
import { clearAtRest } from '../../src/main/resting'
import { until } from '../kit/hands'

test('what work has left behind is cleared away once the main process rests', async () => {
  clearAtRest(100)
  const left = new WeakRef(new Uint8Array(1000))
  const end = performance.now() + 300
  // Blocks the event loop for 300 ms, longer than the 100 passed above, so rest begins only
  // afterwards.
  while (performance.now() < end);
  await until('the clearing', () => left.deref() === undefined)
})
