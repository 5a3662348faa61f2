import { isElement, make } from './elements'

// Names are typed where they stand, as on the program's own tiles.

/** Whether the author is pressing in this very page, and what waits for the end of that. */
let pressing = false
const waiting: (() => void)[] = []
window.addEventListener('pointerdown', () => { pressing = true }, true)
for (const type of ['pointerup', 'pointercancel']) {
  window.addEventListener(type, () => setTimeout(() => {
    pressing = false
    for (const act of waiting.splice(0)) act()
  }), true)
}
/** An add-on that hears a new name draws anew, and what it draws anew between press and release is not clicked. */
const atRest = (act: () => void) => { if (pressing) waiting.push(act); else act() }

interface Asking {
  value?: string
  label?: string | null
  /** What the keyboard goes back to. */
  home?: HTMLElement | null
  /** Hears a name that is not blank. */
  done(name: string): void
  /** Runs when the field has gone, whatever was typed. */
  over?(): void
}

/** Puts a field in an element's place. Enter or leaving it keeps the name, Escape drops it. */
export function askName(place: Element, className: string, { value = '', label, home, done, over }: Asking): HTMLInputElement {
  const field = make('input', className)
  field.type = 'text'
  field.value = value
  field.autocomplete = 'off'
  if (label) field.setAttribute('aria-label', label)
  place.replaceWith(field)
  field.focus()
  field.select()

  let ended = false
  const finish = (keep: boolean, back: boolean) => {
    if (ended) return
    ended = true
    const name = field.value.trim()
    field.replaceWith(place)
    over?.()
    if (back) home?.focus({ preventScroll: true })
    if (keep && name) atRest(() => done(name))
  }
  field.addEventListener('keydown', event => {
    event.stopPropagation()
    // An input method takes Enter and Escape for itself while it composes.
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    finish(event.key === 'Enter', true)
  })
  for (const type of ['click', 'dblclick']) field.addEventListener(type, event => event.stopPropagation())
  field.addEventListener('contextmenu', event => {
    event.preventDefault()
    event.stopPropagation()
  })
  // Who went on into another field goes on typing there, and a page that lost the keyboard to another does not take it back.
  field.addEventListener('blur', ({ relatedTarget }) => finish(true, pressing && !relatedTarget))
  return field
}

/** Renames in place: the field holds the text of the node, and `done` hears the new name. */
export function rename(node: unknown, done: unknown): HTMLInputElement {
  if (!isElement(node)) throw new TypeError('views.rename() wants the node that shows the name')
  if (typeof done !== 'function') throw new TypeError('views.rename() wants a function of the new name')
  const value = node.textContent ?? ''
  const hull = node.closest<HTMLElement>('.vrow, .vcard, .vtile')
  const before = hull && { draggable: hull.draggable, role: hull.role }
  // A mouse that chooses text would carry the hull away, and nothing can be typed in a button.
  if (hull) Object.assign(hull, { draggable: false, role: null })
  return askName(node, 'vrename', {
    value, label: node.getAttribute('aria-label') ?? value, home: hull,
    over: () => { if (hull) Object.assign(hull, before) },
    done: name => { if (name !== value) done(name) },
  })
}
