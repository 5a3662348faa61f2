/*
 * Puts one sample add-on into a running program and follows it through a workspace, a dialog, a
 * panel, an overlay, its worker, its log and a change of language and theme. Orders go in through
 * `call`, while the effects are read from the pages themselves and from what the main window
 * collects in `frames`. The steps build on one another: surfaces opened early stay open and are
 * counted later, so moving or dropping one shifts the counts that follow.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until, type Hands } from '../../../kit/hands'
import { openDesk } from './add'

/**
 * The two palettes differ in every colour, so a single accent read from a page tells which of them
 * is in force.
 */
const SEA = { base: '#E9E4F0', desk: '#DED7E8', page: '#FAF7FC', ink: '#2A2530', dim: '#736B80', line: '#E0D9E9', accent: '#6736BF' }
const NIGHT = { base: '#191521', desk: '#131019', page: '#1E1A25', ink: '#E8E2F1', dim: '#8D8499', line: '#2D2637', accent: '#B193E7' }

/**
 * The manifest is an object and the other files are source text, because they run in the add-on's
 * pages and worker and not here. The pieces meet by name: 'lay' is a dialog button that dialog.js
 * listens for, 'party' a workspace button that opens the overlay, 'miles' a call that worker.js
 * serves. Each calls for a change in both places.
 */
const ATLAS = {
  'addon.json': { needs: ['workspace', 'writing:read'], panel: { icon: 'map', label: 'Map', about: 'The map beside the text.' }, worker: true, themes: [{ id: 'sea', name: 'Sea', light: SEA, dark: NIGHT }] },
  'addon.js': `
    const { base, ink, accent } = addon.theme
    const root = document.documentElement
    root.style.cssText = 'background: ' + base + '; color: ' + ink + '; font: 15px Roboto'
    const head = document.createElement('h1')
    head.textContent = 'The isles, in ' + addon.lang
    const mark = document.createElement('img')
    mark.src = 'isle.svg'
    const ask = document.createElement('button')
    ask.textContent = 'New place'
    ask.style.cssText = 'padding: 8px 16px; border: 0; border-radius: 6px; color: ' + base + '; background: ' + accent
    const said = document.createElement('output')
    document.body.append(head, mark, document.createElement('hr'), ask, said)
    ask.addEventListener('click', async () => {
      const place = await addon.dialog({ title: 'New place', note: 'The isles', size: { width: 480, height: 320 },
        buttons: [{ id: 'cancel', label: 'Cancel' }, { id: 'lay', label: { de: 'Anlegen', en: 'Lay down' }, primary: true }] })
      said.textContent = place ? 'laid ' + place.name + ', ' + await addon.worker.call('miles', place.name, 3) : 'nothing'
    })
    addon.onFrame(id => { said.textContent = 'picked ' + id; if (id === 'party') addon.overlay({ colour: accent }, { say: { de: 'Geschafft', en: 'Done' } }) })
    addon.onTheme(theme => { root.style.background = theme.base })
    addon.workspace({ title: 'Isles', sidebar: [{ id: 'north', label: { de: 'Norden', en: 'North' }, icon: 'map' }], buttons: [{ id: 'party', label: 'Party' }] })
  `,
  'isle.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="240" height="90"><path d="M10 80q60-110 110-40t110 40z" fill="#6a8"/></svg>',
  'panel.js': `document.body.textContent = 'A map beside the text'; document.body.style.background = addon.theme.page; addon.log.warn('the panel stands')`,
  'overlay.js': `document.body.style.background = 'radial-gradient(circle, transparent 40%, ' + addon.overlayData.colour + ')'; document.body.textContent = 'Hooray'`,
  'dialog.js': `
    const name = document.createElement('input')
    document.body.style.padding = '20px'
    document.body.append(name)
    name.focus()
    addon.onButton(id => addon.close(id === 'lay' ? { name: name.value } : null))
  `,
  'worker.js': `const { far } = require('./far.js'); addon.serve('miles', (name, count) => name + ' lies ' + far(count) + ' miles off')`,
  'far.js': `exports.far = count => count * 7`,
}

