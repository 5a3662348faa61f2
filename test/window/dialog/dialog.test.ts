/*
 * Drives dialogs in one browser page by keys, clicks and calls into the page, then checks what
 * they report back. The tests share that page, so each scene starts with show, which stores a spec
 * and its surroundings in sessionStorage and reloads. In the page, told gathers rows of a kind
 * followed by its arguments, and heard holds handlers by name, which a test calls to play the
 * program's part. Functions given to page.run work on the page's globals, so values from the test
 * have to travel as arguments.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { zoomFactor } from '../../../src/common/zoom'
import { until } from '../../kit/hands'
import type { Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'
import { openDialog } from './page'

declare const told: unknown[][]
declare const heard: Record<string, (...args: unknown[]) => void>

/**
 * Opened once and used by each test in turn; whatever a test changes outside a reload, such as the
 * window's size, is still there for the next.
 */
let page: Sheet
before(async () => { page = await openDialog() })
after(() => page.close())

/**
 * The surroundings of one dialog: taken lists folders that already exist, and refusal is what an
 * attempt to create is answered with.
 */
interface World { settings?: object; taken?: string[]; refusal?: object }

/** Opens a dialog in a fresh page and waits until it has said how high it is, or has answered. */
async function show(spec: object | null, world: World = {}): Promise<void> {
  // told is emptied before the reload because the old document lives on for a moment, and its rows
  // would end the wait below too early.
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() }, { spec, ...world })
  // A run can fail while the page is being replaced; the catch turns that into "not yet". An
  // answer counts as well as a height, so a dialog that ends at once does not hang the wait.
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready' || kind === 'done')).catch(() => false))
  // The short pause lets work that was queued around the first report run before the test acts.
  await page.run(() => new Promise(done => setTimeout(done, 20)))
}

/**
 * Gives the rows of one kind without the kind itself: a row ['set', 'newProjectDir',
 * '/home/greta'] comes back as ['newProjectDir', '/home/greta'].
 */
const of = (kind: string) => page.run(wanted => told.filter(([name]) => name === wanted).map(([, ...args]) => args), kind)
/**
 * Yields the argument list of the first answer, not the answer itself. A dialog left with null
 * therefore gives [null], which is truthy and ends the wait.
 */
const answered = () => until('an answer', async () => (await of('done'))[0])
/**
 * Enter and the space bar are sent with the text they produce; other keys go without any.
 */
const press = (key: string) => page.press(key, key === 'Enter' ? '\r' : key === ' ' ? ' ' : undefined)
/**
 * Null means that nothing matches, an empty string that the element is there and says nothing. The
 * tests on faults rely on the difference.
 */
const read = (selector: string) => page.run(wanted => document.querySelector<HTMLElement>(wanted)?.innerText ?? null, selector)
const click = async (selector: string) => {
  // The middle of the box, in viewport coordinates: left 100 and width 40 give x 120. A selector
  // that matches nothing throws here.
  const [x, y] = await page.run(wanted => {
    const { left, top, width, height } = document.querySelector(wanted)!.getBoundingClientRect()
    return [left + width / 2, top + height / 2] as [number, number]
  }, selector)
  await page.click(x, y)
}
/**
 * Selects the whole text of the focused field, so that what is typed next replaces it; the focus
 * has to be in an input.
 */
const clear = () => page.run(() => (document.activeElement as HTMLInputElement).select())
/**
 * The buttons are found by their order, confirm first, since their words change with dialog and
 * language.
 */
const [CONFIRM, CANCEL] = ['.dlg-buttons > :first-child', '.dlg-buttons > :nth-child(2)']
const PROJECT = { kind: 'project', defaultParent: '/home/greta' }

