/*
 * Real key presses, clicks and calls on the page's window drive one desk, and the tests compare
 * the caret's place in the text, or the drawn bar's rectangle, with what is expected. A place is a
 * pair of block and offset. The desk is opened once and shared, so a test begins by showing its
 * own chapter, and one that changes the zoom or the typesetting sets it back at its end. Sheets
 * are laid out in the background, which is why some tests read a state at once and again after the
 * sheets have settled.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Place } from '../../../../src/common/editor'
import { until } from '../../../kit/hands'
import { openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

interface Bar { left: number; top: number; height: number }
/** The bar as it stands once the browser has told of the last step. */
const bar = (): Promise<Bar | null> => desk.run(async () => {
  // The timer is set from within the frame's callback, so it fires only after that callback is
  // over, and the bar is read after the work of that frame rather than in the midst of it.
  await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  // The answer may be null. Callers that expect a bar write `!`, so a missing one fails them at
  // the first property they read.
  return (window as any).bar()
})
/**
 * The bound itself still passes: with `by` 1, 200 and 201 are near.
 */
const near = (one: number, other: number, by: number) => assert.ok(Math.abs(one - other) <= by, `${one} is not within ${by} of ${other}`)
/**
 * The blank at the end keeps repeated sentences from running together. With it the sentence has 83
 * characters, which the offsets in the tests below build on.
 */
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

test('every place of a chapter is where its drawn letter is, and the other way round', async () => {
  const SOFT = '\u2028'
  const CELL = '\u001F'
  // The blocks gather the awkward cases: nothing at all, several blanks in a row, a soft break,
  // runs of different style, an empty cell between two others, blocks without text, and a
  // paragraph of 4980 characters.
  await desk.show(
    '', `One${SOFT}  two   `, { runs: [{ t: 'plain' }, { t: 'bold', b: true }, { t: ' www.lake.example ' }] }, { form: 'todo', runs: [{ t: '' }] }, { form: 'todo', runs: [{ t: 'task' }] },
    { form: 'table', runs: [{ t: `a${CELL}${CELL}bc` }] }, { rule: true }, { image: '0123456789abcdef.png', ratio: '4:3', source: 'A lake' }, SENTENCE.repeat(60),
  )
  const wrong = await desk.run(() => {
    const { writing, desk } = window as any
    return desk.view.openDoc.blocks.flatMap(({ runs }: any, block: number) => {
      const length = runs.reduce((sum: number, run: any) => sum + run.t.length, 0)
      // One more place than there are letters, since the caret can also stand behind the last one:
      // 'task' gives the offsets 0 to 4, an empty block only 0.
      return Array.from({ length: length + 1 }, (_, offset) => [block, offset]).filter(place => {
        writing.setCursor(place)
        // Arrays are compared by their text, as two arrays are never `===`: [4, 2] becomes '4,2'.
        // Only the places that came back different are kept, so the final message names them.
        return String(writing.cursorPlace()) !== String(place)
      })
    })
  })
  assert.deepEqual(wrong, [])
})

test('the bar stands in its line at every zoom, a whole number of pixels wide', async () => {
  await desk.show('', SENTENCE.repeat(3), { form: 'todo', runs: [{ t: '' }] })
  for (const scale of [100, 137]) {
    await desk.run(scale => { (window as any).sheets.zoomSheet(scale) }, scale)
    const heights: number[] = []
    for (const place of [[0, 0], [1, 0], [1, 100], [2, 0]] as Place[]) {
      await desk.at(...place)
      const { left, top, height, width } = (await desk.run(() => {
        const { left, top, height, width } = (window as any).desk.half.caret.getBoundingClientRect()
        return { left, top, height, width }
      }))
      // The function runs in the page and sees none of the test's variables, so the block is
      // handed over as an argument.
      const line = await desk.run(block => {
        const { left, right, top, bottom } = document.querySelector(`.stack p[data-block="${block}"]`)!.getBoundingClientRect()
        return { left, right, top, bottom }
      }, place[0])
      assert.equal(width, 1)
      // The box is that of the whole paragraph, with one pixel of slack at the left and two above
      // and below.
      assert.ok(left >= line.left - 1 && left <= line.right && top >= line.top - 2 && top + height <= line.bottom + 2, `at ${place}: ${JSON.stringify([left, top, height, line])}`)
      heights.push(height)
    }
    // Within one zoom the bar has the same height at all four places, with or without letters
    // beside it. The list is begun anew for the next zoom, where another height is right.
    assert.equal(new Set(heights).size, 1, `${heights}`)
  }
  // The desk is shared, and the tests that follow measure in pixels, so the zoom goes back to 100.
  await desk.run(() => { (window as any).sheets.zoomSheet(100) })
})

