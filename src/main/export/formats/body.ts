import {
  ALIGNS, HEADS, SOFT, TAG, cellAligns, colWidths, colsOf, listShape, ratioOf, tableGrid, widthOf, type Block, type List, type Run, type SpokenRun,
} from '../../../common/editor'
import { alignOf, captionLine, colourOf, esc, footNotes, headText, pieceOf, quoteRuleOf, type ExportPicture, type FootNote, type Outline, type OutChapter, type Writing } from './shared'

// A chapter as the markup that a browser and a reading device share. Every element is closed, as a reading device wants it.

export interface Marking {
  /** The file is one of a book for reading devices, which show its notes beside the text. */
  epub: boolean
  /** The rank of the chapter's title among the headings; those of the text follow below it. */
  rank: number
  out: Outline
  /** The pictures that go along, by their names. */
  pictures: ReadonlyMap<string, Pick<ExportPicture, 'href' | 'wide' | 'high'>>
  /** The file of each chapter by its id, where every chapter has one. */
  links?: ReadonlyMap<string, string>
  /** What keeps the notes of chapters apart that share a file. */
  series: string
}

/** A chapter's marking, with the numbers of its notes. */
interface Context extends Marking {
  foots: ReadonlyMap<string, number>
  /** The notes that have a reference by now: only the first of each is led back to. */
  met: Set<string>
}

/** A chapter's title, text and notes. */
export function markedChapter(chapter: OutChapter, marking: Marking): string {
  const notes = footNotes(chapter)
  const context: Context = { ...marking, foots: new Map(notes.map(({ id, num }) => [id, num])), met: new Set() }
  const title = `h${marking.rank}`
  return [`<${title}>${esc(chapter.title)}</${title}>`, ...markedBlocks(chapter.doc.blocks, context), ...markedNotes(notes, context)].join('\n')
}

const LIST_TAGS: Readonly<Record<List, [open: string, close: string]>> = {
  ul: ['<ul>', '</ul>'], todo: ['<ul class="tasks">', '</ul>'], ol: ['<ol>', '</ol>'],
}

function markedBlocks(blocks: readonly Block[], context: Context): string[] {
  const { steps, tail } = listShape(blocks)
  const lines: string[] = []
  const open: string[] = []
  const shut = (count: number) => { while (count--) lines.push(open.pop()!) }
  blocks.forEach((block, at) => {
    const step = steps[at]
    shut(step.shut)
    step.open.forEach((list, deeper) => {
      const [tag, end] = LIST_TAGS[list]
      // A list stands in a point of the one around it. Where there is no such point, an unseen one that does not count holds it.
      if (deeper) lines.push('<li style="display:block">')
      lines.push(tag)
      open.push(open.length ? `${end}</li>` : end)
    })
    const next = steps[at + 1]
    const holdsNext = next && !next.shut && next.open.length > 0
    lines.push(step.form ? `${markedPoint(block, context)}${holdsNext ? '' : '</li>'}` : markedBlock(block, at, blocks, context))
  })
  shut(tail)
  return lines
}

function markedPoint({ form, done, runs }: Block, context: Context): string {
  const body = markedRuns(runs, context)
  if (form !== 'todo') return `<li>${body}`
  if (!done) return `<li class="task-list-item"><span class="box">☐</span> ${body}`
  // Only its own words are struck through, not the tasks below it.
  return `<li class="task-list-item done"><span class="box">☑</span> <span class="text">${body}</span>`
}

function markedBlock(block: Block, at: number, blocks: readonly Block[], context: Context): string {
  const { out, rank, pictures } = context
  if (block.rule) return '<hr/>'
  if (block.image) return markedImage(block, pictures.get(block.image), captionLine(block, at, out))
  if (block.form === 'table') {
    const said = captionLine(block, at, out)
    return (said && `<p class="source">${esc(said)}</p>\n`) + markedTable(block, context)
  }
  const body = markedRuns(block.runs, context)
  const level = (HEADS as readonly unknown[]).indexOf(block.form)
  if (level >= 0) {
    const head = `h${Math.min(rank + level + 1, 6)}`
    return `<${head}>${headText(blocks, at, out)}${body}</${head}>`
  }
  const paragraph = `<p${aligned(block.align)}>${body}</p>`
  return block.form === 'quote' ? `<blockquote>${paragraph}</blockquote>` : paragraph
}

