/*
 * Drives note cards with keys, mouse and direct calls, and reads back the drawn cards, the tied
 * words and the stored notes. The tests share one desk, opened before the first and closed after
 * the last, so each begins by putting its own chapter there, and those that change the zoom set it
 * back to 100. Most follow one path: lay a chapter, set a selection or a focus, make or change a
 * card, then undo. Comparing the state after each undo shows which changes count as one step and
 * which as several.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { note, openCards, type Cards } from './page'

let desk: Cards
before(async () => { desk = await openCards() })
after(() => desk.close())

const enter = () => desk.press('Enter', '\r')
const dirty = () => desk.run(() => (window as any).desk.view.dirty as boolean)
/** As if the chapter had been saved a moment ago. */
const saved = () => desk.run(() => { (window as any).desk.view.dirty = false })
/**
 * No button is pressed for this, so the call finds the selection or focus just as the test has
 * left it.
 */
const make = () => desk.run(() => (window as any).rooms.cards.newNoteAside())
const undo = () => desk.keys('Ctrl+z')
/**
 * Measured anew at each call. The point lies at the far left and low down, where a press takes the
 * focus off a card without meeting another.
 */
const bareDesk = () => desk.spot('.desk', 0.04, 0.9)

test('a note is made, written and taken back as one step, with and without a passage', async () => {
  await desk.lay(['The snow fell.', 'Nobody came.'])
  await desk.select([0, 4], [0, 8])
  await make()
  await desk.type('cold')
  await enter()
  const [made] = await desk.notes()
  assert.equal(await desk.ties(), `snow:${made.id}`)
  assert.deepEqual([await desk.cards(), made.text, made.colour], ['>cold', 'cold', '#FFE9A3'])
  await undo()
  // Card and tie go with a single undo. Were they two steps, one of the two strings would still
  // hold something here.
  assert.deepEqual([await desk.cards(), await desk.ties()], ['', ''])
  await desk.keys('Ctrl+y')
  // Redo brings the note back under the same id, so the earlier tie fits it again. The missing `>`
  // shows that the card does not take the focus along.
  assert.deepEqual([await desk.cards(), await desk.ties()], ['cold', `snow:${made.id}`])

  await desk.at(1, 0)
  await saved()
  await make()
  // An empty card alone does not mark the chapter as changed; that comes with the words.
  assert.equal(await dirty(), false)
  await desk.type(' two')
  // The 8 is Shift, with which Enter breaks the line instead of closing the field. The blanks at
  // both ends of the typed text are cut off: ' two', the break and 'lines ' are kept as
  // 'two\nlines'.
  await desk.press('Enter', '\r', 8)
  await desk.type('lines ')
  await desk.click(...await bareDesk())
  // There was only a caret this time, so the second note has no tie and the first one's is still
  // the only one.
  assert.deepEqual([await desk.cards(), await dirty(), await desk.ties()], ['cold | two\nlines', true, `snow:${made.id}`])
  await undo()
  assert.equal(await desk.cards(), 'cold')
})

test('sheets that are poured anew leave an author writing in a card', async () => {
  await desk.lay(['The snow fell.'])
  await desk.select([0, 4], [0, 8])
  await make()
  await desk.type('Ask the ')
  // Comes in the middle of the typing on purpose: if the new sheets took the focus from the field,
  // 'ferryman' would not end up in the note.
  await desk.run(() => (window as any).chapters.repaginate())
  await desk.type('ferryman')
  await enter()
  assert.deepEqual([await desk.cards(), (await desk.notes())[0].text], ['>Ask the ferryman', 'Ask the ferryman'])
})

