import { verbAround } from '../actions'
import { mark, type Rule } from '../marks'
import {
  FINITE, INFINITIVE, NUMBER, PARTICIPLE, SURE, ends, half, hasLemma, hasVerb, is, large, oneOf, only, opens, small, someOf, textAt, written,
} from '../sentence'

// Small words that are missing: "Ich freue auf den Urlaub.", "Er kam, um helfen."

const SELF: Record<string, string> = { ich: 'mich', du: 'dich', er: 'sich', sie: 'sich', es: 'sich', man: 'sich', wir: 'uns', ihr: 'euch' }

/** What one does with oneself, with the preposition behind it: without "sich" it means nothing. */
const WITH_SELF: Record<string, string> = {
  freuen: 'auf über', interessieren: 'für', erinnern: 'an', kümmern: 'um', verlieben: 'in', beschweren: 'über bei', konzentrieren: 'auf', gewöhnen: 'an', bedanken: 'für bei',
  beeilen: 'mit', fürchten: 'vor', sehnen: 'nach', verabschieden: 'von', beschäftigen: 'mit',
}

/** "Ich freue auf den Urlaub." */
export const selfMissing: Rule = (s, at) => {
  const verb = at - 1
  const subject = oneOf(s, at - 2, 'ich du er wir man sie') ? at - 2 : -1
  if (subject < 1 || !opens(s, subject) && s.low[subject - 1] !== 'und' || s.finite[verb] !== SURE || !small(s, verb)) return null
  const done = verbAround(s, verb, /./)
  // "Ich bin in sie verliebt."
  const company = done && hasLemma(s.tokens[verb], new RegExp(`^${done}$`)) && Object.hasOwn(WITH_SELF, done) ? WITH_SELF[done] : ''
  if (!company || !oneOf(s, at, company) || someOf(s, s.from[at], s.to[at], 'mich dich sich uns euch')) return null
  const self = SELF[s.low[subject]]
  // "Er erinnert an seinen Vater": so does who looks like him.
  if (done === 'erinnern' && !oneOf(s, subject, 'ich wir')) return null
  return mark(verb, at, [`${textAt(s, verb)} ${self} ${textAt(s, at)}`], `Bei „${done}“ fehlt hier „${self}“.`)
}

/** "Er kam, um helfen.", "Sie ging, ohne etwas sagen." */
export const zuMissing: Rule = (s, at) => {
  const last = s.to[at] - 1
  if (!oneOf(s, at, 'um ohne') || textAt(s, at - 1) !== ',' || last <= at || last - at > 6 || !small(s, last) || !only(s, last, INFINITIVE | FINITE) || !is(s, last, INFINITIVE)) return null
  // "Um acht aufstehen, um neun essen.", "um diese Zeit"
  if (is(s, at + 1, NUMBER) || /zeit|uhr|mitternacht/.test(s.low.slice(at, last).join(' ')) || !hasVerb(s, 1, at - 1)) return null
  if (someOf(s, at, last, 'zu und oder dass') || hasVerb(s, at, last) || s.finite[last] === SURE || s.tokens.slice(at, last).some(({ text }) => /\p{Ll}zu\p{Ll}+n$/u.test(text))) return null
  return /^[.!?]$/.test(textAt(s, s.to[at])) ? mark(last, last, [`zu ${s.low[last]}`], 'Dem Infinitiv fehlt „zu“.') : null
}

const BEGINS = /^(?:versuchen|beschließen|beginnen|vergessen|versprechen|anfangen|aufhören)$/

/** "Er versuchte, leise sein." */
export const triedWithout: Rule = (s, at) => {
  const verb = s.to[at] - 1
  const main = at - 2
  if (textAt(s, at - 1) !== ',' || at !== s.from[at] || s.finite[main] !== SURE || !hasLemma(s.tokens[main], BEGINS) || verb - at > 4 || !small(s, verb)) return null
  if (!is(s, verb, INFINITIVE) || is(s, verb, PARTICIPLE) || someOf(s, at, verb, 'zu und oder dass wie wo was wann ob ich er wir sie es du man') || hasVerb(s, at, verb) || !/^[.!?]$/.test(textAt(s, s.to[at]))) return null
  return mark(verb, verb, [`zu ${s.low[verb]}`], 'Dem Infinitiv fehlt „zu“.')
}

const PLACES = 'Stadt Berge Küche Schule Kirche Bibliothek Innenstadt Altstadt Türkei Schweiz Niederlande Kino Theater Museum Schwimmbad Krankenhaus Dorf Park Wald Garten Keller Zoo Süden Norden Westen Osten'

/** "Wir fahren nächste Woche die Berge.", but "Wir gehen den Weg" */
export const intoMissing: Rule = (s, at) => {
  const noun = at + 1
  if (!oneOf(s, at, 'die das den') || !written(s, noun, PLACES) || !ends(s, noun) || opens(s, at) || !small(s, at)) return null
  const [from, to] = half(s, at)
  const verb = s.finite.indexOf(SURE, from)
  if (verb < from || verb >= at || to !== noun + 1 || !hasLemma(s.tokens[verb], /^(?:fahren|gehen|reisen|fliegen|laufen)$/) || !oneOf(s, verb - 1, 'ich du er sie wir') && !oneOf(s, verb + 1, 'ich du er sie wir')) return null
  // "Wir gehen durch die Stadt.", "Er fährt uns die Berge hinauf."
  const time = oneOf(s, at - 1, 'morgen heute gestern dann später bald oft jetzt') || large(s, at - 1) && /(?:tag|woche|monat|jahr|abend|morgen|sommer|winter|ende)$/i.test(textAt(s, at - 1))
  return time ? mark(at, noun, [textAt(s, at) === 'das' ? `ins ${textAt(s, noun)}` : `in ${textAt(s, at)} ${textAt(s, noun)}`], 'Hier fehlt „in“.') : null
}