const aligned = (said: unknown) => (ALIGNS as readonly unknown[]).includes(said) ? ` style="text-align:${said}"` : ''

/** The marks that are elements, from the innermost to the outermost. */
const TAGS: readonly [mark: 'd' | 'u' | 'i' | 'b', tag: string][] = [['d', 's'], ['u', 'u'], ['i', 'em'], ['b', 'strong']]

const markedRuns = (runs: readonly Run[], context: Context) => runs.map(run => markedRun(run, context)).join('')

function markedRun(run: SpokenRun, context: Context): string {
  if (run.o) return footReference(run.o, context)
  const piece = pieceOf(run)
  if (piece !== null) return piece
  const text = esc(run.t).replaceAll(SOFT, '<br/>')
  if (!text) return ''
  const body = TAGS.reduce((inner, [mark, tag]) => run[mark] ? `<${tag}>${inner}</${tag}>` : inner, text)
  const [ink, ground] = [colourOf(run.c), colourOf(run.m)]
  const paint = [ink && `color:${ink}`, ground && `background-color:${ground}`].filter(Boolean).join(';')
  const looks = (run.l && TAG.test(run.l) ? languages(run.l) : '') + (paint && ` style="${paint}"`)
  const link = run.j && context.links?.get(run.j)
  if (link) return `<a href="${esc(link)}"${looks}>${body}</a>`
  return looks ? `<span${looks}>${body}</span>` : body
}

/** Reading devices ask for the one, browsers for the other. */
export const languages = (tag: string): string => ` lang="${tag}" xml:lang="${tag}"`

/** What a reading device knows a thing by. */
const kind = ({ epub }: Marking, name: string) => epub ? ` epub:type="${name}"` : ''

function footReference(id: string, context: Context): string {
  const number = context.foots.get(id)
  if (!number) return ''
  const place = context.series + number
  const own = context.met.has(id) ? '' : ` id="fnref${place}"`
  context.met.add(id)
  return `<a${own} href="#fn${place}" class="footref"${kind(context, 'noteref')}><sup>${number}</sup></a>`
}

function markedNotes(notes: readonly FootNote[], context: Context): string[] {
  if (!notes.length) return []
  // A link out of a note stays text.
  const within = { ...context, links: undefined }
  return [
    `<section class="footnotes"${kind(context, 'footnotes')}><ol>`,
    ...notes.map(({ num, runs }) => `<li id="fn${context.series}${num}"${kind(context, 'footnote')}>${markedRuns(runs, within)} `
      + `<a href="#fnref${context.series}${num}" class="footback">↩</a></li>`),
    '</ol></section>',
  ]
}

const percent = (share: number) => `${Math.round(share * 1000) / 10}%`
const MARGINS = { left: '', center: ';margin-left:auto;margin-right:auto', right: ';margin-left:auto' } as const

/** How much of a page a picture may fill in height, in percent: its line belongs beneath it. */
const TALLEST = 85

/** Width and place stand on the picture and its line, so that the line begins at the picture's edge. */
function markedImage(block: Block, picture: ReturnType<Marking['pictures']['get']>, said: string): string {
  const line = (box: string) => said && `<span class="source" style="${box}">${esc(said)}</span>`
  if (!picture) return `<p>${line('display:block')}</p>`
  const share = ratioOf(block) ?? picture.wide / picture.high
  const held = share > 0 && share < Infinity ? `;max-width:${Math.round(TALLEST * share)}vh` : ''
  const box = `display:block;width:${percent(widthOf(block) ?? 1)}${held}${MARGINS[alignOf(block)]}`
  const ratio = ratioOf(block) ? `;aspect-ratio:${block.ratio!.replace(':', '/')};object-fit:fill` : ''
  return `<p class="picture"><img src="${esc(picture.href)}" alt="" style="${box}${ratio}"/>${line(box)}</p>`
}

/** How many letters stand side by side on a telephone, and how many a cell loses to its edges. */
const NARROW = 36
const EDGES = 2
/** A word longer than that may be broken there. */
const WHOLE = 12

/**
 * The columns' shares of a table that a telephone cannot show as it comes. By itself a long text would press the column beside it
 * so narrow that its words stand letter under letter.
 */
