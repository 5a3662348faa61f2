import { hasKind, phrase } from './phrases'
import {
  ADVERB, ARTICLE, BARE, COORDINATE, DECLINED, FINITE, INFINITIVE, NAME, NOMINAL, NOUN, PARTICIPLE, PARTICLE, PERSON, POSSESSIVE, PREPOSITION, PRONOUN, REQUEST, SURE, UNKNOWN, VERBAL, GOVERNS, hasLemma, is, only, opens, person, type Sentence,
} from './sentence'

// The clauses that hang on another one. Each has a word at its head and its verb at the end, so where such a word stands
// tells which of several verbs is the finite one, and where the next clause begins.

/** Nothing else than the head of a clause. */
export const HEADS = /^(?:dass|daß|weil|obwohl|obgleich|obschon|wenngleich|falls|sodass|nachdem|bevor|ehe|sobald|sofern|ob|wenn)$/
/** What one asks with. */
export const ASKS = /^(?:was|wer|wen|wem|wessen|warum|weshalb|wieso|weswegen|wann|wo|woher|wohin|wie|wo(?:mit|für|von|vor|ran|rauf|raus|rin|rüber|rum|zu|durch|bei|gegen|nach|hingegen)|inwiefern|inwieweit)$/
/** Prepositions or adverbs as often as heads. */
export const TIMES = /^(?:als|während|bis|seit|seitdem|da|damit|indem|solange|soweit|sooft)$/
export const RELATIVE = /^(?:der|die|das|den|dem|dessen|deren|denen|welche[rsmn]?)$/
/** Shows that one of the words above heads a clause. */
const GOES_ON = /^(?:ich|du|er|sie|es|wir|ihr|man|die|das|der|sich|mein|meine|dein|deine|sein|seine|ihre|unser|unsere|kein|keine|niemand|jemand|alle|alles|nichts|ein|eine|mir|dir|ihm|ihnen|uns|euch|mich|dich|ihn|es|man)$/
/** Pronouns that a clause can speak of: "niemanden, der das kann". */
const ANYONE = /^(?:niemand|jemand|niemanden|jemanden|niemandem|jemandem|keinen|keinem|keiner|keine|einen|einem|einer|eine|jeden|jedem|jeder|alle|allen|jene|jenen|denen|diejenigen?|derjenige|demjenigen|denjenigen)$/
const SUBJECT = /^(?:ich|du|er|es|wir|man)$/
/** Behind these "was" is short for "etwas". */
const SOMETHING = /^(?:schon|mal|wieder|noch|so|immer|auch|gern|gerne|irgend|endlich|doch|halt|eh|heute|morgen|gestern)$/
const BEFORE = /^(?:mit|von|zu|in|an|auf|für|aus|bei|nach|vor|über|unter|um|durch|gegen|ohne|hinter|neben|zwischen)$/

export const nounly = (s: Sentence, at: number): boolean =>
  at > 0 && /^\p{Lu}/u.test(s.tokens[at]?.text ?? '') && (is(s, at, NOUN | NAME | NOMINAL) || is(s, at, UNKNOWN)) && !is(s, at, ARTICLE | PERSON | PREPOSITION)

/** What can't follow an article: behind it "der" is the pronoun of a clause. */
export const parts = (s: Sentence, at: number): boolean =>
  !nounly(s, at) && (is(s, at, PERSON | ARTICLE | POSSESSIVE) || is(s, at, ADVERB | BARE | PREPOSITION | PRONOUN | PARTICIPLE) && !is(s, at, DECLINED)) && !/^(?:einen?|beiden?|vielen?|wenigen?|selben?|sehr|zu|ganz|fast)$/.test(s.low[at])

