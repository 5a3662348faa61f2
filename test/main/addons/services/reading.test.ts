import { deepEqual, equal, rejects } from 'node:assert/strict'
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import { setImmediate as turn } from 'node:timers/promises'
import type { Block } from '../../../../src/common/editor'
import { grants, register } from '../../../../src/main/addons/host'
import { perform, type Act } from '../../../../src/main/addons/host/acts'
import { tellPoints } from '../../../../src/main/addons/host/following'
import { callOffer } from '../../../../src/main/addons/points'
import { addElement } from '../../../../src/main/addons/points/elements'
import '../../../../src/main/addons/services'
import { told } from '../../../../src/main/addons/services/asking'
import { selectionMoved } from '../../../../src/main/addons/services/reading'
import { createChapter, idOf, openChapter, saveChapter, saveTree, setBook, writeTree } from '../../../../src/main/library'
import { load, put } from '../../../../src/main/settings'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { takeWorking } from '../../../../src/main/windows/pair'
import { until } from '../../../kit/hands'
import { docOf, fine, fromOutside, json, openRoom, volume } from '../../library/room'
import { openPoints } from '../points/room'

const ADDON = 'maps.atlas'

/** What the working window answers a question, and which it was asked. */
let answers: (want: string, offer: any) => unknown = () => ({})
let asked: unknown[] = []
const page: any = {
  live: true,
  giveKeys() {},
  send(_kind: string, ticket: number, want: string, offer: unknown) {
    asked.push(offer === undefined ? want : [want, offer])
    void turn().then(() => told(page, ticket, answers(want, offer) as any))
  },
}
takeWorking({ live: true, page } as any)

let root: string
let project: string
let book: string
const ask = (act: Act, ...args: unknown[]) => perform(ADDON, act, args) as Promise<any>
const refused = (act: Act, args: unknown[], message: string) => rejects(async () => ask(act, ...args), { message })

let host: Awaited<ReturnType<typeof openPoints>>
beforeEach(async () => {
  host = await openPoints();
  ({ root } = openRoom());
  load(host.data);
  ({ project, book } = volume(root))
  grants({ needsOf: () => ['writing:read'] })
  put({ lastPlace: { project, book } }, false)
  answers = () => ({ book, project, selection: null })
  asked = []
})

test('an add-on reads the tree and its chapters, and nothing of where the author stood in them', async () => {
  const { id } = fine(createChapter(book, docOf('Zwei Worte')))
  fine(writeTree(book, [{ type: 'section', id: 's', title: 'Teil', items: [
    { type: 'chapter', id, title: 'Eins', caret: [0, 1], pages: 4, pagesKey: 'a1', place: 70, words: 2, chars: 10, tight: 9 }, { type: 'chapter', id: 'new', title: 'Neu' },
  ] }], id))
  const chapter = { type: 'chapter', id, title: 'Eins', words: 2, place: 70, chars: 10, tight: 9 }
  const fresh = { type: 'chapter', id: 'new', title: 'Neu', words: 0, place: 0, chars: 0, tight: 0 }
  const section = { type: 'section', id: 's', title: 'Teil' }
  deepEqual(await ask('tree'), { tree: [{ ...section, items: [chapter, fresh] }], open: id, problems: [], title: 'Band eins' })
  deepEqual(await ask('treeRows'), { book: idOf(book), entries: [section, chapter, fresh] })
  deepEqual(await callOffer(ADDON, 'program', 'chapters'), { book: idOf(book), chapters: [section, chapter, fresh] })
  const { doc, ...read } = await ask('chapter', id)
  deepEqual([read, doc.blocks], [{ id, words: 2 }, [{ runs: [{ t: 'Zwei Worte' }] }]])
  equal((await ask('chapter', 'new')).words, 0)

  asked = []
  await refused('chapter', [42], 'addon:chapter wants the id of a chapter as a string')
  deepEqual(asked, [])
  await refused('chapter', ['elsewhere'], 'addon:chapter cannot be answered: this book has no chapter of that id')
  fromOutside(join(book, 'manuscript', `${id}.json`), '{')
  await refused('chapter', [id], 'addon:chapter cannot be answered: the file of that chapter is there and could not be read')

  answers = () => ({ book: null, project: null, selection: null })
  await refused('tree', [], 'addon:tree cannot be answered: no book is open')
  deepEqual(await ask('treeRows'), { book: null, entries: [] })
  answers = () => ({ book: join(root, 'gone'), project: null })
  await refused('tree', [], 'addon:tree cannot be answered: the open book is not one this program knows')
  answers = () => 7
  await refused('treeRows', [], 'addon:treeRows cannot be answered: the window did not say where it stands')
})

