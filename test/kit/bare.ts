import { openSheet, type Sheet } from './sheet'
import { strokesOf } from './strokes'

// What Chromium itself needs: a page with nothing on it but editable text, set as the program has it. The figures of the desk are
// told as so many times this, measured in the same run, for a time alone says as much about the machine and its hour.

/** A sheet as a bare page has it: the words of its paragraphs, and how they are set. */
export interface BareSheet { texts: string[]; style: string }

/** The sheets that stand in a page's view, at most so many. */
export const sheetsSeen = (page: Pick<Sheet, 'run'>, most = Infinity): Promise<BareSheet[]> => page.run(most => {
  const seen = [...document.querySelectorAll<HTMLElement>('.sheet-body')].filter(body => {
    const { top, bottom, height } = body.getBoundingClientRect()
    return height && bottom > 0 && top < innerHeight && body.querySelector('p')
  })
  return seen.slice(0, most ?? seen.length).map(body => {
    const set = getComputedStyle(body.querySelector('p')!)
    const style = ['fontFamily', 'fontSize', 'lineHeight', 'textAlign', 'hyphens', 'width'] as const
    return {
      texts: [...body.querySelectorAll('p')].map(line => line.textContent!),
      style: style.map(name => `${name.replace(/[A-Z]/, letter => `-${letter.toLowerCase()}`)}: ${set[name]}`).join('; '),
    }
  })
}, most)

export async function openBare() {
  const page = await openSheet(null, { width: 1400, height: 900 })
  const { times, cost, stroke } = await strokesOf(page)
  /** Lays sheets out and paints them, in place of those before. */
  const lay = (sheets: BareSheet[]) => page.run(async sheets => {
    // What an order does at once counts as a question.
    await new Promise(done => setTimeout(done))
    document.body.replaceChildren(...sheets.map(({ texts, style }) => {
      const sheet = document.createElement('div')
      sheet.contentEditable = 'true'
      sheet.style.cssText = style
      sheet.append(...texts.map(text => Object.assign(document.createElement('p'), { textContent: text })))
      return sheet
    }))
    void document.body.offsetHeight
    await document.fonts.ready
    await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  }, sheets)
  const taken = () => times.splice(0).sort((one, other) => one - other)
  return {
    /** What each of these keystrokes costs in the middle of a sheet, the cheapest first. */
    async strokes(sheet: BareSheet, strokes: readonly string[]): Promise<number[]> {
      await lay([sheet])
      await page.run(() => {
        const lines = document.querySelectorAll('p')
        const text = lines[lines.length >> 1].firstChild as Text
        getSelection()!.collapse(text, text.length >> 1)
      })
      for (const key of strokes) await stroke(() => page.press(key, key === 'Enter' ? '\r' : key.length > 1 ? undefined : key))
      return taken()
    },
    /** What it costs to lay these sheets out and paint them, the cheapest of some rounds first. */
    async layings(sheets: BareSheet[]): Promise<number[]> {
      await lay(sheets)
      for (let round = 0; round < 15; round++) {
        await lay([])
        await cost(() => lay(sheets))
      }
      return taken()
    },
    close: () => page.close(),
  }
}
