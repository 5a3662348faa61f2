import { api } from './api'
import { closeFloating } from './floating'

// The surface of an add-on lies over all that a page draws. Where a list, a tooltip or a sign comes up, the surface is cut
// open, so that the author sees and presses what stands there.

const OVER = '.floating, .picker, .toolbox, .tip, #zoomsign, #fontdrop, #addondrop'

let follow: (node: Node) => void = () => {}

/** Has a box heeded that hangs deeper in the page than a list or a tooltip does. */
export const followOver = (box: HTMLElement): void => follow(box)

/** An element's box as it comes to rest, whatever moves or scales it on its way up. */
function boxOf(element: HTMLElement) {
  const { x, y, width, height } = element.getBoundingClientRect()
  const [wide, high] = [element.offsetWidth, element.offsetHeight]
  const round = Math.min(parseFloat(getComputedStyle(element).borderTopLeftRadius) || 0, wide / 2, high / 2)
  return { x: x + (width - wide) / 2, y: y + (height - high) / 2, width: wide, height: high, round }
}

/** Tells the main process where something stands over the page; once a page in which surfaces hang. */
export function watchOver(): void {
  let said = '[]'
  const tell = () => {
    const boxes = [...document.querySelectorAll<HTMLElement>(OVER)].map(boxOf).filter(({ width }) => width)
    const text = JSON.stringify(boxes)
    if (text === said) return
    said = text
    api.addon.over(boxes)
  }
  const moves = new MutationObserver(tell)
  const sizes = new ResizeObserver(tell)
  follow = node => {
    if (!(node instanceof HTMLElement) || !node.matches(OVER)) return
    moves.observe(node, { attributes: true, attributeFilter: ['style', 'hidden'] })
    sizes.observe(node)
    node.addEventListener('transitionend', tell)
  }
  document.querySelectorAll(OVER).forEach(follow)
  new MutationObserver(changes => {
    for (const { addedNodes } of changes) addedNodes.forEach(follow)
    tell()
  }).observe(document.body, { childList: true })
  // A press on a surface is not heard here, and falls beside the list.
  api.strip.onElsewhere(closeFloating)
}
