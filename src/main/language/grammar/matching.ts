import type { Hits, Laid, LaidToken, Pattern, Reading, TokenElement } from '../types'
import { expr } from './expressions'
import { END } from './laying'
import { sieve, type Sieve } from './sieve'

/** Stands in for the reading a word without any tag would have, so that a rule can ask for unknown words. */
const UNTAGGED: Reading = { lemma: null, tag: 'UNKNOWN' }

/** What an element compiled at its first use, kept on the element itself: nothing is looked up while a rule runs. */
const KEPT = Symbol('kept')
interface Kept { strict?: RegExp; folding?: RegExp; lower?: string; pos?: RegExp; chunk?: RegExp }
type Element = TokenElement & { [KEPT]?: Kept }
const keptOf = (element: Element): Kept => element[KEPT] ??= {}

/** Whether a token meets an element's conditions on word, tag and chunk, or those of its members. */
function holds(token: LaidToken, element: TokenElement, cs: boolean): boolean {
  if (element.and) return element.and.every(member => holds(token, member, cs))
  if (element.or) return element.or.some(member => holds(token, member, cs))
  if (!chunked(token, element)) return false
  const strict = cs || element.cs === true
  if (!element.inflected) {
    if (!worded(token.text, element, strict)) return false
    if (element.pos === undefined && element.posRe === undefined) return true
    for (const reading of token.readings) if (tagged(reading, element)) return true
    return blank(token) && tagged(UNTAGGED, element)
  }
  for (const reading of token.readings) if (worded(reading.lemma ?? '', element, strict) && tagged(reading, element)) return true
  return blank(token) && worded('', element, strict) && tagged(UNTAGGED, element)
}

/** The condition on the word, or on a lemma. Where only the case differs the lengths are the same, which spares most comparisons. */
function worded(asked: string, element: TokenElement, strict: boolean): boolean {
  const { text, re } = element
  if (text === undefined && re === undefined) return true
  const kept = keptOf(element)
  let same: boolean
  if (re !== undefined) same = (strict ? kept.strict ??= expr(re, true) : kept.folding ??= expr(re, false)).test(asked)
  else same = asked === text || (!strict && asked.length === text!.length && asked.toLowerCase() === (kept.lower ??= text!.toLowerCase()))
  return same !== Boolean(element.negate)
}

/** The condition on the tag, for one reading. One without a tag meets every negated condition. */
function tagged({ tag }: Reading, element: TokenElement): boolean {
  const { pos, posRe } = element
  if (pos === undefined && posRe === undefined) return true
  const same = tag !== null && (posRe !== undefined ? (keptOf(element).pos ??= expr(posRe, true)).test(tag) : tag === pos)
  return same !== Boolean(element.negatePos)
}

function chunked({ chunk }: LaidToken, element: TokenElement): boolean {
  if (element.chunk === undefined && element.chunkRe === undefined) return true
  if (!chunk) return false
  if (element.chunk !== undefined) return chunk.includes(element.chunk)
  const form = keptOf(element).chunk ??= expr(element.chunkRe!, true)
  return chunk.some(mark => form.test(mark))
}

/** Whether a word carries no tag. Never remembered: the rules that clean up the readings change the answer. */
const blank = ({ readings }: LaidToken): boolean => readings.every(({ tag }) => tag === null || tag === END)

function excepted(sentence: Laid, place: number, element: TokenElement, cs: boolean): boolean {
  return element.ex !== undefined && element.ex.some(exception => {
    const asked = sentence[exception.scope === 'next' ? place + 1 : exception.scope === 'previous' ? place - 1 : place]
    return asked !== undefined && holds(asked, exception, cs)
  })
}

/** Whether an element forbids the token at a place to stand anywhere behind it. */
const blocked = (sentence: Laid, place: number, element: TokenElement, cs: boolean): boolean =>
  element.ex !== undefined && element.ex.some(exception => exception.scope === 'next' && holds(sentence[place], exception, cs))

