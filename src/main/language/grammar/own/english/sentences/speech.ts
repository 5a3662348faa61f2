/*
 * Direct speech is recognised by its quotation marks together with a speaker and a verb of saying,
 * and the signs at its border are put right. One rule looks at the words before the speech, three
 * at the place where it closes, and one inside it at a name that is called. The three at the close
 * differ in what they find there: a sign outside the quotation mark, no sign at all, or a full
 * stop or comma already inside.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { back, is, isEdge, isNoun, isSmall, isVerb, set, SUBJECTS } from '../reading/words'

// The signs around direct speech: “I am tired.” he said.

/** She said “I am tired.” */
const announced: Rule = ({ words }, at) => {
  const who = words[at - 1], said = words[at], quote = words[at + 1], first = words[at + 2], verb = words[at + 3]
  if (!is(said, 'said asked whispered shouted replied answered muttered yelled')) return
  if (!is(who, SUBJECTS) && who.tag !== 'NNP') return
  // A capital with a noun behind the quotation mark may be a title or a name. Speech is assumed
  // only where a word such as “I” is followed by a verb.
  if (quote.low !== '“' || !/^\p{Lu}/u.test(first.text) || isNoun(first)) return
  return isVerb(verb) || verb.tag === 'MD' ? mark(at, at, `${said.text},`, 'In front of direct speech stands a comma.') : null
}

const SAID = set(`
  said asked replied whispered shouted answered muttered murmured yelled called exclaimed repeated says asks snapped screamed`)
/** “What do you want”, she asked. “Where are you”? he called. */
const outside: Rule = ({ words }, at) => {
  const word = words[at], quote = words[at + 1], comma = words[at + 2], who = words[at + 3], verb = words[at + 4]
  if (quote.low !== '”' || !is(comma, ', ? !') || comma.space) return
  if (!is(who, 'he she i they we') || !is(verb, SAID)) return
  // A question or exclamation mark may belong to the whole sentence. It is moved inside only if
  // the speech opens the line and the speaker is written small.
  if (comma.low !== ',') {
    // Who said “no”? she wondered.
    if (!isSmall(who) || !/^\p{L}/u.test(word.low) || !isEdge(words[back(words, at, '“') - 1])) return
    return mark(at, at + 2, `${word.text}${comma.low}”`, 'This sign stands before the quotation mark.')
  }
  // The speech has its sign already, so in “What?”, she asked, only the comma goes.
  if (is(word, '? !')) return mark(at, at + 2, `${word.text}”`, 'One of these signs is left over.')
  if (!/^\p{L}/u.test(word.low)) return
  return mark(at, at + 2, `${word.text},”`, 'The comma behind direct speech stands before the quotation mark.')
}

/** “I’ll be there in ten minutes” she said. */
const silent: Rule = ({ words }, at) => {
  const word = words[at], quote = words[at + 1], who = words[at + 2], verb = words[at + 3]
  if (!is(quote, '” "') || quote.space || !who.space || !word.spoken || !/^\p{L}/u.test(word.low)) return
  const speaks = is(verb, SAID) && (is(who, 'he she i they we') || who.tag === 'NNP')
  // Both orders are taken, “she said” and “said Mark”; the second needs a name.
  if (!speaks && !(is(who, SAID) && verb.tag === 'NNP')) return
  // A word that is spoken of: the “stranger” he called
  const from = back(words, at, '“ "')
  const before = words[from - 1]
  // back gives the place of the opening sign, or the edge if there is none, and at - from counts
  // the quoted words. Behind a comma, colon or full stop two or more are needed; at the start of
  // the line one will do.
  const speech = isEdge(words[from]) || isEdge(before) || at - from > 1 && is(before, ', : .')
  return speech ? mark(at, at, `${word.text},`, ENDS_ON_COMMA) : null
}
const ENDS_ON_COMMA = 'Where the speaker follows, direct speech ends on a comma.'

const SAYING = set(`
  said asked replied whispered shouted answered muttered cried added murmured yelled called exclaimed repeated says asks
  sighed snapped screamed`)
/** "I am tired." he said. */
const stopped: Rule = ({ words }, at) => {
  const before = words[at - 1], stop = words[at], quote = words[at + 1], who = words[at + 2], next = words[at + 3]
  if (!is(quote, '" ”') || !who.space) return
  const somebody = is(who, 'he she i they we it')
  const noun = /^(?:the|my|his|her)$/.test(who.text) && isNoun(next)
  // With “the man said” the verb stands one place further on than with “he said”.
  if (!somebody && !noun || !is(noun ? words[at + 4] : next, SAYING)) return
  // A small letter shows that the sentence goes on. “I” is a capital anyway and shows nothing, so
  // it is let through. The full stop of “Dr.” is no end of speech.
  if (stop.low === '.' && (isSmall(who) || who.text === 'I') && !is(before, '. mr mrs dr etc')) {
    return mark(at, at, ',', ENDS_ON_COMMA)
  }
  if (stop.low !== ',' || !/^(?:He|She|They|We|It|The|My|His|Her)$/.test(who.text)) return
  return { ...mark(at + 2, at + 2, who.low, 'Behind direct speech the sentence goes on with a small letter.'), exact: true }
}

/** Names that call nobody, and titles, whose full stop ends nothing. */
const UNCALLED = set('monday tuesday wednesday thursday friday saturday sunday christmas easter mr mrs ms dr')
/** “I don't believe you Mark,” she said. */
const spokenTo: Rule = ({ words }, at) => {
  const verb = words[at - 1], you = words[at], name = words[at + 1], next = words[at + 2]
  if (you.low !== 'you' || !you.spoken || !is(verb, 'believe love miss hate hear forgive understand trust')) return
  // "I hate you Smiths"
  if (name.tag !== 'NNP' || name.low.endsWith('s') || is(name, UNCALLED) || !is(next, '. , ! ?')) return
  return mark(at, at, `${you.text},`, 'In front of the one who is spoken to stands a comma.')
}

export const SPEECH = rules(['ENGLISH_SPEECH', announced, outside, silent, stopped, spokenTo])
