/**
 * Tells when the page takes or loses the keyboard, and brings back the element that had it. Windows of one program
 * keep their focused element while another is in front; a frame that loses the keyboard to another frame does not:
 * first the element goes, and some time later the window. `tabs` hears the key that may lead out of the page before it does.
 */
export function followFocus(told: (taken: boolean, tabbed?: boolean) => void, tabs: () => void): void {
  /** What lost the focus last, unless the page or the author took it away: that does not come back. */
  let left: HTMLElement | null = null
  let byScript = false
  let pressed: Node | null = null
  /** Whether the author is leaving the page by the key that leads from field to field. */
  let tabbed = false

  window.addEventListener('keydown', event => {
    tabbed = event.isTrusted && event.key === 'Tab'
    if (tabbed) tabs()
    setTimeout(() => { tabbed = false }, 1000)
  }, true)
  window.addEventListener('mousedown', event => {
    pressed = event.composedPath()[0] as Node
    setTimeout(() => { pressed = null })
  }, true)
  // Such a press takes no focus. What goes in the same moment goes to another frame.
  window.addEventListener('mousedown', event => { if (event.defaultPrevented) pressed = null })
  window.addEventListener('blur', event => {
    if (event.target === window) return told(false, tabbed)
    // What waits here runs before Chromium's next event, but not before the end of a script that took the focus.
    byScript = true
    queueMicrotask(() => { byScript = false })
  }, true)
  window.addEventListener('focusout', event => {
    const element = event.composedPath()[0]
    const byPress = pressed && element instanceof Node && !element.contains(pressed)
    left = element instanceof HTMLElement && !byScript && !byPress ? element : null
  }, true)
  window.addEventListener('focusin', () => { left = null }, true)
  window.addEventListener('focus', event => {
    if (event.target !== window) return
    if (left?.isConnected && document.activeElement === document.body) left.focus({ preventScroll: true })
    left = null
    told(true)
  })
}
