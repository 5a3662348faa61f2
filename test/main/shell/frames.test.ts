/*
 * Checks where windows and views lie on the stage, which of them takes a press and which holds the
 * keyboard. Presses go either through hands, in the coordinates of one page, or as raw mouse
 * events in those of the stage, and the pages count what reaches them. Bounds, states and events
 * are then compared with exact numbers, so the tests rely on a stage of 1000 by 700. Moves of the
 * keyboard take time to arrive, which is why they are awaited and not read at once.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { isDeepStrictEqual } from 'node:util'
import type { Frame, Shell, Window } from '../../../src/main/shell'
import { drivingOf } from '../../../src/main/shell/driving'
import { drawn, until } from '../../kit/hands'
import { openBench, PAGE } from '../../kit/shell'

const WINDOW = { script: '', size: { width: 1000, height: 700 }, ground: '#ffffff' }
/**
 * The header can be dragged and is 40 pixels high, while the button in it is exempt. The tests use
 * both: a press on the bar moves the window, a press on the button reaches the page.
 */
const BAR = `<style>body { margin: 0 } header { height: 40px; app-region: drag } header button { app-region: no-drag }</style>
  <header>Bar <button id="x">x</button></header><input id="field">`
/** A main window on a stage that has taken its size, so that the places below are certain. */
async function mainWindow(shell: Shell): Promise<Window> {
  const main = shell.window({ ...WINDOW, name: 'working' })
  await until('the size of the stage', () => main.bounds().width === 1000 && main.bounds().height === 700)
  return main
}
const COUNT = '<script>presses = 0; addEventListener("mousedown", () => presses++)</script>'
/**
 * This function is run inside a page, where globalThis is the page's own and holds the counter set
 * up by COUNT.
 */
const presses = () => (globalThis as any).presses as number

test('owned windows lie above their owner, move by their bar and edges, and go with their owner', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE(BAR + COUNT) })
  const main = await mainWindow(shell)
  const dialog = shell.window({ ...WINDOW, name: 'dialog', owner: main, size: { width: 400, height: 300 }, least: { width: 300, height: 200 }, abilities: { resize: true, minimise: true, maximise: true } })
  const question = shell.window({ ...WINDOW, name: 'dialog', owner: dialog, size: { width: 200, height: 100 } })
  await Promise.all([main, dialog, question].map(window => window.page.load('/')))
  // An owned window starts in the middle of its owner: (1000 - 400) / 2 = 300 and (700 - 300) / 2
  // = 200.
  assert.deepEqual(dialog.bounds(), { x: 300, y: 200, width: 400, height: 300 })
  assert.equal(question.page.frame.owner, dialog)
  for (const window of [question, dialog, main]) window.show()
  // Raising the owner must not lift it over the windows it owns, and the three presses below show
  // that it does not.
  main.raise()

  // The question lies in the middle of all three and takes the press there; beside it the dialog does.
  const at = (window: Window, x: number, y: number) => hands(window.page).click([x - window.bounds().x, y - window.bounds().y])
  // The question covers 400 to 600 across and 300 to 400 down, so it takes the first press. The
  // second at y 450 is below it but within the dialog, and the third lies outside both.
  await at(main, 500, 350)
  await at(main, 500, 450)
  await at(main, 20, 100)
  assert.deepEqual(await Promise.all([main, dialog, question].map(window => hands(window.page).run(presses))), [1, 1, 1])

  const places: unknown[] = []
  dialog.on('placed', ({ x, y, width, height }) => { places.push([x, y, width, height]) })
  // Drags in stage coordinates, because the edges of a window lie outside its page. The pointer
  // passes through the halfway point and is released at the target.
  const drag = async (from: [number, number], to: [number, number]) => {
    const mouse = (type: string, [x, y]: [number, number]) => drivingOf(shell).order(0, 'Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount: 1 })
    await drawn(drivingOf(shell))
    await mouse('mousePressed', from)
    await mouse('mouseMoved', [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2])
    await mouse('mouseMoved', to)
    await mouse('mouseReleased', to)
  }
  const lies = (x: number, y: number, width: number, height: number) => until(`the place ${[x, y, width, height]}`, () => isDeepStrictEqual(dialog.bounds(), { x, y, width, height }))
  question.end()
  // The press at y 220 is on the bar, which reaches from 200 to 240. The pointer moves by -200 and
  // -90, which takes the corner from 300, 200 to 100, 110.
  await drag([320, 220], [120, 130])
  await lies(100, 110, 400, 300)
  assert.equal(await hands(dialog.page).run(presses), 1, 'the page saw the press on its bar')
  // The lower right corner is pulled far inside: the window stops at its least size and stays where it was.
  await drag([501, 411], [150, 160])
  await lies(100, 110, 300, 200)
  // The press is one pixel left of the window. Pulling that edge 50 to the left moves x from 100
  // to 50 and widens 300 to 350, while the right edge stays at 400.
  await drag([99, 200], [49, 200])
  await lies(50, 110, 350, 200)
  assert.deepEqual(places.at(-1), [50, 110, 350, 200])
  await hands(dialog.page).click('#x')
  // The button lies in the bar but is not part of the dragging area, so this press is counted.
  assert.equal(await hands(dialog.page).run(presses), 2)

  const ends: string[] = []
  // The question has ended already, so its handler comes too late and its name is not in the list
  // below.
  for (const [name, window] of Object.entries({ main, dialog, question })) window.on('ended', () => { ends.push(name) })
  const another = shell.window({ ...WINDOW, name: 'dialog', owner: dialog })
  another.on('ended', () => { ends.push('another') })
  main.end()
  // The second call must add nothing to the list. Owned windows end before their owner, so main
  // comes last.
  main.end()
  assert.deepEqual(ends, ['another', 'dialog', 'main'])
  assert.deepEqual([shell.windows().length, main.live, dialog.page.live, another.visible()], [0, false, false, false])
})

