import { FIRST } from './line'
import { AMOUNTS, SOMEONE } from './nouns'
import { beforeAdverbs, manyNouns, oneNoun, phraseFrom } from './phrases'
import { AUXILIARY, back, has, is, isDeterminer, isEdge, isFiniteVerb, isName, isNoun, isSmall, isVerb, may, opens, set, SOMEBODY, SUBJECTS, tagged, type Word } from './words'

// Who does what in a sentence: the subject of a verb, and whether it is one or many.

export type Number = 'one' | 'many' | 'I'

export interface Subject {
  number: Number
  /** Its first word, and the one that gives it its number. */
  from: number
  head: number
}

/** The subject that stands in front of a finite verb; null where it cannot be told surely. */
export function subject(words: Word[], at: number): Subject | null {
  const place = beforeAdverbs(words, at)
  const before = words[place - 1], word = words[place]
  if (word.tag === 'PRP' || word.low === 'i' || is(word, SOMEBODY)) return pronounSubject(words, place, at)
  // "No one", "every one"
  if (word.low === 'one' && is(before, 'no every') && opens(words[place - 2])) {
    return { number: 'one', from: place - 1, head: place }
  }
  return pointing(words, place, at) ?? nounSubject(words, place, at)
}

/** "This are", "those was" at the head of a sentence */
function pointing(words: Word[], place: number, at: number): Subject | null {
  const before = words[place - 1], word = words[place]
  if (!is(word, 'this that these those') || !is(words[at], 'are were is was have has')) return null
  const heads = isEdge(before)
    || before.low === ',' && word.low !== 'that'
    || word.low !== 'that' && is(before, 'but and') && is(words[place - 2], 'EDGE , ; .')
  return heads ? { number: is(word, 'these those') ? 'many' : 'one', from: place, head: place } : null
}

const ONE = set('he she it')
const MANY = set('we they you')
/** "Outside it were the masts": what is there follows the verb. */
const PLACES = set(`
  above across along alongside around before behind below beneath beside between beyond by from in inside near nearby on
  opposite out outside over past round through throughout under underneath up with within without`)

function pronounSubject(words: Word[], place: number, at: number): Subject | null {
  const outer = words[place - 2], before = words[place - 1], word = words[place]
  // "My mother and he go", "did he go", "made it go"
  if (is(before, 'and or nor') && !is(outer, ', ; . EDGE')) {
    if (is(word, SUBJECTS)) return coupled(words, place)
    if (tagged(outer, 'NN* PRP*')) return null
  }
  if (is(before, AUXILIARY) || is(before, "not n't")) return null
  if (word.low === 'i') return isName(before) || is(before, '_ / & -') ? null : { number: 'I', from: place, head: place }
  if (before.low === ']') return null
  const asked = is(before, 'long much many far often well hard fast') && outer.low === 'how'
  const related = word.low === 'you' && isNoun(before) && words[at].tag === 'VBZ' && !is(words[at], 'is has')
  const led = before.tag === 'RB' && isEdge(outer) && !is(before, PLACES)
  if (!is(word, SUBJECTS) && !opens(before) && !asked && !related && !led) return null
  if (is(word, ONE) || is(word, SOMEBODY)) return { number: 'one', from: place, head: place }
  return is(word, MANY) ? { number: 'many', from: place, head: place } : null
}

/** A noun phrase or two, with what hangs on it: "the man in the gray coat". */
function nounSubject(words: Word[], place: number, at: number): Subject | null {
  const last = words[place]
  if (!isNoun(last) || is(last, 'few many most several more less some all both none others')) return null
  const joined = coupled(words, place)
  if (joined) return joined
  let head = place
  let from = phraseFrom(words, head)
  for (let hops = 0; hops < 2 && is(words[from - 1], HANGING) && isNoun(words[from - 2]); hops++) {
    head = from - 2
    from = phraseFrom(words, head)
  }
  const outer = words[from - 2], edge = words[from - 1], first = words[from]
  // Quotation marks around a word
  if (is(edge, '" “ ‘') && (!first.spoken || !is(outer, 'EDGE , . : ; ! ? — –'))) return null
  // "All that changes is"
  if (edge.low === 'that' && is(outer, 'all everything what something')) return null
  // "Water that freezes expands"
  if (is(edge, 'that which who') && isNoun(outer) && from === place && may(last, 'VBZ')) return null
  if (is(edge, 'how what which whose') || is(last, 'hell heck devil')) return null
  if (first.low.endsWith('ing') && from < head) return null
  // Two nouns in a row, of which the first is many
  if (words.slice(from, head).some(({ tag }, no) =>
    tag === 'NNS' && words[from + no + 1].tag !== 'POS' && words[from + no + 1].low !== "'s")) return null
  // "This morning came", "every day goes"
  if (is(first, 'this that every each one next last some all')
    && is(words[head], 'time day morning evening night afternoon week month year summer winter way moment')
    && !is(words[at], 'is was has are were')) return null
  return leading(words, { place, from, head, at }) ? numbered(words, { place, from, head, at }) : null
}
const HANGING = set('of in on with from for at near behind under about around to above below inside')

