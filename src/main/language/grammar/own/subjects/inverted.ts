import { hasKind, phrase, said, subjectIn } from '../phrases'
import { COORDINATE, INFINITIVE, REQUEST, among, hasLemma, is, oneOf, opens, past, textAt, type Sentence } from '../sentence'
import { claim, countsMany, numberAsSubject, numberOf, verbal, type Claims } from './tell'

/** What happens to somebody, or has no subject at all: "Es gibt Leute", "Mich freuen deine Briefe". */
const WITHOUT_SUBJECT = among('geben heißen brauchen gelten freuen ärgern wundern überraschen erschrecken rühren')
const MEASURES = among('Sekunden Minuten Stunden Tage Nächte Wochen Monate Jahre Schritte Meter Meilen')
const BETWEEN = 'noch schon auch nur wieder immer jetzt nun gerade plötzlich bereits dort hier heute gestern damals manchmal oft'

/** "Dann ging alle nach Hause.", "Dort stand zwei Stühle.": a verb with its subject right behind it */
export const inverted: Claims = (s, verb) => {
  const number = verbal(s, verb) && !hasLemma(s.tokens[verb], WITHOUT_SUBJECT) ? numberOf(s.tokens[verb]) : null
  if (!number) return null
  const end = s.to[verb]
  if (oneOf(s, verb + 1, 'alle beide viele einige manche') && !phrase(s, verb + 1)) {
    return number === 'SIN' && verb + 2 <= end && !subjectIn(s, verb + 2, end, 'SIN') ? claim(verb, '3:PLU', s.tokens[verb + 1].text) : null
  }
  const subject = phrase(s, past(s, verb + 1, BETWEEN))
  if (!subject?.kinds?.size || numberAsSubject(subject) === number || asksFor(s, verb, subject.det !== null)) return null
  const others = !more(s, subject.noun, end) && subjectIn(s, subject.noun + 1, end, number)
  if (others) return null
  if (numberAsSubject(subject) === 'PLU') return claim(verb, '3:PLU', said(s, subject))
  // "Dort standen ein Tisch und ein Stuhl", "Da kamen der Vater, die Mutter …", "Es kamen manche Leute"
  const many = countsMany(s, subject) || textAt(s, end) === ',' || s.low.slice(verb, end).some(word => COORDINATE.test(word))
  if (numberAsSubject(subject) !== 'SIN' || !subject.det || is(s, verb, INFINITIVE) || many || SEVERAL.test(subject.det.text)) return null
  return claim(verb, '3:SIN', said(s, subject))
}

/** "einige Zeit", "manche Nacht" */
export const SEVERAL = /^(?:einige|manche|viele|alle|wenige|beide|mehrere)$/i

/** "Nehmt Eier", "Hole den Hund": whether the verb asks somebody to do it. */
const asksFor = (s: Sentence, verb: number, det: boolean): boolean =>
  is(s, verb, REQUEST) && (!det && opens(s, verb) || s.tokens[verb].text.endsWith('e'))

/** "Auf dem Tisch lag drei Briefe und ein Messer": whether what "und" adds is part of the subject. */
function more(s: Sentence, noun: number, end: number): boolean {
  const other = COORDINATE.test(s.low[noun + 1] ?? '') ? phrase(s, noun + 2) : null
  return other !== null && hasKind(other.kinds, /^NOM/) && other.noun + 1 >= end && !MEASURES.test(s.tokens[noun].text)
}
