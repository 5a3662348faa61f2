import assert from 'node:assert/strict'
import { test } from 'node:test'
import { CELL, clamp, insert, order, read, remove, text, write } from '../../../src/common/editor'
import { EDITS, anyDoc, anyFile, anyPlace, anyRange, dice, pick, soundDoc, steady } from './chance'

/** Runs a case for many seeds and names the one that fails. */
function seeds(count: number, run: (roll: ReturnType<typeof dice>) => void) {
  for (let seed = 1; seed <= count; seed++) {
    try { run(dice(seed)) } catch (fault) { throw new Error(`seed ${seed}`, { cause: fault }) }
  }
}

test('whatever a file holds, the chapter read from it is sound and comes back from its own file', () => {
  seeds(1500, roll => {
    const file = anyFile(roll)
    const before = JSON.stringify(file)
    const answer = read(file)
    assert.ok('doc' in answer)
    assert.equal(JSON.stringify(file), before)
    soundDoc(answer.doc)
    const again = read(JSON.parse(JSON.stringify(write(answer.doc))))
    assert.ok('doc' in again)
    assert.deepEqual(steady(again.doc), steady(answer.doc))
    answer.doc.blocks.forEach(({ widths = [] }, index) => widths.forEach((share, column) => {
      assert.ok(Math.abs(share - again.doc.blocks[index].widths![column]) < 0.00011)
    }))
  })
})

test('every edit leaves a sound chapter, in whatever order they come', () => {
  const names = Object.keys(EDITS)
  seeds(250, roll => {
    const doc = anyDoc(roll)
    const done: string[] = []
    try {
      for (let step = 0; step < 40; step++) {
        const name = pick(roll, names)
        done.push(name)
        EDITS[name](doc, roll)
        soundDoc(doc)
      }
    } catch (fault) { throw new Error(done.join(' '), { cause: fault }) }
  })
})

test('text goes in and out exactly where it is asked for, and no other paragraph is touched', () => {
  // Cells keep their separators or become spaces, so both are left out of the comparison.
  const bare = (words: string) => words.replaceAll(CELL, '').replaceAll(' ', '')
  seeds(1500, roll => {
    const doc = anyDoc(roll)
    const records = [...doc.blocks]
    const at = clamp(doc, anyPlace(roll, doc))
    const [head, tail] = [text(doc, [0, 0], at), text(doc, at)]
    const behind = insert(doc, at, 'one\ntwo')
    assert.deepEqual([text(doc), text(doc, [0, 0], behind)], [`${head}one\ntwo${tail}`, `${head}one\ntwo`])
    assert.deepEqual([doc.blocks.slice(0, at[0]), doc.blocks.slice(at[0] + 2)].flat().filter(block => !records.includes(block)), [])

    const [a, b] = order(...anyRange(roll, doc).map(place => clamp(doc, place)) as [typeof at, typeof at])
    const rest = text(doc, [0, 0], a) + text(doc, b)
    assert.deepEqual(remove(doc, b, a), a)
    assert.equal(bare(text(doc)), bare(rest))
  })
})
