import type { LaidToken } from '../../../../types'

// What a rule may ask of one word. Lists are written as texts: is(word, 'he she it'), tagged(word, 'DT JJ').

export interface Word {
  text: string
  /** In small letters. */
  low: string
  /** What it is in this sentence. */
  tag: string
  /** What it can be anywhere. */
  may: ReadonlySet<string>
  /** Whether a blank stands in front of it. */
  space: boolean
  /** Whether it stands in direct speech, where people talk as they like. */
  spoken: boolean
  token: LaidToken | null
}

/** What stands in front of a sentence's first word and behind its last. In lists it is called EDGE. */
export const NONE: Word = { text: '', low: '', tag: '', may: new Set(), space: false, spoken: false, token: null }

export const set = (text: string): ReadonlySet<string> => new Set(text.trim().split(/\s+/))

/** The tags of the Penn treebank that stand for several words each; a star in a list stands for all that begin so. */
const PENN = 'CC CD DT EX FW IN JJ JJR JJS LS MD NN NNS NNP NNPS PDT POS PRP PRP$ RB RBR RBS RP SYM TO UH VB VBD VBG VBN VBP VBZ WDT WP WP$ WRB'.split(' ')

const lists = new Map<string, ReadonlySet<string>>()
function listed(text: string | ReadonlySet<string>): ReadonlySet<string> {
  if (typeof text !== 'string') return text
  let list = lists.get(text)
  if (!list) {
    lists.set(text, list = new Set(text.split(' ').flatMap(one =>
      one === 'EDGE' ? '' : /^[A-Z]+\*$/.test(one) ? PENN.filter(tag => tag.startsWith(one.slice(0, -1))) : one)))
  }
  return list
}

/** Whether a word is one of these; EDGE where the sentence begins or ends. */
export const is = (word: Word, list: string | ReadonlySet<string>): boolean => listed(list).has(word.low)
/** Whether one of these is among some words. */
export const has = (words: Word[], list: string | ReadonlySet<string>): boolean => words.some(word => is(word, list))
/** Whether a word is, where it stands, one of these kinds. */
export const tagged = (word: Word, tags: string | ReadonlySet<string>): boolean => listed(tags).has(word.tag)
/** Whether a word can be one of these kinds in some sentence. */
export function may(word: Word, tags: string): boolean {
  for (const tag of listed(tags)) if (word.may.has(tag)) return true
  return false
}

/** A word as it is written within a sentence. */
export const written = ({ text }: Word): string => text === 'i' ? 'I' : text
/** The words from one place to another, as they are written. */
export const textOf = (words: Word[], from: number, to: number): string => words.slice(from, to + 1).map(written).join(' ')
/** Words and texts in a row. */
export const join = (...words: (Word | string)[]): string => words.map(word => typeof word === 'string' ? word : written(word)).join(' ')
/** Where a run of words of these kinds is over that begins at a place; `end` is where it ends at the latest. */
export function skip(words: Word[], at: number, tags: string, end = Infinity): number {
  while (at < end && tagged(words[at], tags)) at++
  return at
}
/** The nearest place from `at` back that holds one of these, or the one in front of the sentence. */
export function back(words: Word[], at: number, list: string): number {
  while (words[at].low && !is(words[at], list)) at--
  return at
}

export const isEdge = ({ low }: Word): boolean => low === ''
export const isWord = ({ low }: Word): boolean => /^\p{L}/u.test(low)
/** Whether it is written without a capital. */
export const isSmall = ({ text, low }: Word): boolean => text === low
export const isNoun = ({ tag }: Word): boolean => tag.startsWith('NN')
export const isName = ({ tag }: Word): boolean => tag.startsWith('NNP')
export const isVerb = ({ tag }: Word): boolean => tag.startsWith('VB')
/** A verb as it stands behind "they": "go". */
export const isPlainVerb = ({ tag }: Word): boolean => tag === 'VB' || tag === 'VBP'
/** A verb that can carry a clause: "goes", "went", "must". */
export const isFiniteVerb = ({ tag }: Word): boolean => tag === 'VBZ' || tag === 'VBP' || tag === 'VBD' || tag === 'MD'
/** "the", "this", "my" */
export const isDeterminer = ({ tag }: Word): boolean => tag === 'DT' || tag === 'PRP$'

/** Whether what stands in front of a word is over there. */
export const ends = ({ low }: Word): boolean => low === '' || /^[.!?…;:,)"”’–—]$|^-+$/.test(low)
/** Whether a word begins its clause, by the one in front of it. */
export const opens = ({ low, tag, space }: Word): boolean => low === ''
  || /^[.!?…;:,("“‘–—]$|^--+$/.test(low)
  || low === '-' && space
  || tag === 'CC'
  || OPENERS.has(low)
const OPENERS = set(`
  that if because when while since although though unless until whether so then think thinks thought know knows knew hope
  hopes hoped assume assumed suppose guess say says said sure believe believes believed wish means meant as where why how what
  who`)

/** Who can only do something, and have nothing done to him. */
export const SUBJECTS = set('i he she we they')
export const OBJECT_OF: Record<string, string> = { i: 'me', he: 'him', she: 'her', we: 'us', they: 'them' }
export const SUBJECT_OF: Record<string, string> = { me: 'I', him: 'he', her: 'she', us: 'we', them: 'they' }
export const SOMEBODY = set('everybody everyone somebody someone nobody anybody anyone everything nothing something anything')
/** Verbs that help others. */
export const AUXILIARY = set(`
  do does did can cannot could will would shall should may might must 'll 'd 's ca wo is are was were am has have had sha ai`)
