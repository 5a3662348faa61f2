/*
 * Tests covers, which lie beside the record of a volume or project, and the pictures in a volume's
 * `images` folder. Setting a cover copies a file in, sends the one it replaces to the bin and
 * leaves a step that `steps.undo` can take back. Each test gets a fresh room and an emptied list
 * of steps, since that list is shared. The later tests interrupt these moves with other writes, a
 * volume in the bin and failures at different points.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import { addImage, clearCover, createBook, listBooks, listProjects, putImage, setBook, setCover, trashBook } from '../../../src/main/library'
import { steps, load } from '../../../src/main/settings'
import { codeOf, fine, json, openRoom, volume } from './room'

let room: ReturnType<typeof openRoom>
let project: string
let book: string

/**
 * A signature and a padded mark are enough to pass as a picture, and different marks give
 * different bytes to compare.
 */
const png = (mark: string) => Buffer.concat([Buffer.from('\x89PNG\r\n\x1A\n', 'latin1'), Buffer.from(mark.padEnd(8))])
const jpg = (mark: string) => Buffer.concat([Buffer.from('\xFF\xD8\xFF\xE0', 'latin1'), Buffer.from(mark.padEnd(8))])
const file = (name: string, bytes: Buffer) => {
  writeFileSync(join(room.root, name), bytes)
  return join(room.root, name)
}

beforeEach(() => {
  room = openRoom()
  load(join(room.root, 'data'))
  ;({ project, book } = volume(room.root))
  steps.clear()
})

test('a cover is told by its content, replaced through the bin and taken back', async () => {
  const first = png('eins')
  // The file is called `.jpg` but holds PNG bytes, and the content decides the stored name.
  assert.deepEqual(fine(await setCover(book, file('falsch.jpg', first))), { dir: book, cover: 'cover.png' })
  const address = listBooks(project)[0].cover
  assert.ok(address?.startsWith(`/~file/${encodeURIComponent(join(book, 'cover.png'))}?`))
  assert.equal(listProjects()[0].cover, address, 'a project shows its first book\'s')

  fine(await setCover(book, file('b.png', png('zwei'))))
  assert.deepEqual(room.binned(), ['cover.png'])
  await steps.undo()
  assert.deepEqual(readFileSync(join(book, 'cover.png')), first)

  fine(await setCover(book, file('c.jpg', jpg('drei'))))
  // The project has no cover of its own. Clearing it must not leave a step, because the next undo
  // has to bring back the volume's PNG.
  await clearCover(project)
  assert.deepEqual([json(book, 'book.json').cover, existsSync(join(book, 'cover.png'))], ['cover.jpg', false])
  await steps.undo()
  assert.deepEqual([json(book, 'book.json').cover, readFileSync(join(book, 'cover.png'))], ['cover.png', first])
})

test('what is written while the bin is at work stays written', async () => {
  fine(await setCover(book, file('a.png', png('eins'))))
  // Not awaited: one turn of the event loop lets the change get as far as the bin, and then the
  // title is written. A record read before the wait and written back after it would lose that
  // title.
  const setting = setCover(book, file('b.png', png('zwei')))
  await new Promise(done => setImmediate(done))
  fine(setBook(book, { title: 'Dazwischen' }))
  fine(await setting)
  assert.equal(json(book, 'book.json').title, 'Dazwischen')

  // The way back waits for the bin as well.
  steps.clear()
  fine(await setCover(book, file('c.png', png('drei'))))
  const undoing = steps.undo()
  await new Promise(done => setImmediate(done))
  fine(setBook(book, { title: 'Und wieder' }))
  // An undo that could not be done would answer false.
  assert.notEqual(await undoing, false)
  assert.deepEqual([json(book, 'book.json').title, readFileSync(join(book, 'cover.png'))], ['Und wieder', png('zwei')])
})

test('a cover whose volume is in the bin makes way for the steps beneath', async () => {
  const gone = fine(createBook(project, 'Zwei')).dir
  fine(setBook(book, { title: 'Neu' }))
  fine(await setCover(gone, file('a.png', png('eins'))))
  fine(await trashBook(gone))
  // The title was changed before the cover was set. Two undos have to get down to it, although the
  // folder the cover's step belongs to is gone.
  await steps.undo()
  await steps.undo()
  assert.equal(json(book, 'book.json').title, 'Band eins')
})

test('a refused cover leaves everything as it was', async () => {
  fine(await setCover(project, file('a.png', png('eins'))))
  const before = readdirSync(project)
  // `jpg('')` has 12 bytes, 4 of signature and 8 of padding. Cut to 11 it is no longer accepted as
  // a picture, while a path that leads nowhere fails only at copying.
  const cases: [source: unknown, code: string][] = [
    [file('a.gif', Buffer.from('GIF89a and more bytes')), 'noImage'],
    [file('kurz.jpg', jpg('').subarray(0, 11)), 'noImage'],
    [join(room.root, 'fehlt.png'), 'copy'],
    [null, 'noImage'],
  ]
  for (const [source, code] of cases) assert.equal(codeOf(await setCover(project, source)), code)
  room.refuseBin(true)
  // The old cover must go to the bin before a new one can take its place, so a refusing bin stops
  // the change.
  assert.equal(codeOf(await setCover(project, file('b.png', png('zwei')))), 'trash')
  assert.equal(codeOf(await setCover(join(room.root, 'work'), file('b.png', png('zwei')))), 'unknown')
  assert.deepEqual(readdirSync(project), before)
  room.refuseBin(false)
  // In the way of the record's temporary file: the picture is in place by then.
  const inTheWay = join(project, `project.json.${process.pid}.tmp`)
  mkdirSync(inTheWay)
  // Tried with the same ending and with another one: in the first case the new file takes the old
  // cover's name, in the second it lies beside it. Both must be undone when the record cannot be
  // written.
  for (const picture of [file('b.png', png('zwei')), file('c.jpg', jpg('drei'))]) assert.equal(codeOf(await setCover(project, picture)), 'write')
  // A picture of the author's own that lies where the cover's copy would.
  const own = join(project, 'cover.webp')
  const webp = Buffer.from('RIFF0000WEBPauthor')
  writeFileSync(own, webp)
  // Source and target are the same file here, so clearing up after the failed record must not
  // delete it.
  assert.equal(codeOf(await setCover(project, own)), 'write')
  assert.deepEqual(readFileSync(own), webp)
  rmSync(own)
  rmdirSync(inTheWay)
  assert.deepEqual(readdirSync(project), before)
  assert.deepEqual(readFileSync(join(project, 'cover.png')), png('eins'))
})

test('a picture lies in its volume once, named by its content', () => {
  const { name } = fine(addImage(book, file('a.png', png('eins'))))
  // The name is 16 hex digits made from the content, with the ending that fits it. The same bytes
  // handed over directly below get the same name and add no second file.
  assert.match(name, /^[0-9a-f]{16}\.png$/)
  assert.deepEqual(putImage(book, png('eins')), { name })
  assert.deepEqual(readdirSync(join(book, 'images')), [name])
  assert.equal(codeOf(putImage(book, Buffer.from('no picture at all'))), 'noImage')
  // The record keeps the bare name; the list turns it into an address inside `images`.
  fine(setBook(book, { texture: name }))
  assert.equal(listBooks(project)[0].texture, `/~file/${encodeURIComponent(join(book, 'images', name))}`)
})
