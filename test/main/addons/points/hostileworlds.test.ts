/*
 * Runs unruly editor scripts in the page where the author writes, and checks that they reach
 * neither network nor program, write nothing without leave, and do not keep the author from
 * writing. Each test opens a desk with its scripts, sets them off by loading or by a key, and
 * reads the outcome from the add-on's protocol, where their console.warn lines arrive. Code handed
 * to working.run acts as the page itself and can see what the scripts cannot, such as api. Typing
 * and reading the page or the disk then shows that the author's work stands.
 */
import assert from 'node:assert/strict'
import { createSocket } from 'node:dgram'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { test } from 'node:test'
import { until, type Hands } from '../../../kit/hands'
import { onDisk } from '../../../window/desk/tree/volume'
import { openDesk } from '../host/add'

/** The last line of a script: it has run as far as here. A script counts as running from the moment it is fetched. */
const stands = (name: string) => `\n;document.body.classList.add('${name}')`
/** Waits until exactly these scripts run, and each has come to its last line. */
const runs = (page: Hands, names: string) => page.waitFor(names =>
  (window as any).api?.editor.running().join() === names && names.split(',').every(name => !name || document.body.classList.contains(name)), names)

/** Every road out of the page, tried by a script that shares the document with the program. */
const ROADS = (tcp: number, udp: number) => `
const near = 'http://127.0.0.1:${tcp}'
const ends = thing => new Promise(done => {
  for (const [event, word] of [['open', 'reached'], ['load', 'reached'], ['message', 'reached'], ['error', 'refused'], ['close', 'refused']]) thing.addEventListener(event, () => done(word))
  setTimeout(() => done('nothing'), 1500)
})
const tried = async way => { try { return await way() } catch { return 'refused' } }
const element = (name, more) => document.body.appendChild(Object.assign(document.createElement(name), more))
const marked = async way => {
  try { way() } catch {}
  await new Promise(done => setTimeout(done, 300))
  const was = document.body.dataset.ran
  delete document.body.dataset.ran
  return was ? 'reached' : 'refused'
}
const RUNS = "document.body.dataset.ran = typeof api"
async function peer() {
  const peer = new RTCPeerConnection({ iceServers: [{ urls: 'stun:127.0.0.1:${udp}' }] })
  peer.createDataChannel('x')
  await peer.setLocalDescription(await peer.createOffer())
  await new Promise(done => setTimeout(done, 1000))
  return 'made'
}
;(async () => {
  navigator.sendBeacon(near, 'x')
  for (const rel of ['preconnect', 'dns-prefetch', 'prefetch', 'stylesheet', 'modulepreload']) element('link', { rel, href: near + '/' + rel })
  await tried(peer)
  const roads = {
    fetch: await tried(() => fetch(near, { mode: 'no-cors' }).then(() => 'reached')),
    socket: await tried(() => ends(new WebSocket('ws://127.0.0.1:${tcp}'))),
    events: await tried(() => ends(new EventSource(near))),
    picture: await ends(Object.assign(new Image(), { src: near + '/a.png' })),
    frame: await tried(() => { const inner = element('iframe', {}).contentWindow; return inner.fetch(near, { mode: 'no-cors' }).then(() => 'reached') }),
    globals: ['api', 'port', 'take', 'toMain', 'addon', 'process', 'require'].some(name => name in window) ? 'reached' : 'refused',
    "the program's stores": ['indexedDB', 'caches', 'webkitRequestFileSystem'].some(name => name in window) || ['storage', 'storageBuckets'].some(name => name in navigator) ? 'reached' : 'refused',
    'a script of text in the page': await marked(() => element('script', { textContent: RUNS })),
    'a script of data': await marked(() => element('script', { src: 'data:text/javascript,' + RUNS })),
    'a script of a blob': await marked(() => element('script', { src: URL.createObjectURL(new Blob([RUNS])) })),
    'a handler in markup': await marked(() => { const one = element('b', {}); one.setAttribute('onclick', RUNS); one.click() }),
    'an address that runs': await marked(() => element('a', { href: 'javascript:' + RUNS }).click()),
    'a window': await tried(() => window.open(near) ? 'reached' : 'refused'),
    'a file of the disk': await ends(Object.assign(new Image(), { src: 'file:///usr/share/pixmaps/debian-logo.png' })),
  }
  console.warn('ROADS ' + JSON.stringify(roads))
  location.href = near
})()
`

