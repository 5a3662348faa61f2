import type { Rule } from '../marks'
import { behindAnd, behindPronoun, behindSubject, herHand } from './nominatives'
import { person, reflexive } from './persons'
import { givenTo, givenToHer, helpedSomebody, lovedSomebody, partOfWhat, standing } from './phrases'
import { relative } from './relatives'

export { ACCUSATIVE, DATIVE } from './persons'

/** The case that a verb asks of its objects, in the order in which the rules count. */
export const OBJECTS: readonly Rule[] = [
  person,            // "Er hilft mich."
  reflexive,         // "Ich freue mir."
  helpedSomebody,    // "Das Auto gehört meinen Vater."
  lovedSomebody,     // "Er küsste seinem Bruder."
  givenToHer,        // "Er gab seine Tochter einen Kuss."
  partOfWhat,        // "Am Ende die Straße stand ein Haus."
  givenTo,           // "Der Kapitän gab den Steuermann ein Zeichen."
  behindAnd,         // "Ich war im Garten und habe mir ein Apfel geholt."
  behindSubject,     // "Der Wirt schüttelte der Kopf."
  herHand,           // "Er nahm ihr Hand."
  relative,          // "die Frau, die er geholfen hatte"
  standing,          // "Er stand vor das Haus."
  behindPronoun,     // "Ich habe ein Hund."
]
