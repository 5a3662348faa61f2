// The border of the chapter document: what lies in a chapter file, read through one sieve and written by one hand.
//
// What holds the author's words refuses the whole file when it is damaged, since the next save would write the loss
// over it. What only says how text is set, or points at nothing, is dropped and the chapter stays readable.
import { ALIGNS, ANCHOR, COLS_MOST, DEPTH_MOST, FORMS, IMAGE_NAME, RATIO, SHAPE, elementKeyOf, leadOf, markOf, ruleMarkOk, sourceOf, widthOf, type Block, type Doc, type ElementEntry, type Footnote, type Note, type Run, type Texture } from './doc'
import { cleanRun, normalise } from './invariant'
import { looseNumber } from './number'
import { anchoredElements, cleanElement, cleanFootnote, cleanNote, cleanTexture, isRecord, type Taken } from './sieves'

/** Rises whenever a file gains a field that a reader of the number before would drop without a word. */
export const FORMAT = 17
const READ_FORMATS: readonly unknown[] = [2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17]

/** A chapter as its file holds it. */
export interface StoredChapter extends Omit<Partial<Doc>, 'notes' | 'blocks'> {
  format: number
  notes: Note[]
  blocks: Block[]
}

/** `detail` is English, for the log and for makers of add-ons. */
export interface Unreadable { error: { code: 'unreadable', detail: string } }

export function unreadable(detail: string): Unreadable {
  return { error: { code: 'unreadable', detail } }
}

/** The document of a chapter without text. */
export function empty(): Doc {
  return { blocks: [{ runs: [{ t: '' }] }], notes: [], textures: [], footnotes: [] }
}

/** The document a stored chapter holds, built anew, or why it cannot be read. Documents from memory pass with `format` set. */
export function read(stored: unknown): { doc: Doc } | Unreadable {
  if (!isRecord(stored)) return unreadable('not an object')
  if (!READ_FORMATS.includes(stored.format)) return unreadable(`format ${shown(stored.format)}, expected ${FORMAT}`)
  if (!Array.isArray(stored.blocks)) return unreadable('no blocks')

  const notes = entries(stored.notes, 'note', cleanNote)
  if ('error' in notes) return notes
  const footnotes = entries(stored.footnotes, 'footnote', cleanFootnote)
  if ('error' in footnotes) return footnotes
  const elements = entries(stored.elements, 'element', cleanElement)
  if ('error' in elements) return elements

  const blocks: Block[] = []
  for (const raw of stored.blocks) {
    if (!isRecord(raw) || !Array.isArray(raw.runs)) return unreadable('bad block')
    const runs: Run[] = []
    for (const entry of raw.runs) {
      const run = cleanRun(entry)
      if (!run) return unreadable('bad run')
      runs.push(...anchorsAlone(tied(run, notes, footnotes, elements)))
    }
    blocks.push(normalise({ ...fieldsOf(raw), runs }))
  }
  if (!blocks.length) blocks.push({ runs: [{ t: '' }] })

  const doc: Doc = { blocks, notes: [...notes.values()], textures: texturesOf(stored.textures), footnotes: [...footnotes.values()] }
  const anchored = anchoredElements([...elements.values()], blocks)
  if (anchored.length) doc.elements = anchored
  return { doc }
}

const shown = (format: unknown) => typeof format === 'object' && format ? 'object' : String(format)

/** The entries of a list by their ids; one bad entry refuses the file. */
function entries<T extends { id: string }>(list: unknown, name: string, clean: (raw: unknown, taken: Taken<string>) => T | null): Map<string, T> | Unreadable {
  const taken = new Map<string, T>()
  if (list === undefined) return taken
  if (!Array.isArray(list)) return unreadable(`no ${name}s`)
  for (const raw of list) {
    const entry = clean(raw, taken)
    if (!entry) return unreadable(`bad ${name}`)
    taken.set(entry.id, entry)
  }
  return taken
}

function texturesOf(list: unknown): Texture[] {
  const taken = new Map<number, Texture>()
  for (const raw of Array.isArray(list) ? list : []) {
    const texture = cleanTexture(raw, taken)
    if (texture) taken.set(texture.page, texture)
  }
  return [...taken.values()]
}

