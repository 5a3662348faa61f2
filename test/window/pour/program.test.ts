/*
 * Measures the layout of a book opened in the running program, whose single chapter repeats one
 * sentence twelve times. Both tests put DOM ranges over the first paragraph inside the page and
 * bring back plain numbers: one counts words broken across lines, the other compares the width of
 * the same forty characters at five scales.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { chapter, openBook } from '../desk/volume'

test('the running program breaks long words at the ends of justified lines', async t => {
  const sentence = 'Die Straßenlaterne beleuchtete selbstverständlich die Donaudampfschifffahrtsgesellschaft. '
  const { page } = await openBook(t, [chapter(sentence.repeat(12))])
  const broken = await page.run(() => {
    const text = document.querySelector('.stack p[data-block]')!.firstChild as Text
    const range = document.createRange()
    // A range beside a line break can report more than one rectangle, so the last is taken.
    const topOf = (at: number) => {
      range.setStart(text, at)
      range.setEnd(text, at + 1)
      return Array.from(range.getClientRects()).at(-1)!.top
    }
    let count = 0
    // Both characters must be letters, so a line that ends at a space or a hyphen is not counted.
    for (let at = 1; at < text.length; at++) if (/\p{L}\p{L}/u.test(text.data.slice(at - 1, at + 1)) && topOf(at) > topOf(at - 1) + 5) count++
    return count
  })
  assert.ok(broken > 3, `${broken} broken words`)
})

test('a line holds the same words at every scale of the window, as in print', async t => {
  const { page } = await openBook(t, [chapter('Noch im Herbst ging eine während auf und ab. '.repeat(12))])
  const wide = () => page.run(() => {
    const [text] = document.querySelector('.stack p[data-block]')!.childNodes
    const line = document.createRange()
    line.setStart(text!, 0)
    line.setEnd(text!, 40)
    return [devicePixelRatio, line.getBoundingClientRect().width / document.querySelector('.stack > .sheet')!.getBoundingClientRect().width] as const
  })
  // Keyed by the pixel ratio: two scales that came out alike would leave fewer than five entries.
  const seen = new Map<number, number>()
  for (const scale of [50, 70, 100, 150, 200]) {
    await page.run(scale => (window as any).api.settings.set('uiScale', scale), scale)
    const dots = 1.3 * scale / 100
    await page.waitFor(dots => Math.abs(devicePixelRatio - dots) < 0.01 && Math.abs(Number(getComputedStyle(document.documentElement).getPropertyValue('--dots')) - dots) < 0.01, dots)
    seen.set(...await wide())
  }
  const widths = [...seen.values()]
  assert.ok(widths.length === 5 && Math.max(...widths) / Math.min(...widths) < 1.000001, widths.join(' '))
})
