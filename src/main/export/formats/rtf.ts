import {
  ALIGNS, DEPTH_MOST, HEADS, SOFT, TABLE_ALIGN, cellAligns, colWidths, colsOf, listOf, listSign, tableGrid, type Align, type Block, type Run, type SpokenRun,
} from '../../../common/editor'
import { languageOf, type Language } from '../../../common/volume'
import { WORD_HEADS, smaller } from './docxparts'
import { STEP, besides } from './docxtext'
import {
  MEASURE, alignOf, captionLine, colourOf, headText, outlineOf, pieceOf, quoteRuleOf, sharedNotes, spokenChapters, textual, twipsOf, wordForm,
  type ExportPicture, type Outline, type OutChapter, type WordForm, type Writing,
} from './shared'

// The format that every writing program on every system opens. The file is plain ASCII, whatever the book is written in.
// Lengths are in twips, sizes in half-points.

interface File {
  form: WordForm
  pictures: ReadonlyMap<string, ExportPicture>
  /** The width of a quotation's bar in points. */
  quoteRule: number
  /** The number of each colour in the file's table, which the runs point into. It fills as they are written. */
  colours: Map<string, number>
  /** How many notes are written by now: readers count them through the whole file. */
  notes: number
}
interface Note {
  runs: readonly Run[]
  /** More than one anchor in the text points at it. */
  shared: boolean
  /** Its number in the file once it is written. */
  number?: number
}
interface Context { file: File; blocks: readonly Block[]; out: Outline; notes: ReadonlyMap<string, Note> }

const ALIGN: Readonly<Record<Align, string>> = { left: '\\ql', center: '\\qc', right: '\\qr', justify: '\\qj' }
const BLIP: Readonly<Record<string, string>> = { '.png': '\\pngblip', '.jpg': '\\jpegblip', '.jpeg': '\\jpegblip' }
/** The number by which a reader knows a language. */
const LANGUAGE_CODES: Readonly<Record<Language, number>> = { 'de-DE': 1031, 'en-US': 1033 }
const CELL_BORDER = ['t', 'l', 'b', 'r'].map(side => `\\clbrdr${side}\\brdrs\\brdrw10`).join('')

/** Signs that have a word of their own in the format. As numbers, both hyphens would be shown wherever the line ends. */
const WORDS: Readonly<Record<string, string>> = { '\t': '\\tab ', '\n': '', '\r': '', '\u00AD': '\\-', '\u2011': '\\_' }
/** Words in ASCII: every other unit as a signed number, and what a reader shows that does not know it. */
const rtfText = (text: string): string => textual(text).replace(/[\\{}\t\n\r]|[^\0-\x7F]/g, sign => {
  const code = sign.charCodeAt(0)
  return WORDS[sign] ?? (code > 0x7F ? `\\u${code > 0x7FFF ? code - 0x10000 : code}?` : `\\${sign}`)
})

function rtfRun(run: SpokenRun, file: File, notes?: Context['notes']): string {
  if (run.o) return rtfNote(notes?.get(run.o), file)
  const piece = pieceOf(run)
  if (piece !== null) return piece
  const text = run.t.split(SOFT).map(rtfText).join('\\line ')
  if (!text) return ''
  const colour = (word: string, raw: unknown) => {
    const value = colourOf(raw)
    if (!value) return ''
    if (!file.colours.has(value)) file.colours.set(value, file.colours.size + 1)
    return `\\${word}${file.colours.get(value)}`
  }
  const marks = (run.b ? '\\b' : '') + (run.i ? '\\i' : '') + (run.d ? '\\strike' : '') + (run.u ? '\\ul' : '') + colour('cf', run.c) + colour('highlight', run.m)
  return marks ? `{${marks} ${text}}` : text
}

const rtfRuns = (runs: readonly Run[], { file, notes }: Context) => runs.map(run => rtfRun(run, file, notes)).join('')

