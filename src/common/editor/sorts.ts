// What a paragraph is: its sort, its level in a list, its tick, its leading and its alignment.
// Each operation takes the paragraphs a range touches whole, however little of them it covers.
import { ALIGNS, DEPTH_MOST, FORMS, TABLE_ALIGN, blockText, dropRule, leadOf, type Align, type Block, type Doc, type Form, type Place } from './doc'
import { normalise } from './invariant'
import { levelOf, listOf } from './lists'
import { alignFallback, clamp, order } from './places'
import { cellAligns, cellCount, cellSpan } from './tables'
import { emptyTable, fillTable } from './grid'

/** A picture or scene rule, which has no sort. Among other paragraphs it is passed over. */
const isClosed = (block: Block) => Boolean(block.image || block.rule)

/** The sort all paragraphs of a range share, '' for ordinary text, or null where they differ. */
export function formOver(doc: Doc, from: Place, to: Place): Form | '' | null {
  const blocks = blocksIn(doc, ...span(doc, from, to))
  const forms = new Set(blocks.filter(block => !isClosed(block)).map(block => block.form ?? ''))
  return forms.size > 1 ? null : [...forms][0] ?? ''
}

/** The leading all paragraphs of a range share, '' for the volume's, or null where they differ. */
export function leadOver(doc: Doc, from: Place, to: Place): number | '' | null {
  return shared(doc, from, to, block => block.lineHeight ?? '')
}

/**
 * Gives every paragraph of a range a sort; what is none makes ordinary text. A rule or picture alone becomes text with
 * it, one among other paragraphs stays, and each paragraph made a table is one of its own. Under a table that ends the
 * chapter comes an empty paragraph, a place to write on in.
 */
export function setForm(doc: Doc, from: Place, to: Place, value: unknown): [Place, Place] {
  const [a, b] = span(doc, from, to)
  const form = FORMS.find(form => form === value)
  for (const block of blocksIn(doc, a, b)) {
    if (a[0] !== b[0] && isClosed(block)) continue
    const was = block.form
    if (form) {
      dropRule(block)
      delete block.image
      delete block.ratio
      block.form = form
    } else delete block.form
    if (form === 'table' && was !== 'table') fillTable(block)
    if (form !== 'table' && was === 'table') emptyTable(block)
    normalise(block)
  }
  if (b[0] === doc.blocks.length - 1 && doc.blocks[b[0]].form === 'table') doc.blocks.push({ runs: [{ t: '' }] })
  return [a, b]
}

/**
 * Moves the list points of a range a level in (1) or out (-1); answers whether any moved. Out of the outermost level
 * a point leaves its list, and the deepest goes no deeper.
 */
export function setDepth(doc: Doc, from: Place, to: Place, by: 1 | -1): boolean {
  const points = blocksIn(doc, ...span(doc, from, to)).filter(block => listOf(block) && levelOf(block) + by <= DEPTH_MOST)
  for (const block of points) {
    const depth = levelOf(block) + by
    if (depth < 0) delete block.form
    else block.depth = depth
    normalise(block)
  }
  return points.length > 0
}

/** Ticks a task or takes its tick off; false where the paragraph is none. */
export function setDone(doc: Doc, index: number, value: boolean): boolean {
  const block = doc.blocks[clamp(doc, [index, 0])[0]]
  if (block.form !== 'todo') return false
  if (value) block.done = true
  else delete block.done
  return true
}

/**
 * Sends a task that was just ticked or unticked behind the open ones of its list, with its sub-tasks. Answers the first
 * and last paragraph of the list, or null where the task stays where it stands.
 */
export function sortDone(doc: Doc, index: number): [start: number, end: number] | null {
  const { blocks } = doc
  const task = blocks[index]
  if (task?.form !== 'todo') return null
  const level = levelOf(task)
  const belongs = (block: Block | undefined) => block?.form === 'todo' && levelOf(block) >= level

  let start = index
  for (let at = index - 1; belongs(blocks[at]); at--) if (levelOf(blocks[at]) === level) start = at
  let end = index
  while (belongs(blocks[end + 1])) end++

  const items: Block[][] = []
  for (const block of blocks.slice(start, end + 1)) {
    if (levelOf(block) === level) items.push([block])
    else items[items.length - 1].push(block)
  }
  const was = items.findIndex(([sibling]) => sibling === task)
  const [moved] = items.splice(was, 1)
  const target = items.findLastIndex(([sibling]) => !sibling.done) + 1
  if (target === was) return null
  items.splice(target, 0, moved)
  blocks.splice(start, end - start + 1, ...items.flat())
  return [start, end]
}

/** Sets the leading of a range's paragraphs; what is no leading gives them the volume's. */
export function setLead(doc: Doc, from: Place, to: Place, value: unknown): [Place, Place] {
  const [a, b] = span(doc, from, to)
  const lead = leadOf(value)
  for (const block of blocksIn(doc, a, b)) {
    if (lead === null) delete block.lineHeight
    else block.lineHeight = lead
  }
  return [a, b]
}

/**
 * Aligns the paragraphs of a range, and of a table the cells it touches. What a paragraph (or cell) would take from
 * the volume (or its table) anyway is not written, so the same button is the way back.
 */
export function setAlign(doc: Doc, from: Place, to: Place, value: unknown, fallback: unknown): void {
  const align = ALIGNS.find(align => align === value)
  if (!align) return
  const [a, b] = span(doc, from, to)
  const clears = align === alignFallback(fallback)
  blocksIn(doc, a, b).forEach((block, at) => {
    if (block.form === 'table') alignCells(block, cellSpan(block, a[0] + at, a, b), align)
    else if (clears) delete block.align
    else block.align = align
  })
}

function alignCells(table: Block, [first, last]: [number, number], align: Align) {
  const own = cellAligns(table) ?? []
  const aligns = Array.from({ length: cellCount(blockText(table)) }, (_, cell) => own[cell] ?? '')
  table.aligns = aligns.fill(align === (table.align ?? TABLE_ALIGN) ? '' : align, first, last + 1)
  normalise(table)
}

const span = (doc: Doc, from: Place, to: Place) => order(clamp(doc, from), clamp(doc, to))

const blocksIn = (doc: Doc, a: Place, b: Place) => doc.blocks.slice(a[0], b[0] + 1)

function shared<T>(doc: Doc, from: Place, to: Place, read: (block: Block) => T): T | null {
  const [first, ...others] = blocksIn(doc, ...span(doc, from, to)).map(read)
  return others.every(value => value === first) ? first : null
}
