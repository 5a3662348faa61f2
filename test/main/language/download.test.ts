/*
 * Runs the downloads of language packages against a real HTTP server on this machine, whose
 * behaviour each test sets by replacing answer; the word lists at the end use a mocked fetch
 * instead. Before each test come a fresh data folder, the server's address in the environment and
 * empty records of requests and errors. The results are read from the answers, from the folder and
 * through parts, which shows what the rest of the program would get.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { after, afterEach, beforeEach, mock, test } from 'node:test'
import { brotliCompressSync } from 'node:zlib'
import type { Progress } from '../../../src/main/doors/behind'
import { busy, load, offers, stale, weightOf } from '../../../src/main/language/download'
import { loadLexicons } from '../../../src/main/language/lexicon'
import { pack } from '../../../src/main/language/packagefile'
import { parts, setHome } from '../../../src/main/language/packages'
import type { Package } from '../../../src/main/language/types'

const root = mkdtempSync(join(tmpdir(), 'calvenor-download-'))
let answer: (request: IncomingMessage, response: ServerResponse) => void
const asked: string[] = []
const server = createServer((request, response) => {
  asked.push(`${request.method} ${request.url}`)
  answer(request, response)
})
// Port 0 lets the system choose a free port, which is known once the server listens, so base can't
// be built earlier.
await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
const base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
after(() => {
  server.close()
  // One test leaves an answer open on purpose, and close alone would wait for such connections.
  server.closeAllConnections()
  rmSync(root, { recursive: true, force: true })
})

/**
 * Keeps the expected complaints out of the test output and records them, so that tests can check
 * their wording or their absence.
 */
const error = mock.method(console, 'error', () => {}).mock
const said = () => error.calls.map(call => String(call.arguments[0]))
let count = 0
let data = ''
const lang = (name = '') => join(data, 'lang', name)
/**
 * The content follows from the version, so two versions differ in their parts as well as in their
 * head.
 */
const package_ = (version: string, built?: string) => pack({ version, built, rules: [] }, { dic: Buffer.from(version.repeat(9)) })
const versionOf = (tag: string) => (parts(tag) as Package).head?.version
beforeEach(() => {
  data = join(root, String(++count))
  // The folder changes with each test, so parts must be pointed at the new one or it would look in
  // that of the test before.
  setHome(data)
  process.env.CALVENOR_LANG_URL = `${base}/lang`
  asked.length = 0
  error.resetCalls()
})
afterEach(() => { for (const name of ['CALVENOR_LANG_URL', 'CALVENOR_LEXICON_URL']) delete process.env[name] })

/** Serves these bodies by path; a number is a bare status. */
const serve = (files: Record<string, Uint8Array | number>, headers: Record<string, string> = {}) => {
  answer = (request, response) => {
    const body = files[request.url!] ?? 404
    response.writeHead(typeof body === 'number' ? body : 200, typeof body === 'number' ? {} : { 'content-length': String(body.length), ...headers })
    response.end(typeof body === 'number' ? undefined : body)
  }
}

test('packages arrive one after the other, with their progress over the whole list', async () => {
  const files = { '/lang/de-DE.pack': package_('one'), '/lang/en-US.pack': package_('two') }
  serve(files)
  const steps: Progress[] = []
  // Asked once before the download, so that the check after it would also notice an answer kept
  // from here.
  assert.notEqual(versionOf('de-DE'), 'one')
  // Deliberately not awaited: busy and the refusal of a second load can be seen only while this
  // one runs. The name "../x" is no language tag and is dropped without a request or an error.
  const loading = load(data, ['de-DE', '../x', 'en-US'], step => steps.push(step))
  assert.equal(busy(), true)
  assert.deepEqual(await load(data, ['de-DE']), { error: 'busy' })
  assert.deepEqual(await loading, { done: true })
  assert.equal(busy(), false)
  assert.deepEqual(asked, ['GET /lang/de-DE.pack', 'GET /lang/en-US.pack'])
  assert.deepEqual([versionOf('de-DE'), versionOf('en-US'), readdirSync(lang())], ['one', 'two', ['de-DE.pack', 'en-US.pack']])
  const [german, english] = Object.values(files).map(file => file.length)
  assert.deepEqual(steps[0], { phase: 'load', tag: 'de-DE', transferred: german, total: 5.7e6 })
  // The total starts from estimated weights, 5.7e6 for both. Once German has arrived its real
  // length takes the place of its share, which leaves 1.2e6 estimated for English.
  assert.deepEqual(steps.at(-1), { phase: 'load', tag: 'en-US', transferred: german + english, total: german + 1.2e6 })

  serve({ '/lang/de-DE.pack': package_('three') })
  assert.deepEqual(await load(data, 'de-DE'), { done: true })
  assert.equal(versionOf('de-DE'), 'three')
})

