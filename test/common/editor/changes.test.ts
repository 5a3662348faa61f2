/*
 * Checks that a chapter can be handed over in small portions. Each turn asks what differs between
 * the known state and the document, up to a limit, and applies the answer to the known state,
 * until nothing more is reported. The known state must be updated before the next question, or the
 * same changes would be told again.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { changesIn, takeChanges, type Doc } from '../../../src/common/editor'
import { anyDoc, dice } from './chance'

const LISTS = ['blocks', 'notes', 'textures', 'footnotes', 'elements'] as const
/**
 * A list that is missing counts as an empty one.
 */
const listed = (doc: Partial<Doc>) => LISTS.map(list => doc[list] ?? [])

test('whoever takes the changes over comes to the same chapter, however little is told at once', () => {
  for (let seed = 1; seed <= 500; seed++) {
    const roll = dice(seed)
    const known: Partial<Doc> = {}
    const held: Partial<Doc> = {}
    const doc = anyDoc(roll)
    for (let edit = 0; edit < 4; edit++) {
      for (let more = true, turns = 0; more; turns++) {
        const found = changesIn(known, doc, 1 + roll(3))
        ;({ more } = found)
        // Cloned, because the document is edited further and shared objects would hide those edits
        // from the next comparison.
        takeChanges(known, structuredClone(found.changes))
        // The second copy receives the changes as JSON only, so nothing may depend on shared
        // objects.
        takeChanges(held, JSON.parse(JSON.stringify(found.changes)))
        assert.ok(turns < 50, `seed ${seed} comes to no end`)
      }
      assert.deepEqual(listed(held), JSON.parse(JSON.stringify(listed(doc))), `seed ${seed}`)
      assert.deepEqual(changesIn(known, doc, 1), { changes: [], more: false })
      // The model itself goes on changing.
      const other = anyDoc(roll)
      doc.blocks.splice(roll(doc.blocks.length), roll(3), ...other.blocks.slice(0, roll(4)))
      doc.blocks[0]?.runs.push({ t: 'x' })
      doc.notes = other.notes
    }
  }
})

test('a long chapter is told to its end while its author types on in the middle', () => {
  const known: Partial<Doc> = {}
  const doc = { blocks: Array.from({ length: 90 }, (_, at) => ({ runs: [{ t: String(at) }] })) }
  let turns = 0
  for (let more = true; more; turns++) {
    doc.blocks[45].runs[0].t += 'x'
    const found = changesIn(known, doc, 20)
    ;({ more } = found)
    takeChanges(known, structuredClone(found.changes))
  }
  assert.deepEqual(known, doc)
  // Ninety paragraphs at 20 a turn take five turns; the one that keeps changing may cost one more.
  assert.ok(turns <= 6, `${turns} turns`)
})

test('what is known to be untouched is not looked at', () => {
  const paragraph = (t: string) => ({ runs: [{ t }] })
  const doc = { blocks: ['a', 'b', 'c', 'd'].map(paragraph) }
  const known = structuredClone(doc)
  doc.blocks.splice(1, 1, paragraph('x'), paragraph('y'))
  // The pair says that one paragraph at the start and two at the end are untouched, which leaves b
  // to be replaced by x and y.
  assert.deepEqual(changesIn(known, doc, 9, [1, 2]), { changes: [{ list: 'blocks', at: 1, removed: 1, laid: doc.blocks.slice(1, 3) }], more: false })
  // Here the pair wrongly vouches for the first three, so x and y go unreported. The four known
  // paragraphs are used up by 3 and 1, and only the document's fourth is left to lay.
  assert.deepEqual(changesIn(known, doc, 9, [3, 1]).changes, [{ list: 'blocks', at: 3, removed: 0, laid: [doc.blocks[3]] }])
})
