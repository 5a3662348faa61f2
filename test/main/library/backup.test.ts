/*
 * Tests backups from their content and names to tidying and rhythm. Each test starts with a fresh
 * room whose settings name the open project and a backup folder, and it steers the backups mostly
 * by changing settings with `put`. The callbacks given to `openBackups` write each outcome into
 * `heard` and pass it to `told`, through which a test can wait for the next report. Tests that
 * mock the clock reset it at their end, because the mock is shared.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import promises from 'node:fs/promises'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { beforeEach, mock, test } from 'node:test'
import {
  addProject, armBackup, backupFits, closeBackup, createChapter, layHooks, listBooks, openBackups, putImage, readChapter, readTree,
  removeProject, runBackup, writeTree,
} from '../../../src/main/library'
import { tidy } from '../../../src/main/library/backup'
import { stampOf, timeOf } from '../../../src/main/library/backupname'
import { load, put } from '../../../src/main/settings'
import { docOf, fine, json, openRoom, volume } from './room'

let room: ReturnType<typeof openRoom>
let project: string
let book: string
let heard: string[]
let saved: number
/**
 * Does nothing until `passTo` puts a promise's resolver here.
 */
let told = (_: unknown) => {}
const hear = (what: string) => {
  heard.push(what)
  told(what)
}
const home = () => join(room.root, 'sicher', 'Roman')
/**
 * The folder may be missing before the first backup, which counts as none. Names start with year,
 * month and day, so sorting them puts them in order of time.
 */
const backups = () => existsSync(home()) ? readdirSync(home()).sort() : []

beforeEach(() => {
  room = openRoom()
  load(join(room.root, 'data'))
  ;({ project, book } = volume(room.root))
  put({ lastPlace: { project, book }, backupDir: join(room.root, 'sicher') })
  heard = []
  saved = 0
  openBackups({
    save: async () => { saved++ },
    done: () => hear('done'),
    // A missing folder, an error code and an error without a code become "no folder", the code
    // itself and an empty string.
    broke: ({ folder, code }) => hear(folder === null ? 'no folder' : code ?? ''),
  })
})

test('a backup holds everything and opens as a project', async () => {
  const id = fine(createChapter(book, docOf('Alles noch da'))).id
  fine(writeTree(book, [{ type: 'chapter', id, title: 'Eins' }]))
  // In latin1 `\x89` stays a single byte; as UTF-8 it would become two and the PNG signature would
  // be lost.
  const picture = fine(putImage(book, Buffer.from('\x89PNG\r\n\x1A\n and more', 'latin1'))).name
  const files = ['notizen.txt', 'books/Band eins/manuscript/x.konflikt.json', 'books/Band eins/manuscript/index.json.bak']
  // The conflict copy and the `.bak` file belong in a backup; the `.tmp` file laid beside them
  // must be left out.
  for (const file of [...files, 'books/Band eins/manuscript/x.json.12.tmp']) writeFileSync(join(project, file), 'x')
  layHooks({ chapterTexts: (_dir, formats) => formats.map(format => ({ format, name: `01 Eins.${format}`, text: 'Alles' })) })
  put({ backupMarkdown: true, backupText: true })

  await runBackup(true)
  assert.deepEqual([heard, saved, backups().length], [['done'], 1, 1])
  const copy = join(home(), backups()[0])
  for (const file of [...files, `books/Band eins/images/${picture}`, 'markdown/Band eins/01 Eins.md', 'text/Band eins/01 Eins.txt']) {
    assert.ok(existsSync(join(copy, file)), file)
  }
  assert.equal(readdirSync(join(copy, 'books/Band eins/manuscript')).some(name => name.endsWith('.tmp')), false)

  fine(addProject(copy))
  const [volume] = listBooks(copy)
  assert.equal(fine(readTree(volume.dir)).tree[0].title, 'Eins')
  assert.equal(fine(readChapter(volume.dir, id)).words, 3)
})

