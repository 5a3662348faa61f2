import { LIVING } from '../meanings'
import { tagFits } from '../readings'
import {
  ADVERB, ARTICLE, BARE, INFINITIVE, NAME, NOUN, PARTICIPLE, POSSESSIVE, ends, hasVerb, is, large, oneOf, opens, textAt, wordAt, type Sentence,
} from '../sentence'
import { type Tell, type Told } from './tell'

// "größer als", "so groß wie".

const THAN: Told = ['als', 'Nach einer Steigerung steht „als“.']
const MORE = /^ADJ:PRD:KOM/

/** What is compared stands in front of the word, or of its comma. */
const compared = (s: Sentence, at: number): number => textAt(s, at - 1) === ',' ? at - 2 : at - 1

/** "größer", "anders", but not "immer größer" */
function isMore(s: Sentence, place: number, next: number): boolean {
  if (oneOf(s, place, 'anders')) return !oneOf(s, place - 1, 'nicht so')
  const plain = tagFits(s.tokens[place], MORE) && !oneOf(s, place, 'lauter mehr eher weiter leider später früher länger öfter')
  if (plain && !oneOf(s, place - 1, 'immer so genauso ebenso nicht noch')) return true
  // "länger wie ich", but "Er blieb länger, wie er es versprochen hatte."
  return oneOf(s, place, 'länger später früher mehr öfter') && oneOf(s, next, 'ich du er sie wir ihr zwei drei zehn hundert sonst gestern gedacht erwartet')
    && !s.finite.slice(next + 1, s.to[next - 1]).some(Boolean)
}

export const COMPARISONS: Record<string, Tell> = {
  wie(s, at) {
    const next = at + 1
    // "Sie tat, wie ob sie schliefe."
    if (wordAt(s, next) === 'ob' && opens(s, at) && at > 2) return ['als', 'Was nur so scheint, leitet „als ob“ ein.']
    // "Sie konnte schneller reiten wie jeder Mann."
    const faster = is(s, at - 1, INFINITIVE) && tagFits(s.tokens[at - 2], MORE) && !oneOf(s, at - 2, 'lieber eher weiter später früher länger besser lauter')
    if (faster && oneOf(s, next, 'jede jeder jedes alle ich du er wir') && !hasVerb(s, at, s.to[at])) return THAN
    if (opens(s, at) && (textAt(s, at - 1) !== ',' || s.finite.slice(next, s.to[at]).some(Boolean))) return null

    const place = compared(s, at)
    const somebody = oneOf(s, next, 'ich du er sie wir ihr')
    if (is(s, place, NOUN)) {
      // "lieber Äpfel wie Birnen"
      if (wordAt(s, place - 1) === 'lieber' && s.finite[place - 2] && large(s, next) && ends(s, next)) return ['als', 'Nach „lieber“ steht „als“.']
      // "mehr Geld wie ich"
      if (oneOf(s, place - 1, 'mehr weniger') && (somebody || oneOf(s, next, 'früher sonst gestern alle')) && ends(s, next)) return THAN
    }
    // "schneller gelaufen wie ich"
    if (is(s, place, PARTICIPLE) && tagFits(s.tokens[place - 1], MORE) && somebody && ends(s, next)) return THAN
    // "ein größeres Haus wie wir"
    const thing = is(s, place, NOUN) && tagFits(s.tokens[place - 1], /^ADJ:.*:KOM:/) && (somebody || oneOf(s, next, 'mein dein sein unser'))
    if (s.old || !thing && !isMore(s, place, next)) return null
    // "besser wie möglich"
    if (!opens(s, at) && !oneOf(s, next, 'möglich nötig üblich immer folgt gewohnt')) return THAN
    const other = somebody || oneOf(s, next, 'es man früher sonst gestern vorher jeder jemals je heute damals erwartet gedacht geplant andere alle bei in im am auf beim zu mit')
    return other || is(s, next, ARTICLE | POSSESSIVE | NAME) || large(s, next) ? THAN : null
  },

  // "genauso alt als ich"
  als(s, at) {
    const next = at + 1
    const place = compared(s, at)
    if (s.old || /er$/.test(wordAt(s, place)) || hasVerb(s, next + 1, s.to[at])) return null
    if (!is(s, place, BARE | ADVERB) && !oneOf(s, place, 'viel wenig')) return null
    const even = wordAt(s, place - 1)
    // "so alt als Mann": only who is compared tells it from what he is.
    const somebody = oneOf(s, next, 'ich du er sie wir ihr früher gestern') || is(s, next, POSSESSIVE) && LIVING.test(textAt(s, next + 1)) && ends(s, next + 1)
    const asMuch = even === 'genauso' || even === 'so' && oneOf(s, place - 2, 'genau doppelt halb dreimal nicht beinahe fast') && somebody
    return asMuch ? ['wie', 'Was gleich ist, wird mit „wie“ verglichen.'] : null
  },
}
