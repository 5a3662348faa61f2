import { altsOf, inLine, literal, readFor, sought, type Doc, type Place, type Run } from '../../common/editor'
import type { Finds, FoundAt } from '../../common/records'

// Where a word stands in a manuscript. Nothing here opens a file: it is handed chapters and answers places in them.

/** What may follow a word that is found loosely: the endings a name takes in German, longest first. */
export const ENDINGS = ['en', 'es', 's', 'n'] as const
const LETTER = '[\\p{L}\\p{N}]'
const whole = (word: string, ending = '') => `(?<!${LETTER})${word}${ending}(?!${LETTER})`

/** `exact` and `nocase` find a word inside others too; `word` finds whole words alone, `loose` also with an ending. */
export const RULES = ['exact', 'nocase', 'word', 'loose'] as const
export type Rule = typeof RULES[number]
const PATTERNS: Readonly<Record<Rule, (word: string) => RegExp>> = {
  exact: word => new RegExp(word, 'gu'),
  nocase: word => new RegExp(word, 'giu'),
  word: word => new RegExp(whole(word), 'giu'),
  loose: word => new RegExp(whole(word, `(?:${ENDINGS.join('|')})?`), 'giu'),
}

/** What of a chapter is searched, and how. */
export interface Scope {
  text?: boolean
  notes?: boolean
  footnotes?: boolean
  /** Reads each element as its words; a find in them is the element whole. */
  alt?: boolean
  /** Asked about every run that a find touches. The find stands where all are kept. */
  keep?: (run: Run) => boolean
}
const SCOPE: Scope = { text: true, notes: false, footnotes: false }

export interface Found { at: number; length: number }

let last: { key: string; pattern: RegExp } | null = null
/** One search asks about the same word in every paragraph. */
function patternOf(word: string, rule: Rule): RegExp {
  const key = `${rule} ${word}`
  if (last?.key !== key) last = { key, pattern: (PATTERNS[rule] ?? PATTERNS.loose)((rule === 'exact' ? literal : sought)(word)) }
  return last.pattern
}

/** Every find in one text, in order. */
export function hits(text: string, word: string, rule: Rule): Found[] {
  if (!word) return []
  const pattern = patternOf(word, rule)
  pattern.lastIndex = 0
  const found: Found[] = []
  for (let hit = pattern.exec(text); hit; hit = pattern.exec(text)) found.push({ at: hit.index, length: hit[0].length })
  return found
}

/** How much text stands on either side of a find, and how far it reaches on to begin and end at a word. */
const AROUND = 40
const BEFORE_MOST = 80
const AFTER_MOST = 120
const IS_LETTER = /[\p{L}\p{N}]/u

/** The line around a find, and where in it the find begins. A phrase stands at its head, so that all of it is seen. */
export function around(text: string, at: number, length: number): { line: string; into: number } {
  const phrase = /\s/.test(text.slice(at, at + length))
  let from = phrase ? at : Math.max(0, at - AROUND)
  let to = Math.min(text.length, at + length + AROUND)
  if (!phrase) while (from > 0 && at - from < BEFORE_MOST && IS_LETTER.test(text[from - 1])) from--
  while (to < text.length && to - at < AFTER_MOST && IS_LETTER.test(text[to])) to++
  const before = (from > 0 ? '…' : '') + inLine(text.slice(from, at)).trimStart()
  return { line: before + inLine(text.slice(at, to)).trimEnd() + (to < text.length ? '…' : ''), into: before.length }
}

interface Stretch { from: number; to: number; context: () => { line: string; into: number } }

/** The finds in a paragraph or footnote, as stretches of its own text. Two in the words of one element are one. */
function stretches(runs: Run[], alts: ReadonlyMap<string, string> | null, word: string, rule: Rule): Stretch[] {
  const { whole: text, at: places } = readFor(word, { runs }, alts)
  const found: Stretch[] = []
  for (const { at, length } of hits(text, word, rule)) {
    const from = places ? places[at] : at
    const to = places ? places[at + length - 1] + 1 : at + length
    const before = found.at(-1)
    if (before?.from !== from || before.to !== to) found.push({ from, to, context: () => around(text, at, length) })
  }
  return found
}

function kept(runs: readonly Run[], { from, to }: Stretch, keep: Scope['keep']): boolean {
  if (!keep) return true
  let behind = 0
  return runs.every(run => {
    const at = behind
    behind += run.t.length
    return !run.t || behind <= from || at >= to || keep(run)
  })
}

/** Where each footnote's figure stands in the text. */
function anchors({ blocks }: Doc): Map<string, Place> {
  const found = new Map<string, Place>()
  blocks.forEach(({ runs }, block) => {
    let offset = 0
    for (const run of runs) {
      if (run.o !== undefined && !found.has(run.o)) found.set(run.o, [block, offset])
      offset += run.t.length
    }
  })
  return found
}

/** Every find in a chapter is counted; at most `most` of them are told. */
export function inChapter(doc: Doc, chapter: string, word: string, rule: Rule, most: number, scope: Scope = SCOPE): { count: number; spots: FoundAt[] } {
  const spots: FoundAt[] = []
  let count = 0
  const take = (spot: () => FoundAt) => { if (count++ < most) spots.push(spot()) }
  if (!Array.isArray(doc?.blocks)) return { count, spots }
  const alts = scope.alt ? altsOf(doc) : null
  const walk = (runs: Run[], spot: (stretch: Stretch) => FoundAt) => {
    for (const stretch of stretches(runs, alts, word, rule)) if (kept(runs, stretch, scope.keep)) take(() => spot(stretch))
  }

  if (scope.text) doc.blocks.forEach(({ runs }, block) => {
    walk(runs, ({ from, to, context }) => ({ chapter, where: 'text', from: [block, from], to: [block, to], ...context() }))
  })
  if (scope.notes) for (const { id, text } of doc.notes ?? []) {
    walk([{ t: text }], ({ context }) => ({ chapter, where: 'note', note: id, ...context() }))
  }
  if (scope.footnotes && doc.footnotes?.length) {
    const figures = anchors(doc)
    for (const { id, runs } of doc.footnotes) {
      const figure = figures.get(id)
      if (!figure || !runs) continue
      walk(runs, ({ from, to, context }) => ({
        chapter, where: 'footnote', foot: id, from: figure, to: [figure[0], figure[1] + 1], at: from, length: to - from, ...context(),
      }))
    }
  }
  return { count, spots }
}

/**
 * Every find in the chapters handed over, which are walked once. After each, `next` hears what there is so far and may take a
 * breath; where it answers false, nobody waits for the rest and the answer is null.
 */
export async function inBook(
  chapters: Iterable<{ id: string; doc: Doc }>, word: string, rule: Rule, most: number, scope?: Scope, next?: (found: Finds) => Promise<boolean> | boolean,
): Promise<Finds | null> {
  const found: Finds = { docs: [], count: 0, shown: 0 }
  for (const { id, doc } of chapters) {
    const { count, spots } = inChapter(doc, id, word, rule, most - found.shown, scope)
    if (count) {
      found.docs.push({ id, count, spots })
      found.count += count
      found.shown += spots.length
    }
    if (next && !await next(found)) return null
  }
  return found
}
