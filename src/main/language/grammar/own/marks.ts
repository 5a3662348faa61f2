import type { Finding } from '../../../../common/records'
import type { Speaker } from '../../types'
import type { Sentence } from './sentence'

/** What a rule found: the first and last place, the offers and what is wrong. */
export interface Mark {
  from: number
  to: number
  offers: string[]
  says: string
  /** Where a comma is meant and not the word beside it; of one that is missing in front the blank is marked along. */
  comma?: 'missing' | 'needless'
}

export const mark = (from: number, to: number, offers: string[], says: string): Mark => ({ from, to, offers, says })

/** A comma that is missing in front of a word. */
export function commaBefore(s: Sentence, at: number, says: string, word?: string): Mark {
  const { at: start, text } = s.tokens[at]
  return { ...mark(at, at, [`, ${word ?? s.text.slice(start, start + text.length)}`], says), comma: 'missing' }
}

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
      if (!told.comma && (first.immune || last.immune)) continue
      const start = told.comma === 'missing' && /[ \u00A0]/.test(s.text[first.at - 1] ?? '') ? first.at - 1 : first.at
      found.push({ at: start, length: last.at + last.text.length - start, message: told.says, replacements: told.offers, rule: entry[0] })
    }
  }
  return found
}

/** The same, one rule after the other: where two mean one word, the earlier rule counts, wherever it stands when it sees it. */
export const inTurn = (id: string, rules: readonly Rule[], s: Sentence, speaker: Speaker): Finding[] =>
  rules.flatMap(rule => lookedFor([[id, rule]], s, speaker))

/** Several rules as one: at each place the first that finds something speaks. */
export const firstOf = (...rules: readonly Rule[]): Rule => (s, at, speaker) => {
  for (const rule of rules) {
    const told = rule(s, at, speaker)
    if (told) return told
  }
  return null
}
