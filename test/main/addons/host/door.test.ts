/*
 * Checks what stands between an add-on and the program: leave for each act, the files its pages
 * are served, and the descriptions it gives of its frame and its dialog. The first two tests
 * depend on state that lives in the modules, namely the grants, whoever answers `tree`, and the
 * map of surfaces, so the order of their steps counts. The last two hand plain objects to
 * functions and need no host.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { grants, serves } from '../../../../src/main/addons/host'
import { ACTS, perform, type Act } from '../../../../src/main/addons/host/acts'
import { asked, frame, saidDialog, spoken } from '../../../../src/main/addons/host/described'
import { surfaces } from '../../../../src/main/addons/host/identity'
import { serveSurface } from '../../../../src/main/addons/host/pages'
import { openHost } from './room'

test('an act is asked of the switch and the manifest each time, and before anybody answers it', async () => {
  // With no needs known for anybody, an act that takes no permission is refused by the switch, and
  // one that takes a permission is refused for lacking it.
  grants({ needsOf: () => null })
  // A refusal is turned into its message, so that answers and refusals can be compared in the same
  // way.
  const refusal = (id: string, act: Act) => { try { return perform(id, act, ['more']) } catch (fault) { return (fault as Error).message } }
  assert.deepEqual([refusal('my.map', 'storeRead'), refusal('my.map', 'tree')], ['addon "my.map" is switched off', 'addon "my.map" has no "writing:read" in needs'])

  const host = await openHost()
  const need = (need: string) => ({ need, why: 'It needs that.' })
  host.addon('my.map', { needs: [need('writing:read'), need('writing:suggest')] })
  // The permission is there now, so what is missing is somebody to answer. Once serves() has named
  // one, it is handed the id in front of the arguments, which gives `my.map` and `more`.
  assert.equal(refusal('my.map', 'tree'), 'addon:tree has nobody to answer it yet')
  serves('tree', (id, ...args) => [id, ...args])
  assert.deepEqual(refusal('my.map', 'tree'), ['my.map', 'more'])
  assert.equal(refusal('my.map', 'netFetch'), 'addon "my.map" has no "net" in needs')
  host.addon('my.plain', {})
  // Without the permission it hears of the permission, whether or not anybody would answer.
  const open = (Object.keys(ACTS) as Act[]).filter(act => !/in needs$/.test(String(refusal('my.plain', act))))
  // These acts take no permission. They may still be refused for another reason, which the filter
  // lets pass.
  assert.deepEqual(open, ['storeRead', 'storeWrite', 'bookStoreRead', 'bookStoreWrite', 'bookSettings', 'settings', 'filesRead', 'filesWrite', 'filesList', 'filesRemove'])
  // The answer for `tree` is still registered, so the refusal can only come from the switch.
  host.turn('my.map', false)
  assert.equal(refusal('my.map', 'tree'), 'addon "my.map" has no "writing:read" in needs')
})

test('a page of an add-on is served its own folder and the program’s shell, and nothing else', async () => {
  const host = await openHost()
  // The add-on brings an addonhost.css of its own, which must lose to the program's. The capitals
  // in BIG.PNG check that the type does not hang on the case of the ending.
  host.addon('my.map', {}, { 'a.js': 'own', 'BIG.PNG': 'picture', 'notes.md': '# no', 'addonhost.css': 'theirs', 'sub/b.css': 'b' })
  host.addon('my.other', {}, { 'secret.js': 'secret' })
  const page = { live: true }
  const from = page as any
  // A page that is not entered among the surfaces gets nothing, not even the root.
  assert.equal(await serveSurface(from, '/'), null)
  surfaces.workspace.set('my.map', { id: 'my.map', kind: 'workspace', view: { page } } as any)
  // A type of null stands for no answer. After the manifest, a file of an unserved kind, a missing
  // one and a bare folder come the ways to the neighbour: dots, a double slash, backslashes and an
  // absolute path. The zero byte puts an allowed ending behind a name that ends earlier.
  const cases: [path: string, type: string | null, body?: RegExp][] = [
    ['/', 'text/html', /<script src="\/addon\.js" defer>/], ['/panel.html', 'text/html', /panel\.js/], ['/a.js', 'text/javascript', /^own$/], ['/BIG.PNG', 'image/png'],
    ['/sub/b.css', 'text/css'], ['/addonhost.css', 'text/css', /border-box/], ['/notes.md', null], ['/addon.json', null], ['/gone.js', null], ['/sub', null],
    ['/../my.other/secret.js', null], ['//my.other/secret.js', null], ['/..\\my.other\\secret.js', null], ['/a.js\0.png', null], [`/${host.at('addons/my.other/secret.js')}`, null],
  ]
  // A case without a pattern gets one that matches any body.
  for (const [path, type, body = /^/] of cases) {
    const answer = await serveSurface(from, path)
    assert.equal(answer?.type ?? null, type, path)
    if (answer) assert.match(String(answer.body), body, path)
  }
  assert.match((await serveSurface(from, '/'))!.policy!, /^default-src 'none';.*trusted-types 'none'$/)
  // The entry stays in the map, so it is the dead page alone that ends the serving.
  page.live = false
  assert.equal(await serveSurface(from, '/a.js'), null)
  // The map outlives this test, so it is emptied.
  surfaces.workspace.clear()
})

test('what an add-on says of its frame is held to its form, and said in one language', () => {
  const entry = { id: 'ab', label: { de: 'Eins', en: 'One' } }
  const whole = { title: 'Map', sidebar: [{ ...entry, icon: 'map' }], buttons: [entry, entry] }
  // frame() checks the form and spoken() then picks the language, so both labels become `Eins`.
  // Two buttons with one id pass here, while a dialog refuses them.
  assert.deepEqual(spoken(frame(whole), 'de'), { title: 'Map', sidebar: [{ id: 'ab', label: 'Eins', icon: 'map' }], buttons: [{ id: 'ab', label: 'Eins' }, { id: 'ab', label: 'Eins' }] })
  const many = (count: number) => Array.from({ length: count }, () => entry)
  // Fifty entries are the most that pass, and 51 are refused below.
  frame({ ...whole, sidebar: many(50) })
  // Each description breaks one rule of an otherwise good one. The label with U+202E holds an
  // invisible character that reverses the direction of text.
  const refused: [unknown, RegExp][] = [
    [null, /wants a description/], [[], /wants a description/], [{ ...whole, more: 1 }, /a field "more" that is not/], [{ ...whole, title: ' … ' }, /title has to be/],
    [{ title: 'Map', sidebar: [] }, /buttons has to be an array/], [{ ...whole, sidebar: many(51) }, /sidebar carries 51 entries, and 50 is the most/],
    [{ ...whole, buttons: many(9) }, /buttons carries 9 entries, and 8/], [{ ...whole, buttons: [entry, { ...entry, run: 1 }] }, /buttons\[1\] carries a field "run"/],
    [{ ...whole, sidebar: [{ ...entry, id: 'A' }] }, /sidebar\[0\] has no id/], [{ ...whole, sidebar: [{ ...entry, label: 'a\u202eb' }] }, /sidebar\[0\] has no label/],
    [{ ...whole, sidebar: [{ ...entry, icon: '' }] }, /has an icon that is not/],
  ]
  for (const [description, why] of refused) assert.throws(() => frame(description), why)
})

test('what an add-on says of its dialog is held to its form, the first button in front', () => {
  // `go` has an English label only, so asked for German it still says `Go`. It is given second and
  // comes out first because it is primary.
  const [plain, first] = [{ id: 'no', label: 'No' }, { id: 'go', label: { en: 'Go' }, primary: true }]
  const whole = { title: 'Map', buttons: [plain, first], size: { width: 360, height: 720 } }
  assert.deepEqual(saidDialog('my.map', asked(whole), 'de'), {
    kind: 'addonDialog', addon: 'my.map', title: 'Map', note: null, size: { width: 360, height: 720 },
    buttons: [{ id: 'go', label: 'Go', primary: true }, { id: 'no', label: 'No', primary: false }],
  })
  // Each part is laid over the good description, so an undefined size takes the size away. A
  // height of 720 passes above as the upper end of its range.
  const refused: [object, RegExp][] = [
    [{ note: '' }, /note has to be/], [{ buttons: [] }, /1 to 2 entries/], [{ buttons: [plain, plain] }, /the same id/], [{ buttons: [first, { ...first, id: 'no' }] }, /more than one button is primary/],
    [{ buttons: [{ ...plain, primary: 1 }] }, /a primary that is not true or false/], [{ size: undefined }, /size has to be \{ width, height \}/], [{ size: { width: 400, height: 400, x: 1 } }, /size has to be/],
    [{ size: { width: 400 } }, /size\.height has to be a whole number of points from 240 to 720/], [{ size: { width: 961, height: 300 } }, /size\.width/], [{ size: { width: 400.5, height: 300 } }, /size\.width/],
  ]
  for (const [part, why] of refused) assert.throws(() => asked({ ...whole, ...part }), why)
})
