/*
 * Exercises the page of the settings window alone, with the main process answered from inside the
 * page. Each test opens the page afresh with a world of its own: settings, project, fonts, words,
 * or refusals. It then presses real keys and mouse buttons, and compares what is shown with the
 * record of calls the page made. One sheet serves all tests in turn, so state must come from the
 * world passed to the opening and not from an earlier test.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { after, before, test } from 'node:test'
import { BUILD } from '../../../src/main/place'
import { until } from '../../kit/hands'
import { openSheet, type Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'

/**
 * These three live in the page and not in the test process, so they can be named only inside
 * functions that are run there. The first is the record of calls, each with its name and
 * arguments.
 */
declare const told: [kind: string, ...args: any[]][]
/**
 * Raises an event in the page as though it had come from elsewhere.
 */
declare const hear: (kind: string, ...args: unknown[]) => void
/**
 * Changes whether a language package is there while the page is open.
 */
declare const have: (tag: string, there: boolean) => void

let page: Sheet
before(async () => {
  // The built page lends its markup: what stands between the body tag and the last script tag. If
  // the pattern finds nothing, the setup fails here before any test runs.
  const html = readFileSync(join(BUILD.root, 'src/window/settings/settings.html'), 'utf8')
  page = await openSheet('test/window/settings/fixture.ts', { width: 860, height: 580 }, /<body[^>]*>([\s\S]*)<script/.exec(html)![1])
})
after(() => page.close())

const PROJECT = { dir: '/home/greta/Winter', name: 'Winter', author: 'Greta' }

/** Opens the window in a fresh page, on a category. */
async function open(cat: string, world: object = {}): Promise<void> {
  // The world is kept in session storage because it has to outlive the reload. The record is set
  // to null first, so the wait below cannot be met by the old page. The spread replaces whole
  // entries: a test that passes its own settings loses the default language and has to name one.
  await page.run(world => { (globalThis as any).told = null; sessionStorage.world = JSON.stringify(world); location.reload() }, { settings: { lang: 'en' }, context: { cat }, ...world })
  // A call can fail while the page is being reloaded; that counts as “not yet” and the question is
  // asked again.
  await until('the window', () => page.run(() => told?.length && document.querySelector('.scroller')).catch(() => false))
}
/**
 * A short pause inside the page, for its answers and its painting to come through before anything
 * is read.
 */
const rest = () => page.run(() => new Promise(done => setTimeout(done, 20)))
/**
 * Fields give their value, everything else its rendered text, in which separate lines are joined
 * by line breaks.
 */
const read = (selector: string) => page.run(wanted => [...document.querySelectorAll<HTMLElement>(wanted)].map(one => one instanceof HTMLInputElement ? one.value : one.innerText), selector)
/**
 * Gives the arguments of the recorded calls of one name, without the name. The page also stores
 * its own place now and then; those writes are left out, or they would upset every comparison.
 */
const written = (kind = 'settings.set') => page.run(wanted => told.filter(([name, key]) => name === wanted && key !== 'settingsPlace').map(([, ...args]) => args), kind)
/**
 * A hidden strip gives null even if an old text is still in it.
 */
const strip = () => page.run(() => document.getElementById('strip')!.hidden ? null : document.getElementById('strip')!.textContent)
const focused = () => page.run(() => document.activeElement!.getAttribute('aria-label') ?? document.activeElement!.textContent)
/**
 * Enter is sent with its character unless a modifier is held; the other keys go by name alone.
 */
const press = async (key: string, modifiers = 0) => { await page.press(key, key === 'Enter' && !modifiers ? '\r' : undefined, modifiers); await rest() }
/**
 * Bits of the modifier mask in the DevTools protocol, so they could be added for a key with both.
 */
