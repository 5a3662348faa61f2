import { setTimeout as pause } from 'node:timers/promises'
import { desktop } from '../../windows/desktop'

// All pages are drawn by one process of Chromium's. What an add-on gives it to draw can keep every picture of the author's own
// sheet waiting, and the pointer with it; after a minute of that Chromium ends.

/** How long the next picture may take, and how long it is not asked after, in ms. */
const MOST_MS = 2000
const EVERY_MS = 3000
/** How soon what was taken down is in no picture any more. */
const GONE_MS = 300
/** So many times in a row the process that draws is found at work on one and the same picture. */
const LOOKS = 3

/** Whether pictures come no more, or far too late. Where nobody sees the window none is drawn, and the first one afterwards is late. */
async function crawls(): Promise<boolean> {
  const shell = desktop()
  const picture = shell.drawn()
  for (let busy = 0; busy < LOOKS;) {
    const before = (await shell.drawing()).worked
    const took = await Promise.race([picture, pause(MOST_MS, null, { ref: false })])
    if (took !== null) return took > MOST_MS && await Promise.race([shell.drawn(), pause(MOST_MS, Infinity, { ref: false })]) > MOST_MS
    busy = (await shell.drawing()).worked - before > MOST_MS / 4 ? busy + 1 : 0
  }
  return true
}

/** Something add-ons draw by: whether any of it is to be seen, and what takes all of that away. */
interface Drawer { stands(): boolean; end(): unknown }
const drawers: Drawer[] = []
let watching = false

/**
 * Has the drawing looked after while any of this can be seen, from each call of the answered function on. Where it comes to a
 * crawl, what was named first goes first.
 */
export function watchDrawing(drawer: Drawer): () => void {
  drawers.push(drawer)
  return () => { if (!watching) void watch() }
}

async function watch(): Promise<void> {
  watching = true
  for (let drawer; (drawer = drawers.find(one => one.stands()));) {
    if (!await crawls()) {
      await pause(EVERY_MS, null, { ref: false })
      continue
    }
    await drawer.end()
    // What it has left to be drawn would take as long again.
    await pause(GONE_MS, null, { ref: false })
    ;(await desktop().drawing()).again()
  }
  watching = false
}
