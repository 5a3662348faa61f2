import { BEGINNERS_ARTICLES } from './beginners/articles'
import { BEGINNERS_BELONGING } from './beginners/belonging'
import { BEGINNERS_COMMAS } from './beginners/commas'
import { BEGINNERS_ORDER } from './beginners/order'
import { BEGINNERS_PHRASES } from './beginners/phrases'
import { BEGINNERS_TENSES } from './beginners/tenses'
import { BEGINNERS_VERBS } from './beginners/verbs'
import { LEARNERS } from './folk'
import { LEARNERS_INFINITIVES } from './learners/infinitives'
import { LEARNERS_NUMBER } from './learners/number'
import { LEARNERS_PHRASES } from './learners/phrases'
import { LEARNERS_TENSES } from './learners/tenses'
import { ADJECTIVES } from './nouns/adjectives'
import { ADVERBS } from './nouns/adverbs'
import { ARTICLES } from './nouns/articles'
import { BARE } from './nouns/bare'
import { NUMBER } from './nouns/number'
import { PRONOUNS } from './nouns/pronouns'
import type { Named } from './reading/marks'
import { APOSTROPHES } from './sentences/apostrophes'
import { COMMAS } from './sentences/commas'
import { ORDER } from './sentences/order'
import { QUESTIONS } from './sentences/questions'
import { SIGNS } from './sentences/signs'
import { SPEECH } from './sentences/speech'
import { AGREEMENT } from './verbs/agreement'
import { DISTANCE } from './verbs/distance'
import { HELPERS } from './verbs/helpers'
import { PARTICIPLES } from './verbs/participles'
import { SECOND } from './verbs/second'
import { TALE } from './verbs/tale'
import { TIMES } from './verbs/times'
import { UNFIT } from './verbs/unfit'
import { APART } from './words/apart'
import { BELONGING } from './words/belonging'
import { COMPANY } from './words/company'
import { CONFUSED } from './words/confused'
import { EXPRESSIONS } from './words/expressions'
import { MISSING } from './words/missing'
import { NEIGHBOURS } from './words/neighbours'
import { NEEDLESS } from './words/needless'
import { REPEATED } from './words/repeated'
import { SOUNDALIKES } from './words/soundalikes'
import { TYPED } from './words/typed'

// Every rule of English, in its order. Where two speak of the same words the earlier one counts: what is surely a slip comes
// before what may be meant, and what is wrong in a word before what is wrong in its sentence.
//
//   words/      a word that was written for another one, twice, in two halves or not at all
//   sentences/  signs, and the order of words
//   verbs/      tenses, forms, and the subject they go with
//   nouns/      articles, number, pronouns, adjectives
//   learners/   what nobody gets wrong who is at home in English
//   beginners/  the same, so bold that it speaks only where the author still learns English
//   reading/    no rules: what they ask of a word, a phrase and a sentence

/** Rules whose ids have others too: they are told apart by their end, and so an author waves away the one he means. */
const learners = (rules: Named[]): Named[] => rules.map(({ id, rule }) => ({ id: id + LEARNERS, rule }))

/** Looked for in every chapter. */
export const RULES: readonly Named[] = [
  ...TYPED,                             // "He looked at teh door."
  ...CONFUSED,                          // "It was to late."
  ...SOUNDALIKES,                       // "He did not want to loose his way."
  ...COMPANY,                           // "The horse shook its main."
  ...REPEATED,                          // "She opened the the door."
  ...MISSING,                           // "She looked him for a long time."
  ...APART,                             // "Some body was there."
  ...BELONGING,                         // "The dog wagged it's tail."
  ...EXPRESSIONS,                       // "It depends of the weather."
  ...learners(LEARNERS_PHRASES),        // "in internet", "by feet"
  ...NEEDLESS,                          // "Although he was tired, but he went."
  ...NEIGHBOURS,                        // "They cut there hair."

  ...APOSTROPHES,                       // "I dont know."
  ...COMMAS,                            // "She knew, that he was lying."
  ...SPEECH,                            // “I am tired.” he said.
  ...SIGNS,                             // "He came ,but late."
  ...QUESTIONS,                         // "What time you start?"
  ...ORDER,                             // "We eat always pizza."

  ...TALE,                              // "He sat down and orders a beer."
  ...PARTICIPLES,                       // "I seen him."
  ...learners(LEARNERS_INFINITIVES),    // "You need bring a coat."
  ...HELPERS,                           // "He can goes."
  ...SECOND,                            // "I enjoy to read."
  ...TIMES,                             // "Yesterday I go."
  ...AGREEMENT,                         // "He have no money."
  ...DISTANCE,                          // "The list of names he had found were longer."
  ...UNFIT,                             // "One of them always forget his keys."

  ...BARE,                              // "She works in bank."
  ...ARTICLES,                          // "She ate a apple."
  ...NUMBER,                            // "She has three cat."
  ...PRONOUNS,                          // "between you and I"
  ...ADJECTIVES,                        // "It was more bigger."
  ...ADVERBS,                           // "She sings beautiful."

  ...learners(LEARNERS_TENSES),         // "He has bought it two years ago."
  ...learners(LEARNERS_NUMBER),         // "more and more student"
]

/** Looked for only where the author still learns English. */
export const BEGINNERS: readonly Named[] = learners([
  ...BEGINNERS_PHRASES,                 // "I have 20 years old."
  ...BEGINNERS_ORDER,                   // "a house big"
  ...BEGINNERS_BELONGING,               // "the house of my uncle"
  ...BEGINNERS_TENSES,                  // "We arrived at ten and rent a car."
  ...BEGINNERS_VERBS,                   // "She wanted jump."
  ...BEGINNERS_ARTICLES,                // "I bought car."
  ...BEGINNERS_COMMAS,                  // "He is tall, he has blue eyes."
])