test('an owned window maximises, minimises to a tab and comes back where it was', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE(BAR) })
  const main = await mainWindow(shell)
  const dialog = shell.window({ ...WINDOW, name: 'dialog', owner: main, size: { width: 400, height: 300 }, abilities: { resize: true, minimise: true, maximise: true } })
  await Promise.all([main.page.load('/'), dialog.page.load('/')])
  main.show()
  const states: string[] = []
  dialog.onState(state => { states.push(state) })
  // The dialog has not been shown before; maximising it makes it visible.
  dialog.set('maximised')
  assert.equal(dialog.visible(), true)
  const { width, height } = shell.displays()[0]!.workArea
  assert.deepEqual([dialog.bounds(), dialog.normalBounds()], [{ x: 0, y: 0, width, height }, { x: 300, y: 200, width: 400, height: 300 }])
  // A new size given to a maximised window waits for its return: the page keeps the full width
  // now, and the 500 shows up once the window is normal again.
  dialog.place({ width: 500 })
  await hands(dialog.page).waitFor(wanted => innerWidth === wanted, width)
  dialog.set('minimised')
  assert.equal(dialog.visible(), false)
  const stage = (expression: string) => drivingOf(shell).order(0, 'Runtime.evaluate', { expression, returnByValue: true }).then(({ result }) => result.value)
  await until('the tab', () => stage('document.querySelector("#tabs button")?.textContent === "Test"'))
  // The tab leads back to the normal state, although the window was maximised before it was
  // minimised.
  await stage('document.querySelector("#tabs button").click()')
  await until('the window', () => dialog.state() === 'normal')
  assert.deepEqual(dialog.bounds(), { x: 300, y: 200, width: 500, height: 300 })
  assert.deepEqual(states, ['maximised', 'minimised', 'normal'])
})