function sharesOf(grid: readonly (readonly Run[])[][], cols: number): number[] | null {
  const columns = Array.from({ length: cols }, (_, col) => {
    const texts = grid.map(row => (row[col] ?? []).map(({ t }) => t).join(''))
    const longest = (parts: RegExp) => Math.max(...texts.flatMap(text => text.split(parts)).map(({ length }) => length)) + EDGES
    return { line: longest(/\u2028/), word: Math.min(WHOLE, longest(/[\s/-]/)) }
  })
  const sum = (of: (column: typeof columns[number]) => number) => columns.reduce((all, column) => all + of(column), 0)
  if (sum(({ line }) => line) <= NARROW) return null
  const more = sum(({ line, word }) => line - word)
  const room = Math.max(0, NARROW - sum(({ word }) => word))
  const wide = ({ line, word }: typeof columns[number]) => word + (more && room * (line - word) / more)
  return columns.map(column => wide(column) / sum(wide))
}

function markedTable(block: Block, context: Context): string {
  const cols = colsOf(block)
  const aligns = cellAligns(block) ?? []
  const widths = (colWidths(block) ?? sharesOf(tableGrid(block), cols))?.map(share => `<col style="width:${percent(share)}"/>`).join('')
  const rows = tableGrid(block).map((row, line) => {
    const tag = line ? 'td' : 'th'
    // The last row may be short.
    const cells = Array.from({ length: cols }, (_, col) => `<${tag}${aligned(aligns[line * cols + col])}>${markedRuns(row[col] ?? [], context)}</${tag}>`)
    return `<tr>${cells.join('')}</tr>`
  })
  return ['<table>', ...widths ? [`<colgroup>${widths}</colgroup>`] : [], ...rows, '</table>'].join('\n')
}

/**
 * What both sheets say of the markup above: half an indent would push a centred line off the middle, and an empty paragraph parts
 * scenes by its height. They name no colour, for ground and ink are the reader's.
 */
const SHARED_CSS = `body { overflow-wrap: break-word; }
.picture { text-indent: 0; page-break-inside: avoid; break-inside: avoid; }
p[style="text-align:center"] { text-indent: 0; }
p:empty::before { content: "\\A0"; }
ul, ol { margin: 0.6em 0; padding-left: 1.7em; }
ul ul, ul ol, ol ul, ol ol { margin: 0; }
li { text-indent: 0; text-align: left; }
ul.tasks { list-style: none; padding-left: 1.7em; }
.box { margin-right: 0.3em; }
.done > .text { color: color-mix(in srgb, currentColor 55%, transparent); text-decoration: line-through; }
blockquote { margin: 1em 2em; font-size: 0.92em; line-height: 1.35; }
blockquote p { text-indent: 0; }
blockquote + blockquote { margin-top: 0.5em; }
table { width: 100%; margin: 0.35em 0 1em; border-collapse: collapse; }
th, td { border: 1px solid currentColor; padding: 0.25em 0.5em; text-align: left; vertical-align: top; word-break: break-word; overflow-wrap: anywhere; hyphens: auto; }
.source { margin-top: 0.35em; font-size: 0.8em; line-height: 1.45; text-align: left; text-indent: 0; color: color-mix(in srgb, currentColor 62%, transparent); }
.footnotes { margin: 2.5em 0 0; font-size: 0.85em; line-height: 1.4; }
.footnotes::before { content: ""; display: block; width: 33%; border-top: 1px solid currentColor; opacity: 0.45; margin-bottom: 0.8em; }
.footnotes ol { margin: 0; padding-left: 2em; }
.footnotes li { text-indent: 0; text-align: left; margin-bottom: 0.35em; }
.footref { text-decoration: none; }
.footref sup { font-size: 0.72em; }
.footback { text-decoration: none; margin-left: 0.3em; }
`

/** A whole style sheet: a format's own rules, the shared ones, and the bar beside the volume's quotations. */
export function styles(own: string, book: Writing['book']): string {
  const bar = quoteRuleOf(book)
  return own + SHARED_CSS + (bar > 0 ? `blockquote { border-left: ${bar}pt solid currentColor; padding-left: 0.7em; }\n` : '')
}
