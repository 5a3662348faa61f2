import { commaBefore, type Mark, type Rule } from '../marks'
import {
  ADVERB, ARTICLE, COORDINATE, NAME, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, SURE, among, half, hasLemma, is, isMark, oneOf, person, someOf, textAt, type Sentence,
} from '../sentence'
import { LIVING } from '../meanings'
import { hasKind, phrase, subjectIn } from '../phrases'
import { ASKS, HEADS, RELATIVE, nounly } from '../subordinates'
import { BEHIND, BETWEEN, SUBJECT, beforeWord } from './tell'

// Two main clauses that nothing parts: two finite verbs stand in one stretch, and one clause ends between them.

/** The place of the finite verb in front of another one, with no mark between; 0 for none. */
function verbBefore(s: Sentence, two: number): number {
  for (let at = two - 1; at > 0 && !isMark(s.tokens[at]); at--) if (s.finite[at] === SURE) return at
  return 0
}

const last = (s: Sentence): string | undefined => s.tokens.at(-1)?.text

export const seam: Rule = (s, two) => {
  const one = s.finite[two] === SURE ? verbBefore(s, two) : 0
  // "Ich weiß dass er lügt": that comma belongs to the clause. "sagte sagte": a word that stands twice
  if (!one || [...s.clauses.values()].includes(two) || s.low[one] === s.low[two] && two - one <= 2) return null
  if (condition(s, one, two) || hardly(s, one, two)) return commaBefore(s, two, BEHIND)
  for (let at = two - 1; at > one; at--) {
    if (s.clauses.has(at)) return null
    if (oneOf(s, at, 'aber doch denn jedoch desto umso')) return joins(s, one, at, two) ? commaBefore(s, at, beforeWord(s.low[at])) : null
  }
  return half(s, two)[0] > one ? null : saysWho(s, one, two) ?? otherwise(s, one, two) ?? inRow(s, one, two) ?? said(s, one, two) ?? another(s, one, two)
}

/** "Haben wir sie besiegt gehen wir heim.": the first clause is a condition. */
function condition(s: Sentence, one: number, two: number): boolean {
  const asks = one === 1 && oneOf(s, 2, 'ich du er wir man es') || one === 2 && s.low[1] === 'kaum'
  if (!asks || two <= 3 || half(s, two)[0] > one || last(s) !== '.') return false
  const subjectBehind = SUBJECT.test(s.low[two + 1] ?? '') && two + 1 < s.to[two]
  return subjectBehind && !SUBJECT.test(s.low[two - 1]) && !someOf(s, 3, two, 'aber doch denn')
}

/** "Kaum war sie eingeschlafen klingelte das Telefon." */
const hardly = (s: Sentence, one: number, two: number): boolean =>
  s.low[one - 1] === 'kaum' && s.from[one] === one - 1 && is(s, two - 1, PARTICIPLE)

/** Whether a word like "aber" heads the second clause: "Er ging aber sie blieb." */
function joins(s: Sentence, one: number, at: number, two: number): boolean {
  const word = s.low[at]
  const next = at + 1
  const subject = SUBJECT.test(s.low[next])
  // "Was hast du denn gedacht?"
  if (word === 'denn' && at - 1 === one && last(s) === '?') return false
  // "Sie ist aber sehr klug und kann", "und doch ging er"
  const start = half(s, two)[0]
  if (COORDINATE.test(s.low[at - 1]) || start > at || start > one && !subject && !(next === two && word === 'aber')) return false
  if (s.low[at - 1] === 'sei' || two - at >= 8 || word === 'jedoch' && !subject) return false
  if (next === two) return oneOf(s, at, 'aber doch')
  return oneOf(s, at, 'desto umso') || subject && two - at <= 3 || is(s, next, ARTICLE | POSSESSIVE | NAME | ADVERB | PREPOSITION | PRONOUN | PERSON) || nounly(s, next)
}