/** The place at which a relative clause begins, its preposition included; 0 where the word heads none. */
export function relativeFrom(s: Sentence, at: number): number {
  if (!RELATIVE.test(s.low[at])) return 0
  const front = BEFORE.test(s.low[at - 1] ?? '') ? at - 1 : at
  // "von der wohl größten Armee"
  if (front < at && s.tokens[front - 1]?.text !== ',' && is(s, at + 1, ADVERB) && is(s, at + 2, DECLINED) && nounly(s, at + 3)) return 0
  if (s.tokens[front - 1]?.text === ',') return front
  const owner = /^(?:dessen|deren)$/.test(s.low[at])
  // "mit Leuten, mit denen niemand spricht", "Es gibt Menschen, die glauben, dass …"
  if (nounly(s, front - 1) && (front < at && parts(s, at + 1) || /^(?:der|die|das)$/.test(s.low[at]) && only(s, at + 1, VERBAL) && at + 2 === s.to[at] && mainBefore(s, front) > 0)) return front
  const known = nounly(s, front - 1) || ANYONE.test(s.low[front - 1] ?? '') && /^(?:der|die|den|dem)$/.test(s.low[at])
    || /^(?:etwas|nichts|alles|vieles|manches)$/.test(s.low[front - 1] ?? '') && s.low[at] === 'das' && (is(s, at + 1, PERSON) || /^(?:man|niemand|jemand|keiner|jeder)$/.test(s.low[at + 1]))
  return known && (owner || parts(s, at + 1) || front === at && /^(?:die|das|den)$/.test(s.low[at]) && nounly(s, at - 1)) ? front : 0
}

/** Finds each such clause, and settles by it which verbs are finite. */
export function subordinates(s: Sentence): Sentence {
  for (let at = 1; at < s.tokens.length; at++) {
    const word = s.low[at]
    if (/^\p{Lu}/u.test(s.tokens[at].text) && !opens(s, at)) continue
    const relative = RELATIVE.test(word)
    const surely = HEADS.test(word)
    if (!surely && !relative && !ASKS.test(word) && !TIMES.test(word)) continue
    if (relative && (at === 1 || !relativeFrom(s, at)) || !surely && within(s, at)) continue
    const next = at + 1
    // "ob des Lärms", "wie folgt"
    if (word === 'ob' && !hasKind(phrase(s, next)?.kinds ?? null, /^NOM/) || word === 'wie' && s.low[next] === 'folgt' || compares(s, at)) continue
    // "Sie tat, als hätte sie nichts gehört."
    if (word === 'als' && s.finite[next] === SURE) { s.clauses.set(at, next); continue }
    if (TIMES.test(word) && !GOES_ON.test(s.low[next] ?? '') && !is(s, next, NAME) || word === 'da' && s.low[next] === 'sein' || word === 'was' && (is(s, next, INFINITIVE) || /^\p{Lu}\p{Ll}+es$/u.test(s.tokens[next]?.text ?? '') && is(s, next, NOMINAL) || SOMETHING.test(s.low[at - 1])) || /^(?:während|seit)$/.test(word) && !hasKind(phrase(s, next)?.kinds ?? null, /^NOM/) || word === 'sobald' && s.low[next] === 'wie') continue
    if (ASKS.test(word) && !relative && s.finite[next] === SURE && !(/^(?:wer|was)$/.test(word) && only(s, next + 1, FINITE | REQUEST))) continue
    const verb = verbOf(s, at, surely || word !== 'da' && TIMES.test(word) && /^(?:ich|du|er|wir|man)$/.test(s.low[next] ?? ''))
    // "für jedes Paket dessen Namen und wählt": the verb behind "und" is that of the clause before.
    if (!verb || !surely && (COORDINATE.test(s.low[verb - 1]) || !holds(s, at, verb))) continue
    s.clauses.set(at, verb)
  }
  return s
}

/** Whether "als" compares things and heads nothing: "der größer war als ich und alles wusste", "lieber gehen als sich ärgern". */
function compares(s: Sentence, at: number): boolean {
  if (s.low[at] !== 'als' || opens(s, at)) return false
  const before = s.tokens.slice(s.from[at], at)
  if (!before.some(({ text, readings }) => /^(?:mehr|weniger|lieber|eher|öfter|häufiger|seltener|besser|anders|andere[nrsm]?)$/i.test(text) || readings.some(({ tag }) => /^ADJ:.*:KOM/.test(tag ?? '')))) return false
  const thing = phrase(s, at + 1)?.noun ?? at + 1
  // What ends it is a verb nobody here does, or one of the clause around.
  return COORDINATE.test(s.low[thing + 1] ?? '') || s.low[at + 1] === 'sich' || at + 2 >= s.to[at] && is(s, at + 1, VERBAL) || /^(?:das|der|die)$/.test(s.low[at + 1]) && ASKS.test(s.low[at + 2] ?? '') || RELATIVE.test(s.low[thing + 1] ?? '') && thing > at + 1
}

