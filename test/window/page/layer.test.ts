/*
 * Runs the strip layer in a real page and checks both directions of its work: a picture sent as
 * strip.onPaint becomes elements, and presses on them come back as messages. Each function given
 * to sheet.run executes in the page, so what must last between calls is kept on window. The steps
 * build on one another, since every press below needs the picture painted before it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openSheet } from '../../kit/sheet'

test('the layer paints the strip\'s picture in place and hands the author\'s presses back', async () => {
  const sheet = await openSheet('test/window/page/layerfixture.ts')
  try {
    const node = (tag: string, cls: string, ...kids: unknown[]) => ({ tag, cls, css: '', icon: null, kids })
    const bar = (width: string) => ({ ...node('i', ''), css: `width: ${width};` })
    // Clears the record, sends the picture and polls until the layer has told something, for at
    // most 200 rounds of 10 ms. A null picture skips the wait.
    const paint = async (strip: unknown) => {
      await sheet.run(async strip => {
        const page = window as any
        page.told.length = 0
        page.hear('strip.onPaint', strip && { turn: 7, root: '--page: #ffffff; --ink: #000000;', mode: 'dark', node: strip, place: { left: 20, top: 10, width: 400 } })
        for (let tries = 0; strip && !page.told.length && tries < 200; tries++) await new Promise(done => setTimeout(done, 10))
      }, strip)
      return sheet.run(() => (window as any).told.map(([kind]: [string]) => kind))
    }
    // The bar's holder claims to be a script on purpose, to see what the layer makes of such a
    // tag.
    const picture = (width: string, ...more: unknown[]) => node('div', 'strip', node('span', 'stripsaid', 'Hello'), node('script', 'stripbar', bar(width)), node('button', 'stripbtn quiet', 'Later'), node('button', 'stripbtn', 'Go'), ...more)

    assert.deepEqual(await paint(picture('10%')), ['strip.painted'])
    const drawn = await sheet.run(() => {
      const strip = (window as any).fill = document.querySelector('.strip')!
      const { x, y, width } = strip.getBoundingClientRect()
      ;(window as any).fill = strip.querySelector('i')
      return [x, y, width, document.scripts.length, [...strip.querySelectorAll('button')].map(({ tabIndex }) => tabIndex)]
    })
    // An element that is none of the strip's is drawn as a span, never as what it says it is.
    assert.deepEqual(drawn, [20, 10, 400, 0, [-1, -1]])
    await paint(picture('60%'))
    // The element remembered from the first picture is still in the document with the new width,
    // so the second painting changed it and did not replace it.
    assert.equal(await sheet.run(() => { const { fill } = window as any; return fill.isConnected && fill.style.width }), '60%')

    const press = async (selector: string | null) => {
      const [x, y] = await sheet.run(selector => {
        (window as any).told.length = 0
        // The strip spans 20 to 420 across, so this point lies outside it.
        if (!selector) return [700, 500]
        const { x, y } = document.querySelector(selector)!.getBoundingClientRect()
        return [x + 4, y + 4]
      }, selector)
      await sheet.click(x, y)
      return sheet.run(() => (window as any).told[0])
    }
    // Go is the second button, hence index 1, and 7 is the turn sent with the picture. A press on
    // the strip's text names the strip itself.
    assert.deepEqual([await press('.stripbtn:not(.quiet)'), await press('.stripsaid'), await press(null)], [['strip.pressed', 7, 1], ['strip.pressed', 7, 'strip'], ['strip.elsewhere']])
    // A click made by a script is not passed on.
    await sheet.run(() => { (window as any).told.length = 0; document.querySelector('button')!.click() })
    assert.deepEqual(await sheet.run(() => (window as any).told), [])
    await paint(null)
    assert.deepEqual(await press(null), ['strip.elsewhere'])
    assert.equal(await sheet.run(() => document.querySelector('.strip')), null)
  } finally {
    await sheet.close()
  }
})
