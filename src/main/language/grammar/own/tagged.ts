import type { Finding } from '../../../../common/records'
import { sentences } from '../../sentences'
import type { Laid, Sentence as Tokens, Speaker } from '../../types'
import { moan } from '../admission'
import { laid } from '../laying'
import { overlaps, unhurried } from '../passages'
import { untagged } from './readings'
import { CLAUSES, WORDS } from './rules'
import { OLD, sentenceOf, type Sentence } from './sentence'
import { subordinates } from './subordinates'
import { OPENING, own } from './texts'
import { reread } from './unread'

const GERMAN = 'de-DE'

const READING = { id: 'clauses' }
/** The longest sentence whose clauses are looked for. */
const REACH = 400

/**
 * The findings of the rules that read the words' readings, sentence by sentence. They know German alone; `speaker` is
 * the running engines of `de-DE`, or null where there are none.
 */
export const tagged = (text: string, lang = GERMAN, speaker: Speaker | null): Finding[] =>
  lang === GERMAN && speaker ? stretches(text).flatMap(reading(text, speaker)) : []

/** The same without holding the windows up meanwhile. */
export const taggedSoon = async (text: string, lang: string, speaker: Speaker | null): Promise<Finding[]> =>
  lang === GERMAN && speaker ? unhurried(stretches(text), reading(text, speaker)) : []

/** The sentences of a text; of one that is too long for its clauses, pieces that are too long for them as well. */
function stretches(text: string): Tokens[] {
  return sentences(text, GERMAN).flatMap(sentence => {
    const count = Math.max(1, Math.floor(sentence.length / REACH))
    const edge = (no: number): number => Math.floor(no * sentence.length / count)
    return Array.from({ length: count }, (_, no) => sentence.slice(edge(no), edge(no + 1)))
  })
}

function reading(text: string, speaker: Speaker): (sentence: Tokens) => Finding[] {
  const told = own(text)
  const before = OLD.test(text)
  return sentence => {
    const tokens = laid(sentence, speaker.dict.readings)
    openedAnew(tokens, speaker)
    const { synth, old } = reread(tokens, speaker)
    const engines = { ...speaker, synth }
    speaker.clean.apply(tokens)
    const found = WORDS.flatMap(find => find(tokens, text, engines))
    if (tokens.length > REACH) return found
    let read: Sentence
    try {
      read = subordinates(sentenceOf(tokens, text, old || before))
    } catch (error) {
      moan(READING, error)
      return found
    }
    for (const rule of CLAUSES) {
      try {
        for (const one of rule.find(read, engines)) {
          if (offersNothingNew(one, text) || [...told, ...found].some(other => overlaps(one.at, one.length, other.at, other.at + other.length))) continue
          found.push(one)
          for (const [place, word] of tokens.entries()) if (overlaps(one.at, one.length, word.at, word.at + word.text.length)) read.mistaken.add(place)
        }
      } catch (error) {
        moan(rule, error)
      }
    }
    return found
  }
}

/** Whether a finding's only correction is what stands there already. */
const offersNothingNew = ({ at, length, replacements }: Finding, text: string): boolean =>
  replacements.length > 0 && replacements.every(offer => offer === text.slice(at, at + length))

/** A capital behind an opening quotation mark is that of a sentence's first word. */
function openedAnew(tokens: Laid, { dict }: Speaker): void {
  for (const [place, word] of tokens.entries()) {
    if (place < 2 || !untagged(word) || !OPENING.has(tokens[place - 1].text)) continue
    const readings = dict.readings(word.text, true)
    if (readings.length) word.readings = readings
  }
}
