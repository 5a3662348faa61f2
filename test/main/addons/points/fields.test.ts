/*
 * Checks how askField fills in what a field leaves out and which values it refuses.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { askField } from '../../../../src/main/addons/points/fields'

test('a field at the caret is held to its form', () => {
  assert.deepEqual(askField({}), { value: '', lines: 1, label: null, most: 2000 })
  // A thousand of these signs are 2000 UTF-16 units, exactly the most allowed, while 2001 plain
  // letters are refused below. Of the two labels the German one is taken.
  assert.deepEqual(askField({ value: '😀'.repeat(1000), lines: 8, label: { de: 'Formel', en: 'Formula' }, preview: true }), { value: '😀'.repeat(1000), lines: 8, label: 'Formel', most: 2000 })
  const refused: [spec: unknown, said: RegExp][] = [
    [null, /wants a field/], [{ run: null }, /a field "run"/], [{ value: 'a'.repeat(2001) }, /value has to be/], [{ value: null }, /value has to be/],
    [{ lines: 0 }, /from 1 to 8/], [{ lines: 9 }, /from 1 to 8/], [{ lines: 2.5 }, /from 1 to 8/], [{ label: ' ' }, /label has to be/], [{ preview: false }, /preview has to be/],
  ]
  for (const [spec, said] of refused) assert.throws(() => askField(spec), said)
})
