/*
 * Drives the calls that make, change, order and bin volumes against real folders, and checks both
 * their answers and what book.json then holds. Before a test runs, a new room is opened, the
 * settings are loaded from inside it, one book is laid down and the undo steps are emptied.
 * Answers are unwrapped by fine where success is expected and by codeOf where a refusal is. Many
 * tests then walk the shared step stack with undo and redo and read the record from disk again to
 * see what a step really wrote.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import { createBook, listBooks, orderBooks, removeProject, setBook, trashBook } from '../../../src/main/library'
import { writeJson } from '../../../src/main/files'
import { steps, load, walkSteps } from '../../../src/main/settings'
import { codeOf, fine, json, openRoom, volume } from './room'

let room: ReturnType<typeof openRoom>
let project: string
let book: string
/**
 * The default is taken when the function is called, so it follows the book that beforeEach has
 * just assigned. Reading from disk at each call is what lets a test compare the record before and
 * after a step.
 */
const record = (dir = book) => json(dir, 'book.json')

beforeEach(() => {
  room = openRoom()
  load(join(room.root, 'data'))
  ;({ project, book } = volume(room.root))
  // Must come after the volume is made, so that a test counts and undoes its own steps and nothing
  // from the setup.
  steps.clear()
})

test('a fresh volume holds its kind and no defaults', () => {
  const binder = fine(createBook(project, 'Mappe', 'binder')).dir
  // Comparing the keys proves absence as well as order: paragraphs, pageNumbers and languages are
  // not stored, although listBooks reports values for them below. A book stores no kind either, so
  // a record without one is listed as a book.
  assert.deepEqual(Object.keys(record()), ['format', 'title', 'subtitle', 'order', 'pageFormat', 'cover', 'created', 'modified'])
  assert.deepEqual(Object.keys(record(binder)), ['format', 'kind', 'title', 'order', 'pageFormat', 'created', 'modified'])
  assert.deepEqual(json(binder, 'manuscript/index.json'), { format: 1, tree: [] })
  // The name is held by a binder and this call names no kind, so the clash counts across both
  // kinds.
  assert.equal(codeOf(createBook(project, 'Mappe')), 'exists')
  assert.deepEqual(
    listBooks(project).map(({ kind, title, pageFormat, paragraphs, pageNumbers, languages }) => [kind, title, pageFormat, paragraphs, pageNumbers, languages]),
    [['book', 'Band eins', 'large', 'indent', 'center', ['de-DE']], ['binder', 'Mappe', 'a4', 'space', 'none', ['de-DE']]],
  )
})

test('a project folder that is away gets no stand-in by a new volume', () => {
  // With the folder renamed, creating the volume must fail. Making missing parent folders on the
  // way would leave a second project under the old path.
  renameSync(project, `${project} away`)
  assert.equal(codeOf(createBook(project, 'Band zwei')), 'write')
  assert.equal(existsSync(project), false)
})

test('fields are stored in the one form a reader knows, or refused', () => {
  const binder = fine(createBook(project, 'Mappe', 'binder')).dir
  // A string in the third place is the code of a refusal; an object lists what the answer must
  // report as written, where undefined means the key is no longer stored. The rows run in order on
  // the same book and build on each other: 152.44 by 228.62 is stored as 152.4 by 228.6, the title
  // row still finds that size, and the change to 'trade' removes it.
  const cases: [dir: string, fields: object, stored: object | string][] = [
    [book, { paragraphs: 'space', pageNumbers: 'left' }, { paragraphs: 'space', pageNumbers: 'left' }],
    [book, { paragraphs: 'indent', pageNumbers: 'center' }, { paragraphs: undefined, pageNumbers: undefined }],
    [book, { languages: ['en-US', 'de-DE'] }, { languages: ['de-DE', 'en-US'] }],
    [book, { languages: ['de-DE'] }, { languages: undefined }],
    [book, { pageFormat: 'custom', pageSize: [152.44, 228.62] }, { pageFormat: 'custom', pageSize: [152.4, 228.6] }],
    [book, { title: 'Neu' }, { title: 'Neu', pageSize: [152.4, 228.6] }],
    [book, { pageFormat: 'trade' }, { pageFormat: 'trade', pageSize: undefined }],
    [book, { typeset: {} }, { typeset: undefined, typesetVersion: 3 }],
    [book, { languages: [] }, 'field'],
    [book, { languages: ['fr-FR'] }, 'field'],
    [book, { pageFormat: 'custom', pageSize: [90, 122] }, 'field'],
    [book, { typeset: { nothing: 1 } }, 'field'],
    [book, { order: 3 }, 'field'],
    [book, { title: 'So nicht', kind: 'binder' }, 'field'],
    [binder, { subtitle: '' }, 'field'],
    [binder, { chapterHead: 'title' }, 'field'],
    [join(project, 'books'), { title: 'Neu' }, 'unknown'],
  ]
  for (const [dir, fields, stored] of cases) {
    const answer = setBook(dir, fields)
    if (typeof stored === 'string') assert.equal(codeOf(answer), stored, JSON.stringify(fields))
    else for (const [key, value] of Object.entries(stored)) assert.deepEqual(fine(answer).written[key], value, JSON.stringify(fields))
  }
  // One refused row carried the title 'So nicht' beside a forbidden kind. That the title is still
  // 'Neu' shows that a refused call writes none of its fields.
  assert.equal(record().title, 'Neu')
  // Writing a value that already stands leaves nothing to go back to, so back is empty.
  assert.deepEqual(fine(setBook(book, { title: 'Neu' })).back, {})
})

