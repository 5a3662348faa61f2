/*
 * Checks how the caret and the keys treat what is not plain text: pictures, rules and tables.
 * `stand` turns the caret's place into a short sign, `walk` collects these signs key by key, and
 * `strike` runs cases of blocks, keys and expected lines, then undoes each and compares. The last
 * two tests compose letters as an input method does, beside such blocks and at the head of a text.
 * Each case shows its own blocks first, so the cases do not lean on one another.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block } from '../../../../src/common/editor'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

const PICTURE: Partial<Block> = { image: '0123456789abcdef.png', ratio: '3:2', width: 50 }
const RULE: Partial<Block> = { rule: true }
/**
 * Cells are parted by the character U+001F, written as `|` here for reading. It counts as one
 * place: in `a|b|c|d` the letters start at 0, 2, 4 and 6, and the end is 7. Without `cols` a row
 * has two cells, so `c` begins the second row.
 */
const table = (text: string, more: Partial<Block> = {}): Partial<Block> => ({ form: 'table', ...more, runs: [{ t: text.replaceAll('|', '\u001F') }] })

/** Where the caret stands: `1<` in front of the picture or rule in paragraph 1, `1>` behind it; `2[` and `2]` on the holds of a table. */
const stand = () => desk.run(async () => {
  // Waits for the next frame and then for one more turn, so that the caret has settled before it
  // is read.
  await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  const { writing } = window as any
  const [block, offset] = writing.cursorPlace()
  // The holds are asked first, because on a hold the offset alone would look like a place in a
  // cell. Marks of add-on elements are left out further down, so beside those the plain offset is
  // told.
  const edge = writing.tableEdge()
  if (edge) return `${block}${edge === 'head' ? '[' : ']'}`
  const element = document.querySelector(`p[data-block="${block}"] > .elementmark:not([data-element])`)
  return element ? `${block}${writing.behindElement() ? '>' : '<'}` : `${block}.${offset}`
})
const steps = () => desk.run(() => (window as any).writing.textUndone().length)

/** Puts the caret down, strikes keys and tells where it stands after each. */
async function walk(at: [number, number], keys: string): Promise<string> {
  await desk.at(...at)
  const seen: string[] = []
  for (const key of keys.split(' ')) {
    await desk.keys(key)
    seen.push(await stand())
  }
  return seen.join(' ')
}

test('the arrows meet both sides of pictures and rules, and the holds of a table', async () => {
  await desk.show('one', PICTURE, RULE, 'two', table('a|b|c|d'), 'three')
  // Between two neighbours the caret stops once and not twice: from the text, right gives `1<`,
  // `1>`, `2>`, missing `2<`, and left from the other end misses `1>`. In the table, down from 4.1
  // goes to 4.5, since the row above takes the places 0 to 3 and the next one starts at 4.
  const walks: [at: [number, number], keys: string, stands: string][] = [
    [[0, 3], 'ArrowRight ArrowRight ArrowRight ArrowRight', '1< 1> 2> 3.0'],
    [[3, 0], 'ArrowLeft ArrowLeft ArrowLeft ArrowLeft', '2> 2< 1< 0.3'],
    [[0, 1], 'ArrowDown ArrowDown ArrowDown ArrowDown', '1< 2< 3.0 4.1'],
    [[3, 2], 'ArrowUp ArrowUp ArrowUp', '2< 1> 0.3'],
    [[1, 0], 'End ArrowRight ArrowLeft ArrowLeft', '1> 2> 2< 1<'],
    [[4, 0], 'ArrowLeft ArrowLeft', '4[ 3.3'],
    [[4, 7], 'ArrowRight ArrowRight', '4] 5.0'],
    // Up and down lead through the rows of a table and out of it.
    [[4, 1], 'ArrowDown ArrowDown ArrowUp ArrowUp ArrowUp', '4.5 5.0 4.5 4.1 3.0'],
    [[5, 0], 'ArrowUp ArrowUp ArrowUp', '4.5 4.1 3.0'],
    [[4, 0], 'ArrowLeft ArrowDown ArrowRight', '4[ 5.0 5.1'],
    [[4, 7], 'ArrowRight ArrowUp', '4] 3.3'],
  ]
  for (const [at, keys, stands] of walks) assert.equal(await walk(at, keys), stands, `${at} ${keys}`)
  // Walking about must leave nothing to undo.
  assert.equal(await steps(), 0)
})

/** A case: what stands, where the caret is put, what is struck, what stands then and where the caret is. */
type Case = [blocks: (string | Partial<Block>)[], at: [number, number], keys: string, lines: string[], stand: string]

