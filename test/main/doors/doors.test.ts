/*
 * Calls the door functions directly, with one fake page as the caller, and checks both what they
 * answer and what the window and the rooms behind them are told. Before each test, settings are
 * loaded from a new room, the step list is emptied and the empty rooms are laid behind the doors.
 * A test then swaps in a recording room through lay where it wants to see the calls. The recorders
 * of window and rooms empty themselves when read, so the order of the looks is part of what a test
 * says.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, mock, test } from 'node:test'
import { write } from '../../../src/common/editor'
import { layBehind, type Behind } from '../../../src/main/doors/behind'
import { grammarDoors } from '../../../src/main/doors/grammar'
import { settingsDoors, themeFromOutside } from '../../../src/main/doors/settings'
import { sourceDoors } from '../../../src/main/doors/sources'
import { spellingDoors } from '../../../src/main/doors/spelling'
import { stepDoors } from '../../../src/main/doors/steps'
import { textDoors } from '../../../src/main/doors/texts'
import { updateDoors } from '../../../src/main/doors/update'
import { createBook, readTree, writeChapter, writeTree } from '../../../src/main/library'
import { all, steps, doing, load, watchOutside, type Step } from '../../../src/main/settings'
import { manifest, openShelf } from '../addons/room'
import { docOf, fine, fromOutside, openRoom, volume } from '../library/room'
import { nothing } from './nothing'
import { openStage } from './stage'

const stage = openStage()
let room: ReturnType<typeof openRoom>
mock.method(console, 'warn', () => {})

/** Lays a room behind the doors that writes down what it is asked, and answers as it is told to. */
function lay<K extends keyof Behind>(name: K, answers: Partial<Behind[K]> = {}) {
  const asked: unknown[][] = []
  // The acts are taken from the empty room, so a new act must stand there before it can be
  // recorded. The fallback picks the function, not its result: an answer that returns null, as
  // learn does for 'alt' below, is passed on as null. The updater can't be laid this way, because
  // it is null there and has no entries.
  const recorded = Object.fromEntries(Object.entries(nothing[name] as object).map(([act, empty]) =>
    [act, (...args: unknown[]) => { asked.push([act, ...args]); return ((answers as Record<string, typeof empty>)[act] ?? empty)(...args) }]))
  // Only the named room is handed over. The tests count on the others staying, as when grammar is
  // laid first and addons after it.
  layBehind({ [name]: recorded })
  return () => asked.splice(0)
}

beforeEach(() => {
  room = openRoom()
  load(join(room.root, 'data'))
  steps.clear()
  layBehind(nothing)
  // The stage outlives the single test, so whatever was told up to here is thrown away.
  stage.heard()
})

test('a setting is told to every window and followed by what hangs on it', async () => {
  const grammar = lay('grammar')
  const addons = lay('addons')
  const set = (key: string, value: never) => settingsDoors.set(stage.page, key, value)
  assert.equal(set('theme', 'amethyst' as never), true)
  assert.deepEqual(stage.heard(), [['settings.onChanged', all()]])
  assert.deepEqual([grammar(), addons()], [[], [['respeak']]])
  // Setting the value it already has still counts as a success and is told again.
  assert.equal(set('theme', 'amethyst' as never), true)
  assert.deepEqual(stage.kinds(), ['settings.onChanged'])
  addons()

  // A refused value leaves no trace: no message to the window and no call to the add-ons.
  assert.equal(set('theme', 'no such theme' as never), false)
  assert.deepEqual([stage.kinds(), addons()], [[], []])

  set('grammar', false as never)
  assert.deepEqual(grammar(), [['stop']])
  // Empties the record, so that the count after the loop starts with the loop.
  addons()
  // Both rounds set the same book and only the view changes, so the volume counts as entered once,
  // not twice.
  for (const view of ['a', 'b']) {
    set('lastPlace', { project: '/p', book: '/p/books/x' } as never)
    set('lastView', { view } as never)
  }
  assert.equal(addons().filter(([act]) => act === 'enteredVolume').length, 1)

  stage.heard()
  // An unknown key beside a known one doesn't make the reset fail, and the window gets one message
  // for the whole list.
  assert.equal(settingsDoors.reset(stage.page, ['nothing', 'backupDir']), true)
  assert.deepEqual([stage.kinds(), grammar()], [['settings.onChanged'], [['stop']]])
})

