/*
 * Takes add-ons through their life on a shelf: `inspect` makes an offer, `install` accepts it by
 * its ticket, and then they are switched, updated and removed. A local server plays the catalogue
 * and the download address; `answer` decides what it sends and `asked` keeps the paths it was
 * asked for. Failures are read as codes from the returned values, and after a refusal the folder,
 * the version and the bin are compared with what stood there before.
 */
import assert from 'node:assert/strict'
import fs, { existsSync, mkdirSync, readdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { createServer, type RequestListener } from 'node:http'
import { syncBuiltinESMExports } from 'node:module'
import type { AddressInfo } from 'node:net'
import { after, beforeEach, mock, test } from 'node:test'
import { archives, catalog, editorSource, inspect, install, list, mendInstalls, needsOf, remove, toggle, type Offer } from '../../../src/main/addons/packages'
import { zip } from '../../../src/main/files'
import { archive, codeOf, manifest, need, openShelf } from './room'

let shelf: ReturnType<typeof openShelf>
/**
 * Set by `serve` or by a test directly. It is not reset between tests, so a test that asks the
 * server has to set it first.
 */
let answer: RequestListener
const asked: string[] = []
const server = createServer((request, response) => {
  asked.push(request.url!)
  answer(request, response)
})
// The system picks a free port, which is known only once the server listens; `base` depends on
// that.
await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
const base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
after(() => {
  server.close()
  // Some answers below are left unfinished on purpose, and their connections would otherwise keep
  // the server from closing.
  server.closeAllConnections()
})

beforeEach(() => {
  shelf = openShelf()
  asked.length = 0
  // Set before each test because one of them deletes both. `{tag}` is filled with the add-on's id,
  // which gives paths such as /maps.atlas/maps.atlas.zip.
  process.env.CALVENOR_ADDON_CATALOG = `${base}/catalog.json`
  process.env.CALVENOR_ADDON_ASSET = `${base}/{tag}/{tag}.zip`
})

/** Serves these bodies by path; a number is a bare status. */
const serve = (files: Record<string, Uint8Array | string | number>) => {
  answer = (request, response) => {
    // Only a path that is not listed becomes a 404; an empty string is still sent as a body with
    // status 200.
    const body = files[request.url!] ?? 404
    response.writeHead(typeof body === 'number' ? body : 200).end(typeof body === 'number' ? undefined : body)
  }
}
async function offered(url: string, name: string | null = null): Promise<Offer> {
  const looked = await inspect(url, name)
  assert.ok('offer' in looked, JSON.stringify(looked))
  return looked.offer
}
async function taken(url: string, name: string | null = null) {
  // Only the ticket is handed on: what gets installed is what `inspect` showed, and nothing is
  // named a second time.
  const done = await install((await offered(url, name)).ticket)
  assert.ok('addon' in done, JSON.stringify(done))
  return done
}
/**
 * Reads the manifest on the disk, so it tells what really lies in the folder and not what the
 * program remembers.
 */
const versionOf = (id = 'maps.atlas') => JSON.parse(readFileSync(shelf.at('addons', id, 'addon.json'), 'utf8')).version

test('an archive off the disk is shown, taken in, switched, updated and removed', async () => {
  const reads = { needs: [need('writing:read', 'It looks for names.')] }
  // The ending is in capitals, and the archive holds a name with an umlaut and one that starts
  // with a dot; all the files have to arrive under their own names.
  const file = shelf.lay('downloads/atlas.ZIP', archive(reads, { 'editor.js': '// sheet', 'Anleitung für Autoren.md': 'x', '.gitignore': '' }))
  const offer = await offered(file)
  assert.deepEqual([offer.asks, offer.from, offer.sealed, offer.replacing, offer.manifest.needs], [true, 'file', false, null, reads.needs])
  assert.deepEqual([shelf.folder(), needsOf('maps.atlas'), editorSource('maps.atlas')], [[], null, null], 'nothing lies there or runs before the answer')

  const { addon, error } = await install(offer.ticket) as any
  assert.equal(error, undefined)
  assert.deepEqual([addon.name, addon.on, addon.from, addon.at, addon.verified], ['maps.atlas', true, 'file', '1.0.0', false])
  // `needsOf` gives the bare permissions without the reasons that the manifest states for them.
  assert.deepEqual([needsOf('maps.atlas'), editorSource('maps.atlas')], [['writing:read'], '// sheet'])
  assert.deepEqual(readdirSync(shelf.at('addons/maps.atlas')).sort(), ['.gitignore', 'Anleitung für Autoren.md', 'addon.js', 'addon.json', 'editor.js'])
  // A ticket is good for one installation; used again, it is stale.
  assert.equal(codeOf(await install(offer.ticket)), 'stale')

  assert.deepEqual(toggle('maps.atlas', false), { name: 'maps.atlas', on: false })
  assert.equal(needsOf('maps.atlas'), null)

  shelf.lay('addons-data/maps.atlas/places.json', '[]')
  // Laid into the add-ons folder itself, where `archives` finds it. Once it is installed it goes
  // to the bin, along with the version it replaced.
  const update = shelf.lay('addons/next.zip', archive({ ...reads, version: '1.1.0' }))
  assert.deepEqual(archives(), [update])
  const done = await taken(update)
  assert.deepEqual([done.addon.on, done.addon.at, versionOf(), archives()], [false, '1.1.0', '1.1.0', []], 'an update keeps the switch it found')
  assert.deepEqual([shelf.binned(), shelf.folder()], [['maps.atlas.1.part', 'next.zip'], ['maps.atlas']])

  assert.deepEqual(await remove('maps.atlas'), { name: 'maps.atlas' })
  // Removal takes the add-on's data folder too, and its entry among the switches.
  assert.deepEqual([shelf.folder(), shelf.state(), existsSync(shelf.at('addons-data/maps.atlas'))], [[], {}, false])
  assert.equal(codeOf(await remove('maps.atlas')), 'unknown')
})

test('the catalogue offers what is not installed and updates what is, and asks again only where it may do more', async () => {
  // A value nested 200,000 deep, written as text by hand. The catalogue has to get past it, and
  // past null and {}, and still read the entries after it.
  const endless = `{"calvenor":{"$schema":${'['.repeat(2e5)}${']'.repeat(2e5)}}},`
  // The hand-written part has already opened the array, so `slice(1)` drops the bracket that
  // `JSON.stringify` would open again. The entry 'old.one' asks for a version of the program that
  // is too high and must not be offered.
  const entries = (...versions: string[]) => `{"format":7,"addons":[${endless}null,{},` + JSON.stringify([{ calvenor: manifest({ id: 'old.one', engines: { writing: '>=9.0.0' } }) }, ...versions.map(version => ({ calvenor: manifest({ version }) }))]).slice(1) + '}'
  const at = '/maps.atlas/maps.atlas.zip'
  serve({ '/catalog.json': entries('1.9.3'), [at]: archive({ version: '1.9.3', needs: [need('net')] }) })
  const first = await catalog() as any
  assert.deepEqual([first.addons.map(({ name, verified }: any) => [name, verified]), first.updates], [[['maps.atlas', true]], {}])
  assert.equal((await offered('', 'maps.atlas')).asks, true)
  // An address given along with a name is ignored, and the archive comes from the configured
  // place.
  assert.equal((await taken('http://elsewhere.test', 'maps.atlas')).addon.verified, true)
  // One request for the catalogue and one for each of the two inspections; `install` itself
  // fetches nothing.
  assert.deepEqual(asked, ['/catalog.json', at, at], 'no address comes from a window')

  serve({ '/catalog.json': entries('1.10.0') })
  const second = await catalog() as any
  // Versions are compared by number: 1.10.0 is newer than 1.9.3, though as text it would sort
  // before it. Being installed, the add-on moves from the offers to the updates.
  assert.deepEqual([second.addons, second.updates['maps.atlas'].version], [[], '1.10.0'])

  const asks = async (fields: object) => {
    serve({ [at]: archive(fields) })
    return (await offered('', 'maps.atlas')).asks
  }
  // The same permission with another reason is nothing new, so the update need not ask; the one
  // after it adds 'writing:write' and must.
  assert.equal(await asks({ version: '1.10.0', needs: [need('net', 'Another reason.')] }), false)
  assert.equal(await asks({ version: '1.10.0', needs: [need('net'), need('writing:write')] }), true)
  // A stranger's archive with the same id and no new permission is a stranger's all the same.
  assert.equal((await offered(shelf.lay('gift.zip', archive({ version: '1.10.0', needs: [need('net')] })))).asks, true)
  await taken(shelf.at('gift.zip'))
  // The version in place now came from a file, so even the catalogue's archive with the same needs
  // has to ask before it follows.
  assert.equal(await asks({ version: '1.11.0', needs: [need('net')] }), true)
  await taken('', 'maps.atlas')
  writeFileSync(shelf.at('addons/maps.atlas/addon.json'), JSON.stringify(manifest({ version: '1.12.0', needs: [need('net')] })))
  assert.equal(await asks({ version: '1.13.0', needs: [need('net')] }), true, 'nobody agreed to what was swapped by hand')
})

test('a place that answers nothing sound is told apart from one that is not named', async () => {
  // Each pair is an answer and its code: a 404 means there is no catalogue, readable JSON of the
  // wrong shape is 'form', and the rest count as a failed transfer. The last body is one byte over
  // 1 MiB.
  for (const [body, code] of [[404, 'noCatalog'], [500, 'net'], ['{', 'net'], ['{"addons":{}}', 'form'], [' '.repeat(2 ** 20 + 1), 'net']] as const) {
    serve({ '/catalog.json': body })
    // The message is cut short because one of the bodies is a megabyte of spaces.
    assert.equal(codeOf(await catalog()), code, String(body).slice(0, 9))
  }
  serve({ '/ab.cd/ab.cd.zip': 500 })
  assert.deepEqual(await inspect('', 'ab.cd'), { error: { code: 'net', repo: 'ab.cd', message: 'HTTP 500' } })
  assert.deepEqual(await inspect('', 'ab.ce'), { error: { code: 'noRelease', repo: 'ab.ce' } })
  // Announces 40 million bytes, more than the 32 MiB an archive may have, and sends only the
  // headers. The refusal has to come from the announced length, as no body ever follows.
  answer = (_request, response) => { response.writeHead(200, { 'content-length': '40000000' }).flushHeaders() }
  assert.equal(codeOf(await inspect('', 'ab.cd')), 'CX015')
  // The author gives it up while it is on its way, and the next may come.
  const stop = new AbortController()
  // Aborts only once the first bytes are written, so the transfer is given up midway and not
  // before it began.
  answer = (_request, response) => { response.writeHead(200).write('PK', () => stop.abort()) }
  assert.deepEqual(await inspect('', 'ab.cd', stop.signal), { error: { code: 'stopped', repo: 'ab.cd' } })
  asked.length = 0
  delete process.env.CALVENOR_ADDON_CATALOG
  delete process.env.CALVENOR_ADDON_ASSET
  // Without the two addresses the catalogue is empty and not an error, and the server is not asked
  // at all.
  assert.deepEqual([await catalog(), codeOf(await inspect('', 'ab.cd')), asked], [{ addons: [], updates: {} }, 'noRelease', []])
})

/** An archive whose directory says something else than what lies in it. */
function lying(bytes: Uint8Array, at: number, value: number, size: 2 | 4 = 4): Uint8Array {
  const lie = Buffer.from(bytes)
  // Finds the directory record of the last entry by its signature and overwrites one field,
  // counted from there: 16 is the checksum, 20 the packed size, 24 the unpacked size and 40 the
  // Unix mode, where 0o120777 marks a symbolic link. The copy above leaves the archive that was
  // passed in as it was.
  lie.writeUIntLE(value, lie.lastIndexOf(Buffer.from('PK\x01\x02', 'latin1')) + at, size)
  return lie
}

test('a hostile archive is refused by its code and leaves nothing behind', async () => {
  const mebi = 2 ** 20
  const entry = (name: string) => archive({}, { [name]: 'x' })
  const hostile: [what: string, bytes: Uint8Array, code: string, field?: string][] = [
    ['climbs out', entry('../x.md'), 'CX012', '..\\u002fx.md'],
    ['climbs out from within', entry('a/../../x.md'), 'CX012'],
    ['goes to the root', entry('/etc/x'), 'CX012'],
    ['climbs out the other way', entry('..\\x'), 'CX012', '..\\u005cx'],
    ['names a drive', entry('C:x'), 'CX012'],
    ['hides its ending', entry('x\u202egnp.js'), 'CX012', 'x\\u202egnp.js'],
    ...['nul', 'NUL.txt', 'nul .txt', 'com¹', 'com0/x', 'x.', 'x ', 'a//b', 'a'.repeat(121), 'a/'.repeat(8) + 'b'].map((name): [string, Uint8Array, string] => [name, entry(name), 'CX012']),
    ['a second manifest where case is ignored', entry('Addon.json'), 'CX012'],
    ['one that some systems take for the same', entry('addon.jſon'), 'CX012'],
    ['a file within a file', entry('addon.js/x'), 'CX012'],
    ['a link', lying(entry('z'), 40, 0o120777, 2), 'CX012', 'z'],
    ['a bomb', zip([{ name: 'addon.json', data: '{}' }, ...Array.from({ length: 5 }, (_, at) => ({ name: `${at}`, data: Buffer.alloc(60 * mebi) }))]), 'CX014'],
    ['too many', zip(Array.from({ length: 10_001 }, (_, at) => ({ name: `${at}`, data: '' }))), 'CX013'],
    ['too heavy', Buffer.alloc(32 * mebi + 1), 'CX015'],
    ['says it is small', lying(zip([{ name: 'addon.json', data: Buffer.alloc(257 * mebi) }]), 24, 1), 'CX014'],
    ['says it is long', lying(entry('z'), 20, 1e6), 'zip'],
    ['has other bytes than it says', lying(entry('z'), 16, 1), 'zip'],
    ['no archive', Buffer.from('PK'), 'zip'],
    ['no manifest', zip([{ name: 'a/b/addon.json', data: '{}' }]), 'CX010'],
    ['two add-ons', zip(['a', 'b'].map(name => ({ name: `${name}/addon.json`, data: '{}' }))), 'CX010'],
    ['a manifest without end', archive({}, { 'addon.json': ' '.repeat(65537) }), 'CX002'],
    ['no JSON', archive({}, { 'addon.json': '{' }), 'CX001'],
    ['a name the system keeps', archive({ id: 'nul.tools' }), 'CX006', 'id'],
  ]
  // A sound version is installed first. Each refusal can then be checked for leaving it untouched,
  // with no second folder and nothing in the bin.
  await taken(shelf.lay('good.zip', archive()))
  for (const [what, bytes, code, field] of hostile) {
    const refused = await inspect(shelf.lay('bad.zip', bytes)) as any
    assert.equal(codeOf(refused), code, what)
    if (field) assert.equal(refused.error.field, field, what)
    assert.deepEqual([shelf.folder(), versionOf(), shelf.binned()], [['maps.atlas'], '1.0.0', []], what)
  }
  serve({ '/maps.globe/maps.globe.zip': archive() })
  // The archive is sound but its manifest says maps.atlas, while maps.globe was asked for. The two
  // names have to agree.
  assert.deepEqual(await inspect('', 'maps.globe'), { error: { code: 'CX007', field: 'maps.globe' } })
  // In order: a reserved name is refused without a download, a path that is not absolute and one
  // that is no archive are 'broke', and a file that is not there is 'disk'.
  for (const [url, name, code] of [['', 'nul.tools', 'CX006'], ['bad.zip', null, 'broke'], [shelf.at('bin'), null, 'broke'], [shelf.at('gone.zip'), null, 'disk']] as const) {
    assert.equal(codeOf(await inspect(url, name)), code)
  }
})

test('one archive comes in at a time, and only the one that was shown last', async () => {
  // The manifest lies one folder down, so that folder becomes the add-on and notes.txt beside it
  // is left out.
  const file = shelf.lay('a.zip', zip([...Object.entries({ 'atlas-1.0/addon.json': JSON.stringify(manifest()), 'notes.txt': 'x' })].map(([name, data]) => ({ name, data }))))
  const [one, two] = await Promise.all([inspect(file), inspect(file)])
  // The second call comes while the first is still at work and is turned away at once, not queued.
  assert.deepEqual(['offer' in one, codeOf(two)], [true, 'busy'])
  const next = await offered(file)
  // The refused older ticket must not use up the current one, which is installed right after.
  assert.equal(codeOf(await install(next.ticket - 1)), 'stale')
  await install(next.ticket)
  assert.deepEqual(readdirSync(shelf.at('addons/maps.atlas')), ['addon.json'], 'what lies beside the folder is none of the add-on\'s')
})

test('an update that cannot take its place leaves the old version, and a full bin costs no add-on', async () => {
  await taken(shelf.lay('a.zip', archive()))
  const next = shelf.lay('b.zip', archive({ version: '2.0.0' }))
  const late = await offered(next)
  const real = fs.renameSync
  // Fails only when the new version, unpacked as 'atlas.part', is to be moved into place. Every
  // other move goes through, among them the one that puts the old version back.
  const moving = mock.method(fs, 'renameSync', (from: string, to: string) => {
    if (from.endsWith('atlas.part')) throw new Error('held')
    real(from, to)
  })
  // Named imports of `renameSync` keep the real function until the exports are synced. The same is
  // needed after the restore, or the mock would stay in force for them.
  syncBuiltinESMExports()
  assert.deepEqual(await install(late.ticket), { error: { code: 'disk', message: 'held' } })
  moving.mock.restore()
  syncBuiltinESMExports()
  assert.deepEqual([shelf.folder(), versionOf(), shelf.binned(), needsOf('maps.atlas')], [['maps.atlas'], '1.0.0', [], []])

  shelf.refuseBin(() => true)
  const done = await taken(next)
  // The update itself succeeds and the full bin is reported beside it, so `done` carries both an
  // add-on and an error. The old version is left over but is not listed as a second add-on.
  assert.deepEqual([done.error, versionOf(), (list() as any).addons.length], [{ code: 'trash', message: 'the bin is full' }, '2.0.0', 1])
  shelf.refuseBin(path => path.endsWith('.part'))
  assert.equal(codeOf(await remove('maps.atlas')), 'trash', 'the old version would come back in its place')
  shelf.refuseBin(() => false)
  mendInstalls()
  // `mendInstalls` is not awaited, so the leftover gets a moment to reach the bin before the
  // folder is read.
  await new Promise(done => setTimeout(done, 20))
  assert.deepEqual(shelf.folder(), ['maps.atlas'])

  // The switches cannot be written: the add-on stands, and stands switched off.
  const { ticket } = await offered(shelf.lay('c.zip', archive({ id: 'maps.globe' })))
  // A folder with something in it now stands where the new switches would be written first, so
  // that write has to fail. The name contains the process id and must match the one the program
  // uses.
  mkdirSync(shelf.at(`addons.json.${process.pid}.tmp/x`), { recursive: true })
  const half = await install(ticket) as any
  assert.deepEqual([codeOf(half), half.addon.on, existsSync(shelf.at('addons/maps.globe/addon.json')), needsOf('maps.globe')], ['disk', false, true, null])
})

test('a folder that a link leads to is an add-on, and an archive over it leaves the linked files alone', async () => {
  shelf.lay('work/atlas/addon.json', manifest())
  mkdirSync(shelf.at('addons'))
  symlinkSync(shelf.at('work/atlas'), shelf.at('addons/maps.atlas'))
  // This link leads nowhere, and the list has to pass over it without failing.
  symlinkSync(shelf.at('nowhere'), shelf.at('addons/maps.globe'))
  assert.deepEqual((list() as any).addons.map(({ name, dev }: any) => [name, dev]), [['maps.atlas', true]])
  await taken(shelf.lay('a.zip', archive({ version: '2.0.0' })))
  // The archive replaces the link and not what it leads to: the add-ons folder now holds 2.0.0,
  // and the work folder still has its 1.0.0.
  assert.deepEqual([versionOf(), JSON.parse(readFileSync(shelf.at('work/atlas/addon.json'), 'utf8')).version], ['2.0.0', '1.0.0'])
})
