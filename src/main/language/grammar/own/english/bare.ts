/*
 * Finds singular countable nouns that lack an article and offers the phrase with one put in front.
 * The rules start at the noun, except the one for superlatives, which starts at the superlative.
 * From the noun, phrase walks back to where its adjectives begin, and the word before that, the
 * edge, decides whether an article is due and which suggestion comes first. Where a rule asks
 * over, the phrase must also be finished behind the noun. Long lists of exceptions return early,
 * so a doubtful case stays unmarked.
 */
import { sound } from './articles'
import { SOMEBODY } from './clause'
import { COUNTABLE, KNOWN, OF_A_KIND, ROLES } from './countable'
import { ends, isVerb, mark, may, set, type Rule, type Word } from './line'

// Something that is counted and stands alone: "She works in bank", "I am student", "we use dictionary".

/** By preposition, what stands behind it without an article. */
const FREE: Record<string, ReadonlySet<string>> = {
  in: set('store degree harbour glove bed church hospital uniform town person school university college class office character goal pencil film concert prison front suit dress boat image'),
  on: set('nose horse television tv radio holiday balance board table stage page tape film video camera tour shore campus target deadline site course schedule fire'),
  at: set('table church university school college sea home university present stage'),
  to: set('church hospital university college school town shore market camp table stage mind boat video film kitchen page goal picture sea floor ship dress'),
  from: set('church hospital university college school town shore table stage page file door'),
  into: set('town church university hospital port film'),
  for: set('exhibition example church university college school hire company charity film television dinner'),
  with: set('child company'),
  about: set('town'),
  under: set('guard'),
  through: set('customs university college school town'),
  than: set('woman child'),
  after: set('church school university college town dinner film'),
}
const PREPOSITIONS = set('in on at to from into for with about near under behind inside outside through without beside opposite than after before like')

/** Behind these no article stands, or another rule speaks. */
const LED = /^(?:other|such|same|next|last|first|second|third|own|only|more|less|most|much|little|many|enough|further|due|mere|full|public|human|old|former|no|any|some|few|several|various|all|both|half|good|great|dear|poor|fair)$/

/** Where the adjectives and nouns in front of a noun begin. */
function phrase(words: Word[], at: number): number {
  // Goes back four words at the most. In “in very small town” it passes “small” as an adjective
  // and “very” because an adjective follows, then stops at “in”. A participle counts before a
  // noun, but not behind “have” or “be”, where it belongs to the verb: “has broken window” begins
  // at “window”.
  let from = at
  while (from > at - 4 && words[from - 1].text === words[from - 1].low && words[from].space
    && (/^(?:JJ|NN)$/.test(words[from - 1].tag) || words[from - 1].tag === 'VBN' && words[from].tag === 'NN' && !/^(?:have|has|had|be|been|was|is|were|are|'ve|'d)$/.test(words[from - 2].low)
      || /^(?:very|really|quite)$/.test(words[from - 1].low) && words[from].tag === 'JJ')) from--
  return from
}

/** Whether the phrase is over behind its noun. */
const over = (words: Word[], at: number): boolean => {
  const next = words[at + 1]
  if (next.low === ',' && /^NN/.test(words[at + 2].tag)) return false
  // “To” ends the phrase when a verb follows, and “and” when a new clause seems to begin: “in bank
  // and he” is over, “in bank and shop” is not. “Of” is refused because it carries the noun phrase
  // on.
  return ends(next) && next.low !== '-' || /^(?:IN|TO|WRB|WDT|WP|RB|MD|VB[DZP]|PRP|DT)$/.test(next.tag) && !/^(?:of|by|after|like|as)$/.test(next.low) && (next.low !== 'to' || words[at + 2].tag === 'VB') || /^(?:and|but|because|so)$/.test(next.low) && (/^(?:PRP|DT|PRP\$|VB[DZP]|MD)$/.test(words[at + 2].tag) || SOMEBODY.has(words[at + 2].low))
}

const GOING = /^(?:go|goes|went|going|gone|come|came|walk|walked|drive|drove|ran|get|got|back|way|next|close)$/
const says = 'Here an article is missing.'
const text = (words: Word[], from: number, to: number) => words.slice(from, to + 1).map(({ text }) => text).join(' ')

