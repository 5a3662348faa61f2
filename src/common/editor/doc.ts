// The chapter document: its records, the words everything else speaks about them in, and the one reading of each field.
//
// What is not written down takes the value of what surrounds it. A paragraph field or run mark that holds its
// default is absent, and the default is the volume's typesetting in force, so a chapter can be set anew at any time.
import { TYPESET, rowOk } from '../typeset/canon'

/** The soft line break inside a paragraph. A line feed never stands in a paragraph's text. */
export const SOFT = '\u2028'
/** Parts two cells in the text of a table, which is one paragraph. */
export const CELL = '\u001F'
/** The one character at which a footnote or an element stands in the text. */
export const ANCHOR = '\uFFFC'

export const FLAGS = ['b', 'i', 'u', 'd', 'k'] as const
export const COLOURS = ['c', 'm'] as const
export const LINK = 'n'
export const TONGUE = 'l'
const AIM = 'j'
export const FOOT = 'o'
const OMIT = 'x'
/** Every mark a run may carry beside its text and an element mark, in the order of the file. */
export const MARKS = [...FLAGS, 'f', 's', ...COLOURS, LINK, TONGUE, AIM, FOOT, OMIT] as const
/** Marks that say something stands here, not how text is written: a typed character never takes them over. */
export const NO_INHERIT = [AIM, FOOT, OMIT] as const

export const ALIGNS = ['left', 'center', 'right', 'justify'] as const
/** The alignment of a table that says none; a table never takes the volume's. */
export const TABLE_ALIGN = 'left'
export const HEADS = ['h1', 'h2', 'h3'] as const
export const LISTS = ['ul', 'ol', 'todo'] as const
export const FORMS = [...HEADS, ...LISTS, 'table', 'quote'] as const
/** Sorts that a break at the end of a paragraph does not carry on, and that a backspace in an empty one takes off. */
export const SINGLES = [...HEADS, 'quote'] as const
export const DEPTH_MOST = 4

const LEAD_LEAST = 1
const LEAD_MOST = 3
export const LEADS = [1, 1.15, 1.5, 2, 2.5, 3] as const
/** A scene rule's own style; each field has the key and the values of the typesetting canon's row. */
export const RULE_MARKS = ['ruleForm', 'ruleWidth', 'ruleAlign', 'ruleWeight'] as const

export const COLS_BASE = 2
export const COLS_MOST = 12
/** The smallest share of the measure that a dragged table column keeps. */
export const WIDTH_LEAST = 0.05

/** The smallest picture width, in percent of the measure. */
export const IMAGE_LEAST = 8
/** A picture's file name. It admits no path. */
export const IMAGE_NAME = /^[0-9a-f]{16}\.(?:jpg|jpeg|png|webp)$/
/** The folder of a volume that holds its pictures. */
export const IMAGE_HOME = 'images'
export const RATIO = /^([1-9]\d{0,3}):([1-9]\d{0,3})$/
/** The longest credit line or caption, in code points. */
export const SOURCE_MOST = 300
export const COLOUR = /^#[0-9a-fA-F]{6}$/
export const TAG = /^[a-z]{2}(?:-[A-Z]{2})?$/

/** A kind of the program (`formula`) or of an add-on (`name.maker/kind`). At least two characters, so never a run mark. */
export const ELEMENT_KIND = /^(?=.{2,140}$)(?:[a-z][a-z0-9-]+|[a-z0-9][a-z0-9-]+\.[a-z0-9][a-z0-9-]+\/[a-z0-9][a-z0-9-]*)$/
/** The kind under which a footnote's anchor is known beside the elements, though it carries `o` and no element mark. */
export const FOOT_KIND = 'footnote'

export type Align = typeof ALIGNS[number]
export type Form = typeof FORMS[number]
export type Mark = typeof MARKS[number]
export type RuleMark = typeof RULE_MARKS[number]
export type Json = null | boolean | number | string | Json[] | { [key: string]: Json }

/**
 * The marks of a run; absent means not set. The anchor of an element carries one key more, named after the
 * element's kind and holding the entry's id: `elementKeyOf` and `elementIdOf` read it.
 */
