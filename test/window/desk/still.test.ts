/*
 * Measures where things stand in the page, lets the author do something, and measures again. The
 * top of the paper must be the same before and after the menu key, a menu on a word must lie
 * wholly above or below it, and a longer word count must not narrow the title or make the side
 * column overflow.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { chapter, openBook } from './volume'

test('nothing moves under an author who asks for a menu or whose book grows', async t => {
  const { page } = await openBook(t, [chapter(...Array.from({ length: 40 }, () => 'It snowd all night and nobody came down to the harbour.')), chapter('Still.')])
  const paper = () => page.run(() => document.querySelector('.stack')!.getBoundingClientRect().top)
  // A menu without height counts as not there yet, so the wait goes on until it can be measured.
  const menu = () => page.waitFor(() => {
    const box = document.querySelector('.floating')?.getBoundingClientRect()
    return box?.height ? { top: box.top, bottom: box.bottom } : null
  })

  // A caret low on the desk, where a step of it would roll the paper on.
  const [x, y] = await page.run(() => {
    const desk = document.querySelector('.desk')!.getBoundingClientRect()
    // The lowest paragraph that ends more than 4 pixels above the desk's edge; the click goes 8
    // pixels above its bottom, into its last line.
    const line = [...document.querySelectorAll('.stack p[data-block]')].map(one => one.getBoundingClientRect()).findLast(({ bottom }) => bottom < desk.bottom - 4)!
    return [line.left + 60, line.bottom - 8] as [number, number]
  })
  await page.click([x, y])
  // Measured after the click, so a roll caused by the click itself is not blamed on the menu.
  const before = await paper()
  await page.press('ContextMenu')
  await menu()
  assert.equal(await paper(), before)
  await page.press('Escape')

  // The word keeps in sight, wherever the menu finds room.
  await page.waitFor(() => document.querySelector('.waves path'))
  const word = await page.run(() => {
    const range = document.createRange()
    const text = document.querySelector('.stack p[data-block="3"]')!.firstChild!
    // The paragraph's first child may be an element around the text, and the range needs the text
    // node itself.
    const node = text instanceof Text ? text : text.firstChild!
    // Letters 3 to 8 of "It snowd all" are the misspelt "snowd".
    range.setStart(node, 3)
    range.setEnd(node, 8)
    const { left, top, bottom, width } = range.getBoundingClientRect()
    return { x: left + width / 2, top, bottom }
  })
  await page.click([word.x, (word.top + word.bottom) / 2], { button: 'right' })
  const box = await menu()
  assert.ok(box.top >= word.bottom || box.bottom <= word.top, JSON.stringify({ word, box }))
  await page.press('Escape')

  const column = () => page.run(() => {
    const side = document.querySelector('.side')!
    return [document.querySelector('.booktitle')!.clientWidth, side.scrollHeight > side.clientHeight]
  })
  // The title's width with the old count is kept, to be compared with the width beside "123,456".
  const [room] = await column()
  await page.run(() => { document.querySelector('.bookwords')!.textContent = '123,456' })
  assert.deepEqual(await column(), [room, false])
})