/** A note stands in the text at its anchor; the reader numbers it and lays it to the foot of the page. */
function rtfNote(note: Note | undefined, file: File): string {
  if (!note) return ''
  // A reader gives every reference the next note, so another one to the same note is a field that names its place.
  if (note.number) return `{\\field{\\*\\fldinst {NOTEREF note${note.number} \\\\f \\\\h}}{\\fldrslt {\\super ${note.number}}}}`
  note.number = ++file.notes
  const place = (end: 'start' | 'end') => note.shared ? `{\\*\\bkmk${end} note${note.number}}` : ''
  return `${place('start')}{\\super\\chftn}{\\footnote \\pard\\plain\\fs${smaller(file.form, 0.85)}{\\super\\chftn} ${note.runs.map(run => rtfRun(run, file)).join('')}}${place('end')}`
}

function rtfParagraph(block: Block, at: number, context: Context): string {
  const { blocks, out, file: { form, pictures, quoteRule } } = context
  if (block.form === 'table') {
    const said = captionLine(block, at, out)
    return (said && rtfCaption(said, form, MEASURE, 'left', '\\keepn')) + rtfTable(block, context)
  }
  if (block.image) return rtfPicture(block, pictures.get(block.image), captionLine(block, at, out), form)
  const body = rtfRuns(block.runs, context)
  const rank = (HEADS as readonly unknown[]).indexOf(block.form)
  if (rank >= 0) {
    const [size, before] = WORD_HEADS[rank]
    return `\\pard\\ql\\outlinelevel${rank + 1}\\keepn\\sb${before}\\sa120 {\\b\\fs${size} ${headText(blocks, at, out)}${body}}\\par`
  }
  const lead = `\\sl${form.spacing}\\slmult1 `
  if (listOf(block)) {
    const sign = block.form === 'todo' ? block.done ? '☑' : '☐' : listSign(blocks, at)
    return `\\pard\\ql\\li${STEP * (Math.min(block.depth ?? 0, DEPTH_MOST) + 1)}\\fi-${STEP}${lead}${rtfText(sign)}\\tab ${body}\\par`
  }
  // Some readers draw out a line that ends in a soft break to the full measure, and a poem falls apart.
  const own = form.justify && !block.runs.some(({ t }) => t.includes(SOFT)) ? 'justify' : 'left'
  const align = ALIGN[ALIGNS.find(name => name === block.align) ?? own]
  if (block.form === 'quote') {
    const bar = quoteRule > 0 ? `\\brdrl\\brdrs\\brdrw${Math.max(10, Math.round(quoteRule * 20))}\\brsp120` : ''
    const indent = form.size * 20
    return `\\pard${align}${bar}\\li${indent}\\ri${indent}\\fi0\\sb140\\sa140\\sl240\\slmult1 {\\fs${smaller(form, 0.92)} ${body}}\\par`
  }
  return `\\pard${align}${block.rule ? '\\brdrb\\brdrs\\brdrw10\\brsp120' : ''}${lead}${body}\\par`
}

/** Rows of paragraphs, each of which says again where its cells end. */
function rtfTable(block: Block, context: Context): string {
  const cols = colsOf(block)
  const aligns = cellAligns(block) ?? []
  let sum = 0
  const edges = (colWidths(block) ?? Array<number>(cols).fill(1 / cols)).map(share => `${CELL_BORDER}\\cellx${Math.round(MEASURE * (sum += share))}`)
  return tableGrid(block).map((row, line) => `\\trowd\\trgaph108${edges.join('')}${edges.map((_, col) => {
    const runs = row[col] ?? []
    const align = aligns[line * cols + col] || block.align || TABLE_ALIGN
    return `\\pard\\intbl${ALIGN[align]} ${rtfRuns(line ? runs : runs.map(run => ({ ...run, b: true })), context)}\\cell`
  }).join('')}\\row`).join('\n') + '\n\\pard\\par'
}

