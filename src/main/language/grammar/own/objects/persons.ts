import { HANDS, TELLS, WITH_ACCUSATIVE, WITH_DATIVE, verbAround } from '../actions'
import { firstOf, mark, type Rule } from '../marks'
import { SPAN } from '../meanings'
import { allKinds, hasKind, kindsLike, phrase } from '../phrases'
import { PREPOSITION, REQUEST, SURE, among, half, hasLemma, is, oneOf, opens, someOf, textAt, written, type Sentence } from '../sentence'
import { GIVEN, inDative, onlyObject } from './tell'

// Pronouns in the wrong case: "Er hilft mich", "Ich liebe dir".

export const DATIVE: Record<string, string[]> = { mich: ['mir'], dich: ['dir'], ihn: ['ihm'], ich: ['mir'], du: ['dir'], er: ['ihm'], wir: ['uns'] }
export const ACCUSATIVE: Record<string, string[]> = { mir: ['mich'], dir: ['dich'], ihm: ['ihn'], ihnen: ['sie'], ich: ['mich'], du: ['dich'], er: ['ihn'], wir: ['uns'] }
/** One woman, or several people. */
const HER = ['ihr', 'ihnen']

/** The text behind a word and its blank. */
const textBehind = (s: Sentence, at: number): string => s.text.slice(s.tokens[at].at + s.tokens[at].text.length + 1)

/** "Er hilft mich.", "Ich danke Sie." */
const helped: Rule = (s, at) => {
  if (!written(s, at, 'mich dich ihn sie Sie') || opens(s, at) || is(s, at - 1, PREPOSITION)) return null
  const verb = verbAround(s, at, WITH_DATIVE)
  const right = verb && helpedOne(s, at, verb)
  return right ? mark(at, at, right, inDative(verb)) : null
}

function helpedOne(s: Sentence, at: number, verb: string): string[] | null {
  const word = s.tokens[at].text
  const behindVerb = s.finite[at - 1] === SURE
  if (word === 'Sie') return behindVerb && oneOf(s, at - 2, 'ich wir') ? ['Ihnen'] : null
  if (word !== 'sie') return DATIVE[word]
  // "Er hat sie nicht geholfen.", but "Dann helfen sie …"
  const object = behindVerb && at - 2 === half(s, at)[0] && oneOf(s, at - 2, 'ich du er wir')
  return object && /^(?:helfen|danken|gratulieren|vertrauen|zuhören|verzeihen|widersprechen|gehorchen)$/.test(verb) ? HER : null
}

/** "Er gab mich einen Kuss.", "Sie sah ihn in die Augen." */
const given: Rule = (s, at) => {
  if (!written(s, at, 'mich dich ihn sie') || opens(s, at) || is(s, at - 1, PREPOSITION)) return null
  const word = s.tokens[at].text
  // "Er weiß was sie gab."
  if (word === 'sie' && s.finite[at + 1] === SURE) return null
  if (!toldSomething(s, at) && !handedSomething(s, at) && !lookedInTheEyes(s, at)) return null
  return mark(at, at, word === 'sie' ? HER : DATIVE[word], GIVEN)
}

const lookedInTheEyes = (s: Sentence, at: number): boolean =>
  /^(?:in die Augen|ins Gesicht)/.test(textBehind(s, at)) && !!verbAround(s, at, /^(?:sehen|schauen|blicken)$/)

/** "Er sagte mich, …": nobody says a person. Of "ihn", which may be a thing, only some verbs are sure. */
function toldSomething(s: Sentence, at: number): boolean {
  const verb = verbAround(s, at, TELLS)
  if (!verb) return false
  return oneOf(s, at, 'mich dich') || s.low[at] === 'ihn' && /^(?:raten|verbieten|erlauben|befehlen)$/.test(verb)
}

