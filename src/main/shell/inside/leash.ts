import { followClosing } from './closing'
import { followThefts, type Bother } from './thefts'

// A world cannot be taken down, and a script leaves behind what it listens to, waits for and has put into the page: keys that it
// takes would still not reach the author's text. So in an add-on's world all of that is tied to the script's run, and ends with it.

/** Marks what a script has made. */
const MADE = Symbol('made')

type Fn = (this: unknown, ...args: any[]) => unknown
const isFn = (value: unknown): value is Fn => typeof value === 'function'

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

  const isOwn = (part: unknown) => part instanceof Element && MADE in part
  const { TYPING, watched, listenerOf } = followThefts(isOwn, bothers)
  followClosing(isOwn, () => bothers('shut'))

  const { addEventListener, removeEventListener } = EventTarget.prototype
  EventTarget.prototype.addEventListener = function (this: EventTarget | undefined, type, fn, options) {
    const { capture, once, passive, signal } = typeof options === 'object' && options ? options : { capture: Boolean(options) } as AddEventListenerOptions
    const hears = TYPING.includes(type) ? watched(fn) as EventListener : fn
    addEventListener.call(this ?? window, type, hears, { capture, once, passive, signal: signal ? AbortSignal.any([signal, run.signal]) : run.signal })
  }
  EventTarget.prototype.removeEventListener = function (this: EventTarget | undefined, type, fn, options) {
    removeEventListener.call(this ?? window, type, fn && TYPING.includes(type) ? listenerOf(fn) as EventListener : fn, options)
  }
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

  // These stores are the program's own. What a script lays there fills the disk, and stays when its add-on is thrown away.
  for (const [holder, names] of [[window, ['indexedDB', 'caches', 'webkitRequestFileSystem']], [Navigator.prototype, ['storage', 'storageBuckets', 'webkitTemporaryStorage', 'webkitPersistentStorage']]] as [any, string[]][]) {
    for (const name of names) delete holder[name]
  }
  // It would take the page's text and every listener of the program along.
  Document.prototype.open = () => { throw new TypeError('a script beside the text opens no document') }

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
