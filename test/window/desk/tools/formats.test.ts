import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Place, Run } from '../../../../src/common/editor'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

const runs = (block = 0): Promise<Run[]> => desk.run(block => (window as any).desk.view.openDoc.blocks[block].runs, block)
const select = (from: Place, to: Place) => desk.run((from, to) => { (window as any).writing.setRange(from, to) }, from, to)
const range = () => desk.run(() => (window as any).range())

test('the format keys set a mark over a passage, take it off again, and one undo gives each back', async () => {
  await desk.show('one two three')
  await select([0, 4], [0, 7])
  await desk.keys('Ctrl+b')
  assert.deepEqual(await runs(), [{ t: 'one ' }, { t: 'two', b: true }, { t: ' three' }])
  assert.deepEqual(await range(), [[0, 4], [0, 7]], 'the passage stays selected')
  await select([0, 0], [0, 7])
  await desk.keys('Ctrl+b')
  assert.deepEqual(await runs(), [{ t: 'one two', b: true }, { t: ' three' }], 'bold in part becomes bold throughout')
  await desk.keys('Ctrl+b Ctrl+Shift+d Ctrl+i Ctrl+u')
  assert.deepEqual(await runs(), [{ t: 'one two', i: true, u: true, d: true }, { t: ' three' }])
  await desk.keys('Ctrl+z Ctrl+z Ctrl+z Ctrl+z')
  assert.deepEqual(await runs(), [{ t: 'one two', b: true }, { t: ' three' }])
  await desk.keys('Ctrl+d')
  assert.deepEqual(await runs(), [{ t: 'one two', b: true }, { t: ' three' }])
})

test('at a bare caret a mark waits for the next letter, and the right arrow leads out of it', async () => {
  await desk.show('a')
  await desk.at(0, 1)
  await desk.keys('Ctrl+b Ctrl+i')
  assert.deepEqual(await runs(), [{ t: 'a' }])
  await desk.keys('«"bc»')
  assert.deepEqual(await runs(), [{ t: 'a' }, { t: '“bc', b: true, i: true }])
  await desk.keys('ArrowRight «d»')
  assert.deepEqual(await runs(), [{ t: 'a' }, { t: '“bc', b: true, i: true }, { t: 'd' }])
  await desk.keys('Ctrl+b ArrowLeft «e»')
  assert.deepEqual((await runs()).map(run => run.t), ['a', '“bce', 'd'], 'a step of the caret lets the armed mark go')
})

test('alignment takes the paragraphs a range touches; the one in force is no step', async () => {
  await desk.show('one', 'two', 'three')
  await select([0, 1], [1, 1])
  await desk.keys('Ctrl+e Ctrl+e')
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks.map((block: any) => block.align ?? '')), ['center', 'center', ''])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks.map((block: any) => block.align ?? '')), ['', '', ''])
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
})
