/*
 * Exercises the settings store through its calls to set, put, reset and undo, and compares three
 * things: the values in memory, the file on disk and the steps kept for undo. Each test starts in
 * a new user-data folder with defaults loaded and no steps. Failing disks are played by replacing
 * functions on the fs module and then syncing its named exports, so that modules which import them
 * by name meet the failure too. Several tests have another program write the file between two
 * calls, because the store has to join its own change to what it finds there.
 */
import assert from 'node:assert/strict'
import fs, { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, beforeEach, mock, test } from 'node:test'
import { DEFAULTS } from '../../../src/common/settings'
import * as settings from '../../../src/main/settings'
import { steps } from '../../../src/main/settings'

const home = mkdtempSync(join(tmpdir(), 'calvenor-settings-'))
after(() => rmSync(home, { recursive: true, force: true }))
let dir = ''
let count = 0
/**
 * Built at each call, because load moves dir to a new folder.
 */
const file = () => join(dir, 'settings.json')
const onDisk = () => JSON.parse(readFileSync(file(), 'utf8'))
/**
 * A step holds the values to go back to, not the ones that were set.
 */
const kept = () => steps.back.map(step => (step as settings.SettingsStep).values)
const warn = mock.method(console, 'warn', () => {}).mock

/** Lays a file into a fresh user-data folder and loads it. */
function load(stored?: unknown) {
  // A numbered folder per load keeps leftovers such as a .bak file out of the next case. A string
  // is written as it is, which allows broken JSON; without an argument there is no file at all.
  dir = join(home, String(++count))
  mkdirSync(dir)
  if (stored !== undefined) writeFileSync(file(), typeof stored === 'string' ? stored : JSON.stringify(stored))
  return settings.load(dir)
}
beforeEach(() => {
  steps.clear()
  load()
  // Comes after the load, so that warnings from loading are not counted in the test.
  warn.resetCalls()
})

test('a first start holds the defaults and writes no file before something changes', () => {
  assert.deepEqual(settings.all(), DEFAULTS)
  assert.equal(settings.stood(), false)
  // These values are the defaults already. The calls succeed, but they leave neither a file nor a
  // step.
  assert.equal(settings.put({ lang: 'de', theme: 'papier' }), true)
  assert.equal(settings.set('mode', 'auto'), true)
  assert.deepEqual([readdirSync(dir), kept()], [[], []])
  // With false as the second argument the value is written without a step for undo.
  settings.put({ lang: 'en' }, false)
  assert.deepEqual(onDisk(), { ...DEFAULTS, lang: 'en' })
  assert.deepEqual(kept(), [])
  assert.deepEqual(Object.keys(onDisk()), Object.keys(DEFAULTS))
})

test('what is refused is neither held nor written', () => {
  for (const [key, value] of [['uiScale', 105], ['nothing', 1], ['format', 1], ['__proto__', {}]] as const) assert.equal(settings.set(key, value), false, key)
  assert.equal(warn.callCount(), 4)
  // One bad member does not stop the others. The step holds the sheetScale that was changed and
  // not the refused uiScale.
  assert.equal(settings.put({ uiScale: 105, sheetScale: 150 }), true)
  assert.deepEqual([onDisk().uiScale, onDisk().sheetScale, kept()], [100, 150, [{ sheetScale: 100 }]])
})

test('an unusable file is moved aside and nothing in it is lost', () => {
  // The first three are valid JSON but not an object, the last is cut off. All four must end up
  // byte for byte in the .bak file.
  for (const broken of ['12', 'null', '[]', '{"theme":']) {
    load(broken)
    assert.deepEqual(settings.all(), DEFAULTS)
    settings.set('uiScale', 120)
    assert.equal(readFileSync(`${file()}.bak`, 'utf8'), broken)
    assert.equal(onDisk().uiScale, 120)
  }
})

test('a record that a sync client lays only after the start is kept, and what is changed then joins it', () => {
  // The author stands in '/Winter' before the late file names '/Summer'. The next put keeps the
  // 150 from that file and adds its own lang, but the open place does not move.
  settings.standIn('/Winter')
  writeFileSync(file(), JSON.stringify({ ...DEFAULTS, sheetScale: 150, lastPlace: { project: '/Summer' } }))
  settings.put({ lang: 'en' }, false)
  assert.deepEqual([onDisk().sheetScale, onDisk().lang, settings.openPlace().project], [150, 'en', '/Winter'])
})

test('an unusable file that cannot be moved aside is never written over', () => {
  const refusal = mock.method(fs, 'renameSync', () => { throw new Error('held') })
  syncBuiltinESMExports()
  load('not json')
  // The rename works again from here on, so the refusal below comes from what the store remembered
  // while loading.
  refusal.mock.restore()
  syncBuiltinESMExports()
  assert.equal(settings.set('uiScale', 120), false)
  // The value is at its default already, so there is nothing to write and the reset succeeds even
  // now.
  assert.equal(settings.reset(['uiScale']), true)
  assert.deepEqual([settings.all().uiScale, readFileSync(file(), 'utf8'), readdirSync(dir), kept()], [100, 'not json', ['settings.json'], []])
  assert.match(String(warn.calls.at(-1)?.arguments[0]), /sealed/)
})

