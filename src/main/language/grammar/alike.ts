import type { Finding } from '../../../common/records'
import type { Doubting } from '../alike'
import type { Laid } from '../types'
import { overlaps } from './passages'
import { upper } from './saying'

/**
 * How likely a word may be at its place and still be doubted for another: "its>it's" is an "its" that should be an "it's".
 * The model's own limits are stricter; in good novels nothing falls below these.
 */
export const BOLDER: ReadonlyMap<string, number> = new Map(`
  0.02 its>it's there>they're whose>who's too>to too>two lose>loose past>passed passed>past effects>affects advice>advise where>we're were>we're whether>weather threw>through through>though through>thorough though>through thought>threw new>knew breath>breathe choose>chose chose>choose lead>led led>lead let's>lets which>witch week>weak weak>week whole>hole break>brake wonder>wander feel>fell lost>loss some>same thing>think tried>tired very>vary wait>weight weight>wait waste>waist way>weigh want>wont being>been made>mad sent>scent one>won won>one allowed>aloud board>bored course>coarse heard>herd higher>hire meet>meat meat>meet scene>seen seen>scene vain>vein really>real does>dose hoping>hopping might>mite two>too affects>effects advise>advice quite>quiet accept>except though>thought thorough>through thorough>though thorough>thought hear>here breathe>breath hole>whole right>write life>live tired>tried wood>would would>wood letter>later
  0.01 here>hear from>form peace>piece loss>lost effect>affect except>accept thought>through know>no know>now by>buy has>as piece>peace fell>feel vary>very these>this note>not do>make dose>does on>own
  0.006 your>you're loose>lose think>thing their>they're they're>their who's>whose than>then through>thought thought>though are>or our>are with>which write>right been>being mad>made well>good set>sit it>is make>do later>letter own>on many>any
  0.003 you're>your your>you there>their then>than then>them than>that two>to were>where now>know buy>by lets>let's or>are much>many my>me one>on sit>set he>the
`.trim().split('\n').flatMap(row => {
  const [limit, ...pairs] = row.trim().split(' ')
  return pairs.map(pair => [pair.replaceAll("'", " '"), Number(limit)] as const)
}))

/** What the model doubts in good prose, too, as it hardly met it. */
function plain(words: Laid, from: number): boolean {
  const { text } = words[from]
  const last = words[from - 1]?.text ?? '', next = words[from + 1]?.text ?? '', after = words[from + 2]?.pos ?? ''
  // "It was quiet now"
  if (text === 'quiet') return true
  // "He had gone, or rather that was what she said", "too tired to eat"
  if (text === 'that' && last === 'rather') return true
  if (text === 'tired' && /^(?:to|too|so|very)$/.test(last)) return true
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
    const large = /^\p{Lu}/u.test(text)
    if (large && from > 0 && !/^["“‘'(]$/.test(words[from - 1].text) || plain(words, from) || words.slice(from, to).some(({ immune }) => immune) || said.some(other => overlaps(at, end - at, other.at, other.at + other.length))) return []
    const offer = meant.replaceAll(' ', '')
    return [{ at, length: end - at, message: `Did you mean “${offer}”?`, replacements: [large ? upper(offer) : offer], rule: 'ENGLISH_SOUNDS' }]
  })
}
