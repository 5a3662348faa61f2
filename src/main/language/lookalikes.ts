import type { Dictionary, Lookalikes, Slip } from './types'

// German words that are written for one another: "fiel" and "viel", "im" and "ihm", "uns" and "und". Which of two fits a
// place is told by the words around it, by what the dictionary says of them, and by the verbs of the clause. Each pair has
// weights of its own, learnt from good prose; what is written is doubted only where it is far less likely than the other.

/**
 * Two such words and, for each, how much rather the other one must fit before it is doubted; 0 for never. In place of the first
 * may stand all the rare words that are written for the second, parted by blanks.
 */
export interface Pair { words: [string, string]; limits: [number, number] }

/** One word of a sentence, as numbers. */
interface Known { word: number; kind: number; end: number; sign: boolean; verb: number }

/** The kinds of words by their tags; a word has as many of these bits as readings. */
const KINDS: [RegExp, number][] = [
  [/^VER:(?:AUX:|MOD:)?3:SIN/, 1 << 0], [/^VER:(?:AUX:|MOD:)?1:SIN/, 1 << 1], [/^VER:(?:AUX:|MOD:)?2:SIN/, 1 << 2],
  [/^VER:(?:AUX:|MOD:)?[13]:PLU/, 1 << 3], [/^VER:(?:AUX:|MOD:)?2:PLU/, 1 << 4], [/^VER:(?:AUX:|MOD:)?INF/, 1 << 5],
  [/^VER:(?:AUX:|MOD:)?PA2/, 1 << 6], [/^VER:(?:AUX:|MOD:)?EIZ/, 1 << 7], [/^VER:(?:AUX:|MOD:)?IMP/, 1 << 8],
  [/^(?:ADJ|PA[12]):PRD/, 1 << 9], [/^(?:ADJ|PA[12])/, 1 << 10], [/^ADV/, 1 << 11], [/^PRP/, 1 << 12], [/^ART/, 1 << 13],
  [/^PRO:PER/, 1 << 14], [/^PRO:POS/, 1 << 15], [/^PRO/, 1 << 16], [/^KON:UNT/, 1 << 17], [/^KON/, 1 << 18], [/^ZUS/, 1 << 19],
  [/^ZAL/, 1 << 20], [/^EIG/, 1 << 21], [/^SUB:.*:SIN:MAS/, 1 << 22], [/^SUB:.*:SIN:FEM/, 1 << 23], [/^SUB:.*:SIN:NEU/, 1 << 24],
  [/^SUB:DAT:PLU/, 1 << 25], [/^SUB:.*:PLU/, 1 << 26], [/^SUB/, 1 << 24], [/^(?:SENT_|$)/, 0],
]
const TOLD = (1 << 5) - 1
const VERBAL = (1 << 9) - 1
const DECLINED = 1 << 10
const NOUNS = 63 << 21
const PERSON = 1 << 14
const OTHER = 1 << 27
const UNKNOWN = 1 << 28
const LARGE = 1 << 29

const mixed = (one: number, other: number): number => {
  const mix = Math.imul(one ^ other >>> 15, 0x85ebca6b) + Math.imul(other, 0xc2b2ae35)
  return mix ^ mix >>> 13
}

export function hashed(text: string): number {
  let value = 0x811c9dc5
  for (let at = 0; at < text.length; at++) value = Math.imul(value ^ text.charCodeAt(at), 0x01000193)
  return value ^ value >>> 15
}

const EDGE: Known = { word: 1, kind: 1, end: 1, sign: true, verb: 0 }
/** How many words are remembered. */
const HELD = 20_000

