/*
 * Pours whole books onto sheets in a page and checks where they break, what the lists name and
 * which numbers and heads the sheets bear. `pour` hands chapters, documents and pictures to the
 * page and returns its answer; `seen` then describes every sheet in order, and `sound` expects the
 * page to report no faults. Each `pour` is followed by the reading of its own result, since the
 * page is shared by all tests. The first test also opens the desk's window, to compare both line
 * by line.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Doc } from '../../../src/common/editor'
import type { Poured } from '../../../src/common/export'
import { shippedFaces } from '../../../src/common/faces'
import { everything, GONE } from '../../main/export/everything'
import { openSheet, type Sheet } from '../../kit/sheet'
import { openWindow } from '../desk/page'
import { motley, novel } from '../pour/chapters'
import { linesOnSheets } from './lines'

let page: Sheet
before(async () => { page = await openSheet('test/window/export/fixture.ts', undefined, '<div class="stack"></div>') })
after(() => page.close())

const chapter = (id: string, more = {}) => ({ id, title: `Title ${id}`, unnumbered: false, role: null, titled: false, arabic: false, ...more })
/**
 * What a spec leaves out: no title page and no lists, so a test names only what it is about.
 */
const NOTHING = { titlePage: false, contents: false, figures: false, tables: false, bibliography: false, sources: [], lang: 'en', bookDir: '/book' }
const BOOK = { author: 'Ada', title: 'Snow', kind: 'book', pageFormat: 'paperback', languages: ['de-DE'] } as const
/**
 * The spec is spread last and can replace the book as a whole, but single fields of BOOK have to
 * be spread by the caller.
 */
const pour = (spec: object, docs: Record<string, Doc>, pictures: Record<string, string> = {}) =>
  page.run((spec, docs, pictures) => (window as any).pour(spec, docs, pictures) as Promise<Poured>, { ...NOTHING, book: BOOK, ...spec }, docs, pictures)
const seen = () => page.run(() => (window as any).seen() as { kind: string; folio: string; head: string; rows: [string, string][] }[])
const sound = async () => assert.deepEqual(await page.run(() => (window as any).faults()), [])

test('the book breaks where the desk does, line by line', async () => {
  const docs = [motley(5, 40), novel(2, 3000)]
  const desk = await openWindow()
  try {
    const poured = await desk.run(async (docs, faces) => {
      const { lay, working, open, chapters, volumes, answers, hear } = window as any
      // The desk gets the shipped faces and is told that they changed, so that its lines are not
      // measured with others than the book's.
      answers['fonts.entries'] = () => faces
      hear('fonts.onChanged')
      const ids = lay('A', docs)
      const { record } = volumes.get('/Winter/A')
      // Changes the record in place and returns it at the end, so the book is poured with the very
      // format and typesetting that the desk was given.
      Object.assign(record, { pageFormat: 'hardcover', typeset: { align: 'justify', orphans: true, dropCap: true, bookSize: 10.5 } })
      await working.rooms.shelf.reloadBooks()
      await open('A')
      await chapters.showing
      return { ids, record }
    }, docs, shippedFaces())
    for (const [at, id] of poured.ids.entries()) {
      await desk.run(async id => {
        const { click, chapters, sheets, desk } = window as any
        await click(id)
        await chapters.showing
        // Reading earlier could catch the chapter before or sheets that are still being laid.
        while (desk.view.shownId !== id || !sheets.settled()) await new Promise(done => setTimeout(done, 20))
      }, id)
      const wanted = await desk.run(linesOnSheets)
      await pour({ book: { ...poured.record, author: '' }, chapters: [chapter(id, { title: `A ${at + 1}` })] }, { [id]: docs[at] })
      // The same function reads both pages, so a difference can only come from the layout.
      const got = await page.run(linesOnSheets)
      // A sheet that the poured book lacks counts as different, because its missing lines never
      // equal a string.
      const differs = wanted.findIndex((lines, sheet) => lines.join('\n') !== got[sheet]?.join('\n'))
      // Without a difference the index is -1 and both lookups give undefined. With one, the
      // failure shows the lines of both sheets and not just a number.
      assert.deepEqual([differs, got[differs]], [-1, wanted[differs]])
      // The search runs over the desk's sheets only, so surplus ones in the book show up just
      // here.
      assert.equal(got.length, wanted.length)
      // Two empty readings would agree as well; this makes sure there was something to compare.
      assert.ok(wanted.flat().length > 200, 'the desk shows its sheets')
    }
  } finally {
    // The desk is closed even when a comparison fails; otherwise its window would stay open.
    await desk.close()
  }
})

