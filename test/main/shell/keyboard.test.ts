/*
 * Checks that the report of a stolen keyboard comes from the view that took it. A click gives the
 * working page the keyboard, a timer in the middle of three views then calls focus on a frame
 * outside its own again and again, and the list of reports is compared after each of two rounds.
 */
import assert from 'node:assert/strict'
import { setTimeout as pause } from 'node:timers/promises'
import { test } from 'node:test'
import { drivingOf } from '../../../src/main/shell/driving'
import { openBench, PAGE } from '../../kit/shell'

test('a page that sends the keyboard away from others is found among those that do not', async t => {
  const { shell, hands } = await openBench(t, { '/': PAGE('<input>') })
  const options = { script: '', size: { width: 800, height: 600 } }
  const working = shell.window({ ...options, name: 'working' })
  const hidden = shell.window({ ...options, name: 'chooser' })
  working.show()
  working.forward()
  const views = ['good.map', 'mean.eye', 'good.list'].map(name => shell.view(working, { name, script: '' }))
  await Promise.all([working, hidden, ...views].map(({ page }) => page.load('/')))
  const found: string[] = []
  const mean = views[1]!
  for (const view of views) {
    view.place({ x: 500, y: 300, width: 100, height: 100 })
    view.show()
    view.page.on('snatching', () => found.push(view === mean ? 'the right one' : 'another'))
  }
  const there = hands(working.page)
  const road = drivingOf(shell)
  // To the stage around all pages, and to a window that is out of sight.
  for (const [at, way] of ['parent', 'parent[1]'].entries()) {
    await there.click('input')
    await road.order(mean.page.id, 'Runtime.evaluate', { expression: `clearInterval(window.theft); theft = setInterval(() => ${way}.focus(), 20)` })
    // Waits up to ten seconds, 200 times 50 ms, for this round's report.
    for (let times = 0; found.length <= at && times < 200; times++) await pause(50)
    await road.order(mean.page.id, 'Runtime.evaluate', { expression: 'clearInterval(theft)' })
    // One entry after the first round and two after the second: a repeated report fails here just
    // like one from another view.
    assert.deepEqual(found, Array(at + 1).fill('the right one'))
    // No click comes in between, so the keyboard has to return to the working page by itself.
    await there.waitFor(() => document.hasFocus())
  }
})
