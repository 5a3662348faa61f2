import { blockText, footOf, inheritedAt, insert, type Place } from '../../../common/editor'
import { rooms } from '../rooms'
import { desk } from '../state'
import { applyEdit, closeStep, numberAt, oneStep, pointIn, setCursor } from '../writing'

/** A correction of one paragraph: what stands at a place of its text, and what is to stand there. */
export interface Correction { at: number; was: string; now: string }

/**
 * Writes corrections of a paragraph as one step, the last one first in the list so that the places hold. Where the paragraph
 * reads otherwise by now nothing is written. Only the letters that differ are, and those stay as they were formatted.
 */
export function correct(index: number, corrections: readonly Correction[]): boolean {
  const doc = desk.view.openDoc
  const block = doc?.blocks[index]
  if (!doc || !block || corrections.some(({ at, was }) => blockText(block).slice(at, at + was.length) !== was)) return false
  oneStep(() => {
    for (const { at, was, now } of corrections) {
      const [head, tail] = sharedEnds(was, now)
      const from: Place = [index, at + head]
      const to: Place = [index, at + was.length - tail]
      const marks = from[1] < to[1] ? inheritedAt(doc, [index, from[1] + 1]) : undefined
      applyEdit(from, to, place => insert(doc, place, now.slice(head, now.length - tail), marks))
      setCursor([index, at + now.length])
    }
  })
  return true
}

/** The same for a word in a typed note at a sheet's foot. A citation reads what its source says. */
export function correctNote(line: HTMLElement, { at, was, now }: Correction): void {
  if (noteText(line)?.slice(at, at + was.length) !== was) return
  const from = at - numberAt(line)
  getSelection()!.setBaseAndExtent(...pointIn(line, from), ...pointIn(line, from + was.length))
  closeStep()
  // As if it were typed over the word.
  rooms.footnotes.footInput(line, new InputEvent('beforeinput', { inputType: 'insertText', data: now }))
  closeStep()
}

/** What a typed note says whose line this is; null for a citation or an entry of the list of sources, which say what a source does. */
export function noteText(line: HTMLElement): string | null {
  const entry = line.dataset.foot && desk.view.openDoc && footOf(desk.view.openDoc, line.dataset.foot)
  return entry && !entry.cite ? blockText({ runs: entry.runs }) : null
}

/** How much of their beginning and of their end two texts share, whole characters only. */
function sharedEnds(was: string, now: string): [head: number, tail: number] {
  const [one, other] = [[...was], [...now]]
  const most = Math.min(one.length, other.length)
  let head = 0
  while (head < most && one[head] === other[head]) head++
  let tail = 0
  while (tail < most - head && one.at(-1 - tail) === other.at(-1 - tail)) tail++
  return [one.slice(0, head).join('').length, one.slice(one.length - tail).join('').length]
}
