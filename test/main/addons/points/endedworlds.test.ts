/*
 * Checks that words typed before and after an add-on's script is ended for blocking the page all
 * reach the disk. Each case opens a desk with one script, types, lets the script block, waits for
 * the add-on's protocol to tell of its end, then opens the project again and types on. The chooser
 * page asks the questions meanwhile, because the working page may be held up.
 */
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { onDisk } from '../../../window/desk/tree/volume'
import { openDesk } from '../host/add'

/** Scripts that hold the page up for ever where it was to go on with more than them. */
const ENDED: Record<string, string> = {
  'in a promise, as the author goes to another window': "addEventListener('blur', async () => { await null; for (;;); })",
  'as the program draws what it has just saved': `
    const aside = ({ target }) => (target.closest ? target : target.parentElement)?.closest('.side')
    addEventListener('keydown', () => new MutationObserver(seen => { while (seen.some(aside)); }).observe(document, { subtree: true, childList: true, characterData: true, attributes: true }), { once: true })`,
}

for (const [when, script] of Object.entries(ENDED)) {
  test(`what the author writes after a script was ended that never rested ${when} is saved`, { timeout: 180_000 }, async t => {
    const { program, working, dir } = await openDesk(t, {
      'mean.loop': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': `${script};document.body.classList.add('stands')` },
    })
    const chooser = program.page('chooser')
    await working.waitFor(() => document.body.classList.contains('stands'))
    const writes = async (words: string) => {
      await working.click('.stack p[data-block]')
      await working.press('End')
      await working.type(words)
    }
    await writes(' A')
    await working.press('b')
    // Only the script that waits for blur needs the change of window. The case is told by the word
    // "window" in its name, so renaming it changes what the test does.
    if (when.includes('window')) await working.run(() => { (window as any).api.library.switch() })
    await until('its end', async () => /did not come to rest/.test(await chooser.run(() => (window as any).api.addon.protocol('mean.loop')) ?? ''))
    await chooser.run(project => { (window as any).api.library.pick(project) }, `${dir}/../..`)
    await program.shown('working')
    await writes(' C')
    // The b pressed just before the script was ended has to be there, too.
    await until('the words', async () => await onDisk(chooser, dir) === 'One:It snowed. Ab C')
  })
}
