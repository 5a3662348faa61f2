/*
 * Runs the whole program on a data folder of its own and works the library as an author would, by
 * keyboard, mouse and the system's file choice. The first test is one long story: each part starts
 * from the names, folders and keyboard focus that the part before it left, up to a second start on
 * the same data. The second asks how two projects of the same name are told apart. What the page
 * shows is checked against what lies on the disk.
 */
import assert from 'node:assert/strict'
import { copyFileSync, cpSync, existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Api } from '../../../src/common/bridge'
import { HOME } from '../../../src/main/place'
import { until, type Hands } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { inaccessible } from '../page/checkaxe'

declare const api: Api

const record = (dir: string) => JSON.parse(readFileSync(join(dir, 'project.json'), 'utf8'))
const names = (chooser: Hands) => chooser.run(() => [...document.querySelectorAll('.grid [data-dir] .pname')].map(name => name.textContent))
const rows = (page: Hands) => page.waitFor(() => [...document.querySelectorAll('.floating .fl-entry')].map(row => (row as HTMLElement).dataset.row))
/**
 * Tiles are found by folder, since the name on them changes along the way.
 */
const tile = (dir: string) => `[data-dir="${dir}"]`

test('an author keeps a library in order and finds it again after a restart', async t => {
  const program = await startProgram(t)
  const [chooser, dialog] = [program.page('chooser'), program.page('dialog')]
  const place = join(program.data, 'Books')
  mkdirSync(place)
  const [iron, salt, tin] = ['Iron', 'Salt', 'Tin'].map(name => join(place, name))
  await chooser.waitFor(() => document.querySelector('.empty:not([hidden])'))
  // The language is set because texts of the page are compared in English further down. The
  // renaming comes last, so once "Tin soldiers" shows, the three projects have been made.
  await chooser.run(async parent => {
    for (const name of ['Iron', 'Salt', 'Tin']) await api.library.create({ name, author: '', parent })
    await api.settings.set('lang', 'en')
    await api.library.rename(`${parent}/Tin`, 'Tin soldiers')
  }, place)
  await until('the tiles', async () => (await names(chooser)).includes('Tin soldiers'))
  assert.equal(await chooser.run(() => document.querySelector<HTMLElement>('.empty')!.hidden), true)

  // A name, by keyboard. The folder keeps its own, and the keyboard stays on the tile.
  await chooser.run(where => document.querySelector<HTMLElement>(where)!.focus(), tile(salt))
  await chooser.press('F2')
  await chooser.type('Salt: a novel')
  await chooser.press('Enter')
  await until('the new name', async () => (await names(chooser)).includes('Salt: a novel'))
  // The record is read from the old path, which proves that the folder was not renamed along with
  // the project.
  assert.equal(record(salt).name, 'Salt: a novel')
  assert.equal(await chooser.run(() => (document.activeElement as HTMLElement).dataset.dir), salt)

  // A cover, by mouse.
  const picture = join(place, 'cover.png')
  copyFileSync(join(HOME, 'assets/icon.png'), picture)
  await chooser.click(tile(salt), { button: 'right' })
  assert.deepEqual(await rows(chooser), ['open', 'rename', 'cover', 'remove'])
  await chooser.click('.floating [data-row=cover]')
  await program.pick(picture)
  // An image that has not loaded has a width of 0, so this waits for the picture itself and not
  // just for its element.
  await chooser.waitFor(where => document.querySelector<HTMLImageElement>(`${where} img`)?.naturalWidth, tile(salt))
  await chooser.click(tile(salt), { button: 'right' })
  await chooser.click('.floating [data-row=clearCover]')
  await chooser.waitFor(where => !document.querySelector(`${where} img`), tile(salt))

  // A folder moved away leaves a broken tile, which leads to it again.
  const moved = join(place, 'Moved')
  renameSync(iron, moved)
  // The program is told nothing of the folder that went: the broken tile has to show after a
  // change to another project. This also gives Tin its first name back.
  await chooser.run(dir => api.library.rename(dir, 'Tin'), tin)
  await chooser.waitFor(where => document.querySelector(`${where}.broken`), tile(iron))
  assert.match(await chooser.read(tile(iron)), /Iron\s+Folder not found/)
  assert.deepEqual(await inaccessible(chooser), [])
  await chooser.click(tile(iron))
  await chooser.press('Shift+F10')
  assert.deepEqual(await rows(chooser), ['find', 'remove'])
  // Enter takes the first row, which is "find". The folder picked first only holds projects and is
  // none itself, so the tile stays broken, and the same keys have to work on it a second time.
  await chooser.press('Enter')
  await program.pick(place)
  await chooser.waitFor(() => document.querySelector('#strip')?.textContent === 'There is no Calvenor Writing project here.')
  await chooser.press('Shift+F10')
  await chooser.press('Enter')
  await program.pick(moved)
  await chooser.waitFor(where => document.querySelector(`${where}:not(.broken)`), tile(moved))

  // Out of the library and in again; then into the recycle bin.
  await chooser.run(where => document.querySelector<HTMLElement>(where)!.focus(), tile(moved))
  await chooser.press('Delete')
  await program.shown('dialog')
  // The key must not be pressed before the dialog has put the keyboard on its button.
  await dialog.waitFor(() => document.activeElement!.matches('.btn'))
  await dialog.press('Enter')
  await program.gone('dialog')
  await chooser.waitFor(where => !document.querySelector(where), tile(moved))
  // Confirmed as it stands, the dialog takes the project out of the library and leaves its folder
  // on the disk.
  assert.ok(existsSync(moved))
  assert.ok(await chooser.run(() => (document.activeElement as HTMLElement).dataset.dir), 'the keyboard goes on from a tile')
  await chooser.click('.view-actions [data-do=add]')
  // The slash at the end must not make another path of it: the tile is looked for under the folder
  // without one.
  await program.pick(`${moved}/`)
  await chooser.waitFor(where => document.querySelector(`${where}.found`), tile(moved))
  await chooser.press('Tab')
  await chooser.run(where => document.querySelector<HTMLElement>(where)!.focus(), tile(tin))
  await chooser.press('Delete')
  await program.shown('dialog')
  await dialog.waitFor(() => document.activeElement!.matches('.btn'))
  // This goes back one control from the button, switches it with the space bar, returns and
  // confirms. That one switch makes the difference from the removal above: now the folder goes
  // too.
  for (const key of ['Shift+Tab', ' ', 'Tab', 'Enter']) await dialog.press(key)
  await program.gone('dialog')
  await chooser.waitFor(where => !document.querySelector(where), tile(tin))
  assert.ok(!existsSync(tin))

  // One opens, and the other waits in the library.
  await chooser.click(tile(salt))
  const opened = (page: Hands) => until('the open project', async () => await page.read('[data-view=books] h1') === 'Salt: a novel')
  await opened(program.page('working'))
  await program.quit()
  const again = await startProgram(t, { data: program.data })
  await again.shown('working')
  await opened(again.page('working'))
  const shelf = again.page('chooser')
  // The project in the folder "Moved" is still called Iron, as only its folder was renamed.
  await until('both projects', async () => String((await names(shelf)).sort()) === 'Iron,Salt: a novel')
  // What became of a folder while the author wrote shows as soon as the library comes forward.
  renameSync(moved, iron)
  await again.page('working').press('Ctrl+1')
  await again.shown('chooser')
  await shelf.waitFor(where => document.querySelector(`${where}.broken`), tile(moved))
  // The data folder goes with the first run, so nothing may still be using it.
  await again.stop()
})

