import type { Speaker } from '../../../types'
import { mark, type Rule } from '../marks'
import { SPAN } from '../meanings'
import { knows } from '../readings'
import {
  COORDINATE, DECLINED, FINITE, INFINITIVE, MAYBE, NOUN, PARTICIPLE, PERSON, PREPOSITION, REQUEST, SURE, among, ends, half, hasLemma, hasVerb, hasVerbOf, is, oneOf, only, small, someOf, type Sentence,
} from '../sentence'
import { ONE_WORD } from './tell'

// The parts of one verb written as two words: "zurück gekommen", "auf zu stehen", "Ich würde gern mit kommen."

/** What parts from a verb. */
const PARTS = among(`
  ab an auf aus ein fort herab heran herauf heraus herbei herein herüber herum herunter hervor hinab hinauf hinaus hinein hinüber
  hinunter hinzu los mit nieder rauf raus rein rüber rum runter um vor voran voraus vorbei weg zurück nach teil statt durch
  entgegen dar empor umher zu bei kaputt hin her hinterher`)
const AUXILIARY = /^(?:haben|sein|werden)$/
const MODAL = /^(?:können|müssen|wollen|sollen|dürfen|mögen|werden)$/

/** These part from every verb, whether the dictionary has the two together or not: "rausgeschmissen". */
const ALWAYS = among('raus runter rauf rüber hinunter hinauf hinaus hinein herunter herauf heraus herein hinüber herüber zurück')
const JUMPS = among('rennen laufen springen gehen kommen fahren klettern fallen kriechen stecken legen werfen lassen schauen gucken stürmen platzen schlüpfen schieben tragen bringen holen ziehen')

const LAYS = among('laufen rennen setzen legen stellen fallen gehen fahren schauen')

/** Whether part and verb are one: "mitkommen", "reinspringen". */
const areOne = (s: Sentence, at: number, { dict }: Speaker, shape: RegExp): boolean =>
  ALWAYS.test(s.low[at]) && !(s.low[at - 1] === 'weg' && s.low[at] === 'raus') && (hasLemma(s.tokens[at + 1], JUMPS) || !is(s, at - 1, NOUN | PERSON)) || s.low[at] === 'rein' && hasLemma(s.tokens[at + 1], JUMPS) || knows(dict, s.low[at] + s.low[at + 1], shape)

/** "vor sich hin gemurmelt", "zum Meer hin geöffnet", "mit ansehen" */
const leadsThere = (s: Sentence, at: number): boolean => s.low[at] === 'mit' && /(?:sehen|hören|hört|erleben|erlebt)$/.test(s.low[at + 1] ?? '') || oneOf(s, at, 'hin her') && /^(?:an|auf|aus|ein|ab|unter|über)/.test(s.low[at + 1] ?? '') || oneOf(s, at, 'hin her') && !(hasLemma(s.tokens[at + 1], LAYS) && (s.low[at] === 'her' || !someOf(s, s.from[at], at, 'vor zum zur nach'))) && (is(s, at - 1, NOUN | PERSON) || oneOf(s, at - 1, 'sich und überall oben unten vorn hinten außen innen'))

/** "vom Fenster aus gesehen", "von klein auf gelernt", "von da an gewusst" */
const fromThere = (s: Sentence, at: number): boolean => oneOf(s, at, 'aus auf an ab') && someOf(s, half(s, at)[0], at, 'von vom')

/** Whether the word at a place may be the first half of the verb behind it. */
const partAt = (s: Sentence, at: number): boolean =>
  PARTS.test(s.low[at]) && small(s, at) && small(s, at + 1) && !(COORDINATE.test(s.low[at - 1]) && PARTS.test(s.low[at - 2])) && !fromThere(s, at)

/** "Er fängt an zu lachen": whether what would be a part of the verb behind it belongs elsewhere. */
export function belongsInFront(s: Sentence, at: number, { dict }: Speaker): boolean {
  if (!partAt(s, at)) return false
  const part = s.low[at]
  // "Sie blieb außen vor."
  if (part === 'vor' && s.low[at - 1] === 'außen') return true
  return s.low[at + 1] !== 'einander' && s.low.slice(half(s, at)[0], at).some(word => dict.lookup(word).some(({ lemma, tag }) =>
    tag?.startsWith('VER') && !AUXILIARY.test(lemma!) && knows(dict, part + lemma, /^VER/)))
}

/** "auf zu stehen" */
export const withZu: Rule = (s, at, { dict }) => {
  const verb = at + 2
  if (s.low[at + 1] !== 'zu' || verb >= s.to[at] || oneOf(s, at, 'um nach vor bei zu') || s.low[at] === 'mit' && !ends(s, verb) || leadsThere(s, at) || !partAt(s, at)) return null
  const whole = `${s.low[at]}zu${s.low[verb]}`
  return only(s, verb, INFINITIVE | FINITE | PARTICIPLE | REQUEST) && knows(dict, whole, /EIZ/) ? mark(at, verb, [whole], ONE_WORD) : null
}

/** Behind these the first word belongs to them: "Er ist weit weg gegangen.", "hier durch gekommen" */
const TAKES_PART = 'da hier dort nach bis durch und weit von ein'

