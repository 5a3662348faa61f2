/*
 * Checks the naming and ordering of volumes on plain records, without opening a window. The
 * English texts are loaded once before the tests, as the expected names and tile lines come out in
 * that language. Small builders make the records, and most cases are tables that pair an input
 * with its exact result.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { ProjectSummary, VolumeKind, VolumeRecord } from '../../../src/common/records'
import { HOME } from '../../../src/main/place'
import { setTexts } from '../../../src/window/page/texts'
import { bookMeta, bookName, freeBookName } from '../../../src/window/working/volumes/names'
import { neighbourIn, placedAt } from '../../../src/window/working/volumes/order'

setTexts(JSON.parse(readFileSync(join(HOME, 'texts/en.json'), 'utf8')), 'en')

/**
 * The folder is derived from the title, so two calls with the same title give separate objects for
 * the same `dir`.
 */
const volume = (title: string, kind: VolumeKind = 'book', more: Partial<VolumeRecord> = {}) =>
  ({ dir: `/p/books/${title}`, title, kind, subtitle: '', modified: 0, ...more }) as VolumeRecord
const binder = (title: string) => volume(title, 'binder')

// A binder of the same name does not count as a second book, but another book does: beside `Iron`,
// the book `Salt` keeps its title. So does a lone book whose title differs from the project's.
test('the only book of a project that bears its name is its manuscript', () => {
  const project = { name: 'Salt' } as ProjectSummary
  const [book, notes, other] = [volume('Salt'), binder('Salt'), volume('Iron')]
  assert.equal(bookName(book, [book, notes], project), 'Manuscript')
  assert.equal(bookName(notes, [book, notes], project), 'Salt')
  assert.equal(bookName(book, [book, other], project), 'Salt')
  assert.equal(bookName(other, [other], project), 'Iron')
})

// Empty parts are left out together with their separator: no subtitle, a count of 0 and a
// `modified` of 0 give an empty line. A binder shows its count of documents in place of its
// subtitle.
test('the second line of a tile', () => {
  const modified = Date.now() - 25 * 3600e3
  for (const [book, docs, says] of [
    [volume('a'), 0, ''],
    [volume('a', 'book', { subtitle: 'A novel', modified }), 0, 'A novel · yesterday'],
    [volume('a', 'binder', { subtitle: 'unseen' }), 1, 'One document'],
    [binder('a'), 1200, '1,200 documents'],
    [volume('a', 'binder', { modified }), 0, 'yesterday'],
  ] as const) assert.equal(bookMeta(book, docs), says)
})

// One file lends its name without the last extension, several lend their folder's. Taken names are
// compared without regard to case, so `roman` beside `Roman` and `ROMAN 2` becomes `roman 3`. A
// name of dots alone, or the Windows device name `NUL`, falls back to the default. The limit is 60
// whole characters: each `𝔞` takes two UTF-16 units, and none is cut in half.
test('dropped documents name their volume', () => {
  for (const [paths, kind, taken, name] of [
    [['/x/Roman.docx'], 'book', [], 'Roman'],
    [['C:\\x\\roman.v2.docx'], 'book', [], 'roman.v2'],
    [['/x/roman.docx'], 'book', ['Roman', 'ROMAN 2'], 'roman 3'],
    [['/x/Drafts/a.md', '/x/Drafts/b.md'], 'binder', [], 'Drafts'],
    [['/x/What: a  "day"?.txt'], 'book', [], 'What a day'],
    [['/x/....docx'], 'book', ['New book'], 'New book 2'],
    [['/x/NUL.md'], 'binder', [], 'New binder'],
    [[`/x/${'𝔞'.repeat(70)}.md`], 'book', [], '𝔞'.repeat(60)],
  ] as const) assert.equal(freeBookName(paths, kind, taken.map(title => volume(title))), name)
})

test('a volume moves among its kind and the order of all stays whole', () => {
  const [a, m, b, n, c] = [volume('a'), binder('m'), volume('b'), binder('n'), volume('c')]
  const all = [a, m, b, n, c]
  // Binders are skipped: the neighbours of `b` are `a` and `c`, not `m` and `n`. At either end of
  // its kind a volume gets null.
  assert.deepEqual([neighbourIn(all, b, -1), neighbourIn(all, b, 1), neighbourIn(all, a, -1), neighbourIn(all, n, 1)], [a, c, null, null])
  assert.deepEqual([neighbourIn(all, volume('a'), 1), neighbourIn(all, volume('z'), 1)], [b, null], 'a record of an earlier reading is the same volume')
  // `to` is a gap in the list as it stands before the move, from 0 to 5 here. Moving `a` to 3 puts
  // it before `n`, giving m, b, a, n, c. Gaps 2 and 3 lie on either side of `b` and would change
  // nothing, so they give null, as do gaps out of range and an unknown volume.
  for (const [book, to, order] of [
    [b, 0, [b, a, m, n, c]],
    [a, 5, [m, b, n, c, a]],
    [a, 3, [m, b, a, n, c]],
    [b, 2, null], [b, 3, null], [b, -1, null], [b, 6, null], [volume('z'), 0, null],
  ] as const) assert.deepEqual(placedAt(all, book, to), order)
})