test('a project is made by keyboard alone, and its place is remembered', async () => {
  await show(PROJECT)
  assert.equal(await page.run(() => document.querySelector<HTMLButtonElement>('.btn.primary')!.disabled), true)
  // With no name yet this Enter must do nothing. Had it made a project, the list of create below
  // would hold two rows.
  await press('Enter')
  await page.type('Die Uhrmacherin')
  await press('Tab')
  await page.type('Greta Sommer')
  await press('Enter')
  assert.deepEqual(await answered(), [{ dir: '/home/greta/Die Uhrmacherin' }])
  assert.deepEqual(await of('create'), [[{ name: 'Die Uhrmacherin', author: 'Greta Sommer', parent: '/home/greta' }]])
  // The parent folder is remembered, not the new project's own folder.
  assert.deepEqual(await of('set'), [['newProjectDir', '/home/greta']])
})

test('by mouse, in another folder; pressing again while the project is made makes no second one', async () => {
  // The name is taken in the default folder only, so the project can be made once another folder
  // has been picked.
  await show(PROJECT, { taken: ['/home/greta/Uhr'] })
  await page.type('Uhr')
  await click('.iconbtn')
  // The picked path arrives in the field some time after the click, and confirming earlier would
  // still use the old parent.
  await until('the folder', async () => (await page.run(() => document.querySelector<HTMLInputElement>('#f-parent')!.value)).endsWith('Texte'))
  await click(CONFIRM)
  // Four more clicks, 12 ms apart, fall in the time around the making of the project; the count of
  // create below must stay at one.
  for (let press = 0; press < 4; press++) {
    await page.run(() => new Promise(done => setTimeout(done, 12)))
    await click(CONFIRM)
  }
  assert.deepEqual(await answered(), [{ dir: '/home/greta/Texte/Uhr' }])
  assert.equal((await of('create')).length, 1)
  // The picker was asked once and started from the folder that stood in the field.
  assert.deepEqual(await of('pickFolder'), [['/home/greta']])
})

test('a refused name is told under its field when it is confirmed, in the author\'s language, until it is right', async () => {
  // The second case shows that a device name is refused whatever its case and ending: con.txt is
  // told as CON. The last one is refused because of the taken folder, not because of its letters.
  const cases: [lang: string, name: string, fault: string][] = [
    ['en', 'One: Two', '“:” cannot be part of a name.'],
    ['de', 'con.txt', '„CON“ ist unter Windows ein Gerätename.'],
    ['en', 'The end.', 'A name cannot end in a full stop.'],
    ['de', 'Alt', 'Hier liegt schon ein Ordner mit diesem Namen.'],
  ]
  for (const [lang, name, fault] of cases) {
    await show(PROJECT, { settings: { lang }, taken: ['/home/greta/Alt'] })
    await page.type(name)
    // Gives a check of the name time to come back, so that the silence below is not merely an
    // answer still on its way.
    await page.run(() => new Promise(done => setTimeout(done, 60)))
    assert.equal(await read('.fieldrow > .fault'), '', 'nothing is said while the author first types')
    await click(CONFIRM)
    await until(fault, async () => await read('.fieldrow > .fault') === fault)
    assert.equal(await page.run(() => document.activeElement?.id), 'f-name', 'the author goes on where the fault is')
    // The click on the button has put the focus back into the name field, which is why the faulty
    // name can be selected here.
    await clear()
    await page.type('Neu')
    // The fault has to go by typing alone, before anything is confirmed again.
    await until('the fault to go', async () => await read('.fieldrow > .fault') === '')
    await press('Enter')
    assert.deepEqual(await answered(), [{ dir: '/home/greta/Neu' }])
  }
})

test('the answer to an older question never speaks for the name that stands', async () => {
  await show(PROJECT, { taken: ['/home/greta/A', '/home/greta/Alter'] })
  await page.type('A')
  // Typed in two steps: A is taken and Alt is free. If the answer about A were applied to Alt, the
  // project would be refused.
  await page.type('lt')
  await press('Enter')
  assert.deepEqual(await answered(), [{ dir: '/home/greta/Alt' }])

  // The other way round: the whole name is taken, and Enter follows the typing directly. The
  // project must not be made on the strength of an answer that is missing or belongs to a shorter
  // name.
  await show(PROJECT, { taken: ['/home/greta/Alter'] })
  await page.type('Alter')
  await press('Enter')
  await until('the fault', async () => await read('.fieldrow > .fault'))
  assert.deepEqual(await of('create'), [])
})