test('every list names the page that its link leads to, whatever stands in front of it', async () => {
  const headed = (id: string): Doc => {
    const doc = novel(id.charCodeAt(0), 500)
    // Twelve headings in each of eight documents, each too long for a line, make the contents run
    // over several sheets that push every page number back.
    doc.blocks.splice(1, 0, ...Array.from({ length: 12 }, (_, at) => ({ form: 'h2' as const, runs: [{ t: `Heading ${at} of ${id} that goes on for longer than one line of the contents can hold` }] })))
    return doc
  }
  const ids = [...'abcdefgh']
  const docs = Object.fromEntries(ids.map(id => [id, headed(id)]))
  // `opens` lists where the first three chapters begin. A chapter takes five sheets: 1, 6, 11. On
  // right-hand pages, behind a title page, the first runs from 3 to 7; sheet 8 is left over, so
  // the next opens on 9. With null only the rules below are checked.
  for (const [typeset, arabic, front, opens] of [
    [{}, '', {}, '1 6 11'],
    [{ chapterOpens: 'recto' }, '', { titlePage: true }, '3 9 15'],
    [{ outlineHeads: true }, '', { titlePage: true, contents: true }, null],
    [{ chapterOpens: 'recto' }, 'b', { titlePage: true, contents: true }, null],
  ] as const) {
    // Ids run from a to h, so 'z' is reached by none of them; with 'b' every chapter but the first
    // is marked as arabic.
    const { sheets } = await pour({
      ...front, book: { ...BOOK, typeset: { runhead: 'both', ...typeset } }, chapters: ids.map(id => chapter(id, { arabic: id >= (arabic || 'z') })),
    }, docs) as { sheets: number }
    await sound()
    const read = await seen()
    assert.equal(read.length, sheets)
    // Counted from 1, like pages, so a right-hand page has an odd place.
    const opening = read.flatMap(({ kind }, at) => kind === 'opens' ? [at + 1] : [])
    if (opens) assert.equal(opening.slice(0, 3).join(' '), opens)
    if ('chapterOpens' in typeset) assert.ok(opening.every(place => place % 2))
    if ('contents' in front) assert.ok(read.filter(({ kind }) => kind === 'contents').length > 3)
    if (arabic) {
      // The second chapter is the first arabic one and starts again at 1, however many sheets lie
      // in front. What comes before it is counted in Roman numerals.
      assert.equal(read[opening[1] - 1].folio, '1')
      assert.deepEqual(read.slice(0, 3).map(({ folio }) => folio), ['i', 'ii', 'iii'])
    }
    // The book's title on the left, the chapter's on the right, and none over what has a head of its own.
    for (const [at, { kind, head }] of read.entries()) assert.match(head, kind ? /^$/ : at % 2 ? /^Snow$/ : /^Title [a-h]$/)
  }
})

test('no word over a chapter, a list or on the title leaf is broken or leaves its sheet', async () => {
  // One title has a single very long word, the other many words at a very large size; they strain
  // the width and the height of the leaf.
  for (const [title, typeset] of [['Das Schneeglöckchenmärchenbuch', { headSize: 28 }], ['Was der Regen in jener Nacht am Fluss von den Wegen und Gärten übrig ließ', { bookSize: 24, headSize: 48 }]] as const) {
    const spec = { book: { ...BOOK, title, subtitle: 'Ein Bericht', typeset }, chapters: [chapter('a', { title: 'Eine Weihnachtsgeschichte' })], titlePage: true, contents: true }
    await pour(spec, { a: novel(1, 20) })
    const faults = await page.run(() => [...document.querySelectorAll('.booktitle, .ctitle')].flatMap(line => {
      const sheet = line.closest('.sheet')!.getBoundingClientRect()
      const range = document.createRange()
      // The offsets of a match are used in the line's first child, which requires the title to be
      // one unbroken text node.
      return [...line.textContent!.matchAll(/\S+/g)].flatMap(({ 0: word, index }) => {
        range.setStart(line.firstChild!, index)
        range.setEnd(line.firstChild!, index + word.length)
        // A range gives one box for each line it touches, so a second box means that the word was
        // broken.
        const [box, ...more] = range.getClientRects()
        return more.length ? `${word} is broken` : box.left < sheet.left || box.right > sheet.right || box.top < sheet.top || box.bottom > sheet.bottom ? `${word} is out` : []
      })
    }))
    assert.deepEqual(faults, [])
  }
})

