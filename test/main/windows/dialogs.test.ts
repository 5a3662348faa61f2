/*
 * Tests dialogs, the veil over the window below and the settings window on a desktop of plain
 * windows. The tests play the pages: ready reports a measured height, done gives an answer, and
 * what the code sends lands in heard. At a scale of 100 the sizes expected here are 1.3 times the
 * page's, with one more pixel on a height that ready reports, before the room cuts them.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { after, beforeEach, mock, test } from 'node:test'
import { windowDoors } from '../../../src/main/doors/window'
import { all, load } from '../../../src/main/settings'
import { done, openDialog, ready, sizing, stepAside, veilClick } from '../../../src/main/windows/dialogs'
import { openSettings, rescale } from '../../../src/main/windows/settingswindow'
import { atWork } from '../../../src/main/windows/work'
import { clearAway, newFolder } from '../../kit/folders'
import { openDesktop, type PlainWindow } from './desktop'

const error = mock.method(console, 'error', () => {}).mock
const home = newFolder('dialogs')
after(() => clearAway(home))
let count = 0
let desktop: ReturnType<typeof openDesktop>
let main: PlainWindow
// A fresh folder and desktop keep a stored dialogSize or a changed room from reaching the next
// test.
beforeEach(() => {
  load(join(home, String(++count)))
  desktop = openDesktop()
  main = desktop.shell.window({ name: 'working', script: '', size: desktop.room })
  main.show()
  error.resetCalls()
})

/** Opens a dialog and answers its window; `answer` is what its opener got so far. */
function open(kind: string, over = main) {
  // given is missing until the dialog answers, so an empty object means still open, and a given of
  // null means gone without an answer.
  const answer: { given?: unknown } = {}
  void openDialog(over, { kind }, 100, '#ffffff').then(given => { answer.given = given })
  return { window: desktop.windows.at(-1)!, answer }
}
const turn = () => new Promise(done => setImmediate(done))
/**
 * Empties the whole list, so other messages heard up to then are lost to later checks.
 */
const veils = (window: PlainWindow) => window.heard.splice(0).filter(([kind]) => kind === 'window.onVeil').map(([, on]) => on)
const sizeOf = ({ bounds }: PlainWindow) => [bounds().width, bounds().height]

test('a dialog takes the size its page measured, as far as there is room', () => {
  // A height of 100 gives 100 × 1.3 + 1 = 131, and 5000 is cut to the room's 900. import comes out
  // at 781 for 100, as a height of 600 would.
  const cases: [kind: string, height: number, width: number | undefined, size: number[]][] = [
    ['confirm', 100, undefined, [588, 131]],
    ['confirm', 5000, undefined, [588, 900]],
    ['import', 100, undefined, [588, 781]],
    ['book', 600, 820, [1066, 781]],
    ['terms', 100, 3000, [1440, 131]],
  ]
  for (const [kind, height, width, size] of cases) {
    const { window } = open(kind)
    assert.equal(window.visible(), false)
    ready(window.page, height, width)
    assert.deepEqual([window.visible(), ...sizeOf(window)], [true, ...size], kind)
    const { x, y } = window.bounds()
    assert.deepEqual([x, y], [Math.round((1440 - size[0]) / 2), Math.round((900 - size[1]) / 2)])
    window.end()
  }
})

test('a growing dialog stays where it was put, and its foot stays in sight', () => {
  const { window } = open('confirm')
  ready(window.page, 100, undefined)
  window.place({ x: 10, y: 500 })
  ready(window.page, 200, undefined)
  assert.deepEqual(window.bounds(), { x: 10, y: 500, width: 588, height: 261 })
  // From y 500 a height of 651 would end at 1151, so the top moves up to 900 − 651 = 249.
  ready(window.page, 500, undefined)
  assert.deepEqual(window.bounds(), { x: 10, y: 249, width: 588, height: 651 })
  desktop.room.height = 600
  main.emit('placed')
  assert.deepEqual(window.bounds(), { x: 10, y: 0, width: 588, height: 600 })
  desktop.room.height = 900
  main.emit('placed')
  assert.deepEqual(sizeOf(window), [588, 651])
  // A new width centres the dialog again: (1440 − 650) / 2 = 395, and 124.5 rounded to 125.
  ready(window.page, 500, 500)
  assert.deepEqual(window.bounds(), { x: 395, y: 125, width: 650, height: 651 })
})

test('a dialog that says nothing for eight seconds goes, and so does one whose page dies', async () => {
  mock.timers.enable({ apis: ['setTimeout'] })
  const [silent, dead, fine, slow] = ['confirm', 'confirm', 'confirm', 'confirm'].map(kind => open(kind))
  dead.window.emit('gone', 'crashed')
  ready(fine.window.page, 100, undefined)
  mock.timers.tick(7000)
  // At 7000 a sign of work gives slow more time, so at 8000 silent goes but slow stays.
  atWork(slow.window.page)
  mock.timers.tick(1000)
  mock.timers.reset()
  await turn()
  assert.deepEqual([silent.answer, dead.answer, fine.answer, slow.answer], [{ given: null }, { given: null }, {}, {}])
  const reasons = error.calls.filter(({ arguments: said }) => said[0] === 'Dialog does not come up:').map(({ arguments: said }) => said[1])
  assert.deepEqual(reasons, ['crashed', 'no height reported'])
  // One for each of the four openings, and one for each of the two that went while others still
  // stood.
  assert.deepEqual(veils(main), [true, true, true, true, true, true])

  // One that stands holds what was typed: it may only be slow, and the author decides.
  fine.window.emit('stuck')
  slow.window.emit('stuck')
  assert.deepEqual([fine.window.live, slow.window.live], [true, false])
  // After stuck, a press on the veil ends the dialog.
  veilClick(main.page)
  assert.equal(fine.window.live, false)
})

