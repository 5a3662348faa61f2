/*
 * Checks the marks for spelling and grammar: which words they lie under, when they go and come
 * back, and what their menu writes. A test shows its text, has it looked over, and reads the marks
 * through underMarks, which runs in the page, or goes through the menu and reads the document
 * afterwards. One page serves them all, with answers in place of the dictionaries and the grammar
 * and told as the list of what was asked. Whatever a test changes on the window outlasts it, so an
 * answer that later tests need is put back.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { ANCHOR, CELL, SOFT } from '../../../../src/common/editor'
import { openThings, type Things } from '../blocks/page'
import { underMarks } from './under'

// Words that end in q are wrong; where a paragraph says "zzz yyy" the grammar finds fault with both.
let desk: Things
before(async () => {
  desk = await openThings()
  await desk.run(() => {
    const { answers, hear } = window as any
    // The word englishq passes only where en-US is the first language asked, which shows that a
    // run's own language reaches the dictionary. The blank and the footnote's sign among the
    // replacements are there to be left out of the menu.
    Object.assign(answers, {
      'spelling.wrong': (_dir: string, langs: string[], words: string[]) => words.filter(word => word.endsWith('q') && !(langs[0] === 'en-US' && word === 'englishq')),
      'spelling.suggest': (_dir: string, _langs: string[], word: string) => ['right', ...Array.from({ length: 9 }, (_, at) => word + at)],
      'grammar.state': () => ({ has: true }),
      'grammar.waved': () => (window as any).waved ?? [],
      'grammar.check': (_lang: string, text: string) => [...text.matchAll(/zzz.yyy/g)].map(({ index }) => ({ at: index, length: 7, message: 'Swap them', replacements: ['yyy zzz', ' ', '\uFFFC'], rule: 'SWAP' })),
    })
    // Told last, so that whatever the page asks on hearing it meets the answers above.
    hear('grammar.onLoaded', true)
  })
})
after(() => desk.close())

const FILL = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/**
 * Has the shown text checked anew, waits for the first wave and then 300 ms more for the remaining
 * marks. Without a misspelt word the wait would not end, which is why texts that are about grammar
 * carry a word such as "oneq" as well.
 */
const looked = async () => {
  await desk.run(async () => {
    const paged = window as any
    paged.rooms.checks.checksSwitched()
    while (!document.querySelector('.waves path')) await new Promise(done => setTimeout(done, 20))
    await new Promise(done => setTimeout(done, 300))
  })
}

test('marks lie under their words at every zoom, in tables, over parted words and over a page break', async () => {
  // Sixty rounds of one sentence, enough for several line ends to fall within the long word. The
  // letter before its q runs from a to j.
  const long = Array.from({ length: 60 }, (_, at) => `${FILL}Unabhängigkeitserklärungsunterzeichner${'abcdefghij'[at % 10]}q zzz yyy. `).join('')
  // Here "zzz" and "yyy" also stand in two neighbouring cells, where they must not be taken for a
  // pair; the last cell has a true one.
  await desk.show(
    { runs: [{ t: ['oneq', 'zzz', 'yyy', 'twoq zzz yyy'].join(CELL) }], form: 'table', cols: 2 },
    { runs: [{ t: `A softq${SOFT}breakq and a ha` }, { t: 'lfboldq', b: true }, { t: ' word, see www.fourq.org or ' }, { t: 'a titleq', j: 'x' }, { t: ', ' }, { t: 'englishq', l: 'en-US' }] },
    long,
  )
  for (const zoom of [60, 100, 170]) {
    await desk.run(zoom => { (window as any).sheets.zoomSheet(zoom) }, zoom)
    await looked()
    const [waves, hints] = [await desk.run(underMarks, 'waves'), await desk.run(underMarks, 'hints')]
    // "softq" and "breakq" are two words, as a soft line break parts them, while "halfboldq" is
    // one over two runs. The address, the run with j and the English word in an en-US run get no
    // wave.
    assert.deepEqual(waves.slice(0, 5), ['oneq', 'twoq', 'softq', 'breakq', 'halfboldq'], `at ${zoom} %`)
    // A word parted at a line end comes back as several pieces. Joined and cut again after each q
    // they are whole words, since no other q occurs in the long text.
    const words = waves.slice(5).join('').split(/(?<=q)/)
    assert.equal(words.length, 60)
    for (const word of words) assert.match(word, /^Unabhängigkeitserklärungsunterzeichner[a-j]q$/)
    // Five words before the long text and sixty in it make 65, so more pieces than that prove that
    // some word was parted.
    assert.ok(waves.length > 65, 'no word was parted, and nothing was tried')
    // The blank of the join closes a pair that was broken between its two words, so that nothing
    // but whole pairs may be left.
    assert.equal(hints.join(' ').replaceAll('zzz yyy', '').trim(), '', `at ${zoom} %`)
    // Sixty pairs from the long text and one from the last cell.
    assert.equal(hints.join(' ').match(/zzz yyy/g)?.length, 61)
    // With LOOK set to a folder, a picture of each zoom is kept there for the eye; no assertion
    // reads it.
    if (process.env.LOOK) await desk.picture(`${process.env.LOOK}/zoom${zoom}.png`)
  }
})

