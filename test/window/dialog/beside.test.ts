/*
 * Checks what happens between a dialog and the window it stands over: where typed letters go, what
 * a press beside the dialog closes, and where the focus returns. Every test starts a program of
 * its own and drives several of its windows. Dialogs are opened partly by calling the page's
 * global api, partly by clicking, and the focus is then followed from window to window.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Api } from '../../../src/common/bridge'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { chapter, openBook } from '../desk/volume'

declare const api: Api

test('who types on as a dialog comes up loses no letter to it', async t => {
  const program = await startProgram(t)
  const [chooser, dialog] = ['chooser', 'dialog'].map(program.page)
  await program.shown('chooser')
  const typed = []
  // Whether letters are lost depends on timing, so the round is run six times. The typing follows
  // the showing directly, without a wait for the focus, as that gap is what is tested.
  for (let times = 0; times < 6; times++) {
    // The promise is dropped on purpose: run returns at once and typing can begin while the dialog
    // is still up.
    await chooser.run(() => { void api.dialog.open({ kind: 'project' }) })
    await program.shown('dialog')
    await dialog.type('The Winter')
    typed.push(await dialog.read('#f-name'))
    await dialog.press('Escape')
    await program.gone('dialog')
  }
  assert.deepEqual(typed, typed.map(() => 'The Winter'))
})

test('a press beside a dialog closes its open list first, and leaves the keyboard where it is', async t => {
  const program = await startProgram(t)
  const [working, dialog, settings] = ['working', 'dialog', 'settings'].map(program.page)
  await program.shown('chooser')
  await program.page('chooser').run(async parent => {
    const { dir } = await api.library.create({ name: 'Winter', author: '', parent }) as { dir: string }
    api.library.pick(dir)
  }, join(program.data, 'projects'))
  await program.shown('working')
  const lists = (page: typeof dialog) => page.run(() => document.querySelectorAll('.floating').length)

  await working.click('[data-cat="books"] .pcard:not([data-book])')
  await program.shown('dialog')
  await dialog.waitFor(() => document.activeElement!.id === 'f-name')
  // The tip belongs to the dialog, yet it must go when the pointer moves into the window beside
  // it.
  await dialog.point('.ihint')
  await dialog.waitFor(() => document.querySelector('.tip'))
  await working.point([30, 300])
  await dialog.waitFor(() => !document.querySelector('.tip'))
  await dialog.type('Snow')
  await dialog.click('#ts-languages')
  await dialog.waitFor(() => document.querySelector('.floating'))
  // The first press beside ends only the list. The typed name and the focus on the language button
  // show that the dialog was left as it was; the second press closes it.
  await working.click([30, 300])
  await until('the end of the list', async () => !await lists(dialog))
  assert.equal(await dialog.read('#f-name'), 'Snow')
  assert.equal(await dialog.run(() => document.activeElement!.id), 'ts-languages')
  await working.click([30, 300])
  await program.gone('dialog')

  await working.click('#gear')
  await program.shown('settings')
  await settings.click('.select')
  await settings.waitFor(() => document.querySelector('.floating'))
  await working.click([30, 300])
  await until('the end of the list', async () => !await lists(settings))
  await working.click([30, 300])
  await program.gone('settings')
})

test('an author who presses into the text as a notice comes up writes on after it, and in a dialog under it', async t => {
  const { program, page } = await openBook(t, [chapter('Alpha.')])
  const dialog = program.page('dialog')
  const notice = () => page.run(() => { void api.dialog.open({ kind: 'notice', title: 'dialog.cancel', body: 'dialog.cancel', values: {} }) })
  // An element can stay the active one of a window that has lost the keyboard, so hasFocus is
  // asked as well.
  const keysAt = (hands: typeof page, selector: string) => hands.waitFor(selector => document.hasFocus() && document.activeElement!.matches(selector), selector)
  await page.click('.stack p[data-block]')
  await keysAt(page, '.stack')
  const text = await page.run((): [number, number] => {
    const { left, top } = document.querySelector('.stack p[data-block]')!.getBoundingClientRect()
    return [left + 9, top + 9]
  })
  // The press has to fall between the veil going up and the notice being shown. That moment cannot
  // be forced, so each round opens a notice, presses and looks; if the notice was already shown,
  // it is cleared away and the next round tries again.
  await until('a press before the notice is seen', async () => {
    await notice()
    await page.waitFor(() => !document.getElementById('veil')!.hidden)
    // It neither closes it nor takes the caret away.
    await page.click(text)
    if ((await program.pages()).some(({ name, shown }) => name === 'dialog' && !shown)) return true
    // The press came too late, and may have closed it.
    await until('its end', async () => !(await program.pages()).some(({ name }) => name === 'dialog')
      || void await dialog.run(() => document.querySelector<HTMLElement>('.btn')?.click()).catch(() => {}))
  })
  await program.shown('dialog')
  await keysAt(dialog, '.btn')
  await dialog.press('Enter')
  await program.gone('dialog')
  await keysAt(page, '.stack')

  await page.run(() => { void api.dialog.open({ kind: 'project' }) })
  await program.shown('dialog')
  await keysAt(dialog, '#f-name')
  await notice()
  await keysAt(dialog, '.btn')
  await dialog.press('Enter')
  // The notice stood over the project dialog, so the keyboard goes back to that dialog's field and
  // not to the text beneath both.
  await keysAt(dialog, '#f-name')
  await dialog.click('.iconbtn[data-tip]')
  await program.shown('picker')
  // With the picker open, a press into the text closes neither it nor the dialog, as the next
  // steps still use both.
  await page.click([30, 300])
  await program.page('picker').click('#choose')
  await program.gone('picker')
  await keysAt(dialog, '.iconbtn')
  await dialog.press('Escape')
  await keysAt(page, '.stack')
})
