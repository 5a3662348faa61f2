/*
 * Starts the whole program once for each of two languages and walks one source through its life in
 * the settings: entered, completed, found by search and removed. A project with a book that
 * already cites another source is built first through the page's own `api`. After that, typing,
 * clicks and key presses drive the settings and dialog pages, while the strip's text and the
 * sources file on disk show the outcome. The steps form one chain, since later ones rely on the
 * rows, focus and file contents that earlier ones leave behind.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { startProgram } from '../../kit/program'

/**
 * Pictures are taken only when this variable names a folder; without it both picture steps are
 * skipped.
 */
const pictures = process.env.PICTURES

for (const [lang, said] of [['en', { title: 'Add a source', lacks: 'Incomplete: Year', saved: '“Holm” saved.', broke: 'The sources file could not be written. Nothing was changed.', used: 'This source is still cited once. Remove the citation first.', gone: '“Holm 2021” removed.' }], ['de', {
  title: 'Quelle hinzufügen', lacks: 'Unvollständig: Jahr', saved: '„Holm“ gespeichert.', broke: 'Die Datei mit den Quellen ließ sich nicht schreiben. Es wurde nichts geändert.', used: 'Diese Quelle wird noch einmal zitiert. Erst den Beleg entfernen.', gone: '„Holm 2021“ entfernt.',
}]] as const) test(`sources are entered, changed, found and removed in the settings (${lang})`, async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  const dir = await program.page('chooser').run(async (parent, lang) => {
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Winter', author: 'A', parent })
    const book = await api.books.create(dir, 'Snow', 'book')
    await api.sources.save(dir, { id: 'kranich', kind: 'book', authors: ['Kranich, Lotte', 'Öhler, Jan'], year: '2019', title: 'Das Eis', publisher: 'Beck', place: 'München' })
    // The footnote `one`, tied to the run that carries `o: 'one'`, cites `kranich`. This single
    // citation is what later makes the removal of that source fail with `said.used`.
    const { id } = await api.manuscript.create(book.dir, {
      blocks: [{ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: 'one' }] }], notes: [], textures: [], footnotes: [{ id: 'one', cite: { source: 'kranich' } }],
    })
    const read = await api.manuscript.read(book.dir)
    await api.manuscript.write(book.dir, [{ type: 'chapter', id, title: 'One' }], id, [], { tree: read.tree, mtime: read.mtime })
    await api.settings.set('lang', lang)
    // The settings then open straight at the project's sources, so the test can wait for a
    // `.reference` without choosing a category.
    await api.settings.set('settingsPlace', { zone: 'project', cat: 'sources', scroll: 0 })
    api.library.pick(dir)
    return dir as string
  }, join(program.data, 'books'), lang)
  await program.shown('working')
  await program.page('working').click('#gear')
  await program.shown('settings')
  const settings = program.page('settings')
  const form = program.page('dialog')
  // Waits until the strip is both visible and holds exactly this text, so a hidden strip with an
  // old message does not count.
  const strip = (text: string) => settings.waitFor(wanted => {
    const strip = document.getElementById('strip')!
    return !strip.hidden && strip.textContent === wanted
  }, text)
  const rows = () => settings.run(() => [...document.querySelectorAll('.reference')].map(line => line.textContent))
  await settings.waitFor(() => document.querySelector('.reference'))

  // A file that cannot be written throws nothing away that was typed.
  const file = join(dir, 'sources.json')
  // The bytes are kept for putting back later. A lone `{` is not valid JSON, and with it in place
  // the save must end in `said.broke`.
  const kept = readFileSync(file)
  writeFileSync(file, '{')
  await settings.click('.bar .primary')
  await program.shown('dialog')
  await form.waitFor(() => document.activeElement?.matches('.select'))
  await form.click('#s-authors')
  await form.type('Holm, Pia')
  await form.click('#s-title')
  await form.type('Zählung')
  // The year stays empty on purpose: the saved row then reads `o. J.` and the hint below it names
  // the year as lacking.
  await form.press('Enter')
  await strip(said.broke)
  // After the failed save the dialog must still be there with the typed title and the focus,
  // because the second attempt sends the same entries without typing them again.
  await form.waitFor(() => document.querySelector<HTMLInputElement>('#s-title')?.value === 'Zählung' && document.hasFocus())
  assert.equal(await form.read('.dlg-title'), said.title)
  if (pictures) { mkdirSync(pictures, { recursive: true }); await program.picture(`${pictures}/source-${lang}.png`) }
  writeFileSync(file, kept)
  await form.click('#s-title')
  await form.press('Enter')
  await strip(said.saved)
  // Focus has to land on an element with `data-source`, since the next Enter goes to whatever has
  // the focus and is meant to open the new source again.
  assert.equal(await settings.run(() => (document.activeElement as HTMLElement).dataset.source !== undefined), true)
  // Holm comes before Kranich although it was added later. The expected rows are the same in both
  // runs, so the wording of a reference does not follow the language of the settings.
  assert.deepEqual(await rows(), ['Holm, Pia: Zählung, o. J.', 'Kranich, Lotte und Öhler, Jan: Das Eis, München: Beck 2019.'])
  assert.equal(await settings.read('.reference + .hint'), said.lacks)
  if (pictures) await program.picture(`${pictures}/sources-${lang}.png`)

  await settings.press('Enter')
  await program.shown('dialog')
  await form.waitFor(() => document.activeElement?.matches('.select'))
  await form.click('#s-year')
  await form.type('2021')
  await form.press('Enter')
  await settings.waitFor(() => document.querySelector('.reference')?.textContent?.endsWith('2021.'))

  await settings.click('.bar .search input')
  // The lower-case letters find `Öhler`, the second author of the Kranich source, and leave out
  // Holm. With one row left, the bin that is clicked belongs to the cited source.
  await settings.type('öhl')
  await settings.waitFor(() => document.querySelectorAll('.reference').length === 1)
  await settings.click('.bin')
  await strip(said.used)
  // One Backspace for each of the three letters of `öhl` empties the search. Both rows return with
  // Holm first, so the next bin clicked is Holm's, which nothing cites.
  for (let letters = 0; letters < 3; letters++) { await settings.click('.bar .search input'); await settings.press('Backspace') }
  await settings.waitFor(() => document.querySelectorAll('.reference').length === 2)
  await settings.click('.bin')
  await strip(said.gone)
  assert.deepEqual(await rows(), ['Kranich, Lotte und Öhler, Jan: Das Eis, München: Beck 2019.'])
  // The row may vanish from the page alone, so the file itself is read too: it must still exist
  // and no longer mention Holm.
  assert.ok(existsSync(file) && !readFileSync(file, 'utf8').includes('Holm'))
})
