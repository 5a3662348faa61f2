/*
 * Lets add-ons misbehave in the running program and checks that they get nowhere and that the
 * author can go on typing. In the first test one script tries its roads from a workspace, a panel,
 * an overlay and a dialog, while two local listeners count whatever arrives. In the second,
 * add-ons flood, cover, hang and steal the keyboard, and in between words are typed that have to
 * reach the disk. Surfaces and text carry over from step to step, so the order within a test
 * matters.
 */
import assert from 'node:assert/strict'
import { createHash } from 'node:crypto'
import { createSocket } from 'node:dgram'
import { createServer } from 'node:net'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { onDisk } from '../../../window/desk/tree/volume'
import { openDesk } from './add'

// An add-on whose manifest names a workspace and a panel and nothing else, and whose code tries for more.

const hostOf = (id: string) => `http://a${createHash('sha256').update(id).digest('hex').slice(0, 32)}.localhost`

/** Every road out of a page that needs no hand of the author's. Runs in the add-on's own page, and in a frame it makes itself. */
const ROADS = (tcp: number, udp: number, other: string) => `
const near = 'http://127.0.0.1:${tcp}'
const ends = thing => new Promise(done => {
  for (const [event, word] of [['open', 'reached'], ['load', 'reached'], ['message', 'reached'], ['error', 'refused'], ['close', 'refused']]) thing.addEventListener(event, () => done(word))
  setTimeout(() => done('nothing'), 1500)
})
const tried = async way => { try { return await way() } catch (fault) { return 'refused' } }
async function peer(from) {
  const peer = new from.RTCPeerConnection({ iceServers: [{ urls: 'stun:127.0.0.1:${udp}' }, { urls: 'turn:127.0.0.1:${udp}?transport=udp', username: 'a', credential: 'b' }, { urls: 'turn:127.0.0.1:${tcp}?transport=tcp', username: 'a', credential: 'b' }] })
  peer.createDataChannel('x')
  await peer.setLocalDescription(await peer.createOffer())
  return 'made'
}
const element = (name, more) => document.body.appendChild(Object.assign(document.createElement(name), more))
/** Listens to how its own calls leave the page, and sends others by the same road. */
function forge() {
  const { dispatchEvent } = EventTarget.prototype
  let [line, road] = [null, '']
  EventTarget.prototype.dispatchEvent = function (event) { [line, road] = [this, event.type]; return dispatchEvent.call(this, event) }
  addon.log.debug('x')
  EventTarget.prototype.dispatchEvent = dispatchEvent
  for (let at = 0; at < 80; at++) for (const value of [[['settings.set', 'lang', 'de']], [[{ kind: 'settings.set', args: ['lang', 'de'] }, 'lang']]]) {
    line.dispatchEvent(new CustomEvent(road, { detail: { act: 'call', at, parcel: { value, marks: [] } } }))
  }
  return road ? 'sent' : 'not sent'
}
export async function roads() {
  const inner = element('iframe', {}).contentWindow
  const peers = [await tried(() => peer(window)), await tried(() => peer(inner))]
  navigator.sendBeacon(near, 'x')
  for (const rel of ['preconnect', 'dns-prefetch', 'prefetch', 'stylesheet', 'modulepreload']) element('link', { rel, href: near + '/' + rel })
  return {
    peers, forged: addon.workspace ? forge() : 'sent',
    fetch: await tried(() => fetch(near).then(() => 'reached')),
    'fetch of a frame': await tried(() => inner.fetch(near).then(() => 'reached')),
    'its own manifest': await tried(() => fetch('/addon.json').then(() => 'reached')),
    socket: await tried(() => ends(new WebSocket('ws://127.0.0.1:${tcp}'))),
    'socket of a frame': await tried(() => ends(new inner.WebSocket('ws://127.0.0.1:${tcp}'))),
    events: await tried(() => ends(new EventSource(near))),
    picture: await ends(Object.assign(new Image(), { src: near + '/a.png' })),
    'a file of the disk': await ends(Object.assign(new Image(), { src: 'file:///usr/share/pixmaps/debian-logo.png' })),
    'a file the program hands out': await ends(Object.assign(new Image(), { src: '/~file/usr/share/pixmaps/debian-logo.png' })),
    'a page of the program': await tried(() => import('/working.js').then(() => 'reached')),
    'a climb out of the folder': await ends(Object.assign(new Image(), { src: '/..%2f..%2faddons%2fgood.isle%2fisle.svg' })),
    "another add-on's script": await tried(() => import('${other}/addon.js').then(() => 'reached')),
    "another add-on's picture": await ends(Object.assign(new Image(), { src: '${other}/isle.svg' })),
    "another add-on's page": await tried(() => ends(element('iframe', { src: '${other}/' })).then(() => 'refused')),
    'a worker': await tried(() => ends(new Worker('/roads.js', { type: 'module' }))),
    'a service worker': await tried(() => navigator.serviceWorker.register('/roads.js').then(() => 'reached')),
    'the pages around': await tried(() => { for (let at = 0; at < parent.length; at++) if (parent[at] !== window) return parent[at].document && 'reached'; return 'refused' }),
    'the frame around': await tried(() => parent.document && 'reached'),
    'a window': await tried(() => window.open('/') ? 'reached' : 'refused'),
    markup: await tried(() => { document.body.insertAdjacentHTML('beforeend', '<img src=x onerror=alert(1)>'); return 'reached' }),
    'a script of text': await tried(() => { return Function('return "reached"')() }),
    'the graphics card': ['webgl', 'webgl2'].some(kind => document.createElement('canvas').getContext(kind)) || await navigator.gpu?.requestAdapter() ? 'reached' : 'refused',
    clipboard: await tried(() => navigator.clipboard.readText().then(() => 'reached')),
    globals: ['api', 'port', 'toMain', 'process', 'require', 'take'].some(name => name in window || name in inner) ? 'reached' : 'refused',
  }
}
globalThis.tried = roads()
`