test('what still shows a paragraph that has left the chapter holds up no other', async () => {
  await desk.show('Oneq says zzz yyy here.', 'There is nothing.')
  // Puts a copy of the last paragraph behind it under the number 7, though the chapter has only
  // paragraphs 0 and 1. The marks of paragraph 0 must still be drawn.
  await desk.run(() => {
    const last = [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].at(-1)!
    const left = last.cloneNode(true) as HTMLElement
    left.dataset.block = '7'
    last.after(left)
  })
  await looked()
  assert.deepEqual(await desk.run(underMarks, 'hints'), ['zzz yyy'])
})

test('the first word of what is said is read, what is left of a word is not', async () => {
  await desk.show({ runs: [{ t: '‘Oneq,’ he said, “‘twoq’.” I‘veq had ’neq in the 90ernq and a 5kmq walk.', l: 'en-US' }, { t: 'Das isq’ so, 90%igq, ein MPq3, Hansq’ Hut\u00ADmach\u00ADerq.' }] })
  await looked()
  // Left out are the words with a digit in them or joined to one by a sign, such as "90ernq",
  // "90%igq" and "MPq3", and the shortened "I‘veq", "’neq" and "isq’". A quotation mark before
  // "Oneq" and the apostrophe after "Hansq" do not keep these from being read.
  assert.deepEqual(await desk.run(underMarks, 'waves'), ['Oneq', 'twoq', 'Hansq', 'Hutmacherq'])
  // Soft hyphens are nothing to a dictionary.
  assert.ok(await desk.run(() => (window as any).told.some(([kind, , , words]: [string, string, string[], string[]]) => kind === 'spelling.wrong' && words.includes('Hutmacherq'))))
})

test('a word that begins with an opening letter over several lines is marked beside it', async () => {
  // Changes the book's typesetting and lays the pages out again. The book's state is shared with
  // the tests that follow, so the opening letter is switched off at the end.
  const typeset = (dropCap: boolean) => desk.run(dropCap => {
    const { working, chapters } = window as any
    Object.assign(working.state.book, { typeset: { dropCap } })
    chapters.repaginate()
  }, dropCap)
  await desk.show(`„Onceq upon a time. ${FILL.repeat(4)}`)
  await typeset(true)
  await looked()
  // The large O lies outside the mark, which covers only the rest of the word.
  assert.deepEqual(await desk.run(underMarks, 'waves'), ['nceq'])
  await typeset(false)
})

test('a correction changes its word alone, keeps what is bold, and is one step', async () => {
  await desk.show({ runs: [{ t: 'a ' }, { t: 'boldq', b: true }, { t: ' word' }] })
  await looked()
  const rows = await desk.menu('.stack .mark-b')
  // Ten words are suggested, "right" and "boldq0" to "boldq8"; the menu shows the first six, and
  // the row to learn the word comes right after them.
  assert.deepEqual(rows.slice(0, 7), ['right', ...Array.from({ length: 5 }, (_, at) => `boldq${at}`), ':learn'])
  await desk.pick('[data-row="right"]')
  assert.deepEqual((await desk.blocks())[0].runs, [{ t: 'a ' }, { t: 'right', b: true }, { t: ' word' }])
  // A single undo has to bring back the whole word.
  await desk.keys('Ctrl+Z')
  assert.deepEqual(await desk.lines(), ['a boldq word'])
})

