import assert from 'node:assert/strict'
import { test } from 'node:test'
import { changesIn, takeChanges, type Doc } from '../../../src/common/editor'
import { anyDoc, dice } from './chance'

const LISTS = ['blocks', 'notes', 'textures', 'footnotes', 'elements'] as const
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
        takeChanges(known, structuredClone(found.changes))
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
