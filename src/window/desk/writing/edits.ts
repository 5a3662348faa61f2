import {
  blockLength, blockText, CELL, clamp, dropRule, listOf, RULE_MARKS, remove, setForm, splitBlock, type Block, type Doc, type Place,
} from '../../../common/editor'
import { markDirty } from '../chapters'
import { desk } from '../state'
import { armAgain, armedMarks, disarm, marksOf } from './armed'
import { followEdit } from './caret'
import { behindElement, setCursor } from './cursor'
import { redraw } from './redraw'
import { closeStep, cutStep, keepStepPlace, openStep, stretchStep } from './steps'

// The one road by which the text of a chapter changes on the desk. What the browser shows is drawn from the chapter
// afterwards and never the other way round.

/** Changes the chapter at the place a removal left, and answers where the caret goes. It touches no paragraph further on. */
export type Change = (at: Place) => Place

/** The fields by which a paragraph is a picture, and those by which it is a table. They always go together. */
export const IMAGE_MARKS = ['image', 'ratio', 'width', 'source'] as const satisfies readonly (keyof Block)[]
export const TABLE_MARKS = ['form', 'cols', 'widths', 'aligns'] as const satisfies readonly (keyof Block)[]

/**
 * Takes the text between two places out, lets `change` write there, draws what that touched and puts the caret where it
 * answers. Both are one edit; the caller opens the step it belongs to.
 */
export function applyEdit(a: Place, b: Place, change: Change): Place {
  const doc = desk.view.openDoc!
  const behind = doc.blocks.length - 1 - b[0]
  // In a paragraph without text what is armed is all that it is written in.
  const wiped = { ...marksOf(a, b), ...blockText(doc.blocks[b[0]]) ? null : armedMarks(b) }
  cutStep(a, b)
  const end = redraw(a, b, () => {
    const blocksWere = doc.blocks.length
    const place = change(takeOut(doc, a, b))
    stretchStep(doc.blocks.length - blocksWere)
    return place
  })
  // What was armed served this keystroke.
  disarm()
  if (!blockText(doc.blocks[end[0]])) armAgain(end, wiped)
  setCursor(end)
  keepStepPlace(end)
  markDirty([a[0], behind])
  followEdit()
  return end
}

/**
 * Takes a stretch out. A table at one of its ends loses the words of the cells the stretch reaches over and stays a paragraph
 * of its own: joined with the sentence at the other end it would be no table.
 */
function takeOut(doc: Doc, a: Place, b: Place): Place {
  const { blocks } = doc
  const [first, last] = [blocks[a[0]], blocks[b[0]]]
  // A table of one empty cell has no text by which the model would know that it, and not the blank paragraph beside it, stays.
  const kept = b[0] === a[0] + 1 && !blockText(first) && !blockText(last) ? [first, last].find(({ form }) => form === 'table') : undefined
  if (kept) {
    blocks.splice(a[0], 2, kept)
    return [a[0], 0]
  }
  const [end, rest] = [blockLength(first), b[1] < blockLength(last)]
  const parts = first.form === 'table' ? a[1] > 0 && (a[1] < end || rest) : last.form === 'table' && a[1] > 0 && rest
  if (a[0] === b[0] || !parts) {
    const isGrid = first.form === 'table' && (a[0] !== b[0] || blockText(first).includes(CELL))
    const at = remove(doc, a, b)
    // Taken whole, a table leaves none for what is written there. In one of a single cell these were its words.
    if (isGrid && !blockText(blocks[at[0]])) setForm(doc, at, at, '')
    return at
  }
  remove(doc, [b[0], 0], b)
  remove(doc, a, [a[0], end])
  // No table ends a chapter: there would be no line to write on in.
  const keeps = rest || b[0] === blocks.length - 1
  blocks.splice(a[0] + 1, b[0] - a[0] - (keeps ? 1 : 0))
  return a
}

/** A paragraph that a sweeping deletion left without text gives up what it was. A heading or quotation counts as freshly begun. */
export function emptied(at: Place): Place {
  const doc = desk.view.openDoc!
  const block = doc.blocks[at[0]]
  if (blockText(block)) return at
  if (listOf(block) || block.form === 'table') setForm(doc, at, at, '')
  else if (block.rule) dropRule(block)
  else for (const mark of IMAGE_MARKS) delete block[mark]
  return at
}

/** Parts a paragraph and gives the lower half the marks named: what the paragraph carries moves down a line. */
export function splitUnder(at: Place, marks: readonly (keyof Block)[]): Place {
  const { blocks } = desk.view.openDoc!
  const place = splitBlock(desk.view.openDoc!, at)
  const upper = blocks[place[0] - 1]
  const moved = marks.filter(mark => mark in upper)
  Object.assign(blocks[place[0]], Object.fromEntries(moved.map(mark => [mark, upper[mark]])))
  for (const mark of moved) delete upper[mark]
  return place
}

/**
 * Lays what is no text into a paragraph, between the words before the place and those behind it, which stay what they were.
 * Answers the head of the paragraph under it.
 */
export function layBetween(at: Place, thing: Pick<Block, 'image' | 'rule'>): Place {
  const doc = desk.view.openDoc!
  if (at[1]) at = splitBlock(doc, at)
  const block = doc.blocks[at[0]]
  const { form, depth, done } = block
  for (const mark of [...IMAGE_MARKS, 'form', 'depth', 'done', 'rule'] as const) delete block[mark]
  Object.assign(block, thing)
  const place = splitBlock(doc, [at[0], 0])
  const under = doc.blocks[place[0]]
  if (form && blockText(under)) Object.assign(under, { form }, depth && { depth }, done && { done })
  return place
}

/** A paragraph of its own without any shape, above another one or below it. Answers its head. */
export function openBlank(index: number, below: boolean): Place {
  const at = below ? index + 1 : index
  desk.view.openDoc!.blocks.splice(at, 0, { runs: [{ t: '' }] })
  return [at, 0]
}

/** Whether a paragraph stands for something other than text that the caret cannot go into. */
export const isClosed = (block: Block | undefined): boolean => Boolean(block && (block.image || block.rule))
/** A paragraph with nothing in it but room to write. */
export const isBlank = (block: Block): boolean => !blockText(block) && !isClosed(block) && block.form !== 'table'

/** A change that writes, where the caret stands beside a picture or scene rule: into a paragraph of its own, not in its place. */
export const besideClosed = (change: Change, behind = behindElement()): Change =>
  at => change(isClosed(desk.view.openDoc!.blocks[at[0]]) ? openBlank(at[0], behind) : at)

/** Takes paragraphs that stand for something other than text out of the chapter, as one step. */
export function dropBlank(index: number, last = index): void {
  const doc = desk.view.openDoc!
  const under = doc.blocks[last + 1] as Block | undefined
  const kept = structuredClone(index ? doc.blocks[index - 1] : under)
  const from: Place = index ? [index - 1, Infinity] : [0, 0]
  const to: Place = index || !under ? [last, Infinity] : [last + 1, 0]
  openStep('one')
  applyEdit(clamp(doc, from), clamp(doc, to), at => {
    // The paragraph above survives as it is, and at the head of the chapter the one below.
    if (kept) doc.blocks[at[0]] = kept
    else for (const mark of ['rule', ...RULE_MARKS, ...IMAGE_MARKS, ...TABLE_MARKS] as const) delete doc.blocks[at[0]][mark]
    return at
  })
  closeStep()
}