test('backups of one minute have names that rise, and the one just taken always stays', async () => {
  // Months count from 0, so 2 is March. The clock stands still for all three runs: the first name
  // has the minute only, the second adds the 30 seconds, and the third moves on to 31 because 30
  // was already used.
  mock.timers.enable({ apis: ['Date'], now: new Date(2026, 2, 1, 12, 0, 30) })
  put({ backupKeep: 1 })
  for (const name of ['2026-03-01 12-00', '2026-03-01 12-00-30', '2026-03-01 12-00-31']) {
    await runBackup(true)
    assert.deepEqual(backups(), [name])
  }
  // A journey west: by their names all others are newer.
  mock.timers.setTime(new Date(2026, 2, 1, 7, 0).getTime())
  await runBackup(true)
  assert.deepEqual(backups(), ['2026-03-01 07-00'])
  mock.timers.reset()
})

test('old backups go by number or by age, and only the project\'s own', async () => {
  const now = new Date(2026, 5, 15, 12, 30).getTime()
  mock.timers.enable({ apis: ['Date'], now })
  const { created } = json(project, 'project.json')
  // A record with the project's own `created` value makes a folder one of its backups; the name
  // alone does not.
  const lay = (name: string, record: unknown = { created }) => {
    mkdirSync(join(home(), name), { recursive: true })
    writeFileSync(join(home(), name, 'project.json'), JSON.stringify(record))
  }
  const ago = (minutes: number) => stampOf(new Date(now - minutes * 60_000))
  // These four must survive both tidyings: a name without a time, a name with text after its time,
  // a record with another `created`, and a record that has none.
  const kept = ['notes', `${ago(1)} und mehr`, '2019-01-01 10-00', '2019-01-01 11-00']
  lay(kept[0])
  lay(kept[1])
  lay(kept[2], { created: 'another project of that name' })
  lay(kept[3], [])
  const [hour, day] = [60, 1440]
  const own = [5, 20, hour + 31, hour + 35, 2 * day, 2 * day + 3, 31 * day].map(ago)
  for (const name of own) lay(name)

  // Seen from 12:30, the backups from 12:25 and 12:10 both stay. Of 10:59 and 10:55 the newer
  // stays, and so does the newer of the two from two days ago. The last one is 31 days old and
  // past the limit of 30.
  assert.deepEqual(await tidy(project, join(room.root, 'sicher'), own[0], 'age', 30), [own[3], own[5], own[6]])
  // Four are left, and `own[4]` is passed as the one just taken. It stays although it is the
  // oldest and counts towards the two, which leaves room only for the newest.
  assert.deepEqual(await tidy(project, join(room.root, 'sicher'), own[4], 'count', 2), [own[1], own[2]])
  assert.deepEqual(backups(), [...kept, own[0], own[4]].sort())
  // A single trailing space makes a name no time at all. `now` has no seconds, so turning it into
  // a name and back loses nothing.
  assert.deepEqual([timeOf('2026-06-15 12-30'), timeOf('2026-06-15 12-30 '), timeOf(ago(0))], [now, null, now])
  mock.timers.reset()
})

test('a backup that refuses to go is gone with the next tidying', async () => {
  put({ backupKeep: 1 })
  await runBackup(true)
  // Fails only for paths with `.gone` in them; for other paths the mock deletes nothing and
  // reports success.
  const refusal = mock.method(promises, 'rm', async (path: string) => { if (path.includes('.gone')) throw new Error('held') })
  syncBuiltinESMExports()
  await runBackup(true)
  // `backups()` lists whatever lies in the folder, so what could not be deleted still counts here.
  // The next run has to clear it along with the older backup.
  assert.equal(backups().length, 2)
  refusal.mock.restore()
  syncBuiltinESMExports()
  await runBackup(true)
  assert.equal(backups().length, 1)
})

test('a backup the author works in as a project is no longer tidied away', async () => {
  mock.timers.enable({ apis: ['Date'], now: new Date(2026, 2, 1, 12, 0) })
  await runBackup(true)
  const [opened] = backups()
  fine(addProject(join(home(), opened)))
  put({ backupKeep: 1 })
  for (const minute of [1, 2]) {
    mock.timers.setTime(new Date(2026, 2, 1, 12, minute).getTime())
    await runBackup(true)
  }
  // The opened backup does not use up the one place that `backupKeep` allows, so 12-01 goes and
  // 12-02 stays beside it.
  assert.deepEqual(backups(), [opened, '2026-03-01 12-02'])
  // Also when it has left the library again.
  fine(await removeProject(join(home(), opened), false))
  await runBackup(true)
  assert.equal(backups()[0], opened)
  mock.timers.reset()
})

