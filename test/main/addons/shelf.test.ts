import assert from 'node:assert/strict'
import { execFileSync, spawn } from 'node:child_process'
import fs, { mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import { beforeEach, mock, test } from 'node:test'
import {
  append, bookCategoriesNow, bookSettingsOf, bookTune, categoriesNow, contribute, editors, editorSource, facesNow, flushAll, list, needsOf, onMoved, readLog, remove,
  settingsOf, switchedOutside, switchOrder, themesNow, toggle, tune, unwatch, watchDev,
} from '../../../src/main/addons/packages'
import { BUILD } from '../../../src/main/place'
import { steps } from '../../../src/main/settings'
import { until } from '../../kit/hands'
import { codeOf, manifest, need, openShelf } from './room'

let shelf: ReturnType<typeof openShelf>
const error = mock.method(console, 'error', () => {}).mock
const warn = mock.method(console, 'warn', () => {}).mock
beforeEach(() => {
  shelf = openShelf()
  steps.clear()
  error.resetCalls()
  warn.resetCalls()
})

const lay = (id: string, fields: object = {}) => shelf.lay(`addons/${id}/addon.json`, manifest({ id, ...fields }))
const rows = () => (list() as any).addons as { name: string; on: boolean; error: { code: string } | null }[]

test('every folder has its row, and says why it does not run', () => {
  lay('ab.good')
  lay('ab.late', { engines: { writing: '>=9.0.0' } })
  shelf.lay('addons/ab.none/x', '')
  shelf.lay('addons/ab.old/calvenor.json', '')
  shelf.lay('addons/Old/calvenor.json', '')
  shelf.lay('addons/nul.tools/addon.json', manifest())
  shelf.lay('addons/ab.new.part/addon.json', '')
  shelf.lay('addons/file', '')
  assert.deepEqual(rows().map(({ name, error }) => [name, error?.code]), [['Old', 'CX009'], ['ab.good', undefined], ['ab.late', 'CX005'], ['ab.none', 'CX001'], ['ab.old', 'CX009'], ['nul.tools', 'CX006']])
  for (const [name, on, code] of [['ab.none', true, 'CX001'], ['ab.late', true, 'CX005'], ['ab.gone', true, 'unknown'], ['A.b', true, 'CX006'], ['ab.good', 'yes', 'field']]) assert.equal(codeOf(toggle(name, on)), code)
  assert.deepEqual(toggle('ab.none', false), { name: 'ab.none', on: false })
  rmSync(shelf.at('addons'), { recursive: true })
  writeFileSync(shelf.at('addons'), '')
  assert.equal(codeOf(list()), 'disk', 'an unreadable shelf is no empty one')
})

test('a pipe in place of a manifest is waited for by nobody', { skip: process.platform === 'win32' }, t => {
  lay('ab.pipe')
  const pipe = shelf.at('addons/ab.pipe/addon.json')
  rmSync(pipe)
  execFileSync('mkfifo', [pipe])
  // Whoever reads it all the same does so for ten seconds and not for ever.
  const writer = spawn('sh', ['-c', 'exec sleep 10 > "$0"', pipe], { stdio: 'ignore' })
  t.after(() => writer.kill())
  const begun = performance.now()
  assert.equal(rows()[0]!.error?.code, 'CX001')
  assert.ok(performance.now() - begun < 5000)
})

test('the file of the switches keeps what it does not know, and moves aside only when it was read and is damaged', () => {
  for (const id of ['ab.one', 'ab.two']) lay(id)
  shelf.lay('addons.json', { format: 2, addons: { 'ab.one': { on: true, from: 'file', at: '1.0.0', more: 7 } } })
  toggle('ab.two', true)
  toggle('ab.one', false)
  toggle('ab.one', true)
  assert.deepEqual([switchOrder(), shelf.state()['ab.one']], [['ab.two', 'ab.one'], { on: true, from: 'file', at: '1.0.0', more: 7, needs: [] }])

  // A virus scanner holds the file at the first look and lets it go right after.
  const before = readFileSync(shelf.at('addons.json'), 'utf8')
  const onceRefused = (code: string, work: () => unknown) => {
    const real = fs.readFileSync
    let held = 1
    const holding = mock.method(fs, 'readFileSync', (...args: any[]) => {
      if (String(args[0]).endsWith('addons.json') && held-- > 0) throw Object.assign(new Error('held'), { code })
      return (real as any)(...args)
    })
    syncBuiltinESMExports()
    const answer = work()
    holding.mock.restore()
    syncBuiltinESMExports()
    return answer
  }
  assert.deepEqual(onceRefused('EBUSY', () => toggle('ab.one', false)), { error: { code: 'disk', message: 'held' } })
  assert.equal(readFileSync(shelf.at('addons.json'), 'utf8'), before)
  // A synchronising client has deleted it, and lays the newer one now, or takes its time.
  assert.deepEqual(onceRefused('ENOENT', () => toggle('ab.one', false)), { name: 'ab.one', on: false })
  for (const laying of [() => rmSync(shelf.at('addons.json')), () => shelf.lay('addons.json', ''), () => shelf.lay('addons.json', '{ "format": 1, "addons": {')]) {
    laying()
    toggle('ab.one', true)
    toggle('ab.one', false)
    assert.deepEqual([switchOrder(), shelf.state()['ab.one'].more], [['ab.two', 'ab.one'], 7])
  }
  for (const name of ['', '1']) rmSync(shelf.at(`addons.json.bak${name}`))

  shelf.lay('addons.json', { addons: { 'ab.one': { on: true, at: 1 }, 'ab.two': { on: true } } })
  assert.deepEqual(rows().map(({ on }) => on), [false, false], 'one entry out of form damages all')
  toggle('ab.one', true)
  assert.deepEqual([Object.keys(shelf.state()), readdirSync(shelf.data).filter(name => name.startsWith('addons.json'))], [['ab.one'], ['addons.json', 'addons.json.bak']])
})

test('switches that another program turned are told once, and the program\'s own never', () => {
  for (const id of ['ab.one', 'ab.two']) lay(id)
  const outside = (one: boolean, two: boolean) => shelf.lay('addons.json', { format: 1, addons: { 'ab.one': { on: one }, 'ab.two': { on: two } } })
  outside(false, true)
  switchedOutside()
  outside(true, false)
  toggle('ab.two', true)
  assert.deepEqual([switchedOutside(), switchedOutside()], [[{ name: 'ab.one', on: true }], []])
  shelf.lay('addons.json', '{')
  assert.deepEqual(switchedOutside(), [])
  outside(false, true)
  assert.deepEqual(switchedOutside(), [{ name: 'ab.one', on: false }])
})

test('what a running add-on brings stands behind the program\'s own and goes with its switch', () => {
  const [{ light, dark }] = JSON.parse(readFileSync(join(BUILD.root, 'src/assets/palettes.json'), 'utf8'))
  const row = { id: 'a', type: 'switch', label: 'A', default: true }
  lay('ab.all', {
    needs: [need('workspace')], panel: { icon: 'map', label: 'Map', about: 'A map' }, settings: { category: { title: 'Maps' }, rows: [row] }, book: { category: { title: 'World' }, rows: [row] },
    themes: [{ id: 'night', name: 'Night', light, dark }], fonts: [{ id: 'serif', name: 'Serif', cuts: { regular: 'a.woff2' } }],
  })
  const told: string[] = []
  onMoved({ themes: () => told.push('themes'), faces: () => told.push('faces') })
  const counts = () => [themesNow().filter(({ owner }) => owner === 'ab.all').map(({ id }) => id), categoriesNow().length, bookCategoriesNow().length, (contribute(rows() as any).rail).length]
  assert.deepEqual(counts(), [[], 12, 6, 0])
  toggle('ab.all', true)
  assert.deepEqual(counts(), [['ab.all/night'], 13, 7, 1])
  assert.deepEqual([told, facesNow().length], [['themes'], 9], 'a typeface without an upright cut is in no list')
  shelf.lay('addons/ab.all/a.woff2', readFileSync(join(BUILD.root, 'node_modules/@fontsource/lato/files/lato-latin-400-normal.woff2')))
  const face = facesNow().at(-1)!
  assert.deepEqual([face.id, 'addon' in face && face.addon, told], ['ab.all/serif', 'Atlas', ['themes', 'faces']])
  toggle('ab.all', false)
  assert.deepEqual([counts(), told], [[[], 12, 6, 0], ['themes', 'faces', 'themes', 'faces']])
})

test('an add-on reaches only what its manifest names, from one question to the next', () => {
  lay('ab.reads', { needs: [need('writing:read')] })
  lay('ab.peeks')
  for (const id of ['ab.reads', 'ab.peeks']) {
    shelf.lay(`addons/${id}/editor.js`, 'x'.repeat(2 ** 20))
    toggle(id, true)
  }
  assert.deepEqual([needsOf('ab.reads'), needsOf('ab.peeks'), editors()], [['writing:read'], [], { run: ['ab.reads'], refused: ['ab.peeks'] }])
  assert.deepEqual([editorSource('ab.reads')?.length, editorSource('ab.peeks')], [2 ** 20, null])
  shelf.lay('addons/ab.reads/editor.js', 'x'.repeat(2 ** 20 + 1))
  assert.equal(editorSource('ab.reads'), null)
  lay('ab.reads')
  assert.deepEqual(needsOf('ab.reads'), [])
  shelf.lay('addons/ab.reads/addon.json', '{')
  assert.equal(needsOf('ab.reads'), null)
})

test('a removal the bin refuses changes nothing, and one that keeps the add-on\'s files says so', async () => {
  for (const id of ['ab.one', 'ab.two']) {
    lay(id)
    toggle(id, true)
  }
  shelf.lay('addons-data/ab.one/x', '')
  shelf.lay('addons/program/x', '')
  const meanwhile: unknown[] = []
  shelf.refuseBin(() => meanwhile.push(needsOf('ab.one')) > 0)
  assert.deepEqual([codeOf(await remove('ab.one')), needsOf('ab.one'), switchOrder()], ['trash', [], ['ab.one', 'ab.two']])
  assert.deepEqual(meanwhile, [null], 'a program that ends there leaves no switch on for the next folder of this name')
  shelf.refuseBin(path => path.includes('addons-data'))
  assert.deepEqual(await remove('ab.one'), { name: 'ab.one', error: { code: 'trash', message: 'the bin is full' } })
  assert.deepEqual(await remove('program'), { name: 'program' })
  assert.equal(categoriesNow().length, 12)
})

test('the author\'s values fit their rows, and the desk takes each change back', async () => {
  const own = [{ id: 'far', type: 'number', label: 'Far', default: 5, min: 1, max: 9 }, { id: 'on', type: 'switch', label: 'On', default: true }]
  lay('ab.one', { settings: { rows: own }, book: { category: { title: 'World' }, rows: own } })
  assert.deepEqual(tune('ab.one', 'far', 7), { name: 'ab.one', values: { far: 7, on: true } })
  assert.deepEqual([codeOf(tune('ab.one', 'far', 10)), codeOf(tune('ab.one', 'near', 1)), codeOf(tune('nul.a1', 'far', 1))], ['field', 'field', 'CX006'])
  tune('ab.one', 'far', 7)
  assert.equal(steps.back.length, 1)
  await steps.undo()
  assert.deepEqual(settingsOf('ab.one'), { far: 5, on: true })
  lay('ab.one', { book: { category: { title: 'World' }, rows: own } })
  assert.notEqual(await steps.redo(), false, 'a step whose row is gone holds nothing up')

  const book = shelf.at('book')
  shelf.lay('book/book.json', {})
  const file = () => readFileSync(shelf.at('book/addons/ab.one.settings.json'), 'utf8')
  assert.equal((bookTune('ab.one', book, { far: 5 }) as any).changed, false)
  assert.deepEqual(bookTune('ab.one', book, { far: 6, gone: 1, on: 'yes' }), { name: 'ab.one', values: { far: 6, on: true }, changed: true })
  assert.equal(file(), '{\n  "far": 6\n}\n')
  bookTune('ab.one', book, { far: 5, on: false })
  assert.deepEqual(JSON.parse(file()), { on: false })
  await steps.undo()
  assert.deepEqual(bookSettingsOf('ab.one', book), { far: 6, on: true })
  shelf.lay('book/addons/ab.one.settings.json', '[1]')
  assert.throws(() => bookSettingsOf('ab.one', book), /would not read/)
  bookTune('ab.one', book, { far: 8 })
  assert.deepEqual([JSON.parse(file()), readdirSync(shelf.at('book/addons'))], [{ far: 8 }, ['ab.one.settings.json', 'ab.one.settings.json.bak']])
})

test('an add-on\'s log keeps whole lines, the latest, and no more than it may', () => {
  append('ab.one', 'info', 'net', 'dropped', false)
  assert.equal(readLog('ab.one'), '')
  append('ab.one', 'warn', 'panel', 'one\ntwo', false)
  append('ab.one', 'debug', 'panel', '😀'.repeat(2001), true)
  const [first, second] = readLog('ab.one')!.split('\n')
  assert.match(first, /^\d{4}-\d\d-\d\dT[\d:.]{12}Z WARN  panel one\\ntwo$/)
  assert.ok(second.endsWith(`DEBUG panel ${'😀'.repeat(2000)} [cut]`))
  for (let at = 0; at < 200; at++) append('ab.one', 'error', 'worker', `${at} ${'x'.repeat(1990)}`, false)
  flushAll()
  const text = readFileSync(shelf.at('logs/addons/ab.one.log'), 'utf8')
  assert.ok(text.length <= 2 ** 18 && text.length > 2 ** 18 - 2100 && /^\d{4}-/.test(text) && text.endsWith('x\n'))
})

test('a development add-on that is on is followed where its files lie, and speaks once for several saves', async () => {
  shelf.lay('work/addon.json', manifest({ id: 'ab.dev' }))
  mkdirSync(shelf.at('addons'))
  symlinkSync(shelf.at('work'), shelf.at('addons/ab.dev'))
  const told: string[] = []
  let heard = () => {}
  const follow = () => watchDev(id => { told.push(id); heard() })
  toggle('ab.dev', true)
  follow()
  const telling = new Promise<void>(done => { heard = done })
  // The system may not be watching yet when the first save comes.
  const saving = setInterval(() => { if (!told.length) for (const name of ['a', 'b']) shelf.lay(`work/sub/${name}.js`, String(Math.random())) }, 1000)
  for (const name of ['a', 'b', 'c']) shelf.lay(`work/${name}.js`, '')
  await telling
  clearInterval(saving)
  assert.deepEqual(told, ['ab.dev'])
  // A folder that came later, and was made anew.
  for (const name of ['one', 'two']) {
    rmSync(shelf.at('work/late'), { recursive: true, force: true })
    shelf.lay(`work/late/deep/${name}.js`, '')
    await new Promise(done => setTimeout(done, 500))
    told.length = 0
    writeFileSync(shelf.at(`work/late/deep/${name}.js`), name)
    await until(`a save in ${name}`, async () => told.length === 1)
  }
  toggle('ab.dev', false)
  follow()
  shelf.lay('work/a.js', 'x')
  await new Promise(done => setTimeout(done, 400))
  assert.deepEqual(told, ['ab.dev'], 'one that is switched off is not followed')
  unwatch('ab.dev')
})