test('a long list of sources is whole, on leaves of its own or from under the text on', async () => {
  const sources = Array.from({ length: 90 }, (_, at) => ({ id: `s${at}`, kind: 'book', authors: [`Name ${at}, Ann`], year: '2019', title: 'A title that takes its room on the line and on the next one' }))
  // One run for each source: an object character whose `o` leads to a footnote, which in turn
  // cites the source by its id.
  const doc: Doc = {
    blocks: [{ runs: sources.map(({ id }) => ({ t: '\uFFFC', o: id })) }, { runs: [{ t: 'The end.' }] }], notes: [], textures: [],
    footnotes: sources.map(({ id }) => ({ id, cite: { source: id } })),
  }
  // The first book puts its sources on leaves of their own by default; the second switches that
  // off, and the list follows under the text.
  for (const [book, leaves] of [[BOOK, 'bibliography'], [{ ...BOOK, kind: 'binder', pageFormat: 'a5', typeset: { sourcesOwnPage: false, citeStyle: 'apa' } }, '']] as const) {
    await pour({ book, chapters: [chapter('a')], sources, bibliography: true }, { a: doc })
    await sound()
    const rows = await page.run(() => [...document.querySelectorAll('.bibrow')].map(row => /Name \d+/.exec(row.textContent!)![0]))
    // 90 different names show that none is missing, and 90 rows in all that none stands there
    // twice.
    assert.equal(new Set(rows).size, 90)
    assert.equal(rows.length, 90)
    // The heading has to appear exactly once, even where the list runs over several sheets.
    const names = await page.run(() => [...document.querySelectorAll('.bibliography .ctitle, .bibflow > .heading')].map(head => [head.textContent, head.closest('.sheet')!.className.includes('bibliography')]))
    assert.deepEqual(names, [['Bibliography', leaves !== '']])
  }
})

test('a list is laid once, where an empty document keeps its place, under the name and the numbers of the paper', async () => {
  // Empty text and a lone blank both count as nothing written.
  const nothing: Doc = { blocks: [{ runs: [{ t: '' }] }, { runs: [{ t: ' ' }] }], notes: [], textures: [], footnotes: [] }
  const sources = Array.from({ length: 60 }, (_, at) => ({ id: `s${at}`, kind: 'book', authors: [`Name ${at}, Ann`], year: '2019', title: 'A title that takes its room on the line and on the next one' }))
  const body: Doc = {
    ...nothing, blocks: [...Array.from({ length: 70 }, (_, at) => ({ form: 'h1' as const, runs: [{ t: `Part ${at}` }] })), { runs: sources.map(({ id }) => ({ t: '\uFFFC', o: id })) }],
    footnotes: sources.map(({ id }) => ({ id, cite: { source: id } })),
  }
  const docs = { cover: novel(1, 20), lists: nothing, body, works: nothing, oath: novel(2, 20) }
  // “Inhaltsverzeichnis” and “Bibliography” are the empty documents whose places the two lists
  // take, under those titles.
  const titles = { cover: 'Cover', lists: 'Inhaltsverzeichnis', body: 'Main part', works: 'Bibliography', oath: 'Declaration' }
  const chapters = Object.entries(titles).map(([id, title]) => chapter(id, { title, titled: true, unnumbered: id !== 'body', arabic: id === 'body' }))
  for (const outlineHeads of [false, true]) {
    const book = { ...BOOK, kind: 'binder', pageFormat: 'a4', typeset: { outlineHeads, chapterOpens: 'recto', citeStyle: 'apa' } }
    await pour({ book, chapters, sources, contents: true, bibliography: true }, docs)
    await sound()
    const read = await seen()
    const rows = read.flatMap(({ rows }) => rows.map(([title]) => title))
    // The contents do not list themselves, so “Main part” follows right after “Cover”. Number and
    // title are read without a gap, as in “1.1Part 0”.
    assert.deepEqual([...rows.slice(0, 3), ...rows.slice(-2)], ['Cover', 'Main part', outlineHeads ? '1.1Part 0' : 'Part 0', 'Bibliography', 'Declaration'])
    // Only the documents' own titles are marked; a list laid a second time would add one.
    assert.deepEqual(await page.run(() => (window as any).marks()), Object.values(titles))
    // Both are longer than one sheet, and what opens on a right-hand page still does.
    const kinds = read.map(({ kind }) => kind || 'more').filter(kind => kind !== 'vakat')
    // Neighbours of the same kind are drawn together and blank sheets left out. The first sheet of
    // a list in a document's place counts as 'opens', so cover and contents begin with a single
    // 'opens' here.
    assert.equal(kinds.filter((kind, at) => kind !== kinds[at - 1]).join(' '), 'opens contents opens more opens bibliography opens')
    // Here the count starts at 0, so right-hand pages are the even ones.
    assert.ok(read.every(({ kind }, at) => kind !== 'opens' || at % 2 === 0))
    assert.equal(await page.run(() => document.querySelectorAll('.bibrow').length), 60)
  }
  // Whoever writes in such a document has a document like any other.
  await pour({ chapters, sources, contents: true, bibliography: true }, { ...docs, lists: novel(3, 20), works: novel(4, 20) })
  // With text in both documents the lists are laid on their own again, the contents in front and
  // the bibliography at the end, beside the documents of similar name.
  assert.deepEqual(await page.run(() => (window as any).marks()), ['Contents', ...Object.values(titles), 'Bibliography'])
})

