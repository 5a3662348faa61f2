/*
 * Reports commas that should go: one between an opening prepositional phrase and the finite verb
 * carrying on its clause, and one before "und" ahead of a list's last noun. Both rules return null
 * as soon as a condition fails, so a doubtful comma stays. The first also gives way to unquoted
 * speech, where the same word order needs its comma.
 */
import { mark, type Rule } from '../marks'
import { phrase } from '../phrases'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, INFINITIVE, NAME, NOUN, PARTICIPLE, PARTICLE, POSSESSIVE, PREPOSITION, SURE, WITH_ZU, among, hasLemma, is, lemmasOf, only, textAt, type Sentence,
} from '../sentence'
import { RELATIVE, nounly } from '../subordinates'
import { SUBJECT } from './tell'

/**
 * Matched against lemmas and against a particle joined to a lemma, so separable verbs stand here
 * as one word.
 */
const SPEAKS = among(`
  sagen fragen rufen meinen antworten erwidern flüstern murmeln brummen knurren raunen denken glauben erklären schätzen behaupten
  ergänzen erzählen vermuten schreiben heißen lügen schwören versprechen zugeben gestehen hoffen fürchten wissen finden drohen warnen
  betonen scherzen spotten seufzen schreien brüllen zischen wispern bitten versichern verkünden berichten überlegen hinzufügen
  einwerfen bemerken beteuern bestätigen befehlen beschließen verlangen fordern`)

/** "Nach Hause, sagte sie leise.": speech without quotation marks, and who speaks. */
function spoken(s: Sentence, verb: number): boolean {
  const end = s.to[verb]
  const last = end - 1
  // "Für die Leitungen, habe ich behauptet.", "Aus Angst, gab er zu."
  if (s.tokens.slice(verb + 1, end).some(word => hasLemma(word, SPEAKS))) return true
  // A separable verb is put together again: in "gab er zu" the last word "zu" and the lemma
  // "geben" make "zugeben".
  if (is(s, last, PARTICLE) && end - verb < 5 && SPEAKS.test(s.low[last] + lemmasOf(s.tokens[verb])[0])) return true
  if (!hasLemma(s.tokens[verb], SPEAKS)) return false
  const behind = (phrase(s, verb + 1)?.noun ?? verb + 1) + 1
  // Nothing may follow the speaker but a coordination or one closing adverb: in "sagte sie leise",
  // "leise" is both behind and last.
  return behind >= end || COORDINATE.test(s.low[behind]) || behind === last && is(s, behind, ADVERB | BARE) && !is(s, behind, PARTICLE)
}

/** "Nach dem Essen, ging er spazieren." */
export const needless: Rule = (s, at) => {
  const comma = at + 1
  const verb = comma + 1
  const next = verb + 1
  // The first comma of the sentence, behind a phrase with a preposition.
  if (at < 2 || textAt(s, comma) !== ',' || s.from[at] !== 1 || !is(s, 1, PREPOSITION) || !only(s, 1, PREPOSITION | NOUN | NAME | PARTICLE)) return null
  if (!nounly(s, at) || s.finite[verb] !== SURE || s.low[verb] === 'sei' || spoken(s, verb)) return null
  if (RELATIVE.test(s.low[at]) || holdsVerb(s, 1, comma)) return null
  if (!SUBJECT.test(s.low[next] ?? '') && s.low[next] !== 'sich' && !is(s, next, ARTICLE | POSSESSIVE | NAME)) return null
  // "Bei Gott, sagte er, das ist wahr."
  if (s.tokens.at(-1)?.text !== '.' || textAt(s, s.to[next]) === ',' && s.to[next] - next < 4) return null
  return { ...mark(at, comma, [s.tokens[at].text], 'Hier steht kein Komma: Der Satz geht mit seinem Verb weiter.'), comma: 'needless' }
}

/**
 * Even a merely possible finite verb counts, since the comma may then close a clause.
 */
function holdsVerb(s: Sentence, from: number, to: number): boolean {
  for (let at = from; at < to; at++) if (s.finite[at] || is(s, at, PARTICIPLE | INFINITIVE | WITH_ZU) && !nounly(s, at)) return true
  return false
}

/** "Sie kaufte Brot, Käse, und Wein." */
export const beforeLast: Rule = (s, at) => {
  const last = at + 2
  // Starting its own stretch means a mark stands right in front of the word.
  const bare = (place: number): boolean => nounly(s, place) && !is(s, place, NAME) && s.from[place] === place
  if (textAt(s, at) !== ',' || s.low[at + 1] !== 'und' || !bare(at - 1) || s.to[at - 1] !== at || textAt(s, at - 2) !== ',') return null
  const first = at - 3
  // In "Sie kaufte Brot, Käse, und Wein." at is 6, first 3 and last 8; "Wein" must end its
  // stretch, or "und" might open a clause.
  const listed = nounly(s, first) && !is(s, first, NAME) && !is(s, first - 1, ARTICLE | POSSESSIVE) && nounly(s, last) && last + 1 === s.to[last]
  return listed && /^[.!?]$/.test(textAt(s, last + 1)) ? { ...mark(at - 1, at, [s.tokens[at - 1].text], 'Vor „und“ steht in einer Aufzählung kein Komma.'), comma: 'needless' } : null
}
