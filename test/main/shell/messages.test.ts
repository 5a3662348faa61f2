/*
 * Drives the port between the program and its pages from both ends. A window's script offers
 * functions to its page, and these pass on to port.ask and port.tell, which shell.answer and
 * shell.hear receive; page.send goes the other way. What arrives is compared with what was sent,
 * also for messages sent before the page hears them, for an add-on's view, and for add-on scripts
 * that share a document but not their globals.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { openBench, PAGE } from '../../kit/shell'

/**
 * The last three do not use the port: twice and tag take a function and an element straight from
 * the page, and fail shows how a thrown error reaches it.
 */
const SCRIPT = `port.offer('api', {
  given: port.given,
  ask: (...args) => port.ask(...args),
  tell: (...args) => port.tell(...args),
  hear: (kind, fn) => port.hear(kind, fn),
  twice: fn => fn(fn(1)),
  fail: () => { throw new TypeError('not like this') },
  tag: box => box.id,
})`

test('messages of every shape cross whole, both ways', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  // Bytes wrap at 256, so place 37 holds 259 - 256 = 3, and neighbouring bytes always differ.
  const bytes = new Uint8Array(300_000).map((_, at) => at * 7)
  // Much of this would not survive plain JSON: undefined, NaN, the infinities and -0 have no form
  // there, and bytes would turn into an object. The lone surrogate has no UTF-8 form, and
  // __proto__ is an ordinary key here that must not set a prototype.
  const shapes = {
    none: undefined, nothing: null, yes: true, odd: [NaN, Infinity, -Infinity, -0, 1.5], holes: [undefined, 1],
    text: 'Äpfel 🍎 \u2028 \ud800 "\\', long: `a${'🍎'.repeat(50_000)}`, bytes, deep: { list: [{ bytes: new Uint8Array([0, 255]) }] }, empty: [new Uint8Array(), {}, []], ['__proto__x']: 1,
  }
  const heard: unknown[] = []
  shell.answer('echo', (_from, ...args) => args)
  shell.answer('fail', () => { throw new Error('no such chapter') })
  shell.hear('note', (_from, ...args) => { heard.push(...args) })
  const opened = async (name: string) => {
    const { page } = shell.window({ name, script: SCRIPT, given: shapes, size: { width: 800, height: 600 } })
    await page.load('/')
    const there = hands(page)

    // Up as an answer's value, down as the page's start values and as a message, and up again.
    await there.run(() => { const { api } = window as any; api.hear('shapes', (...args: unknown[]) => api.tell('note', ...args)) })
    page.send('shapes', shapes, 2)
    await there.run(async () => { const { api } = window as any; api.tell('note', api.given, ...await api.ask('echo', api.given)) })
    // Four values: the shapes and the 2 that the listener sends back, the start values, and the
    // echoed shapes taken out of their list of arguments.
    await until('four values', () => heard.length === 4)
    // Emptying the list lets the next page count from zero again.
    assert.deepEqual(heard.splice(0), [shapes, 2, shapes, shapes])
    return there
  }
  // The page of an add-on hears and says long messages in pieces.
  await opened('my.map')
  const there = await opened('working')

  const failures = await there.run(async () => {
    const { api } = window as any
    const told = async (fn: () => unknown) => { try { await fn(); return 'no failure' } catch (fault) { return `${(fault as Error).name}: ${(fault as Error).message}` } }
    return [await told(() => api.ask('fail')), await told(() => api.ask('nobody')), await told(() => api.fail()), await told(() => api.ask('echo', () => {}))]
  })
  assert.deepEqual(failures, ['Error: no such chapter', 'Error: nobody answers "nobody"', 'TypeError: not like this', 'TypeError: a function cannot be copied into another process'])
  // The function makes 3 of 1 and 9 of 3. The paragraph was never put into the document, yet the
  // script must be able to read its id.
  assert.deepEqual(await there.run(() => [(window as any).api.twice((n: number) => n * 3), (window as any).api.tag(Object.assign(document.createElement('p'), { id: 'loose' }))]), [9, 'loose'])
  assert.throws(() => shell.answer('echo', () => null), /answered already/)
})

