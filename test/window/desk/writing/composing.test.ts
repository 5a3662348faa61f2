/*
 * Text that comes through an input method, a dead key followed by its letter, must end up as a
 * plainly typed letter does. The tests set a place, write through either way and compare the
 * lines, the sheet ends or the whole document. The last one does so over chapters drawn at random
 * from a seed. All share one desk, and the typesetting is set by `opening` after a chapter is
 * shown.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Place } from '../../../../src/common/editor'
import { dice, openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

/** A dead key and its letter, as the browser hands them on. */
async function accent(): Promise<void> {
  // The composition puts a provisional mark into the text, and the insertion that follows replaces
  // it. One without the other would leave the '´' standing.
  await desk.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
  await desk.order('Input.insertText', { text: 'é' })
}
/**
 * The whole typesetting of the book is replaced, not only this one setting, and the layout is
 * begun again from it.
 */
const opening = (dropCap: boolean) => desk.run(dropCap => {
  const { working, chapters } = window as any
  Object.assign(working.state.book, { typeset: { dropCap } })
  chapters.repaginate()
}, dropCap)

test('an accent at the head of a line behind a soft break stays on that line', async () => {
  // Three ways to the same offset 2, behind the soft break. The place is equal, but the caret
  // reaches it from the right, from above or from the line before.
  for (const keys of ['3*ArrowRight Home', 'ArrowDown Home', '2*ArrowRight']) {
    await desk.show('a\u2028bc')
    await desk.keys(keys)
    await accent()
    // `lines` writes the soft break as '/', so an accent that slipped to the line above would read
    // 'aé/bc'.
    assert.deepEqual(await desk.lines(), ['a/ébc'], keys)
  }
})

test('an accent beside an opening letter over several lines leaves every blank', async () => {
  for (const text of ['A house', 'A ', 'Once', '„A', '']) {
    // For the empty text only offset 0 is tried, for 'A ' 0 to 2, for longer ones 0 to 3.
    for (let offset = 0; offset <= Math.min(text.length, 3); offset++) {
      await desk.show(text)
      await opening(true)
      await desk.at(0, offset)
      await accent()
      await desk.type('x')
      // The x shows that the caret went behind the accent: 'A house' at offset 2 becomes 'A
      // éxhouse'. A blank lost beside the large letter would show here too.
      assert.deepEqual(await desk.lines(), [`${text.slice(0, offset)}éx${text.slice(offset)}`])
    }
  }
})

test('an accent that takes another line ends the sheets where a letter does', async () => {
  const breaks: string[][] = []
  for (const write of [accent, () => desk.type('é')]) {
    await desk.show(...Array(30).fill('The old man walked slowly over the bridge and looked for long into the dark water. '.repeat(2)))
    await desk.at(3, 20)
    breaks.push([])
    for (let letter = 0; letter < 70; letter++) {
      await write()
      // The end of the first sheet is noted after each of the 70 letters, so the two lists must
      // agree at every step and not just at the last.
      breaks.at(-1)!.push(await desk.run(() => (window as any).desk.view.pages[0].to.join()))
    }
  }
  assert.deepEqual(breaks[0], breaks[1])
  // Had the break never moved, the comparison above would have proved nothing.
  assert.ok(new Set(breaks[1]).size > 1)
})

test('an accent does what a letter does, wherever it falls and whatever it is typed over', { timeout: 300_000 }, async () => {
  // Without SEED the clock picks the first seed. A failure names its seed, and SEED set to it with
  // ROUNDS=1 builds the same case again.
  const first = Number(process.env.SEED) || Date.now() % 100_000
  const rounds = Number(process.env.ROUNDS) || 12
  for (let seed = first; seed < first + rounds; seed++) {
    const roll = dice(seed * 7919)
    const one = <T>(...of: readonly T[]) => of[roll(of.length)]
    const footnotes: { id: string; runs: { t: string }[] }[] = []
    const note = () => {
      footnotes.push({ id: `f${footnotes.length}`, runs: [{ t: 'note '.repeat(1 + roll(30)) }] })
      return { t: '\uFFFC', o: footnotes.at(-1)!.id }
    }
    const blocks = Array.from({ length: 4 + roll(60) }, (_, at) => {
      const form = one(undefined, undefined, undefined, 'ul', 'todo', 'h1', 'quote')
      // Spreading `false` adds nothing, so the run is italic only when the roll is 0.
      const words = { t: `line ${at} ${'words and words '.repeat(roll(20))}`, ...!roll(3) && { i: true } }
      // Of twelve entries eight are the same block of text, which makes it the usual case; table,
      // rule, empty paragraph and image have one each.
      return one(
        { form: 'table', runs: [{ t: `a${at}\u001Fb\u001F\u001Fd` }] }, { rule: true, runs: [{ t: '' }] }, { runs: [{ t: '' }] }, { image: '0123456789abcdef.png', ratio: '4:1', runs: [{ t: '' }] },
        ...Array(8).fill({ ...form && { form }, runs: [words, ...roll(5) ? [] : [note()], ...roll(3) ? [] : [{ t: ' and\u2028more' }]] }),
      )
    })
    const place = (at: number): Place => {
      const length = blocks[at].runs.reduce((sum: number, run: { t: string }) => sum + run.t.length, 0)
      // Head and end of a block are named beside a rolled offset, so that these edges turn up far
      // more often than chance would bring them.
      return [at, one(0, length, roll(length + 1))]
    }
    const from = place(roll(blocks.length))
    // On a roll of 0 the range is a mere caret. Otherwise it reaches up to 39 blocks on, held to
    // the last one; within a single block its end may lie before its start.
    const to = roll(4) ? place(Math.min(blocks.length - 1, from[0] + roll(one(3, 40)))) : from
    const dropCap = !roll(3)

    // Shows the chapter afresh, sets the range, writes in the given way, and returns the document,
    // the caret and the blocks after undoing. Both ways go through the same steps, so a difference
    // in the result can only come from how the letter was written.
    const written = async (how: () => Promise<void>) => {
      await desk.run((blocks, footnotes) => (window as any).show({ blocks, footnotes }), blocks, footnotes)
      await opening(dropCap)
      await desk.run((from, to) => { (window as any).writing.setRange(from, to) }, from, to)
      await how()
      await desk.type('x')
      const wrong = await desk.run(async () => {
        const { desk, sheets, disagreement } = window as any
        // Checked twice: at once for the sheets known so far, then for all when they have settled.
        // The first answer is kept, as later work may cover it up.
        const measured = disagreement(desk.view.known)
        while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
        return measured || disagreement()
      })
      assert.equal(wrong, '', `seed ${seed}`)
      const said = await desk.run(() => (window as any).desk.view.openDoc)
      const caret = await desk.caret()
      await desk.keys('3*Ctrl+z')
      return [said, caret, await desk.run(() => (window as any).desk.view.openDoc.blocks)]
    }
    assert.deepEqual(await written(accent), await written(() => desk.type('é')), `seed ${seed}, ${from} to ${to}`)
  }
  // Whatever the page has said over all these tests is gathered in one list, which must still be
  // empty.
  assert.deepEqual(desk.said, [])
})
