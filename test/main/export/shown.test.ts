/*
 * Lays out the HTML and EPUB exports in a real browser page of 360 by 480 pixels and measures what
 * comes of it. One page is opened for all tests, and each show replaces its whole document, so
 * measuring has to follow the show it belongs to. An EPUB is first unpacked into a single HTML
 * page, so both formats pass through the same checks.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { ANCHOR, CELL, type Block, type Doc } from '../../../src/common/editor'
import { epub } from '../../../src/main/export/formats/epub'
import { html } from '../../../src/main/export/formats/html'
import type { Writing } from '../../../src/main/export/formats/shared'
import { unzip } from '../../../src/main/files'
import { openSheet, type Sheet } from '../../kit/sheet'

// What a reader sees of the formats without paper, on a telephone.

let page: Sheet
before(async () => { page = await openSheet('test/kit/empty.ts', { width: 360, height: 480 }) })
after(() => page.close())

/**
 * At 600 pixels it is taller than the window, so it fits only if the style scales it down.
 */
const PICTURE = 'data:image/svg+xml,%3Csvg xmlns=%22http://www.w3.org/2000/svg%22 width=%22200%22 height=%22600%22/%3E'
const writing = (doc: Partial<Doc>): Writing => ({
  chapters: [{ id: 'a', title: 'Kai', number: 1, unnumbered: false, role: null, titled: false, arabic: false, doc: { blocks: [], notes: [], textures: [], footnotes: [], ...doc } }],
  book: null, plan: null, pictures: [{ name: 'tall.png', href: PICTURE, extension: '.png', data: new Uint8Array(), wide: 200, high: 600 }],
})

/** A chapter in the style of its package. */
function packed(written: Writing): string {
  // The chapter's body and the style sheet are taken from the package. The picture's file name is
  // replaced by its data address, since nothing serves the package's files to the page.
  const read = unzip(epub(written))
  assert.ok('files' in read)
  const file = (name: string) => String(Buffer.from(read.files.get(`OEBPS/${name}`)!))
  return `<html lang="de"><style>${file('style.css')}</style>${/<body>([^]*)<\/body>/.exec(file('ch001.xhtml'))![1].replace('tall.png', PICTURE)}`
}
/**
 * The function runs inside the page and cannot see variables of the test, so the markup is passed
 * as an argument. The font rule is put before the document's own styles, and the returned promise
 * waits for the font, without which the measured widths could be those of another.
 */
const show = (markup: string) => page.run(markup => {
  document.open()
  document.write(markup)
  document.close()
  return document.fonts.load('16px Tinos')
}, markup.replace('<style>', '<link rel="stylesheet" href="/fonts/faces.css"><style>html { font-family: Tinos }\n'))

test('nothing runs past the edge of a telephone, and a tall picture stands on one page with its line', async () => {
  const long = 'https://de.wikipedia.org/wiki/Liste_der_denkmalgesch%C3%BCtzten_Objekte_in_Hamburg'
  const cells = ['Fahrzeug', 'Geschwindigkeit', 'Durchschnitt', 'Bemerkungen', 'Lastwagen', 'achtzig', 'fünfundsechzig', 'Zusammenfassung', 'Rad', 'zehn', 'neun', 'gut']
  // The address has no spaces to break at. It is tried in a plain paragraph, a heading, a deeply
  // indented list item, a quote and also in the note.
  const shapes: Partial<Block>[] = [{}, { form: 'h1' }, { form: 'ul', depth: 4 }, { form: 'quote' }]
  const doc: Partial<Doc> = {
    blocks: [
      ...shapes.map(shape => ({ ...shape, runs: [{ t: long }] })), { runs: [{ t: 'Siehe' }, { t: ANCHOR, o: 'n' }] },
      { form: 'table', cols: 4, runs: [{ t: cells.join(CELL) }] }, { image: 'tall.png', source: 'Ein Turm', runs: [{ t: '' }] },
    ],
    footnotes: [{ id: 'n', runs: [{ t: long }] }],
  }
  for (const markup of [packed(writing(doc)), html(writing(doc))]) {
    await show(markup)
    if (process.env.PICTURES) await page.picture(`${process.env.PICTURES}/shown${markup.length}.png`, { x: 0, y: 0, width: 360, height: 1800 })
    // The first number is how far the content reaches beyond the window, the second runs from the
    // top of the picture to the bottom of its line, and the third is 0 when both are equally wide.
    const [past, high, narrow] = await page.run(() => {
      const [picture, line] = ['img', '.picture .source'].map(name => document.querySelector(name)!.getBoundingClientRect())
      return [document.documentElement.scrollWidth - innerWidth, line.bottom - picture.top, line.width - picture.width]
    })
    assert.ok(past <= 0, `${past} pixels lie beyond the edge`)
    // 480 is the height of the window, so anything less lets the picture and its line be seen
    // together.
    assert.ok(high < 480 && narrow === 0, `the picture and its line are ${high} pixels high`)
  }
})

test('a long text leaves the words beside it whole', async () => {
  // Nine sentences in one column press for all the width there is, which could squeeze the short
  // column until its words break.
  await show(html(writing({ blocks: [{ form: 'table', cols: 2, runs: [{ t: ['Name', 'Was', 'Johannes', 'Er fuhr den ganzen Tag am Hafen entlang. '.repeat(9)].join(CELL) }] }] })))
  // A range over text gives one rectangle for each line it takes up, so a broken word would count
  // as two or more.
  const lines = await page.run(() => {
    const range = document.createRange()
    range.selectNodeContents(document.querySelector('td')!)
    return range.getClientRects().length
  })
  assert.equal(lines, 1)
})
