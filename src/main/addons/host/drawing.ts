import { setTimeout as pause } from 'node:timers/promises'
import { desktop } from '../../windows/desktop'
import { note } from './acts'
import { KINDS, standing, type Surface } from './identity'

// All pages are drawn by one process of Chromium's. What a surface gives it to draw can keep every picture of the author's own
// sheet waiting, and the pointer with it; after a minute of that Chromium ends.

/** How long the next picture may take, and how long it is not asked after, in ms. */
const MOST_MS = 2000
const EVERY_MS = 3000
/** How soon a surface that was taken down is in no picture any more. */
const GONE_MS = 300
/** So many times in a row the process that draws is found at work on one and the same picture. */
const LOOKS = 3

const seen = (): Surface[] => standing(KINDS).filter(({ view }) => view.visible())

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

let watching = false

/** Looks after the drawing as long as a surface can be seen, and takes down all of them where it comes to a crawl. */
export async function watchDrawing(takeDown: (surface: Surface) => void): Promise<void> {
  if (watching) return
  watching = true
  while (seen().length) {
    if (!await crawls()) {
      await pause(EVERY_MS, null, { ref: false })
      continue
    }
    for (const surface of seen()) {
      note(surface.id, 'error', surface.kind, 'this surface was taken down: while it was to be seen, the window was drawn at a crawl')
      takeDown(surface)
    }
    // What they have left it to draw would take it as long again.
    await pause(GONE_MS, null, { ref: false })
    ;(await desktop().drawing()).again()
  }
  watching = false
}