/** A noun phrase from its first word to the one that gives it its number, with the noun that ends it and the verb behind. */
interface Phrase { place: number; from: number; head: number; at: number }

/** Whether a clause may begin with a noun phrase. */
function leading(words: Word[], { place, from, head, at }: Phrase): boolean {
  const outer = words[from - 2], edge = words[from - 1]
  const many = manyNouns(words[head])
  const toldBefore = (to: number) => words.slice(Math.max(0, from - 14), to).some(isFiniteVerb)
  // "Elizabeth, Kitty, and Darcy were"
  if (edge.low === 'and' && outer.low === ',' && tagged(words[from - 3], 'NN NNP') && !isSmall(words[from - 3])) return false
  // Behind a comma "but" opens a clause, and so may "and".
  if (outer.low === ',' && edge.low === 'but') return true
  if (outer.low === ',' && edge.low === 'and' && (many || is(words[at], 'are were have')) && toldBefore(from - 2)) return true
  // "He stopped and the dogs were"
  if (edge.low === 'and'
    && many
    && tagged(outer, 'VB* RB RP JJ')
    && !(outer.tag === 'JJ' && words[from].tag === 'JJ')
    && toldBefore(from - 1)) return true
  if (edge.low === ','
    && many
    && outer.tag !== 'JJ'
    && head === place
    && !has(words.slice(place - 12, from), 'and')) return true
  const adverb = edge.tag === 'RB' && isEdge(outer) && !is(edge, 'not only even so')
  const second = isDeterminer(words[from]) && tagged(edge, 'RB NN NNP PRP') && subordinate(words, from)
  if (!adverb && !second && !opens(edge)) return false
  if (is(edge, 'and or nor as like but than ,') && !comma(words, from)) return false
  return !(/^(?:wh|how)/.test(edge.low) && isVerb(words[from]))
}

/** Whether a noun phrase is one or many; null where that cannot be told. */
function numbered(words: Word[], { place, from, head, at }: Phrase): Subject | null {
  const edge = words[from - 1], first = words[from], noun = words[head], verb = words[at]
  const one: Subject = { number: 'one', from, head }
  const many: Subject = { number: 'many', from, head }
  if (noun.low === 'police') return many
  if (is(noun, SOMEBODY) && from === head) return one
  // "England were two up": a name may be a side's or a firm's.
  if (noun.tag === 'NNP' && head === place && named(words, from, head)) {
    if (titled(words, from)) return one
    if (!is(verb, 'are have were') && may(noun, 'NNP')) return one
  }
  // "Ten miles is a long way"
  if (is(noun, AMOUNTS)
    && (from === head || words.slice(from, head + 1).some(word => may(word, 'CD') || is(word, 'few many several last next past')))) return null
  if (manyNouns(noun)) return many
  if (!oneNoun(noun)) return null
  // "Technology are everywhere"
  if ((from === place || isEdge(edge) && head === place && !tagged(first, 'DT CD PRP$'))
    && is(edge, 'EDGE ,')
    && is(verb, 'are have')
    && may(verb, 'VBP')) return one
  return isDeterminer(first) && !is(first, 'all both some any no half these those') ? one : null
}

/** Whether a sentence opens with a clause that a subject may follow without a comma: "When she came home the lights". */
const subordinate = (words: Word[], from: number): boolean =>
  is(words[FIRST], 'when if as while because after before since until once although though')
    && words.slice(FIRST, from).filter(isFiniteVerb).length === 1

