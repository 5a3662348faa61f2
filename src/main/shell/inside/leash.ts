// A world cannot be taken down, and a script leaves behind what it listens to, waits for and has put into the page: keys that it
// takes would still not reach the author's text. So in an add-on's world all of that is tied to the script's run, and ends with it.

/** Marks what a script has made. */
const MADE = Symbol('made')

type Fn = (this: unknown, ...args: any[]) => unknown
const isFn = (value: unknown): value is Fn => typeof value === 'function'

/** What a script does to the author who wants to write: it takes their keys, or lies over all that they could press. */
export type Bother = 'keys' | 'cover'

/** So many keys in a row may a script keep from the text, and so many presses may land on what it has laid over the window. */
const MOST_KEYS = 20
const MOST_PRESSES = 4

export interface Leash {
  /** Ends all that was laid since the last `wake`, and lets nothing new be laid until the next. */
  rest(): void
  wake(): void
  /** The same answer as long as the run lasts: who waits for it later waits for ever, and goes on with nothing. */
  answer<T>(promise: Promise<T>): Promise<T>
}

/** Ties what is laid in this world from now on. `bothers` hears when the author can no longer write for what a script does. */
export function leash(bothers: (how: Bother) => void): Leash {
  let run = new AbortController()
  const all = globalThis as Record<string, any>

  /** A function as long as the run lasts that it was handed in; later only `over` is called. */
  const tied = (fn: unknown, over: Fn = () => {}): unknown => {
    const { signal } = run
    return isFn(fn) ? function (this: unknown, ...args: unknown[]) { return (signal.aborted ? over : fn).apply(this, args) } : fn
  }

  // Who takes one key for itself lets many others pass.
  let taken = 0
  /** A listener that is seen to take what the author types. The same one answers for the same function, which can then be let go. */
  const watched = (fn: unknown): unknown => {
    const hears: unknown = isFn(fn) ? fn : fn && typeof fn === 'object' ? function (this: unknown, event: Event) { return (fn as EventListenerObject).handleEvent(event) } : null
    if (!isFn(hears)) return fn
    const known = listeners.get(fn as object)
    if (known) return known
    const watching = function (this: unknown, event: Event): unknown {
      const before = event.defaultPrevented || event.cancelBubble
      try { return hears.call(this, event) }
      finally {
        if (!before && isTyped(event)) {
          taken = event.defaultPrevented || event.cancelBubble ? taken + 1 : Math.max(0, taken - 0.25)
          if (taken === MOST_KEYS) bothers('keys')
        }
      }
    }
    listeners.set(fn as object, watching)
    return watching
  }
  const listeners = new WeakMap<object, Fn>()

  const { addEventListener, removeEventListener } = EventTarget.prototype
  EventTarget.prototype.addEventListener = function (this: EventTarget | undefined, type, fn, options) {
    const { capture, once, passive, signal } = typeof options === 'object' && options ? options : { capture: Boolean(options) } as AddEventListenerOptions
    const hears = TYPING.includes(type) ? watched(fn) as EventListener : fn
    addEventListener.call(this ?? window, type, hears, { capture, once, passive, signal: signal ? AbortSignal.any([signal, run.signal]) : run.signal })
  }
  EventTarget.prototype.removeEventListener = function (this: EventTarget | undefined, type, fn, options) {
    removeEventListener.call(this ?? window, type, fn && TYPING.includes(type) ? listeners.get(fn) as EventListener ?? fn : fn, options)
  }

  let presses = 0
  addEventListener.call(window, 'pointerdown', event => {
    const cover = event.isTrusted && event.composedPath().find(part => part instanceof Element && MADE in part && covers(part))
    presses = cover ? presses + 1 : 0
    if (presses === MOST_PRESSES) bothers('cover')
  }, true)
  for (const holder of [window, Document.prototype, HTMLElement.prototype, SVGElement.prototype]) {
    for (const name of Object.getOwnPropertyNames(holder)) {
      const { set, ...more } = name.startsWith('on') ? Object.getOwnPropertyDescriptor(holder, name)! : {} as PropertyDescriptor
      const hears = TYPING.includes(name.slice(2)) ? watched : (fn: unknown) => fn
      if (set && more.configurable) Object.defineProperty(holder, name, { ...more, set(fn) { set.call(this ?? window, tied(hears(fn))) } })
    }
  }

  for (const name of ['setTimeout', 'requestAnimationFrame', 'requestIdleCallback']) {
    const later: Fn = all[name]
    all[name] = (fn: unknown, ...more: unknown[]) => later.call(window, tied(fn), ...more)
  }
  const { setInterval, clearInterval } = window
  all.setInterval = (fn: unknown, ...more: unknown[]) => {
    const id: number = setInterval(tied(fn, () => clearInterval(id)) as TimerHandler, ...more as [number])
    return id
  }
  for (const name of ['MutationObserver', 'ResizeObserver', 'IntersectionObserver']) {
    const Observer = all[name]
    all[name] = class extends Observer {
      constructor(fn: unknown, ...more: unknown[]) { super(tied(fn, (_seen, observer) => observer.disconnect()), ...more) }
    }
  }
  // Markup as text is refused to every script of the page, so these make all there is.
  for (const [holder, names] of [[Document.prototype, ['createElement', 'createElementNS', 'importNode']], [Node.prototype, ['cloneNode']]] as [any, string[]][]) {
    for (const name of names) {
      const make: Fn = holder[name]
      holder[name] = function (...args: unknown[]) {
        // In a frame of its own it would find all of this untied.
        if (name.startsWith('create') && FRAMES.test(String(args.at(name.endsWith('NS') ? 1 : 0)))) throw new TypeError('a script beside the text has no frames')
        const made = make.apply(this, args)
        for (const one of made instanceof DocumentFragment ? made.children : [made as object]) Object.assign(one, { [MADE]: true })
        return made
      }
    }
  }

  return {
    rest() {
      run.abort()
      // What stands in the author's text, or around it, is the program's to draw anew.
      const isText = (made: Element) => made.closest('[contenteditable]') ?? made.querySelector('[contenteditable]')
      for (const one of document.querySelectorAll('*')) if (MADE in one && !isText(one)) one.remove()
    },
    wake() { if (run.signal.aborted) run = new AbortController() },
    answer: promise => new Promise((done, failed) => { promise.then(tied(done) as typeof done, tied(failed) as typeof failed) }),
  }
}

const FRAMES = /^(.*:)?(i?frame|object|embed|portal|fencedframe)$/i
/** What the author's keys make, in its order. */
const TYPING = ['keydown', 'keypress', 'beforeinput', 'input']

/** Whether an event is a letter on its way into the author's text. */
function isTyped(event: Event): boolean {
  if (!event.isTrusted || !(event.target instanceof HTMLElement && event.target.isContentEditable) || MADE in event.target) return false
  if (event instanceof KeyboardEvent) return event.key.length === 1 && !event.ctrlKey && !event.altKey && !event.metaKey
  return event instanceof InputEvent && event.inputType.startsWith('insert')
}

function covers(element: Element): boolean {
  const { width, height } = element.getBoundingClientRect()
  return width * height > innerWidth * innerHeight * 0.8
}
