import { performance } from 'node:perf_hooks'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

// Node clears its memory up only on the way to more of it. What the start, a language package or an export left would lie
// there for as long as the author thinks, so it is cleared up once this process has come to rest.

/** How long this process must have rested, and how much it may work meanwhile, in ms. */
const REST = 10_000
const STILL = 50
/** Less work than this leaves nothing worth a clearing, in ms. */
const WORTH = 100
/** Soon after work Node keeps the room it has emptied for more of it, and gives back only what a later clearing finds empty still. */
const CLEARINGS = 3

let clearing: (() => void) | undefined

/** Clears up at once, which holds this process up: for a moment in which nobody waits for it. */
export function clearNow(): void {
  setFlagsFromString('--expose-gc')
  clearing ??= runInNewContext('gc') as () => void
  clearing()
}

/** Gives back at every rest what the work before it no longer needs. */
export function clearAtRest(rest = REST): void {
  const active = () => performance.eventLoopUtilization().active
  let before = active()
  let since = before
  let left = 0
  setInterval(() => {
    const worked = active() - before
    before += worked
    since += worked
    if (worked > STILL) return
    if (since >= WORTH) {
      since = 0
      left = CLEARINGS
    }
    if (!left) return
    left--
    clearNow()
    // A clearing is no work that would be worth another one.
    before = active()
  }, rest).unref()
}
