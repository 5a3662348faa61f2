// What a pour draws and cannot see in the paragraph at hand: numbers and texts reckoned over the whole chapter, the
// chapters a link may lead to, and where the pictures lie. A window sets them before a chapter's first line is drawn
// and leaves them alone until its last; they are never cleared, only replaced.
import { figureOrder, type Block, type Doc, type ElementEntry } from '../../common/editor'

interface Registers {
  /** The chapters a link may jump to; null draws every link as text. */
  leaps: ReadonlySet<string> | null
  /** Footnote id to number. */
  feet: ReadonlyMap<string, number> | null
  /** Footnote id to the text of its citation. */
  cites: ReadonlyMap<string, string> | null
  /** The number the chapter wears, 0 for none. */
  lead: number
  /** Index of a picture or table to its figure number; null where the volume numbers none. */
  figures: ReadonlyMap<number, string> | null
  elements: ReadonlyMap<string, ElementEntry>
  imageHome: string
}

export const registers: Registers = { leaps: null, feet: null, cites: null, lead: 0, figures: null, elements: new Map(), imageHome: '' }

const mapOr = <K, V>(value: unknown): ReadonlyMap<K, V> | null => value instanceof Map ? value : null

export function leapsFrom(chapters: readonly string[] | null | undefined): void {
  registers.leaps = Array.isArray(chapters) ? new Set(chapters) : null
}

export function footsFrom(numbers: ReadonlyMap<string, number> | null | undefined): void {
  registers.feet = mapOr(numbers)
}

export function citesFrom(texts: ReadonlyMap<string, string> | null | undefined): void {
  registers.cites = mapOr(texts)
}

/** The chapter's number leads the outline of its headings and its figures alike, so both are set at once. */
export function outlineFrom(number: number, blocks: readonly Block[], figures: boolean): void {
  registers.lead = Number(number) > 0 ? Number(number) : 0
  registers.figures = figures ? figureOrder(blocks, registers.lead) : null
}

export function elementsFrom(doc: Doc): void {
  registers.elements = new Map((Array.isArray(doc.elements) ? doc.elements : []).map(entry => [entry.id, entry]))
}

export function imagesFrom(folder: string): void {
  registers.imageHome = typeof folder === 'string' ? folder : ''
}

/** Whether a footnote's anchor is a citation set in the running text: it has a text and no number, and never reaches the foot. */
export function citeInline(id: string): boolean {
  return registers.cites?.has(id) === true && !registers.feet?.get(id)
}
