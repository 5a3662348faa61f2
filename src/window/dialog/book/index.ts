import { BOOK_FACES } from '../../../common/faces'
import { BOOK_WIDTH } from '../../../common/zoom'
import { api, faceOf, loadUserFonts, t } from '../../page'
import { content, dialog, focusLater, title as heading } from '../frame'
import { button, buttons } from '../form'
import { draw, views, watchSteps } from './draw'
import { drawFirst, layFirst, sampleFace } from './first'
import { ask, editing, of, values } from './state'
import { titleField } from './titlefield'
import type { Question } from './values'
import { writing } from './write'
import './book.css'

// The dialog in which a volume is made or edited.

export { formatSaid, sizeLabel, sizeSaid } from './format'
export { infoSign } from './rows'

/** Reads what a volume's page is drawn in, and then builds the dialog. */
export async function renderBook(): Promise<void> {
  await loadUserFonts().catch(() => {})
  document.documentElement.style.setProperty('--face-book', faceOf(dialog.settings.bookFont) ?? BOOK_FACES.merriweather)
  ask(dialog.spec as unknown as Question)
  const [grammar, checks] = await Promise.all([api.grammar.state(), api.checks.entries(), sampleFace()])
  dialog.grammarHere = grammar.has
  dialog.checksHere = checks

  heading.textContent = t(editing ? 'dialog.book.editTitle' : 'dialog.book.title', null, of)
  layWidth()

  const go = button(t(editing ? 'dialog.book.apply' : 'dialog.book.create'), 'primary')
  let free = editing && Boolean(values.title.trim())
  let busy = false
  const paint = () => { go.disabled = busy || !free }
  const title = titleField(on => { free = on; paint() })
  paint()
  go.addEventListener('click', writing(title, go, on => { busy = on; paint() }))
  buttons(go)

  layFirst(title)
  views.first = drawFirst
  watchSteps()
  draw()
  focusLater(title.input)
}

/** The first view is measured at the width its window is about to get, and follows the window from then on. */
function layWidth(): void {
  const body = content.parentElement!
  dialog.width = BOOK_WIDTH
  body.style.width = `${BOOK_WIDTH}px`
  window.addEventListener('resize', () => { body.style.width = '' }, { once: true })
}
