/*
 * Checks the dialog in which font files are hung on the cuts of a family before they are taken in.
 * Each show reloads the shared page with new families, and hang then moves files between places as
 * a user would from the list. The tests look at the samples, the warnings and the focus, and
 * finally at the plan in the answer, which maps each cut to a path.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../kit/hands'
import type { Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'
import { openDialog } from './page'

declare const told: unknown[][]

let page: Sheet
before(async () => { page = await openDialog({ width: 452, height: 700 }) })
after(() => page.close())

const file = (name: string, missing: string[] = []) => ({ path: `/new/${name}`, url: '/none', name, variable: false, missing })
/**
 * The places map a cut to an index into files: bold is 1, Hand-Bold.ttf. Hand-Book.ttf starts
 * without a place, and the bold file lacks two characters so that a warning appears.
 */
const HAND = { family: 'Hand', files: [file('Hand-Regular.ttf'), file('Hand-Bold.ttf', ['„', '…']), file('Hand-Book.ttf')], places: { regular: 0, bold: 1 } }

async function show(spec: object, mode = 'light'): Promise<void> {
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() }, { spec: { kind: 'font', refused: [], known: [], ...spec }, settings: { lang: 'en', mode } })
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready') && document.activeElement !== document.body).catch(() => false))
}
const read = (selector: string) => page.run(wanted => [...document.querySelectorAll<HTMLElement>(wanted)].map(one => one.innerText), selector)
/** Hangs what the list calls so on a cut's place. */
const hang = (cut: string, label: string) => page.run((cut, label) => {
  // The 0 is the first family. The click has to put the list into the document at once, since the
  // entry is looked up in the same run; a label that matches none throws.
  document.querySelector<HTMLElement>(`[data-place="0-${cut}"]`)!.click()
  ;[...document.querySelectorAll<HTMLElement>('.fl-entry')].find(entry => entry.textContent!.trim() === label)!.click()
}, cut, label)
const answered = () => until('an answer', () => page.run(() => told.find(([kind]) => kind === 'done')?.[1]))

test('each file takes one place, and only what hangs comes in', async () => {
  await show({ families: [HAND], known: ['Hand'] })
  assert.deepEqual(await read('.sample'), ['Handgloves', 'Handgloves', 'missing', 'missing'])
  // Only the beginnings are compared: first the missing characters, then the note that comes from
  // Hand being in known.
  assert.deepEqual((await read('.fontword')).map(text => text.slice(0, 46)), ['This font is missing the characters „ …. In th', 'This family is already here. The files it has '])
  await hang('italic', 'Hand-Bold.ttf')
  // The second sample is bold and the third italic: the file has moved, leaving its old place
  // empty instead of standing in both.
  assert.deepEqual(await read('.sample'), ['Handgloves', 'missing', 'Handgloves', 'missing'])
  // The focus is back on the place that was filled, so work by keyboard can go on from there.
  assert.equal(await page.run(() => (document.activeElement as HTMLElement).dataset.place), '0-italic')
  await hang('italic', 'No place')
  await hang('bold', 'Hand-Book.ttf')
  await page.run(() => document.querySelector<HTMLElement>('.btn.primary')!.click())
  // The bold place now holds Hand-Book.ttf. Hand-Bold.ttf hangs nowhere and is missing from the
  // plan, although the family still lists it.
  assert.deepEqual(await answered(), [{ family: 'Hand', plan: { regular: '/new/Hand-Regular.ttf', bold: '/new/Hand-Book.ttf' } }])
})

test('a family without an upright cut stays out, and refused files say why', async () => {
  await show({ families: [HAND], refused: [{ name: 'a.ttc', code: 'collection' }, { name: 'b.ttf', code: 'big' }] })
  await hang('regular', 'No place')
  // The one family has lost its regular cut, so there is nothing left to confirm.
  assert.equal(await page.run(() => document.querySelector<HTMLButtonElement>('.btn.primary')!.disabled), true)
  // The first warning is about the missing characters and is skipped here.
  assert.deepEqual((await read('.fontword')).slice(1).map(text => text.slice(0, 30)), ['Without an upright cut this fa', 'a.ttc: a collection holding se', 'b.ttf: not a readable font fil'])
  for (const mode of ['light', 'dark']) {
    // The second family starts with no places, so its warning is on screen without a click.
    await show({ families: [HAND, { ...HAND, family: 'Other', places: {} }], refused: [{ name: 'b.ttf', code: 'big' }] }, mode)
    assert.deepEqual(await inaccessible(page), [], mode)
  }
})

test('a long name keeps the files of its family in reach', async () => {
  // Twelve characters nine times make a name of 108. Two files remain, and the indices 0 and 1 in
  // places still point at them.
  await show({ families: [{ ...HAND, family: 'Handschrift '.repeat(9), files: [{ ...HAND.files[0], variable: true }, HAND.files[1]] }] })
  // The right edge of the row of buttons serves as the limit: nothing in the family's head and no
  // select may reach beyond it.
  assert.ok(await page.run(() => [...document.querySelectorAll('.fonthead > *, .fontlist .select')].every(one => one.getBoundingClientRect().right <= document.querySelector('.dlg-buttons')!.getBoundingClientRect().right)))
})