/** What an add-on's page of each kind sees of the program, in this order. */
const ASKS = 'store files net worker'
/**
 * Compared as one string with the joined keys of `addon`, so the order counts as much as the
 * names. A member added to the program has to be put at the same position here.
 */
const MEMBERS = {
  workspace: `lang log theme workspace overlay dialog views ${ASKS} provide use keys menu notify onLang settings onSettings onTheme onFrame writing`,
  panel: `lang log theme overlay dialog views ${ASKS} provide use keys menu notify onLang settings onSettings onTheme writing`,
  dialog: `lang log theme views ${ASKS} use onLang settings onSettings onTheme writing onButton close`,
  overlay: 'lang theme views log overlayData close',
}
/** Its own names, after it tried to change them and to put another in its place. */
const membersOf = (page: Hands) => page.run(() => {
  const { addon } = globalThis as any
  // Four attempts: empty a member, add one, assign another object to the global, and redefine the
  // global. Whether each throws or is silently ignored does not matter, since only what is left
  // afterwards is judged.
  for (const change of [() => { addon.log = null }, () => { addon.more = 1 }, () => { (globalThis as any).addon = {} }, () => Object.defineProperty(globalThis, 'addon', { value: {} })]) {
    try { change() } catch { /* as it should */ }
  }
  // A change that had worked would show here: `more` would stand in the list, and an emptied `log`
  // or an exchanged `addon` would make `Object.keys` throw on null or undefined.
  return Object.keys((globalThis as any).addon.log && (globalThis as any).addon).join(' ')
})