/** "Ich liebe dich sagte er." */
const saysWho = (s: Sentence, one: number, two: number): Mark | null =>
  oneOf(s, two, 'sagte fragte rief meinte antwortete flüsterte murmelte sagt fragt') && oneOf(s, two + 1, 'ich er sie') && two + 2 === s.to[two] && two - one > 1
    ? commaBefore(s, two, 'Vor dem Satz, der sagt, wer spricht, steht ein Komma.') : null

/** "Beeil dich sonst verpassen wir den Zug." */
const otherwise = (s: Sentence, one: number, two: number): Mark | null =>
  oneOf(s, two - 1, 'sonst also deshalb deswegen daher darum trotzdem dennoch') && two - 1 > one && SUBJECT.test(s.low[two + 1] ?? '')
    ? commaBefore(s, two - 1, BETWEEN) : null

/** "Er kam nach Hause setzte sich und weinte." */
function inRow(s: Sentence, one: number, two: number): Mark | null {
  const start = s.from[one]
  const end = half(s, two)[1]
  if (!oneOf(s, start, 'ich er sie wir') || one !== start + 1 || two - one < 2 || two + 1 >= end || end >= s.to[two]) return null
  if (!person(s.tokens[two], s.low[start]) || SUBJECT.test(s.low[two + 1] ?? '') || SUBJECT.test(s.low[two - 1])) return null
  return commaBefore(s, two, 'Zwischen den Teilen einer Aufzählung steht ein Komma.')
}

const SAYS = among('glauben denken hoffen sagen meinen finden behaupten fürchten wünschen schwören wetten wissen vermuten annehmen erzählen schreiben rufen antworten')

/** "Ich glaube er kommt." */
function said(s: Sentence, one: number, two: number): Mark | null {
  const subject = two - 1
  if (subject <= one || !SUBJECT.test(s.low[subject]) || !hasLemma(s.tokens[one], SAYS) || !person(s.tokens[two], s.low[subject])) return null
  const near = subject - 1 === one || subject - 2 === one && oneOf(s, subject - 1, 'ich er sie wir du nicht')
  return near ? commaBefore(s, subject, BETWEEN) : null
}

/** "Die Suppe ist kalt du musst sie aufwärmen.": a second one who does something, right in front of his verb. */
function another(s: Sentence, one: number, two: number): Mark | null {
  const subject = ownerBefore(s, one, two) || two - 1
  const named = subject < two - 1
  if (subject - one < 2 || !named && (!oneOf(s, subject, 'ich du er wir man') || !person(s.tokens[two], s.low[subject])) || s.old || two + 1 >= s.to[two]) return null
  // "Was er sagt ist wahr.", "Sooft er kam ging sie"
  if ([...s.clauses.keys()].some(head => s.from[head] === s.from[two]) || is(s, s.from[two], PARTICIPLE)) return null
  const first = s.from[two]
  if (ASKS.test(s.low[first]) || RELATIVE.test(s.low[first]) && textAt(s, first - 1) === ',') return null
  // "das Meiste was ich besitze", "wie froh ich bin"
  if (s.low.slice(one + 1, subject).some(word => ASKS.test(word) || RELATIVE.test(word) && word !== 'das' || HEADS.test(word))) return null
  return subjectIn(s, s.from[two], subject, 'SIN') || subjectIn(s, s.from[two], subject, 'PLU') ? commaBefore(s, subject, BETWEEN) : null
}

/** "Mein Bruder ist Lehrer meine Schwester studiert noch.": where somebody's own one begins right in front of the verb; 0 for none. */
function ownerBefore(s: Sentence, one: number, two: number): number {
  for (let at = two - 2; at > one + 1 && at > two - 5; at--) {
    const who = is(s, at, POSSESSIVE) ? phrase(s, at) : null
    if (who?.det && who.noun === two - 1 && LIVING.test(s.tokens[who.noun].text) && hasKind(who.kinds, /^NOM/)) return at
  }
  return 0
}
