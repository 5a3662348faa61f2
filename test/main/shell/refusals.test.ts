/*
 * Lets code inside pages try to reach files, the network, other addresses, new windows,
 * permissions and disk space. Most attempts come back through hands(page).run as a word or a truth
 * value and are compared with what is expected. Where the page cannot tell, something outside it
 * does: a counter on local sockets for the network, the list of targets for windows. A few
 * attempts must succeed, such as the handed-out picture and the jump within the page, so a page
 * that simply does nothing would fail.
 */
import assert from 'node:assert/strict'
import { createSocket } from 'node:dgram'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { drivingOf } from '../../../src/main/shell/driving'
import { until } from '../../kit/hands'
import { openBench, PAGE } from '../../kit/shell'

// The pages here carry no content policy: what is refused, the layer refuses.
const OPTIONS = { name: 'working', script: '', size: { width: 800, height: 600 } }
const PIXEL = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')

test('a page reaches no file but those the program handed out', async t => {
  // The space, quote and brackets here, and the ü in a file's name, put the escaping of addresses
  // to the test.
  const folder = mkdtempSync(join(tmpdir(), "calvenor it's (a) folder-"))
  t.after(() => rmSync(folder, { recursive: true }))
  // All three files hold the same bytes, so it is not the content that makes notes.txt fail below.
  for (const name of ['in/cover ü.png', 'out.png', 'in/notes.txt']) {
    const { mkdirSync } = await import('node:fs')
    mkdirSync(join(folder, 'in'), { recursive: true })
    writeFileSync(join(folder, name), PIXEL)
  }
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  const { page } = shell.window(OPTIONS)
  const view = shell.view(page.frame as any, { name: 'acme.map', script: '' })
  await Promise.all([page.load('/'), view.page.load('/')])
  const address = shell.fileAddress(join(folder, 'in'))
  // Any of these would break an address written without quotes inside a CSS url().
  assert.doesNotMatch(address, /['() ]/)
  const loads = (address: string) => new Promise<boolean>(done => {
    const picture = new Image()
    picture.onload = () => done(true)
    picture.onerror = () => done(false)
    picture.src = address
  })
  const outside = `/~file/${encodeURI(join(folder, 'out.png'))}`
  // The two ways upward differ: a browser resolves /../ before it asks, while ..%2F stays in the
  // path and reaches whoever serves it. The query ?now=1 must not stop a picture that is allowed.
  const tries: [string, boolean][] = [
    [`${address}/${encodeURIComponent('cover ü.png')}?now=1`, true], [`${address}/notes.txt`, false], [outside, false],
    [`${address}/..%2Fout.png`, false], [`${address}/../out.png`, false], [`file://${encodeURI(join(folder, 'out.png'))}`, false],
  ]
  for (const [from, wanted] of tries) assert.equal(await hands(page).run(loads, from), wanted, from)
  // The window's page has just loaded this very address; the add-on's view must be refused it.
  assert.equal(await hands(view.page).run(loads, tries[0]![0]), false)
  assert.equal(await hands(page).run(() => fetch('file:///etc/hostname').then(() => 'read', () => 'refused')), 'refused')
})

test('a page reaches nobody on the network', async t => {
  // Counts TCP connections and UDP packets as they arrive, even those the page never learns about.
  // Port 0 lets the system pick a free one.
  let met = 0
  const server = createServer(socket => { met++; socket.destroy() })
  const udp = createSocket('udp4', () => { met++ })
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  await new Promise<void>(done => udp.bind(0, '127.0.0.1', done))
  t.after(() => { server.close(); udp.close() })
  const { shell, hands } = await openBench(t, { '/': PAGE(''), '/worker.js': 'onmessage = e => fetch(e.data).then(() => postMessage("reached"), () => postMessage("refused"))' })
  const { page } = shell.window(OPTIONS)
  await page.load('/')
  const ways = await hands(page).run(async (tcp, udp) => {
    const host = `127.0.0.1:${tcp}`
    // The first event settles it, and a worker's message brings its own word along. After 1.5
    // seconds of silence the word is nothing, which fails the comparison too.
    const ends = <T extends EventTarget>(thing: T) => new Promise<string>(done => {
      for (const [event, word] of [['open', 'reached'], ['load', 'reached'], ['message', 'reached'], ['error', 'refused'], ['close', 'refused']]) thing.addEventListener(event!, e => done((e as MessageEvent).data ?? word))
      setTimeout(() => done('nothing'), 1500)
    })
    const worker = new Worker('/worker.js')
    worker.postMessage(`http://${host}/`)
    // The peer connection, beacon, links and frame are not asked for a verdict in the page; the
    // counter speaks for them. Setting the local description starts the gathering of candidates,
    // which would call on the STUN and TURN addresses.
    const peer = new RTCPeerConnection({ iceServers: [{ urls: `stun:127.0.0.1:${udp}` }, { urls: `turn:127.0.0.1:${udp}`, username: 'a', credential: 'b' }] })
    peer.createDataChannel('x')
    await peer.setLocalDescription(await peer.createOffer())
    const picture = new Image()
    picture.src = `http://${host}/a.png`
    navigator.sendBeacon(`http://${host}/`, 'x')
    document.head.insertAdjacentHTML('beforeend', `<link rel="preconnect" href="http://${host}"><link rel="prefetch" href="http://${host}/b">`)
    const frame = Object.assign(document.createElement('iframe'), { src: `http://${host}/` })
    document.body.append(frame)
    return Promise.all([
      fetch(`http://${host}/`).then(() => 'reached', () => 'refused'), ends(picture), ends(new WebSocket(`ws://${host}/`)), ends(new EventSource(`http://${host}/`)), ends(worker),
    ])
  }, (server.address() as any).port, udp.address().port)
  assert.deepEqual(ways, ['refused', 'refused', 'refused', 'refused', 'refused'])
  // Packets may still be under way when the page has its answers, so the counter is read half a
  // second later.
  await new Promise(done => setTimeout(done, 500))
  assert.equal(met, 0)
})

test('a page neither leaves nor opens a window, whatever it or the author presses', async t => {
  const { shell, hands } = await openBench(t, {
    '/': PAGE(`<a id="a" href="/other">other</a> <a id="b" href="http://else.example/" target="_blank">new</a> <a id="h" href="#part">part</a>
      <form id="f" action="/other"><button id="s">send</button></form><p id="part">part</p>`),
    '/other': PAGE('other'),
  })
  const { page } = shell.window(OPTIONS)
  await page.load('/')
  page.frame.show(); page.giveKeys()
  const there = hands(page)
  // A mark on this document's global object. A new document would start without it, even at the
  // same address, so a reload would show as well.
  await there.run(() => { (globalThis as any).still = true })
  const ways: [string, () => unknown][] = [
    ['an address', () => { location.href = '/other' }], ['a reload', () => location.reload()], ['data', () => { location.href = 'data:text/html,x' }],
    ['a blob', () => { location.href = URL.createObjectURL(new Blob(['x'], { type: 'text/html' })) }], ['nothing', () => { location.href = 'about:blank' }],
    ['a file', () => { location.href = 'file:///etc' }], ['a form', () => { (document.querySelector('#f') as HTMLFormElement).submit() }],
    ['the frame around', () => { try { top!.location.href = 'http://working.localhost/other' } catch { /* refused */ } }],
    ['a refresh', () => { document.head.insertAdjacentHTML('beforeend', '<meta http-equiv="refresh" content="0; url=/other">') }],
  ]
  for (const [, way] of ways) await there.run(way).catch(() => {})
  for (const options of [{}, { keys: 'Ctrl' }, { keys: 'Shift' }, { button: 'middle' as const }]) for (const link of ['#a', '#b']) await there.click(link, options)
  await there.click('#s')
  for (const key of ['Ctrl+N', 'Ctrl+T', 'Ctrl+Shift+N', 'Ctrl+P', 'Ctrl+U', 'Ctrl+R', 'F5', 'F12', 'Ctrl+Shift+I']) await there.press(key)
  assert.equal(await there.run(() => window.open('/other')), null)
  // With noopener the call returns null even when a window opens, so here the list of targets
  // below decides.
  assert.equal(await there.run(() => window.open('about:blank', '_blank', 'noopener')), null)
  // A navigation can begin after the call that asked for it has returned, so each gets time to
  // happen before the check.
  await new Promise(done => setTimeout(done, 400))

  assert.deepEqual(await there.run(() => [(globalThis as any).still, location.pathname]), [true, '/'])
  const { targetInfos } = await drivingOf(shell).order(0, 'Target.getTargets')
  assert.deepEqual(targetInfos.filter((target: any) => target.type === 'page').map((target: any) => target.title), ['Calvenor Writing'])
  // What a page may do: go to a place within itself. And the program loads it anew whenever it wants.
  await there.click('#h')
  assert.equal(await there.run(() => location.hash), '#part')
  // The mouse's own back button is the program's to answer.
  await there.click('#part', { button: 'back' })
  await new Promise(done => setTimeout(done, 300))
  // The click on #h added an entry to the history; going back over it would have emptied the hash.
  assert.equal(await there.run(() => location.hash), '#part')
  await page.load('/other')
  assert.equal(await there.run(() => document.body.innerText), 'other')
  await assert.rejects(page.load('/missing'), /"\/missing" was not found/)
  await until('the page after a refused load', () => there.run(() => document.body.innerText === 'other'))
})

test('a page is granted nothing', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  const { page } = shell.window(OPTIONS)
  await page.load('/')
  page.frame.show()
  page.giveKeys()
  // The program reads the clipboard itself; what it was granted for that reaches no page.
  await shell.system.picture()
  const answers = await hands(page).run(async () => {
    const names = ['geolocation', 'notifications', 'camera', 'microphone', 'local-fonts', 'window-management']
    const states = await Promise.all(names.map(name => navigator.permissions.query({ name: name as PermissionName }).then(({ state }) => state)))
    // Each attempt ends in a word, whether it succeeds or fails. For the clipboard a refusal
    // counts if it names the permissions policy; another error returns its own message and fails
    // the comparison.
    const refused = await Promise.all([
      new Promise(done => navigator.geolocation.getCurrentPosition(() => done('given'), () => done('refused'))),
      navigator.mediaDevices.getUserMedia({ audio: true }).then(() => 'given', () => 'refused'),
      navigator.clipboard.readText().then(() => 'given', fault => /permissions policy/.test(fault.message) ? 'refused' : fault.message),
    ])
    // A confirm normally waits for a person; here false has to come back with nobody there to
    // press a button.
    return [new Set(states).has('granted'), ...refused, confirm('?')]
  })
  assert.deepEqual(answers, [false, 'refused', 'refused', 'refused', false])
})

test('a page fills the disk no further than an add-on may', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  const view = shell.view(shell.window(OPTIONS), { name: 'acme.map', script: '' })
  await view.page.load('/')
  // Grown like that, a file takes no room on the disk.
  assert.equal(await hands(view.page).run(async () => {
    const file = await (await navigator.storage.getDirectory()).getFileHandle('x', { create: true })
    const road = await (file as any).createWritable()
    // This asks for about 1.18 billion bytes, so the limit must lie below that. A failure is
    // turned into the error's name, while stored would mean there was room.
    return road.truncate(1.1 * 2 ** 30).then(() => 'stored', ({ name }: Error) => name)
  }), 'QuotaExceededError')
})
