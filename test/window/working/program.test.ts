/*
 * Starts the real program twice on one data folder. The first run makes a project and a volume
 * through the chooser's api, opens the volume, and changes zoom and mode. It then quits, and the
 * second run must come up in the same volume with the same look. Both runs are read through the
 * same small function, so their results can be compared field by field.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { startProgram } from '../../kit/program'

test('an author opens a volume, changes how the program looks and speaks, and finds both again at the next start', async t => {
  const first = await startProgram(t)
  const chooser = first.page('chooser')
  await first.shown('chooser')
  const parent = join(first.data, 'books')
  await chooser.run(async parent => {
    const { api } = window as any
    // The folder that comes back is needed twice: the volume is made in it, and picking it is what
    // brings up the working window.
    const { dir } = await api.library.create({ name: 'Winter', author: 'A', parent })
    await api.books.create(dir, 'Snow', 'book')
    await api.settings.set('lang', 'en')
    api.library.pick(dir)
  }, parent)
  await first.shown('working')
  const working = first.page('working')
  // A tile painted anew between press and release would not be clicked.
  await working.waitFor(() => document.documentElement.lang === 'en' && document.querySelector('[data-book]'))
  await working.click('[data-book]')
  await working.waitFor(() => document.title === 'Winter · Snow · Calvenor Writing')

  // This runs inside a page, so it may use nothing from the test around it. The gear's label shows
  // whether the words were really exchanged, which the lang attribute alone would not.
  const seen = () => ({ lang: document.documentElement.lang, mode: document.documentElement.dataset.mode, gear: document.querySelector('#gear, [data-settings]')!.getAttribute('aria-label') })
  const zoomOf = async (name: string) => (await first.pages()).find(page => page.name === name)!.zoom
  await working.press('Ctrl++')
  await working.run(() => (window as any).api.settings.set('mode', 'dark'))
  // The mode was set from the working window; the chooser has to follow without being asked.
  await chooser.waitFor(() => document.documentElement.dataset.mode === 'dark')
  for (const page of [working, chooser]) assert.deepEqual(await page.run(seen), { lang: 'en', mode: 'dark', gear: 'Settings' })
  // One scale for every window.
  assert.deepEqual([await zoomOf('working'), await zoomOf('chooser')].map(zoom => zoom.toFixed(2)), ['1.43', '1.43'])

  await first.quit()
  // Given the first run's folder, which that run must have finished with; a fresh one would hold
  // neither volume nor settings.
  const second = await startProgram(t, { data: first.data })
  await second.shown('working')
  const again = second.page('working')
  await again.waitFor(() => document.title === 'Winter · Snow · Calvenor Writing')
  // Lists the views that are not hidden, so a second view left standing beside the manuscript
  // would fail here too.
  assert.deepEqual(await again.run(() => [...document.querySelectorAll<HTMLElement>('.view:not([hidden])')].map(({ dataset }) => dataset.view)), ['manuscript'])
  assert.deepEqual(await again.run(seen), { lang: 'en', mode: 'dark', gear: 'Settings' })
})
