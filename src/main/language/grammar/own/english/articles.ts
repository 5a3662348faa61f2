/*
 * Decides between “a” and “an” and notices where an article is missing. Each rule looks at the
 * tagged words around one position, returns nothing as soon as something speaks against a mistake,
 * and otherwise returns a mark with the replacement. Both rely on sound, which reads the following
 * word and gives null when its pronunciation is open. The rule for a wrong article then stays
 * silent, while the one for a missing article falls back to “a”.
 */
import { FIRST } from './line'
import { mark, type Rule } from './marks'
import { COUNTED } from './usual'
import { ends, is, isEdge, isNoun, isSmall, isVerb, set, tagged, type Word } from './words'

// "a" or "an" follows the sound of the next word, not its first letter.

const CONSONANT = /^(?:uni(?:[^dmns]|di|mod|s[eo])|uni$|unio|use|usu|usa[bg]|util|utop|uto|u$|u-|eu|ewe|ewer|one(?:$|s$|-|r|ness)|once|unanim|ubiq|ukul|uran|urin|usurp|ufo|uk$|ukel|uret|ural|urea|uvu|uter|ura|ute|usb|us$|ouija|ouag|iou$)/
const VOWEL = /^(?:hour|heir|honest|honou?r)/
/** Said with an h or without one. */
const EITHER = /^(?:hist|hotel|habit|hered|herb|humb|hallu|hyster|harmon|heroi|hibis|homage|herbal|hilar|hypoth|hyp)/
/** Letters whose name begins with a vowel. */
const SPELT = set('A E F H I L M N O R S X')

/**
 * The tests run from the special to the general, and their order matters: “hour” has to be caught
 * before the last line, where its first letter would give “a”.
 */
export function sound({ text, low }: Word): 'a' | 'an' | null {
  // Figures go by how they are spoken: “8”, “80” and “11” take “an”, and so does “1850”, but “110”
  // takes “a” because another digit follows the 11.
  if (/^\d/.test(text)) return /^(?:8|11(?![\d])|18(?!\d)|11[,.]\d{3}|18[,.]\d{3}|18\d\d$)/.test(text) ? 'an' : 'a'
  if (!/^\p{L}/u.test(text)) return null
  // An abbreviation may be read as a word.
  if (/^\p{Lu}{2,}\d*s?$|^\p{Lu}[-.\d]/u.test(text) || /^\p{Lu}$/u.test(text)) {
    const letter = SPELT.has(text[0])
    if (text.length > 1 && /^\p{Lu}{4,}/u.test(text)) return null
    // Two or three capitals get an answer when spelling them out and reading them as a word agree:
    // “BBC” gives “a”, “IBM” gives “an”, but “FBI” gives null. A single letter goes by its name,
    // so “F” gives “an” and “U” gives “a”.
    return /^[AEIOU]/.test(text) === letter || text.length <= 1 ? letter ? 'an' : 'a' : null
  }
  if (EITHER.test(low) || !/[aeiouy]/.test(low)) return null
  if (VOWEL.test(low)) return 'an'
  // “University” begins with a vowel letter but matches the consonant pattern and gives “a”;
  // “unimportant” does not match, as m is excluded after “uni”, and gives “an”.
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
  // Before these words “a” may well be a letter or a musical key, as in “a and b” or “a flat”.
  if (/^(?:and|or|is|was|in|on|as|at|are|of|if|to|than|for|but|with|has|had|will|minor|major|flat|sharp|b)$/.test(next.text)) return
  return mark(at, at, right, right === 'an' ? 'In front of a vowel sound the article is “an”.' : 'In front of a consonant sound the article is “a”.')
}

const HAVING = set(`
  have has had buy bought need needs needed want wants wanted saw see found find wear wore wearing got built build is was am
  became become bought rent rented sold own owns lost drive drives drove`)
/** What one goes to as the one of the place. */
const PLACES = set(`
  cinema station supermarket airport beach park shop restaurant museum kitchen garden library theatre theater zoo gym doctor
  dentist store market bathroom`)
