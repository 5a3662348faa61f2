import { api, holdTileMarks, loadTexts, loadUserFonts, run, setCommands, setKeys } from '../page'
import { takeUsable } from './follow'
import { setRailFrom } from './rail'
import { rooms } from './rooms'
import { settings, state, takeSettings } from './state'
import { lastOpen, reload, stepIn, stepUp } from './views'

/** Brings the author back to where the last run ended. A cover hides the views on the way there. */
export async function start(): Promise<void> {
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
  document.body.classList.remove('starting')
  api.window.placed(Boolean(state.project))
  if (!state.project) api.library.switch()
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
