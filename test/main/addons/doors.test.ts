import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { bookSettingsOf, needsOf } from '../../../src/main/addons/packages'
import { addonDoors, tuneBook } from '../../../src/main/doors/addons'
import { behind, layBehind } from '../../../src/main/doors/behind'
import { load } from '../../../src/main/settings'
import { openStage } from '../doors/stage'
import { openRoom, volume } from '../library/room'
import { archive, codeOf, manifest, openShelf } from './room'

const { page } = openStage()
const { addon } = addonDoors
const room = openRoom()
const shelf = openShelf({ data: join(room.root, 'data') })
load(join(room.root, 'data'))

const done: unknown[][] = []
const record = (what: string) => (name: string) => { done.push([what, name, needsOf(name), shelf.folder()]) }
layBehind({ addons: { ...behind.addons, drop: record('drop'), wake: record('wake'), forget: record('forget') } })

test('whatever runs of an add-on ends before its folder moves, and may run again only afterwards', async () => {
  shelf.lay('addons/maps.atlas/addon.json', manifest())
  await addon.toggle(page, 'maps.atlas', true)
  assert.deepEqual(done.splice(0), [['wake', 'maps.atlas', [], ['maps.atlas']]])
  await addon.toggle(page, 'maps.atlas', false)
  assert.deepEqual(done.splice(0), [['drop', 'maps.atlas', null, ['maps.atlas']]], 'the permission goes first')
  await addon.toggle(page, 'maps.atlas', true)
  done.length = 0

  const looked = await addon.inspect(page, shelf.lay('a.zip', archive({ version: '2.0.0' })), null) as any
  await addon.install(page, looked.offer.ticket)
  assert.deepEqual(done.splice(0).map(([what]) => what), ['drop', 'wake'])
  await addon.install(page, looked.offer.ticket)
  assert.deepEqual(done, [])

  await addon.remove(page, 'maps.atlas')
  assert.deepEqual(done.splice(0), [['forget', 'maps.atlas', null, ['maps.atlas']], ['drop', 'maps.atlas', null, ['maps.atlas']], ['wake', 'maps.atlas', null, []]])
  shelf.lay('addons/program/x', '')
  assert.deepEqual([await addon.remove(page, 'program'), done], [{ name: 'program' }, []])
})

test('what a volume tells add-ons is written for known volumes alone, and all or nothing of it is taken', () => {
  const { book } = volume(room.root)
  const rows = [{ id: 'far', type: 'switch', label: 'Far', default: true }]
  shelf.lay('addons/maps.atlas/addon.json', manifest({ book: { category: { title: 'World' }, rows } }))
  const values = { 'maps.atlas': { far: false } }
  assert.deepEqual([tuneBook(shelf.data, values), tuneBook(book, { ...values, program: {} }), tuneBook(book, 7)].map(codeOf), ['unknown', 'field', 'field'])
  assert.deepEqual(bookSettingsOf('maps.atlas', book), { far: true })
  assert.deepEqual([tuneBook(book, values), bookSettingsOf('maps.atlas', book)], [{ ok: true }, { far: false }])
})
