/*
 * Tests the store that keeps waved findings and counts of taken offers in a project's
 * grammar.json. `wave` and `unwave` answer true when something was written, null when there was
 * nothing to do or the input was refused, and false when the file does not read. The tests go
 * through the functions and also compare the file itself, since entries written elsewhere have to
 * survive.
 */
import assert from 'node:assert/strict'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { take, unwave, wave, waved } from '../../../../src/main/language/grammar/waved'
import { json, openRoom, volume } from '../../library/room'

const { root } = openRoom()
/**
 * The counter gives each project a name of its own, so no test meets the file of another.
 */
let count = 0
function project() {
  const dir = volume(root, `Roman ${++count}`).project
  return { dir, file: join(dir, 'grammar.json') }
}

test('a waved finding stands in the project until it is handed back', () => {
  const { dir, file } = project()
  assert.deepEqual(waved(dir), [])
  // The message is trimmed, its line break becomes a blank and it is cut at 500 characters: "Gut
  // so " takes 7 of them, which leaves 493 of the 600 x.
  assert.equal(wave(dir, 'R', 'über den', ` Gut\nso ${'x'.repeat(600)}`), true)
  // Rule and text together make an entry. The second wave changes nothing, and the list below
  // still has the first message.
  assert.equal(wave(dir, 'R', 'über den', 'again'), null)
  assert.equal(wave(dir, 'R', 'am See', ' \n'), true)
  // null is a valid text with an entry of its own. A message that is blank or no string is left
  // out, the entry still counts.
  assert.equal(wave(dir, 'R', null, 4), true)
  assert.equal(wave(dir, 'A', 'am See', undefined), true)
  const list = [{ rule: 'R', text: null }, { rule: 'A', text: 'am See' }, { rule: 'R', text: 'am See' }, { rule: 'R', text: 'über den', message: `Gut so ${'x'.repeat(493)}` }]
  assert.deepEqual(waved(dir), list)
  assert.deepEqual(json(file), { format: 1, waved: list })
  assert.equal(unwave(dir, 'R', 'am Meer'), null)
  assert.equal(unwave(dir, 'R', null), true)
  assert.deepEqual(waved(dir), list.slice(1))
  assert.deepEqual([wave(dir, 'R', '  ', ''), wave(dir, '', 'x', ''), wave('/nowhere', 'R', 'x', ''), unwave('/nowhere', 'R', 'x'), take('/nowhere', 'R')], [null, null, null, null, false])
})

test('what another build wrote stays, and offers taken are counted', () => {
  const { dir, file } = project()
  assert.equal(take(dir, 'R'), true)
  assert.deepEqual(json(file), { format: 1, waved: [], taken: { R: 1 } })
  // One entry has an unknown field, the other a text of 300 characters. `waved` shows the first
  // without the field and hides the second, yet both stay in the file as they were.
  const strange = [{ rule: 'R', text: 'a', why: 'x' }, { rule: 'R', text: 'b'.repeat(300) }]
  // A count that reads as a number goes on, "3" becomes 4. One that does not, like the object
  // under S, starts again at 1.
  writeFileSync(file, JSON.stringify({ waved: strange, taken: { R: '3', S: {} } }))
  assert.deepEqual([take(dir, 'R'), take(dir, 'S'), wave(dir, 'R', 'c', '')], [true, true, true])
  assert.deepEqual(json(file), { format: 1, waved: [...strange, { rule: 'R', text: 'c' }], taken: { R: 4, S: 1 } })
  assert.deepEqual(waved(dir), [{ rule: 'R', text: 'a' }, { rule: 'R', text: 'c' }])
  // An entry too long for the list can still be handed back.
  assert.equal(unwave(dir, 'R', 'b'.repeat(300)), true)
})

test('a file that does not read is never written over', t => {
  t.mock.method(console, 'warn', () => {})
  const { dir, file } = project()
  assert.equal(unwave(dir, 'R', 'x'), null)
  assert.ok(!existsSync(file))
  // "null" is valid JSON but no object, and is treated like the torn file: writers answer false,
  // the list is empty and the bytes stay.
  for (const broken of ['{"waved": [', 'null']) {
    writeFileSync(file, broken)
    assert.deepEqual([wave(dir, 'R', 'x', ''), unwave(dir, 'R', 'x'), take(dir, 'R'), waved(dir)], [false, false, false, []])
    assert.equal(readFileSync(file, 'utf8'), broken)
  }
})
