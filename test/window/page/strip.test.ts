/*
 * Drives the real strip in a page whose clock moves only when told, and checks what it shows, how
 * long it stays and what may displace it. Most tests hand does() a list of steps and compare the
 * text standing after each one, with null for a hidden strip. All tests share one sheet, so the
 * strip is emptied before each of them. Anything a test remembers between two runs, such as an
 * element, has to live on the page's window.
 */
import assert from 'node:assert/strict'
import { after, before, beforeEach, test } from 'node:test'
import { openSheet, type Sheet } from '../../kit/sheet'

let sheet: Sheet
before(async () => { sheet = await openSheet('test/window/page/stripfixture.ts') })
after(() => sheet.close())
// Done twice because hiding one strip can bring out a line that was owed behind it; the second
// round removes that one as well. The 9000 ms outlast the timers tested below.
beforeEach(() => sheet.run(() => { const page = window as any; page.hideStrip(); page.pass(9000); page.hideStrip(); page.pass(9000) }))

/** Runs steps on the page, each `[what, ...args]`, and answers what the strip said after each. */
const does = (...steps: [string, ...unknown[]][]) => sheet.run(steps => steps.map(([what, ...args]) => {
  // The steps run in one go inside the page, with no real time between them. Any name other than
  // click and press is called as a function the fixture has put on window.
  const page = window as any
  if (what === 'click') document.body.click()
  else if (what === 'press') page.strip.querySelectorAll('button')[args[0] as number].click()
  else page[what](...args)
  return page.stands()
}), steps)
const button = [{ label: 'Go' }]

test('a strip outlives the click that raised it and goes on the next, wherever that falls', async () => {
  // The first click comes before any time has passed and is taken as the one that raised the
  // strip. After pass 0 the strip is armed, and the next click hides it.
  assert.deepEqual(await does(['showStrip', 'a'], ['click'], ['pass', 0], ['click']), ['One', 'One', 'One', null])
  assert.deepEqual(await does(['showStrip', 'a'], ['pass', 0], ['hear', 'strip.onElsewhere']), ['One', 'One', null])
  assert.deepEqual(await does(['showStrip', 'a', null, null, { stay: true }], ['pass', 9000], ['click']), ['One', 'One', 'One'])
  // An earlier strip's arming must not reach a later one that stays.
  assert.deepEqual(await does(['showStrip', 'a'], ['showStrip', 'b', null, null, { stay: true }], ['pass', 0], ['click']), ['One', 'Two', 'Two', 'Two'])
})

test('a line stands three seconds, fades two and is gone; a click takes it at once', async () => {
  // 3000 ms of standing and 2000 ms of fading make 5000, so the line is still there at 4999 and
  // gone one step later.
  assert.deepEqual(await does(['notify', { text: 'L' }], ['pass', 4999], ['pass', 1]), ['L', 'L', null])
  assert.deepEqual(await does(['notify', { text: 'L' }], ['pass', 2999], ['showStrip', 'a', null, null, { stay: true }], ['pass', 9000]), ['L', 'L', 'One', 'One'])
  await does(['notify', { text: 'L' }], ['pass', 3000])
  assert.match(await sheet.run(() => (window as any).strip.className), /going/)
  // The click lands while the line is fading and removes it without waiting for the rest.
  assert.equal(await sheet.run(() => { (window as any).strip.click(); return (window as any).stands() }), null)
})

test('what waits for the author is not displaced by a line, and an owed one comes after it', async () => {
  const offer: [string, ...unknown[]] = ['showStrip', 'a', null, button, { stay: true, corner: true }]
  assert.deepEqual(
    await does(offer, ['notify', { text: 'first' }, 'x.y', true], ['notify', { text: 'second' }, 'x.y', true], ['press', 0], ['pass', 0]),
    ['One', 'One', 'One', null, 'second'])
  // Without that flag a line that finds the place taken is dropped and does not come later.
  assert.deepEqual(await does(offer, ['notify', { text: 'lost' }, 'x.y'], ['press', 0], ['pass', 9000]), ['One', 'One', null, null])
  // A failed line waits: its own owner may replace it, nobody else's line, and the program's strip always.
  assert.deepEqual(
    await does(['notify', { text: 'bad', kind: 'failed' }, 'x.y'], ['notify', { text: 'other' }, 'q.r'], ['notify', { text: 'again', kind: 'failed' }, 'x.y'], ['unnotify', 'q.r'], ['showStrip', 'a'], ['unnotify', 'x.y']),
    ['bad', 'bad', 'again', 'again', 'One', 'One'])
  // Work under way yields, a bar does not.
  assert.deepEqual(await does(['showStrip', 'a', null, null, { stay: true, yields: true }], ['notify', { text: 'L' }]), ['One', 'L'])
  assert.deepEqual(await does(['showStrip', 'a', null, null, { stay: true, bar: 0.5 }], ['notify', { text: 'L' }]), ['One', 'One'])
})

