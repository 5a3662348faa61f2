/*
 * Checks how a chapter's text is broken into sheets and how those sheets behave on the desk under
 * edits, scrolling, zoom and keys. Code handed to `sheet.run` works in one page that the tests
 * share, and its results come back here to be asserted. The helpers hung on `window` before the
 * first test are taken up by name in the later calls. A recurring proof is to edit, wait until the
 * pour has settled, pour the same chapter again from the start and demand the same breaks. Since
 * the page outlives each test, those that change the zoom, the columns or the halves of the desk
 * put them back at the end.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../kit/hands'
import type { Sheet } from '../../kit/sheet'
import { openWindow } from './page'

let sheet: Sheet
before(async () => {
  sheet = await openWindow()
  await sheet.run(() => {
    const w = window as any
    w.rest = (ms: number) => new Promise(done => setTimeout(done, ms))
    /** Opens a volume of these chapters and waits until the first is poured. */
    w.show = async (title: string, docs: unknown[]) => {
      // The order matters: the volume has to be laid before the shelf is read again, and the shelf
      // read before the volume is opened by its title. The ids are handed back for tests that
      // later click on a chapter.
      const ids = w.lay(title, docs)
      await w.working.rooms.shelf.reloadBooks()
      await w.open(title)
      await w.chapters.showing
      await w.settled()
      return ids
    }
    // Rests once before it first asks, so work that an edit has only just put off gets a chance to
    // begin and is not mistaken for work that is done.
    w.settled = async () => { do await w.rest(30); while (!w.sheets.settled()) }
    // A dispatched `beforeinput` changes no text by itself, so whatever appears was written by the
    // page's own handler. The place is a pair of block and offset, and it counts in the blocks as
    // they stand at that moment, after the edits before it.
    w.type = (place: unknown, data: string, inputType = 'insertText') => {
      w.rooms.writing.setCursor(place)
      w.desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType, data, bubbles: true, cancelable: true }))
    }
    // Puts the end of every sheet into one string, so two pours can be compared at once: ends at
    // [3, 12] and [5, 0] become "3,12 5,0".
    w.ends = () => w.desk.view.pages.map(({ to }: { to: unknown }) => String(to)).join(' ')
  })
})
after(() => sheet.close())

test('whatever was typed where, a chapter breaks in the end as if it were poured anew', async () => {
  const [edited, fresh] = await sheet.run(async () => {
    const { show, longChapter, desk, sheets, type, settled, ends } = window as any
    await show('A', [longChapter(26_000)])
    // A seam is left on a sheet in the middle, and another above it, before idle time comes to either.
    const middle = desk.view.pages[30].from[0]
    // Nothing is awaited between these edits, so they pile up on a chapter whose sheets are not
    // yet measured again. Three paragraphs go in at `middle` and one at the top, so `middle + 20`
    // below is the block that was `middle + 16` before.
    for (let line = 0; line < 3; line++) type([middle, 0], '', 'insertParagraph')
    type([0, 0], '', 'insertParagraph')
    type([middle + 20, 0], 'word '.repeat(60))
    await settled()
    const edited = ends()
    // The same document is poured from its start, and this result is the measure for the one
    // reached through edits.
    sheets.paginate(desk.view.openDoc)
    await settled()
    return [edited, ends()]
  })
  assert.equal(edited, fresh)
})

test('a passage that goes before its sheets are measured takes them along', async () => {
  const [edited, fresh] = await sheet.run(async () => {
    const { show, chapterOf, desk, sheets, rooms, type, settled, ends } = window as any
    await show('Gone', [chapterOf(...Array.from({ length: 900 }, (_, at) => `Line ${at}.`))])
    // Three sheets come in above, which it has not been moved by when it goes.
    const { pages } = desk.view
    // The blocks are looked up before the lines are typed above, so they count in the old
    // numbering and need `more` added later.
    const [first, last] = [8, 17].map(at => pages[at].from[0])
    // Counts the blocks that begin from one sheet to the next and takes three times as many: if
    // sheet 4 begins at block 120 and sheet 5 at 150, 90 lines are typed.
    const more = 3 * (pages[5].from[0] - pages[4].from[0])
    for (let line = 0; line < more; line++) type([0, 0], '', 'insertParagraph')
    const selection = getSelection()!
    // The selection needs nodes of the page, while places are blocks and offsets. So the caret is
    // set at each end in turn and the point where the browser's selection then stands is read off.
    const [anchor, focus] = [first, last].map(block => {
      rooms.writing.setCursor([block + more, 0])
      return [selection.focusNode!, selection.focusOffset] as const
    })
    selection.setBaseAndExtent(...anchor, ...focus)
    // The deletion follows with no wait for the pour, so the passage goes while the sheets it
    // covers still await their shift by the new lines.
    desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'deleteContentBackward', bubbles: true, cancelable: true }))
    await settled()
    const edited = ends()
    sheets.paginate(desk.view.openDoc)
    await settled()
    return [edited, ends()]
  })
  assert.equal(edited, fresh)
})

