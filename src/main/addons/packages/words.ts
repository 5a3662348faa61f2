import { isRow } from '../../../common/row'

export { pick } from '../../../common/words'

// Every text of an add-on that the program shows is a stranger's. It passes these rules first, whether it stands in a
// manifest or is handed in by running code.

/** Whether a value has the form it must have. */
export type Rule = (value: unknown) => boolean

/** Characters that are not seen and may turn, hide or fake what is. */
export const HIDDEN = /[\p{Cc}\p{Cf}\p{Cs}\p{Co}]/u
const SPOKEN = /[\p{L}\p{N}]/u

/** A line of 1 to `most` characters with something to see in it. */
export const harmless = (value: unknown, most: number): value is string =>
  typeof value === 'string' && value.length <= 2 * most && value.trim() !== '' && !HIDDEN.test(value) && [...value].length <= most

/** A line that says something: it holds a letter or a number. */
export const meaningful = (value: unknown, most: number): value is string => harmless(value, most) && SPOKEN.test(value)
export const meaningfulTitle = (value: unknown): value is string => meaningful(value, 40)

/** Lifts a rule for one text to a text or several, by two-letter language. */
export const said = (rule: Rule): Rule => value => {
  if (!isRow(value)) return rule(value)
  const texts = Object.entries(value)
  return texts.length > 0 && texts.every(([lang, text]) => /^[a-z]{2}$/.test(lang) && typeof text === 'string' && rule(text))
}
