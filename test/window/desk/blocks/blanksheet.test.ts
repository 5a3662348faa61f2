/*
 * Drives the page menu that lays a blank sheet beside another or takes one away, and reads the
 * outcome from the open document, the measured pages and the undo steps. A blank sheet is nothing
 * but a row of empty paragraphs, so the tests count blocks or lines to see what was laid. One desk
 * serves all the tests, and each begins by showing a chapter of its own.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/**
 * Sheets are numbered from 0, in step with the index in `view.pages`.
 */
const sheet = (number: number) => `.stack > .sheet[data-page="${number}"]`
/** What each sheet begins with: the paragraph, and the offset in it. */
const begins = () => desk.run(() => (window as any).desk.view.pages.map(({ from }: any) => from.join()) as string[])
const undone = () => desk.run(() => (window as any).writing.textUndone().length)

test('a blank sheet is laid above or below another one, and the caret keeps its letter', async () => {
  await desk.show(SENTENCE.repeat(14), SENTENCE.repeat(14), { form: 'h2', runs: [{ t: 'A heading' }] }, SENTENCE.repeat(14))
  const before = await begins()
  assert.ok(before[1].startsWith('1,'), `${before}`)
  await desk.at(3, 100)

  // The sheet begins with the tail of a paragraph, which is parted for nothing.
  await desk.menu(`${sheet(1)} p`)
  // Read after the menu is open, since opening it rolls the sheet to the middle; an earlier
  // reading would differ for that reason alone.
  const scrolled = await desk.run(() => (window as any).desk.half.desk.scrollTop)
  await desk.pick('[data-row=":sheetAbove"]')
  const blocks = await desk.blocks()
  // Four blocks were shown, so the surplus is what was laid. It stands from index 2 on, behind the
  // whole of paragraph 1, and pushes the caret's paragraph from 3 to 3 + laid.
  const laid = blocks.length - 4
  assert.deepEqual(blocks.slice(2, 2 + laid), Array.from({ length: laid }, () => ({ runs: [{ t: '' }] })))
  assert.deepEqual(await desk.caret(), [3 + laid, 100])
  assert.equal(await desk.run(() => (window as any).desk.half.desk.scrollTop), scrolled)
  // Empty text alone could be a single empty paragraph; `from[0] < to[0]` asks that the sheet span
  // several.
  const blank = await desk.run(() => (window as any).desk.view.pages.findIndex(({ from, to }: any, at: number) => {
    const body = document.querySelector(`.stack > .sheet[data-page="${at}"] .sheet-body`)!
    return body.textContent === '' && from[0] < to[0]
  }))
  assert.ok(blank > 0, 'a whole sheet stands empty')

  assert.ok((await desk.menu(`${sheet(blank)} p`)).includes(':sheetGone'))
  await desk.pick('[data-row=":sheetGone"]')
  assert.ok((await desk.blocks()).length < 4 + laid)
  // One step for the sheet taken away, one for the sheet laid.
  await desk.keys('Ctrl+z Ctrl+z')
  assert.deepEqual(await begins(), before)
  assert.equal(await undone(), 0)
})

test('below the last sheet a blank one comes after everything', async () => {
  await desk.show('One.', 'Two.')
  assert.equal((await desk.menu(`${sheet(0)} p`)).includes(':sheetGone'), false)
  await desk.pick('[data-row=":sheetBelow"]')
  const lines = await desk.lines()
  assert.deepEqual(lines.slice(0, 2), ['One.', 'Two.'])
  assert.ok(lines.length > 20 && lines.slice(2).every(line => !line))
  assert.equal((await begins()).length, 2)
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), ['One.', 'Two.'])
})

test('below the last sheet of a chapter still being measured a blank one parts the text', async () => {
  // Holds back the work asked for idle time, so that the chapter stays partly measured until
  // `rested()` is called. That puts the real function back before it hands over the queue, so work
  // that asks for more is not caught again.
  await desk.run(() => {
    const [ask, later] = [requestIdleCallback, [] as IdleRequestCallback[]]
    Object.assign(window, {
      requestIdleCallback: (work: IdleRequestCallback) => later.push(work),
      rested() {
        window.requestIdleCallback = ask
        for (const work of later) ask(work)
      },
    })
  })
  await desk.show(...Array.from({ length: 30 }, () => SENTENCE.repeat(14)))
  const last = (await begins()).length - 1
  // Thirty paragraphs of 1162 characters need more sheets than this, so a low number shows that
  // measuring has stopped short.
  assert.ok(last < 10, `${last}`)
  await desk.menu(`${sheet(last)} p`)
  await desk.pick('[data-row=":sheetBelow"]')
  await desk.run(() => (window as any).rested())
  const lines = await desk.lines()
  // The last paragraph still has words: the blanks lie within the text, not behind it.
  assert.ok(lines.length > 50 && lines.at(-1), `${lines.length} paragraphs, the last: ${lines.at(-1)}`)
})

test('a sheet with nothing but a thing and empty lines on it is not blank', async () => {
  const lines = (count: number) => Array.from({ length: count }, () => '')
  for (const thing of [{ image: '0123456789abcdef.png', ratio: '3:1' }, { rule: true as const }]) {
    await desk.show(...lines(6), thing, ...lines(60))
    assert.equal((await desk.menu(`${sheet(0)} p`)).includes(':sheetGone'), false, JSON.stringify(thing))
    assert.equal((await desk.menu(`${sheet(1)} p`)).includes(':sheetGone'), true)
  }
})
