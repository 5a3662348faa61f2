/*
 * Runs the working window's own markup in a browser page, with a fixture in place of the main
 * process. Tests act through clicks, keys and messages, then compare where the window stands, what
 * it told the main process, and the list of work it noted in done. One sheet serves all the tests,
 * so each begins with start, which reloads the page and thereby drops changed answers and
 * collected messages. Session storage outlives the reload and carries the end of the supposed last
 * run.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { after, before, test } from 'node:test'
import { BUILD } from '../../../src/main/place'
import { openSheet, type Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'

/**
 * Takes the built page from its body tag up to the last script tag, leaving that script out. If
 * the page is not built or has no such part, this throws while loading, before a test has begun.
 */
const [, BODY] = /<body[^>]*>([^]*)<script/.exec(readFileSync(join(BUILD.root, 'src/window/working/working.html'), 'utf8'))!
let sheet: Sheet
before(async () => { sheet = await openSheet('test/window/working/fixture.ts', { width: 1000, height: 700 }, BODY) })
after(() => sheet.close())

/** Starts the window anew as a run would after one that ended so, and waits until it has come up. */
async function start(ended: object = {}): Promise<void> {
  // Has to be written before the reload: the library's answers read it once, while the new page
  // loads.
  await sheet.run(ended => sessionStorage.setItem('ended', JSON.stringify(ended)), ended)
  await sheet.order('Page.reload')
  for (let tries = 0; tries < 200; tries++) {
    // A question can fail while one page gives way to the next, so a failure counts as "not yet".
    // With 200 tries and 20 ms between them, the wait lasts at least four seconds before it gives
    // up.
    if (await sheet.run(() => (window as any).told?.some(([kind]: [string]) => kind === 'window.placed')).catch(() => false)) return
    await new Promise(done => setTimeout(done, 20))
  }
  // The sheet's collected lines go into the error, since a window that never came up leaves
  // nothing else to go by.
  throw new Error(`the window did not come up\n${sheet.lines.join('\n')}`)
}
/**
 * Waits inside the page, so that timers already due there, such as the one announcing changed
 * settings, get their turn.
 */
const rest = () => sheet.run(() => new Promise<void>(done => { setTimeout(done, 30) }))
/**
 * Reads the place as view, project and volume, for example 'manuscript Winter Zwei'; parts that
 * are not open are left out. It rests first, because going somewhere takes more than one task.
 */
const at = async () => { await rest(); return sheet.run(() => (window as any).at() as string) }
const click = async (selector: string) => { await sheet.run(selector => document.querySelector<HTMLElement>(selector)!.click(), selector); return at() }
/**
 * Gives the arguments of each message of one kind since the last reload, without the kind: a
 * single ['window.placed', true] comes back as [[true]].
 */
const told = (kind: string) => sheet.run(kind => (window as any).told.filter(([told]: [string]) => told === kind).map(([, ...args]: unknown[]) => args) as unknown[][], kind)
/**
 * Plays a message from the main process. It does not rest afterwards, so a caller who needs the
 * effect follows with at or rest.
 */
const hear = (...message: unknown[]) => sheet.run(message => (window as any).hear(...message), message)
/**
 * The event bubbles from the chosen element, so a listener on the window hears it and can still
 * tell where it was typed.
 */
const key = async (name: string, keys: object = {}, selector = 'body') => {
  await sheet.run((name, keys, selector) => document.querySelector(selector)!.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true, ...keys })), name, keys, selector)
  return at()
}
const CTRL = { ctrlKey: true }
/**
 * Zwei is the second volume of the library and the one most tests start in.
 */
const INSIDE = { lastPlace: { project: '/Winter', book: '/Winter/books/Zwei' } }

