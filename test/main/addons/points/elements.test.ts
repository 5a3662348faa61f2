/*
 * Puts the pieces that add-ons place in a document through definition, data checks and export. The
 * main process holds the form of each kind through addElement, while the add-on's worker.js holds
 * the functions that write it. exportPieces brings the two together and answers one map from
 * element id to written text per chapter. A piece that could not be written is missing from its
 * map, and the reason stands in the add-on's log. The tests share one host, so a kind defined in
 * one test stays known in the next.
 */
import assert from 'node:assert/strict'
import { after, test } from 'node:test'
import type { Doc } from '../../../../src/common/editor'
import { stopWorker, stopWorkers, workerReady } from '../../../../src/main/addons/host'
import { readLog } from '../../../../src/main/addons/packages'
import { addElement, elementShape, exportPieces, ownData } from '../../../../src/main/addons/points/elements'
import type { Shell } from '../../../../src/main/shell/contract'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { build as bundle } from 'esbuild'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { build } from '../../../../src/main/export/building'
import { BUILD, HOME } from '../../../../src/main/place'
import { openHost } from '../host/room'
import { need } from '../room'

useDesktop({ windows: () => [] as unknown } as Shell)
const host = await openHost()
after(stopWorkers)

const tex = { stand: 'inline', data: { tex: '' } }
/**
 * Builds a document with elements alone, from tuples. Data that is left out stays undefined, which
 * is how the tests reach the defaults of a form.
 */
const chapter = (...elements: [id: string, kind: string, data?: object][]): { doc: Doc } =>
  ({ doc: { blocks: [], notes: [], textures: [], footnotes: [], elements: elements.map(([id, kind, data]) => ({ id, kind, data })) } as unknown as Doc })

