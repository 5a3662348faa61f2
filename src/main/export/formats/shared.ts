import {
  ANCHOR, COLOUR, elementsSpoken, figureOrder, footOrder, headSign, ratioOf, sourceOf, widthOf, type Block, type Doc, type Run, type SpokenRun,
} from '../../../common/editor'
import { typesetNow } from '../../../common/typeset'
import { pageMm } from '../../../common/volume'
import { planWord, type ExportChapter, type ExportPlan, type ExportVolume } from '../../../common/export'

// What every written format reads of a book, so that all files agree with each other and with the paper. Nothing here
// touches a disk: the pictures come along, and the bytes go back.

/** A chapter on its way into a file: what is left out is gone, and every citation reads as text. */
export interface OutChapter extends ExportChapter {
  doc: Doc
  /** The place among the chapters that count, from 1; one that does not count carries that of the one before. */
  number: number
}

export interface ExportPicture {
  name: string
  /** In lower case, with its dot. */
  extension: string
  data: Uint8Array
  /** Where it lies, for formats that only point at it. */
  href: string
  /** In pixels, 0 where the file does not say. */
  wide: number
  high: number
}
export interface Cover { extension: string; data: Uint8Array }
/** What add-ons wrote for their elements in the format at hand, by element id; one record a chapter. */
export type Pieces = readonly (Readonly<Record<string, unknown>> | null | undefined)[] | null | undefined

/** All that a format is made from. */
export interface Writing {
  chapters: readonly OutChapter[]
  book: ExportVolume | null
  plan: Partial<ExportPlan> | null
  pictures: readonly ExportPicture[]
  cover?: Cover | null
  pieces?: Pieces
}

/** The chapters with every element as an add-on's piece for the file, or as the words it is called by. */
export function spokenChapters(chapters: readonly OutChapter[], pieces?: Pieces): OutChapter[] {
  return chapters.map((chapter, at) => {
    const doc = elementsSpoken(chapter.doc, pieces?.[at])
    if (doc === chapter.doc) return chapter
    // A note's own part of a file takes no piece, only words.
    const speak = (runs: Run[]) => elementsSpoken({ ...chapter.doc, blocks: [{ runs }] }).blocks[0].runs
    return { ...chapter, doc: { ...doc, footnotes: doc.footnotes.map(entry => entry.runs ? { ...entry, runs: speak(entry.runs) } : entry) } }
  })
}

export const pieceOf = (run: SpokenRun): string | null => typeof run.piece === 'string' ? run.piece : null

export interface FootNote { id: string; num: number; runs: readonly Run[] }

/** The number of each note of a chapter, by its id. */
export const footsOf = (chapter: { doc: Doc }): Map<string, number> => footOrder(chapter.doc.blocks)

/** The notes that stand in the text, in the order of their numbers. */
export function footNotes(chapter: { doc: Doc }): FootNote[] {
  const entries = new Map(chapter.doc.footnotes.map(entry => [entry.id, entry]))
  return [...footsOf(chapter)].flatMap(([id, num]) => {
    const runs = entries.get(id)?.runs
    return runs ? [{ id, num, runs }] : []
  })
}

/** The notes that more than one anchor in the text points at. */
export function sharedNotes({ doc }: { doc: Doc }): ReadonlySet<string> {
  const anchors = doc.blocks.flatMap(({ runs }) => runs.flatMap(run => run.o ?? []))
  const met = new Set<string>()
  return new Set(anchors.filter(id => met.has(id) || !met.add(id)))
}

/** What a chapter's headings and figures are counted by. */
export interface Outline {
  heads: boolean
  /** The chapter's own number, 0 for one that does not count. */
  lead: number
  /** The number of each picture and table by its paragraph; null where the volume numbers none. */
  figs: ReadonlyMap<number, string> | null
  figureWord: string
  tableWord: string
}

