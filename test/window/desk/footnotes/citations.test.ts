/*
 * Checks citations from the note at the foot of a sheet to the list of sources at the end, in a
 * page where both are really laid out. One desk serves all the tests. `sourcesNow` holds the
 * sources, and a call of `hear` tells the page that they changed. As that list and the answers
 * outlive a test, whoever replaces the sources puts the old ones back at its end. `cited` lays
 * down the chapter that several tests start from, and `feet`, `inline` and `leaf` read what the
 * sheets then say.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../../kit/hands'
import { underMarks } from '../checks/under'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => {
  desk = await openDesk('footnotes')
  // From the start: what was said of a word once is not asked again.
  await desk.run(() => {
    // "Beck" is the only word called wrong, and "Back" would be the suggestion for it.
    Object.assign((window as any).answers, { 'spelling.wrong': (_dir: string, _langs: string[], words: string[]) => words.filter(word => word === 'Beck'), 'spelling.suggest': () => ['Back'] })
  })
})
after(() => desk.close())

const feet = () => desk.run(() => (window as any).feet())
const inline = () => desk.run(() => [...document.querySelectorAll<HTMLElement>('.citemark')].map(mark => mark.dataset.cite))
/**
 * Takes the title in either of its two forms, on a leaf of its own or in the flow under the text,
 * and then the rows, in the order of the page.
 */
const leaf = () => desk.run(() => [...document.querySelectorAll('.bibliography .ctitle, .bibflow > .heading, .bibrow')].map(line => line.textContent))
/**
 * Pictures are taken only where the environment names a folder for them, so an ordinary run writes
 * none.
 */
const picture = async (name: string) => { if (process.env.PICTURES) await desk.picture(`${process.env.PICTURES}/${name}.png`) }
const typeset = (rows: object, kind = 'book') => desk.run((rows, kind) => {
  const { working, chapters } = window as any
  // The whole `typeset` is replaced, not added to, so rows set by an earlier call do not carry
  // over. The new pour is asked for right after it.
  Object.assign(working.state.book, { typeset: rows, kind })
  chapters.repaginate()
}, rows, kind)

const cited = () => desk.run(async () => {
  const cite = (source: string, page?: string) => ({ source, ...page && { page } })
  // Two citations of one source in a row, a note in the author's own words, another source, and
  // then the first source again: together they call for the full, the repeated and the short form.
  const footnotes = [{ id: 'a', cite: cite('kranich', '4') }, { id: 'b', cite: cite('kranich', '5') }, { id: 'c', runs: [{ t: 'A note.' }] }, { id: 'd', cite: cite('holm', '7') }, { id: 'e', cite: cite('kranich', '6') }]
  // Each paragraph has 9 characters, the mark at offset 9 and 11 more, 21 in all. Other tests
  // count on these places.
  const blocks = footnotes.map(({ id }) => ({ runs: [{ t: 'It snowed' }, { t: '\uFFFC', o: id }, { t: ' all night.' }] }))
  await (window as any).show({ blocks, footnotes })
})

