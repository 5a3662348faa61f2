/*
 * Checks the gallery for accessibility in three palettes and two modes, six rounds in all.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openSheet } from '../../kit/sheet'
import { inaccessible } from './checkaxe'

test('everything the pages are built from can be read and reached, in every palette and mode', async () => {
  const sheet = await openSheet('test/window/page/gallery.ts', { width: 900, height: 900 })
  try {
    // Awaited first because build() sets paint only after its texts have loaded.
    await sheet.run(() => (window as any).built)
    for (const id of ['papier', 'pink-lady', 'amethyst']) for (const mode of ['light', 'dark']) {
      await sheet.run((id, mode) => (window as any).paint(id, mode), id, mode)
      assert.deepEqual(await inaccessible(sheet), [], `${id}, ${mode}`)
    }
    assert.deepEqual(sheet.lines, [])
  } finally {
    await sheet.close()
  }
})
