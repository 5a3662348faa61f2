/*
 * Follows the window's title from an open volume to the chooser, and looks for the tab of a
 * minimised dialog on the way. Title and tabs are read from the program's stage, not from the page
 * that is clicked, so they are polled until they have followed.
 */
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { chapter, openBook } from '../desk/volume'

test('the system’s title bar names project and volume, and a minimised dialog is found by its name', async t => {
  const { program, page } = await openBook(t, [chapter('It snowed.')])
  // returnByValue brings back the plain string; without it an object could come back as a mere
  // handle.
  const onStage = async (expression: string) => (await program.stage('Runtime.evaluate', { expression, returnByValue: true })).result.value
  await until('the title', async () => await onStage('document.title') === 'Winter · Snow · Calvenor Writing')
  await page.click('.bookedit')
  await program.shown('dialog')
  const dialog = program.page('dialog')
  await dialog.click('.advlink')
  await dialog.click('[data-window=minimize]')
  await until('the tab', async () => await onStage('document.querySelector("#tabs > button")?.textContent') === 'Snow · Edit book')
  await page.press('Ctrl+1')
  await program.shown('chooser')
  // With the chooser in front the title must drop project and volume again, though a volume was
  // open a moment ago.
  await until('the plain title', async () => await onStage('document.title') === 'Calvenor Writing')
})