/** Whether the token at a place fits an element of a match that begins at `first`. */
export function fits(sentence: Laid, place: number, element: TokenElement, cs = false, first = place): boolean {
  const token = sentence[place]
  if (!token || (element.space !== undefined && element.space !== token.space)) return false
  if (element.same !== undefined) {
    const other = sentence[first + element.same]
    if (!other || (token.text !== other.text && (cs || token.text.toLowerCase() !== other.text.toLowerCase()))) return false
  }
  return holds(token, element, cs) && !excepted(sentence, place, element, cs)
}

/** How many dead ends a run meets before it remembers them: few rules ever have that many. */
const PATIENCE = 100

/**
 * The places each element takes where the pattern's first one begins at `from`, or null. The nearest start counts, and
 * the most words there.
 */
export function run(sentence: Laid, pattern: Pattern, from: number): Hits | null {
  const { tokens, cs = false } = pattern
  const opening = tokens[0]
  if (opening && opening.min !== 0 && !fits(sentence, from, opening, cs, from)) return null

  const starts: number[] = []
  const counts: number[] = []
  /** By element and place: whether it can begin exactly there, and whether it can stand anywhere from there on. */
  let noStart: Set<number> | undefined
  let noRest: Set<number> | undefined
  let ends = 0

  const rest = (no: number, at: number): boolean => {
    if (no === tokens.length) return true
    const row = no * (sentence.length + 1)
    if (noRest?.has(row + at)) return false
    const before = tokens[no - 1]
    const last = Math.min(sentence.length, at + (before?.skip === -1 ? sentence.length : before?.skip ?? 0))
    for (let start = at; start <= last; start++) {
      if (before && start < sentence.length && blocked(sentence, start, before, cs)) break
      if (noStart?.has(row + start)) continue
      if (begins(no, start)) return true
      if (++ends > PATIENCE) (noStart ??= new Set()).add(row + start)
    }
    if (ends > PATIENCE) (noRest ??= new Set()).add(row + at)
    return false
  }
  const begins = (no: number, start: number): boolean => {
    const element = tokens[no]
    const fewest = element.min ?? 1
    const most = element.max === -1 ? sentence.length : element.max ?? Math.max(1, fewest)
    let count = 0
    while (count < most && fits(sentence, start + count, element, cs, from)) count++
    for (; count >= fewest; count--) {
      if (!rest(no + 1, start + count)) continue
      starts[no] = start
      counts[no] = count
      return true
    }
    return false
  }
  if (!rest(0, from)) return null
  return tokens.map((_, no) => Array.from({ length: counts[no] }, (_, step) => starts[no] + step))
}

/** The places taken by the elements a pattern marks. */
export const marked = ({ from = 0, to }: Pattern, hits: Hits): number[] => hits.slice(from, to ?? hits.length).flat()

/** Comparison runs pass over antipatterns with an agreement condition. */
const NO_AGREEING = process.env.CALVENOR_UNIFY_ANTI === 'drop'

/** A list longer than this is sieved: the program's own rules bring hundreds. */
const FEW = 8
const sieves = new WeakMap<Pattern[], Sieve<{ pattern: Pattern }>>()

function possible(sentence: Laid, anti: Pattern[]): { pattern: Pattern }[] {
  const all = () => anti.map(pattern => ({ pattern }))
  if (anti.length <= FEW) return all()
  let held = sieves.get(anti)
  if (!held) sieves.set(anti, held = sieve(all()))
  return held.pick(sentence)
}

/** The places that the antipatterns of a rule keep it from touching. */
export function immunised(sentence: Laid, { anti = [] }: { anti?: Pattern[] }): Set<number> {
  const places = new Set<number>()
  for (const { pattern } of possible(sentence, anti)) {
    if (pattern.unify && NO_AGREEING) continue
    for (let from = 0; from < sentence.length; from++) {
      const hits = run(sentence, pattern, from)
      if (hits) for (const place of marked(pattern, hits)) places.add(place)
    }
  }
  return places
}
