/*
 * Assembles the tool dialog from parts that share one state. `begin` loads the sets, the parts
 * register painters, and `changed` runs those after each edit. Undo, redo and reset work on that
 * same state, and the apply button answers with the sets as they then stand.
 */
import type { ToolsAsked } from '../../../common/dialogs'
import type { Plain } from '../../../common/port'
import { setRows } from '../../../common/toolbar'
import { BOOK_WIDTH } from '../../../common/zoom'
import { el, t } from '../../page'
import { button, buttons } from '../form'
import { answer, askWidth, content, focusLater, title } from '../frame'
import { undoing } from '../undoing'
import { cards, layCards } from './cards'
import { carryFrom } from './dragging'
import { layPalette } from './palette'
import { begin, changed, fit, layRows, onChange, shown, steps, walk } from './state'
import { layTabs, nameSet } from './tabs'
import './toolset.css'

/** The dialog in which an author arranges the tools. It writes nothing: whoever opened it stores the sets it answers. */
export function renderToolset(asked: ToolsAsked): void {
  begin(asked)
  title.textContent = t('dialog.tools.title')
  askWidth(BOOK_WIDTH)

  const { tabs, panel } = layTabs()
  const { buttons: ways, paint } = undoing(steps, walk)
  onChange(paint)
  const reset = el('button', 'toollink', t('dialog.tools.reset'))
  reset.type = 'button'
  // Only the shown set's rows are replaced, its name stays, and undo can take it back.
  reset.addEventListener('click', () => layRows(setRows(null, shown().id)))
  // They never roll away.
  const grips = el('div', 'setgrips')
  grips.append(...ways, reset)
  const head = el('div', 'sethead')
  head.append(tabs, grips)
  panel.append(...layCards())
  cards.forEach(carryFrom)
  const palette = el('section')
  palette.append(...layPalette())
  content.classList.add('toolset')
  content.append(head, panel, palette)

  const apply = button(t('dialog.tools.apply'), 'primary')
  apply.addEventListener('click', () => answer({ sets: fit.sets } as unknown as Plain))
  buttons(apply)
  // The sets still equal what `begin` recorded, so this pushes no step and only does the first
  // drawing.
  changed()
  // An unknown id leaves `begin` at the first set (-1 becomes 0), hence the comparison before
  // naming.
  if (asked.naming && shown().id === asked.naming && shown().named) setTimeout(nameSet)
  else focusLater(apply)
}
