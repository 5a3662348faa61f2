import { citeFootnoted, citeText } from '../../../../common/cite'
import { CELL, footAdd, HEADS, headSign, type Block, type Doc, type Form } from '../../../../common/editor'
import type { TypesetValues } from '../../../../common/typeset'
import { citesFrom, footsFrom, outlineFrom } from '../../../pour'
import type { Subject } from '../state'
import { sampleLines, sampleSource, sampleText } from './texts'

// The chapter on the stage: a short story that goes on for as long as the paper is empty, and in it whatever the row at
// hand sets. It is a chapter like the author's own and is poured like one.

/** How often the story is told again, so that the largest paper in the smallest type is full. */
const TOLD = 20
/** The chapter's number, which leads those of its headings and tables. */
export const CHAPTER = 2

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
export function sampleDoc(subject: Subject | null, level: Form, now: TypesetValues, within = false): Doc {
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
  const doc: Doc = { blocks: [...before, ...blocks, ...rest], notes: [], textures: [], footnotes: [] }
  for (let time = 0; time < TOLD; time++) doc.blocks.push(...story)
  // The pour reads numbers and references off the page's registers.
  const notes = subject === 'foot' || subject === 'cite' ? notesOn(doc, before.length, subject, now.citeStyle) : []
  footsFrom(new Map(notes.map((id, at) => [id, at + 1])))
  outlineFrom(CHAPTER, doc.blocks, now.outlineFigures)
  return doc
}

/** Hangs notes on the first sentences from a paragraph on; answers those that stand at the foot. */
function notesOn(doc: Doc, from: number, subject: 'foot' | 'cite', style: unknown): string[] {
  const footnoted = citeFootnoted(style)
  const reference = citeText(sampleSource(), style, '42', { paraphrase: subject === 'foot' })
  if (subject === 'cite' && !footnoted) {
    footAdd(doc, [from, sentenceEnd(doc.blocks[from])], 'cited')
    citesFrom(new Map([['cited', reference]]))
    return []
  }
  citesFrom(null)
  const texts = subject === 'cite' ? [reference] : [...footnoted ? [reference] : [], ...sampleLines('sheetNotes')]
  return texts.map((text, at) => {
    const { id } = footAdd(doc, [from + at, sentenceEnd(doc.blocks[from + at])], `note${at}`)
    const note = doc.footnotes.find(entry => entry.id === id)!
    note.runs = [{ t: text }]
    return id
  })
}

/** The place behind a paragraph's first sentence. */
function sentenceEnd({ runs: [{ t }] }: Block): number {
  const stop = t.indexOf('. ')
  return stop < 0 ? t.length : stop + 1
}

const longest = (texts: readonly string[]) => texts.reduce((long, text) => text.length > long.length ? text : long)

/** A chapter that a page may begin anywhere in, and of which many a page ends with the first line of a paragraph. */
export function loneDoc(): Doc {
  const story = sampleLines('sheetText')
  footsFrom(null)
  outlineFrom(0, [], false)
  const next = para(`${sampleText('sheetLone')} ${longest(story)}`)
  return { blocks: [para(story.join(' ')), ...Array.from({ length: 10 * TOLD }, () => next)], notes: [], textures: [], footnotes: [] }
}

/** The headings that the contents of such a chapter could list, the deepest last. */
export function sampleHeads(): { title: string; mark: string; step: number }[] {
  const [first, second] = sampleLines('sheetOutline')
  const blocks = [first, second, sampleLines('sheetSorts')[0]].map((title, at) => para(title, { form: HEADS[at] }))
  return blocks.map(({ runs: [{ t: title }] }, at) => ({ title, mark: headSign(blocks, at, CHAPTER), step: at + 1 }))
}

export const chapterTitle = (): string => sampleText('sheetChapter')
