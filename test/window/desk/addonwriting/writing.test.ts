/*
 * Works a desk with keys, mouse and composed characters while an add-on writes into the same
 * chapter, and checks that text, caret, undo steps and drawing still agree. The tests share one
 * desk, and each begins by showing a chapter of its own. Functions given to `desk.run` work inside
 * the window, so they find their tools on `window` and get values from here as arguments. The two
 * tests by chance rest on the fixture's `call` and `scribble`; most others put text in through
 * `write`, which answers true or the reason for a refusal.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../../kit/hands'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk('addonwriting') })
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

// In a chapter of more than forty sheets, those far from the desk stand empty.
for (const [length, paragraphs, share] of [['short', 12, 1], ['long', 900, 4]] as const) test(`whatever an add-on writes while the author types in a ${length} chapter, no letter of theirs is lost or moved`, { timeout: 600_000 }, async () => {
  // Taken from the clock unless `SEED` is set. The messages name it, so a failing run can be
  // started again with the same choices.
  const seed = Number(process.env.SEED) || Date.now() % 100_000
  // The long chapter gets a quarter of the rounds, 15 instead of 60.
  const rounds = (Number(process.env.ROUNDS) || 60) / share
  // Has to come before the first `call`, or each roll in the window would be 0.
  await desk.run(seed => (window as any).seed(seed), seed)
  const foot = (id: string) => ({ t: '\uFFFC', o: id })
  // The chapter holds what an add-on has to respect: footnotes, a scene rule, a table with an
  // empty cell, a list entry and an empty paragraph.
  await desk.run((blocks, footnotes) => (window as any).show({ blocks, footnotes }), [
    { runs: [{ t: SENTENCE }, foot('a'), { t: SENTENCE.repeat(3) }] }, { runs: [{ t: 'snow' }] }, { runs: [{ t: '' }], rule: true },
    { runs: [{ t: 'one\u001Ftwo\u001F\u001Ffour' }], form: 'table', cols: 2 }, { runs: [{ t: 'lake' }], form: 'ul' }, { runs: [{ t: '' }] },
    ...Array.from({ length: paragraphs }, (_, at) => ({ runs: [{ t: `${at} ${SENTENCE.repeat(at % 4)}` }, ...at === 7 ? [foot('b')] : [], { t: SENTENCE, i: true }] })),
  ] as any, [{ id: 'a', runs: [{ t: 'A word' }] }, { id: 'b', runs: [{ t: 'Another' }] }])
  const log: string[] = []
  const keys = ['ArrowDown', 'ArrowUp', 'End', 'Home', 'Enter', 'Backspace', '3*Shift+ArrowLeft', '4*Shift+ArrowRight', 'Shift+ArrowDown', 'Ctrl+z', '2*Ctrl+z', 'Ctrl+y', 'PageDown', 'PageUp', '5*ArrowRight']
  for (let round = 0; round < rounds; round++) {
    // There are 15 keys and the remainder is taken by 20, so five values find no key and stand for
    // letters. Since 7 and 20 share no factor, 20 rounds in a row meet each value once: with seed
    // 0, round 1 takes index 7 and round 5 index 15, which is letters.
    const key = keys[(round * 7 + seed) % (keys.length + 5)]
    if (key) await desk.keys(key)
    log.push(key ?? 'letters')
    // A letter lands where the caret stands, also right after the add-on wrote.
    for (const letter of key ? 'a' : 'abc') {
      const wrong = await desk.run(() => (window as any).call())
      assert.equal(wrong, '', `seed ${seed}, round ${round}, after ${log.slice(-6).join(', ')}`)
      // Works out the text before the letter is typed. Where a passage is selected or the caret is
      // on a rule, a letter is no plain insertion, so null is answered and nothing is typed.
      const due = await desk.run(letter => {
        const { writing, whole, flat, desk } = window as any
        const range = writing.selectionRange()
        const [from, to] = range ?? []
        if (!range || from.join() !== to.join() || desk.view.openDoc.blocks[from[0]].rule) return null
        return whole().slice(0, flat(from)) + letter + whole().slice(flat(from))
      }, letter)
      if (due !== null) {
        await desk.type(letter)
        assert.equal(await desk.run(() => (window as any).whole()), due, `seed ${seed}, round ${round}, a letter after ${log.slice(-6).join(', ')}`)
      }
      // Checked after each letter and not at the end, so that a drawing gone wrong is reported
      // next to the keys that led to it.
      const drawn = await desk.run(() => { const { desk, disagreement } = window as any; return disagreement(desk.view.known) })
      assert.equal(drawn, '', `seed ${seed}, round ${round}, drawn after ${log.slice(-6).join(', ')}`)
    }
  }
  const tally = await desk.run(() => (window as any).tally)
  // Shows that chance led to writes as well as to refusals for old spots and foreign matter;
  // otherwise the rounds would prove little.
  for (const word of ['written', 'seen', 'foreign']) assert.ok(tally[word], `${word}: ${JSON.stringify(tally)}`)
  assert.deepEqual(desk.said, [])
  if (process.env.ROUNDS) console.log(seed, tally)
})

test('an add-on that never rests parts no word wrongly while the author types without a pause', { timeout: 300_000 }, async () => {
  // The paragraphs are told apart by letters and not by numbers, because digits are stripped
  // before the comparison below.
  await desk.show(...Array.from({ length: 400 }, (_, at) => `(${'abcdefghij'[at % 10]}) ${SENTENCE.repeat(3)}`))
  await desk.at(200, 40)
  await desk.run(() => {
    const { seed, scribble } = window as any
    seed(7)
    scribble()
  })
  const words = 'Nobody knew why the ferry had left so early that winter'.split(' ')
  let typed = ''
  // The loop ends by the number of calls that were written, not by words typed, so the two are
  // sure to have worked side by side.
  for (let at = 0; await desk.run(() => (window as any).written()) < (Number(process.env.ROUNDS) || 40); at++) {
    const word = words[at % words.length]
    await desk.type(`${word} `)
    // Keeps account of what is typed in turns of four: a word, a word, a word with a new
    // paragraph, a word with an accent. The first four give `Nobody knew why `, a line feed and
    // `the é`.
    typed += `${word} ${['', '', '\n', 'é'][at % 4]}`
    if (at % 4 === 2) await desk.press('Enter', '\r')
    if (at % 4 === 3) {
      // The accent is first left open and then completed by the next order, so the add-on may call
      // while a character is half built.
      await desk.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
      await desk.order('Input.insertText', { text: 'é' })
    }
  }
  // Waits for the add-on's last call, which could otherwise still change the chapter during the
  // comparison.
  await desk.run(() => (window as any).rest())
  const alone = Array.from({ length: 400 }, (_, at) => `(${'abcdefghij'[at % 10]}) ${SENTENCE.repeat(3)}`)
  alone[200] = alone[200].slice(0, 40) + typed + alone[200].slice(40)
  // The add-on put in digits and formulas alone. With those taken out, the author's words have to
  // stand in one piece at 40 in paragraph 200, and the other paragraphs have to be as they were.
  assert.equal((await desk.run(() => (window as any).whole())).replace(/[0-9\uFFFC]/g, ''), alone.join('\n'))
  assert.equal(await desk.run(() => { const { desk, disagreement } = window as any; return disagreement(desk.view.known) }), '')
})

test('a call that breaks off halfway leaves nothing behind, and what could be redone still can', async () => {
  await desk.show('It snowed.', 'Then it rained.')
  await desk.at(0, 2)
  await desk.type('xy')
  // Leaves nothing to undo and one step to redo, the state that the broken call has to preserve.
  await desk.keys('Ctrl+z')
  const broke = await desk.run(async () => {
    const { rooms, working, desk, writing } = window as any
    const { bibliographyOff } = rooms.footnotes
    rooms.footnotes.bibliographyOff = () => {
      // Puts the real method back before it throws, so the fault strikes once and the later steps
      // of the test run as usual.
      rooms.footnotes.bibliographyOff = bibliographyOff
      throw new Error('no sheet')
    }
    const spot = (at: number, seen: string) => ({ chapter: desk.view.shownDocId, from: [at, 0], to: [at, 0], seen })
    const changes = [{ act: 'insert', text: 'a\nb', spot: spot(0, 'It snowed.') }, { act: 'insert', text: 'c', spot: spot(1, 'Then it rained.') }]
    // The counts are read in the `catch`, right after the failure and before anything else can
    // change them.
    return working.rooms.desk.writeChanges(changes, 'maps.tex', Date.now() + 3000).catch((fault: Error) => [fault.message, writing.textUndone().length, writing.textRedone().length])
  })
  // No step to undo has been added, and the author's `xy` can still be redone, as `Ctrl+y` shows
  // below.
  assert.deepEqual(broke, ['no sheet', 0, 1])
  assert.deepEqual([await desk.lines(), await desk.caret()], [['It snowed.', 'Then it rained.'], [0, 2]])
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
  await desk.keys('Ctrl+y')
  assert.deepEqual(await desk.lines(), ['Itxy snowed.', 'Then it rained.'])
})

/** An add-on puts text in at a place. */
const write = (block: number, at: number, text: string, within = 3000) => desk.run(async (block, at, text, within) => {
  const { working, desk } = window as any
  // Read at the moment of the call, so the spot is up to date when it is handed over, whatever
  // earlier steps did to the paragraph.
  const seen = desk.view.openDoc.blocks[block].runs.map((run: any) => run.t).join('')
  // `within` says how many milliseconds the call may wait. The tests give 60 where they expect it
  // to run out, which is answered as `late`.
  const { written, why } = await working.rooms.desk.writeChanges([{ act: 'insert', text, spot: { chapter: desk.view.shownDocId, from: [block, at], to: [block, at], seen } }], 'maps.tex', Date.now() + within)
  return written || why
}, block, at, text, within)

