import { blockText, clamp, type Place } from '../../../common/editor'
import { isHollow, SOFT_HOLD } from '../../pour'
import { intoLine } from '../sheets'
import { desk } from '../state'

// Between places of the chapter and positions on its drawn sheets. A place outlives every pour, a position none: whoever
// needs one across an edit keeps the place and asks again.
//
// A place is counted in a box: a table's cell, or the whole drawn piece of any other paragraph. The drawn text of a box has
// the characters of the chapter one for one, the hollow ones aside, which are there for the caret alone.

/** A node of the drawn sheets and an offset in it, as a selection holds them. */
export type Position = [node: Node, offset: number]

/** A drawn piece of a paragraph. Lines of footnotes and sources are none. */
export const PIECE = 'p[data-block]'

export const elementOf = (node: Node | null): Element | null => node instanceof Element ? node : node?.parentElement ?? null
/** The drawn piece that a node stands in. */
export const lineOf = (node: Node | null): HTMLElement | null => elementOf(node)?.closest<HTMLElement>(PIECE) ?? null
/** The line of a footnote at a sheet's foot that a node stands in. It is a writing place of its own. */
export const footLineOf = (node: Node | null): HTMLElement | null => elementOf(node)?.closest<HTMLElement>('.footline') ?? null

export const numberAt = (box: HTMLElement): number => Number(box.dataset.at)

/** Whether a text begins with the character that stands for a soft break: behind the `br` that draws it, or at the head of a sheet. */
export const beginsSoft = (text: Text) => text.previousSibling instanceof HTMLBRElement || (!text.previousSibling && text.data.startsWith(SOFT_HOLD))

/** How many characters of a box stand before a position; all of them where the position lies behind its last. */
export function charsBefore(box: Node, ...position: Position): number {
  const [node, offset] = intoLine(...position)
  const walker = document.createTreeWalker(box, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT)
  let count = 0
  for (let here = walker.nextNode(); here; here = walker.nextNode()) {
    const text = here instanceof Text && !isHollow(here) ? here : null
    // At the head of a line the break is behind the caret, on whichever side of its character the browser puts it.
    if (here === node) return count + (text ? Math.max(offset, beginsSoft(text) ? 1 : 0) : 0)
    if (text) count += text.length
  }
  return count
}

/** The piece of which a text is all that is drawn, as of most. Its places are counted without looking further. */
function bareLine(node: Node): HTMLElement | null {
  if (!(node instanceof Text) || node.previousSibling || node.nextSibling || node.data.startsWith(SOFT_HOLD)) return null
  const line = node.parentElement
  return line instanceof HTMLParagraphElement && line.dataset.block !== undefined ? line : null
}

/** The place of the chapter in force that a position names, or null where it names none. */
export function domPlace(node: Node | null, offset: number): Place | null {
  const { stack } = desk.view
  if (!node || !stack.contains(node)) return null
  const bare = bareLine(node)
  if (bare) return [Number(bare.dataset.block), numberAt(bare) + offset]
  const position = intoLine(node, offset)
  const piece = lineOf(position[0])
  if (!piece) return headPlace(position[0])
  const box = elementOf(position[0])!.closest<HTMLElement>('.cell, .tedge') ?? boxBefore(piece, position[0])
  return [Number(piece.dataset.block), numberAt(box) + charsBefore(box, ...position)]
}

/** The chapter's head is no text; what points at it means the text below. */
function headPlace(node: Node): Place | null {
  const first = elementOf(node)?.closest('.chead')?.parentElement?.querySelector<HTMLElement>(PIECE)
  return first ? [Number(first.dataset.block), numberAt(first)] : null
}

/** The boxes of a drawn piece, in their order. */
export function boxesOf(piece: HTMLElement): HTMLElement[] {
  const cells = [...piece.querySelectorAll<HTMLElement>('.cell:not(.filler)')]
  return cells.length ? cells : [piece]
}

/** Between the cells of a table the browser finds places where no text is, at its grips: they mean the end of the cell before. */
const boxBefore = (piece: HTMLElement, node: Node): HTMLElement =>
  boxesOf(piece).filter(box => box.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_FOLLOWING).at(-1) ?? piece

