// Chapters and edits made by chance, the same ones for the same seed, and what a sound chapter looks like.
import { deepStrictEqual } from 'node:assert/strict'
import {
  ALIGNS, ANCHOR, CELL, FLAGS, FORMS, LISTS, MARKS, RULE_MARKS, SOFT, addCol, addRow, blockText, citeAdd, cutAt, dropCol, dropRow, elementAdd, elementKeyOf, footAdd,
  insert, joinDocs, read, remove, setAlign, setDepth, setDone, setForm, setLead, setMark, setWidths, sortDone, splitBlock, FORMAT, type Block, type Doc, type Place, type Run,
} from '../../../src/common/editor'
import { cleanRun, normalise } from '../../../src/common/editor/invariant'

/** A whole number from 0 to below `sides`. */
export type Dice = (sides: number) => number

/**
 * The whole sequence hangs on one 32-bit state that moves on with each throw. One throw more or
 * less anywhere therefore changes everything drawn after it for that seed.
 */
export function dice(seed: number): Dice {
  let state = seed >>> 0
  return sides => {
    state = (state + 0x6D2B79F5) >>> 0
    let mixed = Math.imul(state ^ state >>> 15, state | 1)
    mixed ^= mixed + Math.imul(mixed ^ mixed >>> 7, mixed | 61)
    // The shift by zero makes the number unsigned; without it the remainder could be negative.
    // Sides must be at least 1, as a remainder by 0 is NaN.
    return ((mixed ^ mixed >>> 14) >>> 0) % sides
  }
}

/**
 * The list must not be empty, or the answer is undefined in spite of its type.
 */
export const pick = <T>(roll: Dice, list: readonly T[]): T => list[roll(list.length)]
/**
 * Makes from none up to and including `most` items.
 */
const some = <T>(roll: Dice, most: number, make: () => T): T[] => Array.from({ length: roll(most + 1) }, make)

/**
 * The emoji takes two UTF-16 units, so a chance offset can fall inside it.
 */
const WORDS = ['word', 'Größe', 'a', ' ', ' und ', '„Ja“', SOFT, '😀', 'don’t', '\u00A0', '7,5']
const PICTURES = ['0123456789abcdef.png', 'fedcba9876543210.jpeg', '../up.png']

/**
 * The colour under c comes in both spellings, upper and lower case. A mark without a row here gets
 * true as its value.
 */
const VALUES: Record<string, readonly unknown[]> = {
  f: ['lora', 'My Face'], s: [5, 9.5, 12], c: ['#a8342a', '#A8342A', '#000000'], m: ['#ffee00', 'red'], n: ['n1', 'n2', 'n3'], l: ['en', 'de-DE', 'deu'], j: ['chapter'],
}
/** A value for a mark, now and then one that is none. */
const markValue = (roll: Dice, name: string): unknown => pick(roll, roll(6) ? VALUES[name] ?? [true] : [null, false, '', 0, {}])

const anyText = (roll: Dice) => some(roll, 4, () => pick(roll, WORDS)).join('')

function anyRun(roll: Dice, cells: boolean): Record<string, unknown> {
  // About one run in eight is an anchor. Some are broken on purpose: f3 has no entry in the file,
  // e2 is not a formula, and the last one names nothing.
  if (roll(8) === 0) return { t: ANCHOR, ...pick(roll, [{ o: 'f1' }, { o: 'f3' }, { formula: 'e1' }, { 'maker.addon/map': 'e2' }, { formula: 'e2' }, {}]) }
  // The mark o belongs to footnote anchors and is kept off plain text. If a name is drawn twice,
  // the later value wins.
  const marks = some(roll, 2, () => pick(roll, MARKS)).filter(name => name !== 'o')
  return { t: anyText(roll) + (cells && roll(2) ? CELL : ''), ...Object.fromEntries(marks.map(name => [name, markValue(roll, name)])) }
}

