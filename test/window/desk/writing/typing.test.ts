/*
 * Drives the editor's page with key strokes and checks what the chapter then says and where the
 * caret stands. The tests share one desk, so they show chapters of their own before they type, and
 * those that change the book's typesetting put it back. The usual path is to show, place the
 * caret, press keys and read the lines; where sheets are measured in the background, a test waits
 * until they have settled. Several also ask the page for its disagreement and pass only on an
 * empty answer.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block, Place } from '../../../../src/common/editor'
import { openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

/**
 * A depth of 0 or none spreads nothing into the block, so such a point carries no depth and reads
 * 'ul ' in the lines, where depth 1 reads 'ul1 '.
 */
const point = (t: string, depth?: number): Partial<Block> => ({ form: 'ul', ...depth && { depth }, runs: [{ t }] })
/**
 * The bar is only how the cases write a table. In the block the table is one run whose cells are
 * parted by U+001F, and each parting counts one in an offset: in 'a|b' the b begins at 2 and the
 * table ends at 3.
 */
const table = (t: string): Partial<Block> => ({ form: 'table', runs: [{ t: t.replaceAll('|', '\u001F') }] })
const heading = (t: string): Partial<Block> => ({ form: 'h2', runs: [{ t }] })
const rule: Partial<Block> = { rule: true, ruleForm: 'stars' }
const picture: Partial<Block> = { image: '0123456789abcdef.png', ratio: '4:3', width: 50 }

/**
 * Strokes are parted by blanks, '3*' repeats a key, and what stands in «» is typed. In the lines
 * the form and depth come first, '/' is a break within a paragraph and '|' parts cells. A null
 * caret leaves its place unchecked.
 */
type Case = [what: string, chapter: (string | Partial<Block>)[], at: Place, strokes: string, lines: string[], caret: Place | null]
/**
 * Places are a block and an offset in UTF-16 units. The family sign takes eight of them, so [0, 9]
 * lies behind it, and one Backspace has to take all eight. In 'a|b|c|d' six steps from the start
 * reach over a, b and c with their partings, yet Delete leaves '|||d', since the partings stay.
 * Behind a picture, three steps back from [1, 2] stop at its edge and only the fourth reaches over
 * it.
 */
