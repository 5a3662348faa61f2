import type { AddonDialogAsked } from '../../common/dialogs'
import { api, el, watchOver } from '../page'
import { button } from './form'
import { buttonRow, content, dialog } from './frame'
import './addondialog.css'

/**
 * The frame of an add-on's own dialog: every word in it is the add-on's, and the empty place in its middle is where the
 * add-on's surface goes. A button is the add-on's affair, too; the frame itself only closes.
 */
export function renderAddonDialog({ title, note, buttons, size }: AddonDialogAsked): void {
  const { body } = document
  body.classList.add('addondialog')
  body.style.width = `${size.width}px`
  body.style.height = `${size.height}px`
  dialog.width = size.width

  const bar = document.querySelector('.titlebar')!
  const words = el('div', 'words')
  words.append(el('h1', 'named', title), ...note === null ? [] : [el('p', 'note', note)])
  bar.prepend(words)

  for (const { id, label, primary } of buttons) {
    const one = button(label, primary ? 'primary' : '')
    one.addEventListener('click', () => {
      api.dialog.press(id).catch((fault: Error) => console.error('the add-on was not told about the press:', fault.message))
    })
    buttonRow.append(one)
  }
  watchOver()
  const { x, y, width, height } = content.getBoundingClientRect()
  api.dialog.hole({ x, y, width, height }).catch((fault: Error) => console.error('the add-on surface did not come into its dialog:', fault.message))
}
