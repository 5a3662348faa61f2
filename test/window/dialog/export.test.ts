/*
 * Checks the export dialog in one shared page: which options a format offers, what the card counts
 * and what the answer contains. Each scene begins with show, which lays the given fields over a
 * complete default spec, reloads the page and waits. The tests then click by visible label and
 * read texts back, so language and wording are part of what they check. The answer is taken from
 * the done row in told.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { FORMATS } from '../../../src/common/export'
import { until } from '../../kit/hands'
import type { Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'
import { openDialog } from './page'

declare const told: unknown[][]

let page: Sheet
before(async () => { page = await openDialog() })
after(() => page.close())

const ADDED = { id: 'quire/print', owner: 'quire', label: 'Quire', icon: 'print', title: 'Quire & Co' }
/**
 * Morning and Evening are printed and have 1,004 words together; the untitled one has 30 and is
 * left out at first. The total of 1,034 is the words value in show.
 */
const LIST = [{ id: 'a', title: 'Morning', words: 1000, unprinted: false }, { id: 'b', title: '', words: 30, unprinted: true }, { id: 'c', title: 'Evening', words: 4, unprinted: false }]

async function show(spec: object = {}, settings: object = {}): Promise<void> {
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() }, {
    spec: {
      kind: 'export', of: 'book', title: 'Snow', chapters: 3, words: 1034, selection: { chapters: 2, words: 700 }, open: { chapters: 1, words: 400 }, pageFormat: 'large', pageSize: null, hasCover: true, outlineFigures: false, hasSelection: true, hasOpen: true, list: null,
      formats: [...FORMATS, ADDED], ...spec,
    },
    settings: { lang: 'en', ...settings },
  })
  // Waits for the focus as well as the height, so that a click or a focus set by a test is not
  // overtaken by the dialog's own.
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready') && document.activeElement !== document.body).catch(() => false))
}
/**
 * Returns one text per match with line breaks and runs of blanks made into single spaces, so a
 * label that wraps still compares equal.
 */
const read = (selector: string) => page.run(wanted => [...document.querySelectorAll<HTMLElement>(wanted)].map(one => one.innerText.replace(/\s+/g, ' ').trim()), selector)
/**
 * Clicks one label after the other in the given order. A label fits if it is the element's whole
 * text or that of its last child, and the first match in the document wins. One that is not found
 * throws in the page, so a misspelt label does not pass unnoticed.
 */
const press = async (...labels: string[]) => {
  for (const label of labels) await page.run(label => {
    const one = [...document.querySelectorAll<HTMLElement>('button, label')].find(one => one.innerText.replace(/\s+/g, ' ').trim() === label || one.lastElementChild?.textContent === label)
    if (!one) throw new Error(`nothing is called "${label}"`)
    one.click()
  }, label)
}
/** The ticks and choices that stand below the formats and the scope. */
const options = async () => (await read('.dlg-content > .tickrow, .dlg-content > .fieldrow > .fieldname')).filter(name => !['Format', 'Scope'].includes(name)).join(', ')
/**
 * Presses the English label, so it is of no use in a German dialog; the German scene below presses
 * its own and waits in the same way.
 */
const answered = async () => { await press('Export'); return await until('an answer', () => page.run(() => told.find(([kind]) => kind === 'done')?.[1])) as Record<string, unknown> }

test('on a low screen the buttons stay in reach, and cover no choice that has the focus', async () => {
  await show({ list: LIST, outlineFigures: true })
  // Top and bottom of three boxes: the row of the bibliography, the bar of buttons and the
  // confirming button.
  const bottoms = () => page.run(() => ['.tickrow:has(#ex-bibliography)', '.dlg-buttons', '.btn.primary'].map(part => document.querySelector(part)!.getBoundingClientRect()).map(({ top, bottom }) => [top, bottom]))
  const [[choice], [, end], [, button]] = await bottoms()
  // The choice begins below 600, out of sight, while the bar ends exactly at 600 and its button
  // lies above that.
  assert.deepEqual([choice > 600, end, button < 600], [true, 600, true])
  await page.run(() => document.getElementById('ex-bibliography')!.focus())
  const [[, rolled], [buttons]] = await bottoms()
  // Focusing has rolled the choice up, and it must end no lower than where the bar begins;
  // otherwise the bar would cover it.
  assert.ok(rolled <= buttons, `${rolled} above ${buttons}`)
})

