import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import type { Sentence } from './sentence'

/** What a rule found: the first and last place, the offers and what is wrong. */
export interface Mark { from: number; to: number; offers: string[]; says: string }

export const mark = (from: number, to: number, offers: string[], says: string): Mark => ({ from, to, offers, says })

/**
 * Looks at one place of a sentence. Rules name the words around it one by one, `const first = …` and `const last = …` in
 * lines of their own: taken out of a list they cost more than all that is asked of them, until the engine has made them fast.
 */
export type Rule = (s: Sentence, at: number, speaker: Speaker) => Mark | null

/** What the rules find from word to word. Each stands beside the id by which an author waves it away. */
export function lookedFor(rules: readonly [id: string, rule: Rule][], s: Sentence, speaker: Speaker): Finding[] {
  const found: Finding[] = []
  for (let at = 1; at < s.tokens.length; at++) {
    for (const entry of rules) {
      const told = entry[1](s, at, speaker)
      if (!told?.offers.length) continue
      const first = s.tokens[told.from]
      const last = s.tokens[told.to]
      if (first.immune || last.immune) continue
      found.push({ at: first.at, length: last.at + last.text.length - first.at, message: told.says, replacements: told.offers, rule: entry[0] })
    }
  }
  return found
}
