/*
 * Rewrites the folder of a running workspace add-on and watches the window follow. A longer list
 * of needs closes its page until a dialog is answered, a broken manifest is reported on the strip,
 * and a mended one brings the page back.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { layAddon, openDesk } from '../../../main/addons/host/add'

test('a workspace whose files come to ask for more stands empty until the author has agreed, and comes back once its manifest is mended', async t => {
  const lab = (...needs: string[]) => ({ 'addon.json': { title: 'Laboratory', needs: ['workspace', ...needs] }, 'addon.js': `document.body.textContent = 'Work'` })
  const { program, working, call } = await openDesk(t, { 'home.lab': lab() })
  await call('addon', 'toggle', 'home.lab', false)
  await call('addon', 'toggle', 'home.lab', true, ['workspace'])
  await working.click('#railtools [data-addon="home.lab"]')
  const work = () => program.page('home.lab').waitFor(() => document.body.textContent === 'Work')
  await work()
  // The page is checked for being gone while the dialog is still up; checked after the press, an
  // agreed add-on could already be back.
  const answered = async (press: string) => {
    await program.shown('dialog')
    await program.gone('home.lab')
    await program.page('dialog').click(press)
    await program.gone('dialog')
  }
  layAddon(program.data, 'home.lab', lab('net'))
  await answered('.btn.primary')
  await program.shown('home.lab')
  await work()
  // Its manifest is saved broken, and mended.
  writeFileSync(join(program.data, 'addons/home.lab/addon.json'), '{')
  await working.waitFor(() => document.querySelector<HTMLElement>('#strip:not([hidden])')?.innerText.includes('addon.json is not valid JSON.'))
  // `net` was agreed to before the break, so the page is awaited at once, with no dialog to
  // answer.
  layAddon(program.data, 'home.lab', lab('net'))
  await program.shown('home.lab')
  await work()
  layAddon(program.data, 'home.lab', lab('net', 'writing:read'))
  await answered('.btn:not(.primary)')
  await working.waitFor(() => document.querySelector('.view[data-view=addons]:not([hidden]) [role=switch][aria-checked=false]'))
})
