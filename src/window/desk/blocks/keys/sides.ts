import type { Place } from '../../../../common/editor'
import { isHollow } from '../../../pour'
import { desk } from '../../state'
import { behindElement, caretSpot, cursorPlace, elementOf, layCaret, layerScale, lineOf, setCursor } from '../../writing'
import { blockHost, HOST, standBeside } from '../hosts'
import { blockAt, closedKind, elementHere, lengthOf, type Found } from '../kinds'

// The two sides of an element. On the sheet the place in front of an element set apart and the end of the line above it are
// two places, in the chapter one; behind a picture the chapter has none at all. So on which of them the author stands is
// read off the drawing.

/** The direction a key points in: to the chapter's head or to its end. */
export type Way = -1 | 1

/** A place as the keys count it: behind a picture or rule is offset 1. */
export function placeHere(): Place | null {
  const place = cursorPlace()
  return place && closedKind(place[0]) ? [place[0], behindElement() ? 1 : 0] : place
}

/** The element that a key in this direction meets first. */
export const elementBeside = ([index, offset]: Place, way: Way): Found | null => elementHere(index, way < 0 ? offset - 1 : offset)
export const isApart = (found: Found | null): found is Found => found?.spec?.stand === 'apart'

/** Whether the paragraph ends at a place, in that direction. */
export const atEdge = ([index, offset]: Place, way: Way): boolean => offset === (way < 0 ? 0 : lengthOf(index))

/** The drawn node of an element; null where its sheet stands empty. */
export function hostOf({ id, index }: Found): HTMLElement | null {
  const { stack } = desk.view
  if (id !== null) return stack.querySelector(`${HOST}[data-element="${CSS.escape(id)}"]`)
  const line = stack.querySelector(`p[data-block="${index}"]`)
  return line && blockHost(line)
}

/** The host in whose hidden text a node stands. */
export const hostAround = (node: Node | null): HTMLElement | null => elementOf(node)?.closest<HTMLElement>(HOST) ?? null

const isHost = (node: Node | null | undefined): node is HTMLElement => node instanceof HTMLElement && node.matches(HOST)

/** Whether the caret stands between the nodes of a paragraph, right beside a host. */
function touches(host: HTMLElement): boolean {
  const { focusNode: node, focusOffset: offset } = getSelection()!
  return node !== null && node === host.parentNode && [node.childNodes[offset], node.childNodes[offset - 1]].includes(host)
}

/** The element whose drawing the caret stands right in front of, between the nodes of its paragraph. */
export function hostAhead(): HTMLElement | null {
  const { focusNode: node, focusOffset: offset } = getSelection()!
  const next = node instanceof Element ? node.childNodes[offset] : null
  return isHost(next) ? next : null
}

/** A step of the browser's own may leave the caret there such that nothing can be written: put there anew it stands in the text. */
export function ontoText(): void {
  const place = getSelection()!.isCollapsed && hostAhead() ? cursorPlace() : null
  if (!place) return
  getSelection()!.removeAllRanges()
  setCursor(place)
}

/** Whether the caret stands on the row of an element set apart, and not on the line of text that ends or begins there. */
export function onRow(host: HTMLElement): boolean {
  if (!host.dataset.element) return lineOf(getSelection()!.focusNode) === lineOf(host)
  if (touches(host)) return true
  const spot = caretSpot(layerScale())
  const { top, height } = host.getBoundingClientRect()
  return spot !== null && Math.abs(spot.middle - top - height / 2) < height / 2 + 0.5
}

/** The host a key in this direction leaves behind it: the browser moves no caret out of one. */
export function hostLeft(way: Way): HTMLElement | null {
  const { focusNode: node, focusOffset: offset } = getSelection()!
  const around = hostAround(node)
  if (around) return around
  if (node instanceof Text && isHollow(node)) {
    const next = node.parentElement!.nextElementSibling
    return isHost(next) ? next : null
  }
  const left = node instanceof Element ? node.childNodes[way < 0 ? offset : offset - 1] : undefined
  return isHost(left) ? left : null
}

/** Puts the caret at a place as the keys count it. */
export function goTo([index, offset]: Place): boolean {
  const host = closedKind(index) && offset > 0 ? hostOf({ id: null, index, offset: 0, spec: null }) : null
  if (!host) return setCursor([index, offset])
  standBeside(host, true)
  return true
}

/** The place one step on, over the break between two paragraphs; null at either end of the chapter. */
export function nextPlace(place: Place, way: Way): Place | null {
  const [index, offset] = place
  if (!atEdge(place, way)) return [index, offset + way]
  return blockAt(index + way) ? [index + way, way < 0 ? lengthOf(index - 1) : 0] : null
}

/** Puts the caret into the text beside a host, within its paragraph; false where none is drawn. */
export function intoText(host: HTMLElement, way: Way): boolean {
  const line = lineOf(host)
  if (!line) return false
  const walker = document.createTreeWalker(line, NodeFilter.SHOW_TEXT)
  walker.currentNode = host
  const step = () => way < 0 ? walker.previousNode() : walker.nextNode()
  for (let text = step() as Text | null; text; text = step() as Text | null) {
    if (!text.length || hostAround(text)) continue
    getSelection()!.collapse(text, way < 0 ? text.length : 0)
    layCaret()
    return true
  }
  return false
}
