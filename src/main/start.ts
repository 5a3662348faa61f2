import { inOrder, reach, waits } from './files'
import { findAddons, openHouse, serve } from './house'
import { clearNow } from './resting'
import * as settings from './settings'
import { layShell } from './shell'
import type { Called, Calling } from './shell/call'
import { firstBackdrop } from './windows/backdrop'

/** The ground of the first window where its theme is an add-on's. */
export function addedGround(data: string): string {
  settings.load(data)
  findAddons(data)
  return firstBackdrop()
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
