/*
 * Pastes, copies, cuts and drags in a running editor page and compares the chapter that results
 * with short text lines. The tests share one desk, so each puts up a chapter of its own first.
 * `clip` builds a clipboard inside the page, sends the event to the sheet and hands back what the
 * clipboard holds after it, so that the result of a copy or cut can be fed into the next paste.
 * Where a case needs a certain caret or selection, it is set between showing the chapter and
 * sending the event.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block, Place } from '../../../../src/common/editor'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

/**
 * Stands between the cells of a table, whose whole text is one run. With `cols: 3`, five letters
 * that are each followed by it make six cells, the last one empty.
 */
const CELL = '\u001F'
/**
 * A line break within a paragraph. In the plain text of a copy an ordinary newline takes its
 * place.
 */
const SOFT = '\u2028'

/**
 * The kinds a case may lay on the clipboard. Several can be there together, as when table cells
 * arrive with a picture of themselves.
 */
interface Held { 'text/plain'?: string; 'text/html'?: string; 'image/png'?: string }
/** Sends the sheet a clipboard event as the browser would and answers what the clipboard holds then. */
const clip = (type: 'copy' | 'cut' | 'paste', held: Held = {}): Promise<{ 'text/plain': string; 'text/html': string }> => desk.run((type, held) => {
  // This body runs in the page, where DataTransfer and ClipboardEvent exist; Node has no
  // DataTransfer. So `type` and `held` have to come in as arguments and cannot be taken from the
  // enclosing scope.
  const clipboardData = new DataTransfer()
  for (const [kind, text] of Object.entries(held)) {
    // `setData` takes strings alone, so a picture has to go in as a file item. Its text merely
    // becomes the bytes of that file.
    if (kind.startsWith('image/')) clipboardData.items.add(new File([text], 'picture', { type: kind }))
    else clipboardData.setData(kind, text)
  }
  ;(window as any).desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData, bubbles: true, cancelable: true }))
  // `dispatchEvent` returns once the listeners have run, so what a copy or cut put in
  // synchronously can be read here. Work that a paste finishes later, such as fetching a picture,
  // is not waited for.
  return { 'text/plain': clipboardData.getData('text/plain'), 'text/html': clipboardData.getData('text/html') }
}, type, held)
const select = (from: Place, to: Place) => desk.run((from, to) => { (window as any).writing.setRange(from, to) }, from, to)
const blocks = (): Promise<Block[]> => desk.run(() => (window as any).desk.view.openDoc.blocks)
const html = (markup: string) => clip('paste', { 'text/html': markup })

test('markup of any program comes in as what a chapter can hold', async () => {
  // The expected lines are a shorthand: the form comes first, with its depth behind it if there is
  // one (`ul1 b`), `/` is a break within a block, `|` parts cells and `*** ` is a scene rule.
  // `table a|b||` is four cells, since a table of one row gains an empty second one. The empty
  // line after it is the paragraph that follows a table at the end of the chapter; where
  // `<p>end</p>` comes next, none is added.
  const cases: [markup: string, lines: string[]][] = [
    ['<h5>Head</h5>\n  <p>One  \n two</p><p>\u00A0</p><p></p><o:p>\u00A0</o:p>', ['h3 Head', 'One two']],
    ['<ul><li>a</li><ul><li>b</li></ul></ul><li>c</li>', ['ul a', 'ul1 b', 'c']],
    ['<ul><li><p>a</p><ul><li><p>b</p></li></ul></li></ul>', ['ul a', 'ul1 b']],
    ['<ol><li>1</li></ol><ul><li class="task-list-item"><input type="checkbox" checked> done</li></ul>', ['ol 1', 'todo done']],
    ['<blockquote><h2>H</h2><p>q</p><blockquote>r</blockquote></blockquote>', ['h2 H', 'quote q', 'quote r']],
    ['a<br>b<script>x</script><img src="http://x/y.png"><hr>c', ['a/b', '*** ', 'c']],
    ['<table><tr><th><p>a</p><p>b</p></th><td>c</td></tr><tr><td>d</td></tr></table>', ['table a/b|c|d|', '']],
    ['<table><tr><td>a</td><td>b</td><td><table><tr><td>x</td><td>y</td></tr></table></td></tr></table><p>end</p>', ['table a|b|x/y|||', 'end']],
    ['<span data-element="q">no kind</span><span data-element="add/on" data-data="{">bad</span>words', ['words']],
    // What browsers and word processors really send.
    ['<meta charset="utf-8"><b style="font-weight:normal;" id="docs-internal-guid-1"><p dir="ltr"><span style="font-weight:400;text-decoration:none">a </span><span>b</span></p><br><p>c</p></b>', ['a b', 'c']],
    ['<p>in <st1:City w:st="on">London</st1:City><o:p>&nbsp;</o:p></p>', ['in London']],
    ['<div>one <br>\n two<br></div><div>three<br class="Apple-interchange-newline"></div>', ['one /two', 'three']],
    ['<table><tr>\n <td> a </td>\n <td>\n b\n</td>\n</tr></table>', ['table a|b||', '']],
    [`<p class=MsoListParagraph style='text-indent:-18.0pt;mso-list:l0 level1 lfo1'><![if !supportLists]><span style='font-family:Symbol'><span
      style='mso-list:Ignore'>·<span style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp; </span></span></span><![endif]>bread<o:p></o:p></p>
      <p style='mso-list:l0 level2 lfo1'><span style='mso-list:Ignore'>o<span>&nbsp; </span></span>rye</p>
      <p style='mso-list:l1 level1 lfo2'><span style='mso-list:Ignore'>1.<span>&nbsp; </span></span>eggs</p><p>end</p>`, ['ul bread', 'ul1 rye', 'ol eggs', 'end']],
    ['<img data-file="/elsewhere/images/0123456789abcdef.png">picture', ['picture']],
  ]
  for (const [markup, lines] of cases) {
    // Starts again from one empty paragraph, so that nothing of the case before can join the first
    // pasted line.
    await desk.show('')
    await html(markup)
    assert.deepEqual(await desk.lines(), lines, markup)
    // Checked besides the lines, because the lines alone would not show it if the page reported a
    // disagreement. The markup serves as message, as the cases here have no names.
    assert.equal(await desk.run(() => (window as any).disagreement()), '', markup)
  }
})