test('a start ends where the last run did, or above it where that no longer answers', async () => {
  // Each row holds what the last run left, where the window must stand, and whether a project is
  // open. In the fourth row the volume belongs to another project, so the window stops at the
  // shelf of Sommer. In the last the add-on is gone, which costs the view but not the volume.
  for (const [ended, stands, open] of [
    [{}, 'books', false],
    [{ lastPlace: { project: '/Gone', book: null } }, 'books', false],
    [{ lastPlace: { project: '/Weg', book: null } }, 'books', false],
    [{ lastPlace: { project: '/Sommer', book: '/Winter/books/Zwei' } }, 'books Sommer', true],
    [INSIDE, 'manuscript Winter Zwei', true],
    [{ ...INSIDE, lastView: { view: 'addons', addon: null } }, 'addons Winter Zwei', true],
    [{ ...INSIDE, lastView: { view: 'addon', addon: 'acme.gone' } }, 'manuscript Winter Zwei', true],
  ] as const) {
    await start(ended)
    assert.equal(await at(), stands)
    // The window reports its place exactly once, and asks for the chooser just when no project
    // could be opened. The first row thus expects [[false]] and one library.switch, the fifth
    // [[true]] and none.
    assert.deepEqual([await told('window.placed'), (await told('library.switch')).length], [[[open]], open ? 0 : 1])
  }
})

test('a sign of the rail leads into its place, and pressed there back to where one came from', async () => {
  await start(INSIDE)
  const shelf = '[data-goto="books"]'
  const puzzle = '[data-goto="addons"]'
  // The last three presses go from one add-on to another and then press the second again. That
  // leads to the manuscript and not to acme.map: a step between add-ons does not replace the place
  // one came from.
  assert.deepEqual(
    [await click(shelf), await click(shelf), await click(puzzle), await click(puzzle), await click('[data-addon="acme.map"]'), await click('[data-addon="acme.time"]'), await click('[data-addon="acme.time"]')],
    ['books Winter', 'manuscript Winter Zwei', 'addons Winter Zwei', 'manuscript Winter Zwei', 'addon Winter Zwei', 'addon Winter Zwei', 'manuscript Winter Zwei'])
  assert.equal(await sheet.run(() => document.title), 'Winter · Zwei · Calvenor Writing')
  // Its title is a single space, so the name of the add-on stands in for it.
  assert.equal(await sheet.run(() => document.querySelector('[data-addon="acme.time"]')!.getAttribute('aria-label')), 'acme.time')
  // Every way out keeps the place first, then what was written.
  assert.deepEqual((await sheet.run(() => (window as any).done as string[])).slice(-2), ['keep', 'save'])
})

test('the second press of a double click means nothing to what has come up under the pointer', async () => {
  await start(INSIDE)
  const press = async (clickCount: number) => {
    // Measured anew for each press, nine pixels inside the button's corner, as the window may have
    // changed in between.
    const [x, y] = await sheet.run(() => { const { left, top } = document.querySelector('[data-goto="books"]')!.getBoundingClientRect(); return [left + 9, top + 9] })
    // Sent as real input, since this is what carries a click count; the click method used
    // elsewhere in these tests says nothing of a second press.
    for (const type of ['mousePressed', 'mouseReleased']) await sheet.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount })
    return at()
  }
  // The first press leads to the shelf, the second of the same double click is passed over, and a
  // new single press leads back.
  assert.deepEqual([await press(1), await press(2), await press(1)], ['books Winter', 'books Winter', 'manuscript Winter Zwei'])
  // The first one fell in the chooser.
  await hear('library.onOpen', '/Winter')
  assert.deepEqual([await press(2), await press(1)], ['manuscript Winter Zwei', 'books Winter'])
})