test('the selection goes out in its five fields, and a reveal goes in with its three', async () => {
  const spot = { chapter: 'a', from: [0, 1], to: [0, 3], text: 'we', seen: 'Zwei' }
  answers = want => want === 'reveal' ? { book, went: true } : { book, selection: { ...spot, more: 1 } }
  deepEqual(await ask('selection'), spot)
  equal(await ask('reveal', spot), undefined)
  deepEqual(asked, ['selection', ['reveal', { chapter: 'a', from: [0, 1], to: [0, 3] }]])

  answers = () => ({ book, selection: { ...spot, from: [1.5, 0] } })
  await refused('selection', [], 'addon:selection cannot be answered: the window did not answer with a place')
  const wrong: [spot: unknown, why: string][] = [
    [[], 'a place: { chapter, from, to }'], [{ ...spot, chapter: '' }, 'the id of a chapter as a string'], [{ ...spot, from: [0, -1] }, '`from` and `to` as [block, offset], both whole and not negative'],
  ]
  asked = []
  for (const [given, why] of wrong) await refused('reveal', [given], `addon:reveal wants ${why}`)
  deepEqual(asked, [])
  for (const [why, said] of [['chapter', 'the open book has no chapter of that id'], ['place', 'that place is not in that chapter']]) {
    answers = () => ({ book, went: false, why })
    await refused('reveal', [spot], `addon:reveal was refused: ${said}`)
  }
})

test('an add-on finds its own elements, in the form of their kind', async () => {
  addElement(ADDON, 'map', { stand: 'inline', data: { place: '', scale: 1 } })
  const element = (id: string, kind: string, data: object) => ({ id, kind, data, alt: 'a map' })
  const doc = {
    ...docOf('Hin'), elements: [element('e1', `${ADDON}/map`, { place: 'Bonn', scale: 'far' }), element('e2', 'other.addon/map', {})],
    blocks: [{ runs: [{ t: 'Hin ' }, { t: '\uFFFC', 'other.addon/map': 'e2' }, { t: '\uFFFC', [`${ADDON}/map`]: 'e1' }] }],
  }
  const { id } = fine(createChapter(book, doc))
  deepEqual(await ask('elementsList', 'map'), [{ chapter: id, id: 'e1', kind: `${ADDON}/map`, at: [0, 5], data: { place: 'Bonn', scale: 1 }, alt: 'a map' }])
})

test('the shelf is listed by ids, with what is open', async () => {
  fine(setBook(book, { title: 'Der Winter' }))
  deepEqual(await ask('libraryList'), [{ id: idOf(project), title: 'Roman', open: true, books: [{ id: idOf(book), kind: 'book', title: 'Der Winter', open: true }] }])
  answers = () => null
  equal((await ask('libraryList'))[0].open, false)
})

/** A surface that listens, and what it was told. */
async function listening(event: string) {
  const { page, heard } = host.surface(ADDON, 'panel')
  const doors = new Map<string, (page: unknown, ...args: unknown[]) => Promise<unknown>>()
  useDesktop({ windows: () => [], answer: (name: string, door: any) => doors.set(name, door), hear() {} } as any)
  register()
  await doors.get('host.hear')!(page, event)
  return { heard, stop: () => doors.get('host.unhear')!(page, event) }
}

