/*
 * Goes through the places where an add-on's rows, keys, tools and entries show up, and uses them
 * with real clicks and presses. The panel script writes what its handlers are given into
 * window.heard, and the test empties that list at each look, so an assertion sees only what came
 * since the last one. The steps share one desk and build on each other, so their order matters. At
 * the end the program is started again on the same data, to see a shortcut work before the panel
 * was opened.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until, type Hands } from '../../../kit/hands'
import { startProgram } from '../../../kit/program'
import { openDesk } from '../host/add'

/**
 * say('key') makes a handler that records its name and then its arguments: called with nothing it
 * leaves ['key'], called with a place it leaves ['tree', place].
 */
const heard = `window.heard = []; const say = what => (...told) => { heard.push([what, ...told]) }\n`
/**
 * The provide call comes last and marks the body once it is through, so a test that waits for the
 * mark knows the calls before it were made.
 */
const COUNTER = {
  'addon.json': { title: 'Counter', panel: { icon: 'functions', label: 'Counter', about: 'Counts words.' }, provides: ['count'] },
  'panel.js': heard + `
    document.body.style.background = addon.theme.page
    document.body.append(document.createElement('input'))
    addon.keys.add({ id: 'count', key: 'Ctrl+Shift+M', label: { de: 'Wörter zählen', en: 'Count words' }, run: say('key') })
    const { context, tools, inserts } = addon.writing
    context.add({ on: ['sheet', 'selection'], id: 'here', label: 'Count here', icon: 'functions', run: async told => {
      say('sheet')(told)
      say('answer')(await addon.dialog({ title: 'Count', buttons: [{ id: 'ok', label: 'Good' }], size: { width: 360, height: 240 } }))
    } })
    context.add({ on: 'tree.chapter', group: 'move', id: 'front', label: 'To the front', icon: 'first_page', run: say('tree') })
    context.add({ on: 'library.tile', id: 'sum', label: 'Count all', icon: 'functions', run: say('library') })
    addon.menu.add({ menu: 'file', id: 'all', key: 'F7', label: 'Count everything', icon: 'functions', run: say('bar') })
    addon.menu.add({ menu: 'file', id: 'more', label: 'Counting', icon: 'tune', items: [{ id: 'signs', label: 'Signs too', checked: true, run: say('signs') }] })
    tools.add({ id: 'tally', label: 'Tally', icon: 'functions', group: 'form', run: say('tool') })
    inserts.add({ id: 'sum', label: 'Sum', icon: 'functions', also: ['total'], run: say('insert') })
    addon.provide('count', text => text.split(' ').length).then(() => { document.body.dataset.laid = '1' })
  `,
  'dialog.js': `addon.onButton(() => addon.close(7))`,
}
const READER = {
  'addon.json': { title: 'Reader', panel: { icon: 'book', label: 'Reader', about: 'Reads.' }, uses: { 'my.counter': '>=1.0.0' } },
  'panel.js': `addon.use('my.counter').then(async counter => { document.body.textContent = counter.version + ': ' + await counter.call('count', 'It snowed again') })`,
}
const ID = 'my.counter'

/**
 * Clicks one entry for each label, so two labels lead through a list into the one under it. CSS
 * cannot select by text, so the entry gets a temporary id to click; the old id is taken away
 * first, or the click could hit the entry of the step before.
 */
const pick = async (page: Hands, ...path: string[]) => {
  for (const label of path) {
    await page.waitFor(label => {
      const entry = [...document.querySelectorAll<HTMLElement>('.fl-entry')].find(one => one.querySelector('.fl-label')!.textContent === label)
      for (const old of document.querySelectorAll('#picked')) old.removeAttribute('id')
      if (entry) entry.id = 'picked'
      return entry
    }, label)
    await page.click('#picked')
  }
}

