import {
  ALIGNS, DEPTH_MOST, HEADS, SOFT, TABLE_ALIGN, TAG, cellAligns, colWidths, colsOf, counting, listOf, tableGrid, type Align, type Block, type Run, type SpokenRun,
} from '../../../common/editor'
import {
  EMU, MEASURE, alignOf, captionLine, esc, headText, pieceOf, twipsOf, type ExportPicture, type Outline, type WordForm,
} from './shared'

// What stands in a chapter, as a word processor's paragraphs. It refuses a file whose properties stand in another order
// than the schema's, so they are put together here in that order. Lengths are in twips, sizes in half-points.

/** Where the text of a file can lead. Out of a note it leads nowhere. */
export interface Ways {
  /** The bookmark of each chapter by its id. */
  links: ReadonlyMap<string, string>
  foots: ReadonlyMap<string, WordNote>
}

/** A note of the file by its number there. */
export interface WordNote {
  id: number
  /** More than one anchor in the text points at it. */
  shared: boolean
  /** The first of them is written. */
  met: boolean
}

export interface LaidPicture extends ExportPicture { rel: string }

/** A numbering of its own, and the level that begins it with a number. */
export interface CountedList { level: number; start: number }

/** What is counted through the whole document. */
export interface Counts {
  pictures: number
  lists: CountedList[]
  /** The levels of the list at hand that have a number by now. */
  open: number[]
}

export interface Context extends Ways {
  blocks: readonly Block[]
  form: WordForm
  out: Outline
  pictures: ReadonlyMap<string, LaidPicture>
  counts: Counts
}

/** The numbering that all bullets share; the lists that count follow, each with one of its own. */
export const BULLETED = 1
/** The first two numbers belong to the lines over the notes. */
export const FIRST_NOTE = 2
const NOTE_MARKS = 1_000_000
/** A list's indent by level. */
export const STEP = 360

const JC: Readonly<Record<Align, string>> = { left: 'left', center: 'center', right: 'right', justify: 'both' }

export const val = (name: string, value: string | number): string => `<w:${name} w:val="${value}"/>`
/** A size for every script: a word processor keeps another one for Hebrew, Arabic or Thai. */
export const size = (half: number): string => val('sz', half) + val('szCs', half)
/** A list of properties, or nothing: an empty one is no element. */
export const props = (name: 'pPr' | 'rPr', inner: string): string => inner && `<w:${name}>${inner}</w:${name}>`
export const textRun = (text: string, marks = ''): string => `<w:r>${props('rPr', marks)}${OPEN}${worded(text)}</w:t></w:r>`

const OPEN = '<w:t xml:space="preserve">'
/** Signs that a word processor has elements for. Written as themselves, it would show both hyphens, wherever the line ends. */
const ELEMENTS: Readonly<Record<string, string>> = { [SOFT]: 'br', '\t': 'tab', '\u00AD': 'softHyphen', '\u2011': 'noBreakHyphen' }
/** What stands in a `w:t` that holds these words. */
export const worded = (text: string | undefined): string => esc(text).replace(/[\u2028\t\u00AD\u2011]/g, sign => `</w:t><w:${ELEMENTS[sign]}/>${OPEN}`)

function wordRun(run: SpokenRun, { links, foots }: Ways): string {
  if (run.o) return footReference(foots.get(run.o))
  const piece = pieceOf(run)
  if (piece !== null) return piece
  const marks = (run.b ? '<w:b/>' : '') + (run.i ? '<w:i/>' : '') + (run.d ? '<w:strike/>' : '') + (run.l && TAG.test(run.l) ? val('lang', run.l) : '')
  const written = `<w:r>${props('rPr', marks)}${OPEN}${worded(run.t)}</w:t></w:r>`
  const link = run.j && links.get(run.j)
  return link ? `<w:hyperlink w:anchor="${link}">${written}</w:hyperlink>` : written
}

const RAISED = props('rPr', val('rStyle', 'FootnoteReference'))

function footReference(note: WordNote | undefined): string {
  if (!note) return ''
  const { id, shared, met } = note
  // Readers give every reference the next note, so a second one to the same note would shift all that follow.
  if (met) return `<w:fldSimple w:instr=" NOTEREF note${id} \\f \\h "><w:r>${RAISED}<w:t>${id - FIRST_NOTE + 1}</w:t></w:r></w:fldSimple>`
  note.met = true
  const reference = `<w:r>${RAISED}<w:footnoteReference w:id="${id}"/></w:r>`
  // Chapters have the small numbers among the bookmarks.
  return shared ? `<w:bookmarkStart w:id="${NOTE_MARKS + id}" w:name="note${id}"/>${reference}<w:bookmarkEnd w:id="${NOTE_MARKS + id}"/>` : reference
}

export const wordRuns = (runs: readonly Run[], ways: Ways): string => runs.map(run => wordRun(run, ways)).join('')

export function wordParagraph(block: Block, at: number, context: Context): string {
  const { blocks, form, out, pictures, counts } = context
  if (block.form === 'table') {
    const said = captionLine(block, at, out)
    return (said && captionParagraph(said, form, MEASURE, 'left', '<w:keepNext/>')) + wordTable(block, context)
  }
  if (block.image) return wordPicture(block, pictures.get(block.image), ++counts.pictures, captionLine(block, at, out), form)
  if (block.form === 'ol') countPoint(blocks, at, counts)
  const lead = block.form === 'todo' ? block.done ? '☑ ' : '☐ ' : headText(blocks, at, out)
  return `<w:p>${props('pPr', shapeOf(block, context))}${lead && textRun(lead)}${wordRuns(block.runs, context)}</w:p>`
}

