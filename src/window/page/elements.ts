/** A new element with its classes and its text. Text is never read as markup. */
export function el<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className?: string, text?: string): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag)
  if (className) made.className = className
  if (text !== undefined) made.textContent = text
  return made
}

/** A sign of the icon typeface by its name; `quote_block` and `footnote_mark` are the program's own drawings. */
export function iconSpan(name: string): HTMLSpanElement {
  const icon = el('span', 'icon')
  icon.dataset.icon = name
  icon.setAttribute('aria-hidden', 'true')
  return icon
}
