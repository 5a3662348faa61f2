// The edits of a chapter's text. Each changes the document it is handed, leaves every paragraph it touched sound
// and the others alone, and answers a place that is valid afterwards.
import { CELL, MARKS, SINGLES, blockText, type Block, type Doc, type Place, type Run } from './doc'
import { cleanRun, normalise } from './invariant'
import { blockLength, clamp, compare, inheritedAt, order, sliceRuns, stretches } from './places'
import { shaped } from './sieves'
import { cellCount } from './tables'

const SINGLE: ReadonlySet<unknown> = new Set(SINGLES)
const MARK: ReadonlySet<string> = new Set(MARKS)

/**
 * Takes the text of a range out, the paragraphs it reaches over becoming one new record, and answers where it stood.
 * The words of a table's cells go and the cells stay, unless the caller takes cells away (`takesCells`).
 */
export function remove(doc: Doc, from: Place, to: Place, takesCells = false): Place {
  const [a, b] = order(clamp(doc, from), clamp(doc, to))
  if (compare(a, b) === 0) return a
  const first = doc.blocks[a[0]]
  const last = doc.blocks[b[0]]
  const head = sliceRuns(first.runs, 0, a[1])
  const tail = sliceRuns(last.runs, b[1], Infinity)
  // The first paragraph stays, but one that gives up its last character gives up its shape with it.
  const shape = !head.length && tail.length ? last : first
  const cells = takesCells ? '' : cellsKept(first, last, shape, a, b)
  const block = shaped<Block>({ runs: [...head, { t: cells }, ...tail] }, shape)
  if (block.form !== 'table') for (const run of block.runs) run.t = run.t.replaceAll(CELL, ' ')
  doc.blocks.splice(a[0], b[0] - a[0] + 1, normalise(block))
  return a
}

/** The separators of a range that a table needs back, so that the cells behind it keep their columns. */
function cellsKept(first: Block, last: Block, shape: Block, a: Place, b: Place): string {
  if (shape.form !== 'table' || shape !== last) return ''
  const text = blockText(last)
  const start = first === last ? a[1] : 0
  const whole = first === last && start === 0 && b[1] === text.length
  return whole ? '' : CELL.repeat(cellCount(text.slice(start, b[1])) - 1)
}

/** Puts text in, a line feed being a paragraph's end, and answers the place behind it. Without marks it takes over those of its place. */
export function insert(doc: Doc, at: Place, text: string, marks?: object | null): Place {
  const [line, ...further] = text.split('\n')
  let place = insertRun(doc, clamp(doc, at), line, marks)
  for (const next of further) place = insertRun(doc, splitBlock(doc, place), next, marks)
  return place
}

/** Puts text of one paragraph in at a clamped place. An empty set of marks means plain text. */
function insertRun(doc: Doc, place: Place, text: string, marks?: object | null): Place {
  if (!text) return place
  const [index, offset] = place
  const block = doc.blocks[index]
  const run = cleanRun({ ...marks ?? inheritedAt(doc, place), t: text }) as Run
  block.runs = [...sliceRuns(block.runs, 0, offset), run, ...sliceRuns(block.runs, offset, Infinity)]
  normalise(block)
  return [index, offset + text.length]
}

/** Cuts a paragraph in two new records, as Enter does, and answers the head of the second. */
export function splitBlock(doc: Doc, at: Place): Place {
  const [index, offset] = clamp(doc, at)
  const block = doc.blocks[index]
  const head = shaped<Block>({ runs: sliceRuns(block.runs, 0, offset) }, block)
  const tail = shaped<Block>({ runs: sliceRuns(block.runs, offset, Infinity) }, block)
  // The rule and the picture stay above, and a fresh task is not ticked.
  delete tail.rule
  delete tail.image
  delete tail.ratio
  delete tail.done
  if (!tail.runs.length && SINGLE.has(tail.form)) delete tail.form
  doc.blocks.splice(index, 1, normalise(head), normalise(tail))
  return [index + 1, 0]
}

/** Sets one mark over a range, or clears it with a value no file could carry, and answers the range in order. */
export function setMark(doc: Doc, from: Place, to: Place, name: string, value: unknown): [Place, Place] {
  const [a, b] = order(clamp(doc, from), clamp(doc, to))
  if (!MARK.has(name)) return [a, b]
  for (const [block, start, end] of stretches(doc, a, b)) {
    if (start === end) continue
    const marked = sliceRuns(block.runs, start, end).map(piece => cleanRun({ ...piece, [name]: value }) as Run)
    block.runs = [...sliceRuns(block.runs, 0, start), ...marked, ...sliceRuns(block.runs, end, Infinity)]
    normalise(block)
  }
  return [a, b]
}

/** The end of a paragraph; the document's last where none is named. */
export function endOf(doc: Doc, block = doc.blocks.length - 1): Place {
  return [block, blockLength(doc.blocks[block])]
}
