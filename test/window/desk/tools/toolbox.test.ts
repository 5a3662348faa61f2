/*
 * Checks the box of tools that floats beside a selected passage: when it comes up, where it
 * stands, what it outlasts and when it goes. Positions are compared in window pixels, with box
 * measuring the toolbox and passage the selection. Passages are made by select, by keys or by raw
 * mouse events, the last so that a drag can be looked at halfway. The page is shared by all tests,
 * and each lays its own text first.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import type { Place } from '../../../../src/common/editor'
import { inaccessible } from '../../page/checkaxe'
import { openTools, type Tools } from './hands'

let desk: Tools
before(async () => { desk = await openTools() })
afterEach(() => assert.deepEqual(desk.said.splice(0), [], 'the page complained'))
after(() => desk.close())

/** Where the toolbox stands, or null. */
const box = () => desk.run(() => {
  const box = document.querySelector<HTMLElement>('.toolbox')!
  const { left, top, right, bottom } = box.getBoundingClientRect()
  // A visible element with fixed position has no offsetParent either, so that alone does not mean
  // hidden. Only when the width is zero as well does the box count as gone.
  return box.offsetParent === null && !box.offsetWidth ? null : { left, top, right, bottom }
})
const passage = () => desk.run(() => {
  // Needs a selection to exist, as getRangeAt throws without one.
  const { left, top, right, bottom } = getSelection()!.getRangeAt(0).getBoundingClientRect()
  return { left, top, right, bottom }
})
/** The middle of a character of the first paragraph. */
const spot = (offset: number) => desk.run(offset => {
  const range = document.createRange()
  // The paragraph's first child may be an element around the text or the text node itself. The
  // inner node is tried first, with the child as fallback.
  const text = document.querySelector('.stack p[data-block]')!.firstChild!.firstChild ?? document.querySelector('.stack p[data-block]')!.firstChild!
  range.setStart(text, offset)
  range.setEnd(text, offset + 1)
  const { left, top, height } = range.getBoundingClientRect()
  return [left, top + height / 2]
}, offset)
/**
 * The buttons field lists what is held down during the event: the left button while pressing and
 * dragging, none once it is released.
 */
const pointer = (type: string, [x, y]: number[]) => desk.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, clickCount: 1 })

test('the toolbox comes up over a passage when the pointer lets go of it, and goes with the passage', async () => {
  await desk.show('one two three four five')
  await desk.settled()
  // The measured x is the left edge of the character, so a drag from 4 to 13 takes 'two three'
  // exactly.
  const [from, to] = [await spot(4), await spot(13)]
  await pointer('mousePressed', from)
  await pointer('mouseMoved', to)
  await desk.settled()
  assert.equal(await box(), null, 'not while it is drawn')
  await pointer('mouseReleased', to)
  await desk.settled()
  const [stands, held] = [(await box())!, await passage()]
  assert.ok(Math.abs(stands.bottom + 8 - held.top) <= 1, 'above the passage')
  // The sum of left and right is twice the middle, so a difference of 2 allows the middles to be
  // one pixel apart.
  assert.ok(Math.abs(stands.left + stands.right - held.left - held.right) <= 2, 'in its middle')
  await desk.clickOn('.toolbox [data-tool=bold]')
  assert.deepEqual((await desk.runs())[1], { t: 'two three', b: true })
  // Bold letters can change the width of the passage, yet the box must not shift under the pointer
  // that has just pressed in it.
  assert.deepEqual(await box(), stands)
  assert.equal(await desk.run(() => document.querySelector('.toolbox [data-tool=bold]')!.getAttribute('aria-pressed')), 'true')
  await desk.keys('ArrowRight')
  await desk.settled()
  assert.equal(await box(), null)
})