test('views lie in their window at any zoom, and a cover keeps presses from everything below', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE(COUNT) })
  const main = await mainWindow(shell)
  const dialog = shell.window({ ...WINDOW, name: 'dialog', owner: main, size: { width: 500, height: 400 } })
  const low = shell.view(dialog, { name: 'acme.low', script: '' })
  const high = shell.view(dialog, { name: 'acme.high', script: '' })
  const all: Frame[] = [main, dialog, low, high]
  await Promise.all(all.map(frame => frame.page.load('/')))
  for (const frame of all) frame.show()
  // The odd numbers bring out rounding. At a zoom of 1.3 the page is about 301 / 1.3 = 231.5 wide,
  // yet its place on the stage must not shift by a fraction.
  low.place({ x: 51, y: 33, width: 301, height: 203 })
  high.place({ x: 100, y: 100, width: 100, height: 100 })
  for (const zoom of [1, 1.3, 1.56, 0.7]) {
    low.page.setZoom(zoom)
    await hands(low.page).waitFor((zoom, width) => Math.abs(devicePixelRatio - zoom) < 0.01 && Math.abs(innerWidth - width / zoom) < 1, zoom, 301)
    const rect = await drivingOf(shell).order(0, 'Runtime.evaluate', {
      returnByValue: true, expression: '(({ x, y, width, height }) => [x, y, width, height])(document.querySelectorAll(".owned iframe")[1].getBoundingClientRect())',
    })
    const from = dialog.bounds()
    // Zoom changes what the page measures, not where it lies: the frame must be found at the
    // dialog's corner plus 51 and 33, to a hundredth of a pixel.
    assert.deepEqual(rect.result.value.map((side: number) => Math.round(side * 100) / 100), [from.x + 51, from.y + 33, 301, 203], `at ${zoom}`)
  }
  low.page.setZoom(1)
  const count = () => Promise.all(all.map(frame => hands(frame.page).run(presses)))
  // Both views cover this point at 150, 150 in the dialog. The one shown last takes the press
  // until the other is raised, after which the same press goes to low.
  await hands(high.page).click([50, 50])
  assert.deepEqual(await count(), [0, 0, 0, 1])
  low.raise()
  await hands(high.page).click([50, 50])
  assert.deepEqual(await count(), [0, 0, 1, 1])

  let covered = 0
  // The keyboard is put in the main window first, so that the check after the press shows whether
  // the cover has taken it away.
  await hands(main.page).run(() => window.focus())
  await until('the keyboard', () => main.page.hasKeys())
  low.cover(() => { covered++ })
  await hands(high.page).click([50, 50])
  await until('the press on the cover', () => covered === 1)
  assert.equal(main.page.hasKeys(), true)
  low.cover(null)
  await hands(high.page).click([50, 50])
  assert.deepEqual([covered, ...await count()], [1, 0, 0, 2, 1])
  // A hidden view no longer stands in the way, so the same press reaches high again.
  low.hide()
  await hands(high.page).click([50, 50])
  assert.deepEqual(await count(), [0, 0, 2, 2])
  high.hide()

  // Two holes that overlap are one, whatever the zoom of the view they are cut into.
  low.show()
  // Holes are given in the window's coordinates, as the clicks show. Together the two reach from
  // 60 to 170, and 110 to 120 belongs to both.
  const hole = { x: 60, y: 60, width: 60, height: 100, round: 12 }
  low.cutOut([hole, { ...hole, x: 110 }])
  for (const [at, zoom] of [1, 1.3].entries()) {
    low.page.setZoom(zoom)
    // Three presses go through to the dialog, at 70 and 160 in one hole each and at 115 where they
    // overlap.
    for (const x of [70, 115, 160]) await hands(dialog.page).click([x, 100])
    // Both of these still hit the view. The point 62, 62 is within the square of the hole but
    // outside its rounded corner: it lies about 14 from the corner's centre at 72, 72, and the
    // radius is 12.
    for (const [x, y] of [[62, 62], [200, 100]] as const) await hands(dialog.page).click([x, y])
    assert.deepEqual(await count(), [0, 3 * (at + 1), 2 + 2 * (at + 1), 2], `at ${zoom}`)
  }
  low.cutOut([])
  await hands(dialog.page).click([115, 100])
  assert.deepEqual(await count(), [0, 6, 7, 2])
})

