/*
 * Checks what undo and redo give back: where one step ends and the next begins, what a step holds,
 * and which chapter it belongs to. The tests share one desk and drive it by key strokes, by raw
 * input events for held keys and composed letters, and by calls into the page where no key would
 * do. The later ones look beyond the text, at run sizes, at the footnotes kept in the steps, and
 * at how many sheets are filled before a change returns. Answers from the dictionary are faked on
 * the page, so a test can hold them back.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Place } from '../../../../src/common/editor'
import { openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

/** What is done, and what the chapter says then; the caret where it matters. */
type Turn = [strokes: string, text: string, caret?: Place]
/**
 * The turns of a story build on one another. 'One two' is two steps, 'One ' and 'two', so the
 * third Ctrl+z finds nothing and changes nothing, and each redo brings back one word. A replaced
 * sign is a step of its own: after '"' has become '„', the first undo gives back '"' and a later
 * one removes it. Of '---' the first two have already become '—' when the third arrives, so
 * undoing the scene rule leaves '—-'.
 */
const STORIES: [what: string, text: string, at: Place, turns: Turn[]][] = [
  ['typing goes back word by word', '', [0, 0], [
    ['«One two»', 'One two'], ['Ctrl+z', 'One '], ['Ctrl+z', ''], ['Ctrl+z', ''], ['Ctrl+y', 'One '], ['Ctrl+Shift+Z', 'One two', [0, 7]],
  ]],
  ['a new change forgets what could come again', 'One', [0, 3], [['« two»', 'One two'], ['Ctrl+z', 'One ', [0, 4]], ['«x»', 'One x'], ['Ctrl+y', 'One x']]],
  ['Enter belongs to the word before it', '', [0, 0], [['«One» Enter «two»', 'One¶two'], ['Ctrl+z', 'One¶'], ['Ctrl+z', '']]],
  ['a step of the caret ends a word', 'ab', [0, 1], [['«x» ArrowRight «y»', 'axby'], ['Ctrl+z', 'axb'], ['Ctrl+z', 'ab', [0, 1]]]],
  ['deleting goes back word by word', 'One two six', [0, 11], [['5*Backspace', 'One tw'], ['Ctrl+z', 'One two'], ['Ctrl+z', 'One two six']]],
  ['what was typed over comes back at once', 'One two', [0, 0], [['3*Shift+ArrowRight «x»', 'x two'], ['Ctrl+z', 'One two']]],
  ['and nothing of the words before it goes', 'One ', [0, 4], [['«two»', 'One two'], ['Ctrl+a «x»', 'x'], ['Ctrl+z', 'One two'], ['Ctrl+z', 'One ']]],
  ['a mark is taken back to the one typed, then away', 'a ', [0, 2], [['«"»', 'a „', [0, 3]], ['Ctrl+z', 'a "', [0, 3]], ['«x»', 'a "x'], ['2*Ctrl+z', 'a ']]],
  ['so is a dash', 'a', [0, 1], [['«--»', 'a—'], ['Ctrl+z', 'a--', [0, 3]]]],
  ['a list begins at its sign', '', [0, 0], [['«- One»', 'ul One'], ['Ctrl+z', 'ul '], ['Ctrl+z', '- ', [0, 0]]]],
  ['and a numbered one', '', [0, 0], [['«1. One»', 'ol One']]],
  ['a line of dashes is a scene rule', 'One', [0, 3], [['Enter «---» «x»', 'One¶*** ¶x'], ['2*Ctrl+z', 'One¶—-']]],
]

test('what an author takes back, and what comes again', async t => {
  // A '¶' in the stories stands between two blocks, and each block is written as the lines give
  // it, with its form in front.
  const text = async () => (await desk.lines()).join('¶')
  for (const [what, chapter, at, turns] of STORIES) {
    await t.test(what, async () => {
      await desk.show(chapter)
      await desk.at(...at)
      // The chapter is not shown again between turns, since the steps collected so far are what
      // the next turn works on.
      for (const [strokes, said, caret] of turns) {
        await desk.keys(strokes)
        assert.equal(await text(), said, strokes)
        if (caret) assert.deepEqual(await desk.caret(), caret, strokes)
      }
    })
  }
})

test('a Backspace that is held comes back whole, from the first press on', async () => {
  await desk.show('One two. Six.')
  await desk.at(0, 13)
  // Sent as raw events because the test needs to set autoRepeat. Only the first press goes without
  // it, as when a key is held down.
  const down = (autoRepeat: boolean) => desk.order('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Backspace', code: 'Backspace', windowsVirtualKeyCode: 8, autoRepeat })
  await down(false)
  for (let time = 0; time < 7; time++) await down(true)
  await desk.order('Input.dispatchKeyEvent', { type: 'keyUp', key: 'Backspace', code: 'Backspace', windowsVirtualKeyCode: 8 })
  // One press and seven repeats take eight of the thirteen characters. Separate presses would come
  // back word by word; here a single Ctrl+z has to return all eight.
  assert.deepEqual(await desk.lines(), ['One t'])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), ['One two. Six.'])
})