test('what is sent while a page loads reaches the script that hears it', async t => {
  // Nothing hears veil until slow.js runs, and the window's script says started before that, so
  // the first two values are sent with no listener in place.
  const { shell, hands } = await openBench(t, { '/': PAGE('<script src="/slow.js"></script>'), '/slow.js': 'heard = []; api.hear("veil", on => heard.push(on))' })
  const { page } = shell.window({ name: 'working', script: SCRIPT + '; port.tell("started")', size: { width: 800, height: 600 } })
  shell.hear('started', () => { page.send('veil', true); page.send('veil', false); page.send('nobody', 1) })
  await page.load('/')
  page.send('veil', true)
  // The early values come first and in their order, and the message that nobody hears disturbs
  // nothing.
  assert.deepEqual(await hands(page).run(() => (window as any).heard), [true, false, true])
})

test('a page of an add-on sees nothing of the port and cannot speak as another page', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  const from: string[] = []
  shell.hear('who', page => { from.push(page.frame.owner ? 'view' : 'window') })
  const window = shell.window({ name: 'working', script: SCRIPT, size: { width: 800, height: 600 } })
  const view = shell.view(window, { name: 'acme.map', script: `port.tell('who')` })
  await Promise.all([window.page.load('/'), view.page.load('/?map=1#here')])
  await hands(window.page).run(() => (globalThis as any).api.tell('who'))
  assert.deepEqual(from.sort(), ['view', 'window'])
  assert.deepEqual(await hands(view.page).run(() => ['api', 'toMain', 'take', 'port', 'droppedFile'].filter(name => name in globalThis)), [])
})

test('an add-on script runs in a world of its own beside the page', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('<p id="p">text</p>') })
  const log: unknown[] = []
  shell.hear('log', (_from, ...args) => { log.push(args) })
  const { page } = shell.window({
    name: 'working', size: { width: 800, height: 600 },
    script: `
      const worlds = {}
      for (const name of ['acme.one', 'acme.two']) {
        worlds[name] = port.join(name, 'host', { log: text => port.tell('log', name, text), each: fn => port.tell('log', name, fn(4)) })
      }
      port.offer('call', (world, hook, args, box) => worlds[world].call(hook, args, box))`,
  })
  await page.load('/')
  const one = await page.world('acme.one')
  const two = await page.world('acme.two')
  // The page's api and call are missing in this world while the document is shared, so two
  // undefined and the paragraph's text make undefinedundefinedtext. The function given to each is
  // called with 4 and returns 16.
  await one.run(`globalThis.mine = 1; host.log(typeof api + typeof call + document.querySelector('#p').textContent); host.each(n => n * n)`, 'calvenor-addon://acme.one/editor.js')
  await two.run(`host.log(typeof mine); host.register('draw', (box, word) => { box.textContent = word; return { drawn: box.isConnected } }); host.register('bad', () => { throw new Error('oh') })`, 'calvenor-addon://acme.two/editor.js')
  // Asking for a world by the same name must give the same one, with mine still 1.
  await (await page.world('acme.one')).run('host.log(String(mine))', 'calvenor-addon://acme.one/editor.js')
  // In the source, b stands at column 3 of the second line, hence 2:3. Whatever is put around a
  // source must not shift its places.
  await assert.rejects(two.run('let a = 1\n  b.c()', 'calvenor-addon://acme.two/editor.js'), /b is not defined\n.*calvenor-addon:\/\/acme\.two\/editor\.js:2:3/s)
  await assert.rejects(two.run('let = ;', 'calvenor-addon://acme.two/bad.js'), /SyntaxError[^]*calvenor-addon:\/\/acme\.two\/bad\.js:1/)
  const there = hands(page)
  const drawn = await there.run(() => {
    const { call } = globalThis as any
    const box = document.createElement('div')
    // The box is not in the document, so drawn is false, but its text changes, which shows that
    // the add-on got the same element. A hook nobody registered and one that throws both come back
    // with ok false instead of throwing.
    return [call('acme.two', 'draw', ['word'], box), box.textContent, call('acme.one', 'draw', []), call('acme.two', 'bad', []).ok, typeof (globalThis as any).host]
  })
  assert.deepEqual(drawn, [{ ok: true, value: { drawn: false } }, 'word', { ok: false }, false, 'undefined'])
  assert.deepEqual(log, [['acme.one', 'undefinedundefinedtext'], ['acme.one', 16], ['acme.two', 'undefined'], ['acme.one', '1']])
})
