/*
 * Checks how the shell's windows and pages share one stage, and how the shell comes up and ends.
 * Most tests open a bench with served pages, lay windows spread from WINDOW and drive them through
 * the shell or by direct protocol orders. Sizes, states and colours arrive some time after the
 * order that causes them, so the tests poll with until before they assert. One test needs exact
 * timing and runs the stage alone against a scripted Chromium; the last holds data folders without
 * any window.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { pathToFileURL } from 'node:url'
import { layShell, type Page, type Shell } from '../../../src/main/shell'
import { callChromium, type Called } from '../../../src/main/shell/call'
import { drivingOf } from '../../../src/main/shell/driving'
import { holdFolder } from '../../../src/main/shell/instance'
import { layStage } from '../../../src/main/shell/stage'
import { clearAway, newFolder } from '../../kit/folders'
import { handsOn, until } from '../../kit/hands'
import { openBench, PAGE } from '../../kit/shell'

/**
 * Each test spreads this and adds a name. Later numbers build on it: the stage is expected to open
 * at 1000 × 700.
 */
const WINDOW = { script: '', size: { width: 1000, height: 700 }, least: { width: 600, height: 400 } }

test('the main windows share the one place on the screen: its size, its state, its floor', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('') })
  const main = shell.window({ ...WINDOW, name: 'working' })
  const chooser = shell.window({ ...WINDOW, name: 'chooser' })
  await Promise.all([main.page.load('/'), chooser.page.load('/')])
  main.show()
  const lies = (width: number, height: number) => until(`${width} × ${height}`, () => main.bounds().width === width && main.bounds().height === height)
  await lies(1000, 700)
  const states: string[] = []
  // Both windows write into one list, so one change of state should add two entries: two after
  // maximising, four after restoring.
  for (const window of [main, chooser]) window.onState(state => { states.push(state) })
  // The order goes to the chooser, which was never shown, yet it must come out visible and main
  // must report the same state.
  chooser.set('maximised')
  await until('both maximised', () => states.length === 2)
  assert.deepEqual([states, main.state(), chooser.visible()], [['maximised', 'maximised'], 'maximised', true])
  // The state can be told before the screen has grown, so the room is awaited on its own. The
  // normal bounds must still read 1000 × 700 after that.
  await until('more room', () => shell.displays()[0]!.workArea.width > 1000)
  assert.deepEqual(chooser.normalBounds(), { x: 0, y: 0, width: 1000, height: 700 })
  // A size given now counts from the next time the window is restored.
  main.place({ width: 900, height: 650 })
  main.set('normal')
  await until('both restored', () => states.length === 4)
  await lies(900, 650)
  chooser.hide()

  // The system's window may shrink below what the page needs: the page keeps its size, and the window comes back.
  main.allow({ resize: true, minimise: true, maximise: true }, { width: 800, height: 500 })
  // The next resize goes past the shell by direct protocol orders, so the shell has to notice a
  // size it never asked for.
  const road = drivingOf(shell)
  const { targetInfos } = await road.order(0, 'Target.getTargets')
  const { windowId } = await road.order(0, 'Browser.getWindowForTarget', { targetId: targetInfos.find((target: any) => target.type === 'page').targetId })
  /** Draws the window small. The size that was asked for above may still be on its way, and takes its place once more. */
  const drawn = async (to: number) => {
    // Only a width of exactly 900 sends the order again. Once the stage reads 700 or 800 the poll
    // just watches; otherwise waiting for 800 would keep pushing the window back down.
    if (shell.displays()[0]!.bounds.width === 900) await road.order(0, 'Browser.setWindowBounds', { windowId, bounds: { width: 700, height: 450 } })
    return shell.displays()[0]!.bounds.width === to
  }
  await until('the small stage', () => drawn(700))
  // The window is 700 wide at this moment, but the least width is 800, so the page is laid out at
  // 800 and is partly out of view.
  await hands(main.page).waitFor(() => innerWidth === 800)
  // The window now has to grow from 700 × 450 to the floor of 800 × 500 without a further order
  // from the test.
  await until('the floor', () => drawn(800))
  assert.equal(shell.displays()[0]!.bounds.height, 500)
  // A page that needs more than the screen has is not laid out beyond it for a moment.
  main.allow({ resize: true, minimise: true, maximise: true }, { width: 9000, height: 9000 })
  // Read at once and without until, as waiting would hide a layout that was too large only for a
  // moment.
  assert.ok(main.bounds().width < 9000 && main.bounds().height < 9000)
})