test('End stays at the end of its line, Home at its head, and a click where it went', async () => {
  // Long words that part, at hyphens of their own or of the line's, end lines without a space.
  for (const text of [SENTENCE.repeat(6), 'Nord-Süd-Gefälle-Untersuchungs-Kommission-'.repeat(12), 'Untersuchungskommission '.repeat(30)]) {
    await desk.show(text)
    const { left, right, top } = await desk.run(() => {
      const { left, right, top } = document.querySelector('.stack p[data-block]')!.getBoundingClientRect()
      return { left, right, top }
    })
    // Any offset within a line would do. What counts is that End and Home leave the bar at the
    // height it has here.
    await desk.at(0, 100)
    const start = (await bar())!
    await desk.keys('End')
    const end = (await bar())!
    near(end.top, start.top, 1)
    // The last word seldom reaches the edge exactly, so 40 pixels are allowed here, against 2 at
    // the head of the line.
    near(end.left, right, 40)
    await desk.keys('Home')
    const home = (await bar())!
    near(home.top, start.top, 1)
    near(home.left, left, 2)
    await desk.keys('ArrowDown')
    // Home must leave the caret on the line it shows. The arrow then goes one line further down,
    // by more than ten pixels.
    assert.ok((await bar())!.top > home.top + 10)
    // The click falls beside the text, 30 pixels beyond its right edge. With the paragraph's top
    // at 200 it is at height 235, and the middle of the bar must then lie between 223 and 247.
    await desk.click(right + 30, top + 35)
    const clicked = (await bar())!
    near(clicked.top + clicked.height / 2, top + 35, 12)
    near(clicked.left, right, 40)
  }
  // What is typed at the end of a line goes on behind its last word.
  await desk.show(SENTENCE.repeat(6))
  await desk.at(0, 10)
  await desk.keys('End «x»')
  const [text] = await desk.lines()
  // The sentence has no x of its own. A letter put behind the blank, at the head of the next line,
  // would read ' xfor' and not match; only one that touches the word before it and has the blank
  // after it does.
  assert.match(text, /\S+x /)
})

test('a page at a time, the caret keeps to its height on the screen and comes back to where it was', async () => {
  await desk.show(...Array.from({ length: 80 }, (_, at) => `${at} ${SENTENCE.repeat(5)}`))
  await desk.at(6, 0)
  // The bar starts in the middle of the surface, so that its height there can be compared after
  // paging.
  await desk.run(() => { (window as any).desk.half.caret.scrollIntoView({ block: 'center' }) })
  const start = (await bar())!
  const places: (Place | null)[] = [await desk.caret()]
  for (let page = 0; page < 4; page++) {
    await desk.keys('PageDown')
    near((await bar())!.top, start.top, 120)
    places.push(await desk.caret())
  }
  // Five places were noted, the start and one for each of the four pages, and their blocks must
  // rise strictly: a page that did not move the caret fails here.
  for (let at = 1; at < places.length; at++) assert.ok(places[at]![0] > places[at - 1]![0], places.join(' / '))
  await desk.keys('4*PageUp')
  // Four pages up undo the four down, back to block 6 where the test began, give or take one
  // block.
  near((await desk.caret())![0], 6, 1)
  await desk.keys('Shift+PageDown')
  const [from, to] = await desk.run(() => (window as any).range())
  assert.ok(to[0] > from[0])
})

