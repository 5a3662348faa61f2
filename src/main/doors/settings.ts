import { isAbsolute } from 'node:path'
import type { Doors } from '../../common/bridge'
import { DEFAULTS } from '../../common/settings'
import { categoriesNow } from '../addons/packages'
import { armBackup, backupFits, known, knownBook, listBooks, readProject } from '../library'
import { BUILD } from '../place'
import * as settings from '../settings'
import type { Page } from '../shell/contract'
import { broadcast, windowOf } from '../windows/desktop'
import { specOf } from '../windows/dialogs'
import { backdrop } from '../windows/backdrop'
import { openSettings } from '../windows/settingswindow'
import { syncGrammar } from '../wayin'
import { behind } from './behind'

/**
 * What follows wherever settings moved. It hangs on the move and not on its keys, so that no new setting needs a
 * condition here; only the grammar check is real work, and it follows where its own switch may have moved.
 */
export function settingsMoved(grammar: boolean): void {
  broadcast('settings.onChanged', settings.all())
  if (grammar) syncGrammar()
  armBackup()
  behind.addons.respeak()
}

/** Another program may write a theme into the settings file while this one runs. */
export function themeFromOutside(): void {
  if (!settings.takeTheme()) return
  broadcast('settings.onChanged', settings.all())
  behind.addons.respeak()
}

/** A folder typed without its whole path would lie wherever the program was started from, and be lost with the next start. */
const isNowhere = (folder: unknown): boolean => typeof folder === 'string' && folder !== '' && !isAbsolute(folder)

export const settingsDoors: Doors<Page>['settings'] = {
  all: () => settings.all(),
  defaults: () => DEFAULTS,

  /** The one place where a setting changes on the author's behalf. */
  set(_from, key, value) {
    if (key === 'backupDir' && !backupFits(value)) {
      broadcast('backup.onBroke', { folder: String(value), code: 'inside' })
      return false
    }
    if (key === 'backupDir' && isNowhere(value)) {
      broadcast('backup.onBroke', { folder: String(value) })
      return false
    }
    if (key === 'newProjectDir' && isNowhere(value)) return false
    const before = settings.openPlace().book
    const written = settings.set(key, value)
    if (written) settingsMoved(key === 'grammar')
    // Every way into and out of a volume passes here, also where the disk refused it.
    if (settings.openPlace().book !== before) behind.addons.enteredVolume()
    return written
  },

  reset(_from, keys) {
    if (!settings.reset(keys)) return false
    settingsMoved(true)
    return true
  },

  /** A page names folders and never chooses them: what does not hold up opens the window wherever it was left. */
  async open(from, dir, bookDir, zone, cat) {
    const over = windowOf(from)
    if (!over) return null
    const spec = {
      kind: 'settings',
      dir: known(dir) ? dir : null,
      bookDir: knownBook(bookDir) ? bookDir : null,
      zone: zone === 'project' || zone === 'general' ? zone : null,
      cat: categoriesNow().some(({ id }) => id === cat) ? cat : null,
    }
    return openSettings(over, spec, settings.all().uiScale, backdrop())
  },

  /** Read afresh each time: a cover changed a moment ago carries a new address. */
  context(from) {
    const { dir, bookDir, zone, cat } = (specOf(from) ?? {}) as Record<'dir' | 'bookDir' | 'zone' | 'cat', string | null | undefined>
    const project = dir ? readProject(dir) : null
    const stands = project && !project.broken ? project : null
    return {
      version: BUILD.version,
      updates: behind.updater !== null,
      appDir: settings.folder(),
      project: stands,
      books: stands ? listBooks(stands.dir) : [],
      bookDir: bookDir ?? null,
      backup: {
        every: settings.BACKUP_EVERY, keep: settings.BACKUP_KEEP, keepMin: settings.BACKUP_KEEP_MIN, keepMax: settings.BACKUP_KEEP_MAX, age: settings.BACKUP_AGE,
      },
      zone: zone ?? null,
      cat: cat ?? null,
      categories: categoriesNow(),
    }
  },
}
