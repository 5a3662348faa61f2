import { mark, type Rule } from '../marks'
import { COORDINATE, INFINITIVE, PARTICIPLE, SURE, hasLemma, is, oneOf, opens, small, someOf, textAt, type Sentence } from '../sentence'

// A word that was written again further on, as happens where a sentence is turned round: "Gestern habe ich habe gezählt."

/** The place of the same word in front, with nothing between that parts two clauses; 0 for none. */
function saidBefore(s: Sentence, at: number): number {
  for (let place = at - 1; place >= s.from[at]; place--) {
    if (COORDINATE.test(s.low[place]) || s.clauses.has(place) || oneOf(s, place, 'aber denn doch als wie bis dass wenn weil ob')) return 0
    if (s.low[place] === s.low[at]) return place
  }
  return 0
}

const twice = (s: Sentence, first: number, at: number) => {
  // Marked along with the word beside it, so that no blank is left twice.
  const last = at + 1 < s.to[at] ? at + 1 : at
  return last > at ? mark(at, last, [textAt(s, last)], `„${textAt(s, at)}“ steht in diesem Satz schon einmal.`) : mark(at - 1, at, [textAt(s, at - 1)], `„${textAt(s, first)}“ steht in diesem Satz schon einmal.`)
}

/** "Gestern habe ich habe gezählt.", "Ich habe dir geschrieben habe." */
export const verbAgain: Rule = (s, at) => {
  if (s.finite[at] !== SURE || !small(s, at) || is(s, at, INFINITIVE | PARTICIPLE) && !hasLemma(s.tokens[at], /^(?:haben|sein|werden)$/)) return null
  const first = saidBefore(s, at)
  // "Was war war.", "Wer kommt kommt."
  if (first < 1 || at - first < 2 || s.finite[first] !== SURE || s.clauses.size && [...s.clauses.keys()].some(head => head >= s.from[at] && head < at)) return null
  // "from time to time"
  if (someOf(s, s.from[at], s.to[at], 'the to of that')) return null
  return oneOf(s, s.from[at], 'wer was wo wie wen wem') ? null : twice(s, first, at)
}

/** "Du musst du mir glauben." */
export const subjectAgain: Rule = (s, at) => {
  if (!oneOf(s, at, 'ich du er wir man') || textAt(s, at) !== s.low[at]) return null
  const first = saidBefore(s, at)
  const verb = first + 1
  if (first < 1 || !opens(s, first) || at !== first + 2 || s.finite[verb] !== SURE || at + 1 >= s.to[at] || s.finite[at + 1] === SURE) return null
  return someOf(s, at + 1, s.to[at], 'ich du er wir man') ? null : twice(s, first, at)
}
