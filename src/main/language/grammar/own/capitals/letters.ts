import { DECLINED, NAME, NOMINAL, NOUN, NUMBER, PERSON, PREPOSITION, PRONOUN, ADVERB, ARTICLE, FINITE, POSSESSIVE, UNKNOWN, is, isMark, large, textAt, type Sentence } from '../sentence'

// What the rules of capital letters ask of a word.

export const MODAL = /^(?:können|müssen|dürfen|sollen|wollen|mögen|werden)$/

/** Whether a word has small letters alone. */
export const allSmall = (s: Sentence, at: number): boolean => /^\p{Ll}+$/u.test(textAt(s, at))

/** Whether a noun or an adjective to one stands at a place: then the word in front belongs to it. */
export function leadsToNoun(s: Sentence, at: number): boolean {
  if (at >= s.tokens.length || isMark(s.tokens[at])) return false
  if (large(s, at) && is(s, at, NOUN | NOMINAL | NAME | UNKNOWN) && !is(s, at, PERSON)) return true
  return allSmall(s, at) && is(s, at, DECLINED | NUMBER) && !is(s, at, ADVERB | PREPOSITION | FINITE | PRONOUN | ARTICLE | POSSESSIVE)
}
