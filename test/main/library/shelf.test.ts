/*
 * Copies chapters and sections onto a shelf and pastes them into the same volume or another,
 * checking texts, ids, pictures, languages and second versions. The tests share one room and one
 * shelf and have to run in order: the first needs the shelf empty and fills it, and the next two
 * paste what it left there. Copying takes the texts at once, while pictures are fetched from the
 * source volume when something is pasted.
 */
import assert from 'node:assert/strict'
import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Made, TreeEntry } from '../../../src/common/records'
import {
  copyEntries, createBook, createChapter, duplicateEntries, pasteEntries, putImage, putSeconds, readChapter, readSecond, secondsOf, setBook, shelfHolds,
} from '../../../src/main/library'
import { load } from '../../../src/main/settings'
import { codeOf, docOf, fine, openRoom, volume } from './room'

const room = openRoom()
load(join(room.root, 'data'))
const { project, book } = volume(room.root)
const picture = fine(putImage(book, Buffer.from('\x89PNG\r\n\x1A\n and more', 'latin1'))).name
/**
 * The picture is named only in the textures and not in a block, so pasting must look there as well
 * to bring it along.
 */
const shown = fine(createChapter(book, { ...docOf('Eins'), textures: [{ page: 0, image: picture }] })).id
const plain = fine(createChapter(book, docOf('Zwei'))).id
const chapter = (id: string) => ({ type: 'chapter', id, title: id })
const section = (id: string, ...items: object[]) => ({ type: 'section', id, title: id, items })
const made = (answer: unknown): TreeEntry[] => fine(answer as Made).made
const runOf = (dir: string, entry: TreeEntry) => fine(readChapter(dir, entry.id)).doc.blocks[0].runs[0]

test('what was copied is pasted as it was then, as often as one likes', () => {
  assert.equal(shelfHolds(), false)
  assert.equal(codeOf(pasteEntries(book, 0)), 'field')
  fine(copyEntries(book, [section('s', chapter(shown), chapter(plain))]))
  // The chapter's file is gone after the copying, and both pastes still have to yield 'Zwei',
  // which therefore comes from the shelf and not from the disk.
  rmSync(join(book, 'manuscript', `${plain}.json`))
  for (let count = 0; count < 2; count++) {
    const [part] = made(pasteEntries(book, 0))
    // Each paste gives new ids. Keeping 's' would put the same id into the tree twice.
    assert.ok(part.type === 'section' && part.id !== 's')
    assert.deepEqual(part.items.map(item => runOf(book, item)), [{ t: 'Eins' }, { t: 'Zwei' }])
  }
})

test('another volume gets the pictures and the language along', () => {
  const english = fine(createBook(project, 'English')).dir
  fine(setBook(english, { languages: ['en-US'] }))
  const [part] = made(pasteEntries(english, 0))
  assert.ok(part.type === 'section')
  // The target is set to English, so text from the German volume is marked with its language as it
  // arrives. Pasted back at home it carries no mark.
  assert.deepEqual(runOf(english, part.items[0]), { t: 'Eins', l: 'de-DE' })
  assert.deepEqual(runOf(book, (made(pasteEntries(book, 0))[0] as typeof part).items[0]), { t: 'Eins' }, 'the shelf itself is unmarked')
  assert.ok(existsSync(join(english, 'images', picture)))

  // The shelf holds no picture of its own. Once the file has left the source volume, a volume that
  // lacks it cannot be given the chapter whole, and the paste is refused.
  rmSync(join(book, 'images', picture))
  const third = fine(createBook(project, 'Dritter')).dir
  assert.equal(codeOf(pasteEntries(third, 0)), 'copy')
})

test('a copy that fails or lies too deep changes nothing', () => {
  // Three levels of sections. Placed below 7 others they make ten and are accepted, and below 8
  // they make eleven and are refused.
  const three = section('a', section('b', section('c')))
  assert.equal(codeOf(duplicateEntries(book, [three], 8)), 'deep')
  assert.equal(made(duplicateEntries(book, [three], 7)).length, 1)
  writeFileSync(join(book, 'manuscript', 'kaputt.json'), '{')
  assert.equal(codeOf(copyEntries(book, [chapter('kaputt')])), 'unreadable')
  // This entry has no type, and its id would lead to the manuscript's index instead of a chapter.
  assert.equal(codeOf(copyEntries(book, [{ id: 'index' }])), 'field')
  assert.equal(made(pasteEntries(book, 0))[0].title, 's', 'the shelf keeps what it held')
})

test('a chapter beside its second version is copied as its author sees it, and cut with all its versions', () => {
  const { id } = fine(createChapter(book, docOf('Von drüben')))
  fine(putSeconds(book, id, [docOf('Mein Wort'), docOf('Älter')]))
  const [{ name }] = fine(secondsOf(book, id))
  // Lists the chapter's own text first and then the text of each version kept beside it.
  const texts = (entry: TreeEntry) => [runOf(book, entry).t, ...fine(secondsOf(book, entry.id)).map(one => fine(readSecond(book, entry.id, one.name)).doc.blocks[0].runs[0].t)]
  // The last argument names the version that the author has before them. It becomes the text of
  // the duplicate, and the others are not taken along.
  assert.deepEqual(texts(made(duplicateEntries(book, [chapter(id)], 0, { [id]: name }))[0]), ['Mein Wort'])
  // With true at the end the copy counts as a cut, and all three texts travel, since the original
  // is about to go. The paste is sorted because only their presence matters here.
  fine(copyEntries(book, [chapter(id)], { [id]: name }, true))
  assert.deepEqual(texts(made(pasteEntries(book, 0))[0]).sort(), ['Mein Wort', 'Von drüben', 'Älter'])
})
