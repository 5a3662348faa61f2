import { score, weighed, type Model } from './maxent'

// Words that are taken for one another, "its" and "it's" or "from" and "form": which of two fits a place is told by the
// words and tags around it. One model says what kind of word is wanted there at all, a noun or a verb in the past; another
// one how much rather the second word of each pair stands in such company. What is written is doubted only where it is very
// unlikely.

/** Two such words, some of them of two tokens; `least` says how likely each must be to stand undoubted. */
export interface Alike { words: string[]; least: number[] }

/** The pairs, and by word how much more often it is of a kind than words are at all. */
export interface AlikeWords { pairs: Alike[]; kinds: Record<string, Record<string, number>> }

/** From one place to another stands what should be another word. */
export interface Doubt { from: number; to: number; meant: string }

export interface Doubting { of(words: string[], tags: string[]): Doubt[] }

/** How much more of the right kind the written word must be than the other one to be left alone at once. */
const SURE = 2.5
/** The limits were learnt on good prose. In what nobody has read yet ten times as many good words would be doubted at them. */
const UNREAD = 0.1
/** How often a word must be a noun, beside words at all, to be taken for one. */
const NOUN = 0.09
/** By how much less likely than elsewhere a noun must be to be doubted for another one. */
const HARDLY = 0.015

interface Member { pair: number; no: number; parts: string[] }

export function doubting(wanted: Model, rather: Model, { pairs, kinds }: AlikeWords): Doubting {
  const members = membersOf(pairs)
  const leaning = leaningOf(wanted, kinds)
  const weight = new Float64Array(rather.outcomes.length)
  const nouns = new Set(Object.keys(kinds).filter(word => (kinds[word].NN ?? 0) + (kinds[word].NNS ?? 0) > NOUN))
  /** "The knight" and "the night", "the sole of his boot": where both may stand as nouns, the words beside them tell little. */
  const bothNouns = (both: string[], tags: string[], from: number, to: number) =>
    both.every(word => nouns.has(word)) && /^(?:DT|PRP\$|JJ[RS]?)$/.test(tags[from - 1]) && !/^(?:NN|JJ|CD)/.test(tags[to])
  return {
    of(words, tags) {
      const low = words.map(word => word.toLowerCase())
      const found: Doubt[] = []
      low.forEach((word, from) => {
        let least = 1
        let doubt: Doubt | null = null
        let known: string[] = []
        let length = 0
        for (const { pair, no, parts } of members.get(word) ?? []) {
          if (!stands(low, from, parts)) continue
          const to = from + parts.length
          if (length !== parts.length) known = context(low, tags, from, to)
          length = parts.length
          const { words: both, least: limits } = pairs[pair]
          const kind = leaning(known, both)
          // What so surely is of the right kind is hardly ever doubted, and need not be looked at closer.
          if ((no ? kind : -kind) > SURE) continue
          const second = chance(kind + weighed(rather, known.map(name => `${pair} ${name}`), weight)[0])
          const written = no ? second : 1 - second
          const limit = limits[no] * (bothNouns(both, tags, from, to) ? HARDLY : UNREAD)
          if (written >= limit || written >= least) continue
          least = written
          doubt = { from, to, meant: both[1 - no] }
        }
        if (doubt) found.push(doubt)
      })
      return found
    },
  }
}

export const chance = (leaning: number): number => 1 / (1 + Math.exp(-leaning))

/** How far the kind of word that a place wants may speak for one of two. */
const MOST = 8
/** How much rather the second of two words stands at a place than the first, by the kind of word that is wanted there. */
export function leaningOf(wanted: Model, kinds: AlikeWords['kinds']): (context: string[], words: string[]) => number {
  const chances = new Float64Array(wanted.outcomes.length)
  const rows = new Map(Object.entries(kinds).map(([word, row]) => [word, wanted.outcomes.map(tag => row[tag] ?? 0)]))
  let asked: string[] | null = null
  const fit = (row: number[]) => row.reduce((sum, often, kind) => sum + often * chances[kind], 1e-9)
  return (context, words) => {
    const first = rows.get(words[0]), second = rows.get(words[1])
    if (!first || !second) return 0
    // Several pairs ask for the same place.
    if (asked !== context) score(wanted, asked = context, chances)
    return Math.max(-MOST, Math.min(MOST, Math.log(fit(second) / fit(first))))
  }
}

/** By its first token, every word of the pairs. */
export function membersOf(pairs: Pick<Alike, 'words'>[]): Map<string, Member[]> {
  const members = new Map<string, Member[]>()
  pairs.forEach(({ words }, pair) => words.forEach((word, no) => {
    const parts = word.split(' ')
    members.set(parts[0], [...members.get(parts[0]) ?? [], { pair, no, parts }])
  }))
  return members
}

export const stands = (words: string[], from: number, parts: string[]): boolean => parts.every((part, no) => words[from + no] === part)

/** What is known of a place from the words in front of `from` and from `to` on, all in small letters. */
export function context(words: string[], tags: string[], from: number, to: number): string[] {
  const word = (at: number) => words[at] ?? EDGE
  const tag = (at: number) => tags[at] ?? EDGE
  const w1 = word(from - 1), w2 = word(from - 2), v1 = word(to), v2 = word(to + 1)
  const t1 = tag(from - 1), t2 = tag(from - 2), u1 = tag(to), u2 = tag(to + 1), u3 = tag(to + 2)
  return [
    '', `a=${w1}`, `b=${w2}`, `ba=${w2} ${w1}`, `c=${v1}`, `d=${v2}`, `cd=${v1} ${v2}`, `ac=${w1} ${v1}`, `e=${v1.slice(-3)}`,
    `A=${t1}`, `BA=${t2} ${t1}`, `C=${u1}`, `CD=${u1} ${u2}`, `CDE=${u1} ${u2} ${u3}`, `AC=${t1} ${u1}`, `ACD=${t1} ${u1} ${u2}`, `BAC=${t2} ${t1} ${u1}`,
    `aC=${w1} ${u1}`, `Ac=${t1} ${v1}`, `cD=${v1} ${u2}`, `aCD=${w1} ${u1} ${u2}`, `Ba=${t2} ${w1}`,
  ]
}

const EDGE = '*'
