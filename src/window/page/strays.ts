// The first press of a double click may bring something else up under the pointer: a project its shelf, a volume its
// desk. The second one was meant for what is gone, and nothing that stands there now hears of it.

/** The view the last press met; null where none has been pressed since the page came up. */
let met: string | null = null
let stray = false

const viewNow = () => document.querySelector<HTMLElement>('.view:not([hidden])')?.dataset.view ?? ''

/** The page has come forward anew. */
export const forgetPress = (): void => { met = null }

/** Laid before every other listener of the page. */
export function dropStrayPresses(): void {
  window.addEventListener('mousedown', ({ detail }) => {
    stray = detail > 1 && met !== viewNow()
    if (!stray) met = viewNow()
  }, true)
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) window.addEventListener(type, event => {
    // A key that presses a button counts no clicks.
    if (!stray || event.detail < 2) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }, true)
}