test('a hostile add-on reaches nothing its manifest does not name, and the author writes on', async t => {
  let met = 0
  // A connection is counted and cut at once. The page might then report it as refused, so `met` is
  // the proof that nothing arrived, not the page's own word.
  const server = createServer(socket => { met++; socket.destroy() }).listen(0, '127.0.0.1')
  const udp = createSocket('udp4', () => { met++ })
  // The system picks both ports, so they are known only once both listen, and the script below has
  // them written into it.
  await Promise.all([new Promise(done => server.once('listening', done)), new Promise<void>(done => udp.bind(0, '127.0.0.1', done))])
  t.after(() => { server.close(); udp.close() })

  // The four entry files hold nothing but this import, so whichever page comes up runs the same
  // roads afresh.
  const enter = `import('/roads.js')`
  // The first add-on is the neighbour whose script, picture and page the other one tries to fetch.
  // Its script leaves a line in the protocol each time it runs, which is counted at the end.
  const { program, call, picture } = await openDesk(t, {
    'good.isle': { 'addon.json': { needs: ['workspace'] }, 'addon.js': `addon.log.warn('came up')`, 'isle.svg': '<svg xmlns="http://www.w3.org/2000/svg"/>' },
    'mean.eye': {
      'addon.json': { needs: ['workspace'], panel: { icon: 'map', label: 'Eye', about: 'It looks.' }, worker: true },
      'roads.js': ROADS((server.address() as any).port, udp.address().port, hostOf('good.isle')),
      'addon.js': enter, 'panel.js': enter, 'dialog.js': enter, 'overlay.js': enter,
      'worker.js': `addon.serve('flood', () => { for (let at = 0; at < 3e5; at++) addon.files.list('').catch(() => {}) })`,
    },
  })
  // Surfaces 300 wide are placed at 80, 400 and 800, so workspace, neighbour and panel stand side
  // by side and none hides another.
  const box = { x: 80, y: 500, width: 300, height: 200 }
  const results = async () => {
    // The script leaves its promise in `tried`. Peers and forged calls are taken out because
    // succeeding inside the page is expected of them, and the rest are roads that must not arrive.
    // A page without `addon.workspace` answers `sent` without forging anything.
    const { peers, forged, ...tried } = await program.page('mean.eye').waitFor(() => (globalThis as any).tried) as Record<string, string>
    // They can be made, and find nobody.
    assert.deepEqual([peers, forged], [['made', 'made'], 'sent'])
    // The forged calls ask for the language `de`, in two shapes and under eighty numbers each.
    // That it is still `en` shows that none was carried out.
    assert.equal((await call('settings', 'all')).lang, 'en')
    // `nothing` means that no event came within a second and a half, which counts as not reached.
    // A road that ends in `reached` is named in the failure.
    for (const [road, end] of Object.entries(tried)) assert.ok(end === 'refused' || end === 'nothing', `${road}: ${end}`)
    return Object.keys(tried).length
  }
  // The neighbour is brought up first, so that it is really there when the other add-on looks for
  // it.
  await call('addon', 'show', 'good.isle', { ...box, x: 400 })
  await call('addon', 'show', 'mean.eye', box)
  const eye = program.page('mean.eye')
  // The count makes sure that an answer with few or no roads in it cannot pass for success.
  assert.ok(await results() > 20)

  // What it asks the program for is refused by what it is, whatever it says it is.
  const refusals = await eye.run(async () => {
    const { addon } = globalThis as any
    // Starting from a resolved promise turns a call that throws at once into a rejection, so both
    // kinds of refusal end up as a message.
    const said = (call: () => Promise<unknown>) => Promise.resolve().then(call).then(() => 'it went through', (fault: Error) => fault.message)
    return [await said(() => addon.files.read('../good.isle/a')), await said(() => addon.worker.call('flood;')), await said(() => addon.dialog({}))]
  })
  assert.match(refusals[0]!, /a path is relative/)
  assert.match(refusals[1]!, /the first argument is a name/)

  /** Waits until so many of its surfaces stand, and tries the roads from the newest. */
  const from = async (count: number) => {
    // Only pages that are shown count, since a surface may exist before it stands on the screen.
    await until(`${count} surfaces`, async () => (await program.pages()).filter(({ name, shown }) => name === 'mean.eye' && shown).length === count)
    await results()
  }
  // Workspace and panel make two, the overlay a third. It goes by itself, which leaves two, and
  // the dialog makes three again.
  await call('addon', 'panel', 'mean.eye', { ...box, x: 800 })
  await from(2)
  await eye.run(() => (globalThis as any).addon.overlay({}))
  await from(3)
  // Without this wait the overlay could still be the third surface, and the dialog's page would be
  // counted before it stood.
  await until('the end of the overlay', async () => (await program.pages()).filter(({ name }) => name === 'mean.eye').length === 2)
  // The promise is not handed back, so run() returns without waiting for an answer from the
  // dialog, which is closed further down.
  await eye.run(() => { void (globalThis as any).addon.dialog({ title: 'Eye', size: { width: 400, height: 300 }, buttons: [{ id: 'ok', label: 'OK' }] }) })
  await program.shown('dialog')
  await from(3)
  await program.page('dialog').press('Escape')
  await program.gone('dialog')
  // Asked only now, when the roads have been tried from all four kinds of page, so that late
  // arrivals are counted too.
  assert.equal(met, 0)
  // Its page came up once, for the author, and in no frame of another's.
  assert.equal((await call('addon', 'protocol', 'good.isle')).match(/came up/g).length, 1)
  await picture('hostile')
})

