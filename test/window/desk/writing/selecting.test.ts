/*
 * Checks how text is selected by mouse and keyboard, what becomes of a selection or caret when
 * sheets are measured anew, the window is painted or something else is pressed, and how composed
 * input enters the text. Mouse events go to coordinates read from the drawn page, while results
 * are read back as places in the chapter, as its lines, or from the browser's own selection. The
 * tests share one desk, and each lays a chapter of its own first.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block, Place } from '../../../../src/common/editor'
import { openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
const range = (): Promise<[Place, Place] | null> => desk.run(() => (window as any).range())
/** The middle of the drawn character behind a place. */
const spot = (block: number, offset: number): Promise<[number, number]> => desk.run((block, offset) => {
  // The range spans one character from the place on, so a character must follow in the same text
  // node; the end of a paragraph has no such spot.
  const [node, at] = (window as any).writing.placeDom([block, offset])
  const range = document.createRange()
  range.setStart(node, at)
  range.setEnd(node, at + 1)
  const { left, top, width, height } = range.getBoundingClientRect()
  return [left + width / 2, top + height / 2]
}, block, offset)
const press = async (at: [number, number], clicks: number) => desk.click(...at, clicks)
const drag = async (from: [number, number], to: [number, number], clickCount = 1) => {
  // `clickCount` goes with all three events of a drag: 1 selects by character, while 3 makes it go
  // on by whole paragraphs, as after a triple click.
  const mouse = (type: string, [x, y]: [number, number]) => desk.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount })
  await mouse('mousePressed', from)
  await mouse('mouseMoved', to)
  await mouse('mouseReleased', to)
}

test('a drag, a double click and a triple click take what they show', async () => {
  await desk.show('One two  three', { rule: true }, { form: 'table', runs: [{ t: 'ab\u001Fcd' }] }, 'End')
  await drag(await spot(0, 1), await spot(0, 5))
  assert.equal((await range())?.[0][0], 0)
  await press(await spot(0, 5), 2)
  // In “One two  three” the word covers offsets 4 to 7; the two blanks behind it stay out.
  assert.deepEqual(await range(), [[0, 4], [0, 7]])
  // The rule under it stays when the paragraph is typed anew.
  await press(await spot(0, 5), 3)
  // The end is offset 14 of the same paragraph, not the head of the next block, or typing would
  // take the rule along.
  assert.deepEqual(await range(), [[0, 0], [0, 14]])
  await desk.keys('«x»')
  assert.deepEqual(await desk.lines(), ['x', '*** ', 'table ab|cd', 'End'])
  await press(await spot(2, 0), 3)
  // In a table a triple click takes one cell: “ab” ends at 2, in front of the separator.
  assert.deepEqual(await range(), [[2, 0], [2, 2]])
  // Drawn on, it takes paragraph after paragraph.
  await desk.show('One two', 'Three four', 'End')
  const [x, y] = await spot(0, 5)
  // 200 pixels to the right of the character there is no word to take, so the caret lands at the
  // end of the line and the mark is added there.
  await press([x + 200, y], 2)
  await desk.keys('«!»')
  assert.deepEqual(await desk.lines(), ['One two!', 'Three four', 'End'], 'beside a line there is nothing to take')
  await press(await spot(0, 5), 2)
  await drag(await spot(0, 5), await spot(1, 3), 3)
  assert.deepEqual(await range(), [[0, 0], [1, 10]])
})

test('a selection up to what ends the chapter holds that too after the sheets were measured anew', async () => {
  // Three last blocks that are not plain text: a table, an image and a rule. Each must go with the
  // rest and leave one empty paragraph.
  const lasts: Partial<Block>[] = [{ form: 'table', runs: [{ t: 'ab\u001Fcd' }] }, { image: '0123456789abcdef.png', ratio: '4:1' }, { rule: true }]
  for (const last of lasts) {
    await desk.show('One two', 'Three', last)
    await desk.keys('Ctrl+Shift+End')
    await desk.run(() => { (window as any).chapters.repaginate() })
    await desk.keys('Backspace')
    assert.deepEqual(await desk.lines(), [''], JSON.stringify(last))
  }
})