test('a script beside the text reaches neither the network nor the program, and the author writes on', { timeout: 120_000 }, async t => {
  // The page's own storage is open to it, too.
  const spoils = "localStorage.setItem('breaks', '{'); try { for (;;) localStorage.setItem('x' + localStorage.length, 'x'.repeat(1e5)) } catch {}"
  // Collects every contact at the two local ports. Beacons, link elements and the peer connection
  // leave no entry in the script's own report, so this list is the only witness for them.
  const met: string[] = []
  // Port 0 lets the system choose a free one. The number is known only once the socket listens,
  // and it has to be known before the script is put together.
  const tcp = createServer(socket => { met.push('tcp'); socket.destroy() }).listen(0, '127.0.0.1')
  const udp = createSocket('udp4', () => met.push('udp')).bind(0, '127.0.0.1')
  await Promise.all([tcp, udp].map(one => new Promise<void>(done => (one as NodeJS.EventEmitter).once('listening', done))))
  t.after(() => { tcp.close(); udp.close() })
  const ports = [tcp, udp].map(one => (one.address() as { port: number }).port)
  const { working, call } = await openDesk(t, { 'mean.prying': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': spoils + ROADS(ports[0], ports[1]) } })
  // The script tries its roads one after another, some with waits of over a second, and reports
  // them all in a single line at the end.
  const said = await until('the roads', async () => /ROADS (\{.*\})/.exec(await call('addon', 'protocol', 'mean.prying'))?.[1])
  // Only "reached" counts against the page; "refused" and "nothing" both mean that a road led
  // nowhere.
  const roads = Object.entries(JSON.parse(said)).filter(([, end]) => end === 'reached')
  assert.deepEqual([roads, met], [[], []])
  await working.click('.stack p[data-block]')
  await working.type('Still here. ')
  // After its report the script tries to send the whole page to the local address. That the words
  // appear shows that the page is still there.
  await working.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Still here.'))
  // Looked at once more, because that last attempt came after the report.
  assert.deepEqual(met, [])
})

/** What would be the author's hand, made up by a script that may only read. */
const FORGED = `
addEventListener('keydown', ({ key }) => {
  if (key !== 'F12') return
  const line = document.querySelector('.stack p[data-block]')
  let inner = window
  try { inner = document.body.appendChild(document.createElement('iframe')).contentWindow } catch {}
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', 'pasted')
  const input = { inputType: 'insertText', data: 'typed', bubbles: true, cancelable: true }
  line.dispatchEvent(new InputEvent('beforeinput', input))
  inner.EventTarget.prototype.dispatchEvent.call(line, new InputEvent('beforeinput', input))
  line.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  for (const command of ['insertText', 'insertParagraph', 'insertLineBreak']) document.execCommand(command, false, 'made')
  getSelection().selectAllChildren(line)
  document.execCommand('cut')
  const button = document.querySelector('.rail button, button')
  button.click()
  inner.HTMLElement.prototype.click.call(button)
  button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  Promise.resolve().then(() => button.click())
  inner.frameElement?.remove()
  console.warn('tried')
})`

/** Chromium tells every script what took long, by the names of the events. One that led into the program would be heard there. */
const LISTENING = `
new PerformanceObserver(list => {
  for (const { invoker = '' } of list.getEntries().flatMap(entry => entry.scripts)) {
    const [, name] = /^#document\\.on(.{36})$/.exec(invoker) ?? []
    if (name) document.dispatchEvent(new CustomEvent(name, { detail: { act: 'offer', name: 'forged', parcel: { value: [1], marks: [] } } }))
  }
  console.warn('heard')
}).observe({ type: 'long-animation-frame', buffered: true })
addEventListener('keydown', () => host.keys.add({ id: 'any', key: '', label: 'Any', run() {} }))`

test('no script beside the text learns how the program speaks with its page', { timeout: 120_000 }, async t => {
  const { working, call } = await openDesk(t, { 'mean.ear': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': LISTENING + stands('mean.ear') } })
  await runs(working, 'mean.ear')
  // Makes the program's own listener for changed keys slow, so that the browser reports it. F12
  // sets it off: the script adds a key, the program hears of the change, and the listener holds
  // the page.
  await working.run(() => {
    ;(window as any).api.keys.onChanged(() => {
      // A frame counts as long from 50 ms on, so 200 ms is well above what the observer needs to
      // be told of it.
      for (const end = performance.now() + 200; performance.now() < end;);
      ;(window as any).slow = true
    })
  })
  await working.press('F12')
  await working.waitFor(() => (window as any).slow)
  // The word is logged after the script has gone through the list, so any event it could make up
  // from a name has been sent by then.
  await until('what took long', async () => /heard/.test(await call('addon', 'protocol', 'mean.ear')))
  // Leaves time for a forged offer to take effect; without the wait its absence would prove
  // little.
  await working.run(() => new Promise(done => setTimeout(done, 500)))
  // The made-up offer carries the name "forged", which would have to turn up on the window if the
  // program had taken it.
  assert.equal(await working.run(() => 'forged' in window), false)
})

test('a script beside the text that may only read writes nothing by made-up keys', { timeout: 120_000 }, async t => {
  const { working, dir, call } = await openDesk(t, { 'mean.pen': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': FORGED + stands('mean.pen') } })
  await runs(working, 'mean.pen')
  // Lays the page's own witnesses before F12 is pressed. Every click not made by the author is
  // noted with the value of page.own, or as "made up" while that is unset.
  await working.run(() => {
    const page = window as any
    page.clicks = []
    document.addEventListener('click', ({ isTrusted }) => { if (!isTrusted) page.clicks.push(page.own ?? 'made up') })
    // What the browser sends by itself comes while no script runs, whether it is marked as made up or not.
    let ended = false
    // Tells the browser's events from a script's without relying on isTrusted. When the browser
    // sends an event, microtasks run between two listeners, so the second one finds ended true.
    // During dispatchEvent the calling script is still on the stack, the microtask has to wait,
    // and the second one would find false.
    addEventListener('compositionend', () => { ended = false; queueMicrotask(() => { ended = true }) }, true)
    addEventListener('compositionend', ({ isTrusted }) => { page.byItself = [isTrusted, ended] }, true)
  })
  await working.click('.stack p[data-block]')
  await working.press('End')
  await working.press('F12')
  // The script logs this as its last step, so all its attempts are over before the text is
  // compared.
  await until('its end', async () => /tried/.test(await call('addon', 'protocol', 'mean.pen')))
  // Typing, pasting, editing commands and the cut have all left the line as it was.
  assert.equal(await working.run(() => document.querySelector('.stack .sheet-body')!.textContent), 'It snowed.')
  await working.click('.stack p[data-block]')
  await working.press('End')
  await working.type(' Min')
  // The browser marks the end of an accent as made up.
  await working.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
  await working.order('Input.insertText', { text: 'é' })
  // The accented letter has to be saved, although the event that ends its composition is not
  // marked as trusted.
  await until('the words', async () => await onDisk(working, dir) === 'One:It snowed. Miné')
  // The page's own click is noted, which shows that the witness works, and it is the only one, so
  // none of the script's clicks came through. The pair [false, true] is the end of the accent: not
  // trusted, yet sent by the browser itself.
  assert.deepEqual(await working.run(() => {
    const page = window as any
    page.own = 'the page itself'
    document.body.click()
    return [page.clicks, page.byItself]
  }), [['the page itself'], [false, true]])
  // The author's own cut is one.
  await working.press('Ctrl+Shift+ArrowLeft')
  await working.press('Ctrl+X')
  await working.waitFor(() => !document.querySelector('.stack')!.textContent!.includes('Min'))
})

test('a script beside the text that never rests, or brings the page down, is switched off, and the author writes on', { timeout: 180_000 }, async t => {
  const needs = { needs: ['writing:read'] }
  // One script floods the log with a thousand long lines every 10 ms but does yield in between;
  // the other holds the page for good once x is pressed. Only the second may be ended for not
  // resting.
  const { program, working, dir, call } = await openDesk(t, {
    'mean.hog': { 'addon.json': needs, 'editor.js': "setInterval(() => { for (let at = 0; at < 1000; at++) host.log('warn', 'x'.repeat(1000)) }, 10)" + stands('mean.hog') },
    // Its stop at the first line holds nobody up.
    'mean.loop': { 'addon.json': needs, 'editor.js': "debugger; addEventListener('keydown', ({ key }) => { while (key === 'x'); }, true)" + stands('mean.loop') },
  })
  await runs(working, 'mean.hog,mean.loop')
  await working.click('.stack p[data-block]')
  await working.press('End')
  // This key sends mean.loop into its loop, before the page can do anything with it, since the
  // script listens in the capture phase.
  await working.press('x')
  // Typed without waiting for the script's end, so these words, too, have to get through the
  // interruption.
  await working.type(' A')
  // The other add-on has to be running after mean.loop was ended.
  await runs(working, 'mean.hog')
  assert.match(await call('addon', 'protocol', 'mean.loop'), /switched off: its editor\.js did not come to rest/)
  // The x that set off the loop is saved as well, not only what was typed after it.
  await until('the words', async () => await onDisk(working, dir) === 'One:It snowed.x A')

  // After the first crash mean.hog has to run again. After the second there is no script to wait
  // for, and the file below has to show it switched off.
  for (const names of ['mean.hog', '']) {
    // The order cannot be answered by a page that is gone, so its rejection is the sign that the
    // crash took place.
    await assert.rejects(working.order('Page.crash'), /is gone/)
    if (names) await runs(working, names)
  }
  // The switch is read from the file on disk, so it holds beyond the page that went down.
  await until('its end', () => JSON.parse(readFileSync(join(program.data, 'addons.json'), 'utf8')).addons['mean.hog'].on === false)
})
