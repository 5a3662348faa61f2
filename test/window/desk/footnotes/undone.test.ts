/*
 * Lays a citation, pastes a long text and undoes both, then asks `strayed` whether the sheets
 * differ from a fresh pour.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openDesk } from '../writing/page'

test('steps taken back one right after the other leave the sheets as a fresh pour lays them', async t => {
  const desk = await openDesk('footnotes')
  t.after(() => desk.close())
  await desk.show(...Array.from({ length: 130 }, (_, at) => `Line ${at}`))
  const strayed = await desk.run(async () => {
    const { desk, sheets, writing, notes, strayed } = window as any
    const rest = async () => { while (!sheets.settled()) await new Promise(done => setTimeout(done, 20)) }
    // `pages[2]` is read next, so the pour must have come as far as the third sheet.
    await rest()
    // The last line of the third sheet goes over with its note, and comes back without it.
    notes.layCitation([desk.view.pages[2].to[0] - 1, 4], 'holm')
    await rest()
    desk.view.stack.focus({ preventScroll: true })
    writing.setCursor([0, 6])
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', ' and on'.repeat(99))
    desk.view.stack.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    await rest()
    // Runs twice, first for the paste and then for the citation. There is no `rest` between the
    // two, so the second undo meets whatever layout the first has left.
    for (const _ of 'ab') writing.undoText()
    return strayed()
  })
  assert.equal(strayed, '')
})
