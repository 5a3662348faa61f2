import type { Dictionary, Reading, Synthesiser } from './types'

// A dictionary is a compressed automaton over bytes (CFSA2), walked where it lies. It stores one sequence a reading:
// the word form, a separator, the coded lemma, a separator, the tag. The synthesiser is one of the same make that
// stores the lemma, "|", the tag, a separator and the coded form.
//
// A node is its arcs back to back. An arc is a byte of flags with the index of its label in the low five bits, the
// label itself where that index is 0, and the place of its target unless that is the node right behind this one.

const NUMBERS = 0x0100
const NEXT = 0x80
const LAST = 0x40
const FINAL = 0x20
const LABEL = 0x1f
const UNDERSCORE = 0x5f

/** How many words a dictionary remembers the readings of: a text says most of its words again and again. */
const MOST_SEEN = 10_000

const encoder = new TextEncoder()
const decoder = new TextDecoder()

interface Automaton {
  root: number
  /** The node that a byte leads on to, 0 where nothing stored goes on so. */
  follow(node: number, byte: number): number
  /** Every stored sequence that goes on from a node, without what leads there, in stored order. */
  below(node: number): Uint8Array[]
}

interface Arc { label: number; final: boolean; target: number }

/** Opens an automaton. Builds nothing: no table, no copy. */
function open(bytes: Uint8Array): Automaton {
  if (bytes.length < 9 || bytes[0] !== 0x5c || bytes[1] !== 0x66 || bytes[2] !== 0x73 || bytes[3] !== 0x61) throw new Error('not an FSA')
  if (bytes[4] !== 0xc6) throw new Error(`FSA version 0x${bytes[4].toString(16)}, expected CFSA2 (0xc6)`)
  const numbered = ((bytes[5] << 8 | bytes[6]) & NUMBERS) !== 0
  const labels = bytes.subarray(8, 8 + bytes[7])
  const arcs = bytes.subarray(8 + bytes[7])

  /** The place behind a variable-length number. */
  const behind = (place: number): number => {
    while (arcs[place] & 0x80) place++
    return place + 1
  }
  const number = (place: number): number => {
    let value = 0
    for (let scale = 1; ; scale *= 0x80) {
      const byte = arcs[place++] ?? 0
      value += (byte & 0x7f) * scale
      if (!(byte & 0x80)) return value
    }
  }
  const firstArc = (node: number): number => numbered ? behind(node) : node
  /** The place behind an arc. */
  const skip = (arc: number): number => {
    const to = arc + (arcs[arc] & LABEL ? 1 : 2)
    return arcs[arc] & NEXT ? to : behind(to)
  }
  const labelOf = (arc: number): number => arcs[arc] & LABEL ? labels[arcs[arc] & LABEL] : arcs[arc + 1]
  /** The node an arc leads to; 0 where the sequence goes no further. */
  const target = (arc: number): number => {
    if (!(arcs[arc] & NEXT)) return number(arc + (arcs[arc] & LABEL ? 1 : 2))
    while (arc < arcs.length && !(arcs[arc] & LAST)) arc = skip(arc)
    return skip(arc)
  }
  const follow = (node: number, byte: number): number => {
    if (!node) return 0
    for (let arc = firstArc(node); arc < arcs.length; arc = skip(arc)) {
      if (labelOf(arc) === byte) return target(arc)
      if (arcs[arc] & LAST) break
    }
    return 0
  }
  const arcsOf = (node: number): Arc[] => {
    const found: Arc[] = []
    for (let arc = firstArc(node); arc < arcs.length; arc = skip(arc)) {
      found.push({ label: labelOf(arc), final: (arcs[arc] & FINAL) !== 0, target: target(arc) })
      if (arcs[arc] & LAST) break
    }
    return found
  }

  return {
    root: target(firstArc(0)),
    follow,
    below(node) {
      const tails: Uint8Array[] = []
      const tail: number[] = []
      // A node that comes again below itself is no word but a damaged file; its walk ends there.
      const above = new Set<number>()
      const walk = (at: number) => {
        if (!at || above.has(at)) return
        above.add(at)
        for (const arc of arcsOf(at)) {
          tail.push(arc.label)
          if (arc.final) tails.push(Uint8Array.from(tail))
          walk(arc.target)
          tail.pop()
        }
        above.delete(at)
      }
      walk(node)
      return tails
    },
  }
}

/** The node behind these bytes. */
const behind = ({ root, follow }: Automaton, head: Uint8Array): number => head.reduce(follow, root)

/** The text a code makes of its key: its first byte says how many bytes of the key's end go, the others are put on. */
function decoded(key: Uint8Array, code: Uint8Array): string {
  if (!code.length) return decoder.decode(key)
  const cut = code[0] - 0x41 & 0xff
  const stem = cut === 255 || cut > key.length ? key.subarray(0, 0) : key.subarray(0, key.length - cut)
  return decoder.decode(Buffer.concat([stem, code.subarray(1)]))
}

/** A tail's two fields; the second is null where no separator stands in it. */
function fields(tail: Uint8Array, sep: number): [Uint8Array, Uint8Array | null] {
  const at = tail.indexOf(sep)
  return at < 0 ? [tail, null] : [tail.subarray(0, at), tail.subarray(at + 1)]
}

