import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { lookedFor, type Rule } from '../marks'
import type { Sentence } from '../sentence'
import { besideHim, doneThere, givenHer, oneAndOther, putSomething, secondBehindPreposition, smellsOf, thatTime, thereIs, whoDoes } from './cases'
import { eitherOr, neitherNor, nextOfOne, nextOfSeveral, otherVowel, secondOfSeveral, severalOfThem, strongVerb, withoutZu } from './doing'
import { subjectAgain, verbAgain } from './doubles'
import { otherPreposition } from './partners'
import { wayMissing } from './places'
import { apostrophe, greeted, question } from './signs'
import { smallWord } from './smallwords'
import { feeling, somethingWorse, writtenFor } from './words'

// Slips of everyday writing, told by the clause around them.

const RULES: readonly [id: string, rule: Rule][] = [
  ['CALVENOR_DOPPELT', verbAgain],             // "Gestern habe ich habe gezählt."
  ['CALVENOR_DOPPELT', subjectAgain],          // "Du musst du mir glauben."
  ['CALVENOR_VERWECHSLUNG', smallWord],        // "Er setzte sich uns schwieg."
  ['CALVENOR_VERWECHSLUNG', writtenFor],       // "Du hasst deinen Schirm vergessen."
  ['CALVENOR_KLEINSCHREIBUNG', feeling],       // "Das hat mich Traurig gemacht."
  ['CALVENOR_NOMEN', somethingWorse],          // "Es gibt schlimmeres."
  ['CALVENOR_ARTIKEL', wayMissing],            // "Wir gehen morgen Arzt."
  ['CALVENOR_ZU', withoutZu],                  // "Sie hat aufgehört rauchen."
  ['PERSON_VERB', otherVowel],                 // "Nächste Woche fangt die Schule an."
  ['PERSON_VERB', severalOfThem],              // "Drei davon war geknickt."
  ['PERSON_VERB', secondOfSeveral],            // "Wir packten und fuhr los."
  ['PERSON_VERB', nextOfSeveral],              // "Wir saßen da, teilte uns das Brot und sahen zu."
  ['PERSON_VERB', nextOfOne],                  // "Der Arzt kam, sah die Wunde an und schüttelten den Kopf."
  ['CALVENOR_VERB', strongVerb],               // "Er nehmte den Hut ab."
  ['CALVENOR_VERWECHSLUNG', neitherNor],       // "weder das eine und das andere"
  ['CALVENOR_VERWECHSLUNG', eitherOr],         // "Entweder du kommst mit und du bleibst hier."
  ['CALVENOR_VERHAELTNISWORT', otherPreposition],  // "Sie interessiert sich an Fußball."
  ['CALVENOR_FALL', givenHer],                 // "Er gab die Kellnerin ein Trinkgeld."
  ['CALVENOR_FALL', besideHim],                // "Sie setzte sich neben ihm."
  ['CALVENOR_FALL', putSomething],             // "Ich habe dem Schlüssel unter die Matte gelegt."
  ['CALVENOR_FALL', smellsOf],                 // "Es roch nach Äpfel."
  ['CALVENOR_FALL', secondBehindPreposition],  // "zwischen uns und den Kloster"
  ['CALVENOR_FALL', thatTime],                 // "An jenen Abend lachte keiner."
  ['CALVENOR_FALL', thereIs],                  // "In meine Tasche ist ein Loch."
  ['CALVENOR_FALL', doneThere],                // "Was macht es in unsere Garage?"
  ['CALVENOR_FALL', oneAndOther],              // "zwei Stiefel, einen roten und einem gelben"
  ['CALVENOR_RELATIV', whoDoes],               // "Der Junge, den neben mir saß"
  ['CALVENOR_KOMMA', greeted],                 // "Guten Abend Kinder"
  ['CALVENOR_FRAGE', question],                // "Was willst du von mir."
  ['CALVENOR_APOSTROPH', apostrophe],          // "Er kommt nur Sonntag's."
]

export const slips = (s: Sentence, speaker: Speaker): Finding[] => lookedFor(RULES, s, speaker)