/** Tells what is known of a place in a sentence, as numbers that stand for its features. */
export function places(dict: Pick<Dictionary, 'readings'>): (words: string[]) => (at: number) => Int32Array {
  const held = new Map<string, Known>()

  function known(text: string, first: boolean): Known {
    const key = first ? `^${text}` : text
    let found = held.get(key)
    if (found) return found
    if (held.size >= HELD) held.clear()
    const low = text.toLowerCase()
    const sign = !/[\p{L}\p{N}]/u.test(text)
    let kind = 0
    let lemma = ''
    if (!sign) {
      for (const { tag, lemma: from } of dict.readings(text, first)) {
        if (!tag) continue
        kind |= KINDS.find(([shape]) => shape.test(tag))?.[1] ?? OTHER
        if (tag.startsWith('VER') && !/^VER:(?:AUX|MOD)/.test(tag)) lemma ||= from ?? ''
      }
      kind ||= UNKNOWN
      const large = /^\p{Lu}/u.test(text)
      // Within a sentence a capital makes a noun.
      if (large && !first && kind & NOUNS) kind &= NOUNS
      if (large && !first) kind |= LARGE
      if (!large && kind & DECLINED) kind = mixed(kind, hashed(low.slice(-2)))
    }
    const word = hashed(low)
    held.set(key, found = { word, kind: sign ? word : kind, end: hashed(low.slice(-3)), sign, verb: lemma && !large(text, first) ? hashed(lemma) : 0 })
    return found
  }

  return words => {
    const all = words.map((text, no) => known(text, no === 0 || no === 1 && /^[„“"»«›‹‚‘]$/.test(words[0])))
    const last = all.at(-1) ?? EDGE
    return at => {
      const near = (away: number): Known => all[at + away] ?? EDGE
      const [a, b, c] = [near(-1), near(-2), near(-3)]
      const [x, y, z] = [near(1), near(2), near(3)]
      let [from, to] = [at, at + 1]
      while (from > 0 && !all[from - 1].sign) from--
      while (to < all.length && !all[to].sign) to++
      const features: number[] = []
      let type = 0
      const add = (one: number, ...others: number[]): void => void features.push(others.reduce(mixed, mixed(one, ++type * 0x9e3779b1)))
      let [sure, maybe, infinite, before] = [0, 0, 0, 0]
      // The nouns before and behind, whatever stands between.
      let [owner, noun, away] = [0, 0, 0]
      for (let place = from; place < to; place++) {
        const { kind, verb, word } = all[place]
        if (place === at) continue
        if (kind & LARGE) {
          if (place < at) owner = kind
          else if (!noun) [noun, away] = [kind, Math.min(place - at, 4)]
          continue
        }
        if (kind & PERSON && Math.abs(place - at) > 1) features.push(mixed(word, 78))
        if (!(kind & VERBAL)) continue
        if (kind & TOLD && !(kind & ~(TOLD | 1 << 8))) {
          sure++
          if (place < at) before++
        } else if (kind & TOLD) maybe++
        else infinite++
        if (verb) features.push(mixed(verb, 77))
      }
      const verbs = Math.min(sure, 2) * 9 + Math.min(maybe, 2) * 3 + Math.min(infinite, 2)
      const place = (at === from ? 1 : at === from + 1 ? 2 : 0) + (at + 1 === to ? 4 : at + 2 === to ? 8 : 0)
      add(0)
      add(a.word); add(b.word); add(b.word, a.word); add(x.word); add(y.word); add(x.word, y.word); add(a.word, x.word)
      add(a.kind); add(b.kind, a.kind); add(x.kind); add(x.kind, y.kind); add(x.kind, y.kind, z.kind); add(a.kind, x.kind)
      add(b.kind, a.kind, x.kind); add(a.kind, x.kind, y.kind); add(a.word, x.kind); add(a.kind, x.word); add(a.word, x.kind, y.kind)
      add(x.word, y.kind); add(b.kind, a.word); add(c.kind, b.kind, a.kind); add(x.end); add(a.end)
      add(verbs); add(verbs, x.kind); add(verbs, a.kind); add(place); add(place, verbs); add(all[from]?.word ?? 1); add(all[from]?.word ?? 1, verbs)
      add((all[to] ?? EDGE).word); add((all[from - 1] ?? EDGE).word); add(all[to - 1].kind, place); add(last.word); add(all[to - 1].kind, verbs)
      const parted = Math.min(before, 2) * 3 + Math.min(sure - before, 2)
      add(parted); add(parted, x.kind); add(parted, a.kind); add(noun, away); add(noun, a.word); add(noun, x.end); add(noun, away, a.kind); add(owner, place); add(owner, noun); add(noun, verbs)
      return Int32Array.from(features)
    }
  }
}

const large = (text: string, first: boolean): boolean => !first && /^\p{Lu}/u.test(text)

/** The word that stands at a place as the pairs know it: a sentence's first one in small letters, if that is one of them. */
export function written(words: string[], at: number, has: (word: string) => boolean): string {
  const text = words[at]
  const first = at === 0 || /^[„“"»«›‹‚‘.:!?]$/.test(words[at - 1])
  const low = text.toLowerCase()
  return first && has(low) ? low : text
}

/** Reads what was learnt: a line that names the pairs, then the features by their numbers in order, then what each weighs. */
export function lookalikes(bytes: Uint8Array, dict: Pick<Dictionary, 'readings'>): Lookalikes {
  const end = bytes.indexOf(0x0a)
  const { pairs, size } = JSON.parse(Buffer.from(bytes.subarray(0, end)).toString('utf8')) as { pairs: Pair[]; size: number }
  // Copies, since they may lie anywhere among the other parts.
  const names = new Int32Array(new Uint8Array(bytes.subarray(end + 1, end + 1 + 4 * size)).buffer)
  const weights = new Int8Array(new Uint8Array(bytes.subarray(end + 1 + 4 * size)).buffer)
  const members = new Map<string, { pair: number; no: number }[]>()
  pairs.forEach(({ words, limits }, pair) => words.forEach((all, no) => {
    if (limits[no]) for (const word of all.split(' ')) members.set(word, [...members.get(word) ?? [], { pair, no }])
  }))
  const read = places(dict)

  function weight(name: number): number {
    let [low, high] = [0, size]
    while (low < high) {
      const middle = low + high >>> 1
      if (names[middle] < name) low = middle + 1
      else high = middle
    }
    return names[low] === name ? weights[low] : 0
  }

  return {
    of(words) {
      const found: Slip[] = []
      let place: ((at: number) => Int32Array) | undefined
      for (let at = 0; at < words.length; at++) {
        const mates = members.get(written(words, at, word => members.has(word)))
        if (!mates) continue
        const features = (place ??= read(words))(at)
        let slip: Slip | undefined
        for (const { pair, no } of mates) {
          const { words: both, limits } = pairs[pair]
          let sum = 0
          for (const feature of features) sum += weight(weighing(pair, feature))
          const rather = (no ? -sum : sum) / STEPS
          if (rather > limits[no] && rather > (slip?.sure ?? 0)) slip = { at, meant: both[1 - no], sure: rather }
        }
        if (slip) found.push(slip)
      }
      return found
    },
  }
}

/** A weight of one is stored as so many. */
export const STEPS = 16
/** Under which number a pair's weight for a feature stands. */
export const weighing = (pair: number, feature: number): number => mixed(feature, (pair + 1) * 0x27d4eb2f)
