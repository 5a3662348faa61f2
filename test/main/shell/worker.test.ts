/*
 * Starts real worker processes and checks what they can reach, how messages cross and when they
 * end. The first tests bundle a small program that runs the source text it is sent and posts back
 * a value or a fault. The last two start workers marked foreign and search /proc for their label,
 * since what counts there is that no process stays behind.
 */
import assert from 'node:assert/strict'
import { build } from 'esbuild'
import { spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test, type TestContext } from 'node:test'
import { setTimeout as pause } from 'node:timers/promises'
import { BUILD } from '../../../src/main/place'
import { startWorker } from '../../../src/main/shell/worker'

/**
 * Builds the prying program into a new folder and starts it with leave to read own and link. It
 * stops the worker and removes the folder after the test.
 */
async function pryingWorker(t: TestContext) {
  const folder = mkdtempSync(join(tmpdir(), 'calvenor-worker-'))
  for (const name of ['script', 'own', 'linked', 'other']) mkdirSync(join(folder, name))
  for (const name of ['own/a.txt', 'linked/a.txt', 'other/a.txt']) writeFileSync(join(folder, name), name)
  symlinkSync(join(folder, 'linked'), join(folder, 'link'))
  const entry = join(folder, 'script/prying.cjs')
  await build({ entryPoints: [join(BUILD.root, 'test/main/shell/prying.ts')], outfile: entry, bundle: true, platform: 'node', format: 'cjs', logLevel: 'error' })
  const worker = startWorker({ label: 'Calvenor Writing worker acme.map', entry, reads: [join(folder, 'own'), join(folder, 'link')] })
  // Listens from the start, so an exit that comes before a test awaits it is not missed.
  const ended = new Promise<number | null>(done => worker.onExit(done))
  // The folder is removed only when the worker has ended, since it may still be reading from it.
  t.after(async () => { worker.stop(); await ended; rmSync(folder, { recursive: true }) })
  // Takes the next message as the answer to this source. Messages carry no number, so one run has
  // to finish before the next begins.
  const run = (source: string, more: unknown = null) => new Promise<any>(done => {
    const off = worker.onMessage(answer => { off(); done(answer) })
    worker.post({ source, more } as any)
  })
  return { worker, ended, folder, run }
}

test('a worker reads its own folders and reaches nothing else by the plain ways', async t => {
  let met = 0
  const server = createServer(socket => { met++; socket.destroy() })
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  t.after(() => server.close())
  const { port } = server.address() as { port: number }
  const { folder, run } = await pryingWorker(t)
  const read = (file: string) => run(`return require('fs').readFileSync(more, 'utf8')`, file)
  assert.deepEqual(await read(join(folder, 'own/a.txt')), { value: 'own/a.txt' })
  // Only the link was allowed, yet the file is read by its real path, so the leave has to cover
  // the folder the link points to.
  assert.deepEqual(await read(join(folder, 'linked/a.txt')), { value: 'linked/a.txt' })
  assert.deepEqual(await run('return [typeof process, typeof fetch, typeof WebSocket, typeof EventSource, typeof navigator, typeof globalThis.process]'), { value: Array(6).fill('undefined') })

  // Each entry is a source, the fault it must end in and the value it receives as more.
  const refused: [string, RegExp, unknown?][] = [
    [`require('fs').readFileSync(more)`, /Access to this API has been restricted/, join(folder, 'other/a.txt')],
    [`require('fs').readFileSync(more)`, /restricted/, '/etc/hostname'],
    [`require('fs').writeFileSync(more, 'x')`, /restricted/, join(folder, 'own/b.txt')],
    [`require('child_process').execSync('id')`, /restricted/],
    [`new (require('worker_threads').Worker)('1', { eval: true })`, /restricted/],
    [`await import('node:fs')`, /dynamic import callback/],
    [`require('net').connect(more)`, /no network/, port],
    [`await new Promise((done, failed) => require('http').get('http://127.0.0.1:' + more).on('error', failed))`, /no network/, port],
    [`require('tls').connect(more)`, /no network/, port],
    [`require('dgram').createSocket('udp4').send('x', more)`, /no network/, port],
    [`require('net').createServer().listen(0)`, /no network/],
    [`require('dns').lookup('example.org', () => {})`, /no network/],
  ]
  // A source that succeeds has no fault, so the substitute text fails the match and names the
  // reason.
  for (const [source, reason, more] of refused) assert.match((await run(source, more)).fault ?? 'it went through', reason, source)
  // The faults alone could come after a connection was made; the server's count shows that none
  // arrived.
  assert.equal(met, 0)
  // The leading line break moves the throw to the second line, which the fault must name along
  // with the worker's own address.
  assert.match((await run('\nthrow new Error("oh")')).fault, /calvenor-addon:\/\/acme\.map\/worker\.js:2/)
})

