import { GATHERED } from './nouns'
import { is, isDeterminer, isEdge, isFiniteVerb, isNoun, isSmall, may, set, tagged, type Word } from './words'

// Where a phrase begins and ends, and whether a clause has its verb.

export const oneNoun = (word: Word): boolean => word.tag === 'NN'
  && may(word, 'NN')
  && !may(word, 'NNS VBG')
  && !is(word, GATHERED)
  && isSmall(word)

const PAIRS = set('scissors trousers jeans glasses pants tweezers pliers binoculars spectacles shorts pyjamas pajamas tights')
/** Plurals that can be one thing or one amount. */
const ALWAYS_ONE = set(`
  news series means politics mathematics physics economics ethics athletics species headquarters works barracks crossroads
  gallows lots thanks data media measles mumps billiards diabetes statistics linguistics gymnastics odds acoustics tactics
  remains states kudos`)
export const manyNouns = (word: Word): boolean => is(word, PAIRS)
  || word.tag === 'NNS' && may(word, 'NNS') && !is(word, ALWAYS_ONE) && isSmall(word)

const INSIDE = set('DT PDT PRP$ CD JJ JJR JJS NN NNS NNP NNPS POS VBN')
/** Where the noun phrase that ends at a place begins. */
export function phraseFrom(words: Word[], to: number): number {
  let from = to
  while ((tagged(words[from - 1], INSIDE) || words[from - 1].tag === 'RB' && tagged(words[from], 'JJ VBN') && !isEdge(words[from - 2])) && !isDeterminer(words[from]) || words[from - 1].tag === 'PDT') from--
  return from
}

/** The noun behind a determiner and its adjectives; 0 where something else stands there or the noun goes on. */
export function nounBehind(words: Word[], at: number): number {
  let place = at + 1
  while (place < at + 5 && (tagged(words[place], 'JJ JJR JJS VBN VBG') && (isNoun(words[place + 1]) || words[place + 1].tag === 'JJ') || tagged(words[place], 'RB*') && words[place + 1].tag === 'JJ')) place++
  const [noun, next] = [words[place], words[place + 1]]
  if (!isNoun(noun) || !isSmall(noun) || !noun.space) return 0
  return isNoun(next) || tagged(next, 'JJ VBG POS CD NNP FW') || is(next, "- 's ' ’ / or old") ? 0 : place
}

/** Where the adverbs in front of a place begin. */
export function beforeAdverbs(words: Word[], at: number): number {
  let place = at - 1
  // "The danger, however, was"
  if (words[place].low === ',') {
    const inner = is(words[place - 1], 'however indeed therefore though perhaps too moreover certainly unfortunately nevertheless')
      ? place - 2
      : /^(?:of course|in fact|after all|at least|in short)$/.test(`${words[place - 2].low} ${words[place - 1].low}`)
      ? place - 3
      : 0
    if (words[inner]?.low === ',') place = inner - 1
  }
  if (is(words[place], 'itself himself herself themselves alone') && isNoun(words[place - 1])) place--
  while (words[place].low === 'here' && isNoun(words[place - 1]) || words[place].tag.startsWith('RB') && !is(words[place], "not n't cannot so here there then now nor once as too") || is(words[place], 'also always never really still just often already usually only both all each') && tagged(words[place - 1], 'PRP* NN*')) place--
  return place
}

/** Skips "not" and adverbs from a place on. */
export function pastAdverbs(words: Word[], at: number): number {
  let place = at
  while (words[place].low !== 'there' && is(words[place], "all both not n't ever never also always just only really still even already probably") || words[place].tag === 'RB' && words[place].low !== 'there' && !may(words[place], 'JJ NN IN VB VBD VBN')) place++
  return place
}

/** Whether no verb but perhaps the one at a place can carry the clause around it. */
export function verbless(words: Word[], at: number): boolean {
  const finite = (word: Word) => isFiniteVerb(word)
  for (let place = at - 1; words[place].low && !is(words[place], '. ; : ! ? , “ ” "'); place--) if (finite(words[place])) return false
  for (let place = at + 1; words[place].low && !is(words[place], '. ; : ! ? , “ ” " that who which when because if as while where before after until and but or'); place++) if (finite(words[place])) return false
  return true
}
