/*
 * Follows an author at work from an add-on that keeps its own copy of a chapter. The add-on takes
 * the blocks once and then splices in each reported change, and the test compares that copy with
 * the file on disk after rounds of mixed typing. Afterwards a selection is read out, led back to
 * and refused when it fits no place, and the book is left and entered again. What the add-on hears
 * collects on its window, and each reading empties it.
 */
import { deepEqual, equal, match } from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../kit/hands'
import { dice, pick } from '../common/editor/chance'
import { openDesk } from '../main/addons/host/add'
import { json } from '../main/library/room'

// An add-on beside an author at work: it follows the text by what it is told, and its copy has to be the saved chapter.

const FOLLOWER = `
  const { writing } = addon
  document.body.style.background = 'white'
  window.copies = {}
  window.heard = { chapter: [], selection: [], change: [], book: [] }
  window.follow = async () => {
    const stops = await Promise.all([
      writing.onChapter(entry => heard.chapter.push(entry)),
      writing.onSelection(spot => heard.selection.push(spot)),
      writing.onChange(({ chapter, at, removed, blocks }) => { heard.change.push(chapter); copies[chapter]?.splice(at, removed, ...blocks) }),
    ])
    writing.onBook((...what) => heard.book.push(what))
    window.stop = () => stops.forEach(stop => stop())
  }
  window.take = async id => { copies[id] = (await writing.chapter(id)).doc.blocks }
  const button = document.createElement('button')
  button.textContent = 'There'
  button.addEventListener('click', () => writing.reveal(window.goal).then(() => 'there', fault => fault.message).then(said => { button.title = said }))
  document.body.append(button)
`
const READER = { 'addon.json': { needs: ['workspace', 'writing:read'] }, 'addon.js': FOLLOWER }
/**
 * Has the same code but lacks the permission to read, so the same call to follow() must be
 * refused.
 */
const BLIND = { 'addon.json': { needs: ['workspace'] }, 'addon.js': FOLLOWER }

