/*
 * Takes one add-on archive through its life in a started program: it is inspected, offered in a
 * dialog, installed, set up, changed from the settings window, switched off from outside and
 * removed. Calls go through the api object of the chooser page, while dialogs are worked with
 * clicks and keys, so what a person does is checked against what the api then reports. The steps
 * share one program and one data folder and build on one another, so their order matters. The last
 * steps install a successor of the same name twice and switch on an add-on that was written
 * straight to disk.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { inaccessible } from '../../window/page/checkaxe'
import { archive, manifest, need } from './room'

const PICTURES = process.env.CALVENOR_PICTURES

test('an author reads what an add-on may do, takes it in, sets it up and throws it away', async t => {
  const program = await startProgram(t, { env: { CALVENOR_SYSTEM_LANG: 'en-US' } })
  await program.shown('chooser')
  const chooser = program.page('chooser')
  const picture = async (name: string) => { if (PICTURES) await program.picture(join(PICTURES, `${name}.png`)) }
  // The function runs in the page, where the variables of this test do not exist, so family,
  // member and args are handed over as arguments.
  const call = (family: string, member: string, ...args: unknown[]) =>
    chooser.run((family, member, args) => (window as any).api[family][member](...args), family, member, args) as Promise<any>
  /** Opens a dialog and leaves its answer in the page. */
  const open = async (spec: object) => {
    // The promise of the dialog is not awaited, because it settles only once the dialog is
    // answered and the clicks below would then never come. Setting 'none' first keeps a missing
    // answer apart from null, which is a real one.
    void chooser.run(spec => { (window as any).said = 'none'; void (window as any).api.dialog.open(spec).then((answer: unknown) => { (window as any).said = answer }) }, spec)
    await program.shown('dialog')
    return program.page('dialog')
  }
  const answer = async () => {
    await program.gone('dialog')
    return chooser.run(() => (window as any).said)
  }

  // The checks below lean on these values: 6000 is typed against the max of 900, the last option
  // of `look` is relief, and `title` has to stay last because slice(-1) picks it later.
  const rows = [
    { id: 'far', type: 'number', label: 'Scale', hint: 'Miles to an inch', group: 'The map', default: 5, min: 1, max: 900, offer: [5, 50, 500] },
    { id: 'look', type: 'segment', label: 'Look', default: 'ink', options: [{ value: 'ink', label: 'Ink' }, { value: 'relief', label: 'Relief' }] },
    { id: 'sea', type: 'select', label: 'Sea', group: 'The map', default: 'blue', options: [{ value: 'blue', label: 'Blue' }, { value: 'grey', label: 'Grey' }] },
    { id: 'names', type: 'switch', label: 'Names of places', default: true },
    { id: 'title', type: 'text', label: 'Title', default: '' },
  ]
  const panel = { icon: 'map', label: 'Map', about: 'The map beside the text.' }
  const needs = [need('writing:read', 'It looks for the names of your places in the manuscript.'), need('net')]
  const file = join(program.data, 'atlas.zip')
  writeFileSync(file, archive({ description: 'Draws the places of your story on a map.', needs, panel, settings: { category: { title: 'Atlas' }, rows } }))

  const { offer } = await call('addon', 'inspect', file, null)
  const { title, author, version, description } = offer.manifest
  const question = { title, author, version, description, needs: offer.manifest.needs, panel: true, alien: true, from: '' }
  let dialog = await open({ kind: 'addon', offer: question })
  assert.match(await dialog.read('.dlg-body'), /Atlas\s+A\. Thor · version 1\.0\.0[\s\S]*This add-on gets:[\s\S]*Reads along[\s\S]*It looks for the names[\s\S]*at your own risk/)
  await picture('offer')
  assert.deepEqual(await inaccessible(dialog), [])
  // Enter out of habit.
  await dialog.press('Enter')
  // Enter straight after opening counts as a no: the answer is null, and true comes only from the
  // click on the primary button further down.
  assert.equal(await answer(), null)
  // Inspecting and asking leave no add-on folder behind, so a refusal has nothing to clear away.
  assert.equal(existsSync(join(program.data, 'addons')), false)
  dialog = await open({ kind: 'addon', offer: question })
  await dialog.click('.btn.primary')
  assert.equal(await answer(), true)

  // Installing takes the ticket that inspect() gave out and not the path, so the inspection has to
  // come first.
  const { addon } = await call('addon', 'install', offer.ticket)
  assert.deepEqual([addon.name, addon.on], ['maps.atlas', true])
  const shelf = await call('addon', 'list')
  // A panel id is the add-on's name with /panel behind it. It stands second, after finds, and the
  // check with panels[1] near the end relies on that place.
  assert.deepEqual([shelf.addons.length, shelf.panels.map(({ id }: any) => id), shelf.categories[0].value.title], [1, ['finds', 'maps.atlas/panel'], 'Atlas'])
  assert.equal((await call('settings', 'context')).categories.at(-1).owner, 'maps.atlas')

  dialog = await open({ kind: 'addonSetup', name: 'maps.atlas', title, author, version, icon: 'map', verified: false, rows, values: await call('addon', 'values', 'maps.atlas'), panel, laid: false })
  await picture('general')
  await dialog.click('.swx')
  await until('the panel in the rail', async () => (await call('settings', 'all')).panels?.includes('maps.atlas'))
  // The second page of the dialog is reached by keys alone: back by one stop, then one to the
  // right.
  await dialog.press('Shift+Tab')
  await dialog.press('ArrowRight')
  await dialog.waitFor(() => document.querySelector('#page-addon:not([hidden])'))
  await until('its height', async () => dialog.run(() => document.documentElement.scrollHeight <= innerHeight))
  // Values are asked of the program while the dialog is still open, which shows that a change is
  // stored when it is made and not when the dialog closes.
  const values = () => call('addon', 'values', 'maps.atlas')
  await dialog.click('.numberbox > .iconbtn')
  await dialog.waitFor(() => document.querySelector('[role=menu]'))
  await picture('addon')
  // Escape closes the menu alone; the dialog has to survive it, since the next steps go on in it.
  await dialog.press('Escape')
  await dialog.click('.numberbox > input')
  // Selecting everything first makes the typed number replace the old one instead of joining its
  // digits.
  await dialog.press('Ctrl+A')
  await dialog.type('6000')
  await dialog.press('Enter')
  // 6000 lies above the max of 900, so it is brought down to 900 and not refused.
  await until('a number within its bounds', async () => (await values()).far === 900)
  await dialog.click('.seg[role=group] > :last-child')
  await until('a choice', async () => (await values()).look === 'relief')
  // A character that hides: refused, and what was set before stands.
  await dialog.click('.row > input:not([type])')
  await dialog.type('a\u200bb')
  await dialog.press('Enter')
  await dialog.waitFor(() => !document.querySelector<HTMLElement>('.dlg-fault')!.hidden)
  await picture('refused')
  assert.deepEqual(await inaccessible(dialog), [])
  await dialog.click('.btn.primary')
  assert.equal(await answer(), true)
  assert.deepEqual(await values(), { far: 900, look: 'relief', sea: 'blue', names: true, title: '' })
  // A press beside the window ends it as well, and what stands in its fields holds.
  dialog = await open({ kind: 'addonSetup', name: 'maps.atlas', title, rows: rows.slice(-1), values: await values(), panel: null, laid: false })
  await dialog.click('.row > input')
  await dialog.type('Isles')
  await chooser.click([30, 300])
  // Closing from outside gives null as Enter did, yet here it does not mean that the edit is
  // dropped: Isles was typed without Enter and still has to arrive.
  assert.equal(await answer(), null)
  await until('the title', async () => (await values()).title === 'Isles')

  // The settings window draws the same rows in a category of the add-on's own.
  void call('settings', 'open', null, null, 'general', 'maps.atlas/category').catch(() => {})
  await program.shown('settings')
  const settings = program.page('settings')
  await settings.waitFor(() => document.body.innerText.includes('Miles to an inch'))
  await settings.click('.swx')
  // The switch starts at its default of true, so one click has to show false before the stored
  // value is asked for.
  await settings.waitFor(() => document.querySelector('.swx[aria-checked=false]'))
  assert.equal((await values()).names, false)
  await picture('settings')
  await settings.press('Escape')
  await program.gone('settings')

  // Another program turns the switch while this one runs.
  const switches = join(program.data, 'addons.json')
  // A string pattern replaces the first match only, which is enough with a single add-on in the
  // file. The spacing has to match what the program writes, or the file stays as it was and the
  // wait below runs out.
  writeFileSync(switches, readFileSync(switches, 'utf8').replace('"on": true', '"on": false'))
  await until('the switch', async () => !(await call('addon', 'list')).panels[1])
  assert.deepEqual(await call('addon', 'remove', 'maps.atlas'), { name: 'maps.atlas' })
  assert.deepEqual([(await call('addon', 'list')).addons, JSON.parse(readFileSync(switches, 'utf8')).addons], [[], {}])

  // The pages of the next one of its name find nothing that it stored.
  for (let times = 0; times < 2; times++) {
    // The first round stores Holm and removes the add-on; the second would read Holm instead of
    // null if the removal had left the page's storage behind.
    writeFileSync(file, archive({ needs: [need('workspace')] }))
    await call('addon', 'install', (await call('addon', 'inspect', file, null)).offer.ticket)
    // The page of the add-on has to be shown before program.page() can run anything in it.
    await call('addon', 'show', 'maps.atlas', { x: 0, y: 0, width: 200, height: 200 })
    assert.equal(await program.page('maps.atlas').run(() => {
      const stored = localStorage.getItem('isle')
      localStorage.setItem('isle', 'Holm')
      return stored
    }), null)
    assert.deepEqual(await call('addon', 'remove', 'maps.atlas'), { name: 'maps.atlas' })
  }

  // One that is written here, by hand.
  mkdirSync(join(program.data, 'addons/maps.globe'), { recursive: true })
  writeFileSync(join(program.data, 'addons/maps.globe/addon.json'), JSON.stringify(manifest({ id: 'maps.globe' })))
  // No archive, ticket or question is involved here: a folder with a manifest is enough for
  // toggle() to find the add-on.
  assert.deepEqual(await call('addon', 'toggle', 'maps.globe', true), { name: 'maps.globe', on: true })
  // Quitting comes before the log is read, so that complaints made while closing count too.
  await program.quit()
  assert.doesNotMatch(program.log(), /failed|Error|could not/)
})