test('among long notes too, whose rest stands overleaf', async () => {
  const [edited, fresh, pages] = await sheet.run(async () => {
    const { show, chapterOf, desk, sheets, type, settled } = window as any
    const sentence = 'The old man walked slowly over the bridge and looked for long into the dark water. '
    // The remainder runs through 0 to 11, so notes are 2 to 13 sentences long and neighbours
    // differ widely: note 0 has 2 sentences, note 1 has 9 and note 5, with 35 % 12 = 11, has 13.
    const notes = Array.from({ length: 24 }, (_, at) => ({ id: `n${at}`, runs: [{ t: `${at} ${sentence.repeat(2 + at * 7 % 12)}` }] }))
    // Each paragraph carries one note, tied to it by the run whose `o` is the note's id. Before
    // that run stand 1 to 5 sentences and after it 2, so the references fall at differing heights
    // on the sheets.
    const doc = { ...chapterOf(), footnotes: notes, blocks: notes.map(({ id }, at) => ({ runs: [{ t: sentence.repeat(1 + at % 5) }, { t: '\uFFFC', o: id }, { t: ` ${sentence.repeat(2)}` }] })) }
    await show('Notes', [doc])
    // Compares the whole text of the sheets and not just their ends, because the ends of the body
    // text do not tell which part of a note stands on which sheet.
    const drawn = () => [...desk.view.stack.querySelectorAll('.sheet')].map(sheet => sheet.textContent)
    const seen: string[][] = [[], []]
    const places = [[0, 4, 'x'], [3, 0, 'a rather longish word '.repeat(6)], [7, 10, 'y'], [1, 2, 'word '.repeat(30)]] as const
    for (const [block, offset, text] of places) {
      type([block, offset], text)
      await settled()
      seen[0].push(drawn().join('|'))
      // Each round pours anew after its edit, so the next edit starts from fresh sheets, while the
      // typed text itself stays and adds up over the four rounds.
      sheets.paginate(desk.view.openDoc)
      await settled()
      seen[1].push(drawn().join('|'))
    }
    return [...seen, desk.view.pages.length] as const
  })
  // Guards the comparison below: on a handful of sheets it would say little about notes that run
  // on overleaf.
  assert.ok(pages > 8)
  assert.deepEqual(edited, fresh)
})

test('a page that has no room for a line takes its text all the same', async () => {
  const seen = await sheet.run(async () => {
    const { chapterOf, lay, volumes, working, open, chapters, settled, desk } = window as any
    // Goes through the steps of `show` by hand, because the record and the chapter's title have to
    // be changed after the volume is laid and before the shelf is read again.
    lay('Tiny', [chapterOf(...Array(6).fill('The old man walked slowly over the bridge.'), '')])
    // The margins above and below come to 120 on a page of 100, so no height is left for the text.
    Object.assign(volumes.get('/Winter/Tiny').record, { pageFormat: 'custom', pageSize: [100, 100], typeset: { marginTop: 60, marginBottom: 60, bookSize: 24, lineHeight: 2.5 } })
    volumes.get('/Winter/Tiny').tree[0].title = 'A long title '.repeat(20)
    await working.rooms.shelf.reloadBooks()
    await open('Tiny')
    await chapters.showing
    await settled()
    // The limit of 200 sheets shows that the pour gave up looking for room and did not run on.
    // Spaces and full stops are stripped before the text is compared, and the empty last paragraph
    // adds nothing to it.
    return [desk.view.pages.length < 200, [...desk.view.stack.querySelectorAll('p[data-block]')].map(line => line.textContent).join('').replace(/\W/g, '')]
  })
  assert.deepEqual(seen, [true, 'Theoldmanwalkedslowlyoverthebridge'.repeat(6)])
})

test('a format changed while the desk is hidden breaks its sheets anew when it is back', async () => {
  const [before, after, fits] = await sheet.run(async () => {
    const { show, longChapter, desk, chapters, working, settled } = window as any
    await show('Hidden', [longChapter(3000)])
    const before = desk.view.pages.length
    // The desk is hidden while the size changes and `repaginate` is called, so the new breaks can
    // be seen only after going back to the manuscript.
    working.goto('addons')
    working.state.book.typeset = { bookSize: 15 }
    chapters.repaginate()
    working.goto('manuscript')
    await settled()
    // One pixel is allowed for rounding. Text that is taller than its sheet by more than that
    // would mean the old breaks were kept under the larger type.
    const fits = [...desk.view.stack.querySelectorAll('.sheet-body')].every((body: any) => body.scrollHeight <= body.clientHeight + 1)
    return [before, desk.view.pages.length, fits]
  })
  // The number of sheets must grow by more than half: 10 sheets have to become at least 16.
  assert.ok(after > before * 1.5 && fits, `${before} sheets became ${after}`)
})

test('a volume in another language or with another indent breaks its sheets anew, and its closed chapters are counted again', async () => {
  for (const [title, fields] of [['Tongue', { languages: ['en-US'] }], ['Indent', { typeset: { indent: 40 } }]] as const) {
    const seen = await sheet.run(async (title, fields) => {
      const { show, chapterOf, volumes, working, settled, rest, ends, tree, sheets, chapters, desk } = window as any
      const text = 'Die außergewöhnlichen Ereignisse des Nachmittags hatten niemanden unbeeindruckt gelassen, den Leuchtturmwärter ausgenommen. '
      // Both chapters are built alike, so the closed one must come to as many sheets as the open
      // one, whose count can be read from the desk.
      const long = () => chapterOf(...Array.from({ length: 90 }, (_, at) => text.repeat(1 + at % 4)))
      await show(title, [long(), long()])
      const before = ends()
      Object.assign(volumes.get(`/Winter/${title}`).record, fields)
      await working.reloadAll()
      // `settled` asks only about the desk. The closed chapter's count is current once its
      // `pagesKey` equals the key that the sheets give now, so this waits until that holds for
      // every node.
      while (tree.chapterTree.some((node: any) => node.pagesKey !== sheets.breakKey())) await rest(30)
      await settled()
      const after = ends()
      // Pours once more under the same settings: if the ends moved again, the first pour after the
      // reload had still used something of the old format.
      chapters.repaginate()
      await settled()
      // The sheets on the desk are taken from each chapter's count, so 0 twice means that the open
      // and the closed chapter were both counted under the new format.
      return { moved: after !== before, fresh: after === ends(), counts: tree.chapterTree.map((node: any) => node.pages - desk.view.pages.length) }
    }, title, fields as object)
    assert.deepEqual(seen, { moved: true, fresh: true, counts: [0, 0] }, title)
  }
})

