/*
 * Checks paragraphs at the point where one sheet ends and the next begins: their alignment, the
 * words that move up or down, and lines that could stand twice. One page, opened beforehand,
 * serves each test, which lays its own chapter on it. Measuring goes on after an edit, so the
 * places in `pages` are mostly read once the sheets have settled. Two tests then hold the breaks
 * that editing left against those of a full repagination.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

const settled = () => desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 20)) })
/** How each part of a paragraph is aligned, from sheet to sheet. */
const aligned = async (block: number) => {
  // A paragraph has one `p` for each sheet it is drawn on, so the length of the result also tells
  // how many parts there are. Without settling and drawing first, a part could be absent or still
  // show its old alignment.
  await settled()
  return desk.run(block => {
    ;(window as any).sheets.drawSheets()
    return [...document.querySelectorAll(`.stack p[data-block="${block}"]`)].map(part => getComputedStyle(part).textAlign)
  }, block)
}
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

test('a paragraph that goes on overleaf is aligned there too', async () => {
  await desk.show(...Array.from({ length: 40 }, (_, at) => `${at} ${SENTENCE.repeat(3)}`))
  await settled()
  // `to` is a block and an offset; an offset above 0 is taken as a break inside a paragraph.
  const parted = await desk.run(() => (window as any).desk.view.pages.find(({ to }: any) => to[1] > 0).to[0] as number)
  await desk.at(parted, 2)
  await desk.keys('Ctrl+e')
  assert.deepEqual(await aligned(parted), ['center', 'center'])
})

test('a paragraph over three sheets is aligned on the first of them too', async () => {
  await desk.show(SENTENCE.repeat(70))
  await desk.keys('Ctrl+End Ctrl+e')
  assert.deepEqual(new Set(await aligned(0)), new Set(['center']))
})

test('where words are deleted at the foot of a sheet, as many come up from overleaf as have room', async () => {
  const words = 'The old man walked over the bridge. '
  await desk.show(words, ...Array.from({ length: 12 }, (_, at) => `${at} ${words.repeat(5)}`))
  await settled()
  const breaks = () => desk.run(() => (window as any).desk.view.pages.map(({ to }: any) => to.join()))
  const [parted, cut] = await desk.run(() => (window as any).desk.view.pages.find(({ to }: any) => to[1] > 0).to as [number, number])
  // With the break at 500, the characters from 470 up to 494 go and six stay in front of it, which
  // makes room above for words from below.
  await desk.at(parted, cut - 30)
  await desk.keys('24*Shift+ArrowRight Delete')
  await settled()
  const drawn = await breaks()
  await desk.run(() => { (window as any).chapters.repaginate() })
  await settled()
  assert.deepEqual(drawn, await breaks())
})

test('around a page break every letter, space and deletion leaves the words where a fresh pour would have them', async () => {
  await desk.show(...Array.from({ length: 20 }, (_, at) => `${at} ${SENTENCE.repeat(4)}`))
  await settled()
  const breaks = () => desk.run(() => (window as any).desk.view.pages.map(({ to }: any) => to.join()))
  for (const away of [-9, -1, 0, 1, 2, 4, 7]) {
    for (const keys of ['«a»', '«bc»', '«d e»', '« »', '2*Backspace', '«fgh»', '3*Backspace', 'Delete']) {
      // Looked up anew for each stroke, since the one before may have moved the break; nothing is
      // taken back between the 56 cases.
      const [parted, cut] = await desk.run(() => (window as any).desk.view.pages.find(({ to }: any) => to[1] > 0).to as [number, number])
      await desk.at(parted, cut + away)
      await desk.keys(keys)
      await settled()
      // Read before `repaginate`, as these are the breaks that editing alone has made.
      const drawn = await breaks()
      assert.equal(await desk.run(() => (window as any).disagreement()), '')
      await desk.run(() => { (window as any).chapters.repaginate() })
      await settled()
      assert.deepEqual(drawn, await breaks(), `${keys} ${away} characters from the break`)
    }
  }
})

test('who writes on a sheet that begins with lines of the one above, as an earlier pour left it, has them on the paper once', async () => {
  await desk.show(...Array.from({ length: 60 }, (_, at) => `${at} ${SENTENCE.repeat(6)}`))
  await settled()
  const seen = await desk.run(async () => {
    const { desk, sheets, writing } = window as any
    const { view } = desk
    const stroke = () => {
      view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: 'x', bubbles: true, cancelable: true }))
      return new Promise(done => setTimeout(done, 50))
    }
    // The whole chapter is still to be measured, and the author writes at the foot of a sheet.
    Object.assign(view, { known: 0, stale: true })
    const [block] = view.pages[4].to
    writing.setCursor([block - 1, 2])
    await stroke()
    sheets.pour(5, [block - 1, 0], null, 1)
    getSelection()!.collapse(view.stack.children[5].querySelector('p[data-block]').firstChild, 3)
    // While they type on, nothing is measured that they do not see.
    for (let strokes = 0; strokes < 8; strokes++) await stroke()
    // One x before the pour and eight after it make nine in a row. The single `true` says that the
    // paragraph is on the paper once and holds them all.
    return [String(view.pages[4].to) === String(view.pages[5].from), [...view.stack.querySelectorAll(`p[data-block="${block - 1}"]`)].map(line => line.textContent.includes('xxxxxxxxx'))]
  })
  assert.deepEqual(seen, [true, [true]])
})
