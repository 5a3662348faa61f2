import { WINDOWS } from '../../common/keys'
import type { Plain } from '../../common/port'
import { clamp } from '../../common/number'
import { api, el, iconSpan, megabytes, number, t } from '../page'
import { chipsNode, closeFloating, floatingOn, openFloating } from '../page/floating'
import { labelOf, type Row } from './row'
import { keysControl } from './shortcut'
import { follow, run, state } from './state'
import { callOf, commit, effective, valueOf } from './values'

// One control a row type. Each writes at the moment of the change, keeps no copy of the value, and registers how it is
// brought up to date.

export function button(className: string, text?: string): HTMLButtonElement {
  const made = el('button', className, text)
  made.type = 'button'
  return made
}

/** A button that is a sign; its label is also its tooltip. */
export function signButton(icon: string, label: string, className = 'iconbtn'): HTMLButtonElement {
  const made = button(className)
  made.append(iconSpan(icon))
  made.setAttribute('aria-label', label)
  made.dataset.tip = label
  return made
}

const same = (one: Plain, other: Plain) => String(one) === String(other)
const chosen = (row: Row) => row.options?.().find(({ value }) => same(value, effective(row)))

function switchControl(row: Row): HTMLElement {
  const made = button('swx')
  made.setAttribute('role', 'switch')
  made.setAttribute('aria-label', labelOf(row))
  made.append(el('span', 'knob'))
  made.addEventListener('click', () => commit(row, effective(row) !== true))
  follow(() => made.setAttribute('aria-checked', String(effective(row) === true)))
  return made
}

function segmentControl(row: Row): HTMLElement {
  const group = el('div', 'seg')
  group.setAttribute('role', 'radiogroup')
  group.setAttribute('aria-label', labelOf(row))
  const offered = row.options?.() ?? []
  const positions = offered.map(({ value, label }) => {
    const position = button('', label)
    position.setAttribute('role', 'radio')
    position.addEventListener('click', () => commit(row, value))
    return position
  })
  group.append(...positions)
  group.addEventListener('keydown', event => {
    const by = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key]
    const at = positions.indexOf(document.activeElement as HTMLButtonElement)
    if (!by || at < 0) return
    event.preventDefault()
    const next = (at + by + positions.length) % positions.length
    positions[next].focus()
    commit(row, offered[next].value)
  })
  follow(() => {
    const at = offered.findIndex(({ value }) => same(value, effective(row)))
    positions.forEach((position, place) => {
      position.setAttribute('aria-checked', String(place === at))
      position.tabIndex = place === Math.max(at, 0) ? 0 : -1
    })
  })
  return group
}

/** Opens a row's options under a box, or shuts them where this control has them open. */
function openOptions(row: Row, box: Element, anchor: HTMLElement): void {
  if (floatingOn(anchor)) return void closeFloating()
  const { left, bottom, width } = box.getBoundingClientRect()
  const offered = row.options!()
  openFloating({
    x: left, y: bottom + 2, width, anchor,
    items: offered.map(({ value, label, chips }) => ({ id: String(value), label, chips, icon: same(value, effective(row)) ? 'check' : '' })),
    onPick: picked => commit(row, offered.find(({ value }) => String(value) === picked)?.value),
    onClose: () => anchor.setAttribute('aria-expanded', 'false'),
  })
  anchor.setAttribute('aria-expanded', 'true')
}

function opensList(control: HTMLElement): void {
  control.setAttribute('aria-haspopup', 'menu')
  control.setAttribute('aria-expanded', 'false')
}

function selectControl(row: Row): HTMLElement {
  const made = button('select')
  const words = made.appendChild(el('span', 'selected'))
  made.append(iconSpan('expand_more'))
  opensList(made)
  made.addEventListener('click', () => openOptions(row, made, made))
  follow(() => {
    const option = chosen(row)
    const text = option?.label ?? String(effective(row) ?? '')
    words.replaceChildren(...(option?.chips ? [chipsNode(option.chips)] : []), el('span', '', text))
    made.setAttribute('aria-label', `${labelOf(row)}: ${text}`)
  })
  return made
}

function infoControl(row: Row): HTMLElement {
  const made = el('span', 'info')
  follow(() => { made.textContent = String(valueOf(row) ?? '') })
  return made
}

function actionControl(row: Row): HTMLButtonElement {
  const made = button('btn', (WINDOWS && t(`set.${row.id}.action.windows`, null, null, true)) || t(`set.${row.id}.action`))
  made.addEventListener('click', () => void run((async () => row.act?.(made))()))
  return made
}

/**
 * A field whose text is taken when it is left and on Enter; `read` answers the value it means, undefined where that is none.
 * Escape gives an edit up before it closes the window, and a caret in the field is never disturbed. What the author only
 * looked at is not written: another window may have changed it since.
 */
