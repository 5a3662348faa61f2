// The places of a list the arrows walk over. One of them has a place in the tab order, so Tab leaves the list at once.

const TYPED = 'input:not([type=range]), textarea'
const PICK_ANY = `.fl-entry, .fl-position, input, textarea`
const PICKABLE = `.fl-entry, .fl-position[aria-checked=true], input, textarea`

/** The stops of a box from top to bottom, without those in hidden rows. */
export const stopsOf = (box: Element): HTMLElement[] =>
  [...box.querySelectorAll<HTMLElement>(PICKABLE)].filter(stop => !stop.closest('[hidden]'))

/** Whether the keys belong to a text being typed here. */
export const isTyped = (target: EventTarget | null): target is HTMLInputElement | HTMLTextAreaElement =>
  target instanceof Element && target.matches(TYPED)

/** Gives the tab stop of its box to one stop, or to none. */
export function layStop(box: Element, stop?: HTMLElement): void {
  for (const any of box.querySelectorAll<HTMLElement>(PICK_ANY)) any.tabIndex = -1
  if (stop) stop.tabIndex = 0
}

export function focusStop(stop: HTMLElement): void {
  layStop(stop.closest('.floating')!, stop)
  stop.focus()
}

/** Puts the focus on a stop of a box; a box without stops takes it itself, so that Escape still reaches it. */
export function focusFloating(box: HTMLElement, index: number): void {
  const stop = stopsOf(box)[index]
  if (stop) return focusStop(stop)
  box.tabIndex = -1
  box.focus({ preventScroll: true })
}

/** Walks from the focused stop, around both ends; without one, to the first or the last. */
export function walk(box: HTMLElement, by: 1 | -1): void {
  const stops = stopsOf(box)
  const at = stops.indexOf(document.activeElement as HTMLElement)
  focusFloating(box, at < 0 ? (by > 0 ? 0 : stops.length - 1) : (at + by + stops.length) % stops.length)
}