export interface Marks {
  /** Bold, italic, underlined, struck through, small capitals. */
  b?: true
  i?: true
  u?: true
  d?: true
  k?: true
  /** Typeface: the id of a shipped or add-on face, or the family name of one of the author's own. */
  f?: string
  /** Type size in points. */
  s?: number
  /** Ink and highlighter, `#RRGGBB` in upper case so that equal colours are equal marks. */
  c?: string
  m?: string
  /** Id of the note card the passage is tied to. */
  n?: string
  /** Language of a passage that is not in the volume's. */
  l?: string
  /** Chapter link: id of the chapter in the volume's tree; the text is the shown title. */
  j?: string
  /** Id of the footnote whose anchor this run is. */
  o?: string
  /** Left out of every export. */
  x?: true
}

/** A stretch of text over which the same marks hold. Only the one run of an empty paragraph has no text. */
export interface Run extends Marks {
  t: string
}

/** A paragraph. Which fields belong together, `normalise` restores after every edit. */
export interface Block {
  /** In a table: the alignment of the cells that say none. */
  align?: Align
  /** A factor of the type size. */
  lineHeight?: number
  /** A scene rule in place of text, and its own style. */
  rule?: true
  ruleForm?: 'line' | 'stars'
  ruleWidth?: 'full' | 'third' | 'fifth'
  ruleAlign?: 'left' | 'center' | 'right'
  /** Thousandths of the type size. */
  ruleWeight?: number
  /** A picture in place of text: its file in the volume's `images`. */
  image?: string
  /** The picture's proportion as `W:H`; read it with `ratioOf`. */
  ratio?: string
  /** The picture's width in percent of the measure; read it with `widthOf`. */
  width?: number
  /** The credit line of a picture or the caption of a table. */
  source?: string
  form?: Form
  /** The level of a list point, from 1; the outermost says nothing. */
  depth?: number
  /** A ticked task. */
  done?: true
  /** A table's column count, its columns' shares of the measure, and the alignment of each cell ('' says none). */
  cols?: number
  widths?: number[]
  aligns?: (Align | '')[]
  runs: Run[]
}

/** The paragraph fields beside the runs, in the order of the file. A paragraph that is split or joined carries these. */
export const SHAPE = [
  'align', 'lineHeight', 'rule', ...RULE_MARKS, 'image', 'ratio', 'width', 'source',
  'form', 'depth', 'done', 'cols', 'widths', 'aligns',
] as const satisfies readonly Exclude<keyof Block, 'runs'>[]

/** A card of the author's beside the sheets, never printed. */
export interface Note {
  id: string
  text: string
  /** The sheet it lies at, from 0, and its place as fractions of that sheet; outside 0 to 1 it lies beside the paper. */
  page: number
  x: number
  y: number
  /** Width in surface pixels, the same at every zoom. */
  w?: number
  title?: string
  colour?: string
  /** The tied passages show no marker. */
  shut?: true
  /** The card is folded down to its head. */
  fold?: true
}

/** What is cited and where in it; the reference itself is made from the project's source whenever it is drawn. */
export interface Cite {
  source: string
  page?: string
  /** The sentence gives the source's sense, not its words. */
  paraphrase?: true
}

/** A typed footnote or a citation. Its number is never stored. */
export type Footnote =
  | { id: string, runs: Run[], cite?: undefined }
  | { id: string, cite: Cite, runs?: undefined }

/** The paper picture of one sheet of the chapter. */
export interface Texture {
  page: number
  image: string
}

/** The data of something that stands in the text and is not a word. */
export interface ElementEntry {
  id: string
  kind: string
  data?: Json
  /** The words it is called where it cannot be drawn. */
  alt?: string
}

export interface Doc {
  /** Never empty. */
  blocks: Block[]
  notes: Note[]
  textures: Texture[]
  footnotes: Footnote[]
  /** Absent where none stands in the text. */
  elements?: ElementEntry[]
}

/** A paragraph and an offset into its text in UTF-16 units; infinity means the paragraph's end. */
export type Place = [block: number, offset: number]
/** Two places in either order; equal ones are a cursor. */
export type Range = [from: Place, to: Place]

const INHERITED: ReadonlySet<string> = new Set(MARKS.filter(name => !(NO_INHERIT as readonly string[]).includes(name)))

