import type { Finding } from '../../../../../common/records'
import type { Laid, Synthesiser } from '../../../types'
import { moan } from '../../admission'
import { overlaps } from '../../passages'
import { AGREEMENT } from './agreement'
import { ARTICLES } from './articles'
import { BARE } from './bare'
import { COMPANY } from './company'
import { CONFUSED } from './confused'
import { DEGREES } from './degrees'
import { DISTANCE } from './distance'
import { EXPRESSIONS } from './expressions'
import { LEARNERS } from './folk'
import { GAPS } from './gaps'
import { HABITS } from './habits'
import { INFINITIVES } from './infinitives'
import { BOLD } from './learner'
import { FIRST, lineOf } from './line'
import { finding, type Rule } from './marks'
import { NOUNS } from './nouns'
import { LEADS } from './openers'
import { ORDER } from './order'
import { PAUSES } from './pauses'
import { POSITIONS } from './positions'
import { POSSESSIVES } from './possessives'
import { PRONOUNS } from './pronouns'
import { REPEATED } from './repeated'
import { SEVERAL } from './several'
import { SIGNS } from './signs'
import { SLIPS } from './slips'
import { SPLITS } from './splits'
import { TENSES } from './tenses'
import { TIMES } from './times'
import { VERBS } from './verbs'

/** Rules for those who learn English have ids of their own where others have the same. */
const learners = (rules: [string, Rule][]): [string, Rule][] => rules.map(([id, rule]) => [id + LEARNERS, rule])

/** By the id under which an author waves them away. Where two speak of the same words, the earlier one counts. */
const RULES: { id: string; rule: Rule }[] = [
  ...SLIPS, ...SPLITS, ...GAPS, ...TENSES, ...REPEATED, ...POSSESSIVES, ...CONFUSED, ...COMPANY, ...EXPRESSIONS, ...learners(HABITS), ...ORDER, ...learners(INFINITIVES), ...VERBS, ...AGREEMENT, ...DISTANCE, ...PAUSES, ...BARE, ...ARTICLES, ...NOUNS, ...PRONOUNS, ...DEGREES, ...SIGNS,
  ...learners(TIMES), ...POSITIONS, ...learners(SEVERAL), ...LEADS,
].map(([id, rule]) => ({ id, rule }))
/** With what is only looked for where the author still learns English. */
const ALL_RULES = [...RULES, ...learners(BOLD).map(([id, rule]) => ({ id, rule }))]

type EnglishRules = (all: Laid, text: string, said: readonly Finding[], learner: boolean) => Finding[]

/**
 * The rules of English that no pattern can say: they ask what a word is in its sentence, and not only what it can be.
 * The findings touch none of those already `said`; `learner` is whether the author still learns English.
 */
export function english(synth: Synthesiser | null, known: (word: string) => boolean): EnglishRules {
  return (all, text, said, learner) => {
    const line = lineOf(all, text, synth, known)
    const found: Finding[] = []
    const free = ({ at, length }: Finding) => ![...said, ...found].some(other => overlaps(at, length, other.at, other.at + other.length))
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
