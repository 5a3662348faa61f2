import type { Laid, LaidToken } from '../../types'

// A German sentence as the rules of whole clauses read it. The dictionary gives a word every reading it can have; here
// its neighbours decide which of them is meant: whether "gehen" is what they do or what they want to do, and where one
// clause ends and the next begins. Every rule asks the same record, so they never disagree about it.

export const FINITE = 1 << 0
export const INFINITIVE = 1 << 1
/** "gegangen" as part of a verb. */
export const PARTICIPLE = 1 << 2
/** "aufzustehen" */
export const WITH_ZU = 1 << 3
export const REQUEST = 1 << 4
export const NOUN = 1 << 5
export const NAME = 1 << 6
/** An adjective or participle with an ending, as it stands in front of a noun. */
export const DECLINED = 1 << 7
/** An adjective without one. */
export const BARE = 1 << 8
export const ADVERB = 1 << 9
export const PREPOSITION = 1 << 10
export const ARTICLE = 1 << 11
export const PERSON = 1 << 12
export const PRONOUN = 1 << 13
export const SUBORDINATOR = 1 << 14
export const PARTICLE = 1 << 15
export const NUMBER = 1 << 16
export const OTHER = 1 << 17
/** An adjective used as a noun: "der Alte". */
export const NOMINAL = 1 << 18
export const UNKNOWN = 1 << 19
export const POSSESSIVE = 1 << 20
export const VERBAL = FINITE | INFINITIVE | PARTICIPLE | WITH_ZU | REQUEST

const BITS: [RegExp, number][] = [
  [/^VER:(?:AUX:|MOD:)?[123]:/, FINITE], [/^VER:(?:AUX:|MOD:)?INF/, INFINITIVE], [/^VER:(?:AUX:|MOD:)?PA2/, PARTICIPLE],
  [/^VER:(?:AUX:|MOD:)?EIZ/, WITH_ZU], [/^VER:(?:AUX:|MOD:)?IMP/, REQUEST], [/^SUB:ADJ/, NOMINAL], [/^SUB/, NOUN], [/^EIG/, NAME],
  [/^(?:ADJ|PA[12]):PRD/, BARE], [/^(?:ADJ|PA[12])/, DECLINED], [/^ADV/, ADVERB], [/^PRP/, PREPOSITION], [/^ART/, ARTICLE], [/^PRO:PER/, PERSON],
  [/^PRO:POS/, POSSESSIVE], [/^PRO/, PRONOUN], [/^KON:UNT/, SUBORDINATOR], [/^ZUS/, PARTICLE], [/^ZAL/, NUMBER], [/^SENT_/, 0],
]
const known = new Map<string, number>()

function bitsOf(tag: string): number {
  let bits = known.get(tag)
  if (bits === undefined) known.set(tag, bits = BITS.find(([shape]) => shape.test(tag))?.[1] ?? OTHER)
  return bits
}

export const SURE = 2
export const MAYBE = 1

export interface Sentence {
  tokens: Laid
  text: string
  /** The words in small letters. */
  low: string[]
  /** What each word can be. */
  bits: number[]
  /** Whether it is the finite verb of a clause: surely, perhaps or not. */
  finite: number[]
  /** By place, where the stretch between two marks of punctuation begins and ends. */
  from: number[]
  to: number[]
  /** By the place of its head, the place of the verb that ends a subordinate clause. */
  clauses: Map<number, number>
  /** Words that a rule has marked. What they ask of their neighbours tells nothing. */
  mistaken: Set<number>
  /** Whether the paragraph keeps the spelling of before 1996: much that is wrong today was right there. */
  old: boolean
}

const MARKS = new Set(',;:.!?…–—()[]„“”"»«›‹‚‘/*|-'.split('').concat('--', '---'))
export const COORDINATE = /^(?:und|oder|sowie|bzw|beziehungsweise|u|&)$/
const OPENS_CLAUSE = /^(?:dass|daß|weil|obwohl|ob|wenn|nachdem|bevor|falls|sobald|sodass)$/
/** What is written so only in the spelling of before 1996. */
export const OLD = /\b(?:[Dd]aß|[Mm]uß(?:te|ten|test|t)?|[Ll]äßt|[Ll]aß|[Ww]ußte[nst]*|[Gg]ewußt|[Bb]ißchen|[Ss]chloß|[Ff]luß|[Gg]ewiß|[Hh]aß|[Hh]äßlich\w*|[Bb]ewußt\w*|[Kk]uß|[Pp]aßt|[Nn]aß|[Ii]ßt|[Vv]ergißt|seyn|[Tt]h(?:ür|or|eil|al|un|at|ier|räne)\w*|giebt|Muth\w*|Roth|Noth\w*|Rath\w*|Werth\w*)(?![\p{L}])/u

