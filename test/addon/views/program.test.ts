/*
 * Runs a small add-on in the real program and drives its lists, grid, menus and card with pointer
 * and keys. The add-on writes each callback into a global array, which told() reads and empties,
 * so an assertion sees just what happened since the one before. The steps build on each other:
 * order, names and focus left by one are the start of the next. In between come checks of odd
 * values, accessibility, both colour modes and the release of old parts.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { BUILD } from '../../../src/main/place'
import { until } from '../../kit/hands'
import { openDesk } from '../../main/addons/host/add'
import { inaccessible } from '../../window/page/checkaxe'

/**
 * The script asks for look.css and isle.svg by these names. The width of the second column decides
 * how many tiles share a row, and the drag behind tile 2 counts on that tile ending one.
 */
const PEOPLE = {
  'addon.json': { needs: ['workspace'] },
  'addon.js': readFileSync(join(BUILD.root, 'test/addon/views/people.js'), 'utf8'),
  'look.css': 'main { display: grid; grid-template-columns: 240px 308px 1fr; align-items: start; gap: 24px; min-height: 100%; padding: 20px; background: var(--desk) } h1 { grid-column: 1 / -1; margin: 0; font: var(--text-title) }',
  'isle.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="134" height="201"><rect width="134" height="201" fill="#cde"/><path d="M10 180q60-110 110-40t110 40z" fill="#6a8"/></svg>',
}

