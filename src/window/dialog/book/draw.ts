import { stepsOf } from '../../../common/steps'
import { holdsText, paintAtRest, watchPresses } from '../../page'
import { closeFloating } from '../../page/floating'
import { fitHeight } from '../frame'
import { editing, values, view } from './state'
import type { Values } from './values'

// A view is drawn anew after every change, and the dialog's own undo takes its steps there, so that no row needs to.

/** How each view is drawn, and what the wide one waits for. */
export const views: { first(): void; wide(): void; ready(): Promise<unknown> } = { first() {}, wide() {}, ready: async () => {} }

/**
 * What a step takes back. A picture is copied into the volume the moment it is picked, which the desk can undo; and the
 * name of a new volume stands in a field with a history of its own.
 */
type Kept = Omit<Values, 'cover' | 'texture' | 'title'> & { title?: string }

function keptNow(): Kept {
  const { cover, texture, title, ...rest } = values
  return structuredClone(editing ? { ...rest, title } : rest)
}

let stood: Kept | null = null

export const steps = stepsOf<Kept>(step => {
  const before = keptNow()
  Object.assign(values, structuredClone(step))
  stood = keptNow()
  draw()
  return before
})

/** Takes what has changed since the last call as one step. */
export function note(): void {
  const now = keptNow()
  if (JSON.stringify(now) === JSON.stringify(stood)) return
  if (stood) steps.push(stood)
  stood = now
}

/** Draws the view that stands. The control with the focus keeps it, as far as it is still there. */
export function draw(): void {
  due = false
  note()
  const held = document.activeElement
  const range = held instanceof HTMLInputElement && held.type === 'text' ? [held.selectionStart, held.selectionEnd] : null
  if (view.advanced) views.wide()
  else views.first()
  fitHeight()
  if (!held?.id || held === document.activeElement) return
  const again = document.getElementById(held.id)
  again?.focus({ preventScroll: true })
  if (range && again instanceof HTMLInputElement) again.setSelectionRange(range[0], range[1])
}

let due = false

/**
 * A value has changed. Its view is drawn once the press or the key that changed it is through: leaving a field changes
 * its value too, and what the author leaves it for must still be there when the button is let go.
 */
export function changed(): void {
  note()
  due = true
  setTimeout(() => paintAtRest(() => { if (due) draw() }))
}

/** Lays the listeners of this window: one dialog, one window. */
export function watchSteps(): void {
  watchPresses()
  window.addEventListener('keydown', event => {
    const { key, ctrlKey, altKey, shiftKey, defaultPrevented, target } = event
    const letter = key.toLowerCase()
    // The history of a number's field goes with every draw.
    if (defaultPrevented || !ctrlKey || altKey || (letter !== 'z' && letter !== 'y') || (holdsText(target) && target.inputMode !== 'decimal')) return
    event.preventDefault()
    // An open list shows what is about to change.
    closeFloating()
    note()
    if (letter === 'z' && !shiftKey) steps.undo()
    else steps.redo()
  })
}
