import { compare, order, type Place, type Range } from '../../../common/editor'
import { floatingLeads } from '../../page/floating'
import { rooms } from '../rooms'
import { moveRange, toolRange } from '../tools'
import { domPlace, holdPassage, onEdge, selectionRange, setRange, shifted, tableEdge } from '../writing'

// What the author holds of the text while somebody else writes in it: it stays on its own words.

/** A stretch that gave way to new text, and the place behind that. */
export type Laid = [a: Place, b: Place, end: Place]
/** Where a range of the chapter stands after changes. */
export type Moved = (range: Range) => Range

/** What follows changes that were made one after the other. */
export const movedBy = (laid: readonly Laid[]): Moved => range => laid.reduce<Range>(([from, to], change) => {
  const start = carried(from, change)
  return [start, compare(from, to) === 0 ? start : carried(to, change, true)]
}, range)
export const pointBy = (moved: Moved) => (place: Place): Place => moved([place, place])[0]

/**
 * Where a held place stands once a stretch has given way to what ends at `end`. The end of a passage stays in front of what is
 * put in right behind it; a bare caret goes on behind it, as behind a typed letter.
 */
function carried(place: Place, [a, b, end]: Laid, ends = false): Place {
  const ahead = compare(place, a)
  if (ahead < 0 || (ahead === 0 && (ends || compare(a, b) < 0))) return place
  return compare(place, b) <= 0 ? end : shifted(place, b, end)
}

/** Holds caret and selection. What it answers has them on the same words again; null where the author is in no text of the chapter. */
export function holdSelection(): ((moved: Moved) => void) | null {
  const places = () => {
    const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection()!
    const [anchor, focus] = [domPlace(anchorNode, anchorOffset), domPlace(focusNode, focusOffset)]
    return anchor && focus && { anchorNode, focusNode, anchor, focus }
  }
  const held = places()
  if (!held) return null
  const edge = tableEdge()
  const active = document.activeElement
  const back = compare(held.focus, held.anchor) < 0
  // A passage may end on the picture or scene rule below it. What is put in at the end of its own text is not in it.
  const range = (compare(held.anchor, held.focus) !== 0 && selectionRange()) || order(held.anchor, held.focus)
  return moved => {
    const [from, to] = moved(range)
    const [anchor, focus] = back ? [to, from] : [from, to]
    const now = places()
    if (now?.anchorNode === held.anchorNode && now.focusNode === held.focusNode && compare(now.anchor, anchor) === 0 && compare(now.focus, focus) === 0) return
    rooms.writing.holdCaretStill()
    setRange(anchor, focus)
    if (edge) onEdge(focus[0], edge)
    // In the browser a selection takes the focus along.
    if (active !== document.activeElement && active instanceof HTMLElement && active !== document.body) active.focus({ preventScroll: true })
  }
}

/** What else means a place of the text: the passage a tool is to act on, and the list that stands at the caret. */
export function followHolds(moved: Moved): void {
  moveRange(moved)
  const range = CSS.highlights.has('hold') ? toolRange() : null
  if (range) holdPassage(range)
  if (floatingLeads()) rooms.blocks.insertsAsk()
}
