/*
 * Drives the dialog for toolbar sets: dragging tools between palette, toolbar and card, making,
 * naming and deleting sets, and taking steps back. `show` stores a spec in the tab, reloads and
 * waits for the dialog. The tests then send real pointer and key events and compare what `rows`,
 * `tabs`, `said` and `focused` read from the page, while `answered` waits for the sets that the
 * dialog hands back. The page is shared by all tests, so each begins with `show`.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import { BARS, setsNow, type ToolSetNow } from '../../../../src/common/toolbar'
import { until } from '../../../kit/hands'
import type { Sheet } from '../../../kit/sheet'
import { inaccessible } from '../../page/checkaxe'
import { openDialog } from '../page'

declare const told: unknown[][]

let page: Sheet
before(async () => { page = await openDialog({ width: 820, height: 760 }) })
afterEach(() => assert.deepEqual(page.lines.splice(0), [], 'the page complained'))
after(() => page.close())

/**
 * “ink” stands in both rows, which is allowed, since a tool may be in the toolbar and on the card
 * at once.
 */
const MINE = { id: 'mine', name: 'Mine', tools: ['bold', 'italic', 'underline', 'strike', 'ink'], box: ['ink'] }
const OTHER = { id: 'other', name: 'Other' }

async function show(spec: object = {}, settings: object = { lang: 'en' }): Promise<void> {
  const dialog = { spec: { kind: 'tools', sets: setsNow([MINE, OTHER]), tools: null, uses: { mine: 2 }, using: 'mine', naming: null, ...spec }, settings }
  // Clears `told` first, so that the 'ready' of the dialog before cannot end the wait below too
  // early.
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() }, dialog)
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready') && document.activeElement !== document.body).catch(() => false))
}

type Point = readonly [x: number, y: number]
/** A point in an element, which is rolled into sight; its middle unless it says otherwise. */
const spot = (selector: string, across = 0.5): Promise<Point> => page.run((selector, across) => {
  // Has to come before the measuring, because rolling changes where the element lies in the
  // window.
  document.querySelector(selector)!.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  const { left, top, width, height } = document.querySelector(selector)!.getBoundingClientRect()
  return [left + width * across, top + height / 2] as const
}, selector, across)
const pointer = (type: string, [x, y]: Point) => page.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, clickCount: 1 })
async function drag(from: Point, ...to: Point[]): Promise<void> {
  await pointer('mousePressed', from)
  for (const place of to) await pointer('mouseMoved', place)
  // Lets go at the last place, or where it was pressed if no other is given.
  await pointer('mouseReleased', to.at(-1) ?? from)
}
const click = async (selector: string, clicks = 1) => page.click(...await spot(selector), clicks)
/**
 * Enter needs its character along with the key; the other keys used here are sent without one.
 */
const press = (key: string, modifiers = 0) => page.press(key, key === 'Enter' ? '\r' : undefined, modifiers)
const [ALT, CTRL] = [1, 2]

const row = (name: 'in-tools' | 'in-box') => `[aria-labelledby=${name}]`
const tool = (id: string, name: 'in-tools' | 'in-box' = 'in-tools') => `${row(name)} [data-tool=${id}]`
/**
 * One string for each row, the toolbar first and the card second; an empty row gives an empty
 * string.
 */
const rows = () => page.run(() => [...document.querySelectorAll('.toolfit')].map(row => [...row.children].map(tool => (tool as HTMLElement).dataset.tool).join(' ')))
/**
 * The star marks the tab that is selected.
 */
const tabs = () => page.run(() => [...document.querySelectorAll('[role=tab]')].map(tab => `${tab.getAttribute('aria-selected') === 'true' ? '*' : ''}${tab.querySelector('span:last-child')!.textContent}`))
const said = () => page.run(() => [...document.querySelectorAll('.tooltold > span:not(.icon)')].map(line => line.textContent).join())
/**
 * A tool is known by its id, anything else by its label or else its text.
 */
const focused = () => page.run(() => { const { dataset, textContent, ariaLabel } = document.activeElement as HTMLElement; return dataset.tool ?? ariaLabel ?? textContent })
const answered = async (): Promise<ToolSetNow[]> => ((await until('an answer', () => page.run(() => told.find(([kind]) => kind === 'done')))) as any)[1].sets