test('a note is tied to a passage exactly where its row says so, also while a number is typed for the passage', async () => {
  await desk.lay(['The snow fell.'])
  await desk.select([0, 4], [0, 8])
  const pick = async () => {
    await desk.tool('newNote')
    const row = await desk.run(() => document.querySelector('.floating [data-row=newNote] .fl-label')!.textContent)
    await desk.clickOn('.floating [data-row=newNote]')
    await desk.type('cold')
    await enter()
    // Gives the label of the row, the first tied word ('snow' out of 'snow:' and an id) and the
    // number of coloured notes. A note made without a passage gets no colour, so the second round
    // adds a note and the number stays 1.
    return [row, (await desk.ties()).split(':')[0], (await desk.notes()).filter(({ colour }) => colour).length]
  }
  // The focus goes into the number field here while the passage stays the one a note would be tied
  // to.
  await desk.clickOn('.toolrow [data-tool=size] .sizeinput')
  assert.deepEqual(await pick(), ['Note on this passage', 'snow', 1])
  // Now the card has the focus, and no passage shows.
  assert.deepEqual(await pick(), ['Add a note', 'snow', 1])
})

test('a card is made beside the lines it is about where there is room, else under them', async () => {
  for (const [scale, beside] of [[100, true], [150, false]] as const) {
    await desk.run(scale => { (window as any).sheets.zoomSheet(scale) }, scale)
    await desk.lay(['The snow fell on every roof of the town and on the lake behind it. '.repeat(4)])
    await desk.select([0, 10], [0, 50])
    await desk.run(() => {
      const { left, top } = getSelection()!.getRangeAt(0).getBoundingClientRect()
      return (window as any).rooms.cards.newNote(left + 20, top + 5)
    })
    assert.deepEqual(await desk.run(() => {
      const [card, tie, text] = ['.note', '.stack [data-tie]', '.stack .sheet-body'].map(part => document.querySelector(part)!.getBoundingClientRect())
      // The first value says whether the card is clear of the text column, the second whether it
      // is that or starts below the tied words. At 100 both hold; at 150 the card overlaps the
      // column and only the second does.
      return [card.left >= text.right || card.right <= text.left, card.left >= text.right || card.right <= text.left || card.top >= tie.bottom]
    }), [beside, true])
  }
  // The desk is shared, and later tests measure in pixels.
  await desk.run(() => { (window as any).sheets.zoomSheet(100) })
})

test('a note given up is gone from the file too, though a save came in between', async () => {
  await desk.lay(['The snow fell.'])
  await desk.select([0, 4], [0, 8])
  await make()
  await saved()
  await desk.press('Escape')
  // The save took place while the note existed, so giving it up has to mark the chapter as changed
  // again; otherwise the file would keep the note.
  assert.deepEqual([await desk.cards(), await desk.ties(), await dirty()], ['', '', true])
})

test('what is typed outlives whatever happens to its card meanwhile', async () => {
  await desk.lay(['The snow fell.'])
  await make()
  await desk.type('three sentences')
  // The fold is pressed with the field still open. The words are kept as one step and the folding
  // as another, which is why the undo below opens the card but leaves its text.
  await desk.clickOn('.notefold')
  assert.deepEqual((await desk.notes()).map(({ text, fold }) => [text, fold]), [['three sentences', true]])
  await undo()
  assert.equal(await desk.cards(), '>three sentences')

  const [{ id }] = await desk.notes()
  await desk.clickOn(`${note(id)} .notetext`)
  await desk.type(' less')
  // The field takes back its own typing.
  await undo()
  assert.equal(await desk.cards(), '>three sentences')
  await desk.type(' more')
  // A save finds the words while the field is open, and so does a painting of the cards.
  assert.equal((await desk.notes())[0].text, 'three sentences more')
  await desk.run(() => (window as any).rooms.cards.paintNotes())
  assert.equal(await desk.cards(), '>three sentences more')
  // Neither the reading nor the painting has broken up the step: one undo takes ' more' away and
  // nothing else.
  await undo()
  assert.equal(await desk.cards(), '>three sentences')
})

