import type { Place } from '../../../common/editor'
import { caretBack } from '../chapters'
import { footCaretTo, footRange } from '../footnotes'
import { drawSeen } from '../sheets'
import { rooms } from '../rooms'
import { desk } from '../state'
import { toolRange } from '../tools'
import { setRange } from '../writing'

// A search selects what it goes to, so that the author can type over it, and it keeps the keyboard where it is: in the browser
// a selection on the sheet takes the focus out of a field.

/** How much of the desk's edge is no good place for what the author is to see, in pixels. */
const EDGE = 48

/** Rolls the desk until a box of the window stands at its middle, sideways only as far as needed. */
export function rollToMiddle({ top, bottom, left, right }: DOMRect): void {
  const surface = desk.half.desk
  const seen = surface.getBoundingClientRect()
  surface.scrollTop += (top + bottom - seen.top - seen.bottom) / 2
  if (left < seen.left + EDGE || right > seen.right - EDGE) surface.scrollLeft += left < seen.left + EDGE ? left - seen.left - EDGE : right - seen.right + EDGE
  drawSeen()
}

/** Does something that gives the focus to the sheets, and gives it back. */
export function keepFocus<T>(work: () => T): T {
  const held = document.activeElement
  const done = work()
  if (held instanceof HTMLElement && held !== document.body && !desk.view.stack.contains(held)) held.focus({ preventScroll: true })
  return done
}

/** Selects a stretch of the chapter in force and brings it into view; false where it cannot be selected. `middle` rolls to it in any case. */
export function select(from: Place, to: Place, middle = false): boolean {
  return keepFocus(() => {
    rooms.writing.holdCaretStill()
    if (!setRange(from, to)) return false
    // The tools act on it from now on, though the focus goes back.
    rooms.tools.readTools()
    const box = getSelection()!.getRangeAt(0).getBoundingClientRect()
    const seen = desk.half.desk.getBoundingClientRect()
    const away = box.top < seen.top + EDGE || box.bottom > seen.bottom - EDGE || box.left < seen.left || box.right > seen.right
    if (middle || away) rollToMiddle(box)
    return true
  })
}

/** Notes where the author is before a field takes the focus. The browser tells of a caret that has just moved too late. */
export const notePlace = (): void => { toolRange() }

/** Gives the keyboard to the text: to what is selected there, or was last. */
export function backToText(): void {
  const { stack } = desk.view
  const node = getSelection()?.anchorNode ?? null
  const foot = footRange()
  if (foot) return void footCaretTo(foot.id, foot.from, foot.to)
  if (node && stack.contains(node)) return stack.focus({ preventScroll: true })
  const range = toolRange()
  rooms.writing.holdCaretStill()
  if (range) setRange(...range)
  else caretBack()
}
