/*
 * Types a slash into the text and checks the floating list it opens: when it shows, which rows it
 * offers, where it stands and what a chosen row leaves in the paragraph. Keys go in through the
 * desk, `rows` reads the list back as one string, and `desk.lines()` gives the text that results.
 * An empty string from `rows` means that no entry stands there. The desk is shared, so tests close
 * a list left open with Escape before they end.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

/** The rows of the list as it stands; the marked one has a star, the sort in force a tick. */
const rows = () => desk.run(async () => {
  // The list may be drawn a frame after the key, so this waits for a frame and the task behind it
  // before reading.
  await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  return [...document.querySelectorAll<HTMLElement>('.floating .fl-entry')].map(row => `${row.classList.contains('marked') ? '*' : ''}${row.querySelector<HTMLElement>('.icon')?.dataset.icon === 'check' ? '+' : ''}${row.dataset.row}`).join(' ')
})
/**
 * The full list as a plain paragraph gets it: the first row is marked and the tick is at `text`.
 */
const ALL = '*h1 h2 h3 ul ol todo table quote rule image chapterlink footnote source +text'

test('a slash at the head of a word opens the list, and typing on narrows it', async () => {
  await desk.show('one', { form: 'ul', runs: [{ t: 'two' }] }, { form: 'h2', runs: [{ t: 'three' }] })
  // The cases build on one another, for the text is not shown anew. 'one' becomes 'one /', then
  // 'one /tab'; three Backspaces lead back to 'one /', and 'zz' makes it 'one /zz'. Three more
  // take the slash too, which leaves 'one ' and closes the list, so the next case starts at offset
  // 4. Changing the order breaks the offsets.
  const cases: [at: [number, number], keys: string, rows: string][] = [
    [[0, 3], '« /»', ALL],
    [[0, 5], '«tab»', '*table'],
    [[0, 8], '3*Backspace', ALL],
    [[0, 5], '«zz»', ''],
    [[0, 7], '3*Backspace', ''],
    [[0, 4], '«a/b»', ''],
    [[1, 0], '«/»', ''],
    [[2, 5], '« /»', ALL.replace('+', '').replace('h2', '+h2')],
  ]
  for (const [at, keys, expected] of cases) {
    await desk.at(...at)
    await desk.keys(keys)
    assert.equal(await rows(), expected, `${at} ${keys}`)
  }
  await desk.keys('Escape')
  assert.deepEqual(desk.said, [])
})

test('the list goes along where typing on takes the slash into the next line', async () => {
  const text = 'i '.repeat(200)
  await desk.show(text)
  // Finds where the second line begins: each word is 'i ' and so starts at an even offset, and the
  // first one more than 5 pixels below the start is the answer.
  const next = await desk.run(() => {
    const words = document.createTreeWalker(document.querySelector('p[data-block]')!, NodeFilter.SHOW_TEXT).nextNode() as Text
    const topOf = (at: number) => { const range = new Range(); range.setStart(words, at); range.setEnd(words, at + 1); return range.getBoundingClientRect().top }
    return Array.from({ length: 200 }, (_, word) => word * 2).find(at => topOf(at) > topOf(0) + 5)!
  })
  // Cut four characters before the break, the line has room for the slash but not for '/footnote',
  // which must then move down as one word.
  await desk.show(text.slice(0, next - 4))
  await desk.at(0, next - 4)
  const place = async () => { await rows(); return desk.run(() => { const { x, y } = document.querySelector('.floating')!.getBoundingClientRect(); return [x, y] }) }
  await desk.keys('«/»')
  const [x, y] = await place()
  await desk.keys('«footnote»')
  const [left, top] = await place()
  assert.ok(left < x! - 50 && top! > y! + 5, `${x}, ${y} to ${left}, ${top}`)
  await desk.keys('Escape')
})

test('what is taken stands in the place of the slash, and one undo gives that back', async () => {
  const cases: [typed: string, keys: string, lines: string[]][] = [
    ['/h2', 'Enter', ['h2 ', 'end']],
    ['/', 'ArrowDown ArrowDown Tab', ['h3 ', 'end']],
    ['/task', 'Enter', ['todo ', 'end']],
    ['/table', 'Enter', ['table |||', 'end']],
    ['/divid', 'Enter', ['*** ', '', 'end']],
  ]
  for (const [typed, keys, lines] of cases) {
    await desk.show('', 'end')
    await desk.keys(`«${typed}»`)
    await desk.keys(keys)
    assert.deepEqual(await desk.lines(), lines, typed)
    await desk.keys('Ctrl+z')
    assert.deepEqual(await desk.lines(), [typed, 'end'], typed)
  }
  assert.deepEqual(desk.said, [])
})

test('the blank that opened the list goes with the slash where it parts no words', async () => {
  // In the first case a second blank was typed before the slash and goes with it. In the second
  // the blank is the one that parts the words, so it stays, but behind the mark. With a quote the
  // whole paragraph changes its form and the words are as before.
  const cases: [text: string, offset: number, typed: string, lines: string[]][] = [
    ['Night, he came', 6, ' /footn', ['Night,\uFFFC he came']],
    ['Night, he came', 7, '/footn', ['Night,\uFFFC he came']],
    ['Night', 5, ' /footn', ['Night\uFFFC']],
    ['Night, he came', 6, ' /quot', ['quote Night, he came']],
  ]
  for (const [text, offset, typed, lines] of cases) {
    await desk.show(text)
    await desk.at(0, offset)
    await desk.keys(`«${typed}» Enter`)
    assert.deepEqual(await desk.lines(), lines, typed)
  }
  await desk.show({ form: 'h1', runs: [{ t: 'Night' }] })
  await desk.at(0, 5)
  await desk.keys('« /footn» Enter Escape Enter «text»')
  assert.deepEqual(await desk.lines(), ['h1 Night\uFFFC', 'text'])
})

test('in a cell the list offers what can stand there, and a rule asked for there lies under the table', async () => {
  const table = { form: 'table' as const, runs: [{ t: 'a\u001Fb\u001Fc\u001Fd' }] }
  await desk.show(table, 'end')
  await desk.at(0, 1)
  await desk.keys('« /»')
  assert.equal(await rows(), '*chapterlink footnote source')
  // Takes the blank and the slash out of the cell again, so that the table is as it was shown.
  await desk.keys('Escape 2*Backspace')
  // The list does not offer a rule in a cell, so the edit is called directly. The table must stay
  // in one piece, with the rule and its empty paragraph below.
  await desk.run(() => { const { applyEdit, oneStep, ruleAt } = (window as any).writing; oneStep(() => applyEdit([0, 1], [0, 1], ruleAt)) })
  assert.deepEqual(await desk.lines(), ['table a|b|c|d', '*** ', '', 'end'])
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
})

test('a slash refused stays one, in its chapter and for as long as it stands', async () => {
  await desk.show('', 'end')
  await desk.keys('«/» Escape «ta»')
  assert.equal(await rows(), '')
  assert.deepEqual(await desk.lines(), ['/ta', 'end'])
  // Clears '/ta' and types a slash at the very same offset: the refusal belonged to the old slash,
  // not to the place.
  await desk.keys('3*Backspace «/»')
  assert.equal(await rows(), ALL, 'a new one in its place')
  await desk.keys('Escape')
  // The slash just refused stood at the start of the first paragraph; one at the same point of
  // another chapter must open the list.
  await desk.show('', 'another chapter')
  await desk.keys('«/»')
  assert.equal(await rows(), ALL)
  await desk.keys('Escape')
})
