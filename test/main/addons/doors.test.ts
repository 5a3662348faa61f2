/*
 * Drives the add-on doors against real files in one data folder: installing, switching, updating
 * and removing, then permissions, the values a volume keeps for add-ons, and the colour a theme
 * gives the first window. The hooks behind the doors are replaced by recorders, so a test can read
 * from `done` what was called and how things stood then. The tests share folder, settings and
 * `done`, so each has to leave them fit for the next.
 */
import assert from 'node:assert/strict'
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { bookSettingsOf, needsOf } from '../../../src/main/addons/packages'
import { addonDoors, findAddons, tuneBook } from '../../../src/main/doors/addons'
import { layBehind } from '../../../src/main/doors/behind'
import { load } from '../../../src/main/settings'
import { backdrop } from '../../../src/main/windows/backdrop'
import { nothing } from '../doors/nothing'
import { openStage } from '../doors/stage'
import { openRoom, volume } from '../library/room'
import { archive, codeOf, manifest, need, openShelf } from './room'

const { page } = openStage()
const { addon } = addonDoors
const room = openRoom()
const shelf = openShelf({ data: join(room.root, 'data') })
load(join(room.root, 'data'))

const done: unknown[][] = []
/**
 * The permissions and the folder are read at the moment of the call, not at the assertion. That is
 * how an entry proves order: `null` beside a folder still listed means the permission went before
 * the files did.
 */
const record = (what: string) => (name: string) => { done.push([what, name, needsOf(name), shelf.folder()]) }
layBehind({ addons: { ...nothing.addons, drop: record('drop'), wake: record('wake'), forget: record('forget') } })

test('whatever runs of an add-on ends before its folder moves, and may run again only afterwards', async () => {
  shelf.lay('addons/maps.atlas/addon.json', manifest())
  await addon.toggle(page, 'maps.atlas', true)
  // `splice(0)` hands over the entries and empties the list, so each assertion sees only what came
  // since the last. An empty list of needs belongs to an add-on that is on and asks for nothing;
  // `null` to one that may not run.
  assert.deepEqual(done.splice(0), [['wake', 'maps.atlas', [], ['maps.atlas']]])
  await addon.toggle(page, 'maps.atlas', false)
  assert.deepEqual(done.splice(0), [['drop', 'maps.atlas', null, ['maps.atlas']]], 'the permission goes first')
  await addon.toggle(page, 'maps.atlas', true)
  done.length = 0

  const looked = await addon.inspect(page, shelf.lay('a.zip', archive({ version: '2.0.0' })), null) as any
  // The inspection is called first and is still under way when the install arrives, which is
  // therefore answered `busy`. The ticket survives this and the stale try with -1, for the same
  // one installs the update below.
  const [, early] = await Promise.all([addon.inspect(page, shelf.lay('none.zip', ''), null), addon.install(page, looked.offer.ticket)])
  assert.deepEqual([codeOf(early), codeOf(await addon.install(page, -1)), done], ['busy', 'stale', []], 'what does not come in takes nothing down')
  const [updated, removed] = await Promise.all([addon.install(page, looked.offer.ticket), addon.remove(page, 'maps.atlas')])
  assert.deepEqual(['addon' in updated, codeOf(removed), shelf.folder()], [true, 'busy', ['maps.atlas']], 'what is pressed meanwhile waits for the update')
  assert.deepEqual(done.splice(0).map(([what]) => what), ['drop', 'wake'])
  // The ticket was used up by the update, so a second install with it must neither stop nor start
  // anything.
  await addon.install(page, looked.offer.ticket)
  assert.deepEqual(done, [])

  await addon.remove(page, 'maps.atlas')
  // `forget` and `drop` still see the folder, `wake` comes when it is gone. The last is called
  // after a removal too, though the add-on has no permission left.
  assert.deepEqual(done.splice(0), [['forget', 'maps.atlas', null, ['maps.atlas']], ['drop', 'maps.atlas', null, ['maps.atlas']], ['wake', 'maps.atlas', null, []]])
  shelf.lay('addons/program/x', '')
  assert.deepEqual([await addon.remove(page, 'program'), done], [{ name: 'program' }, []])

  const first = await addon.inspect(page, shelf.lay('a.zip', archive()), null) as any
  shelf.lay('addons/maps.atlas/addon.json', manifest())
  const [gone, back] = await Promise.all([addon.remove(page, 'maps.atlas'), addon.install(page, first.offer.ticket)])
  assert.deepEqual([gone, codeOf(back), shelf.folder()], [{ name: 'maps.atlas' }, 'busy', []], 'nothing comes into a folder that is going')
})