function typedField(row: Row, held: () => string, read: (text: string) => Plain): HTMLInputElement {
  const field = el('input')
  field.autocomplete = 'off'
  field.setAttribute('aria-label', labelOf(row))
  follow(() => { if (document.activeElement !== field) field.value = held() })
  if (row.readOnly) {
    field.readOnly = true
    return field
  }
  let typed = false
  const meant = (): Plain => {
    const value = typed ? read(field.value) : undefined
    return String(value ?? '') === held() ? undefined : value
  }
  const leave = (value?: Plain) => {
    if (value !== undefined) commit(row, value)
    if (typed) api.window.owe(null)
    typed = false
  }
  const take = () => {
    const value = meant()
    if (value === undefined) field.value = held()
    else if (value !== null) field.value = String(value)
    leave(value)
  }
  field.addEventListener('input', () => {
    typed = true
    const value = meant()
    api.window.owe(value === undefined ? null : callOf(row, value))
  })
  field.addEventListener('blur', take)
  field.addEventListener('keydown', event => {
    if (event.isComposing) return
    if (event.key === 'Enter') {
      event.preventDefault()
      take()
    }
    // A number field answers '' for what it cannot read, which is an edit too.
    if (event.key !== 'Escape' || (field.value === held() && !field.validity.badInput)) return
    event.stopPropagation()
    field.value = held()
    leave()
  })
  return field
}

function textControl(row: Row): HTMLInputElement {
  return typedField(row, () => String(valueOf(row) ?? ''), text => text.trim() ? text : row.required ? undefined : row.nullable ? null : text)
}

/** A number held into its bounds, where there are both. */
const fence = (value: number, [low, high]: readonly [number?, number?]) =>
  Number.isFinite(low) && Number.isFinite(high) ? clamp(value, low!, high!) : value

function numberControl(row: Row): HTMLElement {
  const bounds = row.bounds?.() ?? []
  const field = typedField(row, () => String(effective(row) ?? ''), text =>
    text.trim() && Number.isInteger(Number(text)) ? fence(Number(text), bounds as [number?, number?]) : undefined)
  field.type = 'number'
  field.step = '1'
  const [low, high] = bounds
  if (Number.isFinite(low)) field.min = String(low)
  if (Number.isFinite(high)) field.max = String(high)
  if (!row.options) return field

  const box = el('div', 'numberbox')
  const more = signButton('expand_more', t('set.number.pick'))
  opensList(more)
  // A click in the field itself is typing.
  more.addEventListener('click', () => openOptions(row, box, more))
  box.append(field, more)
  return box
}

function pathControl(row: Row): HTMLElement {
  const box = el('div', 'pathbox')
  const field = textControl(row)
  field.classList.add('mono')
  if (row.act) {
    box.append(field, actionControl(row))
    return box
  }
  const pick = signButton('folder_open', t('dialog.pickFolder'))
  pick.addEventListener('click', () => void run((async () => {
    const dir = await api.pickFolder(String(valueOf(row) ?? '') || null)
    if (dir) commit(row, dir)
  })()))
  box.append(field, pick)
  return box
}

// ---- The grammar, fetched where its switch will stand ----

export interface LoadStep { transferred: number; total: number; tag?: string }
/** Hears how far a download has come, while a row that shows it is on screen. */
let heard: ((step: LoadStep) => void) | null = null
export const onLoading = (fn: typeof heard): void => { heard = fn }
export const loading = (step: LoadStep): void => heard?.(step)

/** A bar that says of itself how far it is; the button that began the work gives way to it. */
export function progressBar(label: string): { bar: HTMLElement; show(percent: number, text: string): void } {
  const bar = el('div', 'progress')
  const fill = bar.appendChild(el('i'))
  bar.setAttribute('role', 'progressbar')
  bar.setAttribute('aria-label', label)
  bar.setAttribute('aria-valuemin', '0')
  bar.setAttribute('aria-valuemax', '100')
  bar.tabIndex = -1
  return {
    bar,
    show(percent, text) {
      fill.style.width = `${percent}%`
      bar.setAttribute('aria-valuenow', String(percent))
      bar.setAttribute('aria-valuetext', text)
    },
  }
}

export const percentOf = ({ transferred, total }: LoadStep): number => total ? Math.round(transferred / total * 100) : 0
const loadedText = ({ transferred, total }: LoadStep): string => t('set.grammar.loading', { done: megabytes(transferred), all: megabytes(total) })

function grammarControl(row: Row): HTMLElement {
  const { has, busy, weight } = state.grammar
  if (has) return switchControl(row)
  const box = el('div', 'offer')
  // There is no server to fetch it from.
  if (!weight) return box
  const get = button('btn', t('set.grammar.get', { mb: number(weight) }))
  const { bar, show } = progressBar(labelOf(row))
  const note = el('span', 'hint')
  const measure = (percent: number, text: string) => {
    get.hidden = true
    bar.hidden = note.hidden = false
    show(percent, text)
    note.textContent = text
  }
  const begin = () => measure(0, t('set.grammar.loading', { done: 0, all: number(weight) }))
  bar.hidden = note.hidden = true
  box.append(get, bar, note)
  onLoading(step => measure(percentOf(step), loadedText(step)))
  get.addEventListener('click', () => {
    begin()
    // Else the keyboard would start over at the top of the page.
    bar.focus()
    state.grammar.busy = true
    void run(api.grammar.fetch())
  })
  if (busy) begin()
  return box
}

export const CONTROL: Readonly<Record<Row['type'], (row: Row) => HTMLElement>> = {
  keys: keysControl, switch: switchControl, grammar: grammarControl, segment: segmentControl, select: selectControl,
  info: infoControl, action: actionControl, text: textControl, number: numberControl, path: pathControl,
}