/** A range cut to the drawn paragraphs. From one sheet to the next it runs over notes and a running head, which are none of it. */
export function inText(range: Range): Range[] {
  const pieces = [...desk.view.stack.querySelectorAll(PIECE)].filter(piece => range.intersectsNode(piece))
  return pieces.map(piece => {
    const part = document.createRange()
    part.selectNodeContents(piece)
    if (part.comparePoint(range.startContainer, range.startOffset) === 0) part.setStart(range.startContainer, range.startOffset)
    if (part.comparePoint(range.endContainer, range.endOffset) === 0) part.setEnd(range.endContainer, range.endOffset)
    return part
  })
}

export function* textsIn(box: Node): Generator<Text> {
  const walker = document.createTreeWalker(box, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) yield walker.currentNode as Text
}

/** How many characters of the chapter a box holds. */
export function boxLength(box: Node): number {
  let length = 0
  for (const text of textsIn(box)) if (!isHollow(text)) length += text.length
  return length
}

/** The piece that an edit has just drawn in its place. The caret goes there next, and no other need be looked through. */
let justDrawn: HTMLElement | null = null
export const drewPiece = (line: HTMLElement): void => { justDrawn = line }

/** Where a place of the chapter in force is drawn; null where its sheet stands empty. At a page break the sheet above answers. */
export function placeDom(place: Place): Position | null {
  const { openDoc, stack } = desk.view
  if (!openDoc) return null
  const [block, offset] = clamp(openDoc, place)
  const near = justDrawn
  justDrawn = null
  if (near?.dataset.block === String(block) && stack.contains(near)) {
    const into = offset - numberAt(near)
    if (into > 0 && into <= boxLength(near)) return pointIn(near, into)
  }
  for (const piece of stack.querySelectorAll<HTMLElement>(`p[data-block="${block}"]`)) {
    for (const box of boxesOf(piece)) {
      const into = offset - numberAt(box)
      if (into >= 0 && into <= boxLength(box)) return pointIn(box, into)
    }
  }
  return null
}

/** The position so many characters into a box. Between two runs it is the end of the earlier one. */
export function pointIn(box: Element, want: number): Position {
  let count = 0
  let held: Position | null = null
  for (const text of textsIn(box)) {
    if (isHollow(text)) {
      // A caption belongs to no place; of the other holds the caret stands behind, where the browser paints it right.
      if (box.firstElementChild?.classList.contains('pict')) break
      return [text, text.length]
    }
    const end = count + text.length
    const host = text.parentElement!.closest<HTMLElement>('.elementmark')
    // No caret stands in what an add-on has drawn.
    const at = host?.contentEditable === 'false' ? [...host.parentNode!.childNodes].indexOf(host) : -1
    if (want === end && text.length && host) held = at < 0 ? [text, text.length] : [host.parentNode!, at + 1]
    // Behind a soft break begins another line, and the place in front of it is on the one before.
    else if (want === count && text.previousSibling instanceof HTMLBRElement) return held ?? [text.parentNode!, [...text.parentNode!.childNodes].indexOf(text.previousSibling)]
    else if (want <= end) return at < 0 ? [text, want - count] : [host!.parentNode!, at]
    count = end
  }
  // In front of a tick box the browser would answer Enter with a line break.
  return held ?? [box, box.firstElementChild?.classList.contains('tick') ? 1 : 0]
}

/** The position in front of a drawn element or behind it. A scene rule has a hold on either side, and the second is its host. */
export function positionBeside(host: Element, behind: boolean): Position {
  if (!host.classList.contains('hair')) return [host.parentNode!, [...host.parentNode!.childNodes].indexOf(host as HTMLElement) + (behind ? 1 : 0)]
  const text = (behind ? host : host.previousElementSibling!).firstChild!
  // In front of a character without width the browser paints no caret.
  return [text, text.nodeValue!.length]
}

/** The place stepped back over the white space in front of it; the very same one where there is none. */
export function backOverSpace(place: Place): Place {
  const block = desk.view.openDoc?.blocks[place[0]]
  if (!block) return place
  const ahead = blockText(block).slice(0, place[1])
  const offset = ahead.trimEnd().length
  return offset === ahead.length ? place : [place[0], offset]
}
