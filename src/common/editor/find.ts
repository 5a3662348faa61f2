// Find and replace over the paragraphs of a chapter, not over what is drawn of it. An element is found by its
// substitute text; the hit is then its anchor.
import { ANCHOR, CELL, elementKeyOf, SOFT, type Block, type Doc, type Place } from './doc'
import { altsOf, spokenOf, type Spoken } from './counts'
import { insert, remove } from './edits'
import { marksAt, sliceRuns } from './places'

/** A match in one paragraph, in units of its text. */
export interface Hit { block: number, at: number, length: number }
/** Whether upper and lower case must agree, and whether only whole words count; absent is off. */
export interface FindHow { case?: boolean, word?: boolean }
/** Answers the places of the successive matches in a text; each is as long as the needle. */
export type Matcher = (text: string) => number[]

const FIND_WORD = '[\\p{L}\\p{M}\\p{N}_]'
/** How many characters of a needle go into one pattern: the engine runs out of stack over a few thousand. */
const PIECE = 1000

/** A text as a pattern that means just that text. */
export const literal = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** The same where the marks of a keyboard also mean those that are written for them: "don't" finds "don’t". */
export const sought = (text: string): string => literal(text).replaceAll("'", "['‚‘’]").replaceAll('"', '["„“”]')

const BREAKS = new RegExp(`[${SOFT}${CELL}]`, 'g')
/** A stretch of a paragraph as one line of a list shows it: without figures, its breaks and cell walls as blanks. */
export const inLine = (text: string): string => text.replaceAll(ANCHOR, '').replace(BREAKS, ' ')

/** The matcher of a needle, taken literally save for its quotation marks, or null where it is none. */
export function findRe(needle: unknown, how?: FindHow | null): Matcher | null {
  if (typeof needle !== 'string' || !needle) return null
  const chars = [...needle]
  const pieces: string[] = []
  for (let at = 0; at < chars.length; at += PIECE) {
    pieces.push(sought(chars.slice(at, at + PIECE).join('')))
  }
  if (how?.word) {
    pieces[0] = `(?<!${FIND_WORD})${pieces[0]}`
    pieces[pieces.length - 1] += `(?!${FIND_WORD})`
  }
  const flags = how?.case ? 'u' : 'iu'
  const head = new RegExp(pieces[0], `g${flags}`)
  const rest = pieces.slice(1).map(piece => new RegExp(piece, `y${flags}`))
  const headLength = chars.slice(0, PIECE).join('').length

  return text => {
    const found: number[] = []
    if (text.length < needle.length) return found
    head.lastIndex = 0
    while (head.test(text)) {
      // Characters that differ in case alone are equally long, so a match is as long as what it matches.
      const start = head.lastIndex - headLength
      if (!rest.length) found.push(start)
      else if (follow(rest, text, head.lastIndex)) {
        found.push(start)
        head.lastIndex = start + needle.length
      } else head.lastIndex = start + (text.codePointAt(start)! > 0xFFFF ? 2 : 1)
    }
    return found
  }
}

/** Whether the patterns match one after the other from `at` on. */
function follow(pieces: readonly RegExp[], text: string, at: number): boolean {
  return pieces.every(piece => {
    piece.lastIndex = at
    const fits = piece.test(text)
    at = piece.lastIndex
    return fits
  })
}

/** A paragraph as a needle is looked for in it: without the soft hyphens, which stand in many a pasted word and show nowhere. */
export function readFor(needle: string, block: Block, alts: ReadonlyMap<string, string> | null): Spoken {
  const spoken = spokenOf(block, alts)
  const { whole, at } = spoken
  if (!whole.includes('\u00AD') || needle.includes('\u00AD')) return spoken
  const seen = [...whole.matchAll(/[^\u00AD]/g)].map(({ index }) => index)
  return { whole: whole.replaceAll('\u00AD', ''), at: at ? seen.map(place => at[place]) : seen }
}

/** Every hit in the chapter, in reading order. */
export function findAll(doc: Doc, needle: unknown, how?: FindHow | null): Hit[] {
  const matches = findRe(needle, how)
  if (!matches || !Array.isArray(doc.blocks)) return []
  const length = (needle as string).length
  const alts = altsOf(doc)
  const hits: Hit[] = []
  doc.blocks.forEach((paragraph, block) => {
    const { whole, at } = readFor(needle as string, paragraph, alts)
    for (const match of matches(whole)) {
      if (!at) { hits.push({ block, at: match, length }); continue }
      const start = at[match]
      const hit = { block, at: start, length: at[match + length - 1] + 1 - start }
      // Two matches in the words of one element are one hit.
      const last = hits.at(-1)
      if (last?.block !== block || last.at !== hit.at || last.length !== hit.length) hits.push(hit)
    }
  })
  return hits
}

/** Whether a hit holds the anchor of an element; a footnote's or citation's is none. */
export function holdsElement(doc: Doc, { block, at, length }: Hit): boolean {
  return sliceRuns(doc.blocks[block]?.runs ?? [], at, at + length).some(run => elementKeyOf(run))
}

/** Puts a text where the hit stands, with the marks of the hit's first character. Answers the place behind it. */
export function replaceHit(doc: Doc, { block, at, length }: Hit, into: string): Place {
  const marks = marksAt(doc, [block, at + 1])
  return insert(doc, remove(doc, [block, at], [block, at + length]), into, marks)
}

/** Replaces hits given in reading order, each by the text or by what it is for that hit, and answers how many. */
export function replaceAll(doc: Doc, hits: readonly Hit[], into: string | ((hit: Hit) => string)): number {
  // From the last to the first, so that the places of the others stay true.
  for (const hit of hits.toReversed()) replaceHit(doc, hit, typeof into === 'string' ? into : into(hit))
  return hits.length
}
