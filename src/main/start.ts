import { mkdirSync, readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { minimumSize } from '../common/zoom'
import { HOME } from './place'
import * as settings from './settings'
import { callChromium } from './shell/call'
import type { ShellOptions } from './shell/contract'
import { quiet } from './windows/aside'
import { firstGround } from './windows/ground'

/** Where the program keeps what belongs to no project: settings, the list of projects, typefaces, packages. */
function userData(): string {
  const name = 'Calvenor Writing'
  if (process.env.CALVENOR_DATA) return process.env.CALVENOR_DATA
  if (process.platform === 'win32') return join(process.env.APPDATA ?? homedir(), name)
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support', name)
  return join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), name)
}

/** All but what Chromium needs to be called. The build lays it into a script of its own. */
const house = () => import('./house')

/** Chromium takes longest at a start, so it is called first, and the rooms are opened while it comes up. */
export async function start(): Promise<void> {
  const data = userData()
  mkdirSync(data, { recursive: true })
  settings.load(data)
  // The first window may stand on the colour of an add-on's theme, which only their shelf knows.
  if (settings.all().theme.includes('/')) (await house()).findAddons(data)

  const { windowSize } = settings.all()
  const least = minimumSize()
  const options: ShellOptions = {
    data, quiet: quiet(), title: 'Calvenor Writing', icon: readFileSync(join(HOME, 'assets/icon.png')), ground: firstGround(),
    serve: async (from, path) => (await house()).serve(from, path),
    // Smaller it never is, and a window that grows while its first page loads costs that page time.
    place: { width: Math.max(windowSize.width, least.width), height: Math.max(windowSize.height, least.height), maximised: windowSize.maximized },
  }
  const called = await callChromium(options)
  const [{ layShell }, { openHouse }] = await Promise.all([import('./shell'), house()])
  const shell = layShell(options, called)
  openHouse(data, shell)
  await shell.stands
}
