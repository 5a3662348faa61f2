import { el, iconSpan } from './elements'
import { t } from './texts'

// Searching among rows that are on the screen.

/** How a text is compared: lower-cased by German rules, and nothing else folded. */
export const fold = (text: string): string => text.toLocaleLowerCase('de')
export const needleOf = (typed: string): string => fold(typed.trim())

/** A search field. Escape empties it before it closes the window. */
export function findBox(key: string, value: string, onInput: (text: string) => void): HTMLElement {
  const box = el('div', 'search')
  const field = el('input')
  field.type = 'text'
  field.spellcheck = false
  field.autocomplete = 'off'
  field.placeholder = t(key)
  field.setAttribute('aria-label', t(`${key}.label`))
  field.value = value
  field.addEventListener('input', () => onInput(field.value))
  field.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || event.isComposing || !field.value) return
    event.stopPropagation()
    field.value = ''
    onInput('')
  })
  box.append(iconSpan('search'), field)
  return box
}

/** Marks the first place of the needle in every text of some boxes, but for what only a screen reader reads. */
export function markHits(boxes: Iterable<Element>, needle: string): void {
  if (!needle) return
  for (const box of boxes) {
    const walker = document.createTreeWalker(box, NodeFilter.SHOW_TEXT)
    const texts: Text[] = []
    while (walker.nextNode()) texts.push(walker.currentNode as Text)
    for (const text of texts) {
      const folded = fold(text.data)
      const at = folded.indexOf(needle)
      // A letter or two fold into more than one, and then places no longer agree.
      if (at < 0 || folded.length !== text.length || text.parentElement!.closest('.unseen, .icon, .unfound')) continue
      const hit = text.splitText(at)
      hit.splitText(needle.length)
      const mark = el('mark', 'found')
      hit.replaceWith(mark)
      mark.append(hit)
    }
  }
}