test('words typed while another chapter is on its way go with their own', async () => {
  const shown = (at: number) => desk.run(async at => {
    const { click, tree, chapters } = window as any
    // The click is not waited for; what counts is `showing`, read once the click has set out.
    void click(tree.chapterTree[at].id)
    await chapters.showing
  }, at)
  await desk.run(async () => {
    // Both chapters get a note with the same id, so words kept by id alone would turn up in the
    // wrong chapter.
    const doc = { blocks: [{ runs: [{ t: 'Snow.' }] }], notes: [{ id: 'same', text: 'note', page: 0, x: 0.5, y: 0.5 }] }
    await (window as any).show(doc, doc)
  })
  await desk.settled()
  await desk.clickOn('.notetext')
  await desk.type('!')
  const said = () => desk.run(() => document.querySelector('.notetext')!.textContent)
  // The field is still open when the chapter changes. The other chapter must show 'note', and the
  // first one 'note!' on the way back.
  await shown(1)
  assert.equal(await said(), 'note')
  await shown(0)
  assert.equal(await said(), 'note!')
})

test('Escape leaves a standing text as it was, and takes a step where words went', async () => {
  await desk.lay(['The snow fell.'], [{}])
  const steps = () => desk.run(() => (window as any).writing.textUndone().length as number)
  const before = await steps()
  await desk.clickOn('.notetext')
  await desk.press('Escape')
  await desk.clickOn('.notetext')
  await enter()
  // Opening the text and leaving it untouched, once by Escape and once by Enter, adds nothing to
  // the list of undo steps.
  assert.deepEqual([await desk.cards(), await steps()], ['>note 0', before])
  await desk.clickOn('.notetext')
  await desk.type('!!')
  await desk.press('Escape')
  assert.equal(await desk.cards(), '>note 0')
  // Escape put the old text back but kept the typed words as a step, so undo leads to 'note 0!!'
  // and not to something before it.
  await undo()
  assert.equal(await desk.cards(), '>note 0!!')
})

test('what is typed on a card goes on in it', async () => {
  await desk.lay(['The snow fell.'], [{}])
  // The card itself has the focus, not its text. The first key has to open the field and also
  // count as a letter: 'note 0' and 's', then '?'.
  await desk.run(() => document.querySelector<HTMLElement>('.note')!.focus())
  await desk.press('s', 's')
  await desk.type('?')
  assert.equal(await desk.cards(), '>note 0s?')
})

test('whoever gives a new note up is back where they wrote, in a footnote too', async () => {
  await desk.run(() => (window as any).show({
    blocks: [{ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: 'f' }, { t: ' fell.' }] }], notes: [{ id: 'n', text: 'old', page: 0, x: 0.6, y: 0.1 }],
    footnotes: [{ id: 'f', runs: [{ t: 'thick' }] }],
  }))
  await desk.run(() => (window as any).rooms.footnotes.footJump('f'))
  // The caret stands in the footnote when the note is made. After Escape 'er' must join 'thick'
  // there, which gives 'thicker'.
  await make()
  await desk.press('Escape')
  await desk.type('er')
  assert.equal(await desk.run(() => document.querySelector('.footline')!.textContent), 'thicker')
  await desk.keys('Escape End')
  // Now a card has the focus when the new note is made. Escape still has to lead back to the caret
  // in the text, at the end of the line, and not to that card.
  await desk.clickOn('.notetitle')
  await make()
  await desk.press('Escape')
  await desk.type('!')
  assert.equal((await desk.lines())[0].endsWith('fell.!'), true)
})

