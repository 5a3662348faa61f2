import type { Finding } from '../../../common/records'
import type { Doubting } from '../alike'
import type { Laid } from '../types'
import { overlaps } from './passages'
import { upper } from './saying'

/** What the model doubts in good prose, too, as it hardly met it: "It was quiet now", "took the lid off the pot". */
function plain(words: Laid, from: number): boolean {
  const [before, { text }] = [words.slice(Math.max(0, from - 8), from), words[from]]
  return text === 'quiet' || text === 'off' && before.some(({ pos = '' }) => pos.startsWith('VB')) || /^(?:[[\]]|-+|[–—])$/.test(before.at(-1)?.text ?? '')
}

/** The findings of the model that tells words apart which are taken for one another. They touch none of those already `said`. */
export const alike = (doubts: Doubting) => (all: Laid, said: readonly Finding[]): Finding[] => {
  const words = all.slice(1)
  return doubts.of(words.map(({ text }) => text), words.map(({ pos = '' }) => pos)).flatMap(({ from, to, meant }) => {
    const { text, at } = words[from]
    const last = words[to - 1]
    const end = last.at + last.text.length
    // Within a sentence a capital makes a name.
    const large = /^\p{Lu}/u.test(text)
    if (large && from > 0 && !/^["“‘'(]$/.test(words[from - 1].text) || plain(words, from) || words.slice(from, to).some(({ immune }) => immune) || said.some(other => overlaps(at, end - at, other.at, other.at + other.length))) return []
    const offer = meant.replaceAll(' ', '')
    return [{ at, length: end - at, message: `Did you mean “${offer}”?`, replacements: [large ? upper(offer) : offer], rule: 'ENGLISH_SOUNDS' }]
  })
}