test('a package that does not arrive whole leaves the one that lies there, and no part of itself', async () => {
  const whole = package_('new')
  serve({ '/lang/de-DE.pack': package_('old') })
  await load(data, 'de-DE')
  // Each row sets up the server and gives the complaint expected. "Cut off" declares its shortened
  // length, so the transfer succeeds and the content itself must be refused. "Too great by its
  // word" sends headers and no body, so the refusal has to come from the claim of 2 ** 25 + 1
  // bytes; "too great" declares nothing, so the arriving bytes must be counted.
  const failures: [name: string, serve: () => void, why: RegExp][] = [
    ['missing', () => serve({}), /HTTP 404$/],
    ['no package', () => serve({ '/lang/de-DE.pack': brotliCompressSync('{}\n') }), /the package names no parts$/],
    ['cut off', () => serve({ '/lang/de-DE.pack': whole.subarray(0, -3) }), /./],
    ['broken off', () => { answer = (_, response) => { response.writeHead(200, { 'content-length': '999' }); response.write(whole, () => response.destroy()) } }, /terminated|closed/],
    ['too great by its word', () => { answer = (_, response) => { response.writeHead(200, { 'content-length': String(2 ** 25 + 1) }); response.flushHeaders() } }, /the package claims 33554433 bytes$/],
    ['too great', () => { answer = (_, response) => { response.write(Buffer.alloc(2 ** 25 + 1)); response.end() } }, /more than 33554432 bytes arrived$/],
  ]
  for (const [name, serving, why] of failures) {
    error.resetCalls()
    serving()
    assert.deepEqual(await load(data, 'de-DE'), { error: 'none of de-DE arrived' }, name)
    assert.match(said()[0], /^\[lang\] de-DE did not arrive: /)
    assert.match(said()[0], why)
    // The folder holds the old package and no .part file, and the old version can still be read.
    assert.deepEqual([readdirSync(lang()), versionOf('de-DE')], [['de-DE.pack'], 'old'], name)
  }

  serve({ '/lang/en-US.pack': whole })
  // One arrival makes the whole load done, with the missing tags listed under failed. An error is
  // answered when none arrives, as in the next case.
  assert.deepEqual(await load(data, ['de-DE', 'en-US']), { done: true, failed: ['de-DE'] })
  serve({})
  assert.deepEqual(await load(data, ['de-DE', 'en-US']), { error: 'none of de-DE, en-US arrived' })
  assert.deepEqual(await load(data, ['de_DE']), { error: 'no language named' })
  // Here the data folder is itself a file, so no folder can be made in it. That has to end in an
  // error answer, not a rejection, and must not leave busy set.
  assert.deepEqual(await load(join(lang('de-DE.pack')), 'de-DE').then(end => 'error' in end), true)
  assert.equal(busy(), false)
})

test('what a program that died left behind goes with the next download', async () => {
  serve({ '/lang/de-DE.pack': package_('one') })
  await load(data, 'de-DE')
  // The number in the name is a process id. No process is expected under 999999999, so its
  // leftover goes, while the parent process is alive and its part must stay.
  writeFileSync(lang('de-DE.pack.999999999-1.part'), 'half')
  writeFileSync(lang(`en-US.pack.${process.ppid}-1.part`), 'half')
  await load(data, 'de-DE')
  assert.deepEqual(readdirSync(lang()), ['de-DE.pack', `en-US.pack.${process.ppid}-1.part`])
})

