import type { Asked } from '../../common/dialogs'
import { el, t } from '../page'
import { answer, content, fitHeight, focusLater, title } from './frame'
import { atStake, button, buttons, checkbox } from './form'

/** Before a project leaves the library, with the choice of sending its folder to the recycle bin as well. */
export function renderRemove({ name, dir, broken }: Asked<'remove'>): void {
  title.textContent = t('dialog.remove.title')
  const sentence = content.appendChild(el('p', 'dlg-text'))
  const remove = button(t('dialog.remove.confirm'))
  // What cannot be found cannot be moved to the bin.
  const bin = broken ? null : checkbox(t('dialog.remove.check'), () => { paint(); fitHeight() })
  const folder = bin && content.appendChild(el('p', 'dlg-path mono', dir))

  function paint(): void {
    const armed = Boolean(bin?.checked)
    sentence.textContent = t(armed ? 'dialog.remove.bodyArmed' : 'dialog.remove.body', { name })
    if (folder) folder.hidden = !armed
    atStake(armed, remove)
  }

  remove.addEventListener('click', () => answer({ toTrash: Boolean(bin?.checked) }))
  buttons(remove)
  paint()
  focusLater(remove)
}
