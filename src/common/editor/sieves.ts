// One sieve for each record beside the paragraphs, so a file edited by hand, a gesture and an add-on meet the same
// rules. What can be repaired is; what cannot answers null, and the caller decides.
import { COLOUR, ELEMENT_KIND, IMAGE_NAME, SHAPE, elementIdOf, type Block, type Cite, type ElementEntry, type Footnote, type Json, type Note, type Run, type Texture } from './doc'
import { cleanRun, normalise } from './invariant'
import { looseNumber } from './number'

/** The narrowest and the broadest note card, in surface pixels. */
const NOTE_NARROW = 160
const NOTE_BROAD = 520
/** The longest page reference of a citation. */
export const SPOT_MOST = 40
const SOURCE_ID_MOST = 120
const ELEMENT_ALT_MOST = 2000

const CONTROL = /\p{Cc}/u
const CONTROLS = /\p{Cc}/gu

/** The ids or pages of the entries accepted so far. A sieve only asks; the caller adds. */
export interface Taken<T> { has(value: T): boolean }

type Raw = Record<string, unknown>

export const isRecord = (value: unknown): value is Raw => typeof value === 'object' && value !== null
const isFreshId = (id: unknown, taken: Taken<string>): id is string => typeof id === 'string' && id !== '' && !taken.has(id)

/** A note card. A wrong place is mended, never refused: the card holds the author's words. */
export function cleanNote(raw: unknown, taken: Taken<string>): Note | null {
  if (!isRecord(raw) || !isFreshId(raw.id, taken) || typeof raw.text !== 'string') return null
  const note: Note = { id: raw.id, text: raw.text, page: pageOf(raw.page), x: partOf(raw.x), y: partOf(raw.y) }
  const w = wideOf(raw.w)
  if (w !== null) note.w = w
  const title = typeof raw.title === 'string' ? raw.title.trim() : ''
  if (title) note.title = title
  if (typeof raw.colour === 'string' && COLOUR.test(raw.colour)) note.colour = raw.colour.toUpperCase()
  if (raw.shut === true) note.shut = true
  if (raw.fold === true) note.fold = true
  return note
}

/** The paper picture of a sheet; the first of a sheet wins. */
export function cleanTexture(raw: unknown, taken: Taken<number>): Texture | null {
  if (!isRecord(raw) || typeof raw.image !== 'string' || !IMAGE_NAME.test(raw.image)) return null
  const page = pageOf(raw.page)
  return taken.has(page) ? null : { page, image: raw.image }
}

export function cleanCite(raw: unknown): Cite | null {
  if (!isRecord(raw) || !isShort(raw.source, SOURCE_ID_MOST)) return null
  const cite: Cite = { source: raw.source }
  if (isShort(raw.page, SPOT_MOST) && !CONTROL.test(raw.page)) cite.page = raw.page
  if (raw.paraphrase === true) cite.paraphrase = true
  return cite
}

const isShort = (value: unknown, most: number): value is string => typeof value === 'string' && value !== '' && value.length <= most

/** A citation where the entry has a sound one, else a typed footnote. */
export function cleanFootnote(raw: unknown, taken: Taken<string>): Footnote | null {
  if (!isRecord(raw) || !isFreshId(raw.id, taken)) return null
  const cite = cleanCite(raw.cite)
  if (cite) return { id: raw.id, cite }
  if (!Array.isArray(raw.runs)) return null
  const runs: Run[] = []
  for (const entry of raw.runs) {
    const run = cleanRun(entry)
    if (!run) return null
    // A footnote in a footnote would change the very box its number stands in.
    delete run.o
    runs.push(run)
  }
  return { id: raw.id, runs: normalise({ runs }).runs }
}

/** An element's entry. Its kind is not looked up: one of an add-on that is gone passes untouched. */
export function cleanElement(raw: unknown, taken: Taken<string>): ElementEntry | null {
  if (!isRecord(raw) || !isFreshId(raw.id, taken)) return null
  if (typeof raw.kind !== 'string' || !ELEMENT_KIND.test(raw.kind)) return null
  const element: ElementEntry = { id: raw.id, kind: raw.kind }
  if (raw.data !== undefined) {
    const data = jsonCopy(raw.data)
    if (data === undefined) return null
    element.data = data
  }
  if (typeof raw.alt === 'string' && raw.alt) element.alt = raw.alt.replace(CONTROLS, ' ').slice(0, ELEMENT_ALT_MOST)
  return element
}

/** A copy as the file will hold it, or undefined where JSON cannot hold it. */
function jsonCopy(value: unknown): Json | undefined {
  try {
    const text = JSON.stringify(value) as string | undefined
    return text === undefined ? undefined : JSON.parse(text) as Json
  } catch {
    return undefined
  }
}

/** The entries whose anchor stands in the paragraphs. */
export function anchoredElements(elements: readonly ElementEntry[], blocks: readonly Partial<Block>[]): ElementEntry[] {
  if (!elements.length) return []
  const held = new Set(blocks.flatMap(block => (block.runs ?? []).map(elementIdOf)))
  return elements.filter(({ id }) => held.has(id))
}

/** The index of a sheet, the first where the value is none. */
export function pageOf(value: unknown): number {
  return Math.max(0, Math.round(looseNumber(value))) || 0
}

/** A fraction of a sheet, beside the paper too. */
function partOf(value: unknown): number {
  return looseNumber(value) || 0
}

/** The width of a note card within its bounds, or null for the ordinary one. */
export function wideOf(value: unknown): number | null {
  const wide = Math.round(looseNumber(value))
  return Number.isNaN(wide) ? null : Math.min(NOTE_BROAD, Math.max(NOTE_NARROW, wide))
}

/** Gives a paragraph every field but the runs that another one carries; its own others stay. */
export function shaped<B extends Block>(block: B, from: Block): B {
  for (const name of SHAPE) if (from[name] !== undefined) (block as Raw)[name] = from[name]
  return block
}