test('a theme that another program chooses is drawn at once', async () => {
  // Set to differ from the file written below, which says true. It must still be false at the end,
  // since the theme is all that is taken over from outside.
  settingsDoors.set(stage.page, 'quotes', false)
  const end = watchOutside({ 'settings.json': themeFromOutside })
  stage.heard()
  const file = join(room.root, 'data/settings.json')
  writeFileSync(file, JSON.stringify({ ...all(), theme: 'amethyst', quotes: true }))
  // Looks every 50 ms, at most 100 times, so a change that never arrives fails the assertion after
  // about five seconds instead of hanging.
  for (let wait = 0; wait < 100 && all().theme === 'papier'; wait++) await new Promise(done => setTimeout(done, 50))
  end()
  assert.deepEqual([all().theme, all().quotes, stage.kinds()], ['amethyst', false, ['settings.onChanged']])
})

test('an undo says what it moved, once it is done', async () => {
  // With no step to take back the answer is false.
  assert.equal(await stepDoors.undo(stage.page), false)
  settingsDoors.set(stage.page, 'theme', 'amethyst')
  stage.heard()
  assert.deepEqual(await stepDoors.undo(stage.page), { kind: 'settings', keys: ['theme'] })
  assert.deepEqual(stage.heard(), [['settings.onChanged', all()]])
  assert.deepEqual(await stepDoors.redo(stage.page), { kind: 'settings', keys: ['theme'] })
  stage.heard()

  let refuse = false
  // These handlers hand the step back as if it had been carried out, or false once refuse is set,
  // so the cases below test what the door says and not the work itself.
  for (const kind of ['addonSettings', 'addonBook', 'cover']) doing(kind, async step => refuse ? false : step)
  const addons = lay('addons')
  const shelf = openShelf({ data: join(room.root, 'data') })
  const rows = [{ id: 'size', type: 'number', label: 'Size', default: 1, min: 1, max: 2 }]
  shelf.lay('addons/ab.one/addon.json', manifest({ id: 'ab.one', settings: { rows }, book: { category: { title: 'Goals' }, rows } }))
  const dir = shelf.at('book')
  // The book's add-on settings can't be read, which is why the addonBook case expects an answer
  // but no word to the add-ons.
  shelf.lay('book/addons/ab.one.settings.json', 'unreadable')
  // Each case gives the step, the answer, the calls to the add-ons and the messages to the window.
  // The first reports size 1, the default of the row, as no value was stored. The answer leaves
  // out dir, and a cover without a name comes back with an empty one.
  const cases: [step: Step & { dir?: string }, answer: object, told: unknown[], heard: string[]][] = [
    [{ kind: 'addonSettings', owner: 'ab.one', name: 'Size' }, { kind: 'addonSettings', owner: 'ab.one', name: 'Size' }, [['tellTuned', 'ab.one', { size: 1 }]], []],
    [{ kind: 'addonBook', owner: 'ab.one', name: 'Goals', dir }, { kind: 'addonBook', owner: 'ab.one', name: 'Goals' }, [], []],
    [{ kind: 'cover', name: 'Roman' }, { kind: 'cover', name: 'Roman' }, [], ['library.onChanged']],
    [{ kind: 'cover' }, { kind: 'cover', name: '' }, [], ['library.onChanged']],
  ]
  for (const [step, answer, told, heard] of cases) {
    steps.push(step)
    assert.deepEqual(await stepDoors.undo(stage.page), answer)
    assert.deepEqual([addons(), stage.kinds()], [told, heard])
  }
  steps.push({ kind: 'cover' })
  refuse = true
  // A refused step answers false and tells the window nothing.
  assert.equal(await stepDoors.undo(stage.page), false)
  assert.deepEqual(stage.kinds(), [])
})