/** Takes off a run the marks whose entry is missing, and the anchor character that then anchors nothing. */
function tied(run: Run, notes: Taken<string>, footnotes: Taken<string>, elements: Map<string, ElementEntry>): Run {
  if (run.n !== undefined && !notes.has(run.n)) delete run.n
  if (run.o !== undefined && !footnotes.has(run.o)) delete run.o
  const kind = elementKeyOf(run)
  const anchors = kind !== null && elements.get(markOf(run, kind) as string)?.kind === kind
  if (kind !== null && !anchors) Reflect.deleteProperty(run, kind)
  if (!anchors && run.o === undefined) run.t = run.t.replaceAll(ANCHOR, '')
  return run
}

/** A footnote is tied to its anchor character alone: other words under its mark would be hidden with that. */
function anchorsAlone(run: Run): Run[] {
  const { o, ...bare } = run
  if (o === undefined || run.t === ANCHOR) return [run]
  const [before, ...behind] = run.t.split(ANCHOR)
  return [{ ...bare, t: before }, ...behind.length ? [{ ...run, t: ANCHOR }] : [], { ...bare, t: behind.join('') }]
}

type Field = typeof SHAPE[number]
type Sieve = (raw: Record<string, unknown>, name: Field) => unknown

const among = (words: readonly unknown[]): Sieve => (raw, name) => words.includes(raw[name]) ? raw[name] : null
const shapedAs = (pattern: RegExp): Sieve => (raw, name) => typeof raw[name] === 'string' && pattern.test(raw[name]) ? raw[name] : null
const countTo = (most: number): Sieve => (raw, name) => {
  const count = Math.trunc(looseNumber(raw[name]))
  return count > 0 ? Math.min(count, most) : null
}
const ruleMark: Sieve = (raw, name) => ruleMarkOk(name as 'ruleForm', raw[name]) ? raw[name] : null

/** What each paragraph field becomes, nothing where the value is none. What does not belong together `normalise` drops. */
const FIELDS: Record<Field, Sieve> = {
  align: among(ALIGNS),
  lineHeight: raw => leadOf(raw.lineHeight),
  rule: among([true]),
  ruleForm: ruleMark,
  ruleWidth: ruleMark,
  ruleAlign: ruleMark,
  ruleWeight: ruleMark,
  image: shapedAs(IMAGE_NAME),
  ratio: shapedAs(RATIO),
  width: raw => widthOf(raw) && raw.width,
  source: raw => sourceOf(raw.source),
  form: among(FORMS),
  depth: countTo(DEPTH_MOST),
  done: among([true]),
  cols: countTo(COLS_MOST),
  // Longer than any table: a damaged file must not cost work for each entry.
  widths: raw => Array.isArray(raw.widths) && raw.widths.length <= COLS_MOST ? raw.widths.map(looseNumber) : null,
  aligns: raw => Array.isArray(raw.aligns) ? raw.aligns : null,
}

function fieldsOf(raw: Record<string, unknown>): Omit<Block, 'runs'> {
  const fields: Record<string, unknown> = {}
  for (const name of SHAPE) {
    const value = raw[name] === undefined ? null : FIELDS[name](raw, name)
    if (value !== null) fields[name] = value
  }
  return fields
}

/** The object to store, in the order of the file. It holds only what the format names, and whatever it holds `read` accepts. */
export function write(doc: Doc): StoredChapter {
  const notes = kept(doc.notes, cleanNote)
  const textures = texturesOf(doc.textures)
  const footnotes = kept(doc.footnotes, cleanFootnote)
  const elements = anchoredElements(kept(doc.elements, cleanElement), doc.blocks)
  return {
    format: FORMAT,
    notes,
    ...textures.length && { textures },
    ...elements.length && { elements },
    ...footnotes.length && { footnotes },
    blocks: doc.blocks.map(storedBlock),
  }
}

function kept<T extends Note | Footnote | ElementEntry>(list: readonly T[] | undefined, clean: (raw: unknown, taken: Taken<string>) => T | null): T[] {
  const taken = new Map<string, T>()
  for (const raw of list ?? []) {
    const entry = clean(raw, taken)
    if (entry) taken.set(entry.id, entry)
  }
  return [...taken.values()]
}

function storedBlock(block: Block): Block {
  const fields: Record<string, unknown> = {}
  for (const name of SHAPE) if (block[name] !== undefined) fields[name] = block[name]
  const runs = block.runs.map(cleanRun).filter(run => run !== null)
  return { ...fields, runs: runs.length ? runs : [{ t: '' }] }
}
