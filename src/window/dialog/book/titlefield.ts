import { checkTitle } from '../../../common/names'
import { el, t } from '../../page'
import { setsMarks } from '../../page/marks'
import { nameField, type Fault } from '../namefield'
import { note } from './draw'
import { editing, of, question, typingNow, values } from './state'

/** The field of the volume's title, with the line under it that says what is wrong. */
export interface TitleField {
  row: HTMLElement
  input: HTMLInputElement
  line: HTMLElement
  /** The check before anything is written: true when the title may be, else its fault is told. */
  submit(): Promise<boolean>
  fail(fault: Fault): void
}

/** A title stands over the book in print, and is typed as its text is. */
const printed = (input: HTMLInputElement) => setsMarks(input, () => ({ quotes: typingNow('quotes'), dash: typingNow('dash'), lang: values.languages[0] }))

/** `onState` hears whether there is anything to confirm. A new volume's title is its folder's name as well. */
export function titleField(onState: (free: boolean) => void): TitleField {
  if (editing) return titleOf(onState)
  const name = nameField({ labelKey: 'dialog.book.name', parentOf: () => question.booksDir, onState, of })
  name.box.remove()
  name.input.addEventListener('input', () => { values.title = name.input.value })
  printed(name.input)
  void name.validate()
  return name
}

/** The title of a volume that stands: its folder keeps its name, so the title may be any line. */
function titleOf(onState: (free: boolean) => void): TitleField {
  const row = el('div', 'inputrow')
  const input = row.appendChild(typed('f-name', 'title'))
  const line = el('div', 'fault')
  line.id = 'f-name-fault'
  line.setAttribute('aria-live', 'polite')
  input.setAttribute('aria-describedby', line.id)
  let scolded = false

  function show(fault: Fault | null): void {
    scolded &&= Boolean(fault)
    const text = scolded && fault && !fault.quiet ? t(`name.${fault.code}`, { char: fault.char ?? '', message: fault.message ?? '' }) : ''
    line.textContent = text
    if (text) input.setAttribute('aria-invalid', 'true')
    else input.removeAttribute('aria-invalid')
  }

  input.addEventListener('input', () => {
    onState(Boolean(values.title.trim()))
    show(checkTitle(values.title.trim()))
  })
  const fail = (fault: Fault | null) => { scolded = true; show(fault) }
  return {
    row, input, line, fail,
    async submit() {
      const fault = checkTitle(values.title.trim())
      fail(fault)
      return !fault
    },
  }
}

/** A line of text that writes one of the values at every keystroke; what was typed is one step once it is left. */
export function typed(id: string, key: 'title' | 'subtitle', most?: number): HTMLInputElement {
  const input = el('input')
  input.type = 'text'
  input.id = id
  input.autocomplete = 'off'
  input.value = values[key]
  if (most) input.maxLength = most
  input.addEventListener('input', () => { values[key] = input.value })
  input.addEventListener('change', note)
  printed(input)
  return input
}
