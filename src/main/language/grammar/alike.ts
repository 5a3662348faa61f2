import type { Finding } from '../../../common/records'
import type { Doubting } from '../alike'
import type { Laid } from '../types'
import { overlaps } from './passages'
import { upper } from './saying'

/** What the model doubts in good prose, too, as it hardly met it. */
function plain(words: Laid, from: number): boolean {
  const { text } = words[from]
  const last = words[from - 1]?.text ?? '', next = words[from + 1]?.text ?? ''
  // "They sort of breathe in turns", "the small of her back"
  if (last === 'of' && /^(?:sort|kind)$/.test(words[from - 2]?.text ?? '') || text === 'small' && next === 'of') return true
  // "It was warmer then in the valley"
  if (text === 'then' && !/^(?:DT|PRP|NN|JJ|CD)/.test(words[from + 1]?.pos ?? '')) return true
  // "She fell that winter"
  if (text === 'fell' && next === 'that' && words[from + 2]?.pos?.startsWith('NN')) return true
  // "Weight, twice": a word on its own has no neighbours that could tell.
  return from === 0 && /^[,.;:!?]$/.test(next) || /^(?:[[\]]|-+|[–—])$/.test(last)
}

/** The findings of the model that tells words apart which are taken for one another. They touch none of those already `said`. */
export const alike = (doubts: Doubting) => (all: Laid, said: readonly Finding[]): Finding[] => {
  const words = all.slice(1)
  return doubts.of(words.map(({ text }) => text), words.map(({ pos = '' }) => pos)).flatMap(({ from, to, meant }) => {
    const { text, at } = words[from]
    const last = words[to - 1]
    const end = last.at + last.text.length
    // Within a sentence a capital makes a name.
    const large = /^\p{Lu}/u.test(text) && text !== 'I'
    if (large && from > 0 && !/^["“‘'(]$/.test(words[from - 1].text) || plain(words, from) || words.slice(from, to).some(({ immune }) => immune) || said.some(other => overlaps(at, end - at, other.at, other.at + other.length))) return []
    const offer = meant === 'i' ? 'I' : meant.replaceAll(' ', '')
    return [{ at, length: end - at, message: `Did you mean “${offer}”?`, replacements: [large || from === 0 ? upper(offer) : offer], rule: 'ENGLISH_SOUNDS' }]
  })
}
