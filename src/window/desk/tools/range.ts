import { marksOver, type MarksOver, type Range } from '../../../common/editor'
import { desk, type View } from '../state'
import { footLineOf, inSizeField, pen, selectionRange } from '../writing'

// What a format command acts on: the selection in the sheet, or the last one there while the focus is elsewhere. A range is
// true of its own chapter alone, so the chapter is held with it.

let last: { view: View; range: Range } | null = null

/** Whether the author is in a footnote. What stands there is no text of the chapter and has no formats. */
const inFootnote = () => Boolean(footLineOf(document.activeElement) ?? footLineOf(getSelection()!.anchorNode))

/** The passage or the bare caret a command acts on, or null. While a note is being written it is none: the note is not the chapter. */
export function toolRange(): Range | null {
  const { view } = desk
  if (!view.openDoc || !view.pages.length || inFootnote()) return null
  const range = selectionRange()
  if (range) last = { view, range }
  return last?.view === view ? last.range : null
}

/** Why there is no such range, as a text. */
export const noRange = (): string => !desk.view.openDoc ? 'tool.noText' : inFootnote() ? 'tool.inNote' : 'tool.noPlace'

/** The text of the chapter in force was moved by somebody else than the author, who goes on meaning the same passage. */
export function moveRange(moved: (range: Range) => Range): void {
  if (last?.view === desk.view) last.range = moved(last.range)
}

export function forgetRange(): void {
  last = null
}

export const isCaret = ([a, b]: Range): boolean => a[0] === b[0] && a[1] === b[1]

/** The passage of the chapter that the author sees held, also while a field of the toolbar has the browser's selection. */
export function heldPassage(): Range | null {
  const range = inSizeField() ? toolRange() : footLineOf(getSelection()!.anchorNode) ? null : selectionRange()
  return range && !isCaret(range) ? range : null
}

/** The marks over a range as the next keystroke would carry them. Null is a mark the range disagrees about. */
export function marksNow([a, b]: Range): MarksOver {
  const armed = Object.entries(pen.armed ?? {}).map(([name, value]) => [name, value ?? undefined])
  return { ...marksOver(desk.view.openDoc!, a, b), ...Object.fromEntries(armed) }
}