const [CTRL, SHIFT] = [2, 8]
/** The middle of an element, once it stands still. */
const middle = (selector: string) => page.run(async wanted => {
  // Typefaces that arrive late move the rows, and what moves is not pressed yet.
  for (let last = ''; ;) {
    // The place counts once two measurements, two frames apart, agree. The first pass can never
    // return, as there is nothing yet to compare with.
    await document.fonts.ready
    const element = document.querySelector(wanted)!
    element.scrollIntoView({ block: 'nearest' })
    const { left, top, width, height } = element.getBoundingClientRect()
    if (last === `${left} ${top}`) return [left + width / 2, top + height / 2] as const
    last = `${left} ${top}`
    await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
  }
}, selector)
/**
 * Sends a press at a point of the window and not to an element, so whatever lies on top there
 * receives it.
 */
async function click(selector: string): Promise<void> {
  await page.click(...await middle(selector))
  await rest()
}
const keyRow = (id: string) => `[data-row="${id}"] .keyfield`

test('a shortcut is recorded in its field, and what cannot be is said there', async () => {
  await open('keys', { settings: { lang: 'en', keys: { 'some.addon/run': 'F4' } } })
  await click(keyRow('tree'))
  assert.deepEqual(await read(keyRow('tree')), ['Press a key'])
  // Incomplete and refused keys leave the field listening.
  await press('Shift', SHIFT)
  // The whitespace between the parts of the key is a matter of layout and is taken out before
  // comparing.
  assert.equal((await read(keyRow('tree')))[0]!.replace(/\s+/g, ''), 'Shift+')
  // The refusal does not end the recording, which is why F6 below is taken without another click
  // on the field.
  await press('z', CTRL)
  assert.equal(await strip(), 'Ctrl+Z is fixed: Undo.')
  await press('F6')
  assert.equal(await strip(), 'F6 belonged to “Switch half”. That row is empty now.')
  assert.deepEqual(await read(keyRow('half')), ['Empty'])
  // An empty string means that a row has no key, while a row that is not in the record has its
  // default. “Switch half” therefore needs an entry to stay empty.
  assert.deepEqual((await written()).at(-1), ['keys', { 'some.addon/run': 'F4', tree: 'F6', half: '' }])

  // Its own default again is no deviation; Delete takes the key away; Escape only ends the recording.
  await click(keyRow('tree'))
  // F9 is the default of this row, so its entry vanishes from the record instead of being stored.
  await press('F9')
  assert.equal(await strip(), '“Documents” is now on F9.')
  assert.deepEqual((await written()).at(-1), ['keys', { 'some.addon/run': 'F4', half: '' }])
  await click(keyRow('goBooks'))
  await press('Delete')
  assert.equal(await strip(), '“To the library” has no shortcut now.')
  await click(keyRow('goBooks'))
  // Had Escape gone on to the window as well, the record would hold a call that closes it.
  await press('Escape')
  assert.deepEqual(await written('dialog.done'), [])
  // An add-on that is off loses its key, and nobody hears a name no row has.
  await click(keyRow('goBooks'))
  await press('F4')
  assert.equal(await strip(), '“To the library” is now on F4.')
  // F4 passed to the library, so the add-on's entry was emptied. The strip does not mention it, as
  // no row on the page could be named.
  assert.deepEqual((await written()).at(-1), ['keys', { 'some.addon/run': '', half: '', goBooks: 'F4' }])
  // Set back, a row takes its own key wherever it lies.
  await click('[data-row="goBooks"] .reset')
  assert.deepEqual((await written()).at(-1), ['keys', { 'some.addon/run': '', half: '' }])
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('[data-row="goBooks"] .reset')!.hidden), true)
  // The reset button hides itself, so the focus moves on to the field of the same row and is not
  // lost.
  assert.equal(await focused(), 'Record a shortcut for “To the library”')
  // No recording is running any more, so the key reaches the window as a shortcut and lowers the
  // scale instead of landing in the field.
  await press('-', CTRL)
  assert.deepEqual((await written()).at(-1), ['uiScale', 90])
})