test('keys and the mouse walk between the storeys and never into an empty one', async () => {
  await start(INSIDE)
  // Buttons 3 and 4 are the back and forward buttons of a mouse.
  const thumb = async (button: number) => { await sheet.run(button => window.dispatchEvent(new MouseEvent('mouseup', { button })), button); return at() }
  // Forward has nowhere to go from the manuscript; after one step back it returns to the volume
  // that was left.
  assert.deepEqual([await thumb(4), await thumb(3), await thumb(4)], ['manuscript Winter Zwei', 'books Winter', 'manuscript Winter Zwei'])
  // Ctrl+2 leaves for the shelf, and Ctrl+3 does not lead into a manuscript from there. The last
  // press of back leaves the window on the shelf as well.
  assert.deepEqual([await key('2', CTRL), await key('3', CTRL), await thumb(3)], ['books Winter', 'books Winter', 'books Winter'])
  // Back was pressed twice in this walk, yet the chooser was asked for once: the first press still
  // had the shelf to go to.
  assert.equal((await told('library.switch')).length, 1)
  await click('[data-goto="addons"]')
  // Under a veil the keys must not walk, so Ctrl+2 leaves the window among the add-ons.
  await hear('window.onVeil', true)
  assert.equal(await key('2', CTRL), 'addons Winter')
})

test('a project picked in the chooser opens, and the one that is open stays as it was left', async () => {
  await start(INSIDE)
  await hear('library.onOpen', '/Winter')
  assert.equal(await at(), 'manuscript Winter Zwei')
  // Weg is listed as missing. Picking it must not cost the author the volume that is open.
  await hear('library.onOpen', '/Weg')
  assert.equal(await at(), 'manuscript Winter Zwei')
  await hear('library.onOpen', '/Sommer')
  assert.equal(await at(), 'books Sommer')
})

test('a project made anew in the folder of one that was thrown away opens on its own empty shelf', async () => {
  await start(INSIDE)
  // Same folder, other content: comparing paths alone would keep Zwei open, though the shelf no
  // longer has it. The changed answer lasts until the next reload.
  await sheet.run(() => { (window as any).answers['books.list'] = () => [] })
  await hear('library.onOpen', '/Winter')
  assert.equal(await at(), 'books Winter')
  assert.equal(await sheet.run(() => document.querySelectorAll('[data-book]').length), 0)
})

test('the interface zooms by keys, the paper by the wheel, and a change of either says itself', async () => {
  await start(INSIDE)
  // A hidden sign counts as null, whatever text it may still hold.
  const sign = () => sheet.run(() => { const sign = document.getElementById('zoomsign')!; return sign.hidden ? null : sign.textContent })
  assert.equal(await sign(), null)
  await key('0', CTRL)
  // Ctrl+0 at the normal size changes nothing, so nothing may be written either.
  assert.deepEqual(await told('settings.set').then(sets => sets.filter(([key]) => key === 'uiScale')), [])
  await key('+', CTRL)
  assert.equal(await sign(), '110 %')
  // A key that is held repeats before the settings have followed.
  await sheet.run(() => { for (let times = 0; times < 3; times++) window.dispatchEvent(new KeyboardEvent('keydown', { key: '-', ctrlKey: true })) })
  await sheet.run(async () => { while (document.getElementById('zoomsign')!.textContent !== '80 %') await new Promise(done => setTimeout(done, 10)) })
  // Turns the wheel over a new element in the manuscript, which is given the paper's class or not.
  // Whether the event was prevented tells if the window took the turn for itself.
  const wheel = (inPaper: boolean) => sheet.run(inPaper => {
    const paper = document.querySelector('.view[data-view="manuscript"]')!.appendChild(document.createElement('div'))
    if (inPaper) paper.className = 'paper'
    const turn = new WheelEvent('wheel', { ctrlKey: true, deltaY: -1, bubbles: true, cancelable: true })
    paper.dispatchEvent(turn)
    return turn.defaultPrevented
  }, inPaper)
  assert.deepEqual([await wheel(true), await wheel(false)], [true, false])
  // The turn over the paper raised it from 100 to 110. Still being the last entry, it also shows
  // that the turn beside the paper added nothing.
  assert.equal((await sheet.run(() => (window as any).done as string[])).at(-1), 'sheet 110')
})

