import { hasKind, phrase } from './phrases'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, FINITE, GOVERNS, INFINITIVE, NAME, NOMINAL, NOUN, PARTICIPLE, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, UNKNOWN, VERBAL, among, hasLemma, hasVerb, is, large, oneOf, only, opens, person, small, textAt, type Sentence,
} from './sentence'

// The clauses that hang on another one. Each has a word at its head and its verb at the end, so where such a word stands
// tells which of several verbs is the finite one, and where the next clause begins.

/** Nothing else than the head of a clause. */
export const HEADS = among('dass daß weil obwohl obgleich obschon wenngleich falls sodass nachdem bevor ehe sobald sofern ob wenn')
/** What one asks with. */
export const ASKS = among(`
  was wer wen wem wessen warum weshalb wieso weswegen wann wo woher wohin wie womit wofür wovon wovor woran worauf woraus worin worüber
  worum wozu wodurch wobei wogegen wonach wohingegen inwiefern inwieweit`)
/** Prepositions or adverbs as often as heads. */
export const TIMES = among('als während bis seit seitdem da damit indem solange soweit sooft')
export const RELATIVE = /^(?:der|die|das|den|dem|dessen|deren|denen|welche[rsmn]?)$/
const SUBJECT = /^(?:ich|du|er|es|wir|man)$/

export const nounly = (s: Sentence, at: number): boolean =>
  at > 0 && large(s, at) && is(s, at, NOUN | NAME | NOMINAL | UNKNOWN) && !is(s, at, ARTICLE | PERSON | PREPOSITION)

/** What can't follow an article: behind it "der" is the pronoun of a clause. */
export const parts = (s: Sentence, at: number): boolean =>
  !nounly(s, at) && !/^(?:einen?|beiden?|vielen?|wenigen?|selben?|sehr|zu|ganz|fast)$/.test(s.low[at])
  && (is(s, at, PERSON | ARTICLE | POSSESSIVE) || is(s, at, ADVERB | BARE | PREPOSITION | PRONOUN | PARTICIPLE) && !is(s, at, DECLINED))

/** The finite verb in front of a clause's head, in the same stretch; 0 for none. */
export function mainBefore(s: Sentence, head: number, least = SURE): number {
  for (let at = head - 1; at >= s.from[head]; at--) if (s.finite[at] >= least) return at
  return 0
}

/** Pronouns that a clause can speak of: "niemanden, der das kann". */
const ANYONE = among(`
  niemand jemand niemanden jemanden niemandem jemandem keinen keinem keiner keine einen einem einer eine jeden jedem jeder alle allen
  jene jenen denen diejenige diejenigen derjenige demjenigen denjenigen`)

/** The place at which a relative clause begins, its preposition included; 0 where the word heads none. */
export function relativeFrom(s: Sentence, at: number): number {
  if (!RELATIVE.test(s.low[at])) return 0
  const next = at + 1
  const governed = oneOf(s, at - 1, 'mit von zu in an auf für aus bei nach vor über unter um durch gegen ohne hinter neben zwischen')
  const start = governed ? at - 1 : at
  const before = start - 1
  if (textAt(s, before) === ',') return start
  // "von der wohl größten Armee"
  if (governed && is(s, next, ADVERB) && is(s, at + 2, DECLINED) && nounly(s, at + 3)) return 0
  const clause = parts(s, next)
  if (nounly(s, before)) {
    // "mit Leuten mit denen niemand spricht", "der Mann dessen Hund bellt", "die Frau die Peter kennt"
    if (clause || oneOf(s, at, 'dessen deren') || !governed && oneOf(s, at, 'die das den')) return start
    // "Es gibt Menschen die glauben, dass …"
    return oneOf(s, at, 'der die das') && only(s, next, VERBAL) && at + 2 === s.to[at] && mainBefore(s, start) > 0 ? start : 0
  }
  const anyone = ANYONE.test(s.low[before] ?? '') && oneOf(s, at, 'der die den dem')
  const something = oneOf(s, before, 'etwas nichts alles vieles manches') && s.low[at] === 'das' && (is(s, next, PERSON) || oneOf(s, next, 'man niemand jemand keiner jeder'))
  return clause && (anyone || something) ? start : 0
}

/** Finds each such clause, and settles by it which verbs are finite. */
export function subordinates(s: Sentence): Sentence {
  for (let at = 1; at < s.tokens.length; at++) {
    if (!heads(s, at)) continue
    // "Sie tat, als hätte sie nichts gehört."
    const verb = s.low[at] === 'als' && s.finite[at + 1] === SURE ? at + 1 : verbOf(s, at)
    if (verb) s.clauses.set(at, verb)
  }
  return s
}

