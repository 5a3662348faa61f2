// Prints how many times the cost of laying out the same text once, as plain paragraphs of the same face and width, it takes to
// pour a chapter of 100,000 words onto its sheets: `pour-all <factor>`.
import { openPour } from '../../test/window/pour/page'

const page = await openPour()
try {
  const poured: number[] = []
  const plain: number[] = []
  for (let round = 0; round < 9; round++) {
    await page.lay()
    poured.push(await page.costs(() => {
      const { pour, laid, doc } = window.t
      pour.pourChapter(doc, laid.body, () => pour.newSheetIn(laid.stack), laid.drawing)
      return laid.stack.offsetHeight
    }))
    plain.push(await page.costs(() => {
      const { laid, doc } = window.t
      // Not `font`: that is empty as soon as the sheets set a part of it that it cannot say, and the column stood in another face.
      const { width, fontFamily, fontSize, lineHeight, textAlign } = getComputedStyle(laid.body)
      const column = document.createElement('div')
      Object.assign(column.style, { width, fontFamily, fontSize, lineHeight, textAlign })
      for (const { runs: [{ t }] } of doc.blocks) {
        const paragraph = document.createElement('p')
        paragraph.textContent = t
        column.append(paragraph)
      }
      document.body.append(column)
      return column.offsetHeight
    }))
  }
  const middle = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]
  const factor = middle(poured) / middle(plain)
  if (process.env.BENCH_ALL) console.log(`${middle(poured).toFixed(0)} ms against ${middle(plain).toFixed(0)} ms`)
  console.log(`pour-all ${factor.toFixed(2)}`)
} finally {
  await page.close()
}
