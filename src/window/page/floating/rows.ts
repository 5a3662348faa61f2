import { readNumber } from '../../../common/sizes'
import { el, iconSpan } from '../elements'
import type { ChoiceRow, FieldRow, RangeRow } from './items'
import { closeFloating, holdFloating } from './standing'
import { focusStop } from './stops'

// The rows that are no entries: a field to type in, a choice of a few positions, a range to drag. With them a small
// question about a thing needs no dialog.

type Asking = FieldRow | ChoiceRow | RangeRow
/** Hands a row's value to its act. */
type Take = (value: string) => void

/** The row itself with its name and the sentence under it, where the caller gives them. */
function rowHead({ id, off, title, hint }: Asking, kind: string): HTMLElement {
  const row = el('div', `fl-row ${kind}`)
  if (id) row.dataset.row = id
  row.hidden = Boolean(off)
  if (title) row.append(el('div', 'fl-title', title))
  if (hint) row.append(el('div', 'fl-hint', hint))
  return row
}

/** A control named for assistive technology and out of the tab order until the list's tab stop reaches it. */
function ready<Control extends HTMLElement>(control: Control, label?: string): Control {
  control.tabIndex = -1
  if (label) control.setAttribute('aria-label', label)
  return control
}

/** Enter sends what was typed and closes the list; every other way out sends nothing. */
export function floatingField(item: FieldRow, take: Take): HTMLElement {
  const { value = '', placeholder, most, lines = 1, label, onType, preview } = item
  const row = rowHead(item, 'fl-ask')
  row.classList.toggle('wide', lines > 1 || Boolean(preview))
  const field = ready(el(lines > 1 ? 'textarea' : 'input', 'fl-field'), label)
  field.style.setProperty('--lines', String(lines))
  field.value = value
  field.spellcheck = false
  field.autocomplete = 'off'
  if (placeholder) field.placeholder = placeholder
  // The list is as wide as its widest row, and a hint may well be that one.
  if (placeholder && field instanceof HTMLInputElement) field.size = Math.max(field.size, placeholder.length)
  if (most !== undefined) field.maxLength = most
  row.append(field)

  // A tree of its own: no style crosses its border, and the list finds no stop in it.
  const drawing = preview && el('div').attachShadow({ mode: 'open' })
  if (drawing) {
    preview(value, drawing)
    row.appendChild(el('div', 'fl-preview')).append(drawing.host)
  }

  field.addEventListener('input', () => {
    onType?.(field.value)
    if (drawing) preview(field.value, drawing)
  })
  field.addEventListener('keydown', event => {
    if ((event as KeyboardEvent).key !== 'Enter' || (event as KeyboardEvent).isComposing) return
    event.preventDefault()
    event.stopPropagation()
    const typed = field.value.trim()
    if (!typed) return
    closeFloating()
    take(typed)
  })
  return row
}

/** The chosen position shows at once and the list stays, so that the author can try one after another. */
export function floatingChoice(item: ChoiceRow, take: Take): HTMLElement {
  const row = rowHead(item, 'fl-choice')
  row.setAttribute('role', 'group')
  if (item.label) row.setAttribute('aria-label', item.label)
  const groove = row.appendChild(el('div', 'seg'))

  const positions = item.choice.map(({ id, label, text, icon }) => {
    const position = ready(el('button', 'fl-position', text), label)
    position.type = 'button'
    position.setAttribute('role', 'menuitemradio')
    position.setAttribute('aria-checked', String(id === item.value))
    if (text === undefined) position.append(iconSpan(icon ?? ''))
    position.addEventListener('click', () => choose(position, id))
    return position
  })
  groove.append(...positions)

  function choose(chosen: HTMLElement, id: string): void {
    for (const position of positions) position.setAttribute('aria-checked', String(position === chosen))
    focusStop(chosen)
    holdFloating(() => take(id))
    // The action may have repainted the page and taken the focus along.
    if (chosen.isConnected) chosen.focus({ preventScroll: true })
  }

  groove.addEventListener('keydown', event => {
    const by = event.key === 'ArrowLeft' ? -1 : event.key === 'ArrowRight' ? 1 : 0
    const at = positions.indexOf(event.target as HTMLButtonElement)
    if (!by || at < 0) return
    event.preventDefault()
    event.stopPropagation()
    const next = (at + by + positions.length) % positions.length
    choose(positions[next]!, item.choice[next]!.id)
  })
  return row
}

/** One drag is one change at the caller, told when the thumb is let go. What is sent is always the slider's value. */
export function floatingRange(item: RangeRow, take: Take): HTMLElement {
  const { min, max, step = 1, value, unit, title, label, preview } = item
  const row = rowHead(item, 'fl-range')
  const line = row.appendChild(el('div', 'fl-line'))
  const slider = ready(el('input', 'fl-slider'), title ?? label)
  slider.type = 'range'
  Object.assign(slider, { min: String(min), max: String(max), step: String(step), value: String(value) })
  const box = ready(el('input', 'fl-number'), label)
  box.value = String(value)
  box.maxLength = 4
  box.inputMode = 'decimal'
  box.autocomplete = 'off'
  line.append(slider, box)
  if (unit) {
    const sign = line.appendChild(el('span', 'fl-unit', unit))
    sign.setAttribute('aria-hidden', 'true')
  }

  const send = () => holdFloating(() => take(slider.value))
  slider.addEventListener('input', () => {
    box.value = slider.value
    box.removeAttribute('aria-invalid')
    preview?.(slider.valueAsNumber)
  })
  slider.addEventListener('change', send)
  slider.addEventListener('keydown', event => {
    if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') event.stopPropagation()
  })

  box.addEventListener('input', () => box.removeAttribute('aria-invalid'))
  box.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    const typed = box.value.trim()
    if (!typed) return
    const number = readNumber(unit ? typed.replace(unit, '') : typed)
    // What is no number is shown as refused and left to be corrected; the value in force stays.
    if (number === null) return box.setAttribute('aria-invalid', 'true')
    slider.value = String(number)
    box.value = slider.value
    send()
  })
  return row
}
