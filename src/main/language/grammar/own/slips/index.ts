import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { lookedFor, type Rule } from '../marks'
import type { Sentence } from '../sentence'
import { besideHim, doneThere, givenHer, oneAndOther, putSomething, secondBehindPreposition, smellsOf, thatTime, thereIs, whoDoes } from './cases'
import { atHome, howItIs, inGerman, inTheEvening, sinceYesterday } from './capitals'
import { eitherOr, neitherNor, nextOfOne, nextOfSeveral, otherVowel, secondOfSeveral, severalOfThem, strongVerb, withoutZu } from './doing'
import { subjectAgain, verbAgain } from './doubles'
import {
  alongStreet, calledAmid, calledFirst, doingOf, finestThing, hadHard, inWithoutArticle, noWish, saidOfHim, sawHim, sawI, sinceYears, somebodyDid, stoodThere, thingAgain, tookIt, tooLate, twoDo, wasOnce, withOne,
} from './everyday'
import { allWere, hadIKnown, metSomebody, moreThan, onlyThing, wasThat, whoWanted, withBoth, wroteTo } from './forms'
import { intoMissing, selfMissing, triedWithout, zuMissing } from './gaps'
import { articleMissing, beganWithout, eachOfUs, hungThere, nobody, otherLetter, pairAgain, putHer, toSwitzerland } from './letters'
import { otherPreposition } from './partners'
import { wayMissing, wayWithoutArticle } from './places'
import { apostrophe, commaAstray, commaBehindAnd, greeted, letterBegins, question, woe } from './signs'
import { smallWord } from './smallwords'
import { feeling, somethingWorse, writtenFor } from './words'

// Slips of everyday writing, told by the clause around them.