test('each style cites where and how it should, and the list of sources follows', async () => {
  await cited()
  // The first citation is given in full. The second follows directly on the same source and
  // becomes "Ebd.", while the fifth has other notes in between and gets the short title.
  assert.deepEqual(await feet(), [
    '1 Lotte Kranich: Das Eis, München: Beck 2019, S. 4.', '2 Ebd., S. 5.', '3 A note.',
    '4 Pia Holm und Jan Öhler: Zählung der Vögel am winterlichen See, in: Poetica 12 (2021), S. 3–19, hier S. 7.', '5 Kranich, Das Eis, S. 6.',
  ])
  // Each source stands once however often it is cited, and the surname comes first, so Holm is
  // listed before Kranich.
  assert.deepEqual(await leaf(), ['Bibliography', 'Holm, Pia und Öhler, Jan: Zählung der Vögel am winterlichen See, in: Poetica 12 (2021), S. 3–19.', 'Kranich, Lotte: Das Eis, München: Beck 2019.'])
  await picture('german')
  await desk.run(() => { document.querySelector('.bibliography')!.scrollIntoView({ block: 'center' }) })
  await picture('leaf')
  await typeset({ citeStyle: 'apa' })
  // This style cites inside the text, so only the author's own note is left at the foot, and it
  // becomes number 1.
  assert.deepEqual(await feet(), ['1 A note.'])
  assert.deepEqual(await inline(), ['(Kranich, 2019, S. 4)', '(Kranich, 2019, S. 5)', '(Holm & Öhler, 2021, S. 7)', '(Kranich, 2019, S. 6)'])
  await picture('apa')
  await typeset({ citeStyle: 'harvard', sourcesOwnPage: false, sourcesTitle: 'works', sourcesOrder: 'year' }, 'binder')
  assert.deepEqual(await inline(), ['(Kranich 2019, S. 4)', '(Kranich 2019, S. 5)', '(Holm und Öhler 2021, S. 7)', '(Kranich 2019, S. 6)'])
  // By year the source of 2019 comes before that of 2021, the other way round than by name.
  assert.deepEqual((await leaf()).map((line: string | null) => line!.slice(0, 12)), ['Works cited', 'Kranich, L. ', 'Holm, P. und'])
  // Without a page of its own the list goes under the text, and everything fits on one sheet.
  assert.equal(await desk.run(() => (window as any).desk.view.stack.childElementCount), 1)
  await picture('harvard')
})

test('the words of the list of sources are spelled too, and can only be learned', async () => {
  await cited()
  await desk.run(() => {
    const { rooms } = window as any
    document.querySelector('.bibrow')!.scrollIntoView({ block: 'center' })
    rooms.checks.checksSwitched()
  })
  const words = async () => (await desk.run(underMarks, 'waves')).join(' ')
  // The waves are drawn some time after the check is switched, so the test waits for the first
  // path.
  await desk.run(async () => { while (!document.querySelector('.waves path')) await new Promise(done => setTimeout(done, 20)) })
  assert.equal(await words(), 'Beck Beck')
  const rows = await desk.run(async () => {
    // Takes the first piece of text in the last row, since a range that is to enclose one word
    // needs a text node and offsets in it.
    const text = document.createTreeWalker([...document.querySelectorAll('.bibrow')].at(-1)!, NodeFilter.SHOW_TEXT).nextNode() as Text
    const range = document.createRange()
    range.setStart(text, text.data.indexOf('Beck'))
    range.setEnd(text, text.data.indexOf('Beck') + 4)
    const { left, top, width, height } = range.getBoundingClientRect()
    const [clientX, clientY] = [left + width / 2, top + height / 2]
    // The menu is asked for at the middle of the word, because the event carries a point and not
    // the word itself.
    document.elementFromPoint(clientX, clientY)!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, clientX, clientY }))
    while (!document.querySelector('.floating')) await new Promise(done => setTimeout(done, 20))
    return [...document.querySelectorAll('.floating .fl-entry')].slice(0, 2).map(row => row.textContent)
  })
  // The first entry offers to learn the word. "Back" does not come first, as a row of the list
  // cannot be corrected in place.
  assert.match(rows[0]!, /Add to the dictionary/)
  await desk.press('Escape')
})

test('a caret that a pour left on the sheets themselves holds no passage, also where notes stand first', async () => {
  await cited()
  await typeset({}, 'binder')
  const held = await desk.run(() => {
    const { desk, writing } = window as any
    // Places the caret on the element that holds the sheets and not in a paragraph, so there is no
    // block and offset to give, and the answer is null.
    getSelection()!.collapse(desk.view.stack, 0)
    const caret = writing.selectionRange()
    getSelection()!.selectAllChildren(desk.view.stack)
    return [caret, writing.selectionRange()]
  })
  // A selection over all the sheets does hold text, and is cut down to it: from the very start to
  // offset 21, the end of the fifth paragraph.
  assert.deepEqual(held, [null, [[0, 0], [4, 21]]])
})

