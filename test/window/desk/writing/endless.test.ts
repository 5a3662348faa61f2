/*
 * Builds a chapter around one word of 30000 letters, and a footnote of another, then types at its
 * head against the clock and near its end to see that the caret still finds its place.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { ANCHOR } from '../../../../src/common/editor/doc'
import { chapter, openBook } from '../volume'

test('an author writes in a word that has no end, over a footnote of such words', { timeout: 120_000 }, async t => {
  const endless = 'x'.repeat(30_000)
  const { page } = await openBook(t, [{
    ...chapter(), blocks: [{ runs: [{ t: 'Snow' }, { t: ANCHOR, o: 'f' }, { t: ` ${endless}` }] }], footnotes: [{ id: 'f', runs: [{ t: endless }] }],
  }])
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+Home')
  const begun = performance.now()
  await page.type('It is ')
  assert.match(await page.run(() => document.querySelector('.stack p[data-block]')!.textContent!), /^It is Snow/)
  assert.ok(performance.now() - begun < 12_000, `${performance.now() - begun} ms`)
  // The caret stands in such a word as in any other.
  await page.press('Ctrl+End')
  await page.press('ArrowLeft')
  await page.type('!')
  // The word runs over several sheets, with a paragraph element on each, so the chapter's end is
  // in the last one.
  assert.match(await page.run(() => [...document.querySelectorAll('.stack p[data-block]')].at(-1)!.textContent!), /x!x$/)
})
