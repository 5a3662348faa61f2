import { SOMEONE } from './usual'
import { isNoun, isVerb, may, opens, set, type Word } from './line'

// Who does what in a sentence: the subject of a verb, and whether it is one or many.

export type Number = 'one' | 'many' | 'I'
export interface Subject {
  number: Number
  /** Its first word, and the one that gives it its number. */
  from: number
  head: number
}

const ONE = set('he she it')
const MANY = set('we they you')
export const SOMEBODY = set('everybody everyone somebody someone nobody anybody anyone everything nothing something anything')
export const SUBJECTS = set('i he she we they')
export const AUXILIARY = set("do does did can cannot could will would shall should may might must 'll 'd 's ca wo is are was were am has have had sha ai")

/** Where the adverbs in front of a place begin. */
export function beforeAdverbs(words: Word[], at: number): number {
  let place = at - 1
  // "The danger, however, was"
  if (words[place].low === ',') {
    const inner = /^(?:however|indeed|therefore|though|perhaps|too|moreover|certainly|unfortunately|nevertheless)$/.test(words[place - 1].low) ? place - 2 : /^(?:of course|in fact|after all|at least|in short)$/.test(`${words[place - 2].low} ${words[place - 1].low}`) ? place - 3 : 0
    if (words[inner]?.low === ',') place = inner - 1
  }
  if (/^(?:itself|himself|herself|themselves|alone)$/.test(words[place].low) && isNoun(words[place - 1])) place--
  while (words[place].low === 'here' && words[place - 1].tag.startsWith('NN') || words[place].tag.startsWith('RB') && !/^(?:not|n't|cannot|so|here|there|then|now|nor|once|as|too)$/.test(words[place].low) || /^(?:also|always|never|really|still|just|often|already|usually|only|both|all|each)$/.test(words[place].low) && /^(?:PRP|NN)/.test(words[place - 1].tag)) place--
  return place
}

/** Nouns that may go with a verb in the plural although they are one: "a number of people were". */
export const GATHERED = set(`number lot majority minority couple group pair variety range series handful bunch dozen hundred thousand million rest half quarter third part percent plenty crowd team staff crew police family people public
  band audience committee government company class army majority none kind sort type species means cattle dice fish sheep deer offspring youth faculty press media data pack host score load ton flock herd gang party clergy folk trio top selection array set stack pile heap total mix mixture
  proportion percentage fraction bulk remainder abundance multitude host succession assortment plethora wealth cast panel generation enemy townsfolk menfolk womenfolk kinfolk livestock poultry vermin kin yeomanry management mass great world jury choir orchestra regiment battalion platoon congregation council parish
  gallery opposition cabinet chorus convoy fleet guard garrison tribe troupe troop squad squadron ministry department firm board faction mob household court village school union league nobility aristocracy gentry peasantry fauna flora bacteria protozoa algae larvae body entourage retinue cavalry infantry artillery navy bench elite`)
/** Plurals that can be one thing or one amount. */
const ALWAYS_ONE = set('news series means politics mathematics physics economics ethics athletics species headquarters works barracks crossroads gallows lots thanks data media measles mumps billiards diabetes statistics linguistics gymnastics odds acoustics tactics remains states kudos')
export const AMOUNTS = set(`centuries generations ages years months weeks days hours minutes seconds miles dollars pounds euros cents feet inches meters metres kilometers kilometres degrees percent times
  leagues paces blocks doors streets rows strides floors flights storeys stories furlongs fathoms lengths nations kilos tons ounces yards steps sides thousands hundreds dozens moves points bucks credits gallons liters litres acres knots beers measures`)

/** Whether no verb but perhaps the one at a place can carry the clause around it. */
export function verbless(words: Word[], at: number): boolean {
  const finite = (word: Word) => /^(?:VB[ZPD]|MD)$/.test(word.tag)
  for (let place = at - 1; words[place].low && !/^[.;:!?,“”"]$/.test(words[place].low); place--) if (finite(words[place])) return false
  for (let place = at + 1; words[place].low && !/^(?:[.;:!?,“”"]|that|who|which|when|because|if|as|while|where|before|after|until|and|but|or)$/.test(words[place].low); place++) if (finite(words[place])) return false
  return true
}

const INSIDE = /^(?:DT|PDT|PRP\$|CD|JJ[RS]?|NNS?|NNPS?|POS|VBN)$/

/** Where the noun phrase that ends at a place begins. */
export function phraseFrom(words: Word[], to: number): number {
  let from = to
  while ((INSIDE.test(words[from - 1].tag) || words[from - 1].tag === 'RB' && /^(?:JJ|VBN)$/.test(words[from].tag) && words[from - 2].low !== '') && !/^(?:DT|PRP\$)$/.test(words[from].tag) || words[from - 1].tag === 'PDT') from--
  return from
}

export const oneNoun = (word: Word): boolean => word.tag === 'NN' && may(word, 'NN') && !may(word, 'NNS VBG') && !GATHERED.has(word.low) && word.text === word.low
const PAIRS = set('scissors trousers jeans glasses pants tweezers pliers binoculars spectacles shorts pyjamas pajamas tights')
export const manyNouns = (word: Word): boolean => PAIRS.has(word.low) || word.tag === 'NNS' && may(word, 'NNS') && !ALWAYS_ONE.has(word.low) && word.text === word.low

/** "Outside it were the masts": what is there follows the verb. */
const PLACES = set('above across along alongside around before behind below beneath beside between beyond by from in inside near nearby on opposite out outside over past round through throughout under underneath up with within without')

/** The subject that stands in front of a finite verb; null where it cannot be told surely. */
export function subject(words: Word[], at: number): Subject | null {
  const place = beforeAdverbs(words, at)
  const [word, before] = [words[place], words[place - 1]]
  // "Did he go", "my mother and he go", "made it go"
  const beside = /^(?:and|or|nor)$/.test(before.low) && !/^(?:[,;.]|)$/.test(words[place - 2].low)
  if (word.tag === 'PRP' || word.low === 'i' || SOMEBODY.has(word.low)) {
    if (beside && SUBJECTS.has(word.low)) return coupled(words, place)
    if (beside && /^(?:NN|PRP)/.test(words[place - 2].tag) || AUXILIARY.has(before.low) || /^(?:not|n't)$/.test(before.low)) return null
    if (word.low === 'i') return /^NNP/.test(before.tag) || /^[_/&-]$/.test(before.low) ? null : { number: 'I', from: place, head: place }
    const asked = /^(?:long|much|many|far|often|well|hard|fast)$/.test(before.low) && words[place - 2].low === 'how'
    const related = word.low === 'you' && before.tag.startsWith('NN') && words[at].tag === 'VBZ' && !/^(?:is|has)$/.test(words[at].low)
    const led = before.tag === 'RB' && words[place - 2].low === '' && !PLACES.has(before.low)
    if (before.low === ']' || !SUBJECTS.has(word.low) && !opens(before) && !asked && !related && !led) return null
    if (ONE.has(word.low) || SOMEBODY.has(word.low)) return { number: 'one', from: place, head: place }
    return MANY.has(word.low) ? { number: 'many', from: place, head: place } : null
  }
  if (word.low === 'one' && /^(?:no|every)$/.test(before.low) && opens(words[place - 2])) return { number: 'one', from: place - 1, head: place }
  // "This are", "those was" at the head of a sentence
  if (/^(?:this|that|these|those)$/.test(word.low)
    && (before.low === '' || before.low === ',' && word.low !== 'that' || word.low !== 'that' && /^(?:but|and)$/.test(before.low) && /^[,;.]?$/.test(words[place - 2].low))
    && /^(?:are|were|is|was|have|has)$/.test(words[at].low)) return { number: /^th[eo]se$/.test(word.low) ? 'many' : 'one', from: place, head: place }
  if (!isNoun(word) || /^(?:few|many|most|several|more|less|some|all|both|none|others)$/.test(word.low)) return null
  const joined = coupled(words, place)
  if (joined) return joined
  let head = place
  let from = phraseFrom(words, head)
  for (let hops = 0; hops < 2 && /^(?:of|in|on|with|from|for|at|near|behind|under|about|around|to|above|below|inside)$/.test(words[from - 1].low) && isNoun(words[from - 2]); hops++) {
    head = from - 2
    from = phraseFrom(words, head)
  }
  const edge = words[from - 1]
  const outer = words[from - 2]
  // Quotation marks around a word, and "all that changes is".
  if (/^["“‘]$/.test(edge.low) && (!words[from].spoken || !/^[,.:;!?—–]?$/.test(outer.low)) || /^(?:how|what|which|whose)$/.test(edge.low) || /^(?:hell|heck|devil)$/.test(word.low) || words[from].low.endsWith('ing') && from < head || edge.low === 'that' && /^(?:all|everything|what|something)$/.test(outer.low)) return null
  if (words.slice(from, head).some((word, no) => word.tag === 'NNS' && words[from + no + 1].tag !== 'POS' && words[from + no + 1].low !== "'s") || /^(?:this|that|every|each|one|next|last|some|all)$/.test(words[from].low)
    && /^(?:time|day|morning|evening|night|afternoon|week|month|year|summer|winter|way|moment)$/.test(words[head].low) && !/^(?:is|was|has|are|were)$/.test(words[at].low)) return null
  // Behind a comma "but" opens a clause, and so may "and".
  const turned = outer.low === ','
    && (edge.low === 'but' || edge.low === 'and' && (manyNouns(words[head]) || /^(?:are|were|have)$/.test(words[at].low)) && words.slice(Math.max(0, from - 14), from - 2).some(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)))
  // "Elizabeth, Kitty, and Darcy were"
  if (edge.low === 'and' && outer.low === ',' && /^NNP?$/.test(words[from - 3].tag) && words[from - 3].text !== words[from - 3].low) return null
  const many = manyNouns(words[head])
  const second = edge.low === 'and' && many && /^(?:VB[A-Z]?|RB|RP|JJ)$/.test(outer.tag) && !(outer.tag === 'JJ' && words[from].tag === 'JJ')
    && words.slice(Math.max(0, from - 14), from - 1).some(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)) || edge.low === ',' && outer.tag !== 'JJ' && many && head === place
    && words.slice(place - 12, from).every(({ low }) => low !== 'and')
  const lead = edge.tag === 'RB' && outer.low === '' && !/^(?:not|only|even|so)$/.test(edge.low)
  if (!turned && !second && !lead && !opens(edge) && !(/^(?:DT|PRP\$)$/.test(words[from].tag) && /^(?:RB|NN|NNP|PRP)$/.test(edge.tag) && subordinate(words, from))
    || !turned && !second && /^(?:and|or|nor|as|like|but|than|,)$/.test(edge.low) && !comma(words, from) || /^(?:wh|how)/.test(edge.low) && isVerb(words[from])) return null
  const noun = words[head]
  if (noun.low === 'police') return { number: 'many', from, head }
  // "England were two up": a name may be a side's or a firm's.
  const side = /^(?:are|have|were)$/.test(words[at].low) && !titled(words, from)
  if (SOMEBODY.has(noun.low) && from === head || !side && noun.tag === 'NNP' && head === place && named(words, from, head)
    && (titled(words, from) || may(noun, 'NNP') || /^(?:have|were)$/.test(words[at].low) && !noun.low.endsWith('s'))) return { number: 'one', from, head }
  // "Ten miles is a long way"
  if (AMOUNTS.has(noun.low) && words.slice(from, head + 1).some(({ tag, low }) => tag === 'CD' || /^(?:few|many|several|last|next|past)$/.test(low) || from === head)) return null
  if (manyNouns(noun)) return { number: 'many', from, head }
  // "Technology are everywhere"
  if (oneNoun(noun) && (from === place || edge.low === '' && head === place && !/^(?:DT|CD|PRP\$)$/.test(words[from].tag)) && /^,?$/.test(edge.low)
    && /^(?:are|have)$/.test(words[at].low) && may(words[at], 'VBP')) return { number: 'one', from, head }
  return oneNoun(noun) && /^(?:DT|PRP\$)$/.test(words[from].tag)
    && !/^(?:all|both|some|any|no|half|these|those)$/.test(words[from].low) ? { number: 'one', from, head } : null
}

/** Whether a sentence opens with a clause that a subject at a place may follow without a comma: "When she came home the lights". */
function subordinate(words: Word[], from: number): boolean {
  const first = words.findIndex(word => word.low !== '')
  return /^(?:when|if|as|while|because|after|before|since|until|once|although|though)$/.test(words[first].low)
    && words.slice(first, from).filter(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)).length === 1
}

/** Whether a name is somebody's: "Mr. Tilney", "Aunt Mary". */
const titled = (words: Word[], from: number): boolean => words[from - 1].low === '.' && /^(?:mr|mrs|ms|dr)$/.test(words[from - 2].low) || /^(?:miss|mr|mrs|ms|dr|lady|lord|sir|aunt|uncle|captain|colonel|professor|doctor|king|queen|prince|princess)$/.test(words[from].low)

/** A single name, as "Tom" or "Anna Smith". */
const named = (words: Word[], from: number, to: number): boolean => to - from < 2
  && words.slice(from, to + 1).every(({ tag, text }) => tag === 'NNP' && /^\p{Lu}\p{Ll}+$/u.test(text)) && !may(words[to], 'NNPS')
  && !/^(?:pray|better|lord|god|heaven|please|hell)$/.test(words[to].low)

/** "My sister and I", "Tom and the dog" at the head of a sentence, ending at a place. */
function coupled(words: Word[], to: number): Subject | null {
  const second = words[to].low === 'i' ? to : phraseFrom(words, to)
  const kin = SOMEONE.has(words[to].low) && SOMEONE.has(words[to - 2].low) && words[to - 1].low === 'and' && words[to - 3].tag === 'PRP$'
  // "My friend and neighbour" is one.
  if (words[second - 1].low !== 'and' || words[second - 2].low === 'friend' && second === to || !kin && !/^(?:DT|PRP\$|NNP|PRP)$/.test(words[second].tag)) return null
  const first = words[second - 2]
  if (!/^(?:NNP?S?|PRP)$/.test(first.tag) || first.tag === 'NNS' && may(first, 'VBZ') && words[second - 3].tag.startsWith('NN')
    || /^(?:him|her|them|me|us)$/.test(first.low)) return null
  const from = first.tag === 'PRP' ? second - 2 : phraseFrom(words, second - 2)
  // An inn or a book: "The Fox and Hounds", "his War and Peace"
  if (/^(?:DT|PRP\$)$/.test(words[from].tag) && second === to && [first, words[to]].every(({ text }) => /^\p{Lu}/u.test(text))) return null
  if (!/^(?:DT|PRP\$|NNP|PRP)$/.test(words[from].tag) || /^(?:each|every|no|this|that|all)$/.test(words[from].low)
    || !/^(?:["“]?|that|how|when|because|if|where|while)$/.test(words[from - 1].low) && !comma(words, from) || AUXILIARY.has(words[from - 1].low)) return null
  return { number: 'many', from, head: second - 2 }
}

/** Whether a comma in front of a subject parts it from a short opening, as in "In the morning, the dogs". */
function comma(words: Word[], from: number): boolean {
  if (words[from - 1].low !== ',') return false
  let place = from - 2
  while (words[place].low && !/^[,;:.!?“"”]$/.test(words[place].low)) place--
  return !words[place].low && from - place < 7
    && (/^(?:IN|RB|NNP?|WRB)$/.test(words[place + 1].tag) || /^(?:days|day|morning|evening|night|year|time|week|summer|winter)$/.test(words[from - 2].low))
}

/** Verbs behind which a plain form stands for any person: "they insisted that he go". */
const ASKING = /^(?:insist|suggest|demand|recommend|ask|requir|propos|order|request|important|essential|necessary|vital|urg|advis|prefer|wish|crucial|imperative|command|decree|beg|desir|lest$|better$|fitting|proper$|agreed?$|instruct|plead|ruled?$|voted?$|moved?$|pray|god$|heaven|determin|condition|provided$|though$|long$|stipulat|directed|intent|ensure)/
/** Words that send a plain verb behind their object: "let the dog go", "saw the man fall". */
const SENDING = /^(?:let|lets|letting|make|makes|made|making|see|sees|saw|seen|seeing|hear|hears|heard|hearing|watch|watched|watching|feel|felt|help|helps|helped|helping|have|has|had|having|bid|bade|notice|noticed|do|does|did|can|could|will|would|shall|should|may|might|must|'ll|'d|ca|wo|need|dare|whether|observe|observed|listen|rather|sooner|n't|to|than|nor)$/

/** Whether a plain verb behind the subject may be no finite one. */
export function plain(words: Word[], { from }: Subject): boolean {
  for (let place = from - 1, steps = 0; words[place].low && steps < 9 && !/^[.;:!?]$/.test(words[place].low); place--, steps++) {
    if (ASKING.test(words[place].low)) return true
    if (SENDING.test(words[place].low)
      && (steps < 3 && words[from - 1].low !== 'that' || /^(?:do|does|did|can|could|will|would|shall|should|may|might|must|'ll|to|whether|rather|let|make|made)$/.test(words[place].low) && !words.slice(place + 1, from).some(word => /^(?:that|because|when|if|but|while|so|,)$/.test(word.low)))) return true
  }
  return false
}