test('spelling asks about a bounded batch and tells what was learned', async () => {
  const words = Array.from({ length: 2500 }, (_, at) => `w${at}`)
  const asked = lay('spelling', { learn: (_dir, word) => word === 'neu' ? true : null })
  await spellingDoors.wrong(stage.page, '/p', ['de-DE'], words)
  await spellingDoors.wrong(stage.page, '/p', ['de-DE'], 'w' as never)
  // The fourth entry of a recorded call is the batch: 2500 words are cut to 2000, and a string in
  // place of a list becomes an empty one.
  assert.deepEqual(asked().map(([, , , batch]) => (batch as string[]).length), [2000, 0])
  assert.equal(await spellingDoors.learn(stage.page, '/p', 'neu'), true)
  assert.deepEqual(stage.heard(), [['spelling.onChanged', 'neu']])
  assert.equal(await spellingDoors.learn(stage.page, '/p', 'alt'), null)
  assert.deepEqual(stage.heard(), [])
})

test('a grammar question is sieved, never refused', () => {
  const asked = lay('grammar')
  // Only the last span survives, cut to its first three entries. The others are empty, start below
  // zero, end on a fraction, name no language tag or are no list at all.
  const spans = [[3, 3, 'en-US'], [-1, 4, 'en-US'], [0, 2.5, 'en-US'], [0, 5, 'english'], 'x', [0, 5, 'en-US', 9]]
  // What doesn't fit is replaced or left out: 'english' becomes 'de-DE', the text 7 becomes empty,
  // 'x' drops out of the languages, and 150,000 characters are cut to 100,000.
  const cases: [given: unknown[], question: unknown[]][] = [
    [['en-US', 'Text', ['de', 'x', 'en-US'], '/p', spans, 'told'], ['en-US', 'Text', ['de', 'en-US'], '/p', [[0, 5, 'en-US']], 'told']],
    [['english', 7, 'de', 7, 'x', 'x'], ['de-DE', '', undefined, null, undefined, null]],
    [['de', 'x'.repeat(150_000), [], null, []], ['de', 'x'.repeat(100_000), [], null, [], null]],
  ]
  for (const [given, question] of cases) {
    assert.equal(grammarDoors.check(stage.page, ...given as [never, never, never, never, never]), null)
    assert.deepEqual(asked(), [['check', ...question]])
  }
})

