import { AMOUNTS, SOMEONE } from './nouns'
import { beforeAdverbs, manyNouns, oneNoun, phraseFrom } from './phrases'
import { AUXILIARY, back, has, is, isDeterminer, isEdge, isFiniteVerb, isName, isNoun, isSmall, isVerb, may, opens, set, SOMEBODY, SUBJECTS, tagged, type Word } from './words'

// Who does what in a sentence: the subject of a verb, and whether it is one or many.

export type Number = 'one' | 'many' | 'I'

interface Subject {
  number: Number
  /** Its first word, and the one that gives it its number. */
  from: number
  head: number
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

/** "Outside it were the masts": what is there follows the verb. */
const PLACES = set(`
  above across along alongside around before behind below beneath beside between beyond by from in inside near nearby on
  opposite out outside over past round through throughout under underneath up with within without`)
const ONE = set('he she it')
const MANY = set('we they you')
/** Whether a sentence opens with a clause that a subject at a place may follow without a comma: "When she came home the lights". */
function subordinate(words: Word[], from: number): boolean {
  const first = words.findIndex(word => !isEdge(word))
  return is(words[first], 'when if as while because after before since until once although though')
    && words.slice(first, from).filter(isFiniteVerb).length === 1
}

/** Whether a name is somebody's: "Mr. Tilney", "Aunt Mary". */
const titled = (words: Word[], from: number): boolean => words[from - 1].low === '.' && is(words[from - 2], 'mr mrs ms dr')
  || is(words[from], 'miss mr mrs ms dr lady lord sir aunt uncle captain colonel professor doctor king queen prince princess')

/** A single name, as "Tom" or "Anna Smith". */
const named = (words: Word[], from: number, to: number): boolean => to - from < 2
  && words.slice(from, to + 1).every(({ tag, text }) => tag === 'NNP' && /^\p{Lu}\p{Ll}+$/u.test(text)) && !may(words[to], 'NNPS')
  && !is(words[to], 'pray better lord god heaven please hell')

/** The subject that stands in front of a finite verb; null where it cannot be told surely. */
export function subject(words: Word[], at: number): Subject | null {
  const place = beforeAdverbs(words, at)
  const [word, before] = [words[place], words[place - 1]]
  // "Did he go", "my mother and he go", "made it go"
  const beside = is(before, 'and or nor') && !is(words[place - 2], ', ; . EDGE')
  if (word.tag === 'PRP' || word.low === 'i' || is(word, SOMEBODY)) {
    if (beside && is(word, SUBJECTS)) return coupled(words, place)
    if (beside && tagged(words[place - 2], 'NN* PRP*') || is(before, AUXILIARY) || is(before, "not n't")) return null
    if (word.low === 'i') return isName(before) || is(before, '_ / & -') ? null : { number: 'I', from: place, head: place }
    const asked = is(before, 'long much many far often well hard fast') && words[place - 2].low === 'how'
    const related = word.low === 'you' && isNoun(before) && words[at].tag === 'VBZ' && !is(words[at], 'is has')
    const led = before.tag === 'RB' && isEdge(words[place - 2]) && !is(before, PLACES)
    if (before.low === ']' || !is(word, SUBJECTS) && !opens(before) && !asked && !related && !led) return null
    if (is(word, ONE) || is(word, SOMEBODY)) return { number: 'one', from: place, head: place }
    return is(word, MANY) ? { number: 'many', from: place, head: place } : null
  }
  if (word.low === 'one'
    && is(before, 'no every')
    && opens(words[place - 2])) return { number: 'one', from: place - 1, head: place }
  // "This are", "those was" at the head of a sentence
  if (is(word, 'this that these those')
    && (isEdge(before)
      || before.low === ',' && word.low !== 'that'
      || word.low !== 'that' && is(before, 'but and') && is(words[place - 2], 'EDGE , ; .'))
    && is(words[at], 'are were is was have has')) return { number: is(word, 'these those') ? 'many' : 'one', from: place, head: place }
  if (!isNoun(word) || is(word, 'few many most several more less some all both none others')) return null
  const joined = coupled(words, place)
  if (joined) return joined
  let head = place
  let from = phraseFrom(words, head)
  for (let hops = 0; hops < 2 && is(words[from - 1], 'of in on with from for at near behind under about around to above below inside') && isNoun(words[from - 2]); hops++) {
    head = from - 2
    from = phraseFrom(words, head)
  }
  const edge = words[from - 1]
  const outer = words[from - 2]
  // Quotation marks around a word, and "all that changes is".
  if (is(edge, '" “ ‘') && (!words[from].spoken || !is(outer, 'EDGE , . : ; ! ? — –'))) return null
  if (is(edge, 'how what which whose') || is(word, 'hell heck devil')) return null
  if (words[from].low.endsWith('ing') && from < head) return null
  if (edge.low === 'that' && is(outer, 'all everything what something')) return null
  if (words.slice(from, head).some((word, no) => word.tag === 'NNS' && words[from + no + 1].tag !== 'POS' && words[from + no + 1].low !== "'s")) return null
  if (is(words[from], 'this that every each one next last some all')
    && is(words[head], 'time day morning evening night afternoon week month year summer winter way moment')
    && !is(words[at], 'is was has are were')) return null
  // Behind a comma "but" opens a clause, and so may "and".
  const turned = outer.low === ','
    && (edge.low === 'but'
      || edge.low === 'and'
        && (manyNouns(words[head]) || is(words[at], 'are were have'))
        && words.slice(Math.max(0, from - 14), from - 2).some(isFiniteVerb))
  // "Elizabeth, Kitty, and Darcy were"
  if (edge.low === 'and' && outer.low === ',' && tagged(words[from - 3], 'NN NNP') && !isSmall(words[from - 3])) return null
  const many = manyNouns(words[head])
  const second = edge.low === 'and'
      && many
      && tagged(outer, 'VB* RB RP JJ')
      && !(outer.tag === 'JJ' && words[from].tag === 'JJ')
      && words.slice(Math.max(0, from - 14), from - 1).some(isFiniteVerb)
    || edge.low === ','
      && outer.tag !== 'JJ'
      && many
      && head === place
      && words.slice(place - 12, from).every(({ low }) => low !== 'and')
  const lead = edge.tag === 'RB' && isEdge(outer) && !is(edge, 'not only even so')
  if (!turned
    && !second
    && !lead
    && !opens(edge)
    && !(isDeterminer(words[from]) && tagged(edge, 'RB NN NNP PRP') && subordinate(words, from))) return null
  if (!turned && !second && is(edge, 'and or nor as like but than ,') && !comma(words, from)) return null
  if (/^(?:wh|how)/.test(edge.low) && isVerb(words[from])) return null
  const noun = words[head]
  if (noun.low === 'police') return { number: 'many', from, head }
  // "England were two up": a name may be a side's or a firm's.
  const side = is(words[at], 'are have were') && !titled(words, from)
  if (is(noun, SOMEBODY) && from === head
    || !side
      && noun.tag === 'NNP'
      && head === place
      && named(words, from, head)
      && (titled(words, from)
        || may(noun, 'NNP')
        || is(words[at], 'have were') && !noun.low.endsWith('s'))) return { number: 'one', from, head }
  // "Ten miles is a long way"
  if (is(noun, AMOUNTS)
    && words.slice(from, head + 1).some(word => word.tag === 'CD' || is(word, 'few many several last next past') || from === head)) return null
  if (manyNouns(noun)) return { number: 'many', from, head }
  // "Technology are everywhere"
  if (oneNoun(noun)
    && (from === place || isEdge(edge) && head === place && !tagged(words[from], 'DT CD PRP$'))
    && is(edge, 'EDGE ,')
    && is(words[at], 'are have')
    && may(words[at], 'VBP')) return { number: 'one', from, head }
  return oneNoun(noun) && isDeterminer(words[from])
    && !is(words[from], 'all both some any no half these those') ? { number: 'one', from, head } : null
}

/** Verbs behind which a plain form stands for any person: "they insisted that he go". */
const ASKING = /^(?:insist|suggest|demand|recommend|ask|requir|propos|order|request|important|essential|necessary|vital|urg|advis|prefer|wish|crucial|imperative|command|decree|beg|desir|lest$|better$|fitting|proper$|agreed?$|instruct|plead|ruled?$|voted?$|moved?$|pray|god$|heaven|determin|condition|provided$|though$|long$|stipulat|directed|intent|ensure)/
/** Words that send a plain verb behind their object: "let the dog go", "saw the man fall". */
const SENDING = set(`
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
