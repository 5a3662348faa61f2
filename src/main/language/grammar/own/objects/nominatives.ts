import { mark, type Rule } from '../marks'
import { ABSTRACT, LIVING, OWNED } from '../meanings'
import { allKinds, hasKind, inCase, kindsLike, phrase, type Phrase } from '../phrases'
import { tagFits } from '../readings'
import {
  DECLINED, FINITE, INFINITIVE, NOUN, PARTICIPLE, PARTICLE, POSSESSIVE, PREPOSITION, REQUEST, SURE, among, ends, half, hasLemma, hasVerb, is, isMark, lemmasOf, oneOf, only, opens, past, someAre, textAt, type Sentence,
} from '../sentence'
import { SECOND } from './tell'

// A second nominative where the object should be: "Ich habe ein Hund."

/** What stands beside a subject in the nominative: "Er ist ein Hund." */
const EQUALS = among('sein werden bleiben verbleiben heißen scheinen nennen dünken gelten wirken sterben')
/** Done to things, and by somebody. */
const DONE_TO = among(`
  haben kaufen besitzen brauchen bekommen trinken schreiben lesen bauen machen tragen kochen backen kriegen benutzen verkaufen
  öffnen schließen anziehen essen möchten mögen verlieren erzählen planen lernen wünschen bestellen putzen reparieren malen
  zeichnen`)

/** "Er machte ihr Platz", "Das gab ihr Mut": nothing of hers, but something for her. */
const forHer = (s: Sentence, { det, adjs, noun }: Phrase): boolean => det?.text === 'ihr' && !adjs.length && !OWNED.test(s.tokens[noun].text)

/** Whether a verb from one place to another equates two nominatives. "sein" in front of a noun is an article. */
const equates = (s: Sentence, from: number, to: number, isVerb: (at: number) => boolean): boolean =>
  s.tokens.slice(from, to).some((word, no) => hasLemma(word, EQUALS) && (!is(s, from + no, POSSESSIVE) || isVerb(from + no)))

const BEHIND_VERB = 'heute gestern dann nur noch auch sich mir dir ihm ihr uns schon wieder langsam leise jetzt'

/** "Der Wirt schüttelte der Kopf.", "Die Bäume verlieren ihrer Blätter." */
export const behindSubject: Rule = (s, start, { synth }) => {
  const subject = start === 1 ? phrase(s, 1) : null
  const verb = subject ? subject.noun + 1 : 0
  if (!subject?.det || s.finite[verb] !== SURE || !only(s, verb, FINITE | PARTICLE | REQUEST | DECLINED | PARTICIPLE | INFINITIVE)) return null
  const [, to] = half(s, verb)
  if (equates(s, verb, s.to[1], at => at === to - 1)) return null
  const at = past(s, verb + 1, BEHIND_VERB)
  const object = at < to ? phrase(s, at) : null
  if (!object?.det || forHer(s, object)) return null
  const right = (says: string) => mark(at, object.noun, inCase(s, object, 'AKK', synth), says)
  const last = object.noun + 1 >= to
  if (last && /er$/.test(object.det.text) && allKinds(object.kinds, /^GEN\/PLU/) && hasLemma(s.tokens[verb], DONE_TO)) return right('Was getan wird, steht hier im Akkusativ.')
  if (!allKinds(object.kinds, s.low[at] === 'der' ? /^(?:NOM\/SIN\/MAS|GEN\/PLU)/ : /^NOM\/SIN\/MAS/)) return null
  // "Der Sohn trug der Väter Schwert.", "Das Haus kannten der Wirt und seine Frau."
  if (!last && is(s, object.noun + 1, NOUN) || s.low[object.noun + 1] === 'und') return null
  return onlySubject(subject) || doesToThing(s, subject, verb, object) ? right(SECOND) : null
}

/** Whether a phrase can be nothing else than a subject: "Ein Mann", "Der Wirt", but not "der Frau". */
function onlySubject({ det, kinds }: Phrase): boolean {
  if (det!.text.toLowerCase() !== 'der') return allKinds(kinds, /^(?:NOM\/SIN\/MAS|GEN\/PLU)/)
  return det!.text === 'Der' && allKinds(kindsLike(kinds, /SIN/), /^NOM\/SIN\/MAS/) && hasKind(kinds, /^NOM/)
}

/** "Die Frau kaufte ein Tisch" */
const doesToThing = (s: Sentence, subject: Phrase, verb: number, object: Phrase): boolean =>
  LIVING.test(s.tokens[subject.noun].text) && hasKind(subject.kinds, /^NOM\/SIN/)
  && hasLemma(s.tokens[verb], DONE_TO) && !is(s, half(s, verb)[1] - 1, PARTICIPLE)
  && !LIVING.test(s.tokens[object.noun].text)

/** "Ich war im Garten und habe mir ein Apfel geholt." */
export const behindAnd: Rule = (s, at, { synth }) => {
  if (s.low[at - 1] !== 'und' || s.finite[at] !== SURE || !hasLemma(s.tokens[at], /^haben$/) || !hasVerb(s, s.from[at], at - 1)) return null
  const thing = phrase(s, oneOf(s, at + 1, 'mir dir sich ihm ihr uns') ? at + 2 : at + 1)
  if (!thing?.det || !/^(?:ein|kein|mein|dein|sein|unser|der)$/.test(thing.det.text)) return null
  if (!allKinds(thing.kinds, /^NOM\/SIN\/MAS/) || !is(s, s.to[at] - 1, PARTICIPLE)) return null
  return mark(thing.from, thing.noun, inCase(s, thing, 'AKK', synth), SECOND)
}

