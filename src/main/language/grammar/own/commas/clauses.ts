import { mayGoOn } from '../doubts'
import { commaBefore, type Mark, type Rule } from '../marks'
import { phrase } from '../phrases'
import {
  COORDINATE, FINITE, INFINITIVE, MAYBE, PARTICIPLE, PARTICLE, REQUEST, SURE, WITH_ZU, among, hasLemma, hasVerb, is, oneOf, only, opens, person, small, textAt, written, type Sentence,
} from '../sentence'
import { HEADS, mainBefore, nounly, parts, relativeFrom } from '../subordinates'
import { BEHIND, placeOf } from './tell'

// The commas in front of a subordinate clause and behind it.

const FRONT = 'Vor einem Nebensatz steht ein Komma.'

/** "Ich glaube dass er kommt.", "Das ist der Mann den ich kenne." */
export const inFront: Rule = (s, head) => {
  const verb = s.clauses.get(head)
  if (!verb || opens(s, head) || s.tokens[head].immune) return null
  const start = relativeFrom(s, head)
  if (!start) return beforeHead(s, head)
  return beginsRelative(s, head, start, verb) ? commaBefore(s, start, FRONT) : null
}

/** Whether a part of a verb stands in the same stretch in front of a clause: "Er hat gewusst dass …" */
function verbInFront(s: Sentence, head: number, bits: number): boolean {
  for (let at = s.from[head]; at < head; at++) if (is(s, at, bits) && !nounly(s, at)) return true
  return false
}

/** Whether the clause of a relative pronoun begins right there, and no other goes on. */
function beginsRelative(s: Sentence, head: number, start: number, verb: number): boolean {
  const from = s.from[head]
  const to = s.to[head]
  if (start === from || COORDINATE.test(s.low[start - 1])) return false
  // "dass die Frau das wusste": the clause has begun before.
  if ([...s.clauses].some(([other, end]) => other < head && end === verb && s.from[other] === from)) return false
  // "als unten gerufen wurde und laute Stimmen die Treppe heraufkamen": the verb is that of the clause around.
  if (phrase(s, head)?.det && mayGoOn(s, head)) return false
  if (mainBefore(s, head) || verbInFront(s, head, INFINITIVE | WITH_ZU)) return true
  // "Der Mann den ich kenne heißt Karl.", "Der Mann den ich kenne, heißt Karl."
  const mainBehind = s.finite[verb + 1] === SURE || textAt(s, to) === ',' && s.finite[to + 1] > 0
  if (mainBehind && start - from <= 6) return true
  // "…, Horden von Wölfen die von den Dünen kamen."
  return textAt(s, from - 1) === ',' && parts(s, head + 1) && !s.clauses.has(from) && only(s, verb, FINITE) && verb + 1 >= to
}

const WHOLE = 'alles nichts etwas vieles manches einiges weniges dasselbe genau'
const HIGHEST = 'Einzige Beste Schlimmste Erste Letzte Wichtigste Schönste Dümmste Mindeste Meiste'

function beforeHead(s: Sentence, head: number): Mark | null {
  const surely = HEADS.test(s.low[head])
  const place = placeOf(s, head)
  // "so schnell wie möglich", "wie immer"
  if (place < 0 || oneOf(s, head, 'wie als wenn') && oneOf(s, head + 1, 'möglich nötig vor üblich immer')) return null
  // "alles was ich habe"
  const whole = s.low[head] === 'was' && (oneOf(s, head - 1, WHOLE) || written(s, head - 1, HIGHEST))
  const parted = whole || /^da[sß]/.test(s.low[head]) || mainBefore(s, head, surely ? MAYBE : SURE) || verbInFront(s, head, PARTICIPLE | INFINITIVE | WITH_ZU)
  return parted ? commaBefore(s, place, surely ? `Vor dem Nebensatz mit „${s.tokens[head].text}“ steht ein Komma.` : FRONT) : null
}

/** "Als er kam ging sie." */
export const behind: Rule = (s, head) => {
  const verb = s.clauses.get(head)
  if (!verb || s.mistaken.has(verb)) return null
  const next = verb + 1
  if (next >= s.to[head] || s.low[next] === s.low[verb] || goesOn(s, head, verb)) return null
  return s.finite[next] === SURE || asksYou(s, head, next) || beginsMain(s, head, verb) ? commaBefore(s, next, BEHIND) : null
}

const GOVERNS = among('gehen bleiben kommen lernen fahren lassen sehen hören helfen schicken lehren fühlen')

/** Whether the word behind a clause's verb may belong to the clause. */
function goesOn(s: Sentence, head: number, verb: number): boolean {
  const next = verb + 1
  // "was du uns bescheret hast", "zu nichts nütze ist"
  if (/^(?:ge|be|ver|er|zer|ent).*et$/.test(s.low[verb]) && hasLemma(s.tokens[next], /^(?:haben|sein|werden)$/) || s.low[verb] === 'nütze') return true
  // "Wie erwartet führt sie": may stand without
  if (s.low[head] === 'wie' && is(s, verb, PARTICIPLE) && verb - head < 4) return true
  if (next + 1 < s.to[head] && !COORDINATE.test(s.low[next + 1])) return false
  // "Sie ging schwimmen, die Kinder gingen schlafen."
  return is(s, next, INFINITIVE) && hasLemma(s.tokens[verb], GOVERNS)
    || is(s, next, PARTICIPLE) && hasLemma(s.tokens[verb], /^(?:kommen|haben|sein|werden|gehören|bleiben)$/)
}

/** "Wenn du Zeit hast komm doch vorbei." */
const asksYou = (s: Sentence, head: number, next: number): boolean =>
  oneOf(s, head, 'wenn falls sobald bevor') && opens(s, head) && s.low[head + 1] === 'du'
  && small(s, next) && is(s, next, REQUEST) && only(s, next, REQUEST | PARTICLE)

/** "Falls du mich suchst ich bin im Garten", "Wenn er kommt dann gehe ich", "Wer das sagt der lügt" */
function beginsMain(s: Sentence, head: number, verb: number): boolean {
  const next = verb + 1
  const after = next + 1
  if (s.finite[after] !== SURE || after >= s.to[head]) return false
  if (oneOf(s, next, 'dann so')) return true
  if (oneOf(s, head, 'wer wem wen was wo wie wenn') && oneOf(s, next, 'der den dem das die da')) return true
  return oneOf(s, next, 'ich du er wir sie es') && !person(s.tokens[verb], s.low[next]) && person(s.tokens[after], s.low[next])
}

/** "Sie rannte so schnell sie konnte." */
export const asFast: Rule = (s, at) => {
  if (at < 3 || s.low[at] !== 'so' || !oneOf(s, at + 1, 'schnell gut weit lange oft viel leise bald fest laut früh hoch sehr')) return null
  const clause = oneOf(s, at + 2, 'ich du er sie es wir ihr man') && s.finite[s.to[at] - 1] === SURE && s.to[at] - at <= 6
  return clause && hasVerb(s, s.from[at], at) && !COORDINATE.test(s.low[at - 1]) ? commaBefore(s, at, FRONT) : null
}

/** "Ich gehe bevor mich Vater oder Mutter, einer von beiden, sieht": whose verb stands behind another comma. */
export const verbLater: Rule = (s, at) => {
  if (s.clauses.has(at) || !oneOf(s, at, 'dass daß weil obwohl bevor nachdem falls sobald wenn') || opens(s, at) || s.tokens[at].immune) return null
  const comma = s.to[at]
  return textAt(s, comma) === ',' && comma - at > 2 && hasVerb(s, comma, s.tokens.length) ? beforeHead(s, at) : null
}
