import { GATHERED } from './nouns'
import { ahead, back, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isSmall, may, set, tagged, type Word } from './words'

// Where a phrase begins and ends, and whether a clause has its verb.

/** Surely a noun that is one thing. */
export const oneNoun = (word: Word): boolean => word.tag === 'NN'
  && may(word, 'NN')
  && !may(word, 'NNS VBG')
  && !is(word, GATHERED)
  && isSmall(word)

/** Surely a noun that is several things. */
export const manyNouns = (word: Word): boolean => is(word, PAIRS)
  || word.tag === 'NNS' && may(word, 'NNS') && !is(word, ALWAYS_ONE) && isSmall(word)
const PAIRS = set('scissors trousers jeans glasses pants tweezers pliers binoculars spectacles shorts pyjamas pajamas tights')
/** Plurals that can be one thing or one amount. */
const ALWAYS_ONE = set(`
  news series means politics mathematics physics economics ethics athletics species headquarters works barracks crossroads
  gallows lots thanks data media measles mumps billiards diabetes statistics linguistics gymnastics odds acoustics tactics
  remains states kudos`)

/** Where the noun phrase that ends at a place begins. */
export function phraseFrom(words: Word[], to: number): number {
  let from = to
  for (;; from--) {
    const before = words[from - 1], first = words[from]
    if (before.tag === 'PDT') continue
    if (isDeterminer(first)) return from
    const adverb = before.tag === 'RB' && tagged(first, 'JJ VBN') && !isEdge(words[from - 2])
    if (!adverb && !tagged(before, INSIDE)) return from
  }
}
const INSIDE = set('DT PDT PRP$ CD JJ* NN* POS VBN')

/** The noun behind a determiner and its adjectives; 0 where something else stands there or the noun goes on. */
export function nounBehind(words: Word[], at: number): number {
  let place = at + 1
  for (; place < at + 5; place++) {
    const word = words[place], next = words[place + 1]
    const adjective = tagged(word, 'JJ* VBN VBG') && (isNoun(next) || next.tag === 'JJ')
    if (!adjective && !(tagged(word, 'RB*') && next.tag === 'JJ')) break
  }
  const noun = words[place], next = words[place + 1]
  if (!isNoun(noun) || !isSmall(noun) || !noun.space) return 0
  return isNoun(next) || tagged(next, 'JJ VBG POS CD FW') || is(next, "- 's ' ’ / or old") ? 0 : place
}

/** The last word in front of a place that is no adverb. */
export function beforeAdverbs(words: Word[], at: number): number {
  let place = at - 1
  // "The danger, however, was"
  if (words[place].low === ',') {
    const from = is(words[place - 1], 'however indeed therefore though perhaps too moreover certainly unfortunately nevertheless')
      ? place - 2
      : ASIDE.has(`${words[place - 2].low} ${words[place - 1].low}`) ? place - 3 : 0
    if (words[from]?.low === ',') place = from - 1
  }
  // "The king himself"
  if (is(words[place], 'itself himself herself themselves alone') && isNoun(words[place - 1])) place--
  for (;; place--) {
    const before = words[place - 1], word = words[place]
    if (word.low === 'here' && isNoun(before)) continue
    if (tagged(word, 'RB*') && !is(word, "not n't cannot so here there then now nor once as too")) continue
    if (!is(word, 'also always never really still just often already usually only both all each')) return place
    if (!tagged(before, 'PRP* NN*')) return place
  }
}
const ASIDE = new Set(['of course', 'in fact', 'after all', 'at least', 'in short'])

/** The first word from a place on that is neither "not" nor an adverb. */
export function pastAdverbs(words: Word[], at: number): number {
  for (let place = at; ; place++) {
    const word = words[place]
    if (word.low === 'there') return place
    if (is(word, "all both not n't ever never also always just only really still even already probably")) continue
    if (word.tag !== 'RB' || may(word, 'JJ NN IN VB VBD VBN')) return place
  }
}

/** Whether no verb but perhaps the one at a place can carry the clause around it. */
export function verbless(words: Word[], at: number): boolean {
  const from = back(words, at - 1, '. ; : ! ? , “ ” "')
  if (words.slice(from + 1, at).some(isFiniteVerb)) return false
  const to = ahead(words, at + 1, CLAUSE_ENDS)
  return !words.slice(at + 1, to).some(isFiniteVerb)
}
const CLAUSE_ENDS = set(`
  . ; : ! ? , “ ” " that who which when because if as while where before after until and but or`)
