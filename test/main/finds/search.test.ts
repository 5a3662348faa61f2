/*
 * Tests searching a whole book on disk: which chapters are read, what the filters let through and
 * how a long search behaves. Before each test a fresh book gets three chapters, the last one
 * unprinted and the last two inside a section. Answers are compared as pairs of chapter index and
 * count, through told and ids. A null answer, for a refused or abandoned search, is kept apart
 * from an empty list, which means nothing was found.
 */
import { deepEqual, equal } from 'node:assert/strict'
import { utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import type { Run } from '../../../src/common/editor'
import { FILTERS } from '../../../src/common/findfilters'
import type { Finds } from '../../../src/common/records'
import { findsInBook, type Sieve } from '../../../src/main/finds'
import { createChapter, writeTree } from '../../../src/main/library'
import { docOf, fine, fromOutside, openRoom, volume } from '../library/room'

let book: string
let ids: string[]
/**
 * The plain sieve has no answer for filters of add-ons, which does no harm as long as none of them
 * is switched on.
 */
const program: Sieve = { table: FILTERS, keep: async () => null }
const told = (found: Finds | null) => found && found.docs.map(({ id, count }) => [ids.indexOf(id), count])

beforeEach(() => {
  book = volume(openRoom().root).book
  ids = ['Anna kam.', 'Niemand.', 'Anna ging, Anna blieb.'].map(text => fine(createChapter(book, docOf(text))).id)
  const [a, b, c] = ids.map((id, at) => ({ type: 'chapter' as const, id, title: `${at}`, unprinted: at === 2 }))
  fine(writeTree(book, [a, { type: 'section', id: 'part', title: '', items: [b, c] }]))
})

test('filters decide which chapters are read and what is searched in them', async () => {
  deepEqual(told(await findsInBook(book, 'anna', null, program)), [[0, 1], [2, 2]])
  deepEqual(told(await findsInBook(book, 'anna', ['text', 'printed'], program)), [[0, 1]])
  deepEqual(told(await findsInBook(book, 'anna', ['notes', 'printed'], program)), [])
  // Something other than a string, blanks, a tab and 201 signs are no questions at all: they get
  // null, not an empty list.
  for (const word of [7, '  ', 'a\tb', 'x'.repeat(201)]) equal(await findsInBook(book, word, null, program), null)
  equal(await findsInBook(join(book, 'gone'), 'anna', null, program), null)
})

test('a chapter written since the last question is read again, one that does not read is left out', async () => {
  // Asked once beforehand, so that the chapters are already known when they change on the disk.
  await findsInBook(book, 'anna', null, program)
  fromOutside(join(book, 'manuscript', `${ids[1]}.json`), { format: 17, blocks: [{ runs: [{ t: 'Auch Anna' }] }] })
  fromOutside(join(book, 'manuscript', `${ids[0]}.json`), '{')
  deepEqual(told(await findsInBook(book, 'anna', null, program)), [[1, 1], [2, 2]])
})

test('a disk that counts times in whole seconds hides no chapter written twice within one', async () => {
  const file = join(book, 'manuscript', `${ids[1]}.json`)
  const second = Math.floor(Date.now() / 1000)
  for (const [text, count] of [['Niemand da.', 2], ['Anna war da.', 3]] as const) {
    writeFileSync(file, JSON.stringify({ format: 17, ...docOf(text) }))
    // Both writes get the same modification time, so a reader trusting that alone would keep
    // "Niemand da." and find 2 chapters instead of 3.
    utimesSync(file, second, second)
    equal((await findsInBook(book, 'anna', null, program))?.docs.length, count)
  }
})

test('the filters of add-ons are asked once about each run, and no answer is never an unsieved one', async () => {
  const table = { ...FILTERS, 'a.b/said': { label: 'Said', on: false, from: 'a.b' } }
  const on = [...Object.keys(FILTERS), 'a.b/said']
  const asked: unknown[] = []
  const keep = async (filters: string[], runs: Run[]) => {
    asked.push([filters, runs.map(run => run.t)])
    // Of the two runs that hold the word only the one with "ging" is kept, so the finds of the
    // first chapter fall away.
    return runs.map(run => run.t.includes('ging'))
  }
  deepEqual(told(await findsInBook(book, 'anna', on, { table, keep })), [[2, 2]])
  deepEqual(told(await findsInBook(book, 'nobody', on, { table, keep })), [])
  // A single call carries the matching runs of both chapters, and the search for "nobody", which
  // matches no run, adds none.
  deepEqual(asked, [[['a.b/said'], ['Anna kam.', 'Anna ging, Anna blieb.']]])
  equal(await findsInBook(book, 'anna', on, { table, keep: async () => null }), null)
})

test('a long search tells what it has so far, lets others have their turn, and ends when nobody waits', async () => {
  // 1500 paragraphs with eight Annas each make 12,000 finds a chapter. Twelve such chapters and
  // the 3 finds of the first ones, which still count though the new tree leaves them out, make
  // 144,003.
  const long = docOf(...Array.from({ length: 1500 }, () => 'Anna und das dunkle Wasser unter der Brücke. '.repeat(8)))
  const more = Array.from({ length: 12 }, () => fine(createChapter(book, long)).id)
  fine(writeTree(book, more.map(id => ({ type: 'chapter' as const, id, title: '' }))))
  let turns = 0
  // The timer can tick only when the search gives the event loop a turn; a search in one stretch
  // would leave turns at 0.
  const beat = setInterval(() => { turns++ }, 0)
  const parts: number[] = []
  const whole = await findsInBook(book, 'anna', null, program, { found: soFar => { parts.push(soFar.count) } })
  clearInterval(beat)
  equal(whole!.count, more.length * 12000 + 3)
  deepEqual([parts.length > 0, parts.every(count => count < whole!.count), turns > 3], [true, true, true])
  // Nobody waits any longer, so the search ends with null instead of a partial result.
  equal(await findsInBook(book, 'dunkle', null, program, { waits: () => false }), null)
})
