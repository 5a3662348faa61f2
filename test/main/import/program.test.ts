/*
 * Drives the running program through an import, from the file dropped on a window to the chapters
 * in the tree. The dialog answers a drop with a list of chapters or with a message, and its
 * primary button goes on from there. Windows and texts are awaited before they are read or
 * clicked, because the program works on while the test runs.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { chapter, openBook } from '../../window/desk/volume'
import { inaccessible } from '../../window/page/checkaxe'
import { fixture } from './made'

test('a dropped document is looked at, cut into chapters and taken back in one step', async t => {
  const { program, page } = await openBook(t, [chapter('One.')])
  await page.drop('.workspace', [fixture('office.docx')])
  await program.shown('dialog')
  const dialog = program.page('dialog')
  assert.deepEqual(await dialog.run(() => [...document.querySelectorAll('.coming .named')].map(row => row.textContent)), ['office', 'First chapter', 'Second chapter'])
  assert.deepEqual(await inaccessible(dialog), [])
  // The text in front of the first heading stays out.
  await dialog.click('#im--1')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  const rows = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.tnode')].map(row => row.innerText.split('\n')[0]))
  await page.waitFor(() => document.querySelector('.stack')?.textContent?.includes('A paragraph with'))
  assert.deepEqual(await rows(), ['Chapter 1', 'office', 'First chapter', 'Second chapter'])
  // A single undo has to take back the three new rows together.
  await page.press('Ctrl+Z')
  // Several rows would be joined by commas, so this holds once Chapter 1 stands alone.
  await until('the tree as it was', async () => String(await rows()) === 'Chapter 1')
})

test('an e-book becomes a volume of its own with what it says of itself; a false one is named and leaves none', async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  // The function runs inside the page, so the folder comes in as an argument. The language is set
  // because the message further down is matched in English.
  await program.page('chooser').run(async parent => {
    const { api } = window as any
    await api.settings.set('lang', 'en')
    const { dir } = await api.library.create({ name: 'Winter', author: '', parent })
    await api.books.create(dir, 'Notes', 'binder')
    api.library.pick(dir)
  }, program.data)
  await program.shown('working')
  const [page, dialog] = [program.page('working'), program.page('dialog')]
  await page.waitFor(() => document.querySelector('[data-cat=books]') && document.querySelector('[data-book]'))
  const volumes = () => page.run(() => document.querySelectorAll('[data-book]').length)
  const before = await volumes()

  // A page has no file read that the author did not hand over.
  const own = join(program.data, 'own.txt')
  writeFileSync(own, 'a secret of the author')
  // The path was never dropped on the window, so the read is refused with the code field.
  assert.equal(await page.run(async own => (await (window as any).api.import.read([own])).error.code, own), 'field')

  const broken = join(program.data, 'Broken.docx')
  writeFileSync(broken, 'Once upon a time')
  await page.drop('[data-cat=books] > .cathead', [broken])
  await program.shown('dialog')
  assert.match(await dialog.read('.dlg-text'), /“Broken.docx” could not be opened. Its content does not match/)
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  // The failed file must not leave an empty volume behind.
  assert.equal(await volumes(), before)

  await page.drop('[data-cat=books] > .cathead', [fixture('plain.epub')])
  // The same dialog page showed the message before, so the list is awaited first; the click then
  // meets the import's button.
  await dialog.waitFor(() => document.querySelector('.coming'))
  await program.shown('dialog')
  await dialog.click('.btn.primary')
  await page.waitFor(() => document.querySelector('.stack p[data-block]'))
  await until('the chapters', () => page.run(() => /Second chapter/.test(document.querySelector('.workspace')!.textContent!)))
  // The file is called plain, so the name Small book can't come from the file name.
  assert.match(await page.read('.treecol, .workspace'), /Small book/)
})