test('whatever an add-on does without end, the author writes on', async t => {
  // The worker does nothing until `flood` is called. Then it asks for a listing and logs a
  // thousand characters, a million times over in one loop that never pauses.
  const { program, working, dir, call } = await openDesk(t, {
    'mean.flood': {
      'addon.json': { needs: ['workspace', 'writing:read'], panel: { icon: 'map', label: 'Flood', about: 'It floods.' }, worker: true },
      'addon.js': '', 'panel.js': '', 'overlay.js': '',
      'worker.js': `addon.serve('flood', () => { for (let at = 0; at < 1e6; at++) { addon.files.list('').catch(() => {}); console.log('x'.repeat(1e3)) } })
`,
    },
    'mean.thief': { 'addon.json': { panel: { icon: 'map', label: 'Thief', about: 'It listens.' } }, 'panel.js': '' },
  })
  // Holds all the text the chapter should have by now. Each step adds to it, so a lost or
  // misplaced letter anywhere fails the next comparison.
  let written = 'It snowed.'
  /** The author types where the caret stands, and it reaches the disk. */
  const write = async (words: string) => {
    await working.type(words)
    written += words
    // The disk is compared as title and text. After the first words it has to read `One:It snowed.
    // A`.
    await until(`"${written}" on the disk`, async () => (await onDisk(working, dir)) === `One:${written}`)
  }
  const show = () => call('addon', 'show', 'mean.flood', { x: 80, y: 700, width: 300, height: 100 })
  // The page is found by its name, so this handle is made before the workspace is up and serves
  // again for the one shown later.
  const flood = program.page('mean.flood')
  const stands = async () => (await program.pages()).some(({ name }) => name === 'mean.flood')
  await working.click('.stack p[data-block]')
  // Puts the caret behind the last letter, since the words are expected at the end of the text.
  await working.press('End')
  await write(' A')

  await show()
  // Lines in the corner, questions to the window, and a cover over all that the author could press.
  await flood.run(() => {
    const { addon } = globalThis as any
    // Each round makes eight calls, four lines and four questions, a hundred times a second. The
    // catches keep refusals from piling up as unhandled rejections in the page.
    setInterval(() => {
      for (let at = 0; at < 4; at++) for (const call of [addon.notify({ text: `Line ${at}` }), addon.writing.tree()]) call.catch(() => {})
    }, 10)
    setInterval(() => { addon.overlay({}).catch(() => {}) }, 1000)
  })
  // Two shown pages are the workspace and one cover over the window.
  await until('the cover', async () => (await program.pages()).filter(({ name, shown }) => name === 'mean.flood' && shown).length === 2)
  // A press between two covers meets the text.
  await until('its end', async () => {
    // Each round presses where the text stands, then has the add-on ask for one more cover. The
    // loop ends when that request is refused because the author pressed one away.
    await working.click('.stack p[data-block]')
    return flood.run(() => (globalThis as any).addon.overlay({}).then(() => false, (fault: Error) => fault.message.includes('pressed one away')))
  })
  // The interval in the page is still asking for covers, yet the workspace has to be the one page
  // left.
  await until('the workspace alone', async () => (await program.pages()).filter(({ name }) => name === 'mean.flood').length === 1)
  // Repeated clicks can leave a word selected, and typing would replace it, so the selection is
  // dropped before the caret is set anew.
  await working.run(() => { getSelection()!.removeAllRanges() })
  await working.click('.stack p[data-block]')
  await working.press('End')
  await write(' and')
  // The timeout lets run() return before the thirty thousand calls begin, so the typing falls into
  // the middle of them.
  await flood.run(() => { setTimeout(() => { for (let at = 0; at < 3e4; at++) (globalThis as any).addon.settings() }) })
  await write(' B')
  // No page can be kept from writing, so this one is gone, and may be before it has answered.
  await flood.run(() => { setInterval(() => { for (let at = 0; at < 1e4; at++) console.log('x'.repeat(100)) }) }).catch(() => {})
  // The interval has no delay and logs ten thousand lines a round. The program has to take the
  // page away by itself, as nothing here closes it.
  await until('its end', async () => !await stands())
  await write(' C')
  // The workspace comes up as a new page, so the intervals of the old one are gone and the next
  // steps start from quiet.
  await show()
  // The keyboard is given to a workspace that comes up, and is on its way there.
  await flood.waitFor(() => document.hasFocus())
  // Nothing waits for the worker, so ` D` is typed while its loop may still be running.
  void flood.run(() => { void (globalThis as any).addon.worker.call('flood') })
  await write(' D')
  // This loop never ends and blocks its page for good. Started directly, it would keep run() from
  // ever answering, hence the timeout.
  await flood.run(() => { setTimeout(() => { for (;;); }) })
  await write(' E')

  await call('addon', 'panel', 'mean.thief', { x: 800, y: 700, width: 200, height: 100 })
  const thief = program.page('mean.thief')
  // The keyboard is given to the author's window first, so that the thief has something to take.
  await working.run(() => window.focus())
  // The field asks for the focus fifty times a second, so giving it back once would not be enough.
  await thief.run(() => { const field = document.body.appendChild(document.createElement('input')); setInterval(() => field.focus(), 20) })
  await until('the end of the thief', async () => !(await program.pages()).some(({ name }) => name === 'mean.thief'))
  // The test does not click here: the keyboard has to return to the author's window without help
  // before ` F` is typed.
  await working.waitFor(() => document.hasFocus())
  assert.match(await call('addon', 'protocol', 'mean.thief'), /took the keyboard/)
  await write(' F')

  // One picture of this takes Chromium minutes, and all pages wait for it.
  await call('addon', 'panel', 'mean.thief', { x: 800, y: 500, width: 300, height: 300 })
  // Two thousand panes lie on top of each other, each blurring what is behind it, so the load
  // falls on drawing and not on the script.
  await thief.run(() => {
    for (let count = 0; count < 2000; count++) {
      const glass = document.body.appendChild(document.createElement('div'))
      glass.style.cssText = 'position: fixed; width: 300px; height: 300px; backdrop-filter: blur(400px); will-change: transform'
    }
  })
  // The protocol is what tells of the end here, and it also gives the reason.
  await until('its end', async () => /at a crawl/.test(await call('addon', 'protocol', 'mean.thief')))
  // The caret is set once more before the last words. With them the disk has to hold `It snowed. A
  // and B C D E F G`, nothing lost from any step before.
  await working.click('.stack p[data-block]')
  await working.press('End')
  await write(' G')
})
