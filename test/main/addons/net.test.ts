import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { beforeEach, mock, test } from 'node:test'
import { files, type Files } from '../../../src/main/addons/packages'
import { download, downloadForm, downloadsDone, form, inTurn, reach, sayable, stopDownload } from '../../../src/main/addons/services/net'
import { openShelf } from './room'

type Asked = { method: string; headers: Headers; body: Uint8Array | null; signal: AbortSignal }
let answer: (url: string, asked: Asked) => Response | Promise<Response>
const asked: (Asked & { url: string })[] = []
mock.method(globalThis, 'fetch', async (url: URL, options: Asked) => {
  asked.push({ url: String(url), ...options })
  return answer(String(url), options)
})
const hop = (to: string, status = 302) => new Response(null, { status, headers: { location: to } })
const hops = (...to: string[]) => () => to.length ? hop(to.shift()!) : new Response('there')

let shelf: ReturnType<typeof openShelf>
let folder: Files
beforeEach(() => {
  shelf = openShelf()
  folder = files(shelf.at('own'))
  asked.length = 0
  answer = () => new Response('there')
})

test('a call has the form it must have before anything goes out', () => {
  assert.deepEqual(form({ method: 'get', headers: { Accept: 'x' } }), { method: 'GET', headers: { accept: 'x' }, body: undefined })
  const wrong: [options: unknown, why: RegExp][] = [
    [[], /an object$/], [{ mode: 1 }, /no option "mode"; there are method, headers, body, as$/], [{ method: 'OPTIONS' }, /^net\.fetch\(\): method is one of GET, HEAD/],
    [{ headers: { a: 1 } }, /object of strings$/], [{ headers: { 'a b': '' } }, /HTTP does not allow$/], [{ headers: { 'Content-Length': '1' } }, /the header "content-length" is not a call's/],
    [{ body: 'x' }, /a GET carries no body$/], [{ as: 'json' }, /not "json"$/],
  ]
  for (const [options, why] of wrong) assert.throws(() => form(options), { name: 'TypeError', message: why })
  assert.deepEqual(downloadForm({ sha256: 'A'.repeat(64) }), { sha256: 'a'.repeat(64) })
  for (const options of [{ signal: null }, { sha256: 'a' }]) assert.throws(() => downloadForm(options), TypeError)
})

test('every hop is safe, there are no more than twenty, and what names the author stays with the site it was for', async () => {
  const told: string[] = []
  answer = hops('/b?key=secret#x', 'https://b.test/', 'https://a.test/')
  const headers = { cookie: 's', authorization: 's', host: 'a.test', 'proxy-authorization': 's', accept: 'x' }
  const got = await reach('https://a.test/a', { headers }, line => told.push(line))
  assert.deepEqual([got.status, String(got.body), told], [200, 'there', ['GET https://a.test/a', 'GET https://a.test/b', 'GET https://b.test/', 'GET https://a.test/']])
  assert.deepEqual(asked.map(({ headers }) => [...headers.keys()].length), [5, 5, 1, 1])

  const moves: [method: string, status: number, then: string][] = [['PUT', 303, 'GET'], ['HEAD', 303, 'HEAD'], ['POST', 302, 'GET'], ['PUT', 302, 'PUT'], ['POST', 307, 'POST']]
  for (const [method, status, then] of moves) {
    asked.length = 0
    answer = url => url.endsWith('/') ? hop('/b', status) : new Response('')
    await reach('https://a.test/', { method, headers: { 'content-type': 'x' }, body: method === 'HEAD' ? null : Buffer.from('x') })
    assert.deepEqual([asked[1].method, asked[1].body !== null, asked[1].headers.has('content-type')], [then, then === method && method !== 'HEAD', then === method], `${method} ${status}`)
  }

  answer = hops(...Array(20).fill('/'))
  assert.equal((await reach('https://a.test')).status, 200)
  answer = hops(...Array(21).fill('/'))
  await assert.rejects(reach('https://a.test'), { message: 'net.fetch(): more than 20 redirects' })
  answer = () => new Response(null, { status: 302 })
  assert.equal((await reach('https://a.test')).status, 302)

  asked.length = 0
  answer = hops('http://a.test')
  await assert.rejects(reach('https://a.test'), { message: 'net.fetch(): a redirect to http: is refused, every hop is https:' })
  for (const address of ['http://a.test', 'file:///etc/passwd', 'x', 'https://me:secret@a.test']) await assert.rejects(reach(address), TypeError)
  assert.deepEqual([asked.length, sayable('https://me:secret@a.test/x?key=1#y'), sayable('me:secret@a.test')], [1, 'https://a.test/x', 'no web address'])
})

test('an answer too long, too slow or not there fails by a word one can rely on', async () => {
  const claims = (length: number) => new Response('x', { headers: { 'content-length': String(length) } })
  const ends: [answer: typeof answer, why: RegExp][] = [
    [() => claims(9), /^net\.fetch\(\): the answer claims 9 bytes, and 3 is the most$/],
    [() => new Response('long'), /^net\.fetch\(\): the answer is larger than 3 bytes$/],
    [() => { throw new TypeError('fetch failed', { cause: Object.assign(new Error('x'), { code: 'ENOTFOUND' }) }) }, /^net\.fetch\(\): offline: ENOTFOUND$/],
    [() => { throw new TypeError('fetch failed', { cause: Object.assign(new Error('x'), { code: 'UND_ERR_BODY_TIMEOUT' }) }) }, /^net\.fetch\(\): timeout: nothing arrived/],
  ]
  for (const [end, why] of ends) {
    answer = end
    await assert.rejects(reach('https://a.test', { most: 3 }), { message: why })
  }
  answer = (_url, { signal }) => new Promise((_done, failed) => signal.addEventListener('abort', () => failed(signal.reason)))
  // A deadline alone keeps no process alive.
  const alive = setInterval(() => {}, 1000)
  process.env.CALVENOR_NET_WAIT = '50'
  await assert.rejects(reach('https://a.test'), { message: 'net.fetch(): timeout: the call took more than 0.05 s' })
  delete process.env.CALVENOR_NET_WAIT
  const stop = new AbortController()
  setImmediate(() => stop.abort())
  await assert.rejects(reach('https://a.test', { stopped: stop.signal }), { message: 'net.fetch(): stopped before the answer came' })
  clearInterval(alive)
})

test('a download lays down a whole and right file, or leaves what stood there', async () => {
  const told: unknown[] = []
  const laid = await download('https://a.test/x', { folder, path: 'Model/X.bin', who: 'ab.one', tell: (...step) => told.push(step) })
  assert.deepEqual([laid.size, told.at(-1), readFileSync(shelf.at('own/Model/X.bin'), 'utf8')], [5, [5, null], 'there'])
  const into = (options: object = {}) => download('https://a.test/x', { folder, path: 'Model/X.bin', who: 'ab.one', ...options })
  answer = () => new Response('other')
  await assert.rejects(into({ sha256: laid.sha256 }), /sha256: the file arrived as \w{64}, not \w{64}; nothing was laid down$/)
  answer = () => new Response('', { status: 404 })
  await assert.rejects(into(), { message: 'net.download(): status 404: nothing was laid down' })
  answer = () => new Response('x', { headers: { 'content-length': String(2 ** 27 + 1) } })
  await assert.rejects(into(), RangeError)
  asked.length = 0
  await assert.rejects(into({ path: '../x' }), /^TypeError: net\.download\(\): a path is relative/)
  assert.equal(asked.length, 0)

  // One that never ends, until it is stopped.
  answer = (_url, { signal }) => {
    const body = new ReadableStream({ start(stream) { stream.enqueue(Buffer.from('half')); signal.addEventListener('abort', () => stream.error(signal.reason)) } })
    return new Response(body)
  }
  const running = into()
  await assert.rejects(into({ path: 'model/x.bin' }), /is being downloaded already$/)
  const others = Array.from({ length: 4 }, (_, at) => into({ path: `${at}` }))
  for (const one of [running, ...others]) one.catch(() => {})
  assert.equal(await stopDownload('ab.one', '3'), true, 'one that waits for its turn')
  await assert.rejects(others[3], { message: 'net.download(): stopped before the file was whole' })
  const done = downloadsDone('ab.one')
  assert.deepEqual(await Promise.all(['MODEL/x.bin', '0', '1', '2', 'none'].map(path => stopDownload('ab.one', path))), [true, true, true, true, false])
  await done
  assert.deepEqual([readFileSync(shelf.at('own/Model/X.bin'), 'utf8'), await folder.list('')], ['there', [{ name: 'Model', kind: 'folder' }]])
})

test('four calls of a line run at once, and one that is stopped while it waits takes no place', async () => {
  let running = 0
  let most = 0
  const ends: (() => void)[] = []
  const call = () => new Promise<void>(done => {
    most = Math.max(most, ++running)
    ends.push(() => { running--; done() })
  })
  const stop = new AbortController()
  const calls = Array.from({ length: 5 }, () => inTurn('a', call))
  const waiting = inTurn('a', call, stop.signal)
  stop.abort(new Error('no'))
  await assert.rejects(waiting, { message: 'no' })
  await inTurn('b', async () => {})
  for (let at = 0; at < 5; at++) {
    ends[at]()
    await calls[at]
    await new Promise(done => setImmediate(done))
  }
  assert.deepEqual([most, ends.length], [4, 5])
})