test('a zoom that Chromium took for itself ends with the run', async t => {
  const data = newFolder('zoomed')
  // Chromium's zoom levels are powers of 1.2, so level 3 would draw the page at about 1.73 and
  // show up in devicePixelRatio.
  const zoom = { zoom_level: 3 }
  const file = pathToFileURL(join(data, 'browser/tmp/first.html')).href
  mkdirSync(join(data, 'browser/Default'), { recursive: true })
  // This has to be on disk before openBench starts Chromium on the folder, since the preferences
  // are read as it comes up.
  writeFileSync(join(data, 'browser/Default/Preferences'), JSON.stringify({ partition: { per_host_zoom_levels: { x: { [file]: zoom } } } }))
  const { shell, hands } = await openBench(t, { '/': PAGE('') }, { data })
  t.after(() => clearAway(data))
  const { page } = shell.window({ ...WINDOW, name: 'working' })
  await page.load('/')
  assert.equal(await hands(page).run(() => devicePixelRatio), 1)
})

test('windows that were built before Chromium had come up come up with it, each page once and with every order', async () => {
  const data = newFolder('early')
  const asked: string[] = []
  const options = { data, quiet: true, title: 'Early', icon: new Uint8Array(), ground: '#ffffff', serve: async (_from: Page, path: string) => { asked.push(path); return { type: 'text/html', body: PAGE(path) } } }
  // The promise below replaces this placeholder while it is being made, so layShell already
  // receives the function that settles gone.
  let left = () => {}
  const gone = new Promise<void>(done => { left = done })
  const shell = layShell(options, await callChromium(options), left)
  const windows = ['working', 'chooser'].map(name => shell.window({ ...WINDOW, name }))
  // The loads are only collected here. They are awaited after shell.stands, because no page can
  // finish before Chromium is up.
  const loaded = windows.map(({ page }, at) => page.load(`/${at}`))
  windows[1]!.show()
  // A width of 0 proves that the orders above were really given before there was a stage.
  assert.equal(shell.displays()[0]!.bounds.width, 0)
  await shell.stands
  await Promise.all(loaded)
  await until('the size', () => shell.displays()[0]!.bounds.width === 1000)
  const seen = await drivingOf(shell).pages()
  // The two pages may ask in either order, hence the sort. Exactly two paths also show that
  // neither page was loaded twice.
  assert.deepEqual([asked.sort(), seen.map(({ name, shown }) => [name, shown])], [['/0', '/1'], [['working', false], ['chooser', true]]])
  assert.equal(await handsOn(drivingOf(shell), 'chooser', pages => pages.find(page => page.name === 'chooser')).run(() => document.body.innerText), '/1')
  // The end is not awaited itself; gone settles when the shell calls left, and only then is the
  // data folder cleared.
  void drivingOf(shell).end()
  await gone
  await clearAway(data)
})

test('a Chromium that dies before anybody listens ends the program with a fault, and a quit before it has come up ends it without one', async t => {
  // Starts Chromium, lets during act before the shell exists, then lays the shell and waits for it
  // to leave. The result is the exit code and whether shell.stands was rejected.
  const ends = async (during: (called: Called) => Promise<void>, then: (shell: Shell) => void) => {
    const data = newFolder('early')
    const options = { data, quiet: true, title: 'Early', icon: new Uint8Array(), ground: '#ffffff', serve: async () => null }
    const called = await callChromium(options)
    await during(called)
    let fault = false
    const code = await new Promise<number>(left => {
      const shell = layShell(options, called, left)
      // Besides noting the fault, this handles the rejection, which Node would otherwise report as
      // unhandled.
      shell.stands.catch(() => { fault = true })
      then(shell)
    })
    await clearAway(data)
    return [code, fault]
  }
  assert.deepEqual(await ends(async () => {}, shell => shell.quit()), [0, false])
  const chromium = process.env.CALVENOR_CHROMIUM
  // An unset variable must be deleted, because assigning undefined to process.env stores the text
  // "undefined".
  t.after(() => { if (chromium === undefined) delete process.env.CALVENOR_CHROMIUM; else process.env.CALVENOR_CHROMIUM = chromium })
  // It knows none of the flags and goes at once.
  process.env.CALVENOR_CHROMIUM = process.execPath
  // Waiting for the pipe to reject makes sure the process is dead before layShell begins to
  // listen, so the shell cannot learn of it from a later event alone.
  assert.equal((await ends(({ chromium }) => assert.rejects(chromium.pipe.send('Browser.getVersion'), /gone/), () => {}))[0], 1)
})

