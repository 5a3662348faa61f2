import { onKey } from '../../page'
import { isHollow } from '../../pour'
import { desk } from '../state'
import { elementOf, footLineOf, lineOf } from './places'

// Where the caret stands on the screen. It is only measured: nothing is put into the text for it.

/** In pixels of the window: the bar's left edge, the middle of its line, and the height of that line's own caret. */
export interface Spot { left: number; middle: number; line: number }

/** A line's own caret in the type size of its text, learned from every caret the browser measures. It is the typeface's. */
let caretRatio = 1.25
let learned: { from: Node | null; height: number; scale: number } = { from: null, height: 0, scale: 0 }

/** How large the layer of the caret is shown. */
export const layerScale = (): number => desk.half.scale

const sizeOf = (element: Element) => parseFloat(getComputedStyle(element).fontSize) || 0

/** The caret's spot, or null where none is to be drawn. `scale` is the layer's. */
export function caretSpot(scale: number): Spot | null {
  const { stack } = desk.view
  const selection = getSelection()
  const held = document.activeElement
  if (held !== stack && !(footLineOf(held) && stack.contains(held))) return null
  if (!selection?.rangeCount || !selection.isCollapsed) return null
  const { startContainer, startOffset } = selection.getRangeAt(0)
  return stack.contains(startContainer) ? spotAt(startContainer, startOffset, scale) : null
}

/** Where a caret at a position of the drawn text would stand. */
export function spotAt(node: Node, offset: number, scale: number): Spot | null {
  // Only behind a hold's character is there a box to measure.
  if (node instanceof Text && isHollow(node)) offset = node.length
  const box = atLineBreak(node, offset) ?? measure(node, offset, offset).getBoundingClientRect()
  if (box.height) {
    // Nothing new is to be learned from the next letter.
    if (node !== learned.from || box.height !== learned.height || scale !== learned.scale) {
      learned = { from: node, height: box.height, scale }
      // Of the text at the caret, not of its paragraph: a run set larger would teach a ratio that is not the typeface's.
      const size = sizeOf(elementOf(node)!)
      if (size) caretRatio = box.height / (size * scale)
    }
    return { left: box.left, middle: box.top + box.height / 2, line: box.height }
  }
  return besideMark(node, offset, scale) ?? inEmpty(node, offset, scale)
}

const measured = document.createRange()
function measure(node: Node, from: number, to: number): Range {
  measured.setStart(node, from)
  measured.setEnd(node, to)
  return measured
}

/** A position where a line ends: the letters before and behind it, and whether it parts a word with a hyphen of its own. */
interface LineBreak { before: DOMRect; after: DOMRect; hyphened: boolean }

export function lineBreakAt(node: Node, offset: number): LineBreak | null {
  if (!(node instanceof Text) || !offset || offset === node.length) return null
  const [before] = measure(node, offset - 1, offset).getClientRects()
  // The hyphen counts as part of the letter behind it.
  const letters = measure(node, offset, offset + 1).getClientRects()
  const after = letters[letters.length - 1]
  return before?.height && after?.height && after.top > before.top + before.height / 2 ? { before, after, hyphened: letters.length > 1 } : null
}

/**
 * Such a position is both the end of a line and the head of the next. The browser knows at which of the two its caret is
 * and tells nobody, so it is worked out from what moved it: `aim` is the height at which the caret was sent to a line.
 */
let aim: number | null = null
let chosen: { node: Node; offset: number; tail: boolean } | null = null
const isChosen = (node: Node, offset: number) => chosen?.node === node && chosen.offset === offset

function atLineBreak(node: Node, offset: number): { left: number; top: number; height: number } | null {
  const ends = lineBreakAt(node, offset)
  if (!ends) return null
  const { before, after, hyphened } = ends
  if (aim !== null) chosen = { node, offset, tail: Math.abs(before.top + before.height / 2 - aim) < Math.abs(after.top + after.height / 2 - aim) }
  const tail = isChosen(node, offset) ? chosen!.tail : hyphened
  return tail ? { left: before.right, top: before.top, height: before.height } : { left: after.left, top: after.top, height: after.height }
}

/** Whether the caret stands in front of the rest of a parted word. The browser has it at the end of the line above all the same. */
export const beforeRest = (node: Node, offset: number): boolean => isChosen(node, offset) && !chosen!.tail && lineBreakAt(node, offset)?.hyphened === true

const LINES_ON: Readonly<Record<string, number>> = { Home: 0, End: 0, ArrowUp: -1, ArrowDown: 1 }
onKey(({ key }) => {
  if (!(key in LINES_ON)) {
    if (key.length === 1 || key.startsWith('Arrow')) aim = chosen = null
    return
  }
  const { top, height } = desk.half.caret.getBoundingClientRect()
  aim = height ? top + height / 2 + LINES_ON[key] * height : null
}, true)
addEventListener('pointerdown', event => { aim = event.clientY }, true)
export const aimAt = (height: number): void => { aim = height }

const MARKS = '.footmark, .citemark, .elementmark'

/** Beside an anchor or a picture, whose own character takes no room. A mark's figure belongs to it. */
function besideMark(node: Node, offset: number, scale: number): Spot | null {
  let mark = elementOf(node)!.closest(MARKS)
  let behind = offset > 0
  if (!mark && node instanceof Element) {
    const next = node.childNodes[offset]
    const before = node.childNodes[offset - 1]
    mark = [next, before].find((child): child is Element => child instanceof Element && child.matches(MARKS)) ?? null
    behind = mark !== next
  }
  const line = mark && (lineOf(mark) ?? footLineOf(mark))
  if (!mark || !line) return null
  const { left, right, top, height } = mark.getBoundingClientRect()
  const middle = top + height / 2
  const edge = behind ? right : left
  if (mark instanceof HTMLImageElement) return { left: edge, middle, line: sizeOf(line) * scale * caretRatio }
  const row = [...rectsOf(line)].find(rect => rect.top <= middle && middle <= rect.bottom)
  return row ? { left: edge, middle: row.top + row.height / 2, line: row.height } : null
}

/** In a paragraph without text the browser measures no caret. After a pour the selection may even stand on the stack itself. */
function inEmpty(node: Node, offset: number, scale: number): Spot | null {
  const line = lineOf(node) ?? footLineOf(node) ?? lineBelow(node, offset)
  if (!line) return null
  const [first] = rectsOf(line, line.firstElementChild?.classList.contains('tick') ? 1 : 0)
  return first ? { left: first.left, middle: first.top + first.height / 2, line: sizeOf(line) * scale * caretRatio } : null
}

function lineBelow(node: Node, offset: number): HTMLElement | null {
  if (!(node instanceof Element)) return null
  const child = node.childNodes[offset]
  if (child instanceof HTMLElement) return child.matches('p') ? child : child.querySelector('p')
  return [...node.querySelectorAll('p')].at(-1) ?? null
}

/** The boxes of what a line holds, from a child on. */
export function rectsOf(line: Element, from = 0): DOMRectList {
  const range = document.createRange()
  range.setStart(line, from)
  range.setEnd(line, line.childNodes.length)
  return range.getClientRects()
}
