import { mayGoOn } from '../doubts'
import { allKinds, phrase, said, subjectIn, type Phrase } from '../phrases'
import {
  COORDINATE, INFINITIVE, NOUN, PARTICIPLE, PREPOSITION, SURE, among, hasLemma, hasVerb, is, oneOf, opens, persons, someOf, textAt, type Sentence,
} from '../sentence'
import { CONJUNCTION } from './heads'
import { SEVERAL, inverted } from './inverted'
import { claim, countsMany, firstClaim, numberAsSubject, numberOf, theyDo, verbal, type Claims } from './tell'

// Subjects and verbs that a clause or "und" has parted: "weil meine Eltern kommt", "Sie stand auf und gingen".

/** "wer die Hausaufgaben nicht gemacht haben" */
const whoever: Claims = (s, head) => {
  const verb = s.clauses.get(head)!
  if (s.low[head] !== 'wer' || verb === head + 1 || verb + 1 < s.to[verb] || !verbal(s, verb) || numberOf(s.tokens[verb]) !== 'PLU') return null
  if (!hasLemma(s.tokens[verb], /^(?:haben|werden|wollen|können|müssen)$/) || someOf(s, head, verb, 'wir sie alle')) return null
  return claim(verb, '3:SIN', s.tokens[head].text)
}

/** "wie in der Küche jemand sangen" */
const somebody: Claims = (s, head) => {
  const verb = s.clauses.get(head)!
  const who = s.low.findIndex((_, at) => at > head && at < verb && oneOf(s, at, 'jemand niemand man er')
    && !is(s, at - 1, PREPOSITION) && !COORDINATE.test(s.low[at + 1]) && !COORDINATE.test(s.low[at - 1]))
  if (who <= head + 1 || verb + 1 < s.to[verb] || !verbal(s, verb) || is(s, verb, INFINITIVE) || numberOf(s.tokens[verb]) !== 'PLU') return null
  return hasVerb(s, head, verb) ? null : claim(verb, '3:SIN', s.tokens[who].text)
}

const GENDERS: Record<string, RegExp> = { der: /SIN\/MAS/, die: /SIN\/FEM/, das: /SIN\/NEU/ }

/** "die Kinder, die im Hof spielt" */
const relative: Claims = (s, head) => {
  const comma = textAt(s, head - 1) === ','
  const noun = comma ? head - 2 : head - 1
  const owner = noun > 0 ? phraseEnding(s, noun) : null
  if (!owner?.det || !owner.kinds?.size) return null
  // "der Hund in dem Haus, das", "der Mann und die Frau, die"
  const before = owner.from - 1
  if (is(s, before, PREPOSITION) && is(s, before - 1, NOUN) || COORDINATE.test(s.low[before])) return null
  const verb = s.clauses.get(head)!
  const number = numberOf(s.tokens[verb])!
  if (subjectIn(s, head + 1, verb, number)) return null
  if (number === 'SIN') return s.low[head] === 'die' && allKinds(owner.kinds, /PLU/) ? claim(verb, '3:PLU', said(s, owner)) : null
  const one = allKinds(owner.kinds, GENDERS[s.low[head]]) && !countsMany(s, owner)
  return one && !is(s, verb, INFINITIVE) ? claim(verb, '3:SIN', said(s, owner)) : null
}

/** The longest phrase that ends with the noun at a place. */
function phraseEnding(s: Sentence, noun: number): Phrase | null {
  for (let from = Math.max(s.from[noun], noun - 4); from <= noun; from++) {
    const found = phrase(s, from)
    if (found?.noun === noun) return found
  }
  return null
}

/** "weil meine Eltern kommt" */
const behindHead: Claims = (s, head) => {
  const subject = CONJUNCTION.test(s.low[head]) ? phrase(s, head + 1) : null
  const verb = s.clauses.get(head)!
  const number = numberOf(s.tokens[verb])!
  const own = subject && (subject.det || subject.adjs.length) ? numberAsSubject(subject) : null
  if (!subject || !own || own === number) return null
  const other = subjectIn(s, subject.noun + 1, verb, number)
  if (own === 'PLU') return !other || theyDo(s, subject, subject.noun + 1, verb + 1) ? claim(verb, '3:PLU', said(s, subject)) : null
  if (other || !subject.det || SEVERAL.test(subject.det.text) || countsMany(s, subject) || is(s, verb, PARTICIPLE)) return null
  // "wenn die Mutter kochen und …": only a comma shows that the verb is finite.
  const ends = verb + 1 >= s.to[verb] && textAt(s, verb + 1) === ',' && !COORDINATE.test(s.low[verb + 2] ?? '')
  return is(s, verb, INFINITIVE) && !ends ? null : claim(verb, '3:SIN', said(s, subject))
}

/** A clause whose verb has one number and ends it. */
const inClause: Claims = (s, head) => {
  const verb = s.clauses.get(head)!
  const number = verbal(s, verb) && (verb + 1 >= s.to[verb] || s.finite[verb + 1] === SURE) ? numberOf(s.tokens[verb]) : null
  // "weil Peter und Anna kommen", "der größer als die anderen waren"
  const several = s.low.slice(head, verb).some(word => COORDINATE.test(word) || word === 'als' || word === 'wie')
  if (!number || number === 'PLU' && several) return null
  return oneOf(s, head, 'der die das') && (textAt(s, head - 1) === ',' || !opens(s, head)) ? relative(s, head) : behindHead(s, head)
}

