import type { LaidToken } from '../../../types'
import { MANY, PEOPLE, LIVING } from '../meanings'
import { allKinds, kindsLike, type Phrase } from '../phrases'
import {
  DECLINED, FINITE, PARTICIPLE, PARTICLE, SURE, VERBAL, among, hasLemma, is, isMark, large, only, opens, persons, small, someOf, type Sentence,
} from '../sentence'

// What the rules of this room tell and ask: which verb stands in the wrong person or number, and for which subject.

/** The place of a verb, the person and number it should stand in ("3:SIN", or several by strokes), and its subject as it is written. */
export interface Claim { verb: number; wanted: string; subject: string }
export type Claims = (s: Sentence, at: number) => Claim | null

export const claim = (verb: number, wanted: string, subject: string): Claim => ({ verb, wanted, subject })

/** Several of these as one: the first that claims something at a place. */
export const firstClaim = (...all: readonly Claims[]): Claims => (s, at) => {
  for (const claims of all) {
    const found = claims(s, at)
    if (found) return found
  }
  return null
}

type Number = 'SIN' | 'PLU'

/** The one number in which somebody spoken of stands with a verb; null where both fit or none. */
export function numberOf(verb: LaidToken | undefined): Number | null {
  const all = verb ? persons(verb) : new Set()
  return all.has('3:SIN') === all.has('3:PLU') ? null : all.has('3:SIN') ? 'SIN' : 'PLU'
}

/** The one number a phrase has as a subject; null where it can have both, or be none. */
export function numberAsSubject({ kinds }: Phrase): Number | null {
  const nominative = kindsLike(kinds, /^NOM/)
  return allKinds(nominative, /PLU/) ? 'PLU' : allKinds(nominative, /SIN/) ? 'SIN' : null
}

/** Whether one thing counts many: "Eine Menge Leute waren da." */
export const countsMany = (s: Sentence, { noun }: Phrase): boolean => MANY.test(s.tokens[noun].text)

/** Whether the word is a verb and nothing else, or one that a subject in front makes one. */
export const verbal = (s: Sentence, at: number): boolean =>
  is(s, at, FINITE) && !large(s, at) && only(s, at, s.finite[at] === SURE ? VERBAL | DECLINED | PARTICLE : VERBAL)

/** Whether a verb has a form for one of these persons. */
export const fits = (verb: LaidToken, wanted: string): boolean => wanted.split('|').some(one => persons(verb).has(one))

/** "er quälet sich", "man freuet sich": as it was written once. */
export const ancient = (verb: LaidToken): boolean => /[^t]et$/.test(verb.text) && !persons(verb).has('3:SIN')

/** Whether a clause can begin here: not behind a closing quotation mark, an inserted dash or an apostrophe. */
export function fresh(s: Sentence, at: number): boolean {
  const before = s.tokens[at - 1]
  if (!opens(s, at) || /^[.)\]*|/-]$/.test(before.text)) return false
  if (/^['’‘]$/.test(before.text) && before.at + 1 === s.tokens[at].at - 1) return false
  return !/^[„“”"»«›‹‚‘’'–—]$/.test(before.text) || at - 2 <= 0 || isMark(s.tokens[at - 2])
}

/** Only somebody does these, and no thing to him. */
const ACTS = among(`
  bauen lesen schreiben kaufen feiern spielen essen trinken besuchen machen lernen singen kochen backen tragen bekommen brauchen
  wissen hören sehen verkaufen verlieren öffnen schließen putzen suchen finden malen möchten mögen wollen kennen fangen jagen fressen
  waschen packen planen gewinnen benutzen tanzen vergessen bestellen bezahlen erzählen sagen geben nehmen zeigen holen legen stellen
  bringen zerstören bewachen überfallen`)

/** Whether somebody does or owns something from a verb on. */
const acts = (s: Sentence, verb: number, to: number): boolean =>
  hasLemma(s.tokens[verb], /^haben$/) && !is(s, to - 1, PARTICIPLE)
  || s.tokens.slice(verb, to).some((word, no) => is(s, verb + no, VERBAL) && small(s, verb + no) && hasLemma(word, ACTS))

/** "Die Kinder hat ein Spiel gespielt": what else could be the subject is what they do. */
export const theyDo = (s: Sentence, { noun }: Phrase, verb: number, to: number): boolean =>
  PEOPLE.test(s.tokens[noun].text) && acts(s, verb, to)
  && !s.tokens.slice(verb, to).some(word => LIVING.test(word.text)) && !someOf(s, verb, to, 'er es man jemand niemand keiner wer der')

/** "Meine Großmutter erzählten oft Märchen" */
export const oneDoes = (s: Sentence, { noun }: Phrase, verb: number, to: number): boolean =>
  LIVING.test(s.tokens[noun].text) && acts(s, verb, to)
  && !s.tokens.slice(verb, to).some(({ text }) => PEOPLE.test(text) || /^(?:sie|wir|die|alle|beide|viele|einige|manche)$/.test(text))
