/*
 * Tells possessives from the contractions and adverbs that sound like them, such as "its" and
 * "it's" or "their", "there" and "they're". `owned` looks for a noun the possessive could belong
 * to. On top of it `bare` argues that a possessive cannot be right, and `owning` that a
 * contraction cannot be. The rules add cases for single words and decide which of the two applies.
 * The order of the tests matters throughout: exceptions come before the broad patterns they limit.
 * The word lists stand in where tags are unreliable, since a misspelt word may mislead the tagging
 * around it.
 */
import { verbless } from './clause'
import { COUNTED, SOMEONE } from './usual'
import { ends, isNoun, isVerb, mark, may, opens, set, type Rule, type Word } from './line'

// "its", "your", "their" and "whose" belong to a noun; "it's", "you're", "they're" and "who's" hold a verb. What follows
// tells them apart: a noun phrase without an article of its own, or something else.

const MODIFIER = /^(?:JJ[RS]?|VBN|VBG|CD|RB[RS]?)$/
/** Words that are no noun behind a possessive although they can be one elsewhere. */
const NO_NOUN = set('late ok okay welcome right wrong kidding joking dead alive lost true false cool safe mad fine good bad all ready sorry sure early alone afraid fair clear hard easy dark cold hot warm great nice strange sad funny possible important impossible busy tired angry')

