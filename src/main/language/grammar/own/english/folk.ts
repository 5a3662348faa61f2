import type { Finding } from '../../../../../common/records'
import { inDialect, speeches, type Dialect } from '../../../../../common/dialect'
import { set } from './reading/words'

/** What is a slip in any dialect: a word written twice or for another one, and the signs. The other rules are grammar. */
const SLIPS = set('ENGLISH_ASKED ENGLISH_CAPITAL ENGLISH_COMMA ENGLISH_REPEATED ENGLISH_SOUNDS ENGLISH_SPACING ENGLISH_SPEECH')
const isGrammar = (rule: string): boolean => rule.startsWith('ENGLISH_')
  ? !SLIPS.has(rule)
  : /^(?:A_AN|DID_PAST|LIE_LAY|ONE_OF_THE)$/.test(rule)

/** What is left out in speech: "Nice car", "I lose him in market". */
const CLIPPED = set('ENGLISH_ARTICLE ENGLISH_IT')

export const LEARNERS = '_LEARNERS'
/** What only those stumble over who learn English: who is at home in it means a sentence that looks so. */
const FOREIGN = set(`
  ENGLISH_ADVERB ENGLISH_ARTICLE ENGLISH_COMMA ENGLISH_COMPANIONS ENGLISH_DEGREE ENGLISH_FORMS ENGLISH_GERUND ENGLISH_IF
  ENGLISH_IT ENGLISH_LASTING ENGLISH_MAKE ENGLISH_MUCH ENGLISH_NO_NO ENGLISH_ORDER ENGLISH_PLURAL ENGLISH_QUESTION
  ENGLISH_SECOND_VERB ENGLISH_TWICE ENGLISH_TWOFOLD ENGLISH_UNCOUNTED ENGLISH_WANT`)
const isForeign = (rule: string): boolean => rule.endsWith(LEARNERS) || FOREIGN.has(rule)

/** What slips into direct speech as well, whoever speaks there: people talk as they like, but nobody hears a letter. */
const WRITTEN = set('ENGLISH_HAVE ENGLISH_TYPED')

/** Words that a dialect has in other places: "me own mother", "them mules". */
const SMALL = set(`
  a an and are as be by come do done give he her him his in is it me no of off on one our that the them they to us was we were
  what with you your`)

/** Whether a finding stands in a paragraph as a mistake; `told` is who speaks one in its chapter. */
export function minded(text: string, told: Dialect | null = null): (finding: Finding) => boolean {
  const dialect = told === 'german' || told === 'learner' ? null : told
  let [folk, spoken]: [boolean | undefined, ReturnType<typeof speeches> | undefined] = [undefined, undefined]
  return ({ rule, at, length }) => {
    if (dialect && isForeign(rule)) return false
    if (WRITTEN.has(rule)) {
      return !SMALL.has(text.slice(at, at + length).toLowerCase()) || !(folk ??= dialect === 'told' || inDialect(text))
    }
    if (!isGrammar(rule) && !(rule === 'ENGLISH_SOUNDS' && SMALL.has(text.slice(at, at + length).toLowerCase()))) return true
    if (folk ??= dialect === 'told' || inDialect(text)) return false
    return !(dialect === 'said' || CLIPPED.has(rule)) || !(spoken ??= speeches(text))(at)
  }
}
