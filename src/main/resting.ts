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

/** Gives back at every rest what the work before it no longer needs. */
export function clearAtRest(): void {
  setFlagsFromString('--expose-gc')
  const clear = runInNewContext('gc') as () => void
  const active = () => performance.eventLoopUtilization().active
  let before = active()
  let since = before
  setInterval(() => {
    const worked = active() - before
    before += worked
    since += worked
    if (worked > STILL || since < WORTH) return
    since = 0
    clear()
  }, REST).unref()
}
