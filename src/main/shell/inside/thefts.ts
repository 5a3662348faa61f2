// A script beside the text may hear every key, set the caret and lay something over the window. One that does so without end, and
// without the author's asking, leaves them no way to write.

/** What a script does to the author: it takes their keys or their caret, lies over all that they could press, or closes the page. */
export type Bother = 'keys' | 'cover' | 'shut'

type Fn = (this: unknown, ...args: any[]) => unknown
const isFn = (value: unknown): value is Fn => typeof value === 'function'

/** So many keys and places of the caret may a script take; each second makes room for half a one, and each key that passes for a quarter. */
const MOST_TAKEN = 20
/** Without a caret all letters that follow are lost. */
const AWAY = 5
/** So many presses in a row may land on what it has laid over the window. */
const MOST_COVERED = 4

/** What the author's letters make, in its order. */
const TYPING = ['keydown', 'keypress', 'beforeinput', 'input']
/** What can take the caret away from where it stands. */
const MOVING: [holder: object, names: string[]][] = [
  [HTMLElement.prototype, ['focus', 'blur']], [SVGElement.prototype, ['focus', 'blur']],
  [Selection.prototype, ['removeAllRanges', 'removeRange', 'addRange', 'empty', 'collapse', 'setPosition', 'collapseToStart', 'collapseToEnd', 'setBaseAndExtent', 'selectAllChildren', 'extend', 'modify']],
]

/** Watches this world from now on. `isOwn` knows what its script has made; `bothers` hears what became too much. */
export function followThefts(isOwn: (part: unknown) => boolean, bothers: (how: Bother) => void) {
  const isText = (part: unknown): boolean => part instanceof HTMLElement && part.isContentEditable && !isOwn(part)

  let taken = 0
  let since = performance.now()
  const take = (count: number) => {
    const now = performance.now()
    taken = Math.max(0, taken - (now - since) / 2000 + count)
    since = now
    if (taken <= MOST_TAKEN) return
    taken = 0
    bothers('keys')
  }

  /** Whether an event is a letter on its way into the author's text. */
  const isTyped = (event: Event): boolean => event.isTrusted && isText(event.target) && (event instanceof KeyboardEvent
    ? event.key.length === 1 && !event.ctrlKey && !event.altKey && !event.metaKey
    : event instanceof InputEvent && event.inputType.startsWith('insert'))

  const listeners = new WeakMap<object, Fn>()
  /** A listener that is seen to take what the author types. The same one answers for the same function, which can then be let go. */
  const watched = (fn: unknown): unknown => {
    const hears = isFn(fn) ? fn : fn && typeof fn === 'object' ? (event: Event) => (fn as EventListenerObject).handleEvent(event) : null
    if (!hears) return fn
    const known = listeners.get(fn as object)
    if (known) return known
    const watching = function (this: unknown, event: Event): unknown {
      const before = event.defaultPrevented || event.cancelBubble
      try { return hears.call(this, event) }
      finally { if (!before && isTyped(event)) take(event.defaultPrevented || event.cancelBubble ? 1 : -0.25) }
    }
    listeners.set(fn as object, watching)
    return watching
  }

  /** Where the caret stands in the text, null where it stands nowhere there. */
  const caret = (): [Node | null, number] | null => {
    const selection = document.getSelection()
    return isText(document.activeElement) && selection?.rangeCount ? [selection.focusNode, selection.focusOffset] : null
  }
  /** Whether the author is pressing something, or striking a key that is no letter. */
  const isAsked = (): boolean => {
    const { event } = window
    return Boolean(event?.isTrusted) && (event instanceof MouseEvent || event instanceof KeyboardEvent && !isTyped(event))
  }
  for (const [holder, names] of MOVING) {
    for (const name of names) {
      const own = (holder as Record<string, Fn>)[name]!
      Object.assign(holder, { [name](this: unknown, ...args: unknown[]) {
        const before = caret()
        const answer = own.apply(this, args)
        const after = before && caret()
        if (before && !(after && after[0] === before[0] && after[1] === before[1]) && !isAsked()) take(after ? 1 : AWAY)
        return answer
      } })
    }
  }

  // What the browser changes in the author's text by itself is on the sheet alone: the chapter knows nothing of it, and the
  // author's next letters would meet another text than they see.
  const { execCommand } = Document.prototype
  Document.prototype.execCommand = function (given, ...more) {
    const command = String(given)
    return (!isText(document.activeElement) || command.toLowerCase() === 'copy') && execCommand.call(this, command, ...more)
  }

  let covered = 0
  window.addEventListener('pointerdown', event => {
    const covers = event.isTrusted && event.composedPath().some(part => isOwn(part) && isWide(part as Element))
    covered = covers ? covered + 1 : 0
    if (covered === MOST_COVERED) bothers('cover')
  }, true)

  return { TYPING, watched, listenerOf: (fn: object): unknown => listeners.get(fn) ?? fn }
}

function isWide(element: Element): boolean {
  const { width, height } = element.getBoundingClientRect()
  return width * height > innerWidth * innerHeight * 0.8
}
