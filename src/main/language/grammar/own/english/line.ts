import type { Finding } from '../../../../../common/records'
import { speeches } from '../../../../../common/dialect'
import type { Laid, LaidToken, Synthesiser } from '../../../types'
import { set, usual } from './usual'

export { set }

// A sentence as the English rules read it. Each word has one tag of the Penn treebank, chosen for its place, and the
// tags the dictionary gives it anywhere.

export interface Word {
  text: string
  /** In small letters. */
  low: string
  /** What it is in this sentence. */
  tag: string
  /** What it can be, each tag between blanks. */
  may: string
  /** Whether a blank stands in front of it. */
  space: boolean
  /** Whether it stands in direct speech, where people talk as they like. */
  spoken: boolean
  token: LaidToken | null
}

export interface Line {
  /** The words from place `FIRST` on, with empty ones around them, so that a rule may look past both ends. */
  words: Word[]
  /** Whether the paragraph tells of the past. */
  past: boolean
  /** The form of a word under a tag, read as one of the tags `as`; the word itself where there is none. */
  form(word: Word, tag: string, as?: string): string
  /** Whether the dictionary knows a word. */
  known(word: string): boolean
}

/** What a rule found: the first and last place, the offers and what is wrong. */
export interface Mark {
  from: number
  to: number
  offers: string[]
  says: string
  /** The offers keep their letters even where a capital stands. */
  exact?: boolean
  /** Only who learns English writes this by mistake; others mean it. */
  meant?: boolean
}
/** Looks at one place of a line. */
export type Rule = (line: Line, at: number) => Mark | null | undefined | false

/** A rule that finds what only learners write by mistake. */
export const learned = (rule: Rule): Rule => (line, at) => {
  const found = rule(line, at)
  return found && { ...found, meant: true }
}

export const FIRST = 5
const NONE: Word = { text: '', low: '', tag: '', may: ' ', space: false, spoken: false, token: null }

export const mark = (from: number, to: number, offers: string | string[], says: string): Mark => ({ from, to, offers: [offers].flat(), says })

export const may = (word: Word, tags: string): boolean => tags.split(' ').some(tag => word.may.includes(` ${tag} `))
export const isNoun = ({ tag }: Word): boolean => tag.startsWith('NN')
export const isVerb = ({ tag }: Word): boolean => tag.startsWith('VB')
export const isWord = ({ low }: Word): boolean => /^\p{L}/u.test(low)
export const ends = ({ low }: Word): boolean => low === '' || /^[.!?…;:,)"”’–—]$|^-+$/.test(low)
/** Whether a word begins its clause, by the one in front of it. */
export const opens = ({ low, tag, space }: Word): boolean => low === '' || /^[.!?…;:,("“‘–—]$|^--+$/.test(low) || low === '-' && space || tag === 'CC' || OPENERS.has(low)
const OPENERS = set('that if because when while since although though unless until whether so then think thinks thought know knows knew hope hopes hoped assume assumed suppose guess say says said sure believe believes believed wish means meant as where why how what who')

/** The tagger takes "it just hung there" for a form in "ing" at times. */
function tagOf({ pos, readings, text }: LaidToken): string {
  const tag = pos ?? readings[0].tag ?? 'NN'
  return tag === 'VBG' && !/in[g'’]?$/i.test(text) ? 'VBD' : tag
}

export function lineOf(all: Laid, text: string, synth: Synthesiser | null, known: (word: string) => boolean): Line {
  const speech = FOLK.test(text) ? () => true : speeches(text)
  const words = all.slice(1).map((token): Word => ({
    text: token.text, low: token.text.toLowerCase(), space: token.space, token, spoken: speech(token.at),
    tag: tagOf(token), may: ` ${usual(token.text.toLowerCase(), token.readings.map(({ tag }) => tag ?? '')).join(' ')} `,
  }))
  // A sentence's first word has its capital from its place.
  const [first] = words
  if (first && first.tag !== 'NNP' && first.low !== 'i') first.text = first.text.charAt(0).toLowerCase() + first.text.slice(1)
  const rim = Array<Word>(FIRST).fill(NONE)
  return {
    words: [...rim, ...words, ...rim], known, past: /(?<!\p{L})(?:was|were|had|said|did|went|came|could|\p{L}{3,}ed)(?!\p{L})/iu.test(text),
    form(word, tag, as = 'VB') {
      for (const reading of word.token?.readings ?? []) {
        if (!reading.lemma || !reading.tag?.startsWith(as)) continue
        const [form] = synth?.forms(reading.lemma, tag) ?? []
        if (form) return form
      }
      return word.low
    },
  }
}

/** Signs of a dialect or of old English, which have a grammar of their own. */
const FOLK = /(?<!\p{L})(?:ain['’]t|y['’]all|gonna|gotta|gotten me|gwine|['’]em|['’]im|ol['’]|o['’]|yer|thou|thee|thy|hath|doth|nay|aye|och|[a-z]{3,}in['’])(?![\p{L}])/iu

export function finding({ words }: Line, rule: string, { from, to, offers, says, exact }: Mark): Finding {
  const first = words[from].token!
  const last = words[to].token!
  const large = /^\p{Lu}/u.test(first.text) && first.text !== 'I' && !exact
  const at = first.at
  return {
    at, length: last.at + last.text.length - at, message: says, rule,
    replacements: [...new Set(offers)].map(offer => large ? offer.charAt(0).toUpperCase() + offer.slice(1) : offer),
  }
}