test('one undo brings a card back that Escape put away in its making, with its words and its tie', async () => {
  for (const passage of [false, true]) {
    await desk.lay(['The snow fell.'])
    // Columns 4 to 8 are the word 'snow'. With a bare caret at 8 the same steps run without a tie,
    // so undo has to bring back just the card.
    if (passage) await desk.select([0, 4], [0, 8])
    else await desk.at(0, 8)
    await make()
    await desk.type('ask the harbourmaster')
    await desk.press('Escape')
    assert.deepEqual([await desk.cards(), await desk.ties()], ['', ''])
    await undo()
    assert.deepEqual([await desk.cards(), (await desk.ties()).split(':')[0]], ['ask the harbourmaster', passage ? 'snow' : ''])
    await desk.keys('Ctrl+y')
    assert.deepEqual([await desk.cards(), await desk.ties()], ['', ''])
    // Redo puts the card away once more, and a key pressed after that has to land in the text.
    await desk.type('!')
    assert.equal((await desk.lines())[0].includes('!'), true)
  }
})

test('after a press elsewhere no key reaches the card any more', async () => {
  await desk.lay(['The snow fell.'], [{}, {}])
  await desk.clickOn(`${note('n0')} .notetext`)
  await desk.type('!')
  await desk.click(...await bareDesk())
  // On a focused card Delete would remove it and the arrow would move it. Both cards are still
  // there, so the press on the bare desk has taken the focus away.
  await desk.keys('Delete ArrowRight')
  assert.equal(await desk.cards(), 'note 0! | note 1')
})

test('two presses on a title open it, a blank one is none, and folding hides the text', async () => {
  await desk.lay(['The snow fell.'], [{}])
  const title = await desk.spot('.notetitle')
  await desk.click(...title)
  // A single press opens no title field.
  assert.equal(await desk.run(() => document.querySelector('.notetitlefield')), null)
  // At one go: on a busy machine the second press comes late.
  await desk.click(...title, 2)
  await desk.type('Weather')
  await enter()
  assert.equal((await desk.notes())[0].title, 'Weather')
  await desk.press('F2')
  await desk.type(' ')
  await enter()
  // A title of blanks is dropped from the note altogether, not stored as an empty string.
  assert.equal('title' in (await desk.notes())[0], false)
  await desk.clickOn('.notefold')
  assert.equal(await desk.cards(), '>-')
  // Writing in a folded card opens it, as a step of its own.
  await desk.run(() => document.querySelector<HTMLElement>('.note')!.focus())
  await enter()
  await desk.type('!')
  await enter()
  assert.equal(await desk.cards(), '>note 0!')
  // The steps come off in reverse: first the '!', then the opening of the card, which ends folded
  // as '-'.
  await undo()
  assert.equal(await desk.cards(), '>note 0')
  await undo()
  assert.equal(await desk.cards(), '>-')
})

test('the colour, the eye and another passage change the tie and move no line', async () => {
  await desk.lay([{ runs: [{ t: 'The ' }, { t: 'snow', n: 'n0' }, { t: ' fell.' }] }, 'Nobody came.'], [{ colour: '#BFE0F5' }])
  // Joins each painted word with the colour it is drawn in, for example 'snow #BFE0F5'. An empty
  // string means that no tie is painted, though the chapter may still hold one.
  const drawn = () => desk.run(() => [...document.querySelectorAll<HTMLElement>('.stack .tie')].map(tie => `${tie.textContent} ${tie.style.getPropertyValue('--tie')}`).join())
  assert.equal(await drawn(), 'snow #BFE0F5')
  await desk.clickOn('.noteeye')
  assert.equal(await drawn(), '')
  await undo()
  assert.equal(await drawn(), 'snow #BFE0F5')
  await desk.clickOn('.notetint')
  await desk.clickOn('.picker [aria-label="#FFD4A8"]')
  assert.equal(await drawn(), 'snow #FFD4A8')
  await desk.clickOn('.notetint')
  await desk.clickOn('.picker .pickrow')
  // Taking the colour away removes it from the note and from the drawing, but the words stay tied:
  // 'snow:n0' is still in the chapter.
  assert.deepEqual([await drawn(), await desk.ties(), 'colour' in (await desk.notes())[0]], ['', 'snow:n0', false])
  // Two undos for two choices: the first brings back #FFD4A8, the second #BFE0F5.
  await undo()
  await undo()
  assert.equal(await drawn(), 'snow #BFE0F5')

  await desk.select([1, 0], [1, 6])
  await desk.run(() => {
    const { left, top } = document.querySelector('.note')!.getBoundingClientRect()
    // The menu is called up by a made event, so that no mouse press on the card comes between
    // selecting the passage and tying it.
    document.querySelector('.notetext')!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, clientX: left + 9, clientY: top + 40 }))
  })
  await desk.clickOn('.floating [data-row=tie]')
  // The new passage takes the place of the old one; a note tied again does not keep both.
  assert.deepEqual([await desk.ties(), await drawn()], ['Nobody:n0', 'Nobody #BFE0F5'])
  await undo()
  assert.deepEqual([await desk.ties(), await drawn()], ['snow:n0', 'snow #BFE0F5'])
  await desk.run(() => document.querySelector<HTMLElement>('.note')!.focus())
  await desk.press('Delete')
  assert.deepEqual([await desk.ties(), await drawn()], ['', ''])
  // No card is left to take the focus.
  assert.equal(await desk.run(() => document.activeElement?.matches('.stack')), true)
  await undo()
  assert.deepEqual([await desk.ties(), await drawn()], ['snow:n0', 'snow #BFE0F5'])
})