/** A chapter file as a careless hand might leave it: readable, with much in it that does not belong. */
export function anyFile(roll: Dice, most = 8): { format: number, blocks: object[] } & Record<string, unknown> {
  // Each field is a function, so its value is rolled only when the field is drawn for a block.
  const fields = {
    align: () => pick(roll, [...ALIGNS, 'middle']), lineHeight: () => roll(400) / 100, rule: () => true, ruleForm: () => pick(roll, ['line', 'stars', 'dots']), ruleWeight: () => roll(400),
    image: () => pick(roll, PICTURES), ratio: () => pick(roll, ['2:3', '0:1']), width: () => roll(120), source: () => anyText(roll), depth: () => roll(7), done: () => true,
    cols: () => 1 + roll(4), widths: () => some(roll, 4, () => roll(9)), aligns: () => some(roll, 9, () => pick(roll, [...ALIGNS, '', 'middle'])),
  }
  const names = Object.keys(fields) as (keyof typeof fields)[]
  return {
    format: 2 + roll(16),
    notes: ['n1', 'n2'].map((id, page) => ({ id, text: anyText(roll), page, x: roll(99) / 33, y: -1 })),
    footnotes: [{ id: 'f1', runs: some(roll, 3, () => anyRun(roll, false)) }, { id: 'f2', cite: { source: 's', page: '7' } }],
    elements: [{ id: 'e1', kind: 'formula', data: { tex: [1, null] }, alt: 'x' }, { id: 'e2', kind: 'maker.addon/map' }],
    textures: PICTURES.map(image => ({ page: roll(2), image })),
    blocks: some(roll, most, () => {
      // The repeated entries weight the draw towards plain paragraphs and tables.
      const form = pick(roll, [undefined, undefined, 'table', 'table', ...FORMS])
      // Fields are drawn without regard to the form, so a heading may carry column widths or a
      // paragraph a depth. A third of the blocks get no runs at all.
      return { ...form && { form }, ...Object.fromEntries(some(roll, 4, () => pick(roll, names)).map(name => [name, fields[name]()])), runs: some(roll, roll(3) ? 5 : 0, () => anyRun(roll, form === 'table')) }
    }),
  }
}

export function anyDoc(roll: Dice, most?: number): Doc {
  // Going through the reader turns the careless file into a sound document, which the edits need
  // to start from.
  const answer = read(anyFile(roll, most))
  if ('error' in answer) throw new Error(answer.error.detail)
  return answer.doc
}

/** A place in the document, now and then one beside it. */
export function anyPlace(roll: Dice, doc: Doc): Place {
  // One time in nine the index may also be the one just past the last paragraph; the length 9 then
  // stands in for a text that is not there.
  const index = roll(doc.blocks.length + (roll(9) ? 0 : 1))
  const length = doc.blocks[index] ? blockText(doc.blocks[index]).length : 9
  // Start, end and Infinity are drawn as often together as offsets anywhere within the text. All
  // three of those offsets are rolled even though at most one is used.
  return [index, pick(roll, [0, length, Infinity, roll(length + 1), roll(length + 1), roll(length + 1)])]
}

/** A range, mostly a short one. */
export function anyRange(roll: Dice, doc: Doc): [Place, Place] {
  const from = anyPlace(roll, doc)
  // Two times in three the end lies in the same or the next paragraph, at an offset below 12. It
  // may come before the start, as with [2, 20] and [2, 5], so the edits also meet reversed ranges.
  return roll(3) ? [from, [from[0] + roll(2), roll(12)]] : [from, anyPlace(roll, doc)]
}