const anyClause = firstClaim(whoever, somebody, inClause)
export const subordinate: Claims = (s, at) => s.clauses.has(at) ? anyClause(s, at) : null

const TIMES = among(`
  Mal Tag Abend Morgen Mittag Nacht Woche Monat Jahr Sommer Winter Herbst Frühling Moment Augenblick Stunde Minute Sonntag Nachmittag
  Vormittag`)

/** "Die Nachricht, dass der Krieg vorbei war, verbreiteten sich schnell." */
export const behindClause: Claims = (s, at) => {
  const subject = at === 1 ? phrase(s, 1) : null
  const comma = subject ? subject.noun + 1 : 0
  // "Jedes Mal, wenn er ging, kamen zwei andere."
  if (!subject?.det || textAt(s, comma) !== ',' || TIMES.test(s.tokens[subject.noun].text)) return null
  const clause = s.clauses.get(comma + 1) ?? (is(s, comma + 1, PREPOSITION) ? s.clauses.get(comma + 2) : undefined)
  const verb = clause ? clause + 2 : 0
  if (!verb || textAt(s, verb - 1) !== ',' || s.finite[verb] !== SURE || !verbal(s, verb) || is(s, verb, INFINITIVE)) return null
  return disagrees(s, subject, verb) ? claim(verb, `3:${numberAsSubject(subject)}`, said(s, subject)) : null
}

/** Whether a verb stands in the other number than a subject, and nothing behind it can be its subject. */
function disagrees(s: Sentence, subject: Phrase, verb: number): boolean {
  const own = numberAsSubject(subject)
  const number = numberOf(s.tokens[verb])
  if (!own || !number || own === number || subjectIn(s, verb + 1, s.to[verb], number)) return false
  return own === 'PLU' || !countsMany(s, subject)
}

/** "Die Männer tranken Schnaps und erzählte sich Witze." */
export const secondVerb: Claims = (s, at) => {
  const subject = at === 1 && !s.clauses.size ? phrase(s, 1) : null
  const first = subject ? subject.noun + 1 : 0
  if (!subject?.det || first >= s.to[1] || s.finite[first] !== SURE || !verbal(s, first)) return null
  const and = s.low.indexOf('und', first)
  const second = and + 1
  if (and < 0 || second >= s.to[1] || s.finite[second] !== SURE || !verbal(s, second) || is(s, second, INFINITIVE | PARTICIPLE)) return null
  const own = numberAsSubject(subject)
  const number = numberOf(s.tokens[second])
  if (!own || numberOf(s.tokens[first]) !== own || !number || number === own || subjectIn(s, second + 1, s.to[second], number)) return null
  return claim(second, `3:${own}`, said(s, subject))
}

/** "Sie stand auf und gingen zum Fenster." */
export const secondOfPronoun: Claims = (s, at) => {
  const start = s.from[at]
  const first = start + 1
  if (at < 4 || s.low[at - 1] !== 'und' || !oneOf(s, start, 'ich er sie es man') || s.finite[first] !== SURE) return null
  if (s.finite[at] !== SURE || !verbal(s, at) || is(s, at, INFINITIVE | PARTICIPLE) || someOf(s, start, at - 1, 'und')) return null
  const own = s.low[start] === 'ich' ? '1:SIN' : '3:SIN'
  const one = persons(s.tokens[first])
  const two = persons(s.tokens[at])
  if (!one.has(own) || one.has('3:PLU') || two.has(own)) return null
  // "Er kam herein und habt kein Wort gesagt.": what is only said to "ihr" counts where more follows.
  const plural = two.has('3:PLU') || two.size === 1 && two.has('2:PLU') && at + 1 < s.to[at]
  return plural && !subjectIn(s, at + 1, s.to[at], 'PLU') ? claim(at, own, s.tokens[start].text) : null
}

/** "Der Wind wehte und die Fenster klapperte." */
export const behindAnd: Claims = (s, at) => {
  if (at < 3 || s.low[at - 1] !== 'und' || mayGoOn(s, at) || !hasVerb(s, s.from[at], at)) return null
  const subject = phrase(s, at)
  const verb = subject ? subject.noun + 1 : 0
  const end = s.to[at]
  if (!subject?.det || verb >= end || s.finite[verb] !== SURE || !verbal(s, verb) || is(s, verb, PARTICIPLE) || hasVerb(s, verb + 1, end)) return null
  // "Er nahm Hut und Stock und die Taschen füllte er": what he does is no subject.
  if (oneOf(s, s.from[at], 'er sie es ich wer') || numberOf(s.tokens[verb]) !== 'SIN' || numberAsSubject(subject) !== 'PLU') return null
  return subjectIn(s, verb + 1, end, 'SIN') ? null : claim(verb, '3:PLU', said(s, subject))
}

/** "Als der Regen aufhörte, war die Straßen nass." */
export const afterClause: Claims = (s, at) =>
  s.finite[at] === SURE && textAt(s, at - 1) === ',' && CONJUNCTION.test(s.low[1]) && s.clauses.get(1) === at - 2 ? inverted(s, at) : null