export function outlineOf(chapter: OutChapter, book: ExportVolume | null, plan: Partial<ExportPlan> | null): Outline {
  const typeset = book?.typeset
  const lead = chapter.unnumbered ? 0 : chapter.number || 0
  return {
    heads: typeset?.outlineHeads === true, lead,
    figs: typeset?.outlineFigures === true ? figureOrder(chapter.doc.blocks, lead) : null,
    figureWord: planWord(plan?.figureWord, 'Fig.'), tableWord: planWord(plan?.tableWord, 'Tab.'),
  }
}

/** A heading's number with the blank behind it, or ''. */
export function headText(blocks: readonly Block[], at: number, out: Outline): string {
  const sign = out.heads ? headSign(blocks, at, out.lead) : ''
  return sign && `${sign} `
}

/** What stands under a picture or over a table. */
export function captionLine(block: Block, at: number, out: Outline): string {
  const source = sourceOf(block.source) ?? ''
  const figure = out.figs?.get(at)
  if (!figure) return source
  const said = `${block.image ? out.figureWord : out.tableWord} ${figure}`
  return source ? `${said}: ${source}` : said
}

/** A run as a plain format reads it: a note's anchor is no word. */
const bareText = (run: SpokenRun): string => pieceOf(run) ?? textual(run.o ? run.t.replaceAll(ANCHOR, '') : run.t)
export const textOf = (block: { runs: readonly Run[] }): string => block.runs.map(bareText).join('')

// What is no text. XML cannot hold it at all: it would make the whole file unreadable.
const NO_TEXT = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]|[\uD800-\uDBFF](?![\uDC00-\uDFFF])|(?<![\uD800-\uDBFF])[\uDC00-\uDFFF]/g
const SIGNS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', '\'': '&apos;' }

export const textual = (raw: unknown): string => String(raw ?? '').replace(NO_TEXT, '')
export const esc = (raw: unknown): string => textual(raw).replace(/[&<>"']/g, sign => SIGNS[sign])

/** A colour, or null: nothing else may reach a declaration or a colour table. */
export const colourOf = (raw: unknown): string | null => typeof raw === 'string' && COLOUR.test(raw) ? raw : null

/** The pictures that the chapters show, each once. */
export const imagesIn = (chapters: readonly { doc: Doc }[]): string[] =>
  [...new Set(chapters.flatMap(({ doc }) => doc.blocks.flatMap(block => block.image ?? [])))]

/** The width of the text on an A4 sheet, in twips. */
export const MEASURE = 9026
/** Word's own drawing unit, in one twip. */
export const EMU = 635

/** The tallest a picture is, in twips: it stands on one A4 sheet with its line. */
const TALLEST = 12_500

/** A picture's width and height in twips. */
export function twipsOf(block: Block, picture: { wide: number; high: number }): [wide: number, high: number] {
  const own = picture.wide > 0 && picture.high > 0 ? picture.wide / picture.high : null
  const ratio = ratioOf(block) ?? own ?? 1.5
  const wide = Math.min(Math.round(MEASURE * (widthOf(block) ?? 1)), Math.round(TALLEST * ratio))
  return [wide, Math.round(wide / ratio)]
}
export const alignOf = ({ align }: Block): 'left' | 'center' | 'right' => align === 'center' || align === 'right' ? align : 'left'

/** The two looks of a manuscript for a word processor: sizes in half-points, a line's height in twips. */
const WORD_FORMS = {
  edit: { face: 'Times New Roman', size: 24, spacing: 360, justify: false },
  book: { face: 'Merriweather', size: 22, spacing: 340, justify: true },
} as const
export type WordForm = (typeof WORD_FORMS)[keyof typeof WORD_FORMS]
export const wordForm = (plan: Partial<ExportPlan> | null): WordForm => WORD_FORMS[plan?.form === 'book' ? 'book' : 'edit']

/** The width of a quotation's bar in points. */
export const quoteRuleOf = (book: ExportVolume | null): number => Number(typesetNow(book?.typeset, book?.kind, pageMm(book)[0]).quoteRule)
