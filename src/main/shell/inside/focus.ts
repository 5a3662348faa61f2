/**
 * Tells when the page takes or loses the keyboard, and brings back the element that had it. Windows of one program
 * keep their focused element while another is in front; a frame that loses the keyboard to another frame does not.
 */
export function followFocus(told: (taken: boolean) => void): void {
  let left: { element: HTMLElement; at: number } | null = null
  let back: HTMLElement | null = null
  window.addEventListener('focusin', () => { left = null }, true)
  window.addEventListener('focusout', event => {
    const element = event.composedPath()[0]
    if (element instanceof HTMLElement) left = { element, at: event.timeStamp }
  }, true)
  window.addEventListener('blur', event => {
    if (event.target !== window) return
    // The element goes right before the window does. One that had gone earlier was left by the page itself.
    back = left && event.timeStamp - left.at < 100 ? left.element : null
    told(false)
  })
  window.addEventListener('focus', event => {
    if (event.target !== window) return
    if (back?.isConnected && document.activeElement === document.body) back.focus({ preventScroll: true })
    back = null
    told(true)
  })
}