test('typed values are taken when the field is left or on Enter, and only as they may stand', async () => {
  // The last column is the first call written, and undefined means that nothing may be. 5000 is
  // brought down to 999 and 0 up to 1, but 20.5 and an empty field give the old 20 back. A blank
  // folder is stored as null; an author may be empty, a project's name may not.
  const cases: [cat: string, row: string, typed: string, shown: string, kind: string, write: unknown[] | undefined][] = [
    ['backup', 'backupKeep', '5000', '999', 'settings.set', ['backupKeep', 999]],
    ['backup', 'backupKeep', '0', '1', 'settings.set', ['backupKeep', 1]],
    ['backup', 'backupKeep', '20.5', '20', 'settings.set', undefined],
    ['backup', 'backupKeep', '', '20', 'settings.set', undefined],
    ['backup', 'backupDir', ' ', '', 'settings.set', ['backupDir', null]],
    ['project', 'name', '  ', 'Winter', 'project.set', undefined],
    ['project', 'author', '', '', 'project.set', [PROJECT.dir, { author: '' }]],
  ]
  for (const [cat, row, typed, shown, kind, write] of cases) {
    // Each case gets a fresh window, so the first recorded write can only come from that case.
    await open(cat, { project: PROJECT, settings: { lang: 'en', backupDir: '/old' } })
    await click(`[data-row="${row}"] input`)
    // The old value is selected so that typing replaces it, and Delete empties the field when
    // there is nothing to type.
    await page.run(() => (document.activeElement as HTMLInputElement).select())
    if (typed) await page.type(typed)
    else await press('Delete')
    await press('Tab')
    assert.deepEqual([await read(`[data-row="${row}"] input`), (await written(kind))[0]], [[shown], write], `${row}: "${typed}"`)
  }
  // Escape gives the edit up first, and the window on the second press.
  await page.run(() => document.querySelector<HTMLInputElement>('[data-row="name"] input')!.focus())
  // This goes on in the window of the last case, where the project's name is still “Winter”.
  await page.type('x')
  await press('Escape')
  assert.deepEqual([await read('[data-row="name"] input'), await written('dialog.done')], [['Winter'], []])
  await press('Escape')
  assert.deepEqual(await written('dialog.done'), [[null]])
  // A click beside the window closes it without leaving the field.
  await page.run(() => document.querySelector<HTMLInputElement>('[data-row="name"] input')!.select())
  await page.type('Sommer')
  // No blur comes before this event, so the window has to take in the open edit by itself before
  // it closes.
  await page.run(() => hear('window.onVeilClick'))
  // The record now holds two calls to close: one from the second Escape above and one from this
  // click.
  assert.deepEqual([(await written('project.set')).at(-1), await written('dialog.done')], [[PROJECT.dir, { name: 'Sommer' }], [[null], [null]]])
})

test('a field that was only looked at takes what another window has written since', async () => {
  await open('backup')
  await click('[data-row="backupKeep"] input')
  // As the record itself: this window writes its place into it now and then, and hears all of it again.
  await page.run(() => { (window as any).answers['settings.set']('backupKeep', 50) })
  // Leaving the field must not put the 20 it showed on entering over the 50 that has come in
  // since.
  await press('Tab')
  // The change from elsewhere went past the record, so the empty list proves that the field wrote
  // nothing itself.
  assert.deepEqual([await read('[data-row="backupKeep"] input'), await written()], [['50'], []])
})

test('a refused write is said and leaves what was held', async () => {
  // The world names the settings whose writes are turned down.
  await open('writing', { refuses: ['quotes'] })
  await click('[data-row="quotes"] .swx')
  assert.equal(await strip(), 'This value does not fit here.')
  // The switch stays on, since its value was not accepted; it must not show what was merely tried.
  assert.equal(await page.run(() => document.querySelector('[data-row="quotes"] .swx')!.getAttribute('aria-checked')), 'true')
  // The strip goes with the next click.
  await click('[data-row="dash"] .swx')
  assert.equal(await strip(), null)
  assert.deepEqual((await written()).at(-1), ['dash', false])
  // The page of typefaces reports a refusal in other words than a plain switch does.
  await open('fonts', { refuses: ['bookFont'] })
  await click('[aria-label="Choose “Lato” as the base face"]')
  assert.equal(await strip(), 'Nothing could be written. ')
})