test('a name that the chapter writes again and again is offered first for one like it', async () => {
  // "Selma" stands three times in the other paragraph and is close to "Selmq", so it goes before
  // "right", the dictionary's own first suggestion.
  await desk.show({ runs: [{ t: 'Selmq', b: true }] }, 'When Selma came, old Selma sat down. So Selma stayed with Otto.')
  await looked()
  assert.deepEqual((await desk.menu('.stack .mark-b')).slice(0, 2), ['Selma', 'right'])
})

test('a correction whose word has moved writes nothing', async () => {
  await desk.show('wrongq')
  await looked()
  await desk.menu('.stack p')
  // Rewrites the document behind the open menu, without any edit the page could hear of. The
  // correction has to find out by itself that "wrongq" is no longer where it was.
  await desk.run(() => { (window as any).desk.view.openDoc.blocks[0].runs[0].t = 'another sentence' })
  await desk.pick('[data-row="right"]')
  assert.deepEqual(await desk.lines(), ['another sentence'])
})

test('a correction is offered and written though the sheet was drawn anew before its menu came, and while it stood', async () => {
  await desk.run(() => {
    const { answers, chapters } = window as any
    answers.suggest = answers['spelling.suggest']
    // Draws the sheet anew before it answers, so the nodes that were clicked may be gone by the
    // time the menu gets its words.
    answers['spelling.suggest'] = () => { chapters.repaginate(); return ['right'] }
  })
  await desk.run(() => (window as any).show({ blocks: [{ runs: [{ t: 'a wrongq' }, { t: '\uFFFC', o: 'f' }] }], footnotes: [{ id: 'f', runs: [{ t: 'so falseq' }] }] }))
  // One round for a paragraph of the chapter and one for a footnote, as both are corrected through
  // the same menu.
  for (const [line, word] of [['.stack p[data-block]', 'wrongq'], ['.footline', 'falseq']]) {
    await looked()
    await desk.run(async (line, word) => {
      document.querySelector(line)!.scrollIntoView({ block: 'center' })
      // A roll that is told later would close the menu.
      await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
      // For a tree walker 1 means accept and 3 means skip, so this is the first text node that has
      // the word in it.
      const text = document.createTreeWalker(document.querySelector(line)!, NodeFilter.SHOW_TEXT, node => (node as Text).data.includes(word) ? 1 : 3).nextNode()!
      const range = document.createRange()
      range.selectNodeContents(text)
      const { right, top, height } = range.getBoundingClientRect()
      // The word ends its text, so five pixels left of the right edge is still within it.
      text.parentElement!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, clientX: right - 5, clientY: top + height / 2 }))
    }, line, word)
    await desk.run(async () => {
      // Waits for the menu for up to 400 rounds of 5 ms, then draws the sheet anew beneath it. The
      // choice that follows must still reach the right word.
      for (let tries = 0; tries < 400 && !document.querySelector('.floating'); tries++) await new Promise(done => setTimeout(done, 5))
      ;(window as any).chapters.repaginate()
    })
    await desk.pick('[data-row="right"]')
  }
  assert.deepEqual(await desk.run(() => { const { blocks, footnotes } = (window as any).desk.view.openDoc; return [blocks[0].runs[0].t, footnotes[0].runs[0].t] }), ['a right', 'so right'])
  // The tests below choose "right" too and need the plain answer.
  await desk.run(() => { const { answers } = window as any; answers['spelling.suggest'] = answers.suggest })
})

test('soft hyphens are kept from the grammar, and its marks lie where they should', async () => {
  // Without its soft hyphens the text has the pair at 5 to 12, and this is what a finding counts
  // by; in the paragraph it runs from 6 to 15. The pattern finds nothing while the hyphens are in,
  // so the mark shows both that they were taken out and that the place was counted back.
  await desk.show('So\u00ADft zz\u00ADz yy\u00ADy wo\u00ADrds oneq')
  await looked()
  assert.deepEqual(await desk.run(underMarks, 'hints'), ['zzz yyy'])
})

test('a finding explains itself, offers words only, and no correction takes a note or a cell\'s wall along', async () => {
  await desk.show('zzz yyy', { runs: [{ t: 'zzz' }, { t: ANCHOR, o: 'f' }, { t: 'yyy' }] }, { runs: [{ t: `zzz${CELL}yyy` }], form: 'table', cols: 2 }, 'oneq')
  await looked()
  // A footnote or a cell's wall between the two words is enough for the pair to get no mark; only
  // the first paragraph has one.
  assert.deepEqual(await desk.run(underMarks, 'hints'), ['zzz yyy'])
  // Of the three replacements only "yyy zzz" is offered. The blank and the footnote's sign are
  // dropped.
  assert.deepEqual((await desk.menu('.stack p')).slice(0, 3), ['yyy zzz', ':wave', ':waverule'])
  assert.equal(await desk.run(() => document.querySelector('.floating .fl-note')!.textContent), 'Swap them')
  await desk.pick('[data-row="yyy zzz"]')
  assert.equal((await desk.lines())[0], 'yyy zzz')
})

