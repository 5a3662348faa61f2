/*
 * Tries out footnotes and citations in a real page: keys, clicks and clipboard events go in, and
 * the text, the feet of the sheets and the caret are read back. One desk serves all tests, so each
 * puts a chapter of its own on it before it does anything else. Functions given to `desk.run` work
 * inside the page and see nothing of the scope around them here, which is why values such as
 * `note` or `above` follow as arguments. Sheets are measured after a chapter is shown. Tests that
 * need the final layout poll `sheets.settled()`, while others leave the waiting out to catch the
 * measuring under way.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk('footnotes') })
after(() => desk.close())

const feet = () => desk.run(() => (window as any).feet())
const lay = () => desk.run(() => { const { rooms, writing } = window as any; rooms.footnotes.layFootnote(writing.cursorPlace()) })
/**
 * Reads the notes from the chapter itself, where `feet` reads what is drawn. A citation without
 * runs yields no text but keeps its place in the list, so indexes and length still count it.
 */
const notes = () => desk.run(() => (window as any).desk.view.openDoc.footnotes.map(({ runs }: any) => runs?.map((run: any) => run.t).join('')))

test('a note is laid behind its word, written at the foot, and left for the text', async () => {
  await desk.show('It snowed all night.', 'The lake lay still.')
  await desk.at(0, 10)
  await lay()
  await desk.type('In March')
  assert.deepEqual(await feet(), ['1 In March'])
  assert.deepEqual(await desk.lines(), ['It snowed\uFFFC all night.', 'The lake lay still.'])
  // Only the caret shows that it is written in: a frame would cross the notes around it.
  assert.deepEqual(await desk.run(() => [document.activeElement!.className, getComputedStyle(document.activeElement!).outlineStyle]), ['footline', 'none'])
  // Traced: the first two keys take "ch" from "In March". Backspace at the start of the note must
  // change nothing, neither the note nor its figure. Delete then takes the "I" and "O" replaces
  // it, which gives "On Mar". Enter leads back into the text behind the figure, so the "X" lands
  // there and not in the note.
  await desk.keys('Backspace Ctrl+Backspace Home Backspace Delete «O» End Enter «X»')
  assert.deepEqual(await feet(), ['1 On Mar'])
  assert.deepEqual(await desk.lines(), ['It snowed\uFFFCX all night.', 'The lake lay still.'])
})

test('a note on a sheet that the browser passes over is written in like any other', async () => {
  await desk.show('It snowed all night.')
  await desk.at(0, 9)
  await lay()
  await desk.type('In')
  await desk.keys('Enter')
  await desk.run(() => {
    const { desk, rooms } = window as any
    // The class is set by hand, so a chapter of one sheet is enough here. The jump has to put the
    // caret at the end of the note, or " May" would not follow "In".
    desk.view.stack.firstElementChild.classList.add('far')
    rooms.footnotes.footJump(desk.view.openDoc.footnotes[0].id)
  })
  await desk.type(' May')
  assert.deepEqual(await feet(), ['1 In May'])
})

test('a note goes overleaf with its figure while the sheets are still being measured, and its author goes on in it', async () => {
  // Paragraphs more at the head of the chapter move the last figure of the one sheet or of the other.
  for (const [lines, sheet] of [[1, 6], [3, 5]]) {
    // Each of the 90 paragraphs carries one note, and the number in a note's id is its index:
    // "f37" is the note at 37. That is how the id returned from here finds its text again in
    // `notes()`.
    const foot = await desk.run(async (lines, sheet) => {
      const { show, sheets, desk, rooms } = window as any
      const notes = Array.from({ length: 90 }, (_, at) => ({ id: `f${at}`, runs: [{ t: 'Note.' }] }))
      await show({ blocks: notes.map(({ id }, at) => ({ runs: [{ t: `${at} The lake lay still all day long and so did the snow on it.`.repeat(3) }, { t: '\uFFFC', o: id }] })), footnotes: notes })
      const settled = async () => { while (!sheets.settled()) await new Promise(done => setTimeout(done, 10)) }
      await settled()
      // Nothing is awaited between these new paragraphs and the jump below. With a wait here the
      // sheets would be settled again, and the figure would no longer move to another sheet while
      // the caret is in its note.
      for (let line = 0; line < lines; line++) desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertParagraph', bubbles: true, cancelable: true }))
      const { foot } = [...desk.view.stack.children[sheet].querySelectorAll('.footline')].at(-1).dataset
      rooms.footnotes.footJump(foot)
      await settled()
      return foot as string
    }, lines, sheet)
    await desk.type('x')
    // All notes read "Note." at first, so "Note.x" at this index shows that the caret stayed in
    // the chosen note, at its end, after the sheets had moved.
    assert.equal((await notes())[Number(foot.slice(1))], 'Note.x')
  }
})