/** Each case, and its way back: one undo for each `steps`. */
async function strike(cases: readonly Case[]): Promise<void> {
  for (const [blocks, at, keys, lines, where] of cases) {
    const name = `${JSON.stringify(blocks)} ${at} ${keys}`
    await desk.show(...blocks)
    await desk.at(...at)
    const [before, whole] = [await desk.lines(), await desk.blocks()]
    await desk.keys(keys)
    assert.deepEqual([await desk.lines(), await stand()], [lines, where], name)
    assert.equal(await desk.run(() => (window as any).disagreement()), '', name)
    // Only pictures and tables may carry a `source`. A key that turns one into a plain paragraph
    // has to drop it too, and the lines would not show it if it stayed.
    assert.equal((await desk.blocks()).some(({ source, image, form }) => source && !image && form !== 'table'), false, `${name}: a caption without its table`)
    const count = await steps()
    // There are steps to undo exactly when the lines have changed. A Backspace that only moves the
    // caret from 2.0 to `1>` must not leave an empty step behind.
    assert.equal(count > 0, lines.join() !== before.join(), name)
    for (let step = 0; step < count; step++) await desk.keys('Ctrl+z')
    // Compares whole blocks, since the lines do not show a picture's width or a caption.
    assert.deepEqual(await desk.blocks(), whole, `${name}, taken back`)
  }
  assert.deepEqual(desk.said, [])
}

// The first press from a neighbouring line moves the caret to the near side, and the second
// deletes: Backspace from 2.0 gives `1>`, then an empty paragraph at 1.0. On its own line a key
// deletes only towards the picture, so Backspace in front of it and Delete behind it leave it
// standing. A selection over the whole line is different: there the paragraph goes as well, and
// `one, two` remains.
test('no single key takes a picture or a rule from another line, and from its own one it goes', () => strike([
  [['one', PICTURE, 'two'], [2, 0], 'Backspace', ['one', 'image ', 'two'], '1>'],
  [['one', PICTURE, 'two'], [2, 0], 'Backspace Backspace', ['one', '', 'two'], '1.0'],
  [['one', PICTURE, 'two'], [0, 3], 'Delete', ['one', 'image ', 'two'], '1<'],
  [['one', PICTURE, 'two'], [0, 3], 'Delete Delete', ['one', '', 'two'], '1.0'],
  [['one', PICTURE, 'two'], [1, 0], 'Backspace', ['one', 'image ', 'two'], '1<'],
  [['one', PICTURE, 'two'], [1, 0], 'End Delete', ['one', 'image ', 'two'], '1>'],
  // What is blank beside one goes, and leaves it as it is.
  [['one', '', PICTURE, 'two'], [2, 0], 'Backspace', ['one', 'image ', 'two'], '1<'],
  [['one', RULE, '', 'two'], [2, 0], 'Backspace', ['one', '*** ', 'two'], '1>'],
  [['one', '', RULE, 'two'], [1, 0], 'Delete', ['one', '*** ', 'two'], '1<'],
  [['one', PICTURE, '', 'two'], [1, 0], 'End Delete', ['one', 'image ', 'two'], '1>'],
  [[PICTURE, RULE], [1, 0], 'Backspace', ['', '*** '], '1<'],
  // By words as by letters, so that what is written next stands on the side where the author was.
  [['one', RULE, 'two'], [2, 0], 'Ctrl+Backspace «x»', ['one', '*** ', 'x', 'two'], '2.1'],
  [['one', RULE, 'two'], [2, 0], '2*Ctrl+Backspace', ['one', '', 'two'], '1.0'],
  [['one', RULE, ''], [2, 0], 'Ctrl+Backspace', ['one', '*** '], '1>'],
  [['one', PICTURE, 'two'], [0, 3], '2*Ctrl+Delete', ['one', '', 'two'], '1.0'],
  [['one', PICTURE, 'two'], [1, 0], 'Ctrl+Backspace', ['one', 'image ', 'two'], '1<'],
  // Selected over its whole line, from either end.
  [['one', RULE, 'two'], [2, 0], '2*Shift+ArrowLeft Delete', ['one', 'two'], '1.0'],
  [['one', RULE, 'two'], [1, 0], 'Shift+ArrowDown Delete', ['one', 'two'], '1.0'],
  // Enter pushes it down a line from in front, and opens one under it from behind.
  [['one', PICTURE, 'two'], [1, 0], 'Enter', ['one', '', 'image ', 'two'], '2<'],
  [['one', PICTURE, 'two'], [1, 0], 'End Enter', ['one', 'image ', '', 'two'], '2.0'],
  [['one', RULE, 'two'], [1, 0], 'End Shift+Enter', ['one', '', '*** ', 'two'], '2>'],
  [['one', PICTURE], [1, 0], 'ArrowDown', ['one', 'image ', ''], '2.0'],
]))

