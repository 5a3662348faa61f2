import { TITLE_MOST } from './names'
import { roleOf } from './tree'
import type { HeadingLook } from './typeset'

// What is told of a foreign document before it comes in, as it crosses from the main process to the windows.

/** A heading of the file, or a beginning found by its look. */
export interface OutlineEntry {
  /** The index of its paragraph, of the first where it has several. */
  at: number
  /** From 1, the top. */
  level: number
  title: string
  look?: HeadingLook | null
  /** The first paragraph that goes with it, where that stands above: the title of a part, which holds nothing else. */
  from?: number
  /** How many paragraphs in a row make this one beginning. */
  span?: number
  /** It opens with a paragraph that is only a number, which looks like this. */
  numbered?: boolean
  numberLook?: HeadingLook | null
  role?: 'prologue' | 'epilogue'
}

/** The headings of a level at which a document is cut. Whoever sets whole pages as headings keeps them as text. */
export const beginnings = (outline: readonly OutlineEntry[], level: number): OutlineEntry[] =>
  outline.filter(entry => entry.level === level && entry.title.length <= TITLE_MOST)

/** The beginnings that a rule finds; `numbered` where a number stands over one of them. */
export interface OutlineAnswer { outline: OutlineEntry[]; levels: number[]; numbered: boolean }

/** What a chapter's beginning looks like, sizes in points; what is not asked for does not matter. */
export interface LookRule { size: number | null; b: boolean; i: boolean; u: boolean }

/** How much of the file does not come along. */
export interface Drops { images: number; tables: number; notes: number; comments: number }

/** How many paragraphs use a size. */
export interface SizeCount { size: number; paragraphs: number }

/** What a package says of the volume as a whole. */
export interface SaidSettings { title?: string; language?: string; paragraphs?: 'indent' | 'space'; lineHeight?: number }

/** What can be said of a file once it is read. */
export interface FileRead {
  words: number
  blocks: number
  outline: OutlineEntry[]
  levels: number[]
  drops: Drops
  /** How many lists come in as paragraphs, without their signs and numbers. */
  lists?: number
  /** The file breaks off in the middle of its text. */
  torn?: boolean
  settings?: SaidSettings
}

export interface FilePreview extends FileRead {
  path: string
  name: string
  title: string
  /** The format and its add-on, where one reads the file. */
  from?: { type: string; name: string }
  /** Whether chapters can be told by what paragraphs look like. */
  lookable: boolean
  /** The largest first. */
  sizes: SizeCount[]
}

/**
 * Documents in the order of the book: chapter 10 behind chapter 9, a prologue first and an epilogue last. A picker answers
 * in the order of the clicks, a drop in whatever order its window shows.
 */
export function inBookOrder(paths: readonly string[]): string[] {
  const { compare } = new Intl.Collator(undefined, { numeric: true })
  const places = new Map(paths.map(path => {
    const [, folder, name] = /^(.*?)([^/\\]*)$/s.exec(path)!
    const role = roleOf(name, null)
    return [path, { folder, name, rank: role === 'prologue' ? 0 : role ? 2 : 1 }]
  }))
  return [...paths].sort((a, b) => {
    const [one, other] = [places.get(a)!, places.get(b)!]
    return compare(one.folder, other.folder) || one.rank - other.rank || compare(one.name, other.name)
  })
}