test('a mistyped word is set right where the dictionary is sure, unless the author is elsewhere by then', async () => {
  await desk.run(() => {
    const page = window as any
    const known = ['nicht', 'Also', 'the']
    // The faked dictionary waits for this promise before it answers. It is resolved at first, so
    // answers come at once; later tests put in one that stays open until they call answer.
    page.asked = Promise.resolve()
    page.answers['spelling.wrong'] = async (_dir: string, _langs: string[], words: string[]) => {
      await page.asked
      return words.filter(word => !known.includes(word))
    }
  })
  const settle = () => desk.run(() => new Promise(done => setTimeout(done, 50)))
  await desk.show('')
  await desk.keys('«nihct »')
  await settle()
  // The word is exchanged behind the caret's back, and the caret has to stay after the blank at 6.
  assert.deepEqual([await desk.lines(), await desk.caret()], [['nicht '], [0, 6]])
  await desk.keys('«ALso teh USA »')
  await settle()
  // 'USA' is unknown to this dictionary too and still has to stay as it was typed.
  assert.deepEqual(await desk.lines(), ['nicht Also the USA '])
  // Two letters changed places make a word, but another one is meant.
  await desk.run(() => {
    const page = window as any
    // The former answer is kept before it is replaced, because the new one calls it and only
    // strikes 'Packte' from the wrong words.
    const before = page.answers['spelling.wrong']
    page.answers['spelling.wrong'] = async (...asked: unknown[]) => (await before(...asked)).filter((word: string) => word !== 'Packte')
    // Swapping the last two letters of 'Packet' gives the known word 'Packte', but the suggestions
    // name 'Paket' first. So the case is not sure, and the word stays as typed.
    page.answers['spelling.suggest'] = (_dir: string, _langs: string[], word: string) => word === 'Packet' ? ['Paket', 'Packte'] : []
  })
  await desk.keys('«Packet »')
  await settle()
  assert.deepEqual(await desk.lines(), ['nicht Also the USA Packet '])
  await desk.show('nicht Also the USA ')
  await desk.at(0, 19)
  // A letter in front of the word before the answer comes.
  await desk.run(() => { const page = window as any; page.asked = new Promise(done => { page.answer = done }) })
  // Six steps left pass the blank and the five letters, so the x lands in front of the word. The
  // answer that comes next is about 'nihct', which no longer stands there as a word, and nothing
  // may be changed.
  await desk.keys('«nihct » 6*ArrowLeft «x»')
  await desk.run(() => { (window as any).answer() })
  await settle()
  assert.deepEqual(await desk.lines(), ['nicht Also the USA xnihct '])
  // An accent is under way when the answer comes.
  const compose = (text: string) => desk.order('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await desk.show('')
  await desk.run(() => { const page = window as any; page.asked = new Promise(done => { page.answer = done }) })
  await desk.keys('«nihct »')
  // The composition is still open when the answer arrives. Exchanging the word now would disturb
  // the letter being composed, so 'nihct' stays, and the é must come out once.
  await compose('´')
  await desk.run(() => { (window as any).answer() })
  await settle()
  await compose('é')
  await desk.order('Input.insertText', { text: 'é' })
  assert.deepEqual([await desk.lines(), await desk.run(() => (window as any).disagreement())], [['nihct é'], ''])
})

test('a size outlives the last word set in it, until the caret moves on', async () => {
  // The sizes of the runs, block by block, with 0 for a run that sets none.
  const sizes = () => desk.run(() => (window as any).desk.view.openDoc.blocks.map(({ runs }: any) => runs.map((run: any) => run.s ?? 0)))
  await desk.show({ runs: [{ t: 'ab', s: 20 }] }, 'c')
  await desk.at(0, 2)
  await desk.keys('2*Backspace «x»')
  assert.deepEqual(await sizes(), [[20], [0]])
  await desk.keys('Backspace ArrowDown')
  // Gives the page a frame between the two arrow keys, so that the caret has really moved on
  // before it comes back.
  await desk.run(() => new Promise(requestAnimationFrame))
  await desk.keys('ArrowUp «x»')
  assert.deepEqual(await sizes(), [[0], [0]])
  await desk.show({ runs: [{ t: 'ab', s: 20 }] })
  await desk.at(0, 2)
  // Three Enters make four paragraphs and Backspace takes one back. The blank one between carries
  // no size, yet the x typed below it still gets 20.
  await desk.keys('3*Enter Backspace «x»')
  assert.deepEqual(await sizes(), [[20], [0], [20]], 'over a blank line')
  await desk.show('', 'c')
  // A quotation mark and a composed letter are written in what was armed.
  const arm = () => desk.run(() => { const { writing } = window as any; writing.setCursor([1, 1]); Object.assign(writing.pen, { armed: { i: true }, armedAt: [1, 1] }) })
  const second = () => desk.run(() => (window as any).desk.view.openDoc.blocks[1].runs)
  await arm()
  await desk.keys('«"» «a»')
  assert.deepEqual(await second(), [{ t: 'c' }, { t: '“a', i: true }])
  // Takes away both italic characters, so that the chapter ends at [1, 1] again, where the style
  // is armed next.
  await desk.keys('2*Backspace')
  await arm()
  for (const text of ['´', 'É']) await desk.order('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  await desk.order('Input.insertText', { text: 'É' })
  await desk.keys('«t»')
  assert.deepEqual(await second(), [{ t: 'c' }, { t: 'Ét', i: true }])
})

test('the undo keys go by where the focus is', async () => {
  await desk.show('One')
  await desk.keys('«x»')
  // The box is put into the workspace while placeOf is asked, so the element has its real
  // surroundings, and is removed again in the same call, so no box is left for the next question.
  const place = (html: string) => desk.run(html => {
    const box = document.createElement('div')
    box.innerHTML = html
    document.querySelector('.workspace')!.append(box)
    const place = (window as any).writing.placeOf(box.querySelector('i, input'))
    box.remove()
    return place
  }, html)
  // 'sheet' and 'tree' name whose steps the keys would take back, and null means neither. An input
  // counts as the sheet only while it is empty.
  assert.deepEqual(await Promise.all([
    '<i></i>', '<div class="side"><div class="tnode"><i></i></div></div>', '<div class="side"><i></i></div>', '<div class="toolbar"><i></i></div>', '<input>', '<input value="x">',
  ].map(place)), ['sheet', 'tree', null, null, 'sheet', null])
  // With the focus on nothing in particular, the keys still go to the sheet.
  await desk.run(() => (document.activeElement as HTMLElement).blur())
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), ['One'])
})