/**
 * Begins a numbering with every list. Within one too, where a point stands further out than all before it: a word
 * processor has counted its level already, for the points that are set in.
 */
function countPoint(blocks: readonly Block[], at: number, counts: Counts): void {
  const level = levelOf(blocks[at])
  const before = blocks[at - 1]
  const goesOn = before?.form === 'ol' && (levelOf(before) < level || counts.open.includes(level))
  if (!goesOn) counts.lists.push({ level, start: counting(blocks, at) })
  counts.open = [...goesOn ? counts.open.filter(open => open < level) : [], level]
}

const levelOf = ({ depth = 0 }: Block) => Math.min(depth, DEPTH_MOST)

function shapeOf(block: Block, { form, counts }: Context): string {
  const rank = (HEADS as readonly unknown[]).indexOf(block.form)
  const list = listOf(block)
  const depth = levelOf(block)
  const align = rank >= 0 || list ? 'left' : ownAlign(block, form)
  let shape = ''
  if (rank >= 0) shape += val('pStyle', `Heading${rank + 2}`)
  if (block.form === 'quote') shape += val('pStyle', 'Quote')
  if (list === 'ul' || list === 'ol') shape += `<w:numPr>${val('ilvl', depth)}${val('numId', BULLETED + (list === 'ol' ? counts.lists.length : 0))}</w:numPr>`
  if (block.rule) shape += '<w:pBdr><w:bottom w:val="single" w:sz="6" w:space="6" w:color="auto"/></w:pBdr>'
  if (list === 'todo') shape += `<w:ind w:left="${STEP * (depth + 1)}" w:hanging="${STEP}"/>`
  return align ? shape + val('jc', JC[align]) : shape
}

/** The alignment a paragraph has to say, null where it is the document's own. */
function ownAlign({ align }: Block, form: WordForm): Align | null {
  const own = ALIGNS.find(name => name === align) ?? null
  if (form.justify) return own ?? 'justify'
  return own === 'left' ? null : own
}

const BORDERS = ['top', 'left', 'bottom', 'right', 'insideH', 'insideV'].map(side => `<w:${side} w:val="single" w:sz="4" w:space="0" w:color="auto"/>`).join('')

function wordTable(block: Block, ways: Ways): string {
  const cols = colsOf(block)
  // In fiftieths of a percent of the measure.
  const units = (colWidths(block) ?? Array<number>(cols).fill(1 / cols)).map(share => Math.max(1, Math.floor(share * 5000)))
  const aligns = cellAligns(block) ?? []
  const rows = tableGrid(block).map((row, line) => units.map((unit, col) => {
    const runs = row[col] ?? []
    const align = aligns[line * cols + col] || block.align || TABLE_ALIGN
    return `<w:tc><w:tcPr><w:tcW w:w="${unit}" w:type="pct"/></w:tcPr>`
      + `<w:p>${props('pPr', val('jc', JC[align]))}${wordRuns(line ? runs : runs.map(run => ({ ...run, b: true })), ways)}</w:p></w:tc>`
  }).join(''))
  return `<w:tbl><w:tblPr><w:tblW w:w="5000" w:type="pct"/><w:tblBorders>${BORDERS}</w:tblBorders></w:tblPr>`
    + `<w:tblGrid>${units.map(unit => `<w:gridCol w:w="${unit}"/>`).join('')}</w:tblGrid>${rows.map(cells => `<w:tr>${cells}</w:tr>`).join('')}</w:tbl>`
    // Two tables with nothing between them would be one.
    + '<w:p/>'
}

function wordPicture(block: Block, picture: LaidPicture | undefined, number: number, said: string, form: WordForm): string {
  if (!picture) return said ? captionParagraph(said, form, MEASURE, 'left') : '<w:p/>'
  const place = alignOf(block)
  const [wide, high] = twipsOf(block, picture)
  const [cx, cy] = [wide * EMU, high * EMU]
  const shape = (said && '<w:keepNext/>') + (place === 'left' ? '' : val('jc', place))
  return `<w:p>${props('pPr', shape)}<w:r><w:drawing><wp:inline distT="0" distB="0" distL="0" distR="0"><wp:extent cx="${cx}" cy="${cy}"/>`
    + `<wp:docPr id="${number}" name="Picture ${number}"/><a:graphic><a:graphicData uri="http://schemas.openxmlformats.org/drawingml/2006/picture"><pic:pic>`
    + `<pic:nvPicPr><pic:cNvPr id="${number}" name="${esc(picture.name)}"/><pic:cNvPicPr/></pic:nvPicPr>`
    + `<pic:blipFill><a:blip r:embed="${picture.rel}"/><a:stretch><a:fillRect/></a:stretch></pic:blipFill>`
    + `<pic:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="${cx}" cy="${cy}"/></a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom></pic:spPr>`
    + '</pic:pic></a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>'
    + (said && captionParagraph(said, form, wide, place))
}

/** The line under a picture or over a table, which begins at its edge. */
function captionParagraph(said: string, form: WordForm, wide: number, place: 'left' | 'center' | 'right', keeps = ''): string {
  const [left, right] = besides(wide, place)
  const shape = keeps + (left + right ? `<w:ind w:left="${left}" w:right="${right}"/>` : '')
  return `<w:p>${props('pPr', shape)}${textRun(said, size(form.size - 4))}</w:p>`
}

/** What is left of the measure on both sides of a picture. */
export function besides(wide: number, place: 'left' | 'center' | 'right'): [left: number, right: number] {
  const slack = MEASURE - wide
  const left = place === 'center' ? Math.round(slack / 2) : place === 'right' ? slack : 0
  return [left, slack - left]
}
