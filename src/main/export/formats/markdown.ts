import { HEADS, SOFT, colsOf, counting, listOf, tableGrid, type Block, type SpokenRun } from '../../../common/editor'
import { nameWith } from '../../files/names'
import { emphasised, signsAt, type Piece } from '../../import/emphasis'
import { captionLine, footNotes, footsOf, headText, outlineOf, pieceOf, spokenChapters, textual, type Outline, type OutChapter, type Writing } from './shared'

/** What a paragraph is written with: where its chapter's notes and pictures are, and how its headings count. */
interface Context {
  blocks: readonly Block[]
  out: Outline
  /** How many signs a chapter's title wears. */
  level: number
  label(id: string): string
  pictures: ReadonlyMap<string, string>
  /** The open list points, the outermost first: what stands below a point is set in by the width of its sign. */
  points: { depth: number; width: number }[]
}

const HARD = '  \n'

/** What of the author's own words would be read as a sign: anywhere, and at the beginning of a line. */
const SIGN = /[\\*`~^$|[]|(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])|<(?=[a-z/!?]|$)|&(?=#?\w+(?:;|$)|$)|@$/giu
const FIRST_SIGN = /^(?:[-+](?=\s|$)|-(?=-+$)|=(?==*$)|#(?=#*(?:\s|$)|\.)|[>:])|(?<=^\(?(?:\d+|[a-z]|[ivxlcdm]+))[.)](?=\s|$)/i

const worded = (text: string) => textual(text).replace(SIGN, '\\$&')
/** Blanks in front are not shown, but hide a sign from here alone, and would make code of a line behind an empty one. */
const wordedLine = (text: string) => worded(text.replace(/^[ \t]+/, '')).replace(FIRST_SIGN, '\\$&')

/** The outermost first, where several begin and end together. */
const MARKS = [['b', '**'], ['i', '*'], ['d', '~~']] as const
type Mark = (typeof MARKS)[number]
const signs = (marks: readonly Mark[]) => marks.map(([, sign]) => sign).join('')

const textIn = (run?: SpokenRun) => run && !run.o && pieceOf(run) === null ? run.t : ''

/**
 * Where a word is struck from its middle on, nothing else can begin or end with that, as in `con*~~ver~~*sion`: between a letter
 * and another sign, a sign is read as itself. So what is struck there has only those other marks that go on beside it.
 */
function struckInWords(runs: SpokenRun[]): void {
  const joins = (left: SpokenRun, right: SpokenRun) => /[^\s\p{P}\p{S}]$/u.test(textIn(left)) && /^[^\s\p{P}\p{S}]/u.test(textIn(right))
  for (let changed = true; changed;) {
    changed = false
    for (let at = 1; at < runs.length; at++) {
      const [struck, beside] = runs[at].d ? [runs[at], runs[at - 1]] : [runs[at - 1], runs[at]]
      if (!struck.d || beside.d || !joins(runs[at - 1], runs[at])) continue
      for (const mark of ['b', 'i'] as const) {
        if (!struck[mark] || beside[mark]) continue
        delete struck[mark]
        changed = true
      }
    }
  }
}

/**
 * The runs as they can be marked. Between a letter outside and a dash or quotation mark inside, an asterisk is read as one, as in
 * `*No—*she`. So what stands there keeps only the marks of the letter beside it.
 */
function markable(given: readonly SpokenRun[]): SpokenRun[] {
  const runs = given.filter(run => run.t || pieceOf(run) !== null).map(run => ({ ...run }))
  struckInWords(runs)
  const like = (beside: SpokenRun | undefined, run: SpokenRun, t: string): SpokenRun => ({ ...run, t, b: run.b && beside?.b, i: run.i && beside?.i, d: run.d && beside?.d })
  return runs.flatMap((run, at) => {
    const text = textIn(run)
    const [before, behind] = [runs[at - 1], runs[at + 1]]
    const head = /[^\s\p{P}\p{S}]$/u.test(textIn(before)) && /^[\p{P}\p{S}]/u.exec(text)?.[0] || ''
    const rest = text.slice(head.length)
    const tail = /^[^\s\p{P}\p{S}]/u.test(textIn(behind)) && /[\p{P}\p{S}]$/u.exec(rest)?.[0] || ''
    if (!head && !tail) return run
    return [like(before, run, head), { ...run, t: rest.slice(0, rest.length - tail.length) }, like(behind, run, tail)].filter(({ t }) => t)
  })
}

/** The runs with no mark that begins or ends within a word, where the signs of several may run into one another. */
function wordwise(runs: readonly SpokenRun[]): SpokenRun[] {
  const parts = runs.flatMap(run => textIn(run) ? run.t.split(/(?<=\s)(?=\S)|(?<=\S)(?=\s)/).map(t => ({ ...run, t })) : [{ ...run }])
  let word: SpokenRun[] = []
  const end = () => {
    for (const [name] of MARKS) if (!word.every(part => part[name])) for (const part of word) delete part[name]
    word = []
  }
  for (const part of parts) if (textIn(part).trim()) word.push(part); else end()
  end()
  return parts
}
const unmarked = (runs: readonly SpokenRun[]): SpokenRun[] => runs.map(run => ({ ...run, b: undefined, i: undefined, d: undefined }))

/** A stretch of a paragraph as it is going to stand: words with their marks, or the signs between them. */
interface Laid { t: string; marks?: readonly Mark[] }

/** Whether a reader finds the marks that are meant. */
function readsAsMeant(laid: readonly Laid[]): boolean {
  const whole = laid.map(({ t }) => t).join('')
  let at = 0
  const pieces = laid.flatMap(({ t, marks }): Piece[] => {
    const from = at
    at += t.length
    return marks ? [{ t }] : Array.from(t.matchAll(/([*~])\1*/g), ({ 0: signs, index }) => signsAt(whole, from + index, signs))
  })
  const read = emphasised(pieces)
  const meant = laid.flatMap(({ marks }) => marks ? [marks] : [])
  return read.length === meant.length && read.every((run, at) => !run.t.trim() || MARKS.every(mark => Boolean(run[mark[0]]) === meant[at].includes(mark)))
}

/** A paragraph with its marks: all of them where a reader finds them, else those of whole words. */
function markdownRuns(runs: readonly SpokenRun[], context: Pick<Context, 'label'>): string {
  let laid = layRuns(markable(runs), context)
  if (!readsAsMeant(laid)) laid = layRuns(wordwise(runs), context)
  if (!readsAsMeant(laid)) laid = layRuns(unmarked(runs), context)
  // With a colon behind it, a note's figure at the beginning of a line would be the note itself.
  return laid.map(({ t }) => t).join('').replaceAll(SOFT, HARD).replace(/^(\[\^[\d-]+\]):/gm, '$1\\:')
}

function layRuns(runs: readonly SpokenRun[], { label }: Pick<Context, 'label'>): Laid[] {
  const laid: Laid[] = []
  let gap = ''
  let open: readonly Mark[] = []
  const sign = (marks: readonly Mark[]) => {
    const last = laid.at(-1)
    if (marks.length && last && !last.marks) last.t += signs(marks)
    else if (marks.length) laid.push({ t: signs(marks) })
  }
  const say = (t: string) => { if (t) laid.push({ t, marks: open }) }
  /** Ends and begins marks. The blanks between two words stay outside of them: beside a blank, a sign is read as an asterisk. */
  const turn = (wanted: readonly Mark[]) => {
    const over = open.findIndex(mark => !wanted.includes(mark))
    const kept = over < 0 ? open : open.slice(0, over)
    const begun = wanted.filter(mark => !kept.includes(mark))
    sign(open.slice(kept.length).reverse())
    open = kept
    // A paragraph that begins with blanks would be read as code.
    say(laid.length ? gap.replace(/\u2028[ \t]+/g, SOFT) : gap.replace(/^[ \t\u2028]+/, ''))
    gap = ''
    sign(begun)
    open = [...kept, ...begun]
  }
  const endOf = ([name]: Mark, from: number) => {
    const end = runs.findIndex((run, at) => at > from && !run[name])
    return end < 0 ? runs.length : end
  }
  runs.forEach((run, at) => {
    const said = run.o ? label(run.o) : pieceOf(run)
    if (said !== null) {
      turn([])
      say(said)
      return
    }
    const [, head, core, tail] = /^(\s*)([^]*?)(\s*)$/.exec(run.t)!
    gap += head
    if (!core) return
    // Signs cannot cross, so the mark that lasts longer holds the others.
    turn(MARKS.filter(([name]) => run[name]).sort((one, other) => endOf(other, at) - endOf(one, at)))
    const begins = !laid.length || laid.at(-1)!.t.endsWith(SOFT)
    say(core.split(SOFT).map((line, nth) => nth || begins ? wordedLine(line) : worded(line)).join(SOFT))
    gap = tail
  })
  turn([])
  return laid
}

const inOneLine = (text: string) => text.replace(/ *\n/g, ' ')
/** A heading of a rank. Its own signs at the end would close it, or name it, and be gone. */
const headed = (rank: number, text: string) =>
  `${'#'.repeat(rank)} ${text.replace(/(?<=\s|^)\{(?=[^{}]*\}\s*$)/, '\\{').replace(/(\\*)(#+)(?=\s*$)/, (_, slashes: string, own: string) => slashes + own.replace(/#/g, (sign, at) => at || slashes.length % 2 === 0 ? `\\${sign}` : sign))}`

function markdownTable(block: Block, context: Context): string {
  // The last row may be short.
  const rows = tableGrid(block).map(row => Array.from({ length: colsOf(block) }, (_, col) =>
    inOneLine(markdownRuns(row[col] ?? [], context)).replace(/(?<!\\)\|/g, '\\|')))
  const line = (cells: readonly string[]) => `| ${cells.join(' | ')} |`
  // Without this line nobody reads a table.
  return [rows[0], rows[0].map(() => '---'), ...rows.slice(1)].map(line).join('\n')
}

function markdownSign(block: Block, at: number, blocks: readonly Block[]): string {
  if (block.form === 'ol') return `${counting(blocks, at)}. `
  return block.form === 'todo' ? `- [${block.done ? 'x' : ' '}] ` : '- '
}

function markdownBlock(block: Block, at: number, context: Context): string {
  const { blocks, out, pictures, points } = context
  const list = listOf(block)
  if (!list) points.length = 0
  if (block.rule) return '---'
  if (block.image) {
    const href = pictures.get(block.image)
    return [href && `![](${href})`, wordedLine(captionLine(block, at, out))].filter(Boolean).join(HARD)
  }
  if (block.form === 'table') return [wordedLine(captionLine(block, at, out)), markdownTable(block, context)].filter(Boolean).join('\n\n')
  const body = markdownRuns(block.runs, context)
  const rank = (HEADS as readonly unknown[]).indexOf(block.form)
  if (rank >= 0) return headed(context.level + rank + 1, headText(blocks, at, out) + inOneLine(body))
  if (block.form === 'quote') return `> ${body.replaceAll('\n', '\n> ')}`
  if (!list) return body
  const { depth = 0 } = block
  // The first point of a list may stand further in than others to come.
  while (points.length && points.at(-1)!.depth >= depth) points.pop()
  const indent = ' '.repeat(points.reduce((sum, { width }) => sum + width, 0))
  const sign = markdownSign(block, at, blocks)
  const width = list === 'ol' ? sign.length : 2
  points.push({ depth, width })
  return `${indent}${sign}${body.replaceAll('\n', `\n${indent}${' '.repeat(width)}`)}`
}

/** The chapters as one Markdown text. */
export function markdown({ chapters, book, plan, pictures, pieces }: Writing): string {
  const lines = book?.title ? [headed(1, worded(book.title)), ''] : []
  const level = book?.title ? 2 : 1
  // A lone bracket in a folder's name would end the address.
  const hrefs = new Map(pictures.map(({ name, href }) => [name, href.replace(/[()]/g, sign => sign === '(' ? '%28' : '%29')]))
  spokenChapters(chapters, pieces).forEach((chapter: OutChapter, place) => {
    const { blocks } = chapter.doc
    const foots = footsOf(chapter)
    // Labels hold for the whole file, and each chapter counts its notes from 1.
    const label = (id: string) => foots.has(id) ? `[^${chapters.length > 1 ? `${place + 1}-` : ''}${foots.get(id)}]` : ''
    const context: Context = { blocks, out: outlineOf(chapter, book, plan), level, label, pictures: hrefs, points: [] }
    lines.push(headed(level, worded(chapter.title)), '')
    blocks.forEach((block, at) => {
      lines.push(markdownBlock(block, at, context))
      // A blank line between two points would set each as a paragraph of its own.
      if (!listOf(block) || !listOf(blocks[at + 1])) lines.push('')
    })
    const notes = footNotes(chapter)
    for (const { id, runs } of notes) lines.push(`${label(id)}: ${markdownRuns(runs, context).replaceAll(HARD, `${HARD}    `)}`)
    if (notes.length) lines.push('')
  })
  return ended(lines)
}

/** One text of many lines, with never more than one empty line in a row. */
export const ended = (lines: readonly string[]): string => `${lines.join('\n').replace(/\n{3,}/g, '\n\n').trimEnd()}\n`

/** The file of a chapter in a set that has one for each; `at` is its place from 0. */
export function fileName(title: string | null | undefined, at: number, extension: string): string {
  const bare = (title ?? '').replace(/[<>:"/\\|?*\u0000-\u001F]/g, '').replace(/\.+$/, '').trim()
  return nameWith(`${String(at + 1).padStart(2, '0')} ${bare || 'Dokument'}`, `.${extension}`)
}