/** Whether a noun or a pronoun behind a word can be the subject of a clause: "seit der Krieg …", but "seit dem Krieg" */
const subjectBehind = (s: Sentence, at: number): boolean => hasKind(phrase(s, at + 1)?.kinds ?? null, /^NOM/)

/** Whether a word is the head of a clause here, and nothing else. */
function heads(s: Sentence, at: number): boolean {
  const word = s.low[at]
  if (large(s, at) && !opens(s, at)) return false
  // "ob des Lärms", "sobald wie möglich"
  if (HEADS.test(word)) return word === 'ob' ? subjectBehind(s, at) : word !== 'sobald' || s.low[at + 1] !== 'wie'
  if (RELATIVE.test(word)) return at > 1 && relativeFrom(s, at) > 0 && !within(s, at)
  if (ASKS.test(word)) return asks(s, at) && !within(s, at)
  return TIMES.test(word) && tellsWhen(s, at) && !within(s, at) && !compares(s, at)
}

/** Behind these "was" is short for "etwas": "Sag mal was Schönes." */
const SOMETHING = 'schon mal wieder noch so immer auch gern gerne irgend endlich doch halt eh heute morgen gestern'

function asks(s: Sentence, at: number): boolean {
  const word = s.low[at]
  const next = at + 1
  if (word === 'wie' && s.low[next] === 'folgt') return false
  // "was essen", "was Schönes", "noch was"
  const nominal = /^\p{Lu}\p{Ll}+es$/u.test(textAt(s, next)) && is(s, next, NOMINAL)
  if (word === 'was' && (is(s, next, INFINITIVE) || nominal || oneOf(s, at - 1, SOMETHING))) return false
  // "Was sagt er?", but "Wer lügt fliegt."
  return s.finite[next] !== SURE || oneOf(s, at, 'wer was') && only(s, next + 1, FINITE | REQUEST)
}

/** What a clause goes on with behind a word that need not head one. */
const GOES_ON = `
  ich du er sie es wir ihr man die das der sich mein meine dein deine sein seine ihre unser unsere kein keine niemand jemand alle alles
  nichts ein eine mir dir ihm ihnen uns euch mich dich ihn`

function tellsWhen(s: Sentence, at: number): boolean {
  const next = at + 1
  if (s.low[at] === 'als' && s.finite[next] === SURE) return true
  if (!oneOf(s, next, GOES_ON) && !is(s, next, NAME) || s.low[at] === 'da' && s.low[next] === 'sein') return false
  return !oneOf(s, at, 'während seit') || subjectBehind(s, at)
}

/** Whether "als" compares things and heads nothing: "der größer war als ich und alles wusste", "lieber gehen als sich ärgern". */
function compares(s: Sentence, at: number): boolean {
  if (s.low[at] !== 'als' || opens(s, at)) return false
  const more = s.tokens.slice(s.from[at], at).some(({ text, readings }) =>
    /^(?:mehr|weniger|lieber|eher|öfter|häufiger|seltener|besser|anders|andere[nrsm]?)$/i.test(text) || readings.some(({ tag }) => /^ADJ:.*:KOM/.test(tag ?? '')))
  if (!more) return false
  const next = at + 1
  const behind = (phrase(s, next)?.noun ?? next) + 1
  // What ends it is a verb nobody here does, or one of the clause around.
  if (COORDINATE.test(s.low[behind] ?? '') || s.low[next] === 'sich' || at + 2 >= s.to[at] && is(s, next, VERBAL)) return true
  // "mehr als das was er hat", "größer als der Mann der dort steht"
  return oneOf(s, next, 'das der die') && ASKS.test(s.low[at + 2] ?? '') || behind > at + 2 && RELATIVE.test(s.low[behind] ?? '')
}

/** Whether a clause that has begun before still goes on at a place. */
const within = (s: Sentence, at: number): boolean => [...s.clauses].some(([head, verb]) => {
  if (head > at || s.from[head] !== s.from[at]) return false
  if (verb > at) return true
  // "Wenn ich alt bin und mit müden Augen das alles sehe"
  const and = s.low.findIndex((word, place) => place > verb && place < at && COORDINATE.test(word))
  return and > 0 && !s.finite.slice(and, at).some((one, no) => one === SURE || one && small(s, and + no) && !is(s, and + no, DECLINED))
})

