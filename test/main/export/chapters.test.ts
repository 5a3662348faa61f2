/*
 * Checks what reaches an export from a small volume written to disk: which chapters, with which
 * numbers, runs, notes and sources. open builds the volume, and out runs it through gate and
 * throws on a fault, so the tests that expect a fault call gate themselves. The second test goes
 * on to the pictures and the finished texts, then damages one chapter file.
 */
import assert from 'node:assert/strict'
import { rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { outgoing } from '../../../src/common/export'
import { failed } from '../../../src/common/records'
import { chapterTexts } from '../../../src/main/export'
import { gate } from '../../../src/main/export/chapters'
import { picturesOf } from '../../../src/main/export/pictures'
import { addImage, saveSource, setBook, writeChapter, writeTree } from '../../../src/main/library'
import { codeOf, docOf, fine, openRoom, volume } from '../library/room'

const chapter = (id: string, title: string, marks = {}) => ({ type: 'chapter', id, title, ...marks })
const anchor = (o: string) => ({ t: '\uFFFC', o })

function open() {
  const { root } = openRoom()
  const { project, book } = volume(root)
  saveSource(project, { id: 's', kind: 'book', authors: ['Kranich, Lotte'], year: '2019', title: 'Stil' })
  fine(writeTree(book, [
    chapter('vor', 'Vorher', { role: 'prologue' }), { type: 'section', id: 'teil', title: 'Teil', items: [chapter('eins', 'Eins')] },
    chapter('weg', 'Entwurf', { unprinted: true }), chapter('zwei', 'Zwei'),
  ]))
  // Runs marked x must not reach the export. One of them is the anchor of the note 'left', another
  // stands inside a note.
  const cited = {
    ...docOf(),
    blocks: [{ runs: [{ t: 'Wort' }, { ...anchor('c'), i: true }, { t: ' bleibt', x: true }, { ...anchor('left'), x: true }, { t: ' und' }, anchor('n')] }],
    footnotes: [{ id: 'c', cite: { source: 's', page: '4' } }, { id: 'left', runs: [{ t: 'nie' }] }, { id: 'n', runs: [{ t: 'Note' }, { t: ' still', x: true }] }],
  }
  fine(writeChapter(book, 'eins', cited, 0))
  fine(writeChapter(book, 'zwei', docOf('Ende.'), 0))
  return { project, book, root }
}
/** The reading copies of a volume. */
const texts = async (...given: Parameters<typeof chapterTexts>) => {
  const all = []
  for await (const one of chapterTexts(...given)) all.push(one)
  return all
}
const out = async (book: string, plan = {}) => {
  const found = await gate(book, { format: 'docx', chapters: null, ...plan })
  if (failed(found)) throw new Error(JSON.stringify(found))
  return found.chapters
}

test('what is kept out of an export is gone before anything is counted', async () => {
  const { book } = open()
  const [before, one, two] = await out(book)
  // The prologue has number 0, so 'Eins' is still 1, and the unprinted 'Entwurf' takes no number.
  assert.deepEqual([before, one, two].map(({ title, number, unnumbered }) => [title, number, unnumbered]), [['Vorher', 0, true], ['Eins', 1, false], ['Zwei', 2, false]])
  assert.deepEqual(one.doc.blocks[0].runs, [{ t: 'Wort' }, { ...anchor('c'), i: true }, { t: ' und' }, anchor('n')])
  // The note 'left' stays in the list although its anchor is gone.
  assert.deepEqual(one.doc.footnotes.map(({ runs }) => runs), [[{ t: 'Lotte Kranich: Stil, 2019, S. 4.' }], [{ t: 'nie' }], [{ t: 'Note' }]])
  // Naming a chapter overrides its unprinted mark, and the order is that of the tree, not of the
  // list given.
  assert.deepEqual((await out(book, { chapters: ['zwei', 'weg'] })).map(({ id }) => id), ['weg', 'zwei'])
  // An empty list is a fault, while null stands for the whole volume.
  assert.equal(codeOf(await gate(book, { chapters: [] })), 'empty')

  fine(await setBook(book, { typeset: { citeStyle: 'apa' } }))
  const apa = await out(book, { bibliography: true, sourcesHead: 'Werke' })
  // This style puts the citation into the text, where it keeps the italics of its anchor, and
  // leaves no note for it.
  assert.deepEqual(apa[1].doc.blocks[0].runs, [{ t: 'Wort' }, { t: ' (Kranich, 2019, S. 4)', i: true }, { t: ' und' }, anchor('n')])
  // The list of sources comes as a further chapter at the end; in 'md', below, it isn't added.
  assert.deepEqual([apa[3].title, apa[3].number, apa[3].doc.blocks.map(({ runs }) => runs[0].t)], ['Werke', 2, ['Kranich, L. (2019). Stil.']])
  assert.equal((await out(book, { bibliography: true, format: 'md' })).length, 3)

  // An empty document of that name has the list in it.
  fine(writeTree(book, [chapter('eins', 'Eins'), chapter('liste', 'Literaturverzeichnis', { unnumbered: true }), chapter('zwei', 'Zwei')]))
  const placed = await out(book, { bibliography: true })
  assert.deepEqual(placed.map(({ id, doc }) => [id, doc.blocks.length, doc.blocks[0].runs[0].t]), [['eins', 1, 'Wort'], ['liste', 1, 'Kranich, L. (2019). Stil.'], ['zwei', 1, 'Ende.']])

  const cells = { ...docOf(), blocks: [{ form: 'table' as const, runs: [{ t: 'a' }, { t: 'b\u001Fc\u001F', x: true as const }, { t: 'd' }] }] }
  // The middle run loses its letters but keeps its two cell signs. Without them 'd' would slip
  // into an earlier cell.
  assert.equal(outgoing(cells).blocks[0].runs.map(({ t }) => t).join(''), 'a\u001F\u001Fd')
})

test('a chapter that does not read stops the export and is named; a picture that is gone is counted', async () => {
  const { book, root } = open()
  // Just enough of a PNG to be measured: the width is 2 × 256 + 128 = 640, the height 256 + 224 =
  // 480.
  writeFileSync(join(root, 'bild.png'), Buffer.concat([Buffer.from('\x89PNG\r\n\x1A\n\0\0\0\rIHDR', 'latin1'), Buffer.from([0, 0, 2, 128, 0, 0, 1, 224])]))
  const { name } = fine(addImage(book, join(root, 'bild.png')))
  const shows = [{ doc: { ...docOf(), blocks: [{ image: name, runs: [{ t: '' }] }, { image: 'fehlt.png', runs: [{ t: '' }] }, { image: name, runs: [{ t: '' }] }] } }]
  const missing = new Set<string>()
  // The picture is shown twice but comes once, and the one without a file goes into missing
  // instead of stopping the run.
  assert.deepEqual(picturesOf(book, shows, missing).map(({ wide, high }) => [wide, high]), [[640, 480]])
  assert.deepEqual([...missing], ['fehlt.png'])

  // All chapters of one format come before the next format. The number in the name is the place in
  // the export, so the prologue is 01 despite its number 0.
  assert.deepEqual((await texts(book, ['md', 'txt'])).map(({ name }) => name), ['01 Vorher.md', '02 Eins.md', '03 Zwei.md', '01 Vorher.txt', '02 Eins.txt', '03 Zwei.txt'])
  assert.equal((await texts(book, ['txt']))[2].text, 'Zwei\n\nEnde.\n')
  writeFileSync(join(book, 'manuscript/zwei.json'), 'torn')
  const fault = await gate(book, { chapters: null })
  assert.ok(failed(fault))
  assert.deepEqual([fault.error.code, fault.error.id, fault.error.title], ['unreadable', 'zwei', 'Zwei'])
  // One torn chapter holds back all texts, including those of the chapters before it.
  assert.deepEqual(await texts(book, ['md']), [])
  rmSync(join(book, 'manuscript/zwei.json'))
})
