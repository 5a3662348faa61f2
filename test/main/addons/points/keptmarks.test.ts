/*
 * Checks when the marks an add-on laid on tiles outlive the page that laid them. Each round lays
 * one mark, takes the add-on down and then sends 'woken'. The rounds share one host and one
 * add-on, and differ in what happens before the take-down: nothing, 'forgotten', or a switch-off.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { register, tellPoints } from '../../../../src/main/addons/host'
import { tileMarks } from '../../../../src/main/addons/points/marks'
import { drop } from '../../../../src/main/addons/services/register'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { openPoints } from './room'

test('an add-on\'s marks stand again after its update, and not once it was switched off or removed', async () => {
  const host = await openPoints()
  const doors = new Map<string, (from: object, ...args: unknown[]) => Promise<unknown>>()
  // This desktop only collects the handlers passed to answer, and marked() later calls the one for
  // 'host.mark' with the surface's page as sender.
  useDesktop({ windows: () => [], hear() {}, answer: (kind: string, door: any) => doors.set(kind, door) } as any)
  register()
  host.addon('my.map', { needs: ['workspace', 'writing:read'].map(need => ({ need, why: 'Draws.' })) })
  const marks = { '0123456789abcdef': { badge: 'New' } }
  const standing = () => tileMarks.entries().map(({ marks }) => marks)
  const marked = async () => {
    const surface = host.surface('my.map', 'workspace')
    await doors.get('host.mark')!(surface.page, marks)
    assert.deepEqual(standing(), [marks])
    return surface
  }
  // No mark may stand after this, even in the first round, where 'woken' brings it back.
  const takeDown = (surface: { end(): void }) => {
    surface.end()
    drop('my.map')
    tellPoints('dropped', 'my.map')
    assert.deepEqual(standing(), [])
  }

  takeDown(await marked())
  tellPoints('woken', 'my.map')
  assert.deepEqual(standing(), [marks])

  const removed = await marked()
  tellPoints('forgotten', 'my.map')
  takeDown(removed)
  tellPoints('woken', 'my.map')
  assert.deepEqual(standing(), [])

  const off = await marked()
  host.turn('my.map', false)
  takeDown(off)
  host.turn('my.map', true)
  tellPoints('woken', 'my.map')
  assert.deepEqual(standing(), [])
})
