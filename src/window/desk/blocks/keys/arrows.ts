import { compare, type Place } from '../../../../common/editor'
import { clamp } from '../../../../common/number'
import { bodyOf, sheetOf } from '../../sheets'
import { desk } from '../../state'
import {
  aimAt, beforeRest, boxesOf, boxLength, caretSpot, cursorPlace, domPlace, layCaret, layerScale, lineOf, numberAt, placeDom, rangePlaces, setCursor, setRange, type Position,
} from '../../writing'
import { drawnBox, HOST, standBeside } from '../hosts'
import { blockAt, closedKind, elementHere, lengthOf, openKind, type Found } from '../kinds'
import { openBelow } from '../picking'
import { insideHere, type Inside } from './holds'
import { atEdge, elementBeside, goTo, hostAround, hostAhead, hostLeft, hostOf, intoText, isApart, nextPlace, onRow, placeHere, type Way } from './sides'

// Steps of the caret around elements. Each answers whether it spent the key.

/** The element at a paragraph's edge that faces `way`, where it is one set apart. */
function apartAtEdge(index: number, way: Way): Found | null {
  const found = openKind(index) ? null : elementHere(index, way < 0 ? 0 : lengthOf(index) - 1)
  return isApart(found) ? found : null
}

function beside(found: Found | null, behind: boolean): boolean {
  const host = found && hostOf(found)
  if (!host) return false
  standBeside(host, behind)
  return true
}

/** An arrow to the side: over an element in the sentence, onto the row of one set apart and then over it. */
export function stepAcross(way: Way): boolean {
  const place = placeHere()
  if (!place) return false
  const near = elementBeside(place, way)
  if (isApart(near)) {
    const host = hostOf(near)
    return host !== null && beside(near, onRow(host) ? way > 0 : way < 0)
  }
  if (near) return goTo([place[0], place[1] + way])
  const next = atEdge(place, way) ? apartAtEdge(place[0] + way, way < 0 ? 1 : -1) : null
  if (next) {
    const own = apartAtEdge(place[0], way)
    const host = own && hostOf(own)
    return beside(next, host && onRow(host) ? way > 0 : way < 0)
  }
  const left = hostLeft(way)
  if (!left) return false
  if (!atEdge(place, way) && left.dataset.stand === 'apart' && intoText(left, way)) return true
  const to = nextPlace(place, way)
  return to !== null && goTo(to)
}

/** Home and End on the row of an element set apart: its two sides. */
export function stepToSide(behind: boolean): boolean {
  const found = rowElement()
  return found !== null && beside(found, behind)
}

/** End on a line of text. The browser stops in front of an add-on's drawing that ends the line, and off one it leaves the line. */
export function stepToEnd(): boolean {
  const selection = getSelection()!
  const spot = caretSpot(layerScale())
  if (!spot) return false
  const passDrawings = () => {
    for (let host = hostAhead(); host; host = hostAhead()) {
      const { top, height } = host.getBoundingClientRect()
      if (Math.abs(spot.middle - top - height / 2) > spot.line / 2) return
      selection.collapse(host.parentNode, [...host.parentNode!.childNodes].indexOf(host) + 1)
    }
  }
  passDrawings()
  selection.modify('move', 'forward', 'lineboundary')
  passDrawings()
  layCaret()
  return true
}

/** The element set apart on whose row the caret stands. */
export function rowElement(): Found | null {
  const place = placeHere()
  for (const way of [1, -1] as const) {
    const found = place && elementBeside(place, way)
    const host = isApart(found) ? hostOf(found) : null
    if (host && onRow(host)) return found
  }
  return null
}

/**
 * An arrow up or down. The browser knows no row on which nothing can be typed and would step over an element that stands
 * alone on its own.
 */
export function stepRows(way: Way): boolean {
  const place = placeHere()
  if (!place) return false
  const found = rowElement()
  return found ? offRow(found, way) : stopAtRow(way)
}

function offRow(found: Found, way: Way): boolean {
  const { index, offset } = found
  const past: Place = [index, way < 0 ? offset : offset + 1]
  if (!atEdge(past, way)) return intoText(hostOf(found)!, way) || goTo(past)
  const next = nextPlace(past, way)
  if (next) return goTo(next)
  if (way > 0) openBelow(index)
  return way > 0
}

function stopAtRow(way: Way): boolean {
  const selection = getSelection()!
  const spot = caretSpot(layerScale())
  const sheet = sheetOf(selection.focusNode!)
  const body = sheet === null ? null : bodyOf(sheet)
  // From the head of a line that begins within a word the browser counts from the line above.
  if (!spot || !body || beforeRest(selection.focusNode!, selection.focusOffset)) return false
  const { left, middle, line } = spot
  const [row] = [...body.querySelectorAll<HTMLElement>(`${HOST}[data-stand="apart"]`)].flatMap(host => {
    const { top, height } = host.getBoundingClientRect()
    const away = (top + height / 2 - middle) * way
    return away > line / 2 ? { host, away } : []
  }).sort((one, other) => one.away - other.away)
  if (!row && !body.querySelector('.tedge')) return false
  selection.modify('move', way < 0 ? 'backward' : 'forward', 'line')
  const inside = insideHere()
  const now = caretSpot(layerScale())
  const moved = now ? (now.middle - middle) * way : Infinity
  if (row && (moved > row.away || moved < 1)) {
    const box = drawnBox(row.host)
    standBeside(row.host, left > box.left + box.width / 2)
  } else if (inside) intoTable(inside.index, way, left)
  else {
    const at = cursorPlace()
    if (at) setCursor(at)
  }
  return true
}

