import { isChord, isInner } from './hull'

// The keyboard in a view: one tab stop for all of it, and the arrows from item to item.

export function rove(holder: HTMLElement, items: readonly HTMLElement[]): void {
  const stops = items.filter(item => item.tabIndex >= 0)
  if (!stops.length) return
  let stop = stops[0]!
  for (const item of stops) item.tabIndex = item === stop ? 0 : -1
  const stopOf = ({ target }: Event) => stops.findIndex(item => item.contains(target as Node))

  holder.addEventListener('focusin', event => {
    const item = stops[stopOf(event)]
    if (!item) return
    stop.tabIndex = -1
    stop = item
    stop.tabIndex = 0
  })
  holder.addEventListener('keydown', event => {
    const at = stopOf(event)
    const to = { ArrowDown: at + 1, ArrowRight: at + 1, ArrowUp: at - 1, ArrowLeft: at - 1, Home: 0, End: -1 }[event.key]
    if (at < 0 || to === undefined || isChord(event) || isInner(event, stops[at]!)) return
    event.preventDefault()
    stops.at(to % stops.length)!.focus()
  })
}

/**
 * A view is not changed but built again. Where the old one had the keyboard and goes, the same item of the new one gets it:
 * the author would have to find the way there anew after every key.
 */
export function inherit(view: HTMLElement): void {
  const before = document.activeElement
  const held = before?.closest<HTMLElement>('[data-vid], .vplus')
  const heir = held && view.querySelector<HTMLElement>(held.dataset.vid === undefined ? '.vplus' : `[data-vid="${CSS.escape(held.dataset.vid)}"]`)
  if (!before || !heir) return
  const take = () => {
    if (!before.isConnected && document.activeElement === document.body && document.hasFocus()) heir.focus({ preventScroll: true })
  }
  queueMicrotask(take)
  requestAnimationFrame(take)
}