/** Whether a clause that has begun before still goes on at a place. */
const within = (s: Sentence, at: number): boolean => [...s.clauses].some(([head, verb]) => {
  if (head > at || s.from[head] !== s.from[at]) return false
  if (verb > at) return true
  // "Wenn ich alt bin und mit müden Augen das alles sehe"
  const goesOn = s.low.findIndex((word, place) => place > verb && place < at && COORDINATE.test(word))
  return goesOn > 0 && !s.finite.slice(goesOn, at).some((one, no) => one && (one === SURE || /^\p{Ll}/u.test(s.tokens[goesOn + no].text) && !is(s, goesOn + no, DECLINED)))
})

/** "ein Mann wie Peter und rufen": behind a word that need not head a clause, only a verb that can be nothing else tells it. */
function holds(s: Sentence, head: number, verb: number): boolean {
  if (opens(s, head) || s.tokens[head - 1].text === ',') return true
  const relative = RELATIVE.test(s.low[head])
  if (!relative && SUBJECT.test(s.low[head + 1]) && !person(s.tokens[verb], s.low[head + 1]) && s.low.slice(head, verb).some(word => COORDINATE.test(word))) return false
  // "die Hälfte der in dem Werk gebauten Wagen"
  if (relative && !is(s, head + 1, PERSON | ARTICLE | POSSESSIVE)) {
    for (let at = head + 2; at < verb; at++) if (nounly(s, at) && s.tokens[at - 1].readings.some(({ tag }) => /^PA[12]:(?!PRD)/.test(tag ?? ''))) return false
  }
  const weak = relative ? !parts(s, head + 1) && head + 1 < verb && !/^(?:dessen|deren)$/.test(s.low[head]) : /^(?:als|wie)$/.test(s.low[head]) && !is(s, head + 1, PERSON) && s.low[head + 1] !== 'man'
  if (!weak) return true
  // "ob er hier das Ganze sucht oder dort das Kleine findet"
  const goesOn = [...s.clauses].some(([other, end]) => other < head && s.from[other] === s.from[head] && s.low.slice(end, head).some(word => COORDINATE.test(word)))
  // "schwerer als die Last, die uns drückt"
  if (!relative) for (let at = head + 2; at < verb; at++) if (relativeFrom(s, at) && parts(s, at + 1)) return false
  return !goesOn && only(s, verb, FINITE | REQUEST) && mainBefore(s, head) > 0 && !s.low.slice(head, verb).some(word => COORDINATE.test(word))
}

/** The verb that ends the clause headed at a place; 0 where none does. */
function verbOf(s: Sentence, head: number, surely: boolean): number {
  const end = s.to[head]
  for (let at = head + 1; at < end; at++) {
    if (HEADS.test(s.low[at]) || at > head + 1 && s.tokens[at].text === 'dass') return 0
    if (!verbal(s, at)) continue
    let stop = at
    while (stop < end && (verbal(s, stop) || s.low[stop] === 'zu' && is(s, stop + 1, INFINITIVE))) stop++
    const found = settle(s, head, at, stop, surely)
    if (found) return found
    // "den ich muss noch arbeiten": a clause with its verb in the second place
    if (s.finite.slice(at, stop).includes(SURE) && only(s, at, FINITE)) return 0
    at = stop - 1
  }
  return 0
}

const verbal = (s: Sentence, at: number): boolean => !(s.low[at] === 'folgt' && s.low[at - 1] === 'wie') &&
  /^\p{Ll}/u.test(s.tokens[at].text) && (only(s, at, VERBAL | PARTICLE) && is(s, at, VERBAL) || s.finite[at] === SURE || s.low[at] === 'sein' && (at + 1 >= s.to[at] || is(s, at + 1, FINITE)))

