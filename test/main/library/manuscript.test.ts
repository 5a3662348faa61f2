/*
 * Runs the library's functions for chapters, their order and their second versions against real
 * files in a fresh folder. A typical test writes through the library, changes the file behind its
 * back, then writes again with the time or tree it got before and looks at both the answer and the
 * disk. That former time or tree is what lets the library notice a foreign change: a chapter then
 * goes into a version beside the file, while a tree is merged. The variables room, project and
 * book are set anew before each test, and the helpers build on them. Where the moment matters,
 * functions of node:fs are replaced for a while.
 */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import fs, { existsSync, readdirSync, readFileSync, renameSync, rmSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { beforeEach, mock, test } from 'node:test'
import type { TreeEntry } from '../../../src/common/records'
import {
  addChapters, createChapter, keepSecond, preview, putSeconds, readChapter, readSecond, readTree, seconds, secondsOf, trashChapter, trashSecond,
  trashSeconds, writeChapter, writeTree,
} from '../../../src/main/library'
import { load } from '../../../src/main/settings'
import { codeOf, docOf, fine, fromOutside, json, openRoom, volume } from './room'

let room: ReturnType<typeof openRoom>
let project: string
let book: string

/**
 * A function, not a constant, because book changes before each test.
 */
const index = () => join(book, 'manuscript/index.json')
const chapterAt = (id: string, suffix = '.json') => join(book, 'manuscript', id + suffix)
const chapter = (id: string, title = id, marks = {}) => ({ type: 'chapter', id, title, ...marks })
const section = (id: string, ...items: object[]) => ({ type: 'section', id, title: id, items })
/** A tree as one reads it: ids, sections with their content in brackets. */
const shape = (tree: TreeEntry[]): string => tree.map(node => node.type === 'section' ? `${node.id}(${shape(node.items)})` : node.id).join(' ')
const read = () => fine(readTree(book))
/**
 * Puts since last in the call to writeTree but second here. Without since, the tree is written
 * with no earlier state to compare against.
 */
const write = (tree: object[], since?: object, open: unknown = null, halves?: unknown) => fine(writeTree(book, tree, open, halves, since))

beforeEach(() => {
  room = openRoom()
  // The settings are read from the new room, so nothing carries over from the test before. The
  // semicolon opening the next line is needed: without it, the bracket would be read as a call on
  // the result of load.
  load(join(room.root, 'data'))
  ;({ project, book } = volume(room.root))
})

test('a tree passes one sieve on its way in and out', () => {
  // What an entry with nothing but a valid id turns into.
  const plain = { type: 'chapter', id: 'a', title: '', words: 0, place: 0, chars: 0, tight: 0 }
  // Numbers are rounded, so 3.5 words become 4, while a negative place or a count given as text
  // becomes 0. A caret with a negative part is dropped, and so are 0.7 pages together with their
  // key, whereas a bad key alone leaves the pages standing. Marks must be exactly true and roles
  // known. An id that is reserved in any case of letters, holds a slash or has 121 characters
  // costs the whole entry.
  const cases: [entry: object, kept: object | null][] = [
    [{ id: 'a', type: 'other', title: 5, words: 3.5, place: -2, chars: '7', tight: 2 }, { ...plain, words: 4, chars: 0, tight: 2 }],
    [{ id: 'a', caret: [1.6, 2], pages: 1.4, pagesKey: 'k1' }, { ...plain, caret: [2, 2], pages: 1, pagesKey: 'k1' }],
    [{ id: 'a', caret: [-1, 0], pages: 0.7, pagesKey: 'k1' }, plain],
    [{ id: 'a', pages: 2, pagesKey: 'K1', role: 'hero', unnumbered: 1, titled: 'yes' }, { ...plain, pages: 2 }],
    [{ id: 'a', role: 'epilogue', unprinted: true, arabic: true, checks: { spelling: false, mood: true } }, { ...plain, role: 'epilogue', unprinted: true, arabic: true, checks: { spelling: false } }],
    [{ id: 'Index' }, null],
    [{ id: 'a/b' }, null],
    [{ id: 'x'.repeat(121) }, null],
  ]
  for (const [entry, kept] of cases) {
    const expected = kept ? [kept] : []
    const written = write([entry]).tree
    assert.deepEqual(written, expected)
    // What has words and no characters is measured when it is read.
    if (!(expected[0] as TreeEntry | undefined)?.words) assert.deepEqual(read().tree, expected)
  }

  // Nests a chapter and a further section in each section, down to a bare chapter at level 0.
  const deep = (level: number): object => level ? section(`s${level}`, chapter(`c${level}`), deep(level - 1)) : chapter('floor')
  // Written directly, because writeTree would sieve the tree before it reached the disk.
  writeFileSync(index(), JSON.stringify({ tree: [deep(12), chapter('c3', 'twice'), chapter('last')] }))
  const found = read()
  // From s12 down to s3 there are ten levels. The eleventh, s2, is lifted out with all it holds
  // and put at the foot, so no chapter is lost. The second c3 is gone, since an id counts once.
  assert.equal(shape(found.tree.slice(1)), 'last s2(c2 s1(c1 floor))')
  assert.deepEqual(found.problems, ['deep'])
})

test('open chapter and halves are kept only where they stand', () => {
  const tree = [chapter('a'), section('s', chapter('b'))]
  // Halves need an open chapter and two different chapters of the tree, at whatever depth. The
  // section s is refused both as a half and as the open chapter.
  const cases: [open: unknown, halves: unknown, kept: [string | null, unknown]][] = [
    ['b', ['a', 'b'], ['b', ['a', 'b']]],
    ['a', ['b', 'b'], ['a', undefined]],
    ['a', ['a', 's'], ['a', undefined]],
    [null, ['a', 'b'], [null, undefined]],
    ['s', undefined, [null, undefined]],
  ]
  for (const [open, halves, kept] of cases) {
    write(tree, undefined, open, halves)
    const found = read()
    assert.deepEqual([found.open, found.halves], kept)
  }
})

test('a chapter file no entry names hangs on the foot, and a second version never does', () => {
  const id = fine(createChapter(book, docOf('Zwei Worte'))).id
  writeFileSync(chapterAt('x', '.konflikt.json'), '{}')
  writeFileSync(chapterAt('x', '.2.konflikt.json'), '{}')
  // The counts come from the text itself: ten characters, nine without the blank. The title stays
  // empty, as only an entry could give one.
  assert.deepEqual(read().tree, [{ type: 'chapter', id, title: '', words: 2, chars: 10, tight: 9 }])
})

test('what another device changed in the tree is merged with what the window holds', () => {
  const base = write([chapter('a', 'Eins'), chapter('b', 'Zwei')])
  // The other side renames a, moves it into a section and adds c, while the window only renames b.
  // No entry is changed differently by both, so the merge has to keep every one of these changes.
  fromOutside(index(), { format: 1, tree: [section('teil', { ...chapter('a', 'Anfang') }), chapter('b', 'Zwei'), chapter('c', 'Neu')] })
  const mine = [chapter('a', 'Eins'), chapter('b', 'Schluss')]
  const answer = write(mine, base, 'b')
  assert.equal(answer.merged, true)
  assert.equal(shape(answer.tree), 'teil(a) b c')
  // What is answered and what lies on disk must agree down to the order of the keys, as the window
  // goes on working with the answer.
  assert.equal(JSON.stringify(json(index()).tree), JSON.stringify(answer.tree))
  const titles = JSON.stringify(answer.tree)
  for (const title of ['Anfang', 'Schluss', 'Neu']) assert.ok(titles.includes(title), title)

  // Our own last write is nothing from outside.
  assert.equal(write([chapter('a')], answer).merged, undefined)
  assert.equal(shape(read().tree), 'a')
})

test('a tree that could not be read for a moment keeps every title', () => {
  const good = write([section('teil', chapter('a', 'Eins')), chapter('b', 'Zwei', { unnumbered: true })])
  // The chapters need files of their own, since without the index they can only be found by those.
  for (const id of ['a', 'b']) writeFileSync(chapterAt(id), JSON.stringify({ format: 17, ...docOf(id) }))
  const held = readFileSync(index(), 'utf8')
  // Sets the file back to the time of the good write, so that the time alone gives no hint of a
  // change. The call wants seconds, the library counts in milliseconds.
  const keepTime = () => utimesSync(index(), good.mtime / 1000, good.mtime / 1000)
  // Held by another program, it reads as nothing and still shows its time.
  writeFileSync(index(), '')
  keepTime()
  const orphans = read()
  assert.deepEqual([shape(orphans.tree), orphans.problems], ['a b', ['unreadable']])
  writeFileSync(index(), held)
  keepTime()

  // The window returns the flat list it was shown, with the same list as its base, so it has
  // changed nothing itself. The order on disk, readable again, therefore wins with its section and
  // titles.
  const answer = write(orphans.tree, orphans, 'a')
  assert.equal(shape(answer.tree), 'teil(a) b')
  assert.deepEqual(answer.tree.map(entry => entry.title), ['teil', 'Zwei'])
  // The index was readable when the write came, so there was nothing to move aside.
  assert.equal(existsSync(`${index()}.bak`), false)
})

test('a tree that a sync client has deleted before it lays the newer one keeps its titles, read and written', () => {
  const good = write([section('teil', chapter('a', 'Eins')), chapter('b', 'Zwei')])
  for (const id of ['a', 'b']) writeFileSync(chapterAt(id), JSON.stringify({ format: 17, ...docOf(id) }))
  const theirs = { ...json(index()), tree: [...json(index()).tree, chapter('c', 'Drei')] }
  rmSync(index())
  const gone = read()
  // With the index gone, the last known tree is still answered, without a problem but with the
  // time 0.
  assert.deepEqual([gone.tree, gone.problems, gone.mtime], [good.tree, [], 0])
  fromOutside(index(), theirs)
  const now = write(gone.tree, gone)
  assert.deepEqual(now.tree.map(entry => entry.title), ['teil', 'Zwei', 'Drei'])

  // The window has not heard yet of a title that another device gave meanwhile.
  fromOutside(index(), { ...json(index()), tree: json(index()).tree.map((entry: object) => ({ ...entry, title: 'Neu' })) })
  // The result is not used, but this call is needed: it is the only moment at which the library
  // sees the new titles before the file disappears.
  read()
  rmSync(index())
  // Tree and base are the same here, so the older titles in them count as unchanged and give way
  // to the ones read last.
  assert.deepEqual(write(now.tree, now).tree.map(entry => entry.title), ['Neu', 'Neu', 'Neu'])
})

test('a tree that stays broken is moved aside before a new one is written', () => {
  // A list instead of an object, an object without a tree, and text that breaks off.
  for (const [count, broken] of ['[]', '{"format":1}', '{"tree": ['].entries()) {
    writeFileSync(index(), broken)
    assert.deepEqual(read().problems, ['unreadable'])
    write([chapter('a')], read())
    // The first copy has no number, the next ones are 1 and 2, so an earlier copy is not written
    // over.
    assert.equal(readFileSync(`${index()}.bak${count || ''}`, 'utf8'), broken)
    assert.equal(shape(read().tree), 'a')
  }
})

test('a chapter is written, read, counted, and moves its volume and project', () => {
  // Long ago, and by a clock that was set back since.
  const modified = { [join(project, 'project.json')]: '2020-01-01T00:00:00.000Z', [join(book, 'book.json')]: '2099-01-01T00:00:00.000Z' }
  for (const [file, time] of Object.entries(modified)) writeFileSync(file, JSON.stringify({ ...json(file), modified: time }))
  // A chapter without a file reads as one block with no words and the time 0. That 0 then goes
  // into the first write and says that no file was there.
  const fresh = fine(readChapter(book, 'a'))
  assert.deepEqual([fresh.words, fresh.mtime, fresh.doc.blocks.length], [0, 0, 1])
  const first = fine(writeChapter(book, 'a', docOf('Ein Satz.'), 0))
  assert.ok('mtime' in first && first.words === 2)
  const second = fine(writeChapter(book, 'a', docOf('Ein Satz.', 'Noch einer.'), first.mtime))
  assert.ok('mtime' in second)
  assert.deepEqual(fine(readChapter(book, 'a')).mtime, second.mtime)
  // Both dates must end up at the present, the one from 2099 too, so keeping the later of two
  // dates would not do.
  for (const file of Object.keys(modified)) assert.ok(Math.abs(Date.parse(json(file).modified) - Date.now()) < 60_000)

  assert.equal(codeOf(writeChapter(book, 'a', { blocks: 3 }, second.mtime)), 'unreadable')
  // Reserved in any case of letters, too long, leading out of the folder, and not a text at all:
  // each is turned down before reading as well as before writing.
  for (const id of ['index', 'INDEX', 'x'.repeat(121), '../a', 7]) {
    assert.deepEqual([codeOf(readChapter(book, id)), codeOf(writeChapter(book, id, docOf(''), 0))], ['unknown', 'unknown'])
  }
  // The folder above a volume is no volume, even though it exists.
  assert.equal(codeOf(readChapter(join(project, 'books'), 'a')), 'unknown')
})

test('a chapter changed from outside is never written over: the text goes beside it', () => {
  const outside = { format: 17, ...docOf('Von drüben') }
  // In the last two cases the file keeps the very time that the window knows, so comparing times
  // is not enough to notice the change.
  const cases: [name: string, change: (file: string, time: number) => void][] = [
    ['written', file => fromOutside(file, outside)],
    ['deleted', file => rmSync(file)],
    ['broken with its time kept', (file, time) => { writeFileSync(file, '{'); utimesSync(file, time, time) }],
    ['written within the same second', (file, time) => { writeFileSync(file, JSON.stringify(outside)); utimesSync(file, time, time) }],
  ]
  for (const [name, change] of cases) {
    const id = name.replaceAll(' ', '-')
    fine(writeChapter(book, id, docOf('Eins'), 0))
    // A disk that counts in whole seconds.
    const second = Math.floor(Date.now() / 1000)
    // Must come before the chapter is read, so that the time handed to the window is the one in
    // whole seconds.
    utimesSync(chapterAt(id), second, second)
    const { mtime } = fine(readChapter(book, id))
    assert.equal(mtime, fine(readChapter(book, id)).mtime)
    change(chapterAt(id), second)
    // Null stands for a file that is gone. The end of the loop checks that it stays gone too.
    const left = existsSync(chapterAt(id)) ? readFileSync(chapterAt(id), 'utf8') : null

    const answer = fine(writeChapter(book, id, docOf('Zwei'), mtime))
    assert.ok('conflict' in answer, name)
    assert.equal(answer.conflict, `${id}.konflikt.json`)
    // Handing back the clash from the last answer tells the library that this version is its own,
    // so it may write into it again. Without that, each save would leave one more version.
    const again = fine(writeChapter(book, id, docOf('Drei'), mtime, answer.clash))
    assert.ok('conflict' in again && again.conflict === answer.conflict, 'the same clash goes into the same version')
    fromOutside(chapterAt(id, '.konflikt.json'), outside)
    const third = fine(writeChapter(book, id, docOf('Vier'), mtime, again.clash))
    assert.ok('conflict' in third && third.conflict === `${id}.2.konflikt.json`, 'unless somebody else wrote into it')
    assert.equal(existsSync(chapterAt(id)) ? readFileSync(chapterAt(id), 'utf8') : null, left, name)
  }
  const appeared = chapterAt('neu')
  writeFileSync(appeared, JSON.stringify(outside))
  // The 0 claims that no file was there, yet one has appeared, so this too is a conflict.
  assert.ok('conflict' in fine(writeChapter(book, 'neu', docOf('Eins'), 0)))
  // The same file at the end of a link is in another place.
  const away = fine(writeChapter(book, 'fort', docOf('Eins'), 0))
  renameSync(chapterAt('fort'), join(room.root, 'fort'))
  // The content is still the window's own, but the path now leads elsewhere, and the write must
  // not go through the link.
  symlinkSync(join(room.root, 'fort'), chapterAt('fort'))
  assert.ok('mtime' in away && 'conflict' in fine(writeChapter(book, 'fort', docOf('Zwei'), away.mtime)))
})

/** Runs something while a function of the file system does something else for one file. */
function during<T>(name: 'statSync' | 'renameSync' | 'readFileSync', file: string, other: (real: () => unknown) => unknown, run: () => T): T {
  // Fetched before the replacement, since afterwards the same name would lead back into the mock.
  const real = fs[name] as (...args: unknown[]) => unknown
  // Only calls that have exactly this path among their arguments are diverted. The other function
  // receives the real call and decides whether it runs, and whether before or after its own work.
  const mocked = mock.method(fs, name, (...args: unknown[]) => args.includes(file) ? other(() => real(...args)) : real(...args))
  // Named imports from node:fs see a replaced function only after this call. Without it, the
  // library would go on using the real one.
  syncBuiltinESMExports()
  // Everything is put back as soon as run returns or throws, so run has to be synchronous.
  try { return run() } finally {
    mocked.mock.restore()
    syncBuiltinESMExports()
  }
}

test('a chapter that another device writes in the same moment, or that the system does not show, is not written over', () => {
  const file = chapterAt('a')
  const theirs = JSON.stringify({ format: 17, ...docOf('Von drüben') })
  // The other text lands right after our rename, before the library can look at its own file
  // again. The write still reports success, but the time it returns must not pass for that of the
  // foreign text, or the next save would replace it.
  const first = during('renameSync', file, rename => { rename(); writeFileSync(file, theirs) }, () => fine(writeChapter(book, 'a', docOf('Eins'), 0)))
  assert.ok('mtime' in first && 'conflict' in fine(writeChapter(book, 'a', docOf('Zwei'), first.mtime)))

  const refuse = () => { throw Object.assign(new Error('held'), { code: 'EACCES' }) }
  during('statSync', file, refuse, () => {
    // Nor is it taken for a chapter never written in.
    assert.equal(fine(readChapter(book, 'a')).words, 2)
    // A refused statSync must not be read as a missing file, which the time 0 would match.
    assert.ok('conflict' in fine(writeChapter(book, 'a', docOf('Drei'), 0)))
  })
  assert.equal(readFileSync(file, 'utf8'), theirs)
})

test('what another device lays down while ours is being flushed stays: a chapter goes beside it, an order is merged', () => {
  const meanwhile = (file: string, value: object) => <T>(write: () => T): T => {
    // Works once: the first flush takes the mock away before it writes, so that writing from
    // outside does not set it off again. The foreign file then lies there before our write is
    // complete, after any check made ahead of the flush.
    const flush = mock.method(fs, 'fsyncSync', () => { flush.mock.restore(); syncBuiltinESMExports(); fromOutside(file, value) })
    syncBuiltinESMExports()
    return write()
  }
  const first = fine(writeChapter(book, 'a', docOf('Eins'), 0))
  assert.ok('mtime' in first)
  const second = meanwhile(chapterAt('a'), { format: 17, ...docOf('Von drüben') })(() => fine(writeChapter(book, 'a', docOf('Mein Wort'), first.mtime)))
  assert.deepEqual(['conflict' in second, fine(readChapter(book, 'a')).words, fine(secondsOf(book, 'a'))[0].words], [true, 2, 2])

  const { tree, mtime } = write([chapter('a')])
  // The base holds only a, our tree puts b before it, and the other side renames it. Both changes
  // have to be in the result.
  const written = meanwhile(index(), { format: 1, tree: [chapter('a', 'Anfang')] })(() => write([chapter('b'), chapter('a')], { tree, mtime }))
  assert.deepEqual(written.tree.map(node => node.title), ['b', 'Anfang'])
})

test('what another device writes while a chapter or the tree is being read is never taken for what was read', () => {
  // Lets the real read finish and changes the file before handing over the old content. A time
  // taken only afterwards would belong to the new text and hide the change from the next write.
  const changed = (file: string, value: unknown) => (read: () => unknown) => {
    const before = read()
    fromOutside(file, value)
    return before
  }
  fine(writeChapter(book, 'a', docOf('Eins'), 0))
  const { mtime } = during('readFileSync', chapterAt('a'), changed(chapterAt('a'), { format: 17, ...docOf('Von drüben') }), () => fine(readChapter(book, 'a')))
  assert.ok('conflict' in fine(writeChapter(book, 'a', docOf('Zwei'), mtime)))

  write([chapter('a', 'Eins')])
  const tree = during('readFileSync', index(), changed(index(), { format: 1, tree: [chapter('a', 'Anfang')] }), read)
  // Tree and base both carry the old title, so the window has changed nothing and the title from
  // outside must come through.
  assert.equal(write(tree.tree, tree).tree[0].title, 'Anfang')
})

test('second versions are found, kept, thrown away and laid back', async () => {
  const id = fine(createChapter(book, docOf('Eins'))).id
  write([chapter(id)])
  fine(putSeconds(book, id, [docOf('die neue hier'), docOf('alt')]))
  fromOutside(chapterAt('weg', '.konflikt.json'), { format: 17, ...docOf('ganz allein') })
  // Neither of these two files adds to the count of 2 below.
  for (const suffix of ['.1.konflikt.json', '.02.konflikt.json']) writeFileSync(chapterAt(id, suffix), '{')
  fromOutside(chapterAt(id, '.2.konflikt.json'), json(chapterAt(id, '.2.konflikt.json')))

  const { counts, lone } = fine(seconds(book))
  // Versions whose chapter has no file are not in counts but listed as lone, with their number and
  // words.
  assert.deepEqual([counts, lone.find(one => one.id === 'weg')], [{ [id]: 2 }, { id: 'weg', count: 1, words: 2 }])
  const [newest, oldest] = fine(secondsOf(book, id))
  assert.deepEqual([newest.words, oldest.words], [3, 1])
  // Makes a new chapter out of the version, with an empty title. The version itself stays, as the
  // single one that trashSeconds finds later shows.
  const { made } = fine(keepSecond(book, id, newest.name))
  assert.deepEqual([made.title, made.words, fine(readChapter(book, made.id)).words], ['', 3, 3])

  // The time has to match the version that was looked at. A single millisecond off is answered
  // with changed, and nothing is thrown away.
  assert.equal(codeOf(await trashSecond(book, id, oldest.name, oldest.mtime - 1)), 'changed')
  // The chapter's own file is not a version, so it cannot be thrown away by this route.
  assert.equal(codeOf(await trashSecond(book, id, `${id}.json`, oldest.mtime)), 'unknown')
  assert.deepEqual(await trashSecond(book, id, oldest.name, oldest.mtime), { trashed: true })
  // Throwing away what is already gone is no failure, only a false.
  assert.deepEqual(await trashSecond(book, id, oldest.name, oldest.mtime), { trashed: false })
  const { docs } = fine(await trashSeconds(book, id))
  assert.equal(docs.length, 1)
  assert.deepEqual(fine(secondsOf(book, id)), [])
  // The documents returned by trashSeconds are enough to undo it. As no version is left by then,
  // the numbering starts again at the name without a number.
  fine(putSeconds(book, id, docs))
  assert.deepEqual(fine(secondsOf(book, id)).map(version => version.name), [`${id}.konflikt.json`])
})

test('what a sync client kept as a conflicted copy of a chapter is a second version of it, and never a chapter', () => {
  const id = fine(createChapter(book, docOf('Hier'))).id
  write([chapter(id)])
  const chapterOf = (text: string) => JSON.stringify({ format: 17, ...docOf(text) })
  const copies = [' (conflicted copy 2026-12-31)', '-LAPTOP', '.sync-conflict-20261231-235959-ABC', '.konflikt (1)']
  for (const copy of copies) writeFileSync(chapterAt(id, `${copy}.json`), chapterOf(`Dort${copy}`))
  // Says the same as the chapter, so it is not counted as a version. The broken one after it is
  // not counted either, but its file has to stay.
  writeFileSync(chapterAt(id, ' (1).json'), chapterOf('Hier'))
  writeFileSync(chapterAt(id, ' (2).json'), '{')
  assert.equal(shape(read().tree), id)
  assert.deepEqual(fine(seconds(book)).counts, { [id]: copies.length })
  const texts = fine(secondsOf(book, id)).map(({ name }) => fine(readSecond(book, id, name)).doc.blocks[0].runs[0].t)
  // Both sides are sorted, because the order of the versions does not matter here.
  assert.deepEqual(texts.sort(), copies.map(copy => `Dort${copy}`).sort())
  assert.ok(existsSync(chapterAt(id, ' (2).json')))
  // The chapter now differs from the copy that once matched it, yet the count must stay at four.
  fine(writeChapter(book, id, docOf('Hier weiter'), fine(readChapter(book, id)).mtime))
  assert.deepEqual(fine(seconds(book)).counts, { [id]: copies.length }, 'what said the same once is no news later')
})

test('the words of a save that ended with the program lie beside the chapter, unless it was written since', () => {
  // The call returns only after the child has ended, so this is the number of a process that no
  // longer runs.
  const dead = spawnSync('true').pid
  const counted = ([process.pid, dead] as const).map(pid => {
    const [older, newer] = ['alt', 'neu'].map(() => fine(createChapter(book, docOf('Hier'))).id)
    for (const id of [older, newer]) fromOutside(chapterAt(id, `.json.${pid}.tmp`), { format: 17, ...docOf('Hier und mehr') })
    // This time lies in 2001, long before the chapter was written. The other leftover is newer
    // than its chapter.
    utimesSync(chapterAt(older, `.json.${pid}.tmp`), 1e9, 1e9)
    const words = [older, newer].map(id => fine(secondsOf(book, id)).map(({ words }) => words))
    rmSync(chapterAt(older))
    return [...words, fine(secondsOf(book, older)).length]
  })
  // A leftover of the running process counts for nothing, as that save may still be under way. Of
  // the dead process only the newer one counts, with its three words. The old one does not show up
  // even after its chapter has been deleted.
  assert.deepEqual(counted, [[[], [], 0], [[], [3], 0]])
})

test('the conflicted copy of an order gives chapters that came with it their titles and places, and is read once', () => {
  const [a, b, c] = ['a', 'b', 'c'].map(text => fine(createChapter(book, docOf(text))).id)
  // Only a gets an entry. The files of b and c exist but have neither title nor place, which is
  // what the copies can supply.
  write([chapter(a, 'Mein Titel')])
  const copies = ['index (conflicted copy 2026-12-31).json', 'index-LAPTOP.json'].map(name => join(book, 'manuscript', name))
  writeFileSync(copies[0], JSON.stringify({ format: 1, tree: [chapter(a, 'Alt'), section('Dort', chapter(b, 'Neu')), chapter('gone', 'Gelöscht')] }))
  // One that is still being laid is no chapter either.
  writeFileSync(copies[1], '{ "format": 1, "tr')
  assert.equal(read().tree.length, 3)
  writeFileSync(copies[1], JSON.stringify({ format: 1, tree: [chapter(c, 'Noch eins'), chapter(a, 'Alt')] }))
  const found = read()
  // Reading does not take anything from the copies yet. Titles and places come in with the next
  // write.
  assert.deepEqual(found.tree.map(({ title }) => title), ['Mein Titel', '', ''])
  const { tree, merged } = write(found.tree, found)
  const said = (nodes: TreeEntry[]): string => nodes.map(node => 'items' in node ? `${node.title}(${said(node.items as TreeEntry[])})` : node.title).join(' ')
  // Our own title for a wins over the old one, and the entry without a chapter file is left out.
  // Both copies are gone afterwards, so they cannot have an effect a second time.
  assert.deepEqual([said(tree), merged, copies.some(copy => existsSync(copy))], ['Mein Titel Dort(Neu) Noch eins', true, false])
})

test('an old copy of an order changes nothing about chapters that the author has placed, and takes back no deletion', () => {
  const [a, b, c, d] = ['a', 'b', 'c', 'd'].map(text => fine(createChapter(book, docOf(text))).id)
  // A chapter without a title still counts as placed if it carries marks like these, so the copy
  // may not move it.
  const seen = { pages: 1, caret: [0, 1] }
  const mine = [chapter(a, '', seen), section('teil', chapter(b, '', seen)), chapter(c, 'Drei')]
  // The base still has d while mine does not, which makes d a deletion by the author. Its file is
  // still there during the next write, so the copy could bring it back.
  const before = write([...mine, chapter(d, 'Weg')])
  const copy = join(book, 'manuscript/index (conflicted copy).json')
  writeFileSync(copy, JSON.stringify({ tree: [chapter(b, ''), section('alt', { ...chapter(c, 'Alt'), role: 'epilogue' }), chapter(d, 'Weg'), section('teil', chapter(a, ''))] }))
  const { renameSync } = fs
  // Keeps the copy from being moved away, so the first write has to leave it behind. The function
  // taken out beforehand does the work for all other files.
  const refusal = mock.method(fs, 'renameSync', (from: string, to: string) => { if (from === copy) throw new Error('held'); renameSync(from, to) })
  syncBuiltinESMExports()
  const { tree } = write(mine, before)
  rmSync(chapterAt(d))
  refusal.mock.restore()
  syncBuiltinESMExports()
  // The second write meets the same copy again, now free to be moved. It must come to the same
  // tree and clear the copy away.
  assert.deepEqual(tree, write(mine).tree)
  assert.deepEqual([shape(tree), existsSync(copy)], [`${a} teil(${b}) ${c}`, false])
})

test('a copy that an earlier version took for a chapter stays that chapter', () => {
  const id = fine(createChapter(book, docOf('Hier'))).id
  const own = `${id}-LAPTOP`
  writeFileSync(chapterAt(own), JSON.stringify({ format: 17, ...docOf('Dort weiter') }))
  write([chapter(id), chapter(own)])
  // The name looks like a copy of the first chapter, but the tree has an entry for it, and that
  // decides: it is no version and reads as a chapter.
  assert.deepEqual([fine(seconds(book)).counts, fine(secondsOf(book, id)), fine(readChapter(book, own)).words], [{}, [], 2])
})

test('chapters are made from entries, and one that does not read stops them', async () => {
  const entry = (title: string, text: string) => ({ ...chapter('old', title, { place: 40, caret: [0, 1], titled: true }), ...docOf(text) })
  const answer = addChapters(book, [{ ...section('teil', entry('Eins', 'a b c'), entry('Zwei', 'd')) }])
  assert.ok(!('error' in answer))
  const [part] = answer.made
  assert.ok(part.type === 'section' && part.id !== 'teil')
  // Title and its mark are carried over, while place and caret are dropped and the counts taken
  // from the text. The ids are new, so adding the same entries again cannot collide with the old
  // ones.
  assert.deepEqual(part.items.map(({ id: _, ...rest }) => rest), [
    { type: 'chapter', title: 'Eins', titled: true, words: 3, chars: 5, tight: 3 },
    { type: 'chapter', title: 'Zwei', titled: true, words: 1, chars: 1, tight: 1 },
  ])
  const stopped = addChapters(book, [entry('Eins', 'a'), chapter('b')])
  // The answer holds both the error and what was made before it, so the caller can still place the
  // first chapter.
  assert.ok('made' in stopped && 'error' in stopped && stopped.made.length === 1)
  assert.equal(codeOf(addChapters(book, [])), 'field')

  write(answer.made)
  // The third chapter is the one made before the stop above: it has a file but no entry, and so
  // hangs on the foot.
  assert.deepEqual(preview(book), { count: 3, lines: ['a b c'] })
  assert.deepEqual(await trashChapter(book, part.items[0].id), { trashed: true })
  assert.deepEqual(await trashChapter(book, part.items[0].id), { trashed: false })
  // No write in this test may leave its temporary file behind.
  assert.equal(readdirSync(join(book, 'manuscript')).some(name => name.endsWith('.tmp')), false)
})
