import { HANDS, TELLS, WITH_DATIVE } from '../actions'
import { phrase, subjectIn } from '../phrases'
import {
  BARE, COORDINATE, FINITE, INFINITIVE, PARTICIPLE, PREPOSITION, SURE, VERBAL, half, hasLemma, hasVerb, is, isMark, oneOf, only, opens, persons, someOf, textAt, written, type Sentence,
} from '../sentence'
import { CONJUNCTION, HEAD } from './heads'
import { ancient, claim, fits, fresh, verbal, type Claims } from './tell'

// Subjects that are pronouns: "Du ist zu spät", "Gestern hast er", "dass du nicht mitkommen will".

/** Only ever subjects. */
const SURELY: Record<string, string> = { ich: '1:SIN', du: '2:SIN', er: '3:SIN', man: '3:SIN', wir: '1:PLU' }
/** These can be objects too, or stand beside another subject. */
const PERHAPS: Record<string, string> = {
  es: '3:SIN', sie: '3:SIN|3:PLU', ihr: '2:PLU', alle: '3:PLU', beide: '3:PLU', viele: '3:PLU', einige: '3:PLU', manche: '3:PLU',
  niemand: '3:SIN', jemand: '3:SIN', jeder: '3:SIN', keiner: '3:SIN', einer: '3:SIN', alles: '3:SIN', nichts: '3:SIN',
}
const ONLY_SUBJECTS = Object.keys(SURELY).join(' ')
const surely = (s: Sentence, at: number): boolean => Object.hasOwn(SURELY, s.low[at])

export const pronoun: Claims = (s, at) => {
  const word = s.low[at]
  const wanted = surely(s, at) ? SURELY[word] : Object.hasOwn(PERHAPS, word) ? PERHAPS[word] : undefined
  if (!wanted || COORDINATE.test(s.low[at + 1] ?? '') || s.low[at + 1] === ',' || spokenOf(s, at)) return null
  const verb = verbBehind(s, at)
  if (verb) return agreesInFront(s, at, verb, wanted) ? null : claim(verb, wanted, s.tokens[at].text)
  const before = at - 1
  if (becomes(s, at) || asksYou(s, at, wanted)) return claim(before, wanted, s.tokens[at].text)
  if (surely(s, at) && before >= half(s, at)[0] && s.finite[before] === SURE && only(s, before, VERBAL)) {
    return agreesBehind(s, at, wanted) ? null : claim(before, wanted, s.tokens[at].text)
  }
  const headed = surely(s, at) ? HEAD.test(s.low[before]) : word === 'ihr' && CONJUNCTION.test(s.low[before]) && allOfYou(s, at)
  const last = headed && !opens(s, at) ? verbAtEnd(s, at, wanted) : 0
  return last ? claim(last, wanted, s.tokens[at].text) : null
}

/** "Danke Sie", "Sie sagte Du zu ihm." */
const spokenOf = (s: Sentence, at: number): boolean => !opens(s, at) && (textAt(s, at) === 'Sie'
  || written(s, at, 'Du Ich Wir Man Er') && s.tokens.slice(s.from[at], s.to[at]).some(word => hasLemma(word, /^(?:sagen|denken|flüstern|schreiben|rufen)$/)))

/** The verb right behind a subject at the head of its clause, "Du ist", "und er gehen nach Hause"; 0 for none. */
function verbBehind(s: Sentence, at: number): number {
  const [start, end] = half(s, at)
  const verb = at + (oneOf(s, at + 1, 'selbst aber jedoch beide alle allein also') ? 2 : 1)
  if (verb >= end || !verbal(s, verb) || !fresh(s, at) && !oneOf(s, at - 1, 'und oder aber doch denn sondern jedoch')) return 0
  // "weil sie krank und er müde war"
  const joined = at === start && at > s.from[at] + 1 && !hasVerb(s, half(s, at - 2)[0], at)
  return joined ? 0 : verb
}

/** Whether a verb goes with the pronoun in front of it, or with something else. */
function agreesInFront(s: Sentence, at: number, verb: number, wanted: string): boolean {
  const word = s.low[at]
  const token = s.tokens[verb]
  const numbers = [...persons(token)]
  const end = half(s, at)[1]
  if (fits(token, wanted) || ancient(token) || hasVerb(s, verb + 1, end)) return true
  // "Es waren zwei Königskinder", "Ihr war kalt", "Ihr fiel auf, dass er hinkte"
  if (word === 'es' && numbers.some(one => one.endsWith('PLU')) || word === 'ihr' && numbers.includes('3:SIN')) return true
  if (is(s, verb, INFINITIVE | PARTICIPLE) && onlyPart(s, at, verb)) return true
  if (surely(s, at)) return false
  // "dass du den Brief gelesen hast und ihn behältst"
  if (COORDINATE.test(s.low[at - 1]) && Object.keys(SURELY).some(who => someOf(s, s.from[at], at, who) && fits(token, SURELY[who]))) return true
  // "Alles sind Lügen": what the verb could agree with instead must be in its number.
  return (['SIN', 'PLU'] as const).some(number => numbers.some(one => one.includes(number)) && subjectIn(s, verb + 1, end, number))
}

/** "Ich schlafen?", "zwei Tassen, beide benutzt": whether a form that needs no subject is meant. */
function onlyPart(s: Sentence, at: number, verb: number): boolean {
  const comma = textAt(s, s.to[at]) === ','
  if (comma && !s.finite[verb] || /^[?!]$/.test(s.tokens.at(-1)!.text) || !s.finite[verb] && s.finite.some(Boolean)) return true
  if (surely(s, at)) return false
  if (is(s, verb, PARTICIPLE) && oneOf(s, at, 'alle beide viele einige manche')) return true
  if (oneOf(s, at, 'keiner niemand jemand jeder')) return !opens(s, at) || verb + 1 < s.to[at]
  return !opens(s, at) || !oneOf(s, at, 'sie es ihr alle beide viele')
}

