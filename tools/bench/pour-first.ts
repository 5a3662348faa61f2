// Prints the script and layout time of the first three sheets of a chapter of 100,000 words, in a page that has poured
// nothing yet: `pour-first <median> ms`.
import { openPour } from '../../test/window/pour/page'

const times: number[] = []
for (let round = 0; round < 5; round++) {
  const page = await openPour()
  try {
    await page.lay()
    times.push(await page.costs(() => {
      const { pour, laid, doc } = window.t
      let body = laid.body
      let place: [number, number] = [0, 0]
      for (let sheet = 0; sheet < 3; sheet++) {
        if (sheet) body = pour.newSheetIn(laid.stack)
        place = pour.fillFrom(body, doc, place, laid.drawing)
      }
      return laid.stack.offsetHeight
    }))
  } finally {
    await page.close()
  }
}
times.sort((a, b) => a - b)
console.log(`pour-first ${times[times.length >> 1].toFixed(1)} ms`)
