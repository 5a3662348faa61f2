import { api } from './api'
import { el } from './elements'
import { startStrip } from './strip'
import { t, textsReady } from './texts'

// What belongs to a window and not to what stands in it: its buttons, the veil under a dialog, the message strip and
// the line for screen readers.

const veil = () => document.getElementById('veil')!

/** Whether a dialog or the settings window stands over this one. */
export const veiled = (): boolean => !veil().hidden

/** Announces a sentence to a screen reader; nothing of it is seen. */
export function say(sentence: string): void {
  const live = document.getElementById('live')!
  // The same text again would be no change, and nobody would hear it.
  live.textContent = live.textContent === sentence ? `${sentence} ` : sentence
}

/**
 * Lays veil, strip and live region into the page and holds the window still under a dialog. Called before any
 * listener but the Mac's exchange of keys, so that the veil stops a key before anybody hears it.
 */
export function startFrame(): void {
  const strip = el('div', 'strip')
  const live = el('div', 'live')
  for (const region of [strip, live]) { region.setAttribute('role', 'status'); region.setAttribute('aria-live', 'polite') }
  const cover = el('div', 'veil')
  Object.assign(strip, { id: 'strip', hidden: true })
  Object.assign(live, { id: 'live' })
  Object.assign(cover, { id: 'veil', hidden: true })
  document.body.append(strip, live, cover)

  api.window.onVeil(on => { cover.hidden = !on })
  cover.addEventListener('click', () => api.window.veilClick())
  // The press must take the keyboard neither from what stands over the window nor from what had it here.
  cover.addEventListener('mousedown', event => event.preventDefault())
  const still = (event: Event) => { if (!cover.hidden) event.stopImmediatePropagation() }
  for (const type of ['keydown', 'keypress', 'keyup']) window.addEventListener(type, still, true)
  // Without Ctrl a turn of the wheel still scrolls.
  window.addEventListener('wheel', event => { if (event.ctrlKey) still(event) }, { capture: true, passive: true })
  startStrip(strip, cover)
}

/** Lets the drawn buttons of a window work: each names its command in `data-window`. */
export function watchWindowButtons(): void {
  document.addEventListener('click', event => {
    const command = (event.target as Element).closest<HTMLElement>('[data-window]')?.dataset.window
    if (command) api.window.control(command)
  })
  api.window.onState(maximized => {
    document.body.classList.toggle('maximized', maximized)
    const toggle = document.querySelector<HTMLElement>('[data-window="toggle"]')
    if (!toggle) return
    toggle.dataset.tLabel = maximized ? 'window.restore' : 'window.maximize'
    // Before the texts are there the key alone waits for them.
    if (textsReady) toggle.setAttribute('aria-label', t(toggle.dataset.tLabel))
  })
}
