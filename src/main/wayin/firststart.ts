import { existsSync } from 'node:fs'
import { join } from 'node:path'
import * as settings from '../settings'
import { checking } from '../windows/aside'
import { broadcast, desktop } from '../windows/desktop'
import { openDialog } from '../windows/dialogs'
import { groundColour } from '../windows/ground'
import { frontWindow } from '../windows/mainwindows'
import { firstLangs, gaps, weightOf } from './languages'
import { catchUp, fetchGrammar, syncGrammar } from './packages'
import { askUpdate } from './update'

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
  const windows = process.platform === 'win32'
  const langs = firstLangs()
  const answer = await openDialog(over, {
    kind: 'setup',
    defaultDir: join(desktop().system.folder('documents'), 'Calvenor'),
    shortcut: windows,
    packs: langs.map(tag => ({ tag, weight: weightOf(tag) })),
  }, settings.all().uiScale, groundColour()) as { dir?: unknown; grammar?: unknown; shortcut?: unknown } | null
  if (!answer) return

  if (typeof answer.dir === 'string' && answer.dir) settings.set('newProjectDir', answer.dir)
  settings.set('grammar', Boolean(answer.grammar))
  settings.set('setupDone', true)
  broadcast('settings.onChanged', settings.all())
  if (windows && !answer.shortcut) await dropShortcut()
  if (answer.grammar) await fetchGrammar(gaps(langs), true)
  else syncGrammar()
}

/** Takes away the link an installer laid on the desktop; the program itself never makes one. */
async function dropShortcut(): Promise<void> {
  const link = join(desktop().system.folder('desktop'), 'Calvenor Writing.lnk')
  if (checking() || !existsSync(link)) return
  try {
    await desktop().system.bin(link)
  } catch (error) {
    console.error(`The shortcut stays: ${(error as Error).message}`)
  }
}
