/*
 * Builds the dialog in a fixed order: the volume asked for goes into the shared state, what was
 * fetched onto the dialog, then come the standing title field and button and the two drawing
 * functions. The first draw comes after all of these, since it reads them. From then on the
 * listeners laid here lead back to drawing or writing.
 */
import type { BookAsked } from '../../../common/dialogs'
import { api, loadUserFonts, t } from '../../page'
import { dialog, focusLater } from '../frame'
import { button, buttons } from '../form'
import { draw, views, watchSteps } from './draw'
import { drawFirst, followTyped, layFirst, programFace, sampleFace } from './first'
import { ask, editing, values } from './state'
import { drawStage } from './stage'
import { facesReady, volumeFaces } from './stage/faces'
import { titleField } from './titlefield'
import { drawWide } from './wide'
import { followWindow, widen } from './widen'
import { writing } from './write'
import './book.css'

// The dialog in which a volume is made or edited.

export { formatSaid, sizeLabel, sizeSaid } from './format'
export { infoSign } from './rows'

/** Reads what a volume's page is drawn in, and then builds the dialog. */
export async function renderBook(asked: BookAsked): Promise<void> {
  ask(asked)
  // The sample face waits until the user fonts have settled, even when loading them failed. A
  // failed grammar or checks request rejects the call before anything is built.
  const [grammar, checks] = await Promise.all([api.grammar.state(), api.checks.entries(), loadUserFonts().catch(() => {}).then(sampleFace)])
  dialog.grammarHere = grammar.has
  dialog.checksHere = checks
  document.documentElement.style.setProperty('--face-book', programFace())

  const go = button(t(editing ? 'dialog.book.apply' : 'dialog.book.create'), 'primary')
  let free = editing && Boolean(values.title.trim())
  let busy = false
  // The two locks stay apart, so the end of a write cannot open the button while the title field
  // still reports false.
  const paint = () => { go.disabled = busy || !free }
  const title = titleField(on => { free = on; paint() })
  paint()
  go.addEventListener('click', writing(title, go, on => { busy = on; paint() }))
  buttons(go)

  layFirst(title)
  Object.assign(views, { first: drawFirst, wide() { followTyped(); drawWide() }, ready: () => facesReady(volumeFaces()) })
  watchSteps()
  followWindow()
  window.addEventListener('resize', () => drawStage(true))
  widen()
  draw()
  focusLater(title.input)
}