function rtfPicture(block: Block, picture: ExportPicture | undefined, said: string, form: WordForm): string {
  const blip = picture && BLIP[picture.extension]
  if (!blip) return said ? rtfCaption(said, form, MEASURE, 'left') : '\\pard\\par'
  const place = alignOf(block)
  const [wide, high] = twipsOf(block, picture)
  return `\\pard${ALIGN[place]}${said && '\\keepn'}{\\pict${blip}\\picw${picture.wide || wide}\\pich${picture.high || high}\\picwgoal${wide}\\pichgoal${high} `
    + `${Buffer.from(picture.data).toString('hex')}}\\par${said && `\n${rtfCaption(said, form, wide, place)}`}`
}

/** The line under a picture or over a table, which begins at its edge. */
function rtfCaption(said: string, form: WordForm, wide: number, place: 'left' | 'center' | 'right', keeps = ''): string {
  const [left, right] = besides(wide, place)
  return `\\pard\\ql${keeps}\\li${left}\\ri${right}\\sb60 {\\fs${form.size - 4} ${rtfText(said)}}\\par`
}

function rtfChapter(chapter: OutChapter, turns: boolean, { book, plan }: Writing, file: File): string[] {
  const { blocks, footnotes } = chapter.doc
  const shared = sharedNotes(chapter)
  const notes = new Map(footnotes.flatMap(({ id, runs }): [string, Note][] => runs ? [[id, { runs, shared: shared.has(id) }]] : []))
  const context: Context = { file, blocks, out: outlineOf(chapter, book, plan), notes }
  return [
    // A page break that stood by itself behind a full page would leave an empty one.
    `\\pard\\s1${turns ? '\\pagebb' : ''}\\ql\\outlinelevel0\\keepn\\sb480\\sa240 {\\b\\fs32 ${rtfText(chapter.title)}}\\par`,
    ...blocks.map((block, at) => rtfParagraph(block, at, context)),
  ]
}

function titlePage({ book, plan }: Writing): string[] {
  if (!plan?.titlePage || !book?.title) return []
  return [
    `\\pard\\qc {\\fs56 ${rtfText(book.title)}}\\par`,
    ...book.subtitle ? [`\\pard\\qc {\\fs32 ${rtfText(book.subtitle)}}\\par`] : [],
    ...book.author ? [`\\pard\\qc ${rtfText(book.author)}\\par`] : [],
    '\\page',
  ]
}

/** The chapters as one Rich Text file. */
export function rtf(writing: Writing): string {
  const { book, plan, pictures, pieces } = writing
  const form = wordForm(plan)
  const file: File = { form, quoteRule: quoteRuleOf(book), pictures: new Map(pictures.map(picture => [picture.name, picture])), colours: new Map(), notes: 0 }
  const body = spokenChapters(writing.chapters, pieces).flatMap((chapter, at) => rtfChapter(chapter, at > 0, writing, file))
  const parts = (colour: string) => [1, 3, 5].map(at => parseInt(colour.slice(at, at + 2), 16))
  const colours = [...file.colours.keys()].map(parts).map(([red, green, blue]) => `\\red${red}\\green${green}\\blue${blue};`)
  const language = LANGUAGE_CODES[languageOf(book)]
  return [
    `{\\rtf1\\ansi\\ansicpg1252\\deff0\\deflang${language}\\uc1`,
    `{\\fonttbl{\\f0\\froman\\fcharset0 ${rtfText(form.face)};}}`,
    `{\\colortbl;${colours.join('')}}`,
    '{\\stylesheet{\\s0 Normal;}{\\s1\\outlinelevel0\\b\\fs32 heading 1;}}',
    `{\\info{\\title ${rtfText(book?.title ?? '')}}{\\author ${rtfText(book?.author ?? '')}}}`,
    `\\f0\\fs${form.size}\\lang${language}`,
    ...titlePage(writing), ...body,
    '}',
  ].join('\n')
}