// The style repeats a property name 100,000 times without a value or semicolon, about 1.7 million
// characters. A pattern that starts over at each repetition would need time that grows with the
// square of that length. The three seconds also cover handing the markup in and reading the lines
// back.
test('markup made to be read without end is pasted at once', async () => {
  await desk.show('')
  const begun = performance.now()
  await html(`<p><b style="${'text-decoration: '.repeat(100_000)}">pasted</b></p>`)
  assert.deepEqual(await desk.lines(), ['pasted'])
  assert.ok(performance.now() - begun < 3000)
})

test('a copied passage comes back with all its marks, and other programs read it', async () => {
  const passage: Partial<Block>[] = [
    { form: 'h2', runs: [{ t: 'Head & <tail>' }] },
    { runs: [{ t: 'all', b: true, i: true, u: true, d: true }, { t: ` plain${SOFT}next ` }, { t: 'paint', c: '#AA0000', m: '#FFEE00', s: 14 }] },
    { form: 'ul', depth: 1, runs: [{ t: 'deep' }] },
    { form: 'todo', done: true, runs: [{ t: 'ticked' }] },
    { form: 'quote', runs: [{ t: 'said' }] },
    { form: 'table', cols: 3, runs: [{ t: `a${CELL}b${CELL}c${CELL}d${CELL}e${CELL}` }] },
    { rule: true },
    { runs: [{ t: 'end' }] },
  ]
  await desk.show(...passage)
  // Read back from the page and not taken from `passage`, whose blocks are partial. Within this
  // test the name hides the `before` hook.
  const before = await blocks()
  // Block 7 is the last one and `end` has three letters, so this selects the chapter from its
  // first place to its last.
  await select([0, 0], [7, 3])
  const held = await clip('copy')
  // Fixes the order in which marks are nested, from the outside in: struck through, underlined,
  // italic, bold.
  assert.match(held['text/html'], /<s><u><em><strong>all<\/strong><\/em><\/u><\/s>/)
  // The first row goes out as heading cells. The sixth cell is empty and still written, so that
  // the second row keeps its three columns.
  assert.match(held['text/html'], /<tr><th>a<\/th><th>b<\/th><th>c<\/th><\/tr><tr><td>d<\/td><td>e<\/td><td><\/td><\/tr>/)
  // Cells are joined by blanks, which leaves one behind `e` for the empty sixth cell. The scene
  // rule becomes an empty line, and the tick, the depth and the marks are lost.
  assert.equal(held['text/plain'], 'Head & <tail>\nall plain\nnext paint\ndeep\nticked\nsaid\na b c d e \n\nend')
  await desk.show('')
  // Only the markup is given back, so colours, sizes, depth, the tick and the column count must
  // all have travelled in it.
  await html(held['text/html'])
  assert.deepEqual(await blocks(), before)
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), [''], 'one undo takes the whole paste back')
})