/** The drawn boxes that hold text, from the head of the paragraph on. */
const boxesAt = (index: number) => [...desk.view.stack.querySelectorAll<HTMLElement>(`p[data-block="${index}"]`)].flatMap(boxesOf)

/** Puts the caret into the first line of a drawn box, or the last, as near as can be to `x`. */
function intoBox(box: HTMLElement, way: Way, x: number): void {
  box.scrollIntoView({ block: 'nearest' })
  const text = document.createRange()
  text.selectNodeContents(box)
  const lines = text.getClientRects()
  const line = lines[way > 0 ? 0 : lines.length - 1] ?? box.getBoundingClientRect()
  const { left, right } = box.getBoundingClientRect()
  const y = line.top + line.height / 2
  const found = document.caretPositionFromPoint(clamp(x, left + 1, right - 1), y)
  aimAt(y)
  if (!found || !box.contains(found.offsetNode)) return void setCursor([Number(lineOf(box)!.dataset.block), numberAt(box) + (way < 0 ? boxLength(box) : 0)])
  getSelection()!.collapse(found.offsetNode, found.offset)
  layCaret()
}

/** From outside into the row that is met first. */
function intoTable(index: number, way: Way, x: number): void {
  const boxes = boxesAt(index)
  const row = boxes.at(way > 0 ? 0 : -1)!.dataset.row
  const cells = boxes.filter(box => box.dataset.row === row)
  intoBox(cells.findLast(cell => cell.getBoundingClientRect().left <= x) ?? cells[0], way, x)
}

/** Up and down in a table: a line on within the cell, else into the next row, else out of the table. The browser would go on to the next cell. */
export function stepInside({ index, edge, cell, cols }: Inside, way: Way): boolean {
  const selection = getSelection()!
  const spot = caretSpot(layerScale())
  const boxes = boxesAt(index)
  const home = boxes[cell]
  if (!spot || !home) return false
  if (!edge) {
    selection.modify('move', way < 0 ? 'backward' : 'forward', 'line')
    const now = home.contains(selection.focusNode) ? caretSpot(layerScale()) : null
    if (now && (now.middle - spot.middle) * way > 1) return true
    const next = boxes[cell + way * cols]
    if (next) {
      intoBox(next, way, spot.left)
      return true
    }
  }
  const to = index + way
  const [line] = closedKind(to) || openKind(to) ? [] : boxesAt(to).slice(way > 0 ? 0 : -1)
  if (line) intoBox(line, way, spot.left)
  else if (openKind(to)) intoTable(to, way, spot.left)
  else if (blockAt(to)) goTo([to, way < 0 ? lengthOf(to) : 0])
  else if (!edge) setCursor([index, way < 0 ? 0 : Infinity])
  return true
}

/** The moving end of a selection goes over an element as over a letter. */
export function extendAcross(way: Way): boolean {
  const { anchorNode, anchorOffset } = getSelection()!
  const place = placeHere()
  const anchor = domPlace(anchorNode, anchorOffset)
  if (!place || !anchor || !(elementBeside(place, way) || hostLeft(way))) return false
  const to = nextPlace(place, way)
  if (!to) return false
  if (!closedKind(anchor[0]) && !closedKind(to[0])) return setRange(anchor, to)
  // No place of the chapter tells on which side of a picture an end stands, so the other one is left alone.
  const host = closedKind(to[0]) && to[1] > 0 ? hostOf({ id: null, index: to[0], offset: 0, spec: null }) : null
  const position: Position | null = host ? [host.parentNode!, [...host.parentNode!.childNodes].indexOf(host) + 1] : placeDom(to)
  if (!position) return false
  getSelection()!.extend(...position)
  layCaret()
  return true
}

/** The stretch of a selection that has an end in an element's hidden text, which the browser can neither delete nor leave. */
export function heldRange(): [Place, Place] | null {
  const selection = getSelection()!
  if (![selection.anchorNode, selection.focusNode].some(node => hostAround(node)?.dataset.element)) return null
  const range = rangePlaces(selection.getRangeAt(0))
  return range && compare(...range) !== 0 ? range : null
}

/** An arrow lets such a selection go at the end it points to. */
export function collapseHeld(way: Way): boolean {
  const range = heldRange()
  return range !== null && setCursor(range[way < 0 ? 0 : 1])
}

export const isBlankAt = (index: number): boolean => {
  const block = blockAt(index)
  return Boolean(block) && !closedKind(index) && !openKind(index) && lengthOf(index) === 0
}