test('a source that changes or goes elsewhere changes every citation of it, and no text is marked unsaved for it', async () => {
  await cited()
  const change = (list: object[]) => desk.run(async list => {
    // Sets the list first and then tells the page, so that the page finds the new list when it
    // asks again.
    const paged = window as any
    paged.sourcesNow = list
    paged.hear('sources.onChanged')
  }, list)
  const until = (said: string) => desk.run(async said => {
    // Compares the whole line of a note. With a line that never comes this would wait without end.
    while (!(window as any).feet().includes(said)) await new Promise(done => setTimeout(done, 20))
  }, said)
  const was = await desk.run(() => (window as any).sourcesNow)
  await change([{ ...was[0], title: 'Der See' }, was[1]])
  await until('5 Kranich, Der See, S. 6.')
  // With the source gone its three citations remain and show a placeholder, and the note keeps its
  // number.
  await change([was[1]])
  await until('5 [?]')
  assert.equal(await desk.run(() => document.querySelectorAll('.citegone').length), 3)
  // The text itself did not change, only what its citations say, so there is nothing to save.
  assert.equal(await desk.run(() => (window as any).desk.view.dirty), false)
  await change(was)
  await until('5 Kranich, Das Eis, S. 6.')
})

test('a chapter nobody has open is counted again where a source it cites says more now', async () => {
  const counted = (other = 0) => desk.run(async other => {
    const { tree, sheets } = window as any
    const node = tree.chapterTree[1]
    // Waits until the page count is up to date and differs from the one given. With 0 the first
    // real count will do.
    while (!sheets.pagesFresh(node) || node.pages === other) await new Promise(done => setTimeout(done, 20))
    return node.pages as number
  }, other)
  await desk.run(async () => {
    const paged = window as any
    // The two sources alternate, so no citation follows directly on its own source. The later ones
    // therefore show the short title and not "Ebd.", and a longer title makes them longer.
    const footnotes = Array.from({ length: 30 }, (_, at) => ({ id: `f${at}`, cite: { source: at % 2 ? 'kranich' : 'holm' } }))
    const closed = { blocks: footnotes.map(({ id }) => ({ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: id }] })), footnotes }
    // Tells the page which chapters cite a source. Only the closed chapter is named, and only for
    // the source that is about to change.
    paged.answers['sources.usage'] = (_project: string, source: string) => {
      const { id } = paged.tree.chapterTree[1]
      return source === 'kranich' ? [{ book: paged.working.state.book.dir, chapter: id, source }] : []
    }
    await paged.show({ blocks: [{ runs: [{ t: 'Open' }] }] }, closed)
  })
  const before = await counted()
  const was = await desk.run(() => {
    const paged = window as any
    const was = paged.sourcesNow
    // The title grows to 60 times its length in fifteen notes, enough to need more pages.
    paged.sourcesNow = was.map((source: any) => source.id === 'kranich' ? { ...source, title: 'Das Eis '.repeat(60) } : source)
    paged.hear('sources.onChanged')
    return was
  })
  assert.ok(await counted(before) > before)
  await desk.run(was => {
    const paged = window as any
    paged.sourcesNow = was
    paged.hear('sources.onChanged')
  }, was)
})

