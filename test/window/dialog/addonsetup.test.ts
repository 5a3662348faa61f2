/*
 * Drives the add-on setup dialog in one page shared by the file, and checks it by what it reports.
 * The question goes into sessionStorage and a reload brings the dialog up; its reports then gather
 * in the global told, each a kind followed by its arguments. Later checks count reports from the
 * whole run, so the order of the steps matters.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../kit/hands'
import type { Sheet } from '../../kit/sheet'
import { openDialog } from './page'

declare const told: unknown[][]

let page: Sheet
before(async () => { page = await openDialog() })
after(() => page.close())

const of = (kind: string) => page.run(wanted => told.filter(([name]) => name === wanted).map(([, ...args]) => args), kind)
const value = (label: string) => page.run(name => document.querySelector<HTMLInputElement>(`[aria-label="${name}"]`)!.value, label)
const enter = async (label: string, text: string, key: 'Enter' | 'Escape') => {
  await page.run(name => { const field = document.querySelector<HTMLInputElement>(`[aria-label="${name}"]`)!; field.focus(); field.select() }, label)
  await page.type(text)
  await page.press(key, key === 'Enter' ? '\r' : undefined)
}
const leave = () => page.run(() => (document.activeElement as HTMLElement).blur())

test('what is set for an add-on is held to its row, and a refused value gives way to the stored one', async () => {
  const spec = {
    kind: 'addonSetup', name: 'my.add', title: 'Place', panel: null, laid: false, values: { far: 500, name: 'Isle', on: true },
    rows: [
      { id: 'name', type: 'text', label: 'Name', group: 'B', default: '' },
      { id: 'far', type: 'number', label: 'Far', min: 100, max: 5000, default: 500 },
      { id: 'on', type: 'switch', label: 'On', group: 'A', default: true },
      { id: 'odd', type: 'wheel', label: 'Odd', default: 0 },
    ],
  }
  // The list is emptied before the reload, so that a ready report of the page that is going cannot
  // end the wait below. A call that fails while the pages change counts as not yet.
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() }, { spec, settings: { lang: 'en' } })
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready')).catch(() => false))
  assert.equal((await of('ready'))[0][1], 520)
  // Far has no group and comes first, the groups follow in the order of their first rows, and the
  // row of type wheel is left out.
  assert.deepEqual(await page.run(() => [...document.querySelectorAll('.cardtitle, .rowtext > :first-child, [role=tab]')].map(one => one.textContent)), ['Far', 'B', 'Name', 'A', 'On'])

  await enter('Far', '6000', 'Enter')
  await until('its most', async () => await value('Far') === '5000')
  for (const text of ['12.5', '5000']) await enter('Far', text, 'Enter')
  await enter('Far', '7', 'Escape')
  assert.equal(await value('Far'), '5000')
  await leave()
  // Four entries make one report: 6000 is cut to 5000, neither 12.5 nor the repeated 5000 is
  // reported, and Escape drops the 7 before the field is left.
  assert.deepEqual(await of('tune'), [['my.add', 'far', 5000]])

  const broke = () => page.run(() => !document.querySelector<HTMLElement>('.dlg-fault')!.hidden)
  await enter('Name', 'a\u200bb', 'Enter')
  await until('the refusal', broke)
  await leave()
  await until('the stored text', async () => await value('Name') === 'Isle')
  await enter('Name', 'Reef', 'Enter')
  await until('the fault to go', async () => !await broke())
  assert.deepEqual(await of('done'), [])
  // Escape over the unfinished 7 did not end the dialog; with nothing left to take back it does,
  // and answers null.
  await page.press('Escape')
  assert.deepEqual(await of('done'), [[null]])
})
