import { ends, isNoun, isVerb, mark, set, type Rule, type Word } from './line'
import { COUNTED } from './usual'

// "a" or "an" follows the sound of the next word, not its first letter.

const CONSONANT = /^(?:uni(?:[^dmns]|di|mod|s[eo])|uni$|unio|use|usu|usa[bg]|util|utop|uto|u$|u-|eu|ewe|ewer|one(?:$|s$|-|r|ness)|once|unanim|ubiq|ukul|uran|urin|usurp|ufo|uk$|ukel|uret|ural|urea|uvu|uter|ura|ute|usb|us$|ouija|ouag|iou$)/
const VOWEL = /^(?:hour|heir|honest|honou?r)/
/** Said with an h or without one. */
const EITHER = /^(?:hist|hotel|habit|hered|herb|humb|hallu|hyster|harmon|heroi|hibis|homage|herbal|hilar|hypoth|hyp)/
/** Letters whose name begins with a vowel. */
const SPELT = /^[AEFHILMNORSX]$/

export function sound({ text, low }: Word): 'a' | 'an' | null {
  if (/^\d/.test(text)) return /^(?:8|11(?![\d])|18(?!\d)|11[,.]\d{3}|18[,.]\d{3}|18\d\d$)/.test(text) ? 'an' : 'a'
  if (!/^\p{L}/u.test(text)) return null
  // An abbreviation may be read as a word.
  if (/^\p{Lu}{2,}\d*s?$|^\p{Lu}[-.\d]/u.test(text) || /^\p{Lu}$/u.test(text)) {
    const letter = SPELT.test(text[0])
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
  if (word.low !== 'a' && word.low !== 'an' || word.text === 'AN') return
  let next = words[at + 1]
  if (SKIPPED.has(next.low)) next = words[at + 2]
  else if (!next.space) return
  if (LATIN.has(next.low) || before.low === '/' || /^['’-]$/.test(before.low) && !word.space) return
  // "If A equals B", "from A to B", "vitamin A is"
  if (word.text === 'A' && before.low !== '' && !/^[.!?:"“‘'—–(…;*]$|^-+$/.test(before.low)) return
  const right = sound(next)
  // "Such an one" is how it was written once.
  if (!right || right === word.low || before.low === 'such' && next.low === 'one' || /^(?:and|or|is|was|in|on|as|at|are|of|if|to|than|for|but|with|has|had|will|minor|major|flat|sharp|b)$/.test(next.text)) return
  return mark(at, at, right, right === 'an' ? 'In front of a vowel sound the article is “an”.' : 'In front of a consonant sound the article is “a”.')
}

const HAVING = set('have has had buy bought need needs needed want wants wanted saw see found find wear wore wearing got built build is was am became become bought rent rented sold own owns lost drive drives drove')
/** What one goes to as the one of the place. */
const PLACES = set('cinema station supermarket airport beach park shop restaurant museum kitchen garden library theatre theater zoo gym doctor dentist store market bathroom')
/** What hardly ever stands without an article. */
const THINGS = /^(?:car|house|chair|table|window|door|tree|kitchen|garden|bathroom|bedroom|bridge|roof|wall|floor|sofa|desk|box|bag|letter|book|newspaper|hill|river|lake|mountain|village|bus|shop|letter|phone|cupboard|fridge|shelf|garage|street|road)$/
/** "She has car", "he is teacher", "we went to cinema" */
const missing: Rule = ({ words }, at) => {
  const [before, verb, next] = [words[at - 1], words[at], words[at + 1]]
  const place = next.tag === 'JJ' || next.tag === 'VBN' ? at + 2 : at + 1
  const [noun, after] = [words[place], words[place + 1]]
  if (noun.tag !== 'NN' || noun.text !== noun.low || !noun.space
    || !(/^(?:yesterday|today|tomorrow|tonight)$/.test(after.low) || ends(after) && after.low !== '-' || /^(?:IN|TO|WRB|WDT|RB|CC)$/.test(after.tag) && !/^(?:of|and|or|by|to|after|in|on)$/.test(after.low) || after.low === 'in' && words[place + 2].tag === 'DT')
    || isNoun(after) && !/^(?:yesterday|today|tomorrow|tonight)$/.test(after.low)
    || after.low === ',' && !/^(?:when|while|if|as)$/.test(words.find(({ low }) => low !== '')!.low) || verb.spoken && /^(?:is|was|am)$/.test(verb.low)) return
  if (verb.low === 'to' && place === at + 1 && PLACES.has(noun.low)
    && /^(?:go|goes|went|going|gone|come|came|walk|walked|walking|drove|drive|ran|get|got|back)$/.test(before.low)) {
    return mark(place, place, `the ${noun.low}`, 'Here an article is missing.')
  }
  // "in big house", "with small dog"
  const inside = /^(?:in|on|with|from|into|near|under|behind|inside|through|for|at)$/.test(verb.low) && verb.tag === 'IN' && next.tag === 'JJ' && place === at + 2
    && !/^(?:own|first|last|next|such|same|other|many|much|little|high|open|full|good|bad|great|little|dear|human|old|young|great)$/.test(next.low)
  if (inside && COUNTED.has(noun.low) && !/^(?:job|room|idea|mouth|finger|arm|leg|nose|shoulder|cook|film|apartment|street|question|problem)$/.test(noun.low) && !/^(?:and|or|,|to|by)$/.test(words[place + 1].low)) return mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, 'Here an article is missing.')
  // "on table", "opened door"
  const bare = place === at + 1 && THINGS.test(noun.low) && !isNoun(before) && !/^(?:and|or|,|to|by|after|in|for|-)$/.test(words[place + 1].low)
  if (bare && (/^(?:on|under|near|behind|inside|into|through)$/.test(verb.low) && verb.tag === 'IN' || /^(?:open|opens|opened|close|closes|closed|lock|locked|clean|cleaned|wash|washed|broke|break|write|wrote|read|drove|drive|watched|watch)$/.test(verb.low) && isVerb(verb) && !/^(?:is|was|are|were|be|been)$/.test(before.low))) return mark(place, place, [`the ${noun.low}`, `${sound(noun) ?? 'a'} ${noun.low}`], 'Here an article is missing.')
  if (!HAVING.has(verb.low) || next.tag === 'VBN' && /^ha/.test(verb.low) || !isVerb(verb) || verb.low === 'own' && before.tag !== 'PRP' || noun.low === 'room'
    || !COUNTED.has(noun.low) || /^(?:many|several|few|some|various|no|any|only|such|other|same|own|first|last|next|enough|more|less|much|little)$/.test(next.low)) return
  if (/^(?:which|what|whose|how|that|one|there)$/.test(before.low) || /^(?:is|was|am|become|became)$/.test(verb.low)
    && !/^(?:i|he|she|it|this|that|father|mother|brother|sister|wife|husband|uncle|aunt|son|daughter|friend)$/.test(before.low)) return
  return mark(at + 1, at + 1, `${sound(next) ?? 'a'} ${next.text}`, 'Here an article is missing.')
}

export const ARTICLES: [string, Rule][] = [['A_AN', article], ['ENGLISH_ARTICLE', missing]]
