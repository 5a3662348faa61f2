// The scripts of add-ons beside the text share the document with this page, and nothing more. What one of them makes up to
// look like the author's keys and clicks would write into the chapter, so it reaches nobody.

// `compositionend` must stay out: the browser marks its own as made up, and without it no accent, emoji or Japanese word
// reaches the chapter. Nothing comes of one without a beginning.
const BY_HAND = ['keydown', 'keypress', 'keyup', 'beforeinput', 'input', 'change', 'compositionstart', 'copy', 'cut', 'paste', 'drop']
/** A drop comes anew, with its files' paths, once it was stopped; so long after the pointer carried something over the page, in ms. */
const DROP_MS = 60_000

/** What this page's own scripts send. An event is the same object only within one world. */
const ours = new WeakSet<Event>()
let carried = -Infinity

const { dispatchEvent } = EventTarget.prototype
EventTarget.prototype.dispatchEvent = function (event) {
  ours.add(event)
  return dispatchEvent.call(this, event)
}

// Any script can have the browser cut what is selected, and that event is a real one. The author does it by key alone.
let cutting = false
window.addEventListener('keydown', event => {
  if (!event.isTrusted) return
  cutting = event.code === 'KeyX' || ['x', 'X', 'Delete', 'Cut'].includes(event.key)
  if (cutting) setTimeout(() => { cutting = false })
}, true)

window.addEventListener('dragover', event => { if (event.isTrusted) carried = performance.now() }, true)
for (const type of BY_HAND) {
  window.addEventListener(type, event => {
    if (event.isTrusted && (type !== 'cut' || cutting) || ours.has(event) || type === 'drop' && performance.now() - carried < DROP_MS) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }, true)
}

// A click that a screen reader asks for may be marked as made up, too. It comes from the browser, though, while no script runs:
// what is put off until the script has ended happens before the next listener is called.
const PRESSES = ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click', 'dblclick', 'auxclick', 'contextmenu']
let pressing = 0
const { click } = HTMLElement.prototype
HTMLElement.prototype.click = function () {
  pressing++
  try { click.call(this) } finally { pressing-- }
}
const isOwn = (event: Event) => event.isTrusted || ours.has(event) || pressing > 0
let ended = false
for (const type of PRESSES) {
  window.addEventListener(type, event => {
    if (isOwn(event)) return
    ended = false
    queueMicrotask(() => { ended = true })
  }, true)
  window.addEventListener(type, event => {
    if (isOwn(event) || ended) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }, true)
}

export {}
