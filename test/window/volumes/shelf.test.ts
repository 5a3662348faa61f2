import assert from 'node:assert/strict'
import { copyFileSync, readdirSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Api } from '../../../src/common/bridge'
import { HOME } from '../../../src/main/place'
import { until, type Hands } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { inaccessible } from '../page/checkaxe'

declare const api: Api

const shelf = (page: Hands) => page.run(() => [...document.querySelectorAll('.cat')]
  .map(cat => [...cat.querySelectorAll('[data-book] .pname')].map(name => name.textContent).join(' ')).join(' | '))
const stands = (page: Hands, wanted: string) => until(`the shelf "${wanted}"`, async () => await shelf(page) === wanted)
const focused = (page: Hands) => page.run(() => document.activeElement!.querySelector('.pname')?.textContent)

test('an author orders, names and bins volumes, and finds the shelf as it was left', async t => {
  const program = await startProgram(t)
  const [working, dialog] = [program.page('working'), program.page('dialog')]
  await program.shown('chooser')
  const dir = await program.page('chooser').run(async parent => {
    await api.settings.set('lang', 'en')
    const made = await api.library.create({ name: 'Salt', author: '', parent }) as { dir: string }
    for (const [title, kind] of [['Salt', 'book'], ['Notes', 'binder']] as const) await api.books.create(made.dir, title, kind)
    api.library.pick(made.dir)
    return made.dir
  }, program.data)
  await program.shown('working')
  await stands(working, 'Manuscript | Notes')

  await working.run(async project => {
    for (const [title, kind] of [['Iron', 'book'], ['Maps', 'binder'], ['Tin', 'book']] as const) await api.books.create(project, title, kind)
    await api.project.set(project, { author: 'Greta Sommer' })
  }, dir)
  await stands(working, 'Salt Iron Tin | Notes Maps')
  assert.deepEqual(await inaccessible(working), [])

  // By keyboard: along the row of its kind, again and again on the same volume, and back.
  await working.run(() => document.querySelector<HTMLElement>('[data-book]')!.focus())
  await working.press('Alt+ArrowRight')
  await stands(working, 'Iron Salt Tin | Notes Maps')
  await working.press('Alt+ArrowRight')
  await stands(working, 'Iron Tin Salt | Notes Maps')
  assert.equal(await working.run(() => document.querySelector('#live')!.textContent), '“Salt”: 3 of 3')
  await working.press('Alt+ArrowRight')
  await working.press('Ctrl+Z')
  await stands(working, 'Iron Salt Tin | Notes Maps')
  assert.equal(await focused(working), 'Salt')

  // By mouse: a line shows the place, and a binder finds none among the books.
  const tile = (title: string) => `[data-book$="${title}"]`
  const side = (title: string, part: number) => working.run((where, share) => {
    const { left, top, width, height } = document.querySelector(where)!.getBoundingClientRect()
    return [left + width * share, top + height / 2] as [number, number]
  }, tile(title), part)
  await working.drag([tile('Iron'), tile('Salt'), await side('Tin', 0.7), await side('Tin', 0.8)], () => working.waitFor(() => document.querySelector('.dropline-v:not([hidden])')))
  await stands(working, 'Salt Tin Iron | Notes Maps')
  await working.drag([tile('Notes'), tile('Tin'), await side('Tin', 0.2)])
  await working.drag([tile('Maps'), tile('Notes'), await side('Notes', 0.2)])
  await stands(working, 'Salt Tin Iron | Maps Notes')

  // Files from the disk: a picture is a cover, and what is no document makes no volume.
  const [picture, old] = ['cover.png', 'old.draft'].map(name => join(program.data, name))
  copyFileSync(join(HOME, 'assets/icon.png'), picture)
  writeFileSync(old, 'x')
  await working.drop(tile('Iron'), [picture])
  await working.waitFor(where => document.querySelector<HTMLImageElement>(`${where} img`)?.naturalWidth, tile('Iron'))
  await working.drop('[data-cat=binders] > .cathead', [old])
  await until('what could come in', async () => (await working.read('#strip')).startsWith('Only .docx'))

  // A title is no folder's name, and a name that cannot be says why.
  await working.click(tile('Tin'), { button: 'right' })
  await working.waitFor(() => document.querySelector('.floating [data-row=rename]'))
  // What changes elsewhere meanwhile does not take the tile away under its menu.
  await working.run(project => api.project.set(project, { author: 'G.' }), dir)
  await working.run(() => new Promise(done => setTimeout(done, 300)))
  await working.click('.floating [data-row=rename]')
  await working.type('Tin?')
  await working.click(tile('Tin'))
  await stands(working, 'Salt Tin? Iron | Maps Notes')
  assert.equal(await working.run(() => document.querySelector<HTMLElement>('[data-view=manuscript]')!.hidden), true)
  await working.press('F2')
  await working.type('x'.repeat(121))
  await working.press('Enter')
  assert.equal(await working.read('#strip'), 'The name is too long.')
  assert.deepEqual(readdirSync(join(dir, 'books')).sort(), ['Iron', 'Maps', 'Notes', 'Salt', 'Tin'])

  // A change heard while a tile is pressed does not take the tile away under the pointer.
  await working.run(where => { (window as any).pressed = document.querySelector(where) }, tile('Tin'))
  await working.drag([tile('Tin')], async () => {
    await working.run(project => api.project.set(project, { author: 'G. Sommer' }), dir)
    await working.run(() => new Promise(done => setTimeout(done, 300)))
    assert.ok(await working.run(() => (window as any).pressed.isConnected))
  })
  await until('the volume pressed', () => working.run(() => !document.querySelector<HTMLElement>('[data-view=manuscript]')!.hidden))
  await working.press('Ctrl+2')
  await working.waitFor(() => !document.querySelector<HTMLElement>('[data-view=books]')!.hidden)
  await stands(working, 'Salt Tin? Iron | Maps Notes')
  await working.run(where => document.querySelector<HTMLElement>(where)!.focus(), tile('Tin'))

  // Into the bin, and the keyboard goes on from the neighbour.
  await working.press('Delete')
  await program.shown('dialog')
  assert.match(await dialog.read('body'), /“Tin\?” goes to the recycle bin with its whole manuscript/)
  await dialog.press('Enter')
  await stands(working, 'Salt Iron | Maps Notes')
  assert.equal(await working.read('#strip'), '“Tin?” is in the recycle bin. Undo does not bring it back.')
  assert.equal(await focused(working), 'Iron')
  await working.click('[data-cat=binders] > .cathead')
  await working.waitFor(() => document.querySelector('[data-cat=binders][data-shut=true]'))

  // Of two volumes opened at once the last one stands on the desk.
  await working.run((one, other) => { for (const where of [one, other]) document.querySelector<HTMLElement>(where)!.click() }, tile('Iron'), tile('Salt'))
  await until('the volume on the desk', () => working.run(() => document.title.startsWith('Salt · Salt') && !document.querySelector<HTMLElement>('[data-view=manuscript]')!.hidden))
  await working.press('Ctrl+2')
  await working.waitFor(() => !document.querySelector<HTMLElement>('[data-view=books]')!.hidden)

  await program.quit()
  const again = await startProgram(t, { data: program.data })
  await again.shown('working')
  await stands(again.page('working'), 'Salt Iron | Maps Notes')
  assert.equal(await again.page('working').run(() => document.querySelector<HTMLElement>('[data-cat=binders] > .grid')!.offsetHeight), 0)

  // A volume whose folder has gone says so, and the shelf it leads back to has it no longer.
  renameSync(join(dir, 'books/Iron'), join(program.data, 'Iron'))
  await again.page('working').click(tile('Iron'))
  await until('what became of it', async () => await again.page('working').read('#strip') === '“Iron” is no longer where it was. Its folder has been moved, renamed or deleted.')
  await again.page('working').press('Ctrl+2')
  await stands(again.page('working'), 'Manuscript | Maps Notes')

  // With its folder away the project is no empty shelf: the library says what is wrong.
  renameSync(dir, `${dir} away`)
  await again.page('working').press('Ctrl+,')
  await again.shown('settings')
  await again.page('settings').press('Escape')
  await again.shown('chooser')
  assert.match(await again.page('chooser').read('.grid .broken'), /Folder not found/)
  // The data folder goes with the first run, so nothing may still be using it.
  await again.stop()
})

test('a binder shows on the shelf what was just written in it', async t => {
  const program = await startProgram(t)
  const working = program.page('working')
  await program.shown('chooser')
  await program.page('chooser').run(async parent => {
    const made = await api.library.create({ name: 'Salt', author: '', parent }) as { dir: string }
    await api.books.create(made.dir, 'Notes', 'binder')
    api.library.pick(made.dir)
  }, program.data)
  await program.shown('working')
  await stands(working, ' | Notes')
  await working.click('[data-book]')
  await working.waitFor(() => document.querySelector('.stack') === document.activeElement)
  await working.type('Snow fell.')
  await working.click('[data-goto="books"]')
  await until('the page on the tile', async () => (await working.read('[data-book]')).includes('Snow fell.'))
})