const CASES: Case[] = [
  ['letters go where the caret is', ['One two'], [0, 3], '«ly»', ['Onely two'], [0, 5]],
  ['typing over a selection replaces it', ['One two'], [0, 4], 'Shift+End «six»', ['One six'], [0, 7]],
  ['a selection over paragraphs goes whole', ['One', 'Two', 'Three'], [0, 1], '2*Shift+ArrowDown Backspace', ['OThree'], [0, 1]],
  ['Enter parts a paragraph, and Backspace joins it again', ['One two'], [0, 3], 'Enter', ['One', ' two'], [1, 0]],
  ['a word goes back and forth', ['One two three'], [0, 7], 'Ctrl+Backspace Ctrl+Delete', ['One '], [0, 4]],
  ['a sign of several characters goes in one', ['a👨‍👩‍👧b'], [0, 9], 'Backspace', ['ab'], [0, 1]],
  ['a line ends inside a paragraph', ['One two'], [0, 3], 'Shift+Enter «x»', ['One/x two'], [0, 5]],
  ['Home and End keep to the line', ['One\u2028two'], [0, 5], 'Home «a» End «b»', ['One/atwob'], [0, 9]],
  ['the break of a line goes with one key', ['One\u2028two'], [0, 4], 'Backspace', ['Onetwo'], [0, 3]],
  ['an empty heading goes on as text', [heading('One')], [0, 3], 'Enter', ['h2 One', ''], [1, 0]],
  ['a point repeats itself', [point('One', 1)], [0, 3], 'Enter «Two»', ['ul1 One', 'ul1 Two'], [1, 3]],
  ['an empty point steps out, a level at a time', [point('One', 2), point('', 1)], [1, 0], 'Enter', ['ul2 One', 'ul '], [1, 0]],
  ['and then ends the list', [point('One'), point('')], [1, 0], 'Enter «x»', ['ul One', 'x'], [1, 1]],
  ['a point selected whole and deleted is no point', [point('One')], [0, 0], 'Shift+End Delete', [''], [0, 0]],
  ['letter by letter it stays one', [point('On')], [0, 2], '2*Backspace', ['ul '], [0, 0]],
  ['a heading keeps its sort', [heading('One')], [0, 0], 'Shift+End Delete', ['h2 '], [0, 0]],
  ['a scene rule in a selection goes with its style', ['One', rule, 'Two'], [0, 3], 'Ctrl+Shift+End Delete «x»', ['Onex'], null],
  ['Enter in a cell is a line in it', [table('a|b')], [0, 1], 'Enter «c»', ['table a/c|b'], [0, 3]],
  ['no key takes a cell', [table('a|b|c|d')], [0, 2], '3*Backspace', ['table |b|c|d'], null],
  ['cells are deleted empty', ['x', table('a|b|c|d'), 'y'], [1, 0], '6*Shift+ArrowRight Delete', ['x', 'table |||d', 'y'], [1, 0]],
  ['Delete above a table leads onto its edge', ['One', table('a|b'), 'Two'], [0, 3], 'Delete Backspace «x»', ['Onex', 'table a|b', 'Two'], [0, 4]],
  ['and so does Backspace below it', ['One', table('a|b'), 'Two'], [2, 0], 'Backspace Delete «x»', ['One', 'table a|b', 'xTwo'], [2, 1]],
  ['by words too', ['One', table('a|b'), 'Two'], [2, 0], 'Ctrl+Backspace', ['One', 'table a|b', 'Two'], [1, 3]],
  ['an empty paragraph beside a table goes', ['', table('a|b'), '', 'Two'], [2, 0], 'Backspace', ['', 'table a|b', 'Two'], [1, 3]],
  ['above it too, and the caret stays beside the table', ['', table('a|b')], [0, 0], 'Delete Enter', ['', 'table a|b'], [1, 0]],
  ['a paragraph opens under a table from its edge', [table('a|b')], [0, 3], 'ArrowRight Enter «x»', ['table a|b', 'x'], [1, 1]],
  ['what is typed at a picture stands beside it', [picture], [0, 0], '«x»', ['x', 'image '], [0, 1]],
  ['and at a scene rule', ['One', rule], [1, 0], '«x»', ['One', 'x', '*** '], [1, 1]],
  ['a selection down to a picture leaves it', ['One', 'Two', picture], [1, 0], 'Shift+ArrowDown «x»', ['One', 'x', 'image '], [1, 1]],
  ['and one from behind it', [picture, 'Three'], [1, 2], '3*Shift+ArrowLeft Delete', ['image ', 'ree'], [1, 0]],
  ['one that reaches over it takes it', [picture, 'Three'], [1, 2], '4*Shift+ArrowLeft Delete', ['ree'], [0, 0]],
  ['a scene rule likewise', ['One', rule, 'Three'], [2, 2], '3*Shift+ArrowLeft «x»', ['One', '*** ', 'xree'], [2, 1]],
  ['written over with all around it, a table is gone', [table('a|b'), 'One'], [1, 0], '2*Ctrl+a «x»', ['x'], [0, 1]],
  ['a picture selected alone is written over', ['One', picture, 'Three'], [0, 3], 'ArrowRight Shift+ArrowRight «x»', ['One', 'x', 'Three'], [1, 1]],
  ['and a scene rule, by a break too', ['One', rule, 'Three'], [0, 3], 'ArrowRight Shift+ArrowRight Enter «x»', ['One', '', 'x', 'Three'], [2, 1]],
  ['Enter at a picture moves it down', [picture], [0, 0], 'Enter', ['', 'image '], [1, 0]],
  ['text does not run into a picture', [picture, 'One'], [1, 0], 'Backspace', ['image ', 'One'], [0, 0]],
]

