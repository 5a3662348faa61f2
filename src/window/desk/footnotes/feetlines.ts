import { footOf, type Doc, type Footnote, type Place } from '../../../common/editor'
import { fillSheet, sheetOf } from '../sheets'
import { desk } from '../state'
import { boxLength, charsBefore, elementOf, footLineOf, keepStepCaret, layCaret, numberAt, pointIn } from '../writing'

// The drawn lines of a note at the foot of a sheet. One that goes on overleaf has a line on each; they carry no place of the
// chapter, so no gesture in them can reach its text.

/** A note that was typed. A citation is read from its source and no place to write in. */
export type TypedNote = Extract<Footnote, { cite?: undefined }>

export function typedNote(id: string | undefined): TypedNote | null {
  const entry = id && desk.view.openDoc ? footOf(desk.view.openDoc, id) : null
  return entry?.cite ? null : entry || null
}

/** The drawn lines of a note, from sheet to sheet. */
export const linesOf = (id: string): HTMLElement[] =>
  [...desk.view.stack.querySelectorAll<HTMLElement>(`.footline[data-foot="${CSS.escape(id)}"]`)]

/** Where a note's figure stands in the text. */
export function anchorPlace(id: string, { blocks }: Doc = desk.view.openDoc!): Place | null {
  for (const [block, { runs }] of blocks.entries()) {
    let offset = 0
    for (const run of runs) {
      if (run.o === id) return [block, offset]
      offset += run.t.length
    }
  }
  return null
}

/** The offset in its note that a position in a line stands for; null for a position elsewhere. */
const offsetIn = (line: HTMLElement, node: Node | null, offset: number): number | null =>
  node && line.contains(elementOf(node)) ? numberAt(line) + charsBefore(line, node, offset) : null

/** The note the selection stands in, and its two ends there. One that leaves the line counts as a caret where it begins. */
export function footRange(line = footLineOf(getSelection()?.anchorNode ?? null)): { id: string; from: number; to: number } | null {
  const selection = getSelection()
  if (!line || !selection?.rangeCount) return null
  const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0)
  const from = offsetIn(line, startContainer, startOffset)
  return from === null ? null : { id: line.dataset.foot!, from, to: offsetIn(line, endContainer, endOffset) ?? from }
}

/** Puts the caret into a note, or selects from one offset to another as far as the line reaches. False where the note is not drawn. */
export function footCaretTo(id: string, offset: number, end = offset): boolean {
  const holds = (one: HTMLElement, letters: number) => offset >= numberAt(one) && offset + letters <= numberAt(one) + boxLength(one)
  const found = () => {
    const lines = linesOf(id)
    // Where a note goes on overleaf, what is selected begins on that line, and not behind the one before.
    return (end > offset && lines.find(one => holds(one, 1))) || lines.find(one => holds(one, 0))
  }
  let line = found()
  // On a sheet that the browser passes over no line takes the focus.
  const far = line?.closest('.far')
  if (far) {
    fillSheet(sheetOf(far)!)
    line = found()
  }
  if (!line) return false
  line.contentEditable = 'true'
  const head = numberAt(line)
  const from = pointIn(line, offset - head)
  const to = end > offset ? pointIn(line, Math.min(end - head, boxLength(line))) : from
  getSelection()!.setBaseAndExtent(...from, ...to)
  line.focus({ preventScroll: true })
  keepStepCaret()
  layCaret()
  return true
}

/** The part in which a text is not as it was: where it begins, at the latest at `caret`, where it ended, and where it ends now. */
export function difference(was: string, now: string, caret = Infinity): { from: number; to: number; end: number } {
  const most = Math.min(was.length, now.length)
  let from = 0
  while (from < Math.min(most, caret) && was[from] === now[from]) from++
  let tail = 0
  while (tail < most - from && was.at(-1 - tail) === now.at(-1 - tail)) tail++
  return { from, to: was.length - tail, end: now.length - tail }
}
