/*
 * Starts the main process by joining modules that otherwise stand apart. `openHouse` hands the
 * data folder and the shell to the modules that need them, then registers the callbacks through
 * which spelling and backups reach the windows. Next it opens the handlers gathered in `DOORS`,
 * and only then has the main windows built. The remaining work sits in the callback given to
 * `buildMainWindows`, so the order of the calls is part of what this code does.
 */
import { addonDoors, findAddons, openAddons, switchesFromOutside } from './doors/addons'
import { addonHostDoors, addons, openAddonHost } from './doors/addonhost'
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
import { grammar } from './language/grammar/later'
import { chapterTexts } from './export'
import { armBackup, closeBackup, layHooks, openBackups, openLibrary, recallTyped } from './library'
import { clearAtRest } from './resting'
import * as settings from './settings'
import type { Shell } from './shell'
import { freshen, speakSystemLanguage, syncGrammar, updater, wayIn } from './wayin'
import { aside } from './windows/aside'
import { broadcast, useDesktop } from './windows/desktop'
import { beforeEnd } from './windows/flush'
import { buildMainWindows } from './windows/mainwindows'
import { saveFirst } from './windows/save'
import { watchViews } from './windows/striplayer'

export { findAddons } from './doors/addons'
export { serve } from './doors/addonhost'

/**
 * Entries on the first line are passed as they are, while those in the last record are put under
 * the key they answer to. A new set of handlers has to be listed here, since both the opening and
 * the check for gaps go through this list.
 */
const DOORS: Handlers[] = [
  windowDoors, addonDoors, addonHostDoors, registerDoors, textDoors, libraryDoors, manuscriptDoors, fontDoors, importDoors, exportDoors,
  { settings: settingsDoors, steps: stepDoors, spelling: spellingDoors, grammar: grammarDoors, sources: sourceDoors, update: updateDoors, finds: findDoors },
]

/** Opens every room of the program in the shell. Whatever could make the author wait runs behind the first frame of a window. */
export function openHouse(data: string, shell: Shell): void {
  findAddons(data)
  useDesktop(shell)
  watchViews()
  setHome(data)
  layHooks({ chapterTexts })
  layBehind({ addons, grammar, packages, spelling, updater })
  // The arrow keeps `fileAddress` a call on `shell`, so its `this` holds.
  openLibrary({ data, system: shell.system, address: path => shell.fileAddress(path) })
  recallTyped()
  onWords(word => broadcast('spelling.onChanged', word))
  openAddons()
  openAddonHost(shell)
  // This only hands over callbacks; `armBackup` follows later, in the callback of
  // `buildMainWindows`.
  openBackups({
    save: saveFirst,
    done: () => broadcast('backup.onDone'),
    broke: about => broadcast('backup.onBroke', about),
  })
  beforeEnd(closeBackup)
  speakSystemLanguage()

  // Before the windows are built, so that a page finds its handlers in place.
  for (const doors of DOORS) openDoors(doors)
  // A gap is only logged, and the start goes on.
  const missing = closedDoors(DOORS)
  if (missing.length) console.error('No door answers', missing.join(', '))

  freshen()
  settings.watchOutside({ 'settings.json': themeFromOutside, 'addons.json': switchesFromOutside })
  // The first argument is false only where `aside()` is truthy and the variable is anything but
  // exactly `on`.
  buildMainWindows(!aside() || process.env.CALVENOR_CHOOSER === 'on', () => {
    // Before the first start is answered there is nothing to check with, and a failure would lie over its question.
    if (settings.all().setupDone) syncGrammar()
    // From here on the steps run whether or not the setup is done.
    armBackup()
    wayIn()
    clearAtRest()
  })
}