/** "Er schenkte sie eine Rose": what is given or told stands in the accusative already. */
function handedSomething(s: Sentence, at: number): boolean {
  if (!verbAround(s, at, TELLS) && !verbAround(s, at, HANDS) || !somebodyElse(s, at)) return false
  const to = half(s, at)[1]
  for (let place = at + 1; place < to; place++) {
    // "Du kannst sie nicht verkaufen wie ein Sofa."
    if (is(s, place, PREPOSITION) && !s.finite[place] || oneOf(s, place, 'als wie')) return false
    const thing = phrase(s, place)
    if (thing) return thing.det !== null && hasKind(thing.kinds, /^AKK/) && !hasKind(thing.kinds, /^DAT/) && !SPAN.test(s.tokens[thing.noun].text)
  }
  return false
}

/** Whether somebody else than the pronoun at a place does it. */
function somebodyElse(s: Sentence, at: number): boolean {
  const [from, to] = half(s, at)
  const her = s.low[at] === 'sie'
  if (someOf(s, from, to, 'ich du er wir man') || !her && someOf(s, from, to, 'sie')) return true
  // "Gib mich das Buch!"
  if (at === from + 1 && is(s, from, REQUEST) && oneOf(s, at, 'mich dich')) return true
  // "Der Graf reichte sie die Hand."
  const giver = phrase(s, from)
  return !!giver?.det && giver.noun === at - 2 && s.finite[at - 1] === SURE && allKinds(kindsLike(giver.kinds, /SIN/), /^NOM\/SIN\/MAS/)
}

/** "Lass mir in Ruhe!" */
const inPeace: Rule = (s, at) =>
  written(s, at, 'mir dir ihm') && /^in Ruhe/.test(textBehind(s, at)) && s.tokens.some(word => hasLemma(word, /^lassen$/))
    ? mark(at, at, ACCUSATIVE[s.low[at]], 'Wen man in Ruhe lässt, steht im Akkusativ.') : null

/** "Ich liebe dir.", "Er besuchte ihr." */
const loved: Rule = (s, at) => {
  const her = textAt(s, at) === 'ihr'
  if (!her && !written(s, at, 'mir dir ihm')) return null
  const verb = verbAround(s, at, WITH_ACCUSATIVE)
  if (!verb || !(her ? lovedHer(s, at, verb) : lovedHim(s, at)) || !onlyObject(s, at)) return null
  return mark(at, at, her ? ['sie'] : ACCUSATIVE[s.low[at]], `Bei „${verb}“ steht die Person im Akkusativ.`)
}

/** "Er sah mir ins Gesicht": whose face it is. */
const lovedHim = (s: Sentence, at: number): boolean =>
  !is(s, at - 1, PREPOSITION) && !oneOf(s, at + 1, 'in ins auf an ans aus vom über beim zu zum unter')

/** "Er besuchte ihr Haus": no object, but whose house it is. */
const lovedHer = (s: Sentence, at: number, verb: string): boolean =>
  !phrase(s, at) && s.finite[at - 1] > 0 && /^(?:fragen|lieben|küssen|umarmen|heiraten|vermissen|besuchen|treffen|begrüßen|retten)$/.test(verb)

export const person = firstOf(helped, given, inPeace, loved)

const REFLEXIVE = among('freuen schämen beeilen irren wundern bemühen fürchten verlieben langweilen')
const SELF: Record<string, string> = { mir: 'ich', dir: 'du' }

/** "Ich freue mir auf den Urlaub.", "Jetzt freust du dir." */
export const reflexive: Rule = (s, at) => {
  const who = Object.hasOwn(SELF, s.low[at]) ? SELF[s.low[at]] : undefined
  if (!who) return null
  const verb = s.low[at - 1] === who ? at - 2 : s.low[at - 2] === who ? at - 1 : 0
  if (verb < 1 || s.finite[verb] !== SURE || !hasLemma(s.tokens[verb], REFLEXIVE)) return null
  // "Ich freue mir einen Ast."
  if (phrase(s, at + 1)?.det) return null
  const right = ACCUSATIVE[s.low[at]]
  return mark(at, at, right, `„${s.tokens[verb].text}“ steht hier mit „${right[0]}“.`)
}