/** What has an infinitive without "zu" beside it. */
export const GOVERNS = /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden|lassen|gehen|sehen|hören|helfen|lehren|lernen|bleiben|fühlen|spüren|heißen|schicken|fahren|kommen|haben|brauchen|machen|finden|tun)$/

const MODAL = /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden|lassen)$/
const AUXILIARY = /^(?:haben|sein|werden)$/

export const is = (s: Sentence, at: number, bits: number): boolean => ((s.bits[at] ?? 0) & bits) !== 0
export const only = (s: Sentence, at: number, bits: number): boolean => is(s, at, bits) && !(s.bits[at] & ~bits)
export const lemmasOf = (word: LaidToken, kind = /^VER/): string[] => word.readings.filter(({ tag }) => tag !== null && kind.test(tag)).map(({ lemma }) => lemma!)
export const hasLemma = (word: LaidToken, shape: RegExp): boolean => word.readings.some(({ lemma, tag }) => tag?.startsWith('VER') && shape.test(lemma!))

export const isMark = (word: LaidToken | undefined): boolean => !word || word.text === '' || MARKS.has(word.text)
/** Whether the word stands right behind a mark of punctuation or the sentence's start. */
export const opens = (s: Sentence, at: number): boolean => at <= s.from[at]

/** "Vor- und Nachteile" */
const shortens = (tokens: Laid, at: number, text: string): boolean =>
  tokens[at].text === '-' && at > 1 && tokens[at - 1].at + tokens[at - 1].text.length === tokens[at].at && text[tokens[at].at + 1] === ' ' && /^(?:und|oder|bis)$/.test(tokens[at + 1]?.text ?? '')

export function sentenceOf(tokens: Laid, text: string, old: boolean): Sentence {
  const low = tokens.map(word => word.text.toLowerCase())
  const bits = tokens.map(({ text, readings }) => {
    if (MARKS.has(text) || text === '') return 0
    let all = 0
    for (const { tag } of readings) if (tag) all |= bitsOf(tag)
    return all || UNKNOWN
  })
  const from: number[] = []
  const to: number[] = []
  let start = 1
  for (let at = 0; at <= tokens.length; at++) {
    if (at > 0 && at < tokens.length && (!isMark(tokens[at]) || shortens(tokens, at, text))) continue
    for (let place = start; place < at; place++) { from[place] = start; to[place] = at }
    from[at] = to[at] = at
    start = at + 1
  }
  const s: Sentence = { tokens, text, low, bits, finite: bits.map(() => 0), from, to, clauses: new Map(), mistaken: new Set(), old }
  for (let at = 1; at < tokens.length; at++) if (is(s, at, FINITE | REQUEST)) s.finite[at] = first(s, at)
  for (let at = 1; at < tokens.length; at++) if (s.finite[at] === MAYBE) s.finite[at] = second(s, at)
  return s
}

/** What a finite verb tells without its clause. */
function first(s: Sentence, at: number): number {
  if (is(s, at, FINITE)) return s.bits[at] & ~(FINITE | REQUEST | (s.low[at] === 'stand' ? PARTICLE : 0)) ? MAYBE : SURE
  // "Sieh nur"
  return at === s.from[at] && only(s, at, REQUEST) ? SURE : 0
}

/** A word that can be finite and something else, by the clause around it. */
function second(s: Sentence, at: number): number {
  const rest = s.bits[at] & ~(FINITE | REQUEST)
  if (rest & INFINITIVE) {
    if (s.low[at - 1] === 'zu') return 0
    if (s.low[at + 1] === 'wir') return SURE
    // "was sie sagen wollen"
    if (is(s, at + 1, FINITE) && hasLemma(s.tokens[at + 1], MODAL) && s.low[at + 2] !== 'wir') return 0
  }
  return rest & ~(INFINITIVE | PARTICIPLE) ? besideNoVerb(s, at, rest) : besideVerbForms(s, at, rest)
}

/** Whether the verb at a place has a form for one of these subjects beside it: "ich weiß", "weiß er" */
const goesWith = (s: Sentence, at: number, beside: number, subjects: string): boolean => oneOf(s, beside, subjects) && person(s.tokens[at], s.low[beside])

const ONLY_SUBJECTS = 'ich du er wir wer man niemand jeder'