test('behind the end of the text the rest of a note takes no caret: what is written there goes on from the last word', async () => {
  const note = 'The lake lay still. '
  await desk.run(async note => {
    const { desk, show, sheets } = window as any
    const isBare = () => desk.view.stack.childElementCount > 1 && desk.view.stack.lastElementChild.hasAttribute('data-bare')
    // How many lines fill a sheet depends on the layout, so the chapter grows by one "Snow." at a
    // time until the last sheet holds nothing but the rest of the note. If 59 lines do not bring
    // that about, the test fails with an error instead of passing without its case.
    for (let lines = 1; lines < 60 && !isBare(); lines++) {
      await show({ blocks: [...Array(lines).fill('Snow.'), 'Last'].map(t => ({ runs: [{ t }, ...t === 'Last' ? [{ t: '\uFFFC', o: 'long' }] : []] })), footnotes: [{ id: 'long', runs: [{ t: note.repeat(20) }] }] })
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
    }
    if (!isBare()) throw new Error('no sheet with notes alone')
  }, note)
  // Both keys start behind the "L" of "Last" and have to end behind the figure. Together with the
  // click below that makes the three x expected at the end.
  for (const key of ['Ctrl+End', 'ArrowDown']) {
    await desk.at((await desk.lines()).length - 1, 1)
    await desk.keys(`${key} «x»`)
  }
  // The click goes to the middle of the text area on the sheet that has no text. Its place is read
  // two frames after scrolling, since coordinates taken earlier could belong to the old scroll
  // position.
  await desk.click(...await desk.run(async () => {
    const body = (window as any).desk.view.stack.lastElementChild.querySelector('.sheet-body')
    body.scrollIntoView({ block: 'center' })
    await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
    const { left, top, height } = body.getBoundingClientRect()
    return [left + 50, top + height / 2] as [number, number]
  }))
  await desk.type('x')
  assert.equal((await desk.lines()).at(-1), 'Last\uFFFCxxx')
})

