// A script beside the text shares the page's document with it, and may shut the author out: hide what the text lies in, take it
// away, or let no press through. By the page alone nobody could say whose script that was.

type Fn = (this: unknown, ...args: any[]) => unknown

/** What changes an element or its place, by who holds it. */
const CHANGING: [holder: object, names: string[]][] = [
  [Element.prototype, ['setAttribute', 'setAttributeNS', 'setAttributeNode', 'toggleAttribute', 'removeAttribute', 'remove', 'replaceWith', 'replaceChildren', 'className', 'id']],
  [HTMLElement.prototype, ['inert', 'hidden', 'contentEditable', 'innerText', 'outerText']],
  [Node.prototype, ['removeChild', 'replaceChild', 'textContent']],
  [Document.prototype, ['adoptedStyleSheets', 'designMode']],
  [CSSStyleSheet.prototype, ['replaceSync', 'insertRule']],
]

const textNow = () => document.querySelector<HTMLElement>('[contenteditable=true]')
/** Whether the author can see the text and press into it. */
function isOpen(): boolean {
  const text = textNow()
  return text !== null && !text.closest('[inert]') && document.designMode !== 'on'
    && text.checkVisibility({ opacityProperty: true, visibilityProperty: true }) && getComputedStyle(text).pointerEvents !== 'none'
}

/** Tells when this world's script closes the text to its author. `isOwn` knows what the script has made. */
export function followClosing(isOwn: (part: unknown) => boolean, closes: () => void): void {
  /** Whether a change here can concern the text at all. */
  const concerns = (part: unknown) => !(part instanceof Node) || !isOwn(part) && part.contains(textNow())
  const changing = (change: Fn): Fn => function (...args) {
    const opens = concerns(this) && isOpen()
    try { return change.apply(this, args) } finally { if (opens && !isOpen()) closes() }
  }
  for (const [holder, names] of CHANGING) {
    for (const name of names) {
      const { value, set, ...more } = Object.getOwnPropertyDescriptor(holder, name)!
      Object.defineProperty(holder, name, value ? { ...more, value: changing(value) } : { ...more, set: set && changing(set) })
    }
  }
  // What is set in a style is set behind the answer.
  const { get: styleOf, ...more } = Object.getOwnPropertyDescriptor(HTMLElement.prototype, 'style')!
  Object.defineProperty(HTMLElement.prototype, 'style', {
    ...more,
    get() {
      if (concerns(this) && isOpen()) queueMicrotask(() => { if (!isOpen()) closes() })
      return styleOf!.call(this)
    },
  })
}