test('a keystroke beside sheets that are still to be measured hides none of them', async () => {
  const [drawn, written] = await sheet.run(async () => {
    const { show, longChapter, desk, sheets, type, settled } = window as any
    await show('Seam', [longChapter(16_000)])
    // A paragraph grows over several sheets, and the pour stops within it.
    const block = desk.view.pages[5].from[0] + 1
    // Each time adds 75 times 22 characters, 1650 in all, and eight times make 13,200 in a single
    // paragraph.
    for (let times = 0; times < 8; times++) type([block, 0], 'a rather longish word '.repeat(75))
    // `known` is the number of sheets measured so far, so `known - 1` is the last of them, and its
    // end gives the offset at which the pour stopped within the paragraph.
    const [, end] = desk.view.pages[desk.view.known - 1].to
    // Types just short of that stop. It has to come before the new paragraph at the top, which
    // would shift `block` by one.
    type([block, end - 4], 'i')
    // The paragraph is put in and joined back at once, so the blocks end up numbered as before,
    // though all below have moved down one and up again.
    type([0, 0], '', 'insertParagraph')
    type([1, 0], '', 'deleteContentBackward')
    await settled()
    sheets.drawSheets()
    // Counts characters without white space. A paragraph left hidden would make the drawn number
    // smaller than the document's, and one drawn twice would make it larger.
    const letters = (texts: string[]) => texts.join('').replace(/\s/g, '').length
    return [
      letters([...desk.view.stack.querySelectorAll('p[data-block]')].map(line => line.textContent)),
      letters(desk.view.openDoc.blocks.flatMap((one: any) => one.runs.map((run: any) => run.t))),
    ]
  })
  assert.equal(drawn, written)
})

test('a long chapter left while its sheets are still being measured has them all when it is back', async () => {
  const [back, fresh] = await sheet.run(async () => {
    const { show, longChapter, chapterOf, click, desk, sheets, type, settled, tree } = window as any
    await show('Left', [longChapter(20_000), chapterOf('Short.')])
    const block = desk.view.pages[5].from[0] + 1
    for (let times = 0; times < 8; times++) type([block, 0], 'a rather longish word '.repeat(75))
    type([0, 0], '', 'insertParagraph')
    type([1, 0], '', 'deleteContentBackward')
    // Goes to the short chapter and back with no wait for the measuring, so the long one is left
    // in the middle of it.
    await click('Left-1')
    await click('Left-0')
    await settled()
    // Three counts of the same sheets: the list of pages, the number kept in the tree, and the
    // sheets in the stack that have a running head. A sheet that came back only in part would show
    // up as a difference.
    const stands = () => [desk.view.pages.length, tree.chapterTree[0].pages, desk.view.stack.querySelectorAll(':scope > .sheet > .runhead').length]
    const back = stands()
    // What is kept for the chapter is dropped first, so the counts to compare with come from a new
    // pour.
    sheets.forgetPages('Left-0')
    sheets.paginate(desk.view.openDoc)
    await settled()
    return [back, stands()]
  })
  assert.deepEqual(back, fresh)
})

test('a wider indent breaks the chapter on the paper anew, and its sheets are counted again', async () => {
  const sheetsNow = () => sheet.run(() => {
    const { desk, tree, sheets } = window as any
    // A sheet that overflows shows that the text stands in its new shape on the old breaks, so the
    // state does not yet count as settled.
    const overflows = [...desk.view.stack.querySelectorAll('.sheet-body')].some((body: Element) => body.scrollHeight > body.clientHeight + 1)
    return { settled: sheets.settled() && !overflows, sheets: desk.view.pages.length as number, counted: tree.chapterTree[0].pages as number }
  })
  const before = await sheet.run(async () => {
    const { show, chapterOf, volumes, desk, working } = window as any
    // Every paragraph is a full line, so an indent pushes its last words into a second one.
    await show('Indent', [chapterOf(...Array(90).fill('The old man walked slowly over the bridge and looked for long'))])
    const before = desk.view.pages.length as number
    volumes.get('/Winter/Indent').record.typeset = { indent: 60 }
    await working.reloadAll()
    return before
  })
  const after = await until('the sheets to be poured anew', async () => {
    const now = await sheetsNow()
    // Right after the reload the old sheets can still pass for settled, so more sheets than before
    // are asked for, too. The state itself is returned as the truthy value, which gives the caller
    // `after` to read.
    return now.settled && now.sheets > before && now
  })
  assert.equal(after.counted, after.sheets)
})

test('sheets far from the desk are empty and come back whole, an empty last line too', async () => {
  const seen = await sheet.run(async () => {
    const { show, longChapter, desk, rest } = window as any
    const doc = longChapter(20_000)
    // The empty paragraph is the case in question: with no text in it, it could easily be lost
    // when the last sheet is emptied and filled again.
    doc.blocks.push({ runs: [{ t: '' }] })
    await show('B', [doc])
    const surface = desk.half.desk
    const bodies = () => [...desk.view.stack.querySelectorAll('.sheet-body')] as HTMLElement[]
    const height = surface.scrollHeight
    surface.scrollTop = height
    await rest(200)
    surface.scrollTop = 0
    await rest(200)
    // Taken while the desk is at the top, so the last sheet is far away and must have no content.
    const emptied = !bodies().at(-1)!.firstChild
    surface.scrollTop = height
    await rest(200)
    const last = bodies().at(-1)!.lastElementChild as HTMLElement
    // The last line must be the last block: among 500 blocks it is number 499, which gives -1. The
    // height must not change, or the desk would jump as sheets are emptied and filled.
    return { emptied, tenth: bodies()[10].childElementCount, last: Number(last.dataset.block) - doc.blocks.length, height: surface.scrollHeight - height }
  })
  assert.deepEqual(seen, { emptied: true, tenth: 0, last: -1, height: 0 })
})

