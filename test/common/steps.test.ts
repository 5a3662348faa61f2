/*
 * Exercises the undo and redo stacks of stepsOf. The callback applies a step and answers what
 * stood before, which becomes the step for the opposite direction, or false if nothing was
 * applied. Callbacks may be synchronous or return promises; in the second case later calls have to
 * wait their turn.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { STEP_DEPTH, stepsOf } from '../../src/common/steps'

/** A text under a stack of snapshots: applying one puts it up and answers what stood. */
function snapshots(text: string) {
  const held = { text, refuse: false }
  const steps = stepsOf<string>(step => {
    if (held.refuse) return false
    const stood = held.text
    held.text = step
    return stood
  })
  // The old text is pushed before it is replaced, since a step holds what to return to.
  const write = (text: string) => { steps.push(held.text); held.text = text }
  return { held, steps, write }
}

test('steps go back and forth, and a new one forgets what was ahead', () => {
  const { held, steps, write } = snapshots('a')
  assert.equal(steps.undo(), false)
  for (const text of ['b', 'c', 'd']) write(text)
  assert.equal(steps.undo(), 'c')
  assert.equal(steps.undo(), 'b')
  assert.equal(steps.redo(), 'c')
  assert.equal(held.text, 'c')
  write('e')
  assert.equal(steps.redo(), false)
  // The redo to 'c' left 'a' and 'b' behind and 'd' ahead; writing 'e' pushes 'c' and drops 'd'.
  assert.deepEqual([steps.back, steps.ahead], [['a', 'b', 'c'], []])
})

test('a step that is 0 is a step', () => {
  const steps = stepsOf<number>(step => 7 - step)
  steps.push(0)
  // Only false means failure. A truthiness check would take the step 0 for one that was refused.
  assert.equal(steps.undo(), 0)
  assert.deepEqual(steps.ahead, [7])
})

test('only the newest steps are kept', () => {
  const { steps } = snapshots('')
  // Pushes one step more than the depth, from '0' upwards, so exactly the oldest, '0', must go.
  for (let count = 0; count <= STEP_DEPTH; count++) steps.push(String(count))
  assert.equal(steps.back.length, 200)
  assert.equal(steps.back[0], '1')
})

test('a step that was not applied stays and is tried again', async () => {
  const { held, steps, write } = snapshots('a')
  write('b')
  held.refuse = true
  assert.equal(steps.undo(), false)
  held.refuse = false
  assert.equal(steps.undo(), 'a')

  // Three attempts at one step: refused, thrown, applied. Only the third may take 'cover' off the
  // stack.
  const answers: (() => Promise<string | false>)[] = [async () => false, async () => { throw new Error('disk') }, async () => 'back']
  const later = stepsOf<string>(() => answers.shift()!())
  later.push('cover')
  assert.equal(await later.undo(), false)
  await assert.rejects(async () => later.undo(), /disk/)
  assert.deepEqual(later.back, ['cover'])
  assert.equal(await later.undo(), 'cover')
  assert.deepEqual([later.back, later.ahead], [[], ['back']])
})

test('what is asked while a step is under way comes after it', async () => {
  const applied: string[] = []
  const steps = stepsOf<string>(async step => {
    applied.push(step)
    await new Promise(done => setTimeout(done, 5))
    return `-${step}`
  })
  steps.push('a')
  steps.push('b')
  // Neither undo is awaited, so 'c' is pushed while 'b' is still being applied. The second undo
  // must nevertheless take 'a', not 'c'. The push then clears what was ahead, which is why only
  // '-c' remains there at the end.
  const walks = [steps.undo(), steps.undo()]
  steps.push('c')
  const last = steps.undo()
  assert.deepEqual(await Promise.all([...walks, last]), ['b', 'a', 'c'])
  assert.deepEqual(applied, ['b', 'a', 'c'])
  assert.deepEqual([steps.back, steps.ahead], [[], ['-c']])
})