test('what was laid by hand is switched on only once its permissions were seen, and again where another version lies there', async () => {
  const lay = (version: string, ...needs: string[]) => shelf.lay('addons/maps.globe/addon.json', manifest({ id: 'maps.globe', version, needs: needs.map(one => need(one)) }))
  // Answers the needs the door wants confirmed, or else whether the add-on is now on. `seen`
  // stands for the permissions the author was shown.
  const turn = async (on: boolean, seen?: string[]) => {
    const answer = await addon.toggle(page, 'maps.globe', on, seen) as any
    return answer.asks ? answer.asks.manifest.needs.map((entry: { need: string }) => entry.need) : answer.on
  }
  lay('1.0.0', 'net')
  assert.deepEqual([await turn(true), await turn(true, []), needsOf('maps.globe')], [['net'], ['net'], null])
  // Once `net` was confirmed, switching off and on again needs no `seen`.
  assert.deepEqual([await turn(true, ['net']), await turn(false), await turn(true), await turn(false)], [true, false, true, false])
  lay('1.1.0', 'net', 'writing:read')
  // Having seen `net` alone does not cover the added `writing:read`. The order of `seen` does not
  // matter, and the question keeps the manifest's order.
  assert.deepEqual([await turn(true, ['net']), await turn(true, ['writing:read', 'net'])], [['net', 'writing:read'], true])
  // Its files change while it runs.
  lay('1.1.0', 'net', 'writing:read', 'writing:write')
  const row = () => (addon.list() as any).addons[0]
  // The version is still 1.1.0, so the third need alone takes the permission away and sets `grew`,
  // without any toggle in between.
  assert.deepEqual([needsOf('maps.globe'), row().on, row().grew, await turn(true)], [null, false, true, ['net', 'writing:read', 'writing:write']])
  assert.deepEqual([await turn(true, ['net', 'writing:read', 'writing:write']), needsOf('maps.globe')?.length, row().grew], [true, 3, undefined])
  lay('1.2.0', 'net')
  assert.deepEqual(needsOf('maps.globe'), ['net'], 'one that asks for less runs on')
  await turn(false)
  rmSync(shelf.at('addons'), { recursive: true })
  // A plain file in the folder's place makes reading it fail, which is a different case from a
  // folder that is missing.
  shelf.lay('addons', '')
  assert.deepEqual([codeOf(await addon.toggle(page, 'maps.globe', true)), codeOf(await addon.inspect(page, shelf.lay('b.zip', archive()), null))], ['disk', 'disk'], 'a disk that will not say what lies there')
  rmSync(shelf.at('addons'))
})

test('what a volume tells add-ons is written for known volumes alone, and all or nothing of it is taken', () => {
  const { book } = volume(room.root)
  const rows = [{ id: 'far', type: 'switch', label: 'Far', default: true }]
  shelf.lay('addons/maps.atlas/addon.json', manifest({ book: { category: { title: 'World' }, rows } }))
  const values = { 'maps.atlas': { far: false } }
  assert.deepEqual([tuneBook(shelf.data, values), tuneBook(book, { ...values, program: {} }), tuneBook(book, 7)].map(codeOf), ['unknown', 'field', 'field'])
  // The refused calls carried a valid `far: false` as well. That the default `true` still stands
  // shows that no part of them was kept.
  assert.deepEqual(bookSettingsOf('maps.atlas', book), { far: true })
  assert.deepEqual([tuneBook(book, values), bookSettingsOf('maps.atlas', book)], [{ ok: true }, { far: false }])
})

test('the first window stands on the colour of an add-on\'s theme where the author has chosen one', () => {
  const colours = (base: string) => ({ base, desk: '#DED7E8', page: '#FAF7FC', ink: '#2A2530', dim: '#736B80', line: '#E0D9E9', accent: '#6736BF' })
  const night = { base: '#191521', desk: '#131019', page: '#1E1A25', ink: '#E8E2F1', dim: '#8D8499', line: '#2D2637', accent: '#B193E7' }
  shelf.lay('addons/maps.sea/addon.json', manifest({ id: 'maps.sea', themes: [{ id: 'sea', name: 'Sea', light: colours('#E9E4F0'), dark: night }] }))
  shelf.lay('addons.json', { format: 1, addons: { 'maps.sea': { on: true } } })
  shelf.lay('settings.json', { theme: 'maps.sea/sea' })
  // Settings were first loaded before this theme was written, so they have to be read again.
  load(shelf.data)
  findAddons(shelf.data)
  // With `false` as the answer the light set is taken, and of it the `base`: #E9E4F0, not the dark
  // #191521.
  assert.equal(backdrop(() => false), '#E9E4F0')
})