test('the backups kept are counted or dated, and a choice swaps the two rows at once', async () => {
  await open('backup')
  // Tells for the two rows whether they are hidden; the number to keep comes first, the age
  // second.
  const rows = () => page.run(() => ['backupKeep', 'backupAge'].map(id => document.querySelector<HTMLElement>(`[data-row="${id}"]`)!.hidden))
  assert.deepEqual(await rows(), [false, true])
  await click('[data-row="backupSweep"] .select')
  await press('ArrowDown')
  await press('Enter')
  // Once the list has closed, the focus is back on its button, whose label already names the new
  // choice.
  assert.deepEqual([await rows(), await focused()], [[true, false], 'Procedure: by age'])
})

test('the window\'s search finds rows by what they say and hold, in every zone, and they work in the answer', async () => {
  await open('ui', { project: PROJECT, settings: { lang: 'de', dash: false } })
  // What was searched before is selected and so replaced, which lets the searches follow one
  // another in the same window.
  const find = async (text: string) => {
    await click('.railfind input')
    await page.run(() => (document.activeElement as HTMLInputElement).select())
    await page.type(text)
    await rest()
  }
  // Written in capitals to show that case does not matter. The title of the answer gives the way
  // to the row: zone, page and group.
  await find('GEDANKENSTRICH')
  assert.deepEqual(await read('.cardtitle'), ['Allgemein → Schreiben · Beim Tippen'])
  assert.match((await read('.countline'))[0]!, /^1 von \d+$/)
  assert.deepEqual(await read('.found'), ['Gedankenstrich'])
  // While an answer is shown, no page of the rail counts as the chosen one.
  assert.deepEqual(await page.run(() => document.querySelectorAll('[data-cat][aria-selected=true]').length), 0)
  await click('[data-row="dash"] .swx')
  assert.deepEqual((await written()).at(-1), ['dash', true])
  // Switching a row must not search again or close the answer, or the row would vanish from under
  // the mouse.
  assert.equal((await read('.row')).length, 1, 'the answer stays')

  // A row is found by the key it holds, too, under the name that key has in German.
  await find('strg+n')
  assert.deepEqual(await page.run(() => [...document.querySelectorAll<HTMLElement>('[data-row]')].map(({ dataset }) => dataset.row)), ['newChapter'])
  await find('Wörterbuch')
  assert.ok((await read('.cardtitle')).includes('Projekt → Wörterbuch'))
  await click('[aria-label="Öffnen: Wörterbuch"]')
  // Opening a page from the answer empties the search and selects both the zone and the page
  // within it.
  assert.deepEqual([await read('.railfind input'), await read('[role=tab][aria-selected=true]')], [[''], ['Projekt', 'Wörterbuch']])
  await find('nichts davon')
  assert.deepEqual(await read('.countline'), ['Darauf passt nichts in diesem Fenster.'])
  await press('Escape')
  // The first Escape is used up by the search, so the window stays open.
  assert.deepEqual([await read('.railfind input'), await written('dialog.done')], [[''], []])
})

test('the shortcuts have a search of their own, which Ctrl+F reaches', async () => {
  await open('keys')
  // On this page the key leads to the page's own field and not to the search in the rail.
  await press('f', CTRL)
  await page.type('library')
  await rest()
  assert.deepEqual([await focused(), await read('.rowlabel'), (await read('.count'))[0]!.split(' ')[0]], ['Search the shortcuts', ['To the library'], '1'])
  // Typed before what stands there, the letters stay in their order.
  await press('Home')
  await page.type('no ')
  await rest()
  assert.deepEqual([await read('.bar input'), await read('.rowlabel')], [['no library'], []])
  // The caret stands behind “no ”, so the field now reads “no  of Babellibrary”, which no shortcut
  // matches.
  await page.type(' of Babel')
  await rest()
  assert.deepEqual(await read('.countline'), ['No shortcut matches that.'])
})

