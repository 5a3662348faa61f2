import type { LaidToken, Synthesiser } from '../../types'
import { common, kinds, shared } from './kinds'
import { suggest } from './corrections'
import {
  ARTICLE, DECLINED, NAME, NOMINAL, NOUN, NUMBER, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, UNKNOWN, among, is, isMark, oneOf, written, type Sentence,
} from './sentence'

// The noun phrases of a sentence and what each can be: "die alte Frau" the subject or the object, "dem Mann" neither.

export interface Phrase {
  from: number
  /** The place of its noun. */
  noun: number
  det: LaidToken | null
  adjs: LaidToken[]
  /** Case, number and gender it can stand in, as "NOM/SIN/FEM/DEF"; null where nobody can tell. */
  kinds: Set<string> | null
}

const capital = (s: Sentence, at: number): boolean => /^\p{Lu}/u.test(s.tokens[at]?.text ?? '')
/** May stand between article and adjective. */
const DEGREE = among(`
  sehr so ganz zu fast ziemlich recht besonders noch nur immer wirklich völlig etwas gar schon halb allzu äußerst viel nicht
  mehr längst ewig kaum weit bald stets tief hoch`)
/** Words that a noun follows, but that are no article to it. */
const ALONE = among(`
  ich du er es wir man mich dich ihn ihm ihnen uns euch mir dir sich wer wen wem was etwas nichts dessen deren jemand\\w*
  niemand\\w* denen einander selbst selber`)

const known = new WeakMap<Sentence, Map<number, Phrase | null>>()

/** The phrase that begins at a place; null where none does. Every rule asks for the same ones. */
export function phrase(s: Sentence, from: number): Phrase | null {
  let held = known.get(s)
  if (!held) known.set(s, held = new Map())
  let found = held.get(from)
  if (found === undefined) held.set(from, found = read(s, from))
  return found
}

function read(s: Sentence, from: number): Phrase | null {
  const { tokens } = s
  let at = from
  if (at >= s.to[from]) return null
  let det: LaidToken | null = null
  const determines = is(s, at, ARTICLE | POSSESSIVE) || is(s, at, PRONOUN) && !ALONE.test(s.low[at]) && tokens[at].readings.some(({ tag }) => /^PRO:.*(?:BEG|B\/S)$/.test(tag ?? ''))
  if (determines && !(capital(s, at) && is(s, at, NOUN) && at > s.from[at])) det = tokens[at++]
  else if (is(s, at, NUMBER) && !capital(s, at)) at++
  const adjs: LaidToken[] = []
  while (at < s.to[from] && adjs.length < 4) {
    if (det && !capital(s, at) && is(s, at, NUMBER) && !is(s, at, DECLINED)) { at++; continue }
    if (is(s, at, DECLINED) && !(capital(s, at) && is(s, at, NOUN | NOMINAL | NAME) && at > from)) { adjs.push(tokens[at++]); continue }
    if (DEGREE.test(s.low[at]) && is(s, at + 1, DECLINED) && (det || adjs.length)) { at++; continue }
    // "die kleinen, alten Häuser"
    break
  }
  if (at >= s.to[from] || !capital(s, at) || !is(s, at, NOUN | NAME | NOMINAL | UNKNOWN) || is(s, at, PERSON)) return null
  const noun = tokens[at]
  const sure = !is(s, at, UNKNOWN) && !is(s, at, NAME)
  return { from, noun: at, det, adjs, kinds: sure ? kindsOf(det, adjs, noun) : null }
}

function kindsOf(det: LaidToken | null, adjs: LaidToken[], noun: LaidToken): Set<string> {
  if (det) return common(det, adjs, noun)
  return shared([...adjs.map(adj => strong(adj)), kinds(noun, false)])
}

/** What an adjective can be where no article stands in front. */
export const strong = (adj: LaidToken): ReadonlySet<string> => kinds({ ...adj, readings: adj.readings.filter(({ tag }) => tag && /SOL$/.test(tag)).map(reading => ({ ...reading, tag: reading.tag!.replace(/:SOL$/, '') })) }, false)

export const hasKind = (kinds: Set<string> | null, shape: RegExp): boolean => kinds === null || [...kinds].some(kind => shape.test(kind))
export const allKinds = (kinds: Set<string> | null, shape: RegExp): boolean => kinds !== null && kinds.size > 0 && [...kinds].every(kind => shape.test(kind))

/** Those of the kinds that have a shape; none where nobody can tell. */
export const kindsLike = (kinds: Set<string> | null, shape: RegExp): Set<string> => new Set([...kinds ?? []].filter(kind => shape.test(kind)))

/** Prepositions that ask for one case and no other. */
const ASKS_FOR = { AKK: 'für', DAT: 'mit', GEN: 'wegen' }

/** A phrase with an article in another case, the likeliest first. */
export const inCase = (s: Sentence, { det, adjs, noun }: Phrase, casus: keyof typeof ASKS_FOR, synth: Synthesiser | null): string[] =>
  suggest(synth, { det: det!, adjs, noun: s.tokens[noun] }, { before: ASKS_FOR[casus], meant: casus })

/** A phrase as it is written. */
export const said = (s: Sentence, { from, noun }: Phrase): string => s.tokens.slice(from, noun + 1).map(word => word.text).join(' ')

/** Whether a stretch holds anything that can be the subject of a verb in this number. */
export function subjectIn(s: Sentence, from: number, to: number, number: 'SIN' | 'PLU'): boolean {
  const nominative = new RegExp(`^NOM/${number}`)
  for (let at = from; at < to;) {
    if (isMark(s.tokens[at])) { at++; continue }
    if (is(s, at, PREPOSITION) && !s.finite[at]) {
      const governed = phrase(s, at + 1)
      at = governed ? governed.noun + 1 : at + 1
      continue
    }
    const found = phrase(s, at)
    if (found && found.kinds?.size !== 0) {
      if (hasKind(found.kinds, nominative) && !tellsWhen(s, found, nominative)) return true
      at = found.noun + 1
      continue
    }
    if (aloneAsSubject(s, at, number)) return true
    at++
  }
  return false
}

/** "gestern Abend", "jeden Tag": when something is done, and not who does it. */
function tellsWhen(s: Sentence, { noun, det, kinds }: Phrase, nominative: RegExp): boolean {
  if (oneOf(s, noun - 1, 'heute gestern morgen vorgestern übermorgen')) return true
  return written(s, noun, 'Mal Tag Abend Morgen Nacht Uhr Jahr Woche Monat Moment Augenblick Stunde Minute') && !hasKind(det && kinds, nominative)
}

const ONE = "s 's alles nichts etwas viel wenig genug mehr jemand niemand beides das dies was wer welche welcher welches"

/** Whether a word without a noun can be a subject: "sie", "alles", "Okonkwo" */
function aloneAsSubject(s: Sentence, at: number, number: 'SIN' | 'PLU'): boolean {
  if (is(s, at, UNKNOWN) && capital(s, at) || number === 'SIN' && oneOf(s, at, ONE)) return true
  return s.tokens[at].readings.some(({ tag }) => tag && /^(?:PRO|ART)/.test(tag) && tag.includes(':NOM') && (tag.includes(`:${number}`) || !/:(?:SIN|PLU)/.test(tag)))
}
