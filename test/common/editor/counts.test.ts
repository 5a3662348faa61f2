/*
 * Holds the reading side of the editor to fixed answers: a range as plain text, word and character
 * counts, and an element read as its alternative text. Chapters are built from the one-line
 * notation, where brackets become a range. The last test ties the readings together, since a
 * chapter and its spoken form must count the same.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { altsOf, countWords, elementsSpoken, extent, spokenOf, text, type Doc } from '../../../src/common/editor'
import { chapter, marked } from './notation'

test('the plain text of a range', () => {
  for (const [before, plain] of [[['a[b', 'c]d'], 'b\nc'], [['a[', ']b'], '\n'], [['a[b]c'], 'b'], [['[', 'a', '', '|/]'], '\na\n\n\u001F\u2028']] as const) {
    const { doc, from, to } = marked(...before)
    // The places go in end first, so text has to put them in order itself.
    assert.equal(text(doc, to, from), plain)
  }
  assert.equal(text(chapter('ab', 'cd')), 'ab\ncd')
})

test('words are counted by one rule', () => {
  const rows: [given: unknown, words: number][] = [['a\u001Fb', 2], [' \t\u00A0\u2028\uFEFF', 0], [12, 0], ['don’t – stop', 3], ['a\nb  c', 3], ['Größe ü', 2]]
  for (const [given, words] of rows) assert.equal(countWords(given), words)
})

test('the length of a chapter leaves its furniture out', () => {
  const rows: [lines: string[], words: number, chars: number, tight: number][] = [
    [[''], 0, 0, 0], [['a b', 'c'], 3, 4, 3], [['Wort{o=f1} x'], 2, 6, 5], [['a/b|c'], 3, 3, 3], [['a\u00A0\tb😀'], 2, 6, 4], [['a {formula=two\u00A0words} b'], 4, 13, 10],
  ]
  // Lengths are UTF-16 units: the emoji counts as two, which gives 6 with the no-break space and
  // the tab and 4 without them.
  for (const [before, words, chars, tight] of rows) assert.deepEqual(extent(chapter(...before)), { words, chars, tight }, before.join(' ¶ '))
})

test('an element is read as what it is called, and every character finds its way back', () => {
  const doc: Doc = chapter('*ab*{b formula=xyz}c{image=silent}', 'plain')
  delete doc.elements![1].alt
  // The three letters of xyz point back to the one anchor at offset 2, while the image has lost
  // its alt and adds nothing.
  assert.deepEqual(spokenOf(doc.blocks[0], altsOf(doc)), { whole: 'abxyzc', at: [0, 1, 2, 2, 2, 3] })
  assert.deepEqual(spokenOf(doc.blocks[1], altsOf(doc)), { whole: 'plain', at: null })
  const spoken = elementsSpoken(doc, { xyz: '<x/>', silent: 3 })
  assert.deepEqual(spoken.blocks[0].runs, [{ t: 'ab', b: true }, { t: 'xyz', b: true, piece: '<x/>' }, { t: 'c' }, { t: '' }])
  assert.equal(spoken.blocks[1], doc.blocks[1])
  assert.deepEqual(extent(spoken), extent(doc))
  const plain = chapter('a')
  assert.equal(elementsSpoken(plain), plain)
})
