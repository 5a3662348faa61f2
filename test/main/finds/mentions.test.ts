/*
 * Tests how a word is found in texts, chapters and whole volumes, and how a find is shown. hits
 * gives positions in a string, around cuts the line to show, inChapter turns positions into places
 * of the chapter and inBook adds up its chapters under a common cap. Positions count through all
 * runs of a paragraph, where a formula or footnote mark takes up one sign.
 */
import { deepEqual, equal } from 'node:assert/strict'
import { test } from 'node:test'
import type { Doc, Run } from '../../../src/common/editor'
import { around, hits, inBook, inChapter, type Rule } from '../../../src/main/finds/mentions'

const doc = (...blocks: (string | Run[])[]): Doc => ({ blocks: blocks.map(runs => ({ runs: typeof runs === 'string' ? [{ t: runs }] : runs })), notes: [], textures: [], footnotes: [] })
const foundIn = (text: string, word: string, rule: Rule) => hits(text, word, rule).map(({ at, length }) => text.slice(at, at + length)).join(' ')

test('what each rule finds', () => {
  const lords = 'Herr Herren Herrn Herrs Herres Herrin herrlich'
  // "loose" takes endings such as -en and -es along but not Herrin, "word" wants the bare word,
  // and "nocase" also finds it inside longer ones.
  for (const [text, word, rule, found] of [
    [lords, 'Herr', 'loose', 'Herr Herren Herrn Herrs Herres'],
    [lords, 'Herr', 'word', 'Herr'],
    [lords, 'Herr', 'nocase', 'Herr Herr Herr Herr Herr Herr herr'],
    ['Annabelle, Hannah, Anna-Lena (ANNA)', 'anna', 'word', 'Anna ANNA'],
    ['Anna anna', 'anna', 'exact', 'anna'],
    ['ÜBER Straße', 'über', 'nocase', 'ÜBER'],
    ['aaa', 'aa', 'nocase', 'aa'],
    ['xaa aa', 'aa', 'word', 'aa'],
    ['Was? (Ja.)', '? (', 'exact', '? ('],
    ['I don’t', "don't", 'nocase', 'don’t'],
    // A letter that is longer in lower case moves nothing behind it.
    ['İİ Anna', 'anna', 'nocase', 'Anna'],
  ] as const) equal(foundIn(text, word, rule), found, `${word} by ${rule}`)
})

test('the line around a find begins and ends at a word', () => {
  const text = `${'word '.repeat(30)}Anna\u2028lief${' away'.repeat(30)}`
  // Anna stands at 150, after 30 times five signs. The line keeps 40 signs before it, so with the
  // ellipsis the find begins at 41; the line separator becomes a space.
  deepEqual(around(text, 150, 4), { line: `…${'word '.repeat(8)}Anna lief${' away'.repeat(7)}…`, into: 41 })
  deepEqual(around('Anna rief.', 0, 4), { line: 'Anna rief.', into: 0 })
  equal(around(text, 150, 9).line.slice(0, 11), '…Anna lief ')
})

test('finds are places of the chapter, also on notes, in footnotes and in the words of an element', () => {
  // The runs cover 0 to 5, the formula 5 to 6, " und Anna" 6 to 15 and the footnote mark 15 to 16,
  // so the second Anna runs from 11 to 15.
  const chapter = doc(
    [{ t: 'Anna ' }, { t: '\uFFFC', formula: 'e' } as Run, { t: ' und Anna' }, { t: '\uFFFC', o: 'f' }],
  )
  chapter.elements = [{ id: 'e', kind: 'formula', alt: 'Anna mal Anna' }]
  chapter.notes = [{ id: 'n', text: 'Wer ist Anna?', page: 0, x: 0, y: 0 }]
  // No mark in the text refers to "gone", so its Anna has no place and must not be found.
  chapter.footnotes = [{ id: 'gone', runs: [{ t: 'Anna' }] }, { id: 'f', runs: [{ t: 'Siehe ' }, { t: 'Anna', i: true }] }]
  const found = (scope: object) => inChapter(chapter, 'c', 'anna', 'nocase', 9, scope).spots.map(spot => 'note' in spot ? spot.note : 'foot' in spot ? [spot.from, spot.at, spot.length] : [spot.from[1], spot.to[1]])
  deepEqual(found({ text: true }), [[0, 4], [11, 15]])
  // The formula gives one place, the formula itself, though its words name Anna twice; a find in a
  // footnote tells its mark and the position in the note.
  deepEqual(found({ text: true, notes: true, footnotes: true, alt: true }), [[0, 4], [5, 6], [11, 15], 'n', [[0, 15], 6, 4]])
  deepEqual(found({ text: true, footnotes: true, keep: (run: Run) => run.i === true }), [[[0, 15], 6, 4]])
})

test('places are capped over the whole volume, counts never', async () => {
  const chapters = [{ id: 'a', doc: doc('Anna '.repeat(600)) }, { id: 'b', doc: doc('Niemand') }, { id: 'c', doc: doc('Anna') }]
  // 600 + 0 + 1 finds make 601. The first chapter uses up all 500 places, so the last is listed
  // with its count but without a spot, and the one without finds is dropped.
  const found = (await inBook(chapters, 'Anna', 'nocase', 500))!
  deepEqual([found.count, found.shown, ...found.docs.map(({ id, count, spots }) => [id, count, spots.length])], [601, 500, ['a', 600, 500], ['c', 1, 0]])
})
