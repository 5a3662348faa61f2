/*
 * Checks the shortcuts and context entries that add-ons lay: which keys are given, how long
 * entries stay and which page hears a press. Entries are laid for a page with addKey and
 * addContext, then read back through commands() and contextEntries() or from the messages the page
 * heard. In between, the tests end pages, drop the owner and send events with tellPoints, since
 * what was laid has to outlive its page and a restart. Owner and short id together name a command,
 * as in 'my.map/one'.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { grants, sources, tellPoints } from '../../../../src/main/addons/host'
import { drop } from '../../../../src/main/addons/services/register'
import { addContext, addKey, commands, contextEntries, runContext, runKey } from '../../../../src/main/addons/points'
import { openPoints } from './room'

const PANEL = { panel: { icon: 'map', label: 'Map', about: 'A map.' } }
/**
 * Gives the key each shortcut of one owner holds, under its short id: 'my.map/tree' is cut at the
 * slash to 'tree'. An empty string means that the shortcut stands without a key.
 */
const keysOf = (owner: string) => Object.fromEntries(commands().filter(one => one.owner === owner).map(({ id, key }) => [id.split('/')[1], key]))
const key = (id: string, key: unknown, more = {}) => ({ id, key, label: 'Count', ...more })

test('a key that is taken, types or moves is not given, and the shortcut stands without it', async () => {
  const host = await openPoints()
  host.addon('my.map', PANEL)
  host.addon('my.other', PANEL)
  const { page } = host.surface('my.map', 'panel')
  const lay = (name: string, wanted: string) => addKey('my.map', key(name, wanted), page, 'panel')
  // The order counts: 'mine' gets Ctrl+Shift+M first, so 'again' is left without it. 'none' asks
  // for no key and therefore causes no warning, which leaves five lines in the log below.
  for (const [name, wanted] of [['tree', 'F9'], ['undo', 'Ctrl+Z'], ['altgr', 'Ctrl+Alt+Q'], ['word', 'Ctrl+Shift+Backspace'], ['free', 'Ctrl+Alt+F7'], ['mine', 'Ctrl+Shift+M'], ['again', 'Ctrl+Shift+M'], ['none', '']]) lay(name!, wanted!)
  assert.deepEqual(keysOf('my.map'), { tree: '', undo: '', altgr: '', word: '', free: 'Ctrl+Alt+F7', mine: 'Ctrl+Shift+M', again: '', none: '' })
  addKey('my.other', key('theirs', 'Ctrl+Shift+M'), 'editor')
  assert.deepEqual(keysOf('my.other'), { theirs: '' })
  // 'theirs' was laid with 'editor' where the others pass a page, and runKey hands that word back.
  // It also runs although its key was refused.
  assert.equal(runKey('my.other/theirs'), 'editor')
  assert.deepEqual(host.log('my.map'), [
    'WARN  register keys "F9" is taken by tree, so my.map/tree does not get it',
    'WARN  register keys "Ctrl+Z" is fixed for undo, so my.map/undo does not get it',
    'WARN  register keys "Ctrl+Alt+Q" is AltGr on keyboards that have it (the German among them), types a character there and never arrives as a shortcut, so my.map/altgr does not get it',
    'WARN  register keys "Ctrl+Shift+Backspace" moves or deletes in the text, so my.map/word does not get it',
    'WARN  register keys "Ctrl+Shift+M" is taken by my.map/mine, so my.map/again does not get it',
  ])
  const refused: [unknown, RegExp][] = [
    [null, /wants a shortcut/], [key('aa', 'F7', { when: true }), /a field "when" that is not/], [key('A', 'F7'), /id has to be/], [key('aa', 'Shift+A'), /"Shift\+A" is no shortcut/],
    [key('aa', 'Ctrl+a'), /no shortcut/], [{ id: 'aa', label: 'x' }, /"undefined" is no shortcut/], [key('aa', 'F7', { label: 'a'.repeat(41) }), /label has to be/],
  ]
  for (const [description, why] of refused) assert.throws(() => addKey('my.map', description, page, 'panel'), why)
  // Eight shortcuts stand from the list above, so 8 to 19 add twelve and reach exactly 20. A
  // refused description that left an entry behind would make this loop throw.
  for (let count = 8; count < 20; count++) lay(`more-${count}`, '')
  assert.throws(() => lay('one-more', ''), { name: 'RangeError', message: 'keys.add(): an add-on has at most 20 shortcuts' })
  // Laying an id that already stands replaces it, so this works at the limit too.
  lay('none', 'F7')
  assert.equal(keysOf('my.map').none, 'F7')
})

