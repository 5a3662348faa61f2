import { ANCHOR, HEADS, SOFT, footOrder, listOf, type Block, type Doc, type Form, type Run } from '../../common/editor'
import { beginnings, type OutlineEntry } from '../../common/importing'
import { isRow } from '../../common/row'
import { outlineBy } from './looks'
import type { Imported } from './result'
import { speaks } from './sorts'

/** A chapter as it is going to be written. */
export interface Cut { title: string; role?: 'prologue' | 'epilogue'; doc: Doc }

/** Cuts what was read into the chapters that the author's plan asks for. What is no plan is read as far as it is one. */
export function chapters(found: Imported, given: unknown = {}): Cut[] {
  const plan = isRow(given) ? given : {}
  const title = typeof plan.title === 'string' ? plan.title : ''
  const outline = plan.rule ? outlineBy(found, plan.rule).outline : found.outline
  const level = plan.rule ? 1 : Number(plan.level) || found.levels[0] || 1
  const starts = beginnings(outline, level)
  const { doc } = found
  const usual = usualGap(doc.blocks)
  const chapter = (blocks: Block[], footnotes: Doc['footnotes']): Doc =>
    ({ blocks: tidy(blocks, usual), notes: [], textures: [], footnotes, ...doc.elements && { elements: doc.elements } })

  if (plan.split !== true || !starts.length) return [{ title, doc: chapter(emboldened(doc.blocks, starts), doc.footnotes) }]
  const skip: unknown[] = Array.isArray(plan.skip) ? plan.skip : []
  /** The title of a part whose first chapter stays out: the next one of that part has it. */
  let left: Block[] = []
  return pieces(plan.rule ? doc.blocks : raised(doc.blocks, outline, level), starts).flatMap(({ entry, above: own, blocks, anchors }) => {
    const above = own.length ? own : left
    const isOut = skip.includes(entry?.at ?? -1)
    left = isOut ? above : []
    if (isOut) return []
    const cut = chapter([...above, ...blocks], [])
    if (anchors.length) lead(cut.blocks, anchors, above.length)
    const anchored = footOrder(cut.blocks)
    cut.footnotes = doc.footnotes.filter(({ id }) => anchored.has(id))
    return { title: entry ? entry.title : title, ...entry?.role && { role: entry.role }, doc: cut }
  })
}

/** The headings under the chapter's title: the first sort belongs to those right below it. */
function raised(blocks: readonly Block[], outline: readonly OutlineEntry[], top: number): Block[] {
  const lower = new Map(outline.filter(({ level }) => level > top).map(({ at, level }) => [at, HEADS[Math.min(level - top, HEADS.length) - 1]]))
  return blocks.map((block, at) => lower.has(at) ? { ...block, form: lower.get(at)! } : block)
}

interface Piece { entry: OutlineEntry | null; /** The titles of parts that begin with it. */ above: Block[]; blocks: Block[]; anchors: Run[] }

/** The text in front of the first beginning, if there is any, and that under each. A heading becomes a title; what hangs on it stays. */
function pieces(blocks: readonly Block[], beginnings: readonly OutlineEntry[]): Piece[] {
  const starts = new Map(beginnings.map(entry => [entry.from ?? entry.at, entry]))
  const found: Piece[] = []
  for (let at = 0; at < blocks.length; at++) {
    const entry = starts.get(at)
    if (entry) {
      const end = entry.at + (entry.span ?? 1)
      const anchors = blocks.slice(entry.at, end).flatMap(({ runs }) => runs.filter(({ t }) => t === ANCHOR))
      found.push({ entry, above: blocks.slice(at, entry.at).filter(speaks), blocks: [], anchors })
      at = end - 1
    } else {
      if (!found.length) found.push({ entry: null, above: [], blocks: [], anchors: [] })
      found.at(-1)!.blocks.push(blocks[at])
    }
  }
  return found
}

/** Lays anchors at the head of the first paragraph from a place on that can hold text. */
function lead(blocks: Block[], anchors: Run[], from: number): void {
  const at = blocks.findIndex(({ rule, image, form }, at) => at >= from && !rule && !image && form !== 'table')
  if (at < 0) blocks.splice(from, 0, { runs: anchors })
  else blocks[at] = { ...blocks[at], runs: [...anchors, ...blocks[at].runs] }
}

/** A beginning that only its look told apart stays visible as a bold paragraph. */
function emboldened(blocks: readonly Block[], beginnings: readonly OutlineEntry[]): Block[] {
  const covered = new Set(beginnings.flatMap(({ at, span = 1 }) => Array.from({ length: span }, (_, index) => at + index)))
  return blocks.map((block, at) => covered.has(at) && !block.form
    ? { ...block, runs: block.runs.map(run => run.t === ANCHOR ? run : { ...run, b: true as const }) } : block)
}

/** An empty point of a list is no empty line. */
const isLine = (block: Block): boolean => listOf(block) === null
/** Whether a blank line beside it can part two scenes: beside a heading or a line of stars it is air. */
const tells = ({ form, runs }: Block): boolean => !(HEADS as readonly (Form | undefined)[]).includes(form) && runs.some(({ t }) => /[\p{L}\p{N}]/u.test(t))

/** How many empty lines the author types between two paragraphs as a rule: none, or one as on a typewriter. */
export function usualGap(blocks: readonly Block[]): number {
  const counts: number[] = []
  let gap = NaN
  for (const block of blocks) {
    if (!speaks(block)) { gap += Number(isLine(block)); continue }
    if (gap >= 0) counts[gap] = (counts[gap] ?? 0) + 1
    gap = 0
  }
  // The wider one where both are as common.
  return Math.max(0, counts.lastIndexOf(Math.max(0, ...counts.filter(Boolean))))
}

/**
 * The paragraphs without the empty lines that people type between them: in the book the paragraph itself is the break.
 * Only a gap wider than the usual one stays, as one line: many authors part their scenes by nothing else. Two line breaks
 * in a row part a paragraph as well.
 */
export function tidy(blocks: readonly Block[], usual = Infinity): Block[] {
  const kept: Block[] = []
  let gap = 0
  for (const block of blocks) {
    if (!speaks(block)) { gap += Number(isLine(block)); continue }
    const parts = block.form === 'table' ? [block] : parted(block.runs).map(runs => ({ ...block, runs })).filter(speaks)
    if (gap > usual && kept.length && tells(kept.at(-1)!) && tells(parts[0])) kept.push({ runs: [{ t: '' }] })
    kept.push(...parts)
    gap = 0
  }
  return kept.length ? kept : [{ runs: [{ t: '' }] }]
}

/** A paragraph's runs, parted wherever a line break stands twice; a break at the head or the foot is gone. */
function parted(runs: readonly Run[]): Run[][] {
  if (!runs.some(({ t }) => t.includes(SOFT))) return [[...runs]]
  const parts: Run[][] = [[]]
  let breaks: Run[] = []
  for (const run of runs) {
    for (const t of run.t.split(/(\u2028)/)) {
      if (t === SOFT) breaks.push({ ...run, t })
      if (!t || t === SOFT) continue
      const last = parts.at(-1)!
      if (breaks.length > 1 && last.length) parts.push([])
      else if (breaks.length && last.length) last.push(breaks[0])
      parts.at(-1)!.push({ ...run, t })
      breaks = []
    }
  }
  return parts.map(part => part.length ? part : [{ t: '' }])
}
