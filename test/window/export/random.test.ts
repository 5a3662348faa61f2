/*
 * Compares four chance books, one after another, on the same desk and hidden page.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { chanceBook, openBoth, strayed } from './chance'

test('a book of any format and typesetting is printed as it stands on the desk and as its sheets were counted, each word once and none cut off', async () => {
  const both = await openBoth()
  // A failure names its seed; SEED set to 4711 runs books 4711 to 4714.
  const seed = Number(process.env.SEED) || Date.now() % 100_000
  try {
    for (let book = seed; book < seed + 4; book++) assert.deepEqual(await strayed(both, `Book ${book}`, chanceBook(book, 8)), [], `seed ${book}`)
    assert.deepEqual(both.desk.lines, [])
  } finally {
    await both.close()
  }
})