test('the veil lies as long as a question stands, and a press on it reaches only what lies on top', async () => {
  const [first, second] = [open('confirm'), open('confirm')]
  second.window.close()
  assert.deepEqual(veils(main), [true, true, true])
  // above lies over first, so first is no longer on top and a press on main's veil does not reach
  // it.
  const above = open('confirm', first.window)
  veilClick(main.page)
  assert.equal(first.window.heard.some(([kind]) => kind === 'window.onVeilClick'), false)
  // Before it is seen a press means what lies below.
  veilClick(first.window.page)
  assert.deepEqual(above.window.heard, [])
  for (const { window } of [first, above]) ready(window.page, 100, undefined)
  veilClick(first.window.page)
  assert.deepEqual(above.window.heard, [['window.onVeilClick']])
  // With above gone, first is on top again and hears the press.
  done(above.window.page, 7)
  veilClick(main.page)
  assert.equal(first.window.heard.at(-1)![0], 'window.onVeilClick')
  const over = open('confirm', first.window)
  stepAside(main)
  await turn()
  assert.deepEqual([above, first, over].map(({ answer }) => answer), [{ given: 7 }, { given: null }, { given: null }])
  // Dialogs opened over first veil first, so main hears nothing more until its last dialog goes.
  assert.deepEqual(veils(main), [false])

  const book = open('book')
  book.window.set('minimised')
  book.window.close()
  assert.deepEqual(veils(main), [true, false])
})

test('the volume dialog keeps a size for each of its views, and no floor is larger than the room', () => {
  const { window } = open('book')
  ready(window.page, 600, 820)
  assert.deepEqual(window.able, { resize: false, minimise: false, maximise: false })
  // The small view allows neither command, so both leave the state as it was.
  const control = (command: string) => windowDoors.window!.control!(window.page, command)
  control('toggle')
  control('minimize')
  assert.equal(window.state(), 'normal')

  sizing(window.page, true)
  assert.deepEqual([window.state(), window.least], ['maximised', { width: 1144, height: 702 }])
  control('toggle')
  assert.deepEqual(sizeOf(window), [1440, 832])
  window.place({ width: 1300, height: 780 })
  // In the large view a reported height does not touch the size: 1300 × 780 is what gets stored,
  // divided by 1.3 as 1000 × 600.
  ready(window.page, 100, undefined)
  sizing(window.page, false)
  assert.deepEqual(sizeOf(window), [1066, 781])
  assert.deepEqual(all().dialogSize, { width: 1000, height: 600, maximized: false })
  sizing(window.page, true)
  assert.deepEqual([window.state(), ...sizeOf(window)], ['normal', 1300, 780])
  window.place({ width: 1170, height: 780 })
  window.close()
  assert.deepEqual(all().dialogSize, { width: 900, height: 600, maximized: false })

  desktop.room.width = 1000
  desktop.room.height = 500
  const small = open('book').window
  // The usual floor of 1144 × 702 would not fit, so the room itself is the floor.
  assert.deepEqual(small.least, desktop.room)
  ready(small.page, 600, 820)
  sizing(small.page, true)
  sizing(small.page, false)
  assert.deepEqual([small.least, ...sizeOf(small)], [{ width: 1000, height: 500 }, 1000, 500])
})

test('there is one settings window, which follows the interface scale', async () => {
  let closed = 0
  const settings = () => openSettings(main, { kind: 'settings' }, 100, '#ffffff').then(() => closed++)
  void settings()
  const window = desktop.windows.at(-1)!
  window.emit('loaded')
  assert.deepEqual([window.visible(), ...sizeOf(window)], [true, 1118, 754])
  // The window is already there, so this call ends at once and no third window is built.
  await settings()
  assert.deepEqual([closed, desktop.windows.length, veils(main)], [1, 2, [true]])
  window.place({ x: 5, y: 5 })
  rescale(100)
  assert.equal(window.bounds().x, 5)
  // 1118 × 754 grows by 1.2 to 1342 × 905, cut to 900 high; x is (1440 − 1342) / 2 = 49.
  rescale(120)
  assert.deepEqual(window.bounds(), { x: 49, y: 0, width: 1342, height: 900 })
  // Made to go, it first writes what is being typed there.
  window.heard.length = 0
  stepAside(main)
  assert.deepEqual([window.live, window.heard], [true, [['window.onFlush', 'close']]])
  // The page answers the flush with done, and that ends the window.
  done(window.page, null)
  await turn()
  assert.deepEqual([window.live, closed, veils(main)], [false, 2, [false]])
})
