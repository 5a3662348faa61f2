import type { Plain } from '../../common/port'
import type { StripPicture } from '../../common/records'
import { api } from './api'

// Nothing a page draws can stand above an add-on's surface. So the strip sends a picture of itself whenever it
// changes; where a surface covers it, the main process shows that picture in a layer of its own and the strip here
// steps back, with its clocks, its focus and its answers.

/** The strip's elements as they cross to the layer: a text, or an element with what its look depends on. */
export type PictureNode = string | { tag: string; cls: string; css: string; icon: string | null; kids: PictureNode[] }

function stripNode(node: Node): PictureNode {
  if (!(node instanceof HTMLElement)) return node.textContent ?? ''
  const ringed = node.matches('.stripbtn:focus-visible') ? ' ringed' : ''
  return {
    tag: node.tagName.toLowerCase(),
    cls: node.className + ringed,
    css: node.style.cssText,
    icon: node.dataset.icon ?? null,
    kids: [...node.childNodes].map(stripNode),
  }
}

/** How far a shadow reaches past each edge, read off its computed value. */
export function reachOf(shadow: string): StripPicture['reach'] {
  const [x = 0, y = 0, blur = 0, spread = 0] = [...shadow.matchAll(/(-?[\d.]+)px/g)].map(([, length]) => Number(length))
  const far = blur + spread
  return { top: far - y, right: far + x, bottom: far + y, left: far - x }
}

interface Watched {
  strip: HTMLElement
  veil: HTMLElement
  turn(): number
  relayed(turn: number, which: 'strip' | number): void
  clickAway(): void
}

/** Sends the picture at every change, and takes the presses on it. */
export function watchStrip({ strip, veil, turn, relayed, clickAway }: Watched): void {
  const root = document.documentElement
  let said = ''

  const picture = (): StripPicture | null => {
    if (strip.hidden) return null
    const { x, y, width, height } = strip.getBoundingClientRect()
    return {
      turn: turn(), veiled: !veil.hidden, rect: { x, y, width, height }, reach: reachOf(getComputedStyle(strip).boxShadow),
      root: root.style.cssText, mode: root.dataset.mode ?? '', node: stripNode(strip) as Plain,
    }
  }
  const mirror = () => {
    const now = picture()
    const text = JSON.stringify(now)
    if (text === said) return
    said = text
    api.strip.mirror(now)
  }

  const watch = new MutationObserver(mirror)
  watch.observe(strip, { attributes: true, attributeFilter: ['class', 'style', 'hidden', 'data-icon'], childList: true, characterData: true, subtree: true })
  watch.observe(veil, { attributes: true, attributeFilter: ['hidden'] })
  watch.observe(root, { attributes: true, attributeFilter: ['style', 'data-mode'] })
  for (const type of ['focusin', 'focusout']) strip.addEventListener(type, () => queueMicrotask(mirror))
  window.addEventListener('resize', mirror)
  mirror()

  api.strip.onLifted(on => {
    if (on) { strip.dataset.lifted = ''; return }
    // Without a transition, or a line would fade in over two seconds on its way back.
    strip.dataset.landing = ''
    delete strip.dataset.lifted
    void strip.offsetWidth
    delete strip.dataset.landing
  })
  api.strip.onPress(relayed)
  api.strip.onElsewhere(clickAway)
}