test('a size given while the window is still being restored is taken, however late the system tells of its state', async () => {
  let hear = (_method: string, _params: object) => {}
  // Imitates a call from the page's binding: the payload is a JSON list with the sign's name first
  // and its values after it.
  const signal = (...sign: unknown[]) => hear('Runtime.bindingCalled', { name: 'signal', payload: JSON.stringify(sign) })
  const window = { width: 800, height: 600, windowState: 'normal' }
  // The window changes at once, but its space is told 20 ms later and is 30 px lower than the
  // window. A window of 800 × 600 thus gives a space of 800 × 570.
  const lies = (width: number, height: number) => {
    Object.assign(window, { width, height })
    setTimeout(signal, 20, 'space', { width, height: height - 30, scale: 1, room: { width: 1600, height: 970 } })
  }
  const stage = layStage()
  await stage.stand({
    // The timeout lets stand go on before anything is heard. The sign ready then comes first and
    // the first space 20 ms later.
    hear: (_session, fn) => {
      hear = fn
      setTimeout(() => { lies(800, 600); signal('ready') })
    },
    // Plays the browser's side. A size is taken only while the state is normal, so one sent during
    // the restore is dropped without an error, and the stage has to ask again.
    async send(method, params: any) {
      const bounds = params?.bounds
      if (method === 'Browser.getWindowForTarget') return { windowId: 1, bounds: { ...window } }
      if (method !== 'Browser.setWindowBounds') return {}
      if (bounds.windowState === 'maximized') { window.windowState = 'maximized'; lies(1600, 1000) }
      else if (bounds.width && window.windowState === 'normal') lies(bounds.width, bounds.height)
      else if (bounds.windowState === 'normal' && window.windowState === 'maximized') {
        // The size comes first, and the state a while after everything has come to rest.
        lies(800, 600)
        // For these 400 ms the window already measures 800 × 600 but still calls itself maximised.
        setTimeout(() => { window.windowState = 'normal' }, 400)
      }
    },
  }, 'target', 'session')
  await until('the stage', () => stage.space().height === 570)
  stage.setState('maximised')
  await until('the maximised stage', () => stage.space().width === 1600)
  stage.setState('normal')
  // Given right after the restore, this falls into the gap of 400 ms. The expected space of 700
  // means a window height of 730, as the frame's 30 px come on top.
  stage.resize({ width: 1000, height: 700 })
  await until('the new size', () => stage.space().width === 1000 && stage.space().height === 700)
  assert.deepEqual([stage.state(), stage.normal()], ['normal', { width: 1000, height: 700 }])
  // What the screen has no room for is not asked for.
  stage.resize({ width: 4000, height: 500 })
  await until('the lower window', () => stage.space().height === 500)
  // The room is 1600 wide, so a width of 4000 is left out and 1000 stays, while the height of 500
  // from the same call is taken.
  assert.equal(stage.space().width, 1000)
})

test('when the stage shrinks, what lies on it moves back inside', async t => {
  const { shell } = await openBench(t, { '/': PAGE('') })
  const main = shell.window({ ...WINDOW, name: 'working' })
  await until('the stage', () => main.bounds().width === 1000)
  // At 590, 390 the dialog ends at 990 × 690, just inside 1000 × 700. On a stage of 800 × 600 the
  // furthest it can lie is 800 − 400 = 400 and 600 − 300 = 300.
  const dialog = shell.window({ ...WINDOW, name: 'dialog', owner: main, size: { width: 400, height: 300 }, least: { width: 100, height: 100 } })
  dialog.place({ x: 590, y: 390 })
  main.place({ width: 800, height: 600 })
  await until('the dialog inside', () => dialog.bounds().x === 400 && dialog.bounds().y === 300)
})