test('an add-on beside the desk has every chapter as it is saved, and leads the author to a place in it', async t => {
  const { program, working, call, dir, picture } = await openDesk(t, { 'maps.atlas': READER, 'my.blind': BLIND })
  for (const id of ['my.blind', 'maps.atlas']) await call('addon', 'show', id, { x: 1000, y: 80, width: 240, height: 200 })
  const atlas = program.page('maps.atlas')
  const heard = (event: string) => atlas.run(event => (window as any).heard[event].splice(0), event) as Promise<any[]>
  // Walks a dotted path down from addon.writing and calls what it finds there, in the add-on's
  // page. Arguments and answer cross between two processes, so they have to be plain data.
  const addon = (path: string, ...args: unknown[]) => atlas.run((path, args) =>
    path.split('.').reduce((at: any, name) => at[name], (window as any).addon.writing)(...args), path, args) as Promise<any>
  match(await program.page('my.blind').run(() => (window as any).follow().catch((fault: Error) => fault.message)) as string, /has no "writing:read" in needs/)

  const { title, tree: [{ id }] } = await addon('tree')
  equal(title, 'Snow')
  // Listening starts before the copy is taken. The other way round, a change between the two would
  // be missing from the copy for good.
  await atlas.run(id => (window as any).follow().then(() => (window as any).take(id)), id)
  const file = join(dir, 'manuscript', `${id}.json`)
  const copy = () => atlas.run(id => (window as any).copies[id], id)

  await working.click('.stack p[data-block]')
  await working.press('Ctrl+End')
  const roll = dice(7)
  // Undo, redo, joining and splitting of blocks are among the keys, as these change how many
  // blocks there are and so test the at and removed of a change.
  const keys = ['Enter', 'Backspace', 'Delete', 'ArrowUp', 'ArrowLeft', 'Home', 'End', 'Ctrl+b', 'Ctrl+z', 'Ctrl+y', 'Shift+ArrowLeft', 'Shift+ArrowUp']
  for (let round = 0; round < 3; round++) {
    for (let act = 0; act < 30; act++) await (roll(3) ? working.type(pick(roll, ['Schnee ', 'Größe', ', ', 'a', '„so“ '])) : working.press(pick(roll, keys)))
    // The last words of a round are in no earlier save.
    const mark = `round ${round}`
    await working.type(mark)
    // The mark shows that this round's save is on disk, and the next wait that it has reached the
    // add-on. Comparing earlier could set an old copy against a new file.
    await until('the save', () => JSON.stringify(json(file)).includes(mark))
    await atlas.waitFor((id, mark) => JSON.stringify((window as any).copies[id]).includes(mark), id, mark)
    deepEqual(await copy(), json(file).blocks)
  }
  // Each of the three rounds waits for a save of its own, so at least three changes must have been
  // told.
  equal((await heard('change')).length >= 3, true)
  deepEqual((await heard('selection')).at(-1), await addon('selection'))

  // A selection goes out as the author sees it, and back in as a place.
  await working.press('Ctrl+End')
  await working.press('Enter')
  await working.type('Wo der Fluss endet')
  await working.press('Shift+Home')
  // Answers with the spot itself rather than true, as until() hands back the first answer that
  // counts as true.
  const spot = await until('the selection', async () => { const spot = await addon('selection'); return spot?.text === 'Wo der Fluss endet' && spot })
  // Both ends are a block and an offset in it. 'Wo der Fluss endet' has 18 characters and lies in
  // one block, so the offsets differ by 18.
  deepEqual([spot.chapter, spot.seen, spot.to[1] - spot.from[1]], [id, spot.text, 18])
  // Moves the caret away and drops the selection, so that finding it again below proves that
  // reveal() brought it back.
  await working.press('Ctrl+Home')
  const reveal = async (goal: unknown) => {
    // The title is emptied before the click; otherwise the wait below would be met by the answer
    // to the previous one.
    await atlas.run(goal => { (window as any).goal = goal; document.querySelector('button')!.title = '' }, goal)
    await atlas.click('button')
    return atlas.waitFor(() => document.querySelector('button')!.title)
  }
  equal(await reveal(spot), 'there')
  await picture('revealed')
  deepEqual(await addon('selection'), spot)
  match(await reveal({ ...spot, chapter: 'gone' }), /the open book has no chapter of that id/)
  // The block holds 18 characters, so offset 99 lies beyond its end.
  match(await reveal({ ...spot, to: [spot.to[0], 99] }), /that place is not in that chapter/)

  // Into another chapter, and out of the volume.
  await working.run(() => getSelection()!.removeAllRanges())
  const { id: next } = await call('manuscript', 'create', dir, { blocks: [{ runs: [{ t: 'Two' }] }], notes: [], textures: [], footnotes: [] })
  // Throws away what was heard so far, so that the wait for the new chapter sees later entries
  // alone.
  await heard('chapter')
  await working.press('Ctrl+2')
  // Each try also empties the list, so the same wait further down needs a new event and cannot be
  // met by this one.
  await until('the change of volume', async () => (await heard('book')).length)
  match(await addon('tree').catch((fault: Error) => fault.message), /no book is open/)
  await working.click('[data-book]')
  await until('the way back', async () => (await heard('book')).length)
  await working.waitFor(() => document.querySelectorAll('.tnode').length === 2)
  await working.click('.tnode:not(.open)')
  // Entries that carry a caret are passed over; what counts is one that names the new chapter
  // without it.
  await until('the chapter gone into', async () => (await heard('chapter')).some(entry => entry.id === next && !('caret' in entry)))
  await atlas.run(() => (window as any).stop())
  assertQuiet(program.log())
})

/**
 * Can stand below the test that calls it, because the test gets there after its first await, when
 * the whole module has run. The log is the message, so a failure shows all of it.
 */
const assertQuiet = (log: string) => equal(/failed|Error|could not/.exec(log), null, log)
