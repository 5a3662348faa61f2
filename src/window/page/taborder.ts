import { onKey } from './hearing'

// Every window of the program is a frame on one stage, so Tab would walk out of a dialog into the window it covers.

const STOPS = 'a[href], button, input, select, textarea, [contenteditable], [tabindex]'

function stops(): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(STOPS)].filter(stop =>
    stop.tabIndex >= 0 && !stop.matches(':disabled') && !stop.closest('[inert]') && stop.checkVisibility({ visibilityProperty: true }))
}

/** Leads Tab from a window's last control to its first, and back. Laid last, so that a control may have its own use for Tab. */
export function keepTabInside(): void {
  onKey(event => {
    if (event.key !== 'Tab' || event.defaultPrevented || event.ctrlKey || event.altKey) return
    const all = stops()
    const [end, other] = event.shiftKey ? [all[0], all.at(-1)] : [all.at(-1), all[0]]
    const at = document.activeElement
    if (at !== end && at !== document.body) return
    event.preventDefault()
    other?.focus()
  })
}
