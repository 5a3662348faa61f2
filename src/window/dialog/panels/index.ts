/*
 * Builds the panel dialog on the shared state. The state is filled from the question first; then
 * the list, the description, the rail and the undo buttons register their painters, and one
 * paintAll draws them. Later changes go through the state, which runs the same painters again.
 */
import type { PanelsAsked } from '../../../common/dialogs'
import { BOOK_WIDTH } from '../../../common/zoom'
import { el, t } from '../../page'
import { button, buttons } from '../form'
import { answer, askWidth, content, focusLater, title } from '../frame'
import { undoing } from '../undoing'
import { group, layList } from './list'
import { layRail } from './rail'
import { begin, onChange, paintAll, reset, row, steps, walk } from './state'
import './panels.css'

/** The dialog in which an author lays the rail of the side column. It writes nothing: whoever opened it stores the answer. */
export function renderPanels(asked: PanelsAsked): void {
  begin(asked)
  title.textContent = t('dialog.panels.title')
  askWidth(BOOK_WIDTH)

  const { buttons: ways, paint } = undoing(steps, walk)
  const back = el('button', 'panelreset', t('dialog.panels.reset'))
  back.type = 'button'
  back.addEventListener('click', reset)
  const head = el('div', 'panelshead')
  // The head takes the title's place while the title still has a parent, and only then takes the
  // title in.
  title.replaceWith(head)
  head.append(title, ...ways, back)

  const left = el('div', 'panelsleft')
  left.append(...layList())
  content.classList.add('panels')
  content.append(left, group('annex', layRail()))
  onChange(paint)

  const apply = button(t('dialog.panels.apply'), 'primary')
  apply.addEventListener('click', () => answer({ panels: [...row] }))
  buttons(apply)
  paintAll()
  focusLater(apply)
}
