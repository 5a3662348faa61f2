/*
 * Runs the program twice on the same data. The first run opens the column, drags it to 300,
 * removes the only panel from the rail through its dialog and quits; the second must come up with
 * the same width and a bare rail. The shortcut at the end still has to put the focus into the
 * `finds` panel, though it has no button left.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { startProgram } from '../../../kit/program'
import { chapter, openBook } from '../volume'

test('the side column and its rail come back as the author left them', async t => {
  const { program, page } = await openBook(t, [chapter('One.')])
  const stand = () => [document.querySelector<HTMLElement>('.annexcol')!.offsetWidth, document.querySelectorAll('.annexzone button').length]
  await page.press('F10')
  await page.waitFor(() => document.querySelector<HTMLElement>('.annexcol')!.offsetWidth === 220)
  const rail = await page.run(() => document.querySelector('.annexrail')!.getBoundingClientRect().left)
  await page.drag(['.annex > .split', [rail - 260, 400], [rail - 300, 400]])
  // The drag ends 300 pixels from the rail. Waiting for the stored value makes sure the width is
  // written before the program quits.
  await page.waitFor(async () => (await (window as any).api.settings.all()).annexWidth === 300)

  await page.click('.annexfoot button')
  await program.shown('dialog')
  const dialog = program.page('dialog')
  await dialog.run(() => document.querySelector<HTMLElement>('.railicon')!.focus())
  await dialog.press('Delete')
  await dialog.click('.dlg-buttons > .primary')
  await program.gone('dialog')
  await page.waitFor(() => !document.querySelector('.annexzone button'))
  assert.deepEqual(await page.run(stand), [300, 0])
  await program.quit()

  const second = await startProgram(t, { data: program.data })
  await second.shown('working')
  const again = second.page('working')
  await again.waitFor(() => document.querySelector('.stack p[data-block]'))
  assert.deepEqual(await again.run(stand), [300, 0])
  await again.press('Ctrl+Shift+f')
  await again.waitFor(() => document.activeElement?.closest('[data-panel=finds]'))
})