test('by pointer a tool comes out of the palette, moves, changes the card and goes', async () => {
  await show()
  assert.deepEqual(await rows(), ['bold italic underline strike ink', 'ink'])
  // `across` decides the side: 0.2 is in the left half of “italic”, so “h1” lands in front of it;
  // below, 0.9 puts “bold” behind “ink”.
  await drag(await spot('[data-item=h1]'), await spot(tool('italic'), 0.2))
  await drag(await spot(tool('bold')), await spot(tool('ink'), 0.9))
  await drag(await spot(tool('strike')), await spot(tool('ink', 'in-box'), 0.1))
  assert.deepEqual(await rows(), ['h1 italic underline ink bold', 'strike ink'])
  const [x, y] = await spot(tool('underline'))
  // 3 px are too few to count as carrying.
  await drag([x, y], [x, y + 3])
  assert.deepEqual(await rows(), ['h1 italic underline ink bold', 'strike ink'], 'a click moves nothing')
  await click('[data-item=h2]')
  // From the palette, letting go over the title does nothing. The next line does the same with
  // “underline” from the toolbar, which takes it out.
  await drag(await spot('[data-item=h2]'), await spot('.dlg-title'))
  await drag([x, y], await spot('.dlg-title'))
  await drag(await spot(tool('ink')), await spot(tool('strike', 'in-box')))
  assert.deepEqual(await rows(), ['h1 italic ink bold', 'strike ink'], 'what is there already is not laid in twice')
  // Four steps back undo the drags of “h1”, “bold” and “strike” and the removal of “underline”.
  // The attempts that changed nothing left no step.
  for (let time = 0; time < 4; time++) await press('z', CTRL)
  assert.deepEqual(await rows(), ['bold italic underline strike ink', 'ink'])
  assert.equal(await page.run(() => document.querySelector('.setgrips [aria-label=Undo]')!.getAttribute('aria-disabled')), 'true')
  await press('y', CTRL)
  assert.deepEqual(await rows(), ['bold h1 italic underline strike ink', 'ink'])
})

test('a press at the edge of a long row rolls nothing until a tool is carried', async () => {
  // The science set has enough tools to be wider than the row can show, without which nothing
  // could roll.
  await show({ sets: setsNow([{ ...MINE, tools: [...BARS.science.tools] }]) })
  const before = await rows()
  const [right, y] = await page.run(() => { const { right, top, height } = document.querySelector('.toolfit')!.getBoundingClientRect(); return [right, top + height / 2] as const })
  const rolled = () => page.run(() => document.querySelector('.toolfit')!.scrollLeft)
  await pointer('mousePressed', [right - 14, y])
  // A move of 1 px is still a press. The 100 ms after it give the row time to roll if it wrongly
  // would.
  await pointer('mouseMoved', [right - 13, y])
  await page.run(() => new Promise(done => setTimeout(done, 100)))
  await pointer('mouseReleased', [right - 13, y])
  assert.deepEqual([await rolled(), await rows()], [0, before])
  await pointer('mousePressed', await spot(tool('undo')))
  await pointer('mouseMoved', [right - 13, y])
  // The pointer stands still near the edge and the row has to roll on its own. The 1 px allows for
  // fractions in the measured widths.
  await until('the row to roll to its end', () => page.run(() => { const { scrollLeft, scrollWidth, clientWidth } = document.querySelector('.toolfit')!; return scrollLeft >= scrollWidth - clientWidth - 1 }))
  await pointer('mouseReleased', [right - 13, y])
  // “redo” in front shows that “undo” has left its place. It may land on either side of the last
  // tool, depending on which half lies under the pointer.
  assert.match((await rows())[0], /^redo .*undo( newNote)?$/)
})