test('pages follow the system’s colours, and a page without a ground lets what lies below show through', async t => {
  const { shell, hands } = await openBench(t, {
    '/': PAGE('<style>body { background: #ff0000 }</style>'), '/clear': PAGE('<style>:root { color-scheme: dark }</style>'),
  })
  const main = shell.window({ ...WINDOW, name: 'working', ground: '#ffffff' })
  // No ground is given here, unlike for main. Its page asks for a dark scheme, so a backdrop of
  // its own would cover the red below.
  const layer = shell.view(main, { name: 'strip', script: '' })
  await Promise.all([main.page.load('/'), layer.page.load('/clear')])
  layer.place({ x: 100, y: 100, width: 200, height: 200 })
  main.show()
  layer.show()
  const preference = () => hands(main.page).run(() => matchMedia('(prefers-color-scheme: dark)').matches)
  const system = (value: string) => drivingOf(shell).order(0, 'Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
  // Holds the value at each notice, so the final comparison also fails on a repeated or a missing
  // one.
  const told: boolean[] = []
  shell.system.onDark(() => { told.push(shell.system.dark()) })
  for (const value of ['dark', 'light']) {
    await system(value)
    await until(`${value} told`, () => shell.system.dark() === (value === 'dark'))
    await until(`${value} in the page`, async () => await preference() === (value === 'dark'))
  }
  assert.deepEqual(told, [true, false])

  const colourAt = async (x: number, y: number) => {
    const { data } = await drivingOf(shell).order(0, 'Page.captureScreenshot', { format: 'png' })
    // The picture is decoded in the page. Drawing it shifted by −x, −y onto a canvas of one pixel
    // leaves just the wanted point, and slice drops its alpha.
    return hands(main.page).run(async (png, x, y) => {
      const picture = await createImageBitmap(new Blob([Uint8Array.from(atob(png), letter => letter.charCodeAt(0))]))
      const canvas = new OffscreenCanvas(1, 1)
      const paint = canvas.getContext('2d')!
      paint.drawImage(picture, -x, -y)
      return [...paint.getImageData(0, 0, 1, 1).data.slice(0, 3)]
    }, data as string, x, y)
  }
  // The layer covers 100 to 300 both ways, so 200, 200 lies within it and 50, 50 beside it. Both
  // must be the red of the main page.
  await until('red all over', async () => String(await colourAt(200, 200)) === '255,0,0')
  assert.deepEqual(await colourAt(50, 50), [255, 0, 0])
})

test('a data folder is held by one instance, which comes forward when another is started', async t => {
  // Twelve folders of eleven letters add 144 characters with their separators, more than a Unix
  // socket's path may hold, so a deep folder has to work as well.
  for (const depth of [1, 12]) {
    const root = mkdtempSync(join(tmpdir(), 'calvenor-instance-'))
    t.after(() => rmSync(root, { recursive: true, force: true }))
    const data = join(root, ...Array(depth).fill('long-folder'))
    let forward = 0
    const giveBack = await holdFolder(data, () => { forward++ })
    // The second attempt does two things: it is rejected itself, and it makes the holder's
    // callback run, which the next line waits for.
    await assert.rejects(holdFolder(data, () => {}), /running already/)
    await until('the call forward', () => forward === 1)
    ;(await holdFolder(join(root, 'other'), () => {}))()
    // After this the folder must be free to hold again. At depth 1 the test first waits for the
    // socket to vanish, then puts an empty file in its place.
    giveBack()
    // One that was killed leaves its socket behind.
    if (depth === 1) { await until('the free folder', () => !existsSync(join(data, 'instance.sock'))); writeFileSync(join(data, 'instance.sock'), '') }
    ;(await holdFolder(data, () => {}))()
  }
})