test('whoever follows a chapter by what is told has it as it is saved, whoever else wrote it', async () => {
  const { heard, stop } = await listening('change')
  const { id } = fine(createChapter(book, docOf('A', 'B', 'C')))
  const file = join(book, 'manuscript', `${id}.json`)
  fine(writeTree(book, [{ type: 'chapter', id, title: '' }]))
  let copy: Block[] = (await ask('chapter', id)).doc.blocks
  const take = () => {
    for (const [, { chapter, at, removed, blocks }] of heard.splice(0) as [string, any][]) {
      equal(chapter, id)
      copy.splice(at, removed, ...blocks)
    }
    return copy.map(({ runs }) => runs[0].t).join('')
  }
  let mtime = 0
  const save = (...texts: string[]) => {
    const answer = fine(saveChapter(book, id, docOf(...texts), mtime))
    if ('mtime' in answer) ({ mtime } = answer)
    return 'mtime' in answer
  }
  mtime = fine(saveChapter(book, id, docOf('A', 'B', 'C'), statSync(file).mtimeMs) as any).mtime
  await turn()
  deepEqual(heard, [], 'nothing was changed')

  save('A', 'X', 'B', 'C')
  await turn()
  deepEqual(heard, [['heard.change', { chapter: id, at: 1, removed: 0, blocks: [{ runs: [{ t: 'X' }] }], elements: [] }]])
  equal(take(), 'AXBC')

  // A second add-on reads between a save and its telling: what follows starts from what it read.
  save('A', 'X', 'C')
  equal((await ask('chapter', id)).doc.blocks.length, 3)
  equal(take(), 'AXC')
  await turn()
  deepEqual(heard, [])

  // Another device writes; the window's own text goes into a second version, and later over the other's.
  fromOutside(file, { format: 17, ...docOf('A', 'Y') })
  equal(save('A', 'Z'), false)
  await turn()
  deepEqual(heard, [])
  mtime = statSync(file).mtimeMs
  equal(save('A', 'Y', 'Z'), true)
  await turn()
  equal(take(), 'AYZ')
  deepEqual(copy, json(file).blocks)

  // What another device wrote comes onto the paper, and to the add-ons with it.
  fromOutside(file, { format: 17, ...docOf('A', 'Q') })
  fine(openChapter(book, id))
  await turn()
  equal(take(), 'AQ')

  put({ lastPlace: { project, book: null } }, false)
  save('other')
  await turn()
  await stop()
  put({ lastPlace: { project, book } }, false)
  save('unheard')
  await turn()
  deepEqual(heard, [])
})

test('the selection is told once where it moves fast, and anew in another volume', async () => {
  const { heard, stop } = await listening('selection')
  let at = 0
  const spot = (at: number) => ({ chapter: 'a', from: [0, at], to: [0, at], text: '', seen: 'Zwei' })
  answers = () => ({ book, selection: spot(at) })
  for (at = 1; at <= 10; at++) selectionMoved(page)
  selectionMoved({} as any)
  await until('the last place', () => heard.length)
  await turn()
  deepEqual([heard.splice(0), asked.length], [[['heard.selection', spot(11)]], 2])
  selectionMoved(page)
  await until('the question', () => asked.length === 3)
  await turn()
  deepEqual(heard, [])
  tellPoints('entered')
  await until('the same place in another volume', () => heard.length)
  await stop()
  asked = []
  selectionMoved(page)
  deepEqual(asked, [])
})

test('the chapter gone into is told by its entry', async () => {
  const { heard } = await listening('chapter')
  saveTree(book, [{ type: 'chapter', id: 'a', title: 'Eins', caret: [0, 1] }], 'a', null, null as never)
  await turn()
  deepEqual(heard, [['heard.chapter', { type: 'chapter', id: 'a', title: 'Eins', words: 0, place: 0, chars: 0, tight: 0 }]])
})