test('a book that has everything: its marks, its pictures, and what is missing', async () => {
  const { chapters, docs, book, sources, pictures } = everything()
  // Pictures travel into the page as base64 text, keyed by their file names.
  const files = Object.fromEntries(pictures.map(({ name, data }) => [name, Buffer.from(data).toString('base64')]))
  // The bibliography is asked for in the spec instead of being passed as a chapter.
  const entries = chapters.filter(({ id }) => id !== 'bibliography').map(({ doc: _doc, number: _number, ...entry }) => entry)
  const spec = { book, sources, chapters: entries, titlePage: true, contents: true, figures: true, tables: true, bibliography: true }
  const answer = await pour(spec, docs, files) as { missing: number }
  assert.equal(answer.missing, 1, `${GONE} alone is gone`)
  await sound()
  assert.deepEqual((await page.run(() => (window as any).marks())).slice(0, 6), ['Tides & Times', 'Contents', 'List of figures', 'List of tables', 'Before the Tide', 'Salt & <Harbour>\u000B'])
  const rows = (await seen()).flatMap(({ rows }) => rows.map(([title]) => title))
  // The third figure has no caption, so its row is the number alone.
  assert.deepEqual(rows.filter(title => /^(Fig|Tab)\./.test(title)).slice(0, 3), ['Fig. 4.1A picture in the middle', 'Fig. 4.2A wide one, "quoted"', 'Fig. 4.3'])
  assert.ok(rows.includes('1.1Morning') && rows.every(Boolean) && rows.includes('But a heading'))
  assert.equal((await page.run(() => (window as any).marks()))[6], 'But a heading')
  // What is left out takes no room and no number, and a link to a chapter that stays at home is text.
  assert.deepEqual(await page.run(() => [document.body.innerText.includes('left out'), [...document.querySelectorAll('.chapterlink')].map(link => link.getAttribute('href'))]), [false, ['#lists', null]])

  // None of these pictures is handed over. “a.png” is used twice but counted once, which makes two
  // missing.
  const twice = { blocks: ['a.png', 'b.png', 'a.png'].map(image => ({ image, runs: [{ t: '' }] })), notes: [], textures: [], footnotes: [] }
  assert.equal((await pour({ chapters: [chapter('a')] }, { a: twice }) as { missing: number }).missing, 2)

  await pour({ chapters: [chapter('a')] }, { a: { ...twice, blocks: [{ runs: [{ t: 'See www.tides.org/a, please.' }] }] } })
  // The address gets its https in the link but not in the text, and the comma behind it stays
  // outside.
  assert.deepEqual(await page.run(() => [...document.querySelectorAll<HTMLAnchorElement>('.stack a')].map(({ href, textContent }) => [href, textContent])), [['https://www.tides.org/a', 'www.tides.org/a']])

  // A document that can't be read stops the whole book, and the answer names the chapter by id and
  // title instead of throwing.
  const { error } = await pour(spec, { ...docs, lists: undefined as unknown as Doc }) as { error: object }
  assert.deepEqual(error, { code: 'unreadable', id: 'lists', title: 'What to Carry' })
  assert.deepEqual(await pour({ chapters: [] }, {}), { error: { code: 'empty' } })
})
