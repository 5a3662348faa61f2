/*
 * Drives one desk window through the side column and its rail: drawing the handle, sharing room
 * with the tree column, choosing panels, laying them in a dialog, and reading it all with axe. The
 * page opened in `before` serves all the tests, and each leaves its state to the next, so they
 * need their order: the first ends with the column open at 210, which the second expects at its
 * start. The helpers send input or settings into the page and read widths, pressed buttons and
 * stored settings back out. After each test the lines the page has collected must be empty.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import { isDeepStrictEqual } from 'node:util'
import { until } from '../../../kit/hands'
import type { Sheet } from '../../../kit/sheet'
import { inaccessible } from '../../page/checkaxe'
import { openWindow } from '../page'

/**
 * These four are only types. The functions given to `page.run` use the names inside the page,
 * where they have to exist as globals; nothing here defines them for the test's own process.
 */
declare const told: unknown[][]
declare const working: typeof import('../../../../src/window/working')
declare const open: (title: string) => Promise<unknown>
declare const lay: (title: string, docs: unknown[]) => string[]
declare const chapterOf: (...paragraphs: string[]) => unknown

let page: Sheet
before(async () => {
  page = await openWindow()
  await page.run(async () => {
    // Two chapters are laid because a later test opens `Snow-1` beside the one that is showing.
    lay('Snow', [chapterOf('One.'), chapterOf('Two.')])
    const own = { id: 'finds', owner: 'program', value: { icon: 'manage_search', label: 'panel.finds', about: 'panel.finds.about' } }
    const moon = { id: 'moon', owner: 'moon', value: { icon: 'dark_mode', label: 'Moon', about: 'Its phases.' } }
    await working.reloadAll()
    await open('Snow')
    await working.setRailFrom({ answer: { addons: [], rail: [], panels: [own, moon] } })
  })
})
// `splice(0)` empties the list as it reads it, so a complaint fails the test it came from and not
// those after it.
afterEach(() => assert.deepEqual(page.lines.splice(0), [], 'the page complained'))
after(() => page.close())

/**
 * Waits until the running animations are over, so that widths are not read halfway. Endless ones
 * are left out, since their `finished` would never settle, and a cancelled one rejects, which is
 * swallowed here.
 */
const rest = () => page.run(() => Promise.all(document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity).map(({ finished }) => finished.catch(() => {}))))
/** How wide the column stands, what it shows, and what its setting holds. */
const stand = async () => {
  await rest()
  return page.run(() => {
    const box = document.querySelector<HTMLElement>('.annexcol')!
    // Three separate facts, as they can differ: in the focus mode the column reads `[0, 'moon',
    // 210]`, no width on the screen but a panel chosen and a width kept.
    return [box.offsetWidth, [...box.children].filter(panel => !(panel as HTMLElement).hidden).map(panel => (panel as HTMLElement).dataset.panel).join(), working.settings.annexWidth]
  })
}
/**
 * A star marks the pressed button, so `moon *finds` means two buttons in that order with the
 * second one chosen.
 */
const rail = () => page.run(() => [...document.querySelectorAll('.annexzone button')].map(button => `${button.getAttribute('aria-pressed') === 'true' ? '*' : ''}${(button as HTMLElement).dataset.panel}`).join(' '))
/**
 * The selector goes along as an argument because the inner function runs in the page and cannot
 * reach the variables of this one.
 */
const middle = (selector: string) => page.run(selector => {
  const { left, top, width, height } = document.querySelector(selector)!.getBoundingClientRect()
  return [left + width / 2, top + height / 2] as const
}, selector)
const click = async (selector: string, clicks = 1) => page.click(...await middle(selector), clicks)
/**
 * The casts only quiet the types: the same helper also sets `lang` and `mode`.
 */
const change = (key: string, value: unknown) => page.run((key, value) => working.change(key as 'panels', value as null), key, value)

