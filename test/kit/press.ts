/*
 * Starts the shell on a `data` folder below `root`, makes it the desktop, and then opens one group
 * of doors after another. The caller gets the shell back with an `end` that asks it to close and
 * settles only once the shell has reported that it left.
 */
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { openDoors } from '../../src/main/doors/doors'
import { exportDoors } from '../../src/main/doors/export'
import { fontDoors } from '../../src/main/doors/fonts'
import { libraryDoors } from '../../src/main/doors/library'
import { manuscriptDoors } from '../../src/main/doors/manuscript'
import { registerDoors } from '../../src/main/doors/register'
import { settingsDoors } from '../../src/main/doors/settings'
import { textDoors } from '../../src/main/doors/texts'
import { windowDoors } from '../../src/main/doors/window'
import { openShell, type Shell } from '../../src/main/shell'
import { drivingOf } from '../../src/main/shell/driving'
import { useDesktop } from '../../src/main/windows/desktop'
import { servePage } from '../../src/main/windows/pages'

/** The program without its own window, as far as it takes to make a PDF of a volume; the library must be open. */
export async function openPress(root: string): Promise<{ shell: Shell; end(): Promise<void> }> {
  const data = join(root, 'data')
  mkdirSync(data, { recursive: true })
  // A promise runs its function at once, so `left` is already `done` when `openShell` receives it.
  // Were the promise made after that call, the empty function would be handed over and `end` would
  // wait for ever.
  let left = () => {}
  const gone = new Promise<void>(done => { left = done })
  const shell = await openShell({ data, quiet: true, title: 'Press', icon: new Uint8Array(), ground: '#ffffff', serve: servePage }, left)
  useDesktop(shell)
  for (const doors of [windowDoors, registerDoors, textDoors, libraryDoors, manuscriptDoors, fontDoors, exportDoors, { settings: settingsDoors }]) openDoors(doors)
  return {
    shell,
    async end() {
      void drivingOf(shell).end()
      await gone
    },
  }
}