test('a failed write is told and can be tried again', async () => {
  // A name that exists is told under the name's field, while the other two refusals appear in the
  // fault line of the dialog.
  const cases: [refusal: object, where: string, text: string][] = [
    [{ code: 'write', message: 'No space left.' }, '.dlg-fault', 'Nothing could be written. No space left.'],
    [{ code: 'noParent' }, '.dlg-fault', 'That location does not exist.'],
    [{ code: 'exists' }, '.fieldrow > .fault', 'A folder of that name is already here.'],
  ]
  for (const [refusal, where, text] of cases) {
    await show(PROJECT, { refusal, settings: { lang: 'en' } })
    await page.type('New')
    await click(CONFIRM)
    await until(text, async () => await read(where) === text)
    // Each ready row carries a height, and the dialog may report again when its content changes.
    // The last height must not be below the first, or the fault could be cut off.
    const heights = await of('ready')
    assert.ok(heights.at(-1)![0] as number >= (heights[0]![0] as number))
    await click(CONFIRM)
    // The refusal still stands, so no answer will come; the second create row is what proves that
    // the button works again.
    await until('a second try', async () => (await of('create')).length === 2)
  }
})

test('without a folder nothing can be made until one is picked', async () => {
  await show({ kind: 'project' })
  await page.type('New')
  // There is a name but no parent folder, so Enter has nothing to act on.
  await press('Enter')
  assert.deepEqual(await of('create'), [])
  await click('.iconbtn')
  await until('Create', () => page.run(() => !document.querySelector<HTMLButtonElement>('.btn.primary')!.disabled))
})

test('each question answers in its own shape, and every way out with null', async () => {
  const remove = { kind: 'remove', name: 'Uhr', dir: '/home/greta/Uhr' }
  const confirm = { kind: 'confirm', title: 'dialog.trashBook.title', body: 'dialog.trashBook.body', confirm: 'dialog.trashBook.confirm', values: { name: 'Uhr' }, severe: true }
  const notice = { kind: 'notice', title: 'notice.trash.title', body: 'notice.trash.body', severe: true }
  // Adding check to a confirm gives it a tick row, and its answer changes from true to an object
  // with toTrash.
  const section = { ...confirm, check: 'dialog.trashSection.check', severe: false }
  const tick = () => click('.tickrow')
  // Each act runs after its dialog is up and stands beside the one answer it must lead to. The
  // last case is a kind that does not exist: it too must be possible to leave, with null.
  const cases: [spec: object, act: () => Promise<unknown>, answer: unknown][] = [
    [remove, () => press('Enter'), { toTrash: false }],
    [remove, async () => { await tick(); await press('Enter') }, { toTrash: true }],
    [{ ...remove, broken: true }, () => click(CONFIRM), { toTrash: false }],
    [confirm, () => click(CONFIRM), true],
    [section, () => press('Enter'), { toTrash: false }],
    [section, async () => { await tick(); await click(CONFIRM) }, { toTrash: true }],
    [notice, () => press('Enter'), true],
    [notice, () => press('Escape'), null],
    [remove, () => click('.wc-close'), null],
    [confirm, () => click(CANCEL), null],
    [PROJECT, () => page.run(() => heard.veil!()), null],
    [{ kind: 'nothing of the kind' }, () => press('Escape'), null],
  ]
  for (const [spec, act, answer] of cases) {
    await show(spec)
    await act()
    // The answer is wrapped in a list because answered gives the arguments; the spec serves as
    // message, since the cases share one assertion.
    assert.deepEqual(await answered(), [answer], JSON.stringify(spec))
  }
})

