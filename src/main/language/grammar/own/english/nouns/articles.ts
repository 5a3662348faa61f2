import { mark, rules, type Rule } from '../reading/marks'
import { is, isEdge, set, type Word } from '../reading/words'

// "a" or "an" follows the sound of the next word, not its first letter.

/** Letters whose name begins with a vowel. */
const SPELT = set('A E F H I L M N O R S X')
/** Said with an h or without one. */
const EITHER = /^(?:hist|hotel|habit|hered|herb|humb|hallu|hyster|harmon|heroi|hibis|homage|herbal|hilar|hypoth|hyp)/
const VOWEL = /^(?:hour|heir|honest|honou?r)/
const CONSONANT = /^(?:uni(?:[^dmns]|di|mod|s[eo])|uni$|unio|use|usu|usa[bg]|util|utop|uto|u$|u-|eu|ewe|ewer|one(?:$|s$|-|r|ness)|once|unanim|ubiq|ukul|uran|urin|usurp|ufo|uk$|ukel|uret|ural|urea|uvu|uter|ura|ute|usb|us$|ouija|ouag|iou$)/
/** The article in front of a word; null where it can be said either way. */
export function sound({ text, low }: Word): 'a' | 'an' | null {
  if (/^\d/.test(text)) return /^(?:8|11(?![\d])|18(?!\d)|11[,.]\d{3}|18[,.]\d{3}|18\d\d$)/.test(text) ? 'an' : 'a'
  if (!/^\p{L}/u.test(text)) return null
  if (/^\p{Lu}(?:$|\p{Lu}+\d*s?$|[-.\d])/u.test(text)) return spelt(text)
  if (EITHER.test(low) || !/[aeiouy]/.test(low)) return null
  if (VOWEL.test(low)) return 'an'
  return /^[aeiouàáâäéèêëíîóôöúüæœ]/.test(low) && !CONSONANT.test(low) ? 'an' : 'a'
}

/** The article of an abbreviation, which may be spelt or read as a word. */
function spelt(text: string): 'a' | 'an' | null {
  const letter = SPELT.has(text[0])
  if (/^\p{Lu}{4,}/u.test(text)) return null
  return text.length === 1 || /^[AEIOU]/.test(text) === letter ? letter ? 'an' : 'a' : null
}

const SKIPPED = set('" “ ‘ \'')
const LATIN = set('la priori posteriori fortiori capella propos cappella deux go')
/** "She ate a apple", "He has an car" */
const article: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at]
  if (!is(word, 'a an') || word.text === 'AN') return
  const quoted = is(words[at + 1], SKIPPED)
  const next = words[quoted ? at + 2 : at + 1]
  if (!quoted && !next.space || is(next, LATIN)) return
  if (before.low === '/' || is(before, "' ’ -") && !word.space) return
  // "If A equals B", "from A to B", "vitamin A is"
  if (word.text === 'A' && !isEdge(before) && !/^[.!?:"“‘'—–(…;*]$|^-+$/.test(before.low)) return
  if (NO_NOUN.has(next.text)) return
  // "Such an one" is how it was written once.
  const right = sound(next)
  if (!right || right === word.low || before.low === 'such' && next.low === 'one') return
  return mark(at, at, right, `In front of a ${right === 'an' ? 'vowel' : 'consonant'} sound the article is “${right}”.`)
}
/** Behind these words "a" is no article, but a letter or a note. */
const NO_NOUN = set('and or is was in on as at are of if to than for but with has had will minor major flat sharp b')

export const ARTICLES = rules(['A_AN', article])
