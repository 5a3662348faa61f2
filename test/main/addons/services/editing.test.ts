/*
 * Checks how changes and suggestions from an add-on are vetted before they reach the text.
 * recordEdits() gathers the calls of an add-on's function into a list, editsOf() rebuilds such a
 * list field by field or refuses it whole, and perform() holds a suggestion to its form before it
 * asks the window. The tests share one host and one add-on, whose kind `formula` is registered in
 * the first test.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { recordEdits } from '../../../../src/common/addonedits'
import { perform } from '../../../../src/main/addons/host/acts'
import { addElement } from '../../../../src/main/addons/points/elements'
import { editsOf } from '../../../../src/main/addons/services/editing'
import '../../../../src/main/addons/services/suggesting'
import type { Shell } from '../../../../src/main/shell/contract'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { openHost } from '../host/room'
import { need } from '../room'

// With an empty list of windows nobody can answer where a suggestion stands, so even a well-formed
// one ends in an error. That error is how the tests see that its form was accepted.
useDesktop({ windows: () => [] as unknown } as Shell)
const host = await openHost()
// The add-on asks for writing:suggest alone, and the refusal of `edit` further down depends on it.
host.addon('maps.tex', { needs: [need('writing:suggest')] })

const spot = { chapter: 'one', from: [0, 1], to: [0, 2], seen: 'abc' }
const element = { chapter: 'one', id: 'e', kind: 'maps.tex/formula' }

test('a change of an add-on is built anew from its own fields, or its call is refused', async () => {
  addElement('maps.tex', 'formula', { stand: 'inline', data: { tex: '', size: 1 } })
  // Each change carries something that must not come through: `more`, the text inside the spot,
  // and the `at` of the element. What is left out is filled in, the spot with null and the data
  // with an empty object.
  const taken = [{ act: 'insert', spot: { ...spot, text: 'b', more: 1 }, text: 'a\nb\u2028\u200D', more: 1 }, { act: 'element', kind: 'formula', data: { tex: 'x' } }, { act: 'update', element: { ...element, at: [0, 0] } }]
  assert.deepEqual(await editsOf('maps.tex', taken), [{ act: 'insert', spot, text: 'a\nb\u2028\u200D' }, { act: 'element', kind: 'formula', data: { tex: 'x' }, spot: null }, { act: 'update', element, data: {} }])
  // Line feeds, U+2028 and the joiner U+200D passed above; tabs, carriage returns, other control
  // characters, U+FFFC and half a surrogate pair do not.
  const refused: [change: unknown, said: RegExp][] = [
    [null, /^edit\(\): change 2 is none of insert\(\), element\(\) and update\(\)$/], [{ act: 'remove' }, /is none of/],
    [{ act: 'insert', text: '' }, /^edit\(\): change 2, insert\(\) wants a spot/], [{ act: 'insert', spot: { ...spot, from: [0, 1.5] }, text: '' }, /wants from and to as/],
    [{ act: 'insert', spot: { ...spot, seen: undefined }, text: '' }, /the spot carries no seen/],
    ...['\t', '\r\n', '\u001F', '\uFFFC', '\uD83D', 7].map((text): [object, RegExp] => [{ act: 'insert', spot, text }, /wants text as a string/]),
    [{ act: 'element', kind: 'Formula' }, /wants the name of one of the add-on's own kinds/], [{ act: 'element', kind: 'formula', data: { tex: 1 } }, /^edit\(\): change 2, element\(\).*"formula"/],
    [{ act: 'element', kind: 'formula', data: { tex: 'x'.repeat(16384) } }, /does not fit/], [{ act: 'update', element: { id: 'e' } }, /wants an element as/],
    [{ act: 'update', element: { ...element, kind: 'maps.other/pin' } }, /changes only the add-on's own elements, and "maps.other\/pin"/],
  ]
  // A good change goes first, so the faulty one is number 2 in the messages, and the call is
  // refused although its first change was fine.
  for (const [change, said] of refused) await assert.rejects(editsOf('maps.tex', [taken[0], change]), { message: said }, JSON.stringify(change))
  await assert.rejects(editsOf('maps.tex', Array(201).fill(taken[0])), /at most 200 changes in one call/)
  // 2 ** 21 is 2097152, so the text alone fills the limit and the remaining fields push the call
  // over it.
  await assert.rejects(editsOf('maps.tex', [{ ...taken[0], text: 'x'.repeat(2 ** 21) }]), /weigh more than 2097152 characters/)
})

test('a suggestion is held to its form before the window hears of it', async () => {
  // Length is counted in whole characters, not in UTF-16 units: 2000 emoji have a length of 4000
  // and still pass on to the window, while 2001 are refused. An empty text passes too, but a lone
  // space does not.
  const refused: [suggestion: unknown, said: RegExp][] = [
    [null, /wants a place: /], [{ ...spot, chapter: '' }, /wants the id of a chapter/], [{ ...spot, to: [0] }, /wants `from` and `to`/],
    ...[undefined, ' ', 'a\nb', 'a\u00ADb', 'a\uFFFC', '😀'.repeat(2001)].map((text): [object, RegExp] => [{ ...spot, text }, /wants text of at most 2000 harmless characters/]),
    [{ ...spot, text: 'a', why: null }, /wants a reason of at most 2000/],
    [{ ...spot, text: '' }, /the window did not say where it stands/], [{ ...spot, text: '😀'.repeat(2000), why: 'Better' }, /the window did not say where it stands/],
  ]
  // The async wrapper turns an error thrown at once into a rejection, so both ways of failing are
  // caught here.
  for (const [suggestion, said] of refused) await assert.rejects(async () => perform('maps.tex', 'suggest', [suggestion]), said, JSON.stringify(suggestion)?.slice(0, 80))
  assert.throws(() => perform('maps.tex', 'edit', [[]]), /has no "writing:write" in needs/)
})

test("what an add-on's function says is one list, as long as the function runs", async () => {
  let late: (() => void) | undefined
  const said = await recordEdits('edit()', async (e: any) => {
    e.insert('spot', 'a')
    // The next change comes after a pause but before the function's promise settles, so it still
    // belongs to the list.
    await null
    e.update('element', 'data')
    late = () => e.element('kind', 'data')
  })
  assert.deepEqual(said, [{ act: 'insert', spot: 'spot', text: 'a' }, { act: 'update', element: 'element', data: 'data' }])
  assert.throws(late!, /^Error: edit\(\): this change came after the function returned/)
  await assert.rejects(recordEdits('edit()', 'text'), /^TypeError: edit\(\) wants a function that writes/)
  await assert.rejects(recordEdits('edit()', () => { throw new Error('own') }), /own/)
})
