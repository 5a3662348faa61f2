import type { Finding } from '../../../../common/records'
import type { Laid, Speaker } from '../../types'
import { agreement } from './agreement'
import { apart } from './apart'
import { capitals } from './capitals'
import { cases } from './cases'
import { joined, numbers, ordered, referred, related } from './clauses'
import { commas } from './commas'
import { dass } from './dass'
import { endings } from './endings'
import { everyday } from './everyday'
import { lookalikes } from './lookalikes'
import { mixups, several } from './mixups'
import { repeated } from './repeated'
import type { Sentence } from './sentence'
import { slips } from './slips'
import { subjects } from './subjects'
import { verbs } from './verbs'

// The rules of German that read words, in their order. Where two speak of the same words the earlier one counts: what a word can
// be comes before what it is in its sentence, which is less sure. What the bare letters show (`texts`) comes before both.
//
// What the rules ask of a sentence is answered in one place each:
//
//   readings       what the dictionary says of a word
//   kinds          in which case, number and gender it can stand, and what several words have in common
//   sentence       what it is among its neighbours, whether it is the finite verb, and where its stretch begins and ends
//   subordinates   which clauses hang on others
//   phrases        which words belong to a noun, and whether a stretch holds a subject
//   actions        what is done in a clause, and in which case such a verb has its objects
//   prepositions   which case one asks for
//   meanings       what nouns mean, where that decides
//   callings, doubts   why what looks wrong may be right
//
// A mistake of several shapes has a folder: its `index` lists them with an example each, and `tell` holds what they share.

/** Read what the dictionary knows of each word, and need no clause around it. */
export const WORDS: readonly ((tokens: Laid, text: string, speaker: Speaker) => Finding[])[] = [
  repeated,      // "Sie ging in in den Garten."
  agreement,     // "ein großer Haus"
  numbers,       // "Die Kinder geht nach Hause."
  ordered,       // "weil er ist krank"
  related,       // "der Mann, der ich kenne"
  referred,      // "das Buch, den sie ihm geschenkt hatte"
  joined,        // "Das ist das Buch, dass ich suche."
]

/**
 * Read the whole clause. A word that is written for another one comes first, as it makes all around it look wrong; then the
 * words in themselves, what they ask of each other, and last the commas, which hang on all of it.
 */
export const CLAUSES: readonly { id: string; find: (sentence: Sentence, speaker: Speaker) => Finding[] }[] = [
  { id: 'dass', find: dass },          // "Ich weiß das er lügt."
  { id: 'everyday', find: everyday },  // "Sie ging zum Tür."
  { id: 'mixups', find: mixups },      // "Er viel vom Pferd."
  { id: 'lookalikes', find: lookalikes },  // "Er hat und besucht."
  { id: 'slips', find: slips },        // "Wir gehen morgen Arzt."
  { id: 'apart', find: apart },        // "Das stimmt garnicht."
  { id: 'several', find: several },    // "Sie hat drei Kind."
  { id: 'capitals', find: capitals },  // "Beim lesen schlief er ein."
  { id: 'cases', find: cases },        // "Er kam mit die Frau."
  { id: 'endings', find: endings },    // "Wir hatten schönen Wetter."
  { id: 'verbs', find: verbs },        // "Er ist den Brief gelesen."
  { id: 'subjects', find: subjects },  // "Du ist zu spät."
  { id: 'commas', find: commas },      // "Ich glaube dass er kommt."
]
