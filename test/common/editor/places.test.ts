/*
 * Exercises places, which are pairs of block index and character offset, and what can be read from
 * a document at one place or between two. The brackets in the test lines become such places, so
 * the expected marks, run ends and alignments stand right beside the text they belong to.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { alignOver, clamp, compare, inheritedAt, marksAt, marksOver, order, runEndsAt, sliceRuns, type Place } from '../../../src/common/editor'
import { chapter, marked } from './notation'

test('places have an order and find their way into the document', () => {
  const end: Place = [2, Infinity]
  // Subtracting two infinite offsets would give NaN, yet equal ends must compare as 0.
  assert.equal(compare(end, [2, Infinity]), 0)
  assert.ok(compare([1, 5], [2, 0]) < 0 && compare([1, 5], [1, 4]) > 0)
  assert.deepEqual(order([1, 5], [1, 2]), [[1, 2], [1, 5]])
  const doc = chapter('abc', '', 'de')
  // Index and offset are both brought into range: 2.9 is cut to 2, NaN becomes 0, and offset 4 in
  // the empty middle paragraph becomes 0.
  const rows: [Place, Place][] = [[[-3, 2.9], [0, 2]], [[99, Infinity], [2, 2]], [[NaN, NaN], [0, 0]], [[1, 4], [1, 0]], [[0, -Infinity], [0, 0]]]
  for (const [stale, place] of rows) assert.deepEqual(clamp(doc, stale), place)
})

test('the run that ends at a place gives the marks there', () => {
  // At offset 0 no run ends, so the first run answers. The third column is what inheritedAt
  // leaves: o, formula, j and x go, b and n stay.
  const rows: [line: string, marks: object, inherited?: object][] = [
    ['[*ab*_cd_', { b: true }], ['*a[b*_cd_', { b: true }], ['*ab[*_cd_', { b: true }], ['*ab*_c[d_', { i: true }], ['*ab*_cd[_', { i: true }], ['[', {}],
    ['{b o=f1}[x', { b: true, o: 'f1' }, { b: true }], ['{formula=e1}[x', { formula: 'e1' }, {}], ['{j=c n=k x:ab}[', { j: 'c', n: 'k', x: true }, { n: 'k' }],
  ]
  for (const [line, marks, inherited = marks] of rows) {
    const { doc, from } = marked(line)
    assert.deepEqual([marksAt(doc, from), inheritedAt(doc, from)], [marks, inherited], line)
  }
})

test('a range answers null for each mark it disagrees about', () => {
  // A range from one paragraph's end to the next one's head holds no character. The marks at its
  // start then count, so _c_ causes no null.
  const rows: [lines: string[], marks: object][] = [
    [['*a[b*c]d'], { b: null }], [['a[b*c]*d'], { b: null }], [['*a[b*', '{b i:c}]'], { b: true, i: null }], [['*ab[*', ']_c_'], { b: true }],
    [['{s=9:[a}{s=10:b}{s=9:c]}'], { s: null }], [['*a[*'], { b: true }], [['[', '', ']'], {}],
  ]
  for (const [before, marks] of rows) {
    const { doc, from, to } = marked(...before)
    // The range goes in end first, so marksOver has to order it itself.
    assert.deepEqual(marksOver(doc, to, from), marks, before.join(' ¶ '))
  }
})

test('a run ends at its last character, never at a paragraph\'s head', () => {
  for (const [line, ends] of [['[*ab*', false], ['*a[b*', false], ['*ab[*', true], ['*ab*[c', true], ['*ab*c[d', false], ['[', false]] as const) {
    const { doc, from } = marked(line)
    assert.equal(runEndsAt(doc, from), ends, line)
  }
})

test('the alignment over paragraphs and cells', () => {
  // An unaligned paragraph takes the fallback, and an unknown one such as middle counts as
  // justify. A cell ignores the fallback: its own entry in aligns comes first, then the table's
  // alignment, then left.
  const rows: [lines: string[], fallback: unknown, align: string | null][] = [
    [['a[', 'justify> b]'], 'justify', 'justify'], [['a[', 'justify> b]'], 'left', null], [['a[', 'justify> b]'], 'middle', 'justify'],
    [['table aligns=,right> [a]|b'], 'center', 'left'], [['table aligns=,right> a[|]b'], 'center', null], [['table aligns=,right> a[|b'], 'center', 'left'],
    [['table center aligns=,right> a|[b]|c'], 'left', 'right'], [['table center> a[|b', 'center> ]'], 'left', 'center'],
  ]
  for (const [before, fallback, align] of rows) {
    const { doc, from, to } = marked(...before)
    assert.equal(alignOver(doc, from, to, fallback), align, before.join(' ¶ '))
  }
})

test('runs are cut with their marks', () => {
  const { runs } = chapter('ab*cd*').blocks[0]
  assert.deepEqual(sliceRuns(runs, 1, 3), [{ t: 'b' }, { t: 'c', b: true }])
  assert.deepEqual([sliceRuns(runs, 2, 2), sliceRuns(runs, 9, Infinity), sliceRuns(runs, 3, 1)], [[], [], []])
})