/** Every operation that changes a chapter; `joinDocs` answers a new one. */
export const EDITS: Record<string, (doc: Doc, roll: Dice) => unknown> = {
  type: (doc, roll) => insert(doc, anyPlace(roll, doc), pick(roll, WORDS)),
  paste: (doc, roll) => insert(doc, anyPlace(roll, doc), some(roll, 3, () => anyText(roll)).join('\n'), pick(roll, [null, {}, { b: true }])),
  remove: (doc, roll) => remove(doc, ...anyRange(roll, doc)),
  break: (doc, roll) => splitBlock(doc, anyPlace(roll, doc)),
  mark: (doc, roll) => {
    const name = pick(roll, [...FLAGS, 's', 'c', 'm', 'l', 'j', 'x'])
    return setMark(doc, ...anyRange(roll, doc), name, markValue(roll, name))
  },
  footnote: (doc, roll) => footAdd(doc, anyPlace(roll, doc)),
  citation: (doc, roll) => citeAdd(doc, anyPlace(roll, doc), 'source'),
  element: (doc, roll) => elementAdd(doc, anyPlace(roll, doc), pick(roll, ['formula', 'maker.addon/map']), { n: roll(9) }, pick(roll, ['', 'two words'])),
  // Lays a second anchor for the first element, so that one entry is shared by two places. Without
  // elements it does nothing.
  twin: (doc, roll) => {
    const [entry] = doc.elements ?? []
    if (entry) insert(doc, anyPlace(roll, doc), ANCHOR, { [entry.kind]: entry.id })
  },
  sort: (doc, roll) => setForm(doc, ...anyRange(roll, doc), pick(roll, [...FORMS, 'table', '', 'h4'])),
  depth: (doc, roll) => setDepth(doc, ...anyRange(roll, doc), roll(2) ? 1 : -1),
  tick: (doc, roll) => {
    const index = roll(doc.blocks.length)
    // Sorting follows only where the tick has changed something.
    if (setDone(doc, index, roll(2) === 0)) sortDone(doc, index)
  },
  leading: (doc, roll) => setLead(doc, ...anyRange(roll, doc), roll(400) / 100),
  align: (doc, roll) => setAlign(doc, ...anyRange(roll, doc), pick(roll, [...ALIGNS, 'middle']), pick(roll, ALIGNS)),
  // Up to four shares are offered whatever the table has, so their number often differs from that
  // of its columns.
  widths: (doc, roll) => setWidths(doc, anyTable(roll, doc), pick(roll, [null, some(roll, 4, () => roll(9))])),
  row: (doc, roll) => addRow(doc, anyTable(roll, doc), pick(roll, [0, 1, 2, Infinity])),
  column: (doc, roll) => addCol(doc, anyTable(roll, doc), pick(roll, [0, 1, 2, Infinity])),
  dropRow: (doc, roll) => dropRow(doc, anyTable(roll, doc), roll(3)),
  dropColumn: (doc, roll) => dropCol(doc, anyTable(roll, doc), roll(3)),
  cutAndJoin: (doc, roll) => {
    const { kept, moved, merge } = cutAt(doc, anyPlace(roll, doc))
    // What is tied to both halves goes with the second, so the first may hold an anchor whose entry is gone.
    kept.blocks.forEach(soundBlock)
    soundDoc(moved)
    // The joined chapter is a new object. Its fields are copied into the old one because the
    // caller goes on editing and checking that.
    Object.assign(doc, joinDocs(kept, moved, merge).doc)
  },
}

/**
 * Without a table it answers any paragraph, so the table edits are also tried where they have
 * nothing to work on.
 */
function anyTable(roll: Dice, doc: Doc): number {
  const tables = doc.blocks.flatMap((block, index) => block.form === 'table' ? [index] : [])
  return tables.length ? pick(roll, tables) : roll(doc.blocks.length)
}

/** Throws where a document is not as every operation must leave it. */
export function soundDoc(doc: Doc): void {
  if (!doc.blocks.length) throw new Error('no paragraph')
  // Blocks are checked one by one first, since these faults name the broken rule, while the
  // comparison below only shows a difference.
  doc.blocks.forEach(soundBlock)
  // The reader would find nothing to mend, so what is written comes back.
  const answer = read({ ...doc, format: FORMAT })
  if ('error' in answer) throw new Error(answer.error.detail)
  deepStrictEqual(steady(answer.doc).blocks, steady(doc).blocks)
}

