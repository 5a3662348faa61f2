import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { BUILD } from '../../../src/main/place'
import { openDesk } from '../../main/addons/host/add'

const PEOPLE = readFileSync(join(BUILD.root, 'test/addon/views/people.js'), 'utf8')
const ADDON = {
  'addon.json': { panel: { icon: 'group', label: 'People', about: 'Who is who.' } },
  'panel.js': `${PEOPLE}
    const ask = document.createElement('button')
    ask.addEventListener('click', async () => told.push(await addon.dialog({ title: 'People', size: { width: 480, height: 420 }, buttons: [{ id: 'keep', label: 'Keep', primary: true }] })))
    document.body.prepend(ask)`,
  'dialog.js': `${PEOPLE}
    addon.onButton(() => addon.close(told))`,
  'look.css': 'body > button { width: 60px; height: 20px }',
}

test('the parts work in a narrow panel beside the text and in a dialog over it', { timeout: 120_000 }, async t => {
  const { program, working, call, picture } = await openDesk(t, { 'my.people': ADDON })
  await call('settings', 'set', 'panels', ['my.people'])
  await working.click('[data-panel="my.people"]')
  // The dialog's page comes later, and is the one meant while it stands.
  const page = program.page('my.people')
  const openMenu = async () => {
    await page.click('[data-vid=ida]', { button: 'right' })
    return page.read('.vmenurow')
  }
  // Right after the start the panel's page may come a second time, and a menu opened in the first would go with it.
  const born = () => page.run(() => performance.timeOrigin).catch(() => 0)
  for (let was = -1, now = await born(); now !== was || !now; was = now, now = await born()) await new Promise(done => setTimeout(done, 500))
  await openMenu()
  await picture('views-panel')
  assert.deepEqual(await page.run(() => { const { left, right } = document.querySelector('.vmenu')!.getBoundingClientRect(); return left >= 8 && right <= innerWidth - 8 }), true)

  // Who goes back to the text writes on there, and what was half done beside it is over.
  await working.click('.stack p[data-block]')
  await page.waitFor(() => !document.querySelector('.vmenu'))
  await openMenu()
  await page.press('Enter')
  await page.type('Zoe')
  await working.click('.stack p[data-block]')
  await working.type('!')
  await page.waitFor(() => document.querySelector('[data-vid=ida] .vname')?.textContent === 'Zoe')
  assert.equal(await working.read('.stack p[data-block]'), 'It snowed.!')

  // The page stands on while its author chooses another language.
  await call('settings', 'set', 'lang', 'de')
  await working.waitFor(() => document.documentElement.lang === 'de')
  assert.match(await openMenu(), /^Umbenennen/)
  await page.press('Escape')

  await page.run(() => { (globalThis as any).told.length = 0 })
  await page.click('body > button')
  await program.shown('dialog')
  // The keyboard comes to it last, and a menu that was open before would close.
  await page.waitFor(() => document.title === 'People' && !document.querySelector('body > button') && document.hasFocus())
  // Escape ends the menu and the name, and not the dialog.
  await openMenu()
  await page.press('Escape')
  await openMenu()
  await page.press('Enter')
  await page.press('Escape')
  await openMenu()
  await page.press('Enter')
  await page.type('Mia')
  await picture('views-dialog')
  await program.page('dialog').click('.primary')
  await program.gone('dialog')
  assert.deepEqual(await page.run(() => (globalThis as any).told), [[['name', 'ida', 'Mia']]])
})