test('a colour mixed for a note leaves the picker where it stands, under the button that closes it', async () => {
  await desk.lay(['The snow fell.'], [{ y: 0.3 }])
  const picker = () => desk.run(() => {
    const box = document.querySelector('.picker')?.getBoundingClientRect()
    return box ? [box.left, box.top] : null
  })
  await desk.clickOn('.notetint')
  const stood = await picker()
  await desk.clickOn('button.pickplace')
  await desk.clickOn('.picker > .btn')
  // The note had no colour before, so this one can only come from the picker.
  assert.equal((await desk.notes())[0].colour, '#FFE9A3')
  // The picker has not moved, so the button pressed next is still the one it belongs to.
  assert.deepEqual(await picker(), stood)
  await desk.clickOn('.notetint')
  assert.equal(await picker(), null)
})

test('a box and Shift choose cards; they are carried, deleted and brought back together', async () => {
  await desk.lay(['The snow fell.'], [{}, {}, {}, { y: 0.6 }])
  const [x, y] = await desk.spot(note('n0'), 0.5, 0)
  const [, under] = await desk.spot(note('n1'), 0.5, 0.5)
  const [bare] = await bareDesk()
  // The box runs from the bare desk above the first card to the middle of the second. Touching a
  // card is enough to choose it; the third lies lower and stays out.
  await desk.pull([[bare, y - 20], [x + 10, under]])
  assert.equal(await desk.cards(), '>*note 0 | *note 1 | note 2 | note 3')
  // With one point there is no movement, so this is a plain press with Shift, which adds the card
  // to those already chosen.
  await desk.pull([await desk.spot(`${note('n3')} .notetext`)], { shift: true })
  assert.equal(await desk.cards(), '*note 0 | *note 1 | note 2 | >*note 3')

  const before = [await desk.box('n0'), await desk.box('n3')]
  const head = await desk.spot(`${note('n0')} .notetitle`)
  // Three pixels are too few for a carry: the card keeps its place, and the order of the notes is
  // unchanged.
  await desk.pull([head, [head[0] - 3, head[1] + 3]])
  assert.deepEqual([await desk.box('n0'), (await desk.notes()).map(({ id }) => id).join()], [before[0], 'n0,n1,n2,n3'])
  // The first card to reach an edge stops all of them.
  await desk.pull([head, [head[0] - 40, head[1] - 20], [head[0] - 40, head[1] + 900]])
  const now = [await desk.box('n0'), await desk.box('n3')]
  // The paper's scale leaves fractions of a pixel.
  assert.deepEqual([now[0].left - before[0].left, now[1].top - now[0].top].map(Math.round), [-40, Math.round(before[1].top - before[0].top)])
  assert.ok(now[1].top + now[1].height <= 900 && now[1].top > before[1].top)
  // Carried cards come to the top and keep their order among themselves, so 'note 2', which was
  // not chosen, is now drawn first.
  assert.equal(await desk.cards(), 'note 2 | >*note 0 | *note 1 | *note 3')
  await undo()
  assert.deepEqual([await desk.cards(), await desk.box('n0')], ['>*note 0 | *note 1 | note 2 | *note 3', before[0]])
  await desk.press('Delete')
  assert.equal(await desk.cards(), '>note 2')
  await undo()
  // The three deleted cards return in one step, no longer chosen, and the focus stays on the card
  // that had received it.
  assert.equal(await desk.cards(), 'note 0 | note 1 | >note 2 | note 3')
})