test('messages reach a worker whole, and it ends when it is told', async t => {
  const { worker, ended, run } = await pryingWorker(t)
  // JSON would lose most of this: the bytes, the buffer, undefined and NaN. The equal answer shows
  // that they survive both ways.
  const message = { bytes: new Uint8Array([1, 2, 255]), buffer: new Uint8Array([7]).buffer, list: [undefined, null, NaN, 'ü'] }
  assert.deepEqual(await run('return more', message), { value: message })
  assert.throws(() => worker.post({ fn: () => {} } as any), /could not be cloned/)
  worker.stop()
  assert.notEqual(await ended, 0)
  // The worker has ended by now. Posting and stopping once more must pass without an error.
  worker.post('nobody hears this')
  worker.stop()
})

test('a worker can be stopped before it has come up, and tells when it ends by itself', async t => {
  const early = await pryingWorker(t)
  early.worker.stop()
  await early.ended
  const { ended, run } = await pryingWorker(t)
  // No answer can come from a process that leaves, so the promise is dropped and only the exit
  // code is awaited.
  void run(`require('process').exit(3)`)
  assert.equal(await ended, 3)
})

test('a worker that never rests goes with a program that was killed', { skip: process.platform !== 'linux' && 'elsewhere it stands without a wall' }, async t => {
  const folder = mkdtempSync(join(tmpdir(), 'calvenor-killed-'))
  t.after(() => rmSync(folder, { recursive: true }))
  // The process number keeps a worker from another run of the tests from being counted.
  const label = `Calvenor Writing worker lost.${process.pid}`
  const [entry, program] = ['loop.cjs', 'program.mjs'].map(name => join(folder, name))
  // It reports once and then spins, so it can never handle a message or notice that its parent has
  // gone.
  writeFileSync(entry, 'process.send(1); for (;;);')
  await build({
    stdin: { contents: `import { startWorker } from './src/main/shell/worker'
      startWorker({ label: ${JSON.stringify(label)}, entry: ${JSON.stringify(entry)}, reads: [], foreign: true }).onMessage(() => process.stdout.write('up'))`, resolveDir: BUILD.root },
    outfile: program, bundle: true, platform: 'node', format: 'esm', logLevel: 'error',
  })
  const standing = () => readdirSync('/proc').some(pid => {
    // A process can vanish between the listing and the reading, which counts as not standing.
    try { return /^\d+$/.test(pid) && readFileSync(`/proc/${pid}/cmdline`, 'utf8').startsWith(label) } catch { return false }
  })
  const child = spawn(process.execPath, [program], { stdio: ['ignore', 'pipe', 'inherit'] })
  await new Promise(done => child.stdout.once('data', done))
  assert.ok(standing())
  // SIGKILL leaves the program no chance to stop its worker, so the worker's end cannot depend on
  // any code of the program.
  child.kill('SIGKILL')
  const until = Date.now() + 10_000
  while (standing() && Date.now() < until) await new Promise(done => setTimeout(done, 50))
  assert.ok(!standing(), 'it goes on without a program')
})

test('a stranger\'s process that is told to end while it comes up leaves nothing behind', { skip: process.platform !== 'linux' }, async t => {
  const folder = mkdtempSync(join(tmpdir(), 'calvenor-worker-'))
  t.after(() => rmSync(folder, { recursive: true }))
  const entry = join(folder, 'waits.cjs')
  writeFileSync(entry, 'setInterval(() => {}, 1000)')
  const label = `Calvenor Writing worker brief.${process.pid}`
  // Searches the whole command line and not just its start, so a process that merely carries the
  // label among its arguments is found too.
  const standing = () => readdirSync('/proc').filter(pid => {
    try { return /^\d/.test(pid) && readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(label) } catch { return false }
  })
  // Starts come 20 ms apart and each stop follows after 0 to 19 ms. The 80 rounds thus try every
  // delay four times, to meet different moments of coming up.
  await Promise.all(Array.from({ length: 80 }, async (_, at) => {
    await pause(at * 20)
    const worker = startWorker({ label, entry, reads: [], memory: 100, foreign: true })
    await pause(at % 20)
    worker.stop()
  }))
  t.after(() => { for (const pid of standing()) process.kill(Number(pid), 'SIGKILL') })
  // Leaves the processes up to 100 × 50 ms, five seconds, to go before any that remain count as
  // left behind.
  for (let waited = 0; standing().length && waited < 100; waited++) await pause(50)
  assert.deepEqual(standing(), [])
})