test('Ctrl+A takes the sheet, then the chapter, also where most of it is still to be measured', async () => {
  await desk.show(...Array.from({ length: 400 }, (_, at) => `${at} ${SENTENCE.repeat(5)}`))
  await desk.keys('ArrowRight Ctrl+a')
  const [from, to] = (await range())!
  // A sheet that ends between paragraphs has a `to` with offset 0, which the selection may express
  // as another place. In that case `to` stands in for itself and the end is not compared; a break
  // inside a paragraph must match exactly.
  assert.deepEqual([from, to], [[0, 0], await desk.run(() => (window as any).desk.view.pages[0].to)].map((place, at) => at && place[1] === 0 ? to : place))
  await desk.keys('Ctrl+a')
  // “399 ” has 4 characters and the sentence 83, so the last offset is 4 + 5 × 83 = 419.
  assert.deepEqual(await range(), [[0, 0], [399, 4 + SENTENCE.length * 5]])
  // Wherever the author rolls the text stands, selected. Sheets measured meanwhile change nothing of that.
  const all = () => desk.run(() => [getSelection()!.isCollapsed, ...(window as any).range().flat()])
  const seen = await desk.run(async () => {
    const { desk, sheets } = window as any
    const seen: boolean[] = []
    const lines = (): Element[] => sheets.seenSheets().flatMap((index: number) => [...desk.view.stack.children[index].querySelectorAll('p[data-block]')])
    for (const part of [0.5, 0.9, 1, 0.3]) {
      desk.half.desk.scrollTop = part * desk.half.desk.scrollHeight
      // A sheet rolled into view may not be drawn yet, and `every` on an empty list would be true
      // without having checked a line.
      while (!lines().length) await new Promise(done => setTimeout(done, 10))
      // With `true`, a line that is only partly inside the browser's selection counts as well.
      seen.push(lines().every(line => getSelection()!.containsNode(line, true)))
    }
    return seen
  })
  assert.deepEqual([seen, await all()], [[true, true, true, true], [false, 0, 0, 399, 4 + SENTENCE.length * 5]])
  await desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 20)) })
  assert.deepEqual(await all(), [false, 0, 0, 399, 4 + SENTENCE.length * 5])
  await desk.keys('«x»')
  assert.deepEqual(await desk.lines(), ['x'])
  // A single undo must bring back all 400 paragraphs that one letter replaced.
  await desk.keys('Ctrl+z')
  assert.equal((await desk.lines()).length, 400)
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
})

test('a sheet that is selected stays so while it is measured anew, and what is typed takes its place', async () => {
  await desk.show(...Array.from({ length: 400 }, (_, at) => `${at} ${SENTENCE.repeat(5)}`))
  await desk.at(200, 5)
  await desk.keys('Ctrl+a')
  const [from, to] = (await range())!
  // The bound of 220 tells a selected sheet from the whole chapter, which would end at paragraph
  // 399.
  assert.ok(from[0] <= 200 && to[0] >= 200 && to[0] < 220)
  await desk.run(async () => {
    const { chapters, sheets } = window as any
    chapters.repaginate()
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
  })
  assert.deepEqual(await range(), [from, to])
  await desk.keys('«x»')
  // The paragraphs at both ends merge into one. A selection from paragraph 196 to 203 removes
  // seven and leaves 393.
  assert.equal((await desk.lines()).length, 400 - (to[0] - from[0]))
})

test('with notes on its first sheet, all of a chapter is selected, left, typed over and deleted', async () => {
  // The note's mark is one character in the text, tied by `o` to the footnote whose id is the
  // same.
  const noted = { runs: [{ t: 'One' }, { t: '\uFFFC', o: 'note' }, { t: ' more' }] }
  await desk.show(noted, ...Array.from({ length: 40 }, () => SENTENCE.repeat(3)))
  // `show` lays the chapter without footnotes, so the note is added to the open chapter afterwards
  // and the sheets are paginated again to draw it.
  await desk.run(() => { (window as any).desk.view.openDoc.footnotes.push({ id: 'note', runs: [{ t: 'Below.' }] }); return (window as any).sheets.paginate((window as any).desk.view.openDoc) })
  // Without a note drawn on the first sheet, the cases below would not test what they are for.
  assert.ok(await desk.run(() => document.querySelector('.stack > .sheet:first-child .footline')))
  const all = await desk.lines()
  for (const [keys, left] of [['ArrowLeft «x»', 'x'], ['«x»', 'x'], ['Delete', ''], ['Backspace', '']]) {
    await desk.at(5, 3)
    // Two presses reach the whole chapter; the third must not change that.
    await desk.keys(`Ctrl+a Ctrl+a Ctrl+a ${keys}`)
    const lines = await desk.lines()
    // ArrowLeft drops the selection and goes to its head, so nothing is deleted and the x stands
    // before “One”.
    if (keys.startsWith('Arrow')) assert.ok(lines.length === all.length && lines[0].startsWith('xOne'), lines[0])
    else assert.deepEqual(lines, [left], keys)
    await desk.keys('Ctrl+z')
    assert.deepEqual(await desk.lines(), all, keys)
  }
})

