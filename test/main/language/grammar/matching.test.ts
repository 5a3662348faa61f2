/*
 * Exercises the pattern engine from the bottom up: a text is cut and laid out as tokens with
 * readings, single elements are tried on single tokens, whole patterns are run from a given place,
 * and a sieve picks the rules worth running. Token 0 is the empty start of the sentence, so the
 * first word stands at 1 in the places and hits below. Most tests are tables, whose failure
 * message names the text and the elements.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { fits, immunised, laid, naming, run, sieve } from '../../../../src/main/language/grammar'
import { tokens } from '../../../../src/main/language/tokens'
import type { Pattern, TokenElement } from '../../../../src/main/language/types'
import { lay, readings } from './engine'

test('a laid sentence has its start, its blanks and its end, and reads the author\'s names as names', () => {
  const cut = tokens('Kallea kam, er.', 'de-DE')
  // The predicate decides which words count as the author's names and `naming` gives the readings
  // they get. Without them the same word has a reading of nulls, as the bare `lay('Kallea')` below
  // shows.
  const all = laid(cut, readings, null, null, word => word === 'Kallea', naming('de-DE'))
  assert.deepEqual(all.map(({ text, space }) => [text, space]), [['', false], ['Kallea', true], ['kam', true], [',', false], ['er', true], ['.', false]])
  assert.equal(all[1].readings.length, 12)
  assert.deepEqual(all[1].readings[0], { lemma: 'Kallea', tag: 'EIG:NOM:SIN:MAS:NOA:VOR' })
  // The end of the sentence is no token of its own: the last token carries `SENT_END` as a further
  // reading.
  assert.deepEqual(all[5].readings, [{ lemma: '.', tag: 'PKT' }, { lemma: '.', tag: 'SENT_END' }])
  assert.deepEqual(lay('Kallea')[1].readings, [{ lemma: null, tag: null }, { lemma: 'Kallea', tag: 'SENT_END' }])
  assert.equal(naming('it'), null)
  assert.equal(lay('').length, 1)

  const chunk = { of: (words: string[], tags: string[]) => words.map((word, no) => [`${word}/${tags[no]}`]) }
  assert.deepEqual(laid(cut, readings, chunk).map(token => token.chunk?.[0]), [undefined, 'Kallea/', 'kam/VER:PRÄ', ',/PKT', 'er/PRO', './PKT'])
})

test('a token fits what an element asks of it', () => {
  const all = lay('Er sah, HAUS Krux')
  const [start, er, sah, comma, haus, krux] = [0, 1, 2, 3, 4, 5]
  // Places count from the start token, so 6 lies past the last word and even an empty element
  // fails there. An expression must cover the whole word: `h.*` fits HAUS, `h` does not. An
  // exception that looks at the next token cannot apply to the last one, so Krux still fits.
  const cases: [place: number, element: TokenElement, fits: boolean, cs?: boolean][] = [
    [er, { negate: true }, true],
    [haus, { text: 'Haus' }, true], [haus, { text: 'Haus', cs: true }, false], [haus, { text: 'Haus' }, false, true],
    [haus, { text: 'Haus', negate: true }, false], [haus, { re: 'h.*' }, true], [haus, { re: 'h' }, false],
    [sah, { text: 'sehen', inflected: true }, true], [sah, { text: 'sehen' }, false], [sah, { text: 'säen', inflected: true, pos: 'VER:PRÄ' }, false],
    [sah, { pos: 'VER' }, true], [sah, { posRe: 'VER:.+' }, true], [sah, { posRe: 'ver' }, false], [er, { pos: 'PRO', negatePos: true }, false],
    [krux, { posRe: 'U.*' }, true], [krux, { posRe: 'VER.*', negatePos: true }, true], [krux, { pos: 'PKT' }, false], [krux, { pos: 'SENT_END' }, true],
    [er, { posRe: 'UNKNOWN' }, false], [start, { pos: 'SENT_START' }, true], [start, { pos: 'UNKNOWN' }, false], [start, { chunkRe: '.*' }, false],
    [comma, { space: false }, true], [comma, { space: true }, false], [6, {}, false],
    [er, { and: [{ text: 'er' }, { pos: 'PRO' }] }, true], [er, { and: [{ text: 'er' }, { pos: 'VER' }] }, false],
    [er, { text: 'sie', or: [{ text: 'du' }, { text: 'er' }] }, true],
    [er, { ex: [{ text: 'ER' }] }, false], [er, { ex: [{ pos: 'VER', scope: 'next' }] }, false], [sah, { ex: [{ text: 'er', scope: 'previous' }] }, false],
    [krux, { ex: [{ scope: 'next' }] }, true],
  ]
  for (const [place, element, answer, cs] of cases) assert.equal(fits(all, place, element, cs), answer, `${all[place]?.text}: ${JSON.stringify(element)}`)
})

test('a pattern takes the nearest place and the most words there', () => {
  const start = { pos: 'SENT_START' }
  // A hit holds one list of places for each element, empty where an optional element took nothing.
  // In "x x x" the greedy first element gives back its last word so that the second can match: [1,
  // 2] and [3]. `skip: 1` cannot bridge the two words between "der" and "Mann", `skip: 2` can.
  // `same: 1` counts from zero and means the word the second element took.
  const cases: [text: string, pattern: TokenElement[], from: number, hits: number[][] | null, cs?: boolean][] = [
    ['x x x', [{ text: 'x', max: -1 }, { text: 'x' }], 1, [[1, 2], [3]]],
    ['der kleine alte Mann', [{ text: 'der' }, { pos: 'ADJ', min: 0, max: 2 }, { text: 'Mann' }], 1, [[1], [2, 3], [4]]],
    ['der Mann', [{ text: 'der' }, { pos: 'ADJ', min: 0, max: 2 }, { text: 'Mann' }], 1, [[1], [], [2]]],
    ['der kleine alte Mann', [{ text: 'der', skip: 1 }, { text: 'Mann' }], 1, null],
    ['der kleine alte Mann', [{ text: 'der', skip: 2 }, { text: 'Mann' }], 1, [[1], [4]]],
    ['Er kam weil', [{ ...start, skip: -1, ex: [{ text: ',', scope: 'next' }] }, { text: 'weil' }], 0, [[0], [3]]],
    ['Er kam, weil', [{ ...start, skip: -1, ex: [{ text: ',', scope: 'next' }] }, { text: 'weil' }], 0, null],
    ['ja Nein nein', [{ text: 'ja', skip: 1 }, {}, { same: 1 }], 1, [[1], [2], [3]]],
    ['ja Nein nein', [{ text: 'ja', skip: 1 }, {}, { same: 1 }], 1, null, true],
    ['der Mann', [{ text: 'Mann', max: 0 }], 2, null],
    ['der Mann', [{ text: 'Mann' }, { text: 'x', min: 0 }], 2, [[2], []]],
  ]
  for (const [text, elements, from, hits, cs] of cases) {
    assert.deepEqual(run(lay(text), { tokens: elements, cs }, from), hits, `${text}: ${JSON.stringify(elements)}`)
  }
})

test('a pattern that could go on in countless ways still ends', () => {
  const all = lay('x '.repeat(300))
  // Six elements that may each repeat and skip without limit, over 300 equal words and with no "y"
  // to finish on, would take far too long if each combination were tried.
  const endless: Pattern = { tokens: [...Array.from({ length: 6 }, () => ({ text: 'x', max: -1, skip: -1 })), { text: 'y' }] }
  assert.equal(run(all, endless, 1), null)
})

test('an antipattern keeps its marked words alone', () => {
  const anti = [{ tokens: [{ text: 'der' }, { text: 'alte' }, { text: 'Mann' }], from: 1, to: 2 }]
  // `to` is exclusive, so from 1 to 2 marks "alte" alone, which is token 4. The second "der alte"
  // lacks its "Mann" and keeps nothing.
  assert.deepEqual([...immunised(lay('er sah der alte Mann der alte'), { anti })], [4])
  assert.deepEqual([...immunised(lay('er sah'), {})], [])
})

test('the sieve lets through what can match, in the order of the rules', () => {
  const rule = (id: string, ...elements: TokenElement[]) => ({ id, pattern: { tokens: elements } })
  // The sieve may let through a rule that fails later, but must not drop one that could match.
  const { pick } = sieve([
    rule('rarest', { re: 'denn|doch|aber' }, { text: 'ob' }),
    rule('lemma', { text: 'sehen', inflected: true }),
    rule('guard', { re: '[Mm]änner[ns]?' }),
    { id: 'capitals', pattern: { tokens: [{ re: '\\p{Lu}\\p{Lu}' }], cs: true } },
    { id: 'written', pattern: { tokens: [{ re: '\\p{Lu}.*haus', inflected: true }] } },
    rule('optional', { text: 'nie', min: 0 }),
    rule('broken guard', { re: '(x' }),
    { id: 'text', pattern: undefined },
    rule('sign', { text: '|' }),
  ])
  // These have no word to look for: one element may be absent, one expression cannot be compiled,
  // one rule has no pattern. They pass on each text, so `picked` leaves them out.
  const always = ['optional', 'broken guard', 'text']
  const picked = (text: string) => pick(lay(text)).map(({ id }) => id).filter(id => !always.includes(id))
  assert.deepEqual(picked('er kam'), [])
  assert.deepEqual(picked('denn er kam'), [])
  // "ob" is enough to let the first rule through although none of its first words is there, while
  // "denn" without "ob" was not.
  assert.deepEqual(picked('er sah, ob'), ['rarest', 'lemma'])
  assert.deepEqual(picked('UN Männern'), ['guard', 'capitals'])
  // The word in the text has an umlaut, so it is the lemma that answers to `haus` here.
  assert.deepEqual(picked('die Krankenhäuser'), ['written'])
  assert.deepEqual(picked('a | b'), ['sign'])
  assert.deepEqual(pick(lay('er')).map(({ id }) => id), always)
})
