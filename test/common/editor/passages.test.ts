/*
 * Checks how stretches of a paragraph are found and named: passages in another language, the
 * wording around a finding, and which findings can be kept as a wave. Shorthand or bracketed
 * strings are turned into plain text with offsets, and the results are compared with the expected
 * spans or words.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { insetAt, insets, phrased, textOutside, waveable } from '../../../src/common/editor'
import { chapter } from './notation'

test('neighbours of one language are one inset', () => {
  // Spans are half open. fünf. fills 4 to 9 and drei 9 to 13, so they merge to [4, 13] although
  // their other marks differ.
  const rows: [line: string, spans: [number, number, string][], outside: string][] = [
    ['vier{l=en:fünf.}{l=en b:drei}zw{l=en:vier}', [[4, 13, 'en'], [15, 19, 'en']], 'vierzw'],
    ['a{l=en:b}{l=de-DE:c}', [[1, 2, 'en'], [2, 3, 'de-DE']], 'a'],
    ['{l=en:all of it}', [[0, 9, 'en']], ''],
    ['*no*ne', [], 'none'],
  ]
  for (const [line, spans, outside] of rows) {
    const [block] = chapter(line).blocks
    assert.deepEqual([insets(block), textOutside(block)], [spans, outside])
  }
  assert.deepEqual([insets(null), insets({})], [[], []])
  // A touch needs at < 20 and at + length > 12, so an empty range at 12 misses while one at 13
  // hits.
  const touched: [at: number, length: number, touches: boolean][] = [[10, 2, false], [11, 2, true], [12, 0, false], [13, 0, true], [19, 5, true], [20, 1, false]]
  for (const [at, length, touches] of touched) assert.equal(insetAt([[12, 20, 'en']], at, length), touches, `${at}+${length}`)
})

test('a finding is named by the words around it, within its cell and line', () => {
  // The brackets are the finding, the braces its wording.
  const rows = [
    '{eins [zwei] drei}', 'eins {zw[ei]  drei} vier', 'eins {zwei  [drei]}', 'a {„b: [c]!} d', 'eins|{[zwei] drei}', 'eins/{[zwei] drei}|vier',
    'eins {zwei [drei}|vi]er', '{[a]}', 'a {b [c]}', '{[]eins} zwei', 'eins {zwei[]}',
  ]
  for (const row of rows) {
    const line = row.replaceAll('|', '\u001F').replaceAll('/', '\u2028')
    const plain = line.replace(/[{}]/g, '')
    // The opening bracket stands where the finding starts in the bare text, and the closing one is
    // shifted by it, hence the minus 1 below. For zw[ei] that gives 7 and 2.
    const at = plain.indexOf('[')
    assert.equal(phrased(plain.replace(/[[\]]/g, ''), at, plain.indexOf(']') - at - 1), line.replace(/[[\]]/g, '').split(/[{}]/)[1], row)
  }
  assert.equal(phrased('eins zwei', 99, 3), 'zwei')
})

test('a wave is kept for a rule, or for a wording that can be listed', () => {
  const rows: [rule: unknown, text: unknown, kept: boolean][] = [
    ['r'.repeat(129), null, true], ['r'.repeat(130), null, false], ['', null, false], [7, null, false],
    ['r', 'w'.repeat(200), true], ['r', 'w'.repeat(201), false], ['r', undefined, false], ['r', '', false], ['r', ' \u00A0', false],
    ['r', 'a\u00A0b', true], ['r', 'a\u001Fb', false], ['r', 'a\u2028b', false], ['r', 'a\tb', false],
  ]
  for (const [rule, text, kept] of rows) assert.equal(waveable(rule, text), kept, JSON.stringify([rule, text]))
})