test('a kind of element is held to its form', async () => {
  // Each row is a kind, a form and the message it must be refused with. The fourth has two unknown
  // fields, and the message has to name "open".
  const refused: [kind: unknown, spec: unknown, said: RegExp][] = [
    ['a', tex, /2 to 64 characters, not "a"/], ['Formula', tex, /not "Formula"/], ['formula', null, /wants a kind/], ['formula', { ...tex, open: true, more: 1 }, /no field "open"/],
    ['formula', { ...tex, more: 1 }, /a field "more"/], ['formula', { stand: 'below' }, /stand is/], ['formula', { stand: 'apart', data: { tex: null } }, /elements.define\(\): data: the default of "tex"/],
  ]
  for (const [kind, spec, said] of refused) assert.throws(() => addElement('maps.tex', kind, spec), said)
  assert.deepEqual(addElement('maps.tex', 'line', { stand: 'apart' }), { stand: 'apart', data: {} })
  // The question comes before the kind exists, so the promise has to wait for it. The definition
  // is put on a timer before the await; after it, the line would not be reached until the promise
  // had settled.
  const asked = elementShape('maps.tex', 'late')
  setTimeout(addElement, 100, 'maps.tex', 'late', tex)
  assert.deepEqual(await asked, tex)

  const own = (kind: string, data?: object) => ownData('maps.tex', { kind, data }, 'read(): document 0')
  // Data that is left out is filled from the defaults, here tex as an empty string. The number 1
  // further down is refused because the default is a string.
  assert.deepEqual(own('maps.tex/late'), { tex: '' })
  assert.throws(() => own('maps.other/late'), /not a kind of this add-on's/)
  assert.throws(() => own('maps.tex/never'), /has not defined/)
  assert.throws(() => own('maps.tex/late', { tex: 1 }), /misses the form/)
})

test('an add-on writes its elements into a file, and what it cannot write goes as words', async () => {
  // The writer of "formula" fails in three ways: it throws for "bad", answers a number for "odd",
  // and leaves its b element open in html. "formless" gets a writer here, but no addElement gives
  // it a form.
  host.addon('maps.tex', { needs: [need('writing:read')], worker: true }, { 'worker.js': `
    const element = addon.writing.exports.element
    element('formula', { markdown: ({ tex }) => { if (tex === 'bad') throw new Error('no such sign'); return tex === 'odd' ? 7 : '$' + tex + '$' }, html: ({ tex }) => '<b>' + tex })
    element('formless', { markdown: () => 'x' })
  ` })
  addElement('maps.tex', 'formula', tex)
  // In markdown only a and g come through. The unknown field "old" does not stop a, and g has no
  // data, so the default makes it "$$". b throws, c is no add-on's kind, d has no form, e names
  // another add-on, and f answers 7.
  const book = [
    chapter(['a', 'maps.tex/formula', { tex: 'a^2', old: 1 }], ['b', 'maps.tex/formula', { tex: 'bad' }], ['c', 'picture'], ['d', 'maps.tex/formless'], ['e', 'maps.gone/formula']),
    chapter(['f', 'maps.tex/formula', { tex: 'odd' }], ['g', 'maps.tex/formula']),
  ]
  assert.deepEqual(await exportPieces('md', book), [{ a: '$a^2$' }, { g: '$$' }])
  assert.deepEqual(await exportPieces('html', book), [{}, {}])
  assert.deepEqual(await exportPieces('pdf', book), [{}, {}])
  const log = readLog('maps.tex')!
  for (const line of ['export in markdown: "formula" went as its substitute text: no such sign', 'markdown() answered no string', '"formless" has no form', 'export in html: "formula" went as its substitute text: the piece leaves b open']) {
    assert.ok(log.includes(line), `${line}\n${log}`)
  }
  // What its process laid went with it, and comes back with the next one.
  stopWorker('maps.tex')
  // addElement is not called again, so the form has to outlast the worker's process; the writing
  // functions come from worker.js running anew.
  assert.deepEqual((await exportPieces('md', book))[0], { a: '$a^2$' })
  await workerReady('maps.tex')
})

test('the file holds what the add-on wrote, and a stopped export does not wait for it', async () => {
  const entry = join(HOME, 'workers/export.cjs')
  // The export worker is bundled only if no bundle is there yet; one that exists is used as it
  // stands.
  if (!existsSync(entry)) await bundle({ entryPoints: [join(BUILD.root, 'src/main/export/export.worker.ts')], outfile: entry, bundle: true, platform: 'node', format: 'cjs', target: 'node20', logLevel: 'error' })
  // The text writer answers a promise that does not settle, so the txt build below can be ended
  // only from outside.
  host.addon('maps.sums', { needs: [need('writing:read')], worker: true }, { 'worker.js': `
    addon.writing.exports.element('sum', { markdown: ({ tex }) => '$' + tex + '$', text: () => new Promise(() => {}) })
  ` })
  addElement('maps.sums', 'sum', tex)
  // The placeholder character in the second run carries the element's id under its kind, which
  // ties the place in the text to the entry in elements.
  const of = (id: string, text: string) => ({
    id, title: id, number: 1, doc: { ...chapter([id, 'maps.sums/sum', { tex: text }]).doc, blocks: [{ runs: [{ t: 'So ' }, { t: '\uFFFC', 'maps.sums/sum': id }] }] },
  })
  const order = { each: true, bookDir: host.data, book: {}, plan: {}, drawn: [], cover: null, chapters: [of('a', 'x'), of('b', 'y')] } as unknown as Parameters<typeof build>[0]
  const built = await build({ ...order, format: 'md' }, new AbortController().signal) as { files: Uint8Array[][] }
  // Two chapters with each set give two files. Every file is a list of byte chunks that has to be
  // joined before it can be read as text.
  assert.deepEqual(built.files.map(file => /So.*/.exec(Buffer.concat(file).toString())![0]), ['So $x$', 'So $y$'])
  const control = new AbortController()
  setTimeout(() => control.abort(), 100)
  // The abort ends the build as an error with the code "build", not as a result with files.
  assert.deepEqual(await build({ ...order, format: 'txt' }, control.signal), { error: { code: 'build' } })
})