test('page numbers run on through the volume and turn from roman to arabic where it says so', async () => {
  const numbers = await sheet.run(async () => {
    const { show, chapterOf, click, tree, desk, sheets, settled } = window as any
    const ids = await show('C', [chapterOf('One.'), chapterOf('Two.'), chapterOf('Three.'), chapterOf('Four.')])
    // With two sheets to a chapter the first folios can be reckoned: 1, 3, 5, 7. An unprinted
    // first chapter takes up no numbers, which gives 1, 1, 3, 5, and a turn to arabic at the third
    // starts again at 1, after i and iii.
    for (const node of tree.chapterTree) node.pages = 2
    const seen: Record<string, string[]> = {}
    for (const [name, mark] of [['plain', {}], ['unprinted', { 0: { unprinted: true } }], ['turned', { 2: { arabic: true } }]] as const) {
      // The marks of the round before are taken off first, since the same nodes serve all three.
      tree.chapterTree.forEach((node: any, at: number) => { delete node.unprinted; delete node.arabic; Object.assign(node, (mark as any)[at]) })
      seen[name] = []
      for (const id of ids) {
        await click(id)
        await settled()
        // Opening a chapter measures it, and its real count may replace the 2, so the counts are
        // set again before the folios are painted.
        tree.chapterTree.forEach((node: any) => { node.pages = 2 })
        sheets.paintAllFolios()
        // Lets the browser come to an idle moment, so that painting put off until then is done
        // before the folio is read.
        await new Promise(done => requestIdleCallback(done))
        seen[name].push(desk.view.stack.firstElementChild.dataset.folio)
      }
    }
    return seen
  })
  assert.deepEqual(numbers, { plain: ['1', '3', '5', '7'], unprinted: ['1', '1', '3', '5'], turned: ['i', 'iii', '1', '3'] })
})

test('several chapters stand one under the other in the order of the volume, and going back to one moves none of it', async () => {
  const seen = await sheet.run(async () => {
    const { show, longChapter, chapters, desk, settled, rest, tree } = window as any
    await show('D', [longChapter(1500), longChapter(1500), longChapter(1500)])
    // Chosen out of order on purpose, last chapter first: the papers must follow the order of the
    // volume and not that of the choices.
    chapters.chooseOnly('D-2')
    chapters.chooseAlso('D-0')
    chapters.chooseAlso('D-1')
    await chapters.followOpen()
    await settled()
    await rest(300)
    const boxes = () => desk.half.paperViews.map((view: any) => view.stack.getBoundingClientRect())
    const order = desk.half.paperViews.map((view: any) => view.shownId)
    // `slice(1)` drops the first box, so `at` points to the paper above the one in hand, and each
    // gap runs from its bottom to the next top.
    const gaps = boxes().slice(1).map((box: DOMRect, at: number) => Math.round(box.top - boxes()[at].bottom))
    // A selection ends at the edge of the chapter it began in.
    const [first, second] = desk.half.paperViews.map((view: any) => view.stack)
    getSelection()!.setBaseAndExtent(first.querySelector('p').firstChild, 3, second.querySelector('p').firstChild, 3)
    await rest(50)
    const inside = first.contains(getSelection()!.focusNode)
    // Brings the second paper to about 10 pixels below the top of the window, where it is the one
    // being read.
    desk.half.desk.scrollTop += Math.round(boxes()[1].top) - 10
    await rest(50)
    const before = Math.round(boxes()[1].top)
    chapters.paperToOne()
    await chapters.followOpen()
    // D-1 was the second box before and is the only one now, hence index 1 there and 0 here for
    // the same chapter.
    return { order, gaps, inside, open: tree.openId, left: desk.half.paperViews.length, moved: Math.round(boxes()[0].top) - before }
  })
  assert.deepEqual(seen, { order: ['D-0', 'D-1', 'D-2'], gaps: [56, 56], inside: true, open: 'D-1', left: 1, moved: 0 })
})

test('what an add-on writes in the chapter in force moves neither the one below that the author reads nor their caret', async () => {
  const moved = await sheet.run(async () => {
    const { show, longChapter, chapters, desk, settled, rest, working, rooms, click } = window as any
    await show('Under', [longChapter(900), longChapter(900)])
    await click('Under-0')
    chapters.chooseAlso('Under-1')
    await chapters.followOpen()
    await settled()
    const [above, below] = desk.half.paperViews
    // The upper chapter is put in force, so the text goes in above the paper that is being read,
    // which would be pushed down if the desk did not scroll along.
    desk.view = above
    const moved: unknown[] = []
    // In the first two rounds the lower paper must stand still. In the third the caret is at the
    // end of the upper one, whose own top must not move either.
    for (const [text, held] of [['It snowed.\n'.repeat(60), below], ['It rained.\n'.repeat(400), below], ['It thawed.\n'.repeat(300), above]]) {
      const top = () => Math.round(held.stack.getBoundingClientRect().top)
      if (held === above) rooms.writing.setCursor([above.openDoc.blocks.length - 1, 3])
      desk.half.desk.scrollTop += Math.round(below.stack.getBoundingClientRect().top) - (held === above ? 400 : 100)
      await rest(50)
      const before = top()
      // Read afresh in each round, because the text inserted in the last round has changed the
      // head of the chapter.
      const seen = above.openDoc.blocks[0].runs.map((run: any) => run.t).join('')
      const spot = { chapter: above.shownDocId, from: [0, 0], to: [0, 0], seen }
      const { written } = await working.rooms.desk.writeChanges([{ act: 'insert', text, spot }], 'maps.tex', Date.now() + 3000)
      // Measured right after the writing and once more when the pour has settled, so that a jump
      // which is later made good is caught as well. Each round thus leaves `true, 0, 0`.
      moved.push(written, top() - before)
      await settled()
      await rest(100)
      moved.push(top() - before)
    }
    return moved
  })
  assert.deepEqual(moved, [true, 0, 0, true, 0, 0, true, 0, 0])
})

