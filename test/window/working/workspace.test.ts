/*
 * Runs the real program with a small add-on and follows one author through its workspace. Two
 * pages take part: the working window draws the rail and the frame, and the add-on's own surface
 * lies over a hole in that frame. The test therefore keeps asking which of them has the keyboard
 * and whether the surface still fits the hole. The steps build on each other, from the typed word
 * and the picked row to the language and the restart at the end.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { openDesk } from '../../main/addons/host/add'

/**
 * The add-on puts the cursor in its field, writes the ids of picks into an output, and declares
 * its frame once as it loads. Picking 'alone' swaps that frame for one without rows or buttons.
 * Most labels come in two languages, so a switch of language can be seen without the add-on doing
 * anything.
 */
const ATLAS = {
  'addon.json': { title: 'An atlas of the isles in the long book', needs: ['workspace'] },
  'addon.js': `
    document.body.style.cssText = 'padding: 30px; background: ' + addon.theme.page + '; color: ' + addon.theme.ink + '; font: 15px Roboto'
    const name = document.createElement('input'), said = document.createElement('output'), ask = document.createElement('button')
    ask.textContent = 'Ask'
    ask.onclick = () => { name.focus(); addon.dialog({ title: 'Sure', buttons: [{ id: 'yes', label: 'Yes' }], size: { width: 360, height: 240 } }) }
    document.body.append(name, ask, said)
    name.focus()
    const picked = []
    addon.onFrame(id => { picked.push(id); said.textContent = picked.join(); if (id === 'alone') addon.workspace({ title: ' A ', sidebar: [], buttons: [] }) })
    addon.workspace({
      title: { de: 'Inseln', en: 'Isles' },
      sidebar: [{ id: 'north', label: { de: 'Norden', en: 'North' }, icon: 'map' }, { id: 'south', label: { de: 'Süden', en: 'South' } }],
      buttons: [{ id: 'party', label: { de: 'Fest', en: 'Party' }, icon: 'celebration' }, { id: 'alone', label: 'Alone' }],
    })
  `,
  'dialog.js': 'addon.onButton(() => addon.close())',
}