test('three presses, however quick, take a paragraph, and the toolbox covers none of its lines', async () => {
  await desk.show('one', 'The old man walked slowly over the bridge and looked for long into the dark water. '.repeat(4), 'three')
  await desk.settled()
  // A point on the last line of the long paragraph. A box placed by the pressed line alone would
  // cover the lines above it.
  const [x, y] = await desk.run(() => {
    const { left, bottom } = document.querySelector('.stack p[data-block="1"]')!.getBoundingClientRect()
    return [left + 60, bottom - 8]
  })
  const press = (type: string, clickCount: number) => desk.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, clickCount })
  // All six events are sent without waiting for one another, so the presses follow as closely as
  // they can. The counts 1, 2 and 3 make them one triple press.
  await Promise.all([1, 2, 3].flatMap(count => [press('mousePressed', count), press('mouseReleased', count)]))
  await desk.settled()
  const [stands, held] = [(await box())!, await passage()]
  // Makes sure that the paragraph wraps. With a single line the next check would prove nothing
  // about covered lines.
  assert.ok(held.bottom - held.top > 30)
  assert.ok(Math.abs(stands.bottom + 8 - held.top) <= 1, `${stands.bottom} over ${held.top}`)
})

test('by keyboard it comes with the first step and stays where it came up', async () => {
  await desk.show('one two three')
  await desk.at(0, 4)
  await desk.keys('Shift+ArrowRight')
  await desk.settled()
  const stands = await box()
  assert.ok(stands)
  // The passage grows from one letter to four and its middle moves right, but the box keeps the
  // place it had after the first step.
  await desk.keys('3*Shift+ArrowRight')
  await desk.settled()
  assert.deepEqual(await box(), stands)
})

test('a size is typed and colours are tried in the box, which stands as long as the passage does', async () => {
  await desk.show('one two three')
  const held: [Place, Place] = [[0, 4], [0, 7]]
  await desk.select(...held)
  await desk.clickOn('.toolbox .sizeinput')
  await desk.keys('«14»')
  assert.ok(await box())
  // The focus is in the size field now, so the passage is shown by a highlight named hold instead
  // of by the text's own focus.
  assert.ok(await desk.run(() => CSS.highlights.has('hold')), 'the passage is drawn as held')
  await desk.keys('Enter')
  assert.deepEqual((await desk.runs())[1], { t: 'two', s: 14 })
  assert.deepEqual(await desk.range(), held)
  await desk.clickOn('.toolbox [data-tool=marker]')
  // Two colours are tried one after the other. The second replaces the first, and Escape closes
  // the colours without taking it back or closing the box.
  for (const at of [2, 4]) await desk.clickOn(`.swatch:nth-child(${at})`)
  assert.ok(await box())
  await desk.keys('Escape')
  await desk.settled()
  assert.deepEqual((await desk.runs())[1], { t: 'two', s: 14, m: '#F8CBDF' })
  assert.ok(await box())
})

test('the box hides while its passage is rolled out of the window, and hangs under one at the window’s top', async () => {
  await desk.show(...Array.from({ length: 80 }, (_, at) => `line ${at}`))
  await desk.select([0, 0], [0, 4])
  const roll = async (by: number) => {
    await desk.run(by => { (window as any).desk.half.desk.scrollTop += by }, by)
    await desk.settled()
    await desk.settled()
  }
  const { top } = await passage()
  // Rolls until the passage begins 60 pixels below the window's top: that leaves too little room
  // above, so the box hangs 8 pixels under it. Another 400 pixels put the passage out of sight and
  // hide the box, and rolling them back must give the very same place.
  await roll(top - 60)
  const [stands, held] = [(await box())!, await passage()]
  assert.ok(Math.abs(stands.top - held.bottom - 8) <= 1, 'under the passage')
  await roll(400)
  assert.equal(await box(), null)
  await roll(-400)
  assert.deepEqual(await box(), stands)
})

test('the toolbox can be read in light and dark', async () => {
  await desk.show('one two')
  await desk.select([0, 4], [0, 7])
  for (const mode of ['light', 'dark'] as const) {
    await desk.paint(mode)
    assert.deepEqual(await inaccessible(desk), [], mode)
  }
})
