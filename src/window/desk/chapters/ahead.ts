import { el } from '../../page'
import { deskcol } from '../frame'
import { desk } from '../state'
import { caretBack } from './entering'
import { showing } from './paper'

/**
 * Leads the author into the text of a chapter that is being opened. What they type until it stands, and until `free`, is
 * written into it.
 */
export async function writeIn(chapter: string, free?: Promise<unknown>): Promise<void> {
  const stands = () => desk.view.shownDocId === chapter && !desk.view.readTurn && desk.view.pages.length > 0
  if (stands() && !free) return caretBack()
  const field = el('textarea', 'unseen')
  deskcol.append(field)
  field.focus({ preventScroll: true })
  await free
  for (let last: unknown = null; last !== showing;) await (last = showing)
  const waits = document.activeElement === field
  const lines = field.value.split('\n')
  field.remove()
  // The author has gone on to something else meanwhile, or the chapter could not be read.
  if (!waits || !stands()) return
  caretBack()
  lines.forEach((line, at) => {
    if (at) type('insertParagraph')
    if (line) type('insertText', line)
  })
}

/** As if it were typed now. */
const type = (inputType: string, data?: string) => desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType, data, bubbles: true, cancelable: true }))
