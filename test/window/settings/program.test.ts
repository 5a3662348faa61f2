import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test, type TestContext } from 'node:test'
import type { Settings } from '../../../src/common/settings'
import { until } from '../../kit/hands'
import { startProgram, type Program } from '../../kit/program'
import { renamed, sfnt, shipped } from '../../kit/typefaces'

/** The program on a volume of a project, with the settings opened by the gear. */
async function openSettings(t: TestContext, lang: string): Promise<Program> {
  const program = await startProgram(t)
  await program.shown('chooser')
  await program.page('chooser').run(async (parent, lang) => {
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Winter', author: 'A', parent })
    await api.books.create(dir, 'Snow', 'book')
    await api.settings.set('lang', lang)
    api.library.pick(dir)
  }, join(program.data, 'books'), lang)
  await program.shown('working')
  const working = program.page('working')
  await working.waitFor(lang => document.documentElement.lang === lang && document.querySelector('[data-book]'), lang)
  await working.click('[data-book]')
  await working.waitFor(() => document.title === 'Winter · Snow · Calvenor Writing')
  await working.click('#gear')
  await program.shown('settings')
  await program.page('settings').waitFor(() => document.querySelector('.scroller > *'))
  return program
}

const stored = ({ data }: Program): Settings => JSON.parse(readFileSync(join(data, 'settings.json'), 'utf8'))
/** What the strip of the window says. */
const strip = (program: Program, text: string) => program.page('settings').waitFor(wanted => {
  const strip = document.getElementById('strip')!
  return !strip.hidden && strip.textContent === wanted
}, text)

test('what an author chooses by mouse stands in the main windows at once, and can be taken back', async t => {
  const program = await openSettings(t, 'en')
  const settings = program.page('settings')
  const working = program.page('working')
  /** Opens the list of a row and picks the entry that reads so. */
  const pick = async (row: string, label: string) => {
    await settings.click(`[data-row="${row}"] .select`)
    const at = await settings.waitFor(wanted => [...document.querySelectorAll('.fl-entry')].findIndex(entry => entry.textContent!.trim() === wanted) + 1, label)
    await settings.click(`.fl-entry:nth-child(${at})`)
  }
  const look = () => ({ theme: document.documentElement.dataset.theme, mode: document.documentElement.dataset.mode, lang: document.documentElement.lang })

  await settings.click('[data-row="mode"] [role=radio]:nth-child(2)')
  await pick('theme', 'Amethyst')
  for (const page of [settings, working]) await page.waitFor(() => document.documentElement.dataset.mode === 'dark' && document.documentElement.dataset.theme === 'amethyst')

  await pick('uiScale', '80 %')
  const zoom = async (name: string) => (await program.pages()).find(page => page.name === name)!.zoom.toFixed(2)
  await until('the scale', async () => await zoom('working') === '1.04' && await zoom('settings') === '1.04')
  await settings.press('Ctrl+z')
  await strip(program, 'Undone: Scaling')
  await until('the scale', async () => await zoom('working') === '1.30' && await zoom('settings') === '1.30')

  await settings.click('[data-cat="langs"]')
  await pick('lang', 'Deutsch')
  for (const page of [settings, working]) await page.waitFor(() => document.documentElement.lang === 'de')
  await settings.waitFor(() => document.querySelector('.bartitle')!.textContent === 'Einstellungen')
  assert.deepEqual(await working.run(look), { theme: 'amethyst', mode: 'dark', lang: 'de' })

  await settings.press('Escape')
  await program.gone('settings')
  assert.equal(await working.run(() => document.activeElement?.id), 'gear')
  assert.deepEqual(stored(program).settingsPlace, { zone: 'general', cat: 'langs', scroll: 0 })
})
