/*
 * Presses an add-on's shortcuts in a running program and checks that each press has its effect,
 * also after an earlier one was dismissed. The panel script answers through log lines that begin
 * with "said", while the editor script's questions and refusals are read from the working page.
 * The subtests share one desk and run in order, each starting from a click into the text.
 */
import { equal } from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { openDesk } from '../host/add'

// What an add-on does at the author's own press, time and again.

const PANEL = `
const field = document.body.appendChild(document.createElement('input'))
const say = what => addon.log.warn('said ' + what)
addon.keys.add({ id: 'find', key: 'Ctrl+Shift+F2', label: 'Find', run() { field.focus(); setTimeout(() => say(document.hasFocus()), 1000) } })
addon.keys.add({ id: 'cheer', key: 'Ctrl+Shift+F3', label: 'Cheer', run: () => addon.overlay().then(() => say('laid'), fault => say(fault.message)) })
`
/**
 * One press asks three questions in turn. The catch keeps the loop going after a refusal and
 * leaves its message on the body, where the test can read it.
 */
const EDITOR = `
host.keys.add({ id: 'ask', key: 'Ctrl+Shift+F4', label: 'Ask', async run() {
  for (const label of ['First', 'Second', 'Third']) await host.ask({ label }).catch(fault => { document.body.dataset.refused = fault.message })
} })
`

test('what the author asks an add-on for with a key comes each time', { timeout: 240_000 }, async t => {
  const { program, working, call } = await openDesk(t, {
    'my.atlas': {
      'addon.json': { panel: { icon: 'map', label: 'Atlas', about: 'Maps.' }, needs: ['writing:read'] },
      'panel.js': PANEL, 'overlay.js': '', 'editor.js': EDITOR,
    },
  })
  await call('settings', 'set', 'panels', ['finds', 'my.atlas'])
  const toText = () => working.click('.stack p[data-block]')
  await toText()
  await working.click('button[data-panel="my.atlas"]')
  // Who opens a panel writes on where they were.
  await working.press('x')
  await working.waitFor(() => document.querySelector('.stack')!.textContent!.includes('x'))
  // Two of the three keys come from panel.js and one from editor.js, so this waits for both
  // scripts.
  await until('its shortcuts', async () => (await call('keys', 'commands')).filter(({ owner }: { owner: string }) => owner === 'my.atlas').length === 3)
  const said = async (): Promise<string[]> => [...(await call('addon', 'protocol', 'my.atlas')).matchAll(/said (.*)/g)].map(([, what]) => what)
  /** What the add-on says of the next press of a key. */
  const pressed = async (key: string) => {
    // The count before the press is the index of the next answer: after two lines, entry 2 is
    // undefined until the third arrives. The answers are strings, so even "false" ends the wait
    // and fails the comparison.
    const { length } = await said()
    await working.press(key)
    return until(`an answer to ${key}`, async () => (await said())[length])
  }

  await t.test('the field of its panel', async () => {
    await toText()
    equal(await pressed('Ctrl+Shift+F2'), 'true')
  })
  await t.test('its overlay, after one was pressed away', async () => {
    await toText()
    equal(await pressed('Ctrl+Shift+F3'), 'laid')
    await toText()
    // Panel and overlay are both pages named after the add-on, so one left means the overlay is
    // gone.
    await until('its end', async () => (await program.pages()).filter(({ name }) => name === 'my.atlas').length === 1)
    equal(await pressed('Ctrl+Shift+F3'), 'laid')
  })
  await t.test('its second question, after the first was passed over', async () => {
    // A refusal is returned ahead of the field, so one that comes too early fails the comparison
    // instead of running out the wait.
    const asked = (label: string) => working.waitFor(label => document.body.dataset.refused ?? document.querySelector(`.fl-ask > .fl-field[aria-label=${label}]`)?.ariaLabel, label)
    await toText()
    await working.press('Ctrl+Shift+F4')
    equal(await asked('First'), 'First')
    await working.press('Escape')
    equal(await asked('Second'), 'Second')
    // Who passes that over, too, is left alone.
    await working.press('Escape')
    equal(await asked('Third'), 'ask(): the author has just closed one')
  })
})
