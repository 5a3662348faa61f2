import { deepEqual, equal, match, rejects } from 'node:assert/strict'
import { cpSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { dirname, join } from 'node:path'
import { test, type TestContext } from 'node:test'
import { BUILD } from '../../../../src/main/place'
import { until } from '../../../kit/hands'
import { openDesk } from '../host/add'

// What an add-on keeps, fetches and is told, from its own page in the running program.

const SEALED = join(BUILD.root, 'test/main/addons/services/localhost.pem')

/** A small server on this machine. */
async function serve(t: TestContext): Promise<{ site: string; slows(): number }> {
  let slow = 0
  const pem = readFileSync(SEALED)
  const server = createServer({ key: pem, cert: pem }, (request, answer) => {
    if (request.url === '/away') return answer.writeHead(302, { location: '/names?key=secret' }).end()
    if (request.url === '/slow') return void answer.writeHead(200, { 'content-length': 9 }).write('a', () => { slow++ })
    let body = ''
    request.on('data', piece => { body += piece }).on('end', () => {
      answer.writeHead(request.url === '/gone' ? 404 : 200, { 'x-method': request.method }).end(request.url === '/big' ? Buffer.alloc(300_000, 'n') : `Anna ${body}`)
    })
  }).listen(0)
  t.after(() => { server.closeAllConnections(); server.close() })
  await new Promise(done => server.once('listening', done))
  return { site: `https://localhost:${(server.address() as AddressInfo).port}`, slows: () => slow }
}

const rows = [{ id: 'loud', type: 'switch', label: 'Loud', default: false }, { id: 'most', type: 'number', label: 'Most', default: 5, min: 1, max: 9 }]
const CAST = { 'addon.json': { needs: ['workspace', 'writing:read', 'net'], settings: { rows }, book: { category: { title: 'Cast' }, rows } }, 'addon.js': '' }
const PLAIN = { 'addon.json': { needs: ['workspace'] }, 'addon.js': '' }

test('an add-on keeps notes with the author’s folders and files of its own, fetches what it may, and hears what is set and written', async t => {
  const { site, slows } = await serve(t)
  const { program, working, dir, call, picture } = await openDesk(t, { 'my.cast': CAST, 'my.plain': PLAIN }, { NODE_EXTRA_CA_CERTS: SEALED })
  for (const id of ['my.plain', 'my.cast']) await call('addon', 'show', id, { x: 900, y: 60, width: 200, height: 200 })
  const cast = program.page('my.cast')
  /** Calls a member of `addon` by its path. */
  const addon = (path: string, ...args: unknown[]): Promise<any> => cast.run(async (path, args) => {
    const answer = await path.split('.').reduce((at: any, name) => at[name], (globalThis as any).addon)(...args)
    return answer instanceof ArrayBuffer ? [...new Uint8Array(answer)] : answer?.body instanceof ArrayBuffer ? { ...answer, body: answer.body.byteLength } : answer
  }, path, args)
  const heard = () => cast.run(() => (globalThis as any).heard)
  const project = dirname(dirname(dir))

  // Notes lie in the author's folders; one that is damaged stays beside the next.
  equal(await addon('store.read'), null)
  equal(await addon('store.write', { names: ['Anna'] }), true)
  equal(await addon('writing.bookStore.write', null), true)
  const note = join(project, 'addons/my.cast.json')
  deepEqual([readFileSync(note, 'utf8'), readFileSync(join(dir, 'addons/my.cast.json'), 'utf8'), await addon('writing.bookStore.read')], ['{\n  "names": [\n    "Anna"\n  ]\n}\n', 'null\n', null])
  await rejects(addon('store.write', 'x'.repeat(1024 * 1024 - 1)), /addon:storeWrite: 1048577 bytes, and 1048576 is the most/)
  await cast.run(() => Promise.all(Array.from({ length: 50 }, (_, at) => (globalThis as any).addon.store.write(at))))
  equal(await addon('store.read'), 49)
  writeFileSync(note, '{')
  await rejects(addon('store.read'), /that file is there and would not read/)
  await addon('store.write', { names: ['Ben'] })
  deepEqual(readdirSync(dirname(note)).sort(), ['my.cast.json', 'my.cast.json.bak'])

  // Its files, and what it fetches into them.
  await addon('files.write', 'a/b.txt', 'Grüße')
  deepEqual([await addon('files.read', 'a/b.txt', 'text'), (await addon('files.read', 'a/b.txt')).length, await addon('files.read', 'c')], ['Grüße', 7, null])
  await rejects(addon('files.read', 'a/b.txt', 'bytes'), /the second argument is 'text' or nothing, not "bytes"/)
  const got = await addon('net.fetch', `${site}/away`, { as: 'text' })
  deepEqual([got.status, got.body, (await addon('net.fetch', `${site}/gone`, { method: 'post', body: 'Ben' })).body], [200, 'Anna ', 8])
  const loaded = await cast.run(async site => {
    const told: unknown[] = []
    const { size } = await (globalThis as any).addon.net.download(`${site}/big`, 'big.bin', { onProgress: (at: unknown) => { told.push(at) } })
    return [size, told.at(-1)]
  }, site)
  deepEqual([loaded, await addon('files.list')], [[300_000, { loaded: 300_000, total: null }], [{ name: 'a', kind: 'folder' }, { name: 'big.bin', kind: 'file', size: 300_000 }]])
  const slow = cast.run(site => (globalThis as any).addon.net.download(`${site}/slow`, 'big.bin').catch((fault: Error) => fault.message), site)
  await until('a download to stop', () => addon('net.stopDownload', 'big.bin'))
  deepEqual([await slow, (await addon('files.read', 'big.bin')).length], ['net.download(): stopped before the file was whole', 300_000])
  await rejects(addon('net.fetch', 'https://me:secret@localhost/x'), /a user or a password/)
  await rejects(addon('net.fetch', 'me:secret'), /only https/)
  await rejects(addon('net.fetch', 'secret'), /"secret" is no address/)
  await rejects(program.page('my.plain').run(site => (globalThis as any).addon.net.fetch(site), site), /addon "my\.plain" has no "net" in needs/)

  // What the author sets.
  await cast.run(() => {
    const { addon } = globalThis as any
    const heard: unknown[] = (globalThis as any).heard = []
    addon.onSettings(() => { throw new Error('not today') })
    addon.onSettings((values: unknown) => heard.push(['set', values]))
    addon.writing.bookStore.onSettings((values: unknown) => heard.push(['book', values]))
    addon.writing.onMentions((found: unknown) => heard.push(['words', found]))
    const round: any = {}
    round.round = round
    addon.log.warn('text', { a: 1 }, round)
  })
  await call('addon', 'tune', 'my.cast', 'loud', true)
  await working.run(async (project, dir) => {
    const { api } = window as any
    void api.dialog.open({ kind: 'book', dir: project, book: (await api.books.list(project)).find((book: any) => book.dir === dir) })
  }, project, dir)
  await program.shown('dialog')
  const dialog = program.page('dialog')
  await dialog.click('.advlink')
  await dialog.click('#ts-find')
  await dialog.type('most')
  await dialog.waitFor(() => document.querySelector('.cardfrom')?.textContent === 'Cast →')
  await dialog.click('#ts-my\\.cast\\/most')
  await dialog.press('ArrowUp')
  await dialog.press('ArrowUp')
  await picture('rows')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  await call('steps', 'undo')
  await until('three messages', async () => (await heard()).length === 3)
  deepEqual(await heard(), [['set', { loud: true, most: 5 }], ['book', { loud: false, most: 7 }], ['book', { loud: false, most: 5 }]])

  // The words it watches, after the author has typed where it led.
  deepEqual((await addon('writing.mentions', { words: ['snowed'], spots: 0 })), { snowed: { count: 1, spots: [] } })
  equal(await addon('writing.watch', { words: ['snowed'], spots: 0 }), true)
  await cast.run(() => {
    const { writing } = (globalThis as any).addon
    document.body.append(Object.assign(document.createElement('button'), {
      textContent: 'Go', onclick: async () => writing.reveal({ chapter: (await writing.tree()).tree[0].id, from: [0, 0], to: [0, 2] }),
    }))
  })
  await cast.click('button')
  await working.waitFor(() => document.hasFocus() && getSelection()!.toString() === 'It')
  await working.type('When it snowed, it')
  await until('a new count', async () => (await heard()).at(-1)[1].snowed?.count === 2)

  const log: string = await call('addon', 'protocol', 'my.cast')
  match(log, /INFO {2}net GET https:\/\/localhost:\d+\/names\n/)
  match(log, /WARN {2}net no web address — net\.fetch\(\): that is no address\n/)
  match(log, /ERROR workspace Error: not today/)
  match(log, /WARN {2}workspace text \{"a":1\} \[object Object\]\n/)
  equal(/secret/.test(log), false)

  // The project goes to another place, as it would to another device, and the note with it.
  const moved = join(program.data, 'elsewhere')
  cpSync(project, moved, { recursive: true })
  await call('library', 'add', moved)
  await working.run(dir => { (window as any).api.library.pick(dir) }, moved)
  await until('the other project', async () => (await addon('writing.library.list')).some((one: any) => one.open && one.id))
  await until('its note', async () => JSON.stringify(await addon('store.read')) === '{"names":["Ben"]}')
  await rejects(addon('writing.bookStore.read'), /no book is open/)

  // A download ends with its add-on, and lays nothing down.
  const stops = () => call('addon', 'protocol', 'my.cast').then((log: string) => log.split('stopped').length)
  const before = [await stops(), slows()]
  await cast.run(site => { void (globalThis as any).addon.net.download(`${site}/slow`, 'big.bin').catch(() => {}) }, site)
  await until('its start', () => slows() > before[1])
  await call('addon', 'toggle', 'my.cast', false)
  await until('its end', () => readdirSync(join(program.data, 'addons-data/my.cast')).join() === 'a,big.bin')
  deepEqual([await stops(), statSync(join(program.data, 'addons-data/my.cast/big.bin')).size], [before[0], 300_000])
})
