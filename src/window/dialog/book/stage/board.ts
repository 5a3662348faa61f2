/*
 * Builds a board with one row for each typing key and one for each check that applies, all read
 * from the current values and the dialog's settings. Rows that are off stay on the board and carry
 * their state in a data attribute. Nothing here updates a finished board, so a change needs a new
 * one.
 */
import { typesetFace } from '../../../../common/typeset'
import { checkNow, checkRows, TYPING_KEYS } from '../../../../common/volume'
import { el, faceOf, t } from '../../../page'
import { dialog } from '../../frame'
import { typingNow, values } from '../state'

// What one types beside what stands there afterwards: no page could show it.

export function typingBoard(): HTMLElement {
  const board = el('div', 'typingboard')
  const face = faceOf(typesetFace(values.typeset, dialog.settings.bookFont))
  if (face) board.style.fontFamily = face
  for (const key of TYPING_KEYS) {
    const on = typingNow(key)
    const row = board.appendChild(el('div', 'typedrow'))
    row.dataset.on = String(on)
    row.append(el('span', 'typed', t(`set.${key}.typed`)), el('span', 'typedarrow', '→'), made(key, on))
  }
  const checks = board.appendChild(el('div', 'markedrows'))
  for (const key of checkRows(dialog.settings, dialog.grammarHere)) {
    // The text carries its marked part between bars: "a|b|c" marks b. Without bars the whole text
    // stands unmarked before an empty mark.
    const [before, marked = '', after = ''] = t(`set.${key}.marked`).split('|')
    const row = checks.appendChild(el('p', 'markedrow'))
    row.dataset.on = String(checkNow(key, null, values, dialog.settings))
    row.append(before, el('span', `marked ${key}`, marked), after)
  }
  return board
}

/** What the typed signs become. */
function made(key: string, on: boolean): HTMLElement {
  // Switched off, the typed signs stand unchanged on both sides of the arrow.
  if (!on) return el('span', 'typed', t(`set.${key}.typed`))
  if (key === 'rule') return el('span', 'madehair')
  const line = el('span', 'made', t(`set.${key}.made`))
  if (key === 'bullets' || key === 'numbers') line.dataset.mark = key === 'bullets' ? '•' : '1.'
  return line
}
