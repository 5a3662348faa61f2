/*
 * Runs the whole program on a book and uses notes as an author would, by mouse and keys. One test
 * quits with a note half written, reads the chapter's file and starts again on the same data; the
 * other returns from a note to the text and types on.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import type { StoredChapter } from '../../../../src/common/editor'
import { startProgram } from '../../../kit/program'
import { chapterFile } from '../../../../src/main/library'
import { chapter, openBook } from '../volume'

test('an author ties a note to a word, closes the window while writing, and finds all of it again', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('Snow fell on the roofs.'), chapter('A second chapter.')])
  await page.click('.stack p[data-block]', { count: 2 })
  // The word is read from the selection that the double press made, and later compared with the
  // tied run in the file and on the screen.
  const word = await page.run(() => getSelection()!.toString())
  const { x, y } = await page.run(() => {
    const { right, top } = document.querySelector('.stack > .sheet')!.getBoundingClientRect()
    return { x: right + 30, y: top + 60 }
  })
  // The desk's own menu makes a note at the very point.
  await page.click([x, y], { button: 'right' })
  if (process.env.PICTURES) await page.picture('/tmp/cards/menu.png')
  await page.click('.floating [data-row=":note"]')
  await page.waitFor(() => document.activeElement?.matches('.notefield'))
  await page.type('Colder')
  if (process.env.PICTURES) await page.picture('/tmp/cards/program.png')
  // No Enter comes before this, so quitting itself has to store what stands in the open field.
  await program.quit()
  const { blocks, notes } = JSON.parse(readFileSync(chapterFile(dir, ids[0])!, 'utf8')) as StoredChapter
  assert.deepEqual([notes.map(({ text }) => text), blocks[0].runs.find(run => run.n)?.t], [['Colder'], word])

  const again = await startProgram(t, { data: program.data })
  await again.shown('working')
  const there = again.page('working')
  await there.waitFor(() => document.querySelector('.note'))
  assert.deepEqual(await there.run(() => [document.querySelector('.notetext')!.textContent, document.querySelector('.stack .tie')!.textContent]), ['Colder', word])
})

test('who comes back from a note to the text writes on behind its passage', async t => {
  const { page } = await openBook(t, [chapter('Snow fell.')])
  await page.click('.stack p[data-block]', { count: 2 })
  await page.click('.toolrow [data-tool=newNote]')
  await page.click('.floating [data-row=newNote]')
  await page.waitFor(() => document.activeElement?.matches('.notefield'))
  await page.type('deep?')
  await page.press('Enter')
  await page.press('Escape')
  const said = () => page.run(() => document.querySelector('.stack p[data-block]')!.textContent!)
  const was = await said()
  await page.type('X')
  // Without the 'X' the line must be what it was. Had the passage still been selected, the letter
  // would have replaced the word.
  assert.equal((await said()).replace('X', ''), was)
})