test('one press is one place, over soft breaks, cells and pages', async () => {
  await desk.show(`a\u2028b`, { form: 'table', runs: [{ t: 'c\u001F\u001Fd' }] }, SENTENCE.repeat(60))
  await desk.at(0, 0)
  const seen: string[] = []
  for (let step = 0; step < 10; step++) {
    // The place alone does not tell the stop before a table from the head of its first cell, as
    // both are '1,0', so what `tableEdge` says is written behind it.
    seen.push(`${await desk.caret()}${await desk.run(() => (window as any).writing.tableEdge() ?? '')}`)
    await desk.keys('ArrowRight')
  }
  // Three characters in the first block give four places, the stop before the table one, and the
  // table's four characters, separators included, five: ten in all, one for each round.
  assert.deepEqual(seen, ['0,0', '0,1', '0,2', '0,3', '1,0head', '1,0', '1,1', '1,2', '1,3', '1,4'])
  const [block, offset] = await desk.run(() => (window as any).desk.view.pages[0].to as Place)
  // The start is one place ahead of the sheet's end. Three presses then reach offset + 2; if the
  // end counted twice, once on either sheet, they would reach only offset + 1.
  await desk.at(block, offset - 1)
  await desk.keys('3*ArrowRight')
  assert.deepEqual(await desk.caret(), [block, offset + 2])
  await desk.keys('3*ArrowLeft')
  assert.deepEqual(await desk.caret(), [block, offset - 1])

  // Where a sheet ends between two verses, between two rows of a table, or within a row that is taller than any sheet.
  const cells = Array.from({ length: 120 }, (_, at) => `c${at}`).join('\u001F')
  for (const paragraph of [Array(80).fill('A verse').join('\u2028'), { form: 'table', runs: [{ t: cells }] }, { form: 'table', runs: [{ t: `a\u001F${SENTENCE.repeat(30)}` }] }] as const) {
    await desk.show('Above', paragraph as string)
    const pages = await desk.run(() => (window as any).desk.view.pages.map(({ to }: { to: Place }) => to) as Place[])
    // The first sheet that ends inside the block under test. One that ends at the block's head has
    // offset 0 and is passed over, since there would be no place before it in this block.
    const [, offset] = pages.find(([block, offset]) => block === 1 && offset > 0)!
    await desk.at(1, offset - 1)
    const steps: number[] = []
    for (const key of ['ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft']) {
      await desk.keys(key)
      steps.push((await desk.caret())![1] - offset)
    }
    // Counted from the sheet's end, with the start at -1: three steps forward and the same three
    // back, without a double or a gap.
    assert.deepEqual(steps, [0, 1, 2, 1, 0, -1])
  }
})

test('sheets poured again below a change leave the caret where it is in the text', async () => {
  await desk.show(...Array.from({ length: 150 }, (_, at) => `${at} ${SENTENCE.repeat(4 + at % 3)}`))
  await desk.run(() => {
    const { writing, desk, insert } = window as any
    // Forty times eleven characters, 440 in all, go in near the head, so the sheets after it have
    // to be laid out again.
    writing.oneStep(() => writing.applyEdit([1, 3], [1, 3], (at: Place) => insert(desk.view.openDoc, at, 'New lines. '.repeat(40))))
    // The caret is set while that work may still be going on, far below the change.
    writing.setCursor([70, 5])
  })
  await desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 10)) })
  assert.deepEqual(await desk.caret(), [70, 5])
  await desk.keys('«x»')
  // '70 Th' has five characters, so a letter typed at offset 5 stands before the 'e' of 'The'.
  assert.match((await desk.lines())[70], /^70 Thx/)
})

test('a page pasted at the head of a long chapter waits for a few sheets, and the others follow', async () => {
  await desk.show(...Array.from({ length: 400 }, (_, at) => `${at} The old man walked slowly over the bridge and looked for long into the dark water.`))
  // False until the sheets have settled, and then their number, so that `until` can wait on it and
  // hand the number on.
  const whole = () => desk.run(() => (window as any).sheets.settled() && (window as any).desk.view.pages.length)
  const before = await until('the whole chapter', whole)
  const now = await desk.run(() => {
    const { writing, desk } = window as any
    const { blocks } = desk.view.openDoc
    const end = [3, blocks[3].runs[0].t.length]
    writing.oneStep(() => writing.applyEdit(end, end, () => {
      blocks.splice(4, 0, ...Array.from({ length: 60 }, () => ({ runs: [{ t: 'Snow fell.' }] })))
      // Sixty blocks put in at index 4 end at index 63, and 'Snow fell.' has ten characters, so
      // this is the place behind the last pasted letter.
      return [63, 10]
    }))
    // Both are read in the same call as the edit, before the page can do any later work.
    return [writing.cursorPlace(), desk.view.known]
  })
  assert.deepEqual(now[0], [63, 10])
  // Fewer sheets are known now than the chapter had before, though it has grown: the edit did not
  // wait for them all.
  assert.ok(now[1] < before, `${now[1]} of ${before}`)
  assert.ok(await until('the others', whole) > before)
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
  assert.deepEqual(await desk.run(() => (window as any).writing.cursorPlace()), [63, 10])
})