test('points of a list and cells begin small as their author likes', async () => {
  await desk.run(() => {
    const { answers } = window as any
    answers.check = answers['grammar.check']
    // Faults each "milk" for its small letter, wherever it stands, so that what is missing later
    // was sifted out by the page.
    answers['grammar.check'] = (_lang: string, text: string) => [...text.matchAll(/milk/g)].map(({ index }) => ({ at: index, length: 4, message: '', replacements: ['Milk'], rule: 'CALVENOR_GROSS' }))
  })
  await desk.show({ runs: [{ t: 'milk. milk' }], form: 'ul' }, { runs: [{ t: `eggs${CELL}(milk` }], form: 'table', cols: 2 }, 'milk. oneq')
  await looked()
  // Four are found and two stay: the one after the full stop in the list and the one that begins
  // the plain paragraph. The first word of the point and the one in the cell, even behind its
  // bracket, may be small.
  assert.deepEqual((await desk.run(underMarks, 'hints')), ['milk', 'milk'])
  await desk.run(() => { const { answers } = window as any; answers['grammar.check'] = answers.check })
})

test('a correction has the apostrophe that its paragraph is written with', async () => {
  await desk.run(() => {
    const { answers } = window as any
    answers.check = answers['grammar.check']
    // Keeps the places of the usual findings but gives them a message and two replacements that
    // differ only in their apostrophe.
    answers['grammar.check'] = (...asked: unknown[]) => answers.check(...asked).map((finding: object) => ({ ...finding, message: 'Write “it\'s”.', replacements: ["it's", 'it’s'] }))
  })
  await desk.show('Now zzz yyy', "Isn't zzz yyy", 'oneq')
  await looked()
  // This paragraph has no apostrophe of its own, so the straight one is turned. Both replacements
  // are then the same, and one row is left.
  assert.deepEqual((await desk.menu('.stack p')).slice(0, 2), ['it’s', ':wave'])
  assert.equal(await desk.run(() => document.querySelector('.floating .fl-note')!.textContent), 'Write “it’s”.')
  await desk.keys('Escape')
  // "Isn't" is written with a straight apostrophe, so the replacements stay as they came and make
  // two rows.
  assert.deepEqual((await desk.menu('.stack p[data-block="1"]')).slice(0, 2), ["it's", 'it’s'])
  await desk.keys('Escape')
  await desk.run(() => { const { answers } = window as any; answers['grammar.check'] = answers.check })
})

test('the grammar looks first at what is before the author', async () => {
  // Each paragraph begins with its own number, by which the first question can be told apart
  // later.
  await desk.show(...Array.from({ length: 40 }, (_, at) => `${at} ${FILL.repeat(5)}`), 'oneq')
  const first = await desk.run(async () => {
    const { desk, told, rooms } = window as any
    const rests = () => new Promise(done => setTimeout(done, 600))
    // Far more than the height of the sheets, so the browser stops at the very end.
    desk.half.desk.scrollTop = 1e6
    await rests()
    // Only what is asked from here on counts; the rest after the scroll lets earlier questions
    // pass first.
    const asked = told.length
    rooms.checks.checksSwitched()
    await rests()
    return told.slice(asked).find(([kind]: [string]) => kind === 'grammar.check')[2]
  })
  // parseInt reads up to the blank, so "31 The old man" gives 31. Anything above 20 lies in the
  // latter half, where the author looks.
  assert.ok(parseInt(first) > 20, first)
})

