// Prints what a changed row of the typesetting costs until the page beside it shows it, over every category of both
// kinds of volume: `stage <median> ms`.
import { figure, median } from '../../test/kit/figure'
import { click, openPage, page, UHR, wide } from '../../test/window/dialog/book/page'

await openPage()
try {
  const times: number[] = []
  for (const more of [{ chapterHead: 'both' }, { kind: 'binder', pageFormat: 'a4' }]) {
    await wide({ book: { ...UHR, ...more } })
    for (const part of ['page', 'chapter', 'text']) {
      await click(`[data-part=${part}]`)
      times.push(...await page.run(async () => {
        const times: number[] = []
        for (const { id } of document.querySelectorAll<HTMLElement>('.numberbox > input')) {
          const field = document.getElementById(id)!
          field.focus()
          const sheet = document.querySelector('.stagestack')!
          const start = performance.now()
          field.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true, cancelable: true }))
          while (sheet.isConnected) await new Promise(done => setTimeout(done))
          void document.body.offsetHeight
          times.push(performance.now() - start)
        }
        return times
      }))
    }
  }
  figure('stage', median(times), 'ms')
} finally {
  await page.close()
}
