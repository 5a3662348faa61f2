import type { Press } from '../signs'

/**
 * A window's own bar. Pages mark it with `app-region: drag`, which Chromium heeds only for its own windows, so the
 * press is taken here before the page sees it. Where the pointer goes from there is followed on the stage.
 */
export function followBar(told: (...press: Press) => void): void {
  let pressed = false
  let last = -Infinity
  const onBar = (event: Event) => {
    // The region is not inherited: the nearest element that names one decides.
    for (const part of event.composedPath()) {
      const region = part instanceof Element ? getComputedStyle(part).getPropertyValue('app-region') : ''
      if (region === 'drag') return true
      if (region === 'no-drag') return false
    }
    return false
  }
  const swallow = (event: Event) => { event.preventDefault(); event.stopImmediatePropagation() }

  window.addEventListener('pointerdown', event => {
    pressed = event.isTrusted && event.button === 0 && onBar(event)
    if (!pressed) return
    swallow(event)
    const double = event.timeStamp - last < 400
    last = double ? -Infinity : event.timeStamp
    if (double) told('double')
    else told('down', event.clientX, event.clientY)
  }, true)
  window.addEventListener('pointerup', event => {
    if (!pressed) return
    swallow(event)
    told('up')
  }, true)
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) {
    window.addEventListener(type, event => { if (pressed) swallow(event) }, true)
  }
}