/** The verb that ends the clause headed at a place; 0 where none does. */
function verbOf(s: Sentence, head: number): number {
  const surely = HEADS.test(s.low[head])
  const likely = surely || TIMES.test(s.low[head]) && s.low[head] !== 'da' && oneOf(s, head + 1, 'ich du er wir man')
  const verb = lastVerb(s, head, likely)
  // "für jedes Paket dessen Namen und wählt": the verb behind "und" is that of the clause before.
  return verb && (surely || !COORDINATE.test(s.low[verb - 1]) && holds(s, head, verb)) ? verb : 0
}

function lastVerb(s: Sentence, head: number, likely: boolean): number {
  const end = s.to[head]
  for (let at = head + 1; at < end; at++) {
    if (HEADS.test(s.low[at])) return 0
    if (!verbal(s, at)) continue
    let stop = at
    while (stop < end && (verbal(s, stop) || s.low[stop] === 'zu' && is(s, stop + 1, INFINITIVE))) stop++
    const found = settle(s, head, at, stop, likely)
    if (found) return found
    // "den ich muss noch arbeiten": a clause with its verb in the second place
    if (hasVerb(s, at, stop) && only(s, at, FINITE)) return 0
    at = stop - 1
  }
  return 0
}

function verbal(s: Sentence, at: number): boolean {
  if (!small(s, at) || s.low[at] === 'folgt' && s.low[at - 1] === 'wie') return false
  // "weil es so sein muss", but "sein Hund"
  const being = s.low[at] === 'sein' && (at + 1 >= s.to[at] || is(s, at + 1, FINITE))
  return being || s.finite[at] === SURE || is(s, at, VERBAL) && only(s, at, VERBAL | PARTICLE)
}

/** "ein Mann wie Peter und rufen": behind a word that need not head a clause, only a verb that can be nothing else tells it. */
function holds(s: Sentence, head: number, verb: number): boolean {
  const next = head + 1
  if (opens(s, head) || textAt(s, head - 1) === ',') return true
  const several = s.low.slice(head, verb).some(word => COORDINATE.test(word))
  const relative = RELATIVE.test(s.low[head])
  if (relative) {
    // "die Hälfte der in dem Werk gebauten Wagen"
    if (!is(s, next, PERSON | ARTICLE | POSSESSIVE) && qualifies(s, next, verb)) return false
    if (parts(s, next) || next >= verb || oneOf(s, head, 'dessen deren')) return true
  } else {
    if (several && SUBJECT.test(s.low[next]) && !person(s.tokens[verb], s.low[next])) return false
    if (!oneOf(s, head, 'als wie') || is(s, next, PERSON) || s.low[next] === 'man') return true
    // "schwerer als die Last die uns drückt"
    for (let at = head + 2; at < verb; at++) if (relativeFrom(s, at) && parts(s, at + 1)) return false
  }
  // "ob er hier das Ganze sucht oder dort das Kleine findet"
  const goesOn = [...s.clauses].some(([other, end]) => other < head && s.from[other] === s.from[head] && s.low.slice(end, head).some(word => COORDINATE.test(word)))
  return !goesOn && !several && only(s, verb, FINITE | REQUEST) && mainBefore(s, head) > 0
}

/** Whether a participle with an ending stands in front of a noun: "in dem Werk gebauten Wagen" */
function qualifies(s: Sentence, from: number, to: number): boolean {
  for (let at = from + 1; at < to; at++) if (nounly(s, at) && s.tokens[at - 1].readings.some(({ tag }) => /^PA[12]:(?!PRD)/.test(tag ?? ''))) return true
  return false
}

const helps = (s: Sentence, at: number): boolean =>
  is(s, at, FINITE) && hasLemma(s.tokens[at], /^(?:haben|sein|werden|können|müssen|dürfen|sollen|wollen|mögen|lassen)$/)