test('an author uses the rows, keys, tools and entries an add-on lays, also before its panel was opened', async t => {
  const { program, working, call, picture, dir } = await openDesk(t, { [ID]: COUNTER, 'my.reader': READER })
  const panel = program.page(ID)
  /** What the add-on was told of since it was last asked. */
  const told = (count = 1) => until('the press', () => panel.run(count => { const { heard } = window as any; return heard.length >= count && heard.splice(0) }, count)) as Promise<any[][]>
  await call('settings', 'set', 'panels', ['finds', ID])
  await working.click(`[data-panel="${ID}"]`)
  await panel.waitFor(() => document.body.dataset.laid)
  const chapter = (await call('manuscript', 'read', dir)).tree[0].id

  // Over the sheet, where what runs may ask the author something at once.
  await working.click('.stack p[data-block]')
  // The page measures in its own pixels and the bounds of a window's pages are scaled by the zoom:
  // an x of 800 at zoom 1.25 has to match bounds of 1000. What comes back is the unscaled x, which
  // the click below needs.
  const edge = await until('the panel in its column', async () => {
    const { x, width } = await working.run(() => document.querySelector('.annexhole')!.getBoundingClientRect().toJSON())
    const pages = await program.pages()
    const { zoom } = pages.find(({ name }) => name === 'working')!
    return width > 100 && pages.some(({ name, bounds }) => name === ID && Math.abs(bounds.x - x * zoom) < 1) && x
  })
  // Pressing 60 pixels left of the panel leaves the list too little room, so it has to reach
  // across the edge.
  await working.click([edge - 60, 400], { button: 'right' })
  // It stands over the panel as well, and is read and pressed there.
  await working.waitFor(edge => document.querySelector('.floating')!.getBoundingClientRect().right > edge + 40, edge)
  await picture('sheet')
  await pick(working, 'Count here')
  // Nothing is selected, so the place starts where it ends.
  const [[what, where]] = await told()
  assert.deepEqual([what, where.on, where.chapter, where.from], ['sheet', 'sheet', chapter, where.to])
  // The row's handler is still waiting for its dialog here. The dialog's button closes it with 7,
  // and that value comes back as the answer.
  await program.shown('dialog')
  await program.page('dialog').click('.btn')
  await program.gone('dialog')
  assert.deepEqual(await told(), [['answer', 7]])

  await working.click('.tnode.open', { button: 'right' })
  // The row was laid in the group "move", so it stands one level down, under that entry.
  await pick(working, 'Move')
  await picture('tree')
  await pick(working, 'To the front')
  assert.deepEqual(await told(), [['tree', { on: 'tree.chapter', volume: 'book', chapter, chosen: [chapter] }]])

  await working.click('#menubar button:nth-child(2)')
  await working.waitFor(() => document.querySelector('.floating'))
  await picture('bar')
  await pick(working, 'Count everything')
  await working.click('#menubar button:nth-child(2)')
  await pick(working, 'Counting', 'Signs too')
  // Two picks were made, so the wait is for two records before the list is emptied.
  assert.deepEqual(await told(2), [['bar', { menu: 'file' }], ['signs', { menu: 'file' }]])

  await working.click('.stack p[data-block]')
  for (const key of ['Ctrl+Shift+M', 'F7']) await working.press(key)
  // A plain key gets no argument, while the key of a menu row is given the same place as a click
  // on that row.
  assert.deepEqual(await told(2), [['key'], ['bar', { menu: 'file' }]])

  await working.press('End')
  await working.type(' /tot')
  await pick(working, 'Sum')
  const [[, place]] = await told()
  // The text has 10 characters and the typed space makes 11. The slash and the letters after it
  // are gone by the time the handler runs, so the place is an empty range at 11.
  assert.deepEqual(place, { chapter, from: [0, 11], to: [0, 11] })
  assert.equal((await working.read('.stack p[data-block]')).trim(), 'It snowed.')

  // The palette shows the tools its set names, and an add-on's tool is named by owner and id.
  await call('settings', 'set', 'toolsets', [{ id: 'standard', tools: ['undo', `${ID}/tally`] }])
  await working.click(`[data-tool="${ID}/tally"]`)
  await picture('tool')
  assert.equal((await told())[0]![1].chapter, chapter)

  // A key pressed inside the panel is the panel's, but for what leads out of it.
  await working.click('.tnode.open', { button: 'right' })
  await working.waitFor(() => document.querySelector('.floating'))
  await panel.click('input')
  // The click lands in the panel's page, yet the list open in the working page has to close.
  await working.waitFor(() => !document.querySelector('.floating'))
  await panel.press('Ctrl+Shift+M')
  await panel.type('ab')
  // Exactly one record: the shortcut ran once, and the letters went into the field without setting
  // anything off.
  assert.deepEqual(await told(), [['key']])
  assert.equal(await panel.run(() => document.querySelector('input')!.value), 'ab')
  // This one leads out of the panel, so the working page has to act on it although the panel has
  // the focus.
  await panel.press('Ctrl+2')
  await working.waitFor(() => document.querySelector('.view[data-view="books"]:not([hidden])'))

  await call('addon', 'panel', 'my.reader', { x: 600, y: 120, width: 240, height: 300 })
  // The second add-on asks the first to count "It snowed again", which splits into 3 words.
  await program.page('my.reader').waitFor(() => document.body.textContent === '1.0.0: 3')

  // The settings list its shortcuts under its name, and the window of projects has its rows, too.
  await working.run(() => { void (window as any).api.settings.open(null, null, 'general', 'keys') })
  await program.shown('settings')
  await program.page('settings').waitFor(() => /Counter[^]*Count words/.test(document.body.innerText))
  await picture('settings')
  await program.page('settings').press('Escape')
  await program.gone('settings')
  await working.press('Ctrl+1')
  await program.shown('chooser')
  const chooser = program.page('chooser')
  await chooser.click('.pcard', { button: 'right' })
  await pick(chooser, 'Count all')
  assert.deepEqual((await told()).map(([what, { on, project }]) => [what, on, project]), [['library', 'library.tile', 'Winter']])
  await chooser.click('.pcard')
  await program.shown('working')
  // Read before quitting, this covers the whole first run, so a fault that no step noticed still
  // fails the test.
  assert.doesNotMatch(program.log(), /failed|Error|could not/)
  await program.quit()

  // The same data folder is what lets the second start know the shortcut that the first run laid.
  const again = await startProgram(t, { data: program.data })
  await again.shown('working')
  const desk = again.page('working')
  await until('the shelf of volumes or the desk', () => desk.run(() => document.querySelector('.view:not([hidden])')))
  // No page of the add-on exists yet, so the press below has to bring one up and still reach its
  // handler.
  assert.equal((await again.pages()).some(({ name }) => name === ID), false)
  await desk.press('Ctrl+Shift+M')
  // The list is missing until the panel script has run, hence the optional access.
  await again.page(ID).waitFor(() => (window as any).heard?.some(([what]: [string]) => what === 'key'))
  // The page was built for the key alone and stays hidden.
  assert.equal((await again.pages()).find(({ name }) => name === ID)!.shown, false)
})
