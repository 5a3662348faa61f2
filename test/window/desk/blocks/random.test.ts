/*
 * Strikes random keys on a chapter of mixed blocks and looks after every key whether sheets and
 * chapter still agree and the caret is still there. After 80 keys everything is undone, and the
 * blocks must equal those from before. Each failure names its seed and the keys struck so far, so
 * a run can be repeated with SEED.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Block } from '../../../../src/common/editor'
import { openThings } from './page'

const KEYS = [
  'ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Home', 'End', 'Backspace', 'Delete', 'Enter', 'Shift+Enter', 'Tab', 'Shift+Tab', 'Ctrl+Enter', '«x»', '«a b»',
  'Ctrl+z', 'Shift+ArrowRight', 'Shift+ArrowLeft', 'Shift+ArrowDown', '«- »', '«/ta»', 'Escape',
]
const BLOCKS: (string | Partial<Block>)[] = [
  'one two', { image: '0123456789abcdef.png', ratio: '3:1', width: 30 }, { rule: true }, { form: 'table', runs: [{ t: 'a\u001Fb\u001F\u001Fd' }] },
  { form: 'todo', runs: [{ t: 'task' }] }, { form: 'ul', runs: [{ t: 'point' }] }, { rule: true }, 'end',
]

test('whatever keys fall on pictures, rules, tables and lists, the sheets say what the chapter says and all of it comes back', { timeout: 300_000 }, async t => {
  const desk = await openThings()
  t.after(() => desk.close())
  const first = Number(process.env.SEED) || Date.now() % 100_000
  for (let seed = first; seed < first + (Number(process.env.SEEDS) || 4); seed++) {
    let state = seed * 7919
    // A generator of its own makes a seed give the same keys each time, which `Math.random`
    // cannot. The products stay far below 2^53 and so are exact; the result is a whole number from
    // 0 to `most` - 1.
    const random = (most: number) => Math.floor((state = state * 48271 % 2147483647) / 2147483647 * most)
    await desk.show(...BLOCKS)
    const before = await desk.blocks()
    const struck: string[] = []
    const sound = async () => assert.equal(await desk.run(() => {
      const { desk, writing, disagreement } = window as any
      // Tab leaves the sheet where it means nothing there.
      if (document.activeElement !== desk.view.stack) desk.view.stack.focus()
      return disagreement() || (writing.cursorPlace() ? '' : 'the caret is lost')
    }), '', `seed ${seed}: ${struck.join(' ')}`)
    for (let stroke = 0; stroke < 80; stroke++) {
      struck.push(KEYS[random(KEYS.length)])
      await desk.keys(struck.at(-1)!)
      await sound()
    }
    // A list left open by '/ta' is closed first, so that the undo keys reach the chapter.
    await desk.keys('Escape')
    // Goes by the steps that are left, since many keys change nothing and make none.
    while (await desk.run(() => (window as any).writing.textUndone().length)) await desk.keys('Ctrl+z')
    await sound()
    assert.deepEqual(await desk.blocks(), before, `seed ${seed}: ${struck.join(' ')}`)
  }
  assert.deepEqual(desk.said, [])
})
