import { mkdirSync, readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { HOME } from './place'
import * as settings from './settings'
import { openShell } from './shell'
import { quiet } from './windows/aside'
import { groundColour } from './windows/ground'

/** Where the program keeps what belongs to no project: settings, the list of projects, typefaces, packages. */
function userData(): string {
  const name = 'Calvenor Writing'
  if (process.env.CALVENOR_DATA) return process.env.CALVENOR_DATA
  if (process.platform === 'win32') return join(process.env.APPDATA ?? homedir(), name)
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support', name)
  return join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), name)
}

/** All but what Chromium needs to come up. The build lays it into a script of its own. */
const house = () => import('./house')

/** Chromium takes longest at a start, so it is called first, and the rooms are read while it comes up. */
export async function start(): Promise<void> {
  const data = userData()
  mkdirSync(data, { recursive: true })
  settings.load(data)
  // The first window may stand on the colour of an add-on's theme, which only their shelf knows.
  if (settings.all().theme.includes('/')) (await house()).findAddons(data)

  const [shell, { openHouse }] = await Promise.all([openShell({
    data, quiet: quiet(), title: 'Calvenor Writing', icon: readFileSync(join(HOME, 'assets/icon.png')),
    // Whether the system is dark is known only to the page that is about to stand.
    ground: `light-dark(${groundColour(() => false)}, ${groundColour(() => true)})`,
    serve: async (from, path) => (await house()).serve(from, path),
    place: { ...settings.all().windowSize, maximised: settings.all().windowSize.maximized },
  }), house()])
  openHouse(data, shell)
}
