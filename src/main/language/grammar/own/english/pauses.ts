/*
 * Looks for commas that split a subject from its verb, a verb from its clause or an adjective from
 * its noun, and for signs doubled or misplaced around direct speech. Each rule gets the words of a
 * line and one position, tests the neighbours by spelling and by Penn Treebank tag, and gives back
 * a mark with the replacement, or nothing. Scans run outward from that position and stop at a word
 * whose `low` is empty, which stands for the edge of the line. Nothing is kept between calls, so a
 * rule depends on its arguments alone. The table at the end pairs every rule with the name of its
 * kind of mistake.
 */
import { SUBJECTS } from './clause'
import { isNoun, isVerb, mark, set, type Rule, type Word } from './line'

// Commas that part what belongs together, and signs that were typed in place of one another.

const NONE = 'No comma parts these words.'
/**
 * The mark spans the word and the comma behind it and puts back the word alone, so `at` has to be
 * the comma's own position.
 */
const without = (words: Word[], at: number) => mark(at - 1, at, words[at - 1].text, NONE)

/** Whether this is the sentence's only comma so far, and where the sentence begins; -1 where it is not. */
function start(words: Word[], at: number): number {
  // Walks back from the word before `at` until a sign or the edge stops it. An edge or a double
  // quotation mark that opens or is straight counts as a beginning. Any other sign, an earlier
  // comma above all, gives -1, because two commas may enclose an aside and then neither can go
  // alone.
  let place = at - 1
  while (words[place].low && !/^[,;:“”"()—–‘’-]$|^--+$/.test(words[place].low)) place--
  return words[place].low === '' || /^[“"]$/.test(words[place].low) ? place + 1 : -1
}

/** The end of a noun phrase with what hangs on it, "the man in the gray coat"; 0 where none begins here. */
function phrase(words: Word[], from: number): number {
  // An article or possessive has to come first, and the listed words are refused since they can be
  // a whole subject by themselves. The loop moves on while this word and the next both fit a noun
  // phrase, so it rests on the last one, which must be a noun. In "the gray coat" it goes from
  // "gray" to "coat" and stops. A hit is at least `from + 1`, which keeps 0 free to mean none.
  let place = from
  if (!/^(?:DT|PRP\$)$/.test(words[place].tag) || /^(?:this|that|these|those|all|both|some|any|no|every|each)$/.test(words[place].low)) return 0
  place++
  while (/^(?:JJ[RS]?|CD|VBN|NN|POS)$/.test(words[place].tag) && /^(?:JJ[RS]?|CD|VBN|NNS?|POS)$/.test(words[place + 1].tag)) place++
  return /^NNS?$/.test(words[place].tag) ? place : 0
}

/**
 * A phrase built on one of these nouns often tells when or how and is no subject: "The next
 * morning, came the news".
 */
const TIMES = set('day days morning mornings evening evenings night nights afternoon week weeks month months year years time times moment moments minute minutes hour hours second seconds summer winter spring autumn instant way truth fact weekend sunday monday while')
/** "The man in the gray coat, was still standing": the subject stands alone before its verb. */
const parted: Rule = ({ words }, at) => {
  if (words[at].low !== ',') return
  const from = start(words, at)
  if (from < 0) return
  const verb = words[at + 1]
  // "What she wanted, was a quiet life."
  if (words[from].low === 'what' && SUBJECTS.has(words[from + 1].low) && isVerb(words[from + 2]) && from + 3 === at && /^(?:is|was)$/.test(verb.low) && words.every(({ low }) => low !== '?')) return without(words, at)
  const first = phrase(words, from)
  // Lets a verb through although its tag is no finite one: a base form behind "and", where two
  // subjects take a plural verb, or one of the listed verbs however it was tagged.
  const several = words[first + 1].low === 'and' && verb.tag === 'VB' || /^(?:belonged|seemed|appeared|lived|remained|stayed|smiled|laughed|arrived|walked|looked|began|went|came)$/.test(verb.low)
  // A second comma further on may close an aside, and a question has another word order, so both
  // end the search. Verbs such as "said" are left out because words placed before them can be what
  // was said.
  if (!first || TIMES.has(words[first].low) || !/^VB[DZP]$/.test(verb.tag) && !several || verb.text !== verb.low || isNoun(words[at + 2]) || /^(?:said|says|asked|replied|thought|answered|cried|let|come|see|think|say|looking|wrote)$/.test(verb.low) || words.slice(at + 2).some(({ low }) => low === ',' || low === '?')) return
  // Extends the subject over prepositional phrases and "and". With "the" at 1, "man" is 2, "in" 3
  // and "coat" 6, so `end` goes from 2 to 6. The comma at 7 then touches the subject, and the mark
  // is made. A noun without an article, or an adjective with its noun, also counts as a next link.
  let end = first
  while (/^(?:of|in|on|with|at|from|by|near|behind|under|and|to|for)$/.test(words[end + 1].low)) {
    const next = phrase(words, end + 2) || (isNoun(words[end + 2]) ? end + 2 : words[end + 2].tag === 'JJ' && isNoun(words[end + 3]) ? end + 3 : 0)
    if (!next) break
    end = next
  }
  if (end === at - 1) return without(words, at)
  // "The dog that bit me, was black."
  if (/^(?:that|who)$/.test(words[first + 1].low) && isVerb(words[first + 2]) && /^(?:is|was|are|were|had|has)$/.test(verb.low) && words.slice(first + 2, at).filter(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)).length === 1) return without(words, at)
  // "The reason she left, was that"
  return SUBJECTS.has(words[first + 1].low) && isVerb(words[first + 2]) && at - first < 9 && /^(?:is|was|are|were)$/.test(verb.low) && words.slice(first + 2, at).filter(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)).length === 1 ? without(words, at) : null
}

const KNOWING = set('knew know knows said says thought think thinks believed believe believes felt feel feels saw see hoped hope hopes realized realised noticed understood remembered heard wished decided told forgot feared admitted insisted explained agreed')
/** "She knew, that he was lying." */
const knew: Rule = ({ words }, at) => {
  const [who, verb, comma, that, next] = [words[at - 2], words[at - 1], words[at], words[at + 1], words[at + 2]]
  // Behind "that" the verb must be one of knowing or saying. Behind "if" or "whether" it must be
  // one of asking, and no further comma may follow, as an "if" clause set between commas is a
  // condition of its own.
  if (comma.low !== ',' || !(that.low === 'that' && KNOWING.has(verb.low) || /^(?:if|whether)$/.test(that.low) && /^(?:asked|wondered|asks|wonders)$/.test(verb.low) && !words.slice(at + 1).some(({ low }) => low === ',')) || !isVerb(verb) || start(words, at) < 0) return
  // "had" is accepted in the subject's place for "He had said, that it was late". The word behind
  // "that" has to be able to begin a clause, otherwise "that" may point at something instead of
  // joining.
  if (!SUBJECTS.has(who.low) && who.low !== 'you' && who.tag !== 'NNP' && who.low !== 'had' || !(SUBJECTS.has(next.low) || /^(?:it|you|there)$/.test(next.low) || /^(?:DT|PRP\$|NNP)$/.test(next.tag))) return
  return without(words, at)
}

const PUTTING = set('put puts putting laid placed set threw dropped hung pushed shoved stuffed hid tucked slid')
/** "He put the gun, on the table": what is put is put somewhere. */
const put: Rule = ({ words }, at) => {
  if (words[at].low !== ',' || !/^(?:on|in|into|onto|under|behind|beside|inside|over|against|through|between)$/.test(words[at + 1].low) || !/^(?:DT|PRP\$)$/.test(words[at + 2].tag)) return
  let from = at - 1
  // Goes back over nouns and adjectives to the article. In "He put the gun, on the table" it steps
  // from "gun" to "the"; before that must stand a verb of putting, and before the verb a subject
  // or "and". If it has not moved, no noun stood at the comma.
  while (/^(?:NNS?|JJ|VBN)$/.test(words[from].tag)) from--
  if (from === at - 1 || !/^(?:DT|PRP\$)$/.test(words[from].tag) || !PUTTING.has(words[from - 1].low) || !(SUBJECTS.has(words[from - 2].low) || words[from - 2].tag === 'NNP' || words[from - 2].low === 'and')) return
  return without(words, at)
}

const SAID = set('said asked replied whispered shouted answered muttered murmured yelled called exclaimed repeated says asks snapped screamed')
/** “I’ll be there in ten minutes” she said. */
const silent: Rule = ({ words }, at) => {
  const [word, quote, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // Three orders count as naming the speaker: "she said", "said John" and "John said". The
  // quotation mark must touch the last word and the speaker must not touch the mark.
  if (!/^[”"]$/.test(quote.low) || quote.space || !word.spoken || !/^\p{L}/u.test(word.low) || !who.space || !(/^(?:he|she|i|they|we)$/.test(who.low) && SAID.has(verb.low) || SAID.has(who.low) && verb.tag === 'NNP' || who.tag === 'NNP' && SAID.has(verb.low))) return
  // A word that is spoken of: the “stranger” he called
  let place = at
  while (words[place].low && !/^[“"]$/.test(words[place].low)) place--
  // A single quoted word inside a sentence is a word spoken of, so speech needs more than one word
  // or a quotation mark that opens the line. In front of that mark stands the edge, a comma, a
  // colon or a full stop. Where no opening mark is found at all, the speech is taken to have begun
  // earlier.
  return (at - place > 1 || words[place - 1].low === '') && (words[place - 1].low === '' || /^[,:.]$/.test(words[place - 1].low)) || words[place].low === '' ? mark(at, at, `${word.text},`, 'Where the speaker follows, direct speech ends on a comma.') : null
}

/** “Where are you going,?” */
const doubled: Rule = ({ words }, at) => {
  const [one, two, next] = [words[at], words[at + 1], words[at + 2]]
  // The second sign is kept: "going,?" becomes "going?". A further sign behind it rules the mark
  // out, which leaves runs such as ",..." alone.
  return one.low === ',' && /^[.?!;:,]$/.test(two.low) && !two.space && /^\p{L}/u.test(words[at - 1].low) && !/^[.,?!]/.test(next.low) ? mark(at, at + 1, two.text, 'One of these signs is left over.') : null
}

/** “Come here!,” */
const closed: Rule = ({ words }, at) => /^[!?]$/.test(words[at].low) && words[at + 1].low === ',' && !words[at + 1].space && /^["”]$/.test(words[at + 2].low) ? mark(at, at + 1, words[at].text, 'One of these signs is left over.') : null

/** "She, was asleep", "apples, pears, and, plums" */
const lone: Rule = ({ words }, at) => {
  const [before, word, comma, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // Another comma, a dash or a question mark later on could pair with this comma around an
  // insertion, so the rule gives up there.
  if (comma.low !== ',' || words.slice(at + 2).some(({ low }) => /^[,?—–]$/.test(low))) return
  const subject = SUBJECTS.has(word.low) && /^(?:was|were|had|is|are|went|came|looked|took|did|could|would|knew|saw|felt|sat|stood|ran|turned|walked)$/.test(next.low) && !/^(?:and|or|than|as|nor|,)$/.test(before.low)
  // A comma behind "and" is marked in a list that ends with the next noun, or where a past tense
  // verb follows. In "pears, and, plums." the word after "plums" is the full stop, which proves
  // the list is over.
  const joined = /^(?:and|or)$/.test(word.low) && (before.low === ',' || isNoun(before)) && (isNoun(next) && /^[.!;]$/.test(words[at + 3].low) || next.tag === 'VBD')
  return subject || joined ? mark(at, at + 1, word.text, NONE) : null
}

/** "He ran, to the station" and "the tallest, man" */
const torn: Rule = ({ words }, at) => {
  const [before, comma, next] = [words[at - 1], words[at], words[at + 1]]
  if (comma.low !== ',' || words.slice(at + 1).some(({ low }) => low === ',')) return
  // The word before the subject may not be a noun or relative pronoun, since "the town he went, to
  // the" would hold a relative clause.
  const goes = /^(?:ran|went|walked|drove|came|hurried|rushed|climbed|crawled|returned)$/.test(before.low) && (SUBJECTS.has(words[at - 2].low) || words[at - 2].tag === 'NNP') && !/^(?:NN|WP|WDT)/.test(words[at - 3].tag) && /^(?:to|into|toward|towards|onto)$/.test(next.low) && /^(?:DT|PRP\$)$/.test(words[at + 2].tag)
  const most = before.tag === 'JJS' && words[at - 2].low === 'the' && next.tag === 'NN' && !/^(?:JJ|NN)/.test(words[at + 2].tag)
  let from = at - 1
  while (words[from].tag === 'JJ') from--
  // "a small, dog." is marked: the walk back goes from "small" to "a", and "dog" is a noun at the
  // end. "a small, quiet dog" is not, because an adjective follows the comma.
  const kind = from < at - 1 && start(words, at) >= 0 && before.text === before.low && words[from].tag === 'DT' && next.tag === 'NN' && /^(?:[.!]|with|in|who|at|on|from)$/.test(words[at + 2].low) && !next.spoken
  return goes || most || kind ? without(words, at) : null
}

/** “What do you want”, she asked. */
const outside: Rule = ({ words }, at) => {
  const [word, quote, comma, who, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3], words[at + 4]]
  if (quote.low !== '”' || comma.low !== ',' || comma.space || !/^(?:\p{L}|[?!]$)/u.test(word.low) || !/^(?:he|she|i|they|we)$/.test(who.low) || !SAID.has(verb.low)) return
  // A question or exclamation mark already closes the speech, so the comma is dropped here; only
  // after a letter does it move inside the quotation mark below.
  if (/^[?!]$/.test(word.low)) return mark(at, at + 2, `${word.text}”`, 'One of these signs is left over.')
  return mark(at, at + 2, `${word.text},”`, 'The comma behind direct speech stands before the quotation mark.')
}

/** She said “I am tired.” */
const announced: Rule = ({ words }, at) => {
  const [who, said, quote, first] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!/^(?:said|asked|whispered|shouted|replied|answered|muttered|yelled)$/.test(said.low) || quote.low !== '“' || !/^\p{Lu}/u.test(first.text) || !SUBJECTS.has(who.low) && who.tag !== 'NNP' || isNoun(first) || !isVerb(words[at + 3]) && words[at + 3].tag !== 'MD') return
  return mark(at, at, `${said.text},`, 'In front of direct speech stands a comma.')
}

export const PAUSES: [string, Rule][] = [['ENGLISH_SPEECH', announced], ['ENGLISH_PAUSE', torn], ['ENGLISH_SPEECH', outside], ['ENGLISH_PAUSE', lone], ['ENGLISH_SPACING', closed], ['ENGLISH_PAUSE', parted], ['ENGLISH_PAUSE', knew], ['ENGLISH_PAUSE', put], ['ENGLISH_SPEECH', silent], ['ENGLISH_SPACING', doubled]]
