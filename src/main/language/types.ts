import type { Finding } from '../../common/records'

// What the rooms of the language check hand to one another. Places count UTF-16 units from the paragraph's start.

/** A word, a run of hyphens or one sign, with its place. Whitespace makes no token. */
export interface SentenceToken { text: string; at: number }
export type Sentence = SentenceToken[]

/** One analysis of a word form. A word the dictionary does not know carries one with neither. */
export interface Reading { lemma: string | null; tag: string | null }

/** A token as the rules read it: the first of a sentence stands for its start and has no text. */
export interface LaidToken extends SentenceToken {
  /** Whether whitespace stands in front of it. */
  space: boolean
  readings: Reading[]
  /** Marks of the noun-phrase chunker, where the language has one. */
  chunk?: string[]
  /** The one tag the part-of-speech model gives the word in its place, where the language has one. */
  pos?: string
  /** No finding may touch it. */
  immune?: boolean
}
export type Laid = LaidToken[]

/** A word as the author's own dictionary holds it, or not. */
export type Own = (word: string) => boolean

export interface Dictionary {
  /** Every reading of a word as it stands in a sentence; `opens` where it is the sentence's first. */
  readings(word: string, opens?: boolean): Reading[]
  /** The readings of exactly this form. */
  lookup(word: string): Reading[]
  /** Whether there are any for what a text ends with from a place on; `large` gives it a capital in front. */
  holds(text: string, from?: number, large?: boolean): boolean
  /** Every stored entry that begins with these letters, without them. */
  under(head: string): Uint8Array[]
}

export interface Synthesiser {
  /** The forms of a lemma under exactly this tag. */
  forms(lemma: string, tag: string): string[]
  all(lemma: string): { tag: string; form: string }[]
  /** Those whose whole tag the expression matches. */
  like(lemma: string, pattern: string): string[]
}

export interface Chunker { of(words: string[], tags: string[]): string[][] }
export interface PosTagger { of(words: string[]): string[] }

/** An element of a pattern: every field is a condition on one word. */
export interface TokenElement {
  text?: string
  re?: string
  cs?: boolean
  negate?: boolean
  inflected?: boolean
  pos?: string
  posRe?: string
  negatePos?: boolean
  chunk?: string
  chunkRe?: string
  min?: number
  max?: number
  skip?: number
  space?: boolean
  same?: number
  ex?: (TokenElement & { scope?: string })[]
  and?: TokenElement[]
  or?: TokenElement[]
  uni?: boolean
}
export interface Pattern { tokens: TokenElement[]; cs?: boolean; from?: number; to?: number; unify?: string[] }

/** The places of the tokens that each element of a pattern took. */
export type Hits = number[][]

/** A piece of a message or suggestion: a text, or the word an element took, cut, cased or put into another form. */
export type Part = string | {
  no: number
  find?: string
  put?: string
  pos?: string
  posRe?: boolean
  posReplace?: string
  caseTo?: string
}

export interface PackageRule {
  id?: string
  off?: boolean
  picky?: boolean
  filter?: boolean
  java?: { class?: string; args?: string }
  chunk?: boolean
  pattern?: Pattern
  regex?: string
  cs?: boolean
  mark?: number
  message?: string
  say?: Part[]
  fix?: Part[][]
  spell?: boolean[]
  anti?: Pattern[]
}

export interface CleaningRule {
  pattern: Pattern
  act: string
  tag?: string
  wd?: { lemma?: string; pos?: string }[]
  filter?: boolean
  off?: boolean
  chunk?: boolean
}

/** By feature name, the values it can take, each with the tag expressions that carry it. */
export type Unification = Record<string, { type: string; tags: string[] }[]>

export interface Disambiguator { apply(all: Laid): Laid; rules: CleaningRule[] }

export interface Checker {
  /** The findings of a paragraph, by place; `learner` where who writes it learns the language. */
  check(text: string, own?: Own, learner?: boolean): Finding[]
  /** Those of one sentence of it, by rule. */
  look(sentence: Sentence, text: string, own?: Own, learner?: boolean): Finding[]
  rules: PackageRule[]
  dropped: { id: string; why: string }[]
}

/** The first line of a package: what a language's engines are built from, beside the parts it names. */
export interface PackageHead {
  tag?: string
  version?: string
  built?: string
  license?: string
  source?: string
  /** The separator byte in both automata; an underscore where absent. */
  sep?: number
  /** Whether each tag of the dictionary ends in a byte that says how frequent the reading is. */
  freq?: boolean
  rules: PackageRule[]
  dis?: CleaningRule[]
  uni?: Unification
  srx?: { cut: boolean; at: string }[]
  parts: Record<string, number>
}
export interface Package { head: PackageHead; parts: Record<string, Uint8Array> }

/** The running engines of one language: its checker, with everything it was built from beside it. */
/** A word that stands at a place where another one is meant; `sure` is how much rather that one fits. */
export interface Slip { at: number; meant: string; sure: number }

/** Tells words apart that are written for one another, in the words and signs of a sentence. */
export interface Lookalikes { of(words: string[]): Slip[] }

export interface Speaker extends Checker {
  tag?: string
  version?: string
  built?: string
  license?: string
  source?: string
  dict: Dictionary
  synth: Synthesiser | null
  clean: Disambiguator
  chunk: Chunker | null
  pos: PosTagger | null
  /** Whether a word is among the commonest of its language. */
  common?(word: string): boolean
  lookalikes?: Lookalikes | null
}