test('a passage that ends on the scene rule below it takes in nothing that is put at the end of its text', async () => {
  await desk.show('It snowed.', { runs: [{ t: '' }], rule: true }, 'Later.')
  await desk.at(0, 8)
  // The text ends at 10, so from 8 two steps reach its end and the third goes on to the rule.
  await desk.keys('3*Shift+ArrowRight')
  assert.equal(await write(0, 10, '++'), true)
  // The passage now ends at 10, in front of the `++`. Had its end moved along, the author's next
  // key would have replaced words they never selected.
  assert.deepEqual([await desk.lines().then(([first]) => first), await desk.run(() => (window as any).writing.selectionRange())], ['It snowed.++', [[0, 8], [0, 10]]])
})

test('what the author has in hand stays there: a character half built, a footnote, a passage held backwards', async () => {
  await desk.run(() => (window as any).show({ blocks: [{ runs: [{ t: 'It snowed' }, { t: '\uFFFC', o: 'a' }, { t: ' long.' }] }, { runs: [{ t: 'Then it rained.' }] }], footnotes: [{ id: 'a', runs: [{ t: 'Word' }] }] }))
  // The edit waits until the accent is there.
  await desk.at(0, 2)
  await desk.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
  // The accent is still open, so the change has to wait, and 60 ms pass without its end.
  assert.equal(await write(0, 0, '1', 60), 'late')
  // Not awaited: this call can finish only after the next order has completed the accent.
  const waits = write(1, 0, '2')
  await desk.order('Input.insertText', { text: 'é' })
  assert.equal(await waits, true)
  // The refused `1` is nowhere, not even later, while `2` came in once the character was complete.
  assert.deepEqual(await desk.lines(), ['Ité snowed\uFFFC long.', '2Then it rained.'])

  await desk.run(() => (window as any).rooms.footnotes.footJump('a'))
  await desk.type('s')
  // Puts a paragraph above the one with the footnote while the caret is in the note. The `!` typed
  // next has to land behind `Words` and not in the chapter.
  assert.equal(await write(0, 0, 'New\n'), true)
  await desk.type('!')
  assert.deepEqual([await desk.run(() => (window as any).desk.view.openDoc.footnotes[0].runs), (await desk.lines())[1]], [[{ t: 'Words!' }], 'Ité snowed\uFFFC long.'])

  await desk.at(2, 5)
  // Selects `hen` from its end to its beginning, so the moving end is on the left, at 2.
  await desk.keys('3*Shift+ArrowLeft')
  assert.equal(await write(2, 5, '++'), true)
  assert.equal(await write(2, 2, '--'), true)
  await desk.keys('Shift+ArrowLeft')
  await desk.type('x')
  // After both writes the line begins `2T--hen++`, with `hen` still held. One more step to the
  // left takes in a `-`, and `x` replaces `-hen`. Had the passage been turned round, the key would
  // have shortened it at the right instead.
  assert.equal((await desk.lines())[2], '2T-x++ it rained.')
})

