import assert from 'node:assert/strict'
import { test } from 'node:test'
import { addContext, addInsert, addMenu, addTool, commands, contextEntries, insertEntries, menuEntries, runContext, toolEntries } from '../../../../src/main/addons/points'
import { openPoints } from './room'

const PANEL = { panel: { icon: 'map', label: 'Map', about: 'A map.' } }
/**
 * The helpers from here to insert() each give a description that is accepted as it is. The extra
 * fields are spread last, so a case changes just what it is about: row({ label: '' }) is wrong in
 * its label alone.
 */
const row = (more: object = {}) => ({ on: 'sheet', id: 'aa', label: 'Count', icon: 'map', ...more })
const bar = (more: object = {}) => ({ menu: 'file', id: 'aa', label: 'Count', icon: 'map', ...more })
const tool = (more: object = {}) => ({ id: 'aa', label: 'Count', icon: 'map', group: 'form', ...more })
const insert = (more: object = {}) => ({ id: 'aa', label: 'Count', icon: 'map', ...more })
const item = (id = 'bb', more: object = {}) => ({ id, label: 'One', ...more })
/**
 * many(3, at => at + 10) gives 10, 11 and 12.
 */
const many = <T>(count: number, make: (at: number) => T) => Array.from({ length: count }, (_, at) => make(at))
/**
 * The lists also hold the program's own entries; the slash in the id picks out those of add-ons.
 */
const added = (entries: { id: string }[]) => entries.filter(({ id }) => id.includes('/'))