test('no backup goes into the project it is of', async () => {
  // The last entry is a link to the first, so comparing the paths as text would not be enough.
  const inside = [join(room.root, 'work'), project, join(project, 'sicher'), join(room.root, 'link')]
  symlinkSync(join(room.root, 'work'), inside[3])
  for (const folder of inside) {
    assert.equal(backupFits(folder), false, folder)
    put({ backupDir: folder })
    heard = []
    await runBackup(true)
    assert.deepEqual(heard, ['inside'])
  }
  // The refusal has to come before anything is created: not even the folder `sicher` may appear in
  // the project.
  assert.deepEqual(readdirSync(project).sort(), ['books', 'project.json'])
  assert.ok(backupFits(join(room.root, 'sicher')))
})

test('the rhythm keeps its beat whatever else is set, and stops after three failures', async () => {
  // Only the interval and the date are mocked. File work and promises run in real time, so a tick
  // starts a backup but does not finish it.
  mock.timers.enable({ apis: ['setInterval', 'Date'], now: new Date(2026, 2, 1, 12, 0) })
  const pass = (minutes: number) => mock.timers.tick(minutes * 60_000)
  // `told` is set before the clock moves, so a report cannot slip by before anyone waits for it.
  const passTo = (minutes: number) => new Promise(done => { told = done; pass(minutes) })
  put({ backup: true, backupEvery: 5 })
  armBackup()
  pass(4)
  put({ lastView: { view: 'desk' } })
  // Four minutes have passed and one is still to come. If arming again started the count anew, no
  // backup would come at minute five and the test would hang.
  armBackup()
  await passTo(1)

  const blocked = join(room.root, 'blocked')
  // A plain file stands where the backup folder should be, so each attempt fails with "write".
  writeFileSync(blocked, '')
  put({ backupDir: blocked })
  armBackup()
  for (let count = 0; count < 3; count++) await passTo(5)
  // Twenty minutes hold four beats, yet nothing may be added to `heard`, even after arming again
  // with the same settings. Only the change of folder below starts the rhythm again.
  pass(20)
  armBackup()
  pass(20)
  put({ backupDir: join(room.root, 'sicher') })
  armBackup()
  await passTo(5)
  assert.deepEqual(heard, ['done', 'write', 'write', 'write', 'done'])

  // The folder is back: the first backup by hand that succeeds there sets the rhythm going again.
  put({ backupDir: blocked })
  armBackup()
  for (let count = 0; count < 3; count++) await passTo(5)
  rmSync(blocked)
  heard = []
  await runBackup(true)
  await passTo(5)
  assert.deepEqual(heard, ['done', 'done'])
  mock.timers.reset()
})

test('a backup on closing is taken only where that is the rhythm; one by hand asks for a folder', async () => {
  put({ backup: true })
  await closeBackup()
  assert.equal(backups().length, 0)
  put({ backupEvery: 'close' })
  await closeBackup()
  assert.equal(backups().length, 1)
  put({ backupEvery: 15 })
  // Not awaited, so that closing meets a backup under way. The loop waits until its unfinished
  // folder shows up as the second entry. The rhythm is no longer "close", so `closeBackup` takes
  // none of its own and only waits.
  const running = runBackup(false)
  while (backups().length < 2) await new Promise(setImmediate)
  await closeBackup()
  assert.ok(!backups().some(name => name.endsWith('.tmp')), 'one under way is waited for')
  await running
  put({ backupDir: null })
  heard = []
  await runBackup(false)
  await runBackup(true)
  // One report from two runs: without a folder, the run started with `false` stays silent and only
  // the one by hand asks.
  assert.deepEqual(heard, ['no folder'])
  put({ lastPlace: { project: null, book: null } })
  await runBackup(true)
  // With no project open there is nothing to back up, and even a run by hand reports nothing.
  assert.equal(heard.length, 1)
})