test('an author who goes on below a passage just deleted keeps the line in sight when the sheets above have closed up', async () => {
  await desk.show(SENTENCE.repeat(300), ...Array.from({ length: 40 }, () => SENTENCE.repeat(3)))
  const settled = () => desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 10)) })
  // This runs in the page, not here, so it may use nothing of the test around it.
  const seen = () => {
    const { desk: surface, caret } = (window as any).desk.half
    const [bar, room] = [caret, surface].map((one: HTMLElement) => one.getBoundingClientRect())
    return bar.top >= room.top && bar.bottom <= room.bottom
  }
  await settled()
  await desk.keys('ArrowRight')
  // Faster than the sheets follow.
  const before = await desk.run(seen => {
    const { writing } = window as any
    // The first paragraph has 300 times 83, that is 24900 characters. 940 of them stay, so nearly
    // all its sheets vanish above the caret.
    writing.oneStep(() => writing.applyEdit([0, 40], [0, 24000], (at: Place) => at))
    writing.setCursor([30, 9])
    writing.followCaret()
    // The function came over as its source text, for the check has to run in the same call as the
    // edit; a second call would give the sheets time to follow.
    return new Function(`return (${seen})()`)()
  }, String(seen))
  await settled()
  await bar()
  assert.deepEqual([before, await desk.run(seen)], [true, true])
})

test('a passage held for a field goes on overleaf without the running head between', async () => {
  await desk.show(...Array.from({ length: 60 }, (_, at) => `snow ${at}`))
  const [marked, meant] = await desk.run(() => {
    const { desk, writing } = window as any
    // The first block of the second sheet. The one before it ends the first sheet, so a passage
    // over both crosses from sheet to sheet.
    const [block] = desk.view.pages[1].from
    getSelection()!.removeAllRanges()
    writing.holdPassage([[block - 1, 0], [block, 4]])
    // A range turns into the text it covers. Two ranges are expected, the whole last line of one
    // sheet and four letters of the next; a running head between them would show up as further
    // text.
    return [[...CSS.highlights.get('hold')!].map(String), [`snow ${block - 1}`, 'snow']]
  })
  assert.deepEqual(marked, meant)
  await desk.run(() => (window as any).writing.dropHold())
})

test('beside an opening letter over several lines End, Home and the arrow down keep to their line', async () => {
  const rest = `nce upon a time. ${SENTENCE.repeat(4)}`
  const typeset = (dropCap: boolean) => desk.run(dropCap => {
    const { working, chapters } = window as any
    Object.assign(working.state.book, { typeset: { dropCap } })
    chapters.repaginate()
  }, dropCap)
  // The opening letter comes plain, behind a quotation mark, as a run of its own in bold, as a
  // word of one letter, and with nothing after it.
  for (const runs of [[{ t: `O${rest}` }], [{ t: `„O${rest}` }], [{ t: 'O', b: true as const }, { t: rest }], [{ t: `A ${rest}` }], [{ t: 'O' }]]) {
    const said = runs.map(run => run.t).join('')
    await desk.show({ runs }, 'next')
    await typeset(true)
    const went = async (offset: number, key: string) => {
      await desk.at(0, offset)
      await desk.keys(key)
      return await desk.caret() as Place
    }
    // End from offset 4, beyond the opening letter, gives the end of the first line to measure by.
    // A lone letter has no offset 4, and its line ends at 1.
    const first = said.length > 1 ? await went(4, 'End') : [0, 1]
    for (const offset of [0, 1]) {
      assert.deepEqual(await went(offset, 'End'), first, said)
      assert.deepEqual(await went(first[1], 'Home'), [0, 0], said)
      assert.equal((await went(offset, 'Shift+End'))[0], 0, said)
      // With a lone letter there is no second line, and the arrow may rightly go to the next
      // block.
      if (said.length > 1) assert.equal((await went(offset, 'ArrowDown'))[0], 0, said)
    }
  }
  await typeset(false)
})

