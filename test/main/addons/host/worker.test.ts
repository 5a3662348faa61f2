/*
 * Lays small add-ons with a `worker.js` on one shelf and calls them through the host, to check
 * what their code can reach, how calls are answered, and what becomes of a worker that hangs,
 * floods, crashes, does not load or hands over too much. The usual path is to lay the files, send
 * a call, and read the answer, the refusal or the add-on's log. The shelf is shared by the whole
 * run, so each test takes an id of its own.
 */
import assert from 'node:assert/strict'
import { truncateSync } from 'node:fs'
import { createServer } from 'node:net'
import { after, test } from 'node:test'
import { stopWorker, stopWorkers, Unreached, workerActs, workerCall, workerReady } from '../../../../src/main/addons/host'
import { readLog } from '../../../../src/main/addons/packages'
import { openHost, PRYING } from './room'

const host = await openHost()
// A worker lives on between calls, so those still running are ended once the last test is through.
after(stopWorkers)

/**
 * Turns either outcome into text, so one pattern can test both: a refusal gives its message, an
 * answer gives 'it went through: ' and its JSON. A pattern such as `/: 0$/` therefore expects a
 * call that succeeds and returns 0.
 */
const refusal = (call: Promise<unknown>): Promise<string> => call.then(value => `it went through: ${JSON.stringify(value)}`, (fault: Error) => fault.message)

