/*
 * Renders the gallery page with the system's forced colours switched on and checks that the state
 * of a control can still be seen. A switch, a tab and an icon button are each photographed with
 * their state attribute true and then false, and the two pictures must differ. A second part reads
 * computed colours from two buttons added to the page.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openSheet } from '../../kit/sheet'

test('what is on, chosen or pressed is told from what is not in the colours the system forces', async () => {
  const sheet = await openSheet('test/window/page/gallery.ts', { width: 900, height: 900 })
  try {
    await sheet.run(() => (window as any).built)
    await sheet.order('Emulation.setEmulatedMedia', { features: [{ name: 'forced-colors', value: 'active' }, { name: 'prefers-reduced-motion', value: 'reduce' }] })
    for (const [selector, state] of [['.swx', 'aria-checked'], ['.seg > button', 'aria-selected'], ['.iconbtn', 'aria-pressed']] as const) {
      const seen = async (value: string) => {
        const clip = await sheet.run((selector, state, value) => {
          const found = document.querySelector(selector)!
          found.setAttribute(state, value)
          const { x, y, width, height } = found.getBoundingClientRect()
          // Three pixels more on each side bring an outline drawn around the control into the
          // picture.
          return { x: x - 3, y: y - 3, width: width + 6, height: height + 6, scale: 1 }
        }, selector, state, value)
        return (await sheet.order('Page.captureScreenshot', { format: 'png', clip, captureBeyondViewport: true })).data
      }
      // The pictures are compared as encoded text, so one differing pixel is enough.
      assert.notEqual(await seen('true'), await seen('false'), selector)
    }
    // What is chosen is read all the same: the name on a cover whose menu is open, and the typeface under its button.
    const [name, paper, over] = await sheet.run(() => {
      document.body.insertAdjacentHTML('beforeend', `<button class="pcard" aria-haspopup="menu" aria-expanded="true"><span class="cover"><span class="cover-blank">Snow</span></span></button>
        <button class="pick" aria-pressed="true"></button>`)
      const style = (selector: string) => getComputedStyle(document.querySelector(selector)!)
      return [style('.pcard[aria-expanded] .cover-blank').color, style('.pcard[aria-expanded] .cover').backgroundColor, style('.pick').backgroundColor]
    })
    assert.notEqual(name, paper)
    // Fully transparent: a fill on the pressed button would hide the typeface beneath it.
    assert.equal(over, 'rgba(0, 0, 0, 0)')
  } finally {
    await sheet.close()
  }
})
