import type { Laid } from '../../../types'
import { typed, type Word } from '../readings'
import { among } from '../sentence'
import { capital } from './reading'

// Which case a phrase is meant in, so that the likeliest offer comes first.

const MOVES = among(`
  gehen fahren kommen legen stellen setzen springen steigen laufen ziehen werfen bringen stecken klettern fallen fliegen rennen
  treten reisen führen hängen schauen blicken sehen freuen warten hoffen denken erinnern gewöhnen achten`)
const GIVES = among('erzählen geben schenken zeigen bringen schreiben sagen erklären schicken kaufen leihen versprechen')
/** Have no object in the accusative. */
const WITHOUT_OBJECT = among('sein werden bleiben heißen helfen danken gehören gefallen')
const IS_THERE = among('kommen stehen liegen sitzen erscheinen wohnen')

const isOne = (word: Word, list: RegExp): boolean => list.test(word?.text.toLowerCase() ?? '')
const finite = (word: Word, fits: (lemma: string) => boolean): boolean =>
  !!word?.readings.some(({ lemma, tag }) => /^VER:(?:AUX:|MOD:)?[123]/.test(tag ?? '') && fits(lemma ?? ''))
const verbOf = (word: Word, lemmas: RegExp, tags = /^VER/): boolean =>
  !!word?.readings.some(({ lemma, tag }) => tags.test(tag ?? '') && lemmas.test(lemma ?? ''))
const noun = (word: Word): boolean => capital(word) && typed(word, 'SUB')

/** The case that the words around a determiner tell; undefined where they tell none. */
export function meantCase(tokens: Laid, at: number): string | undefined {
  const det = tokens[at]
  const before = tokens[at - 1]
  const outer = tokens[at - 2]
  const pronoun = (word: Word): boolean => isOne(word, /^(?:ich|du|er|sie|wir|man)$/)
  const takesObject = (word: Word): boolean => finite(word, lemma => !WITHOUT_OBJECT.test(lemma))
  // "vor dem Haus"
  if (isOne(before, /^(?:vor|hinter|neben|zwischen|unter)$/)) return 'DAT'
  // "Sie erzählte dem Kind eine Geschichte."
  if (verbOf(before, GIVES) && tokens.slice(at + 2, at + 4).some(({ text }) => /^(?:einen?|ein|das|den|die|seinen?|ihren?|meinen?|keinen?)$/.test(text))) return 'DAT'
  // "Sie hat sich einen neuen Rock gekauft."
  if (isOne(before, /^(?:sich|mir|dir|ihm|ihr|uns)$/) && takesObject(outer)) return 'AKK'
  // "Er hat einen Hund", "Gestern sah er den Hund"
  if (pronoun(outer) && takesObject(before) || pronoun(before) && takesObject(outer)) return 'AKK'
  // "in den Wald", "in dem Wald"
  if (isOne(before, /^(?:in|an|auf|über)$/)) return tokens.some(word => verbOf(word, MOVES)) ? 'AKK' : 'DAT'
  // "das Auto meines Vaters"
  if (typed(before, 'SUB') && tokens[at + 1]?.readings.every(({ tag }) => tag?.startsWith('SUB:GEN:SIN'))) return 'GEN'
  // "Da kam ein kleiner Hund"
  if (verbOf(before, IS_THERE, /^VER:3/) && !pronoun(outer)) return 'NOM'
  // "Im Schatten der Bäume saßen drei Frauen."
  if (noun(before) && isOne(det, /^de[nm]$/) && verbOf(tokens[at + 2], /^/, /^VER:(?:AUX:|MOD:)?3/)) return 'GEN'
  // "Mein Onkel hat einen großen Hund"
  if (noun(outer) && takesObject(before)) return 'AKK'
  // "die Eltern der Kinder"
  return noun(before) && isOne(det, /^(?:de[rs]|\w+e[rs])$/) ? 'GEN' : undefined
}