test('a tick that puts files at stake warns in words and colour, and the window follows', async () => {
  // The path repeats 23 characters five times, so the text that names it is long.
  await show({ kind: 'remove', name: 'Uhr', dir: `/home/greta/${'Uhren und andere Werke '.repeat(5)}` }, { settings: { lang: 'en' } })
  // A pair: whether the title is marked as dangerous, and the full class of the first button,
  // which is the confirming one.
  const warns = () => page.run(() => [document.querySelector('.dlg-title')!.classList.contains('danger'), document.querySelector('.btn')!.className])
  // The latest report is the height that holds now; earlier rows are kept, so the first would be
  // out of date after a tick.
  const height = async () => (await of('ready')).at(-1)![0] as number
  const low = await height()
  assert.deepEqual(await warns(), [false, 'btn primary'])
  await click('.tickrow')
  assert.deepEqual(await warns(), [true, 'btn danger'])
  assert.match((await read('.dlg-text'))!, /goes to the recycle bin\.$/)
  assert.ok(await height() > low)
  await click('.tickrow')
  assert.deepEqual(await warns(), [false, 'btn primary'])
  // Taking the tick away must bring back exactly the first height, not just a lower one.
  assert.equal(await height(), low)

  // A binder is deleted in a binder's words.
  await show({ kind: 'confirm', title: 'dialog.trashBook.title', body: 'dialog.trashBook.body', confirm: 'dialog.trashBook.confirm', severe: true, of: 'binder', values: { name: 'N' } }, { settings: { lang: 'en' } })
  // The keys passed in are those for a book; the of value alone turns the wording to the binder's.
  assert.equal(await read('.dlg-title'), 'Delete binder')
  assert.deepEqual(await warns(), [true, 'btn danger'])
})

test('the first start answers what its card shows', async () => {
  const setup = { kind: 'setup', defaultDir: '/home/greta/Calvenor', packs: [{ tag: 'de-DE', weight: 3.4 }, { tag: 'en-US', weight: 10.3 }] }
  await show(setup)
  // No language is set here, and the names and the decimal comma come out German. textContent
  // joins name and weight without a space.
  assert.deepEqual(await page.run(() => [...document.querySelectorAll('.pack')].map(pack => pack.textContent)), ['Deutsch3,4 MB', 'Englisch (USA)10,3 MB'])
  await press('Enter')
  // The spec says nothing of a shortcut, yet the answer has it as true; the untouched card is what
  // gets confirmed.
  assert.deepEqual(await answered(), [{ dir: '/home/greta/Calvenor', shortcut: true, grammar: true }])

  await show({ ...setup, shortcut: true })
  // Takes the first switch in the document, which is the shortcut's: below it has turned false
  // while grammar is still true.
  await click('[role=switch]')
  await click('.iconbtn')
  // The length is 0 until the picker has been asked, and 0 keeps the wait going.
  await until('the folder', async () => (await of('pickFolder')).length)
  await click(CONFIRM)
  assert.deepEqual(await answered(), [{ dir: '/home/greta/Texte', shortcut: false, grammar: true }])
})

