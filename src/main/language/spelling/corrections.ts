import type { Hunspell } from './engine'
import { doubt, letters, mayBe } from './likely'
import type { Reader } from './reading'

// What is offered for a wrong word: what Hunspell finds, and besides the common words that are a slip or two away, those that
// lack only their apostrophe ("dont") or the space between them ("alot"). The likeliest comes first.

interface Offer { word: string; doubt: number }

/** A language that stands open. */
export interface Language {
  made: Hunspell
  /** Its words hold no apostrophe, so one joins a word and a shortened "es" or "ein": "geht's", "so'ne". */
  joins: boolean
  /** The package's own readings, which know words that its list does not hold. */
  read: Reader
  /** The commonest words, a line each and small, the commonest first. Asked only for corrections, so they stay the bytes they came as. */
  often: Uint8Array
}

/** A longer word is a slip of the hand that no dictionary mends, and would keep it busy for seconds. */
const LONGEST = 50
/** The most of the common words that are offered for one. */
const MOST = 12
/** The place of what is common though the list of common words says nothing of it: names the author uses, "don't", "a lot". */
const USUAL = 60
/** The places of a word that is not listed: one that the package reads, and one that is only made of others. */
const [RARE, MADE] = [50_000, 400_000]

/** `own` are names of the author's that the word is near to. */
export function offers(languages: Language[], typed: string, own: string[], knows: (language: Language, word: string) => boolean): string[] {
  const all = [...own.map(word => ({ word, doubt: doubt(typed, word, USUAL) })), ...languages.flatMap(language => offered(language, typed, knows))]
  return [...new Set(all.sort((one, other) => one.doubt - other.doubt).map(({ word }) => word))].filter(word => word !== typed)
}

function offered(language: Language, typed: string, knows: (language: Language, word: string) => boolean): Offer[] {
  const parts = typed.split('-')
  const wrong = parts.length > 1 ? parts.findIndex(part => part && !knows(language, part)) : -1
  if (wrong >= 0) return offered(language, parts[wrong], knows).map(({ word, doubt }) => ({ word: parts.with(wrong, word).join('-'), doubt }))
  if (!typed || typed.length > LONGEST) return []

  const often = Buffer.from(language.often).toString('utf8').split('\n')
  const places = new Map(often.map((word, place) => [word, place]))
  const rated = (word: string, place: number): Offer => ({ word, doubt: doubt(typed, word, place) })
  const placeOf = (word: string): number => {
    const listed = Math.max(...word.toLowerCase().split(/[ -]/).map(part => places.get(part) ?? MADE))
    // Two words are as common as the rarer of them, and rarely written as one.
    if (/[ -]/.test(word)) return 3 * listed + 500
    return listed === MADE && language.read.reads(word) ? RARE : listed
  }
  return [
    // Nothing but a sign is wrong in these.
    ...usual(language, typed).map(word => ({ word, doubt: doubt('', '', USUAL) })),
    ...found(language.made, typed).map(word => rated(word, placeOf(word))),
    ...common(typed, often, word => knows(language, word)).map(([word, place]) => rated(word, place)),
  ]
}

function found(made: Hunspell, typed: string): string[] {
  const large = capital(typed)
  // A noun may have lost its capital as well as a letter. A word that is also written small was offered so already.
  const nouns = large === typed ? [] : made.suggest(large).filter(noun => !made.spell(noun[0].toLowerCase() + noun.slice(1)))
  return [...made.suggest(typed), ...nouns].filter(word => !/^-|-$/.test(word) && !LETTER.test(word))
}

/** "until l": of single letters only "a" and "I" are words. */
const LETTER = /(?<![^ ])(?![aAI](?: |$))\p{L}(?![^ ])/u

const capital = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1)

/** The common words that are near, with their places, written as the author would write them there. */
function common(typed: string, often: string[], isRight: (word: string) => boolean): [word: string, place: number][] {
  const small = typed.toLowerCase()
  const held = letters(small)
  const near: { word: string; place: number; doubt: number }[] = []
  often.forEach((word, place) => {
    if (word && mayBe(small, held, word)) near.push({ word, place, doubt: doubt(small, word, place) })
  })
  near.sort((one, other) => one.doubt - other.doubt)
  return near.slice(0, MOST).map(({ word, place }) => [typed !== small || !isRight(word) ? capital(word) : word, place])
}

/** Words that lack their apostrophe, or have it in the wrong place, and those that the dictionary holds as two. */
function usual({ made, joins }: Language, typed: string): string[] {
  const bare = typed.replaceAll("'", '')
  const parted = (sign: string): string[] => Array.from({ length: bare.length - 1 }, (_, at) => bare.slice(0, at + 1) + sign + bare.slice(at + 1))
  const short = joins ? [] : parted("'").flatMap(word => [word, capital(word)].find(made.spell) ?? [])
  return [...short.filter(word => !word.endsWith("'s") || IS.test(word)), ...parted(' ').filter(made.spell)]
}

/** Behind these, "'s" is a shortened "is", or an owner's where no plural ends so. "Heros" are no hero's. */
const IS = /^(?:s?he|it|that|this|what|who|where|there|here|how|when|why|let|(?:some|any|every|no)(?:one|body)|(?:wo)?men|children|people)'s$/i
