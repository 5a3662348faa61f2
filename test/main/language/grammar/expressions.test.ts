/*
 * Checks that rule expressions written in another regex dialect behave the same once expr has
 * turned them into JavaScript ones. A table of sources with texts to take and to refuse drives the
 * first test; the second covers caching, searching inside a text, and errors.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { expr } from '../../../../src/main/language/grammar'

/** An expression, whether its case counts, what it takes and what it refuses. */
const FORMS: [source: string, cs: boolean, takes: string[], refuses: string[]][] = [
  ['NN$?', true, ['NN'], ['NN$']],
  ['[0-9]*{2,5}', false, ['', '1', '1234567'], ['a']],
  ['\\p{Punct}', false, ['!', '~', '-', ']'], ['«', '¿', 'a']],
  ['[\\p{Alpha}äöü]+', false, ['zäh', 'Zöü'], ['é', '[']],
  ['[\\p{Punct}\\d]+', true, ['3.5', '[1]'], ['a']],
  ['\\p{Lu}\\p{Lu}', false, ['AB', 'ÄÖ'], ['Ab', 'ab']],
  ['(?i)\\p{Lu}\\p{Lu}', false, ['AB', 'ab'], ['a1']],
  ['(?-i)XY|ab', false, ['XY', 'ab'], ['xy', 'AB']],
  ['x|(?i)Y|Z', true, ['x', 'y', 'Z', 'z'], ['X']],
  ['(x|(?i)y)z|W', true, ['xz', 'Yz', 'W'], ['YZ', 'w', 'Xz']],
  ['ab(?i)c|d', true, ['abc', 'abC', 'd', 'D'], ['abd', 'ABc']],
  ['(?i:ä[b-d])e', true, ['ÄCe', 'äde'], ['ÄCE', 'äee']],
  ['a(?i)[^b\\x63]', true, ['ad'], ['aB', 'aC', 'Ad']],
  ['[a-z]+(?-i)K', false, ['ABK', 'abK'], ['abk']],
  ['(?)(?u)a(?-)b', false, ['AB'], ['a']],
  ['\\p{L}+\\-\\p{L}+', false, ['Süd-Ost'], ['Süd\\-Ost']],
  ['[a\\-z]+', false, ['a-z'], ['b']],
  ['[\\uD83D\\uDE00-\\uD83D\\uDE4F]', false, ['😀', '🙏'], ['🚀', 'a']],
  ['[\\p{Lu}&&[^A-F]]', false, ['G', 'Ä'], ['B', 'g']],
  ['[\\p{Punct}&&[^-]]+', false, ['!', '~?'], ['-', 'a']],
  ['[a-z&&[^aeiou]]+', false, ['xyz', 'XYZ'], ['a', 'xay']],
  ['x(?i)[\\p{Lu}&&[^A-F]]', true, ['xG', 'xg'], ['xB', 'xb', 'X1']],
  ['(?<n>a)(?i)b(?=C)c', true, ['abc', 'aBC'], ['Abc']],
]

test('a rule expression takes what it takes in the dialect it is written in', () => {
  // An inline flag lasts to the end of its group, across “|”: in ab(?i)c|d with case counting,
  // “abC” and “D” are taken but “ABc” is not. \p{Lu} still means capitals when case is ignored
  // from outside, and takes small letters only under an inline (?i). && leaves what both sides of
  // a class hold.
  for (const [source, cs, takes, refuses] of FORMS) {
    const form = expr(source, cs)
    for (const text of takes) assert.ok(form.test(text), `${source} refuses ${text}: ${form}`)
    for (const text of refuses) assert.ok(!form.test(text), `${source} takes ${text}: ${form}`)
  }
})

test('an expression is compiled once for each question, and one that is none says so every time', () => {
  // The very same object comes back for the same question, while another case setting gets its
  // own.
  assert.equal(expr('a|b', true), expr('a|b', true))
  assert.notEqual(expr('a|b', true), expr('a|b', false))
  // The third argument set to false lets the expression match inside a text instead of taking all
  // of it.
  assert.match('xab', expr('a', true, false))
  // Asked a second time, a failed expression must throw again and not return something stored.
  for (let twice = 0; twice < 2; twice++) assert.throws(() => expr('\\Aabc\\p{L}', false), SyntaxError)
})
