/*
 * Checks what differenceOf() tells about two states of a chapter by applying it to a copy of the
 * older one, which must then equal the newer. The first test does so over long runs of random
 * edits, the others pin down exact answers for small documents. Documents that were edited at
 * random go through saved() first, so they are compared as they would be read back from a file.
 */
import { deepEqual, equal } from 'node:assert/strict'
import { test } from 'node:test'
import { elementAdd, read, write, type Block, type Doc } from '../../../../src/common/editor'
import { differenceOf, elementsNamed, saidBlocks } from '../../../../src/main/addons/services/difference'
import { anyDoc, dice, EDITS, pick } from '../../../common/editor/chance'

/** A document as it comes back from its file. */
function saved(doc: Doc): Doc {
  const answer = read(JSON.parse(JSON.stringify(write(doc))))
  if ('error' in answer) throw new Error(answer.error.detail)
  return answer.doc
}
const difference = (before: Doc, after: Doc) => differenceOf(saidBlocks(before), saidBlocks(after), after)

test('what is told of each save, taken together, is the saved chapter, whatever was written', () => {
  const names = Object.keys(EDITS)
  // The dice are seeded, so the seed and save in a failure message lead back to the same edits.
  for (let seed = 1; seed <= 400; seed++) {
    const roll = dice(seed)
    const doc = anyDoc(roll, 30)
    let before = saved(doc)
    // A clone of its own, since splice() would otherwise change the blocks that the next
    // difference starts from.
    const copy: Block[] = structuredClone(before.blocks)
    const entries = new Map(before.elements?.map(entry => [entry.id, entry]))
    for (let save = 0; save < 10; save++) {
      for (let edit = roll(4); edit >= 0; edit--) EDITS[pick(roll, names)](doc, roll)
      const after = saved(doc)
      const change = difference(before, after)
      if (change) copy.splice(change.at, change.removed, ...change.blocks)
      for (const entry of change?.elements ?? []) entries.set(entry.id, entry)
      deepEqual(copy, after.blocks, `seed ${seed}, save ${save}`)
      // Entries are added to the map and not taken out, so only the elements that the saved blocks
      // still name are compared.
      for (const entry of elementsNamed(after, after.blocks)) deepEqual(entries.get(entry.id), entry)
      before = after
    }
  }
})

test('a save is told as the one stretch that differs', () => {
  const doc = (...texts: string[]): Doc => ({ blocks: texts.map(t => ({ runs: [{ t }] })), notes: [], textures: [], footnotes: [] })
  // Where a letter repeats, the common start is counted first: from AB to AAB the first A matches,
  // B matches from the end, and the new A is told at 1 rather than at 0.
  const cases: [before: string, after: string, at: number, removed: number, blocks: string][] = [
    ['AC', 'ABC', 1, 0, 'B'], ['ABC', 'AB', 2, 1, ''], ['AB', 'AAB', 1, 0, 'A'], ['AAB', 'AB', 1, 1, ''], ['ABCD', 'AXYD', 1, 2, 'XY'], ['', 'A', 0, 0, 'A'],
  ]
  // Spreading a string makes one paragraph of each letter, and an empty one gives a document
  // without blocks.
  for (const [before, after, at, removed, blocks] of cases) {
    const found = difference(doc(...before), doc(...after))!
    deepEqual([found.at, found.removed, found.blocks.map(({ runs }) => runs[0].t).join('')], [at, removed, blocks], `${before} to ${after}`)
  }
  const noted = { ...doc('A'), notes: [{ id: 'n', text: 'x', page: 0, x: 0, y: 0 }] }
  // Notes are no part of the blocks, so a save that changes only them has nothing to tell.
  equal(difference(doc('A'), noted), null)
})

test('an element that changes its data changes its paragraph, and comes along', () => {
  const before: Doc = { blocks: [{ runs: [{ t: 'A' }] }, { runs: [{ t: 'B' }] }], notes: [], textures: [], footnotes: [] }
  elementAdd(before, [0, 1], 'my.maps/map', { place: 'Bonn' }, 'a map', 'e1')
  elementAdd(before, [1, 0], 'my.maps/map', { place: 'Kiel' }, 'a map', 'e2')
  const after = structuredClone(before)
  // The text of the second paragraph stays the same; the new data of its element alone makes it
  // count as replaced, at 1 with 1 removed, while e1 is not told again.
  after.elements![1].data = { place: 'Lima' }
  deepEqual(difference(before, after), { at: 1, removed: 1, blocks: [after.blocks[1]], elements: [after.elements![1]] })
})