test('where the author stands holds whatever the disk says, and is written with the next setting', () => {
  const book = '/Winter/books/Schnee'
  settings.set('lang', 'en')
  const refusal = mock.method(fs, 'fsyncSync', () => { throw new Error('full') })
  syncBuiltinESMExports()
  assert.equal(settings.set('lastPlace', { project: '/Winter', book }), false)
  // An ordinary setting that cannot be written falls back to 100, whereas the place set just
  // before is held in spite of the failure.
  assert.equal(settings.set('uiScale', 120), false)
  refusal.mock.restore()
  syncBuiltinESMExports()
  assert.deepEqual([settings.openPlace(), settings.all().uiScale], [{ project: '/Winter', book }, 100])
  // The language is 'en' already, yet this call still writes, because the place is waiting to
  // reach the disk.
  assert.equal(settings.set('lang', 'en'), true)
  assert.deepEqual(onDisk().lastPlace, { project: '/Winter', book })
  // A project that was not there at the start is not open, although the next start tries it again.
  settings.standIn(null)
  assert.deepEqual([settings.openPlace().project, onDisk().lastPlace.project], [null, '/Winter'])
})

test('a turned dial is one step, and an undo brings back where it started', () => {
  let now = 1_000_000
  const clock = mock.method(Date, 'now', () => now)
  // Moves the mocked clock on before each write, by 300 ms unless told otherwise, so that the gap
  // between two writes is exact.
  const write = (key: string, value: unknown, wait = 300) => { now += wait; assert.ok(settings.set(key, value)) }
  for (const scale of [110, 120, 130]) write('uiScale', scale)
  assert.deepEqual(kept(), [{ uiScale: 100 }])
  steps.undo()
  assert.equal(settings.all().uiScale, 100)
  steps.redo()
  assert.equal(onDisk().uiScale, 130)

  write('uiScale', 140)
  write('windowSize', { width: 900, height: 500, maximized: false })
  write('uiScale', 150)
  write('mode', 'dark')
  write('uiScale', 160)
  write('uiScale', 170, 1500)
  write('theme', 'amethyst')
  write('theme', 'papier')
  // The write of 140 follows a redo and opens a step back to 130. The 150 joins it, since
  // windowSize leaves no step between them. The step for mode separates 160, and a pause of 1500
  // ms separates 170. The two themes come 300 ms apart and still make two steps.
  assert.deepEqual(kept().slice(1), [{ uiScale: 130 }, { mode: 'auto' }, { uiScale: 150 }, { uiScale: 160 }, { theme: 'papier' }, { theme: 'amethyst' }])
  clock.mock.restore()
})

test('a reset is one write and one step, and keeps the folders', () => {
  settings.put({ theme: 'amethyst', backupDir: '/backups', newProjectDir: '/books', windowSize: { width: 900, height: 500, maximized: false }, quotes: false })
  steps.clear()
  assert.equal(settings.reset(['theme', 'quotes', 'windowSize', 'backupDir', 'newProjectDir', 'nothing', 'format']), true)
  // The window size is reset without entering the step, the two folders are passed over, and names
  // that cannot be reset do no harm to the rest.
  assert.deepEqual(kept(), [{ theme: 'amethyst', quotes: false }])
  const { theme, quotes, windowSize, backupDir, newProjectDir } = settings.all()
  assert.deepEqual([theme, quotes, windowSize, backupDir, newProjectDir], ['papier', true, DEFAULTS.windowSize, '/backups', '/books'])
  assert.equal(settings.reset('theme'), true)
  assert.equal(kept().length, 1)
})

test('a step whose value is gone passes over, one that cannot be written stays', () => {
  settings.set('mode', 'dark')
  steps.push({ kind: settings.KIND, values: { theme: 'no-longer-shipped' } })
  // This undo uses up the step for the missing theme and nothing more: the step for mode beneath
  // it is still there at the end of the test.
  assert.notEqual(steps.undo(), false)
  assert.equal(settings.all().theme, 'papier')

  rmSync(dir, { recursive: true })
  // A file now stands where the folder was, so nothing can be written below that path.
  writeFileSync(dir, 'no folder any more')
  assert.equal(steps.undo(), false)
  assert.equal(settings.set('quotes', false), false)
  assert.deepEqual([kept(), settings.all().mode, settings.all().quotes], [[{ mode: 'auto' }], 'dark', true])
})

test('a theme that another program wrote is kept and taken over', () => {
  settings.set('quotes', false)
  const outside = (theme: unknown) => writeFileSync(file(), JSON.stringify({ ...onDisk(), theme }))
  outside('amethyst')
  settings.set('uiScale', 110)
  // The write for uiScale leaves the foreign theme on disk but does not yet hold it in memory.
  // That takes a call to takeTheme, which answers true only when there is something new.
  assert.deepEqual([onDisk().theme, settings.all().theme], ['amethyst', 'papier'])
  assert.equal(settings.takeTheme(), true)
  assert.equal(settings.takeTheme(), false)
  assert.equal(settings.all().theme, 'amethyst')

  outside('pink-lady')
  // A theme the author sets wins over the one that was written from outside.
  settings.set('theme', 'papier')
  assert.equal(onDisk().theme, 'papier')
  outside('no such theme')
  assert.equal(settings.takeTheme(), false)
  settings.set('uiScale', 120)
  assert.equal(onDisk().theme, 'papier')
  // Taking over a theme leaves no step. The two uiScale writes stay apart because the step for
  // theme lies between them.
  assert.deepEqual(kept().map(values => Object.keys(values)[0]), ['quotes', 'uiScale', 'theme', 'uiScale'])
})