test('an add-on brings a workspace, a panel, a dialog and an overlay, and its worker answers', async t => {
  const { program, working, call, picture } = await openDesk(t, { 'maps.atlas': ATLAS })
  // Registered before the add-on is shown, so its first frame cannot be missed. A frame is kept as
  // an array of its arguments and a spoken sentence as a bare string, which lets later steps tell
  // them apart in one list.
  await working.run(() => { (window as any).frames = []; (window as any).api.addon.onFrame((...said: unknown[]) => (window as any).frames.push(said)); (window as any).api.addon.onSaid((text: string) => (window as any).frames.push(text)) })
  /** Waits until so many of its surfaces are seen. */
  const standing = (count: number) => until(`${count} surfaces`, async () => (await program.pages()).filter(({ name, shown, painted }) => name === 'maps.atlas' && shown && painted).length === count)
  await call('addon', 'show', 'maps.atlas', { x: 80, y: 60, width: 700, height: 420 })
  const workspace = program.page('maps.atlas')
  assert.equal(await workspace.read('h1'), 'The isles, in en')
  const frame = await until('its frame', () => working.run(() => (window as any).frames[0]))
  // The sidebar label was given in two languages and arrives as the one in use, 'North', while the
  // plain button label passes unchanged.
  assert.deepEqual(frame, ['maps.atlas', { title: 'Isles', sidebar: [{ id: 'north', label: 'North', icon: 'map' }], buttons: [{ id: 'party', label: 'Party' }] }])
  // An image that has not loaded has a natural width of 0; 240 is the width written in isle.svg,
  // so the relative address led to the add-on's own file.
  await workspace.waitFor(() => document.querySelector('img')!.naturalWidth === 240)
  await picture('workspace')
  assert.equal(await membersOf(workspace), MEMBERS.workspace)

  await workspace.click('button')
  await program.shown('dialog')
  await standing(2)
  // All surfaces of an add-on share its name, so the page is asked for again once the new surface
  // stands. `workspace` still means the first one.
  const form = program.page('maps.atlas')
  await form.waitFor(() => document.activeElement?.localName === 'input' && document.hasFocus())
  // The width is exactly the 480 that was asked for; of the height only a lower bound is checked.
  assert.deepEqual(await form.run(() => [innerWidth, innerHeight > 200]), [480, true])
  assert.equal(await membersOf(form), MEMBERS.dialog)
  // It shows the author a place in the text below, and they type on in it.
  await form.run(async () => {
    const { writing } = (globalThis as any).addon
    const { tree: [chapter] } = await writing.tree()
    // The listener is set before `reveal`, so the return of the focus is caught however quickly it
    // happens. `hasFocus` alone could be true before the focus had ever left.
    window.addEventListener('focus', () => { (window as any).back = true })
    await writing.reveal({ chapter: chapter.id, from: [0, 0], to: [0, 2] })
  })
  await form.waitFor(() => (window as any).back && document.hasFocus())
  await form.type('Avalon')
  await picture('dialog')
  await program.page('dialog').click('.btn.primary')
  await program.gone('dialog')
  // The whole way of a value: 'lay' closes the dialog with { name: 'Avalon' }, the workspace
  // passes the name and 3 to the worker, and far(3) gives 3 * 7 = 21.
  await workspace.waitFor(() => document.querySelector('output')!.textContent === 'laid Avalon, Avalon lies 21 miles off')

  // Beside a dialog a press closes it, on a surface too, and reaches nothing there.
  await workspace.click('button')
  await program.shown('dialog')
  await standing(2)
  await working.click([200, 260])
  await program.gone('dialog')
  // Closed this way, `addon.dialog` yields nothing usable, so the workspace overwrites the earlier
  // sentence with 'nothing'.
  await workspace.waitFor(() => document.querySelector('output')!.textContent === 'nothing')

  await call('addon', 'panel', 'maps.atlas', { x: 800, y: 60, width: 240, height: 420 })
  await picture('panel')
  assert.equal(await membersOf(program.page('maps.atlas')), MEMBERS.panel)
  await call('addon', 'pick', 'maps.atlas', 'party')
  // Workspace, panel and overlay: the pick reached the workspace's `onFrame`, which opened the
  // third.
  await standing(3)
  await until('its sentence', () => working.run(() => (window as any).frames.includes('Done')))
  await picture('overlay')
  assert.equal(await membersOf(program.page('maps.atlas')), MEMBERS.overlay)
  // The press that ends it reaches nothing below.
  await working.click([400, 300])
  // Hidden pages count here too, so the overlay has to be gone and not merely out of sight.
  // Workspace and panel remain.
  await until('its end', async () => (await program.pages()).filter(({ name }) => name === 'maps.atlas').length === 2)
  assert.match(await call('addon', 'protocol', 'maps.atlas'), /WARN {2}panel the panel stands\n/)


  // Its author reads what it wrote down.
  await working.run(() => { void (window as any).api.dialog.open({ kind: 'addonLog', name: 'maps.atlas', title: 'Atlas' }) })
  await program.shown('dialog')
  const log = program.page('dialog')
  assert.match(await log.read('.entry:last-child'), /:\d\d.*\s+Warning\s+Panel\s+the panel stands$/)
  await picture('log')
  await log.click('.seg > :last-child')
  assert.equal(await log.read('.addonlog'), 'No entries yet.')
  await log.click('.btn.primary')
  await program.gone('dialog')

  await call('settings', 'set', 'lang', 'de')
  // A change of language sends the frame again with its labels chosen anew. The last entry is
  // turned into text first, since it may be an array or a bare sentence.
  await until('its frame in German', () => working.run(() => JSON.stringify((window as any).frames.at(-1)).includes('Norden')))
  await call('settings', 'set', 'mode', 'light')
  await call('settings', 'set', 'theme', 'maps.atlas/sea')
  const accent = (page: typeof workspace) => page.run(() => (globalThis as any).addon.theme.accent)
  assert.equal(await call('addon', 'hide', 'maps.atlas'), true)
  // The surfaces are built anew in the author's own theme, which is an add-on's.
  await call('addon', 'reload')
  assert.equal(await accent(program.page('maps.atlas')), SEA.accent)
  // The workspace was hidden before the reload and is not shown again by it; the one surface in
  // sight is the panel.
  assert.equal((await program.pages()).filter(({ name, shown }) => name === 'maps.atlas' && shown).length, 1)
  await call('addon', 'toggle', 'maps.atlas', false)
  assert.equal((await program.pages()).filter(({ name }) => name === 'maps.atlas').length, 0)
  // The manifest still names 'workspace', but the needs of an add-on that is switched off do not
  // count.
  await assert.rejects(call('addon', 'show', 'maps.atlas', { x: 0, y: 0, width: 10, height: 10 }), /has no "workspace" in needs/)
  assert.doesNotMatch(program.log(), /failed|Error|could not/)
})