test('a paste takes the shape its place asks for', async () => {
  // `at` is the block and the offset in it where the caret stands. A list pasted into `ab` at 1 is
  // split around it: the first item joins `a` and keeps the paragraph's form, the last takes `b`
  // and stays a point, giving `a1` and `ul 2b`. In a cell everything is flattened into one text,
  // where the rule leaves an empty line and the cells of the inner table are parted by a blank:
  // `ax//1 2`. Blank lines in plain text are dropped.
  const cases: [name: string, chapter: (string | Partial<Block>)[], at: Place, held: Held, lines: string[]][] = [
    ['running text in an empty point', [{ form: 'ul' }], [0, 0], { 'text/html': '<p>x</p>' }, ['ul x']],
    ['lines of plain text in a point', [{ form: 'ul', runs: [{ t: 'a' }] }], [0, 1], { 'text/plain': 'b\r\n\n  \nc' }, ['ul ab', 'ul c']],
    ['a list in a sentence', ['ab'], [0, 1], { 'text/html': '<ul><li>1</li><li>2</li></ul>' }, ['a1', 'ul 2b']],
    ['anything in a cell', [{ form: 'table', runs: [{ t: `a${CELL}b` }] }, ''], [0, 1], { 'text/html': '<h1>x</h1><hr><table><tr><td>1</td><td>2</td></tr></table>' }, ['table ax//1 2|b', '']],
    ['a table in front of text', ['after'], [0, 0], { 'text/html': '<p>x</p><table><tr><td>1</td><td>2</td></tr></table>' }, ['x', 'table 1|2||', 'after']],
    ['text beside a scene rule', ['a', { rule: true }, 'b'], [1, 0], { 'text/plain': 'x' }, ['a', 'x', '*** ', 'b']],
    ['a scene rule in front of a line', ['ab'], [0, 0], { 'text/html': '<hr>' }, ['*** ', 'ab']],
    ['and within one', ['ab'], [0, 1], { 'text/html': '<p>x</p><hr><p>y</p>' }, ['ax', '*** ', 'yb']],
    ['cells that come with a picture of themselves', [''], [0, 0], { 'text/html': '<table><tr><td>1</td><td>2</td></tr></table>', 'image/png': '?' }, ['table 1|2||', '']],
    ['quotation marks', ['', 'a'], [0, 0], { 'text/plain': '"So", said he.' }, ['„So“, said he.', 'a']],
    ['nothing', ['ab'], [0, 1], { 'text/html': '<p></p>' }, ['ab']],
  ]
  for (const [name, chapter, at, held, lines] of cases) {
    await desk.show(...chapter)
    // Has to follow `show`, since the place is counted in the chapter just put up.
    await desk.at(...at)
    await clip('paste', held)
    assert.deepEqual(await desk.lines(), lines, name)
    assert.equal(await desk.run(() => (window as any).disagreement()), '', name)
  }
})

test('a picture or scene rule that is selected alone gives way to what is pasted', async () => {
  for (const thing of [{ image: '0123456789abcdef.png', ratio: '3:2' }, { rule: true as const }]) {
    await desk.show('a', thing, 'b')
    // From behind `a` the first arrow goes on to the picture or rule and the one with Shift
    // selects it. The paste must then give a line of its own, joined to neither neighbour.
    await desk.at(0, 1)
    await desk.keys('ArrowRight Shift+ArrowRight')
    await clip('paste', { 'text/plain': 'x' })
    assert.deepEqual(await desk.lines(), ['a', 'x', 'b'])
  }
})

