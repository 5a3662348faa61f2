/*
 * Writes settings files with chosen members, loads them and checks which values are held, which
 * fall back to the default and how many warnings that costs. All of it goes through read, which
 * lays the file into one shared temporary folder and counts the lines caught from console.warn.
 * The count matters as much as the value: a good value must cost no line, and a refused one
 * exactly one.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, mock, test } from 'node:test'
import { DEFAULTS, type Settings } from '../../../src/common/settings'
import { BARS } from '../../../src/common/toolbar'
import { langs, load, VALID } from '../../../src/main/settings'

const dir = mkdtempSync(join(tmpdir(), 'calvenor-record-'))
after(() => rmSync(dir, { recursive: true, force: true }))
const lines: string[] = []
// Replaces console.warn for the whole run and keeps the first argument of each call, which is what
// the counts rest on.
mock.method(console, 'warn', (...parts: unknown[]) => lines.push(String(parts[0])))

/** What a file with these members is read as, and how many lines that cost. */
function read(stored: object): Settings & { said: number } {
  lines.length = 0
  writeFileSync(join(dir, 'settings.json'), JSON.stringify(stored))
  // Members of an object literal are evaluated in order, so load has already warned when the
  // length is read.
  return { ...load(dir), said: lines.length }
}

test('the defaults pass their own checks, and every key has one', () => {
  // The comparison covers the order of the keys too, so a new setting must stand at the same place
  // in DEFAULTS and VALID. Format is the one key without a check.
  assert.deepEqual(['format', ...Object.keys(VALID)], Object.keys(DEFAULTS))
  for (const [key, check] of Object.entries(VALID)) assert.ok(check(DEFAULTS[key as keyof Settings]), key)
  assert.deepEqual(langs().sort(), ['de', 'en'])
})

test('what fits is held, and what does not takes the default', () => {
  // One digit is appended to five zeros, so this gives six-digit colours for counts up to ten.
  // Seven colours are held, eight are too many.
  const colours = (count: number) => Array.from({ length: count }, (_, at) => `#00000${at}`)
  // Each value is loaded in a file of its own. Many pairs sit on either side of a limit: a
  // bookFont of 129 characters is held and one of 130 is not, a window 828 wide is held and one of
  // 827 is not. The extra member in windowSize is kept rather than refused.
  const cases: [key: keyof typeof VALID, held: unknown[], refused: unknown[]][] = [
    ['theme', ['pink-lady', 'maker.colours/dusk'], ['none-such', 'maker.part/dusk', 'maker.colours/dusk/x', 7]],
    ['uiScale', [50, 200], [105, 210, '100']],
    ['sheetColumns', [5], [0, 6]],
    ['lang', ['en'], ['fr', '../x', 1]],
    ['bookFont', ['', 'x'.repeat(129)], ['x'.repeat(130)]],
    ['quotes', [false], [0, null]],
    ['checks', [{ 'maker.check/long': false }], [{ spelling: true }, { 'maker.check/long': 1 }, []]],
    ['backupEvery', ['close', 60], [10, '15']],
    ['backupKeep', [1, 999], [0, 2.5, 1000]],
    ['backupAge', [365], [60]],
    ['backupDir', [null, '', 'x'.repeat(4096)], ['x'.repeat(4097)]],
    ['windowSize', [{ width: 828, height: 480, maximized: false, more: 1 }], [{ width: 827, height: 480, maximized: false }, { width: 900, height: 500 }]],
    ['sidebarWidth', [0, 180, 400], [100, 401]],
    ['settingsPlace', [{ zone: 'general', cat: 'maker.check/category', scroll: 5 }], [{ zone: 'general', cat: 'UI', scroll: 0 }]],
    ['lastPlace', [{}, { project: '/a', book: null }], [{ project: null, book: null, view: 'x' }]],
    ['lastView', [{ view: 'addon', addon: null }], [{ view: 'Addon' }, { constructor: 'x' }]],
    ['inkColours', [colours(7)], [colours(8), ['#00000a']]],
    ['layout', [{ manuscript: { book: { sheetShift: -1 }, binder: {} } }], [{ manuscript: { book: { sheetShift: 1.2 } } }, { manuscript: { other: {} } }, { desk: {} }]],
    ['panels', [null, [], ['finds', 'maker.panel']], ['finds', {}]],
    ['toolsets', [[], [{ id: 'mine', name: 'Mine', tools: ['bold'] }]], [[{ id: 'mine' }], {}]],
  ]
  for (const [key, held, refused] of cases) {
    // The array is filled from left to right, so the length is read after this value's load.
    for (const value of held) assert.deepEqual([read({ [key]: value })[key], lines.length], [value, 0], `${key} ${JSON.stringify(value)}`)
    for (const value of refused) assert.deepEqual([read({ [key]: value })[key], lines.length], [DEFAULTS[key], 1], `${key} ${JSON.stringify(value)}`)
  }
})

test('one bad entry does not cost the rest', () => {
  const { keys, panels, toolsets, said } = read({
    format: 7,
    unknown: true,
    keys: { tree: 'F7', annex: '', 'maker.addon/run': 'Ctrl+Alt+G', half: 'Ctrl+Z', nobody: 'F6', focus: 'ctrl+n' },
    panels: ['finds', 'finds', 'x', 7],
    toolsets: [{ id: 'standard', tools: ['bold', 'no such tool'] }],
  })
  // An empty binding is a valid value and stays, as does a key that belongs to an add-on. The
  // other three entries are dropped one by one without costing their neighbours.
  assert.deepEqual(keys, { tree: 'F7', annex: '', 'maker.addon/run': 'Ctrl+Alt+G' })
  // Three keys, three panels and one tool are dropped, seven in all, yet only five lines are
  // written. A warning therefore does not stand for a single entry.
  assert.deepEqual([panels, toolsets, said], [['finds'], [{ id: 'standard', tools: ['bold'] }], 5])
})

test('the toolbar of an older file becomes the standard set', () => {
  const older = (book: unknown, binder?: unknown) => ({ manuscript: { book: { toolbar: book, sheetShift: 0.5 }, ...(binder ? { binder: { toolbar: binder } } : {}) } })
  const own = [{ id: 'standard', tools: ['bold'] }]
  // A toolbar that differs from the standard one becomes the standard set, the book's before the
  // binder's. If the book's is the standard, the binder's is taken; if nothing differs, no set is
  // stored. Toolsets already in the file win over both.
  const cases: [stored: object, toolsets: unknown][] = [
    [{ layout: older(['bold', 'gone']) }, own],
    [{ layout: older([...BARS.standard.tools], ['bold']) }, own],
    [{ layout: older(['bold'], ['italic']) }, own],
    [{ layout: older([...BARS.standard.tools]) }, []],
    [{ layout: older(['italic']), toolsets: own }, own],
  ]
  for (const [stored, toolsets] of cases) {
    const now = read(stored)
    // The toolbar leaves the layout in every case. A binder that held nothing else disappears with
    // it, while the book keeps its sheetShift.
    assert.deepEqual([now.toolsets, now.layout], [toolsets, { manuscript: { book: { sheetShift: 0.5 } } }])
  }
})
