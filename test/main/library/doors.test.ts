/*
 * Calls the doors the way a window does and checks their answers, the events windows hear and the
 * hooks add-ons hear. Stage, room, project and settings are set up once and shared, so later tests
 * work on what earlier ones left behind. Reading the stage's events or splicing an array empties
 * it, which keeps each case apart from the one before.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { libraryDoors } from '../../../src/main/doors/library'
import { manuscriptDoors } from '../../../src/main/doors/manuscript'
import { settingsDoors } from '../../../src/main/doors/settings'
import { windowDoors } from '../../../src/main/doors/window'
import { layHooks } from '../../../src/main/library'
import { all, load, put } from '../../../src/main/settings'
import { openStage } from '../doors/stage'
import { docOf, fine, openRoom, volume } from './room'

/** What the desktop was asked to open or show. */
const asked: [act: string, target: string][] = []
/**
 * Requests to the desktop are only recorded, so running the tests opens nothing.
 */
const stage = openStage({ open: async target => void asked.push(['open', target]), reveal: async target => void asked.push(['reveal', target]) })
const room = openRoom()
load(join(room.root, 'data'))
const { project, book } = volume(room.root)
const { page } = stage
const { books, library } = libraryDoors
const { manuscript, clip } = manuscriptDoors
const laterTurn = () => new Promise(done => setImmediate(done))

test('windows hear of a write that others show, and of no refused one', async () => {
  const cover = join(room.root, 'a.png')
  writeFileSync(cover, Buffer.from('\x89PNG\r\n\x1A\n and more', 'latin1'))
  // Each act is paired with the events it must cause. An empty title is refused and stays silent;
  // creating a binder succeeds and is silent too, as the check after the loop shows.
  const cases: [act: () => unknown, heard: string[]][] = [
    [() => books.set(page, book, { title: 'Neu' }), ['library.onChanged']],
    [() => books.set(page, book, { title: '' }), []],
    [() => books.cover(page, book, cover), ['library.onChanged']],
    [() => books.image(page, book, cover), []],
    [() => library.rename(page, project, 'Anders'), ['library.onChanged']],
    [() => books.create(page, project, 'Arbeit', 'binder', [{ title: 'Deckblatt', unnumbered: true }]), []],
    [() => clip.copy(page, book, []), []],
    [() => clip.copy(page, book, [{ type: 'chapter', id: 'a', title: '' }]), ['clip.onChanged']],
  ]
  for (const [act, heard] of cases) {
    await act()
    assert.deepEqual(stage.kinds(), heard, String(act))
  }
  const binder = books.list(page, project)[1]
  assert.equal(fine(manuscript.read(page, binder.dir)).tree[0].title, 'Deckblatt')
})

test('only web addresses leave the program, and no letter takes a file along', async () => {
  const openWeb = windowDoors.openWeb as (from: typeof page, url: string) => Promise<boolean>
  // The address is trimmed and normalised before it leaves: the host becomes lower case and the
  // quote mark `%22`. From the letter both `attach` and `%61ttachment` are dropped, the second
  // being "attachment" with its first letter escaped, so names are compared after decoding.
  // Subject and body stay.
  const opened: [given: string, address: string | null][] = [
    [' https://Example.org/a"b', 'https://example.org/a%22b'], ['file:///etc/passwd', null], ['calc', null],
    ['mailto:a@b.org?subject=A%20b&attach=/home/a/.ssh/id&%61ttachment=x&body=c', 'mailto:a@b.org?subject=A%20b&body=c'],
  ]
  // A refused address must answer false and also leave `asked` empty.
  for (const [given, address] of opened) assert.deepEqual([await openWeb(page, given), asked.splice(0)], [address !== null, address === null ? [] : [['open', address]]], given)

  const show = windowDoors.showInFolder as (from: typeof page, target: string) => Promise<boolean>
  // On macOS a folder ending in `.app` is a program, and opening it would start it. It is
  // therefore shown in its parent folder instead.
  const program = volume(room.root, 'Roman.app').project
  for (const folder of [project, program]) await show(page, folder)
  assert.deepEqual(asked, [['open', project], ['reveal', program]])
})

test('a folder for backups inside the project is refused with its reason', () => {
  // The backup folder is judged against the project that is open, so that has to be set first.
  put({ lastPlace: { project, book } })
  // The answer is only false; the reason reaches the window as an event.
  assert.equal(settingsDoors.set(page, 'backupDir', project), false)
  assert.deepEqual(stage.heard(), [['backup.onBroke', { folder: project, code: 'inside' }]])
  assert.equal(all().backupDir, null)
})

test('a folder typed without its whole path is taken neither for backups nor for projects', () => {
  const before = all()
  // Both keys are refused, but only the backup folder sends an event, here without a code. The
  // settings must equal the copy taken before.
  for (const key of ['backupDir', 'newProjectDir'] as const) assert.equal(settingsDoors.set(page, key, 'Romane'), false, key)
  assert.deepEqual([stage.heard(), all()], [[['backup.onBroke', { folder: 'Romane' }]], before])
  assert.deepEqual(library.create(page, { name: 'Winter', author: '', parent: 'Romane' }), { error: { code: 'noParent' } })
})

test('add-ons hear of a new shape, a chapter gone into and changed text, after the answer', async () => {
  const told: unknown[] = []
  let before = -1
  layHooks({
    treeShaped: () => told.push('shape'),
    chapterOpened: entry => told.push(entry()),
    // Runs while the old text can still be read, so `before` holds the old word count.
    // `chapterChanged` then reads the new one, which gives 0 and 2 for "zwei Worte".
    chapterWriting: (_book, id) => { before = fine(manuscript.chapter(page, book, id as string)).words },
    chapterChanged: (_book, id) => told.push([id, before, fine(manuscript.chapter(page, book, id)).words]),
  })
  const tree = (place: number, title = 'Eins') => [{ type: 'chapter' as const, id: 'a', title, place, caret: [0, 1] as [number, number] }]
  // Going into the chapter is told once, with its entry. A new `place` alone is no new shape, but
  // a new title is. The last write still carries time 0 although the chapter has been saved in
  // between, so it changes nothing and tells nothing.
  const steps: [act: () => unknown, told: unknown[]][] = [
    [() => manuscript.write(page, book, tree(0), 'a', null, null as never), ['shape', { type: 'chapter', id: 'a', title: 'Eins', words: 0, place: 0, chars: 0, tight: 0, caret: [0, 1] }]],
    [() => manuscript.write(page, book, tree(70), 'a', null, null as never), []],
    [() => manuscript.write(page, book, tree(70, 'Neu'), 'a', null, null as never), ['shape']],
    [() => manuscript.writeChapter(page, book, 'a', docOf('zwei Worte'), 0), [['a', 0, 2]]],
    [() => manuscript.writeChapter(page, book, 'a', docOf('fremd'), 0), []],
  ]
  for (const [act, expected] of steps) {
    act()
    // Checked before giving up the turn: a hook that ran inside the call would already have left
    // something here.
    assert.deepEqual(told, [], 'the window has its answer first')
    await laterTurn()
    assert.deepEqual(told.splice(0), expected, String(act))
  }
})
