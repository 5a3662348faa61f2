// Prints what one edit costs in a chapter of 100,000 words: `edit <median> ms`.
import { CELL, countWords, extent, footAdd, insert, remove, setMark, splitBlock, type Block, type Doc } from '../../src/common/editor'

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/**
 * Blocks take these forms in turn, eight to a round, so block 4 is a table, block 6 a heading and
 * block 12 a table again.
 */
const FORMS: Block['form'][] = [undefined, undefined, 'ul', undefined, 'table', undefined, 'h2', undefined]

const doc: Doc = { blocks: [], notes: [], textures: [], footnotes: [] }
// A block holds the sentence five times in three runs, so the count grows by 5 * 16 = 80 words and
// the loop ends at 1250 blocks.
for (let words = 0; words < 100_000; words += 5 * countWords(SENTENCE)) {
  const form = FORMS[doc.blocks.length % FORMS.length]
  const end = form === 'table' ? CELL.repeat(3) : ''
  doc.blocks.push({ ...form && { form }, runs: [{ t: SENTENCE.repeat(2) }, { t: SENTENCE, i: true }, { t: SENTENCE.repeat(2) + end }] })
}
if (extent(doc).words < 100_000) throw new Error('the chapter is too short')
for (let at = 0; at < doc.blocks.length; at += 10) footAdd(doc, [at, 40])

/** What an author does to a paragraph. Each pair takes itself back, so the chapter stays as it is. */
const EDITS: ((index: number) => unknown)[] = [
  index => insert(doc, [index, 100], 'x'),
  index => remove(doc, [index, 100], [index, 101]),
  index => setMark(doc, [index, 20], [index, 60], 'b', true),
  index => setMark(doc, [index, 20], [index, 60], 'b', false),
  index => splitBlock(doc, [index, 120]),
  index => remove(doc, [index, Infinity], [index + 1, 0]),
]

const times: number[] = []
for (let round = 0; round < 3000; round++) {
  // 7919 shares no factor with 1250, so the rounds jump about (0, 419, 838, 7) and reach every
  // block once before one comes again.
  const index = round * 7919 % doc.blocks.length
  // The order matters: the last edit joins what the split before it parted, and for the last block
  // `index + 1` exists only through that split.
  for (const edit of EDITS) {
    const start = performance.now()
    edit(index)
    times.push(performance.now() - start)
  }
}
times.sort((a, b) => a - b)
console.log(`edit ${times[times.length >> 1].toFixed(4)} ms`)