/** The document without its column shares, which are rounded anew each time a table is read. */
export const steady = (doc: Doc): Doc => ({ ...doc, blocks: doc.blocks.map(({ widths, ...block }) => widths ? { ...block, widths: widths.map(() => 1) } : block) })

/** Fields that stand only beside another, and the test of that other one. */
const BESIDE: [names: readonly (keyof Block)[], stands: (block: Block) => boolean][] = [
  [['rule', 'image'], block => blockText(block) === ''],
  [['form'], block => !block.rule && !block.image],
  [['rule'], block => !block.image],
  [RULE_MARKS, block => block.rule === true],
  [['ratio', 'width'], block => block.image !== undefined],
  [['source'], block => block.image !== undefined || block.form === 'table'],
  [['depth'], block => (LISTS as readonly unknown[]).includes(block.form)],
  [['done'], block => block.form === 'todo'],
  [['cols', 'widths', 'aligns'], block => block.form === 'table'],
]

/**
 * Checks a block in the one form it may be stored in: runs first, then the fields that depend on
 * others, then values that must be left out. Two blocks that mean the same should not be written
 * in two ways, or a chapter would not compare equal to itself after reading.
 */
function soundBlock(block: Block): void {
  const text = blockText(block)
  const fault = (what: string) => { throw new Error(`${what}: ${JSON.stringify(block)}`) }
  if (!block.runs.length) fault('no run')
  // An empty paragraph still has one run, and that run carries no marks.
  if (!text) deepStrictEqual(block.runs, [{ t: '' }])
  for (const [at, run] of block.runs.entries()) {
    deepStrictEqual(cleanRun(run), run)
    if (text && !run.t) fault('an empty run')
    // An anchor must be alone in its run and point to a footnote or an element. A letter and an
    // anchor sharing one run fail even if the run has an o.
    if (run.t.includes(ANCHOR) && !(run.t === ANCHOR && (run.o || elementKeyOf(run)))) fault('an anchor of nothing')
    // Neighbours with the same marks should have been merged. Anchors are exempt, because two side
    // by side with one id are still two anchors.
    if (at && run.t !== ANCHOR && sameButText(block.runs[at - 1], run)) fault('two runs in place of one')
  }
  if (text.includes('\n')) fault('a line feed')
  if (block.form !== 'table' && text.includes(CELL)) fault('a cell in running text')
  // The test is for the key itself, so a stray field fails even when its value is undefined.
  for (const [names, stands] of BESIDE) for (const name of names) if (name in block && !stands(block)) fault(`a stray ${name}`)
  // Defaults are expressed by absence: a table of two columns has no cols, and alignments stop at
  // the last one that is set.
  if (block.width === 100 || block.cols === 2 || block.depth === 0 || block.aligns?.at(-1) === '') fault('a default')
  // Two separators make three cells, so three alignments are the most that text allows.
  if (block.aligns && block.aligns.length > text.split(CELL).length) fault('more alignments than cells')
  // Without cols the table has two columns and needs exactly two shares.
  if (block.widths && block.widths.length !== (block.cols ?? 2)) fault('shares of other columns')
  // Normalising a sound block must change nothing. It works on a clone, so the block under test
  // stays untouched whatever happens to the copy.
  deepStrictEqual(steady({ blocks: [normalise(structuredClone(block))] } as Doc), steady({ blocks: [block] } as Doc))
}

function sameButText(one: Run, other: Run): boolean {
  // Sorted, so that marks set in a different order still count as the same.
  const marks = ({ t: _, ...rest }: Run) => JSON.stringify(Object.entries(rest).sort())
  return marks(one) === marks(other)
}
