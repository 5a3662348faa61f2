// Places and ranges: their order, their bounds, and what holds at a place or over a range. Nothing here changes a document.
import { cellAligns, cellSpan } from './tables'
import { ALIGNS, MARKS, TABLE_ALIGN, copyRun, inherits, markKeys, markOf, type Align, type Block, type Doc, type Mark, type Marks, type Place, type Run } from './doc'
import { looseNumber } from './number'

/** The marks over a range; null where the range disagrees about one. */
export type MarksOver = { [M in Mark]?: Marks[M] | null }

/** Whether a value from outside has the form of a place. Whether the document has it is another question. */
export const isPlace = (value: unknown): value is Place =>
  Array.isArray(value) && value.length === 2 && value.every(part => Number.isInteger(part) && part >= 0)

/** Below 0 where `a` stands before `b`, 0 where they are equal, above 0 where it stands after. */
export function compare(a: Place, b: Place): number {
  if (a[0] !== b[0]) return a[0] - b[0]
  return a[1] === b[1] ? 0 : a[1] - b[1]   // two infinities are equal, their difference is no number
}

/** The two places, the earlier first. */
export function order(from: Place, to: Place): [earlier: Place, later: Place] {
  return compare(from, to) <= 0 ? [from, to] : [to, from]
}

/** A whole number from 0 to `max`, whatever came in. */
export function into(value: unknown, max: number): number {
  const number = typeof value === 'number' ? value : looseNumber(value)
  return Number.isNaN(number) ? 0 : Math.max(0, Math.min(max, Math.trunc(number)))
}

/** The place itself, or the nearest one the document has: places from before an edit may be stale. */
export function clamp(doc: Doc, place: Place): Place {
  const index = into(place[0], doc.blocks.length - 1)
  return [index, into(place[1], blockLength(doc.blocks[index]))]
}

/** The length of a paragraph's text, without joining it. */
export function blockLength(block: { runs: readonly Run[] }): number {
  let length = 0
  for (const run of block.runs) length += run.t.length
  return length
}

/** New runs over the text between two offsets, each with its marks; none of them is empty. */
export function sliceRuns(runs: readonly Run[], from: number, to: number): Run[] {
  const pieces: Run[] = []
  let start = 0
  for (const run of runs) {
    const end = start + run.t.length
    const head = Math.max(from, start)
    const tail = Math.min(to, end)
    if (head < tail) pieces.push(copyRun(run, run.t.slice(head - start, tail - start)))
    start = end
  }
  return pieces
}

/** The marks that hold at a place: at a boundary those of the run that ends there, at the head those of the first. */
export function marksAt(doc: Doc, place: Place): Marks {
  const [index, offset] = clamp(doc, place)
  const { runs } = doc.blocks[index]
  let left = runs[0]
  let end = 0
  for (const run of runs) {
    const start = end
    end += run.t.length
    if (start < offset && offset < end) return markPairs(run)
    if (run.t && end <= offset) left = run
  }
  return markPairs(left)
}

/** The marks a character typed at a place takes over: how text is written, never that something stands there. */
export function inheritedAt(doc: Doc, place: Place): Marks {
  return Object.fromEntries(Object.entries(marksAt(doc, place)).filter(([name]) => inherits(name)))
}

/** A run's marks without its text. */
function markPairs(run: Run): Marks {
  return Object.fromEntries(markKeys(run).map(name => [name, markOf(run, name)]))
}

/** The marks over a range, null for each the range disagrees about; for a cursor those the next keystroke is written in. */
export function marksOver(doc: Doc, from: Place, to: Place): MarksOver {
  const [a, b] = order(clamp(doc, from), clamp(doc, to))
  let over: Record<string, unknown> | null = null
  for (const [block, start, end] of stretches(doc, a, b)) {
    for (const piece of sliceRuns(block.runs, start, end)) {
      if (!over) { over = { ...markPairs(piece) }; continue }
      for (const name of MARKS) if (over[name] !== piece[name]) over[name] = null
    }
  }
  return over ?? marksAt(doc, a)
}

/** Each paragraph of an ordered, clamped range with the offsets the range covers in it. */
export function stretches(doc: Doc, a: Place, b: Place): [block: Block, from: number, to: number][] {
  return doc.blocks.slice(a[0], b[0] + 1).map((block, at) =>
    [block, at === 0 ? a[1] : 0, a[0] + at === b[0] ? b[1] : blockLength(block)])
}

/** Whether a run ends exactly at a place; the head of a paragraph is the end of none. */
export function runEndsAt(doc: Doc, place: Place): boolean {
  const [index, offset] = clamp(doc, place)
  let end = 0
  for (const run of doc.blocks[index].runs) {
    end += run.t.length
    if (end >= offset) return offset > 0 && end === offset
  }
  return false
}

/** The one alignment the paragraphs and cells of a range stand in, or null where they disagree. */
export function alignOver(doc: Doc, from: Place, to: Place, fallback: unknown): Align | null {
  const [a, b] = order(clamp(doc, from), clamp(doc, to))
  const base = alignFallback(fallback)
  const said = new Set(doc.blocks.slice(a[0], b[0] + 1).flatMap((block, at) => alignsIn(block, a[0] + at, a, b, base)))
  return said.size === 1 ? [...said][0] : null
}

/** The volume's alignment as a caller hands it in, justified where it is none. */
export function alignFallback(value: unknown): Align {
  return ALIGNS.find(align => align === value) ?? 'justify'
}

/** What one paragraph says of its alignment within an ordered range: a table one for each cell the range touches. */
function alignsIn(block: Block, index: number, a: Place, b: Place, base: Align): Align[] {
  if (block.form !== 'table') return [block.align ?? base]
  const own = cellAligns(block) ?? []
  const [first, last] = cellSpan(block, index, a, b)
  return Array.from({ length: last - first + 1 }, (_, at) => own[first + at] || block.align || TABLE_ALIGN)
}
