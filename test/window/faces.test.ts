/*
 * Asks a page for each listed family in regular, bold, italic and bold italic, and gathers the
 * cuts that do not load.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openSheet } from '../kit/sheet'

test('the shipped typefaces load in a real page, each in its four cuts', async t => {
  const sheet = await openSheet('test/kit/empty.ts')
  t.after(() => sheet.close())
  const faces = await sheet.run(async () => {
    const wanted = ['Courier Prime', 'EB Garamond', 'Lato', 'Literata', 'Lora', 'Merriweather', 'Open Sans', 'Source Serif 4', 'Tinos']
    const cuts = ['400 20px', '700 20px', 'italic 400 20px', 'italic 700 20px']
    const failed: string[] = []
    for (const family of wanted) {
      for (const cut of cuts) {
        const loaded = await document.fonts.load(`${cut} '${family}'`, 'Aā')
        // The two letters must bring two faces. A family that the page does not know yields an
        // empty list and no error, so the length has to be checked too.
        if (loaded.length !== 2 || loaded.some(face => face.status !== 'loaded')) failed.push(`${cut} ${family}`)
      }
    }
    return failed
  })
  assert.deepEqual(faces, [])
})
