/*
 * Drives the import from end to end: documents are laid into a temporary room, looked at with
 * preview and outline, then written into a book with run. The tests share one room, one book and
 * one set of loaded settings, and chapters made by earlier tests stay in the book. A test that
 * counts files therefore compares with a count taken just before. Failures come back as answers
 * with an error code and mostly the file's name, so they are compared as values and not caught.
 */
import assert from 'node:assert/strict'
import { copyFileSync, readdirSync, writeFileSync } from 'node:fs'
import disk from 'node:fs/promises'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { after, test } from 'node:test'
import { failed } from '../../../src/common/records'
import { layGround } from '../../../src/main/addons/packages/ground'
import { EXTENSIONS, endReading, outline, preview, run } from '../../../src/main/import'
import { readChapter } from '../../../src/main/library'
import { all, load } from '../../../src/main/settings'
import { fine, openRoom, volume } from '../library/room'
import { docx, fixture } from './made'

const room = openRoom()
// Must come before the first import, because the first test reads the colours back from these
// settings and expects exactly one ink and one mark.
load(join(room.root, 'data'))
layGround({ data: join(room.root, 'data'), version: '1.0.0', speaking: () => 'en', bin: async () => {}, address: path => path })
after(endReading)
const { book } = volume(room.root)
/**
 * Copies a fixture under a name of the test's own choosing. The name matters: "Kapitel 01.DOCX"
 * has to give the title "Kapitel 01" and be read in spite of its capital extension.
 */
const file = (name: string, from: string) => { const path = join(room.root, name); copyFileSync(fixture(from), path); return path }
const titles = (answer: unknown) => (answer as { made: { title: string }[] }).made.map(({ title }) => title)

test('documents are shown, cut as asked and written, and their colours are kept', async () => {
  const path = file('Kapitel 01.DOCX', 'rich.docx')
  const seen = fine(await preview([path]))
  // Pulls doc and looks out so that they can be shown to be undefined: the preview describes a
  // document without handing over its content.
  const [{ doc, looks, ...shown }] = seen.files as unknown as Record<string, unknown>[]
  assert.deepEqual([shown.name, shown.title, shown.lookable, shown.words, doc, looks], ['Kapitel 01.DOCX', 'Kapitel 01', true, 38, undefined, undefined])
  assert.deepEqual(fine(await outline(path, { size: 18 })).outline.map(({ title }) => title), ['Kapitel 3'])

  const { made } = fine(await run(book, [path], { split: true })) as { made: { id: string; title: string; words: number }[] }
  // The 36 words are the 38 of the preview less the two of "Kapitel 3", which is now the chapter's
  // title.
  assert.deepEqual(made.map(({ title, words }) => [title, words]), [['Kapitel 3', 36]])
  assert.equal(fine(readChapter(book, made[0].id)).doc.footnotes.length, 2)
  assert.deepEqual([all().inkColours, all().markColours], [['#C00000'], ['#FFFF00']])

  // Of several each is one chapter, but a book keeps its own.
  assert.deepEqual(titles(await run(book, [path, file('b.epub', 'plain.epub'), file('c.md', 'plain.md')], { split: true })), ['Kapitel 01', 'Small book', 'Small book', 'First chapter', 'Second chapter', 'c'])
})

test('one document that does not read stops them all, by its name', async () => {
  const good = file('good.docx', 'rich.docx')
  const old = join(room.root, 'old.docx')
  // Eight bytes under a docx name are enough to be refused as ole, so the content decides here and
  // not the extension.
  writeFileSync(old, Buffer.from('d0cf11e0a1b11ae1', 'hex'))
  for (const answer of [await preview([good, old, good]), await run(book, [good, old], null)]) assert.deepEqual(answer, { error: { code: 'ole' }, file: 'old.docx' })
  const gone = await preview([join(room.root, 'gone.odt')])
  assert.deepEqual(failed(gone) && [gone.error.code, (gone as { file?: string }).file], ['read', 'gone.odt'])
  for (const answer of [await preview([]), await preview('x'), await outline(null, null), await run(book, [], null)]) assert.deepEqual(answer, { error: { code: 'field' } })
  // An unknown book answers with an empty made beside the error, while a refused document above
  // answers without one.
  assert.deepEqual(await run(join(room.root, 'nowhere'), [good], null), { error: { code: 'unknown' }, made: [] })
  assert.equal(EXTENSIONS.length, 7)
})

test('a small file that unpacks to millions of paragraphs is refused, and the next one is read', async () => {
  const path = join(room.root, 'swelling.docx')
  // Each empty paragraph is six characters, so 6.6 million characters of XML pack into very
  // little. A limit on the size of the file alone would let this through.
  writeFileSync(path, docx('<w:p/>'.repeat(1_100_000)))
  assert.deepEqual(await preview([path]), { error: { code: 'tooBig', message: 'more paragraphs than a document may have' }, file: 'swelling.docx' })
  assert.equal(fine(await preview([file('next.docx', 'rich.docx')])).files.length, 1)
})

test('a document changed between the look and the import comes in as it stands', async () => {
  const path = join(room.root, 'changing.docx')
  const write = (text: string) => writeFileSync(path, docx(`<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`))
  write('one')
  assert.equal(fine(await preview([path])).files[0].words, 1)
  // The same path now holds other content, so a reading kept from the preview would still count
  // one word.
  write('one two three')
  const { made } = fine(await run(book, [path], { title: 'T' })) as { made: { words: number }[] }
  assert.equal(made[0].words, 3)
})

test('documents that would fill up the disk do not come in at all', async t => {
  let free = 400_000
  t.mock.method(disk, 'statfs', async () => ({ blocks: 1000, bavail: free, bsize: 1 }))
  // Named imports of a built-in module do not follow a change to its default export until they are
  // synced. The same call is needed after restoring, or the fake would live on in later tests.
  syncBuiltinESMExports()
  t.after(() => { t.mock.restoreAll(); syncBuiltinESMExports() })
  assert.deepEqual(await run(book, [file('small.docx', 'rich.docx')], null), { error: { code: 'full' } })

  // Short paragraphs weigh more in a chapter's file than their words.
  free = 3 * 2 ** 20
  // The file is just 40,000 bytes, yet 3 MiB of free space must not be enough for its 20,000
  // paragraphs. The fake statfs reads free at each call, so the new value already counts.
  const lines = join(room.root, 'lines.txt')
  writeFileSync(lines, 'a\n'.repeat(20_000))
  assert.deepEqual(await run(book, [lines], null), { error: { code: 'full' } })
})

test('an import given up while it is being written leaves nothing', async () => {
  const path = join(room.root, 'long.md')
  // Nine long chapters make the writing last, so that the abort can fall between the first file
  // and the last.
  writeFileSync(path, `# K\n\n${'Wort '.repeat(10_000)}\n\n`.repeat(9))
  const files = () => readdirSync(join(book, 'manuscript')).length
  const before = files()
  const control = new AbortController()
  const answer = run(book, [path], { split: true }, control.signal)
  let over = false
  void answer.finally(() => { over = true })
  // Waits for the first new file, giving the event loop a turn each round. Without over, an import
  // that ended early with no file would keep this loop running for good.
  while (files() === before && !over) await new Promise(done => setImmediate(done))
  control.abort()
  // The answer is awaited before files() counts, since array elements are evaluated from left to
  // right. Counting earlier could still see chapters about to be removed.
  assert.deepEqual([await answer, files()], [{ error: { code: 'stopped' }, made: [] }, before])
})
