import { splitBlock, type Block, type Place } from '../../../../common/editor'
import { desk } from '../../state'
import { applyEdit, applyMarks, emptied, nextTo, openBlank, oneStep, setCursor, splitUnder } from '../../writing'
import { holdsWhole, standBeside } from '../hosts'
import { blockAt, closedKind, elementHere, lengthOf, openKind, type Found } from '../kinds'
import { heldRange, isBlankAt, rowElement } from './arrows'
import { atEdge, elementBeside, goTo, hostLeft, hostOf, isApart, onRow, placeHere, type Way } from './sides'

// Deleting keys and Enter around elements. An element set apart is taken from its own row alone: from any other the key
// first leads the caret there, so that no single one destroys a picture by accident.

/** Takes an element out of the text, or off its paragraph, which stays and stands empty. */
function takeOut({ index, offset }: Pick<Found, 'index' | 'offset'>, caret: Place): void {
  const marks = closedKind(index)?.spec.block!.marks
  if (marks) applyMarks([index, 0], [index, 0], ({ blocks }) => { for (const mark of marks) delete blocks[index][mark] })
  else oneStep('element', () => applyEdit([index, offset], [index, offset + 1], at => at))
  goTo(caret)
}

/** Joins the blank paragraph beside an element with the element's, which stays as it is. */
function dropBlankBeside(element: number, blank: number): number {
  const { blocks } = desk.view.openDoc!
  const kept = structuredClone(blocks[element])
  const upper = Math.min(element, blank)
  const length = (index: number) => closedKind(index) ? 0 : lengthOf(index)
  oneStep('element', () => applyEdit([upper, length(upper)], [upper + 1, 0], at => {
    blocks[at[0]] = kept
    return at
  }))
  return upper
}

/** A deleting key beside an element. Answers whether it spent the key. */
export function deleteBeside(way: Way): boolean {
  const place = placeHere()
  if (!place) return false
  const [index] = place
  const near = elementBeside(place, way)
  if (isApart(near)) {
    const host = hostOf(near)
    if (!host) return false
    if (onRow(host)) takeOut(near, [index, near.offset])
    else standBeside(host, way < 0)
    return true
  }
  const far = elementBeside(place, way < 0 ? 1 : -1)
  if (isApart(far)) {
    const host = hostOf(far)
    return host !== null && onRow(host) && fromRow(far, place, way)
  }
  const next = index + way
  if (atEdge(place, way) && closedKind(next)) {
    const blank = isBlankAt(index) && !blockAt(index)!.form
    const element = blank ? dropBlankBeside(next, index) : next
    return goTo([element, way < 0 ? 1 : 0])
  }
  if (way < 0 && joinsUnder(place)) return true
  // Out of an element's hidden text the browser announces no deletion.
  const stretch = near || hostLeft(1) ? nextTo(place, way < 0, false) : null
  if (!stretch || atEdge(place, way)) return false
  oneStep('element', () => applyEdit(...stretch, at => at))
  return true
}

/** From beside an element on its row, away from it: only what is blank or another element goes. */
function fromRow(element: Found, place: Place, way: Way): boolean {
  const [index] = place
  const next = index + way
  if (!atEdge(place, way) || !blockAt(next)) return true
  const other = openKind(next) ? null : elementHere(next, way < 0 ? lengthOf(next) - 1 : 0)
  if (isApart(other)) {
    takeOut(other, place)
    return true
  }
  if (!isBlankAt(next)) return true
  const upper = dropBlankBeside(index, next)
  const host = hostOf({ ...element, index: upper })
  if (host) standBeside(host, way > 0)
  return true
}

/** At the head of a line under an element set apart that ends its paragraph: the line comes up behind it. */
function joinsUnder([index, offset]: Place): boolean {
  const { form } = blockAt(index)!
  const last = offset || form || !index || openKind(index - 1) ? null : elementHere(index - 1, lengthOf(index - 1) - 1)
  if (!isApart(last)) return false
  const seam: Place = [index - 1, lengthOf(index - 1)]
  oneStep('element', () => applyEdit(seam, [index, 0], at => at))
  const host = hostOf(last)
  if (host) standBeside(host, true)
  return true
}

/** A deleting key over a selection that the browser cannot delete. */
export function deleteHeld(): boolean {
  const place = placeHere()
  const host = place && closedKind(place[0]) ? hostOf({ id: null, index: place[0], offset: 0, spec: null }) : null
  const selection = getSelection()!
  if (host && host.parentNode!.contains(selection.anchorNode) && host.parentNode!.contains(selection.focusNode) && holdsWhole(host, selection)) {
    takeOut({ index: place![0], offset: 0 }, [place![0], 0])
    return true
  }
  const range = heldRange()
  if (!range) return false
  oneStep('element', () => applyEdit(...range, emptied))
  return true
}

/** Enter beside an element. In front of one set apart it pushes the element down a line, behind it a line opens under it. */
export function breakBeside(soft: boolean): boolean {
  const place = placeHere()
  if (!place) return false
  const found = rowElement()
  if (!found) return soft && breakInSentence(place)
  const { index, offset } = found
  const behind = place[1] > offset
  const pushes = soft || !behind
  oneStep('element', () => found.id === null ? breakAtClosed(found, pushes) : breakAtAnchor(found, pushes))
  if (!pushes) return setCursor([index + 1, 0])
  const host = hostOf({ ...found, index: index + 1 })
  if (host) standBeside(host, behind)
  return true
}

function breakAtClosed({ index, spec }: Found, pushes: boolean): void {
  applyEdit([index, 0], [index, 0], at => pushes ? splitUnder(at, spec!.block!.marks as (keyof Block)[]) : openBlank(index, true))
}

function breakAtAnchor({ index, offset }: Found, pushes: boolean): void {
  const doc = desk.view.openDoc!
  const at: Place = [index, pushes ? offset : offset + 1]
  const between = at[1] > 0 && at[1] < lengthOf(index)
  applyEdit(at, at, at => {
    const lower = splitBlock(doc, at)
    return between ? splitBlock(doc, lower) : lower
  })
}

/** A soft break beside a footnote's figure would part it from its word; a paragraph does. */
function breakInSentence(place: Place): boolean {
  if (!elementBeside(place, -1) && !elementBeside(place, 1)) return false
  oneStep('paragraph', () => applyEdit(place, place, at => splitBlock(desk.view.openDoc!, at)))
  return true
}
