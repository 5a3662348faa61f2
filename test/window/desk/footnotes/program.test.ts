/*
 * Runs the whole program once, from typing a command in the text to reading the saved chapter
 * file. Control passes from the page to the source dialog and back, and each change of window or
 * focus is awaited before the next key, since keys sent too early would go to the wrong place. The
 * steps build on one another and cannot be reordered.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readFileSync } from 'node:fs'
import { test } from 'node:test'
import type { StoredChapter } from '../../../../src/common/editor'
import { chapterFile } from '../../../../src/main/library'
import { chapter, openBook } from '../volume'

const pictures = process.env.PICTURES
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

test('an author enters a source while writing, cites it with its page, and finds both again in the file', async t => {
  const { program, page, dir, ids } = await openBook(t, [chapter('It snowed all night.', ...Array(12).fill(SENTENCE.repeat(4)))])
  // Without PICTURES in the environment this does nothing, so the test runs the same with or
  // without pictures.
  const picture = async (name: string) => { if (pictures) { mkdirSync(pictures, { recursive: true }); await program.picture(`${pictures}/${name}.png`) } }
  await page.click('.stack p[data-block]')
  await page.press('End')
  await page.type(' /source')
  await page.waitFor(() => document.querySelector('.floating'))
  await page.press('Enter')
  await page.waitFor(() => document.querySelector('.floating [data-row=new]'))
  await picture('picker-empty')
  await page.click('.floating [data-row=new]')
  await program.shown('dialog')
  const form = program.page('dialog')
  await form.waitFor(() => document.activeElement?.matches('.select'))
  await picture('source-blank')
  const fill = async (name: string, text: string) => { await form.click(`#s-${name}`); await form.type(text) }
  await fill('authors', 'Kranich, Lotte')
  await fill('year', '20')
  // The year "20" is too short and the title is still empty, so the form has to stay open, show
  // both faults and put the focus on the year.
  await form.press('Enter')
  await form.waitFor(() => document.activeElement?.id === 's-year')
  assert.deepEqual(await form.run(() => [...document.querySelectorAll<HTMLElement>('.fault:not([hidden])')].map(line => line.textContent).filter(Boolean)), [
    'Four digits, with a letter where needed: 2020 or 2020a.', 'This is missing.',
  ])
  await picture('source-faults')
  // No click comes first: the focus is already in the year, where "19" completes "20" to "2019".
  await form.type('19')
  await fill('title', 'Das Eis')
  assert.equal(await form.read('#s-key'), 'Kranich 2019')
  assert.equal(await form.read('.reading'), 'Kranich, Lotte: Das Eis, 2019.')
  await form.press('Enter')
  await program.gone('dialog')
  await page.waitFor(() => document.querySelector('.floating .fl-field'))
  await page.type('42')
  await picture('page-field')
  await page.press('Enter')
  await page.waitFor(() => document.querySelector('.footline')?.textContent === 'Lotte Kranich: Das Eis, 2019, S. 42.')
  // The author writes on behind the figure.
  await page.type(' Then it stoped.')
  // Undo has to take back just the misspelt word, so that "Then it " stays and the right word
  // follows.
  await page.press('Ctrl+z')
  await page.type('stopped.')
  await picture('cited')
  // Open floating boxes are collected too, so a single entry also shows that none is left. The
  // typed "/source" must be gone from the text.
  assert.deepEqual(await page.run(() => [...document.querySelectorAll<HTMLElement>('.floating, .stack p[data-block="0"]')].map(line => line.textContent!.trim())), ['It snowed all night.\uFFFC Then it stopped.'])
  // The file is read after the program has quit, when nothing can write to it any more.
  await program.quit()
  const { footnotes } = JSON.parse(readFileSync(chapterFile(dir, ids[0])!, 'utf8')) as StoredChapter
  assert.equal(footnotes?.length, 1)
  assert.equal(footnotes![0].cite?.page, '42')
})
