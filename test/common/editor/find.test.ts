/*
 * Follows a search from the matcher on a bare string, through hits in a chapter, to replacing
 * them. Hits are given by block, offset and length in the stored text, even where the match was
 * made on an element's words or across soft hyphens. Replacing takes such a list and edits the
 * chapter in place.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { findAll, findRe, holdsElement, replaceAll, replaceHit, type FindHow } from '../../../src/common/editor'
import { chapter, lines } from './notation'

test('a needle is found as it is written', () => {
  // A straight quote also finds the curly ones, but a curly one finds just itself. For whole
  // words, digits and underscores belong to the word. A rejected hit must not swallow the next: in
  // 'xa a a' the match at 1 fails and the one at 3 overlaps it.
  const rows: [text: string, needle: unknown, how: FindHow | null, at: number[]][] = [
    ['Fuß. Fußes Fuß', 'fuß', { word: true }, [0, 11]],
    ['über überall', 'über', { word: true }, [0]],
    ['wort7 wort_ wort-', 'wort', { word: true }, [12]],
    ['xa a a', 'a a', { word: true }, [3]],
    ['Haus HAUS haus', 'HAUS', null, [0, 5, 10]],
    ['Haus HAUS haus', 'haus', { case: true }, [10]],
    ['STRASSE Straße STRAẞE', 'straße', null, [8, 15]],
    ['a.b axb (*) ^$', '.', null, [1]],
    ['a.b axb (*) ^$', '(*) ^$', null, [8]],
    ['a-b\\d', '-b\\D', null, [1]],
    ['aaaa', 'aa', null, [0, 2]],
    ['“I don’t”, don\'t', 'don\'t', { word: true }, [3, 11]],
    ['„Ja“ “Ja” "Ja" ‚Ja‘', '"Ja"', null, [0, 5, 10]],
    ['don\'t don’t', 'don’t', null, [6]],
    ['😀a😀', '😀', null, [0, 3]],
    ['abc', '', null, []],
    ['abc', 5, null, []],
  ]
  for (const [text, needle, how, at] of rows) {
    assert.deepEqual(findRe(needle, how)?.(text) ?? [], at, `${needle} in ${text}`)
  }
})

test('a needle of any length is found', () => {
  const long = Array.from({ length: 9000 }, (_, at) => `${at}Ab😀`).join('')
  const find = (text: string, how?: FindHow) => findRe(long, how)?.(text)
  assert.deepEqual(find(long.slice(0, 6000) + long.toLowerCase()), [6000])
  // The first two copies touch an x and are no whole words. The third starts after two copies, two
  // x and two spaces, hence the 4.
  assert.deepEqual(find(`x${long} ${long}x ${long}`, { word: true }), [4 + long.length * 2])
  assert.deepEqual(find(long, { case: true }), [0])
})

test('a word is found with the soft hyphens that stand in it', () => {
  const doc = chapter('Am Fens\u00ADter, am Fens\u00ADter\u00ADbrett')
  // The length covers the hyphen inside the word, 7 letters and 1, but not the one that follows it
  // before brett.
  assert.deepEqual(findAll(doc, 'fenster'), [{ block: 0, at: 3, length: 8 }, { block: 0, at: 16, length: 8 }])
  assert.equal(findAll(doc, 's\u00ADt').length, 2)
})

test('an element is found by its words and stands as one hit', () => {
  const doc = chapter('ab{formula=xyzxyz}c', 'a{o=f1}b')
  const found = (needle: unknown) => findAll(doc, needle).map(({ block, at, length }) => [block, at, length])
  // The word xyz occurs twice in the element but both fall on one anchor, so there is one hit of
  // length 1. The second paragraph gives none for ab, as a footnote anchor stands between its
  // letters.
  assert.deepEqual([found('xyz'), found('bx'), found('zc'), found('bxyzxyzc'), found('ab')], [[[0, 2, 1]], [[0, 1, 2]], [[0, 2, 2]], [[0, 1, 3]], [[0, 0, 2]]])
  assert.deepEqual([[0, 2, 1], [0, 0, 2], [1, 0, 3]].map(([block, at, length]) => holdsElement(doc, { block, at, length })), [true, false, false])
  assert.deepEqual([found(''), found(null)], [[], []])
  doc.elements = [{ id: 'xyzxyz', kind: 'formula' }]
  // Without an alt the element reads as nothing, so b and c meet and the hit spans the anchor.
  assert.deepEqual(found('bc'), [[0, 1, 3]])
})

test('a replacement is written like the first character it replaces', () => {
  const rows: [before: string, needle: string, into: string, after: string][] = [
    ['_a_bc', 'b', 'x', '_a_xc'],
    ['*one* two one', 'one', 'three$&', '*three$&* two three$&'],
    ['a*bc*d', 'cd', 'xyz', 'a*bxyz*'],
    ['a*b*c', 'b', '', 'ac'],
    ['{j=c2:Old title}', 'old', 'New', '{j=c2:New title}'],
  ]
  for (const [before, needle, into, after] of rows) {
    const doc = chapter(before)
    const hits = findAll(doc, needle)
    // The hits were found before the first replacement, so longer text must not shift those still
    // to come. The $& in a row has to arrive literally.
    assert.equal(replaceAll(doc, hits, into), hits.length)
    assert.deepEqual(lines(doc), [after])
  }
  assert.deepEqual(replaceHit(chapter('abc'), { block: 0, at: 1, length: 1 }, 'xy'), [0, 3])
  assert.equal(replaceAll(chapter('a'), [], 'b'), 0)
})