/** A word that may be no verb at all, as "weiß" or "erzählte". */
function besideNoVerb(s: Sentence, at: number, rest: number): number {
  // "Er erzählte davon", but "das erzählte Märchen"
  if (!(rest & ~DECLINED) && s.tokens[at].readings.some(({ tag }) => /^VER:[13]:...:PRT/.test(tag ?? '')) && !standsWithNoun(s, at)) return SURE
  if (s.low[at] === 'weiß' && knows(s, at)) return SURE
  // "Ich liebe den Herbst"
  const behindSubject = at === s.from[at] + 1 && goesWith(s, at, at - 1, 'ich du wir er') && small(s, at)
  if (behindSubject && !(rest & ~(DECLINED | BARE | INFINITIVE | PARTICIPLE | NOUN))) return SURE
  if (rest & (ARTICLE | POSSESSIVE | PRONOUN | PREPOSITION | DECLINED | ADVERB | NUMBER)) return MAYBE
  return goesWith(s, at, at - 1, ONLY_SUBJECTS) || goesWith(s, at, at + 1, ONLY_SUBJECTS) ? SURE : MAYBE
}

/** "das erzählte Märchen", "die erzählte alte Geschichte" */
function standsWithNoun(s: Sentence, at: number): boolean {
  const next = at + 1
  if (is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION) || is(s, next, DECLINED)) return true
  return large(s, next) && next < s.to[at] && !is(s, next, PERSON) && !is(s, at - 1, PERSON)
}

/** Whether "weiß" is no colour. */
function knows(s: Sentence, at: number): boolean {
  if (oneOf(s, at - 1, ONLY_SUBJECTS) || oneOf(s, at + 1, ONLY_SUBJECTS)) return true
  const from = s.from[at]
  if (at + 1 < s.to[at]) return false
  // "dass die Leute das nicht weiß", "woher ich das weiß"
  return OPENS_CLAUSE.test(s.low[from]) && !hasVerb(s, from, at) || someOf(s, from, at, ONLY_SUBJECTS) && !is(s, at - 1, ADVERB | BARE)
}

/** A form that can only be finite, an infinitive or a participle, as "gehen" or "verlangt". */
function besideVerbForms(s: Sentence, at: number, rest: number): number {
  const [start, end] = clauseAround(s, at)
  let other = false
  for (let place = start; place < end; place++) {
    if (place === at || s.finite[place] !== SURE) continue
    other = true
    if (rest & INFINITIVE && hasLemma(s.tokens[place], GOVERNS) || rest & PARTICIPLE && hasLemma(s.tokens[place], AUXILIARY)) return 0
  }
  return rest & INFINITIVE ? asPlural(s, at, start, end, other) : asSingular(s, at, start, other)
}

/** "gehen", with no verb beside it that governs an infinitive */
function asPlural(s: Sentence, at: number, start: number, end: number, other: boolean): number {
  if (goesWith(s, at, at - 1, 'wir sie') || goesWith(s, at, at + 1, 'wir sie')) return SURE
  if (other) return MAYBE
  // "weil sie gegangen sind", "die es gesehen haben"
  if (is(s, at - 1, PARTICIPLE) && hasLemma(s.tokens[at], /^(?:haben|werden)$/)) return SURE
  // "Die Kinder spielen im Garten": nothing else can be the clause's verb.
  const alone = s.from[at] === start && at > start && at + 1 < end && !s.finite.slice(start, end).some((one, no) => one && start + no !== at)
  return alone && is(s, start, ARTICLE | POSSESSIVE | PRONOUN) && is(s, at - 1, NOUN | NOMINAL | PRONOUN) ? SURE : MAYBE
}

/** "verlangt", with no auxiliary beside it */
function asSingular(s: Sentence, at: number, start: number, other: boolean): number {
  const from = s.from[at]
  const next = at + 1
  // "Er hat gelacht und erzählt": the auxiliary in front of "und" serves both.
  if (start > from && !is(s, start, PERSON | ARTICLE) && hasVerbOf(s, from, start, AUXILIARY)) return 0
  // "Am besten gefällt mir das Bild"
  const object = oneOf(s, next, 'mir dir ihm ihnen mich dich sich uns euch es')
  if (object && at > from && !hasVerb(s, from, at) && !OPENS_CLAUSE.test(s.low[from])) return SURE
  // "Beeil dich, sonst verpasst du ihn."
  if (goesWith(s, at, next, 'ich du er wir man') && !is(s, next, FINITE)) return SURE
  return other || is(s, next, FINITE | INFINITIVE) ? MAYBE : SURE
}

/** The clause around a verb. What governs it stands there: "so sicher, dass es existiert". */
function clauseAround(s: Sentence, at: number): [from: number, to: number] {
  let [start, end] = half(s, at)
  const last = at + 1 >= s.to[at] || at + 2 >= s.to[at] && oneOf(s, at + 1, 'haben sein')
  for (let place = start; place < end; place++) {
    if (!OPENS_CLAUSE.test(s.low[place])) {
      const begins = oneOf(s, place, 'aber denn doch') && place + 1 < end && s.finite[place - 1] !== SURE && is(s, place + 1, ARTICLE | PERSON | POSSESSIVE)
      // "Einer muss doch die Tür geöffnet haben."
      if (!begins || last && place < at && is(s, place - 1, FINITE) && hasLemma(s.tokens[place - 1], MODAL)) continue
    }
    if (place < at) start = place + 1
    else end = place
  }
  return [start, end]
}