test('the window is painted under a selection or a caret, and the next key means what it would have', async () => {
  const noted = [{ runs: [{ t: 'One' }, { t: '\uFFFC', o: 'note' }, { t: ' more' }] }, 'Two']
  // Each case has the keys pressed before painting, whether the caret starts in the note, the
  // lines expected after an x is typed, and the note's text. In the last one ArrowLeft steps back
  // over the full stop, hence “Belowx.”.
  const CASES: [keys: string, inNote: boolean, left: string[], note: string][] = [
    ['Ctrl+a', false, ['x'], 'Below.'],
    ['Ctrl+a Ctrl+a', false, ['x'], 'Below.'],
    ['ArrowRight Shift+ArrowRight', false, ['Oxe\uFFFC more', 'Two'], 'Below.'],
    ['ArrowLeft', true, ['One\uFFFC more', 'Two'], 'Belowx.'],
  ]
  for (const [keys, inNote, left, note] of CASES) {
    await desk.show(...noted)
    await desk.run(async inNote => {
      const { desk, sheets, rooms, writing } = window as any
      desk.view.openDoc.footnotes.push({ id: 'note', runs: [{ t: 'Below.' }] })
      await sheets.paginate(desk.view.openDoc)
      writing.setCursor([0, 0])
      if (inNote) rooms.footnotes.footJump('note')
    }, inNote)
    await desk.keys(keys)
    // Painting comes between the keys and the x, so a selection or caret lost by it would put the
    // x elsewhere.
    await desk.run(() => { (window as any).working.paint() })
    await desk.keys('«x»')
    assert.deepEqual(await desk.lines(), left, keys)
    assert.equal(await desk.run(() => (window as any).desk.view.openDoc.footnotes[0].runs[0].t), note, keys)
  }
})

test('a press elsewhere puts a selection down, a tool and the bare desk beside a caret do not', async () => {
  await desk.show('One two')
  const beside = await desk.run(() => {
    const { left, top } = (window as any).desk.half.paper.getBoundingClientRect()
    const tool = document.createElement('div')
    tool.className = 'toolbar'
    tool.style.cssText = 'position:fixed;left:300px;top:200px;width:40px;height:40px;z-index:99'
    // Cancelling `mousedown` keeps the browser from moving focus or selection, so the tool leaves
    // both as they were.
    tool.addEventListener('mousedown', event => event.preventDefault())
    document.querySelector('.workspace')!.append(tool)
    return [left - 60, top + 100] as [number, number]
  })
  const state = () => desk.run(() => [getSelection()!.toString(), document.activeElement === (window as any).desk.view.stack])
  await desk.at(0, 0)
  await desk.keys('3*Shift+ArrowRight')
  await press([320, 220], 1)
  assert.deepEqual(await state(), ['One', true])
  await press(beside, 1)
  assert.equal((await state())[0], '')
  await desk.run(() => { (window as any).desk.view.stack.focus() })
  await desk.at(0, 2)
  await press(beside, 1)
  // With only a caret there is no selection to put down: focus and place both stay, and the x goes
  // in at offset 2.
  assert.deepEqual([await state(), await desk.caret()], [['', true], [0, 2]])
  await desk.keys('«x»')
  assert.deepEqual(await desk.lines(), ['Onxe two'])
})

test('a press beside the chapters’ rows leaves the author to write on, and a passage unhurt', async () => {
  await desk.show('one two', 'three four')
  const beside = await desk.run((): [number, number] => {
    const { left, width, bottom } = document.querySelector('.side')!.getBoundingClientRect()
    return [left + width / 2, bottom - 10]
  })
  await desk.at(1, 3)
  await press(beside, 1)
  await desk.keys('«x»')
  assert.equal((await desk.lines())[1], 'thrxee four')
  await press(await spot(0, 5), 2)
  await press(beside, 1)
  await desk.keys('«y»')
  // The selected “two” is still there, and the y stands behind it: the press gave up the selection
  // and left the caret at its end.
  assert.equal((await desk.lines())[0], 'one twoy')
})

test('a press on the chapter’s title brings whoever comes from elsewhere back to where they wrote', async () => {
  await desk.show('One', 'Two')
  await desk.at(1, 2)
  await desk.run(async () => {
    const { tree } = window as any
    // Focus moves away only once the chapter's entry in the tree holds the caret, which proves
    // that the place was noted before the press.
    while (String(tree.chapterTree[0].caret) !== '1,2') await new Promise(done => setTimeout(done, 20))
    document.querySelector<HTMLElement>('.tnode')!.focus()
  })
  await press(await desk.run(() => {
    const { left, top, width, height } = document.querySelector('.stack .ctitle')!.getBoundingClientRect()
    return [left + width / 2, top + height / 2] as [number, number]
  }), 1)
  await desk.keys('«x»')
  assert.deepEqual(await desk.lines(), ['One', 'Twxo'])
})