test('each chapter keeps its own steps, side by side and one after the other', async () => {
  const blocks = (t: string) => [{ runs: [{ t }] }]
  await desk.run(async docs => { await (window as any).show(...docs) }, ['One', 'Two', 'Three'].map(t => ({ blocks: blocks(t) })))
  const ids = await desk.run(() => (window as any).tree.chapterTree.map(({ id }: any) => id) as string[])
  const texts = () => desk.run(() => (window as any).desk.halves.map((half: any) => [...half.paper.querySelectorAll('p[data-block]')].map(line => line.textContent).join('¶')))
  await desk.keys('End «x»')
  // Waits until the second chapter is shown, since the click that follows needs its paragraph on
  // the page.
  await desk.run(async id => { const page = window as any; page.halves.openHalf(id, 'right'); await page.chapters.showing }, ids[1])
  const press = async (at: number) => {
    const [x, y] = await desk.run(at => {
      // A hundred pixels in from the left edge lies behind these short words, so letters typed
      // after the click are added at the end.
      const { left, top, height } = (window as any).desk.halves[at].paper.querySelector('p[data-block]').getBoundingClientRect()
      return [left + 100, top + height / 2]
    }, at)
    await desk.click(x, y)
  }
  await press(1)
  await desk.keys('«y»')
  assert.deepEqual(await texts(), ['Onex', 'Twoy'])
  await press(0)
  // The two undos take the z and then the x typed before the right half was opened. The y, typed
  // between them in the other chapter, must stay.
  await desk.keys('«z» Ctrl+z Ctrl+z')
  assert.deepEqual(await texts(), ['One', 'Twoy'])
  assert.equal(await desk.run(() => document.querySelectorAll('.caret:not([hidden])').length), 1)
  await press(1)
  await desk.keys('Ctrl+z')
  assert.deepEqual(await texts(), ['One', 'Two'])
  // Another chapter in its place, and back.
  await press(0)
  await desk.keys('«x»')
  // Puts the third chapter in the left half and then the first one back. The x must still be there
  // to undo, so the steps have to outlast the chapter's leaving the desk.
  for (const id of [ids[2], ids[0]]) await desk.run(id => (window as any).click(id), id)
  await press(0)
  await desk.keys('Ctrl+z')
  assert.deepEqual(await texts(), ['One', 'Two'])
})

