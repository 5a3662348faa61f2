import assert from 'node:assert/strict'
import { test } from 'node:test'
import { chapter, openBook } from '../desk/volume'

test('the running program breaks long words at the ends of justified lines', async t => {
  const sentence = 'Die Straßenlaterne beleuchtete selbstverständlich die Donaudampfschifffahrtsgesellschaft. '
  const { page } = await openBook(t, [chapter(sentence.repeat(12))])
  const broken = await page.run(() => {
    const text = document.querySelector('.stack p[data-block]')!.firstChild as Text
    const range = document.createRange()
    const topOf = (at: number) => {
      range.setStart(text, at)
      range.setEnd(text, at + 1)
      return Array.from(range.getClientRects()).at(-1)!.top
    }
    let count = 0
    for (let at = 1; at < text.length; at++) if (/\p{L}\p{L}/u.test(text.data.slice(at - 1, at + 1)) && topOf(at) > topOf(at - 1) + 5) count++
    return count
  })
  assert.ok(broken > 3, `${broken} broken words`)
})