/** "Er ist zurück gekommen." */
export const participle: Rule = (s, at, speaker) => {
  const next = at + 1
  if (!is(s, next, PARTICIPLE) || s.low[next] === 'gewesen' || !partAt(s, at)) return null
  // "gehört" and its like can be finite as well: only the end of the clause shows the participle.
  const last = ends(s, next) || s.finite[next + 1] > 0 || COORDINATE.test(s.low[next + 1])
  if (is(s, next, FINITE | DECLINED) && (!last || s.finite[next])) return null
  // "kaputt gemacht" is right as well, "kaputt gegangen" is not.
  if (s.low[at] === 'kaputt' && s.low[next] !== 'gegangen') return null
  if (is(s, at - 1, PREPOSITION) || oneOf(s, at - 1, TAKES_PART) && !(s.low[at - 1] === 'und' && is(s, at - 2, PARTICIPLE))) return null
  // "den ganzen Wald durch gelaufen"
  if (s.low[at] === 'zu' || s.low[at] === 'bei' && !oneOf(s, next, 'gebracht gelegt getreten getragen') || s.low[at] === 'durch' && is(s, at - 1, NOUN) && !SPAN.test(s.tokens[at - 1].text) || leadsThere(s, at)) return null
  // "Ich habe ihn getroffen und mit genommen.": the auxiliary in front of "und" serves both.
  const [from, to] = half(s, at)
  const helped = hasVerbOf(s, from, to, AUXILIARY, MAYBE) || !hasVerb(s, from, to) && hasVerbOf(s, s.from[at], at, AUXILIARY, SURE)
  return helped && areOne(s, at, speaker, /^VER:PA2/) ? mark(at, next, [s.low[at] + s.low[next]], ONE_WORD) : null
}

/** "Ich würde gern mit kommen." */
export const infinitive: Rule = (s, at, speaker) => {
  const next = at + 1
  if (!oneOf(s, at, 'mit ein auf an ab aus weg zurück los vorbei herein hinaus hinein heraus rein raus runter rauf rüber vor nach teil fern hin her') || !small(s, at)) return null
  // "wie viel sie aus geben durfte"
  const governed = s.finite[next + 1] === SURE && ends(s, next + 1) && hasLemma(s.tokens[next + 1], MODAL)
  if (!small(s, next) || !ends(s, next) && !governed || !is(s, next, INFINITIVE) || !only(s, next, INFINITIVE | FINITE) || s.finite[at] === SURE) return null
  // "ein und aus gehen", "den Weg zurück gehen", "außen vor lassen"
  if (COORDINATE.test(s.low[at - 1]) || is(s, at - 1, NOUN) && !ALWAYS.test(s.low[at]) && !oneOf(s, at, 'weg ein') || leadsThere(s, at) || s.low[at - 1] === 'außen' || fromThere(s, at)) return null
  return (governed || hasVerbOf(s, s.from[at], at, MODAL, SURE)) && areOne(s, at, speaker, /^VER:INF/) ? mark(at, next, [s.low[at] + s.low[next]], ONE_WORD) : null
}

/** "Sie hat mir zu gehört." */
export const behindZu: Rule = (s, at) => {
  const next = at + 1
  if (s.low[at] !== 'zu' || !ends(s, next) && !COORDINATE.test(s.low[next + 1]) || !oneOf(s, next, 'gehört geschaut gesehen gemacht gestimmt genommen gesagt gegeben gelassen gelegt gedeckt geschlossen')) return null
  return someOf(s, ...half(s, at), 'habe hast hat haben habt hatte hatten hattest') ? mark(at, next, [`zu${s.low[next]}`], ONE_WORD) : null
}

/** "Wenn du zurück kommst, steht das Essen auf dem Herd." */
export const atClauseEnd: Rule = (s, at, { dict }) => {
  const verb = at + 1
  if (!oneOf(s, at, 'zurück los weg an auf ein aus mit vorbei raus rein runter rauf nach ab heim fort') || !ends(s, verb) || s.finite[verb] !== SURE || !partAt(s, at)) return null
  if (![...s.clauses.values()].includes(verb) || oneOf(s, at - 1, TAKES_PART) || is(s, at - 1, PREPOSITION) || is(s, at - 1, NOUN) && !/^(?:zurück|los|weg)$/.test(s.low[at])) return null
  // "weil er von hier aus sah"
  if (s.low.slice(s.from[at], at).some(word => /^vo[nm]$/.test(word)) || hasLemma(s.tokens[verb], /^(?:sein|haben|werden|können|müssen|wollen|sollen|dürfen|mögen)$/)) return null
  return knows(dict, s.low[at] + s.low[verb], /^VER/) ? mark(at, verb, [s.low[at] + s.low[verb]], ONE_WORD) : null
}

/** "Er wollte nicht zu geben, dass er log.": no verb with an infinitive of its own has "zu" beside it. */
export const modalWithZu: Rule = (s, at, { dict }) => {
  const verb = at + 1
  if (s.low[at] !== 'zu' || !ends(s, verb) || !is(s, verb, INFINITIVE) || !small(s, verb)) return null
  const [from, to] = half(s, at)
  const others = s.tokens.slice(from, to).some((_, no) => from + no !== verb && !hasLemma(s.tokens[from + no], MODAL) && is(s, from + no, INFINITIVE | PARTICIPLE))
  if (others || !hasVerbOf(s, from, at, MODAL, SURE) || s.finite.slice(from, to).filter(one => one === SURE).length !== 1 || hasVerbOf(s, from, at, /^(?:werden|mögen)$/)) return null
  return knows(dict, `zu${s.low[verb]}`, /^VER:INF/) ? mark(at, verb, [`zu${s.low[verb]}`], ONE_WORD) : null
}
