import { endOf } from '../../../common/editor'
import { clamp as into } from '../../../common/number'
import { floatingLeads } from '../../page/floating'
import { drawAround, fillSheet, isBare, rollTo } from '../sheets'
import { desk } from '../state'
import { onStack } from '../views'
import { layCaret } from './caret'
import { drawnAt } from './cursor'
import { leaveOpening, toLineHead } from './dropcap'
import { domPlace, elementOf, footLineOf, lineOf, PIECE, placeDom } from './places'
import { aimAt, beforeRest, layerScale, lineBreakAt, spotAt } from './spot'

// Steps of the caret by key. The browser takes them, as in any text; where sheets, holds and pages make it stumble it gets
// help, so that one press is one step.

/** How much of the desk a page key rolls by; the rest stays in view. */
const PAGE_SHARE = 0.85

/** The positions between two places: at the end of a table's sheet there is one for each of its grips. */
const POSITIONS_MOST = 20

/** What tells one place to stand from the next: the place in the chapter, and the hold where there is one. */
function stopNow(): string {
  const { focusNode, focusOffset } = getSelection()!
  const hold = elementOf(focusNode)?.closest('.hollow:not(.filler > *)')
  return `${domPlace(focusNode, focusOffset)} ${hold ? [...hold.parentNode!.children].indexOf(hold) : ''}`
}

/** At a page break, at a soft break and beside a hold the browser has several positions where the author sees one place. */
function stepAside(way: 'left' | 'right', extend: boolean, byWord: boolean): void {
  const selection = getSelection()!
  const once = !selection.isCollapsed && !extend
  const before = stopNow()
  for (let tries = 0; tries < POSITIONS_MOST; tries++) {
    selection.modify(extend ? 'extend' : 'move', way, byWord ? 'word' : 'character')
    if (once || stopNow() !== before) return
  }
}

/** The end of a line is behind its last letter. The browser goes behind the space as well, and what is typed there begins the next line. */
function toLineEnd(): void {
  const selection = getSelection()!
  selection.modify('move', 'forward', 'lineboundary')
  const { focusNode: node, focusOffset: offset } = selection
  if (node && lineBreakAt(node, offset) && node.nodeValue![offset - 1] === ' ') selection.collapse(node, offset - 1)
}

/** Draws the sheet at the chapter's head or end: the browser finds its way only to text that stands. */
function drawEdge(end: boolean): void {
  const { openDoc, pages } = desk.view
  if (!openDoc || !pages.length) return
  // The last sheet may hold less than was reckoned, and the end stand on one that is still to be laid.
  if (end) drawnAt(endOf(openDoc))
  let at = end ? desk.view.pages.length - 1 : 0
  fillSheet(at)
  while (at && isBare(at)) fillSheet(--at)
}

/** Notes at the foot of the first sheet stand ahead of its text, and the browser goes no further than to them. */
function toHead(extend: boolean): void {
  const position = placeDom([0, 0])
  if (position) extend ? getSelection()!.extend(...position) : getSelection()!.collapse(...position)
}

/** Leaves the head of a line that begins within a word for the line above or below, or for its own end. */
function fromRest(key: string): void {
  const { left, top, height } = desk.half.caret.getBoundingClientRect()
  const middle = top + height / 2
  const line = parseFloat(getComputedStyle(lineOf(getSelection()!.focusNode)!).lineHeight) * layerScale() || height
  const position = key === 'End' ? positionNear(Infinity, middle) : positionNear(left, middle + (key === 'ArrowUp' ? -line : line))
  if (position) getSelection()!.collapse(...position)
}

/** Rolls the desk by a page and takes the caret along, so that it stays where the author is looking. */
function stepPage(down: boolean, extend: boolean): void {
  const { desk: surface } = desk.half
  const selection = getSelection()!
  const spot = spotAt(selection.focusNode!, selection.focusOffset, layerScale())
  if (!spot) return
  const want = (down ? 1 : -1) * surface.clientHeight * PAGE_SHARE
  const { scrollTop } = surface
  rollTo(Math.max(0, scrollTop + want))
  // At either end of the paper the caret goes the rest of the way alone.
  const position = positionNear(spot.left, spot.middle + want - (surface.scrollTop - scrollTop))
  if (!position) return
  extend ? selection.extend(...position) : selection.collapse(...position)
  layCaret()
}

/** The position in the chapter in force nearest to a point of the window, among the lines on the screen. */
function positionNear(x: number, y: number): [Node, number] | null {
  const view = desk.half.desk.getBoundingClientRect()
  const half = layerScale() / 2
  let nearest = null as { piece: HTMLElement; x: number; y: number; away: number } | null
  for (const piece of desk.view.stack.querySelectorAll<HTMLElement>(PIECE)) {
    const { left, right, top, bottom } = piece.getBoundingClientRect()
    const line = Math.min(parseFloat(getComputedStyle(piece).lineHeight) * half || 1, (bottom - top) / 2)
    const [first, last] = [Math.max(top, view.top) + line, Math.min(bottom, view.bottom) - line]
    if (first > last) continue
    const [inX, inY] = [into(x, left + 1, right - 1), into(y, first, last)]
    const away = Math.hypot(x - inX, y - inY)
    if (!nearest || away < nearest.away) nearest = { piece, x: inX, y: inY, away }
  }
  if (!nearest) return null
  aimAt(nearest.y)
  const found = document.caretPositionFromPoint(nearest.x, nearest.y)
  return found && nearest.piece.contains(found.offsetNode) ? [found.offsetNode, found.offset] : [nearest.piece, 0]
}

// Where a key leads and how far it deletes the browser reads off the drawn text. Beside sheets that stand empty, because the
// author reads elsewhere, a step or a deletion would reach to the next one that does not. Before every other hand on the key.
onStack('keydown', event => {
  const { key, shiftKey, ctrlKey, altKey, metaKey } = event
  // A letter leads to no other sheet.
  if (key.length > 1) drawAround(getSelection()?.focusNode ?? null)
  if ((key !== 'End' && key !== 'ArrowDown') || ctrlKey || altKey || metaKey || floatingLeads()) return
  if (!leaveOpening(shiftKey) && key === 'End') event.preventDefault()
}, true)

onStack('keydown', event => {
  const { key, shiftKey, ctrlKey } = event
  if (key.length === 1) return
  const selection = getSelection()
  if (event.defaultPrevented || event.altKey || event.metaKey || event.isComposing || floatingLeads()) return
  if (!selection?.rangeCount || !desk.view.stack.contains(selection.focusNode) || footLineOf(selection.focusNode)) return
  const rest = !shiftKey && !ctrlKey && selection.isCollapsed && beforeRest(selection.focusNode!, selection.focusOffset)
  if (rest && (key === 'ArrowUp' || key === 'ArrowDown' || key === 'End')) fromRest(key)
  else if (key === 'ArrowLeft' || key === 'ArrowRight') stepAside(key === 'ArrowLeft' ? 'left' : 'right', shiftKey, ctrlKey)
  else if (key === 'End' && !shiftKey && !ctrlKey) toLineEnd()
  else if (key === 'Home' && !ctrlKey) toLineHead(shiftKey)
  else if ((key === 'Home' || key === 'End') && ctrlKey) {
    drawEdge(key === 'End')
    if (key === 'End') return
    toHead(shiftKey)
  }
  else if ((key === 'PageDown' || key === 'PageUp') && !ctrlKey) stepPage(key === 'PageDown', shiftKey)
  else return
  event.preventDefault()
})
