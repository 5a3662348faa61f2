/*
 * Builds the element of one note from its fields and hangs no listeners on it. A head with buttons
 * always stands; the text and the grip for the width follow only while the note is not folded.
 */
import type { Note } from '../../../common/editor'
import { el, iconSpan, markShown, t } from '../../page'

// One card as it is drawn. What its buttons do is heard on the layer, by `data-does`.

export type Deed = 'fold' | 'tint' | 'eye'

function headButton(does: Deed, icon: string, label: string): HTMLButtonElement {
  // Gives `notefold`, `notetint` and `noteeye`, the classes by which the focus and the colour
  // picker find a button again after the card was redrawn.
  const button = el('button', `note${does}`)
  button.type = 'button'
  button.dataset.does = does
  button.dataset.tip = t(label)
  button.setAttribute('aria-label', t(label))
  button.append(iconSpan(icon))
  return button
}

function noteHead({ title, fold, shut }: Note, tied: boolean): HTMLElement {
  const head = el('div', 'notehead')
  const arrow = headButton('fold', 'expand_more', 'note.fold')
  arrow.setAttribute('aria-expanded', String(!fold))
  const name = el('div', 'notetitle', title)
  name.dataset.hint = t('note.titlehint')
  head.append(arrow, name, headButton('tint', 'palette', 'note.tint'))
  // The eye switches the marker in the text, so a note without a passage gets none.
  if (tied) {
    const eye = headButton('eye', shut ? 'visibility_off' : 'visibility', 'note.eye')
    eye.setAttribute('aria-pressed', String(!shut))
    head.append(eye)
  }
  return head
}

function wideGrip(): HTMLElement {
  const grip = el('div', 'notegrip')
  grip.dataset.tip = t('note.wide', { ctrl: t('key.ctrl'), left: t('key.left'), right: t('key.right') })
  return grip
}

function noteText({ text }: Note): HTMLElement {
  const box = el('div', 'notetext', text)
  if (!text) box.dataset.hint = t('note.placeholder')
  return box
}

/** Draws a note; `tied` says whether a passage of the text carries it. */
export function noteCard(note: Note, tied: boolean): HTMLElement {
  const card = el('div', 'note')
  // Carrying a card and ending a box both focus the card itself, which a plain div would not
  // accept.
  card.tabIndex = 0
  card.dataset.note = note.id
  card.setAttribute('role', 'group')
  card.setAttribute('aria-label', note.title ? `${t('note.field')}: ${note.title}` : t('note.field'))
  if (note.colour) {
    card.classList.add('tinted')
    // The field is missing on a note that is not shut, and `toggle` given undefined would switch
    // the class on.
    card.classList.toggle('shut', note.shut === true)
    card.style.setProperty('--tint', markShown(note.colour))
  }
  card.append(noteHead(note, tied))
  if (note.fold) card.classList.add('fold')
  else card.append(noteText(note), wideGrip())
  return card
}