test('an add-on\'s settings, checks and shortcuts stand like the program\'s own', async () => {
  const owner = 'some.addon'
  // The two rows of group A are kept apart by one of group B, and the first has no group, to try
  // how they are gathered.
  const rows = [
    { id: 'lone', type: 'switch', label: 'Lone', default: true },
    { id: 'a', type: 'number', label: 'Goal', hint: 'Words a day', group: 'A', default: 500, min: 1, max: 900 },
    { id: 'b', type: 'text', label: 'Name', group: 'B', default: '' },
    { id: 'a2', type: 'segment', label: 'Way', group: 'A', default: 'x', options: [{ value: 'x', label: 'X' }, { value: 'y', label: 'Y' }] },
  ]
  await open(`${owner}/category`, {
    categories: [{ id: `${owner}/category`, owner, zone: 'general', title: 'Goals', rows }], values: { [owner]: { lone: true, a: 700, b: '', a2: 'x' } },
    checks: [{ id: 'spelling' }, { id: `${owner}/echo`, owner, label: 'Echoes', title: 'Goals' }],
    commands: [{ id: `${owner}/run`, key: 'F4', owner, label: 'Run it', title: 'Goals' }],
  })
  // Group A stands where its first row was, with the later one drawn up to it; the row without a
  // group stands alone.
  assert.deepEqual(await read('.group'), ['Lone', 'A\nGoal\nWords a day\nWay\nX\nY', 'B\nName'])
  await click('[data-row="some.addon/a"] .reset')
  // The value was 700 and the default 500. An add-on's value is set back by writing the default
  // through its own call, not by a write to the settings.
  assert.deepEqual([await written('addon.tune'), await read('[data-row="some.addon/a"] input')], [[[owner, 'a', 500]], ['500']])
  await click('[data-cat="writing"]')
  await click(`[data-row="${owner}/echo"] .swx`)
  await click(`[data-row="${owner}/echo"] .swx`)
  // Switched off, the check is noted as false; switched on again, its entry goes, since on is the
  // default and only deviations are kept.
  assert.deepEqual(await written(), [['checks', { [`${owner}/echo`]: false }], ['checks', {}]])
  await click('[data-cat="keys"]')
  assert.deepEqual(await read(keyRow(`${owner}/run`)), ['F4'])
})

test('the project\'s words are taken in and handed back, with their own undo', async () => {
  await open('dict', { project: PROJECT, words: ['Aar'] })
  await click('.takein')
  // A new word, one that is already there, and one with a blank in it: only the first may change
  // the list.
  for (const word of ['Nebelkrähe', 'Aar', 'zwei Worte']) {
    // A word that was not accepted may still stand in the field, so it is cleared for the next.
    await page.run(() => { document.querySelector<HTMLInputElement>('.takein')!.value = ''; document.querySelector<HTMLInputElement>('.takein')!.focus() })
    await page.type(word)
    await press('Enter')
  }
  assert.deepEqual([await read('.word'), await read('.count')], [['Aar', 'Nebelkrähe'], ['2 words']])
  await page.run(() => { document.querySelector<HTMLInputElement>('.takein')!.value = '' })
  // Word after word, without a look at where the keyboard stands.
  for (const key of ['U', 'Enter', 'V', 'Enter']) await page.press(key, key === 'Enter' ? '\r' : key).then(rest)
  // All four keys arrived in the field, so it kept the focus while the list was painted anew after
  // each word.
  assert.deepEqual(await read('.word'), ['Aar', 'Nebelkrähe', 'U', 'V'])
  // Takes back the two short words, the last one first, which leaves the two from before.
  for (const _word of ['V', 'U']) await press('z', CTRL)
  await click('.cross')
  // The row that held the focus is gone, so it passes to the button of the next one.
  assert.deepEqual([await read('.word'), await strip(), await focused()], [['Nebelkrähe'], '“Aar” removed. Ctrl+Z brings it back.', 'Remove “Nebelkrähe”'])
  await press('z', CTRL)
  // The word returns to its place in the order, and the focus goes with it.
  assert.deepEqual([await read('.word'), await strip(), await focused()], [['Aar', 'Nebelkrähe'], '“Aar” brought back.', 'Remove “Aar”'])
  // From the rail the key reaches the steps of the whole program.
  await page.run(() => document.querySelector<HTMLElement>('[data-cat="dict"]')!.focus())
  await press('z', CTRL)
  // The program's own steps are empty here, and the words, which keep theirs apart, are left as
  // they are.
  assert.deepEqual([(await read('.word')).length, await strip()], [2, 'Nothing to undo'])
})

