import assert from 'node:assert/strict'
import { test } from 'node:test'
import { chapter, openBook } from '../volume'

test('an author writes in a word that has no end', { timeout: 120_000 }, async t => {
  const { page } = await openBook(t, [chapter('x'.repeat(30_000))])
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+Home')
  const begun = performance.now()
  await page.type('It snows ')
  assert.match(await page.run(() => document.querySelector('.stack p[data-block]')!.textContent!), /^It snows/)
  assert.ok(performance.now() - begun < 12_000, `${performance.now() - begun} ms`)
})
