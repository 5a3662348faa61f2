/**
 * Tells the page's colour scheme as it changes. Chromium paints a ground of its own behind a clear page whose scheme
 * is not that of the frame around it, so the frame takes the page's.
 */
export function followScheme(told: (scheme: string) => void): void {
  let last = ''
  const look = () => {
    const scheme = getComputedStyle(document.documentElement).colorScheme
    if (scheme !== last) told(last = scheme)
  }
  document.addEventListener('DOMContentLoaded', () => {
    look()
    new MutationObserver(look).observe(document.documentElement, { attributes: true })
  })
  window.addEventListener('load', look)
}