test('an author opens the workspace of an add-on from the rail, works in it, and finds it again as it was', { timeout: 120_000 }, async t => {
  const { program, working, call, picture } = await openDesk(t, { 'maps.atlas': ATLAS })
  const page = program.page('maps.atlas')
  const tool = '[data-addon="maps.atlas"]'
  // Both conditions are needed: a page that has lost the keyboard still names its last active
  // element.
  const typesInto = (hands: typeof page, selector: string) => hands.waitFor(selector => document.hasFocus() && document.activeElement?.matches(selector), selector)
  /** What the frame shows, and how wide the hole and the surface over it are. */
  const frame = () => working.run(() => {
    // Each part gives its text or, when it has none, its class, so a row without an icon reads
    // 'addonvoid,South'. Hidden views are left out.
    const said = (selector: string) => [...document.querySelectorAll<HTMLElement>(`.view:not([hidden]) ${selector}`)].map(one => [...one.children].map(part => part.textContent || part.className).join())
    return { title: document.querySelector('.addonname')!.textContent, rows: said('.addonentry'), buttons: said('.addonaction'), picked: document.querySelector('.addonentry[aria-current]')?.textContent ?? null }
  })
  // The hole is measured in the page's own pixels and the surface in the program's, so the hole is
  // multiplied by the zoom first. One unit either way is allowed for rounding. The result is the
  // hole's width, which a later step compares.
  const covers = () => until('the surface over its hole', async () => {
    const hole = await working.run(() => document.querySelector('.addonhole')!.getBoundingClientRect().toJSON())
    const pages = await program.pages()
    const { zoom } = pages.find(({ name }) => name === 'working')!
    const { bounds, shown } = pages.find(({ name }) => name === 'maps.atlas')!
    return shown && (['x', 'y', 'width', 'height'] as const).every(side => Math.abs(bounds[side] - hole[side] * zoom) <= 1) && hole.width
  })

  await working.click('.stack p[data-block]')
  await working.click(tool)
  await typesInto(page, 'input')
  await working.waitFor(() => document.querySelector('.addonname')?.textContent === 'Isles')
  assert.deepEqual(await frame(), { title: 'Isles', rows: ['icon,North', 'addonvoid,South'], buttons: ['icon,Party', 'Alone'], picked: null })
  // Kept as the width beside the sidebar, for comparison once the sidebar is gone.
  const narrow = await covers()
  // This word also serves as a marker: it is still in the field later only if the page was not
  // loaded anew.
  await page.type('Avalon')
  await working.click('[data-pick="south"]')
  await page.waitFor(() => document.querySelector('output')!.textContent === 'south')
  // By key the way leads over the rows and buttons into the workspace, and out of it to the rail.
  for (const pick of ['party', 'alone']) {
    await working.press('Tab')
    await typesInto(working, `[data-pick="${pick}"]`)
  }
  await working.press('Tab')
  await typesInto(page, 'input')
  // From the field the first Tab stays in the add-on and reaches its button; the next finds
  // nothing more there and comes out at the rail.
  for (const at of ['button', null]) {
    await page.press('Tab')
    await typesInto(at ? page : working, at ?? '.railbtn')
  }

  // A dialog takes the keyboard, and gives it back to where the author typed.
  await page.click('button')
  await program.shown('dialog')
  // The add-on now has two painted pages under one name, its workspace and the content of the
  // dialog.
  await until('its page in the dialog', async () => (await program.pages()).filter(({ name, painted }) => name === 'maps.atlas' && painted).length === 2)
  await picture('dialog')
  await program.page('dialog').click('.btn')
  await program.gone('dialog')
  await typesInto(page, 'input')

  // Back on the desk the author writes on; the workspace stands as it was left, in the language of now.
  await working.click(tool)
  await typesInto(working, '.stack')
  await working.type('So')
  assert.match(await working.read('.stack p[data-block]'), /So/)
  // Changed while the workspace is out of sight, so it must have caught up by the time it is
  // shown.
  await call('settings', 'set', 'lang', 'de')
  await working.click(tool)
  await typesInto(page, 'input')
  // The picked row was North's neighbour in English and is still marked as 'Süden': the choice
  // goes by id, not by label.
  assert.deepEqual(await frame(), { title: 'Inseln', rows: ['icon,Norden', 'addonvoid,Süden'], buttons: ['icon,Fest', 'Alone'], picked: 'Süden' })
  assert.equal(await page.run(() => document.querySelector('input')!.value), 'Avalon')
  await picture('workspace')

  await working.click('[data-pick="alone"]')
  // The add-on sent ' A ', so the title is trimmed.
  await working.waitFor(() => document.querySelector('.addonname')?.textContent === 'A')
  // Without rows the sidebar gives up its 220 pixels, and the surface has to grow with the hole.
  assert.equal(Math.round(await covers() - narrow), 220)
  await until('its tooltip', async () => {
    // The keyboard may still be on its way into another page, and takes a tooltip along.
    for (const where of ['.brand', tool]) await working.point(where)
    // Looks once, a second after the pointer came to rest, to leave the tooltip time to rise. If
    // there is none, the next try moves the pointer away and back.
    return working.run(() => new Promise(done => setTimeout(() => done(document.querySelector('.tip.up') !== null), 1000)))
  })
  await picture('tip')
  // Pressed inside the add-on's page, the key must still reach the program and lead to the
  // manuscript.
  await page.press('Ctrl+3')
  await typesInto(working, '.stack')
  await working.click(tool)
  await typesInto(page, 'input')
  // Covers the whole run up to here, so trouble that no step noticed still fails the test.
  assert.doesNotMatch(program.log(), /failed|Error|could not|would not|was not/)
  await program.quit()

  const again = await startProgram(t, { data: program.data })
  // The new run shows the frame the add-on declares on loading, hence 'Inseln' and not the 'A' of
  // the last pick. That it appears without a click shows that the view was remembered.
  await again.page('working').waitFor(() => document.querySelector('.view[data-view="addon"]:not([hidden]) .addonname')?.textContent === 'Inseln')
  await typesInto(again.page('maps.atlas'), 'input')
})