test('the keyboard goes where it is given and never to nobody', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('<input id="field"><script>keys = []; addEventListener("keydown", e => keys.push(e.key)); addEventListener("keyup", e => keys.push("-" + e.key))</script>') })
  const main = await mainWindow(shell)
  const dialog = shell.window({ ...WINDOW, name: 'dialog', owner: main, size: { width: 400, height: 300 } })
  await Promise.all([main.page.load('/'), dialog.page.load('/')])
  main.show()
  dialog.show()
  main.page.giveKeys()
  await until('the main window', () => main.page.hasKeys())
  await hands(main.page).click('#field')
  const held: string[] = []
  main.page.on('key', combination => { held.push(combination) })
  // Held combinations are reported to the main process and kept from the page. Ctrl+M differs from
  // Ctrl+Shift+M by one key and is not held, so the page still gets it.
  main.page.holdKeys(['Ctrl+Shift+M', 'F9', 'Ctrl+,'])
  for (const key of ['Ctrl+Shift+M', 'a', 'F9', 'Ctrl+,', 'Ctrl+M']) await hands(main.page).press(key)
  await until('the held keys', () => held.length === 3)
  assert.deepEqual(held, ['Ctrl+Shift+M', 'F9', 'Ctrl+,'])
  // Neither the pressing nor the release of a held key may reach the page.
  assert.deepEqual(await hands(main.page).run(() => (globalThis as any).keys), ['a', '-a', 'm', '-m'])
  assert.equal(await hands(main.page).read('#field'), 'a')

  dialog.forward()
  await until('the dialog', () => dialog.page.hasKeys() && !main.page.hasKeys())
  // Hiding the window that has the keyboard hands it to the owner. The letter typed next lands
  // behind the 'a', so it has come back to the same field.
  dialog.hide()
  await until('the owner of a hidden window', () => main.page.hasKeys())
  await hands(main.page).type('b')
  assert.equal(await hands(main.page).read('#field'), 'ab')
  dialog.show()
  dialog.forward()
  await until('the dialog again', () => dialog.page.hasKeys())
  dialog.end()
  await until('the owner of an ended window', () => main.page.hasKeys())

  // The stage knows who was given it, and not that the author has pressed on another page since.
  const view = shell.view(main, { name: 'acme.low', script: '' })
  await view.page.load('/')
  view.place({ x: 400, y: 200, width: 200, height: 200 })
  view.show()
  // Gives the keyboard to the view and then moves it to the main page with a press, so the last
  // one it was given to is no longer the one that has it.
  const pressAway = async () => {
    view.page.giveKeys()
    await until('the view', () => view.page.hasKeys() && !main.page.hasKeys())
    await hands(main.page).click('#field')
    await until('the field', () => main.page.hasKeys() && !view.page.hasKeys())
  }
  await pressAway()
  await hands(main.page).press('Tab')
  await until('the view by Tab', () => view.page.hasKeys())
  await pressAway()
  // The view does not have the keyboard any more, so hiding it must not move anything.
  view.hide()
  // That nothing happens cannot be awaited as an event, so the test waits half a second before it
  // looks.
  await new Promise(done => setTimeout(done, 500))
  assert.equal(main.page.hasKeys(), true)
})

test('the keyboard comes back to the field that had it, however busy the page, and to a window that came up under a press', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('<input id="field"><button id="other">b</button>') })
  const main = await mainWindow(shell)
  const dialog = shell.window({ ...WINDOW, name: 'dialog', owner: main, size: { width: 400, height: 300 } })
  await Promise.all([main.page.load('/'), dialog.page.load('/')])
  main.show()
  main.forward()
  await until('the main window', () => main.page.hasKeys())
  // Lets the dialog take the keyboard and go again, then names the element that is active in the
  // main page. The result is empty when that element has no id, as with the body.
  const passBy = async () => {
    dialog.show()
    dialog.forward()
    await until('the dialog', () => dialog.page.hasKeys() && !main.page.hasKeys())
    dialog.hide()
    await until('the main window again', () => main.page.hasKeys())
    return hands(main.page).run(() => document.activeElement!.id)
  }
  await hands(main.page).run(() => {
    document.getElementById('field')!.focus()
    // Blocks the page for 200 ms as the field loses the focus, so the page falls behind while the
    // keyboard goes away and comes back.
    addEventListener('focusout', () => { for (const end = performance.now() + 200; performance.now() < end;); }, { capture: true, once: true })
  })
  assert.equal(await passBy(), 'field')
  // Under a press that takes the focus from nobody.
  await hands(main.page).run(() => document.getElementById('other')!.addEventListener('mousedown', event => {
    event.preventDefault()
    // The log line arrives as a line event and tells the test that the press is under way. The
    // loop after it keeps the handler running while the dialog comes and goes.
    console.log('pressed')
    for (const end = performance.now() + 200; performance.now() < end;);
  }))
  for (let times = 0; times < 4; times++) {
    // Set up before the click so that the line cannot be missed. Listeners of earlier rounds stay
    // on, but their promises are settled and a further line changes nothing.
    const under = new Promise<void>(done => main.page.on('line', () => done()))
    // Not awaited yet, because the dialog has to pass by while the page is still busy with this
    // press.
    const press = hands(main.page).click('#other')
    await under
    assert.equal(await passBy(), 'field')
    await press
  }
  await hands(main.page).run(() => document.getElementById('field')!.blur())
  assert.equal(await passBy(), '', 'what the page itself took the keyboard from does not get it back')

  // The dialog comes up in the course of the drag, and the drag ends at a point inside its area.
  // Once it is over, the dialog must have the keyboard and not the page where the press began.
  await hands(main.page).drag(['#field', [300, 350]], async () => {
    dialog.show()
    dialog.forward()
    await new Promise(done => setTimeout(done, 100))
  })
  await until('the dialog after the press', () => dialog.page.hasKeys() && !main.page.hasKeys())
})