test('the deeds on a citation are one step each, and none where nothing changes', async () => {
  await cited()
  const steps = () => desk.run(() => (window as any).writing.textUndone().length)
  // The first swap puts in the source that is already there and must leave no step. The other
  // source and the paraphrase make one each, so there are two.
  await desk.run(() => { const { notes, rooms } = window as any; notes.swapCite('b', 'kranich'); notes.swapCite('b', 'amt'); rooms.footnotes.paraphraseCite('e') })
  assert.equal(await steps(), 2)
  const settled = () => desk.run(() => (window as any).strayed())
  assert.equal(await settled(), '')
  // The new source is cited for the first time and stands in full, and the paraphrased note begins
  // with "Vgl."
  assert.deepEqual((await feet()).slice(1, 5).map((line: string) => line.slice(0, 26)), ['2 Landesamt für Zählung: D', '3 A note.', '4 Pia Holm und Jan Öhler: ', '5 Vgl. Kranich, Das Eis, S'])
  // Without the first the second becomes the full reference.
  await desk.run(() => { (window as any).rooms.footnotes.citeOff('a', [0, 9]) })
  assert.equal(await settled(), '')
  assert.match((await feet()).at(-1), /^4 Vgl\. Lotte Kranich: Das Eis, München/)
  // Two steps from before and the removed citation make three undos, which lead back to the
  // chapter as it was laid down.
  await desk.keys('3*Ctrl+z')
  assert.equal(await settled(), '')
  assert.deepEqual((await feet()).map((line: string) => line.slice(0, 12)), ['1 Lotte Kran', '2 Ebd., S. 5', '3 A note.', '4 Pia Holm u', '5 Kranich, D'])
  assert.deepEqual(desk.said, [])
})

test('a citation that moves no line of its own sheet still shortens the next one of its source, overleaf', async () => {
  await desk.run(async () => {
    const paged = window as any
    await paged.show({
      blocks: [{ runs: [{ t: 'Snow' }] }, { image: '0123456789abcdef.png', ratio: '2:3', runs: [{ t: '' }] }, { runs: [{ t: 'Ice' }, { t: '\uFFFC', o: 'a' }] }],
      footnotes: [{ id: 'a', cite: { source: 'kranich' } }],
    })
    while (!paged.sheets.settled()) await new Promise(done => setTimeout(done, 20))
    // Lays a citation behind "Snow", in front of the one that is there. The older one is now the
    // second in a row and has to shrink to "Ebd.", although it stands on another sheet.
    paged.notes.layCitation([0, 4], 'kranich')
    // The wait ends after ten seconds, so sheets that never settle show up in the comparison and
    // do not hang the run.
    for (const end = Date.now() + 10_000; !paged.sheets.settled() && Date.now() < end;) await new Promise(done => setTimeout(done, 20))
  })
  assert.deepEqual((await feet()).map((line: string) => line.slice(0, 15)), ['1 Lotte Kranich', '2 Ebd.'])
  await desk.keys('Escape')
})

test('a citation changed right after paragraphs moved leaves no text off the sheets', async () => {
  const said = 'The old man walked slowly over the bridge and looked for long into the dark water. '
  const cited = [10, 25, 33]
  // The paragraphs have two to five sentences, so moving them shifts the page ends. The marks
  // stand in front of the last sentence, in the paragraphs 10, 25 and 33.
  const blocks = Array.from({ length: 40 }, (_, at) => ({ runs: [{ t: `${at} ${said.repeat(1 + at % 4)}` }, ...cited.includes(at) ? [{ t: '\uFFFC', o: `n${at}` }] : [], { t: said }] }))
  await desk.run(async (blocks, footnotes) => {
    const { sheets, show } = window as any
    await show({ blocks, footnotes })
    // The start has to be fully measured, so that what is unmeasured later comes from the moves
    // alone.
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
  }, blocks, cited.map(at => ({ id: `n${at}`, cite: { source: 'holm' } })))
  await desk.at(30, 0)
  // At once, while the sheets further down still wait to be measured.
  assert.equal(await desk.run(() => {
    const { acts, strayed } = window as any
    // The paragraph with the first citation moves behind the second one, and then one of the
    // citations changes. Both happen in a single call, with no time for the sheets to catch up.
    acts.move(10, 30)
    acts.swap(1, 0)
    return strayed()
  }), '')
})

