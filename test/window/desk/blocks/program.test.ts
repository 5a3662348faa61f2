/*
 * Writes lists, a table and a chapter link in the running program as an author would, by typing
 * and from the list behind '/'. After each part `read` turns the sheets into plain strings, and
 * `become` waits until they match. The second chapter is then renamed to see the link follow, and
 * a second program on the same folder must show the same lines. Two checks for accessibility run
 * in between, one of them with the list open.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { newFolder } from '../../../kit/folders'
import type { Hands } from '../../../kit/hands'
import { until } from '../../../kit/hands'
import { startProgram } from '../../../kit/program'
import { inaccessible } from '../../page/checkaxe'
import { chapter, openBook } from '../volume'

/** The sheets as an author reads them: signs and ticks in front of the lines, the cells of a table parted. */
const read = (page: Hands) => page.run(() => [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].map(line => {
  // Empty cells hold a zero-width space, which is taken out so that they read as nothing between
  // two strokes.
  const cells = [...line.querySelectorAll('.cell')].map(cell => cell.textContent!.replaceAll('\u200B', ''))
  const tick = line.querySelector('.tick')?.getAttribute('aria-checked')
  return cells.length ? cells.join('|') : `${line.dataset.mark ?? ''}${tick ? tick === 'true' ? '[x]' : '[ ]' : ''}${line.textContent}`
}))

test('lists, a table and a link come from the list and by typing, and stand after a restart', async t => {
  const data = newFolder('blocks')
  const { program, page } = await openBook(t, [chapter(''), chapter('Elsewhere.')], { data })
  const become = async (...lines: string[]) => {
    let seen: string[] = []
    // The last lines seen are kept, so when the wait runs out the assertion shows them beside the
    // expected ones.
    await until('the lines', async () => String(seen = await read(page)) === String(lines)).catch(() => assert.deepEqual(seen, lines))
  }
  const press = async (...keys: string[]) => { for (const key of keys) await page.press(key) }
  await page.click('.stack p[data-block]')
  await page.type('/task')
  // Enter chooses from the list only once a row is marked, so the test waits for that.
  await page.waitFor(() => document.querySelector('.floating .marked'))
  // A list over the page is no part of its outline.
  assert.deepEqual((await inaccessible(page)).filter(fault => !/^region.*floating/.test(fault)), [], 'with the list open')
  await press('Enter')
  await page.type('Snow')
  await press('Enter')
  await page.type('Ice')
  // The first Enter opens a new item, the second leaves the list from that empty item.
  await press('Enter', 'Enter')
  await page.type('1. first')
  await press('Enter', 'Tab')
  await page.type('inner')
  // One Enter opens an item under 'inner', the next climbs out of the inner level, and the last
  // leaves the list.
  await press('Enter', 'Enter', 'Enter')
  await page.type('/table')
  await press('Enter')
  for (const word of ['a', 'b', 'c', 'd', 'e']) {
    await page.type(word)
    await press('Tab')
  }
  await become('[ ]Snow', '[ ]Ice', '1.first', 'a)inner', 'a|b|c|d|e|', '')
  await page.click('.tick')
  // A ticked task moves below the open one, so Ice now stands first.
  await become('[ ]Ice', '[x]Snow', '1.first', 'a)inner', 'a|b|c|d|e|', '')
  await page.click('.tgrip-col')
  // The table had two columns. The new third one is empty, so its rows read 'a|b|', 'c|d|' and
  // 'e||'.
  await become('[ ]Ice', '[x]Snow', '1.first', 'a)inner', 'a|b||c|d||e||', '')
  // Leaves the table for a line under it, where Enter would stay in the cell.
  await press('Ctrl+Enter')
  await page.type('see /link')
  await press('Enter')
  await page.type('chapter 2')
  await press('Enter')
  await become('[ ]Ice', '[x]Snow', '1.first', 'a)inner', 'a|b||c|d||e||', 'see Chapter 2', '')
  assert.deepEqual(await inaccessible(page), [])

  // The other chapter gets a new title.
  await page.run(() => { [...document.querySelectorAll<HTMLElement>('.tnode')].at(-1)!.focus() })
  await press('F2')
  await page.waitFor(() => document.activeElement?.matches('.tname-input'))
  await press('Ctrl+A')
  await page.type('The Lake')
  await press('Enter')
  const lines = ['[ ]Ice', '[x]Snow', '1.first', 'a)inner', 'a|b||c|d||e||', 'see The Lake', '']
  await become(...lines)
  await program.quit()

  const again = await startProgram(t, { data, env: { CALVENOR_CHOOSER: 'off' } })
  const later = again.page('working')
  // The program may come up with the books to choose from or with the sheets already open; a tile
  // is clicked if there is one, and either ends the wait.
  await later.waitFor(() => {
    const tile = document.querySelector<HTMLElement>(':root[lang=en] body:not(.starting) [data-book]')
    tile?.click()
    return tile || document.querySelector('.stack p[data-block]')
  })
  await later.waitFor(() => document.querySelector('.chapterlink'))
  assert.deepEqual(await read(later), lines)
})
