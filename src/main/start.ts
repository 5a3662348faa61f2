import { inOrder, reach, waits } from './files'
import { findAddons, openHouse, serve } from './house'
import { clearNow } from './resting'
import * as settings from './settings'
import { layShell } from './shell'
import type { Called, Calling } from './shell/call'
import { firstBackdrop } from './windows/backdrop'
import type { FirstLook } from './windows/firstlook'

/** How the first window looks, by the whole record and the shelf of add-ons, whose themes it may stand on. */
export function look(data: string): FirstLook {
  settings.load(data)
  findAddons(data)
  return { ground: firstBackdrop(), windowSize: settings.all().windowSize }
}

/** Opens the program's rooms while the Chromium that was called comes up. */
export async function start(calling: Calling, called: Called): Promise<void> {
  const { data } = calling
  settings.load(data)
  const { project } = settings.openPlace()
  if (project) await reach(project)
  const shell = layShell({ ...calling, serve }, called, leave)
  openHouse(data, shell)
  // Else Node would clear up what all this left just when the first page asks for its bytes.
  clearNow()
  await shell.stands
}

/** Ends this process once all that was asked of it is done. Node itself would wait for a thread that waits for a drive, perhaps for good. */
async function leave(code: number): Promise<void> {
  await inOrder(null)
  if (!waits()) process.exit(code)
  setTimeout(() => {
    if (waits()) process.kill(process.pid, 'SIGKILL')
    process.exit(code)
  }, 100)
}
