import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import { NAME, is, opens, textAt, type Sentence } from './sentence'
import { spelledLike } from './texts'

// "Er hat und besucht": a real word that stands for another one. Which of two fits is told by what good prose taught.

/** The findings for words that are written for others. */
export function lookalikes(s: Sentence, { lookalikes }: Speaker): Finding[] {
  if (!lookalikes || s.old) return []
  return lookalikes.of(s.tokens.slice(1).map(({ text }) => text)).flatMap(({ at, meant }) => {
    const place = at + 1
    const { text, at: start, immune } = s.tokens[place]
    if (immune || standsApart(s, place)) return []
    const offer = opens(s, place) ? spelledLike(text, meant) : meant
    return [{ at: start, length: text.length, message: `Ist „${offer}“ gemeint?`, replacements: [offer], rule: 'CALVENOR_VERWECHSLUNG' }]
  })
}

/** What is part of something else: "'n", "Zu-Ende", a name */
const standsApart = (s: Sentence, at: number): boolean => /^[-’'/]$/.test(textAt(s, at - 1)) || /^[-’'/]$/.test(textAt(s, at + 1)) || is(s, at, NAME) && at > 1
