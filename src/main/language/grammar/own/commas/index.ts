import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { inTurn, type Rule } from '../marks'
import { opens, type Sentence } from '../sentence'
import { asFast, behind, inFront, verbLater } from './clauses'
import { announced, asked, headed, inserted, tried } from './infinitives'
import { seam } from './mains'
import { beforeLast, needless } from './needless'
import { answer, calling, contrast } from './words'

// Commas that a clause needs. What tells most of them is that two finite verbs stand in one stretch without a mark: then
// one clause ends there and another begins, and the words between say where.

const MISSING: readonly Rule[] = [
  inFront,      // "Ich glaube dass er kommt."
  behind,       // "Als er kam ging sie."
  asFast,       // "Sie rannte so schnell sie konnte."
  verbLater,    // "Ich gehe bevor mich Vater oder Mutter, einer von beiden, sieht."
  seam,         // "Er ging aber sie blieb."
  headed,       // "Er ging um sie zu sehen."
  inserted,     // "Statt, wie versprochen, zu helfen ging er."
  announced,    // "Sie hatte Lust ins Kino zu gehen."
  tried,        // "Er hat versucht die Tür zu öffnen."
  asked,        // "Sie bat ihn das Fenster zu schließen."
  contrast,     // "arm aber glücklich"
  answer,       // "Ja ich will."
  calling,      // "Komm sofort her Peter."
]

/** "Sie kam wer weiß woher." */
const whoKnows = (s: Sentence, at: number): boolean => [at - 1, at - 2].some(place => s.low[place] === 'wer' && s.low[place + 1] === 'weiß')

/** A rule for commas, silent where one stands already. */
const missing = (rule: Rule): Rule => (s, at, speaker) => {
  const told = rule(s, at, speaker)
  return told && !opens(s, told.from) && !whoKnows(s, told.from) ? told : null
}

const RULES = MISSING.map(missing)

export const commas = (s: Sentence, speaker: Speaker): Finding[] => [
  ...inTurn('CALVENOR_KOMMA', RULES, s, speaker),
  ...inTurn('CALVENOR_KOMMA_ZUVIEL', [needless, beforeLast], s, speaker),   // "Nach dem Essen, ging er spazieren.", "Brot, Käse, und Wein"
]
