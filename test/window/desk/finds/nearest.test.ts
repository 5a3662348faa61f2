/*
 * Finds places with `inChapter` in one state of a chapter and looks for the same places with
 * `nearestIn` in a later state. Each row names the old paragraphs, the index of the place, the new
 * paragraphs and the block and offset expected.
 */
import { deepEqual } from 'node:assert/strict'
import { test } from 'node:test'
import { CELL, type Doc } from '../../../../src/common/editor'
import { inChapter } from '../../../../src/main/finds'
import { nearestIn } from '../../../../src/window/desk/finds/volume/nearest'

const doc = (...paragraphs: string[]): Doc => ({ blocks: paragraphs.map(t => ({ runs: [{ t }] })), notes: [], textures: [], footnotes: [] })

test('a place that was found is found again in the text as it stands now', () => {
  for (const [what, before, at, now, place] of [
    ['nothing has changed', ['Anna rief Anna, und Anna kam.'], 1, ['Anna rief Anna, und Anna kam.'], [0, 10]],
    ['a longer word in front', ['Anna rief Anna'], 1, ['Johanna von und zu Wasser rief Anna'], [0, 31]],
    ['a paragraph above', ['Anna', 'Hier kam Anna.', 'Anna'], 1, ['Neu: Anna.', 'Anna', 'Hier kam Anna.', 'Anna'], [2, 9]],
    ['it reads alike everywhere', ['Anna', 'Anna', 'Anna'], 2, ['Anna', 'Anna', 'Anna'], [2, 0]],
    ['a cell filled in front', [`a${CELL}Anna${CELL}b${CELL}Anna`], 1, [`a Anna${CELL}Anna${CELL}b${CELL}Anna`], [0, 14]],
    ['the word is gone', ['Anna'], 0, ['Eva'], null],
  ] as const) {
    const spot = inChapter(doc(...before), 'c', 'anna', 'nocase', 9).spots[at]
    // A place outside the text gives undefined, which the strict comparison tells from the null of
    // a word that is gone.
    const hit = spot.where === 'text' ? nearestIn(doc(...now), 'anna', spot, spot.from) : undefined
    deepEqual(hit && [hit.block, hit.at], place, what)
  }
})
