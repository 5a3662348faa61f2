/*
 * Formats a chapter in the whole program with pointer and keys, quits, and reads the chapter's
 * file to see whether the alignment, the faces and the words arrived there. The steps build on
 * each other: a word gets a face and italics, its paragraph is centred, and then more text is
 * typed at the end in another face.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { blockText, type StoredChapter } from '../../../../src/common/editor'
import { chapterFile } from '../../../../src/main/library'
import { chapter, openBook } from '../volume'

test('an author formats by the toolbar alone, and the chapter lies on disk as it was formatted', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('Snow fell.')])
  await page.click('.stack p[data-block]', { count: 2 })
  await page.waitFor(() => document.querySelector<HTMLElement>('.toolbox')!.offsetWidth)
  // The double click selects whichever word lies under the middle of the paragraph, so the word is
  // read here instead of being assumed.
  const word = await page.run(() => getSelection()!.toString())
  await page.click('.toolrow [data-tool=font]')
  const faces = await page.run(() => [...document.querySelectorAll('.floating .fl-label')].map(row => row.textContent))
  assert.deepEqual([faces[0], faces.at(-1)], ['Courier Prime', 'Import a font'])
  if (process.env.PICTURES) await page.picture('/tmp/faces.png')
  await page.click('.floating [data-row=lora]')
  await page.waitFor(() => document.querySelector('.toolrow .fname')!.textContent === 'Lora')
  await page.click('.toolbox [data-tool=italic]')
  await page.click('.toolrow [data-tool=alignCenter]')
  if (process.env.PICTURES) await page.picture('/tmp/formatted.png')
  // The author does not wait for the face to come, which never moves the caret.
  await page.press('Ctrl+End')
  await page.click('.toolrow [data-tool=font]')
  await page.click('.floating [data-row=ebgaramond]')
  // Typed straight after the face is picked; the wait for its name in the toolbar comes only
  // afterwards, and no letter may be lost in between.
  await page.type(' It snowed')
  await page.waitFor(() => document.querySelector('.toolrow .fname')!.textContent === 'EB Garamond')
  await page.type(' on.')
  // The file is read only after the program has ended, when nothing is left to be written.
  await program.quit()
  const { blocks } = JSON.parse(readFileSync(chapterFile(dir, ids[0])!, 'utf8')) as StoredChapter
  assert.equal(blocks[0].align, 'center')
  const { runs } = blocks[0]
  // The italic run is the word formatted first, and the last run is what was typed at the end.
  const first = runs.find(run => run.i)!
  assert.deepEqual([first.f, first.t.slice(0, word.length), runs.at(-1)!.f], ['lora', word, 'ebgaramond'])
  assert.equal(blockText(blocks[0]), 'Snow fell. It snowed on.')
})
