import { mark, rules, type Rule } from '../reading/marks'
import { is, isEdge, set, type Word } from '../reading/words'

// "a" or "an" follows the sound of the next word, not its first letter.

/** Letters whose name begins with a vowel. */
const SPELT = set('A E F H I L M N O R S X')
/** Said with an h or without one. */
const EITHER = /^(?:hist|hotel|habit|hered|herb|humb|hallu|hyster|harmon|heroi|hibis|homage|herbal|hilar|hypoth|hyp)/
const VOWEL = /^(?:hour|heir|honest|honou?r)/
const CONSONANT = /^(?:uni(?:[^dmns]|di|mod|s[eo])|uni$|unio|use|usu|usa[bg]|util|utop|uto|u$|u-|eu|ewe|ewer|one(?:$|s$|-|r|ness)|once|unanim|ubiq|ukul|uran|urin|usurp|ufo|uk$|ukel|uret|ural|urea|uvu|uter|ura|ute|usb|us$|ouija|ouag|iou$)/
export function sound({ text, low }: Word): 'a' | 'an' | null {
  if (/^\d/.test(text)) return /^(?:8|11(?![\d])|18(?!\d)|11[,.]\d{3}|18[,.]\d{3}|18\d\d$)/.test(text) ? 'an' : 'a'
  if (!/^\p{L}/u.test(text)) return null
  // An abbreviation may be read as a word.
  if (/^\p{Lu}{2,}\d*s?$|^\p{Lu}[-.\d]/u.test(text) || /^\p{Lu}$/u.test(text)) {
    const letter = SPELT.has(text[0])
    if (text.length > 1 && /^\p{Lu}{4,}/u.test(text)) return null
    return /^[AEIOU]/.test(text) === letter || text.length <= 1 ? letter ? 'an' : 'a' : null
  }
  if (EITHER.test(low) || !/[aeiouy]/.test(low)) return null
  if (VOWEL.test(low)) return 'an'
  return /^[aeiouàáâäéèêëíîóôöúüæœ]/.test(low) && !CONSONANT.test(low) ? 'an' : 'a'
}

const SKIPPED = set('" “ ‘ \'')
const LATIN = set('la priori posteriori fortiori capella propos cappella deux go')
const article: Rule = ({ words }, at) => {
  const [before, word] = [words[at - 1], words[at]]
  if (!is(word, 'a an') || word.text === 'AN') return
  let next = words[at + 1]
  if (is(next, SKIPPED)) next = words[at + 2]
  else if (!next.space) return
  if (is(next, LATIN) || before.low === '/' || is(before, "' ’ -") && !word.space) return
  // "If A equals B", "from A to B", "vitamin A is"
  if (word.text === 'A' && !isEdge(before) && !/^[.!?:"“‘'—–(…;*]$|^-+$/.test(before.low)) return
  const right = sound(next)
  // "Such an one" is how it was written once.
  if (!right || right === word.low) return
  if (before.low === 'such' && next.low === 'one') return
  if (/^(?:and|or|is|was|in|on|as|at|are|of|if|to|than|for|but|with|has|had|will|minor|major|flat|sharp|b)$/.test(next.text)) return
  return mark(at, at, right,
    right === 'an' ? 'In front of a vowel sound the article is “an”.' : 'In front of a consonant sound the article is “a”.')
}

export const ARTICLES = rules(['A_AN', article])
