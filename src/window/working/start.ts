import { api, holdTileMarks, loadTexts, loadUserFonts, run, setCommands, setKeys } from '../page'
import { takeUsable } from './follow'
import { setRailFrom } from './rail'
import { rooms } from './rooms'
import { settings, state, takeSettings } from './state'
import { lastOpen, reload, stepIn, stepUp } from './views'

/** Brings the author back to where the last run ended. A cover hides the views on the way there. */
export async function start(): Promise<void> {
  // A question on the way there, of an order that does not read for one, is answered only where it is seen.
  api.window.onVeil(on => { if (on && state.project) stand() })
  try {
    takeSettings(await api.settings.all())
    setKeys(settings.keys)
    setCommands(await api.keys.commands())
    await loadTexts(settings.lang, api.texts)
    // Before any pour: text in a face the page does not know yet would break in the wrong places.
    await loadUserFonts()
    await takeUsable()
    await reload()
    void run('The rail', setRailFrom())
    void holdTileMarks(() => rooms.shelf.paint())
    await comeBack()
  } catch (fault) {
    console.error('Startup failed:', fault)
  }
  stand()
  if (!state.project) api.library.switch()
}

let stands = false
/** The views are uncovered, and the window may come up. */
function stand(): void {
  if (stands) return
  stands = true
  document.body.classList.remove('starting')
  api.window.placed(Boolean(state.project))
}

/** What no longer answers is not opened, and the place above it stands. */
async function comeBack(): Promise<void> {
  // Every step below writes it anew.
  const above = settings.lastView
  lastOpen.books = settings.lastPlace.project ?? null
  lastOpen.manuscript = settings.lastPlace.book ?? null
  await stepIn('books')
  await stepIn('manuscript')
  await stepUp(above)
}
