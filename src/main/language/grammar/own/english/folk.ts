import type { Finding } from '../../../../../common/records'
import { inDialect, speeches, type Dialect } from '../../../../../common/dialect'
import { set } from './line'

/** What is a slip in any dialect: a word written twice or for another one, and the signs. The other rules are grammar. */
const SLIPS = set('ENGLISH_CAPITAL ENGLISH_COMMA ENGLISH_REPEATED ENGLISH_SOUNDS ENGLISH_SPACING ENGLISH_SPEECH')
const isGrammar = (rule: string): boolean => rule.startsWith('ENGLISH_') ? !SLIPS.has(rule) : /^(?:A_AN|DID_PAST|LIE_LAY|ONE_OF_THE)$/.test(rule)

/** What is left out in speech: "Nice car", "I lose him in market". */
const CLIPPED = set('ENGLISH_ARTICLE ENGLISH_IT')

/** Whether a finding stands in a paragraph as a mistake; `dialect` tells who speaks one in its chapter. */
export function minded(text: string, dialect: Dialect | null = null): (finding: Finding) => boolean {
  let [folk, spoken]: [boolean | undefined, ReturnType<typeof speeches> | undefined] = [undefined, undefined]
  return ({ rule, at }) => {
    if (!isGrammar(rule)) return true
    if (folk ??= dialect === 'told' || inDialect(text)) return false
    return !(dialect === 'said' || CLIPPED.has(rule)) || !(spoken ??= speeches(text))(at)
  }
}