/** The stretch around a place that neither punctuation nor "und" parts. */
export function half(s: Sentence, at: number): [from: number, to: number] {
  let from = at
  let to = at + 1
  while (from > s.from[at] && !COORDINATE.test(s.low[from - 1])) from--
  while (to < s.to[at] && !COORDINATE.test(s.low[to])) to++
  return [from, to]
}

export const small = (s: Sentence, at: number): boolean => /^\p{Ll}/u.test(s.tokens[at]?.text ?? '')
export const large = (s: Sentence, at: number): boolean => /^\p{Lu}/u.test(s.tokens[at]?.text ?? '')
/** A word in small letters, where one stands. */
export const wordAt = (s: Sentence, at: number): string => s.low[at] ?? ''
/** Whether nothing but a mark of punctuation follows. */
export const ends = (s: Sentence, at: number): boolean => at + 1 >= s.to[at]
/** The words of a half, in small letters. */
export const range = (s: Sentence, at: number): string[] => s.low.slice(...half(s, at))
/** A word as it is written, where one stands. */
export const textAt = (s: Sentence, at: number): string => s.tokens[at]?.text ?? ''

/** Any of these words and nothing else, for lists that are asked for by what a dictionary says: `among('haben sein')`. */
export const among = (list: string): RegExp => new RegExp(`^(?:${list.trim().split(/\s+/).join('|')})$`, 'u')

/** The lists that were asked for by their text. */
const lists = new Map<string, ReadonlySet<string>>()
function listed(list: string): ReadonlySet<string> {
  let held = lists.get(list)
  if (!held) lists.set(list, held = new Set(list.trim().split(/\s+/)))
  return held
}
/** Whether the word at a place is one of these, however it is written: `oneOf(s, at, 'ich du er')`. */
export const oneOf = (s: Sentence, at: number, list: string): boolean => listed(list).has(s.low[at])
/** The same to the letter, as nouns are asked for: `written(s, at, 'Tag Abend')`. */
export const written = (s: Sentence, at: number, list: string): boolean => listed(list).has(textAt(s, at))
/** Whether one of these stands from one place up to another: `someOf(s, from, to, 'ich du er')`. */
export function someOf(s: Sentence, from: number, to: number, list: string): boolean {
  const words = listed(list)
  for (let at = from; at < to; at++) if (words.has(s.low[at])) return true
  return false
}
/** The place behind words that stand in a row and are all of these: `past(s, at, 'noch schon auch')`. */
export function past(s: Sentence, at: number, list: string): number {
  while (oneOf(s, at, list)) at++
  return at
}
/** Whether an infinitive with "zu" begins at a place: "aufzustehen", "zu gehen". */
export const toDoAt = (s: Sentence, at: number): boolean => is(s, at, WITH_ZU) || s.low[at] === 'zu' && is(s, at + 1, INFINITIVE)
/** Whether a sentence is over at a place, were it only because nothing stands there. */
export const endsSentence = (s: Sentence, at: number): boolean => /^[.!?]$/.test(s.tokens[at]?.text ?? '.')
/** Whether a clause's finite verb surely stands from one place up to another. */
export const hasVerb = (s: Sentence, from: number, to: number): boolean => s.finite.slice(from, to).includes(SURE)
/** Whether one of these verbs may be the finite one there. */
export function hasVerbOf(s: Sentence, from: number, to: number, lemmas: RegExp, least = MAYBE): boolean {
  for (let at = from; at < to; at++) if (s.finite[at] >= least && hasLemma(s.tokens[at], lemmas)) return true
  return false
}
/** Whether a word from one place up to another can be one of these kinds. */
export function someAre(s: Sentence, from: number, to: number, bits: number): boolean {
  for (let at = from; at < to; at++) if (is(s, at, bits)) return true
  return false
}

const PERSONS: Record<string, string> = { ich: '1:SIN', du: '2:SIN', er: '3:SIN', es: '3:SIN', man: '3:SIN', wir: '1:PLU', ihr: '2:PLU' }

/** Whether a verb has a form for this subject. */
export function person(word: LaidToken, subject: string): boolean {
  const wanted = subject === 'sie' ? ['3:SIN', '3:PLU'] : [PERSONS[subject]]
  return word.readings.some(({ tag }) => tag?.startsWith('VER') && wanted.some(one => one && tag.includes(`:${one}:`)))
}

/** The persons and numbers a verb's finite readings stand for, as "3:SIN". */
export const persons = (word: LaidToken): Set<string> => new Set(word.readings.flatMap(({ tag }) => tag?.match(/^VER:(?:AUX:|MOD:)?([123]:(?:SIN|PLU)):/)?.[1] ?? []))
