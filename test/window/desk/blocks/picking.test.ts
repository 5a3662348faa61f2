/*
 * Checks how pictures and rules are picked, sized, moved and laid, by driving one page that every
 * test here shares. The tests put their own chapter on the page first, send clicks and keys
 * through `desk`, and then compare the blocks, the lines, the caret or the rolled height with what
 * is expected. Work that waits for a file or a choice is held open by answers planted on `window`,
 * so that a test can write in between and release it afterwards. Many tests end with Ctrl+z, since
 * a change must also go back in the expected number of steps.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block } from '../../../../src/common/editor'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

const PICTURE = { image: '0123456789abcdef.png', ratio: '3:2', width: 50 }
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/** On which side of the picture or rule the caret stands, and whether a picture wears its grips. */
const stand = () => desk.run(async () => {
  // The page may put work off until the next frame, so this waits for a frame and then for a task
  // behind it before the selection is read.
  await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  const { focusNode, focusOffset, isCollapsed } = getSelection()!
  // The focus can lie in a text node, which has no `closest`, so the search for the paragraph
  // starts at its parent element.
  const line = (focusNode instanceof Element ? focusNode : focusNode!.parentElement!).closest<HTMLElement>('p[data-block]')!
  const host = line.querySelector(':scope > .elementmark')
  // If the focus is the paragraph itself, its offset counts child nodes: with the host as child 0,
  // offset 0 is in front and 1 is behind. A focus inside the host also counts as behind.
  const behind = host && (focusNode === line ? focusOffset > [...line.childNodes].indexOf(host as ChildNode) : host.contains(focusNode))
  return `${line.dataset.block}${host ? behind ? ' behind' : ' in front' : ''}${isCollapsed ? '' : ' selected'}${document.querySelectorAll('.grip').length ? ' grips' : ''}`
})

test('a click stands the caret beside a picture or rule, a double click takes it', async () => {
  // The blocks are numbered from 0, so the picture is 1 and the rule 3. Those are the numbers that
  // open the expected strings.
  await desk.show(SENTENCE, PICTURE, SENTENCE, { rule: true }, SENTENCE)
  // The x is a share of the element's width, and the height is 0.5 throughout. Two clicks differ
  // by kind: a picture gets grips with the caret in front, while a rule ends up inside a selection
  // that reaches behind it.
  const clicks: [selector: string, x: number, clicks: number, stand: string][] = [
    ['.pict', 0.2, 1, '1 in front'],
    ['.pict', 0.8, 1, '1 behind'],
    // Beside a narrow picture the middle of the line counts.
    ['p.image', 0.9, 1, '1 behind'],
    ['.pict', 0.8, 2, '1 in front grips'],
    ['.rule', 0.2, 1, '3 in front'],
    ['.rule', 0.8, 1, '3 behind'],
    ['.rule', 0.5, 2, '3 behind selected'],
    ['p[data-block="2"]', 0.5, 1, '2'],
  ]
  for (const [selector, x, count, expected] of clicks) {
    await desk.clickOn(selector, x, 0.5, count)
    assert.equal(await stand(), expected, `${count} on ${selector} at ${x}`)
  }
  assert.deepEqual(desk.said, [])
})

test('a selection shows which pictures and rules go with it', async () => {
  await desk.show('one', PICTURE, 'two', { rule: true }, 'three')
  // From the end of 'one' the first Shift+Arrow reaches only the edge of the text and takes
  // nothing; the second goes over the picture. The same holds for the rule from either side. A
  // number with `*` in front of a key repeats it.
  const selections: [at: [number, number], keys: string, taken: string][] = [
    [[0, 3], 'Shift+ArrowRight', ''],
    [[0, 3], '2*Shift+ArrowRight', 'image'],
    [[2, 3], 'Shift+ArrowRight', ''],
    [[2, 3], '2*Shift+ArrowRight', 'rule'],
    [[4, 0], 'Shift+ArrowLeft', ''],
    [[4, 0], '2*Shift+ArrowLeft', 'rule'],
    [[0, 1], '2*Ctrl+a', 'image rule'],
  ]
  for (const [at, keys, taken] of selections) {
    await desk.at(...at)
    await desk.keys(keys)
    assert.equal(await desk.run(async () => {
      await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
      // The hosts come in document order, so 'image rule' also fixes which stands first, and an
      // empty string means that nothing is picked.
      return [...document.querySelectorAll<HTMLElement>('.elementmark.picked')].map(host => host.dataset.kind).join(' ')
    }), taken, `${at} ${keys}`)
  }
})