// From the head hold, two Deletes take the `a` and then find the first cell empty, so `|b|c|d`
// stays with all its cells. An empty last row goes with Backspace, but a row that still holds a
// `d` does not; the caret only steps up to 1.3. When all cells are empty the whole table goes. Tab
// selects what is in the next cell, so `x` replaces `b`, and from the last cell it adds a full
// row: with three columns, `x||`.
test('in and beside a table, keys delete letters and never cells, until all of them are empty', () => strike([
  [['one', table('a|b|c|d'), 'two'], [1, 2], 'Backspace', ['one', 'table a|b|c|d', 'two'], '1.1'],
  [['one', table('a|b|c|d'), 'two'], [1, 1], 'Delete', ['one', 'table a|b|c|d', 'two'], '1.2'],
  [['one', table('a|b|c|d'), 'two'], [1, 0], 'Backspace Backspace', ['one', 'table a|b|c|d', 'two'], '0.3'],
  [['one', table('a|b|c|d'), 'two'], [1, 7], 'Delete Backspace Backspace', ['one', 'table a|b|c|', 'two'], '1]'],
  [['one', table('a|b|c|d'), 'two'], [1, 0], 'ArrowLeft Delete Delete', ['one', 'table |b|c|d', 'two'], '1['],
  [['one', table('a|b||'), 'two'], [1, 5], 'Backspace', ['one', 'table a|b', 'two'], '1.3'],
  [['one', table('a|b||d'), 'two'], [1, 4], 'Backspace', ['one', 'table a|b||d', 'two'], '1.3'],
  [['one', table('|||'), 'two'], [1, 0], 'Backspace', ['one', 'two'], '0.3'],
  [['one', '', table('a|b'), 'two'], [2, 0], 'Backspace', ['one', 'table a|b', 'two'], '1.0'],
  [['one', table('a|b'), '', 'two'], [1, 3], 'Delete', ['one', 'table a|b', 'two'], '1.3'],
  // One of a single empty cell is a table all the same.
  [['one', '', table('', { cols: 1 }), 'two'], [1, 0], 'Delete', ['one', 'table ', 'two'], '1['],
  [['one', table('', { cols: 1 }), '', 'two'], [2, 0], 'Backspace', ['one', 'table ', 'two'], '1]'],
  [['one', table('a|b'), 'two'], [1, 0], 'Enter', ['one', 'table /a|b', 'two'], '1.1'],
  [['one', table('a|b', { source: 'Words' }), 'two'], [1, 0], 'ArrowLeft Shift+Enter', ['one', '', 'table a|b', 'two'], '2['],
  [['one', table('a|b', { source: 'Words' }), 'two'], [1, 0], 'Ctrl+Enter «x»', ['one', 'table a|b', 'x', 'two'], '2.1'],
  [['one', table('a|b'), 'two'], [1, 0], 'Tab «x»', ['one', 'table a|x', 'two'], '1.3'],
  [['one', table('a|b|c', { cols: 3 }), 'two'], [1, 4], 'Tab «x»', ['one', 'table a|b|c|x||', 'two'], '1.7'],
  [['one', table('a|b'), 'two'], [1, 0], 'Shift+Tab «x»', ['one', 'table xa|b', 'two'], '1.1'],
]))

test('a rule taken by a double click goes by a key, and its line stays', async () => {
  await desk.show('one', RULE, 'two')
  // The double click lands in the middle of the rule and takes the rule alone. That is why an
  // empty paragraph remains, unlike a selection drawn over the whole line.
  await desk.clickOn('.rule', 0.5, 0.5, 2)
  await desk.keys('Delete')
  assert.deepEqual([await desk.lines(), await stand()], [['one', '', 'two'], '1.0'])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), ['one', '*** ', 'two'])
})

test('what is composed beside a picture or rule gets a line of its own, and over one its place', async () => {
  // In front of the block the new line comes before it, behind it after it, and a selected block
  // is replaced by the letter.
  const cases: [at: [number, number], keys: string, lines: string[]][] = [
    [[1, 0], 'Home', ['one', 'é', 'image ', 'two', '*** ', 'three']],
    [[1, 0], 'End', ['one', 'image ', 'é', 'two', '*** ', 'three']],
    [[1, 0], 'Shift+ArrowRight', ['one', 'é', 'two', '*** ', 'three']],
    [[3, 0], 'End', ['one', 'image ', 'two', '*** ', 'é', 'three']],
    [[3, 0], 'Shift+ArrowRight', ['one', 'image ', 'two', 'é', 'three']],
  ]
  // Sends the text an input method shows before it is settled, with the caret at its end. The
  // `insertText` below settles it.
  const compose = (text: string) => desk.order('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  for (const [at, keys, lines] of cases) {
    const name = `${at} ${keys}`
    await desk.show('one', PICTURE, 'two', RULE, 'three')
    const before = await desk.lines()
    await desk.at(...at)
    await desk.keys(keys)
    for (const text of ['´', 'é']) await compose(text)
    await desk.order('Input.insertText', { text: 'é' })
    assert.deepEqual([await desk.lines(), await desk.run(() => (window as any).disagreement())], [lines, ''], name)
    // One undo takes back the whole composition: the draft, the settled letter and the line made
    // for it.
    await desk.keys('Ctrl+z')
    assert.deepEqual(await desk.lines(), before, name)
    // Giving up is tried only beside a block, not over a selected one.
    if (keys.startsWith('Shift')) continue
    // An empty text ends a composition without a letter. The line made for it has to vanish, and
    // no `.hollow` may stay in the picture.
    for (const text of ['´', '']) await compose(text)
    assert.deepEqual([await desk.lines(), await desk.run(() => document.querySelectorAll('.image > .hollow').length)], [before, 0], `${name}, given up`)
  }
})

