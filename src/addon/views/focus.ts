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

const holders = () => [...document.querySelectorAll<HTMLElement>('[data-item]')]
const itemsOf = (holder: Element) => [...holder.querySelectorAll<HTMLElement>(':scope > [data-vid]')]

/**
 * A view is not changed but built again. Where the old one had the keyboard and goes, the same item of the new one gets it,
 * or the one that has come into its place: the author would have to find the way there anew after every key.
 */
export function inherit(view: HTMLElement): void {
  const before = document.activeElement
  const held = before?.closest<HTMLElement>('[data-vid], .vplus')
  if (!before || !held) return
  const same = view.querySelector<HTMLElement>(held.dataset.vid === undefined ? '.vplus' : `[data-vid="${CSS.escape(held.dataset.vid)}"]`)
  const [holder, place] = [holders().indexOf(held.parentElement!), itemsOf(held.parentElement!).indexOf(held)]
  const next = () => {
    const now = holders()[holder]
    return now && view.contains(now) ? itemsOf(now).slice(0, place + 1).at(-1) : null
  }
  const take = (heir: HTMLElement | null | undefined) => {
    if (!before.isConnected && document.activeElement === document.body && document.hasFocus()) heir?.focus({ preventScroll: true })
  }
  // Another view of the same page may hold the item itself, and comes first.
  queueMicrotask(() => take(same))
  requestAnimationFrame(() => take(same ?? next()))
}