/** Which of a row of verbs ends the clause, where one does; the next one then opens the main clause. */
function settle(s: Sentence, head: number, from: number, to: number, likely: boolean): number {
  const first = finiteIn(s, from, to)
  const own = first ? moved(s, head, first, from, to) : 0
  if (!own || !likely && !opens(s, head) && s.finite[own] !== SURE && belongsToMain(s, head, own)) return 0
  const next = own + 1
  const main = mainBefore(s, head)
  const helped = helpedBy(s, own, next)
  const infinitive = is(s, next, INFINITIVE) && helps(s, own) && !subject(s, next + 1)
  // "Als er kam ging sie.": whether the next verb is that of the main clause
  const another = next < to && is(s, next, FINITE) && !main && !helped && !infinitive
    && !(is(s, next, INFINITIVE) && next + 1 < to && helps(s, next + 1))
    && !(is(s, next, PARTICIPLE) && hasLemma(s.tokens[own], /^(?:haben|sein|werden)$/))
  if (!likely && !helped) {
    // "das Boot würde kommen"
    if (next < to && infinitive) return 0
    if (!another && next < s.to[head] && !ends(s, next)) return 0
  }
  s.finite[own] = SURE
  for (let at = from; at < own; at++) if (s.finite[at] !== SURE || !only(s, at, FINITE | REQUEST)) s.finite[at] = 0
  if (another) s.finite[next] = SURE
  return own
}

/** The first verb of a row that is surely finite, or helps another; else the first that may be. 0 for none. */
function finiteIn(s: Sentence, from: number, to: number): number {
  let at = s.low[from - 1] === 'zu' && from + 1 < to ? from + 1 : from
  while (at < to && s.low[at] !== 'zu' && !helps(s, at) && !(is(s, at, FINITE) && s.finite[at] === SURE && !is(s, at, INFINITIVE | PARTICIPLE))) at++
  if (s.low[at] === 'zu') return 0
  if (at < to) return at
  at = from
  while (at < to && !is(s, at, FINITE)) at++
  return at < to && s.low[at - 1] !== 'zu' ? at : 0
}

/** The verb of a row that is meant, from the first one that may be, by what the words around ask. */
function moved(s: Sentence, head: number, first: number, from: number, to: number): number {
  let own = first
  const end = s.to[head]
  const before = (): boolean => own > from && is(s, own - 1, FINITE) && s.low[own - 2] !== 'zu'
  // "Wer sich nicht empört kennt es nicht", but "wer ihn kommen sieht"
  while (before() && own + 1 < end && !ends(s, own + 1) && !helps(s, own) && !(is(s, own - 1, INFINITIVE) && hasLemma(s.tokens[own], GOVERNS))) own--
  // "Wenn wir den Turm verlieren werden wir sterben"
  while (before() && own + 1 < end && helps(s, own) && oneOf(s, own + 1, 'ich du er es wir man ihr sie')) own--
  const who = SUBJECT.test(s.low[head + 1]) ? s.low[head + 1] : ''
  const last = to >= end || COORDINATE.test(s.low[to])
  // "was getan werden muss", but "Wenn sie kommen können wir gehen"
  while (own + 1 < to && is(s, own, INFINITIVE | PARTICIPLE) && is(s, own + 1, FINITE)
    && (helps(s, own + 1) && !subject(s, own + 2) || last && !only(s, own + 1, FINITE | REQUEST) || who && !person(s.tokens[own], who) && person(s.tokens[own + 1], who))) own++
  return own
}

/** "Er kam als Bettler verkleidet", "Er will wie die Großen reden": whether a doubtful verb is part of the main clause. */
function belongsToMain(s: Sentence, head: number, verb: number): boolean {
  const main = mainBefore(s, head)
  if (is(s, verb, PARTICIPLE) && (oneOf(s, head, 'als wie') || main && hasLemma(s.tokens[main], /^(?:haben|sein|werden)$/))) return true
  if (!is(s, verb, INFINITIVE) || helps(s, verb)) return false
  return s.finite.slice(s.from[head], head).some((one, no) => one && hasLemma(s.tokens[s.from[head] + no], GOVERNS))
}

const subject = (s: Sentence, at: number): boolean => at < s.to[at - 1] && (is(s, at, PERSON | ARTICLE | POSSESSIVE) || nounly(s, at))

/** "weil er hat kommen können": what follows the auxiliary is an infinitive. */
const helpedBy = (s: Sentence, own: number, next: number): boolean =>
  is(s, next, INFINITIVE) && hasLemma(s.tokens[own], /^(?:haben|werden)$/) && next + 1 < s.to[own] && is(s, next + 1, INFINITIVE)

/** Whether a clause can end in front of a word. */
const ends = (s: Sentence, at: number): boolean =>
  COORDINATE.test(s.low[at]) || HEADS.test(s.low[at]) || ASKS.test(s.low[at]) || is(s, at, PREPOSITION) || s.finite[at] === SURE
  || oneOf(s, at, 'als wie aber doch denn sondern dann so um ohne') || oneOf(s, at, 'der den dem das die da') && s.finite[at + 1] === SURE
