// Prints the script and layout time of the first three sheets of a chapter of 100,000 words, in a page that has poured
// nothing yet, as so many times what a bare page needs to lay out the same words: `pour-first <factor> times a bare page, <time> ms`.
import { openBare, sheetsSeen, type BareSheet } from '../../test/kit/bare'
import { figureBare, median } from '../../test/kit/figure'
import { openPour } from '../../test/window/pour/page'

const times: number[] = []
let drawn: BareSheet[]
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
    drawn = await sheetsSeen(page)
  } finally {
    await page.close()
  }
}
const bare = await openBare()
figureBare('pour-first', median(times), median(await bare.layings(drawn!)))
await bare.close()
