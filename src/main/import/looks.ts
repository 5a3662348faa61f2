import { ANCHOR, SOFT, type Block, type Doc } from '../../common/editor'
import type { LookRule, OutlineAnswer, OutlineEntry, SizeCount } from '../../common/importing'
import { isRow } from '../../common/row'
import type { HeadingLook } from '../../common/typeset'
import { reachUp } from './sorts'

// What paragraphs look like, and where chapters begin by it. Many authors set a heading large and bold by hand, and the
// file says nowhere that it is one. Nothing of a look ever reaches the text.

/** What one piece of visible text looks like. */
export interface Seen { size: number | null; face: string | null; b: boolean; i: boolean; u: boolean }
/** What a paragraph looks like: a feature counts where all of it has it. */
export interface Look extends Seen {
  /** Every size in it; `size` is the smallest, so that a rule finds only what is that big throughout. */
  all: number[]
}

/** The look of a paragraph out of its pieces; null for one without visible text. */
export function joinLooks(pieces: readonly Seen[]): Look | null {
  if (!pieces.length) return null
  const all = [...new Set(pieces.flatMap(({ size }) => size === null ? [] : [size]))]
  return {
    all, size: all.length ? Math.min(...all) : null, face: pieces.find(({ face }) => face)?.face ?? null,
    b: pieces.every(({ b }) => b), i: pieces.every(({ i }) => i), u: pieces.every(({ u }) => u),
  }
}

/** The part of a look that the chapter heading of a book can take over. */
export const headLook = (look: Look | null | undefined): HeadingLook | null =>
  look ? { size: look.size, face: look.face, b: look.b, i: look.i, u: look.u } : null

/** Every size the paragraphs use, the largest first. */
export function sizesOf(looks: readonly (Look | null)[]): SizeCount[] {
  const counts = new Map<number, number>()
  for (const size of looks.flatMap(look => look?.all ?? [])) counts.set(size, (counts.get(size) ?? 0) + 1)
  return [...counts].map(([size, paragraphs]) => ({ size, paragraphs })).sort((one, other) => other.size - one.size)
}

function ruleOf(value: unknown): LookRule {
  const { size, b, i, u } = isRow(value) ? value : {}
  return { size: typeof size === 'number' && Number.isFinite(size) && size > 0 ? size : null, b: b === true, i: i === true, u: u === true }
}

const NUMBER = /^(?:\d{1,4}|(?=[IVXLCDM])M{0,3}(?:CM|CD|D?C{0,3})(?:XC|XL|L?X{0,3})(?:IX|IV|V?I{0,3}))\.?$/
/** The text of a paragraph on one line, its anchors left out. */
const lineOf = ({ runs }: Block): string => runs.filter(({ t }) => t !== ANCHOR).map(({ t }) => t).join('').replaceAll(SOFT, ' ').trim()

/** The beginnings a rule finds. Paragraphs in a row that all fit are one; a bare number straight above belongs to them. */
export function outlineBy({ doc, looks = [] }: { doc: Doc; looks?: readonly (Look | null)[] }, given: unknown): OutlineAnswer {
  const rule = ruleOf(given)
  const outline: OutlineEntry[] = []
  const fits = (look: Look | null | undefined) => Boolean(look
    && (rule.size === null || look.size !== null && look.size >= rule.size)
    && (!rule.b || look.b) && (!rule.i || look.i) && (!rule.u || look.u))
  // One that asks for nothing would find every paragraph.
  const asks = rule.size !== null || rule.b || rule.i || rule.u
  for (let first = 0; asks && first < looks.length; first++) {
    if (!fits(looks[first])) continue
    let end = first + 1
    while (fits(looks[end])) end++
    const above = first > 0 && NUMBER.test(lineOf(doc.blocks[first - 1])) && !NUMBER.test(lineOf(doc.blocks[first]))
    const entry = beginning(doc.blocks, looks, above ? first - 1 : first, end)
    if (entry) outline.push(entry)
    first = end
  }
  reachUp(doc.blocks, outline)
  return { outline, levels: outline.length ? [1] : [], numbered: outline.some(({ numbered }) => numbered) }
}

function beginning(blocks: readonly Block[], looks: readonly (Look | null)[], at: number, end: number): OutlineEntry | null {
  const said = blocks.slice(at, end).flatMap((block, index) => {
    const line = lineOf(block)
    return line ? [{ line, look: headLook(looks[at + index]) }] : []
  })
  if (!said.length) return null
  // A beginning that is nothing but a number keeps it as its title.
  const numbered = said.length > 1 && NUMBER.test(said[0].line)
  const titled = numbered ? said.slice(1) : said
  return {
    at, span: end - at, level: 1, numbered, title: titled.map(({ line }) => line).join(' '), look: titled[0].look,
    ...numbered && { numberLook: said[0].look },
  }
}