test('a chosen card out of sight is not drawn in by a carry', async () => {
  await desk.lay(Array.from({ length: 400 }, () => 'The snow fell all night on the roofs and nobody came to see it.'), [{}, { page: 2 }])
  await desk.pull([await desk.spot(`${note('n0')} .notetext`)], { shift: true })
  await desk.run(async () => {
    const surface = document.querySelector('.desk')!
    // The third sheet may not be there at once, and `page: 2` counts from 0, so the card of `n1`
    // belongs to that very sheet.
    while (document.querySelectorAll('.stack > .sheet').length < 3) await new Promise(done => setTimeout(done, 20))
    surface.scrollTop = document.querySelectorAll<HTMLElement>('.stack > .sheet')[2].offsetTop
    // Waits for a frame and the task after it, so that the desk has dealt with the scrolling
    // before anything is measured.
    await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  })
  await desk.pull([await desk.spot(`${note('n1')} .notetext`)], { shift: true })
  const before = [await desk.box('n0'), await desk.box('n1')]
  assert.ok(before[0].top < -600)
  const head = await desk.spot(`${note('n1')} .notetitle`)
  await desk.pull([head, [head[0], head[1] + 10]])
  const now = [await desk.box('n0'), await desk.box('n1')]
  // Both cards move by the same 10 pixels. If the edge of the window held for the card out of
  // sight, it would have jumped by hundreds.
  assert.deepEqual(now.map(({ top }, at) => top - before[at].top), [10, 10])
  assert.deepEqual((await desk.notes()).map(({ page }) => page), [0, 2])
})

test('keys walk and widen a card in one step, and a width at its bound writes none', async () => {
  await desk.lay(['The snow fell.'], [{}, {}])
  await desk.run(() => document.querySelector<HTMLElement>('.note')!.focus())
  const before = await desk.box('n0')
  await desk.keys('3*ArrowRight Shift+ArrowDown 2*Ctrl+Shift+ArrowLeft')
  const now = await desk.box('n0')
  // Each arrow moves the card by 1 pixel, with Shift by 10; the arrows with Ctrl change the width
  // and not the place.
  assert.deepEqual([now.left - before.left, now.top - before.top, now.width], [3, 10, 188])
  assert.equal(await desk.cards(), 'note 1 | >note 0')
  await undo()
  // One undo takes back the whole run of keys, and the card's rise to the top with it.
  assert.deepEqual([await desk.box('n0'), await desk.cards()], [before, '>note 0 | note 1'])
  const grip = await desk.spot(`${note('n0')} .notegrip`)
  await desk.pull([grip, [grip[0] - 300, grip[1]]])
  // The pull asks for far less than the card may have, and the width stops at 160. One more step
  // down therefore changes nothing and must not leave an empty undo step.
  assert.equal((await desk.notes())[0].w, 160)
  const steps = await desk.run(() => (window as any).writing.textUndone().length)
  await desk.keys('Ctrl+ArrowLeft')
  assert.equal(await desk.run(() => (window as any).writing.textUndone().length), steps)
})

