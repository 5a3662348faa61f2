// The words that only a large dictionary knows: "gunroom", "shovelling", the towns and families of Britain and America. They
// are right wherever they stand, but nobody means them by a slip, so they are never offered and the grammar reads nothing in them.
import { lexicon } from './lexicon.mjs'

/** By the lists that are taken, how many of the commonest words a word of them must not be a slip of. */
const TAKEN = [
  [/^(?:british|british_z|american)-words\.(?:[1-6]\d|70)$/, 0],
  [/^(?:english|(?:british_)?variant_[12])-words\.(?:[1-6]\d|70)$/, 3000],
  [/^(?:english|british|british_z|american|(?:british_)?variant_1)-words\.80$/, 25_000],
  [/^(?:english|british|american)-(?:upper|proper-names)\.(?:[1-6]\d|70|80)$/, 3000],
]

/** What is left of a word where one letter is left out, and the word itself: two that share one are a slip apart. */
const trunks = word => [word, ...Array.from(word, (_, at) => word.slice(0, at) + word.slice(at + 1))]

const family = name => /(?:s|x|z|ch|sh)$/.test(name) ? `${name}es` : `${name}s`

/**
 * The automaton of these words. `lists` holds Debian's SCOWL by the file's name, `names` more names, `often` the commonest
 * words in their order, `slips` what is no word although a list has it; `words` are the lexicon's, which need not be told again.
 */
export function wider(lists, names, often, slips, words) {
  const all = lexicon('+')
  // Names are written small in the list of the commonest words, and no slip is one of a name.
  const common = often.filter(words.has)
  /** What stands in the lexicon with its capital alone lacks it where it is written small. */
  const isKnown = word => words.has(word) || words.has(word[0].toUpperCase() + word.slice(1))
  const take = word => { if (!isKnown(word) && !slips.has(word)) all.add(word, word, 'X', true) }
  for (const [form, most] of TAKEN) {
    const near = new Set(common.slice(0, most).flatMap(trunks))
    const isFar = word => !trunks(word.toLowerCase()).some(trunk => near.has(trunk))
    for (const [name, text] of lists) {
      if (!form.test(name)) continue
      for (const word of text.split('\n')) {
        if (!/^\p{L}{3,}$/u.test(word) || !isFar(word)) continue
        take(word)
        if (/^\p{Lu}\p{Ll}+$/u.test(word) && isFar(family(word))) take(family(word))
      }
    }
  }
  for (const name of names) take(family(name))
  // "Nothin’ doin’": the sign behind a word is no part of it. "Imagin" lacks another letter.
  const short = new Set(common.slice(0, 3000).filter(word => !word.endsWith('ing')).flatMap(trunks))
  for (const word of words.all()) if (/^\p{Ll}*[aeiouy]\p{Ll}*ing$/u.test(word) && !short.has(word.slice(0, -1))) take(word.slice(0, -1))
  return all.tags()
}
