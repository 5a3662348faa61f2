import type { Finding } from '../../../../common/records'
import { sentences } from '../../sentences'
import type { Laid, Speaker } from '../../types'
import { laid } from '../laying'
import { agreement } from './agreement'
import { joined, numbers, ordered, related } from './clauses'
import { untagged } from './readings'
import { repeated } from './repeated'
import { OPENING } from './texts'

const GERMAN = 'de-DE'

/**
 * The findings of the rules that read the words' readings, sentence by sentence. They know German alone; `speaker` is
 * the running engines of `de-DE`, or null where there are none.
 */
export function tagged(text: string, lang = GERMAN, speaker: Speaker | null): Finding[] {
  if (lang !== GERMAN || !text || !speaker) return []
  return sentences(text, GERMAN).flatMap(sentence => {
    const tokens = laid(sentence, speaker.dict.readings)
    openedAnew(tokens, speaker)
    speaker.clean.apply(tokens)
    return [
      ...repeated(tokens), ...agreement(tokens, text, speaker),
      ...numbers(tokens, speaker.synth), ...ordered(tokens, text), ...related(tokens), ...joined(tokens),
    ]
  })
}

/** A capital behind an opening quotation mark is that of a sentence's first word. */
function openedAnew(tokens: Laid, { dict }: Speaker): void {
  for (const [place, word] of tokens.entries()) {
    if (place < 2 || !untagged(word) || !OPENING.has(tokens[place - 1].text)) continue
    const readings = dict.readings(word.text, true)
    if (readings.length) word.readings = readings
  }
}
