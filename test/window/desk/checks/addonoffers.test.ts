/*
 * Checks the offers that add-ons make for a stretch of a paragraph. An offer goes in through
 * takeSuggestion, the context menu shows it and writes it, and the paths under .offers tell
 * whether one stands. One page and one chapter serve the whole test, so each step builds on the
 * text and the offers that the steps before it left.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk('addonwriting') })
after(() => desk.close())

/** Has an add-on offer words for a stretch, by default of the first paragraph; answers why it was refused, or ''. */
const offer = (from: number, to: number, text: string, { addon = 'maps.tex', block = 0, why = null as string | null } = {}) => desk.run((addon, block, from, to, text, why) => {
  // In here desk is the page's own global, not the variable of this file. Both ends get the same
  // block, so an offer made this way stays within one paragraph.
  const { working, desk } = window as any
  return working.rooms.desk.takeSuggestion({ addon, chapter: desk.view.shownDocId, from: [block, from], to: [block, to], text, why }).why ?? ''
}, addon, block, from, to, text, why)
/** The menu's own rows for a place in a paragraph. */
async function menu(block: number, at: number): Promise<string[]> {
  // Measures the one letter that begins at the place and aims a pixel inside its left edge, at
  // half its height. The place needs a letter after it in the same text node.
  const [x, y] = await desk.run((block, at) => {
    const [node, offset] = (window as any).writing.placeDom([block, at])
    const range = document.createRange()
    range.setStart(node, offset)
    range.setEnd(node, offset + 1)
    const { left, top, height } = range.getBoundingClientRect()
    return [left + 1, top + height / 2]
  }, block, at)
  await desk.run((x, y) => { document.elementFromPoint(x, y)!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, clientX: x, clientY: y })) }, x, y)
  return desk.run(async () => {
    while (!document.querySelector('.floating .fl-entry')) await new Promise(done => setTimeout(done, 10))
    const rows = [...document.querySelectorAll('.floating .fl-note, .floating .fl-entry')].map(row => row.querySelector('.fl-label')?.textContent ?? row.textContent!)
    // Cuts the list where the rows that belong to every menu begin, so a place without offers
    // gives [].
    return rows.slice(0, rows.findIndex(row => row === 'Add a note' || row === 'Split document here'))
  })
}
const pick = (label: string) => desk.run(label => [...document.querySelectorAll<HTMLElement>('.floating .fl-entry')].find(row => row.textContent!.includes(label))!.click(), label)
const marks = () => desk.run(() => document.querySelectorAll('.offers path').length)
const marked = (want: boolean) => desk.run(async want => { while ((document.querySelector('.offers path') !== null) !== want) await new Promise(done => setTimeout(done, 20)) }, want)

test('an offer stands as long as its paragraph reads as it did, and is written by the author alone', async () => {
  await desk.run(() => (window as any).show({
    blocks: [{ runs: [{ t: 'It ' }, { t: 'snowed', b: true }, { t: '\uFFFC', o: 'a' }, { t: ' long.' }] }, { runs: [{ t: 'Then rain.' }] }, { runs: [{ t: 'one\u001Ftwo' }], form: 'table', cols: 2 }],
    footnotes: [{ id: 'a', runs: [{ t: 'Word' }] }],
  }))
  // Not over a footnote, a cell's wall or the end of the paragraph.
  assert.deepEqual([await offer(3, 10, 'x'), await offer(1, 5, 'x', { block: 2 }), await offer(0, 99, 'x'), await offer(0, 0, 'x', { block: 9 })], ['element', 'element', 'place', 'place'])
  // In the first paragraph 3 to 9 is "snowed", and the footnote's sign stands at 9. The second
  // offer of maps.tex for this stretch takes the place of "rained"; the empty one of maps.other
  // stands beside it and reads "Take this out".
  assert.deepEqual([await offer(3, 9, 'rained'), await offer(3, 9, 'poured', { why: 'Stronger' }), await offer(3, 9, '', { addon: 'maps.other' }), await offer(5, 9, 'ly', { block: 1 })], ['', '', '', ''])
  assert.deepEqual(await menu(0, 4), ['Stronger', 'poured', 'Hide this suggestion', 'Take this out', 'Hide this suggestion'])
  await pick('poured')
  assert.deepEqual((await desk.lines()).slice(0, 2), ['It poured\uFFFC long.', 'Then rain.'])
  assert.equal(await desk.run(() => (window as any).desk.view.openDoc.blocks[0].runs[1].b), true)
  // The offer for "rain" is in another paragraph and outlives the change.
  await marked(true)

  // A paragraph more above leaves the other offer where it is; a letter in its own takes it away.
  await desk.at(0, 0)
  await desk.keys('Enter')
  assert.equal(await marks(), 0)
  await marked(true)
  assert.deepEqual(await menu(2, 6), ['ly', 'Hide this suggestion'])
  await pick('Hide')
  await marked(false)
  await offer(5, 9, 'snow', { block: 2 })
  await offer(0, 4, 'Now', { block: 2, addon: 'maps.other' })
  await desk.run(() => (window as any).working.rooms.desk.dropSuggestionsOf('maps.other'))
  assert.deepEqual(await menu(2, 2), [])
  await desk.keys('Escape')
  await desk.at(2, 0)
  await desk.type('a')
  // Backspace alone would bring the old text back; Delete then takes the T, which leaves "hen
  // rain."
  await desk.keys('Backspace Delete')
  assert.deepEqual([await marks(), await menu(2, 6)], [0, []])
})
