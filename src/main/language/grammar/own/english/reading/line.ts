import type { Forms, Wanted } from '../../../../forms'
import type { Laid, LaidToken, Synthesiser } from '../../../../types'
import { speeches } from '../../../../../../common/dialect'
import { usual } from './usual'
import { NONE, type Word } from './words'

/** A sentence as the rules read it. */
export interface Line {
  /** The words from place `FIRST` on, with empty ones around them, so that a rule may look past both ends. */
  words: Word[]
  /** Whether the paragraph tells of the past. */
  past: boolean
  /** The form of a word under a tag, read as one of the tags `as`; the word itself where there is none. */
  form(word: Word, tag: string, as?: string): string
  /** Which form the verb at a place should have, and how likely the written one is there; null where no model tells. */
  wanted(at: number): Wanted | null
  /** Whether the paragraph names somebody so. */
  names(name: string): boolean
  /** Whether the dictionary knows a word. */
  known(word: string): boolean
}

export const FIRST = 5

export function lineOf(all: Laid, text: string, synth: Synthesiser | null, known: (word: string) => boolean, forms: Forms | null): Line {
  const speech = FOLK.test(text) ? () => true : speeches(text)
  const words = all.slice(1).map((token): Word => ({
    text: token.text, low: token.text.toLowerCase(), space: token.space, token, spoken: speech(token.at),
    tag: tagOf(token), may: new Set(usual(token.text.toLowerCase(), token.readings.map(({ tag }) => tag ?? ''))),
  }))
  // A sentence's first word has its capital from its place.
  const [first] = words
  if (first && first.tag !== 'NNP' && first.low !== 'i') first.text = first.text.charAt(0).toLowerCase() + first.text.slice(1)
  const low = words.map(word => word.low), tags = words.map(word => word.tag)
  const rim = Array<Word>(FIRST).fill(NONE)
  return {
    words: [...rim, ...words, ...rim],
    known,
    past: PAST.test(text),
    wanted(at) {
      const word = words[at - FIRST]
      const readings = (word?.token?.readings ?? []).filter(({ tag }) => tag?.startsWith('VB'))
      return readings[0]?.lemma ? forms?.of(low, tags, at - FIRST, readings[0].lemma, readings.map(({ tag }) => tag!)) ?? null : null
    },
    names: name => new RegExp(`(?<!\\p{L})${name}(?!\\p{L})`, 'u').test(text),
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

/** The tagger takes "it just hung there" for a form in "ing" at times. */
function tagOf({ pos, readings, text }: LaidToken): string {
  const tag = pos ?? readings[0].tag ?? 'NN'
  return tag === 'VBG' && !/in[g'’]?$/i.test(text) ? 'VBD' : tag
}

/** Signs of a tale told in the past. */
const PAST = /(?<!\p{L})(?:was|were|had|said|did|went|came|could|\p{L}{3,}ed)(?!\p{L})/iu
/** Signs of a dialect or of old English, which have a grammar of their own. */
const FOLK = /(?<!\p{L})(?:ain['’]t|y['’]all|gonna|gotta|gotten me|gwine|['’]em|['’]im|ol['’]|o['’]|yer|thou|thee|thy|hath|doth|nay|aye|och|[a-z]{3,}in['’])(?![\p{L}])/iu
