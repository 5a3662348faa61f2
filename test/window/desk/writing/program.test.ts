/*
 * Drives the whole program through one short piece of writing, with automatic quotes, dashes and
 * list marks, a deleted word and two undos, then compares both the sheet and the saved chapter
 * with the same expected lines.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { blockText, type StoredChapter } from '../../../../src/common/editor'
import { chapterFile } from '../../../../src/main/library'
import { chapter, openBook } from '../volume'

test('an author writes a page, takes a word back, and the chapter lies on disk as it stands on the sheet', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('')])
  await page.click('.stack p[data-block]')
  await page.type('"Es schneite," sagte sie -- "die ganze Nacht."')
  await page.press('Enter')
  await page.type('- A lake')
  await page.press('Enter')
  await page.type('a brdige ')
  await page.press('Ctrl+Backspace')
  await page.type('bridge')
  await page.press('Enter')
  await page.press('Enter')
  await page.type('The end. No.')
  // Two steps back must leave exactly “The end.”, because “ Now.” is typed straight behind it.
  await page.press('Ctrl+Z')
  await page.press('Ctrl+Z')
  await page.type(' Now.')
  // A list mark lies in `data-mark` and not in the text, hence the bullet is put in front here and
  // dropped for the file.
  const lines = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].map(line => `${line.dataset.mark ?? ''}${line.textContent}`))
  const expected = ['„Es schneite,“ sagte sie — „die ganze Nacht.“', '•A lake', '•a bridge', 'The end. Now.']
  assert.deepEqual(await lines(), expected)
  // The window closes at once: nothing typed is lost.
  await program.quit()
  const { blocks } = JSON.parse(readFileSync(chapterFile(dir, ids[0])!, 'utf8')) as StoredChapter
  assert.deepEqual(blocks.map(blockText), expected.map(line => line.replace('•', '')))
})
