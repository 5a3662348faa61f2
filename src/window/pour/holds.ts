// Characters the drawing adds so that a caret finds a text to stand in. They are no part of the chapter: whoever
// counts the drawn characters passes over every text inside such a hold.
import { el } from '../page/elements'

export const HOLLOW = '\u200B'
export const HOLLOW_CLASS = 'hollow'

export function hollowNode(): HTMLElement {
  const hold = el('span', HOLLOW_CLASS)
  hold.append(HOLLOW)
  return hold
}

export function isHollow(text: Node): boolean {
  return text.parentElement?.classList.contains(HOLLOW_CLASS) === true
}

/** The hold in front of a table or behind it; `at` is the offset in the table's text that it stands for. */
export function edgeNode(which: 'head' | 'tail', at: number): HTMLElement {
  const hold = hollowNode()
  hold.classList.add('tedge', `tedge-${which}`)
  hold.dataset.at = String(at)
  hold.dataset.hold = which
  return hold
}