test('each format asks for what it can do, and nothing else', async () => {
  // The key order counts: it is compared with the order of the formats on screen. With
  // outlineFigures the PDF asks for two more lists, and the binder has no EPUB.
  for (const [spec, expected] of [
    [{ outlineFigures: true }, {
      PDF: 'Title page, Contents, List of figures, List of tables, Bibliography', Word: 'Title page, Contents, Bibliography, The form', 'Rich Text': 'Title page, Bibliography, The form',
      EPUB: 'Bibliography, Use the cover', Markdown: 'Split up', HTML: 'Bibliography', Text: 'Split up', Quire: 'Bibliography',
    }],
    [{ of: 'binder', hasCover: false }, { PDF: 'Contents, Bibliography', Word: 'Contents, Bibliography, The form', 'Rich Text': 'Bibliography, The form', Markdown: 'Split up', HTML: 'Bibliography', Text: 'Split up', Quire: 'Bibliography' }],
  ] as const) {
    await show(spec)
    assert.deepEqual(await read('.format > :last-child'), Object.keys(expected))
    for (const [format, asked] of Object.entries(expected)) {
      await press(format)
      assert.equal(await options(), asked, format)
    }
    // The add-on's format is the last one pressed by the loop, so its explanation is the one on
    // show.
    assert.deepEqual(await read('.said'), ['A format from the add-on Quire & Co. The add-on decides what goes into the file.'])
  }
  await show({}, { mode: 'dark' })
  assert.deepEqual(await inaccessible(page), [])
})

test('the card counts what goes out, and the answer names it', async () => {
  await show({ list: LIST })
  const facts = async () => (await read('.facts'))[0]
  // 1,000 and 4 words; the unprinted document is not counted.
  assert.equal(await facts(), '2 documents · 1,004 words · Large format')
  await press('The selection')
  // The number now comes from the selection in the spec, not from the list.
  assert.equal(await facts(), '2 documents · 700 words · Large format')
  await press('The open document')
  assert.equal(await facts(), 'One document · 400 words · Large format')
  // Back to the whole book, where the three clicks turn each row around: the untitled one comes
  // in, the two others go out, and 30 words are left.
  await press('The whole book', 'Untitled not printed', 'Morning', 'Evening')
  assert.equal(await facts(), 'One document · 30 words · Large format')
  await press('Word', 'Contents', 'As in the book', 'The selection')
  assert.equal(await options(), 'Title page, Contents, Bibliography, The form')
  const selection = await answered()
  // The ticks made for the whole book do not reach the answer once the selection is the scope:
  // picked is null. The title page is off here although no click touched it.
  assert.deepEqual([selection.picked, selection.scope, selection.titlePage, selection.form, selection.contents], [null, 'selection', false, 'book', true])

  await show({ list: LIST, sourcesTitle: 'works' }, { lang: 'de' })
  await press('EPUB')
  // The page format is gone from the card for an EPUB, and German puts a point between the
  // thousands.
  assert.equal(await facts(), '2 Dokumente · 1.004 Wörter')
  await press('Morning', 'Evening', 'Exportieren')
  const answer = await until('an answer', () => page.run(() => told.find(([kind]) => kind === 'done')?.[1])) as Record<string, unknown>
  // With both printed documents ticked off, picked is an empty list and not null, which stands for
  // no choice among documents. The comparison is strict, so a field more or less fails too. The
  // headings travel along in the dialog's language, and works has become Zitierte Werke.
  assert.deepEqual(answer, {
    format: 'epub', scope: 'book', titlePage: true, contents: false, figures: false, tables: false, bibliography: false, form: 'edit', cover: true, split: 'one', picked: [],
    label: 'EPUB', sourcesHead: 'Zitierte Werke', figureWord: 'Abb.', tableWord: 'Tab.', contentsHead: 'Inhalt', contentsWait: 'Dieses Feld aktualisieren, um das Inhaltsverzeichnis zu erzeugen (F9).',
  })
})

test('every choice can be read whole, in German too', async () => {
  for (const of of ['book', 'binder']) {
    await show({ of }, { lang: 'de' })
    // A label wider than its button is kept by its text, and one that fits vanishes as an empty
    // list, so a failure names the words that are cut.
    assert.deepEqual(await page.run(() => [...document.querySelectorAll<HTMLElement>('.seg > button')].flatMap(one => one.scrollWidth > one.clientWidth ? one.innerText : [])), [], of)
  }
})