/** The paragraph's text: its runs joined, nothing between them. Places count in it. */
export function blockText(block: { runs: readonly Run[] }): string {
  const { runs } = block
  if (runs.length === 1) return runs[0].t
  let text = ''
  for (const run of runs) text += run.t
  return text
}

/** Whether nothing at all would stand on a chapter's paper. */
export const showsNothing = ({ blocks }: Doc): boolean => blocks.every(({ runs, rule, image, form }) => !rule && !image && !form && runs.every(({ t }) => !t.trim()))

/** The names of a run's marks, an element mark among them, sorted. */
export function markKeys(run: Run): string[] {
  return Object.keys(run).filter(key => key !== 't').sort()
}

/** The value of a mark by its name, an element mark's too. */
export function markOf(run: Marks, name: string): string | number | true | undefined {
  return Object.hasOwn(run, name) ? (run as Record<string, string | number | true | undefined>)[name] : undefined
}

/** Whether two runs carry the same marks with equal values. */
export function sameMarks(one: Run, other: Run): boolean {
  const names = Object.keys(one)
  if (names.length !== Object.keys(other).length) return false
  return names.every(name => name === 't' || markOf(one, name) === markOf(other, name))
}

/** A new run of this text with every mark of the run. */
export function copyRun(run: Run, text: string): Run {
  return { ...run, t: text }
}

/** The runs that reach an export, at least one: a run left out is dropped whole. */
export function outRuns(runs: unknown): Run[] {
  const kept = Array.isArray(runs) ? (runs as Run[]).filter(run => run.x !== true) : []
  return kept.length ? kept : [{ t: '' }]
}

/** Whether a character typed beside a run takes this mark of it over. */
export function inherits(name: string): boolean {
  return INHERITED.has(name)
}

/** The element kind a run names, also a raw one from a file, or null. Of several the smallest, so every reader finds the same. */
export function elementKeyOf(run: object | null | undefined): string | null {
  // Without the character nothing is anchored: in a spoken run a field of its own may look like a kind.
  if (!run || (run as Partial<Run>).t !== ANCHOR) return null
  let found: string | null = null
  for (const key in run) {
    if (key.length < 2 || !ELEMENT_KIND.test(key)) continue
    const id = (run as Record<string, unknown>)[key]
    if (typeof id === 'string' && id && (found === null || key < found)) found = key
  }
  return found
}

/** The id of the element whose anchor the run is, or null. */
export function elementIdOf(run: Run | null | undefined): string | null {
  const kind = elementKeyOf(run)
  return run && kind ? markOf(run, kind) as string : null
}

/** A paragraph's leading with two decimal places, or null where the value is none. */
export function leadOf(value: unknown): number | null {
  if (typeof value !== 'number') return null
  const lead = Math.round(value * 100) / 100
  return lead >= LEAD_LEAST && lead <= LEAD_MOST ? lead : null
}

/** A picture's width divided by its height, or null where the paragraph gives none. */
export function ratioOf(block: Block | null | undefined): number | null {
  const sides = typeof block?.ratio === 'string' ? RATIO.exec(block.ratio) : null
  return sides && Number(sides[1]) / Number(sides[2])
}

/** A picture's width as a fraction of the measure, or null for the whole: a value out of bounds is refused, not clamped. */
export function widthOf(block: { width?: unknown } | null | undefined): number | null {
  const width = block?.width
  return typeof width === 'number' && width >= IMAGE_LEAST && width <= 100 ? width / 100 : null
}

/** The one line a credit or caption makes, or null where nothing is left of it. */
export function sourceOf(value: unknown): string | null {
  if (typeof value !== 'string') return null
  const line = value.replace(/[\p{Cc}\u2028\u2029]/gu, ' ').trim()
  // Twice the units always hold the code points asked for, so a long text is not taken apart whole.
  return [...line.slice(0, SOURCE_MOST * 2)].slice(0, SOURCE_MOST).join('').trim() || null
}

/** Whether a value may style a scene rule: the typesetting canon's answer, as for the volume's own. */
export function ruleMarkOk(name: RuleMark, value: unknown): boolean {
  return rowOk(TYPESET[name], value)
}

/** Takes the scene rule off a paragraph with its style, which would colour the next one made there. */
export function dropRule(block: Block): Block {
  delete block.rule
  for (const name of RULE_MARKS) delete block[name]
  return block
}
