// The chapter as plain text, its length, and its spoken form, in which every element stands as its substitute text.
import type { Extent } from '../records'
import { ANCHOR, CELL, SOFT, blockText, elementIdOf, elementKeyOf, type Block, type Doc, type Place, type Run } from './doc'
import { clamp, order, stretches } from './places'

/** What is the document's furniture and no character of the author's. */
const COUNT_OUT = CELL + ANCHOR + '\n' + SOFT

/** What the exports read in place of an element's anchor; `piece` is what an add-on wrote for it in the format at hand. */
export interface SpokenRun extends Run { piece?: string }

/** A paragraph as it is read; `at` holds for each unit of `whole` its offset in the paragraph, null where they are the same. */
export interface Spoken { whole: string, at: number[] | null }

/** The plain text of a range or of all; a line feed parts two paragraphs and nothing else is one. */
export function text(doc: Doc, from?: Place | null, to?: Place | null): string {
  const start = clamp(doc, from ?? [0, 0])
  const end = clamp(doc, to ?? [Infinity, Infinity])
  return stretches(doc, ...order(start, end)).map(([block, head, tail]) => blockText(block).slice(head, tail)).join('\n')
}

/** The program's one rule for counting words. */
export function countWords(text: unknown): number {
  return typeof text === 'string' ? measure(text).words : 0
}

/** How many words the chapter has, its elements counted by what they are called. */
export function words(doc: Doc): number {
  return extent(doc).words
}

/** The chapter's length in words, in characters and in characters without spaces. */
export function extent(doc: Doc): Extent {
  return measure(text(elementsSpoken(doc)))
}

const BLANK = /\s/
const CELL_CODE = CELL.charCodeAt(0)

/** One walk for all three figures: every read and write of a chapter asks for them. */
function measure(text: string): Extent {
  let words = 0
  let outs = 0
  let blanks = 0
  /** Where the word begins that the walk is in. */
  let begins = 0
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    // Most of any text: what lies before the first of the wider blanks is a sign of a word, told without a search.
    if (code > 0x20 && code < 0x1680 && code !== 0xA0) continue
    const blank = code === 0x20 || BLANK.test(text[at])
    if (code !== 0x20 && COUNT_OUT.includes(text[at])) outs++
    else if (blank) blanks++
    if (!blank && code !== CELL_CODE) continue
    if (at > begins) words++
    begins = at + 1
  }
  if (text.length > begins) words++
  return { words, chars: text.length - outs, tight: text.length - outs - blanks }
}

/** The substitute text of each element by its id, or null where the chapter has none. */
export function altsOf(doc: Doc): Map<string, string> | null {
  return doc.elements?.length ? new Map(doc.elements.map(({ id, alt }) => [id, alt ?? ''])) : null
}

/** The document with every element as its substitute text; what holds no element is shared with it. `pieces` is by element id. */
export function elementsSpoken(doc: Doc, pieces?: Readonly<Record<string, unknown>> | null): Doc {
  const alts = altsOf(doc)
  if (!alts) return doc
  const speak = (run: Run): SpokenRun => {
    const kind = elementKeyOf(run)
    if (!kind) return run
    const id = elementIdOf(run) as string
    const spoken: SpokenRun = { ...run, t: alts.get(id) ?? '' }
    Reflect.deleteProperty(spoken, kind)
    const piece = pieces && Object.hasOwn(pieces, id) ? pieces[id] : null
    if (typeof piece === 'string') spoken.piece = piece
    return spoken
  }
  return { ...doc, blocks: doc.blocks.map(block => block.runs.some(elementKeyOf) ? { ...block, runs: block.runs.map(speak) } : block) }
}

/** One paragraph as it is read, with the way back: every character of an element's words stands at its anchor. */
export function spokenOf(block: Block, alts: ReadonlyMap<string, string> | null): Spoken {
  if (!alts || !block.runs.some(elementKeyOf)) return { whole: blockText(block), at: null }
  const at: number[] = []
  let whole = ''
  let seen = 0
  for (const run of block.runs) {
    const id = elementIdOf(run)
    const piece = id === null ? run.t : alts.get(id) ?? ''
    for (let unit = 0; unit < piece.length; unit++) at.push(id === null ? seen + unit : seen)
    whole += piece
    seen += run.t.length
  }
  return { whole, at }
}
