import { setImmediate } from 'node:timers/promises'

/** How long work may hold the main process, in milliseconds. */
const SLICE = 8

/** Hands on one item after the other, and now and then lets through what the windows have asked meanwhile. */
export async function* inSlices<Item>(items: Iterable<Item>): AsyncGenerator<Item, void> {
  let since = performance.now()
  for (const item of items) {
    yield item
    if (performance.now() - since < SLICE) continue
    await setImmediate()
    since = performance.now()
  }
}