test('a package is overtaken by a later one alone, and a fresh copy settles it', async () => {
  // Sets two dates apart from each other: built lies inside the package, day is what the server
  // reports as last-modified.
  const upload = (built: string | undefined, day: string) => serve({ '/lang/de-DE.pack': package_('one', built) }, { 'last-modified': new Date(`${day}T12:00:00Z`).toUTCString() })
  // Built on Monday, laid on the server on Tuesday.
  upload('2026-03-02', '2026-03-03')
  assert.deepEqual(await stale(data, ['de-DE']), [])
  await load(data, 'de-DE')
  // The file takes over the server's date. Going by the day of building alone, a package uploaded
  // a day later would look overtaken even right after its download.
  assert.equal(statSync(lang('de-DE.pack')).mtime.toISOString(), '2026-03-03T12:00:00.000Z')
  assert.deepEqual(await stale(data, ['de-DE', 'en-US']), [])
  upload('2026-03-04', '2026-03-04')
  assert.deepEqual(await stale(data, ['de-DE', 'en-US']), ['de-DE'])
  await load(data, 'de-DE')
  assert.deepEqual(await stale(data, 'de-DE'), [])
  // An upload earlier than what was built says nothing.
  upload('2026-03-05', '2026-03-05')
  await load(data, 'de-DE')
  upload('2026-03-01', '2026-03-04')
  assert.deepEqual(await stale(data, 'de-DE'), [])

  // No date from the server, no package on the server, or no day of building in the package: each
  // leaves the question open, and the answer is then that nothing is stale. None of it may be
  // logged either.
  serve({ '/lang/de-DE.pack': package_('one') })
  assert.deepEqual(await stale(data, 'de-DE'), [])
  serve({})
  assert.deepEqual(await stale(data, 'de-DE'), [])
  upload(undefined, '2026-03-03')
  await load(data, 'de-DE')
  upload(undefined, '2026-03-09')
  assert.deepEqual(await stale(data, 'de-DE'), [])
  assert.deepEqual(said(), [])
})

test('without a server nobody is asked and nothing complains', async () => {
  delete process.env.CALVENOR_LANG_URL
  assert.equal(offers(), false)
  assert.ok('error' in await load(data, ['de-DE']))
  assert.deepEqual(await stale(data, ['de-DE']), [])
  assert.deepEqual(await loadLexicons(data, ['de-DE']), { written: [], failed: [] })
  // Not even the lang folder is created when there is no address to load from.
  assert.deepEqual([asked, said(), existsSync(lang())], [[], [], false])
  // Weights are in millions of bytes, matching the 5.7e6 of the progress above; a language without
  // a package on offer weighs 0.
  assert.deepEqual([weightOf('de-DE', 'en-US'), weightOf(), weightOf('fr')], [5.7, 0, 0])
})

test('a word list is written where it changed, and only a whole one over a safe road', async () => {
  process.env.CALVENOR_LEXICON_URL = 'https://words.test/{tag}/list'
  const list = (text: string) => new Response(brotliCompressSync(text))
  let next: () => Response
  // The list must come over https, which the local server does not speak, so fetch itself is
  // replaced. It calls next each time because the body of a Response can be read just once.
  const fetched = mock.method(globalThis, 'fetch', async () => next()).mock
  next = () => list('Käthe')
  assert.deepEqual(await loadLexicons(data, ['de-DE', 'x']), { written: ['de-DE'], failed: [] })
  assert.equal(String(fetched.calls[0].arguments[0]), 'https://words.test/de-DE/list')
  // The same list again is neither written nor failed: written names the tags whose file changed.
  assert.deepEqual(await loadLexicons(data, 'de-DE'), { written: [], failed: [] })
  const before = readFileSync(lang('de-DE.lexicon'))

  const hop = (to: string) => new Response(null, { status: 302, headers: { location: to } })
  // An empty reason checks just the opening of the message, where the rest comes from unpacking.
  // "/again" leads back to itself until the limit of redirects. The last list is tiny when packed
  // but unpacks to one byte over 2 ** 23, so the unpacked size needs a limit of its own.
  for (const [bad, why] of [
    [() => new Response('', { status: 404 }), 'HTTP 404'],
    [() => hop('http://words.test/list'), 'net.fetch(): a redirect to http: is refused'],
    [() => hop('/again'), 'net.fetch(): more than 20 redirects'],
    [() => new Response(brotliCompressSync('Käthe').subarray(0, -1)), ''],
    [() => new Response(Buffer.alloc(2 ** 20 + 1)), 'net.fetch(): the answer is larger than 1048576 bytes'],
    [() => list(' '.repeat(2 ** 23 + 1)), ''],
  ] as const) {
    error.resetCalls()
    next = bad
    assert.deepEqual(await loadLexicons(data, 'de-DE'), { written: [], failed: ['de-DE'] }, why)
    assert.ok(said()[0].startsWith(`[lexicon] de-DE did not arrive: ${why}`), said()[0])
    // After each failure the list from before must lie there byte for byte.
    assert.deepEqual(readFileSync(lang('de-DE.lexicon')), before)
  }
  fetched.resetCalls()
  process.env.CALVENOR_LEXICON_URL = 'http://words.test'
  assert.deepEqual(await loadLexicons(data, 'de-DE'), { written: [], failed: ['de-DE'] })
  // A plain http address is refused before any request goes out, not after the answer.
  assert.equal(fetched.callCount(), 0)
  fetched.restore()
})
