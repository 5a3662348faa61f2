/*
 * Follows a strip from the page that draws it to the layer that shows it over an add-on's surface,
 * and its presses back to the page. The page sends a picture through api.strip.mirror, the surface
 * is moved over that place, and the page's script writes down what it hears. Each check empties
 * those notes, so the steps build on one another and have to keep their order.
 */
import assert from 'node:assert/strict'
import { isDeepStrictEqual } from 'node:util'
import { test } from 'node:test'
import { openDoors } from '../../../src/main/doors/doors'
import { drivingOf } from '../../../src/main/shell/driving'
import { sealed, useDesktop } from '../../../src/main/windows/desktop'
import { servePage } from '../../../src/main/windows/pages'
import { restrip, stripDoors, watchViews } from '../../../src/main/windows/striplayer'
import { handsOn, until } from '../../kit/hands'
import { openBench, PAGE } from '../../kit/shell'

const SCRIPT = `<script>
  heard = []
  for (const kind of ['onLifted', 'onPress', 'onElsewhere']) api.strip[kind]((...values) => heard.push([kind, ...values]))
</script>`
const node = (tag: string, cls: string, ...kids: unknown[]) => ({ tag, cls, css: '', icon: null, kids })
const PICTURE = {
  turn: 7, veiled: false, rect: { x: 100, y: 500, width: 300, height: 40 }, reach: { top: 11, right: 14, bottom: 17, left: 14 },
  root: '', mode: 'light', node: node('div', 'strip', node('span', 'stripsaid', 'Hello'), node('button', 'stripbtn', 'Go')),
}

test('a strip under an add-on\'s surface is shown above it, and takes its presses there', async t => {
  const page = (body: string) => ({ type: 'text/html; charset=utf-8', body: PAGE(body) })
  const { shell, hands } = await openBench(t, {}, {
    serve: async (from, path) => path === '/main.html' ? page(SCRIPT) : path === '/surface.html' ? page('Map') : servePage(from, path),
  })
  useDesktop(shell)
  watchViews()
  openDoors({ strip: stripDoors })
  const main = shell.window({ ...sealed('working', '#ffffff'), size: { width: 1000, height: 800 } })
  main.page.setZoom(1.25)
  const surface = shell.view(main, { name: 'acme.map', script: '' })
  await Promise.all([main.page.load('/main.html'), surface.page.load('/surface.html')])
  main.show()
  main.forward()

  const hand = hands(main.page)
  // Waits until the page has heard exactly these events in this order, then empties the list for
  // the next step. When the time runs out, the assertion shows how the two lists differ.
  const hears = async (...wanted: unknown[]) => {
    let heard: unknown
    await until(JSON.stringify(wanted), async () => isDeepStrictEqual(heard = await hand.run(() => (window as any).heard), wanted)).catch(() => assert.deepEqual(heard, wanted))
    await hand.run(() => { (window as any).heard = [] })
  }
  const show = (picture: unknown) => hand.run(picture => (window as any).api.strip.mirror(picture), picture)
  const layer = async () => (await drivingOf(shell).pages()).findLast(({ name }) => name === 'strip')
  /** Nothing is told or laid, though there was time for it. */
  const stays = async () => {
    await new Promise(done => setTimeout(done, 200))
    await hears()
    assert.ok(!(await layer())?.shown)
  }
  const cover = (y: number) => { surface.place({ x: 0, y, width: 1000, height: 100 }); restrip(main) }

  await show(PICTURE)
  await stays()
  surface.show()
  // It touches the strip and lies over its shadow.
  cover(675)
  await stays()
  // At a zoom of 1.25 the strip ends at (500 + 40) × 1.25 = 675 in the window, so a surface that
  // begins at 674 covers its last row of pixels.
  cover(674)
  await hears(['onLifted', true])
  // The layer takes in the reach and is rounded outward: left 86 × 1.25 = 107.5 gives 107 and
  // right 414 × 1.25 = 517.5 gives 518, so it is 411 wide. Top 611.25 and bottom 696.25 give 611
  // and 697, so it is 86 high.
  assert.deepEqual((await layer())!.bounds, { x: 107, y: 611, width: 411, height: 86 })
  const drawn = handsOn(drivingOf(shell), 'the layer', seen => seen.findLast(({ name }) => name === 'strip'))
  await drawn.click('.stripbtn')
  await drawn.click('.stripsaid')
  await hears(['onPress', 7, 0], ['onPress', 7, 'strip'])
  // This corner lies in the reach around the strip and not on the strip itself.
  await drawn.click([4, 4])
  await hears(['onElsewhere'])
  await until('the keyboard back in the window', () => main.page.hasKeys())

  await show({ ...PICTURE, veiled: true })
  await hears(['onLifted', false])
  await show(PICTURE)
  await hears(['onLifted', true])
  // One field too many in the rectangle takes the layer away; the last good picture does not stay.
  await show({ ...PICTURE, rect: { ...PICTURE.rect, more: 1 } })
  await hears(['onLifted', false])

  // The window goes out of sight and its strip meanwhile.
  await show(PICTURE)
  await hears(['onLifted', true])
  main.hide()
  await show(null)
  await hears(['onLifted', false])
  main.show()
  restrip(main)
  await stays()

  // A layer that dies comes again, once for each strip.
  await show(PICTURE)
  await hears(['onLifted', true])
  // The order is not awaited and its failure is dropped, since the page dies under it.
  const crash = async () => { drivingOf(shell).order((await layer())!.id, 'Page.crash').catch(() => {}) }
  await crash()
  await hears(['onLifted', false], ['onLifted', true])
  await crash()
  await hears(['onLifted', false])
  assert.equal(await layer(), undefined)
})
