import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { findAddons, openHouse, serve } from './house'
import * as settings from './settings'
import { layShell } from './shell'
import type { Called, Calling } from './shell/call'
import { firstGround } from './windows/ground'

/** The ground of the first window where its theme is an add-on's. */
export function addedGround(data: string): string {
  settings.load(data)
  findAddons(data)
  return firstGround()
}

/** Opens the program's rooms while the Chromium that was called comes up. */
export async function start(calling: Calling, called: Called): Promise<void> {
  const { data } = calling
  settings.load(data)
  const shell = layShell({ ...calling, serve }, called)
  openHouse(data, shell)
  // All this left much behind, and Node would clear it up just when the first page asks for its bytes. Now nobody waits.
  setFlagsFromString('--expose-gc')
  ;(runInNewContext('gc') as () => void)()
  await shell.stands
}
