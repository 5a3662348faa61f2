import type { Drag } from '../signs'

/**
 * A window's own bar. Pages mark it with `app-region: drag`, which Chromium heeds only for its own windows, so
 * the press is taken here and the way of the pointer is told. The page sees nothing of the whole gesture.
 */
export function followBar(told: (...drag: Drag) => void): void {
  let pointer: number | null = null
  let last = 0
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
    if (!event.isTrusted || event.button !== 0 || !onBar(event)) return
    swallow(event)
    pointer = event.pointerId
    if (event.target instanceof Element) event.target.setPointerCapture(pointer)
    const double = event.timeStamp - last < 400
    last = double ? 0 : event.timeStamp
    if (double) told('double')
    else told('start', event.screenX, event.screenY)
  }, true)
  window.addEventListener('pointermove', event => {
    if (event.pointerId !== pointer) return
    swallow(event)
    told('move', event.screenX, event.screenY)
  }, true)
  for (const type of ['pointerup', 'pointercancel'] as const) {
    window.addEventListener(type, event => {
      if (event.pointerId !== pointer) return
      swallow(event)
      told('end', event.screenX, event.screenY)
      // The mouse events of this press follow in the same turn.
      setTimeout(() => { pointer = null })
    }, true)
  }
  for (const type of ['mousedown', 'mousemove', 'mouseup', 'click', 'dblclick'] as const) {
    window.addEventListener(type, event => { if (pointer !== null) swallow(event) }, true)
  }
}