test('at the end of the text the caret finds the last word, wherever it stands, and writes on there', async () => {
  const note = 'The lake lay still. '
  // The rest of the note takes two sheets of its own. In the longer chapter the one with the last word stands empty until then.
  for (const above of [0, 70]) {
    await desk.run(async (note, above) => {
      const { show, sheets } = window as any
      const last = [{ t: 'Last' }, { t: '\uFFFC', o: 'long' }]
      await show({ blocks: [...Array(above).fill([{ t: note.repeat(80) }]), last].map(runs => ({ runs })), footnotes: [{ id: 'long', runs: [{ t: note.repeat(500) }] }] })
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
    }, note, above)
    // The last paragraph has the index `above`, as counting starts at 0, and offset 5 is behind
    // "Last" and its figure.
    await desk.at(above, 5)
    await desk.type('xy')
    assert.equal((await desk.lines()).at(-1), 'Last\uFFFCxy')
    // Takes the last text line on each of the last three sheets. A sheet without text gives
    // undefined, which arrives here as null, so the two nulls expected below are the sheets filled
    // by the note alone.
    const ends = () => desk.run(() => {
      const { desk, disagreement } = window as any
      return [disagreement(), ...[...desk.view.stack.children].slice(-3).map(sheet => sheet.querySelector('.sheet-body').lastElementChild?.textContent)]
    })
    assert.deepEqual(await ends(), ['', 'Last\uFFFCxy', null, null])
    // Where the chapter grows by many sheets, text comes onto those that held the note.
    const reached = await desk.run((text, above) => {
      const { desk, writing } = window as any
      const held = new DataTransfer()
      held.setData('text/plain', text)
      desk.view.stack.dispatchEvent(new ClipboardEvent('paste', { clipboardData: held, bubbles: true, cancelable: true }))
      // Finds the first page that ends beyond the old last paragraph and takes the one after it,
      // which therefore starts within the pasted text. Setting the caret one character in and
      // reading the same place back shows that this text can be reached there.
      const { from: [block, offset] } = desk.view.pages[desk.view.pages.findIndex(({ to }: any) => to[0] > above) + 1]
      return writing.setCursor([block, offset + 1]) && String(writing.cursorPlace()) === `${block},${offset + 1}`
    }, `${note.repeat(20)}\n`.repeat(200), above)
    assert.ok(reached)
  }
})

test('an empty paragraph at the end of a long chapter is drawn again, also where the rest of a note fills the sheets behind it', async () => {
  await desk.run(async note => {
    const { show, sheets } = window as any
    const blocks = [...Array(70).fill([{ t: note.repeat(80) }]), [{ t: 'Last' }, { t: '\uFFFC', o: 'long' }], [{ t: '' }], [{ t: '' }]]
    await show({ blocks: blocks.map(runs => ({ runs })), footnotes: [{ id: 'long', runs: [{ t: note.repeat(500) }] }] })
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
  }, 'The lake lay still. ')
  // The x has to land in the second of the two empty paragraphs. The first stays empty between it
  // and "Last".
  await desk.keys('Ctrl+End «x»')
  assert.deepEqual((await desk.lines()).slice(-3), ['Last\uFFFC', '', 'x'])
})

test('the end of a long chapter is reached though its last sheets hold less than was reckoned', async () => {
  const text = 'The old man walked slowly over the bridge and looked for long into the dark water. '
  await desk.run(async text => {
    const runs = [{ t: 'Note' }, { t: '\uFFFC', o: 'long' }, { t: ` ${text.repeat(5)}Last` }]
    const blocks = [...Array(220).fill(text.repeat(5)), ...Array(15).fill('Snow.')].map(t => ({ runs: [{ t }] }))
    await (window as any).show({ blocks: [...blocks, { runs }], footnotes: [{ id: 'long', runs: [{ t: text.repeat(120) }] }] })
  }, text)
  // No wait for settled sheets comes before this, unlike in the tests above, so the key may meet
  // sheets that are not measured yet.
  await desk.keys('Ctrl+End «x»')
  assert.match((await desk.lines()).at(-1)!, /Lastx$/)
})

test('undo in a note takes back what was written and keeps the author in it', async () => {
  await desk.show('It snowed all night.')
  await desk.at(0, 9)
  await lay()
  await desk.type('In March')
  // Where there is nothing to take out, there is nothing to take back.
  await desk.keys('Home Backspace Ctrl+Backspace End Delete')
  // Had one of the idle keys above left a step behind, this undo would be spent on it and "In
  // March" would still stand before "In May". The two undos after it take back first the new words
  // and then the note itself, with the caret again behind "snowed".
  await desk.keys('Ctrl+z «In May»')
  assert.deepEqual(await feet(), ['1 In May'])
  await desk.keys('Ctrl+z Ctrl+z')
  assert.deepEqual(await feet(), [])
  assert.deepEqual(await desk.lines(), ['It snowed all night.'])
  await desk.type('!')
  assert.deepEqual(await desk.lines(), ['It snowed! all night.'])
  assert.deepEqual(desk.said, [])
})