test('what the keys do to a chapter', async t => {
  for (const [what, chapter, at, strokes, lines, caret] of CASES) {
    await t.test(what, async () => {
      await desk.show(...chapter)
      await desk.at(...at)
      // Read once the chapter is shown and before a key is pressed, so that it is in the same
      // notation as the lines it is compared with at the end.
      const before = await desk.lines()
      await desk.keys(strokes)
      assert.deepEqual(await desk.lines(), lines)
      if (caret) assert.deepEqual(await desk.caret(), caret)
      assert.equal(await desk.run(() => (window as any).disagreement()), '')
      // No case makes as many as twenty changes, so the steps run out on the way. Undoing with
      // none left must leave the chapter alone, or the comparison with its first state fails.
      await desk.run(() => { for (let step = 0; step < 20; step++) (window as any).writing.undoText() })
      assert.deepEqual(await desk.lines(), before, 'taken back')
    })
  }
})

test('a selection between a table and the text beside it takes words and no cells', async () => {
  // In the table a, b, c and d begin at 0, 2, 4 and 6, and it ends at 7. From [2, 4] to [3, 1] the
  // selection covers c, d and the E of 'End', which leaves 'a|b||' and 'nd' as two blocks. The
  // table itself goes only where the selection covers it whole: from the paragraph before it into
  // the one after, or from 0 to 7.
  const cases: [from: Place, to: Place, key: string, lines: string[]][] = [
    [[0, 1], [2, 1], '«x»', ['Ox', 'table |b|c|d', 'End']],
    [[0, 1], [2, 0], 'Delete', ['O', 'table a|b|c|d', 'End']],
    [[2, 4], [3, 1], 'Delete', ['One', 'Two', 'table a|b||', 'nd']],
    [[2, 7], [3, 1], '«x»', ['One', 'Two', 'table a|b|c|d', 'xnd']],
    [[2, 4], [3, 3], 'Backspace', ['One', 'Two', 'table a|b||', '']],
    [[1, 0], [3, 1], 'Delete', ['One', 'nd']],
    [[2, 0], [2, 7], '«x»', ['One', 'Two', 'x', 'End']],
  ]
  for (const [from, to, key, lines] of cases) {
    await desk.show('One', 'Two', table('a|b|c|d'), 'End')
    // The range is set directly, because its ends have to lie at exact offsets inside the cells
    // and should not depend on how Shift and the arrows step through a table.
    await desk.run((from, to) => { (window as any).writing.setRange(from, to) }, from, to)
    await desk.keys(key)
    assert.deepEqual([await desk.lines(), await desk.run(() => (window as any).disagreement())], [lines, ''], `${from} to ${to}`)
    // One step has to bring back the text and the cells together, although the key changed several
    // blocks.
    await desk.keys('Ctrl+z')
    assert.deepEqual(await desk.lines(), ['One', 'Two', 'table a|b|c|d', 'End'])
  }
})

test('typing in a table shows the right letters, and takes them, in its rows on the next sheet', async () => {
  // With 120 cells the table runs on to a second sheet. Offset 4 of the table lies behind 'cell'
  // in its first one, so the letters make 'cellhello 0' there.
  const cells = Array.from({ length: 120 }, (_, at) => `cell ${at}`)
  await desk.show('One', table(cells.join('|')), 'End')
  await desk.at(1, 4)
  await desk.keys('«hello»')
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
  const [x, y] = await desk.run(async () => {
    // The selector finds cells only in sheets that follow another one, so the test fails here if
    // cell 117 is not drawn past the first sheet.
    const cell = [...document.querySelectorAll('.sheet + .sheet .cell')].find(one => one.textContent === 'cell 117')!
    // The desk may follow the caret of the last letter once more.
    for (let still = 0, was = NaN; still < 10; still++) {
      // Scrolls anew on each round and counts the frames in which the cell keeps its place. NaN
      // differs from whatever is measured, so the first round starts the count, and a cell that
      // moves starts it again; the loop ends after nine more frames without movement. Without this
      // the click could go to where the cell stood before.
      cell.scrollIntoView({ block: 'center' })
      await new Promise(done => requestAnimationFrame(done))
      const { top } = cell.getBoundingClientRect()
      if (top !== was) still = 0
      was = top
    }
    const range = document.createRange()
    range.selectNodeContents(cell)
    const { right, top, height } = range.getBoundingClientRect()
    // Three pixels to the right of the text and halfway down its line, so that the click sets the
    // caret behind the last letter.
    return [right + 3, top + height / 2]
  })
  await desk.click(x, y)
  await desk.keys('«x» 2*Backspace')
  // The first Backspace takes the x, the second the last 7 of 'cell 117'. Any other result means
  // that the click or the keys reached a different cell.
  cells[0] = 'cellhello 0'
  cells[117] = 'cell 11'
  assert.deepEqual(await desk.lines(), ['One', `table ${cells.join('|')}`, 'End'])
})