test('what is moved within the program stays as it was, with its blanks and blank lines', async () => {
  const head: Partial<Block> = { form: 'h2', runs: [{ t: 'Head' }] }
  const point: Partial<Block> = { form: 'ul', runs: [{ t: 'point' }] }
  // `from` and `to` mark what is cut, and `at` is counted in what remains. Cutting `one ` from
  // `one two three` leaves `two three`, and offset 4 there gives `two one three`. Whether the
  // selection holds a line's end decides the shape: `b` without it runs into the heading as `h2
  // bHead`, while a selection up to the start of the next line comes in as whole lines and leaves
  // the heading alone.
  const cases: [name: string, chapter: (string | Partial<Block>)[], from: Place, to: Place, at: Place, lines: string[]][] = [
    ['a word with its blank', ['one two three'], [0, 0], [0, 4], [0, 4], ['two one three']],
    ['blanks that stand together', ['a  b c'], [0, 0], [0, 5], [0, 1], ['ca  b ']],
    ['a whole line, in front of a heading', ['a', head, 'b'], [2, 0], [2, 1], [1, 0], ['a', 'h2 bHead', '']],
    ['lines with a blank one between them', ['a', '', 'b', 'c', head], [0, 0], [3, 0], [1, 0], ['c', 'a', '', 'b', 'h2 Head']],
    ['points in front of running text', [point, point, 'a', 'b'], [0, 0], [2, 0], [1, 0], ['a', 'ul point', 'ul point', 'b']],
    ['a scene rule with the line above it', ['a', { rule: true }, 'b', 'c'], [0, 0], [2, 0], [1, 0], ['b', 'a', '*** ', 'c']],
    ['a line into the middle of another', ['a', 'b', 'cd'], [0, 0], [1, 0], [1, 1], ['b', 'ca', 'd']],
    ['a point into the middle of running text', ['a', point, 'cd'], [1, 0], [2, 0], [1, 1], ['a', 'cpoint', 'd']],
    ['a line into a cell', ['a', 'b', { form: 'table', runs: [{ t: `c${CELL}d` }] }, ''], [0, 0], [1, 0], [1, 1], ['b', 'table ca|d', '']],
    ['a break alone', ['a', 'b', 'cd'], [0, 1], [1, 0], [1, 1], ['ab', 'c', 'd']],
  ]
  for (const [name, chapter, from, to, at, lines] of cases) {
    await desk.show(...chapter)
    await select(from, to)
    const held = await clip('cut')
    await desk.at(...at)
    // Chromium puts such a tag in front of markup that has been through the real clipboard. The
    // program must know its own passage behind it too, or blanks and blank lines would be treated
    // like foreign markup.
    await clip('paste', { ...held, 'text/html': `<meta charset="utf-8">${held['text/html']}` })
    assert.deepEqual(await desk.lines(), lines, name)
    assert.equal(await desk.run(() => (window as any).disagreement()), '', name)
    // One step for the paste and one for the cut.
    await desk.keys('2*Ctrl+z')
    // The two sides are written differently, so everything but letters, digits and underscores is
    // stripped: `ul point` and `ul` with `point` both become `ulpoint`. The check therefore covers
    // words and forms, not blanks, blank lines or scene rules.
    assert.equal((await desk.lines()).join().replace(/\W/g, ''), chapter.map(one => typeof one === 'string' ? one : `${one.form ?? ''}${one.runs?.[0].t ?? ''}`).join().replace(/\W/g, ''), name)
  }
})

test('cutting takes out what it copied; a bare caret copies and cuts nothing', async () => {
  await desk.show('one two', { form: 'ul', runs: [{ t: 'three' }] })
  // Reaches from the `t` of `two` to the end of the point. The emptied point goes as well, so one
  // line is left.
  await select([0, 4], [1, 5])
  assert.equal((await clip('cut'))['text/plain'], 'two\nthree')
  assert.deepEqual(await desk.lines(), ['one '])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), ['one two', 'ul three'])
  await desk.at(0, 2)
  // The clipboard holds `kept` beforehand. Finding it unchanged shows that a cut without a
  // selection neither empties nor overwrites it.
  assert.equal((await clip('cut', { 'text/plain': 'kept' }))['text/plain'], 'kept')
  assert.deepEqual(await desk.lines(), ['one two', 'ul three'])
})

