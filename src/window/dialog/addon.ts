import type { AddonOffered, Asked } from '../../common/dialogs'
import { addonMarks, el, markTag, t, verifiedSign } from '../page'
import { answer, buttonRow, content, focusLater, title } from './frame'
import { button, buttons } from './form'
import './addon.css'

/** Who made it and which version it is, with the sign of a verified author. */
export function authorLine(author = '', version = '', verified = false): HTMLElement {
  const line = el('p', 'addonby')
  if (verified) line.append(verifiedSign())
  line.append(el('span', '', t('dialog.addon.by', { author, version })))
  return line
}

/** Shows what an add-on may do before any of its code runs. Everything here is a stranger's text, and is set as text alone. */
export function renderAddon({ offer }: Asked<'addon'>): void {
  const { author, version, description, needs, panel, alien, from, older, here } = offer
  title.textContent = offer.title || t('dialog.addon.unnamed')
  title.after(authorLine(author, version, !alien))
  if (description) content.append(el('p', 'dlg-text', description))
  content.append(el('p', 'dlg-text', from ? t(older ? 'dialog.addon.older' : 'dialog.addon.update', { from, to: version }) : t('dialog.addon.first')), marks(needs, panel))
  if (alien) content.append(el('p', 'fault addonalien', t('dialog.addon.alien')))

  const take = button(t(here ? 'dialog.addon.use' : from && !older ? 'dialog.addon.doUpdate' : 'dialog.addon.install'), 'primary')
  take.addEventListener('click', () => answer(true))
  buttons(take)
  // Enter pressed out of habit lets no stranger in.
  focusLater(buttonRow.lastElementChild as HTMLElement)
}

/** Each mark with the add-on's reason, else the program's own sentence, which is then not said a second time. */
function marks(needs: AddonOffered['needs'], panel: boolean): HTMLElement {
  const list = el('div', 'addonmarks')
  for (const { mark, why, tip } of addonMarks(needs, panel)) {
    list.append(markTag(mark, why ? tip : ''), el('span', why ? '' : 'hint', why || tip))
  }
  return list
}
