/*
 * Each exported rule looks at one place in a sentence and gives either a finding that asks for a
 * comma there or null. A place is judged by its neighbours, by how surely a word is a finite verb,
 * and by where its stretch of the sentence begins and ends. The rule for contrasts first turns
 * away places without enough room around them, and only then hands over to its narrower rules,
 * which read the neighbouring words without checking again.
 */
import { commaBefore, firstOf, type Rule } from '../marks'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, NAME, NUMBER, PARTICIPLE, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, COORDINATE, among, hasLemma, is, oneOf, only, opens, person, small, textAt, type Sentence,
} from '../sentence'
import { ASKS, HEADS, RELATIVE, nounly } from '../subordinates'
import { SUBJECT, beforeWord } from './tell'

// Commas that one word asks for: "nicht du, sondern ich", "arm, aber glücklich", "Ja, ich will."

/** "…, um ihn zu schützen denn er ist krank." */
const clauseBehind: Rule = (s, at) => {
  const before = at - 1
  if (!/^(?:aber|doch|denn)$/.test(textAt(s, at)) || s.finite[before] === SURE) return null
  // The sure verb is asked for before its token is read, so a sentence that ends right behind the
  // pronoun stops here.
  if (!SUBJECT.test(s.low[at + 1]) || s.finite[at + 2] !== SURE || !person(s.tokens[at + 2], s.low[at + 1])) return null
  // "was aber er nicht wusste"
  const headed = [HEADS, RELATIVE, ASKS].some(heads => heads.test(s.low[before]))
  return headed ? null : commaBefore(s, at, beforeWord(s.low[at]))
}

/** "nicht du sondern ich" */
const butI: Rule = (s, at) => s.low[at] === 'sondern' && s.low[at - 1] !== 'zu' ? commaBefore(s, at, 'Vor „sondern“ steht ein Komma.') : null

/** "Sie haben geredet aber nichts entschieden." */
const secondParticiple = (s: Sentence, at: number): boolean =>
  is(s, at - 1, PARTICIPLE) && !s.finite[at - 1] && is(s, s.to[at] - 1, PARTICIPLE) && s.to[at] - at > 2

/** "Ich habe Hunger aber keinen Durst." */
function nothingElse(s: Sentence, at: number): boolean {
  const start = s.from[at]
  // In "Ich habe Hunger aber keinen Durst" the start is 1 and "aber" is 4, so the distance of 3
  // just suffices for pronoun, verb and noun.
  if (!oneOf(s, at + 1, 'kein keine keinen keiner nicht nichts nie') || at - start < 3 || !nounly(s, at - 1)) return false
  if (!oneOf(s, start, 'ich du er sie wir es') || s.finite[start + 1] !== SURE) return false
  return nounly(s, s.to[at] - 1) || s.low[at + 1] === 'nicht' && is(s, at + 2, ARTICLE | POSSESSIVE | PREPOSITION)
}

/**
 * One reading as adverb, pronoun, number or finite verb is enough to rule a word out, even if it
 * can be an adjective too.
 */
const quality = (s: Sentence, at: number): boolean => is(s, at, BARE | DECLINED) && !is(s, at, ADVERB | PRONOUN | NUMBER | FINITE) && small(s, at)
/** "arm aber glücklich" */
const twoQualities = (s: Sentence, at: number): boolean =>
  quality(s, at - 1) && quality(s, oneOf(s, at + 1, 'auch nicht sehr dennoch trotzdem nie immer') ? at + 2 : at + 1)

const but: Rule = (s, at) =>
  s.low[at] === 'aber' && (secondParticiple(s, at) || nothingElse(s, at) || twoQualities(s, at)) ? commaBefore(s, at, beforeWord('aber')) : null

const anyContrast = firstOf(clauseBehind, butI, but)
export const contrast: Rule = (s, at, speaker) =>
  at < 2 || at + 1 >= s.tokens.length || opens(s, at) || COORDINATE.test(s.low[at - 1]) ? null : anyContrast(s, at, speaker)

/** "Ja ich will." */
export const answer: Rule = (s, at) =>
  at === 2 && oneOf(s, 1, 'ja nein') && oneOf(s, 2, 'ich du er sie es wir ihr das') && s.finite[3] === SURE
    ? commaBefore(s, 2, `Hinter „${s.tokens[1].text}“ steht hier ein Komma.`) : null

const CALLED = among('kommen gehen warten laufen schlafen aufstehen hören rennen schweigen springen')

/** "Komm sofort her Peter." */
export const calling: Rule = (s, at) => {
  const last = s.to[at] - 1
  // "Komm sofort her Peter" runs from 1 to 4, a distance of 3; allowed are 2 to 5, so three to six
  // words.
  if (!opens(s, at) || last - at < 2 || last - at > 5 || !is(s, at, REQUEST) || !hasLemma(s.tokens[at], CALLED) || !only(s, last, NAME)) return null
  // "Komm mit Peter" gets no comma, as "mit" is not in this list.
  const before = oneOf(s, last - 1, 'her rein raus runter rauf vorbei hier mal sofort schnell endlich weg zurück heim weiter herein gut')
  return before ? commaBefore(s, last, 'Wer angeredet wird, steht hinter einem Komma.') : null
}