test('Ctrl+Z outside a text takes back what the window did, and says what', async () => {
  await start(INSIDE)
  // The message stands in the strip for the eye and in the live region for a screen reader; both
  // must say the same.
  const says = () => sheet.run(() => [document.querySelector('.stripsaid')?.textContent, document.getElementById('live')!.textContent])
  // Undo and redo get the same answer, so the wording below can depend only on which key was
  // pressed.
  const moves = (moved: unknown) => sheet.run(moved => { for (const way of ['undo', 'redo']) (window as any).answers[`steps.${way}`] = () => moved }, moved)
  // One changed setting is called by its name, several are counted: theme and mode together give
  // '2 settings'. A step without a name falls back to its kind, as 'order' does. Redo answers to
  // Ctrl+Shift+Z as well as Ctrl+Y.
  for (const [moved, name, keys, said] of [
    [false, 'z', CTRL, 'Nothing to undo'],
    [{ kind: 'settings', keys: ['theme'] }, 'z', CTRL, 'Undone: Theme'],
    [{ kind: 'settings', keys: ['theme', 'mode'] }, 'Z', { ...CTRL, shiftKey: true }, 'Redone: 2 settings'],
    [{ kind: 'order', name: '' }, 'y', CTRL, 'Redone: order'],
    [{ kind: 'fields', name: 'Zwei' }, 'z', CTRL, 'Undone: Zwei'],
  ] as const) {
    await moves(moved)
    await key(name, keys)
    assert.deepEqual(await says(), [said, said])
  }
  // A field with text keeps its own history; AltGr types.
  await sheet.run(() => { document.querySelector('main')!.append(Object.assign(document.createElement('input'), { value: 'x' })) })
  await key('z', CTRL, 'main > input')
  await key('z', { ...CTRL, altKey: true })
  // The three are the plain Ctrl+Z rows of the table above. Neither the key in the filled field
  // nor the one with Alt may add a fourth.
  assert.equal((await told('steps.undo')).length, 3)
})

test('a shelf that cannot be read takes away one switched-off add-on and leaves the rest standing', async () => {
  await start(INSIDE)
  // Reads the add-ons in the order of their buttons, so a changed order would fail as well.
  const tools = () => sheet.run(() => [...document.querySelectorAll<HTMLElement>('#railtools button')].map(tool => tool.dataset.addon))
  assert.deepEqual(await tools(), ['acme.map', 'acme.time'])
  // An error says nothing about which add-ons exist, so the rail keeps what it had.
  await sheet.run(() => (window as any).setRailFrom({ answer: { error: { code: 'read' } } }))
  assert.deepEqual(await tools(), ['acme.map', 'acme.time'])
  // The same error, but now it is known which add-on went. Its button alone disappears, and the
  // main process is told to drop what it held for it.
  await sheet.run(() => (window as any).setRailFrom({ answer: { error: { code: 'read' } }, gone: 'acme.map' }))
  assert.deepEqual([await tools(), await told('editor.drop')], [['acme.time'], [['acme.map']]])
})

