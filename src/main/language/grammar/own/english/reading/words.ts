import type { LaidToken } from '../../../../types'

// What a rule may ask of a word. Most questions name a list, as a text or a set of its own:
//
//   is(word, 'he she it')       tagged(word, 'DT JJ NN*')       may(word, 'VB')
//
// Tags are those of the Penn treebank; a star stands for all that begin so. EDGE stands for no word: the sentence begins or
// ends there.

export interface Word {
  text: string
  /** In small letters. */
  low: string
  /** What it is in this sentence. */
  tag: string
  /** What it can be in some sentence. */
  may: ReadonlySet<string>
  /** Whether a blank stands in front of it. */
  space: boolean
  /** Whether it stands in direct speech, where people talk as they like. */
  spoken: boolean
  token: LaidToken | null
}

/** What stands in front of a sentence's first word and behind its last. */
export const NONE: Word = { text: '', low: '', tag: '', may: new Set(), space: false, spoken: false, token: null }

type List = string | ReadonlySet<string>

/** The tags of which one stands for several words. */
const TAGS = 'NN NNS NNP NNPS VB VBD VBG VBN VBP VBZ JJ JJR JJS RB RBR RBS PRP PRP$ WP WP$ WDT CC CD'.split(' ')
const entries = (one: string): string | string[] =>
  one === 'EDGE' ? '' : /^[A-Z]+\*$/.test(one) ? TAGS.filter(tag => tag.startsWith(one.slice(0, -1))) : one

export const set = (text: string): ReadonlySet<string> => new Set(text.trim().split(/\s+/).flatMap(entries))

/** The lists that were asked for by their text. */
const lists = new Map<string, ReadonlySet<string>>()
function listed(list: List): ReadonlySet<string> {
  if (typeof list !== 'string') return list
  let held = lists.get(list)
  if (!held) lists.set(list, held = set(list))
  return held
}

export const is = (word: Word, list: List): boolean => listed(list).has(word.low)
/** Whether some of the words is one of these. */
export const has = (words: Word[], list: List): boolean => words.some(word => is(word, list))
/** Whether a word is one of these kinds where it stands. */
export const tagged = (word: Word, tags: List): boolean => listed(tags).has(word.tag)
/** Whether a word can be one of these kinds in some sentence. */
export function may(word: Word, tags: string): boolean {
  for (const tag of listed(tags)) if (word.may.has(tag)) return true
  return false
}

export const isEdge = ({ low }: Word): boolean => low === ''
/** Whether it is written without a capital. */
export const isSmall = ({ text, low }: Word): boolean => text === low
export const isNoun = ({ tag }: Word): boolean => tag.startsWith('NN')
export const isName = ({ tag }: Word): boolean => tag.startsWith('NNP')
export const isVerb = ({ tag }: Word): boolean => tag.startsWith('VB')
/** A verb as it stands behind "to" and "they": "go". */
export const isPlainVerb = ({ tag }: Word): boolean => tag === 'VB' || tag === 'VBP'
/** A verb in the present tense: "goes", "go". */
export const isPresent = ({ tag }: Word): boolean => tag === 'VBZ' || tag === 'VBP'
/** A verb that can carry a clause: "goes", "went", "must". */
export const isFiniteVerb = ({ tag }: Word): boolean => tag === 'VBZ' || tag === 'VBP' || tag === 'VBD' || tag === 'MD'
/** "the", "this", "my" */
export const isDeterminer = ({ tag }: Word): boolean => tag === 'DT' || tag === 'PRP$'

/** Whether what stands in front of a word is over there. */
export const ends = ({ low }: Word): boolean => low === '' || /^[.!?…;:,)"”’–—]$|^-+$/.test(low)
/** Whether a clause begins behind a word. */
export const opens = (word: Word): boolean => /^(?:[.!?…;:,("“‘–—]|--+)?$/.test(word.low)
  || word.low === '-' && word.space
  || word.tag === 'CC'
  || is(word, OPENERS)
const OPENERS = set(`
  that if because when while since although though unless until whether so then think thinks thought know knows knew hope
  hopes hoped assume assumed suppose guess say says said sure believe believes believed wish means meant as where why how what
  who`)

/** Where a run of words of these kinds is over that begins at a place; at `end` at the latest. */
export function skip(words: Word[], at: number, tags: List, end = Infinity): number {
  while (at < end && tagged(words[at], tags)) at++
  return at
}
/** The nearest place from one back that holds one of these, or the one in front of the sentence. */
export function back(words: Word[], at: number, list: List): number {
  while (words[at].low && !is(words[at], list)) at--
  return at
}
/** The nearest place from one on that holds one of these, or the one behind the sentence. */
export function ahead(words: Word[], at: number, list: List): number {
  while (words[at].low && !is(words[at], list)) at++
  return at
}

/** A word as it is written within a sentence. */
export const written = ({ text }: Word): string => text === 'i' ? 'I' : text
/** The words from one place to another. */
export const textOf = (words: Word[], from: number, to: number): string => words.slice(from, to + 1).map(written).join(' ')
/** Words and texts in a row. */
export const join = (...words: (Word | string)[]): string =>
  words.map(word => typeof word === 'string' ? word : written(word)).join(' ')

/** Who can only do something, and have nothing done to him. */
export const SUBJECTS = set('i he she we they')
/** Whoever can do something. */
export const PERSONS = set('i you he she it we they')
export const OBJECT_OF: Record<string, string> = { i: 'me', he: 'him', she: 'her', we: 'us', they: 'them' }
export const SUBJECT_OF: Record<string, string> = { me: 'I', him: 'he', her: 'she', us: 'we', them: 'they' }
export const SOMEBODY = set(`
  everybody everyone somebody someone nobody anybody anyone everything nothing something anything`)
/** Verbs that help others. */
export const AUXILIARY = set(`
  do does did can cannot could will would shall should may might must 'll 'd 's ca wo is are was were am has have had sha ai`)