test('accents, input methods and their second thoughts', async () => {
  // Each step replaces the text composed so far. A null commit ends with an empty composition, as
  // when the author gives up; otherwise the final text is inserted in its place.
  const compose = async (steps: string[], commit: string | null) => {
    for (const text of steps) await desk.order('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    await (commit === null ? desk.order('Input.imeSetComposition', { text: '', selectionStart: 0, selectionEnd: 0 }) : desk.order('Input.insertText', { text: commit }))
  }
  const undone = () => desk.run(() => (window as any).writing.textUndone().length)
  await desk.show('One two', { form: 'table', runs: [{ t: 'ab\u001F\u001Fcd' }] }, { rule: true }, SENTENCE.repeat(2), 'Three', 'Four', '10\u00A0km z.\u202FB.\u200Bso')
  const before = await desk.lines()
  // A null `to` means a bare caret. In the table, offset 3 lies between two separators, thus in an
  // empty cell. The last case runs over three paragraphs: “The old m”, the accent and “our” from
  // “Four” become one line.
  const CASES: [at: Place, to: Place | null, steps: string[], commit: string | null, block: number, said: string][] = [
    [[0, 3], null, ['´', 'é'], 'é', 0, 'Oneé two'],
    [[0, 0], null, ['"'], '"', 0, '„One two'],
    [[0, 3], null, ['k', 'ka'], null, 0, 'One two'],
    [[1, 1], null, ['é'], 'é', 1, 'table aéb||cd'],
    [[1, 3], null, ['k', 'か'], 'か', 1, 'table ab|か|cd'],
    [[1, 5], null, ['é'], 'é', 1, 'table ab||céd'],
    [[2, 0], null, ['é'], 'é', 2, 'é'],
    // No-break spaces, and a character without width that came with an import, are the author's.
    [[6, 5], null, ['´', 'é'], 'é', 6, '10\u00A0kmé z.\u202FB.\u200Bso'],
    [[3, 9], [5, 1], ['´', 'é'], 'é', 3, 'The old méour'],
  ]
  for (const [at, to, steps, commit, block, said] of CASES) {
    await desk.run((at, to) => { (window as any).writing.setRange(at, to ?? at) }, at, to)
    await compose(steps, commit)
    assert.equal((await desk.lines())[block], said)
    assert.equal(await desk.run(() => (window as any).disagreement()), '', said)
    // However many steps a composition had, a committed one is a single undo step, and an
    // abandoned one leaves none.
    assert.equal(await undone(), commit === null ? 0 : 1, said)
    if (commit === null) continue
    await desk.keys('Ctrl+z')
    assert.deepEqual([await desk.lines(), await desk.caret()], [before, at], said)
    // Emptied so that the next case counts its steps from 0.
    await desk.run(() => { (window as any).writing.textStackOf((window as any).desk.view.shownDocId).steps.clear() })
  }
})

test('an accent at the head of a page leaves the blank the page broke at, and an arrow within it the marks', async () => {
  const compose = (text: string) => desk.order('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  const text = SENTENCE.repeat(60)
  await desk.show(text)
  const cut = await desk.run(async () => {
    const { desk, sheets } = window as any
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
    return desk.view.pages[0].to[1] as number
  })
  // On the page below the blank takes no room: in front of it and behind it is one place on the paper.
  for (const at of [cut + 1, cut + 4]) {
    await desk.at(0, at)
    await compose('é')
    await desk.order('Input.insertText', { text: 'é' })
    // At `cut + 1` the accent belongs behind the blank; a place read back from the paper could as
    // well be in front of it, and the text would differ.
    assert.equal((await desk.lines())[0], `${text.slice(0, at)}é${text.slice(at)}`)
    // The text must be as before, or `cut` would not fit the second place.
    await desk.keys('Ctrl+z')
  }

  await desk.show({ runs: [{ t: 'ab', i: true }] })
  await desk.at(0, 2)
  await compose('ka')
  await desk.run(() => { (window as any).desk.view.stack.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', isComposing: true, bubbles: true, cancelable: true })) })
  await desk.order('Input.insertText', { text: 'か' })
  // One italic run shows that the committed character took the marks of “ab”, though an arrow key
  // came in the middle of composing.
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks[0].runs), [{ t: 'abか', i: true }])
})