test('what the author carries with the mouse, and what waits for an answer, comes where they meant it to', async () => {
  const mouse = (type: string, [x, y]: number[], buttons = 1) => desk.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons, clickCount: 1 })
  // Answers a point in the window: `x` in pixels from the paragraph's left edge, `height` as a
  // share of its height, so 0.9 is close to the bottom.
  const under = (block: number, x: number, y: number) => desk.run((block, x, y) => {
    const { left, top, height } = document.querySelector(`p[data-block="${block}"]`)!.getBoundingClientRect()
    return [left + x, top + height * y]
  }, block, x, y)
  await desk.show('One', { rule: true }, 'Two and three', 'Four')
  await mouse('mousePressed', await desk.run(() => { const { left, top, width, height } = document.querySelector('p.rule')!.getBoundingClientRect(); return [left + width / 2, top + height / 2] }))
  // The button stays down during both moves, and the rule is let go only at `mouseReleased`. Until
  // then a change by the add-on would shift the paragraphs under the mouse.
  await mouse('mouseMoved', await under(2, 80, 0.5))
  const to = await under(2, 80, 0.9)
  await mouse('mouseMoved', to)
  const waits = write(0, 0, 'New\n')
  // A second call with a short limit shows that the desk is really holding changes back; the first
  // one is still waiting.
  assert.equal(await write(0, 0, 'Newer\n', 60), 'late')
  await mouse('mouseReleased', to, 0)
  assert.equal(await waits, true)
  // The rule landed below `Two and three`, where it was dropped, though a paragraph came in at the
  // top. `Newer` ran out of time and is absent.
  assert.deepEqual(await desk.lines(), ['New', 'One', 'Two and three', '*** ', 'Four'])

  // A colour is for the words that were held when the colours opened.
  await desk.at(2, 0)
  await desk.keys('3*Shift+ArrowRight')
  await desk.run(() => document.querySelector<HTMLElement>('.toolbox [data-tool=ink]')!.click())
  // Waits while the colours are open and goes through after `Escape`.
  const held = write(1, 0, 'Nobody and n')
  assert.equal(await write(0, 0, 'Newer\n', 60), 'late')
  await desk.run(() => document.querySelector<HTMLElement>('.picker .swatch:not([aria-checked=true])')!.click())
  await desk.keys('Escape')
  assert.equal(await held, true)
  // `Two` alone bears the colour, so the choice still applied to the words selected before the
  // wait.
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks[2].runs.map((run: any) => [run.t, 'c' in run])), [['Two', true], [' and three', false]])

  // Each place becomes a function that tells where it stands in a later chapter.
  await desk.run(() => { const { writing } = window as any; Object.assign(window, { waiting: [[2, 4], [2, 13]].map(writing.following) }) })
  assert.equal(await write(2, 0, 'Zero\nor '), true)
  // `Zero` takes paragraph 2 for itself and `or ` goes before the old text, so the paragraph is 3
  // and the offsets grow by 3: 4 becomes 7, and 13, the end of the text, becomes 16.
  assert.deepEqual(await desk.run(() => { const { waiting, desk } = window as any; return waiting.map((placeIn: any) => placeIn(desk.view.openDoc)) }), [[3, 7], [3, 16]])
})

