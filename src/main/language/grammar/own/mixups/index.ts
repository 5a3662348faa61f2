import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { lookedFor, mark, type Rule } from '../marks'
import {
  ADVERB, ARTICLE, BARE, DECLINED, INFINITIVE, NOUN, PARTICIPLE, POSSESSIVE, PREPOSITION, SURE, WITH_ZU, ends, half, hasLemma, is, large, oneOf, small, someOf, textAt, wordAt, type Sentence,
} from '../sentence'
import { capitalised } from '../texts'
import { COMPARISONS } from './comparisons'
import { NOUNS } from './nouns'
import { PRONOUNS } from './pronouns'
import { verbBeside, type Tell } from './tell'
import { VERBS } from './verbs'

export { MEASURE, several } from './several'

// Words that sound alike or nearly so, told by what their clause lacks or has too much of. Each word has one question of its
// own: what is meant instead of it, if anything.

const OTHERS: Record<string, Tell> = {
  // "in keinster Weise"
  keinster: (s, at) => wordAt(s, at + 1) === 'weise' ? ['keiner', 'Weniger als keine gibt es nicht: „in keiner Weise“.'] : null,

  // "Er blieb viel zulange."
  zulange: (s, at) => verbBeside(s, at) && oneOf(s, at - 1, 'schon viel nicht so hat habe hatte dauerte dauert wartete blieb') ? ['zu lange', 'Das schreibt man getrennt: „zu lange“.'] : null,

  // "In der Scheibe spiegelte sich ihr Gesicht wieder."
  wieder(s, at) {
    const from = s.from[at]
    const verb = s.tokens.findIndex((word, place) => place >= from && place < at && s.finite[place] === SURE && /^spiegel(?:n|t|te|ten)$/.test(word.text))
    if (verb < 1 || at - verb < 3 || !ends(s, at) || !someOf(s, verb, at, 'sich')) return null
    // "wieder und wieder"
    if (s.low[at - 1] === 'und' || someOf(s, from, at, 'wieder')) return null
    return is(s, from, PREPOSITION | NOUN | ARTICLE | POSSESSIVE) ? ['wider', 'Was zurückgeworfen wird, spiegelt sich „wider“, mit i.'] : null
  },

  // "Er kam wider."
  wider(s, at) {
    const next = at + 1
    const again = small(s, next) && is(s, next, PARTICIPLE | INFINITIVE | ADVERB | PREPOSITION | WITH_ZU | BARE) && !is(s, next, ARTICLE | DECLINED)
    if (!ends(s, at) && !again && wordAt(s, next) !== 'nach') return null
    // "für und wider", "Das spiegelt wider …"
    if (/^(?:und|für|oder|spiegel\w*|hall\w*)$/.test(wordAt(s, at - 1))) return null
    const against = s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /spiegeln|hallen|sprechen|klingen|legen|fahren|setzen|stehen/))
    return against ? null : ['wieder', 'Im Sinn von „noch einmal“ schreibt man „wieder“ mit ie.']
  },

  // "weder Fisch oder Fleisch"
  oder: (s, at) => someOf(s, s.from[at], at, 'weder') && !s.low.includes('noch') ? ['noch', 'Auf „weder“ folgt „noch“.'] : null,
}

const TELLS: Record<string, Tell> = { ...VERBS, ...NOUNS, ...PRONOUNS, ...COMPARISONS, ...OTHERS }

/** Mistakes that the rules of the package know in other shapes too, under one name with them. */
const SHARED: Record<string, string> = {
  seid: 'SEID_SEIT', seit: 'SEID_SEIT', wen: 'WENN_WEN', wenn: 'WENN_WEN', viel: 'FIEL_VIEL', fiel: 'FIEL_VIEL', wider: 'WIEDER_WIDER', weist: 'WEISS_WEIS', wie: 'KOMPARATIV_WIE', als: 'KOMPARATIV_WIE',
}

/** "auf's Ganze": right in old books, and today one word. */
const joinedArticle: Rule = (s, at) => {
  const last = at + 2
  if (s.old || !oneOf(s, at, 'auf für in an durch um über unter vor hinter') || !/^['’‘]$/.test(textAt(s, at + 1)) || textAt(s, last) !== 's') return null
  if (s.tokens[at + 1].space || s.tokens[last].space || !/^\p{L}/u.test(textAt(s, last + 1))) return null
  return mark(at, last, [`${s.tokens[at].text}s`], 'Verschmolzene Artikel stehen ohne Apostroph.')
}

function mixedUp(s: Sentence, at: number): Finding[] {
  const word = s.low[at]
  const next = s.tokens[at + 1]
  const { text, at: place, immune } = s.tokens[at]
  if (immune || !Object.hasOwn(TELLS, word) || /^['’‘-]$/.test(next?.text ?? '') && !next.space) return []
  const told = TELLS[word](s, at)
  if (!told || told[0] === text) return []
  const right = at === 1 && large(s, at) ? capitalised(told[0]) : told[0]
  return [{ at: place, length: text.length, message: told[1], replacements: [right], rule: SHARED[word] ?? 'CALVENOR_VERWECHSELT' }]
}

export const mixups = (s: Sentence, speaker: Speaker): Finding[] =>
  [...lookedFor([['CALVENOR_APOSTROPH', joinedArticle]], s, speaker), ...s.tokens.flatMap((_, at) => at ? mixedUp(s, at) : [])]
