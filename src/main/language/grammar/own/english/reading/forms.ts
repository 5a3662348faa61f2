import type { Line } from './line'
import type { Number } from './subjects'
import { is, may, type Word } from './words'

// The forms that verbs and nouns have, and which one a word is in.

/** A past form that is neither the plain form nor the participle: "went", "ate". */
export const pastOnly = (word: Word): boolean => may(word, 'VBD') && !may(word, 'VB VBN NN JJ') && word.low !== "'d"
/** A form that cannot be the plain one: "goes", "went", "gone". */
export const bent = (word: Word): boolean => may(word, 'VBD VBZ VBN') && !may(word, 'VB')

/** The plain form of a verb. */
export const plainOf = (line: Line, word: Word): string =>
  is(word, 'is was were are am been') ? 'be' : line.form(word, 'VB', pastOnly(word) ? 'VBD' : 'VB')

/** The simple past of a verb. */
export function pastOf(line: Line, verb: Word): string {
  if (verb.low === 'are') return 'were'
  if (is(verb, 'is am')) return 'was'
  return is(verb, 'has have') ? 'had' : line.form(verb, 'VBD')
}

/** The simple past of a participle: "been" → "was". */
export function simpleOf(line: Line, who: Word, participle: Word): string {
  if (participle.low === 'been') return is(who, 'we they you') || who.tag === 'NNS' ? 'were' : 'was'
  return participle.low === 'had' ? 'had' : line.form(participle, 'VBD', 'VBN')
}

/** The present of a plain verb as it goes with a pronoun. */
export function presentOf(line: Line, verb: Word, who: Word): string {
  const one = is(who, 'he she it')
  if (verb.low === 'be') return who.low === 'i' ? 'am' : one ? 'is' : 'are'
  if (!one) return verb.low
  return verb.low === 'have' ? 'has' : line.form(verb, 'VBZ')
}

/** The plural of a noun; nothing where it has none of its own. */
export function manyOf(line: Line, noun: Word): string {
  const form = line.form(noun, 'NNS', 'NN')
  return form === noun.low ? '' : form
}

/** Verbs whose forms a dictionary does not tell apart by who does it. */
export const WITH_ONE: Record<string, string> = { are: 'is', were: 'was', have: 'has', do: 'does', am: 'is' }
export const WITH_MANY: Record<string, string> = { is: 'are', was: 'were', has: 'have', does: 'do', am: 'are' }
const WITH_I: Record<string, string> = { is: 'am', are: 'am', were: 'was', has: 'have', does: 'do' }

/** A verb as it goes with one, many or "I"; null where it does already. */
export function fitting(line: Line, verb: Word, number: Number): string | null {
  const { low } = verb
  if (number === 'one') {
    if (WITH_ONE[low]) return WITH_ONE[low]
    // "She put on the coat, and it fit.": the past looks the same.
    if (low === 'be' || low === 'fit' || low === 'wed' || !may(verb, 'VBP') || may(verb, 'VBD VBZ MD')) return null
    const form = line.form(verb, 'VBZ')
    return form === low ? null : form
  }
  const other = (number === 'I' ? WITH_I : WITH_MANY)[low]
  if (other) return other
  if (!may(verb, 'VBZ') || may(verb, 'VBP') || low.startsWith("'")) return null
  const form = line.form(verb, 'VBP')
  return form === low ? null : form
}