const RULES: readonly [id: string, rule: Rule][] = [
  ['CALVENOR_DOPPELT', verbAgain],             // "Gestern habe ich habe gezählt."
  ['CALVENOR_DOPPELT', subjectAgain],          // "Du musst du mir glauben."
  ['CALVENOR_DOPPELT', pairAgain],             // "auf der auf der Straße"
  ['CALVENOR_VERWECHSLUNG', otherLetter],      // "Er wartete, bist es dunkel war."
  ['CALVENOR_DOPPELT', thingAgain],            // "Sie hat den Brief gestern den Brief geschrieben."
  ['CALVENOR_VERWECHSLUNG', inWithoutArticle],  // "Er saß in Wartezimmer."
  ['CALVENOR_VERWECHSLUNG', tooLate],          // "Es war zum spät."
  ['CALVENOR_VERWECHSLUNG', hadHard],          // "Sie harte keine Lust."
  ['CALVENOR_VERWECHSLUNG', smallWord],        // "Er setzte sich uns schwieg."
  ['CALVENOR_VERWECHSLUNG', writtenFor],       // "Du hasst deinen Schirm vergessen."
  ['CALVENOR_KLEINSCHREIBUNG', feeling],       // "Das hat mich Traurig gemacht."
  ['CALVENOR_KLEINSCHREIBUNG', inTheEvening],  // "Er liest Abends."
  ['CALVENOR_KLEINSCHREIBUNG', sinceYesterday],  // "seit Gestern"
  ['CALVENOR_KLEINSCHREIBUNG', howItIs],       // "wenn die Feigen Reif sind"
  ['CALVENOR_NOMEN', inGerman],                // "Auf deutsch klingt es trauriger."
  ['CALVENOR_NOMEN', finestThing],             // "das schönste, was ich gesehen habe"
  ['CALVENOR_NOMEN', doingOf],                 // "das weinen des Kindes"
  ['CALVENOR_KLEINSCHREIBUNG', wasOnce],       // "Mein Onkel war Früher Kapitän."
  ['CALVENOR_NOMEN', atHome],                  // "Er ging nach hause."
  ['CALVENOR_NOMEN', somethingWorse],          // "Es gibt schlimmeres."
  ['CALVENOR_ARTIKEL', wayMissing],            // "Wir gehen morgen Arzt."
  ['CALVENOR_ARTIKEL', wayWithoutArticle],     // "Er ging zu Arzt."
  ['CALVENOR_ARTIKEL', intoMissing],           // "Wir fahren morgen die Stadt."
  ['CALVENOR_FEHLT', selfMissing],             // "Ich freue auf den Urlaub."
  ['CALVENOR_ZU', zuMissing],                  // "Er kam, um helfen."
  ['CALVENOR_ZU', triedWithout],               // "Er versuchte, leise sein."
  ['CALVENOR_ARTIKEL', articleMissing],        // "Ich habe Brief geschrieben."
  ['CALVENOR_ARTIKEL', toSwitzerland],         // "Wir fahren nach Schweiz."
  ['CALVENOR_ZU', beganWithout],               // "Sie fing an weinen."
  ['CALVENOR_FEHLT', sinceYears],              // "Er wohnt zwei Jahren in Köln."
  ['CALVENOR_ARTIKEL', stoodThere],            // "Sie stand Fenster und wartete."
  ['CALVENOR_ARTIKEL', alongStreet],           // "Er ging Straße entlang."
  ['CALVENOR_ZU', noWish],                     // "Ich habe keine Lust, gehen."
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
  ['CALVENOR_DASS', wasThat],                  // "Was er wusste, war, das es staubt."
  ['CALVENOR_DASS', onlyThing],                // "Das Einzige, dass zählt"
  ['CALVENOR_VERB', hadIKnown],                // "Wenn ich das gewusst hatte, wäre ich geblieben."
  ['CALVENOR_MEHRZAHL', allWere],              // "Gestern, als ich kam, war alle Stühle besetzt."
  ['KOMPARATIV_WIE', moreThan],                // "mehr gelernt wie in zehn Jahren"
  ['CALVENOR_FALL', withBoth],                 // "mit beide Händen"
  ['CALVENOR_FALL', metSomebody],              // "Ich habe meiner Schwester angerufen."
  ['CALVENOR_FALL', wroteTo],                  // "Er schrieb an seinem Onkel einen Brief."
  ['CALVENOR_RELATIV', whoWanted],             // "der Fischer, den nach den Netzen sehen wollte"
  ['PERSON_VERB', eachOfUs],                   // "Jeder von uns haben seine Fehler."
  ['CALVENOR_FALL', nobody],                   // "Er vertraute niemanden."
  ['CALVENOR_FALL', putHer],                   // "Er stellte der Tasse auf den Tisch."
  ['CALVENOR_FALL', hungThere],                // "An die Wand hing ein Bild."
  ['CALVENOR_FALL', tookIt],                   // "Sie nahm der Schlüssel vom Haken."
  ['CALVENOR_FALL', withOne],                  // "mit ein Seufzer"
  ['CALVENOR_FALL', somebodyDid],              // "… und jemanden hustete."
  ['CALVENOR_FALL', sawI],                     // "Er sah ich an."
  ['CALVENOR_FALL', sawHim],                   // "Der Mann habe ich nie gesehen."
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
  ['CALVENOR_KOMMA', letterBegins],            // "Hallo Jürgen wie war euer Urlaub?"
  ['CALVENOR_KOMMA', calledFirst],             // "Mama kommst du mal?"
  ['CALVENOR_KOMMA', calledAmid],              // "Komm Kind wir gehen nach Hause."
  ['CALVENOR_KOMMA', twoDo],                   // "Der Mann lachte die Frau schwieg."
  ['CALVENOR_KOMMA', saidOfHim],               // "Mein Onkel, ein alter Seemann konnte nicht schwimmen."
  ['CALVENOR_KOMMA', woe],                     // "Wehe du kommst zu spät."
  ['CALVENOR_KOMMA', commaAstray],             // "Er fragte sie ,ob sie komme."
  ['CALVENOR_KOMMA_ZUVIEL', commaBehindAnd],   // "Sie drehte sich um und, ging hinaus."
  ['CALVENOR_FRAGE', question],                // "Was willst du von mir."
  ['CALVENOR_APOSTROPH', apostrophe],          // "Er kommt nur Sonntag's."
]

export const slips = (s: Sentence, speaker: Speaker): Finding[] => lookedFor(RULES, s, speaker)