/** Where the noun stands that a possessive at `at` can belong to; 0 where there is none. */
export function owned(words: Word[], at: number): number {
  // "gonna" and its like need a subject with a verb before them, so no noun is sought behind them.
  if (/^(?:gonna|gotta|wanna)$/.test(words[at + 1].low)) return 0
  // Looks at up to six words. In "its old grey walls" it passes "old" and "grey" as modifiers and
  // returns the place of "walls".
  for (let place = at + 1; place < at + 7; place++) {
    const word = words[place]
    // A bracket behind at least one modifier is taken as the noun's place, as what it holds may be
    // anything.
    if (/^[({]$/.test(word.low) && place > at + 1) return place
    // Quotation marks, commas and hyphens may stand inside a noun phrase, and so may "and" between
    // two modifiers, as in "its old and grey walls".
    if (/^["“‘'’,_*({\[]$/.test(word.low) || word.low === '-' || (word.low === 'and' || word.low === 'or' || word.low === 'but' || word.low === 'yet') && MODIFIER.test(words[place - 1].tag) && place > at + 1) continue
    // "today" behind a modifier shows that the phrase ended without a noun, as in "your late
    // today". With "'s" it is a possessor, and the search goes on.
    if (/^(?:today|tomorrow|yesterday|tonight)$/.test(word.low) && place > at + 1 && words[place + 1].low !== "'s") return 0
    // Foreign words, interjections and the listed words can fill the noun's place though they are
    // not tagged as nouns. "dead" at the end does not, for "your dead." is more likely a
    // statement.
    if (isNoun(word) || word.tag === 'FW' || word.tag === 'UH'
      || /^(?:own|best|worst|most|utmost|very|being|having|doing|undoing|will|young|dead|first|last)$/.test(word.low) && !(word.low === 'dead' && ends(words[place + 1]))) return place
    if (word.tag === 'POS') continue
    if (!MODIFIER.test(word.tag)) return 0
  }
  // Six words of modifiers with no noun give `at` itself. That is neither 0 nor a place behind the
  // possessive, so callers who need a real noun must also compare the result with `at`.
  return at
}

const NEVER = /^(?:DT|PDT|PRP|PRP\$|IN|WP|WRB|WDT|TO|EX|MD)$/
/**
 * Words that hardly begin a noun phrase, so they speak for the contraction once `owned` has found
 * no noun.
 */
const SURE = set('a an the not been so too always never also just probably still already gonna here really only almost either nearly')

/** Whether the words behind a possessive cannot be its noun phrase. */
function bare(words: Word[], at: number): boolean {
  // True means that a contraction was meant. The exits that return false come first, because the
  // tests below would misread those phrases.
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  if (/^(?:being|having|will|might|undead|behind|beloved|elderly|betrothed|every|only|other)$/.test(next.low) || /^(?:being|having)$/.test(after.low)) return false
  // "its once proud gates", "its by now familiar smell", "Their all was in that boat"
  if (/^(?:once|by|then)$/.test(next.low) || next.low === 'all' && (isVerb(after) && after.tag !== 'VBN' && after.tag !== 'VBG' || ends(after))) return false
  // "Your what?"
  if (ends(next) || !next.space || next.low === '"' || next.text !== next.low || next.low === 'what' && ends(after)) return false
  if (/^(?:a|an|the|been)$/.test(next.low)) return true
  // Articles, pronouns, prepositions and the like cannot follow a possessive, unless the word can
  // also be read as a noun or adjective.
  if (NEVER.test(next.tag) && !may(next, 'NN NNS JJ')) return true
  if (NO_NOUN.has(next.low) && ends(after) && next.low !== 'own') return true
  // A noun within reach settles it for the possessive. So does an "-ing" word with a comma before
  // or a finite verb later: in "your leaving early was rude" it is itself the noun.
  if (owned(words, at) || next.tag === 'VBG' && (before.low === ',' || words.slice(at + 2).some(({ tag }) => /^(?:VB[DZP]|MD)$/.test(tag)))) return false
  // "just" is spared before a possible noun, as in "your just reward".
  if (SURE.has(next.low)) return !(next.low === 'just' && may(after, 'NN'))
  // A finite verb two words on makes the next word its likely subject, and a subject can belong to
  // someone.
  if (/^(?:MD|VB[DZP])$/.test(after.tag)) return false
  if (next.low === 'right' && /^(?:to|of)$/.test(after.low)) return false
  if (NO_NOUN.has(next.low) && (ends(after) || /^(?:IN|TO|PRP|DT|CC|WRB|RB)$/.test(after.tag))) return true
  // What is left is an adjective, participle or adverb with no noun behind it. An adjective that
  // can also be a noun gets the benefit of the doubt unless the sentence ends there.
  return /^(?:JJ[RS]?|VBG|VBN|RB)$/.test(next.tag) && !(next.tag === 'JJ' && may(next, 'NN') && !ends(after))
}

const its: Rule = ({ words }, at) => {
  const word = words[at]
  if (word.low !== 'its') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const yes = () => mark(at, at, "it's", 'The short form of “it is” or “it has” has an apostrophe.')
  // Covers short exclamations such as "Its very nice." The sentence must end behind the adjective
  // and hold no verb, which is what shows that "is" was swallowed.
  if (before.low === '' && /^(?:very|so|too|really|just|quite|pretty)$/.test(next.low) && may(after, 'JJ') && ends(words[at + 3]) && verbless(words, at)) return yes()
  if (opens(before) && (/^(?:raining|snowing)$/.test(next.low) || bare(words, at))) return yes()
  // "time" and "fun" are nouns, so `bare` would accept "its time". The word behind gives the
  // answer: in "Its time to go" the "to" shows a statement.
  if (/^(?:time|fun|nice|cold|hot|warm|dark|late|early|raining|snowing|true|easy|hard|strange|funny|sad|good|great|possible|impossible|important)$/.test(next.low)
    && opens(before) && /^(?:to|for|that|when|how|we|you|i|he|she|they|outside|here|in|out|today|because|and)$/.test(after.low)) return yes()
  return null
}

/** Nouns that stand without an article, so that "it's" can hold them: "it's winter", "it's fun". */
const MASS = set(`time fun winter summer spring autumn fall midnight noon night day morning evening dawn dusk dark love money work business luck life death water gold silver art music magic war peace history science nonsense news food fire rain snow ice madness suicide murder treason proof progress tradition
  common possible late early christmas easter monday tuesday wednesday thursday friday saturday sunday ok okay trouble bullshit crap shit rubbish garbage dinner lunch breakfast tea coffee home politics mine yours hers ours theirs part kind sort people bedtime lunchtime dinnertime showtime mother father mum mom dad god
  family human nature truth something nothing anything everything someone nobody somebody everybody everyone one none child's women men kids children two three four five`)

/** Prepositions that begin no clause. */
const PREPOSITION = set('of in on with by from to into at under over behind through near inside around across against between beside onto upon without within toward towards along above below beyond during for off out outside despite per via regarding')
const CLAUSE = set('think thinks thought know knows knew hope hopes hoped guess say says said believe believes believed wish wished feel feels felt see saw means mean meant suppose bet admit was is are be were seems seem swear pretend sure tell told hear heard imagine figure figured assume understand realize realized doubt decided decide like remember remembers remembered forget forgets forgot promise promised prove proved notice noticed explain reckon reckons wonder swears swore bets thinking saying hoping knowing believing guessing meaning telling pretending wishing insist insists claim claims agree admits argue argues add adds figures decides learn learned')

/** Whether a contraction at `at` and `at + 1` stands where a noun must belong to someone. */
function owning(words: Word[], at: number): boolean {
  // `at` holds the pronoun and `at + 1` the clitic, so the first word of the possible noun phrase
  // is `at + 2`.
  const [before, next] = [words[at - 1], words[at + 2]]
  if (next.low === 'own' && !may(words[at + 3], 'DT PRP PRP$') && words[at + 3].tag !== 'DT') return true
  // "you're favourite song" and "how are you're parents" are taken at once. In the second the
  // sentence has its verb already, and another "are" finds no room.
  if (words[at + 1].low === "'re"
    && (/^(?:first|last|favorite|favourite)$/.test(next.low) && isNoun(words[at + 3]) || /^(?:is|are)$/.test(before.low) && words[at - 2].tag === 'WRB' && isNoun(next))) return true
  // The search starts from the clitic, so a result of `at + 1` means that it ran out without a
  // noun.
  const noun = owned(words, at + 1)
  // `plain` asks for a lower case hit at most three words behind the clitic, with nothing but
  // adjectives, participles or nouns before it.
  const plain = noun > at + 1 && noun < at + 5 && words[noun].text === words[noun].low && words.slice(at + 2, noun).every(word => /^(?:JJ[RS]?|VBN|NN)$/.test(word.tag))
  // A preposition needs a noun phrase, not a clause, which settles "of it's owner". "for" is left
  // out because it can also mean "because": "for it's late".
  if (plain && (isNoun(words[noun]) || /^(?:own|best)$/.test(next.low)) && PREPOSITION.has(before.low) && before.low !== 'for') return true
  if (plain && /^(?:best|own)$/.test(next.low) && isVerb(before) && !CLAUSE.has(before.low)) return true
  // In "you're dog barks" the noun has a verb of its own, so the contraction would leave two. "is"
  // and "was" are not taken as proof here.
  if (plain && isNoun(words[noun]) && opens(before) && !CLAUSE.has(before.low) && /^(?:VB[DZP]|MD)$/.test(words[noun + 1].tag)
    && !/^(?:is|was|'s)$/.test(words[noun + 1].low) && words[noun + 1].low !== 'who') return true
  // Mass nouns, times and the like can follow "it's" without an article, as in "it's winter". From
  // here on such a phrase proves nothing.
  if (!noun || noun <= at + 1 || noun > at + 4 || words[noun].text !== words[noun].low || MASS.has(words[noun].low) || MASS.has(next.low)) return false
  if (words.slice(at + 2, noun).some(word => !/^(?:JJ[RS]?|VBN|NN)$/.test(word.tag))) return false
  const after = words[noun + 1]
  // A countable noun in the singular cannot stand bare behind "it's", so "it's tail" must be a
  // possessive. Plurals of persons are excepted, since "they're friends" is a full statement.
  if (PREPOSITION.has(before.low) || COUNTED.has(words[noun].low.replace(/s$/, '')) && !(words[noun].tag === 'NNS' && PERSONS.test(words[noun].low)) && noun === at + 2
    && (ends(after) || /^(?:IN|RB)$/.test(after.tag)) && !/^(?:think|say|says|said|know|if|because|so|and)$/.test(before.low)) return true
  // In "The dog wagged it's tail" the verb "wagged" is no clause verb and "tail" is its object, so
  // the answer is true.
  if (isVerb(before) && !CLAUSE.has(before.low) && (words[noun].tag === 'NN' || words[at].low === 'it' || words[at].low === 'they')) return true
  // "Their dog was", not "They're dogs".
  return opens(before) && words[noun].tag === 'NN' && /^VB[DZ]$|^MD$/.test(after.tag) && !/^(?:was|is)$/.test(words[noun + 2].low) && after.text !== "'s"
}

/**
 * `owning` reads this constant although it stands above it. That works because the function first
 * runs when a rule is called, after the module has loaded.
 */
const PERSONS = /^(?:friend|student|brother|sister|teacher|boy|girl|doctor|child|cousin|soldier|farmer)s?$/

/**
 * Builds one rule for each pronoun. The mark covers pronoun and clitic together, so both give way
 * to the single word in `right`.
 */
const contracted = (short: string, clitic: string, right: string, says: string): Rule => ({ words }, at) =>
  words[at].low === short && words[at + 1].low === clitic && owning(words, at) && mark(at, at + 1, right, says)

const your: Rule = ({ words }, at) => {
  if (words[at].low !== 'your') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const yes = () => mark(at, at, "you're", 'The short form of “you are” has an apostrophe.')
  if (next.low === 'welcome' && ends(after)) return yes()
  if (next.low === 'going' && after.low === 'to' && opens(before)) return yes()
  // "Your doing a great job" is marked, but "Your doing a great job was noticed" is not: the later
  // finite verb makes "doing" the subject, and the possessive is right.
  if (next.tag === 'VBG' && opens(before) && before.low !== 'as' && !(before.low === ',' && words[at - 3].low === ',') && /^(?:DT|PRP\$?|IN|TO|RB|JJ)$/.test(after.tag)
    && before.low !== ',' && !words.slice(at + 3).some(word => /^VB[DZP]$|^MD$/.test(word.tag))) return yes()
  // "-ing" words are kept out here, so the stricter test above alone decides on them.
  return next.tag !== 'VBG' && opens(before) && bare(words, at) && yes()
}

const FINITE = set("is are was were has had isn't aren't seems seemed exists existed")
/**
 * The tests for "there" come before the one for "they're", because a verb or the end of the
 * sentence behind the word is the clearer sign.
 */
const their: Rule = ({ words }, at) => {
  if (words[at].low !== 'their') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const there = () => mark(at, at, 'there', 'What belongs to them is “their”. The place, or what there is, is “there”.')
  if (FINITE.has(next.low)) return there()
  // "will", "might" and "can" are nouns as well, as in "their will". A word such as "be" or "not"
  // has to follow to show the verb.
  if (/^(?:will|might|can|must|could|should|would|may)$/.test(next.low) && (/^(?:be|have|not|never|always|also)$/.test(after.low) || after.low === "n't")) return there()
  if (ends(next) && !/^["“‘]$/.test(next.low) && next.low !== ')' && before.low !== '') return there()
  // Behind "over", "went" or "sit" a place is expected. It is marked when the sentence ends there
  // or a word follows that begins no noun phrase.
  if (/^(?:over|up|down|out|right|back|went|go|going|been|get|got|sit|sat|stood|stand|standing|sitting|live|lived)$/.test(before.low)
    && (ends(next) || next.low === 'all' || /^(?:IN|CC|WRB|PRP|TO)$/.test(next.tag) && !may(next, 'NN JJ'))) return there()
  // An adverb with an "-ing" word in mid-sentence is spared, for "their slowly sinking ship" is a
  // noun phrase.
  if (opens(before) && !(before.low !== '' && next.tag === 'RB' && after.tag === 'VBG') && (bare(words, at) || before.low === '' && /^(?:very|so|really|too)$/.test(next.low) && verbless(words, at))) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  return null
}

/**
 * With these, "there" forms a place by itself, "up there" or "from there", so they do not call for
 * "their".
 */
const ADVERBIAL = set('in out up down over back under right from around near here through')
const there: Rule = ({ words }, at) => {
  if (words[at].low !== 'there') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const own = () => mark(at, at, 'their', 'What belongs to them is “their”.')
  if (!next.space || next.text !== next.low) return
  if (next.low === 'own' && isNoun(after)) return own()
  if (before.low === '' && /^(?:always|very|so|too|still|just|never|all|really)$/.test(next.low) && /^(?:JJ|VBG)$/.test(after.tag) && verbless(words, at)) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  if (next.low === 'not' && opens(before) && /^(?:here|there|going|coming|a|the|my|very|happy|ready)$/.test(after.low)) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  // "There stole across the carpet", "here and there hanging", "old Jonah, there officiating"
  if (may(next, 'VBD') || words[at - 2].low === 'here' || /^VB[DZP]$/.test(after.tag) || before.low === ',' && words[at - 4].low !== '' && words[at - 3].low !== '') return
  // "There going home" has no noun to own, so "they're" is meant. Behind "going" a word like
  // "today" is enough, even if `owned` found something further on.
  if (/^(?:VBG|JJ)$/.test(next.tag) && (opens(before) && before.low !== 'as')
    && (!owned(words, at) || next.tag === 'VBG' && /^(?:today|tomorrow|tonight)$/.test(after.low)) && !/^(?:being|seeming|enough|present|such|much|many|last)$/.test(next.low)) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  // "left there keys in the car": a verb of handling, a possible plural and then a preposition
  // show an object that belongs to someone.
  if (/^(?:left|took|lost|forgot|packed|found|sold|brought|dropped|parked|washed|cleaned)$/.test(before.low) && may(next, 'NNS') && next.tag !== 'VBD' && /^(?:IN|TO|CC)$/.test(after.tag)) return own()
  const noun = owned(words, at)
  // The noun must be near, in lower case and led by an adjective or noun. Words such as "many" or
  // "next" are refused since they can follow the adverb "there". Mass nouns pass only behind
  // "with", "of" or "for".
  if (!noun || noun > at + 3 || /^(?:several|many|few|full|next|last|every|each|awhile|alone|together|to-morrow|today|tomorrow|yesterday|tonight)$/.test(next.low)
    || words[noun].text !== words[noun].low || (MASS.has(words[noun].low) || MASS.has(next.low)) && !/^(?:with|of|for)$/.test(before.low)
    || !/^(?:JJ|NNS?)$/.test(next.tag) || !isNoun(words[noun])) return null
  if ((words[noun].tag === 'NN' || /^(?:of|with|for|by|about)$/.test(before.low)) && PREPOSITION.has(before.low) && !ADVERBIAL.has(before.low)) return own()
  // Verbs of moving, staying and being take "there" as a place, so they are left out. With others,
  // as in "She sold there house", the noun is the object.
  if (isVerb(before)
    && !/^(?:go|goes|went|gone|going|come|came|be|been|is|are|was|were|being|get|got|live|lived|living|stand|stood|standing|sit|sat|sitting|lie|lay|stay|stayed|arrive|arrived|wait|waited|work|worked|play|played)$/.test(before.low)
    && /^NNS?$/.test(words[noun].tag)) return own()
  // At the start of a line the noun needs its own finite verb: "There dog barks" is marked, while
  // "There is" and "There came" are held back.
  return before.low === '' && /^VB[DZP]$|^MD$/.test(words[noun + 1].tag) && !/^(?:came|is|was|comes)$/.test(next.low) ? own() : null
}

const whose: Rule = ({ words }, at) => {
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'whose') {
    // An article, a pronoun or "not" cannot be the thing owned, so "whose the" becomes "who's
    // the". "whose it is" is kept, as there the pronoun is the subject of the verb behind it.
    if (/^(?:the|a|an|there|been|not|going|coming|always|never|that|this|he|she|it|your|my|his)$/.test(next.low) && !(next.low === 'not' && isNoun(after)) && !(/^(?:it|that|this)$/.test(next.low) && /^(?:is|was|were|are|'s|had|might|could|may)$/.test(after.low))) {
      return mark(at, at, "who's", 'The short form of “who is” or “who has” has an apostrophe.')
    }
    return next.tag === 'VBG' && !owned(words, at) ? mark(at, at, "who's", 'The short form of “who is” has an apostrophe.') : null
  }
  if (word.low !== 'who' || next.low !== "'s") return
  const noun = owned(words, at + 1)
  // The noun has to lie one to three words behind the clitic. Results of 0 and `at + 1` both mean
  // that none was found.
  if (!noun || noun > at + 4 || noun <= at + 1 || !/^NNS?$/.test(words[noun].tag) || MASS.has(words[noun].low) || words[noun].text !== words[noun].low) return null
  if (words.slice(at + 2, noun).some(word => !/^(?:JJ|NN)$/.test(word.tag))) return null
  // "who's car is this" is marked because a verb follows the noun. "boss" and words for persons
  // are spared, for "who's boss" asks who someone is.
  return (/^(?:VB[DZP]|MD|PRP|DT|IN|NNP)$/.test(words[noun + 1].tag) || words[noun + 1].low === '?' || isNoun(before))
    && after.low !== 'boss' && !SOMEONE.has(words[noun].low) ? mark(at, at + 1, 'whose', 'To say who something belongs to, write “whose”.') : null
}

/**
 * Each pair of look-alikes shares one name in both directions, so "its" for "it's" and "it's" for
 * "its" are reported as the same kind of mistake.
 */
export const POSSESSIVES: [string, Rule][] = [
  ['ITS_ITS', its], ['ITS_ITS', contracted('it', "'s", 'its', 'What belongs to it is “its”, without an apostrophe.')],
  ['YOUR_YOURE', your], ['YOUR_YOURE', contracted('you', "'re", 'your', 'What belongs to you is “your”.')],
  ['THEIR_THERE', their], ['THEIR_THERE', there], ['THEIR_THERE', contracted('they', "'re", 'their', 'What belongs to them is “their”.')],
  ['WHOSE_WHOS', whose], ['ENGLISH_HIS', contracted('he', "'s", 'his', 'What belongs to him is “his”.')],
]