test('what the author did not change stays as another device has written it meanwhile', () => {
  // These are the values the author was shown, and setBook takes them as its third argument. A
  // field that still equals them counts as untouched and yields to the disk. Typeset and typing
  // are compared member by member: bookSize 10 is unchanged, so the 12 on disk stays; dropCap is
  // missing now, so it goes; runhead is new, so it joins.
  const since = { title: 'Band eins', pageFormat: 'large', languages: ['de-DE'], typeset: { bookSize: 10, dropCap: true }, typing: null, checks: null }
  // This write plays the other device, which changes the record after the author's values were
  // read.
  fine(setBook(book, { pageFormat: 'trade', languages: ['en-US'], typeset: { bookSize: 12, dropCap: true }, typing: { dash: false } }))
  fine(setBook(book, { ...since, subtitle: 'Neu', typeset: { bookSize: 10, runhead: 'chapter' }, typing: { quotes: false } }, since))
  const { subtitle, pageFormat, languages, typeset, typing } = json(book, 'book.json')
  assert.deepEqual({ subtitle, pageFormat, languages, typeset, typing }, {
    subtitle: 'Neu', pageFormat: 'trade', languages: ['en-US'], typeset: { bookSize: 12, runhead: 'chapter' }, typing: { dash: false, quotes: false },
  })
})

test('typesetting from an older version is taken back in today\'s units, and nothing beneath it is held up', async () => {
  setBook(book, { title: 'Neu' })
  // Leadings were points once.
  writeJson(join(book, 'book.json'), { ...record(), typeset: { quoteSize: 10, quoteLead: 14 }, typesetVersion: 2 })
  // A lead of 14 points on a size of 10 is read as 14 / 10 = 1.4.
  const before = listBooks(project)[0].typeset
  assert.equal(before.quoteLead, 1.4)
  fine(setBook(book, { typeset: { bookSize: 12 } }))
  // The undo does not put the old points back. It writes the converted values under version 3, so
  // the volume reads as it did before the change.
  await steps.undo()
  assert.deepEqual([listBooks(project)[0].typeset, record().typesetVersion], [before, 3])
  // The title step from before the old record was laid down must still be reachable.
  await steps.undo()
  assert.equal(record().title, 'Band eins')
})

test('volumes keep the order they are given', async () => {
  const [two, three] = ['Zwei', 'Drei'].map(title => fine(createBook(project, title)).dir)
  const titles = () => listBooks(project).map(listed => listed.title)
  // Volumes that are not named follow in the order they had, so naming 'Drei' alone gives Drei,
  // Band eins, Zwei. The full list passed next says the same and therefore adds no step.
  fine(orderBooks(project, [three]))
  assert.deepEqual(titles(), ['Drei', 'Band eins', 'Zwei'])
  assert.deepEqual(fine(orderBooks(project, [three, book, two])).dirs, [three, book, two])
  assert.equal(steps.back.length, 1, 'the same order again is no step')
  await steps.undo()
  assert.deepEqual(titles(), ['Band eins', 'Zwei', 'Drei'])
  await steps.redo()
  assert.deepEqual(titles(), ['Drei', 'Band eins', 'Zwei'])
})

test('a step of a volume that is in the bin makes way for the ones beneath', async () => {
  const two = fine(createBook(project, 'Zwei')).dir
  setBook(book, { title: 'Neu' })
  setBook(two, { title: 'Auch neu' })
  fine(await trashBook(two))
  assert.deepEqual(room.binned(), ['Zwei'])
  // The topmost step belongs to the binned volume and has no record to write, so one undo goes on
  // to the title step of the first book.
  const walked = await walkSteps('undo')
  // The author is told of the step that changed something.
  assert.deepEqual([walked && walked.name, record().title], ['Band eins', 'Band eins'])

  // The folder comes back with the title it was binned under, because the undo could not reach it.
  // The redos must restore 'Neu' and leave this one as it is.
  renameSync(join(room.root, 'bin/1 Zwei'), two)
  await steps.redo()
  await steps.redo()
  assert.deepEqual(listBooks(project).map(listed => listed.title), ['Neu', 'Auch neu'])
})

test('an order whose project is in the bin makes way as well', async () => {
  const other = volume(room.root, 'Anderer')
  const second = fine(createBook(other.project, 'Zwei')).dir
  steps.clear()
  setBook(book, { title: 'Neu' })
  fine(orderBooks(other.project, [second]))
  fine(await removeProject(other.project, true))
  // Two undos reach the title whether or not the order of the missing project uses up one of them.
  await steps.undo()
  await steps.undo()
  assert.equal(record().title, 'Band eins')
})

test('a step waits while the record it would write cannot be read', async () => {
  setBook(book, { title: 'Neu' })
  const held = readFileSync(join(book, 'book.json'))
  // An empty file is not valid JSON. The undo answers false and keeps its step, so it works once
  // the old bytes are back.
  writeFileSync(join(book, 'book.json'), '')
  assert.equal(await steps.undo(), false)
  writeFileSync(join(book, 'book.json'), held)
  await steps.undo()
  assert.equal(record().title, 'Band eins')
})

test('a volume in whose making the program was killed is none, and its name is free', () => {
  // The leftover folder has a manuscript but no book.json. It must neither be listed nor block the
  // title it was meant for.
  mkdirSync(join(project, 'books/Zwei.4711.tmp/manuscript'), { recursive: true })
  fine(createBook(project, 'Zwei'))
  assert.deepEqual(listBooks(project).map(listed => listed.title), ['Band eins', 'Zwei'])
})