test('hidden notes leave the chapter as it is, and making one brings them back', async () => {
  await desk.lay([{ runs: [{ t: 'snow', n: 'n0', m: '#FFE9A3' }, { t: ' ice', n: 'n0' }] }], [{ colour: '#BFE0F5' }])
  await desk.run(() => (window as any).working.change('notesOff', true))
  // Hiding takes away cards and painted ties only. The chapter still holds both runs, and the
  // second begins with a blank, hence the two blanks in the string.
  assert.deepEqual([await desk.cards(), await desk.ties(), await desk.run(() => document.querySelectorAll('.stack .tie').length)], ['', 'snow:n0  ice:n0', 0])
  await make()
  await desk.type('new')
  assert.deepEqual([await desk.cards(), await desk.run(() => document.querySelectorAll('.stack .tie').length)], ['note 0 | >new', 2])
})

test('each half has its own cards, and they stay with their sheets at every zoom', async () => {
  await desk.run(async () => {
    const { show, chapters, halves } = window as any
    const doc = (id: string) => ({ blocks: [{ runs: [{ t: 'Snow.' }] }], notes: [{ id, text: id, page: 0, x: 0.5, y: 0.5 }] })
    await show(doc('one'), doc('two'))
    halves.openHalf((window as any).tree.chapterTree.at(-1).id, 'right')
    await chapters.showing
  })
  await desk.settled()
  const inHalf = () => desk.run(() => [...document.querySelectorAll('.desk')].map(one => [...one.querySelectorAll('.notetext, .notefield')].map(text => (text as HTMLTextAreaElement).value ?? text.textContent).join()).join(' | '))
  assert.equal(await inHalf(), 'one | two')
  await desk.clickOn(`${note('one')} .notetext`)
  await desk.type('!')
  // The field in the left half is still open here, so its '!' has to survive the move to the other
  // half.
  await desk.clickOn(`${note('two')} .notetext`)
  await desk.type('?')
  await enter()
  assert.equal(await inHalf(), 'one! | two?')
  const middle = () => desk.run(() => [...document.querySelectorAll('.desk')].map(one => {
    const [card, sheet] = [one.querySelector('.note')!.getBoundingClientRect(), one.querySelector('.sheet')!.getBoundingClientRect()]
    // Adds the card's distance from the sheet's left and top edges, in whole percent of the sheet,
    // to its width in pixels. The sum is the same at 150 as at 100, so the place goes with the
    // paper while the card keeps its width.
    return Math.round(100 * (card.left - sheet.left) / sheet.width) + Math.round(100 * (card.top - sheet.top) / sheet.height) + card.width
  }).join())
  const before = await middle()
  await desk.run(() => (window as any).sheets.zoomSheet(150))
  assert.equal(await middle(), before)
  await desk.run(() => (window as any).sheets.zoomSheet(100))
})

test('a passage that is moved takes its note along, and a copy leaves it where it was', async () => {
  await desk.lay(['The snow fell.', 'Nobody came.'])
  await desk.select([0, 4], [0, 8])
  await make()
  await enter()
  const [{ id }] = await desk.notes()
  const clip = (way: string, place: [number, number]) => desk.run((way, place) => {
    const { desk, writing } = window as any
    // One object serves both events, so the paste reads what the copy or cut has just put in.
    const clipboardData = new DataTransfer()
    const tell = (type: string) => desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData, bubbles: true, cancelable: true }))
    desk.view.stack.focus({ preventScroll: true })
    writing.setRange([0, 0], [1, 0])
    tell(way)
    writing.setCursor(place)
    tell('paste')
  }, way, place)
  await clip('copy', [1, 0])
  // The pasted copy of 'snow' carries no tie; a second one would show up in this string.
  assert.equal(await desk.ties(), `snow:${id}`)
  await undo()
  await clip('cut', [0, 12])
  assert.deepEqual([await desk.ties(), (await desk.lines()).join('/')], [`snow:${id}`, 'Nobody came.The snow fell./'])
})
