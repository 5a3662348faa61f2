import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { test } from 'node:test'
import { until, type Hands } from '../../kit/hands'
import { startProgram } from '../../kit/program'

// An author on a new machine: the first start's question, then the first project.

const newMachine = (lang: string) => ({ env: { CALVENOR_SETUP: 'on', CALVENOR_SYSTEM_LANG: lang } })
/** Presses a key until the focused control is the one meant, as an author does who looks where the ring stands. */
async function pressTo(page: Hands, key: string, selector: string): Promise<void> {
  for (let count = 0; !await page.run(wanted => document.activeElement!.matches(wanted), selector); count++) {
    assert.ok(count < 12, `${key} never leads to ${selector}`)
    await page.press(key)
  }
}
const record = (dir: string) => JSON.parse(readFileSync(join(dir, 'project.json'), 'utf8'))

test('in German, by keyboard alone', async t => {
  const program = await startProgram(t, newMachine('de-DE'))
  const [dialog, chooser] = [program.page('dialog'), program.page('chooser')]
  await program.shown('chooser')
  await program.shown('dialog')
  assert.equal(await dialog.read('h1'), 'Bevor es losgeht')
  const home = dirname(await dialog.read('input'))
  // Past its last control a dialog begins again: Tab never reaches the window under it.
  await pressTo(dialog, 'Tab', '.wc-close')
  await pressTo(dialog, 'Shift+Tab', '.btn.primary')
  // From the one button back to the switch of the language packages, which would be fetched.
  await pressTo(dialog, 'Shift+Tab', '[role=switch]')
  await pressTo(dialog, ' ', '[aria-checked=false]')
  await pressTo(dialog, 'Tab', '.btn.primary')
  await dialog.press('Enter')
  await program.gone('dialog')

  await chooser.waitFor(() => document.querySelector('.empty:not([hidden])'))
  await pressTo(chooser, 'Tab', '[data-do=new]')
  await chooser.press('Enter')
  await program.shown('dialog')
  assert.equal(await dialog.read('h1'), 'Neues Projekt')
  await dialog.type('Die Uhr: Anfang')
  await dialog.press('Enter')
  await until('the refusal', async () => await dialog.read('.fieldrow > .fault') === '„:“ darf nicht im Namen stehen.')
  await dialog.press('Ctrl+A')
  await dialog.type('Die Uhr')
  await dialog.press('Tab')
  await dialog.type('Greta Sommer')
  await dialog.press('Enter')
  await program.gone('dialog')
  const { name, author } = record(join(home, 'Calvenor', 'Die Uhr'))
  assert.deepEqual([name, author], ['Die Uhr', 'Greta Sommer'])
  await program.shown('working')
})

test('in English, by mouse, in a folder of the author\'s choice that already holds one of that name', async t => {
  const program = await startProgram(t, newMachine('en-GB'))
  const [dialog, chooser] = [program.page('dialog'), program.page('chooser')]
  await program.shown('chooser')
  await program.shown('dialog')
  const place = join(dirname(await dialog.read('input')), 'Writing')
  mkdirSync(join(place, 'The Clock'), { recursive: true })
  await dialog.click('[role=switch]')
  await dialog.click('.iconbtn')
  await program.pick(place)
  await dialog.waitFor(wanted => document.querySelector('input')!.value === wanted, place)
  await dialog.click('.btn.primary')
  await program.gone('dialog')

  await chooser.click('.empty [data-do=new]')
  await program.shown('dialog')
  assert.equal(await dialog.read('#f-parent'), place)
  await dialog.click('#f-name')
  await dialog.type('The Clock')
  await dialog.click('.btn.primary')
  await until('the refusal', async () => await dialog.read('.fieldrow > .fault') === 'A folder of that name is already here.')
  await dialog.type(' Tower')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  assert.equal(record(join(place, 'The Clock Tower')).name, 'The Clock Tower')
  assert.equal(existsSync(join(place, 'The Clock', 'project.json')), false)
})
