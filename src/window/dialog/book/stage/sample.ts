import { citeFootnoted, citeShelf } from '../../../../common/cite'
import { CELL, citeAdd, citeSet, footAdd, HEADS, headSign, type Block, type Doc, type Form, type Place } from '../../../../common/editor'
import type { TypesetValues } from '../../../../common/typeset'
import { drawingOf, type Drawing } from '../../../pour'
import type { Subject } from '../state'
import { sampleLines, sampleSource, sampleText } from './texts'

// The chapter on the stage: a short story that goes on for as long as the paper is empty, and in it whatever the row at
// hand sets. It is a chapter like the author's own and is poured like one.

/** How often the story is told again, so that the largest paper in the smallest type is full. */
const TOLD = 20
/** The chapter's number, which leads those of its headings and tables. */
export const CHAPTER = 2

/** A chapter, and what its sheets show beside its paragraphs. */
export interface Sample { doc: Doc; drawing: Drawing }

const sampleOf = (blocks: Block[]): Doc => ({ blocks, notes: [], textures: [], footnotes: [] })
const drawn = (doc: Doc, now: TypesetValues, number: number): Sample => ({ doc, drawing: drawingOf(doc, { dir: null, now }, { number }, citeShelf([sampleSource()])) })

const para = (t: string, more: Partial<Block> = {}): Block => ({ runs: [{ t }], ...more })
const rule = (): Block => para('', { rule: true })

function sorts(level: Form, prose: Block): Block[] {
  const [heading, ...points] = sampleLines('sheetSorts')
  return [para(heading, { form: level }), prose, ...points.map((point, at) => para(point, { form: 'ul', ...at === 2 && { depth: 1 } }))]
}

const table = (): Block => para(sampleLines('sheetTable').join(CELL), { form: 'table', cols: 3 })

function outline(): Block[] {
  const [first, second, underFirst, underSecond] = sampleLines('sheetOutline')
  return [para(first, { form: 'h1' }), para(underFirst), table(), para(second, { form: 'h2' }), para(underSecond)]
}

/** The chapter, with the subject near its start; for a page `within` it the subject comes behind the first paragraph. */
export function sampleDoc(subject: Subject | null, level: Form, now: TypesetValues, within = false): Sample {
  const story = sampleLines('sheetText').map(text => para(text))
  const before = within ? [story[1]] : []
  const [first, second, third, fourth, ...rest] = story.slice(within ? 2 : 0)
  const blocks = (() => {
    switch (subject) {
      case 'table': return [first, second, table(), third, ...sorts(level, fourth)]
      case 'outline': return [first, ...outline(), second, rule(), third, fourth]
      case 'form': return [first, ...sorts(level, second), third, rule(), fourth]
      case 'quote': return [first, second, para(longest(sampleLines('sheetText')), { form: 'quote' }), third, rule(), fourth]
      default: return [first, second, rule(), third, ...sorts(level, fourth)]
    }
  })()
  const doc = sampleOf([...before, ...blocks, ...rest])
  for (let time = 0; time < TOLD; time++) doc.blocks.push(...story)
  const { length: from } = before
  if (subject === 'cite') cite(doc, from)
  if (subject === 'foot') {
    const cited = Number(citeFootnoted(now.citeStyle))
    if (cited) cite(doc, from, true)
    sampleLines('sheetNotes').forEach((text, at) => {
      footAdd(doc, sentenceEnd(doc, from + cited + at))
      doc.footnotes.at(-1)!.runs = [{ t: text }]
    })
  }
  return drawn(doc, now, CHAPTER)
}

/** Cites the sample source behind the first sentence of a paragraph. */
function cite(doc: Doc, block: number, paraphrase = false): void {
  const { id } = citeAdd(doc, sentenceEnd(doc, block), 'sample')
  citeSet(doc, id, null, '42', paraphrase)
}

/** The place behind a paragraph's first sentence. */
function sentenceEnd({ blocks }: Doc, block: number): Place {
  const { runs: [{ t }] } = blocks[block]
  const stop = t.indexOf('. ')
  return [block, stop < 0 ? t.length : stop + 1]
}

const longest = (texts: readonly string[]) => texts.reduce((long, text) => text.length > long.length ? text : long)

/** A chapter that a page may begin anywhere in, and of which many a page ends with the first line of a paragraph. */
export function loneDoc(now: TypesetValues): Sample {
  const story = sampleLines('sheetText')
  const next = para(`${sampleText('sheetLone')} ${longest(story)}`)
  return drawn(sampleOf([para(story.join(' ')), ...Array.from({ length: 10 * TOLD }, () => next)]), now, 0)
}

/** The headings that the contents of such a chapter could list, the deepest last. */
export function sampleHeads(): { title: string; mark: string; step: number }[] {
  const [first, second] = sampleLines('sheetOutline')
  const blocks = [first, second, sampleLines('sheetSorts')[0]].map((title, at) => para(title, { form: HEADS[at] }))
  return blocks.map(({ runs: [{ t: title }] }, at) => ({ title, mark: headSign(blocks, at, CHAPTER), step: at + 1 }))
}

export const chapterTitle = (): string => sampleText('sheetChapter')
