/*
 * Measures a paragraph of a book and a button of the menu, adds three typefaces from files and
 * measures again; the widths must stay the same.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { renamed, sfnt, shipped } from '../../kit/typefaces'
import { chapter, openBook } from '../desk/volume'

test("an author's own typeface that is called like one of the program's changes neither the books nor the windows", async t => {
  const { program, page } = await openBook(t, [chapter('It snowed all night.')])
  const widths = () => page.run(async () => {
    // Widths can be compared only once the faces still loading have come.
    await document.fonts.ready
    return ['.stack p[data-block]', '#menubar button'].map(selector => {
      const text = document.createRange()
      text.selectNodeContents(document.querySelector(selector)!)
      return Math.round(text.getBoundingClientRect().width)
    })
  })
  const before = await widths()
  // The last one tells when all of them have come.
  for (const family of ['Merriweather', 'Roboto', 'Birke']) {
    const file = join(program.data, `${family}.ttf`)
    // Each file holds Courier Prime under another name, so text that took it for the program's own
    // typeface would show by its changed width.
    writeFileSync(file, sfnt(renamed(shipped('courier-prime'), family)))
    await page.run((family, regular) => (window as any).api.fonts.add(family, { regular }), family, file)
  }
  await page.waitFor(() => [...document.fonts].some(({ family }) => family.includes('Birke')))
  assert.deepEqual(await widths(), before)
})