test('by keyboard a set is made, named, filled and answered', async () => {
  await show()
  await click('[aria-label="New set"]')
  // The blank at the end is typed on purpose: the set is called “Night” without it.
  await page.type('Night ')
  await press('Enter')
  assert.deepEqual(await tabs(), ['Standard', 'Academic', 'Mine', 'Other', '*Night'])
  // In the row only one tool at a time can be reached by Tab, and that is the one with tabindex 0.
  await page.run(() => document.querySelector<HTMLElement>('.toolfit > [tabindex="0"]')!.focus())
  await press('ArrowRight')
  // Alt carries “italic” behind “underline” and the focus stays on it. After its deletion the
  // focus is on “strike”, which has moved into its place.
  await press('ArrowRight', ALT)
  assert.equal(await focused(), 'italic')
  await press('Delete')
  assert.deepEqual([(await rows())[0], await focused()], ['bold underline strike ink', 'strike'])
  await page.run(() => document.querySelector<HTMLElement>('[data-item=sep]')!.focus())
  // The separator goes in twice, as it may be repeated.
  await press('Enter')
  await press('Enter')
  await page.run(() => document.querySelector<HTMLElement>('.dlg-buttons > .primary')!.focus())
  await press('Enter')
  const sets = await answered()
  // The id of a set made here can't be foreseen, so anything longer than 30 characters is read as
  // 'new'. `named` is false for the program's own two sets.
  assert.deepEqual(sets.map(({ id, named }) => [id.length > 30 ? 'new' : id, named]), [['standard', false], ['science', false], ['mine', true], ['other', true], ['new', true]])
  assert.deepEqual([sets[4].name, sets[4].tools.join(' '), sets[4].box], ['Night', 'bold underline strike ink sep sep', ['ink']])
  // The new set began with the tools of “Mine”; changing it must leave those of “Mine” alone.
  assert.deepEqual(sets[2].tools, MINE.tools)
})

test('a name is given up by Escape and taken by a press on another tab, which shows that one', async () => {
  // `naming` opens the dialog with the name already in its field, and what is typed replaces it.
  await show({ naming: 'mine' })
  await page.type('Evening')
  await press('Escape')
  assert.deepEqual(await tabs(), ['Standard', 'Academic', '*Mine', 'Other'])
  await press('F2')
  await page.type('Evening')
  // The selector matches every tab and the first is taken, which is Standard.
  await click('[role=tab]')
  assert.deepEqual(await tabs(), ['*Standard', 'Academic', 'Evening', 'Other'])
  await press('Delete')
  await press('F2')
  // Neither key did anything on Standard: no question was opened, and there is no field for a name
  // and no button to delete.
  assert.deepEqual(await page.run(() => [told.some(([kind]) => kind === 'open'), document.querySelectorAll('.setname, .setdrop').length]), [false, 0], 'the program’s own sets stay')
})

test('the set that was asked about is deleted, whatever was done while the question stood', async () => {
  await show()
  await page.run(() => { (globalThis as any).replied = new Promise(done => { (globalThis as any).reply = done }) })
  await click('.setdrop')
  // `data-at` counts from 0, so 3 is the fourth tab, “Other”.
  await click('.settab[data-at="3"]')
  await press('Delete')
  // The second Delete asked nothing, as one question was still open. The count comes from `uses`
  // and is passed on as text.
  assert.deepEqual(await page.run(() => told.filter(([kind]) => kind === 'open').map(([, asked]: any) => [asked.body, asked.values])), [['dialog.tools.dropBodyMany', { name: 'Mine', count: '2' }]])
  await page.run(() => (globalThis as any).reply(true))
  await until('the end of the set', async () => !(await tabs()).includes('Mine'))
  // “Other”, chosen in the meantime, stays selected, while the volumes of the deleted set go to
  // Standard.
  assert.deepEqual([await tabs(), await said()], [['Standard', 'Academic', '*Other'], '“Mine” deleted. 2 volumes now use Standard.'])
  // The link in the message takes the deletion back and shows the set again.
  await click('.tooltold .toollink')
  assert.deepEqual(await tabs(), ['Standard', 'Academic', '*Mine', 'Other'])
})

test('a row is cleared and comes back; a set goes back to its default', async () => {
  await show()
  // The first button clears the toolbar; the card keeps its “ink”.
  await click('.toolclear')
  assert.deepEqual([await rows(), await said()], [['', 'ink'], 'Toolbar cleared.'])
  await click('.tooltold .toollink')
  assert.equal((await rows())[0], MINE.tools.join(' '))
  // For a set of one's own the default is that of Standard, for both rows.
  await click('.setgrips > .toollink')
  assert.deepEqual(await rows(), [BARS.standard.tools.join(' '), BARS.standard.box.join(' ')])
})

test('the dialog can be read and reached in both languages, light and dark', async () => {
  for (const [lang, mode] of [['de', 'light'], ['en', 'dark']]) {
    await show({ using: 'mine' }, { lang, mode })
    // Clearing a row brings up the message with its link, so that these are on the page when it is
    // checked.
    await click('.toolclear')
    assert.deepEqual(await inaccessible(page), [], `${lang}, ${mode}`)
    // The row comes back first, so that a picture shows it filled.
    await press('z', CTRL)
    if (process.env.PICTURES) await page.picture(`/tmp/tools/dialog-${mode}.png`)
  }
})