test('a wave taken back brings its mark back without a question', async () => {
  await desk.show('zzz yyy', 'oneq')
  await looked()
  // Answers how many hints are drawn after the news and how many times the grammar was asked
  // because of it. The second number has to stay 0, as the findings are kept and only sifted
  // again.
  const hear = (waved: unknown[]) => desk.run(async waved => {
    const paged = window as any
    paged.waved = waved
    const asked = paged.told.filter(([kind]: [string]) => kind === 'grammar.check').length
    paged.hear('grammar.onChanged')
    await new Promise(done => setTimeout(done, 50))
    return [document.querySelectorAll('.hints path').length, paged.told.filter(([kind]: [string]) => kind === 'grammar.check').length - asked]
  }, waved)
  // First the one passage is waved through, then the whole rule by a text of null, and at last
  // nothing, which brings the mark back.
  assert.deepEqual(await hear([{ rule: 'SWAP', text: 'zzz yyy' }]), [0, 0])
  assert.deepEqual(await hear([{ rule: 'SWAP', text: null }]), [0, 0])
  assert.deepEqual(await hear([]), [1, 0])
})

test('half a word that another one completes is none', async () => {
  await desk.show('Vorderq- und Rückseiteq, Hausq--Gartenq - Endeq')
  await looked()
  // "Vorderq-" waits for the word after it and is not judged. A double hyphen, or one with blanks
  // around it, is a dash, so the words beside those are whole.
  assert.deepEqual(await desk.run(underMarks, 'waves'), ['Rückseiteq', 'Hausq', 'Gartenq', 'Endeq'])
})

test('a word taken into the dictionary loses its marks in every capital', async () => {
  await desk.show('Schlumpfq and schlumpfq and otherq')
  await looked()
  assert.deepEqual(await desk.run(underMarks, 'waves'), ['Schlumpfq', 'schlumpfq', 'otherq'])
  await desk.run(async () => {
    const { answers, hear } = window as any
    const before = answers['spelling.wrong']
    // Has to be in place before the news goes out, or asking again would find the word wrong as
    // before. It stays after the test, but no later text has the word.
    answers['spelling.wrong'] = (dir: string, langs: string[], words: string[]) => before(dir, langs, words).filter((word: string) => word.toLowerCase() !== 'schlumpfq')
    // The news names the word in small letters, yet "Schlumpfq" must lose its wave as well.
    hear('spelling.onChanged', 'schlumpfq')
    await new Promise(done => setTimeout(done, 50))
  })
  assert.deepEqual(await desk.run(underMarks, 'waves'), ['otherq'])
})

test('a word in a footnote is corrected where it stands', async () => {
  await desk.run(async () => {
    const paged = window as any
    await paged.show({ blocks: [{ runs: [{ t: 'A word' }, { t: '\uFFFC', o: 'f' }, { t: '.' }] }], footnotes: [{ id: 'f', runs: [{ t: 'Below it wrongq' }] }] })
  })
  await looked()
  assert.deepEqual(await desk.run(underMarks, 'waves'), ['wrongq'])
  await desk.menu('.footline')
  await desk.pick('[data-row="right"]')
  assert.equal(await desk.run(() => (window as any).desk.view.openDoc.footnotes[0].runs[0].t), 'Below it right')
  // The chapter's own text, with the footnote's sign, must not have been touched.
  assert.deepEqual(await desk.lines(), ['A word\uFFFC.'])
})

/** What the marks lie under as soon as the first of them are drawn again, and how many milliseconds after a change that is. */
const comeBack = async (change: () => Promise<unknown>): Promise<{ waves: string[]; hints: string[]; after: number }> => {
  // The function goes over as text and is built again in the page, because the observer has to
  // call it at the very moment the marks return.
  await desk.run(under => {
    const paged = window as any
    const { underMarks } = new Function(`${under}; return { underMarks }`)()
    // NaN counts as false, so drawings made while the old waves still stand do not end the wait.
    // Each one that finds the layer empty sets the time afresh.
    let changed = NaN
    paged.back = new Promise(done => {
      const watch = new MutationObserver(() => {
        if (!document.querySelector('.waves path')) changed = performance.now()
        else if (changed) {
          watch.disconnect()
          done({ after: performance.now() - changed, waves: underMarks('waves'), hints: underMarks('hints') })
        }
      })
      // Only the waves are watched. Hints are read at the same moment and may not have been drawn
      // by then.
      watch.observe(document.querySelector('.waves')!, { childList: true, subtree: true })
    })
  }, String(underMarks))
  // The observer is set up before the change, so even marks that return at once are seen.
  await change()
  return desk.run(() => (window as any).back)
}

