/*
 * Checks how marks, alignment and typefaces change the document, through the keys and through the
 * functions in the page's `tools`. Results are read from the open document and not from the
 * markup, so a run's flags and the way neighbouring runs join are seen exactly. The desk is
 * shared, and each test shows its own text before it selects anything.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Place, Run } from '../../../../src/common/editor'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

/**
 * The block's number is passed along as an argument, because the inner function runs in the page.
 */
const runs = (block = 0): Promise<Run[]> => desk.run(block => (window as any).desk.view.openDoc.blocks[block].runs, block)
const select = (from: Place, to: Place) => desk.run((from, to) => { (window as any).writing.setRange(from, to) }, from, to)
const range = () => desk.run(() => (window as any).range())

test('the format keys set a mark over a passage, take it off again, and one undo gives each back', async () => {
  await desk.show('one two three')
  await select([0, 4], [0, 7])
  await desk.keys('Ctrl+b')
  assert.deepEqual(await runs(), [{ t: 'one ' }, { t: 'two', b: true }, { t: ' three' }])
  assert.deepEqual(await range(), [[0, 4], [0, 7]], 'the passage stays selected')
  await select([0, 0], [0, 7])
  // Of "one two" only "two" is bold here, so the first press makes the whole passage bold and only
  // the next one takes it off.
  await desk.keys('Ctrl+b')
  assert.deepEqual(await runs(), [{ t: 'one two', b: true }, { t: ' three' }], 'bold in part becomes bold throughout')
  await desk.keys('Ctrl+b Ctrl+Shift+d Ctrl+i Ctrl+u')
  assert.deepEqual(await runs(), [{ t: 'one two', i: true, u: true, d: true }, { t: ' three' }])
  // Four undos for the four keys above: bold comes back and the other three marks go.
  await desk.keys('Ctrl+z Ctrl+z Ctrl+z Ctrl+z')
  assert.deepEqual(await runs(), [{ t: 'one two', b: true }, { t: ' three' }])
  // Without Shift this key must leave the document alone, where Ctrl+Shift+d sets a mark.
  await desk.keys('Ctrl+d')
  assert.deepEqual(await runs(), [{ t: 'one two', b: true }, { t: ' three' }])
})

test('at a bare caret a mark waits for the next letter, and the right arrow leads out of it', async () => {
  await desk.show('a')
  await desk.at(0, 1)
  // The two marks are only armed, so the document still has its one plain run.
  await desk.keys('Ctrl+b Ctrl+i')
  assert.deepEqual(await runs(), [{ t: 'a' }])
  // The straight quote is turned into a curly one on its way in and must carry the armed marks as
  // well.
  await desk.keys('«"bc»')
  assert.deepEqual(await runs(), [{ t: 'a' }, { t: '“bc', b: true, i: true }])
  // The caret is already at the end and has nowhere to go, but the key still leads out of the
  // marks, so the d is plain.
  await desk.keys('ArrowRight «d»')
  assert.deepEqual(await runs(), [{ t: 'a' }, { t: '“bc', b: true, i: true }, { t: 'd' }])
  // The step left puts the caret between c and d. The e joins the run before it, which leaves
  // three runs; had the armed change held, it would have stood in a run of its own.
  await desk.keys('Ctrl+b ArrowLeft «e»')
  assert.deepEqual((await runs()).map(run => run.t), ['a', '“bce', 'd'], 'a step of the caret lets the armed mark go')
})

test('alignment takes the paragraphs a range touches; the one in force is no step', async () => {
  await desk.show('one', 'two', 'three')
  await select([0, 1], [1, 1])
  // The second press changes nothing and must not count, which is why a single undo is enough to
  // clear both paragraphs.
  await desk.keys('Ctrl+e Ctrl+e')
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks.map((block: any) => block.align ?? '')), ['center', 'center', ''])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks.map((block: any) => block.align ?? '')), ['', '', ''])
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
})

test('no format key or tool reaches from a note or from another chapter into the text selected before', async () => {
  const text = { runs: [{ t: 'one two' }, { t: '\uFFFC', o: 'n' }] }
  await desk.run(async text => { await (window as any).show({ blocks: [text], footnotes: [{ id: 'n', runs: [{ t: 'Title' }] }] }, { blocks: [{ runs: [{ t: 'six seven' }] }] }) }, text)
  await select([0, 0], [0, 3])
  // On and off again: the text is as it was, but the tools have just worked on "one".
  await desk.keys('Ctrl+i Ctrl+i')
  await desk.run(() => {
    const note = document.querySelector('.footline')!
    // The selection now lies in the note, and none of the three calls may fall back on the passage
    // used before.
    getSelection()!.selectAllChildren(note)
    const { alignTo, formatTo, insertThing } = (window as any).tools
    formatTo('b')
    alignTo('center')
    insertThing('rule')
  })
  await desk.keys('Ctrl+i')
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks), [text])

  // The chapter beside it comes into force and has no selection of its own.
  const enter = (half: number) => desk.run(half => { const { chapters, desk } = window as any; chapters.enterView(desk.halves[half].viewNow) }, half)
  // Opens the second chapter in the right half and waits until it is shown, so that there is a
  // second half to enter.
  await desk.run(async () => {
    const { halves, tree, chapters } = window as any
    halves.openHalf(tree.chapterTree[1].id, 'right')
    await chapters.showing
  })
  await enter(0)
  // The same letters, 0 to 3, would be "six" in the other chapter, so a range carried over from
  // here would show as bold there.
  await select([0, 0], [0, 3])
  await desk.run(() => (window as any).tools.formatTo('i'))
  await enter(1)
  const other = await desk.run(() => {
    getSelection()!.removeAllRanges()
    ;(window as any).tools.formatTo('b')
    return (window as any).desk.view.openDoc.blocks
  })
  assert.deepEqual(other, [{ runs: [{ t: 'six seven' }] }])
  // The desk is shared, so the second half is closed for the tests that follow.
  await desk.run(() => { const { halves, desk } = window as any; halves.closeHalf(desk.halves[1]) })
})

test('a face that is gone is replaced by the volume’s own', async () => {
  await desk.show({ runs: [{ t: 'one ' }, { t: 'two', f: 'Gone' }] })
  await select([0, 4], [0, 7])
  // Setting the volume's own face takes `f` off the run instead of writing a name into it, so the
  // two runs become one.
  await desk.run(() => { const { tools, sheets } = window as any; return tools.fontTo(sheets.bookFace()) })
  assert.deepEqual(await runs(), [{ t: 'one two' }])
})

test('a passage is measured in the face it is set in, and not in what stands in for it until that has come', async () => {
  await desk.show('one two three')
  await select([0, 4], [0, 7])
  const coming = await desk.run(async () => {
    await (window as any).tools.fontTo('courierprime')
    // Reading `offsetHeight` forces a layout, which makes the page ask for the faces it needs. Its
    // value is above zero, so the list is what comes out, and it must be empty: the face had
    // already come when `fontTo` was done.
    return document.body.offsetHeight && [...document.fonts].filter(({ status }) => status === 'loading').map(({ family }) => family)
  })
  assert.deepEqual([(await runs())[1], coming], [{ t: 'two', f: 'courierprime' }, []])
})
