/*
 * Puts an invented add-on's rows into the wide view of the volume dialog and works them like a
 * user: by switch, buttons, list and fields, with undo and with the search. Both tests ask the
 * same question and share the page that is opened before them. What is on the screen is compared
 * as visible words, and what is handed over at the end is read from the tune report.
 */
import { deepEqual, equal, match } from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { inaccessible } from '../../page/checkaxe'
import { answered, click, focused, of, openPage, page, press, read, retype, settled, UHR, undo, wide } from './page'

// The rows that an add-on brings into the volume dialog.

before(openPage)
after(() => page.close())

const options = [{ value: 'few', label: 'Few' }, { value: 'many', label: 'Many' }]
/**
 * The groups are mixed here on purpose: rows without a group are shown first, then Names and
 * Looks, each with its rows gathered.
 */
const ROWS = [
  { id: 'loud', type: 'switch', label: 'Loud', hint: 'Says every name aloud.', default: false },
  { id: 'count', type: 'number', label: 'Most names', group: 'Names', min: 1, max: 40, default: 12 },
  { id: 'how', type: 'segment', label: 'Marks', group: 'Looks', options: [...options, { value: 'all', label: 'Every name of the whole long series' }, { value: 'own', label: 'Only those the author marks by hand' }], default: 'few' },
  { id: 'kind', type: 'select', label: 'Kind', options, default: 'few' },
  { id: 'motto', type: 'text', label: 'Motto', group: 'Names', default: '' },
]
/**
 * The stored count of 15 differs from the default of 12, so this row counts as changed from the
 * start.
 */
const QUESTION = { book: UHR, categories: [{ id: 'page' }, { id: 'my.cast/book', owner: 'my.cast', title: 'The cast', addon: 'Cast of characters', rows: ROWS }], addonValues: { 'my.cast': { count: 15 } } }
const PART = '"my.cast/book"'
/**
 * The dot and the slash in such an id would mean something else in a selector, so both are
 * escaped.
 */
const id = (key: string) => `#ts-my\\.cast\\/${key}`
/**
 * Hidden elements are passed over, so a row that is merely in the document does not count as
 * shown.
 */
const texts = (selector: string) => page.run(wanted => [...document.querySelectorAll<HTMLElement>(wanted)].filter(found => found.checkVisibility({ visibilityProperty: true })).map(found => found.innerText), selector)
/**
 * The key is what follows the slash in the mark's id, so "ts-mark-my.cast/kind" gives "kind". The
 * order is that of the screen, not that of the changes.
 */
const changed = () => page.run(() => [...document.querySelectorAll('.frontmark:not(.unset)')].map(mark => mark.id.split('/')[1]))

test('an author sets an add-on’s rows by their controls, takes them back, and only what changed is handed over', async () => {
  await wide(QUESTION, PART)
  if (process.env.CALVENOR_PICTURES) await page.picture(`${process.env.CALVENOR_PICTURES}/added.png`)
  deepEqual(await texts('.widerows :is(h2, .cardhint, .browname label, .browname > span:not(.ihint))'), [
    'From the add-on Cast of characters. What you set here applies to this book.', 'Loud', 'Kind', 'Names', 'Most names', 'Motto', 'Looks', 'Marks',
  ])
  deepEqual([await inaccessible(page), await read('.part[aria-current]'), await changed(), await read(id('count'))], [[], 'The cast', ['count'], '15'])

  // Words that are cut can be read where the pointer rests; whole ones say nothing twice.
  const tipOver = async (selector: string) => {
    const [x, y] = await page.run(wanted => { const { left, top } = document.querySelector(wanted)!.getBoundingClientRect(); return [left + 9, top + 9] }, selector)
    await page.order('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y })
    // A fixed wait, because one of the two answers is that no tip comes, and there is no event for
    // that.
    await page.run(() => new Promise(done => setTimeout(done, 900)))
    return read('.tip')
  }
  deepEqual([await tipOver(id('how-few')), await tipOver(id('how-all'))], [null, 'Every name of the whole long series'])

  await click(`.brow:has(${id('loud')}) .swx`)
  await click(id('how-many'))
  await click(id('kind'))
  await click('.fl-entry[data-row=many]')
  // Both comma and point are read as decimal signs. 12,4 is rounded down to 12, 12.6 up to 13, and
  // 99 is held to the most allowed, 40.
  for (const [typed, shows] of [['12,4', '12'], ['12.6', '13'], ['99', '40']]) {
    await retype(id('count'), typed)
    await press('Enter')
    equal(await read(id('count')), shows)
  }
  await retype(id('motto'), 'Ann\u00ADa\u200B')
  // The caret is put behind the A, so that the x lands there. Once the invisible characters are
  // dropped, "Axnna" is left.
  await page.run(() => (document.activeElement as HTMLInputElement).setSelectionRange(1, 1))
  await page.type('\u200Bx')
  // The field is left by the key that goes on, and what is typed next is not lost.
  await press('Tab')
  deepEqual([await read(id('motto')), await changed(), await read(id('kind'))], ['Axnna', ['loud', 'kind', 'count', 'motto', 'how'], 'Many'])
  // The field is left first, so that undo takes back the dialog's last changes, motto and then the
  // count of 40, and not typing.
  await page.run(() => (document.activeElement as HTMLElement).blur())
  await undo()
  deepEqual([await read(id('motto')), await read(id('count'))], ['', '40'])
  await undo()
  deepEqual(await read(id('count')), '13')
  // A click on the mark gives the row its default again, and the focus moves on to the row's
  // control, since the mark itself goes.
  await click('#ts-mark-my\\.cast\\/kind')
  deepEqual([await changed(), await focused()], [['loud', 'count', 'how'], 'ts-my.cast/kind'])
  // Enter in a line of text applies.
  await retype(id('motto'), 'Snow')
  await press('Enter')
  await answered()
  // Kind is missing because it is back at its default. The count is the 13 that undo brought back.
  deepEqual(await of('tune'), [['/p/books/Uhr', { 'my.cast': { loud: true, count: 13, how: 'many', motto: 'Snow' } }]])
})

test('the search finds an add-on’s rows by their words and its category by its name', async () => {
  await wide(QUESTION)
  // Gives three lists: the headings with their category, the names of the rows found, and the
  // hints on the cards.
  const found = async (needle: string) => {
    await retype('#ts-find', needle)
    await settled()
    return [await texts('.widerows :is(.cardfrom, h2)'), await texts('.widerows .browname > :not(.frontmark, .ihint)'), await texts('.cardhint')]
  }
  deepEqual(await found('motto'), [['The cast →', 'Names'], ['Motto'], []])
  // A match on the category's name brings all of its rows, while "aloud" stands only in the hint
  // of one row.
  deepEqual((await found('the cast'))[1], ['Loud', 'Kind', 'Most names', 'Motto', 'Marks'])
  deepEqual((await found('aloud'))[1], ['Loud'])
  // The total includes rows of the other category, so only the one match is fixed.
  match((await read('.partcount'))!, /^1 of \d+$/)
})
