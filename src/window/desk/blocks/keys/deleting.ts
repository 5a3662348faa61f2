import { blockText, type Block, type Place } from '../../../../common/editor'
import { desk } from '../../state'
import {
  applyEdit, applyMarks, breakNext, emptied, isBlank, isClosed, layCaret, nextTo, oneStep, onEdge, setCursor, tableEdge, type Stretch, type Taken,
} from '../../writing'
import { holdsWhole, standBeside } from '../hosts'
import { blockAt, closedKind, elementHere, lengthOf, openKind, type Found } from '../kinds'
import { heldRange, isBlankAt } from './arrows'
import { insideHere, onHold, outward, type Edge, type Inside } from './holds'
import { atEdge, elementBeside, goTo, hostLeft, hostOf, isApart, nextPlace, onRow, placeHere, type Way } from './sides'

// All that a deletion does beside what is more than its text: a table, a picture, a scene rule, an add-on's element. An
// element set apart is taken from its own row alone and a table's cells stay: from anywhere else the key first leads the
// caret there, so that no single one destroys a picture by accident.

/** A deleting key; answers whether it was spent. One that was not goes on to the text's own deletion, which asks `besideSolid`. */
export function deleteKey(way: Way): boolean {
  if (!getSelection()!.isCollapsed) return deleteHeld()
  const inside = insideHere()
  return (inside !== null && deleteInside(inside, way)) || deleteBeside(way)
}

const isSolid = (block: Block) => block.form === 'table' || isClosed(block)

/**
 * What the text's own deletion from a bare caret takes, by letter or by word. It never joins a sentence to a table or takes
 * what stands for more than text along: there it leads the caret on, and answers null. Only a blank paragraph beside it goes.
 */
export function besideSolid(at: Place, back: boolean, stretch: Stretch | null): Taken | null {
  const { blocks } = desk.view.openDoc!
  const way = back ? -1 : 1
  // Beside a picture or scene rule a word reaches as far as a letter does.
  const isBeside = isClosed(blocks[at[0]]) || (closedKind(at[0] + way) && atEdge(at, way))
  if (isBeside && deleteBeside(way)) return null
  if (!stretch || stretch[0][0] === stretch[1][0] || !blocks.slice(stretch[0][0], stretch[1][0] + 1).some(isSolid)) return stretch
  const over = at[0] + way
  const [here, next] = [blocks[at[0]], blocks[over]]
  // Where it stands further on, a deletion by words goes as far as the next paragraph.
  if (!(isSolid(here) || isSolid(next)) || isBlank(here) || isBlank(next)) {
    const gone = breakNext(at, back)
    // Where the blank paragraph was the caret's own, it stands beside the table then and not in it.
    return gone && here.form !== 'table' ? [gone[0], gone[1], back ? 'tail' : 'head'] : gone
  }
  // Out of a table over its own edge, into one onto the edge that is near.
  const onTable = here.form === 'table' && !tableEdge() ? onEdge(at[0], back ? 'head' : 'tail') : next.form === 'table' && onEdge(over, back ? 'tail' : 'head')
  if (onTable) layCaret()
  else setCursor([over, back ? Infinity : 0])
  return null
}

/** Takes an element out of the text, or off its paragraph, which stays and stands empty. */
function takeOut({ index, offset }: Pick<Found, 'index' | 'offset'>, caret: Place): void {
  const marks = closedKind(index)?.spec.block!.marks
  if (marks) applyMarks([index, 0], [index, 0], ({ blocks }) => { for (const mark of marks) delete blocks[index][mark] })
  else oneStep(() => applyEdit([index, offset], [index, offset + 1], at => at))
  goTo(caret)
}

/** Joins the blank paragraph beside an element with the element's, which stays as it is. */
function dropBlankBeside(element: number, blank: number): number {
  const { blocks } = desk.view.openDoc!
  const kept = structuredClone(blocks[element])
  const upper = Math.min(element, blank)
  const length = (index: number) => closedKind(index) ? 0 : lengthOf(index)
  oneStep(() => applyEdit([upper, length(upper)], [upper + 1, 0], at => {
    blocks[at[0]] = kept
    return at
  }))
  return upper
}

/** Beside an element. */
function deleteBeside(way: Way): boolean {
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
  oneStep(() => applyEdit(...stretch, at => at))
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
  oneStep(() => applyEdit(seam, [index, 0], at => at))
  const host = hostOf(last)
  if (host) standBeside(host, true)
  return true
}

/** A deleting key over a selection that the browser cannot delete. */
function deleteHeld(): boolean {
  const place = placeHere()
  const host = place && closedKind(place[0]) ? hostOf({ id: null, index: place[0], offset: 0, spec: null }) : null
  const selection = getSelection()!
  if (host && host.parentNode!.contains(selection.anchorNode) && host.parentNode!.contains(selection.focusNode) && holdsWhole(host, selection)) {
    takeOut({ index: place![0], offset: 0 }, [place![0], 0])
    return true
  }
  const range = heldRange()
  if (!range) return false
  oneStep(() => applyEdit(...range, emptied))
  return true
}

/** In a table and on its holds. */
function deleteInside(inside: Inside, way: Way): boolean {
  const { index, offset, length, edge, cells, cols, cell, spec: { block: kind } } = inside
  const { blocks } = desk.view.openDoc!
  const isEmpty = ([from, to]: readonly [number, number]) => from === to
  if (!edge && way < 0 && kind!.drop && cells.every(isEmpty)) {
    kind!.drop(index)
    return true
  }
  const beside = blocks[index + way] && blockText(blocks[index + way])
  if (edge) {
    if (way !== outward(edge)) return deleteFromHold(inside, edge)
    return Boolean(beside) && goTo(nextPlace([index, way < 0 ? 0 : length], way)!)
  }
  const row = Math.floor(cell / cols)
  if (way < 0 && isEmpty(cells[cell]) && kind!.dropRow && cells.length > cols && cells.slice(row * cols, (row + 1) * cols).every(isEmpty)) {
    kind!.dropRow(index, row)
    return true
  }
  if (offset !== cells[cell][way < 0 ? 0 : 1]) return false
  const next = cells[cell + way]
  if (next) return setCursor([index, next[way < 0 ? 1 : 0]])
  // The blank paragraph beside the table goes, which the text's own deletion does.
  return beside !== '' && onHold(index, way < 0 ? 'head' : 'tail')
}

/** From a hold into the table: a letter of the outermost cell goes, and the caret stays where it is. */
function deleteFromHold({ index, length, cells }: Inside, edge: Edge): boolean {
  const [from, to] = cells.at(edge === 'head' ? 0 : -1)!
  if (from === to) return true
  const stretch = nextTo([index, edge === 'head' ? 0 : length], edge === 'tail', false)
  if (stretch) oneStep(() => applyEdit(...stretch, at => at))
  return onHold(index, edge) || true
}