test('a source that is cited anywhere stays', async () => {
  const { project, book } = volume(room.root)
  const cites = (...sources: string[]) => {
    // Each citation gets a footnote of its own, even when a source comes twice, so the usage below
    // can count places.
    const footnotes = sources.map((source, at) => ({ id: `f${at}`, cite: { source } }))
    return { ...docOf(), blocks: [{ runs: [{ t: 'Wie ' }, ...footnotes.map(({ id }) => ({ t: '\uFFFC', o: id }))] }], footnotes }
  }
  const chapter = (id: string) => ({ type: 'chapter', id, title: id })
  const other = fine(createBook(project, 'Band zwei')).dir
  fine(writeTree(book, [chapter('a'), chapter('b'), chapter('c')]))
  fine(writeTree(other, [chapter('d')]))
  fine(writeChapter(book, 'a', cites('duden', 'duden'), 0))
  fine(writeChapter(book, 'b', cites('mann', 'duden'), 0))
  fine(writeChapter(other, 'd', cites('duden'), 0))

  // The named chapter is left out of the look, so this is what 'b' cites, in its order.
  assert.deepEqual(await sourceDoors.cited(stage.page, book, 'a'), ['mann', 'duden'])
  assert.deepEqual(await sourceDoors.cited(stage.page, project, null), [])
  const usage = await sourceDoors.usage(stage.page, project, 'duden')
  // One entry for each place, not each chapter: 'a' cites it twice, and 'd' lies in the other
  // volume of the project.
  assert.deepEqual(usage.map(spot => spot.chapter), ['a', 'a', 'b', 'd'])

  const source = (id: string) => ({ id, kind: 'book', title: id })
  for (const id of ['duden', 'unwritten', 'nobody']) assert.equal(await sourceDoors.save(stage.page, project, source(id)), true)
  assert.deepEqual(stage.kinds(), Array(3).fill('sources.onChanged'))
  assert.deepEqual(await sourceDoors.drop(stage.page, project, 'duden', []), { used: usage })
  // The caller can pass places that no chapter file holds yet. They alone are enough to keep the
  // source.
  assert.deepEqual(await sourceDoors.drop(stage.page, project, 'unwritten', [{ book, chapter: 'a', source: 'unwritten' }]), { used: [{ book, chapter: 'a', source: 'unwritten' }] })
  assert.deepEqual(stage.kinds(), [])
  assert.equal(await sourceDoors.drop(stage.page, project, 'nobody'), true)
  assert.deepEqual(stage.kinds(), ['sources.onChanged'])
  assert.deepEqual((await sourceDoors.list(stage.page, project)).map(({ id }) => id), ['duden', 'unwritten'])

  // A volume that nobody has open counts the sheets of its citing chapters anew when it is opened next.
  fine(writeTree(other, [{ ...chapter('d'), pages: 3, pagesKey: 'k' }, { ...chapter('e'), pages: 2, pagesKey: 'k' }]))
  await sourceDoors.save(stage.page, project, { ...source('duden'), title: 'Der große Duden' })
  // The sheets are marked after save has answered, so the test lets one turn of the event loop
  // pass. Then 'd', which cites the source, has lost its key but kept its page count, while 'e'
  // has kept both.
  await new Promise(setImmediate)
  assert.deepEqual(fine(readTree(other)).tree.map(({ pages, pagesKey }) => [pages, pagesKey]), [[3, undefined], [2, 'k']])

  // A file that may point at a source keeps every one of them.
  fromOutside(join(book, 'manuscript/c.json'), 'torn')
  assert.deepEqual((await sourceDoors.usage(stage.page, project, 'nobody')).map(spot => spot.chapter), ['c'])
  // The torn chapter adds nothing to this list, and 'duden', cited twice in 'a', appears once.
  assert.deepEqual(await sourceDoors.cited(stage.page, book, 'b'), ['duden'])

  // What another device has written since counts.
  fromOutside(join(book, 'manuscript/a.json'), write(cites('mann')))
  assert.deepEqual(await sourceDoors.cited(stage.page, book, 'b'), ['mann'])
})

test('texts, themes and packages are what the program has', async () => {
  for (const lang of ['fr', '../de', 'DE', 7, null]) assert.equal(await textDoors.texts(stage.page, lang as string), null)
  assert.ok((await textDoors.texts(stage.page, 'en'))?.['step.nothingUndo'])
  assert.deepEqual((await textDoors.palettes(stage.page)).map(({ id }) => id), ['papier', 'pink-lady', 'amethyst'])
  // Without a server there is nothing to fetch, and so no offer.
  assert.deepEqual((await grammarDoors.packs(stage.page)).map(({ weight }) => weight), [0, 0])
  lay('packages', { offers: () => true })
  assert.deepEqual(await grammarDoors.packs(stage.page), [{ tag: 'de-DE', there: false, weight: 4.5 }, { tag: 'en-US', there: false, weight: 1.2 }])
  assert.deepEqual(await grammarDoors.state(stage.page), { has: false, busy: false, weight: 5.7 })
  // Laying the room again puts offers back to its empty answer. One package in place is enough for
  // has to be true.
  lay('packages', { where: tag => tag === 'en-US' ? '/lang/en-US.pack' : null })
  assert.equal((await grammarDoors.state(stage.page)).has, true)
  // The updater is null in the empty rooms, and the door answers that with a reason instead of
  // throwing.
  assert.deepEqual(await updateDoors.run(stage.page), { ok: false, why: 'no updater in an unpackaged Calvenor' })
})
