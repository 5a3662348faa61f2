/*
 * Runs the whole program with an add-on that marks tiles of the library and rows of the tree, and
 * follows the marks into the working window. The add-on's page hands over functions, which the
 * program calls for each item it shows, so a changed word appears once the items are read again.
 * The test then restarts on the same data folder and switches the add-on off, after which neither
 * the window nor the two mark files may hold anything of it.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { startProgram } from '../../../kit/program'
import { openDesk } from '../host/add'

/**
 * The functions hang on window so that the test can call them from outside. mark and fail turn a
 * rejection into its message, because the test compares what they return. A project gets a badge
 * in two languages, any other tile a dot with a tip.
 */
const MARKING = `
  let word = 'New'
  document.body.style.background = 'white'
  const { library, treeBadge } = addon.writing
  window.word = next => { word = next }
  window.mark = next => {
    word = next
    return Promise.all([
      library.badge(({ kind, title }) => kind === 'project' ? { badge: { de: 'Neu', en: word } } : { dot: 'accent', tip: title + ' is a ' + kind }),
      treeBadge(row => row.type === 'chapter' ? { badge: word, tip: 'About ' + row.title } : null),
    ]).then(() => 'laid', fault => fault.message)
  }
  window.fail = () => treeBadge(() => ({ dot: 'red', tip: 'x' })).then(() => 'laid', fault => fault.message)
`

test('an add-on marks tiles and rows of the tree, and its marks stand again at the next start', { timeout: 120_000 }, async t => {
  const { program, working, call, picture } = await openDesk(t, { 'maps.atlas': { 'addon.json': { needs: ['workspace', 'writing:read'] }, 'addon.js': MARKING } })
  await call('addon', 'show', 'maps.atlas', { x: 400, y: 60, width: 500, height: 300 })
  const surface = program.page('maps.atlas')
  const row = (text: string) => working.waitFor(text => [...document.querySelectorAll('.tnode .pbadge')].map(mark => mark.textContent).join() === text, text)

  assert.equal(await surface.run(() => (window as any).mark('Draft')), 'laid')
  await row('Draft')
  await picture('marks')
  assert.match(await surface.run(() => (window as any).fail()) as string, /dot is accent, ink, dim, danger — a colour of the theme, not "red"/)
  // The refused call has replaced nothing: the badge laid before it still stands.
  await row('Draft')

  // Whoever reads the tiles anew has the surface asked again.
  const marks = (page = working) => page.run(async () => (await (window as any).api.marks.entries()).flatMap((one: any) => Object.values(one.marks)))
  assert.deepEqual(await marks(), [{ badge: { de: 'Neu', en: 'Draft' } }, { dot: 'accent', tip: 'Snow is a book' }])
  // This changes only the variable and lays nothing anew. "Done" can therefore arrive only if
  // reading the library makes the program call the page's function again.
  await surface.run(() => { (window as any).word('Done') })
  await call('library', 'list')
  await until('the marks again', async () => JSON.stringify(await marks()).includes('"en":"Done"'))

  await program.quit()
  const again = await startProgram(t, { data: program.data })
  const page = await until('a window', async () => (await again.pages()).find(({ name, shown }) => shown && ['chooser', 'working'].includes(name)))
  const other = again.page(page.name)
  await other.waitFor(() => 'api' in globalThis)
  // The test has shown no surface since the restart, so the marks of the project and the book have
  // to come from what was kept in the data folder.
  assert.equal((await marks(other)).length, 2)
  await other.run(() => (globalThis as any).api.addon.toggle('maps.atlas', false))
  assert.deepEqual(await marks(other), [])
  for (const file of ['addonmarks.json', 'addontreemarks.json']) assert.deepEqual(JSON.parse(readFileSync(join(program.data, file), 'utf8')).addons, {})
})