/** "Er nahm ihr Hand." */
export const herHand: Rule = (s, at) => {
  const noun = s.tokens[at + 1]
  if (textAt(s, at) !== 'ihr' || s.finite[at - 1] !== SURE || hasLemma(s.tokens[at - 1], EQUALS) || !oneOf(s, at - 2, 'ich du er wir')) return null
  if (!OWNED.test(noun?.text ?? '') || !ends(s, at + 1) && s.low[at + 2] !== 'und' || tagFits(noun, /^SUB.*:SIN:NEU/)) return null
  return mark(at, at, [tagFits(noun, /^SUB.*:SIN:MAS/) ? 'ihren' : 'ihre'], 'Hier fehlt die Endung: „ihr“ steht so nur vor dem Subjekt.')
}

/** "Ich habe ein Hund": the first in a sentence, as what follows hangs on it. */
export const behindPronoun: Rule = (s, start, speaker) => {
  if (start !== 1) return null
  for (let at = 1; at < s.tokens.length; at++) {
    const told = oneOf(s, at, 'ich du er wir man sie es das') ? besidePronoun(s, at, speaker) : null
    if (told) return told
  }
  return null
}

const besidePronoun: Rule = (s, at, { synth }) => {
  const verb = onlyVerb(s, at)
  if (verb < 0 || !surelySubject(s, at, verb)) return null
  const [from, to] = half(s, at)
  // "Er ist ein Hund", but "Er ist einen Weg gegangen"
  const equating = hasLemma(s.tokens[verb], EQUALS) && !s.tokens.slice(from, to).some((word, no) => is(s, from + no, PARTICIPLE) && !hasLemma(word, EQUALS))
  const isVerb = (place: number): boolean => place === to - 1 || s.finite[place + 1] > 0 || place < verb
  if (equating || equates(s, from, verb, isVerb) || equates(s, verb + 1, s.to[at], isVerb)) return null
  const object = nominativeBehind(s, at, verb)
  return object && mark(object.from, object.noun, inCase(s, object, 'AKK', synth), SECOND)
}

/** The one finite verb of a clause, where it stands beside the pronoun at a place or at the end; -1 for none. */
function onlyVerb(s: Sentence, at: number): number {
  const [from, to] = half(s, at)
  const verb = s.finite.indexOf(SURE, from)
  if (verb < 0 || verb >= to || hasVerb(s, verb + 1, to)) return -1
  return Math.abs(verb - at) === 1 || verb === to - 1 ? verb : -1
}

const GIVEN_AWAY = among('gefallen gehören fehlen begegnen helfen')
const HANDLED = among('nehmen holen legen stellen werfen heben packen waschen decken schneiden betrachten falten zerreißen finden suchen')
const handles = (s: Sentence, at: number, verb: number): boolean =>
  s.low[at] === 'sie' && opens(s, at) && verb === at + 1 && hasLemma(s.tokens[verb], HANDLED)

/** Whether a pronoun that can be an object too is the subject. */
function surelySubject(s: Sentence, at: number, verb: number): boolean {
  const first = opens(s, at) && at < verb
  const word = s.tokens[verb]
  // "Es gibt ein Grund."
  if (s.low[at] === 'es') return hasLemma(word, /^geben$/)
  // "Das macht ein Unterschied."
  if (s.low[at] === 'das') return first && verb === at + 1 && hasLemma(word, /^(?:machen|ergeben|haben)$/) && !someAre(s, verb + 1, s.to[at], PARTICIPLE)
  if (s.low[at] !== 'sie') return true
  // "Sie warf ihm ein Blick zu."
  const toHim = first && verb === at + 1 && oneOf(s, verb + 1, 'mir dir ihm uns euch ihnen') && !GIVEN_AWAY.test(lemmasOf(word)[0] ?? '')
  return toHim || handles(s, at, verb) || first && hasLemma(word, DONE_TO) && !someAre(s, verb + 1, s.to[at], PARTICIPLE)
}

/** The phrase behind a subject and its verb that stands in the nominative as well. */
function nominativeBehind(s: Sentence, subject: number, verb: number): Phrase | null {
  const to = half(s, subject)[1]
  for (let at = verb === to - 1 ? subject + 1 : Math.max(verb, subject) + 1; at < to; at++) {
    if (is(s, at, PREPOSITION) && !s.finite[at]) { at = phrase(s, at + 1)?.noun ?? at; continue }
    if (oneOf(s, at, 'als wie selbst denn außer statt so')) return null
    const object = phrase(s, at)
    if (!object || forHer(s, object)) continue
    const noun = s.tokens[object.noun].text
    // "Das macht bei uns kein Mensch.", "Er hatte sein Lebtag kein Pferd bestiegen."
    if (s.low[subject] === 'das' && !ABSTRACT.test(noun) || noun === 'Lebtag') continue
    if (object.det && allKinds(object.kinds, /^NOM\/SIN\/MAS/) && !(handles(s, subject, verb) && LIVING.test(noun)) && !otherwise(s, object)) return object
    at = object.noun
  }
  return null
}

/** Whether a nominative belongs elsewhere or is none: "Ich, der Wirt, …", "Ich weiß, was der Mensch braucht", "ein hundert Mann" */
function otherwise(s: Sentence, { from, noun, adjs }: Phrase): boolean {
  if (oneOf(s, from + 1, 'hundert tausend') || isMark(s.tokens[from - 1]) || s.low[from - 1] === 'was') return true
  return s.low[from] === 'der' && textAt(s, from + 1) !== s.tokens[noun].text && !adjs.length
}