test('who takes back what an add-on wrote keeps the note that was being written meanwhile', async () => {
  await desk.show('One', 'Two')
  await desk.run(() => (window as any).rooms.cards.newNoteAside())
  await desk.type('Sn')
  // Comes in the middle of the word `Snow`, so the note is begun before the add-on's step and
  // finished after it.
  assert.equal(await write(0, 0, 'Zero\n'), true)
  await desk.type('ow')
  await desk.keys('Enter')
  const now = () => desk.run(() => { const { desk, lines } = window as any; return [...desk.view.openDoc.notes.map((note: any) => note.text), ...lines()] })
  // The last step in the text is the add-on's paragraph. Undoing it must not bring back the notes
  // as they were at that time, or `ow` would be gone.
  await desk.run(() => (window as any).writing.undoText())
  assert.deepEqual(await now(), ['Snow', 'One', 'Two'])
  await desk.run(() => (window as any).writing.redoText())
  assert.deepEqual(await now(), ['Snow', 'Zero', 'One', 'Two'])
})

test('what the author has taken back comes again after an add-on wrote elsewhere', async () => {
  await desk.show(...Array.from({ length: 40 }, (_, at) => `${'abcdefghij'[at % 10]} ${SENTENCE.repeat(at % 3)}`))
  const wrong = await desk.run(async () => {
    const { writing, working, desk, insert, whole } = window as any
    const roll = (below: number) => Math.floor(Math.random() * below)
    // Takes out what the add-on may write, `7` with or without a line feed and anchors, so that
    // the author's own text is left to compare.
    const said = () => whole().replace(/7\n?|\uFFFC/g, '')
    let [kept, lost] = [0, 0]
    for (let round = 0; round < 60; round++) {
      // Letters, a paragraph more, a paragraph less.
      for (const text of ['xy', 'z\nz', '']) {
        const { blocks } = desk.view.openDoc
        // Stays clear of the end, so that a next paragraph exists for the case that joins two.
        const at = roll(blocks.length - 2)
        // `oneStep` makes each of the three edits a step of its own. The empty text stands for
        // joining: what lies between 1 in this paragraph and the start of the next is removed.
        writing.oneStep(() => text ? writing.applyEdit([at, 1], [at, 1], (place: any) => insert(desk.view.openDoc, place, text)) : writing.applyEdit([at, 1], [at + 1, 0], (place: any) => place))
      }
      const due = [said()]
      for (const _ of '123') {
        writing.undoText()
        // Each older state goes to the front, so `due[0]` is the text after three undos and
        // `due[2]` the one after two redos.
        due.unshift(said())
      }
      const changes = Array.from({ length: 1 + roll(2) }, () => {
        const at = roll(desk.view.openDoc.blocks.length)
        const spot = { chapter: desk.view.shownDocId, from: [at, 0], to: [at, 0], seen: desk.view.openDoc.blocks[at].runs.map((run: any) => run.t).join('') }
        return roll(3) ? { act: 'insert', text: ['7', '7\n'][roll(2)], spot } : { act: 'element', kind: 'formula', data: { tex: 'x' }, spot }
      })
      const { written } = await working.rooms.desk.writeChanges(changes, 'maps.tex', Date.now() + 3000)
      // Not every step has to survive the add-on's write. What is left, 0 to 3, is how far the
      // loop below may redo.
      const again = writing.textRedone().length
      kept += again
      lost += 3 - again
      const after = JSON.stringify(desk.view.openDoc.blocks)
      for (let step = 0; step <= again; step++) {
        // Step 0 is checked before any redo: the write itself must not have touched the author's
        // words.
        if (!written || said() !== due[step]) return `round ${round}, step ${step}: ${JSON.stringify(changes)}`
        const { elements = [], blocks } = desk.view.openDoc
        const ids = new Set(elements.map(({ id }: any) => id))
        // Looks for an anchor in the text that has no entry in `elements`, which could happen if a
        // redo brought back an older list of them.
        if (blocks.some(({ runs }: any) => runs.some((run: any) => run['maps.tex/formula'] && !ids.has(run['maps.tex/formula'])))) return `round ${round}: an element has gone`
        if (step < again) writing.redoText()
      }
      for (let step = 0; step < again; step++) writing.undoText()
      // Going back over the same steps has to give exactly the chapter that stood after the
      // add-on's write, its own additions included.
      if (JSON.stringify(desk.view.openDoc.blocks) !== after) return `round ${round}: it does not go back`
    }
    // More steps have to come again than are dropped, and some have to be dropped, so that both
    // outcomes are known to have occurred.
    return kept > lost && lost > 0 ? '' : `${kept} came again and ${lost} did not`
  })
  assert.equal(wrong, '')
  assert.equal(await desk.run(() => { const { desk, disagreement } = window as any; return disagreement(desk.view.known) }), '')
})

