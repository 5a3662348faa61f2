/*
 * Drives the colour picker for ink and marker by pointer and by keyboard, and judges it by the
 * runs of the document, the ticked colour and the own colours in the settings. One desk serves all
 * the tests, so each begins by showing its own text and must leave the window and the picker as
 * the next one needs them. After each test the list of the page's complaints must be empty.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import { inaccessible } from '../../page/checkaxe'
import { openTools, type Tools } from './hands'

let desk: Tools
before(async () => { desk = await openTools() })
// `splice(0)` empties the list as it reads it, so a complaint fails the test it belongs to and not
// the following ones as well.
afterEach(() => assert.deepEqual(desk.said.splice(0), [], 'the page complained'))
after(() => desk.close())

const stands = () => desk.run(() => document.querySelectorAll('.picker').length)
/**
 * Nothing ticked gives an empty string, and several ticked entries would come out joined by a
 * space.
 */
const ticked = () => desk.run(() => [...document.querySelectorAll('.picker [aria-checked=true]')].map(one => one.getAttribute('aria-label') ?? one.textContent).join(' '))
const hex = () => desk.run(() => document.querySelector<HTMLInputElement>('.pickhex')?.value)
const own = (): Promise<string[]> => desk.run(() => (window as any).working.settings.inkColours)

test('colour after colour is tried on the same words, each a step, and the words are selected again at the end', async () => {
  await desk.show('one two three')
  await desk.select([0, 4], [0, 7])
  await desk.tool('ink')
  assert.equal(await ticked(), 'Default')
  // The picker stays open between the swatches. Three presses make three steps, so the two undos
  // further down lead from #8A6B12 back to the first swatch, #A8342A.
  for (const at of [1, 2, 3]) await desk.clickOn(`.swatch:nth-child(${at})`)
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', c: '#8A6B12' }, { t: ' three' }])
  assert.equal(await ticked(), '#8A6B12')
  assert.match(await desk.lit(), /ink/, 'the tools go on showing the words that are held')
  await desk.keys('Escape')
  assert.equal(await stands(), 0)
  assert.deepEqual(await desk.range(), [[0, 4], [0, 7]])
  await desk.keys('Ctrl+z Ctrl+z')
  assert.deepEqual((await desk.runs())[1], { t: 'two', c: '#A8342A' })
  // The range now covers "one ", which has no colour, and "two", which has one.
  await desk.select([0, 0], [0, 7])
  await desk.tool('ink')
  assert.equal(await ticked(), '', 'words of two colours have none')
  // Takes the colour off, after which the three runs are alike and join into one.
  await desk.clickOn('.picker > .pickrow')
  assert.deepEqual(await desk.runs(), [{ t: 'one two three' }])
  // The picker is still open from the press before, so this press has to close it.
  await desk.tool('ink')
  assert.equal(await stands(), 0, 'a second press closes it')
})

test('at a bare caret the colour is for the next letter, and the author goes on typing', async () => {
  await desk.show('a')
  await desk.at(0, 1)
  await desk.settled()
  await desk.tool('marker')
  // Letters between « and » are typed as text, the other words are keys. Enter takes the colour
  // and closes the picker, so the b goes into the text.
  await desk.keys('ArrowDown Tab ArrowRight Enter «b»')
  assert.equal(await stands(), 0)
  assert.deepEqual(await desk.runs(), [{ t: 'a' }, { t: 'b', m: '#C8ECAE' }])
})

test('a colour is mixed by keyboard, stands among the own ones, and is changed and removed there', async () => {
  await desk.show('one two')
  await desk.select([0, 0], [0, 3])
  await desk.tool('ink')
  await desk.clickOn('button.pickplace')
  await desk.keys('Ctrl+a «xyz» Enter')
  assert.equal(await hex(), '#A8342A', 'what is no colour gives way to the one that stands')
  // The field takes the digits without # and in small letters; the colour is kept as #1A2B3C.
  await desk.keys('Ctrl+a «1a2b3c» Enter Tab Enter')
  assert.deepEqual(await own(), ['#1A2B3C'])
  assert.deepEqual(await desk.runs(), [{ t: 'one', c: '#1A2B3C' }, { t: ' two' }])
  assert.equal(await ticked(), '#1A2B3C')
  // F2 opens the own colour for changing. Escape in the field drops "abc" but stays on the back of
  // the picker, so the next line needs another Escape before Delete can remove the colour at the
  // front.
  await desk.keys('F2 Ctrl+a «abc» Escape')
  assert.equal(await hex(), '#1A2B3C', 'Escape in the field gives up what was typed')
  await desk.keys('Shift+Tab ArrowRight Escape Delete')
  assert.deepEqual(await own(), [], 'from the back Escape leads to the front')
  await desk.keys('Escape')
  assert.equal(await stands(), 0)
})

test('in a low window a colour can still be mixed and taken', async () => {
  await desk.show('one two')
  const resize = (height: number) => desk.resize(1400, height)
  // The desk is shared, so the height goes back to 900 even when an assertion fails.
  try {
    for (const height of [420, 250]) {
      await resize(height)
      await desk.select([0, 0], [0, 3])
      await desk.run(() => { document.querySelector<HTMLElement>('.toolbox')!.style.top = `${innerHeight / 2}px` })
      await desk.clickOn('.toolbox [data-tool=ink]')
      await desk.clickOn('button.pickplace')
      // `clickOn` waits until the middle of its target is uncovered, and in so low a window the
      // button may lie out of view until it is rolled in.
      await desk.run(() => document.querySelector('.picker > .btn')!.scrollIntoView({ block: 'nearest' }))
      await desk.clickOn('.picker > .btn')
      assert.match(await ticked(), /^#A8342A/, `in ${height} pixels`)
      await desk.keys('Escape')
    }
  } finally { await resize(900) }
})

test('both faces of the picker can be read and reached, in light and dark', async () => {
  await desk.show('one two')
  await desk.select([0, 0], [0, 3])
  for (const mode of ['light', 'dark'] as const) {
    await desk.paint(mode)
    await desk.tool('marker')
    assert.deepEqual(await inaccessible(desk), [], `front, ${mode}`)
    await desk.clickOn('button.pickplace')
    assert.deepEqual(await inaccessible(desk), [], `back, ${mode}`)
    // The first Escape leads from the back to the front and the second closes. A picker left open
    // would be shut by the next press of the tool instead of opened.
    await desk.keys('Tab Escape Escape')
  }
})

test('at the foot of the window the picker stands over its tool, which closes it', async () => {
  await desk.show(...Array(24).fill('one two'))
  await desk.select([23, 0], [23, 3])
  await desk.run(() => document.querySelectorAll('.stack p[data-block]')[23].scrollIntoView({ block: 'end' }))
  // True when the picker ends at or above the upper edge of its tool, so that the tool can still
  // be pressed.
  const clear = () => desk.run(() => document.querySelector('.picker')!.getBoundingClientRect().bottom <= document.querySelector('.toolbox [data-tool=ink]')!.getBoundingClientRect().top)
  await desk.clickOn('.toolbox [data-tool=ink]')
  assert.ok(await clear())
  await desk.clickOn('button.pickplace')
  // Measured again on the other face, since a place that suits the front need not suit the back.
  assert.ok(await clear(), 'the back is higher')
  await desk.clickOn('.toolbox [data-tool=ink]')
  assert.equal(await stands(), 0)
})