test('a click at the end of a word lands behind the figures that hang on it', async () => {
  // An anchor is a run of one character that carries the id of its footnote in `o`, so it counts
  // as one place in caret offsets.
  const anchor = (id: string) => ({ t: '\uFFFC', o: id })
  await desk.run(async (sentence, one, two) => {
    await (window as any).show({ blocks: [{ runs: [{ t: 'word' }, one, two] }, { runs: [{ t: sentence }] }], footnotes: [{ id: 'a', runs: [{ t: 'One' }] }, { id: 'b', runs: [{ t: 'Two' }] }] })
  }, SENTENCE, anchor('a'), anchor('b'))
  await desk.clickOn('p[data-block="0"]', 0.9)
  // Four letters and two anchors make 6, the place behind both figures.
  assert.deepEqual(await desk.caret(), [0, 6])
  // The figure stands raised over the place of its anchor.
  const [x, y] = await desk.run(() => { const { left, width, top } = document.querySelector('[data-element="a"]')!.getBoundingClientRect(); return [left + width / 2, top - 5] as [number, number] })
  await desk.click(x, y, 2)
  // The double click takes the first anchor alone: it begins behind the four letters at 4 and is
  // one character long.
  assert.deepEqual(await desk.run(() => (window as any).range()), [[0, 4], [0, 5]])
})

test('under a picture or table that ends the chapter a click opens a line to write on', async () => {
  for (const last of [PICTURE, { form: 'table' as const, source: 'Words', runs: [{ t: 'a\u001Fb' }] }]) {
    // These are blocks 0 and 1, so a line opened under them must be block 2, where the caret is
    // expected at offset 0.
    await desk.show(SENTENCE, last)
    const before = await desk.blocks()
    await desk.clickOn('.sheet-body', 0.5, 0.95)
    assert.deepEqual([await desk.blocks(), await desk.caret()], [[...before, { runs: [{ t: '' }] }], [2, 0]])
    // One undo has to be enough: opening the line is a single step.
    await desk.keys('Ctrl+z')
    assert.deepEqual(await desk.blocks(), before)
  }
})

test('the picked picture is sized by its grips and by keys, each time as one step', async () => {
  await desk.show(SENTENCE, PICTURE, SENTENCE)
  await desk.clickOn('.pict', 0.5, 0.5, 2)
  // A width is a share of this one in percent, so a drag over a tenth of it changes the width by
  // 10.
  const block = await desk.run(() => document.querySelector('.sheet-body')!.getBoundingClientRect().width)
  // Too short a way is no drag.
  await desk.drag('.grip-e', 3, 0)
  assert.deepEqual((await desk.blocks())[1], { ...PICTURE, runs: [{ t: '' }] })
  // A side grip keeps the height, so the ratio grows with the width: 3:2 is 1.5, times 60/50 is
  // 1.8, which is 9:5. The label is checked by the function handed to the drag.
  await desk.drag('.grip-e', block * 0.1, 0, async () => assert.match(await desk.run(() => document.querySelector<HTMLElement>('.image')!.dataset.size!), /^60 % · .+ × .+ mm$/))
  assert.deepEqual((await desk.blocks())[1], { ...PICTURE, width: 60, ratio: '9:5', runs: [{ t: '' }] })
  // A corner grip keeps the ratio, and a fifth of the block to the left takes 60 down to 40.
  await desk.drag('.grip-se', -block * 0.2, 0)
  assert.equal((await desk.blocks())[1].width, 40)
  // Each press is worth 5, so two up and one down lead from 40 to 45.
  await desk.keys('Ctrl+Shift+ArrowRight Ctrl+Shift+ArrowRight Ctrl+Shift+ArrowLeft')
  assert.equal((await desk.blocks())[1].width, 45)
  // Two drags and three key presses are five steps, one undo for each.
  await desk.keys('5*Ctrl+z')
  assert.deepEqual((await desk.blocks())[1], { ...PICTURE, runs: [{ t: '' }] })
  // The picture is still the picked one after the undos, and only ArrowDown lets go of it.
  assert.equal(await stand(), '1 in front grips')
  await desk.keys('ArrowDown')
  assert.equal(await stand(), '2')
})

