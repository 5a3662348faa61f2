import type { Finding } from '../../../common/records'
import type { Doubting } from '../alike'
import type { Laid } from '../types'
import { overlaps } from './passages'
import { upper } from './saying'

/** Company in which a word is surely meant, whatever the model makes of it. */
const MEANT = /^(?:to (?:here|sea) |(?:the|a) brake |\S+ peace of (?:mind|heart)|to loose the (?:dogs|hounds|arrows?|horses)|\S+ most (?:certainly|definitely|likely) )/i

/** What the model doubts in good prose, too, as it hardly met it. */
function plain(words: Laid, from: number): boolean {
  const { text } = words[from]
  const last = words[from - 1]?.text ?? '', next = words[from + 1]?.text ?? '', after = words[from + 2]?.pos ?? ''
  if (MEANT.test(`${last || '*'} ${text} ${next} ${words[from + 2]?.text ?? ''}`)) return true
  // "It was quiet now"
  if (text === 'quiet') return true
  // "Then A must equal C"
  if (text === 'must' && /^(?:VB|JJ)/.test(words[from + 1]?.pos ?? '')) return true
  // "He had gone, or rather that was what she said", "too tired to eat"
  if (text === 'that' && last === 'rather') return true
  if (text === 'tired' && (/^(?:to|too|so|very|been|was|were|is|are|am)$/.test(last) || /^(?:the|all|of|and)$/.test(next))) return true
  // "It was warmer then in the valley"
  if (text === 'then' && !/^(?:DT|PRP|NN|JJ|CD)/.test(words[from + 1]?.pos ?? '')) return true
  // "In walked my brother", "There hung a smell"
  if (from === 0 && /^(?:in|there)$/i.test(text) && words[1]?.pos === 'VBD') return true
  // "Your not being there hurt"
  if (/^your$/i.test(text) && next === 'not') return true
  // "The people we wait for are women"
  if (text === 'are' && /^(?:IN|TO|RP)/.test(words[from - 1]?.pos ?? '') && words[from - 2]?.pos?.startsWith('VB')) return true
  // "to the small of her back", "He gave this some thought"
  if (text === 'small' && next === 'of') return true
  if (text === 'some' && /^(?:it|this|that|me|him|her|them|us|you)$/.test(last)) return true
  // "Shortly after four the bell rang", "Four a day", "eight, nine, ten, then a stumble"
  if (/^four$/i.test(text) && (from === 0 || /^(?:IN|RB|CD|CC)/.test(words[from - 1]?.pos ?? ''))) return true
  if (text === 'ten' && /^[,.;:]$/.test(next)) return true
  // "a line across his forehead, white above and brown below"
  if (text === 'white' && !/^(?:DT|PRP|NN|JJ|CD)/.test(words[from + 1]?.pos ?? '')) return true
  // "The loose ends were tied": only people tire.
  if (text === 'tied' && !/^(?:so|too|very|i|he|she|we|they)$/i.test(last) && !/^(?:i|he|she|we|they|you)$/i.test(words[from - 2]?.text ?? '')) return true
  // "She fell that winter"
  if (text === 'fell' && next === 'that' && after.startsWith('NN')) return true
  // "Rumble, went the bag", "Off went the light", "They watched the trains go past"
  const before = words[from - 1]?.pos ?? ''
  if (text === 'went' && (last === ',' || /^(?:DT|PRP\$)/.test(words[from + 1]?.pos ?? ''))) return true
  if (text === 'past' && before.startsWith('VB') && !/^ha(?:d|s|ve|ving)$/.test(last)) return true
  // "She'd led since the gun", "Were I a slug", "She came to in a ditch"
  if (text === 'led' && /^(?:had|has|have|['’]d|['’]ve|was|were|been|being)$/.test(last)) return true
  if (text === 'I' && /^(?:were|had|should|am|was|did|do|have|can|could|would|shall|will|may|might|must)$/i.test(last)) return true
  if (text === 'to' && /^c[ao]mes?$/.test(last)) return true
  // "Does your brother know?", "the knight rode"
  if (text === 'know' && words.slice(0, from).some(word => /^(?:do|does|did|to|can|could|will|would|should|must|might|may|let|n['’]t)$/i.test(word.text))) return true
  if (text === 'knight' && /^(?:the|a|his|her|my|that)$/i.test(last) && !/^(?:of|in|through|all|during)$/.test(words[from - 2]?.text ?? '')) return true
  // "“I think your making a fuss,” she said, “was what hurt him.”"
  if (text === 'your' && words.some((word, at) => at > from && /^(?:was|is)$/.test(word.text) && /^["“‘]$/.test(words[at - 1].text))) return true
  // "They form a circle, and the rest wait."
  if (text === 'form' && /^an?$/.test(next) && /^(?:circle|line|ring|queue|group|band|club|team|chain|picture|opinion|pattern|part|plan|habit|friendship)$/.test(words[from + 2]?.text ?? '')) return true
  if (text === 'wait' && /^(?:rest|others|people|men|women)$/.test(last)) return true
  // "People hear greyhound and buy running shoes", "to save wear", "from grey to red"
  if (text === 'buy' && /^(?:and|or|to|not|n['’]t|will|would|can|could|you|we|they|people)$/.test(last)) return true
  if (text === 'red' && /^(?:to|from|in|of)$/.test(last)) return true
  // "They sort of breathe in turns"
  if (/^(?:sort|kind)$/.test(next) || last === 'of' && /^(?:sort|kind)$/.test(words[from - 2]?.text ?? '')) return true
  // "Hear, hear", "by the by", "to and fro", "Weather permitting"
  if (/^hear$/i.test(text) && (next === ',' || last === ',') || text === 'by' && last === 'the' || next === 'and' && after && words[from + 2].text === 'fro' || next === 'permitting') return true
  // "Weight, twice": a word on its own has no neighbours that could tell.
  if (from === 0 && /^[,.;:!?]$/.test(next) && !/^(?:know|buy|here|hear|your)$/i.test(text)) return true
  // "Her and her brother own the bakery"
  if (text === 'own' && next === 'the' && words.slice(Math.max(0, from - 4), from).some(word => word.text === 'and')) return true
  // "by yer own kin", "one shoe, the left with a hole in it"
  if (text === 'own' && /^(?:yer|thy|thine)$/i.test(last)) return true
  if (text === 'the' && /^(?:left|right)$/.test(next) && !/^(?:DT|PRP)/.test(after)) return true
  // "took the lid off the pot"
  if (text === 'off' && words.slice(Math.max(0, from - 8), from).some(({ pos = '' }) => pos.startsWith('VB'))) return true
  return /^(?:[[\]]|-+|[–—])$/.test(last)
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
