import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { dialogSpec } from '../../common/dialogs'
import { isRow } from '../../common/row'
import * as settings from '../settings'
import { checking } from '../windows/aside'
import { broadcast, desktop } from '../windows/desktop'
import { openDialog } from '../windows/dialogs'
import { backdrop } from '../windows/backdrop'
import { frontWindow } from '../windows/pair'
import { firstLangs, gaps, weightOf } from './languages'
import { catchUp, fetchGrammar, syncGrammar } from './packages'
import { askUpdate } from './update'

/** Where an installer lays a link on the desktop. */
const ON_WINDOWS = process.platform === 'win32'

/** Behind the first frame: the first start's question, or a look for a new version, never both in one start. */
export function wayIn(): void {
  if (process.env.CALVENOR_SETUP === 'off') return
  const road = settings.all().setupDone ? askUpdate() : firstStart()
  road.catch(error => console.error('The way in stumbled:', error))
  catchUp()
}

/** Asks where projects go and whether to check grammar. Closed without an answer, it comes again at the next start. */
async function firstStart(): Promise<void> {
  const over = frontWindow()
  if (!over) return
  await begin(await openDialog(over, dialogSpec('setup', {
    defaultDir: join(desktop().system.folder('documents'), 'Calvenor'),
    shortcut: ON_WINDOWS,
    packs: gaps(firstLangs()).map(tag => ({ tag, weight: weightOf(tag) })),
  }), settings.all().uiScale, backdrop()))
}

/** Writes what the author answered and fetches what that takes. */
export async function begin(answered: unknown): Promise<void> {
  if (!isRow(answered)) return
  const { dir, grammar, shortcut } = answered
  if (typeof dir === 'string' && dir) settings.set('newProjectDir', dir)
  settings.set('grammar', Boolean(grammar))
  settings.set('setupDone', true)
  broadcast('settings.onChanged', settings.all())
  if (!shortcut) await dropShortcut()
  if (grammar) await fetchGrammar(gaps(firstLangs()), true)
  else syncGrammar()
}

/** Takes away the link an installer laid on the desktop; the program itself never makes one. */
async function dropShortcut(): Promise<void> {
  if (!ON_WINDOWS || checking()) return
  const link = join(desktop().system.folder('desktop'), 'Calvenor Writing.lnk')
  if (!existsSync(link)) return
  try {
    await desktop().system.bin(link)
  } catch (error) {
    console.error(`The shortcut stays: ${(error as Error).message}`)
  }
}