const USING = /^(?:use|like|love|watch|read|prefer|sell|collect|wear|hate)$/
/** "She works in bank", "I am student" */
const bare: Rule = (line, at) => {
  const { words } = line
  const noun = words[at]
  if (noun.tag !== 'NN' || !COUNTABLE.has(noun.low) || noun.text !== noun.low || !noun.space || may(noun, 'NNS') || !over(words, at)) return
  const from = phrase(words, at)
  const [edge, before] = [words[from - 1], words[from - 2]]
  // A lone noun behind “to” may be an infinitive, as in “to park”, so it is dropped unless it is a
  // known place or thing and a word of going stands before: “went to park”. A possessive next to
  // the noun already does the work of an article.
  if (edge.low === 'to' && from === at && may(noun, 'VB') && !(KNOWN.has(noun.low) && GOING.test(before.low)) || /^(?:his|her|my|your|our|their|its|elder|eldest|paid)$/.test(words[at - 1].low)) return
  const first = words[from]
  // One such word anywhere in the phrase is enough to give up, so “in small public garden” is left
  // alone.
  if (!first.space || words.slice(from, at + 1).some(({ low }) => LED.test(low))) return
  // "our beset boat", "in faded jacket", "from cabin to deck"
  if (/^(?:PRP\$|DT|POS)$/.test(before.tag) || /^(?:in|with)$/.test(edge.low) && first.tag === 'VBN' || edge.low === 'from' && words[at + 1].low === 'to') return
  if (edge.tag === 'VB' && /^(?:NN|JJ)$/.test(before.tag) || GOING.test(edge.low)) return
  const said = text(words, from, at)
  const a = `${sound(first) ?? 'a'} ${said}`
  const the = `the ${said}`
  if (edge.low === 'as' && ROLES.has(noun.low) && /^work/.test(before.low)) return mark(from, at, a, says)
  if (edge.low === 'of' && /^(?:front|centre|center|middle|top|member|owner|outside|inside|instead|edge|side|dangers|use)$/.test(before.low)) return mark(from, at, [the, a], says)
  if (PREPOSITIONS.has(edge.low) && /^(?:IN|TO)$/.test(edge.tag)) {
    // The free expressions hold for the noun by itself: “in bed” is left alone, but “in small bed”
    // is not. A noun repeated on either side, as in “hand in hand”, is a fixed expression too.
    if (from === at && FREE[edge.low]?.has(noun.low) || noun.low === before.low || noun.low === words[at + 2].low || noun.low === 'wife' && edge.low === 'to' || words[at + 2].low === 'hand' || /^(?:country|idea|job|chance|difference|mistake|disease|opportunity)$/.test(noun.low) && from === at) return
    // The order of the two suggestions is the only difference here: “on table” gets “the table”
    // first, “with small dog” gets “a small dog” first.
    return mark(from, at, edge.low === 'on' || KNOWN.has(noun.low) && from === at && edge.low !== 'with' ? [the, a] : [a, the], says)
  }
  // From here on the edge must be a verb. An -ing form needs a word such as “am” or “like” before
  // it, and a past participle needs “have”: “have bought car” passes, “bought” as a mere attribute
  // does not.
  if (!isVerb(edge) || edge.tag === 'VBG' && !/^(?:am|is|are|was|were|'m|'re|like|enjoy|start|started|love)$/.test(before.low) || edge.tag === 'VBN' && !/^(?:have|has|had|'ve)$/.test(before.low)) return
  if (/^(?:town|house|chance|disease|difference)$/.test(noun.low) && from === at || noun.low === 'opportunity' && from < at || noun.low === 'expert' && edge.low === 'are') return
  if (/^(?:am|is|are|was|were|be|been|become|became|'m|'s|'re)$/.test(edge.low)) return ROLES.has(noun.low) || from < at ? mark(from, at, a, says) : null
  // "Many people use smartphone."
  const all = [...words.slice(from, at).map(({ text }) => text), line.form(noun, 'NNS', 'NN')].join(' ')
  // With a plural subject the plural comes first: “people use smartphone” gets “smartphones”, then
  // “a smartphone”, then “the smartphone”.
  if (USING.test(edge.low) && (/^(?:we|they|people|students|children)$/.test(before.low) || before.tag === 'NNS' || /^(?:to|and|not|n't)$/.test(before.low) && from < at && edge.low !== 'buy')) return mark(from, at, [all, a, the], says)
  return mark(from, at, from < at ? a : [a, the], says)
}

/** Who is called by what he is, as by a name. */
const CALLED = set('doctor nurse teacher coach director professor driver waiter child baby cook butler captain singer person pupil')
/** "Smartphone is bad for us", "when foreigner asks me" */
const lead: Rule = (line, at) => {
  const { words } = line
  const [noun, next] = [words[at], words[at + 1]]
  if (noun.tag !== 'NN' || !COUNTABLE.has(noun.low) || noun.spoken || may(noun, 'NNS') || noun.text !== noun.low || !noun.space && words[at - 1].low !== '') return
  // One adverb may stand between the noun and its verb, as in “smartphone often is”.
  const verb = next.tag === 'RB' ? words[at + 2] : next
  if (!/^(?:VB[ZPD]|MD)$/.test(verb.tag)) return
  const from = phrase(words, at)
  const edge = words[from - 1]
  // "Dog bites man."
  if (edge.low === '' && !/^(?:is|was|has|have|can|will|must|should|helps|makes|gives|could)$/.test(verb.low)) return
  if (LED.test(words[from].low) || !/^(?:|because|when|if|think|so|although|and|but)$/.test(edge.low) || /^(?:chance|opportunity|problem|file|appointment|accident)$/.test(noun.low) || CALLED.has(noun.low) && edge.low === ''
    || edge.low === 'and' && (from < at || !/^(?:is|has)$/.test(verb.low) && !/^(?:JJ|RB|PRP|VB[A-Z]?)$/.test(words[from - 2].tag) || words.slice(Math.max(0, at - 9), at).some(({ low }) => low === 'between'))) return
  const said = text(words, from, at)
  const [the, a] = [`the ${said}`, `${sound(words[from]) ?? 'a'} ${said}`]
  // “A” comes first behind “if” and “when”, whatever the noun: “when foreigner asks me” gets “a
  // foreigner”. Elsewhere a past tense, a role or a known thing puts “the” first.
  const any = verb.tag !== 'VBD' && !ROLES.has(noun.low) && !KNOWN.has(noun.low) || /^(?:if|when)$/.test(edge.low)
  return mark(from, at, any ? [a, the] : [the, a], says)
}

const PLAIN = set('bad big good nice new interesting beautiful wonderful negative positive strong huge important difficult terrible serious different happy unforgettable amazing perfect stressful busy long short easy quiet hard better kind friendly funny clever old young rich poor small strange sad lovely boring')
/** "It has negative influence on us." */
const kind: Rule = ({ words }, at) => {
  const noun = words[at]
  if (noun.tag !== 'NN' || !OF_A_KIND.has(noun.low) && !(COUNTABLE.has(noun.low) && /^(?:good|great)$/.test(words[at - 1].low)) || !over(words, at)) return
  const from = phrase(words, at)
  const [edge, first] = [words[from - 1], words[from]]
  // At least one adjective is required, and no further noun may stand between it and the last one.
  // “It has negative influence on us” passes with “has” as the edge and gets “a negative
  // influence”.
  if (from === at || !PLAIN.has(words[at - 1].low) || words.slice(from, at).some(({ tag }) => tag === 'NN') || !/^(?:have|has|had|having|find|found|make|made|get|got|spent|give|gives|gave|is|was|'s|be)$/.test(edge.low) || !isVerb(edge)) return
  return mark(from, at, `${sound(first) ?? 'a'} ${text(words, from, at)}`, says)
}

/** "It was best decision of my life." */
const best: Rule = ({ words }, at) => {
  const [be, superb, noun, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (superb.tag !== 'JJS' || !/^(?:best|worst|biggest|largest|smallest|oldest|tallest|highest|longest|happiest|greatest|richest|cheapest|fastest|hardest)$/.test(superb.low) || noun.tag !== 'NN' || superb.spoken) return
  if (!/^(?:is|was|are|were|be|been)$/.test(be.low) || !(/^(?:of|in|that|for|i|we)$/.test(next.low) || ends(next)) || /^(?:friend|thought)$/.test(noun.low)) return
  // The superlative alone is replaced, so “was best decision of” becomes “was the best decision
  // of” and the noun stays untouched.
  return mark(at, at, `the ${superb.text}`, says)
}

export const BARE: [string, Rule][] = [['ENGLISH_ARTICLE', best], ['ENGLISH_ARTICLE', kind], ['ENGLISH_ARTICLE', bare], ['ENGLISH_ARTICLE', lead]]