test('what the disk refuses is said, and a typed word is not lost', async () => {
  // With `full` every write of this test fails; with `sure` the question before the reset counts
  // as answered with yes.
  await open('dict', { project: PROJECT, full: true, sure: true })
  await click('.takein')
  await page.type('Tharek')
  await press('Enter')
  // The word stays in the field and does not enter the list, so it can be tried again.
  assert.deepEqual([await read('.takein'), await read('.word'), await strip()], [['Tharek'], [], 'Nothing could be written. '])
  await page.run(() => document.querySelector<HTMLElement>('.zones [data-zone="general"]')!.click())
  await click('[data-cat="about"]')
  // Going to another page takes the message away, so the one checked below is a new one.
  assert.equal(await strip(), null)
  await click('[data-row="resetAll"] .btn')
  assert.equal(await strip(), 'Nothing could be written. ')
  const [keys] = (await written('settings.reset'))[0] as [string[]]
  // The filter keeps the names that are not in the reset, so an empty list means that all of them
  // are.
  assert.deepEqual(['theme', 'bookFont', 'keys', 'checks', 'backupMarkdown'].filter(key => !keys.includes(key)), [])
  // The reverse of it: chosen folders, the project's name and the place in the window must not be
  // reset.
  assert.deepEqual(['newProjectDir', 'backupDir', 'name', 'settingsPlace'].filter(key => keys.includes(key)), [])
})

test('a typeface in which text stands is removed only after a question', async () => {
  const fonts = ['Birke', 'Ulme'].map(family => ({ family, files: { regular: { url: '/none', name: 'regular.ttf', bytes: 2048, broken: null, variable: false, missing: [] } }, cuts: ['regular'], bytes: 2048, variable: false }))
  // Texts in the face, the face chosen for the book, and the question to expect. In the last case
  // both grounds hold, and being the chosen face comes first.
  const cases: [uses: string[], bookFont: string, asked: string | null][] = [
    [[], 'merriweather', null], [['Snow'], 'merriweather', 'used.one'], [['Snow', 'Ice'], 'merriweather', 'used.many'], [['Snow'], 'Birke', 'chosen.body'],
  ]
  for (const [uses, bookFont, asked] of cases) {
    await open('fonts', { fonts, uses, settings: { lang: 'en', bookFont } })
    await click('[aria-label="Remove “Birke”"]')
    // The question is never answered here, so where one is asked, no removal may be recorded;
    // without a question the removal follows at once.
    assert.deepEqual([(await written('dialog.open')).map(([{ body }]: any) => body), await written('fonts.remove')], asked ? [[`set.fonts.${asked}`], []] : [[], [['Birke']]])
  }
})

test('a row that is pressed while something changes elsewhere hears its click, and is painted anew after it', async () => {
  const font = (family: string) => ({ family, files: {}, cuts: ['regular'], bytes: 2048, variable: false })
  const source = (id: string) => ({ id, kind: 'book', authors: ['Storm, Theodor'], year: '1888', title: id })
  const cases: [cat: string, things: object[], row: (name: string) => string, clicked: string][] = [
    ['fonts', [font('Birke'), font('Ulme')], name => `[aria-label="Choose “${name}” as the base face"]`, 'settings.set'],
    ['sources', [source('Birke'), source('Ulme')], name => `[data-source="${name}"]`, 'dialog.open'],
  ]
  for (const [cat, things, row, clicked] of cases) {
    // Swaps the answer to the list and then raises the change, as if another window had done it.
    // The order matters, because the page asks for the list when it hears the event.
    const elsewhere = (now: object[]) => page.run((cat, now) => {
      (window as any).answers[`${cat}.list`] = () => now
      hear(`${cat}.onChanged`)
    }, cat, now)
    const shown = (name: string) => until(name, () => page.run(wanted => document.querySelector(wanted) !== null, row(name)))
    await open(cat, { project: PROJECT })
    await elsewhere(things.slice(0, 1))
    await shown('Birke')
    const [x, y] = await middle(row('Birke'))
    // Press and release are sent one by one, so that the change can fall between them.
    const hand = (type: string) => page.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1 })
    await hand('mousePressed')
    await elsewhere(things)
    await rest()
    // A browser gives the click to what both press and release hit. Had the row been replaced in
    // between, its click would be lost.
    await hand('mouseReleased')
    // The change was put off, not dropped: the second row appears once the click is through.
    await shown('Ulme')
    assert.equal((await written(clicked)).length, 1, cat)
  }
})

