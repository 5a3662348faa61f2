/*
 * Lays out project folders with pipes, links, oversized names, extreme nesting, masses of stray
 * versions and false pictures, and checks that the library stays quick and keeps within the
 * project. Each test makes a proper volume first and then damages it on disk, behind the library's
 * back. Where a wrong way would only be slow and not fail, the time used is checked as well.
 */
import assert from 'node:assert/strict'
import { execFileSync, spawn } from 'node:child_process'
import { mkdirSync, readdirSync, renameSync, rmSync, statfsSync, symlinkSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { mock, test } from 'node:test'
import { coverOf, picturesOf } from '../../../src/main/export/pictures'
import { createChapter, imageFile, listBooks, listProjects, readChapter, readTree, seconds, setBook, writeChapter } from '../../../src/main/library'
import { snap } from '../../../src/main/library/backup'
import { codeOf, docOf, fine, openRoom, volume } from './room'

// Project folders as a stranger may send them.

mock.method(console, 'warn', () => {})
/**
 * The eight bytes that open a PNG and four dots. It is no drawable picture, but enough for code
 * that goes by the first bytes.
 */
const PNG = Buffer.from('\x89PNG\r\n\x1A\n....', 'latin1')

test('a pipe in place of a file is passed over', { skip: process.platform === 'win32' }, t => {
  const { root } = openRoom()
  const { project, book } = volume(root)
  const { id } = fine(createChapter(book, docOf('Damals')))
  const pipes = [join(project, 'project.json'), join(book, 'manuscript', `${id}.json`)]
  // Opening a pipe for reading waits until someone opens it for writing, so a plain read of one of
  // these would hold up the whole process.
  for (const pipe of pipes) {
    rmSync(pipe)
    execFileSync('mkfifo', [pipe])
    // Whoever reads it all the same does so for ten seconds and not for ever.
    const writer = spawn('sh', ['-c', 'exec sleep 10 > "$0"', pipe], { stdio: 'ignore' })
    t.after(() => writer.kill())
  }
  const begun = performance.now()
  assert.deepEqual(listProjects().map(({ broken }) => broken), ['unreadable'])
  assert.equal(codeOf(readChapter(book, id)), 'unreadable')
  // The writers hold the pipes open for ten seconds. Being done in under five shows that neither
  // call waited for them.
  assert.ok(performance.now() - begun < 5000)
})

test('no link leads out of a project, neither into a book nor in writing', () => {
  const { root } = openRoom()
  const { book } = volume(root)
  const { id } = fine(createChapter(book, docOf('Damals')))
  const own = join(root, 'own')
  const lead = (path: string, to: string) => {
    // A link cannot be laid where something already stands, so the old file or folder goes first.
    rmSync(path, { recursive: true, force: true })
    symlinkSync(to, path)
  }
  mkdirSync(own)
  // The title is bait: if a link to this file were followed, 'Secret' would show up in the list of
  // volumes.
  writeFileSync(join(own, 'key.json'), '{"title":"Secret","token":"abc"}')
  writeFileSync(join(own, 'photo.png'), PNG)
  const name = '0123456789abcdef.png'
  mkdirSync(join(book, 'images'))
  lead(join(book, 'images', name), join(own, 'photo.png'))
  lead(join(book, 'cover.png'), join(own, 'photo.png'))
  const missing = new Set<string>()
  // The linked picture is treated like one that is not there. It is left out of the result, and
  // its name is noted in missing.
  assert.deepEqual(picturesOf(book, [{ doc: { ...docOf(), blocks: [{ image: name, runs: [{ t: '' }] }] } }], missing), [])
  assert.deepEqual([[...missing], imageFile(book, name), coverOf(join(book, 'cover.png'))], [[name], null, null])

  lead(join(book, 'book.json'), join(own, 'key.json'))
  // The volume is still listed under the title it was made with, while a change to it is refused,
  // since writing would go through the link.
  assert.equal(listBooks(join(book, '../..'))[0]!.title, 'Band eins')
  assert.equal(codeOf(setBook(book, { title: 'Neu' })), 'unreadable')

  // Now the whole folder of texts is a link. The files in it are real ones, so checking each file
  // alone would not notice.
  renameSync(join(book, 'manuscript'), join(own, 'texts'))
  lead(join(book, 'manuscript'), join(own, 'texts'))
  const held = readdirSync(join(own, 'texts'))
  assert.deepEqual([readTree(book), readChapter(book, id), writeChapter(book, 'new', docOf('x'), 0)].map(codeOf), ['unknown', 'unknown', 'unknown'])
  // The refused write must not have left a file in the folder outside.
  assert.deepEqual(readdirSync(join(own, 'texts')), held)
})

test('no name that is read is longer than one that can be typed', () => {
  const { root } = openRoom()
  const { project, book } = volume(root)
  const long = 'x'.repeat(1e6)
  for (const [file, row] of [[join(project, 'project.json'), { name: long, author: long }], [join(book, 'book.json'), { title: long, subtitle: long, toolset: long }], [join(book, 'manuscript/index.json'), { tree: [{ type: 'chapter', id: 'c', title: long }] }]] as const) writeFileSync(file, JSON.stringify(row))
  const { name, author } = listProjects()[0]!
  const { title, subtitle, toolset } = listBooks(project)[0]!
  const [chapter] = fine(readTree(book)).tree
  // Names and titles are cut at 120 characters, author and subtitle at 200, a chapter's title at
  // 2000. The toolset is not cut but dropped, which gives the 0.
  assert.deepEqual([name, author, title, subtitle, toolset, chapter!.title].map(text => String(text ?? '').length), [120, 200, 120, 200, 0, 2000])
})

test('no depth of a file keeps a volume from being listed and opened', () => {
  const { root } = openRoom()
  const { project, book } = volume(root)
  // Nests 50,000 levels, which is valid JSON but too much for code that calls itself once for each
  // level.
  const deep = (head: string, foot: string) => head.repeat(50_000) + foot.repeat(50_000)
  writeFileSync(join(book, 'book.json'), `{"title":"Tief","typeset":{"bookSize":11,"x":${deep('[', ']')}},"typing":{"dash":false,"x":${deep('[', ']')}}}`)
  // The answer goes through JSON as a whole, so a nested x that had been kept would make this line
  // fail. The fields beside it must survive.
  const [{ title, typeset, typing }] = JSON.parse(JSON.stringify(listBooks(project)))
  assert.deepEqual([title, typeset, typing], ['Tief', { bookSize: 11 }, { dash: false }])
  let serial = 0
  // Each section gets an id of its own, s0, s1 and so on, so that doubled ids play no part in what
  // is kept.
  const sections = deep('{"type":"section","id":"?","items":[', ']}').replace(/\?/g, () => `s${serial++}`)
  writeFileSync(join(book, 'manuscript/index.json'), `{"tree":[${sections}]}`)
  const { tree, problems } = fine(readTree(book))
  // The word stands once in each section, so the pieces less one are the sections kept: 20,000 of
  // 50,000, with the loss reported as 'deep'.
  assert.deepEqual([JSON.stringify(tree).split('section').length - 1, problems], [20_000, ['deep']])
})

test('thousands of versions that a sync client left are taken in at once', () => {
  const { root } = openRoom()
  const { book } = volume(root)
  const { id } = fine(createChapter(book, docOf('Damals')))
  const lay = (name: string, text: string) => writeFileSync(join(book, 'manuscript', name), JSON.stringify({ format: 17, notes: [], blocks: [{ runs: [{ t: text }] }] }))
  // These 600 belong to a chapter that exists and are counted for it. The 4000 below name chapters
  // that do not exist and come back as lone ones.
  for (let at = 0; at < 600; at++) lay(`${id} (conflicted copy ${at}).json`, `${at} `.repeat(2000))
  for (let at = 0; at < 4000; at++) lay(`gone${at}.konflikt.json`, 'Damals')
  const before = process.cpuUsage()
  const { counts, lone } = fine(seconds(book))
  const { user, system } = process.cpuUsage(before)
  assert.deepEqual([counts, lone.length, lone[0]!.words], [{ [id]: 600 }, 4000, 1])
  // Processor time is counted in microseconds, so the limit is four seconds of work, however busy
  // the machine is otherwise.
  assert.ok(user + system < 4e6, `${(user + system) / 1e6} s`)
})

test('a file that claims more than the drive for backups has left is not begun to be copied', async () => {
  const { root } = openRoom()
  const { project } = volume(root)
  const { bavail, bsize } = statfsSync(root)
  writeFileSync(join(project, 'film.mov'), '')
  // Stretches the empty file to the free space plus 4 GiB without writing any content, so that the
  // size is only claimed.
  truncateSync(join(project, 'film.mov'), bavail * bsize + 2 ** 32)
  const begun = performance.now()
  assert.equal(codeOf(await snap(project, join(root, 'backups'), { markdown: false, text: false })), 'full')
  // The answer has to come from comparing sizes. Copying until the drive is full would take far
  // longer.
  assert.ok(performance.now() - begun < 5000)
})

test('nothing that is no picture goes into a book as one', () => {
  const { root } = openRoom()
  const cover = join(root, 'cover.png')
  writeFileSync(cover, 'a secret of the author')
  // The name ends in .png, but the content decides. The same path is accepted as soon as it holds
  // the bytes of a picture.
  assert.equal(coverOf(cover), null)
  writeFileSync(cover, PNG)
  assert.deepEqual(coverOf(cover), { extension: '.png', data: PNG })
})
