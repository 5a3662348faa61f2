import { BULLETS, DEPTH_MOST, type Run } from '../../../common/editor'
import { footNotes, sharedNotes, type OutChapter, type WordForm } from './shared'
import { BULLETED, FIRST_NOTE, STEP, props, size, textRun, val, wordRuns, type CountedList, type WordNote } from './docxtext'

// The parts of a word processor's document beside its text: the notes, the numbering of its lists and the styles.

export const HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
export const MAIN = 'xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"'

const part = (root: string, inner: string) => `${HEAD}<w:${root} ${MAIN}>${inner}</w:${root}>`

export interface WordNotes {
  /** The notes by their ids, one map a chapter: an id is unique only within its own. */
  each: ReadonlyMap<string, WordNote>[]
  rows: { id: number; runs: readonly Run[] }[]
}

/** The notes of the document, counted through all chapters. */
export function notesOf(chapters: readonly OutChapter[]): WordNotes {
  const rows: WordNotes['rows'] = []
  const each = chapters.map(chapter => {
    const shared = sharedNotes(chapter)
    return new Map(footNotes(chapter).map(({ id: own, runs }): [string, WordNote] => {
      const id = FIRST_NOTE + rows.length
      rows.push({ id, runs })
      return [own, { id, shared: shared.has(own), met: false }]
    }))
  })
  return { each, rows }
}

export function footnotesPart({ rows }: WordNotes): string {
  const line = (kind: string, id: number) => `<w:footnote w:type="${kind}" w:id="${id}"><w:p>`
    + `${props('pPr', '<w:spacing w:after="0" w:line="240" w:lineRule="auto"/>')}<w:r><w:${kind}/></w:r></w:p></w:footnote>`
  const sign = `<w:r>${props('rPr', val('rStyle', 'FootnoteReference'))}<w:footnoteRef/></w:r>${textRun(' ')}`
  const nowhere = { links: new Map(), foots: new Map() }
  return part('footnotes', line('separator', 0) + line('continuationSeparator', 1) + rows.map(({ id, runs }) =>
    `<w:footnote w:id="${id}"><w:p>${props('pPr', val('pStyle', 'FootnoteText'))}${sign}${wordRuns(runs, nowhere)}</w:p></w:footnote>`).join(''))
}

const COUNTS = [['decimal', '.'], ['lowerLetter', ')'], ['lowerRoman', '.']] as const
const LEVELS = Array.from({ length: DEPTH_MOST + 1 }, (_, level) => level)

const levels = (kind: 'bullet' | 'decimal') => LEVELS.map(level => {
  const [format, after] = COUNTS[level % COUNTS.length]
  const look = kind === 'bullet' ? val('numFmt', kind) + val('lvlText', BULLETS[level % BULLETS.length]) : val('numFmt', format) + val('lvlText', `%${level + 1}${after}`)
  return `<w:lvl w:ilvl="${level}">${val('start', 1)}${look}${val('lvlJc', 'left')}${props('pPr', `<w:ind w:left="${STEP * (level + 1)}" w:hanging="${STEP}"/>`)}</w:lvl>`
}).join('')

/** The numbering of the bullets, and one for each list that counts: points that share one count on through the whole book. */
export function numberingPart(lists: readonly CountedList[]): string {
  const shape = (id: number, kind: 'bullet' | 'decimal') => `<w:abstractNum w:abstractNumId="${id}">${val('multiLevelType', 'hybridMultilevel')}${levels(kind)}</w:abstractNum>`
  const anew = (list: CountedList) =>
    LEVELS.map(level => `<w:lvlOverride w:ilvl="${level}">${val('startOverride', level === list.level ? list.start : 1)}</w:lvlOverride>`).join('')
  const counted = lists.map((list, at) => `<w:num w:numId="${BULLETED + 1 + at}">${val('abstractNumId', 2)}${anew(list)}</w:num>`)
  return part('numbering', `${shape(1, 'bullet')}${shape(2, 'decimal')}<w:num w:numId="${BULLETED}">${val('abstractNumId', 1)}</w:num>${counted.join('')}`)
}

/** The looks of the headings inside a chapter: the size, and the space before. */
export const WORD_HEADS = [[28, 360], [24, 280], [22, 200]] as const
/** A size one grade under the text's. */
export const smaller = (form: WordForm, share: number): number => Math.max(12, Math.round(form.size * share))

/** The language is said once for all, or the reader's own would underline every word of a book in another. */
export function stylesPart(form: WordForm, quoteRule: number, language: string): string {
  const style = (type: string, id: string, name: string, shape: string, marks: string) =>
    `<w:style w:type="${type}" w:styleId="${id}">${val('name', name)}${props('pPr', shape)}${props('rPr', marks)}</w:style>`
  const heading = (rank: number, half: number, before: number, after: number) =>
    style('paragraph', `Heading${rank}`, `heading ${rank}`, `<w:keepNext/><w:spacing w:before="${before}" w:after="${after}"/>${val('outlineLvl', rank - 1)}`, `<w:b/>${size(half)}`)
  const single = (space: number) => `<w:spacing w:before="${space}" w:after="${space}" w:line="240" w:lineRule="auto"/>`
  const bar = quoteRule > 0 ? `<w:pBdr><w:left w:val="single" w:sz="${Math.min(96, Math.max(2, Math.round(quoteRule * 8)))}" w:space="6" w:color="auto"/></w:pBdr>` : ''
  const indent = form.size * 20
  return part('styles', `<w:docDefaults><w:rPrDefault>${props('rPr', `<w:rFonts w:ascii="${form.face}" w:hAnsi="${form.face}"/>${size(form.size)}${val('lang', language)}`)}</w:rPrDefault>`
    + `<w:pPrDefault>${props('pPr', `<w:spacing w:line="${form.spacing}" w:lineRule="auto"/>`)}</w:pPrDefault></w:docDefaults>`
    + heading(1, 32, 480, 240) + WORD_HEADS.map(([half, before], at) => heading(at + 2, half, before, 120)).join('')
    + style('paragraph', 'FootnoteText', 'footnote text', `${single(0)}<w:ind w:firstLine="0"/>${val('jc', 'left')}`, size(smaller(form, 0.85)))
    + style('character', 'FootnoteReference', 'footnote reference', '', val('vertAlign', 'superscript'))
    + style('paragraph', 'Quote', 'Quote', `${bar}${single(140)}<w:ind w:left="${indent}" w:right="${indent}" w:firstLine="0"/>`, size(smaller(form, 0.92))))
}

/** Like the sheet, a line that ends in a soft break is not drawn out to the full measure: else a poem falls apart. */
export const settingsPart = (): string => part('settings', '<w:compat><w:doNotExpandShiftReturn/></w:compat>')
