import { splitBlock, type Block, type Place } from '../../../../common/editor'
import { desk } from '../../state'
import { applyEdit, oneStep, openBlank, setCursor, splitUnder } from '../../writing'
import { standBeside } from '../hosts'
import { lengthOf, type Found } from '../kinds'
import { rowElement } from './arrows'
import { elementBeside, hostOf, placeHere } from './sides'

/** Enter beside an element. In front of one set apart it pushes the element down a line, behind it a line opens under it. */
export function breakBeside(soft: boolean): boolean {
  const place = placeHere()
  if (!place) return false
  const found = rowElement()
  if (!found) return soft && breakInSentence(place)
  const { index, offset } = found
  const behind = place[1] > offset
  const pushes = soft || !behind
  oneStep(() => found.id === null ? breakAtClosed(found, pushes) : breakAtAnchor(found, pushes))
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
  oneStep(() => applyEdit(place, place, at => splitBlock(desk.view.openDoc!, at)))
  return true
}
