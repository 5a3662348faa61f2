import { hasKind, phrase } from '../phrases'
import { PREPOSITION, half, is, oneOf, textAt, type Sentence } from '../sentence'

/** What is wrong where two rules or more say the same. */
export const GIVEN = 'Wem man etwas gibt oder sagt, steht im Dativ.'
export const SECOND = 'Das Subjekt steht schon da: Hier gehört der Akkusativ hin.'
export const inDative = (verb: string): string => `Bei „${verb}“ steht die Person im Dativ.`

const OBJECTS = 'mich dich ihn uns euch sich etwas nichts alles viel das dies was den es einen keinen eins keins ein eine keine wenig mehr'
const SUBJECTS = 'ich du er wir man sie ihr'

/** Whether nothing but the words from one place to another can be what somebody does something to: "Er küsste seinem Bruder." */
export function onlyObject(s: Sentence, first: number, last = first): boolean {
  const [from, to] = half(s, first)
  // "Er sah ihm ähnlich", "der ihm …"
  if (oneOf(s, first + 1, 'ähnlich gleich') || oneOf(s, from, 'der die')) return false
  let subjects = 0
  for (let at = from; at < to; at++) {
    if (at >= first && at <= last) continue
    if (oneOf(s, at, 'als wie') || s.low[at] === 'mehr' && s.low[at + 1] === 'als') break
    if (is(s, at, PREPOSITION) && !s.finite[at]) { at = phrase(s, at + 1)?.noun ?? at + 1; continue }
    // "Ich habe ihm seit Monaten nicht mehr gesehen."
    if (oneOf(s, at, OBJECTS) && !(s.low[at] === 'mehr' && oneOf(s, at - 1, 'nicht nie'))) return false
    if (oneOf(s, at, SUBJECTS)) { subjects++; continue }
    const thing = phrase(s, at)
    if (!thing) continue
    if (at === from && s.finite[thing.noun + 1] && hasKind(thing.kinds, /^NOM/)) subjects++
    else if (hasKind(thing.kinds, /^AKK/)) return false
    at = thing.noun
  }
  return subjects === 1 && !clauseBehind(s, s.to[first])
}

/** "Ich glaube ihm, dass er kommt": what is done to is a clause. */
const clauseBehind = (s: Sentence, mark: number): boolean =>
  textAt(s, mark) === ':' || textAt(s, mark) === ',' && oneOf(s, mark + 1, 'dass ob was wie wo wer warum wann')