test('paragraphs take their notes and citations along, and a copy has notes of its own', async () => {
  await desk.run(async () => {
    await (window as any).show({
      blocks: [{ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: 'a' }, { t: '.' }] }, { runs: [{ t: 'Lake' }, { t: '\uFFFC', o: 'b' }, { t: '\uFFFC', o: 'c' }] }, { runs: [{ t: 'End' }] }],
      footnotes: [{ id: 'a', runs: [{ t: 'one' }] }, { id: 'b', cite: { source: 'kranich' } }, { id: 'c', cite: { source: 'kranich', page: '3' } }],
    })
  })
  const clip = (type: string, from: [number, number], to: [number, number]) => desk.run((type, from, to) => {
    const paged = window as any
    paged.writing.setRange(from, to)
    // The clipboard is kept on the window between calls, so that what is cut once can be pasted
    // twice.
    paged.held ??= new DataTransfer()
    paged.desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData: paged.held, bubbles: true, cancelable: true }))
  }, type, from, to)
  const [full, again] = ['Lotte Kranich: Das Eis, München: Beck 2019.', 'Ebd., S. 3.']
  assert.deepEqual(await feet(), ['1 one', `2 ${full}`, `3 ${again}`])
  // "Lake" and its two figures make six characters, so this takes the whole text of the second
  // paragraph.
  await clip('cut', [1, 0], [1, 6])
  assert.deepEqual(await feet(), ['1 one'])
  await clip('paste', [0, 0], [0, 0])
  assert.deepEqual(await feet(), [`1 ${full}`, `2 ${again}`, '3 one'])
  assert.equal((await notes()).length, 3)
  // The second paste must bring new notes, as the first ones are in use again. Note 4 has the
  // short form because its source was cited before but note 3 stands in between. Note 5 follows
  // the same source directly and reads "Ebd.".
  await clip('paste', [2, 3], [2, 3])
  assert.deepEqual(await feet(), [`1 ${full}`, `2 ${again}`, '3 one', '4 Kranich, Das Eis.', `5 ${again}`])
  await desk.keys('Ctrl+z Ctrl+z Ctrl+z')
  assert.deepEqual(await feet(), ['1 one', `2 ${full}`, `3 ${again}`])
})

test('a note taken back and brought forward again leaves the caret behind its figure, where the author writes on', async () => {
  await desk.show(...Array.from({ length: 30 }, (_, at) => `${at} ${'It snowed all night. '.repeat(12)}`))
  await desk.at(20, 12)
  await desk.run(() => { (window as any).rooms.footnotes.layFootnote([20, 12]) })
  await desk.type('abc')
  // One undo takes "abc", the other the note. Bringing both forward again must leave the caret at
  // 13, one past the figure at 12, and not in the note.
  await desk.keys('2*Ctrl+z')
  assert.deepEqual(await desk.caret(), [20, 12])
  await desk.keys('2*Ctrl+y')
  assert.deepEqual(await desk.caret(), [20, 13])
})

test('a press on a sheet beside its text and its notes leads into the text', async () => {
  await desk.run(() => (window as any).show({ blocks: [{ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: 'a' }] }], footnotes: [{ id: 'a', runs: [{ t: 'one' }] }] }))
  // Points as shares of the sheet's width and height. Where in the text each x lands is left open,
  // so the length is checked without the figure: four letters and five x make nine.
  for (const [across, down] of [[0.5, 0.02], [0.05, 0.1], [0.9, 0.28], [0.03, 0.4], [0.97, 0.5]]) {
    const [x, y] = await desk.run((across, down) => {
      const { left, top, width, height } = document.querySelector('.sheet')!.getBoundingClientRect()
      return [left + width * across, top + height * down]
    }, across, down)
    await desk.click(x, y)
    await desk.type('x')
  }
  assert.equal((await desk.lines())[0].replace('\uFFFC', '').length, 'Snow'.length + 5)
  assert.deepEqual(await feet(), ['1 one'])
})