test('an update is offered with its size, and only the program itself ends its download', async () => {
  const offer = { kind: 'update', version: '2.0', current: '1.0', size: 18_250_000, manual: false, page: 'https://example.org/latest' }
  const EN = { settings: { lang: 'en' } }
  // Gathers the card's texts in document order. While loading these are the amount, a note that
  // may be empty, and the percentage.
  const row = () => page.run(() => [...document.querySelectorAll('.card .rowtext > *, .card .atag')].map(one => one.textContent))
  await show(offer, { settings: { lang: 'de' } })
  // It came up by itself, over a sentence that is being written.
  for (const key of ['a', ' ', 'Enter']) await press(key)
  // The early keys, Enter among them, have started nothing: the row still ends in the size on
  // offer, 18,250,000 bytes shown as 18,3 MB.
  assert.deepEqual((await row()).at(-1), '18,3 MB')
  // After this pause the same Enter counts and the download begins.
  await page.run(() => new Promise(done => setTimeout(done, 600)))
  await press('Enter')
  assert.deepEqual(await row(), ['0 von 18,3 MB', '', '0 %'])
  // Escape, the close button and the veil each end other dialogs with null; during a download none
  // of them may produce an answer.
  await press('Escape')
  await click('.wc-close')
  await page.run(() => heard.veil!())
  assert.deepEqual(await of('done'), [])

  // Opened by the strip it loads at once. That the text is saved is said when it is.
  await show({ ...offer, size: null, start: true }, EN)
  // The offer had no size, so the 18 MB come from the progress report itself; 49.6 percent is
  // shown as 50 %.
  await page.run(() => heard.progress!({ percent: 49.6, transferred: 9_000_000, total: 18_000_000 }))
  assert.deepEqual(await row(), ['9 of 18 MB', '', '50 %'])
  await page.run(() => heard.progress!({ percent: 100, transferred: 18_000_000, total: 18_000_000 }))
  // Full progress alone does not claim that the text is saved; this message does.
  await page.run(() => heard.written!(true))
  assert.deepEqual(await row(), ['Calvenor Writing is restarting', 'Your text is saved.', '100 %'])

  // Three ways in which the program ends a download. Only the failed run carries a reason into the
  // answer; the other two give null.
  const ends: [end: () => Promise<unknown>, answer: unknown][] = [
    [() => page.run(() => heard.written!(false)), null],
    [() => page.run(() => heard.broke!('no room')), null],
    [() => page.run(() => heard.run!({ ok: false, why: 'HTTP 500' })), { failed: true, why: 'HTTP 500' }],
  ]
  for (const [end, answer] of ends) {
    await show({ ...offer, start: true }, EN)
    await end()
    assert.deepEqual(await answered(), [answer])
  }
  await show({ ...offer, manual: true, size: null, start: true }, EN)
  await press('Enter')
  // A manual update opens its page in the browser and answers null; run stays empty although start
  // was set.
  assert.deepEqual([await answered(), await of('openWeb'), await of('run')], [[null], [[offer.page]], []])
})

test('the terms flow in paragraphs, whatever their lines are wrapped at', async () => {
  await show({ kind: 'terms' })
  // The line break inside the first paragraph has become a space, and the paragraphs remain apart.
  assert.deepEqual(await page.run(() => [...document.querySelectorAll('.terms p')].map(p => p.textContent)), ['First line of one paragraph.', 'Second.'])
})

test('an entry of an add-on\'s log keeps its level whatever its text holds, and any other line is shown whole', async () => {
  const stamp = '2026-01-02T03:04:05.678Z'
  // The second entry holds a real carriage return and a U+2028, which regular expressions treat as
  // line ends, and a backslash followed by n. The first two must not split the entry, and the last
  // is shown as a true line break. LOUD is no known level, so that line stays whole, as does the
  // one without blanks.
  const log = [`${stamp} INFO  panel ready`, `${stamp} ERROR net 10 %\r20 %\u2028gone\\nfor good`, `${stamp} LOUD  panel text`, 'noblanks'].map(line => `${line}\n`).join('')
  await show({ kind: 'addonLog', name: 'my.add', title: 'Place', log }, { settings: { lang: 'en' } })
  // The first cell of each row is left out; what remains is level, source and text.
  const rows = () => page.run(() => [...document.querySelectorAll('.entry')].map(row => [...row.children].slice(1).map(part => part.textContent)))
  const failure = ['Error', 'Internet', '10 %\r20 %\u2028gone\nfor good']
  assert.deepEqual(await rows(), [['Info', 'Panel', 'ready'], failure, ['Info', '', `${stamp} LOUD  panel text`], ['Info', '', 'noblanks']])
  // The last segment narrows the list to errors.
  await click('.seg > :last-child')
  assert.deepEqual(await rows(), [failure])
})