test('where a tall line went overleaf, the text above it grows into the room it left, and no word stands twice', async () => {
  const text = 'The old man walked slowly over the bridge and looked for long into the dark water. '.repeat(60)
  // Shows the text alone first to learn at which offset the first sheet ends, so that the chapters
  // below can be cut to fit just before it.
  const end = await desk.run(async t => {
    const page = window as any
    await page.show({ blocks: [{ runs: [{ t }] }] })
    return page.desk.view.pages[0].to[1] as number
  }, text)
  for (const room of [70, 190]) {
    // The small text stops 70 or 190 characters short of that end, and the line of size 36 behind
    // the break needs more room than is left.
    await desk.show({ runs: [{ t: `${text.slice(0, end - room)}\u2028` }, { t: text.slice(0, 80), s: 36 }] }, 'End')
    await desk.at(0, 30)
    // Checked after each letter, not once at the end, since a word standing twice may show only
    // for the few letters during which a line moves between the sheets.
    for (let key = 1; key <= 45; key++) {
      await desk.keys('«m»')
      assert.equal(await desk.run(() => (window as any).disagreement()), '', `${room}, after ${key} letters`)
    }
  }
})

test('numbers follow on sheets that are not drawn again', async () => {
  // A footnote's mark is one U+FFFC in a run that names the note by its id. It counts one in
  // offsets, so [0, 5] lies right behind 'Word' and the mark.
  const note = (id: string): Partial<Block> => ({ runs: [{ t: 'Word' }, { t: '\uFFFC', o: id }, { t: ' and more.' }] })
  const far = Array.from({ length: 40 }, () => 'The old man walked slowly over the bridge. '.repeat(5))
  await desk.run(async blocks => {
    const ids = ['a', 'b', 'c']
    await (window as any).show({ blocks, footnotes: ids.map(id => ({ id, runs: [{ t: id }] })) })
  }, [note('a'), { form: 'ol', runs: [{ t: 'one' }] }, { form: 'ol', runs: [{ t: 'two' }] }, ...far.map(t => ({ runs: [{ t }] })), note('b'), note('c')] as Block[])
  const numbers = () => desk.run(() => [...document.querySelectorAll<HTMLElement>('.stack .footmark, .stack .footline, .stack .form-ol')].map(({ dataset }) => dataset.num ?? dataset.mark).join(' '))
  // Each footnote number shows twice, at the mark and at the note's own line, and the list numbers
  // once. Taking away the first mark turns 2 and 3 into 1 and 2 behind forty paragraphs, and
  // leaves the list as it was.
  assert.equal(await numbers(), '1 1 1. 2. 2 3 2 3')
  await desk.at(0, 5)
  await desk.keys('Backspace')
  assert.equal(await numbers(), '1. 2. 1 2 1 2')
  await desk.keys('Ctrl+z')
  assert.equal(await numbers(), '1 1 1. 2. 2 3 2 3')
})

test('the empty line, rule or picture a chapter ends in stays on the paper when the text above it fills the sheet', async () => {
  for (const last of ['', { rule: true as const }, { image: '0123456789abcdef.png', ratio: '6:1' }]) {
    await desk.show('It snowed.', last)
    // Answers how many sheets there are and how often the last block is drawn. Once the sheets
    // have settled, 1 means that it is there, 0 that it was lost and 2 that it stands twice.
    const drawn = () => desk.run(async () => {
      const { sheets, desk } = window as any
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
      const { openDoc, pages, stack } = desk.view
      return [pages.length, stack.querySelectorAll(`p[data-block="${openDoc.blocks.length - 1}"]`).length]
    })
    // Each Enter at the very start pushes the chapter down by a line until the last block moves to
    // a second sheet. A block that vanishes ends the loop as well, and then the count below fails
    // instead of the loop running on.
    for (let [sheets, lines] = await drawn(); lines === 1 && sheets === 1; [sheets, lines] = await drawn()) {
      await desk.at(0, 0)
      await desk.keys('Enter')
    }
    assert.deepEqual(await drawn(), [2, 1], JSON.stringify(last))
  }
})