test('an opening letter that is wider than the lines is one like the others, until a narrower one is written', async () => {
  const typeset = (typeset: object) => desk.run(typeset => {
    const { working, chapters } = window as any
    Object.assign(working.state.book, { typeset })
    chapters.repaginate()
  }, typeset)
  await desk.show('Wer', 'next')
  await typeset({ dropCap: true, dropLines: 5, bookSize: 24, lineHeight: 1, marginInner: 60, marginOuter: 60 })
  // The browser answers 'normal' for a letter that is not enlarged.
  const large = () => desk.run(() => getComputedStyle(document.querySelector('p[data-block="0"]')!, '::first-letter').getPropertyValue('initial-letter') !== 'normal')
  const seen = [await large()]
  for (const letter of ['I', 'W']) {
    await desk.at(0, 0)
    await desk.keys('Delete')
    await desk.type(letter)
    seen.push(await large())
  }
  // 'Wer', then 'Ier', then 'Wer' again: the choice is made anew as the letter is replaced, in
  // both directions.
  assert.deepEqual(seen, [false, true, false])
  await typeset({})
})

test('in a long chapter that is set larger, caret and selection stay at their words, wherever their sheets end now', async () => {
  await desk.show(...Array.from({ length: 300 }, (_, at) => `${at} ${SENTENCE.repeat(at % 9)}`))
  const moved = await desk.run(async () => {
    const { chapters, desk, sheets, working, writing } = window as any
    const moved: string[] = []
    // Two sheets and a type size. Where both sheets are the same the range is a mere caret,
    // otherwise a selection over several sheets.
    for (const [from, to, size] of [[3, 3, 15], [9, 9, 8], [9, 9, 15], [2, 5, 8], [2, 5, 14]]) {
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
      // One place ahead of the sheet's end, as a sheet that ends at [40, 120] gives [40, 119]; at
      // a block's head it stays 0.
      const ends = [from, to].map(sheet => { const [block, offset] = desk.view.pages[sheet!].to; return [block, Math.max(0, offset - 1)] })
      desk.view.stack.focus({ preventScroll: true })
      writing.setRange(...ends)
      working.state.book.typeset = { bookSize: size }
      chapters.repaginate()
      // Read directly after the new layout is begun. The wait for settled sheets comes only at the
      // head of the next round, because the sheet ends are looked up there.
      if (String(writing.selectionRange()) !== String(ends)) moved.push(`${size}: ${ends} is ${writing.selectionRange()}`)
    }
    working.state.book.typeset = {}
    chapters.repaginate()
    return moved
  })
  assert.deepEqual(moved, [])
})

test('at a chapter\'s end the caret stays, though its last sheets take far more room than was reckoned', async () => {
  // Blocks 100 to 149 and 250 to 299 are headings of a single letter, the others paragraphs of up
  // to eight sentences. The last sheets thus hold far less text than the average would suggest.
  await desk.show(...Array.from({ length: 300 }, (_, at) => at % 150 < 100 ? `${at} ${SENTENCE.repeat(at % 9)}` : { form: 'h1' as const, runs: [{ t: 'x' }] }))
  const places = await desk.run(async () => {
    const { chapters, desk, sheets, working, writing } = window as any
    const places: string[] = []
    for (const size of [8, 15, 9, 15]) {
      desk.view.stack.focus({ preventScroll: true })
      writing.setCursor([299, 1])
      working.state.book.typeset = { bookSize: size }
      chapters.repaginate()
      places.push(String(writing.cursorPlace()))
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
      places.push(String(writing.cursorPlace()))
    }
    working.state.book.typeset = {}
    chapters.repaginate()
    return places
  })
  // Four sizes, with one reading at once and one when the sheets have settled, make eight.
  assert.deepEqual(places, Array(8).fill('299,1'))
})
