/*
 * Runs the program with an add-on that says a notice, and follows it from addon.notify to the
 * strip in the working window and back to the add-on's page. strip() reads the visible text and
 * button, and said() waits until they match its arguments exactly, so said() without arguments
 * waits for an empty strip. Whether the action ran is read from the title of the add-on's page.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { openDesk } from '../host/add'

/**
 * The button's action sets the title to 'undone', which is the only sign the test has that run was
 * called. say returns 'said' or the message of the fault instead of rejecting, so refused notices
 * can be matched as text.
 */
const SAYING = `
  const button = document.createElement('button')
  button.textContent = 'Say'
  document.body.append(button)
  document.body.style.background = 'white'
  const heard = text => { document.title = text }
  window.say = notice => addon.notify(notice).then(() => 'said', fault => fault.message)
  button.onclick = () => addon.notify({ text: { de: 'Insel gelegt', en: 'The isle is laid' }, action: { label: 'Undo', run: () => heard('undone') } })
`

test('an add-on says a line in the corner, and its button works for the author alone', { timeout: 120_000 }, async t => {
  const { program, working, call, picture } = await openDesk(t, { 'maps.atlas': { 'addon.json': { needs: ['workspace'] }, 'addon.js': SAYING } })
  await call('addon', 'show', 'maps.atlas', { x: 80, y: 60, width: 500, height: 300 })
  const surface = program.page('maps.atlas')
  const strip = () => working.run(() => [...document.querySelectorAll<HTMLElement>('.strip:not([hidden]) .stripsaid, .strip:not([hidden]) .stripbtn')].map(part => part.textContent))
  const said = (...parts: string[]) => until(parts.join(), async () => JSON.stringify(await strip()) === JSON.stringify(parts))

  await surface.click('button')
  await said('Atlas: The isle is laid', 'Undo')
  await picture('notice')
  // A click() made by script takes the line away but does not run the action, as the unchanged
  // title shows below. The click through working.click does run it.
  await working.run(() => document.querySelector<HTMLElement>('.stripbtn')!.click())
  await said()
  await surface.click('button')
  await said('Atlas: The isle is laid', 'Undo')
  assert.equal(await surface.run(() => document.title), 'Calvenor Writing')
  await working.click('.stripbtn')
  await surface.waitFor(() => document.title === 'undone')

  const refused: [notice: object, said: RegExp][] = [
    [{ text: 'a\nb' }, /text has to be 1 to 80/], [{ text: 'a', kind: 'odd' }, /"done" or "failed", not "odd"/], [{ text: 'a', action: { label: 'b' } }, /wants action\.run/],
    [{ text: 'a', more: 1 }, /a field "more"/],
  ]
  for (const [notice, fault] of refused) assert.match(await surface.run(notice => (window as any).say(notice), notice) as string, fault)
  // This notice has no action, so the strip shows the text alone and said() expects a single part.
  await surface.run(() => (window as any).say({ text: 'It broke', kind: 'failed' }))
  await said('Atlas: It broke')
  // Its add-on goes, and its line with it.
  await surface.click('button')
  await said('Atlas: The isle is laid', 'Undo')
  await call('addon', 'toggle', 'maps.atlas', false)
  await said()
})
