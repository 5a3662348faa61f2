import { tagger } from '../automaton'
import { germanMakes } from './compounds'

/** The automaton of a package's readings, and what its header says of it. */
export interface Readings { tags: Uint8Array; sep?: number; freq: boolean }

/**
 * Whether a language reads a word, which may open a sentence or stand in capitals. Hunspell's lists lack many a word
 * that the grammar of the same package reads ("aufschob", "zurücklaufen"), and no word that is read is a mistake.
 */
export function reader(lang: string, { tags, sep, freq }: Readings): (word: string) => boolean {
  const { lookup, holds } = tagger(tags, sep, freq, lang)
  const tagsOf = (form: string): string[] => holds(form) ? lookup(form).map(({ tag }) => tag ?? '') : []
  // As a request, "tag" means to hold a meeting; more likely it is a noun that lost its capital.
  const isNoun = (form: string): boolean => tagsOf(form).some(tag => /^SUB:(?!ADJ|.*:INF)/.test(tag))
  const isRead = (form: string): boolean => {
    const tags = tagsOf(form)
    return tags.some(tag => /^(?:VER:(?!IMP)|ADV|INJ|KON|PRO|PRP)/.test(tag)) || tags.length > 0 && (/^\p{Lu}/u.test(form) || !isNoun(form.charAt(0).toUpperCase() + form.slice(1)))
  }
  /** Asked of a word with its capital, this tells of the one written small as well. */
  const makes = lang.startsWith('de') ? germanMakes(tagsOf, holds) : () => false
  return word => {
    // "DIe": who holds the shift key too long has made a slip.
    if (/\p{L}\p{Lu}/u.test(word) && /\p{Ll}/u.test(word)) return isRead(word)
    const small = word.toLowerCase()
    const forms = word === small ? [word] : [word, small, ...word.length > 1 && word === word.toUpperCase() ? [word[0] + small.slice(1)] : []]
    // A word written small that a capital alone would make right is a mistake, so only capitals are taken off.
    return forms.some(isRead) || makes(forms[2] ?? word)
  }
}
