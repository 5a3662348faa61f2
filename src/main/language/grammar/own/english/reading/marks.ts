import type { Finding } from '../../../../../../common/records'
import type { Line } from './line'

/**
 * Looks at one place of a line. Rules name the words around it one by one, `const before = words[at - 1], verb = words[at]`:
 * taken out of a list they cost more than all that is asked of them, until the engine has made the rules fast.
 */
export type Rule = (line: Line, at: number) => Mark | null | undefined | false

/** What a rule found: the first and last place, the offers and what is wrong. */
export interface Mark {
  from: number
  to: number
  offers: string[]
  says: string
  /** The offers keep their letters even where a capital stands. */
  exact?: boolean
  /** Only who learns English writes this by mistake; others mean it. */
  meant?: boolean
}

export const mark = (from: number, to: number, offers: string | string[], says: string): Mark =>
  ({ from, to, offers: [offers].flat(), says })

/** One word in another form; null where it has that form already. */
export const inForm = ({ words }: Line, at: number, form: string, says: string): Mark | null =>
  form === words[at].low ? null : mark(at, at, form, says)

/** What several rules say. */
export const SIMPLE_PAST = 'What happened at a time that is over stands in the simple past.'
export const REPORTED_PAST = 'What was said in the past stands in the past as well.'
export const STATEMENT_ORDER = 'A question inside a sentence keeps the order of a statement.'

/** A rule that finds what only learners write by mistake. */
export const learned = (rule: Rule): Rule => (line, at) => {
  const found = rule(line, at)
  return found && { ...found, meant: true }
}

export function finding({ words }: Line, rule: string, { from, to, offers, says, exact }: Mark): Finding {
  const first = words[from].token!
  const last = words[to].token!
  const large = /^\p{Lu}/u.test(first.text) && first.text !== 'I' && !exact
  const at = first.at
  return {
    at, length: last.at + last.text.length - at, message: says, rule,
    replacements: [...new Set(offers)].map(offer => large ? offer.charAt(0).toUpperCase() + offer.slice(1) : offer),
  }
}

export interface Named { id: string; rule: Rule }
/** Rules under the ids by which an author waves them away, in the order in which they count. */
export const rules = (...list: [id: string, ...rules: Rule[]][]): Named[] =>
  list.flatMap(([id, ...all]) => all.map(rule => ({ id, rule })))