/** "Draußen wurden es hell." */
function becomes(s: Sentence, at: number): boolean {
  const [start, end] = half(s, at)
  const verb = at - 1
  if (s.low[at] !== 'es' || verb <= start || s.finite[verb] !== SURE || !only(s, verb, VERBAL) || is(s, verb, INFINITIVE)) return false
  if (!hasLemma(s.tokens[verb], /^(?:werden|regnen|schneien|dämmern)$/) || !is(s, end - 1, BARE)) return false
  return [...persons(s.tokens[verb])].every(one => one.endsWith('PLU')) && !subjectIn(s, start, verb, 'PLU') && !subjectIn(s, at + 1, end, 'PLU')
}

/** "Warum lachst ihr?" */
function asksYou(s: Sentence, at: number, wanted: string): boolean {
  const verb = at - 1
  if (s.low[at] !== 'ihr' || s.finite[verb] !== SURE || !only(s, verb, VERBAL) || phrase(s, at) || leavesOutYou(s, verb)) return false
  return !fits(s.tokens[verb], wanted) && [...persons(s.tokens[verb])].every(one => one === '2:SIN') && !s.low.includes('du')
}

/** "Sagst ihr Bescheid?", "Sogst ihr" in dialect: what "du" does for her, without its "du". */
const leavesOutYou = (s: Sentence, verb: number): boolean => opens(s, verb)
  && ([WITH_DATIVE, TELLS, HANDS].some(verbs => hasLemma(s.tokens[verb], verbs)) || verb + 2 >= s.to[verb] && s.tokens[verb].readings.every(({ tag }) => !tag?.includes(':PRÄ')))

/** "Gestern hast er", "Bist er da?": whether the verb in front goes with the pronoun, or with something else. */
function agreesBehind(s: Sentence, at: number, wanted: string): boolean {
  const verb = at - 1
  const token = s.tokens[verb]
  if (fits(token, wanted) || ancient(token)) return true
  // "Geh du!"
  if ((oneOf(s, at, 'ich du') || at === 2) && token.readings.some(({ tag }) => tag?.includes('IMP:SIN'))) return true
  // "Wenn du gehst er bleibt.": the next clause begins, and only its comma is missing.
  if (s.finite[at + 1] === SURE && fits(s.tokens[at + 1], wanted)) return true
  const [start] = half(s, at)
  if (hasVerb(s, start, verb) || someOf(s, start, verb, ONLY_SUBJECTS)) return true
  // "so groß wie ist er", "»Komm!«, sagt er"
  const outer = s.tokens[at - 2]
  return oneOf(s, at - 2, 'wie wer') || at > 2 && isMark(outer) && outer.text !== ','
}

/** "weil ihr schlecht schläft": whether "ihr" are those who are spoken to, as nobody else can be the subject. */
function allOfYou(s: Sentence, at: number): boolean {
  const end = half(s, at)[1]
  const owned = phrase(s, at)
  if (owned && owned.kinds?.size !== 0) return false
  return s.low[end - 1] === 'haben' && end - at === 3 || !subjectIn(s, at + 1, end, 'SIN') && !subjectIn(s, at + 1, end, 'PLU')
}

/** "dass du nicht mitkommen will": the verb at the end of a clause, where it does not agree; else 0. */
function verbAtEnd(s: Sentence, at: number, wanted: string): number {
  const head = at - 1
  const end = half(s, at)[1]
  const verb = end - 1
  const begins = head === s.from[at] || s.finite.slice(s.from[at], head).some(Boolean) || is(s, head - 1, PREPOSITION)
  if (!begins || verb <= at || !verbIn(s, verb) || hasVerbIn(s, at + 1, verb)) return 0
  for (let place = at + 1; place < verb; place++) {
    // "wenn ich nur wüsste was das ist", "wenn ich, so schnell es geht"
    if (HEAD.test(s.low[place]) && oneOf(s, place + 1, 'ich du er es das wir')) return 0
    if (s.low[place] === 'so' && oneOf(s, place + 2, 'ich du er es wir')) return 0
  }
  // "weil ihr schlecht wird": to her
  if (s.low[at] === 'ihr' && persons(s.tokens[verb]).has('3:SIN')) return 0
  if (fits(s.tokens[verb], wanted) || ancient(s.tokens[verb])) return 0
  return is(s, verb, INFINITIVE | PARTICIPLE) && maybeNotFinite(s, verb) ? 0 : verb
}

const verbIn = (s: Sentence, at: number): boolean => s.finite[at] > 0 && is(s, at, FINITE) && only(s, at, VERBAL)
function hasVerbIn(s: Sentence, from: number, to: number): boolean {
  for (let at = from; at < to; at++) if (s.finite[at] === SURE || verbIn(s, at)) return true
  return false
}

/** "bevor er gegangen", "wie er schlafen, nicht essen wollte": whether the last verb may be no finite one. */
function maybeNotFinite(s: Sentence, verb: number): boolean {
  const end = verb + 1
  const mark = s.tokens[end]?.text ?? '.'
  if (is(s, verb, PARTICIPLE) || s.finite[verb] !== SURE && end !== s.to[verb] || !/^[.!?,]$/.test(mark)) return true
  return mark === ',' && (!s.finite[verb] || s.finite[end + 1] !== SURE || oneOf(s, end + 1, 'aber nicht sondern statt um und oder ja geschweige sogar auch'))
}
