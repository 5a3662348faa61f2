// Everything the parts are built from. Text is never read as markup, and a page of an add-on would not let it be.

/** Whatever stands in a part: an element, a list of parts, nothing, or a value that is shown as text. */
export type Part = unknown

export const isElement = (value: unknown): value is HTMLElement => value instanceof Element
export const isGiven = (value: unknown): boolean => value !== undefined && value !== null

/** A new element with its classes and what stands in it. */
export function make<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className: string, ...parts: Part[]): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag)
  made.className = className
  place(made, parts)
  return made
}

function place(into: Element, part: Part): void {
  if (!isGiven(part) || part === false) return
  if (Array.isArray(part)) for (const one of part) place(into, one)
  else into.append(part instanceof Node ? part : String(part))
}

/** A sign of the icon typeface by its name. */
export function glyph(name: unknown): HTMLElement {
  const made = make('span', 'vicon')
  if (typeof name === 'string') made.dataset.icon = name
  made.setAttribute('aria-hidden', 'true')
  return made
}

/** The room a page has for what floats in it; a scroll bar at its edge takes some. */
export function room(): { width: number; height: number } {
  const { clientWidth, clientHeight } = document.documentElement
  return { width: clientWidth, height: clientHeight }
}

export function button(className: string, ...parts: Part[]): HTMLButtonElement {
  const made = make('button', className, ...parts)
  made.type = 'button'
  return made
}
