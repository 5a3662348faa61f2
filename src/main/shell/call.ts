import { join } from 'node:path'
import { startChromium, type Chromium } from './chromium'
import type { ShellOptions } from './contract'
import { holdFolder } from './instance'
import { stagePage } from './stagepage'

/** What Chromium is called with. */
export type Calling = Omit<ShellOptions, 'serve'>

/** A Chromium on its way up, on a data folder that this process holds. */
export interface Called {
  chromium: Chromium
  /** Who is started again on the folder calls this one forward. */
  onForward(fn: () => void): void
  giveBack(): void
}

/**
 * Takes the data folder and calls Chromium, which takes far longer than all the rest of a start. So this road loads next to
 * nothing first. Rejects where another instance holds the folder.
 */
export async function callChromium({ data, quiet, title, icon, ground, place }: Calling): Promise<Called> {
  let forward = () => {}
  const giveBack = await holdFolder(data, () => forward())
  const chromium = startChromium(join(data, 'browser'), quiet, stagePage(title, icon, ground), '--class=calvenor-writing',
    ...(place ? [`--window-size=${place.width},${place.height}`] : []))
  return { chromium, giveBack, onForward: fn => { forward = fn } }
}
