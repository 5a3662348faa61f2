import type { VolumeKind } from '../../common/records'
import { api, el, iconSpan, run, t } from '../page'
import { answer, buttonRow, content, dialog, title } from './frame'

// The pieces the kinds of dialog are built from.

/** A button of the dialog's own look; `primary` is for the one that confirms. */
export function button(text: string, look: 'primary' | 'danger' | '' = ''): HTMLButtonElement {
  const made = el('button', `btn ${look}`.trim(), text)
  made.type = 'button'
  return made
}

/** Lays the confirming button, which Enter presses from now on, and Cancel beside it. */
export function buttons(confirm: HTMLButtonElement): void {
  dialog.confirmButton = confirm
  const cancel = button(t('dialog.cancel'))
  cancel.addEventListener('click', () => answer())
  buttonRow.append(confirm, cancel)
}

/** Lays a lone confirming button, for what can only be taken note of. */
export function onlyButton(confirm: HTMLButtonElement): void {
  dialog.confirmButton = confirm
  buttonRow.append(confirm)
}

export interface Segment { label: string; on: boolean; pick(): void }

/** A choice whose few answers all stand in sight. A pick changes no look: the caller draws again. */
export function segment(options: readonly Segment[]): HTMLElement {
  const row = el('div', 'seg')
  for (const { label, on, pick } of options) {
    const one = row.appendChild(el('button', '', label))
    one.type = 'button'
    one.setAttribute('aria-pressed', String(on))
    one.addEventListener('click', pick)
  }
  return row
}

export interface Field { box: HTMLElement; row: HTMLElement; input: HTMLInputElement; label: HTMLLabelElement }

/** A labelled line of text, laid into the content at once; `row` has room for a button beside it. */
export function field(key: string, labelKey: string, { value = '', mono = false, of }: { value?: string; mono?: boolean; of?: VolumeKind | null } = {}): Field {
  const box = el('div', 'fieldrow')
  const label = el('label', 'fieldname', t(labelKey, null, of))
  const row = el('div', 'inputrow')
  const input = el('input', mono ? 'mono' : '')
  input.type = 'text'
  input.id = label.htmlFor = `f-${key}`
  input.autocomplete = 'off'
  input.value = value
  row.append(input)
  box.append(label, row)
  content.append(box)
  return { box, row, input, label }
}

/** Picks a folder with the system's dialog, which starts in the one that holds now. */
export function folderBrowseButton(current: () => string, onPick: (folder: string) => void): HTMLButtonElement {
  const browse = el('button', 'iconbtn')
  browse.type = 'button'
  browse.setAttribute('aria-label', t('dialog.pickFolder'))
  browse.dataset.tip = t('dialog.pickFolder')
  browse.append(iconSpan('folder_open'))
  browse.addEventListener('click', () => void run('Picking a folder', (async () => {
    const folder = await api.pickFolder(current())
    if (folder) onPick(folder)
  })()))
  return browse
}

/** A tick that says what else happens, laid into the content; it takes the warning colour while it is set. */
export function checkbox(text: string, onChange: () => void): HTMLInputElement {
  const row = content.appendChild(el('label', 'tickrow dlg-check'))
  const tick = row.appendChild(el('input'))
  tick.type = 'checkbox'
  row.append(el('span', '', text))
  tick.addEventListener('change', onChange)
  return tick
}

/** The heading and the confirming button warn while files of the author's would go. */
export function atStake(on: boolean, confirm: HTMLButtonElement): void {
  title.classList.toggle('danger', on)
  confirm.classList.toggle('danger', on)
  confirm.classList.toggle('primary', !on)
}

/** A control under its name. */
export function labelled(key: string, control: HTMLElement, of?: VolumeKind): HTMLElement {
  const box = el('div', 'fieldrow')
  const name = box.appendChild(el('span', 'fieldname', t(key, null, of)))
  name.id = `name-${key}`
  if (control.matches('button')) control.setAttribute('aria-label', `${name.textContent}: ${control.firstElementChild!.textContent}`)
  else {
    control.setAttribute('role', 'group')
    control.setAttribute('aria-labelledby', name.id)
    ;[...control.querySelectorAll('button')].forEach((one, at) => { one.id ||= `${name.id}-${at}` })
  }
  box.append(control)
  return box
}

/** A sentence that only explains. */
export function info(text: string): HTMLElement {
  const line = el('p', 'said hint')
  line.append(iconSpan('info'), el('span', '', text))
  return line
}

export function tickBox(id: string, on: boolean, change: (on: boolean) => void): HTMLInputElement {
  const box = el('input')
  box.type = 'checkbox'
  box.id = id
  box.checked = on
  box.addEventListener('change', () => change(box.checked))
  return box
}

export function tickRow(id: string, text: string, on: boolean, change: (on: boolean) => void): HTMLElement {
  const row = el('label', 'tickrow')
  row.append(tickBox(id, on, change), el('span', '', text))
  return row
}