test('what a surface laid stands at the next start, gives way to who took its key, and goes where it is not laid again', async () => {
  const host = await openPoints()
  host.addon('my.map', PANEL)
  host.addon('my.other', PANEL)
  const first = host.surface('my.map', 'panel')
  for (const [name, wanted] of [['one', 'Ctrl+Shift+M'], ['two', 'F7']]) addKey('my.map', key(name!, wanted), first.page, 'panel')
  // The entries stay after their page has ended, with the keys they were given.
  first.end()
  assert.deepEqual(keysOf('my.map'), { one: 'Ctrl+Shift+M', two: 'F7' })

  host.turn('my.map', false)
  drop('my.map')
  tellPoints('dropped', 'my.map')
  assert.deepEqual(keysOf('my.map'), {})
  const other = host.surface('my.other', 'panel')
  addKey('my.other', key('one', 'F7'), other.page, 'panel')
  // While my.map was off, my.other took F7. Waking brings both shortcuts back, but 'two' without
  // its key.
  host.turn('my.map', true)
  tellPoints('woken', 'my.map')
  assert.deepEqual(keysOf('my.map'), { one: 'Ctrl+Shift+M', two: '' })
  // Who took the key goes, and the key does not come back by itself.
  other.end()
  drop('my.other')
  host.turn('my.other', false)
  drop('my.map')
  // No 'woken' is sent here: granting a copy of the sources after the drop has to be enough for
  // the kept shortcuts to stand.
  grants({ ...sources })
  assert.deepEqual(keysOf('my.map'), { one: 'Ctrl+Shift+M', two: '' })

  const second = host.surface('my.map', 'panel')
  addKey('my.map', key('two', 'F7'), second.page, 'panel')
  // This page laid only 'two' before it ended, so 'one' from the earlier page falls away now. The
  // fresh addKey also gives 'two' its F7, which is free again.
  second.end()
  assert.deepEqual(keysOf('my.map'), { two: 'F7' })
  // After 'forgotten' nothing is kept, so the start that 'begun' announces has nothing to lay.
  tellPoints('forgotten', 'my.map')
  tellPoints('begun')
  assert.deepEqual(keysOf('my.map'), {})
})

test('a press goes to the page that laid the shortcut, and waits for one that is being built', async () => {
  const host = await openPoints()
  host.addon('my.map', PANEL)
  const first = host.surface('my.map', 'panel')
  addKey('my.map', key('one', 'F7'), first.page, 'panel')
  runKey('my.map/one')
  assert.deepEqual(first.heard, [['shortcut', 'one']])
  first.end()
  // No page stands now, so the press has to wait. Laying 'two' does not release it; laying 'one'
  // does, and laying 'one' a second time must not deliver the same press again.
  runKey('my.map/one')
  const second = host.surface('my.map', 'panel')
  addKey('my.map', key('two', ''), second.page, 'panel')
  assert.deepEqual(second.heard, [])
  addKey('my.map', key('one', 'F7'), second.page, 'panel')
  addKey('my.map', key('one', 'F7'), second.page, 'panel')
  assert.deepEqual(second.heard, [['shortcut', 'one']])
  assert.equal(runKey('my.map/gone'), null)
})

test('what two surfaces of an add-on both laid keeps its key over a start, and stands once', async () => {
  const host = await openPoints()
  host.addon('my.map', { ...PANEL, needs: [{ need: 'workspace', why: 'Draws.' }] })
  // Both surfaces lay the id 'one' with the same key. The second must not find the key taken by
  // its own twin, and the label carries the kind so that the last assertion can tell which entry
  // stayed: the workspace's, laid first.
  for (const kind of ['workspace', 'panel'] as const) {
    const { page, end } = host.surface('my.map', kind)
    addKey('my.map', key('one', 'Ctrl+Shift+M'), page, kind)
    addContext('my.map', { id: 'one', on: 'sheet', label: kind, icon: 'map' }, page, kind)
    end()
  }
  drop('my.map')
  tellPoints('begun')
  assert.deepEqual(keysOf('my.map'), { one: 'Ctrl+Shift+M' })
  assert.deepEqual(contextEntries().filter(row => 'owner' in row).map(({ label }) => label), ['workspace'])
})

test('what two surfaces laid is answered by the one whose page still stands', async () => {
  const host = await openPoints()
  host.addon('my.map', { ...PANEL, needs: [{ need: 'workspace', why: 'Draws.' }] })
  const [workspace, panel] = (['workspace', 'panel'] as const).map(kind => {
    const surface = host.surface('my.map', kind)
    addKey('my.map', key('one', 'Ctrl+Shift+M'), surface.page, kind)
    addContext('my.map', { id: 'one', on: 'sheet', label: kind, icon: 'map' }, surface.page, kind)
    return surface
  })
  const press = () => {
    runKey('my.map/one')
    runContext('my.map/one', null, { on: 'sheet' })
  }
  // The panel laid last and hears this press. Once its page has gone, the next press reaches the
  // workspace, so each of them ends up with exactly one shortcut and one context pick.
  press()
  // Its page crashes, and nobody has looked at it since.
  panel!.page.live = false
  tellPoints('gone', panel!.page, 'my.map')
  press()
  const pressed = [['shortcut', 'one'], ['picked.context', 'one', null, { on: 'sheet' }]]
  assert.deepEqual([panel!.heard, workspace!.heard], [pressed, pressed])
  workspace!.end()
  press()
  // With both pages gone the third press reaches neither, and the count stays at the two messages
  // of the second press.
  assert.equal(workspace!.heard.length, 2)
})
