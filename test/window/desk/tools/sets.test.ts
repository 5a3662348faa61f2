/*
 * Follows a tool set through its whole life: made in the dialog, chosen for the book from the
 * toolbar's menu, used, and found again by a second program on the same data. The dialog is a
 * window of its own, so the test waits for it to appear and to be gone before it turns to the
 * other page. What the toolbar holds is read as a list of tool ids in the order of the page, and
 * that list is compared across the restart.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../../../kit/program'
import { chapter, openBook } from '../volume'

test('an author makes a tool set by pointer and keyboard, gives it to a book, and finds it after a restart', async t => {
  const { program, page } = await openBook(t, [chapter('Snow fell on the bridge.')])
  const row = (selector: string) => page.run(selector => [...document.querySelectorAll<HTMLElement>(`${selector} [data-tool]`)].map(tool => tool.dataset.tool).join(' '), selector)
  // Opens the toolbar's menu and takes the rows in turn; "sets" has to come first, as it leads to
  // "newSet".
  const menu = async (...picks: string[]) => {
    await page.click('.toolbar', { button: 'right' })
    for (const pick of picks) await page.click(`.floating [data-row="${pick}"]`)
  }
  await page.click('.stack p[data-block]', { count: 2 })
  await page.waitFor(() => document.querySelector<HTMLElement>('.toolbox')!.offsetWidth)
  if (process.env.PICTURES) await program.picture('/tmp/tools/row-light.png')

  // On a screen that is low for so large an interface, the dialog stands whole all the same.
  await page.run(async () => { await (window as any).api.settings.set('uiScale', 120) })
  await menu('sets', 'newSet')
  await program.shown('dialog')
  const dialog = program.page('dialog')
  // The name is typed without a click, so the field must have the focus by now.
  await dialog.waitFor(() => document.activeElement!.className === 'setname')
  assert.ok(await dialog.run(() => document.querySelector('.dlg-buttons > .btn')!.getBoundingClientRect().bottom <= innerHeight))
  await dialog.type('Night')
  await dialog.press('Enter')
  await dialog.drag(['[data-item=h1]', '.toolfit [data-tool=undo]'])
  // The last card is the set for the box at the selection. It is emptied first, so that it holds
  // just what is added next.
  await dialog.click('.toolcard:last-child .toolclear')
  await dialog.drag(['[data-item=bold]', '.toolcard:last-child .toolfit'])
  // The same by keyboard: Enter on the focused tool puts it behind bold, and the box later reads
  // "bold quote".
  await dialog.run(() => document.querySelector<HTMLElement>('[data-item=quote]')!.focus())
  await dialog.press('Enter')
  if (process.env.PICTURES) await program.picture('/tmp/tools/fitting.png')
  await dialog.click('.dlg-buttons > .primary')
  await program.gone('dialog')
  assert.match(await row('.toolrow'), /^undo redo/, 'a set that was made is not in use yet')

  await page.click('.toolbar', { button: 'right' })
  await page.click('.floating [data-row=sets]')
  // The new set's row has an id that is not known beforehand, so it is looked up by the name given
  // in the dialog.
  const night = await page.waitFor(() => [...document.querySelectorAll<HTMLElement>('.floating [data-row]')].find(one => one.textContent!.includes('Night'))?.dataset.row)
  await page.click(`.floating [data-row="${night}"]`)
  await page.waitFor(() => document.querySelector('.toolrow [data-tool=h1]'))
  const mine = await row('.toolrow')
  assert.match(mine, /undo/)
  // The box comes with a selection, so a word is selected again before its tools are read.
  await page.click('.stack p[data-block]', { count: 2 })
  await page.waitFor(() => document.querySelector('.toolbox:not([hidden]) [data-tool=quote]'))
  assert.equal(await row('.toolbox'), 'bold quote')
  await program.quit()

  // The first program has quit by now, so what the second one shows can only come from the data it
  // left.
  const again = await startProgram(t, { data: program.data, env: { CALVENOR_CHOOSER: '' } })
  await again.shown('working')
  const back = again.page('working')
  await back.waitFor(() => document.querySelector('.toolrow [data-tool=h1]'))
  assert.equal(await back.run(() => [...document.querySelectorAll<HTMLElement>('.toolrow [data-tool]')].map(tool => tool.dataset.tool).join(' ')), mine)
})
