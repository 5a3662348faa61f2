import type { StripPaint } from '../../common/records'
import '../page/page.css'
import './strip.css'
import { api } from '../page/api'
import type { PictureNode } from '../page/strippicture'

// The layer above the surfaces of add-ons. It paints the picture of the working window's message strip out of the same
// elements and styles, and hands presses on it back. The strip itself, with its clocks and its focus, stays in its page.

type PictureElement = Exclude<PictureNode, string>
const TAGS = ['div', 'span', 'i', 'button']

let drawn: HTMLElement | null = null
let turn = 0

const tagOf = ({ tag }: PictureElement) => TAGS.includes(tag) ? tag : 'span'

function built(node: PictureNode): Node {
  if (typeof node === 'string') return document.createTextNode(node)
  const made = document.createElement(tagOf(node))
  if (made instanceof HTMLButtonElement) {
    made.type = 'button'
    made.tabIndex = -1
  }
  patch(made, node)
  return made
}

const fits = (there: Node, node: PictureNode) =>
  typeof node === 'string' ? there instanceof Text : there instanceof HTMLElement && there.tagName.toLowerCase() === tagOf(node)

/** Changes what stands in place of building it anew: a line fades and a bar travels by transitions. */
function patch(there: Node, node: PictureNode): void {
  if (typeof node === 'string') {
    if (there.textContent !== node) there.textContent = node
    return
  }
  const element = there as HTMLElement
  if (element.className !== node.cls) element.className = node.cls
  if (element.style.cssText !== node.css) element.style.cssText = node.css
  if (node.icon === null) delete element.dataset.icon
  else element.dataset.icon = node.icon
  const kids = [...element.childNodes]
  if (kids.length === node.kids.length && kids.every((kid, at) => fits(kid, node.kids[at]))) kids.forEach((kid, at) => patch(kid, node.kids[at]))
  else element.replaceChildren(...node.kids.map(built))
}

async function paint(order: StripPaint | null): Promise<void> {
  if (!order) {
    drawn?.remove()
    drawn = null
    return
  }
  const root = document.documentElement
  const place = order.place as { left: number; top: number; width: number }
  const node = order.node as unknown as PictureElement
  root.style.cssText = order.root as string
  for (const [side, length] of Object.entries(place)) root.style.setProperty(`--strip-${side}`, `${length}px`)
  root.dataset.mode = order.mode
  turn = order.turn
  if (drawn && fits(drawn, node)) patch(drawn, node)
  else document.body.replaceChildren(drawn = built(node) as HTMLElement)
  // The layout asks for the typefaces, which hold back their text until they are there. Told earlier, the strip would
  // step back behind an empty picture.
  void drawn.offsetWidth
  await document.fonts.ready
  await frame()
  await frame()
  api.strip.painted()
}
const frame = () => new Promise(requestAnimationFrame)

document.addEventListener('click', event => {
  if (!event.isTrusted) return
  const target = event.target as Element
  if (!drawn?.contains(target)) return api.strip.elsewhere()
  const button = target.closest('.stripbtn')
  api.strip.pressed(turn, button ? [...drawn.querySelectorAll('.stripbtn')].indexOf(button) : 'strip')
})
api.strip.onPaint(order => { void paint(order) })