test('a download moves one bar, and its last word goes by itself unless another took its place', async () => {
  // With 2e6 of 8e6 the text reads 2/8 and the bar stands at 25%.
  const load = (transferred: number): [string, ...unknown[]] => ['hear', 'grammar.onLoading', { transferred, total: 8e6 }]
  assert.deepEqual(await does(load(2e6)), ['2/8'])
  // The fill element is kept on window to show below that later progress moves the same element. A
  // new one would leave this one disconnected.
  const bar = await sheet.run(() => { const fill = document.querySelector('.stripbar > i'); (window as any).fill = fill; return (fill as HTMLElement).style.width })
  await does(load(6e6))
  assert.deepEqual([bar, await sheet.run(() => { const page = window as any; return page.fill.isConnected && page.fill.style.width })], ['25%', '75%'])
  // The last word has a longer life than an ordinary line: it stands through 5999 ms and goes at
  // 6000.
  assert.deepEqual(await does(['hear', 'grammar.onLoaded', true], ['pass', 5999], ['pass', 1]), ['Ready', 'Ready', null])
  assert.deepEqual(await does(['hear', 'grammar.onLoaded', true], ['showStrip', 'a', null, null, { stay: true }], ['pass', 9000]), ['Ready', 'One', 'One'])
})

test('the strip sends its picture, and takes presses on it only while it is the one pictured', async () => {
  await does(['showStrip', 'a', null, [{ label: 'Later', quiet: true }, { label: 'Go' }], { stay: true, corner: true, mark: 'priority_high' }])
  const { turn, reach, node, veiled } = await sheet.run(() => (window as any).picture())
  assert.deepEqual({ reach, veiled }, { reach: { top: 11, right: 14, bottom: 17, left: 14 }, veiled: false })
  const bare = (tag: string, cls: string, ...kids: unknown[]) => ({ tag, cls, css: '', icon: null, kids })
  // The css is blanked at the root only, so the nested nodes must match with an empty one.
  assert.deepEqual({ ...node, css: '' }, bare('div', 'strip corner',
    bare('span', 'striphead', bare('span', 'stripmark warn', { ...bare('span', 'icon'), icon: 'priority_high' }), bare('span', 'stripsaid', 'One')),
    bare('button', 'stripbtn quiet', 'Later'), bare('button', 'stripbtn', 'Go')))
  // A press with an earlier turn is ignored, and so is index 7, where only two buttons exist. Only
  // the current turn with a valid index acts and takes the strip away.
  assert.deepEqual(await does(['hear', 'strip.onPress', turn - 1, 1], ['hear', 'strip.onPress', turn, 7], ['hear', 'strip.onPress', turn, 1]), ['One', 'One', null])
  assert.equal(await sheet.run(() => (window as any).pressed), true)
  // Hiding the strip sends a picture too, and that picture is null.
  assert.equal(await sheet.run(() => (window as any).picture()), null)
  // A click made by a script is not the author's.
  await does(['showStrip', 'a', null, button], ['press', 0])
  assert.equal(await sheet.run(() => (window as any).pressed), false)
})

test('under the veil no key and no zoom is heard', async () => {
  const heard = await sheet.run(() => {
    const page = window as any
    const heard: string[] = []
    const note = (event: Event) => { heard.push(event.type) }
    for (const type of ['keydown', 'wheel']) window.addEventListener(type, note)
    const act = () => {
      document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }))
      // The wheel with ctrlKey is the zoom gesture; the one without it is ordinary scrolling.
      for (const ctrlKey of [true, false]) document.body.dispatchEvent(new WheelEvent('wheel', { ctrlKey, bubbles: true }))
    }
    page.hear('window.onVeil', true)
    act()
    page.hear('window.onVeil', false)
    act()
    return heard
  })
  // The first wheel is the plain one, all that gets through under the veil. The other three are
  // the complete set once it is lifted.
  assert.deepEqual(heard, ['wheel', 'keydown', 'wheel', 'wheel'])
  // Saying the same word again has to change the live region's text, or a screen reader would have
  // nothing new to announce. A trailing space therefore comes and goes.
  const said = await sheet.run(() => ['x', 'x', 'x'].map(word => { (window as any).say(word); return document.getElementById('live')!.textContent }))
  assert.deepEqual(said, ['x', 'x ', 'x'])
})