test('many chosen chapters gather around the open one, which stays where it is and takes every key', async () => {
  const seen = await sheet.run(async () => {
    const { show, longChapter, chapters, desk, settled, rest, tree, type, click } = window as any
    await show('Many', Array.from({ length: 12 }, () => longChapter(900)))
    await click('Many-5')
    await settled()
    const { view } = desk
    const top = () => Math.round(view.stack.getBoundingClientRect().top)
    const before = top()
    tree.anchorId = 'Many-0'
    chapters.chooseRange('Many-11')
    const shown = chapters.followOpen()
    const moved = new Set<number>()
    while (desk.half.paperViews.length < 12) {
      // Keys are typed halfway, with six of the twelve papers there, and must still go to the
      // chapter that was open at the start.
      if (desk.half.paperViews.length === 6) type([0, 0], 'x')
      moved.add(top() - before)
      await rest(1)
    }
    await shown
    // `slice(5)` cuts off "Many-", so Many-10 reads as 10.
    const order = desk.half.paperViews.map((one: any) => one.shownId.slice(5)).join(' ')
    // The top was noted again and again while papers came in above and below. Shifts of up to one
    // pixel are let through as rounding.
    return { order, moved: [...moved].filter(by => Math.abs(by) > 1), force: desk.view === view, typed: view.openDoc.blocks[0].runs[0].t.startsWith('x') }
  })
  assert.deepEqual(seen, { order: '0 1 2 3 4 5 6 7 8 9 10 11', moved: [], force: true, typed: true })
})

test('who goes back to one chapter before the others have come keeps it alone', async () => {
  assert.deepEqual(await sheet.run(async () => {
    const { show, chapterOf, chapters, desk, click } = window as any
    await show('Back', ['One.', 'Two.', 'Three.'].map(text => chapterOf(text)))
    await click('Back-0')
    const seen = new Set<number>()
    // Notes the number of papers again and again, so one that comes and goes in between is seen,
    // too. The result [1] means that there was never another number.
    const watch = setInterval(() => seen.add(desk.half.paperViews.length))
    chapters.chooseRange('Back-2')
    const shown = chapters.followOpen()
    await click('Back-0')
    // The choice that was dropped is awaited nonetheless, so it has had its time to bring in
    // further papers before the last count.
    await shown
    clearInterval(watch)
    seen.add(desk.half.paperViews.length)
    return [...seen]
  }), [1])
})

test('a zoom keeps the line at the middle of the desk and breaks no sheet anew', async () => {
  const seen = await sheet.run(async () => {
    const { show, longChapter, sheets, desk, ends, working, tree } = window as any
    await show('E', [longChapter(4000), longChapter(4000)])
    const other = tree.chapterTree[1]
    other.place = 2000
    const surface = desk.half.desk
    surface.scrollTop = 3000
    const box = surface.getBoundingClientRect()
    const middle = () => {
      const stack = desk.view.stack.getBoundingClientRect()
      // The middle of the desk as a share of the stack's height. Pixels change with the zoom, but
      // the share stays as long as the same line is there.
      return (box.top + box.height / 2 - stack.top) / stack.height
    }
    const before = [middle(), ends()]
    // Each zoom starts from the one before, yet is compared with the very first state, so small
    // drifts would add up. Of the sizes asked for, 73 becomes 70 and 230 becomes 200, and the
    // place kept for the other chapter goes along: 2000 * 0.7 = 1400.
    const drifts = [110, 73, 230, 100].map(scale => {
      sheets.zoomSheet(scale)
      return `${working.settings.sheetScale} ${Math.abs(middle() - (before[0] as number)) < 0.001 && ends() === before[1]} ${other.place}`
    })
    return drifts
  })
  assert.deepEqual(seen, ['110 true 2200', '70 true 1400', '200 true 4000', '100 true 2000'], 'the other chapter is found where it was left, too')
})

test('with more or fewer sheets side by side the one being read stays where it is on the screen', async () => {
  assert.deepEqual(await sheet.run(async () => {
    const { show, longChapter, chapterOf, desk, working, tree } = window as any
    await show('Columns', [longChapter(8000), chapterOf('Elsewhere.')])
    const [first, second] = desk.view.stack.children
    // The distance from one sheet to the next while they still stand in a single column, which
    // serves as the unit for the places below.
    const row = second.getBoundingClientRect().top - first.getBoundingClientRect().top
    const other = tree.chapterTree[1]
    // Half way down the sheet at index 12. With two columns it stands in row 6, which gives 6.5,
    // and with three in row 4, which gives 4.5.
    other.place = Math.round(12.5 * row)
    const surface = desk.half.desk
    surface.scrollTop = surface.scrollHeight * 0.7
    const { x, y, width, height } = surface.getBoundingClientRect()
    const read = () => document.elementFromPoint(x + width / 2, y + height / 2)!.closest<HTMLElement>('.sheet')!
    const page = read().dataset.page
    const { top } = read().getBoundingClientRect()
    // Ends with one column, so the place must return to 12.5 and the tests after this find the
    // desk as it was.
    return [2, 3, 1].map(count => {
      working.settings.sheetColumns = count
      working.paint()
      return [read().dataset.page === page, Math.round(read().getBoundingClientRect().top - top), Math.round(other.place / row * 10) / 10]
    })
  }), [[true, 0, 6.5], [true, 0, 4.5], [true, 0, 12.5]])
})