test('the column is drawn, shut and opened by its handle, and keeps its width', async () => {
  assert.deepEqual(await stand(), [0, '', 0])
  const y = 400
  // The column grows to the left from the rail, so a pointer at `edge - 300` asks for a width of
  // 300.
  const edge = await page.run(() => document.querySelector('.annexrail')!.getBoundingClientRect().left)
  const mouse = (type: string, x: number) => page.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, clickCount: 1 })
  /** Draws the handle to so many pixels from the rail, one after the other. */
  const draw = async (...widths: number[]) => {
    const [x] = await middle('.annex > .split')
    await mouse('mousePressed', x + 1)
    for (const width of widths) await mouse('mouseMoved', edge - width)
    await mouse('mouseReleased', edge - widths.at(-1)!)
    return stand()
  }
  // Widths are held between 180 and 400: 150 gives 180 and 520 gives 400. Far enough below that
  // the column shuts, as 109 does. Shutting is not final while the button is held, so 109 followed
  // by 230 ends at 230. When shut, the panel list is empty and the setting is 0.
  for (const [widths, after] of [[[300], 300], [[150], 180], [[520], 400], [[109], 0], [[109, 230], 230], [[60], 0]] as const) {
    assert.deepEqual(await draw(...widths), [after, after ? 'finds' : '', after], `drawn to ${widths}`)
  }
  await page.run(() => document.querySelector<HTMLElement>('.annex > .split')!.focus())
  // The last draw left the column shut. ArrowRight cannot narrow it further, ArrowLeft opens it at
  // 230, the last width it was open with, and the next one adds 10. Home sets 220, and ArrowRight
  // takes 10 off again.
  for (const [key, after] of [['ArrowRight', 0], ['ArrowLeft', 230], ['ArrowLeft', 240], ['Home', 220], ['ArrowRight', 210]] as const) {
    await page.press(key)
    assert.equal((await stand())[0], after, key)
  }
  await page.press('F10')
  assert.equal((await stand())[0], 0)
  // The second press has to bring back 210 and not the 220 of Home; the next test builds on this
  // width.
  await page.press('F10')
  assert.equal((await stand())[0], 210)
  await page.resize(480)
  assert.equal(await page.run(() => document.querySelector('.annexrail')!.getBoundingClientRect().right), 480, 'the rail stays in reach')
  await page.resize()
})

test('in a narrow window the column that was opened earlier gives way to the paper, and comes back at its width', async () => {
  const widths = async () => {
    await rest()
    return page.run(() => ['.treecol', '.annexcol'].map(column => document.querySelector<HTMLElement>(column)!.offsetWidth))
  }
  const size = (width: number) => page.order('Emulation.setDeviceMetricsOverride', { width, height: 900, deviceScaleFactor: 1, mobile: false })
  const settings = () => page.run(() => [working.settings.sidebarWidth, working.settings.annexWidth])
  try {
    assert.deepEqual(await widths(), [220, 210])
    const kept = await settings()
    // The annex was opened last.
    for (const [width, shown] of [[740, [0, 210]], [560, [0, 180]], [740, [0, 210]], [1100, [220, 210]], [740, [0, 210]]] as const) {
      await size(width)
      await until(`${shown} in ${width}`, async () => isDeepStrictEqual(await widths(), shown))
    }
    // Giving way happens in the layout alone. If it were written to the settings, the columns
    // could not return at 220 and 210.
    assert.deepEqual(await settings(), kept)
    // The window is still 740 wide, so each key that opens one column takes the other away.
    // Shutting the annex with F10 gives the room back to the tree, which is why the third step
    // reads `[220, 0]`.
    for (const [key, shown] of [['F9', [220, 0]], ['F10', [0, 210]], ['F10', [220, 0]], ['F10', [0, 210]]] as const) {
      await page.press(key)
      assert.deepEqual(await widths(), shown, key)
    }
    // A second chapter beside the first takes the room, until the author asks for a column.
    await page.run(async () => { const { halves, chapters } = window as any; halves.openHalf('Snow-1', 'right'); await chapters.showing })
    assert.deepEqual(await widths(), [0, 0])
    await page.press('F9')
    assert.deepEqual(await widths(), [180, 0])
    // Now the annex is the column asked for last, so it is the one that stands once the second
    // half is closed.
    await page.press('F10')
    await page.run(() => { const { halves, desk } = window as any; halves.closeHalf(desk.halves[1]) })
    assert.deepEqual(await widths(), [0, 210])
  } finally {
    // Cleared even after a failed assertion, or the tests that follow would run in a narrow
    // window.
    await page.order('Emulation.clearDeviceMetricsOverride')
  }
})