test('a link to a chapter is written and pasted beside and cut whole, never parted', async () => {
  await desk.show({ runs: [{ t: 'see ' }, { t: 'Winter', j: 'x' }, { t: ' now' }] })
  // `see ` takes offsets 0 to 4 and the link 4 to 10, so the caret stands two letters inside the
  // link. The line must read the same after the paste.
  await desk.at(0, 6)
  await clip('paste', { 'text/plain': 'no' })
  assert.deepEqual(await desk.lines(), ['see Winter now'])
  // An accent key followed by its letter, as an input method sends them: two states of one
  // composition, which the insertion below then commits. A composition changes the page before the
  // program can refuse it, hence the look at `disagreement()` afterwards.
  for (const text of ['´', 'é']) await desk.order('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await desk.order('Input.insertText', { text: 'é' })
  assert.deepEqual([await desk.lines(), await desk.run(() => (window as any).disagreement())], [['see Winter now'], ''])
  // From inside the link to behind the `n` of ` now`. The cut widens to the link's start at 4, so
  // `see ow` remains and not `see Wiow`.
  await select([0, 6], [0, 12])
  const held = await clip('cut')
  assert.deepEqual(await desk.lines(), ['see ow'])
  // The caret still stands where the cut was made, so the link goes back into its old place.
  await clip('paste', held)
  assert.deepEqual(await desk.lines(), ['see Winter now'])
})

test('an element whose data weighs too much stays out of the chapter', async () => {
  for (const [weight, kept] of [[10, 1], [20_000, 0]]) {
    await desk.show('')
    // `data-data` is JSON, here a quoted string, so the quotation marks inside the attribute are
    // needed. An element that is kept shows up as a run with the element's name as a key, which is
    // what gets counted. The limit lies somewhere between the two weights; the test does not pin
    // it down.
    await html(`<p>a<span data-element="one.maker/box" data-data='"${'x'.repeat(weight)}"' data-alt="map">map</span>b</p>`)
    assert.equal((await blocks())[0].runs.filter(run => 'one.maker/box' in run).length, kept, `${weight} characters`)
  }
})

test('a picture copied in the text is pasted where the author is by the time it has come, and takes no word written since', async () => {
  const picture: Partial<Block> = { image: '0123456789abcdef.png', ratio: '3:2', width: 50 }
  // `meanwhile` is what is pressed while the picture is still on its way. Words typed at the spot
  // stay in front of the picture. When a line is added further up, the spot moves along: the paste
  // was made in block 2 and the picture still parts `four` into `fo` and `ur`.
  const cases: [name: string, from: Place, to: Place, meanwhile: string, lines: string[]][] = [
    ['nothing', [1, 4], [1, 7], '', ['image ', 'one ', 'image ', ' three', 'four']],
    ['the word written anew', [1, 4], [1, 7], '«six seven»', ['image ', 'one six seven', 'image ', ' three', 'four']],
    ['more at the caret', [1, 13], [1, 13], '« and more»', ['image ', 'one two three and more', 'image ', '', 'four']],
    ['a line above', [2, 2], [2, 2], 'ArrowUp Home Enter', ['image ', '', 'one two three', 'fo', 'image ', 'ur']],
    ['the paragraphs taken out', [2, 4], [2, 4], '2*Ctrl+a «x»', ['x', 'image ', '']],
  ]
  for (const [name, from, to, meanwhile, lines] of cases) {
    await desk.show(picture, 'one two three', 'four')
    // The picture and its line's end, without a letter of the text.
    await select([0, 0], [1, 0])
    const held = await clip('copy')
    await desk.run(() => {
      const page = window as any
      // The copy of the picture is held back until the test calls `copied`, so the keys below are
      // sure to be pressed before it arrives.
      Object.assign(page.answers, { 'books.image': () => new Promise(done => { page.copied = () => done({ name: '0123456789abcdef.png' }) }), 'books.picture': () => null })
    })
    await select(from, to)
    await clip('paste', held)
    await desk.keys(meanwhile)
    // Lets the picture come, then leaves the page 50 ms to put it in, since the paste gives no
    // promise to wait for.
    await desk.run(async () => { (window as any).copied(); await new Promise(done => setTimeout(done, 50)) })
    assert.deepEqual([await desk.lines(), await desk.run(() => (window as any).disagreement())], [lines, ''], name)
    // Once something was written in between there are more steps to undo. In the undisturbed case
    // a single one must bring `two` back and take the picture out.
    if (meanwhile) continue
    await desk.keys('Ctrl+z')
    assert.deepEqual(await desk.lines(), ['image ', 'one two three', 'four'])
  }
})

test('a picture on its way comes into the chapter it was pasted in, and into no other', async () => {
  const seen = await desk.run(async () => {
    const page = window as any
    // Hides the helper of the same name above, which cannot be reached from inside the page.
    const blocks = (...texts: string[]) => texts.map(t => ({ runs: [{ t }] }))
    await page.show({ blocks: [{ image: '0123456789abcdef.png', ratio: '3:2', width: 50, runs: [{ t: '' }] }, ...blocks('one two')] }, { blocks: blocks('three four', 'five six') })
    const [first, second] = page.tree.chapterTree.map(({ id }: { id: string }) => id)
    // One clipboard for the copy and both pastes: the copy fills it and the pastes read it.
    const clipboardData = new DataTransfer()
    const send = (type: string) => page.desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData, bubbles: true, cancelable: true }))
    page.writing.setRange([0, 0], [1, 3])
    send('copy')
    const texts = async () => {
      // The texts are read from the stored documents and not from the view, so what is open has to
      // be saved first.
      await page.chapters.saveChapter()
      return [first, second].map(id => page.volumes.get(page.desk.view.dir).files.get(id).doc.blocks.map((block: any) => block.image ? 'image' : block.runs.map((run: any) => run.t).join('')).join('/'))
    }
    const seen = []
    // Two ways of leaving the chapter: opening the other one in a second half beside it, then
    // closing that half and showing the other chapter in its stead.
    for (const goOn of [() => { page.halves.openHalf(second, 'right'); return page.chapters.showing }, () => { page.halves.closeHalf(page.desk.halves[1]); return page.click(second) }]) {
      page.answers['books.image'] = () => new Promise(done => { page.copied = () => done({ name: 'fedcba9876543210.png' }) })
      // The first round ends in the other half, so the second must go back to the left one before
      // it pastes.
      page.chapters.enterView(page.desk.halves[0].viewNow)
      page.writing.setRange([1, 4], [1, 7])
      send('paste')
      await goOn()
      page.desk.view.stack.focus()
      // Puts the caret into the other chapter. A picture that simply followed the caret would part
      // `three four`, which the last comparison would show.
      page.writing.setCursor([1, 2])
      page.copied()
      await new Promise(done => setTimeout(done, 50))
      seen.push(await texts())
    }
    return seen
  })
  assert.deepEqual(seen, Array(2).fill(['image/one /image/one', 'three four/five six']))
})