test('a list that the author is in stays open while the sheets under it are measured anew, and the caret waits in its place', async () => {
  await desk.show('One ', ...Array.from({ length: 40 }, () => 'The old man walked slowly over the bridge. '.repeat(5)))
  await desk.at(0, 4)
  await desk.keys('ContextMenu')
  const stood = await desk.run(async () => {
    const { desk, sheets, footTurns } = window as any
    for (const end = performance.now() + 5000; !document.activeElement!.closest('.floating') && performance.now() < end;) await new Promise(done => setTimeout(done, 10))
    // The count of filled sheets is taken before the view is made stale. Only if it has risen
    // afterwards were the sheets really measured anew while the list was open.
    const filled = footTurns.sheets
    Object.assign(desk.view, { known: 0, stale: true })
    sheets.settle()
    for (const end = performance.now() + 5000; !sheets.settled() && performance.now() < end;) await new Promise(done => setTimeout(done, 10))
    return [sheets.settled(), footTurns.sheets > filled, document.activeElement!.closest('.floating') !== null]
  })
  assert.deepEqual(stood, [true, true, true])
  await desk.keys('Escape «two»')
  assert.equal((await desk.lines())[0], 'One two')
})

test('a list that the author is in stays open where a chapter is set larger under it', async () => {
  const text = Array.from({ length: 150 }, () => 'The old man walked slowly over the bridge. '.repeat(5))
  // The first strokes leave the caret behind 'One ', so 'two' is added there. The second select
  // the whole chapter, so 'two' replaces it. Both show that the list gave back the caret or
  // selection it was opened on.
  for (const [keys, left] of [['3*ArrowDown 3*ArrowUp End', [...text, 'One two', ...text]], ['Ctrl+a Ctrl+a', ['two']]] as const) {
    await desk.show(...text, 'One ', ...text)
    await desk.at(150, 4)
    await desk.keys(`${keys} ContextMenu`)
    const stood = await desk.run(async () => {
      const { chapters, sheets, working } = window as any
      const inList = () => document.activeElement!.closest('.floating') !== null
      for (const end = performance.now() + 5000; !inList() && performance.now() < end;) await new Promise(done => setTimeout(done, 10))
      const stood = [inList()]
      for (const size of [15, 8]) {
        await new Promise(done => setTimeout(done, 100))
        working.state.book.typeset = { bookSize: size }
        chapters.repaginate()
        while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
        stood.push(inList())
      }
      // The book belongs to the shared page, so a size left here would carry over into the tests
      // that follow.
      working.state.book.typeset = {}
      return stood
    })
    assert.deepEqual(stood, [true, true, true], keys)
    await desk.keys('Escape «two»')
    assert.deepEqual(await desk.lines(), left, keys)
  }
})

test('whoever asks for the sheet and then for the chapter has it, also where the sheet was measured anew meanwhile', async () => {
  const text = Array.from({ length: 60 }, () => 'The old man walked slowly over the bridge. '.repeat(5))
  for (const size of [15, 8]) {
    await desk.show(...text)
    await desk.at(30, 4)
    await desk.keys('Ctrl+a')
    // Between the two presses of Ctrl+a the sheets get other ends, so the selection no longer
    // matches the sheet it was made from. The second press must still widen it to the chapter,
    // which shows when 'two' replaces all sixty paragraphs.
    await desk.run(async size => {
      const { chapters, sheets, working } = window as any
      working.state.book.typeset = { bookSize: size }
      chapters.repaginate()
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
      working.state.book.typeset = {}
    }, size)
    await desk.keys('Ctrl+a «two»')
    assert.deepEqual(await desk.lines(), ['two'], `${size}`)
  }
})