test('the rail shows one panel at a time, in the order that was laid, and an add-on’s over its own place', async () => {
  assert.equal(await rail(), '*finds')
  // The default rail holds only `finds`; the add-on's panel appears once the setting names it.
  // `gone` belongs to no panel and is passed over without losing the order of the others.
  await change('panels', ['moon', 'gone', 'finds'])
  assert.equal(await rail(), 'moon *finds')
  // Emptied in place, so that the placement found below comes from the coming click.
  await page.run(() => { told.length = 0 })
  await click('[data-panel=moon]')
  assert.deepEqual([await rail(), (await stand())[1]], ['*moon finds', 'moon'])
  const placed = await page.run(() => {
    const { x, y, width, height } = document.querySelector('.annexhole')!.getBoundingClientRect()
    const [, name, bounds] = told.findLast(([kind]) => kind === 'addon.panel') as [string, string, Record<string, number>]
    // The bounds told for the add-on are those of the hole times 1.3, so a side of 100 is told as
    // 130. Each may be off by less than one.
    return [name, ...[x, y, width, height].map((side, at) => Math.abs(side * 1.3 - [bounds.x, bounds.y, bounds.width, bounds.height][at]) < 1)]
  })
  assert.deepEqual(placed, ['moon', true, true, true, true])
  const taken = () => page.run(() => told.splice(0).filter(([kind]) => kind === 'addon.unpanel').length)
  for (const away of ['finds', 'shut', 'shelf', 'focus']) {
    // Clicks only when the panel is not showing already, because a click on a pressed button shuts
    // the column.
    if (await rail() !== '*moon finds') await click('[data-panel=moon]')
    // Throws away what the preparation has told, so that the count below belongs to this one way
    // of leaving. It must be exactly one.
    await taken()
    if (away === 'finds') await click('.annexzone [data-panel=finds]')
    else if (away === 'shut') await click('.annexzone [data-panel=moon]')
    else if (away === 'shelf') await page.run(() => working.goto('books'))
    else await page.press('F11')
    assert.equal(await taken(), 1, `its surface goes with ${away}`)
    if (away === 'shelf') await page.run(() => open('Snow'))
  }
  assert.deepEqual(await stand(), [0, 'moon', 210], 'the focus mode takes the column and leaves its width')
  await page.press('F10')
  await page.press('F11')
  assert.deepEqual(await stand(), [210, 'moon', 210])
  await page.run(() => working.setRailFrom({ answer: { addons: [], rail: [], panels: [{ owner: 'program', id: 'finds', value: { icon: 'manage_search', label: 'panel.finds', about: 'panel.finds.about' } } as never] } }))
  assert.deepEqual([await rail(), (await stand())[1]], ['*finds', 'finds'], 'the panel of an add-on switched off')
  // An empty list and `null` are different settings: `[]` leaves the rail bare, `null` returns it
  // to the default.
  await change('panels', [])
  assert.deepEqual([await rail(), (await stand())[1]], ['', ''])
  await change('panels', null)
})

test('what is laid in the dialog is stored, with the panels that are off at their places', async () => {
  // Names without a panel keep their places: `finds, gone, away` survives an answer that lists
  // only `finds`. Taking the last panel off a default rail stores `[]`, while an answer equal to
  // the default stores `null`. An answer of `null` changes nothing.
  const cases: [stored: string[] | null, answer: unknown, after: string[] | null][] = [
    [null, { panels: [] }, []],
    [['finds', 'gone', 'away'], { panels: ['finds'] }, ['finds', 'gone', 'away']],
    [['gone', 'finds'], { panels: [] }, ['gone']],
    [[], { panels: ['finds'] }, null],
    [[], null, []],
  ]
  for (const [stored, answer, after] of cases) {
    await change('panels', stored)
    await page.run(answer => { (window as any).answers['dialog.open'] = () => answer }, answer)
    await click('.annexfoot button')
    // A fixed wait, because in some cases the setting stays as it was and there is no change to
    // wait for.
    await page.run(() => new Promise(done => setTimeout(done, 30)))
    assert.deepEqual(await page.run(() => working.settings.panels), after, JSON.stringify([stored, answer]))
  }
  await change('panels', null)
})

test('anybody can read and reach the desk with its column and its menus, in either language', async () => {
  // Two rounds cover both languages and both modes without all four pairs. German and dark are
  // still set when the test ends, so a test added below would start in them.
  for (const [lang, mode] of [['en', 'light'], ['de', 'dark']]) {
    await change('lang', lang)
    await change('mode', mode)
    assert.deepEqual(await inaccessible(page), [])
    await click('#menubar button:last-child')
    // A list over the page belongs to none of its regions.
    assert.deepEqual((await inaccessible(page)).filter(fault => !/^region: <span class="fl-/.test(fault)), [])
    await page.press('Escape')
  }
})