test('steps hold each footnote once, and one that was written in as it stood in each', async () => {
  await desk.run(async () => {
    const ids = Array.from({ length: 9 }, () => crypto.randomUUID())
    await (window as any).show({ blocks: [{ runs: [{ t: 'One ' }, ...ids.map(o => ({ t: '\uFFFC', o }))] }], footnotes: ids.map(id => ({ id, runs: [{ t: 'here' }] })) })
  })
  await desk.keys('«a b »')
  await desk.run(() => {
    const { writing, desk } = window as any
    // Changes the text of the fifth footnote inside oneStep, so that the writing becomes a step of
    // its own between the typed words.
    writing.oneStep(() => { desk.view.openDoc.footnotes[4].runs[0].t = 'there' })
  })
  await desk.keys('«c d »')
  const seen = () => desk.run(() => {
    const { writing, desk } = window as any
    // Undone and redone steps are counted together, so the total stays 5 wherever the author
    // stands among them. The Set tells footnotes apart by identity, not by content: eight
    // unchanged ones and two states of the fifth make 10. A step that copied its footnotes would
    // raise that number.
    const steps = [...writing.textUndone(), ...writing.textRedone()]
    return [steps.length, new Set(steps.flatMap((step: any) => step.rest.footnotes)).size, desk.view.openDoc.footnotes[4].runs[0].t]
  })
  assert.deepEqual(await seen(), [5, 10, 'there'])
  await desk.keys('3*Ctrl+z')
  assert.deepEqual(await seen(), [5, 10, 'here'])
  await desk.keys('3*Ctrl+y')
  assert.deepEqual(await seen(), [5, 10, 'there'])
})

test('what changes a whole book at once has the author wait for the sheets before their eyes alone, and they go on reading there', async () => {
  // The paragraphs run from one to five sentences, so the ends of the sheets do not fall at
  // regular places.
  await desk.show(...Array.from({ length: 400 }, (_, at) => `${at} The old man walked slowly over the bridge and looked for long into the dark water. `.repeat(1 + at % 5)))
  const settled = () => desk.run(async () => {
    const { desk, sheets, disagreement } = window as any
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
    return [disagreement(), desk.view.pages.map(({ to }: { to: unknown }) => String(to)).join(' ')]
  })
  /** The paragraphs that begin in sight. */
  const read = () => desk.run(() => {
    const box = (window as any).desk.half.desk.getBoundingClientRect()
    const inSight = ({ top, height }: DOMRect) => height > 0 && top >= box.top && top < box.bottom
    return [...document.querySelectorAll<HTMLElement>('p[data-at="0"]')].filter(line => inSight(line.getBoundingClientRect())).map(line => Number(line.dataset.block))
  })
  const filled = (act: string) => desk.run(act => {
    const { desk, writing, footTurns, working, chapters } = window as any
    const paste = (text: string) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData('text/plain', text)
      desk.view.stack.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    }
    // The count is read before and after the act within one call. The difference is what was
    // filled before the act returned, which is what the author waits for; sheets filled later are
    // left out.
    const { sheets } = footTurns
    if (act === 'paste') paste('It snowed all night long, and nobody went out.\n'.repeat(2500))
    if (act === 'type over') paste('x')
    if (act === 'undo') writing.undoText()
    if (act === 'redo') writing.redoText()
    if (act === 'larger letters') {
      working.state.book.typeset = { bookSize: 14 }
      chapters.repaginate()
    }
    return footTurns.sheets - sheets
  }, act)
  await settled()
  await desk.at(5, 0)
  // Each undo prepares the next act by bringing back the chapter of 400 paragraphs, so the larger
  // letters are tried on the full text.
  for (const act of ['paste', 'undo', 'redo', 'undo', 'type over', 'undo', 'larger letters']) {
    if (act === 'type over') await desk.run(() => { (window as any).writing.setRange([20, 3], [380, 3]) })
    if (act === 'larger letters') await desk.run(async () => {
      const { desk: surface } = (window as any).desk.half
      // Goes to the middle, so that many sheets lie above the ones in sight and a change in their
      // number could carry the reader away.
      surface.scrollTop = surface.scrollHeight / 2
      dispatchEvent(new PointerEvent('pointerdown'))
      await new Promise(done => setTimeout(done, 200))
    })
    const [before] = await read()
    const count = await filled(act)
    assert.ok(count < 12, `${act}: ${count} sheets`)
    const now = await read()
    const [wrong, ends] = await settled()
    assert.equal(wrong, '', act)
    if (act !== 'larger letters') continue
    const then = await read()
    // The paragraph that was first in sight must be there right after the change, and again when
    // the sheets above and below it have been measured.
    assert.ok(now.includes(before) && then.includes(before), `${before} became ${now} and ${then}`)
    await desk.run(() => {
      const { desk, sheets } = window as any
      // Measures the whole chapter once more from nothing. The sheets must end at the same places
      // as they did when they were filled bit by bit around the reader.
      sheets.forgetPages(desk.view.shownDocId)
      sheets.paginate(desk.view.openDoc)
    })
    assert.deepEqual(await settled(), ['', ends])
  }
})