/** What hardly ever stands without an article. */
const THINGS = set(`
  car house chair table window door tree kitchen garden bathroom bedroom bridge roof wall floor sofa desk box bag letter book
  newspaper hill river lake mountain village bus shop phone cupboard fridge shelf garage street road`)
/** "She has car", "he is teacher", "we went to cinema" */
const missing: Rule = ({ words }, at) => {
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  const place = tagged(next, 'JJ VBN') ? at + 2 : at + 1
  const [noun, after] = [words[place], words[place + 1]]
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space) return
  // The noun has to close its phrase, or an article would be put into a longer expression. “She
  // has car in the garage” passes, since “in” counts when a determiner follows it; “of” and “and”
  // do not pass.
  if (!(is(after, 'yesterday today tomorrow tonight')
    || ends(after) && after.low !== '-'
    || tagged(after, 'IN TO WRB WDT RB CC') && !is(after, 'of and or by to after in on')
    || after.low === 'in' && words[place + 2].tag === 'DT')) return
  if (isNoun(after) && !is(after, 'yesterday today tomorrow tonight')) return
  if (after.low === ',' && !is(words[FIRST], 'when while if as')) return
  if (verb.spoken && is(verb, 'is was am')) return
  if (verb.low === 'to'
    && place === at + 1
    && is(noun, PLACES)
    && is(before, 'go goes went going gone come came walk walked walking drove drive ran get got back')) {
    return mark(place, place, `the ${noun.low}`, 'Here an article is missing.')
  }
  // "in big house", "with small dog"
  const inside = is(verb, 'in on with from into near under behind inside through for at')
    && verb.tag === 'IN'
    && next.tag === 'JJ'
    && place === at + 2
    && !is(next, 'own first last next such same other many much little high open full good bad great dear human old young')
  // The adjective is marked, not the noun, so the article follows the adjective's sound: “in ugly
  // house” gets “an ugly”, though “house” alone would take “a”.
  if (inside
    && is(noun, COUNTED)
    && !is(noun, 'job room idea mouth finger arm leg nose shoulder cook film apartment street question problem')
    && !is(words[place + 1], 'and or , to by')) return mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, 'Here an article is missing.')
  // "on table", "opened door"
  const bare = place === at + 1
    && is(noun, THINGS)
    && !isNoun(before)
    && !is(words[place + 1], 'and or , to by after in for -')
  // “On table” gets both “the table” and “a table”, as these few words do not tell which is meant.
  // A form of “be” in front of the verb rules it out, as in “was closed”.
  if (bare
    && (is(verb, 'on under near behind inside into through') && verb.tag === 'IN'
      || is(verb, 'open opens opened close closes closed lock locked clean cleaned wash washed broke break write wrote read drove drive watched watch')
        && isVerb(verb)
        && !is(before, 'is was are were be been'))) return mark(place, place, [`the ${noun.low}`, `${sound(noun) ?? 'a'} ${noun.low}`], 'Here an article is missing.')
  if (!is(verb, HAVING)) return
  if (next.tag === 'VBN' && /^ha/.test(verb.low)) return
  if (!isVerb(verb)) return
  if (verb.low === 'own' && before.tag !== 'PRP') return
  if (noun.low === 'room' || !is(noun, COUNTED)) return
  if (is(next, 'many several few some various no any only such other same own first last next enough more less much little')) return
  if (is(before, 'which what whose how that one there')) return
  // A form of “be” or “become” needs one of these subjects, so “he is teacher” goes on to the mark
  // and “the problem is car” does not.
  if (is(verb, 'is was am become became')
    && !is(before, 'i he she it this that father mother brother sister wife husband uncle aunt son daughter friend')) return
  return mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, 'Here an article is missing.')
}

export const ARTICLES: [string, Rule][] = [['A_AN', article], ['ENGLISH_ARTICLE', missing]]