test('a picture and a rule are moved between two paragraphs, by hand and by key', async () => {
  await desk.show('One.', 'Two.', PICTURE, 'Three.', { rule: true }, 'Four.')
  // Both ways are measured before anything moves. The second still holds for the later drag,
  // because 'Three.' and the rule stay blocks 3 and 4 while the picture wanders above them. That
  // paragraph stands over the rule, so `down` is negative and the drag goes up.
  const [up, down] = await desk.run(() => {
    const top = (block: number) => document.querySelector(`p[data-block="${block}"]`)!.getBoundingClientRect().top
    const middle = (selector: string) => { const { top, height } = document.querySelector(selector)!.getBoundingClientRect(); return top + height / 2 }
    return [top(1) + 2 - middle('.pict'), top(3) - middle('.rule')]
  })
  await desk.drag('.pict', 0, up)
  assert.deepEqual(await desk.lines(), ['One.', 'image ', 'Two.', 'Three.', '*** ', 'Four.'])
  await desk.keys('Alt+ArrowUp')
  assert.deepEqual(await desk.lines(), ['image ', 'One.', 'Two.', 'Three.', '*** ', 'Four.'])
  await desk.drag('.hair', 0, down)
  assert.deepEqual(await desk.lines(), ['image ', 'One.', 'Two.', '*** ', 'Three.', 'Four.'])
  // The rule passes 'Three.' and then 'Four.'; the third press finds it at the end already and
  // changes nothing.
  await desk.keys('Alt+ArrowDown Alt+ArrowDown Alt+ArrowDown')
  assert.deepEqual(await desk.lines(), ['image ', 'One.', 'Two.', 'Three.', 'Four.', '*** '])
  // Two drags, one move up and two moves down make five steps, so the press at the end of the
  // chapter must not have left one.
  await desk.keys('5*Ctrl+z')
  assert.deepEqual(await desk.lines(), ['One.', 'Two.', 'image ', 'Three.', '*** ', 'Four.'])
  assert.deepEqual((await desk.blocks())[2], { ...PICTURE, runs: [{ t: '' }] })
  assert.deepEqual(desk.said, [])
})

test('an author who writes on while a large picture comes in keeps the caret, and no word is parted', async () => {
  // The first pair is where the author's caret stands, the second where the picture was asked for.
  // In the last row Enter pushes 'two' down by one block, so the place [1, 1] has to follow to [2,
  // 1], between 't' and 'wo', while the caret stays behind 'more'.
  const cases: [caret: [number, number], place: [number, number], meanwhile: string, lines: string[], caret: [number, number]][] = [
    [[0, 3], [0, 3], '', ['one', 'image ', '', 'two'], [2, 0]],
    [[0, 3], [0, 3], '« and more»', ['one and more', 'image ', '', 'two'], [0, 12]],
    [[1, 3], [0, 3], '« and more»', ['one', 'image ', '', 'two and more'], [3, 12]],
    [[0, 0], [1, 1], 'Enter «more»', ['', 'moreone', 't', 'image ', 'wo'], [1, 4]],
  ]
  for (const [at, place, meanwhile, lines, caret] of cases) {
    await desk.show('one', 'two')
    await desk.at(...at)
    await desk.run(place => {
      const { answers, rooms } = window as any
      // The answer to `books.image` stays open until `copied` is called, which stands in for a
      // large file that takes its time.
      Object.assign(answers, { 'books.image': () => new Promise(done => { (window as any).copied = () => done({ name: '0123456789abcdef.png' }) }), 'books.picture': () => null });
      // The promise is parked on `window` and not returned, or `desk.run` would wait for it and no
      // key could fall in the meantime.
      (window as any).laid = rooms.blocks.layImages(place, ['/lake.png'])
    }, place)
    await desk.keys(meanwhile)
    // First the copy is let through, then the laying is awaited, so the lines are read only when
    // it is done.
    await desk.run(() => { (window as any).copied(); return (window as any).laid })
    assert.deepEqual([await desk.lines(), await desk.caret()], [lines, caret], `${place} ${meanwhile}`)
    // The picture is the latest step even if the author wrote in the meantime, so one undo removes
    // it.
    await desk.keys('Ctrl+z')
    assert.equal((await desk.lines()).includes('image '), false)
  }
})