test('what is composed at the head of a text stands in it, whatever hangs in front', async () => {
  // The formula is one character wide, so in a first cell that holds only this, 1 is behind it in
  // the same cell and 2 is already in the next one.
  const formula = { t: '\uFFFC', 'maps.tex/formula': 'f' }
  const elements = [{ id: 'f', kind: 'maps.tex/formula', data: { tex: 'x' }, alt: 'x' }]
  const runs = (...runs: object[]) => ({ runs }) as Partial<Block>
  const words = table('a|b', { source: 'Words' })
  // The caret by its place, or on the paper: behind what a selector finds, or in it where `in` leads.
  const cases: [block: Partial<Block>, at: number | string, line: string][] = [
    [words, 0, 'table éxa|b'],
    [words, 2, 'table a|éxb'],
    [table('|'), 0, 'table éx|'],
    [{ form: 'table', ...runs({ t: 'a', b: true }, { t: '\u001Fb' }) }, 0, 'table éxa|b'],
    [{ form: 'table', ...runs(formula, { t: '\u001Fb' }) }, 1, 'table \uFFFCéx|b'],
    [{ form: 'table', ...runs(formula, { t: '\u001Fb' }) }, 2, 'table \uFFFC|éxb'],
    [words, 'in .tedge-tail', 'table a|béx'],
    [words, '.tedge-head', 'table éxa|b'],
    [words, '.cell.fore', 'table a|éxb'],
    [words, '.tgrip-col', 'table a|béx'],
    [words, '.tsplit', 'table a|béx'],
    [words, '.tedge-tail', 'table a|béx'],
    [words, '.source', 'table a|béx'],
    [{ form: 'todo' }, 0, 'todo éx'],
    [{ form: 'todo', ...runs({ t: 'ab' }) }, 0, 'todo éxab'],
    [{ form: 'todo', ...runs({ t: 'ab', b: true }) }, 0, 'todo éxab'],
    [{ form: 'todo', ...runs({ t: 'ab' }) }, '.tick', 'todo éxab'],
    [{ form: 'ol', ...runs({ t: 'ab' }) }, 0, 'ol éxab'],
    [runs({ t: '\uFFFC', o: 'n' }, { t: 'ab' }), 1, '\uFFFCéxab'],
  ]
  for (const [block, at, line] of cases) {
    const name = `${line}, ${at}`
    // A captioned picture above and a plain `two` below show whether the letters spill over: both
    // lines must come out unchanged.
    const picture = { ...PICTURE, source: 'Words', runs: [{ t: '' }] }
    // `block` is spread over an empty run, so a case without `runs` is an empty text. The note `n`
    // is there for the case whose first run points to it.
    await desk.run((blocks, elements) => (window as any).show({ blocks, elements, footnotes: [{ id: 'n', runs: [{ t: 'A note' }] }] }), [picture, { runs: [{ t: '' }], ...block }, { runs: [{ t: 'two' }] }] as any, elements)
    if (typeof at === 'number') await desk.at(1, at)
    else await desk.run(at => {
      const node = document.querySelector(`p[data-block="1"] > ${at.replace('in ', '')}`)!
      // With `in ` the caret goes inside the node that is found. Otherwise it is set in the
      // paragraph by counting child nodes, and one more than the node's own index is the place
      // right behind it, where no text may be.
      if (at.startsWith('in ')) getSelection()!.collapse(node.firstChild, 0)
      else getSelection()!.collapse(node.parentNode, [...node.parentNode!.childNodes].indexOf(node) + 1)
    }, at)
    for (const text of ['´', 'é']) await desk.order('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
    await desk.order('Input.insertText', { text: 'é' })
    // The plain letter shows where the caret is after composing: it has to follow the `é`, so each
    // case expects `éx` together.
    await desk.type('x')
    assert.deepEqual([await desk.lines(), await desk.run(() => (window as any).disagreement())], [['image ', line, 'two'], ''], name)
  }
})
