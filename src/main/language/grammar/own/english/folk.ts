import type { Finding } from '../../../../../common/records'
import { inDialect, speeches, type Dialect } from '../../../../../common/dialect'
import { set } from './line'

/** The rules of grammar, which a dialect breaks by rules of its own. A word written twice, or for another one, is a slip in any. */
const GRAMMAR = set(`A_AN DID_PAST ENGLISH_ADVERB ENGLISH_AGREEMENT ENGLISH_APOSTROPHE ENGLISH_ARTICLE ENGLISH_BE ENGLISH_COMPANIONS ENGLISH_DEGREE ENGLISH_EXPRESSIONS ENGLISH_FORMS ENGLISH_GERUND ENGLISH_HIS
  ENGLISH_IF ENGLISH_INFINITIVE ENGLISH_IT ENGLISH_LASTING ENGLISH_MAKE ENGLISH_MODAL ENGLISH_MUCH ENGLISH_NO_NO ENGLISH_NUMBER ENGLISH_ORDER ENGLISH_PAST ENGLISH_PERFECT ENGLISH_PLURAL ENGLISH_PRONOUN
  ENGLISH_SECOND_VERB ENGLISH_TWOFOLD ENGLISH_UNCOUNTED ENGLISH_USED_TO ENGLISH_WANT LIE_LAY ONE_OF_THE`)

/** Whether a finding stands in a paragraph as a mistake; `dialect` tells who speaks one in its chapter. */
export function minded(text: string, dialect: Dialect | null = null): (finding: Finding) => boolean {
  let [all, spoken]: [boolean | undefined, ReturnType<typeof speeches> | undefined] = [undefined, undefined]
  return ({ rule, at }) => !GRAMMAR.has(rule)
    || !(all ??= dialect === 'told' || inDialect(text)) && !(dialect === 'said' && (spoken ??= speeches(text))(at))
}