test('a row is held to its form, and a refusal names the call and what is wrong', async () => {
  const host = await openPoints()
  host.addon('my.map', PANEL)
  const { page } = host.surface('my.map', 'panel')
  // Each case holds the call, the description and the expected message. A string has to be the
  // whole message of a TypeError. A pattern is tried on the error as text, which starts with its
  // name, so one that opens with a colon also pins where the message begins.
  const refused: [(id: string, description: unknown, where: any, kind?: any) => void, unknown, string | RegExp][] = [
    [addContext, null, 'context.add(): the entry is not an entry'],
    [addContext, row({ run: null }), 'context.add(): the entry carries a field "run" that is not on, id, label, icon, group, checked, when, items or run'],
    [addContext, row({ id: 'A' }), /the entry has no id/], [addContext, row({ label: '' }), /the entry has no label/], [addContext, row({ icon: 'Map' }), /not a Material Symbols name/],
    [addContext, row({ icon: undefined }), /the entry has no icon/], [addContext, row({ when: true }), /carries when, which only an editor\.js/], [addContext, row({ checked: 'ask' }), /checked of the entry is true or false/],
    [addContext, row({ on: [] }), /on is a place, or a list of 1 to 20 different/], [addContext, row({ on: ['sheet', 'sheet'] }), /different places/], [addContext, row({ on: 'element:' }), /"element:" is no place/],
    [addContext, row({ on: ['tree.chapter', 'sheet'], group: 'edit' }), 'context.add(): group "edit" stands at tree.chapter and tree.section, not at sheet'],
    [addContext, row({ on: 'tree.chapter', group: 'role' }), /there is no group "role" — the program's are edit and move,/],
    [addContext, row({ on: 'tree.chapter', group: 'move', items: [item()] }), /an entry with items stands in no group/],
    [addContext, row({ items: [] }), /items is a list of 1 to 20/], [addContext, row({ items: [item()], checked: true }), /has no checked/], [addContext, row({ items: [item(), item()] }), /two items carry the same id/],
    [addContext, row({ items: [item(), item('cc', { on: 'sheet' })] }), /items\[1\] carries a field "on" that is not id, label, icon, checked, when or run/],
    [addMenu, bar({ menu: 'edit' }), 'menu.add(): there is no menu "edit" in the bar — it has project, file, view, and an add-on lays no menu of its own'],
    [addMenu, bar({ key: '', items: [item()] }), /an entry with items has no key/], [addMenu, bar({ key: 'Shift+A' }), /: menu\.add\(\): "Shift\+A" is no shortcut/],
    [addTool, tool({ group: 'formatting' }), 'tools.add(): there is no group "formatting" in the palette — it has back, type, mark, align, line, form, view, file, order'],
    [addTool, tool({ icon: 'quote_block' }), /a sign of the program's own/], [addTool, tool({ hold: 'yes' }), /hold is true or false/], [addTool, tool({ active: null }), /a function of the place only in editor\.js/],
    [addTool, tool({ id: '' }), /: tools\.add\(\): the tool has no id/],
    [addInsert, insert({ icon: 'done' }), /"done" is the tick/], [addInsert, insert({ also: ['two words'] }), /also is a list/], [addInsert, insert({ also: many(21, at => `w${at}`) }), /also is a list/],
  ]
  for (const [add, description, message] of refused) assert.throws(() => add('my.map', description, page, 'panel'), typeof message === 'string' ? { name: 'TypeError', message } : message)
  // A refused description leaves nothing behind in the four lists, and the next line checks the
  // same for shortcuts.
  assert.deepEqual([contextEntries, menuEntries, toolEntries, insertEntries].flatMap(entries => added(entries())), [])
  assert.equal(commands().some(({ owner }) => owner), false)
  // Entries from an editor script pass 'editor' where a panel passes its page. The same place is
  // accepted from the panel on the next line.
  assert.throws(() => addContext('my.map', row({ on: 'library.tile' }), 'editor'), /where no editor\.js runs/)
  addContext('my.map', row({ on: ['library.tile', 'element:image', 'element:my.map/flag'] }), page, 'panel')
  // Both values were refused from a panel above. They stand for functions that are asked as the
  // row shows, which only an editor script can offer.
  addContext('my.map', row({ id: 'cc', checked: 'ask', when: true }), 'editor')
  addTool('my.map', tool({ active: 'ask', hold: false }), 'editor')
  // Fields left out are listed as null or false, and a single place becomes a list of one.
  assert.deepEqual(added(contextEntries()), [
    { id: 'my.map/aa', owner: 'my.map', name: 'aa', label: 'Count', icon: 'map', editor: false, when: false, checked: null, items: null, on: ['library.tile', 'element:image', 'element:my.map/flag'], group: null },
    { id: 'my.map/cc', owner: 'my.map', name: 'cc', label: 'Count', icon: 'map', editor: true, when: true, checked: 'ask', items: null, on: ['sheet'], group: null },
  ])
  assert.deepEqual(added(toolEntries()), [{ id: 'my.map/aa', owner: 'my.map', name: 'aa', label: 'Count', icon: 'map', editor: true, when: false, checked: null, items: null, group: 'form', hold: false, active: 'ask' }])
})

test('a word of the insert list has one owner, and the program had its first', async () => {
  const host = await openPoints()
  host.addon('my.map', PANEL)
  host.addon('my.other', PANEL)
  const { page } = host.surface('my.map', 'panel')
  // Words come from the labels in both languages and from "also", in small letters. That makes
  // rasterbild, mosaic, picture, raster and kachel; picture and raster already belong to the
  // program's image and table, so three are left.
  addInsert('my.map', insert({ label: { de: 'Rasterbild', en: 'Mosaic picture' }, also: ['raster', 'Kachel'] }), page, 'panel')
  addInsert('my.map', insert({ id: 'cc', also: ['kachel'] }), page, 'panel')
  // Both of its words, count and kachel, are held by the other add-on, so it ends with none, but
  // the entry itself still stands.
  addInsert('my.other', insert({ also: ['kachel'] }), 'editor')
  const words = Object.fromEntries(added(insertEntries()).map(entry => [entry.id, (entry as any).words]))
  assert.deepEqual(words, { 'my.map/aa': ['rasterbild', 'mosaic', 'kachel'], 'my.map/cc': ['count', 'kachel'], 'my.other/aa': [] })
  // Sharing kachel between two entries of one add-on brings no warning.
  assert.deepEqual(host.log('my.map'), ['WARN  register insert "picture" is taken by image, so my.map/aa does not get it', 'WARN  register insert "raster" is taken by table, so my.map/aa does not get it'])
})

test('rows keep their places over a start, and give room to what a new version lays', async t => {
  // Rows that are not laid again go after a delay, and the mocked clock lets the test pass it at
  // once.
  t.mock.timers.enable({ apis: ['setTimeout'] })
  const host = await openPoints()
  host.addon('my.map', PANEL)
  const names = () => added(contextEntries()).map(({ id }) => id.split('/')[1])
  const first = host.surface('my.map', 'panel')
  // These are n10 to n29, which fills the limit of 20, so the next row is refused with a
  // RangeError.
  for (const at of many(20, at => at + 10)) addContext('my.map', row({ id: `n${at}` }), first.page, 'panel')
  assert.throws(() => addContext('my.map', row({ id: 'more' }), first.page, 'panel'), { name: 'RangeError' })
  // The menu counts for itself: this is accepted although the context rows are full.
  addMenu('my.map', bar({ key: 'F7' }), first.page, 'panel')
  assert.equal(commands().find(({ id }) => id === 'my.map/aa')?.key, 'F7')
  first.end()
  // The rows outlast the page that laid them.
  assert.equal(names().length, 20)

  // The pick of a row that stands from the last start reaches the page that lays it again.
  runContext('my.map/n12', null, { on: 'sheet' })
  // This pick names an item, but the row has none, so only the pick before it reaches the new
  // page.
  runContext('my.map/n12', 'none', { on: 'desk' })
  const second = host.surface('my.map', 'panel')
  // n12 to n31 are laid now. Eighteen of them take over standing rows and two are new; with n10
  // and n11 still there that makes 22, so old rows do not count against the limit of the new page.
  for (const at of many(20, at => at + 12)) addContext('my.map', row({ id: `n${at}` }), second.page, 'panel')
  assert.deepEqual(second.heard, [['picked.context', 'n12', null, { on: 'sheet' }]])
  assert.equal(names().length, 22)
  t.mock.timers.tick(5000)
  // After the delay, what the second page did not lay again is gone: n10, n11 and the menu row.
  assert.deepEqual(names(), many(20, at => `n${at + 12}`))
  assert.deepEqual(added(menuEntries()), [])
  host.turn('my.map', false)
  runContext('my.map/n12', null, {})
  // With the add-on switched off, the pick is not passed on, though its page is still up.
  assert.equal(second.heard.length, 1)
  second.end()
})
