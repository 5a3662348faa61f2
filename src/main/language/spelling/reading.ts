import { tagger } from '../automaton'
import { germanMakes } from './compounds'

/** The automata of a package's words, and what its header says of them. */
export interface Readings {
  tags: Uint8Array
  /** The words that only a large dictionary knows, of which nothing is told. */
  known?: Uint8Array
  sep?: number
  freq: boolean
}

/**
 * What a language tells of a word, which may open a sentence or stand in capitals. Hunspell's lists lack many a word that the
 * grammar of the same package knows ("aufschob", "zurücklaufen"), and none of these is a mistake.
 */
export interface Reader {
  /** Whether it has the word. */
  reads(word: string): boolean
  /** Whether it makes the word out of those it has, which takes longer to tell. */
  makes(word: string): boolean
}

export function reader(lang: string, readings: Readings): Reader {
  const dictionary = tagger(readings.tags, readings.sep, readings.freq, lang)
  const { tags } = dictionary
  const more = readings.known && tagger(readings.known, readings.sep)
  // As a request, "tag" means to hold a meeting; more likely it is a noun that lost its capital.
  const isNoun = (form: string): boolean => tags(form).some(tag => /^SUB:(?!ADJ|.*:INF)/.test(tag))
  const isRead = (form: string): boolean => {
    const own = tags(form)
    return !own.length ? more?.holds(form) === true : (own.some(tag => /^(?:VER:(?!IMP)|ADV|INJ|KON|PRO|PRP)/.test(tag)) || /^\p{Lu}/u.test(form) || !isNoun(form.charAt(0).toUpperCase() + form.slice(1)))
  }
  /** Asked of a word with its capital, this tells of the one written small as well. */
  const made = lang.startsWith('de') ? germanMakes(dictionary) : () => false
  /** A word as it stands within a sentence, though it may be in capitals; null for "DIe", where the shift key was held too long. */
  const plain = (word: string, small: string): string | null => {
    if (word.slice(1) === small.slice(1)) return word
    if (/\p{L}\p{Lu}/u.test(word) && /\p{Ll}/u.test(word)) return null
    return word === word.toUpperCase() ? word[0] + small.slice(1) : word
  }
  return {
    reads(word) {
      if (isRead(word)) return true
      // A word written small that a capital alone would make right is a mistake, so only capitals are taken off.
      const small = word.toLowerCase()
      const noun = word === small ? null : plain(word, small)
      return noun !== null && (isRead(small) || noun !== word && isRead(noun))
    },
    makes(word) {
      const noun = plain(word, word.toLowerCase())
      return noun !== null && made(noun)
    },
  }
}