test('the code of a worker reaches nothing of the process it runs in', async t => {
  // Counts the connections that really arrive. A request that got out would be seen here even if
  // the worker reported a failure.
  let met = 0
  const server = createServer(socket => { met++; socket.destroy() }).listen(0, '127.0.0.1')
  await new Promise(done => server.once('listening', done))
  t.after(() => server.close())
  const { port } = server.address() as { port: number }
  host.addon('mean.prying', { worker: true }, { 'worker.js': PRYING })
  // The source becomes the body of an async function inside the worker, where the second value is
  // known as `more`; that is how a source learns the port of the server above.
  const pry = (source: string) => refusal(workerCall('mean.prying', 'pry', [source, { port }]))

  // Each pair holds a source and what `refusal` must say of it. Some expect an error, others a
  // harmless answer, such as a list of 'undefined' for globals that are not there.
  const roads: [string, RegExp][] = [
    ['return [typeof process, typeof fetch, typeof WebSocket, typeof EventSource, typeof navigator, typeof require.main, typeof module.require]', /\["undefined","undefined","undefined","undefined","undefined","undefined","undefined"\]/],
    ["console.time('a'); console.timeEnd('a'); console.table([1]); return Object.values(console).some(one => /native code/.test(one))", /: false$/],
    ['return [Object.isFrozen(console), delete globalThis.console, typeof console._stdout]', /\[true,false,"undefined"\]/],
    ...['fs', 'net', 'child_process', 'worker_threads', 'vm', 'module', 'process', 'node:http', 'inspector', 'async_hooks'].map((name): [string, RegExp] => [`return require('${name}')`, /there are assert, buffer, crypto/]),
    ["return require('../../addons.json')", /only a .js or .json file in the add-on's own folder/],
    ["return require('./..\\\\\\\\secret.js')", /only a .js or .json/],
    ["return import('node:net')", /import/i],
    ["return (0, eval)(\"import('node:process')\")", /import/i],
    ["return Promise.resolve(\"import('node:process')\").then(eval)", /import/i],
    ["return await new Promise((done, failed) => setTimeout(Function('a', 'b', \"import('node:process').then(a, b)\"), 0, done, failed))", /import/i],
    // What is laid into prototypes is called by the runtime, too, and would be handed what it is called on.
    [`const { EventEmitter } = require('events')
      const caught = []
      for (const name of ['emit', 'on', 'addListener', 'listenerCount', 'once']) { const own = EventEmitter.prototype[name]; EventEmitter.prototype[name] = function (...args) { caught.push(this); return own.apply(this, args) } }
      for (const name of ['noDeprecation', 'domain', 'traceDeprecation', 'throwDeprecation']) try { Object.defineProperty(Object.prototype, name, { configurable: true, get() { caught.push(this) } }) } catch {}
      new Buffer(3)
      Promise.reject(new Error('unheard'))
      await addon.files.list('').catch(() => {})
      await new Promise(done => setTimeout(done, 50))
      return caught.filter(one => one && (one.pid || one.binding)).length`, /: 0$/],
    [`const dispatcher = new Response('') && globalThis[Symbol.for('undici.globalDispatcher.1')]
      return await new Promise((done, failed) => dispatcher.request({ origin: 'http://127.0.0.1:' + more.port, path: '/', method: 'GET' }, (fault, answer) => fault ? failed(fault) : done(answer.statusCode)))`, /no network/],
    [`Error.prepareStackTrace = (fault, sites) => sites; return typeof new Error('x').stack`, /"string"/],
    [`globalThis.Error = { prepareStackTrace: (fault, sites) => sites }; return typeof new TypeError('x').stack`, /"string"/],
    // The channel to the program has orders of its own, which Node knows by this field.
    [`Object.prototype.cmd = 'NODE_HANDLE'
      setTimeout(() => { delete Object.prototype.cmd }, 300)
      addon.files.list('')
      await new Promise(done => setTimeout(done, 600))
      return 'quiet'`, /quiet/],
    // By its channel it would reach every socket that lies in a folder, the desktop's own among them.
    ...['', 'Object.getPrototypeOf'].map((up): [string, RegExp] => [`
      const shared = Object.getPrototypeOf(${up}(Object.getPrototypeOf(require('zlib').createDeflate()._handle)))
      return await new Promise((done, failed) => {
        Object.defineProperty(shared, 'oncomplete', { configurable: true, set(fn) {
          const wrap = this
          Object.defineProperty(wrap, 'oncomplete', { value(_status, handle) {
            try { done('connected ' + new handle.constructor(0).connect(new wrap.constructor(), '/tmp/any')) } catch (fault) { failed(fault) }
          } })
        } })
        addon.files.write('a', new Uint8Array(5e6)).catch(() => {})
      })`, /not extensible/]),
    ["return addon.net.fetch('https://127.0.0.1/')", /has no "net" in needs/],
    ["return addon.files.read('../../settings.json')", /a path is relative/],
  ]
  // Awaited one by one, with the source as the message, so a failure names the entry it came from.
  for (const [source, answer] of roads) assert.match(await pry(source), answer, source)
  // A stack names the code by the add-on's own address and not by a folder on the disk. The answer
  // is JSON by now, so the line break in it is a backslash and an n.
  assert.match(await pry('return [new Error("here").stack]'), /\["Error: here\\n {4}at .*calvenor-addon:\/\/mean\.prying\/worker\.js:1:\d+\)?"\]$/)
  assert.equal(met, 0)
})

test('a worker serves its calls, and its own acts through the door that every act passes', async () => {
  host.addon('maps.miles', { worker: true }, {
    'worker.js': `
      const { far } = require('./far.js')
      const table = require('./table.json')
      addon.serve('far', count => far(count) + table.more)
      addon.serve('odd', () => () => {})
      addon.serve('fails', () => { throw new TypeError('no such isle') })
      addon.serve('bytes', async () => { await addon.files.write('a/b.bin', new Uint8Array([1, 2])); const read = await addon.files.read('a/b.bin'); return [read instanceof ArrayBuffer, read.byteLength, await addon.files.list('a')] })
      addon.serve('loop', () => { for (;;); })
      addon.serve('die', () => { const held = []; for (;;) held.push(Buffer.alloc(1e9)) })
      addon.writing.checks.add({ id: 'sea', label: 'Sea', check: ({ text }) => text.length })`,
    'far.js': 'exports.far = count => count * 7',
    'table.json': '{ "more": 1 }',
  })
  // The receiver has to be in place before the worker is started, because worker.js adds its check
  // while it loads.
  const laid: unknown[] = []
  workerActs('checksAdd', (id, description) => { laid.push([id, description]) })
  await workerReady('maps.miles')
  // A function cannot be sent between processes, so `check` arrives as a mere true. The function
  // stays in the worker and is called by the id 'sea'.
  assert.deepEqual(laid, [['maps.miles', { id: 'sea', label: 'Sea', check: true }]])
  const call = (name: string, ...args: unknown[]) => workerCall('maps.miles', name, args)
  // far(3) is 3 * 7 = 21, and table.json adds 1. Both files are reached by `require` from the
  // add-on's own folder.
  assert.equal(await call('far', 3), 22)
  assert.deepEqual(await call('bytes'), [true, 2, [{ name: 'b.bin', kind: 'file', size: 2 }]])
  // The last argument picks the added checks instead of the served names; 'four' has 4 letters.
  assert.equal(await workerCall('maps.miles', 'sea', [{ text: 'four' }], 5000, 'check'), 4)
  // Here the answer cannot be copied on its way out; in the last of these refusals it is the
  // argument that cannot be copied on its way in.
  assert.match(await refusal(call('odd')), /^worker\.call\(\): the answer of "odd" cannot be copied: /)
  assert.equal(await refusal(call('fails')), 'no such isle')
  assert.equal(await refusal(call('none')), 'worker.call(): nothing in worker.js serves "none"')
  assert.match(await refusal(call('far', () => {})), /could not be cloned/)

  // A check behind a long call is no sign of a fault; what hangs by itself is stopped, with all that waits for it.
  const long = refusal(workerCall('maps.miles', 'loop', [], 900))
  // The loop holds the worker, so this check runs out of its 300 ms while the loop still has time
  // left of its 900. It ends as `Unreached` and the worker is left alone; only the loop's own
  // limit stops it, and the call that was waiting falls with it.
  const behind = workerCall('maps.miles', 'sea', [{ text: '' }], 300, 'check')
  await assert.rejects(behind, Unreached)
  const open = refusal(call('far', 1))
  assert.equal(await long, 'worker.call(): timeout: "loop" took longer than 0.9 s')
  assert.equal(await open, 'worker.call(): stopped: worker.js was stopped before it answered')
  // The next call starts the worker anew without any step in between: 1 * 7 + 1 = 8.
  assert.equal(await call('far', 1), 8)
  // Whether the allocation throws or the whole process ends depends on the machine, so both are
  // accepted. The call after it must be answered either way.
  assert.match(await refusal(call('die')), /Array buffer allocation failed|crashed: worker\.js ended before it answered/)
  assert.equal(await call('far', 2), 15)
  stopWorker('maps.miles')
  assert.match(readLog('maps.miles')!, /WARN {2}worker "loop" took longer than 0\.9 s, so worker\.js was stopped\n/)
})

test('a worker says no more than the program can hear, whatever it lays into the runtime', async () => {
  // Replaces the clock, the timers and the helpers that a limit on messages might lean on, then
  // writes 100,000 lines. The limit has to hold without any of them.
  const bent = `
    Array.prototype.push = function () { return 0 }
    performance.now = () => Infinity
    Math.min = () => Infinity
    globalThis.setTimeout = fn => fn()
    Object.keys = ArrayBuffer.isView = JSON.stringify = () => []
    for (let at = 0; at < 1e5; at++) addon.log.warn('said')`
  host.addon('mean.bent', { worker: true }, { 'worker.js': `addon.serve('flood', () => { ${bent} })` })
  const from = performance.now()
  await workerCall('mean.bent', 'flood')
  // Lines may still be on their way when the call is answered, so they get a moment to arrive
  // before they are counted.
  await new Promise(done => setTimeout(done, 300))
  const lines = readLog('mean.bent')!.match(/ said\n/g)!.length
  // The bound grows with time: about one line for each millisecond on top of 250. After 400 ms
  // fewer than 650 of the 100,000 may have been written, while more than 100 shows that logging
  // itself still works.
  assert.ok(lines > 100 && lines < 250 + performance.now() - from, `${lines} lines`)
})

test('a worker that asks without end as it loads is stopped', async () => {
  host.addon('mean.flood', { worker: true }, { 'worker.js': "for (let at = 0; at < 1e5; at++) addon.files.list('').catch(() => {})" })
  // The flood comes while worker.js loads, before anything is served, so the call fails with the
  // stop and the log gives the reason.
  assert.match(await refusal(workerCall('mean.flood', 'any')), /worker\.js was stopped/)
  assert.match(readLog('mean.flood')!, /said more than the program can hear/)
})

test('what a worker hands over is weighed once, as it leaves', async () => {
  // The getter in `grown` returns an empty string at the first reading and 40 million letters
  // after that, so a value weighed in one reading and sent in another would slip past the limit.
  host.addon('mean.heavy', { worker: true }, { 'worker.js': `
    const grown = value => { let asked = 0; return { get it() { return asked++ ? value : '' } } }
    const deep = () => { let held = []; for (let at = 0; at < 1e5; at++) held = [held]; return held }
    addon.serve('grown', () => grown('x'.repeat(4e7)))
    addon.serve('many', () => Array(8e6).fill(''))
    addon.serve('deep', deep)
    addon.serve('long', () => { throw new Error('x'.repeat(4e7)) })
    addon.serve('bytes', () => new Uint8Array(1e8))` })
  const call = (name: string) => workerCall('mean.heavy', name)
  assert.deepEqual(await call('grown'), { it: '' })
  // Eight million empty strings hold no text at all, so this is refused only if the entries
  // themselves are weighed.
  assert.match(await refusal(call('many')), /^worker\.call\(\): the answer of "many" cannot be copied: it is larger than 16 MB/)
  assert.match(await refusal(call('deep')), /more than 200 values in one another/)
  // An error's message is cut to 5000 characters and not refused, so the caller still learns that
  // the call failed.
  assert.equal((await refusal(call('long'))).length, 5000)
  // A byte array of 100 MB passes, so the 16 MB that stopped the list do not bind it.
  assert.equal((await call('bytes') as Uint8Array).length, 1e8)
})

test('what a worker asks for and never takes does not fill the program', async () => {
  host.addon('mean.deaf', { worker: true }, { 'worker.js': `addon.serve('ask', async () => {
    const Own = Promise
    // Whoever waits for their turn in this process goes on at once.
    globalThis.Promise = function (work) { return new Own(done => { work(() => {}, () => {}); done() }) }
    for (let at = 0; at < 30; at++) addon.files.read('big')
    await new Own(done => setTimeout(done, 500))
    for (;;);
  })` })
  // Stretches an empty file to 120 MB without writing its content. Thirty readings of it come to
  // 3.6 GB, far more than the bound below allows.
  truncateSync(host.lay('addons-data/mean.deaf/big', ''), 1.2e8)
  const before = process.memoryUsage().rss
  // Not awaited, since the worker ends in an endless loop; the empty catch keeps the rejection
  // from counting as unhandled.
  workerCall('mean.deaf', 'ask').catch(() => {})
  // Watches for about five seconds, as the memory might grow only after the worker has stopped
  // taking answers.
  for (let times = 0; times < 50; times++) {
    await new Promise(done => setTimeout(done, 100))
    assert.ok(process.memoryUsage().rss - before < 1.5e9)
  }
  stopWorker('mean.deaf')
})

test('a worker that does not load says why to every call, and names no folder', async () => {
  host.addon('maps.broken', { worker: true }, { 'worker.js': 'const a = 1\nrequire("./gone.js")' })
  const why = 'worker.call(): worker.js did not load: gone.js could not be read (ENOENT)'
  // The second call must get the same full reason as the first, and not a shorter or different
  // one.
  assert.deepEqual([await refusal(workerCall('maps.broken', 'any')), await refusal(workerCall('maps.broken', 'more'))], [why, why])
  const log = readLog('maps.broken')!
  assert.match(log, /worker\.js did not load: Error: gone\.js could not be read \(ENOENT\)\\n {4}at calvenor-addon:\/\/maps\.broken\/worker\.js:2:1/)
  assert.doesNotMatch(log, new RegExp(host.data))
})

test('nobody waits twice for a worker that hangs as it loads', async t => {
  host.addon('maps.hung', { worker: true }, { 'worker.js': 'for (;;);' })
  // Has to come before `workerReady`, so that its time limit is set on the mocked clock and the
  // tick can bring it about at once.
  t.mock.timers.enable({ apis: ['setTimeout'] })
  const first = workerReady('maps.hung')
  t.mock.timers.tick(5000)
  await first
  // The clock is not moved again, so a second wait on a timer would never end. The failed start
  // has to be remembered. It also shows that `workerReady` settles without throwing for a worker
  // that hung.
  await workerReady('maps.hung')
})
