import type { Line } from './line'
import type { Number } from './subjects'
import { is, may, type Word } from './words'

// The forms of verbs and nouns.

export const manyOf = (line: Line, word: Word): string => {
  const form = line.form(word, 'NNS', 'NN')
  return form === word.low ? '' : form
}

export const WITH_ONE: Record<string, string> = { are: 'is', were: 'was', have: 'has', do: 'does', am: 'is' }
export const WITH_MANY: Record<string, string> = { is: 'are', was: 'were', has: 'have', does: 'do', am: 'are' }
/** A past form that is neither the plain form nor the participle: "went", "ate". */
export const pastOnly = (word: Word): boolean => may(word, 'VBD') && !may(word, 'VB VBN NN JJ') && word.low !== "'d"

/** A form that cannot be the plain one. */
export const bent = (word: Word): boolean => may(word, 'VBD VBZ VBN') && !may(word, 'VB')

export const plainOf = (line: Line, word: Word): string => is(word, 'is was were are am been')
  ? 'be'
  : line.form(word, 'VB', pastOnly(word) ? 'VBD' : 'VB')

const WITH_I: Record<string, string> = { is: 'am', are: 'am', were: 'was', has: 'have', does: 'do' }
/** A verb that goes with the number, or null where this one does. */
export function fitting(line: Line, verb: Word, number: Number): string | null {
  const { low } = verb
  if (number === 'one') {
    if (WITH_ONE[low]) return WITH_ONE[low]
    if (low === 'be' || !may(verb, 'VBP') || may(verb, 'VBD VBZ MD')) return null
    const form = line.form(verb, 'VBZ')
    return form === low ? null : form
  }
  const table = number === 'I' ? WITH_I : WITH_MANY
  if (table[low]) return table[low]
  if (!may(verb, 'VBZ') || low.startsWith("'")) return null
  const form = line.form(verb, 'VBP')
  return form === low || may(verb, 'VBP') ? null : form
}