test('two rows handed back one right after the other both go', async () => {
  const source = (id: string) => ({ id, kind: 'book', authors: [id], year: '1888', title: id })
  const waved = ['Aar', 'Ulme', 'Esche'].map(text => ({ rule: 'R', text, message: '' }))
  // A page, the call it makes to remove a row, the button for it, and what the world holds. The
  // sources are put in below instead.
  const cases: [cat: string, act: string, cross: string, world: object][] = [
    ['dict', 'spelling.forget', '.cross', { words: ['Aar', 'Esche', 'Ulme'] }],
    ['waved', 'grammar.unwave', '.cross', { waved }],
    ['sources', 'sources.drop', '.bin', {}],
  ]
  for (const [cat, act, cross, world] of cases) {
    await open(cat, { project: PROJECT, ...world })
    // The disk answers once the second one is pressed.
    await page.run((act, sources) => {
      const { answers } = window as any
      let left = sources
      // The list of sources really gets shorter with each removal, so the page has something to
      // paint anew.
      Object.assign(answers, { 'sources.list': () => left, 'sources.usage': () => [], 'sources.drop': (_: string, id: string) => { left = left.filter(one => one.id !== id); return true } })
      // Wraps the answer so that each removal hangs until it is let go. Every call puts its own
      // release under the same name, so the first must be let go before the second one is made.
      const answer = answers[act]
      answers[act] = async (...args: unknown[]) => {
        await new Promise<void>(done => { (window as any).goOn = done })
        return answer(...args)
      }
      if (act.startsWith('sources')) hear('sources.onChanged')
    }, act, ['Aar', 'Esche', 'Ulme'].map(source))
    await until('three', () => page.run(cross => document.querySelectorAll(cross).length === 3, cross))
    // The second row is measured while all three are there. “2 of” counts the children that hold
    // such a button and passes over the others.
    const [x, y] = await middle(`:nth-child(2 of :has(> ${cross})) > ${cross}`)
    await click(`:nth-child(1 of :has(> ${cross})) > ${cross}`)
    const hand = (type: string) => page.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1 })
    await hand('mousePressed')
    // The first removal is answered while the mouse is down on the second row, when painting anew
    // would move or replace what is pressed.
    await page.run(() => (window as any).goOn())
    await rest()
    await hand('mouseReleased')
    await rest()
    // By now the second call has put its own release in place; this lets that one go.
    await page.run(() => (window as any).goOn())
    await until(`one left of ${cat}`, () => page.run(cross => document.querySelectorAll(cross).length === 1, cross))
    // Both removals have to be in the record, so neither click was swallowed.
    assert.equal((await written(act)).length, 2, cat)
  }
})