test('a picture laid beside another one, or beside a scene rule, leaves that as it is; the picked one gives way', async () => {
  const rule = { rule: true as const, ruleForm: 'stars' as const }
  // From the end of 'one' one ArrowRight stands in front of the thing and two stand behind it, so
  // the new picture lands on that side. A double click picks the old picture, and then the new one
  // takes its place.
  const cases: [chapter: Partial<Block>, go: () => Promise<unknown>, lines: string[]][] = [
    [PICTURE, () => desk.keys('ArrowRight'), ['one', 'image ', '', 'image ', 'two']],
    [PICTURE, () => desk.keys('ArrowRight ArrowRight'), ['one', 'image ', 'image ', '', 'two']],
    [PICTURE, () => desk.clickOn('.pict', 0.3, 0.5, 2), ['one', 'image ', '', 'two']],
    [rule, () => desk.keys('ArrowRight ArrowRight'), ['one', '*** ', 'image ', '', 'two']],
  ]
  await desk.run(() => { Object.assign((window as any).answers, { 'books.image': () => ({ name: 'fedcba9876543210.png' }), 'books.picture': () => null }) })
  for (const [thing, go, lines] of cases) {
    await desk.show('one', thing, 'two')
    await desk.at(0, 3)
    await go()
    await desk.run(() => { const { rooms, writing } = window as any; return rooms.blocks.layImages(writing.cursorPlace(), ['/lake.png']) })
    assert.deepEqual(await desk.lines(), lines)
    await desk.keys('Ctrl+z')
    // The picture laid has another name than `PICTURE`, so this also tells whether the old one
    // came back, with all its own values.
    assert.deepEqual((await desk.blocks())[1], { runs: [{ t: '' }], ...thing })
  }
})

test('a picture comes into the chapter it was asked for in, wherever the author writes when it is chosen', async () => {
  await desk.run(async () => {
    const page = window as any
    await page.show({ blocks: [{ runs: [{ t: 'one' }] }] }, { blocks: [{ runs: [{ t: 'two' }] }] })
    // The choice stays open until `picked` is called, which gives the test time to open the other
    // chapter and to put the caret there.
    Object.assign(page.answers, {
      pickImage: () => new Promise(done => { page.picked = () => done('/lake.png') }), 'books.image': () => ({ name: '0123456789abcdef.png' }), 'books.picture': () => null,
    })
  })
  await desk.at(0, 3)
  await desk.keys('« /pict» Enter')
  const seen = await desk.run(async () => {
    const page = window as any
    page.halves.openHalf(page.tree.chapterTree[1].id, 'right')
    await page.chapters.showing
    page.chapters.enterView(page.desk.halves[1].viewNow)
    page.desk.view.stack.focus()
    page.writing.setCursor([0, 1])
    page.picked()
    // Each half becomes one string, its blocks parted by '/', so 'one /image/' is a paragraph, a
    // picture and an empty line.
    const blocks = () => page.desk.halves.map((half: any) => half.viewNow.openDoc.blocks.map((block: any) => block.image ? 'image' : block.runs[0].t).join('/'))
    // Looks up to 100 times, 20 ms apart. If no picture comes, the loop ends after about two
    // seconds and the assertion shows what was there.
    for (let tries = 0; tries < 100 && !String(blocks()).includes('image'); tries++) await new Promise(done => setTimeout(done, 20))
    const seen = [...blocks(), page.writing.cursorPlace()]
    // The page is shared, so the second half is closed again before the next test.
    page.halves.closeHalf(page.desk.halves[1])
    return seen
  })
  assert.deepEqual(seen, ['one /image/', 'two', [0, 1]])
})

test('a menu put away far from the caret rolls the desk nowhere, and no caret comes up elsewhere', async () => {
  // Sixty long paragraphs put the picture at block 60, many screens below the caret at block 2.
  await desk.show(...Array.from({ length: 60 }, () => SENTENCE.repeat(4)), PICTURE, SENTENCE)
  await desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 10)) })
  await desk.at(2, 5)
  // Six frames pass before the height is read, so that a roll which starts late is still seen.
  const top = () => desk.run(async () => {
    for (let frames = 0; frames < 6; frames++) await new Promise(done => requestAnimationFrame(done))
    return (window as any).desk.half.desk.scrollTop as number
  })
  const putAway = async () => {
    await desk.menu('.pict')
    // Measured with the menu already open: getting to the picture may roll the desk, putting the
    // menu away may not.
    const was = await top()
    await desk.keys('Escape')
    assert.equal(await top(), was)
    return desk.caret()
  }
  assert.deepEqual(await putAway(), [2, 5])
  // So a press on a picture leaves a chapter nobody has written in yet.
  await desk.run(() => {
    // Focus without a selection is the state of a chapter with no caret in it; the caret is then
    // expected at the picture, block 60.
    (window as any).desk.view.stack.focus()
    getSelection()!.removeAllRanges()
  })
  assert.equal((await putAway())![0], 60)
})
