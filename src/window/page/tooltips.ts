import { placeTip, TIP_DELAY, TIP_WIDE } from '../../common/tips'
import { el } from './elements'

// The window draws its own tooltips, out of `data-tip`; the system's, on a `title`, would know nothing of the theme.

/** What carries one. A tool of the toolbar is called what its label already says; the row of them is seen to be one. */
const TIP_TARGET = '[data-tip], .toolbar [aria-label]:not([role=toolbar])'
/** The info sign does nothing but explain: a press on it can only mean now. */
const TIP_NOW = '.ihint'

let box: HTMLElement | null = null
/** Whom the waiting or standing tooltip belongs to. */
let owner: Element | null = null
let timer: ReturnType<typeof setTimeout> | undefined

/** Lets words that may be too long for their place be read there, as a tooltip where they are cut. */
export function readable(element: HTMLElement): void {
  element.dataset.tip = element.textContent!
  element.dataset.cut = ''
}
const isWhole = (element: Element) => element.hasAttribute('data-cut') && element.scrollWidth <= element.clientWidth

/** Shows the tooltip of an element now. */
export function showTip(element: Element): void {
  const text = element.getAttribute('data-tip') || element.getAttribute('aria-label')
  if (!text || !element.isConnected || isWhole(element)) return
  box?.remove()
  box = el('div', text.length > TIP_WIDE ? 'tip wide' : 'tip', text)
  // It says what the element's own label or description says; nobody should hear that twice.
  box.setAttribute('aria-hidden', 'true')
  document.body.append(box)
  const { left, top } = placeTip(element.getBoundingClientRect(), { width: box.offsetWidth, height: box.offsetHeight }, { width: innerWidth, height: innerHeight })
  box.style.left = `${Math.round(left)}px`
  box.style.top = `${Math.round(top)}px`
  box.classList.add('up')
}

/** Takes away any tooltip, standing or waiting. */
export function hideTip(): void {
  clearTimeout(timer)
  box?.remove()
  box = owner = null
}

// By a hit test, since a greyed-out button sends no events and is the one with something to say.
const targetAt = ({ clientX, clientY }: PointerEvent) => document.elementFromPoint(clientX, clientY)?.closest(TIP_TARGET) ?? null

/** Lays the tooltips' listeners; once a page. */
export function watchTips(): void {
  document.addEventListener('pointerover', event => {
    const target = targetAt(event)
    if (target === owner) return
    const quick = box !== null
    hideTip()
    if (!target) return
    owner = target
    timer = setTimeout(() => showTip(target), quick ? 0 : TIP_DELAY)
  })
  window.addEventListener('pointerdown', event => {
    const target = targetAt(event)
    hideTip()
    if (!target?.matches(TIP_NOW)) return
    owner = target
    showTip(target)
  }, true)
  // Into another window, the pointer goes over no further element of this one.
  document.documentElement.addEventListener('pointerleave', hideTip)
  for (const type of ['keydown', 'scroll', 'blur']) window.addEventListener(type, hideTip, true)
}