const TITLES = set('miss mr mrs ms dr lady lord sir aunt uncle captain colonel professor doctor king queen prince princess')
/** Whether a name is somebody's: "Mr. Tilney", "Aunt Mary". */
const titled = (words: Word[], from: number): boolean =>
  words[from - 1].low === '.' && is(words[from - 2], 'mr mrs ms dr') || is(words[from], TITLES)

/** A single name, as "Tom" or "Anna Smith". */
const named = (words: Word[], from: number, to: number): boolean => to - from < 2
  && words.slice(from, to + 1).every(({ tag, text }) => tag === 'NNP' && /^\p{Lu}\p{Ll}+$/u.test(text))
  && !may(words[to], 'NNPS')
  && !is(words[to], 'pray better lord god heaven please hell')

/** "My sister and I", "Tom and the dog" at the head of a sentence, ending at a place. */
function coupled(words: Word[], to: number): Subject | null {
  const second = words[to].low === 'i' ? to : phraseFrom(words, to)
  const kin = is(words[to], SOMEONE)
    && is(words[to - 2], SOMEONE)
    && words[to - 1].low === 'and'
    && words[to - 3].tag === 'PRP$'
  // "My friend and neighbour" is one.
  if (words[second - 1].low !== 'and') return null
  if (words[second - 2].low === 'friend' && second === to) return null
  if (!kin && !tagged(words[second], 'DT PRP$ NNP PRP')) return null
  const first = words[second - 2]
  if (!tagged(first, 'NN NNS NNP NNPS PRP')) return null
  if (first.tag === 'NNS' && may(first, 'VBZ') && isNoun(words[second - 3])) return null
  if (is(first, 'him her them me us')) return null
  const from = first.tag === 'PRP' ? second - 2 : phraseFrom(words, second - 2)
  // An inn or a book: "The Fox and Hounds", "his War and Peace"
  if (isDeterminer(words[from]) && second === to && [first, words[to]].every(({ text }) => /^\p{Lu}/u.test(text))) return null
  if (!tagged(words[from], 'DT PRP$ NNP PRP')) return null
  if (is(words[from], 'each every no this that all')) return null
  if (!is(words[from - 1], 'EDGE " “ that how when because if where while') && !comma(words, from)) return null
  if (is(words[from - 1], AUXILIARY)) return null
  return { number: 'many', from, head: second - 2 }
}

/** Whether a comma in front of a subject parts it from a short opening, as in "In the morning, the dogs". */
function comma(words: Word[], from: number): boolean {
  if (words[from - 1].low !== ',') return false
  const place = back(words, from - 2, ', ; : . ! ? “ " ”')
  return !words[place].low
    && from - place < 7
    && (tagged(words[place + 1], 'IN RB NN NNP WRB')
      || is(words[from - 2], 'days day morning evening night year time week summer winter'))
}

/** Verbs behind which a plain form stands for any person: "they insisted that he go". */
const ASKING = /^(?:insist|suggest|demand|recommend|ask|requir|propos|order|request|important|essential|necessary|vital|urg|advis|prefer|wish|crucial|imperative|command|decree|beg|desir|lest$|better$|fitting|proper$|agreed?$|instruct|plead|ruled?$|voted?$|moved?$|pray|god$|heaven|determin|condition|provided$|though$|long$|stipulat|directed|intent|ensure)/
/** Words that send a plain verb behind their object: "let the dog go", "saw the man fall". */
export const SENDING = set(`
  let lets letting make makes made making see sees saw seen seeing hear hears heard hearing watch watched watching feel felt
  help helps helped helping have has had having bid bade notice noticed do does did can could will would shall should may
  might must 'll 'd ca wo need dare whether observe observed listen rather sooner n't to than nor`)
/** Whether a plain verb behind the subject may be no finite one. */
export function subjunctive(words: Word[], { from }: Subject): boolean {
  for (let place = from - 1, steps = 0; words[place].low && steps < 9 && !is(words[place], '. ; : ! ?'); place--, steps++) {
    if (ASKING.test(words[place].low)) return true
    if (is(words[place], SENDING)
      && (steps < 3 && words[from - 1].low !== 'that'
        || is(words[place], "do does did can could will would shall should may might must 'll to whether rather let make made")
          && !has(words.slice(place + 1, from), 'that because when if but while so ,'))) return true
  }
  return false
}