/** What stands stored under exactly this key: `lemma` is the decoded text. */
function lookup(automaton: Automaton, sep: number, freq: boolean, word: string): { lemma: string; tag: string }[] {
  const key = encoder.encode(word)
  return automaton.below(automaton.follow(behind(automaton, key), sep)).map(tail => ({ lemma: decoded(key, fields(tail, sep)[0]), tag: tagOf(tail, sep, freq) }))
}

function tagOf(tail: Uint8Array, sep: number, freq: boolean): string {
  const tag = fields(tail, sep)[1]
  return tag ? decoder.decode(freq ? tag.subarray(0, -1) : tag) : ''
}

const NONE: string[] = []

export interface Tagger extends Dictionary {
  /** The tags alone that exactly this form has, in stored order. */
  tags(form: string): readonly string[]
}

/**
 * The dictionary over an automaton: the readings of a word form. `freq` says that each tag ends in a byte of its
 * frequency, which is no part of it. Throws where the bytes are no such automaton.
 */
export function tagger(bytes: Uint8Array, sep = UNDERSCORE, freq = false, lang: string | null = null): Tagger {
  const automaton = open(bytes)
  // In German a capital says something of a word, unless it is owed to the sentence's beginning.
  const narrow = lang?.slice(0, 2).toLowerCase() === 'de'
  const seen = new Map<string, Reading[]>()
  const exactly = (word: string): Reading[] => {
    let found = seen.get(word)
    if (!found) {
      if (seen.size === MOST_SEEN) seen.clear()
      seen.set(word, found = lookup(automaton, sep, freq, word))
    }
    return [...found]
  }
  /** By the node behind a form, its tags: forms that inflect alike share that node. */
  const shared = new Map<number, string[]>()
  const { root, follow, below } = automaton
  const step = (node: number, letter: number): number =>
    letter < 0x80 ? follow(node, letter)
      : letter < 0x800 ? follow(follow(node, 0xc0 | letter >> 6), 0x80 | letter & 0x3f)
        : letter < 0xd800 || letter > 0xdfff ? follow(follow(follow(node, 0xe0 | letter >> 12), 0x80 | letter >> 6 & 0x3f), 0x80 | letter & 0x3f) : 0
  /** Where the first three letters lead, -1 for nowhere: every form begins there, and those nodes have the most arcs. */
  const starts = new Int32Array(1 << 16)
  /** The node behind a text from a place on. Makes nothing on the way: most of what is asked is no word. */
  const walk = (text: string, from = 0, large = false): number => {
    const [one, two, three] = [large ? capitalOf(text.charCodeAt(from)) : text.charCodeAt(from), text.charCodeAt(from + 1), text.charCodeAt(from + 2)]
    let node
    let at = from + 1
    if (one >= 0x40 && (two & three & 0x60) === 0x60 && (one | two | three) < 0x80) {
      const key = (one & 0x3f) << 10 | (two & 0x1f) << 5 | three & 0x1f
      node = starts[key] ||= step(step(step(root, one), two), three) || -1
      if (node < 0) return 0
      at += 2
    } else node = step(root, one)
    for (; node && at < text.length; at++) node = step(node, text.charCodeAt(at))
    return node
  }
  return {
    readings(word, opens = false) {
      const found = exactly(word)
      const small = word.toLowerCase()
      return small === word || isMixed(word) || narrow && !opens ? found : [...found, ...exactly(small)]
    },
    lookup: exactly,
    tags(form) {
      const node = follow(walk(form), sep)
      if (!node) return NONE
      let tags = shared.get(node)
      if (!tags) shared.set(node, tags = below(node).map(tail => tagOf(tail, sep, freq)))
      return tags
    },
    holds: (text, from = 0, large = false) => follow(walk(text, from, large), sep) !== 0,
    under: head => below(behind(automaton, encoder.encode(head))),
  }
}

const capitalOf = (letter: number): number => letter >= 0x61 && letter <= 0x7a ? letter - 0x20 : String.fromCharCode(letter).toUpperCase().charCodeAt(0)

/** Neither all capitals nor a capital in front alone: "iPhone", "GmbH". */
const isMixed = (word: string): boolean => /\p{Ll}/u.test(word) && !/^\p{Lu}\P{Lu}*$/u.test(word)

/** The other way round: the forms of a lemma. Throws where the bytes are no such automaton. */
export function synth(bytes: Uint8Array, sep = UNDERSCORE): Synthesiser {
  const automaton = open(bytes)
  const all = (lemma: string): { tag: string; form: string }[] => automaton.below(behind(automaton, encoder.encode(`${lemma}|`))).map(tail => {
    const [name, code] = fields(tail, sep)
    const tag = decoder.decode(name)
    return { tag, form: decoded(encoder.encode(`${lemma}|${tag}`), code ?? new Uint8Array()) }
  })
  return {
    forms: (lemma, tag) => lookup(automaton, sep, false, `${lemma}|${tag}`).map(reading => reading.lemma),
    all,
    like(lemma, pattern) {
      const whole = new RegExp(`^(?:${pattern})$`)
      return all(lemma).filter(({ tag }) => whole.test(tag)).map(({ form }) => form)
    },
  }
}