test('every question of the main process is answered, under its own ticket', async () => {
  await start({})
  // Returns the last answer given, which begins with its ticket; an answer under another ticket or
  // a question passed over shows up in the comparison.
  const asks = async (ticket: number, want: string, offer?: object) => { await hear('addon.onAsk', ticket, want, offer); await rest(); return (await told('addon.told')).at(-1) }
  const none = { book: null, project: null, selection: null }
  assert.deepEqual(await asks(1, 'place'), [1, none])
  // Without an open volume there is no chapter to go to, and the answer says so instead of staying
  // away.
  assert.deepEqual(await asks(2, 'reveal', {}), [2, { ...none, went: false, why: 'chapter' }])
  // A deadline of 0 has long passed, so the edit is turned down as late before anything else about
  // it counts.
  assert.deepEqual(await asks(3, 'edit', { until: 0 }), [3, { ...none, written: false, why: 'late', at: 0 }])
  await start({ ...INSIDE, lastView: { view: 'addons', addon: null } })
  const place = { book: '/Winter/books/Zwei', project: '/Winter', selection: null }
  // With a volume open the same empty request succeeds, and it brings the window from the add-ons
  // to the manuscript.
  assert.deepEqual(await asks(4, 'reveal', {}), [4, { ...place, went: true, why: null }])
  assert.equal(await at(), 'manuscript Winter Zwei')
  // Nine seconds are left, so this one is not late. It names nothing to write and the volume is
  // empty, hence 'failed'.
  assert.deepEqual(await asks(5, 'edit', { until: Date.now() + 9000 }), [5, { ...place, written: false, why: 'failed', at: 0 }])
})

test('the settings find written down what was just typed', async () => {
  await start(INSIDE)
  // Emptied so that just what the click sets off is compared.
  await sheet.run(() => { (window as any).done.length = 0 })
  await click('#gear')
  assert.deepEqual([await sheet.run(() => (window as any).done), (await told('settings.open')).length], [['save'], 1])
})

test('what changes elsewhere is followed, and only what moves a break pours the sheets', async () => {
  await start(INSIDE)
  // Announces the full settings with one change laid over them, as the main process would, and
  // returns the work the window did because of it.
  const poured = async (change: object) => {
    await sheet.run(change => { const page = window as any; page.done.length = 0; page.hear('settings.onChanged', { ...page.settings, ...change }) }, change)
    await rest()
    return sheet.run(() => (window as any).done as string[])
  }
  assert.deepEqual(await poured({ theme: 'amethyst', mode: 'dark' }), [])
  assert.deepEqual(await sheet.run(() => ({ ...document.documentElement.dataset })), { theme: 'amethyst', mode: 'dark' })
  // The typeface of the book moves line breaks, so the sheets are poured; the spelling switch sets
  // off the checks alone.
  assert.deepEqual([await poured({ bookFont: 'lora' }), await poured({ spelling: false })], [['pour'], ['checks']])
  await poured({ lang: 'de' })
  const gear = () => sheet.run(() => document.getElementById('gear')!.getAttribute('aria-label'))
  // The words of the other language are fetched first.
  for (let tries = 0; await gear() === 'Settings' && tries < 200; tries++) await rest()
  assert.equal(await gear(), 'Einstellungen')
  // This is Zwei, the open volume. The window holds a copy of the record, so it learns of the new
  // format when the library is announced as changed and it asks again.
  await sheet.run(() => { (window as any).library.books[1].pageFormat = 'paperback'; (window as any).done.length = 0 })
  await hear('library.onChanged')
  await rest()
  assert.deepEqual(await sheet.run(() => (window as any).done), ['pour'])

  // Any run may name a typeface of the author's own.
  const fontsAre = async (...families: string[]) => {
    // Replaces the list before announcing it, since the window fetches it on hearing the news.
    await sheet.run(families => { const page = window as any; page.done.length = 0; page.answers['fonts.list'] = () => families.map(family => ({ family, files: {} })) }, families)
    await hear('fonts.onChanged')
    await rest()
    return sheet.run(() => (window as any).done as string[])
  }
  // A family that comes or goes pours the sheets. Hearing the same list again does not, so a
  // needless announcement costs no layout.
  assert.deepEqual([await fontsAre('Birke'), await fontsAre('Birke'), await fontsAre()], [['pour'], [], ['pour']])
})