test('the author reaches their own words with the undo keys, though an add-on answers every change', async () => {
  await desk.show('Words: 0', 'One')
  await desk.at(1, 3)
  await desk.run(() => {
    const { working, desk } = window as any
    let said = 0
    const answering = async () => {
      const seen = desk.view.openDoc.blocks.map(({ runs }: any) => runs.map((run: any) => run.t).join(''))
      const text = `Words: ${seen[1].length}`
      // Writes only when the count is out of date. Without this the add-on would answer its own
      // change and never come to rest.
      if (seen[0] !== text) said += Number((await working.rooms.desk.writeChanges([{ act: 'insert', text, spot: { chapter: desk.view.shownDocId, from: [0, 0], to: [0, seen[0].length], seen: seen[0] } }], 'maps.tex', Date.now() + 3000)).written)
      if (!(window as any).enough) setTimeout(answering, 5)
    }
    void answering()
  })
  // Waits inside the window until the first line reads as given, and sets no limit of its own.
  const words = (said: string) => desk.run(async said => { while ((window as any).lines()[0] !== said) await new Promise(done => setTimeout(done, 10)) }, said)
  await words('Words: 3')
  await desk.type(' two')
  await words('Words: 7')
  // More presses than the author has steps, because the add-on goes on answering in between and
  // its changes must not use up the way back.
  await desk.keys('12*Ctrl+z')
  assert.equal((await desk.lines())[1], 'One')
  await desk.keys('12*Ctrl+y')
  assert.equal((await desk.lines())[1], 'One two')
  await words('Words: 7')
  await desk.run(async () => {
    for (let step = 0; step < 12; step++) {
      document.querySelector<HTMLElement>('[data-tool=undo]')!.click()
      // The pause is longer than the add-on's 5 ms, so it has time to answer between two clicks.
      await new Promise(done => setTimeout(done, 20))
    }
  })
  assert.equal((await desk.lines())[1], 'One')
  // Ends the add-on's loop, which would otherwise go on writing into the chapters of the tests
  // that follow.
  await desk.run(() => { Object.assign(window, { enough: true }) })
})

