/*
 * Checks list points and tasks: how keys move a point in and out, where a ticked task goes, and
 * that a change made by the pointer leaves the view in place. `point` and `task` make the blocks
 * to show, and `desk.lines()` or `ticks` put the result into short strings. `back` undoes whatever
 * a case has done, so that the text can be compared with what it was before.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block } from '../../../../src/common/editor'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

const point = (form: Block['form'], t: string, more: Partial<Block> = {}): Partial<Block> => ({ form, ...more, runs: [{ t }] })
const task = (t: string, more: Partial<Block> = {}) => point('todo', t, more)
/**
 * The count is read once and one Ctrl+z is pressed for each step, so an undo that took back more
 * or less than a step would show in the lines compared afterwards.
 */
const back = async () => {
  for (let left = await desk.run(() => (window as any).writing.textUndone().length); left; left--) await desk.keys('Ctrl+z')
}

test('points go in and out of their list by keys, each press a step', async () => {
  // Tab moves a point in at its very start but not at offset 1, and depth 4 is the deepest. At the
  // start of a point of depth 1, the first Backspace brings it to depth 0, the second makes it
  // plain, and the third joins it to the paragraph above. An empty heading turns plain, while one
  // with words joins at once. Over a selection, Tab moves the points and leaves the plain
  // paragraphs alone.
  const cases: [blocks: (string | Partial<Block>)[], at: [number, number], keys: string, lines: string[]][] = [
    [['a', point('ul', 'b')], [1, 0], 'Tab Tab Shift+Tab', ['a', 'ul1 b']],
    [['a', point('ul', 'b')], [1, 1], 'Tab', ['a', 'ul b']],
    [['a', point('ul', 'b', { depth: 4 })], [1, 0], 'Tab', ['a', 'ul4 b']],
    [['a', point('ol', 'b')], [1, 0], 'Shift+Tab', ['a', 'b']],
    [['a', point('ol', 'b', { depth: 1 })], [1, 0], 'Backspace Backspace', ['a', 'b']],
    [['a', point('ol', 'b', { depth: 1 })], [1, 0], 'Backspace Backspace Backspace', ['ab']],
    [['a', point('h2', '')], [1, 0], 'Backspace', ['a', '']],
    [['a', point('h2', 'b')], [1, 0], 'Backspace', ['ab']],
    [['', 'a', point('ul', 'b'), point('ul', 'c')], [0, 0], 'Shift+ArrowDown Shift+ArrowDown Shift+ArrowDown Tab', ['', 'a', 'ul1 b', 'ul1 c']],
    [['', 'z'], [0, 0], '«- one» Enter «two» Enter Enter «three»', ['ul one', 'ul two', 'three', 'z']],
    [['', 'z'], [0, 0], '«1. one» Enter Tab «two»', ['ol one', 'ol1 two', 'z']],
  ]
  for (const [blocks, at, keys, lines] of cases) {
    await desk.show(...blocks)
    await desk.at(...at)
    const was = await desk.lines()
    await desk.keys(keys)
    assert.deepEqual(await desk.lines(), lines, `${JSON.stringify(blocks)} ${keys}`)
    await back()
    assert.deepEqual(await desk.lines(), was, `${JSON.stringify(blocks)} ${keys}, taken back`)
  }
  assert.deepEqual(desk.said, [])
})

/**
 * '+' stands for done. An empty task adds no letters, so it shows as two blanks in a row.
 */
const ticks = async () => (await desk.blocks()).map(({ done, runs }) => `${done ? '+' : ''}${runs[0].t}`).join(' ')

test('a ticked task goes behind the open ones and takes its own along', async () => {
  await desk.show(task('a'), task('b', { depth: 1 }), task('c'), task('d', { done: true }), 'end')
  await desk.at(1, 1)
  await desk.clickOn('p[data-block="0"] .tick')
  // 'a' lands behind the open 'c' and before the ticked 'd'. Its subtask 'b' follows without being
  // ticked, which moves the caret's paragraph from 1 to 2.
  assert.equal(await ticks(), 'c +a b +d end')
  assert.deepEqual(await desk.caret(), [2, 1], 'the caret goes with its paragraph')
  await desk.keys('Ctrl+z')
  assert.equal(await ticks(), 'a b c +d end')
  await desk.at(2, 0)
  await desk.keys('Ctrl+Enter')
  assert.equal(await ticks(), 'a b +c +d end', 'the last open one stays where it is')
  assert.deepEqual(await desk.run(() => [...document.querySelectorAll('.tick')].map(tick => tick.getAttribute('aria-checked'))), ['false', 'false', 'true', 'true'])
  await desk.keys('Ctrl+Enter')
  assert.equal(await ticks(), 'a b c +d end')
  await desk.at(3, 0)
  // Enter at offset 0 opens the new task above 'd'; the done mark must stay with the words.
  await desk.keys('Enter')
  assert.equal(await ticks(), 'a b c  +d end', 'a task opened above a ticked one is not ticked, and that one still is')
  assert.deepEqual(desk.said, [])
})

test('what is changed by the pointer far from the caret leaves the desk where it is', async () => {
  const text = 'The old man walked slowly over the bridge and looked for long into the dark water. '.repeat(4)
  const cells = point('table', 'a\u001Fb')
  const top = () => desk.run(async () => {
    // Gives a roll that comes some frames after the change the time to happen before the position
    // is read.
    for (let frames = 0; frames < 6; frames++) await new Promise(done => requestAnimationFrame(done))
    return (window as any).desk.half.desk.scrollTop as number
  })
  // A tick, a table column's edge dragged and a column's grip pressed. The sixty paragraphs have
  // indexes 0 to 59, so the first task is block 60.
  for (const act of [() => desk.clickOn('p[data-block="60"] .tick'), () => desk.drag('.tsplit', 40, 0), () => desk.clickOn('.tgrip-col')]) {
    await desk.show(...Array.from({ length: 60 }, () => text), task('a'), task('b'), cells, 'end')
    // Sheets still being measured could shift the desk by themselves and spoil the comparison.
    await desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 10)) })
    await desk.at(2, 5)
    await desk.run(() => document.querySelector('.stack > .sheet:last-child')!.scrollIntoView({ block: 'center' }))
    const was = await top()
    await act()
    const now = await top()
    // Some movement is allowed, since pressing first brings the element into view. A jump to the
    // caret in paragraph 2 would be far longer.
    assert.ok(Math.abs(now - was) < 900, `${act}: from ${was} to ${now}`)
  }
})
