import type { Finding } from '../../../../../common/records'
import type { Forms } from '../../../forms'
import type { Laid, Synthesiser } from '../../../types'
import { moan } from '../../admission'
import { overlaps } from '../../passages'
import { LEARNERS } from './folk'
import { FIRST, lineOf } from './reading/line'
import { finding } from './reading/marks'
import { BEGINNERS, RULES } from './rules'

type EnglishRules = (all: Laid, text: string, said: readonly Finding[], learner: boolean) => Finding[]

const ALL_RULES = [...RULES, ...BEGINNERS]

/**
 * The rules of English that no pattern can say: they ask what a word is in its sentence, and not only what it can be.
 * The findings touch none of those already `said`; `learner` is whether the author still learns English.
 */
export function english(synth: Synthesiser | null, known: (word: string) => boolean, forms: Forms | null = null): EnglishRules {
  return (all, text, said, learner) => {
    const line = lineOf(all, text, synth, known, forms)
    const found: Finding[] = []
    const free = ({ at, length }: Finding) =>
      ![...said, ...found].some(other => overlaps(at, length, other.at, other.at + other.length))
    for (const entry of learner ? ALL_RULES : RULES) {
      try {
        for (let at = FIRST; at < line.words.length - FIRST; at++) {
          const marked = entry.rule(line, at)
          if (!marked) continue
          const one = finding(line, marked.meant ? entry.id + LEARNERS : entry.id, marked)
          if (free(one) && one.replacements[0] !== text.slice(one.at, one.at + one.length)) found.push(one)
        }
      } catch (error) {
        moan(entry, error)
      }
    }
    return found
  }
}
