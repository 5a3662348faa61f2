import { mkdirSync, readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { addonDoors, findAddons, openAddons, switchesFromOutside } from './doors/addons'
import { addonHostDoors, openAddonHost, serve } from './doors/addonhost'
import { layBehind } from './doors/behind'
import { stepDoors } from './doors/steps'
import { closedDoors, openDoors, type Handlers } from './doors/doors'
import { exportDoors } from './doors/export'
import { findDoors } from './doors/finds'
import { fontDoors } from './doors/fonts'
import { grammarDoors } from './doors/grammar'
import { importDoors } from './doors/import'
import { libraryDoors } from './doors/library'
import { manuscriptDoors } from './doors/manuscript'
import { registerDoors } from './doors/register'
import { settingsDoors, themeFromOutside } from './doors/settings'
import { sourceDoors } from './doors/sources'
import { spellingDoors } from './doors/spelling'
import { textDoors } from './doors/texts'
import { updateDoors } from './doors/update'
import { windowDoors } from './doors/window'
import { onWords, packages, setHome, spelling } from './language'
import { grammar } from './language/grammar/room'
import { chapterTexts } from './export'
import { armBackup, closeBackup, layHooks, openBackups, openLibrary } from './library'
import { HOME } from './place'
import * as settings from './settings'
import { openShell } from './shell'
import { freshen, speakSystemLanguage, syncGrammar, updater, wayIn } from './wayin'
import { aside, quiet } from './windows/aside'
import { broadcast, useDesktop } from './windows/desktop'
import { beforeEnd } from './windows/flush'
import { groundColour } from './windows/ground'
import { buildMainWindows } from './windows/mainwindows'
import { saveFirst } from './windows/save'
import { watchViews } from './windows/striplayer'

/** Where the program keeps what belongs to no project: settings, the list of projects, typefaces, packages. */
function userData(): string {
  const name = 'Calvenor Writing'
  if (process.env.CALVENOR_DATA) return process.env.CALVENOR_DATA
  if (process.platform === 'win32') return join(process.env.APPDATA ?? homedir(), name)
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support', name)
  return join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), name)
}

const DOORS: Handlers[] = [
  windowDoors, addonDoors, addonHostDoors, registerDoors, textDoors, libraryDoors, manuscriptDoors, fontDoors, importDoors, exportDoors,
  { settings: settingsDoors, steps: stepDoors, spelling: spellingDoors, grammar: grammarDoors, sources: sourceDoors, update: updateDoors, finds: findDoors },
]

/** The start, step by step. Whatever could make the author wait runs behind the first frame of a window. */
export async function start(): Promise<void> {
  const data = userData()
  mkdirSync(data, { recursive: true })
  settings.load(data)
  findAddons(data)

  const shell = await openShell({
    data, quiet: quiet(), title: 'Calvenor Writing', icon: readFileSync(join(HOME, 'assets/icon.png')),
    // Whether the system is dark is known only to the page that is about to stand.
    ground: `light-dark(${groundColour(() => false)}, ${groundColour(() => true)})`, serve,
    place: { ...settings.all().windowSize, maximised: settings.all().windowSize.maximized },
  })
  useDesktop(shell)
  watchViews()
  setHome(data)
  layHooks({ chapterTexts })
  layBehind({ grammar, packages, spelling, updater })
  openLibrary({ data, system: shell.system, address: path => shell.fileAddress(path) })
  onWords(word => broadcast('spelling.onChanged', word))
  openAddons()
  openAddonHost(shell)
  openBackups({
    save: saveFirst,
    done: () => broadcast('backup.onDone'),
    broke: about => broadcast('backup.onBroke', about),
  })
  beforeEnd(closeBackup)
  speakSystemLanguage()

  for (const doors of DOORS) openDoors(doors)
  const missing = closedDoors(DOORS)
  if (missing.length) console.error('No door answers', missing.join(', '))

  freshen()
  settings.watchOutside({ 'settings.json': themeFromOutside, 'addons.json': switchesFromOutside })
  buildMainWindows(!aside() || process.env.CALVENOR_CHOOSER === 'on', () => {
    // Before the first start is answered there is nothing to check with, and a failure would lie over its question.
    if (settings.all().setupDone) syncGrammar()
    armBackup()
    wayIn()
  })
}
