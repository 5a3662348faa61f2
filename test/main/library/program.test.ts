/*
 * Starts the whole program on a data folder of its own and drives it through the api object in its
 * chooser page. The first test takes one project through covers, undo and redo, the bin and a
 * backup, then opens that backup as a project. The second gives a project a large photograph as
 * its cover and starts the program twice on the same data, so that what the first run kept can be
 * told from what the second would draw anew.
 */
import assert from 'node:assert/strict'
import { readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { startProgram } from '../../kit/program'
import { docOf } from './room'

const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

test('the running program covers, bins, takes back and backs up an author\'s work', async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  const chooser = program.page('chooser')
  // At the end of its start it says that no project is open.
  await program.page('working').waitFor(() => !document.body.classList.contains('starting'))
  const picture = join(program.data, 'dot.png')
  writeFileSync(picture, Buffer.from(DOT, 'base64'))

  // The function works on the page's own window, so what it needs from the test is handed over as
  // arguments behind it, and its findings come back as one plain object.
  const made = await chooser.run(async (root, picture, doc) => {
    const { api } = window as any
    // A picture that fails to load resolves to false instead of rejecting, so it shows up in the
    // comparison below and not as an error from the page.
    const loads = (address: string) => new Promise(done => {
      const image = new Image()
      image.onload = () => done(true)
      image.onerror = () => done(false)
      image.src = address
    })
    const { dir } = await api.library.create({ name: 'Winter & Co', author: '', parent: `${root}/work` })
    const book = (await api.books.create(dir, 'Snow #1')).dir
    const { id } = await api.manuscript.create(book, doc)
    await api.manuscript.write(book, [{ type: 'chapter', id, title: 'Eins' }], id, null, null)
    await api.books.cover(book, picture)
    // Only the volume was given a cover, yet the project's entry in the library has to show one
    // that loads.
    const covered = await loads((await api.library.list())[0].cover)
    await api.steps.undo()
    // The step taken back is the cover, the last one made, and it leaves null. The redo then has
    // to bring back an address that loads, not merely some text.
    const bare = (await api.books.list(dir))[0].cover
    await api.steps.redo()
    const again = await loads((await api.books.list(dir))[0].cover)

    const second = (await api.books.create(dir, 'Zwei')).dir
    const binned = await api.books.trash(second)
    await api.settings.set('lastPlace', { project: dir, book })
    // This folder holds the projects themselves and is refused as a place for backups, which is
    // the false expected for inside. The folder set next lies beside it and is used.
    const inside = await api.settings.set('backupDir', `${root}/work`)
    await api.settings.set('backupDir', `${root}/safe`)
    await api.backup.now()
    return { dir, covered, bare, again, binned: binned.trashed, titles: (await api.books.list(dir)).map((volume: any) => volume.title), inside }
  }, program.data, picture, docOf('Alles noch da'))
  assert.deepEqual(made, { dir: join(program.data, 'work/Winter & Co'), covered: true, bare: null, again: true, binned: true, titles: ['Snow #1'], inside: false })

  const home = join(program.data, 'safe/Winter & Co')
  const [backup] = readdirSync(home)
  // The backup is added to the library like any other project. Reading its tree and the three
  // words of its chapter shows that it can be opened and worked in by itself.
  const opened = await chooser.run(async dir => {
    const { api } = window as any
    await api.library.add(dir)
    const [volume] = await api.books.list(dir)
    const { tree } = await api.manuscript.read(volume.dir)
    return [tree[0].title, (await api.manuscript.chapter(volume.dir, tree[0].id)).words]
  }, join(home, backup))
  assert.deepEqual(opened, ['Eins', 3])
})

test('a photograph as a cover is drawn from a small copy, which the next run finds ready', async t => {
  const program = await startProgram(t)
  await program.shown('chooser')
  const chooser = program.page('chooser')
  const photo = join(program.data, 'photo.jpg')
  writeFileSync(photo, Buffer.from(await chooser.run(async () => {
    const canvas = new OffscreenCanvas(2400, 1600)
    // Nothing is drawn on the canvas. Only its measures matter to this test.
    canvas.getContext('2d')
    const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())
    return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
  }), 'base64'))
  await chooser.run(async (parent, photo) => {
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Reise', author: '', parent })
    await api.project.cover(dir, photo)
  }, program.data, photo)
  // Gives undefined while the grid has no picture and 0 while the picture is still loading, so the
  // wait ends only with one that is really drawn.
  const drawn = () => document.querySelector<HTMLImageElement>('.grid img')?.naturalWidth
  // Half of the photograph's 2400 pixels, so the page does not show the file itself.
  assert.equal(await chooser.waitFor(drawn), 1200)
  // The copy that is kept gets another size, by which the next run shows where it looked.
  await chooser.waitFor(async () => {
    const copies = await caches.open('covers')
    const [copy] = await copies.keys()
    const other = new OffscreenCanvas(60, 40)
    other.getContext('2d')
    // Put under the same key, the 60 by 40 picture replaces the kept copy. While nothing is kept
    // yet, copy is undefined and the wait goes on.
    if (copy) await copies.put(copy, new Response(await other.convertToBlob()))
    return copy
  })

  await program.quit()
  // The second run gets the first one's data folder. With a fresh one it would find neither the
  // project nor the copy.
  const again = await startProgram(t, { data: program.data })
  await again.shown('chooser')
  // A width of 60 can only come from the exchanged copy. A copy drawn anew from the photograph
  // would be 1200 wide.
  assert.equal(await again.page('chooser').waitFor(drawn), 60)
})