test('a book that an add-on puts behind the author holds nobody up, and goes and comes again whole', async () => {
  await desk.show(...Array.from({ length: 12 }, () => SENTENCE))
  const seen = await desk.run(async () => {
    const { writing, working, desk, whole } = window as any
    writing.setCursor([0, 3])
    const before = whole()
    const { blocks } = desk.view.openDoc
    const seen = blocks.at(-1).runs.map((run: any) => run.t).join('')
    const end = [blocks.length - 1, seen.length]
    // Begins with a line feed, so the last paragraph stays as it is and 3000 new ones follow.
    const book = '\nIt snowed.'.repeat(3000)
    // Read at once after each step, without a pause: the text, whether fewer than 9 sheets are
    // known so far, and the caret. A small number shows that nobody waited for the whole book to
    // be laid out.
    const said = () => [whole() === before ? 'as it was' : whole() === before + book ? 'all of it' : whole().length, desk.view.known < 9, writing.cursorPlace()]
    const { written } = await working.rooms.desk.writeChanges([{ act: 'insert', text: book, spot: { chapter: desk.view.shownDocId, from: end, to: end, seen } }], 'maps.tex', Date.now() + 3000)
    const steps = [written, said()]
    writing.undoText()
    steps.push(said())
    writing.redoText()
    return [...steps, said()]
  })
  const caret = [0, 3]
  assert.deepEqual(seen, [true, ['all of it', true, caret], ['as it was', true, caret], ['all of it', true, caret]])
  // The remaining sheets are worked out afterwards, and the drawing can be compared to the end
  // once `known` has reached the number of pages.
  await until('its last sheet', () => desk.run(() => { const { desk } = window as any; return desk.view.known > 50 && desk.view.known === desk.view.pages.length }))
  assert.equal(await desk.run(() => { const { desk, disagreement } = window as any; return disagreement(desk.view.known) }), '')
})