test('text that brings its typeface along is measured again when that has come', async () => {
  await desk.show('')
  const words = 'Die Wellen liefen müde an den Strand und kamen nicht weiter als am Tag davor. '.repeat(6)
  await html(`<p><span data-face="lora">${words}</span></p>`.repeat(20))
  // Counts the sheets whose text is taller than their box, which happens when lines were measured
  // in a substitute typeface and the real one runs wider.
  const cutOff = () => desk.run(() => {
    const bodies: HTMLElement[] = [...(window as any).desk.view.stack.querySelectorAll('.sheet-body')]
    return bodies.filter(body => body.scrollHeight > body.clientHeight).length
  })
  await desk.run(async () => { while ([...document.fonts].some(({ status }) => status === 'loading')) await new Promise(requestAnimationFrame) })
  // The new measuring comes some time after the typeface has loaded, so this looks again every 50
  // ms, for about five seconds at the most.
  for (let tries = 0; tries < 100 && await cutOff(); tries++) await new Promise(done => setTimeout(done, 50))
  assert.equal(await cutOff(), 0)
})

test('what is pasted takes the place of all that is selected, pictures and scene rules at its ends as well', async () => {
  const picture = { image: '0123456789abcdef.png', ratio: '4:1' }
  // Text at one end serves as comparison. Exactly two lines must remain, so a leftover rule,
  // picture or empty paragraph at either end would fail.
  for (const [first, last] of [[picture, picture], [{ rule: true }, picture], [picture, 'End'], ['Head', { rule: true }]] as const) {
    await desk.show(first, 'One', last)
    await desk.keys('Ctrl+a')
    await clip('paste', { 'text/plain': 'new\nwords' })
    assert.deepEqual(await desk.lines(), ['new', 'words'], JSON.stringify([first, last]))
  }
})

test('a passage that is dragged out of the program carries what a copy would', async () => {
  await desk.show('One two', { form: 'table', runs: [{ t: `a${CELL}b` }] }, 'Three')
  await select([0, 4], [2, 2])
  const dragged = await desk.run(() => {
    const dataTransfer = new DataTransfer()
    // Sent from the node the selection starts in and left to bubble, as a real drag would begin.
    getSelection()!.anchorNode!.dispatchEvent(new DragEvent('dragstart', { dataTransfer, bubbles: true, cancelable: true }))
    return { 'text/plain': dataTransfer.getData('text/plain'), 'text/html': dataTransfer.getData('text/html') }
  })
  // The copy is made from the same selection, so starting the drag must not have changed it.
  assert.deepEqual(dragged, await clip('copy'))
  // Two empty clipboards would be equal as well; this makes sure that something was carried.
  assert.match(dragged['text/plain'], /^two\b/)
})