/** Which of a row of verbs ends the clause, where one does; the next one then opens the main clause. */
function settle(s: Sentence, head: number, from: number, to: number, surely: boolean): number {
  const helps = (at: number): boolean => is(s, at, FINITE) && hasLemma(s.tokens[at], /^(?:haben|sein|werden|können|müssen|dürfen|sollen|wollen|mögen|lassen)$/)
  let own = s.low[from - 1] === 'zu' && from + 1 < to ? from + 1 : from
  while (own < to && s.low[own] !== 'zu' && !(is(s, own, FINITE) && (helps(own) || s.finite[own] === SURE && !is(s, own, INFINITIVE | PARTICIPLE)))) own++
  if (s.low[own] === 'zu') return 0
  if (own >= to) {
    own = from
    while (own < to && !is(s, own, FINITE)) own++
    if (own >= to || s.low[own - 1] === 'zu') return 0
  }
  // "was getan werden muss", but "Wenn sie kommen können wir gehen"
  // "Wer sich nicht empört kennt es nicht", but "wer ihn kommen sieht"
  while (own > from && own + 1 < s.to[head] && !ends(s, own + 1) && !helps(own) && is(s, own - 1, FINITE) && s.low[own - 2] !== 'zu' && !(is(s, own - 1, INFINITIVE) && hasLemma(s.tokens[own], GOVERNS))) own--
  // "Wenn wir den Turm verlieren werden wir sterben"
  while (own > from && helps(own) && is(s, own - 1, FINITE) && s.low[own - 2] !== 'zu' && /^(?:ich|du|er|es|wir|man|ihr|sie)$/.test(s.low[own + 1] ?? '') && own + 1 < s.to[head]) own--
  const who = SUBJECT.test(s.low[head + 1]) ? s.low[head + 1] : ''
  const last = to >= s.to[head] || COORDINATE.test(s.low[to])
  while (own + 1 < to && is(s, own, INFINITIVE | PARTICIPLE) && is(s, own + 1, FINITE)
    && (helps(own + 1) && !subject(s, own + 2) || last && !only(s, own + 1, FINITE | REQUEST) || who && !person(s.tokens[own], who) && person(s.tokens[own + 1], who))) own++
  const main = mainBefore(s, head)
  const governs = s.finite.slice(s.from[head], head).some((one, no) => one && hasLemma(s.tokens[s.from[head] + no], GOVERNS))
  const doubtful = s.finite[own] !== SURE
  if (doubtful && !surely && !opens(s, head)) {
    // "Er kam als Bettler verkleidet", "Er will wie die Großen reden"
    if (is(s, own, PARTICIPLE) && main && hasLemma(s.tokens[main], /^(?:haben|sein|werden)$/)) return 0
    if (is(s, own, INFINITIVE) && governs && !helps(own)) return 0
    if (is(s, own, PARTICIPLE) && /^(?:als|wie)$/.test(s.low[head])) return 0
  }
  const behind = own + 1
  const infinitive = is(s, behind, INFINITIVE) && helps(own) && !subject(s, behind + 1)
  const another = behind < to && is(s, behind, FINITE) && !main && !helpedBy(s, own, behind) && !infinitive
    && !(is(s, behind, INFINITIVE) && behind + 1 < to && helps(behind + 1)) && !(is(s, behind, PARTICIPLE) && hasLemma(s.tokens[own], /^(?:haben|sein|werden)$/))
  // "das Boot würde kommen"
  if (!surely && behind < to && infinitive && !helpedBy(s, own, behind)) return 0
  if (!surely && !another && behind < s.to[head] && !ends(s, behind) && !helpedBy(s, own, behind)) return 0
  s.finite[own] = SURE
  for (let at = from; at < own; at++) if (s.finite[at] !== SURE || !only(s, at, FINITE | REQUEST)) s.finite[at] = 0
  if (another) s.finite[behind] = SURE
  return own
}

const subject = (s: Sentence, at: number): boolean => at < s.to[at - 1] && (is(s, at, PERSON | ARTICLE | POSSESSIVE) || nounly(s, at))

/** "weil er hat kommen können": what follows the auxiliary is an infinitive. */
const helpedBy = (s: Sentence, own: number, behind: number): boolean =>
  is(s, behind, INFINITIVE) && hasLemma(s.tokens[own], /^(?:haben|werden)$/) && behind + 1 < s.to[own] && is(s, behind + 1, INFINITIVE)

/** Whether a clause can end in front of a word. */
const ends = (s: Sentence, at: number): boolean =>
  COORDINATE.test(s.low[at]) || HEADS.test(s.low[at]) || ASKS.test(s.low[at]) || is(s, at, PREPOSITION) || s.finite[at] === SURE || /^(?:als|wie|aber|doch|denn|sondern|dann|so|um|ohne)$/.test(s.low[at]) || /^(?:der|den|dem|das|die|da)$/.test(s.low[at]) && s.finite[at + 1] === SURE

/** The finite verb in front of a clause's head, in the same stretch; 0 for none. */
export function mainBefore(s: Sentence, head: number, least = SURE): number {
  for (let at = head - 1; at >= s.from[head]; at--) if (s.finite[at] >= least) return at
  return 0
}