test('an add-on\'s rows, tiles and menus answer the pointer and the keyboard as the program\'s own do', async t => {
  const { program, call, picture } = await openDesk(t, { 'my.people': PEOPLE })
  await call('addon', 'show', 'my.people', { x: 240, y: 60, width: 1180, height: 700 })
  const page = program.page('my.people')
  await page.waitFor(() => document.querySelector('main'))
  /** What the add-on's code has heard since it was last asked. */
  const told = () => page.run(() => (globalThis as any).told.splice(0))
  // Falls back to the text for elements without an id of their own, such as the button 'New
  // group'.
  const focused = () => page.run(() => (document.activeElement as HTMLElement).dataset.vid ?? document.activeElement!.textContent)
  const keys = async (...pressed: string[]) => { for (const key of pressed) await page.press(key) }

  // What the parts make of odd values. Elements pass to them and back as themselves.
  assert.deepEqual(await page.run(() => {
    const { theme, views } = (globalThis as any).addon
    const says = (element: HTMLElement) => [...element.children].map(child => child.className + (child.textContent && `:${child.textContent}`)).join(' ')
    // Gives the width of the bar and the value told to screen readers, so 3 of 10 reads '30% 30'.
    // A whole of 0 fills the bar, and a negative number, a string or NaN leaves it empty.
    const bar = (...share: unknown[]) => { const made = views.gauge(...share); return `${made.firstChild.style.width} ${made.getAttribute('aria-valuenow')}` }
    const fault = (act: () => unknown) => { try { return act() } catch (error) { return String(error) } }
    const node = document.createElement('b')
    // Nested arrays are flattened and the number 0 is kept as text, while null, false and the
    // empty string add nothing: the text is 'ab0' and the node itself comes last.
    const flat = views.line('a', ['b', [0, node]], null, false, '')
    return {
      flat: [flat.textContent, flat.lastElementChild === node],
      row: says(views.row({ name: 'A', icon: 'map', cover: '' })), tile: says(views.tile({ name: 'A', badge: '', count: 0 })), bare: says(views.tile({ note: 0 })),
      card: says(views.card({ name: true })), own: [views.row({ name: 'A', onPick() {} }, null), views.row({ name: 'A' }, [])].map(made => made.role + made.textContent),
      bars: [bar(3, 10), bar(1, 3), bar(3, 0), bar(-2), bar('1'), bar(NaN)],
      lists: [views.list([]), views.grid({ item: 'column' }), views.grid({ sections: [{ shut: true, items: 3 }] })].map(made => made.outerHTML.replace(/<button.*button>/, '')),
      faults: [() => views.list(), () => views.grid({ items: [1], card: () => 1, item: 'card' }), () => views.list({ sections: [], onNewSection() {} }), () => views.tip(node, ''), () => views.rename('a')].map(fault),
      painted: getComputedStyle(document.documentElement).getPropertyValue('--accent') === theme.accent,
    }
  }), {
    flat: ['ab0', true], row: 'vface vsmall vstack:A vgap', tile: 'vstack:A vline:0', bare: 'vstack:0', card: 'vline:true', own: ['button', 'null'],
    bars: ['30% 30', '33.33% 33', '100% 100', '0% 0', '0% 0', '0% 0'],
    lists: [
      '<div class="vlist" data-item="row"></div>', '<div class="vgrid" data-item="row"></div>',
      '<div class="vgridwhole"><div class="vsection" data-shut="true"><div class="vgrid" data-item="row"></div></div></div>',
    ],
    faults: [
      'TypeError: views.list() wants a description', 'TypeError: views.grid(): card() answered with something that is not a node',
      'TypeError: views.list()/grid(): onNewSection needs `newSection` beside it — the word on the button, in the addon\'s language',
      'TypeError: views.tip() wants a line of text', 'TypeError: views.rename() wants the node that shows the name',
    ],
    painted: true,
  })

  // Where an item goes, the keyboard stays in its place.
  assert.deepEqual(await page.run(async () => {
    const { views } = (globalThis as any).addon
    const at: unknown[] = []
    let list = document.body.appendChild(document.createElement('p'))
    // The focus starts on b, at index 1. Without b that index holds c; with a alone it falls back
    // to the last item; and x takes index 0 from a.
    for (const ids of ['abc', 'ac', 'a', 'xy']) {
      const made = views.list({ items: [...ids].map(id => ({ id })), onPick() {} })
      list.replaceWith(made)
      list = made
      // Two frames give the focus time to settle after the old list has been replaced; read at
      // once, it could still be on its way.
      await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
      if (ids === 'abc') made.children[1].focus()
      at.push((document.activeElement as HTMLElement).dataset.vid)
    }
    list.remove()
    return at
  }), ['b', 'c', 'a', 'x'])

  await page.click('[data-vid=jon]')
  assert.deepEqual(await told(), [['pick', 'jon']])
  // Each of these has the add-on build everything anew, and the keyboard stays where it was.
  await keys('ArrowDown', 'Enter')
  assert.deepEqual([await told(), await focused()], [[['pick', 'mara']], 'mara'])
  await keys('Alt+ArrowUp', 'Alt+ArrowUp', 'Alt+ArrowUp')
  // Three presses give two orders: mara goes from index 2 to 1 and then to 0, and the third press
  // has nowhere to go and reports nothing.
  assert.deepEqual([await told(), await focused()], [[['order', ['ida', 'mara', 'jon'], 'people'], ['order', ['mara', 'ida', 'jon'], 'people']], 'mara'])
  await keys('End', 'ArrowDown', 'ArrowUp', 'ArrowRight', 'ArrowLeft')
  assert.equal(await focused(), 'jon')
  // It has no menu.
  await keys('Shift+F10', 'Home')
  // Home reaches the list only if no menu has opened to take the key.
  assert.equal(await focused(), 'mara')

  // ArrowUp from the first entry goes round to the last, 'Tell', which Enter then runs.
  await keys('Shift+F10', 'ArrowUp')
  await picture('views-menu')
  // Two findings are let through: the open menu standing outside any region, and the controls
  // nested within a card that can itself be picked.
  assert.deepEqual((await inaccessible(page)).filter(fault => !/^(region.*vmenu|nested-interactive.*vcard)/.test(fault)), [])
  await keys('Enter')
  // The last 'mara' is the focused element as the entry ran, so the menu hands the focus back
  // before it calls the function.
  assert.deepEqual(await told(), [['tell', 'mara', 'people', 'mara']])
  // Enter takes the first entry, 'Rename'. End drops the selection, so the words are added to the
  // old name instead of replacing it.
  await keys('ContextMenu', 'Enter', 'End')
  await page.type(' and Jon')
  // While a name is being typed, Home and ArrowRight belong to the text; the focus would otherwise
  // leave mara's row.
  await keys('Home', 'ArrowRight', 'Enter')
  assert.deepEqual([await told(), await focused()], [[['name', 'mara', 'Mara of the Long Harbour, who was never there and Jon']], 'mara'])
  await page.click('[data-vid=mara]', { button: 'right' })
  await page.click('.vmenurow')
  await page.type('Mia')
  // Escape gives the typing up: the assertion below finds a single 'name' entry, the one from the
  // second try.
  await keys('Escape')
  await page.click('[data-vid=mara]', { button: 'right' })
  await page.click('.vmenurow')
  await page.type('Mia')
  // A press beside the name ends the typing and picks nothing.
  await page.click('[data-vid=mara] .vtally')
  await page.waitFor(() => document.querySelector('[data-vid=mara] .vname')?.textContent === 'Mia')
  assert.deepEqual([await told(), await focused()], [[['name', 'mara', 'Mia']], 'mara'])

  // Tab leaves the rows for the heading of the shut section, and Enter opens it. The next two Tabs
  // pass its one row and reach the button for a new section.
  await keys('Tab', 'Enter')
  await page.waitFor(() => document.querySelector('[data-vid=old]')!.checkVisibility())
  await keys('Tab', 'Tab', 'Enter')
  await page.type('Sailors ')
  await keys('Enter')
  // The space typed after 'Sailors' is cut off, and the focus returns to the button.
  assert.deepEqual([await told(), await focused()], [[['section', 'Sailors']], 'New group'])

  // What is typed in a card is its field's alone. A press on a button there picks the card, too.
  await page.click('input')
  await page.type('a b')
  // A space, an arrow and Enter would mean something to the card. ArrowLeft must move the caret
  // instead, so the dash lands before the b.
  await keys('ArrowLeft', 'Enter')
  await page.type('-')
  assert.equal(await page.read('input'), 'a -b')
  await keys('Tab', 'Enter')
  assert.deepEqual(await told(), [['press'], ['card', 'card']])
  await keys('Shift+Tab', 'Shift+Tab', 'Enter')
  assert.deepEqual(await told(), [['card', 'card']])

  // Takes fractions of the element's box and measures it when called, since earlier drags have
  // moved things: 0.5, 0.8 is the middle across and four fifths down.
  const place = (id: string | number, x: number, y: number) => page.run((id, x, y) => {
    const { left, top, width, height } = document.querySelector(`[data-vid="${id}"]`)!.getBoundingClientRect()
    return [left + width * x, top + height * y] as [number, number]
  }, id, x, y)
  const line = () => page.waitFor(() => document.querySelector('.vdrop:not([hidden])'))
  // Past the middle of jon, the last row, mara lands at the end. The function given along waits
  // for the drop line while the item is still held.
  await page.drag([await place('mara', 0.5, 0.5), await place('ida', 0.5, 0.5), await place('jon', 0.5, 0.7), await place('jon', 0.5, 0.8)], line)
  assert.deepEqual(await told(), [['order', ['ida', 'jon', 'mara'], 'people']])
  // Behind the last tile of a row it lands there, and not at the end.
  await page.drag([await place(4, 0.5, 0.5), await place(3, 0.5, 0.5), await place(2, 0.7, 0.4), await place(2, 0.9, 0.4)], async () => { await line(); await picture('views-drag') })
  assert.deepEqual(await told(), [['order', [1, 2, 4, 3, 5]]])
  // A row carried from the list over the grid is no reordering of either, so nothing is told, and
  // neither a lifted item nor a drop line may stay behind.
  await page.drag([await place('ida', 0.5, 0.5), await place('jon', 0.5, 0.5), await place(1, 0.5, 0.4), await place(2, 0.5, 0.4)])
  assert.deepEqual([await told(), await page.run(() => document.querySelectorAll('.vlifted, .vdrop:not([hidden])').length)], [[], 0])

  await page.point('.vcard .vribbon')
  await page.waitFor(() => document.querySelector('.vtip.vup')?.textContent === 'Nobody has written this yet')
  await picture('views-light')
  await call('settings', 'set', 'mode', 'dark')
  await page.waitFor(() => document.documentElement.dataset.mode === 'dark')
  assert.deepEqual((await inaccessible(page)).filter(fault => !/^nested-interactive.*vcard/.test(fault)), [])
  await picture('views-dark')

  // Every change builds new parts. What the functions of the old ones held on to goes with them.
  await page.run(() => {
    const held = {}
    // The callback holds both the object and its own list. If the program kept hold of the list or
    // its function anywhere, the weak reference would never come up empty.
    const made = (globalThis as any).addon.views.list({ items: [1], onPick: () => [held, made] })
    Object.assign(globalThis, { held: new WeakRef(held) })
  })
  await until('its end', async () => {
    // Collection is asked for anew on each try, as an object may outlive a single round.
    await page.order('HeapProfiler.collectGarbage')
    return page.run(() => (globalThis as any).held.deref() === undefined)
  })
  assert.doesNotMatch(program.log(), /failed|Error|could not/)
  assert.doesNotMatch(await call('addon', 'protocol', 'my.people'), /ERROR/)
})
