/*
 * Shows a text with a web address in it, presses the address plainly and then with Ctrl held, and
 * after each press looks through what the page has told for an opened address.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openThings } from './page'

test('an address opens with Ctrl held and is text without', async t => {
  const desk = await openThings()
  t.after(() => desk.close())
  await desk.show('See www.lake.example today.')
  const opened = () => desk.run(() => (window as any).told.filter(([kind]: [string]) => kind === 'openWeb').map(([, ...args]: unknown[]) => args.flat()[0]))
  await desk.clickOn('.weblink')
  assert.deepEqual(await opened(), [])
  assert.equal((await desk.caret())![0], 0)
  const [x, y] = await desk.run(() => { const { left, top, width, height } = document.querySelector('.weblink')!.getBoundingClientRect(); return [left + width / 2, top + height / 2] })
  // Modifier 2 is Ctrl in the browser's debugging protocol.
  for (const type of ['mousePressed', 'mouseReleased']) await desk.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1, modifiers: 2 })
  assert.deepEqual(await opened(), ['https://www.lake.example'])
})