test('a book that an add-on puts in front of the author waits until they pause', async () => {
  await desk.show('It snowed.', 'Then it rained.')
  await desk.at(1, 4)
  await desk.type('x')
  // Left waiting while the letters below are typed. Each of them has to find the chapter still at
  // two paragraphs.
  const waits = write(0, 0, 'It thawed.\n'.repeat(1000))
  for (const letter of 'yz'.repeat(6)) {
    await desk.type(letter)
    assert.equal((await desk.lines()).length, 2)
  }
  assert.equal(await waits, true)
  // The thousand line feeds make 1002 paragraphs and move the caret's from 1 to 1001. Its offset
  // is 4, plus the `x`, plus the twelve letters: 17.
  assert.deepEqual([(await desk.lines()).length, await desk.caret()], [1002, [1001, 17]])
})

test('an accent that is built right behind an element of an add-on stands there, and so does what is typed next', async () => {
  const formula = { t: '\uFFFC', 'maps.tex/formula': 'f' }
  // The element stands between words, at the head and at the end, so that it has text on both
  // sides, only after it, or only before it.
  for (const runs of [[{ t: 'ab' }, formula, { t: 'cd' }], [formula, { t: 'cd' }], [{ t: 'ab' }, formula]]) {
    await desk.run((blocks, elements) => (window as any).show({ blocks, elements }), [{ runs }] as any, [{ id: 'f', kind: 'maps.tex/formula', data: { tex: 'x', size: 1 }, alt: 'x' }])
    // The place right behind the element: 3 after `ab`, where it is the second run, and 1 where it
    // is the first.
    const at = runs.indexOf(formula as any) * 2 + 1
    await desk.at(0, at)
    await desk.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
    await desk.order('Input.insertText', { text: 'é' })
    await desk.type('x')
    const before = runs.map(({ t }) => t).join('')
    // Both characters have to stand behind the element in the order typed, with the caret two
    // further on.
    assert.deepEqual([await desk.run(() => (window as any).whole()), await desk.caret()], [`${before.slice(0, at)}éx${before.slice(at)}`, [0, at + 2]])
    assert.equal(await desk.run(() => (window as any).disagreement()), '')
  }
})
