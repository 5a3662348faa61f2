import { el, iconSpan, t } from '../../page'
import { changed } from './draw'
import { infoSign } from './rows'
import { of, putRow, rowDefault, rowDeviates, view } from './state'

// The cards of the first view and their rows.

/**
 * A row: what it is called, and its control beside it, or under it where `stacked`. The control goes by the row's word
 * and by what it holds.
 */
export function brow(label: string, control: HTMLElement, stacked = false): HTMLElement {
  const row = el('div', stacked ? 'row brow stacked' : 'row brow')
  const name = row.appendChild(el('div', 'browname'))
  const input = control.matches('input, button') ? control : control.querySelector<HTMLElement>('input, .btn')
  const word = name.appendChild(input ? el('label', '', label) : el('span', '', label))
  if (word instanceof HTMLLabelElement) word.htmlFor = input!.id
  row.append(control)
  const named = input instanceof HTMLButtonElement ? input : input ? null : control
  if (named) {
    word.id = `book-word-${named.id || named.dataset.row}`
    named.setAttribute('aria-labelledby', named.id ? `${word.id} ${named.id}` : word.id)
  }
  return row
}

/** Lays a sentence on a row: as a sign beside its word, and as the description of its control. */
export function explained(row: HTMLElement, control: HTMLElement, key: string, hint: string): HTMLElement {
  row.querySelector('.browname')!.append(infoSign(hint))
  const said = row.appendChild(el('span', 'unseen', hint))
  said.id = `${view.advanced ? 'ts' : 'book'}-said-${key}`
  control.setAttribute('aria-describedby', [control.getAttribute('aria-describedby'), said.id].filter(Boolean).join(' '))
  return row
}

/** Adds a row that can be set back to a card. */
export type SetRow = (key: string, label: string, control: HTMLElement, stacked?: boolean) => HTMLElement

export function setBack(keys: readonly string[]): void {
  for (const key of keys) putRow(key, rowDefault(key))
  changed()
}

/** What can take the focus in a row beside its mark: where the mark has gone, the keyboard goes on there. */
export const focusIn = (place: HTMLElement) =>
  place.querySelector<HTMLElement>('[aria-pressed=true], .select, input')?.focus({ preventScroll: true })

/** The dot before a row that deviates, whoever made it so, and the way back. Hidden it keeps its room. */
export const frontMark = (key: string, said: string): HTMLButtonElement => resetMark(key, said, rowDeviates(key), () => setBack([key]))

export function resetMark(key: string, said: string, deviates: boolean, reset: () => void): HTMLButtonElement {
  const mark = el('button', 'frontmark')
  mark.type = 'button'
  mark.id = `ts-mark-${key}`
  const label = mark.dataset.tip = t('set.reset.one', { label: said })
  mark.setAttribute('aria-label', label)
  mark.classList.toggle('unset', !deviates)
  mark.append(iconSpan('restart_alt'))
  mark.addEventListener('click', () => {
    focusIn(mark.closest<HTMLElement>('.brow')!)
    reset()
  })
  return mark
}

/** A card of rows under its name, with the way back for all of them at once. */
export function setCard(headKey: string, optional: boolean, fill: (setRow: SetRow, card: HTMLElement) => void): HTMLElement {
  const group = el('section', 'bookgroup')
  const head = group.appendChild(el('div', 'bookhead'))
  const title = head.appendChild(el('h2', '', t(headKey, null, of)))
  title.id = 'book-set'
  group.setAttribute('aria-labelledby', title.id)
  if (optional) head.append(el('span', 'bookoptional', t('dialog.book.optional')))
  const card = group.appendChild(el('div', 'card'))
  const keys: string[] = []
  fill((key, label, control, stacked) => {
    keys.push(key)
    const row = card.appendChild(brow(label, control, stacked))
    row.firstElementChild!.prepend(frontMark(key, label))
    return row
  }, card)

  const reset = head.appendChild(el('button', 'groupreset', t('set.groupReset')))
  reset.type = 'button'
  reset.id = 'book-set-reset'
  reset.setAttribute('aria-labelledby', `${title.id} ${reset.id}`)
  reset.classList.toggle('unset', !keys.some(rowDeviates))
  reset.addEventListener('click', () => {
    focusIn(card)
    setBack(keys)
  })
  return group
}
