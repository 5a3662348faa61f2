import { randomUUID } from 'node:crypto'
import { FORMAT, SOFT, footOrder, read, words, type Block, type Doc, type ElementEntry, type Run } from '../../common/editor'
import type { Drops, FileRead, OutlineEntry, SaidSettings, SizeCount } from '../../common/importing'
import type { Failure } from '../../common/records'
import { sizesOf, type Look } from './looks'
import { reachUp, sortHeadings } from './sorts'

export const noDrops = (): Drops => ({ images: 0, tables: 0, notes: 0, comments: 0 })

/** What a file holds, read whole, before anything is written. */
export interface Imported extends FileRead {
  doc: Doc
  /** One a paragraph; only where the file says what its paragraphs look like. */
  looks?: (Look | null)[]
  sizes?: SizeCount[]
  /** The title and the role of the one document that an add-on made of the file. */
  title?: string
  role?: 'prologue' | 'epilogue' | null
}

/** More paragraphs than any book has, and few enough to hold: a small file can unpack to millions of empty ones. */
const MOST_BLOCKS = 1_000_000
export class TooBig extends Error {}

/** Puts a paragraph behind the others. */
export function lay(blocks: Block[], block: Block): void {
  if (blocks.length === MOST_BLOCKS) throw new TooBig('more paragraphs than a document may have')
  blocks.push(block)
}

/** What a reader has gathered; the notes by the names their anchors give them. */
export interface Gathered {
  blocks: Block[]
  outline: OutlineEntry[]
  drops: Drops
  lists?: number
  notes?: Map<string, Run[]>
  elements?: ElementEntry[]
  looks?: (Look | null)[]
  settings?: SaidSettings
}

/**
 * What was gathered, as a chapter document. A note gets an id of its own here, since two documents both call their first
 * one 1, and comes along only where something in the text points at it.
 */
export function finished({ blocks, outline, drops, lists, notes, elements, looks, settings }: Gathered): Imported | Failure {
  sortHeadings(blocks, outline)
  reachUp(blocks, outline)
  const anchored = footOrder(blocks)
  const ids = new Map([...notes?.keys() ?? []].filter(key => anchored.has(key)).map(key => [key, randomUUID() as string]))
  for (const { runs } of blocks) {
    for (const run of runs) {
      if (run.o !== undefined) run.o = ids.get(run.o) ?? ''
      else run.t = tamed(run.t)
    }
  }
  const footnotes = [...ids].map(([key, id]) => ({ id, runs: notes!.get(key)!.map(run => ({ ...run, t: tamed(run.t) })) }))
  const found = read({ format: FORMAT, blocks, footnotes, ...elements && { elements } })
  if ('error' in found) return found
  return {
    doc: found.doc, words: words(found.doc), blocks: found.doc.blocks.length, outline, levels: levelsOf(outline), drops, ...lists && { lists },
    ...looks && { looks, sizes: sizesOf(looks) }, ...settings && { settings },
  }
}

const levelsOf = (outline: readonly OutlineEntry[]): number[] => [...new Set(outline.map(({ level }) => level))].sort((one, other) => one - other)

const UNTAMED = /[\0-\x08\n-\x1F\u2029]/
/** A paragraph holds no line feed and no control sign but the tab, whatever a file says. */
const tamed = (text: string): string =>
  UNTAMED.test(text) ? text.replace(/[\v\u2029]/g, SOFT).replace(/[\n\r]+/g, ' ').replace(/[\0-\x08\f\x0E-\x1F]/g, '') : text

/** The text of a heading on one line, without its anchors. */
export const titleOf = (runs: readonly Run[]): string => runs.filter(run => run.o === undefined).map(run => run.t).join('').replace(/[\t\u2028]+/g, ' ').trim()

/** Takes the sign that a note bears in place of a number off its head; answers whether it stood there. */
export function unsign(note: Run[], sign: string): boolean {
  if (!sign || !note[0]?.t.startsWith(sign)) return false
  note[0].t = note[0].t.slice(sign.length)
  while (note.length > 1 && !note[0].t.trim()) note.shift()
  note[0].t = note[0].t.trimStart()
  return true
}
