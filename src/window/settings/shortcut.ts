import { comboOf, takenBy, takenLabel } from '../../common/keys'
import { el, keyCaps, keyText, showStrip, t } from '../page'
import { labelOf, type Row } from './row'
import { follow } from './state'
import { commit, effective } from './values'

// A shortcut is recorded in its own field: one click, then the key.

/** Draws a combination as caps; `open` leaves a "+" behind the last, for one that is not finished. */
function capsInto(node: HTMLElement, caps: readonly string[], open = false): void {
  node.replaceChildren(...caps.flatMap((cap, at) => [...(at ? [el('span', 'plus', '+')] : []), el('span', 'cap', cap)]), ...(open ? [el('span', 'plus', '+')] : []))
}

/** A fixed key: to be seen, not to be pressed. */
function lockedKey({ taken }: Row): HTMLElement {
  const box = el('div', 'keyfield locked')
  box.setAttribute('role', 'img')
  box.setAttribute('aria-label', t('set.keys.locked', { label: t(takenLabel(taken!)) }))
  capsInto(box, keyCaps(taken!.key))
  return box
}

const MODIFIERS = [['ctrlKey', 'key.ctrl'], ['altKey', 'key.alt'], ['shiftKey', 'key.shift']] as const

export function keysControl(row: Row): HTMLElement {
  if (row.taken) return lockedKey(row)
  const box = el('div', 'keyfield')
  const shown = box.appendChild(el('span', 'caps'))
  shown.id = `key-${row.id}`
  // Over the caps and not around them, for its own name says what it does.
  const field = box.appendChild(el('button'))
  field.type = 'button'
  field.setAttribute('aria-label', t('set.keys.record', { label: labelOf(row) }))
  field.setAttribute('aria-describedby', shown.id)
  let recording = false

  const draw = () => {
    box.classList.toggle('recording', recording)
    const caps = recording ? [] : keyCaps(String(effective(row)))
    if (caps.length) capsInto(shown, caps)
    else shown.replaceChildren(el('span', 'faint', t(recording ? 'set.keys.recording' : 'set.keys.none')))
  }
  const record = (on: boolean) => {
    recording = on
    draw()
  }
  const settle = (combination: string) => {
    record(false)
    commit(row, combination)
  }

  field.addEventListener('click', () => record(true))
  field.addEventListener('blur', () => { if (recording) record(false) })
  field.addEventListener('keydown', event => {
    if (!recording) return
    // Nothing pressed here may close the window or reach a search field.
    event.preventDefault()
    event.stopPropagation()
    if (event.key === 'Escape') return record(false)
    if (event.key === 'Tab') {
      record(false)
      const fields = [...field.closest('.pane')!.querySelectorAll<HTMLElement>('.keyfield > button')]
      return fields[fields.indexOf(field) + (event.shiftKey ? -1 : 1)]?.focus()
    }
    if (event.key === 'Delete' || event.key === 'Backspace') return settle('')
    const combination = comboOf(event)
    if (!combination) {
      const caps = MODIFIERS.filter(([held]) => event[held]).map(([, name]) => t(name))
      if (caps.length) capsInto(shown, caps, true)
      return
    }
    const taken = takenBy(combination)
    if (taken) return showStrip('set.keys.taken', { combo: keyText(combination), label: t(takenLabel(taken)) })
    settle(combination)
  })
  follow(() => { if (!recording) draw() })
  return box
}