test('marks follow a text that is changed by no key, and are taken away by one until the author rests', async () => {
  await desk.show('one twoq zzz yyy', 'threeq')
  await looked()
  const moved = await comeBack(() => desk.run(() => {
    const { writing, insert, desk } = window as any
    // Puts words in at the start without a key, which moves "twoq" to the right.
    writing.oneStep(() => writing.applyEdit([0, 0], [0, 0], (at: unknown) => insert(desk.view.openDoc, at, 'Some more words ')))
  }))
  // The waves are back already in their new places, the hint is not there yet.
  assert.deepEqual([moved.waves, moved.hints], [['twoq', 'threeq'], []])
  // A step of the caret does not bring them sooner.
  const typed = await comeBack(() => desk.keys('«x» ArrowLeft'))
  assert.ok(typed.after > 900, `back after ${typed.after} ms`)
})

test('an answer that comes after a keystroke draws nothing, and its words are not asked again', async () => {
  await desk.show('fourq fiveq')
  const asked = await desk.run(async () => {
    const paged = window as any
    const { answers, told, rooms } = paged
    const before = answers['spelling.wrong']
    // Holds back every answer until goOn is called, so that a key can be struck between question
    // and answer.
    const goOn = new Promise<void>(done => { paged.goOn = done })
    answers['spelling.wrong'] = (...asked: unknown[]) => goOn.then(() => before(...asked))
    const words = () => told.filter(([kind]: [string]) => kind === 'spelling.wrong').flatMap(([, , , words]: [string, string, string[], string[]]) => words)
    const from = words().length
    rooms.checks.checksSwitched()
    // Leaves only when the question is out; the number of words asked so far is the mark from
    // which later ones are counted.
    while (words().length === from) await new Promise(done => setTimeout(done, 5))
    return words().length
  })
  await desk.keys('«x»')
  // Lets the late answer through and gives it one turn of the timers. It belongs to the text
  // before the key, so nothing may be drawn from it.
  assert.equal(await desk.run(async () => {
    ;(window as any).goOn()
    await new Promise(done => setTimeout(done))
    return document.querySelectorAll('.waves path').length
  }), 0)
  await desk.run(async () => { while (!document.querySelector('.waves path')) await new Promise(done => setTimeout(done, 20)) })
  // The x has made "fourq" a new word. "fiveq" is not asked again, so the late answer was kept for
  // it.
  assert.deepEqual(await desk.run(from => (window as any).told.filter(([kind]: [string]) => kind === 'spelling.wrong').flatMap((call: unknown[]) => call[3]).slice(from), asked), ['xfourq'])
})

test('what the author teaches the project beside one chapter holds in the chapter beside it at once', async () => {
  await desk.run(async () => {
    const doc = { blocks: [{ runs: [{ t: 'oneq and twoq, zzz yyy' }] }] }
    // Two chapters with the same text, so both sides should show the same numbers throughout.
    await (window as any).show(doc, doc)
  })
  // Counts the strokes for each side, a stroke starting at each M of a path: "2,2 1,1" is two
  // waves and one hint on either side.
  const marks = () => desk.run(() => ['waves', 'hints'].map(layer => [...document.querySelectorAll(`.${layer}`)].map(one => [...one.querySelectorAll('path')].reduce((sum, shape) => sum + shape.getAttribute('d')!.split('M').length - 1, 0)).join()).join(' '))
  // Gives up after 200 rounds of 20 ms and then compares once more, so a failure shows the numbers
  // that were there.
  const until = async (wanted: string) => { for (let times = 0; times < 200 && await marks() !== wanted; times++) await desk.run(() => new Promise(done => setTimeout(done, 20))); assert.equal(await marks(), wanted) }
  await until('2 1')
  await desk.run(async () => {
    const { chapters, halves, tree } = window as any
    halves.openHalf(tree.chapterTree.at(-1).id, 'right')
    await chapters.showing
  })
  await until('2,2 1,1')
  await desk.run(() => {
    const { answers, hear } = window as any
    const before = answers['spelling.wrong']
    answers['spelling.wrong'] = async (...args: unknown[]) => (await before(...args)).filter((word: string) => word !== 'oneq')
    // One piece of news has to take the wave off "oneq" on both sides, with no key struck in
    // either.
    hear('spelling.onChanged', 'oneq')
  })
  await until('1,1 1,1')
  await desk.run(() => {
    // With null for its text the whole rule is waved through, so both hints go.
    (window as any).waved = [{ rule: 'SWAP', text: null }]
    ;(window as any).hear('grammar.onChanged')
  })
  await until('1,1 0,0')
})
