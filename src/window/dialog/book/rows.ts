import { el, iconSpan, number, t } from '../../page'

// The controls of a row. Each shows what it is given and hands every accepted change to its writer at once.

/** The sign beside a label that explains the row. Whoever places it gives the control the same sentence as description. */
export function infoSign(said: string): HTMLElement {
  const sign = el('span', 'ihint')
  sign.dataset.tip = said
  sign.setAttribute('aria-hidden', 'true')
  sign.append(iconSpan('info'))
  return sign
}

export interface NumberRow { min?: number; max?: number; step?: number; unit?: string }

/** A typed number with one decimal sign, a comma or a point; null for any other text. */
function readTyped(text: string): number | null {
  const plain = text.trim().replaceAll(',', '.')
  return /^-?\d+(\.\d+)?$/.test(plain) ? Number(plain) : null
}

interface NumberControl {
  box: HTMLElement
  input: HTMLInputElement
  /** Shows another value, that somebody else has set. */
  show(value: number, deviates: boolean): void
}

/** A number to type or to step through. `digits` is how many decimals it keeps. */
export function advNumber(key: string, row: NumberRow, now: number, deviates: boolean, put: (value: number) => void, digits = 2): NumberControl {
  const { min = -Infinity, max = Infinity, step = 1, unit } = row
  const box = el('span', deviates ? 'field numberbox' : 'field numberbox untouched')
  const input = box.appendChild(el('input'))
  input.type = 'text'
  input.id = `ts-${key}`
  input.inputMode = 'decimal'
  input.autocomplete = 'off'
  // No grouping, so that the text reads back as the very number.
  let shown = ''
  const show = (value: number) => {
    now = value
    shown = number(value, { useGrouping: false, maximumFractionDigits: digits })
    if (input.value !== shown) input.value = shown
  }
  show(now)

  const take = (value: number) => {
    const scale = 10 ** digits
    show(Math.min(max, Math.max(min, Math.round(value * scale) / scale)))
    put(now)
  }
  const takeTyped = () => {
    // What is shown may be rounded: untouched it means the value itself.
    if (input.value === shown) return
    const typed = readTyped(input.value)
    if (typed === null) input.value = shown
    else take(typed)
  }
  const move = (by: number) => take((input.value === shown ? now : readTyped(input.value) ?? now) + by * step)

  input.addEventListener('change', takeTyped)
  input.addEventListener('keydown', event => {
    // What is being typed has the field's own history; the dialog's begins where the number is taken.
    if (event.ctrlKey && /^[zy]$/i.test(event.key) && input.value !== shown) return event.stopPropagation()
    const way = event.key === 'ArrowUp' ? 1 : event.key === 'ArrowDown' ? -1 : 0
    if (event.isComposing || (!way && event.key !== 'Enter')) return
    event.preventDefault()
    if (way) move(event.shiftKey ? 10 * way : way)
    else takeTyped()
  })

  if (unit) {
    const word = t(`unit.${unit}`)
    if (word) box.append(el('span', 'numberunit', word))
  }
  const arrows = box.appendChild(el('span', 'numbersteps'))
  arrows.setAttribute('aria-hidden', 'true')
  // A press on an arrow leaves the focus, and with it what is typed, where it is.
  arrows.addEventListener('mousedown', event => event.preventDefault())
  for (const [icon, way] of [['keyboard_arrow_up', 1], ['keyboard_arrow_down', -1]] as const) {
    const arrow = arrows.appendChild(el('button'))
    arrow.type = 'button'
    arrow.tabIndex = -1
    arrow.append(iconSpan(icon))
    arrow.addEventListener('click', () => move(way))
  }
  return {
    box, input,
    show(value, deviates) {
      if (value !== now) show(value)
      box.classList.toggle('untouched', !deviates)
    },
  }
}

/** A switch; the whole track takes the press. */
export function advSwitch(key: string, on: unknown, put: (on: boolean) => void): { box: HTMLElement; input: HTMLInputElement } {
  const box = el('label', 'switchbox')
  const input = box.appendChild(el('input', 'unseen'))
  input.type = 'checkbox'
  input.id = `ts-${key}`
  input.checked = Boolean(on)
  input.addEventListener('change', () => put(input.checked))
  box.appendChild(el('span', 'swx')).append(el('span', 'knob'))
  return { box, input }
}
