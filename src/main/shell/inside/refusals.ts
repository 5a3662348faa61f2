/**
 * What a page may not do by itself: go elsewhere, open a window, or fall back on what Chromium does with a key,
 * a wheel, a click or a dropped file that nobody took.
 */
export function refuse(): void {
  const { navigation } = window as unknown as { navigation?: EventTarget }
  navigation?.addEventListener('navigate', event => {
    if (event.cancelable && !(event as any).hashChange) event.preventDefault()
  })

  // A sandboxed page opens no window of its own, but these clicks ask the browser for one.
  const link = (event: MouseEvent) => event.composedPath().some(part => part instanceof Element && part.hasAttribute('href'))
  window.addEventListener('auxclick', event => { if (link(event)) event.preventDefault() }, true)
  window.addEventListener('click', event => {
    if ((event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) && link(event)) event.preventDefault()
  }, true)

  last('keydown', event => { if (isBrowserKey(event)) event.preventDefault() })
  // The mouse's own back and forward buttons would lead through all that the pages on the stage have been.
  last('mouseup', event => { if (event.button > 2) event.preventDefault() })
  last('contextmenu', event => event.preventDefault())
  last('wheel', event => { if (event.ctrlKey) event.preventDefault() })
  last('dragover', event => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return
    event.dataTransfer.dropEffect = 'none'
    event.preventDefault()
  })
  last('drop', event => { if (event.dataTransfer?.types.includes('Files')) event.preventDefault() })
}

/** Hears an event after every listener of the page: laid anew while it goes down, it stands last on its way up. */
function last<E extends keyof WindowEventMap>(type: E, fn: (event: WindowEventMap[E]) => void): void {
  const heard = (event: Event) => fn(event as WindowEventMap[E])
  window.addEventListener(type, () => {
    window.removeEventListener(type, heard)
    window.addEventListener(type, heard, { passive: false })
  }, { capture: true, passive: false })
}

// Chromium's own shortcuts beyond those that edit text: windows, printing, zoom, history, developer tools.
const WITH_CTRL = new Set([...'DEFGHJKLMNOPQRSTUW0123456789+-=_', 'F4', 'F5', 'Tab', 'PageUp', 'PageDown'])
const WITH_CTRL_SHIFT = new Set([...'ABCDEGIJKMNOPQRSTUW', 'Delete', 'Tab', 'PageUp', 'PageDown'])
const WITH_ALT = new Set(['ArrowLeft', 'ArrowRight', 'Home', 'D', 'E', 'F'])
const WITH_SHIFT = new Set(['Escape', 'F3', 'F5', 'F6'])
const ALONE = new Set(['F1', 'F3', 'F5', 'F6', 'F7', 'F10', 'F11', 'F12', 'BrowserBack', 'BrowserForward', 'BrowserRefresh', 'BrowserHome', 'BrowserSearch'])

function isBrowserKey(event: KeyboardEvent): boolean {
  const key = event.key.length === 1 ? event.key.toUpperCase() : event.key
  if (event.getModifierState('AltGraph')) return false
  // In a text that can be formatted this key underlines; only elsewhere does it show the page's source.
  if (key === 'U' && (event.composedPath()[0] as HTMLElement).isContentEditable) return false
  if (event.ctrlKey || event.metaKey) return (event.shiftKey ? WITH_CTRL_SHIFT : WITH_CTRL).has(key)
  if (event.altKey) return WITH_ALT.has(key)
  return (event.shiftKey ? WITH_SHIFT : ALONE).has(key)
}
