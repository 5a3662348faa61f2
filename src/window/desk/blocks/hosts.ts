import type { Place } from '../../../common/editor'
import { desk } from '../state'
import { boxesOf, charsBefore, layCaret, layerScale, lineOf, positionBeside } from '../writing'

// Drawn elements. The host is the node that stands for one on the sheet; in a paragraph that is a picture or a scene rule it
// has no id. The chapter has one place for such a paragraph and the sheet two, in front of the element and behind it.

export const HOST = '.elementmark'

/** The host of the picture or scene rule that a drawn paragraph is. */
export const blockHost = (line: Element): HTMLElement | null => line.querySelector<HTMLElement>(`:scope > ${HOST}:not([data-element])`)

/** Whether a host is one that a paragraph is, and not one that stands in a text. */
export const carriesLine = (host: HTMLElement): boolean => !host.dataset.element

/** A scene rule has a hold on either side of the place where its hair hangs; the second is the host. */
const isHold = (host: HTMLElement) => host.classList.contains('hair')

/** Where the drawing of an element lies in the window. */
export function drawnBox(host: HTMLElement): DOMRect {
  const box = host.shadowRoot?.querySelector('.drawn')
  return (box?.firstElementChild ?? box ?? host).getBoundingClientRect()
}

/** The row an element set apart stands on: the whole line, or for one in a text its own box. */
export const rowBoxOf = (host: HTMLElement): DOMRect => (carriesLine(host) ? lineOf(host)! : host).getBoundingClientRect()

/** The height at which an element without any of its own is seen, as the figure of a footnote: that of its line. */
export function heightOfLine(host: HTMLElement, { top, bottom }: DOMRect): { top: number; bottom: number } {
  const size = parseFloat(getComputedStyle(lineOf(host)!).fontSize) * layerScale()
  return { top: top - size, bottom: bottom + size / 4 }
}

/** The place of the chapter in front of an element; null where it stands in none of its paragraphs. */
export function placeOfHost(host: HTMLElement): Place | null {
  const line = lineOf(host)
  if (!line || !desk.view.stack.contains(line)) return null
  const box = boxesOf(line).find(one => one.contains(host)) ?? line
  return [Number(line.dataset.block), carriesLine(host) ? 0 : Number(box.dataset.at) + charsBefore(box, host, 0)]
}

/** Puts the caret in front of an element or behind it. */
export function standBeside(host: HTMLElement, behind: boolean): void {
  getSelection()!.collapse(...positionBeside(host, behind))
  layCaret()
}

/** Whether a selection holds an element whole. A rule's holds have no width that the browser would count. */
export function holdsWhole(host: HTMLElement, selection: Selection): boolean {
  const line = lineOf(host)
  return isHold(host) && line
    ? !selection.isCollapsed && line.contains(selection.anchorNode) && line.contains(selection.focusNode)
    : selection.containsNode(host)
}

/** The element a pointer means, or null. Beside a picture that is narrower than its line it means the picture. */
export function hostUnder({ target }: Pick<Event, 'target'>): HTMLElement | null {
  const node = target as Element
  if (node.closest('.grip')) return null
  const host = node.closest<HTMLElement>(HOST)
  if (host && lineOf(host)) return host
  const line = lineOf(node)
  return line && blockHost(line)
}