test('a backup taken into the library is told from its book by its folder', async t => {
  const program = await startProgram(t)
  const chooser = program.page('chooser')
  const [book, backup] = [join(program.data, 'Books/Snow'), join(program.data, 'Backups/Snow/2026-11-30 09-15')]
  await program.shown('chooser')
  await chooser.run(async parent => {
    for (const name of ['Snow', 'Ice']) await api.library.create({ name, author: '', parent })
  }, join(program.data, 'Books'))
  // The copy brings its project.json along, so both projects bear the name Snow.
  cpSync(book, backup, { recursive: true })
  await chooser.run(dir => api.library.add(dir), backup)
  // Ice gets a name that differs from its folder but that no other project has. It shows that such
  // a difference alone does not put the folder on a tile.
  await chooser.run(dir => api.library.rename(dir, 'Thaw'), join(program.data, 'Books/Ice'))
  // Maps the last part of each tile's folder to the first piece of the line below its name, the
  // piece before the first " · ".
  const metas = () => chooser.run(() => Object.fromEntries([...document.querySelectorAll<HTMLElement>('.grid [data-dir]')].map(tile => [tile.dataset.dir!.split('/').at(-1), tile.querySelector('.pmeta')!.textContent!.split(' · ')[0]])))
  await until('three tiles', async () => Object.keys(await metas()).length === 3)
  const { Ice, ...namesakes } = await metas()
  assert.deepEqual(namesakes, { Snow: 'Snow', '2026-11-30 09-15': '2026-11-30 09-15' })
  assert.notEqual(Ice, 'Ice')
})