test('what was waved away is marked again; with the last one the page is empty', async () => {
  // An entry without a text stands for its rule as a whole, one with a text for that passage
  // alone.
  await open('waved', { project: PROJECT, waved: [{ rule: 'R1', text: null, message: '' }, { rule: 'R2', text: 'am nächsten Tag', message: 'Ein Komma fehlt.' }] })
  assert.deepEqual(await read('.rowtext'), ['This rule: every place', '“am nächsten Tag”\nEin Komma fehlt.'])
  await click('[aria-label="Mark this rule again"]')
  assert.deepEqual([await strip(), await focused()], ['This rule will be marked again.', 'Mark “am nächsten Tag” again: Ein Komma fehlt.'])
  // Pressed without moving the focus first: it went to the remaining entry by itself, so Enter
  // marks that one too.
  await press('Enter')
  // With no entry left, the focus must still land somewhere on the page.
  assert.deepEqual([await read('.emptybox > :first-child'), await focused()], [['Nothing waved away yet.'], 'Not marked'])
})

test('a language package is fetched where it stands, with its measure, and thrown away after a question', async () => {
  await open('langs', { project: PROJECT, books: [{ title: 'Snow', languages: ['en-US'] }] })
  // Hidden hints are left out, as a package carries more of them than it shows at a time.
  const facts = () => read('.pack .hint:not([hidden])')
  assert.deepEqual(await facts(), ['On this machine · 3.4 MB', 'Not downloaded · 10.3 MB · “Snow” is written in it'])
  await click('[aria-label="Download English (US)"]')
  // The button that was pressed keeps the focus while its package is on the way.
  assert.deepEqual([await written('grammar.fetch'), await focused(), (await facts()).at(-1)], [[[['en-US']]], 'Download English (US)', '0 of 10.3 MB'])
  await page.run(() => hear('grammar.onLoading', { tag: 'en-US', transferred: 5_150_000, total: 10_300_000 }))
  // 5,150,000 of 10,300,000 bytes is half, hence 50; the 5.15 MB are shown rounded to 5.2.
  assert.deepEqual([(await facts()).at(-1), await page.run(() => document.querySelector('[role=progressbar]:not([hidden])')!.getAttribute('aria-valuenow'))], ['5.2 of 10.3 MB', '50'])
  await page.run(() => have('en-US', true))
  await rest()
  // Once the package is there, the button to fetch it gives way to the one that discards it, and
  // the keyboard follows.
  assert.equal(await focused(), 'Discard English (US)')
  await press('Enter')
  // Enter only brings the question up. This world does not answer it, so no package may be
  // dropped.
  assert.deepEqual([(await written('dialog.open')).length, await written('grammar.drop')], [1, []], 'without a yes nothing goes')
})

test('what is fetched from the answer of a search becomes its switch there, under the keyboard and where it was rolled to', async () => {
  await open('ui')
  await click('.railfind input')
  await page.type('a')
  await rest()
  await click('[data-row="grammar"] .btn')
  const rolled = () => page.run(() => document.querySelector('.scroller')!.scrollTop)
  const before = await rolled()
  // The answer must be rolled down for this test to mean anything; at 0 a jump to the top would
  // not be noticed.
  assert.ok(before > 0)
  await page.run(() => have('en-US', true))
  await until('the switch', () => page.run(() => document.querySelector('[data-row="grammar"] .swx')))
  // The pressed button no longer exists, so both the focus and the place have to be carried over
  // to the switch.
  assert.deepEqual([await focused(), await rolled()], ['Grammar check', before])
})

test('every page can be read and reached, light and dark', async () => {
  const world = { project: PROJECT, words: ['Aar'], waved: [{ rule: 'R', text: 'so', message: 'M' }] }
  for (const mode of ['light', 'dark']) {
    for (const cat of ['ui', 'writing', 'langs', 'fonts', 'keys', 'paths', 'backup', 'about', 'project', 'dict', 'waved']) {
      // The larger scale and a shortcut that was emptied bring tighter rows and an empty key field
      // into the check.
      await open(cat, { ...world, settings: { mode, lang: 'en', uiScale: 120, keys: { half: '' } } })
      assert.deepEqual(await inaccessible(page), [], `${cat}, ${mode}`)
    }
    // The answer of a search is a page of its own kind, so it is checked in both modes as well.
    await press('f', CTRL)
    await page.type('a')
    await rest()
    assert.deepEqual(await inaccessible(page), [], `search, ${mode}`)
  }
  assert.deepEqual(page.lines, [])
})