test('a press opens the line of a note, another one that of the next, and accents land in it', async () => {
  await desk.run(async () => {
    const footnotes = [{ id: 'a', runs: [{ t: 'One' }] }, { id: 'b', runs: [{ t: 'Two' }] }, { id: 'c', cite: { source: 'kranich' } }]
    await (window as any).show({ blocks: footnotes.map(({ id }) => ({ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: id }] })), footnotes })
  })
  const press = async (at: number) => {
    const [x, y] = await desk.run(at => {
      const line = document.querySelectorAll('.footline')[at]
      const range = document.createRange()
      line.scrollIntoView({ block: 'center' })
      range.selectNodeContents(line)
      const { right, top, height } = range.getBoundingClientRect()
      // One pixel inside the right end of the text, so the caret lands behind the last letter. The
      // range measures the words, where the line itself could be wider.
      return [right - 1, top + height / 2]
    }, at)
    await desk.click(x, y)
  }
  await press(0)
  await desk.type('!')
  await press(1)
  await desk.type('?')
  assert.deepEqual((await feet()).slice(0, 2), ['1 One!', '2 Two?'])
  // Only the line that was pressed last can be written in. The first one was closed again by the
  // second press.
  assert.deepEqual(await desk.run(() => [...document.querySelectorAll<HTMLElement>('.footline')].map(line => line.isContentEditable)), [false, true, false])
  // An accent typed with a dead key first appears as an unfinished composition, and the finished
  // letter then takes its place. The line must end up with "é" alone, without the loose accent.
  await desk.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
  await desk.order('Input.insertText', { text: 'é' })
  await desk.type('s')
  assert.deepEqual((await feet()).slice(0, 2), ['1 One!', '2 Two?és'])
  // The stored note has to agree with what the sheet shows.
  assert.equal(await desk.run(() => (window as any).desk.view.openDoc.footnotes[1].runs[0].t), 'Two?és')
  // In front of its like the caret tells which of the two is new.
  await desk.keys('2*ArrowLeft')
  await desk.order('Input.imeSetComposition', { text: 'é', selectionStart: 1, selectionEnd: 1 })
  await desk.order('Input.insertText', { text: 'é' })
  await desk.type('x')
  assert.equal((await feet())[1], '2 Two?éxés')
  // Nowhere to write: the author is back in the text, behind the figure of the note, and stays there at another such press.
  await press(2)
  await desk.type('x')
  await desk.click(...await desk.run(() => {
    const { left, top, width } = document.querySelector('.footbox')!.getBoundingClientRect()
    return [left + width / 2, top + 2] as [number, number]
  }))
  await desk.type('y')
  assert.match((await feet())[2], /^3 Lotte Kranich: Das Eis, München: Beck 2019\.$/)
  assert.deepEqual(await desk.lines(), ['Snow\uFFFC', 'Snow\uFFFCxy', 'Snow\uFFFC'])
})

