import { mark, rules, type Rule } from '../reading/marks'
import { back, is, isEdge, isNoun, isSmall, isVerb, set, SUBJECTS } from '../reading/words'

// The signs around direct speech: “I am tired.” he said.

/** She said “I am tired.” */
const announced: Rule = ({ words }, at) => {
  const [who, said, quote, first] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(said, 'said asked whispered shouted replied answered muttered yelled')) return
  if (quote.low !== '“' || !/^\p{Lu}/u.test(first.text)) return
  if (!is(who, SUBJECTS) && who.tag !== 'NNP') return
  if (isNoun(first)) return
  if (!isVerb(words[at + 3]) && words[at + 3].tag !== 'MD') return
  return mark(at, at, `${said.text},`, 'In front of direct speech stands a comma.')
}

const SAID = set(`
  said asked replied whispered shouted answered muttered murmured yelled called exclaimed repeated says asks snapped screamed`)
/** “What do you want”, she asked. */
const outside: Rule = ({ words }, at) => {
  const [word, quote, comma, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3], words[at + 4]]
  if (quote.low !== '”' || comma.low !== ',' || comma.space) return
  if (!/^(?:\p{L}|[?!]$)/u.test(word.low) || !is(who, 'he she i they we')) return
  if (!is(verb, SAID)) return
  if (is(word, '? !')) return mark(at, at + 2, `${word.text}”`, 'One of these signs is left over.')
  return mark(at, at + 2, `${word.text},”`, 'The comma behind direct speech stands before the quotation mark.')
}

/** “I’ll be there in ten minutes” she said. */
const silent: Rule = ({ words }, at) => {
  const [word, quote, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(quote, '” "') || quote.space || !word.spoken || !/^\p{L}/u.test(word.low)) return
  if (!who.space) return
  if (!(is(who, 'he she i they we') && is(verb, SAID)
    || is(who, SAID) && verb.tag === 'NNP'
    || who.tag === 'NNP' && is(verb, SAID))) return
  // A word that is spoken of: the “stranger” he called
  const place = back(words, at, '“ "')
  return (at - place > 1 || isEdge(words[place - 1])) && (is(words[place - 1], 'EDGE , : .')) || isEdge(words[place])
    ? mark(at, at, `${word.text},`, 'Where the speaker follows, direct speech ends on a comma.')
    : null
}

const SAYING = set(`
  said asked replied whispered shouted answered muttered cried added murmured yelled called exclaimed repeated says asks
  sighed snapped screamed`)
/** "I am tired." he said. */
const stopped: Rule = ({ words }, at) => {
  const [stop, quote, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(quote, '" ”') || !who.space) return
  const speaker = is(who, 'he she i they we it')
    ? verb
    : /^(?:the|my|his|her)$/.test(who.text) && isNoun(verb) ? words[at + 4] : words[0]
  if (!is(speaker, SAYING)) return
  if (stop.low === '.' && (isSmall(who) || who.text === 'I') && !is(words[at - 1], '. mr mrs dr etc')) {
    return mark(at, at, ',', 'Where the speaker follows, direct speech ends on a comma.')
  }
  if (stop.low !== ',') return
  if (!/^(?:He|She|They|We|It|The|My|His|Her)$/.test(who.text)) return
  return { ...mark(at + 2, at + 2, who.low, 'Behind direct speech the sentence goes on with a small letter.'), exact: true }
}

export const SPEECH = rules(['ENGLISH_SPEECH', announced, outside, silent, stopped])
