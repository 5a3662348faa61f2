/*
 * Checks which names can become folders and which titles can stand, by the code each refusal
 * carries. A good name gives null, and the first offending character decides the code.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import { checkName, checkTitle } from '../../src/common/names'

test('names for folders', () => {
  const cases: [string, string | undefined, string?][] = [
    ['a:b\tc', 'char', ':'], ['a\tb:c', 'control'], ['con', 'reserved', 'CON'], ['Con.txt', 'reserved', 'CON'], ['LPT9.x', 'reserved', 'LPT9'], ['CON.', 'reserved', 'CON'],
    ['CONSOLE', undefined], ['COM0', undefined], ['COM10', undefined], ['.', 'trailingDot'], ['Roman ', 'trailingSpace'], [' Roman', undefined],
    ['x'.repeat(120), undefined], ['x'.repeat(121), 'long'], ['𝄞'.repeat(61), 'long'],
  ]
  for (const [name, code, char] of cases) deepEqual([checkName(name)?.code, checkName(name)?.char], [code, char], name)
  for (const name of ['', '   ', undefined]) deepEqual(checkName(name), { code: 'empty', blocking: true, quiet: true })
  const parent = 'p'.repeat(200)
  // The parent's length counts as well: under 200 characters a name of 39 still fits, one of 40
  // does not.
  deepEqual([checkName('x'.repeat(39), { parent }), checkName('x'.repeat(40), { parent })?.code], [null, 'long'])
})

test('titles', () => {
  equal(checkTitle('Wer: ich?'), null)
  deepEqual(['a\nb', 'x'.repeat(121), ' '].map(title => checkTitle(title)?.code), ['control', 'long', 'empty'])
})
