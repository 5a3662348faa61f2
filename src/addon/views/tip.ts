import { placeTip, TIP_DELAY, TIP_WIDE } from '../../common/tips'
import { isElement, make, room } from './elements'

// The program's tooltip, of which one at most stands or waits.

let box: HTMLElement | null = null
let owner: Element | null = null
let timer: ReturnType<typeof setTimeout> | undefined

export function tip(node: unknown, text: unknown): HTMLElement {
  if (!isElement(node)) throw new TypeError('views.tip() wants a node')
  if (typeof text !== 'string' || !text) throw new TypeError('views.tip() wants a line of text')
  node.addEventListener('pointerenter', () => {
    hideTip()
    owner = node
    timer = setTimeout(() => showTip(node, text), TIP_DELAY)
  })
  for (const type of ['pointerleave', 'pointerdown', 'keydown']) node.addEventListener(type, hideTip)
  return node
}

function showTip(node: Element, text: string): void {
  if (!node.isConnected) return
  box = make('div', text.length > TIP_WIDE ? 'vtip vwide' : 'vtip', text)
  // The node is already called what this repeats.
  box.setAttribute('aria-hidden', 'true')
  document.body.append(box)
  const { left, top } = placeTip(node.getBoundingClientRect(), { width: box.offsetWidth, height: box.offsetHeight }, room())
  box.style.left = `${Math.round(left)}px`
  box.style.top = `${Math.round(top)}px`
  box.classList.add('vup')
}

function hideTip(): void {
  clearTimeout(timer)
  box?.remove()
  box = owner = null
}

for (const type of ['scroll', 'blur']) window.addEventListener(type, hideTip, true)
// Nothing tells a node that the pointer left it when the node itself went, or when the pointer went to another page.
document.addEventListener('pointerover', () => { if (owner?.isConnected === false) hideTip() }, true)
document.addEventListener('pointerleave', ({ target }) => { if (target === document.documentElement) hideTip() }, true)