test('the paper is moved under the pointer, snaps to the middle and is set down by a press that does nothing else', async () => {
  // With 'start' the move begins, and with anything else the state is only read, so one function
  // serves before, during and after the move.
  const move = (act: string) => sheet.run(async act => {
    const { sheets, desk, told } = window as any
    const middle = () => Math.round(desk.half.paper.getBoundingClientRect().left + desk.half.paper.offsetWidth / 2)
    if (act === 'start') sheets.startMove()
    return { middle: middle(), moving: desk.half.desk.matches('.moving'), laid: told.filter(([kind, key]: string[]) => kind === 'settings.set' && key === 'layout').map(([, , value]: unknown[]) => value) }
  }, act)
  const point = (x: number) => sheet.order('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y: 500 })
  // The log of what the page has told is emptied, so the settings counted afterwards belong to
  // this move alone.
  await sheet.run(() => { (window as any).told.length = 0 })
  const { middle } = await move('start')
  await point(middle + 60)
  assert.equal((await move('')).middle, middle + 60)
  // At 8 pixels from the middle the paper snaps back to it, while at 60 it follows the pointer.
  await point(middle + 8)
  assert.equal((await move('')).middle, middle)
  await point(middle + 60)
  await sheet.click(middle + 60, 500)
  const set = await move('')
  assert.equal(set.moving, false)
  assert.equal(set.laid.length, 1)
  assert.ok((set.laid[0] as any).manuscript.book.sheetShift > 0)

  // The second move is ended by Escape. Neither it nor the Home before it may shift the paper or
  // store a layout, which is why `laid` must still hold the one entry from before.
  await move('start')
  await sheet.press('Home')
  await sheet.press('Escape')
  assert.deepEqual(await move(''), { ...set, middle: middle + 60 })
})

test('while typefaces are on their way the text stands and takes every key, each in its own chapter', async () => {
  const seen = await sheet.run(async () => {
    const { show, chapterOf, chapters, click, desk, type, rest, volumes } = window as any
    await show('F', [chapterOf('One.'), chapterOf('Two.')])
    const { fonts } = document
    let come = () => {}
    const gate = new Promise<void>(done => { come = done })
    // An own property covers the method of the prototype and holds every load at the gate until
    // `come` is called. The real method is then called on the same object.
    fonts.load = async (...wanted) => { await gate; return FontFaceSet.prototype.load.apply(fonts, wanted) }
    chapters.repaginate()
    type([0, 0], 'a')
    // Not awaited, as the change of chapter hangs on the typefaces and would not end before the
    // gate opens. The "b" that follows must therefore land in F-0, which is still standing, before
    // the "a".
    const shown = click('F-1')
    await rest(50)
    type([0, 0], 'b')
    const standing = desk.view.stack.querySelector('p').textContent
    come()
    await shown
    // Removing the own property brings the prototype's `load` back into force for the tests after
    // this.
    Reflect.deleteProperty(fonts, 'load')
    await chapters.saveChapter()
    const textOf = (id: string) => volumes.get('/Winter/F').files.get(id).doc.blocks[0].runs[0].t
    return [standing, desk.view.stack.querySelector('p').textContent, textOf('F-0'), textOf('F-1')]
  })
  assert.deepEqual(seen, ['baOne.', 'Two.', 'baOne.', 'Two.'])
})

test('of a chapter that cannot be read the author is told once, and again when they choose it again', async () => {
  const seen = await sheet.run(async () => {
    const { show, chapterOf, chapters, click, desk, answers, rooms } = window as any
    await show('G', [chapterOf('One.'), chapterOf('Two.'), chapterOf('Three.')])
    const read = answers['manuscript.chapter']
    // Only G-1 fails, and the other chapters are still answered by the function kept in `read`.
    answers['manuscript.chapter'] = (dir: string, id: string) => id === 'G-1' ? { error: { code: 'unreadable' } } : read(dir, id)
    const said = () => document.querySelector('.strip:not([hidden])')?.textContent?.includes('“G 2” could not be opened')
    const stands = () => {
      const told = said()
      // The message is put away once it has been noted, so if it is seen the next time, it has
      // been given anew.
      document.querySelector<HTMLElement>('.strip')!.hidden = true
      return `${desk.half.paperViews.map((view: any) => view.openDoc ? view.shownId : '-').join(' ')}${told ? ', told' : ''}`
    }
    const seen: string[] = []
    chapters.chooseRange('G-2')
    // Painting the tree again must not repeat the message, so each step is painted twice: told at
    // first, silent the second time. Choosing the chapter by a click makes it be told again.
    const painted = async () => {
      rooms.tree.paintTree()
      await chapters.showing
      seen.push(stands())
    }
    await painted()
    await painted()
    await click('G-1')
    await painted()
    await painted()
    answers['manuscript.chapter'] = read
    await click('G-1')
    return [...seen, stands()]
  })
  assert.deepEqual(seen, ['G-0 G-2, told', 'G-0 G-2', '-, told', '-', 'G-1'])
})

test('a sheet too wide for its desk shows where its lines begin, and no desk rolls on behind its last sheet', async () => {
  const seen = await sheet.run(async () => {
    const { show, longChapter, sheets, desk, halves, chapters } = window as any
    await show('H', [longChapter(900), longChapter(900)])
    const look = () => desk.halves.map(({ desk: surface, paper }: any) => {
      const [line, box] = [paper.querySelector('p').getBoundingClientRect(), surface.getBoundingClientRect()]
      // How far the desk can still roll below its paper: the bottom of the paper is reckoned from
      // the top of the desk, and adding `scrollTop` gives its place in the whole height.
      const below = surface.scrollHeight - surface.scrollTop - (paper.getBoundingClientRect().bottom - box.top)
      return `${line.left > box.left && line.left < box.left + 60 ? 'begins' : `off by ${line.left - box.left}`}, ${Math.round(below)} below`
    })
    halves.openHalf('H-1', 'right')
    await chapters.showing
    sheets.zoomSheet(160)
    const seen = [look()]
    halves.swapHalves()
    seen.push(look())
    // One half and a zoom of 100 are what the following tests start from.
    halves.closeHalf(desk.halves[0])
    sheets.zoomSheet(100)
    return seen
  })
  const both = ['begins, 24 below', 'begins, 24 below']
  assert.deepEqual(seen, [both, both])
})

test('on a desk too narrow for its sheet the lines begin in view again when the caret comes back to their head', async () => {
  const edge = () => sheet.run(() => {
    const { desk: { half, view } } = window as any
    return Math.round(view.stack.querySelector('p').getBoundingClientRect().left - half.desk.getBoundingClientRect().left)
  })
  await sheet.run(async () => {
    const { show, longChapter, desk, rooms, sheets, halves, chapters } = window as any
    await show('L', [longChapter(900), longChapter(900)])
    halves.openHalf('L-1', 'right')
    await chapters.showing
    sheets.zoomSheet(160)
    desk.view.stack.focus()
    rooms.writing.setCursor([0, 0])
  })
  await sheet.press('End')
  // A negative edge means that the start of the line has gone out of sight on the left. Without
  // waiting for that, the check after Home could pass with nothing having moved.
  await until('the end of the line', async () => await edge() < 0)
  await sheet.press('Home')
  await until('its head', async () => await edge() >= 15)
  await sheet.run(() => {
    const { sheets, halves, desk } = window as any
    halves.closeHalf(desk.halves[1])
    sheets.zoomSheet(100)
  })
})

test('a caret that a key leads to the first line brings the chapter head into view', async () => {
  await sheet.run(async () => {
    const { show, longChapter, desk, rooms } = window as any
    await show('I', [longChapter(3000)])
    desk.view.stack.focus()
    rooms.writing.setCursor([20, 0])
  })
  const top = () => sheet.run(() => (window as any).desk.half.desk.scrollTop as number)
  // The desk must first have left the top, or the 0 asked for at the end would hold before any key
  // was pressed.
  await until('the caret far down', async () => await top() > 1000)
  await sheet.press('Home', undefined, 2)
  await until('the chapter head', async () => await top() === 0)
})

test('a key leads to either end of a chapter whose far sheets stand empty, and selects the way there', async () => {
  const end = await sheet.run(async () => {
    const { show, longChapter, desk, rooms } = window as any
    const doc = longChapter(20_000)
    doc.blocks[0].runs.push({ t: '\uFFFC', o: 'one' })
    doc.footnotes.push({ id: 'one', runs: [{ t: 'At the foot of the first sheet.' }] })
    await show('K', [doc])
    desk.view.stack.focus()
    rooms.writing.setCursor([20, 0])
    const { blocks } = desk.view.openDoc
    // The last place of the chapter: the index of the last block, and as offset the lengths of all
    // its runs together.
    return [blocks.length - 1, blocks.at(-1).runs.reduce((sum: number, run: any) => sum + run.t.length, 0)]
  })
  const caret = () => sheet.run(() => (window as any).rooms.writing.cursorPlace())
  await sheet.press('End', undefined, 2)
  assert.deepEqual(await caret(), end)
  assert.ok(await sheet.run(() => (window as any).desk.view.pages.length > 40))
  await until('sheets that stand empty', () => sheet.run(() => document.querySelector('.stack > .far') !== null))
  await sheet.press('Home', undefined, 2)
  assert.deepEqual(await caret(), [0, 0])
  await sheet.press('End', undefined, 10)
  const [selected, whole] = await sheet.run(() => {
    const { desk } = window as any
    const letters = (text: string) => text.replace(/[\s\uFFFC]/g, '').length
    const clipboardData = new DataTransfer()
    // The event brings its own `DataTransfer`, which the page's handler fills, so the copied text
    // can be read without the system's clipboard.
    desk.view.stack.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
    return [letters(clipboardData.getData('text/plain')), letters(desk.view.openDoc.blocks.flatMap(({ runs }: any) => runs).map(({ t }: any) => t).join(''))]
  })
  // `whole` counts the blocks and leaves out the note at the foot, so the copy may hold more
  // letters but never fewer.
  assert.ok(selected >= whole, `${selected} of ${whole} letters`)
})

test('all of a chapter still being measured is selected, and the ends of its empty lines are laid where the author looks', async () => {
  const blocks = await sheet.run(async () => {
    const { show, longChapter, desk, rooms } = window as any
    const doc = longChapter(20_000)
    // An empty paragraph follows each one, so half of the blocks are empty and the chapter ends
    // with an empty line, too.
    doc.blocks = doc.blocks.flatMap((block: any) => [block, { runs: [{ t: '' }] }])
    await show('N', [doc])
    desk.view.stack.focus()
    rooms.writing.setCursor([20, 0])
    return desk.view.openDoc.blocks.length
  })
  for (let times = 0; times < 2; times++) await sheet.press('a', undefined, 2)
  await until('every sheet measured', () => sheet.run(() => (window as any).sheets.settled()))
  const state = () => sheet.run(() => {
    const { desk, rooms } = window as any
    const { top, bottom } = desk.half.desk.getBoundingClientRect()
    const ends = [...desk.half.emptySel.children].map((strip: any) => strip.getBoundingClientRect().top)
    return { end: rooms.writing.cursorPlace()[0], ends: ends.length, seen: ends.filter(end => end > top && end < bottom).length }
  })
  for (const share of [0, 0.5, 1]) {
    await sheet.run(share => { const { desk } = (window as any).desk.half; desk.scrollTop = share * desk.scrollHeight }, share)
    await until(`the ends of empty lines at ${share}`, async () => (await state()).seen > 0)
    const { end, ends } = await state()
    assert.equal(end, blocks - 1)
    // Half of the blocks are empty, so fewer than a quarter means that not even half of the empty
    // lines have their end drawn: with 400 blocks, fewer than 100 out of 200.
    assert.ok(ends < blocks / 4, `${ends} ends are drawn`)
  }
  // Shows that the selection held the whole chapter, including sheets that were not drawn: one
  // block is left.
  await sheet.press('Delete')
  assert.equal(await sheet.run(() => (window as any).desk.view.openDoc.blocks.length), 1)
})

test('of the text on sheets out of sight nothing stays in the browser', async () => {
  const blocks = await sheet.run(async () => {
    const { show, longChapter, desk, sheets } = window as any
    await show('M', [longChapter(60_000)])
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
    return desk.view.openDoc.blocks.length
  })
  await sheet.order('Performance.enable')
  await until('the end of the text that was measured', async () => {
    // Collected anew at each try, since nodes that nothing holds any longer still count until the
    // collector has run.
    await sheet.order('HeapProfiler.collectGarbage')
    const { metrics } = await sheet.order('Performance.getMetrics')
    const standing = await sheet.run(() => document.querySelectorAll('*').length)
    // `Nodes` includes nodes that have left the document, so the elements still standing are taken
    // off. What is left has to be less than one node for each paragraph.
    return metrics.find(({ name }: { name: string }) => name === 'Nodes').value - standing < blocks
  })
})

test('a key at the edge of a sheet reaches its neighbour, though the author reads far from both', async () => {
  const [edge, blocks] = await sheet.run(async () => {
    const { show, longChapter, desk, rest } = window as any
    await show('L', [longChapter(20_000)])
    // Were it still drawn, the caret would stand at its end and not at the head of the next one.
    while (!desk.view.stack.children[29].matches('.far')) await rest(20)
    return [desk.view.pages[30].from, desk.view.openDoc.blocks.length]
  })
  for (const key of ['Backspace', 'ArrowUp', 'Delete', 'ArrowDown']) {
    const back = key === 'Backspace' || key === 'ArrowUp'
    await sheet.run(([block, offset]: [number, number]) => {
      const { desk, rooms } = window as any
      desk.view.stack.focus()
      // Going back, the caret is at the head of sheet 30 and the neighbour is sheet 29. Going
      // forward it is one character before that seam, and the neighbour is sheet 30. This needs a
      // sheet that begins within a paragraph: [120, 85] gives [120, 84].
      rooms.writing.setCursor([block, offset])
    }, back ? edge : [edge[0], edge[1] - 1])
    await until('the desk beside the caret', () => sheet.run(() => (window as any).desk.half.desk.scrollTop > 0))
    await until('an empty neighbour', () => sheet.run(async neighbour => {
      const { desk } = (window as any).desk.half
      const far = document.querySelectorAll<HTMLElement>('.stack > .sheet')[neighbour]
      // A sheet is emptied as it goes out of reach, and not while the caret is on it. The desk may also follow the caret once more.
      for (const top of [far.offsetTop, 0]) {
        desk.scrollTop = top
        for (let frames = 0; frames < 5; frames++) await new Promise(requestAnimationFrame)
      }
      return far.matches('.far')
    }, back ? 29 : 30))
    await sheet.press(key)
    const now = await sheet.run(() => [(window as any).rooms.writing.cursorPlace(), (window as any).desk.view.openDoc.blocks.length])
    // The seam lies within a paragraph, so deleting there must not join two blocks, and the caret
    // may be at most one block away.
    assert.ok(Math.abs(now[0][0] - edge[0]) <= 1 && now[1] === blocks, `${key} at ${edge}: ${now}`)
  }
})

test('the numbers of the headings follow a chapter that moves', async () => {
  assert.deepEqual(await sheet.run(async () => {
    const { show, chapterOf, desk, tree, rooms, click, settled } = window as any
    const doc = chapterOf('Part', 'And text.')
    doc.blocks[0].form = 'h1'
    const ids = await show('Moved', [chapterOf('Before.'), doc])
    await click(ids[1])
    await settled()
    const mark = () => desk.view.stack.querySelector('.heading').dataset.mark
    const before = mark()
    // Only the order in the tree changes and the chapter stays open, so the heading already on the
    // sheet has to be numbered again: 2.1 becomes 1.1.
    tree.chapterTree.reverse()
    rooms.tree.paintTree()
    return [before, mark()]
  }), ['2.1', '1.1'])
})

test('a zoom keeps the line at the middle of the desk under other chapters, too', async () => {
  const moved = await sheet.run(async () => {
    const { show, longChapter, desk, sheets, chapters, rest } = window as any
    const ids = await show('Under', [900, 900, 900].map(longChapter))
    for (const id of ids.slice(1)) chapters.chooseAlso(id)
    await chapters.followOpen()
    // Asks for each paper by itself, as the papers above the third must have their full height
    // before its place is measured.
    do await rest(30); while (!desk.half.paperViews.every((view: any) => sheets.settled(view)))
    const { desk: surface, paperViews } = desk.half
    const { stack } = paperViews[2]
    surface.scrollTop += stack.getBoundingClientRect().top
    const line = () => {
      const box = surface.getBoundingClientRect()
      const { top, height } = stack.getBoundingClientRect()
      return (box.top + box.height / 2 - top) / height
    }
    const before = line()
    sheets.zoomSheet(200)
    // The shift as a share of the paper times its height at the present zoom gives pixels. It has
    // to be taken before the zoom goes back to 100.
    const away = Math.abs(line() - before) * stack.getBoundingClientRect().height
    sheets.zoomSheet(100)
    return away
  })
  assert.ok(moved < 5, `the line went ${moved} pixels away`)
})
