import { checkName } from '../../common/names'
import type { VolumeKind } from '../../common/records'
import { api, el, t } from '../page'
import { field, type Field } from './form'
import { faultLine, fitHeight } from './frame'

/** Why a name or a write is refused; `name.<code>` says so, unless it is quiet. */
export interface Fault { code: string; char?: string; message?: string; quiet?: true }

export interface NameField extends Field {
  line: HTMLElement
  /** Checks the name that stands. False when a newer check has overtaken this one. */
  validate(): Promise<boolean>
  /** The check before anything is written: true when the name may be, else its fault is told. */
  submit(): Promise<boolean>
  /** Tells a fault that only came on writing. */
  fail(fault: Fault): void
}

const wording = ({ code, char = '', message = '' }: Fault) => t(`name.${code}`, { char, message })

/**
 * A name that becomes a folder. Nothing is said while the author first types; a fault is told when the confirming
 * button is pressed, and from then on at every keystroke until the name is right. `parentOf` is the folder it would
 * stand in; `onState` hears at each check whether the button may be pressed.
 */
export function nameField({ labelKey, parentOf, onState, of }: {
  labelKey: string; parentOf(): string | null | undefined; onState(free: boolean): void; of?: VolumeKind | null
}): NameField {
  const pieces = field('name', labelKey, { of })
  const { box, input } = pieces
  const line = box.appendChild(el('div', 'fault'))
  line.id = `${input.id}-fault`
  line.setAttribute('aria-live', 'polite')
  input.setAttribute('aria-describedby', line.id)

  let fault: Fault | null = { code: 'empty', quiet: true }
  let scolded = false
  let turn = 0

  function show(): void {
    const text = scolded && fault && !fault.quiet ? wording(fault) : ''
    line.textContent = text
    if (text) input.setAttribute('aria-invalid', 'true')
    else input.removeAttribute('aria-invalid')
  }

  async function validate(): Promise<boolean> {
    const mine = ++turn
    const parent = parentOf()
    let found: Fault | null = checkName(input.value, { parent })
    // A wrong name leaves the button free: pressing it is where the fault is told. So it need not wait for the disk.
    onState(Boolean(parent) && !found?.quiet)
    if (!found && parent) {
      // A question that fails refuses nothing: the write asks again.
      const there = await api.library.exists(parent, input.value).catch(() => false)
      if (mine !== turn) return false
      if (there) found = { code: 'exists' }
    }
    fault = found
    if (!fault) scolded = false
    show()
    return true
  }

  async function submit(): Promise<boolean> {
    while (!await validate()) { /* a keystroke came in between, so the question starts afresh */ }
    scolded = Boolean(fault)
    show()
    return !fault
  }

  function fail(failure: Fault): void {
    scolded = true
    fault = failure
    show()
  }

  input.addEventListener('input', () => void validate())
  return { ...pieces, line, validate, submit, fail }
}

/**
 * Tells the failure of a write and gives the confirming button back. A folder that appeared since the check is told
 * where the name is, anything else above the buttons.
 */
export function writeFailed(error: Fault, name: NameField | null, create: HTMLButtonElement): void {
  if (error.code === 'exists' && name) {
    name.fail(error)
    name.input.focus()
  } else {
    faultLine.textContent = wording(error)
    faultLine.hidden = false
  }
  create.disabled = false
  // Switched off, the button has lost the focus it may have had.
  if (document.activeElement === document.body) create.focus()
  fitHeight()
}