test('in a window lower than what a dialog holds, its buttons stay in sight', async () => {
  // The resize outlasts a reload, so the finally below has to undo it even when an assertion
  // fails.
  await page.resize(452, 300)
  try {
    for (const kind of ['source', 'terms', 'project']) {
      await show({ kind, defaultParent: '/home/greta' })
      const foot = await page.run(() => document.querySelector('.btn.primary')!.getBoundingClientRect().bottom)
      assert.ok(foot <= 300, `${kind}: ${foot}`)
    }
  } finally {
    await page.resize()
  }
})

test('in a low window a long list rolls and the dialog around it does not', async () => {
  const family = { family: 'Hand', files: [{ path: '/new/Hand.ttf', url: '/none', name: 'Hand.ttf', variable: false, missing: [] }], places: { regular: 0 } }
  for (const [list, spec] of Object.entries({
    fontlist: { kind: 'font', refused: [], known: [], families: [family, family, family] },
    addonlog: { kind: 'addonLog', name: 'my.add', title: 'Place', log: 'a line\n'.repeat(60) },
  })) {
    await show(spec, { settings: { lang: 'de', uiScale: 130 } })
    // The factor goes in as an argument because the page cannot see zoomFactor. Dividing
    // outerHeight by it gives the room in the zoomed page's own pixels: a factor of 1.3 would turn
    // 650 into 500. Adding scrollY measures the dialog's end from the top of the document.
    const [hidden, foot, room] = await page.run((list, factor) => {
      const box = document.querySelector(`.${list}`)!
      return [box.scrollHeight - box.clientHeight, document.querySelector('.dlg-body')!.getBoundingClientRect().bottom + scrollY, outerHeight / factor]
    }, list, zoomFactor(130))
    // The first half makes sure that the list really overflows; without that, a dialog that fits
    // would prove nothing.
    assert.ok(hidden! > 0 && foot! <= room!, `${list}: the dialog ends at ${foot} of ${room}`)
  }
})

test('a theme chosen elsewhere repaints the dialog; a mode does not', async () => {
  await show(PROJECT)
  await page.run(() => heard.settings!({ theme: 'pink-lady', mode: 'dark' }))
  // The theme and the mode came in one message, so once the theme is there the mode can be judged.
  await until('the theme', () => page.run(() => document.documentElement.dataset.theme === 'pink-lady'))
  const mode = () => page.run(() => document.documentElement.dataset.mode)
  assert.equal(await mode(), 'light')
  // The page of an add-on changes its mode, and so does the frame around it.
  await show({ kind: 'addonDialog', name: 'my.add', title: 'Place', size: { width: 400, height: 300 }, buttons: [{ id: 'ok', label: 'Good' }] })
  await page.run(() => heard.settings!({ theme: 'pink-lady', mode: 'auto' }))
  // With the mode on auto the page follows the emulated colour scheme, there and back again.
  for (const value of ['dark', 'light']) {
    await page.order('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
    await until(value, async () => await mode() === value)
  }
})

test('every dialog can be read and reached, at rest and with its fault or tick', async () => {
  const remove = { kind: 'remove', name: 'Uhr', dir: '/home/greta/Uhr' }
  const setup = { kind: 'setup', defaultDir: '/home', shortcut: true, packs: [{ tag: 'de-DE', weight: 3.4 }] }
  const update = { kind: 'update', version: '2.0', current: '1.0', size: 18_250_000, manual: false, page: '' }
  // The specs are compared by identity below, so PROJECT and remove must stand here as the same
  // objects; a copy would skip the step that brings up the fault or the tick.
  for (const [spec, mode] of [[PROJECT, 'dark'], [remove, 'light'], [remove, 'dark'], [setup, 'light'], [{ kind: 'terms' }, 'dark'], [update, 'light'], [{ ...update, start: true }, 'dark']] as const) {
    await show(spec, { settings: { mode } })
    if (spec === PROJECT) {
      // A colon is refused in a name, and Enter makes the fault visible, so the check covers the
      // field in that state.
      await page.type(':')
      await press('Enter')
    }
    if (spec === remove) await click('.tickrow')
    assert.deepEqual(await inaccessible(page), [], `${spec.kind}, ${mode}`)
  }
})