test('the frame around a workspace holds whatever its add-on says of it', async () => {
  await start(INSIDE)
  await click('[data-addon="acme.map"]')
  // Without an icon the key is left out altogether rather than set to undefined.
  const entry = (id: string, icon?: string, label = id) => ({ id, label, ...icon && { icon } })
  // Sends a frame and reads back six things: the title, the layout's class, where the hole begins,
  // how many different left edges the labels have, how many blanks stand in for icons, and which
  // row is marked.
  const frame = async (title: string, sidebar: object[], buttons: object[] = []) => {
    await hear('addon.onFrame', 'acme.map', { title, sidebar, buttons })
    return sheet.run(() => {
      const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
      const lefts = all('.addonentry > .addonlabel').map(label => label.getBoundingClientRect().left)
      return [
        document.querySelector('.addonname')!.textContent, document.querySelector('.addonname')!.parentElement!.parentElement!.className, Math.round(document.querySelector('.addonhole')!.getBoundingClientRect().left),
        new Set(lefts).size, all('.addonvoid').length, all('.addonentry[aria-current]').map(row => row.dataset.pick).join(),
      ]
    })
  }
  // One left edge means the labels line up, whatever stands before them. Just cc, which names no
  // icon, gets a blank; bb keeps its icon's place although the sign is unknown.
  assert.deepEqual(await frame('Isles', [entry('aa', 'map'), entry('bb', 'no_such_sign_of_forty_characters_at_all'), entry('cc')], [entry('go')]), ['Isles', 'addonside', 278, 1, 1, ''])
  for (const id of ['bb', 'go']) await click(`[data-pick="${id}"]`)
  // Rows and buttons report a pick the same way, under the add-on's name and their own id.
  assert.deepEqual(await told('addon.pick'), [['acme.map', 'bb'], ['acme.map', 'go']])
  // The title is cut at 40 characters, not code units: each of these takes two units, so a cut by
  // length would leave 20. No row has an icon now, so no blanks are needed, and bb stays marked as
  // it is still there.
  assert.deepEqual(await frame('😀'.repeat(41), [entry('bb'), entry('cc')]), ['😀'.repeat(40), 'addonside', 278, 1, 0, 'bb'])
  // A blank title gives way to the add-on's name. Without rows the sidebar goes, and the hole
  // moves left by its 220 pixels, from 278 to 58.
  assert.deepEqual(await frame('  ', []), ['acme.map', 'addondesk', 58, 0, 0, ''])
  // The row is back, but its mark went when the frame before had no such row.
  assert.deepEqual((await frame('Isles', [entry('bb')]))[5], '')
  // This add-on is not the one on show, so its frame must not replace the title that stands.
  await hear('addon.onFrame', 'acme.time', { title: 'Time', sidebar: [], buttons: [] })
  assert.equal(await sheet.run(() => document.querySelector('.addonname')!.textContent), 'Isles')

  // In the narrowest window every button stays in reach.
  await sheet.resize(800, 500)
  // Eight buttons with long labels, the odd ones with an icon, are more than the width holds at
  // full length.
  await frame('A title that is as long as it may get..', [entry('aa', 'map')], Array.from({ length: 8 }, (_, at) => entry(`b${at}`, at % 2 ? 'map' : undefined, 'A label as long as labels may be at most')))
  const places = await sheet.run(() => [...document.querySelectorAll('.addonaction')].map(button => button.getBoundingClientRect()).map(({ left, right, width }) => [left, right, width] as const))
  // Each button keeps at least 34 pixels, ends within the window's 800, and begins at least 6
  // after the one before it.
  assert.ok(places.every(([left, right, width], at) => width >= 34 && right <= 800 && (!at || left >= places[at - 1]![1] + 6)), JSON.stringify(places))
  assert.deepEqual(await inaccessible(sheet), [])
  // The sheet is shared, so the narrow size must not reach the next test.
  await sheet.resize()
})

test('an accessibility check of the window finds nothing', async () => {
  await start(INSIDE)
  // Checked on the shelf with its two volumes; the frame of an add-on has its own check in the
  // test above.
  await click('[data-goto="books"]')
  assert.deepEqual(await inaccessible(sheet), [])
})