test('a long list of sources goes on overleaf, on a leaf of its own and under a full page, and the desk rolls to its end', async () => {
  // Two digits each, so that the order by name is also the order by number. Author 00 is not cited
  // at first and is kept for the last part.
  const names = Array.from({ length: 60 }, (_, at) => `Author ${String(at).padStart(2, '0')}`)
  const show = (sentences: number) => desk.run(async (names, sentences) => {
    const footnotes = names.slice(1).map(source => ({ id: source, cite: { source } }))
    await (window as any).show({ blocks: [{ runs: [...footnotes.map(({ id }) => ({ t: '\uFFFC', o: id })), { t: 'It snowed all night. '.repeat(sentences) }] }], footnotes })
  }, names, sentences)
  const was = await desk.run(() => (window as any).sourcesNow)
  await desk.run(async names => {
    const paged = window as any
    paged.sourcesNow = names.map(name => ({ id: name, kind: 'book', authors: [name], year: '2020', title: 'It snowed all night and the lake lay still', subtitle: 'A long winter by the water, told by those who were there' }))
    paged.hear('sources.onChanged')
  }, names)
  await show(70)
  const seen = () => desk.run(() => {
    const { paper, desk: surface } = (window as any).desk.half
    const rows = [...document.querySelectorAll('.bibrow')]
    // A row counts only if it ends within the body of its sheet, with a pixel to spare. A row cut
    // off at the bottom is missing from the names, and the comparison fails.
    const whole = rows.filter(row => row.getBoundingClientRect().bottom <= row.closest('.sheet-body')!.getBoundingClientRect().bottom + 1)
    // The title is parted from its list when nothing follows it on the same sheet.
    const title = document.querySelector('.bibflow > .heading')
    // Rolls to the end before the paper is measured, since the sheets and the paper under them
    // have to end together there.
    surface.scrollTop = surface.scrollHeight
    return {
      names: whole.map(row => row.textContent!.slice(0, 9)), parted: Boolean(title && title.nextElementSibling === null),
      leaves: document.querySelectorAll('.sheet.bibliography').length > 1,
      // The paper takes whole pixels.
      paper: Math.abs(document.querySelector('.stack')!.getBoundingClientRect().bottom - paper.getBoundingClientRect().bottom) <= 1,
    }
  })
  for (const sourcesOwnPage of [true, false]) {
    await typeset({ citeStyle: 'apa', sourcesOwnPage }, 'binder')
    assert.deepEqual(await seen(), { names: names.slice(1), parted: false, leaves: true, paper: true })
    await picture(`long-${sourcesOwnPage}`)
  }
  // A sheet without room for the title and its first row.
  const overleaf = () => desk.run(() => document.querySelector('.bibliography .bibflow > .heading') !== null)
  // Adds eight sentences at a time until the title no longer fits under the text and begins on a
  // sheet of its own. The limit ends the search if that never happens.
  for (let sentences = 70; !await overleaf(); sentences += 8) {
    assert.ok(sentences < 300)
    await show(sentences)
    await typeset({ citeStyle: 'apa', sourcesOwnPage: false }, 'binder')
  }
  // The second round looks again after `bibliographyOn`, which has to leave the same picture.
  for (let times = 0; times < 2; times++) {
    assert.deepEqual(await seen(), { names: names.slice(1), parted: false, leaves: true, paper: true })
    await desk.run(() => { (window as any).rooms.footnotes.bibliographyOn() })
  }
  // One that nobody cited so far.
  await typeset({ citeStyle: 'apa' }, 'binder')
  await desk.run(async () => { await (window as any).show({ blocks: [{ runs: [{ t: 'It snowed.' }] }] }) })
  // Offset 10 is the end of "It snowed.", so the first citation of the chapter, and with it the
  // whole list, comes into being here.
  await desk.run(() => { (window as any).notes.layCitation([0, 10], 'Author 00') })
  assert.equal((await seen()).paper, true)
  await desk.run(was => {
    const paged = window as any
    paged.sourcesNow = was
    paged.hear('sources.onChanged')
  }, was)
})

