/*
 * Pins the numbers that headings, figures and footnotes get from their position in a chapter. Each
 * test builds blocks from shorthand lines and compares the signs computed for them.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { figureOrder, footOrder, headSign, type Doc } from '../../../src/common/editor'
import { chapter } from './notation'

const picture = 'image=0123456789abcdef.png>'

test('headings are numbered below their chapter, and not at all where the volume does not count it', () => {
  const { blocks } = chapter('h1>', 'h2>', picture, 'h2>', 'table>', 'h1>', 'h3>', 'text')
  const signs = (lead?: number) => blocks.map((_, index) => headSign(blocks, index, lead))
  // The second h1 starts the count below it afresh, and an h3 straight under an h1 shows the
  // skipped level as 0, hence 3.2.0.1.
  assert.deepEqual(signs(3), ['3.1', '3.1.1', '', '3.1.2', '', '3.2', '3.2.0.1', ''])
  assert.deepEqual([signs(), signs(-1)].flat().filter(Boolean), [])
  assert.equal(headSign(blocks, 99, 3), '')
})

test('pictures and tables are counted apart', () => {
  const { blocks } = chapter(picture, 'table>', 'text', picture, 'table>')
  assert.deepEqual([...figureOrder(blocks, 2)], [[0, '2.1'], [1, '2.1'], [3, '2.2'], [4, '2.2']])
  assert.deepEqual([...figureOrder(blocks)], [[0, '1'], [1, '1'], [3, '2'], [4, '2']])
})

test('footnotes are numbered by their first anchor', () => {
  const { blocks } = chapter('{o=a}x{o=b}', '{o=a}{o=c}')
  assert.deepEqual([...footOrder(blocks)], [['a', 1], ['b', 2], ['c', 3]])
  // An id in the set uses up no number, so c moves from 3 to 2.
  assert.deepEqual([...footOrder(blocks, new Set(['b']))], [['a', 1], ['c', 2]])
})

test('a damaged chapter has no numbers', () => {
  // With blocks undefined, all three functions must answer empty instead of throwing.
  const { blocks } = {} as Doc
  assert.deepEqual([headSign(blocks, 0, 1), figureOrder(blocks).size, footOrder(blocks).size], ['', 0, 0])
})
