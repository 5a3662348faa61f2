import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { HANDS, TELLS, WITH_DATIVE, verbAround } from './actions'
import { SOUTHERN } from './meanings'
import { NAME, is, large, opens, textAt, type Sentence } from './sentence'
import { spelledLike } from './texts'

// "Er hat und besucht": a real word that stands for another one. Which of two fits is told by what good prose taught.

/** Has somebody in the dative: "Ich habe im alles erzählt." */
const GIVEN_TO = new RegExp([HANDS, TELLS, WITH_DATIVE].map(({ source }) => source).join('|'), 'u')

/** The findings for words that are written for others. */
export function lookalikes(s: Sentence, { lookalikes }: Speaker): Finding[] {
  if (!lookalikes || s.old) return []
  return lookalikes.of(s.tokens.slice(1).map(({ text }) => text)).flatMap(({ at, meant }) => {
    const place = at + 1
    const { text, at: start, immune } = s.tokens[place]
    // "mitten in Papas Kaffee": whose it is
    const owned = large(s, place + 1) && /s$/.test(textAt(s, place + 1)) && large(s, place + 2)
    if (immune || standsApart(s, place) || text === 'in' && owned || SOUTHERN.test(textAt(s, place + 1))) return []
    const offer = opens(s, place) ? spelledLike(text, meant) : meant
    return [{ at: start, length: text.length, message: `Ist „${offer}“ gemeint?`, replacements: text === 'im' && /^ih[mn]$/.test(offer) ? verbAround(s, place, GIVEN_TO) ? ['ihm', 'ihn'] : [offer, offer === 'ihm' ? 'ihn' : 'ihm'] : [offer], rule: 'CALVENOR_VERWECHSLUNG' }]
  })
}

/** What is part of something else: "'n", "Zu-Ende", a name */
const standsApart = (s: Sentence, at: number): boolean => /^[-’'/]$/.test(textAt(s, at - 1)) || /^[-’'/]$/.test(textAt(s, at + 1)) || is(s, at, NAME) && at > 1