test('the list stands in an empty document that keeps its place, and fills its sheets, until somebody writes there', async () => {
  const names = Array.from({ length: 90 }, (_, at) => `Author ${String(at).padStart(2, '0')}`)
  const standing = () => desk.run(() => {
    const { tree, desk } = window as any
    const rows = [...desk.view.stack.querySelectorAll('.bibrow')] as HTMLElement[]
    // Under the chapter's own name, on the line where the text would begin.
    const line = desk.view.stack.querySelector('p[data-block]').getBoundingClientRect()
    // Gives the number of rows, of titles, and of pages in the second chapter, and whether the
    // first row starts within half a line of where the text would. Without rows the last one is
    // false.
    return [rows.length, desk.view.stack.querySelectorAll('.ctitle, .bibflow > .heading').length, tree.chapterTree[1].pages, rows.length > 0 && rows[0].getBoundingClientRect().top - line.top < line.height / 2]
  })
  const was = await desk.run(async names => {
    const paged = window as any
    const was = paged.sourcesNow
    paged.sourcesNow = names.map(name => ({ id: name, kind: 'book', authors: [name], year: '2020', title: 'It snowed all night and the lake lay still' }))
    paged.hear('sources.onChanged')
    // The page asks here what the whole book cites, as the empty chapter has no citations of its
    // own.
    paged.answers['sources.cited'] = () => names
    const nothing = { blocks: [{ runs: [{ t: '' }] }] }
    await paged.show({ blocks: [{ runs: [{ t: 'It snowed.' }] }] }, nothing, nothing)
    // Both later chapters are empty, but only this one gets the name of a list of sources, so the
    // third has to stay without rows.
    paged.tree.chapterTree[1].title = 'Literaturverzeichnis'
    await paged.click(paged.tree.chapterTree[1].id)
    await paged.chapters.showing
    paged.desk.view.stack.focus()
    paged.writing.setCursor([0, 0])
    return was
  }, names)
  const [rows, heads, pages, lies] = await standing()
  // One title means that the chapter's own name serves as the heading and the list brings no
  // second one.
  assert.deepEqual([rows, heads, lies], [90, 1, true])
  assert.ok(pages > 1)
  await picture('place')
  // A single letter drives the list out and the chapter shrinks to one page. Taking the letter
  // away brings back the same rows and pages.
  await desk.keys('«S»')
  assert.deepEqual(await standing(), [0, 1, 1, false])
  await desk.keys('Backspace')
  assert.deepEqual(await standing(), [90, 1, pages, true])
  await desk.run(async () => {
    const { tree, click, chapters } = window as any
    await click(tree.chapterTree[2].id)
    await chapters.showing
  })
  assert.equal((await standing())[0], 0)
  // Its sheets are counted again, though nobody has it open, where the chapters cite more or less than before.
  await desk.run(async names => {
    const { answers, tree, click } = window as any
    // With three sources the list fits on one page. The first chapter is opened meanwhile, so the
    // new count must reach a chapter that is not on the desk.
    answers['sources.cited'] = () => names.slice(0, 3)
    await click(tree.chapterTree[0].id)
    while (tree.chapterTree[1].pages !== 1) await new Promise(done => setTimeout(done, 20))
  }, names)
  await desk.run(was => {
    const paged = window as any
    // The answer goes back to none as well, or later tests would still be told of these names.
    paged.answers['sources.cited'] = () => []
    paged.sourcesNow = was
    paged.hear('sources.onChanged')
  }, was)
})

test('the last sheet of a long chapter keeps its text above the list that follows it, however far off it lies', async () => {
  await desk.run(async () => {
    const paged = window as any
    await paged.show({
      blocks: [{ runs: [{ t: 'Snow' }, { t: '\uFFFC', o: 'a' }] }, ...Array.from({ length: 220 }, () => ({ runs: [{ t: 'It snowed all night. '.repeat(20) }] }))],
      footnotes: [{ id: 'a', cite: { source: 'kranich' } }],
    })
  })
  // The list follows the text directly, so the last sheet of the chapter holds both.
  await typeset({ sourcesOwnPage: false }, 'binder')
  await desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 20)) })
  await desk.keys('Enter')
  // Waits until more than twenty sheets far from the caret have been emptied. Only then does it
  // mean something that the last one still has its text.
  await until('sheets that stand empty', () => desk.run(() => document.querySelectorAll('.stack > .far').length > 20))
  assert.deepEqual(await desk.run(() => {
    const { pages, stack } = (window as any).desk.view
    // `pages` counts the sheets of the text, so this is the one where the chapter ends and the
    // list begins. It must show a paragraph and the single source together.
    const last = stack.children[pages.length - 1]
    return [pages.length > 40, last.querySelector('p[data-block]') !== null, last.querySelectorAll('.bibrow').length]
  }), [true, true, 1])
})
