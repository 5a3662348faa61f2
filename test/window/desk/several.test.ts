/*
 * Checks how several chapters behave on one paper: deleting, remembering where each was read,
 * leaving and choosing them again, splitting with a card attached, and setting the type anew. One
 * page serves all tests, and before each of them a fresh volume is laid and helpers such as shown,
 * key and rest are put on the window. The test bodies run inside that page and hand back plain
 * values, which are compared out here.
 */
import assert from 'node:assert/strict'
import { after, before, beforeEach, test } from 'node:test'
import type { Sheet } from '../../kit/sheet'
import { openWindow } from './page'

let sheet: Sheet
before(async () => { sheet = await openWindow('tree/window') })
after(() => sheet.close())

let volumes = 0
/** A fresh volume of four chapters, of which the last three stand on the paper together. */
beforeEach(() => sheet.run(async title => {
  const w = window as any
  // The first test ends with two halves open, so the second is closed to let each test start from
  // one.
  if (w.desk.halves.length > 1) w.halves.closeHalf(w.desk.halves[1])
  const ids: string[] = w.lay(title, Array.from({ length: 4 }, () => w.longChapter(900)))
  await w.working.rooms.shelf.reloadBooks()
  await w.open(title)
  // The click opens the second chapter, and the two after it are added to the choice. The first
  // chapter stays off the paper, free to be opened in another half.
  await w.click(ids[1])
  for (const id of ids.slice(2)) w.chapters.chooseAlso(id)
  await w.chapters.followOpen()
  w.ids = ids
  w.rest = (ms: number) => new Promise(done => setTimeout(done, ms))
  // Waits for all three views and for each to settle, since the tests measure heights and scroll
  // positions that would otherwise still move.
  while (w.desk.half.paperViews.length < 3 || !w.desk.half.paperViews.every((view: any) => w.sheets.settled(view))) await w.rest(30)
  // Names chapters by their place in ids: 1+3 | 0 means the second and fourth in the first half
  // and the first chapter in the other.
  w.shown = () => w.desk.halves.map((half: any) => half.paperViews.map((view: any) => ids.indexOf(view.shownId)).join('+')).join(' | ')
  // The event goes to whatever has the focus, so a caller must first focus the row or text that
  // the key is meant for.
  w.key = async (key: string, ctrlKey = false) => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true, cancelable: true }))
    await w.still()
  }
}, `Several ${++volumes}`))

test('of several chapters on a paper only the one that is deleted goes, in either half, and an undo brings it back', async () => {
  assert.deepEqual(await sheet.run(async () => {
    const { chapters, desk, halves, ids, key, rooms, shown, still, tree } = window as any
    const seen: string[] = []
    // The second pass relies on the undo of the first, which put all three chapters back. It then
    // opens another half, so the deletion has to reach chapters in the half beside it.
    for (const beside of [false, true]) {
      if (beside) halves.openHalf(ids[0], 'right')
      else chapters.enterView(desk.half.paperViews[1])
      await still()
      tree.chosen.clear()
      tree.chosen.add(ids[2])
      rooms.tree.focusRow(ids[2])
      await key('Delete')
      seen.push(shown())
      await key('z', true)
      seen.push(shown())
    }
    return seen
  }), ['1+3', '1+2+3', '1+3 | 0', '1+2+3 | 0'])
})

test('each of several chapters opens where it was read last, whichever the caret stood in', async () => {
  assert.deepEqual(await sheet.run(async () => {
    const { desk, chapters, ids, click, still, rest, sheets } = window as any
    const surface = desk.half.desk
    const [first, , third] = desk.half.paperViews
    chapters.enterView(first)
    // The caret is put in the first chapter before both scrolls, yet the second place lies 50
    // below the top of the third. Opened alone, that chapter must stand at 50, and the first must
    // still have its 100.
    for (const top of [100, sheets.topOf(third) + 50]) {
      surface.scrollTop = top
      await rest(700)
    }
    const tops: number[] = []
    // One stands on the paper, out of sight; the other comes to it.
    for (const id of [ids[1], ids[3]]) {
      await click(id)
      await still()
      tops.push(surface.scrollTop)
    }
    return tops
  }), [100, 50])
})

test('of many chapters one stands alone at once, and the others are chosen again before their sheets have gone', async () => {
  assert.deepEqual(await sheet.run(async () => {
    const { chapters, click, desk, lay, open, rest, working } = window as any
    const many: string[] = lay('Many', Array.from({ length: 20 }, (_, at) => (window as any).longChapter(at === 1 ? 9000 : 900)))
    await working.rooms.shelf.reloadBooks()
    await open('Many')
    const surface = desk.half.desk
    const stacks = () => surface.querySelectorAll('.stack').length
    const all = async () => {
      for (const id of many) chapters.chooseAlso(id)
      await chapters.followOpen()
      while (desk.half.paperViews.length < many.length) await rest(30)
    }
    await all()
    const before = surface.scrollHeight
    // Not awaited, so that the next line measures what the click has done at once, before any
    // later clearing.
    void click(many[0])
    const alone = [desk.half.paperViews.length, surface.scrollHeight < before / 8]
    // A longer chapter opens where they still lie.
    const idle = window.requestIdleCallback
    // Holds idle work back by a second, so that sheets of the chapters just left are still there
    // while the next one opens.
    window.requestIdleCallback = work => idle(() => setTimeout(work, 1000))
    await click(many[1])
    const { left, top, width, height } = surface.getBoundingClientRect()
    // At the very bottom, the middle of the desk must show the opened chapter, though stacks of
    // others are still in the document.
    surface.scrollTop = surface.scrollHeight
    const pressed = [stacks() > 1, document.elementFromPoint(left + width / 2, top + height / 2)!.closest('.stack') === desk.view.stack]
    window.requestIdleCallback = idle
    await click(many[0])
    await all()
    // Exactly 20 stacks means that the chapters came back without any left over or doubled.
    const again = [stacks(), surface.scrollHeight > before / 2]
    await click(many[0])
    while (stacks() > 1) await rest(30)
    return { alone, pressed, again, left: surface.scrollHeight < before / 8 }
  }), { alone: [1, true], pressed: [true, true], again: [20, true], left: true })
})

test('a card stays beside its passage when that is split off into a chapter of its own, and when the chapters are joined again', async () => {
  const seen = await sheet.run(async () => {
    const { click, chapters, desk, ids, rooms, sheets, still, treeRoom, rest } = window as any
    // A passage may have several tied pieces, and the first one with a height is the one that can
    // be measured.
    const piece = () => [...document.querySelectorAll('[data-tie]')].map(one => one.getBoundingClientRect()).find(box => box.height)!
    /** How far the card lies from the first line of its passage, and on which sheet. */
    const beside = async (id: string) => {
      if (desk.view.shownId !== id) await click(id)
      await still()
      while (!sheets.settled()) await rest(20)
      // Sheets are drawn before the notes are painted, so that the card and its passage are
      // measured in the same state. The distance is rounded to tens of pixels, which lets small
      // differences pass as 0.
      sheets.drawSheets()
      rooms.cards.paintNotes()
      return [Math.round((document.querySelector('.note')!.getBoundingClientRect().top - piece().top) / 10), desk.view.openDoc.notes[0].page]
    }
    await click(ids[3])
    await still()
    while (!sheets.settled()) await rest(20)
    const doc = desk.view.openDoc
    const last = doc.blocks.length - 1
    const note = { id: 'n', text: 'Colder', page: 2, x: 1.02, y: 0, colour: '#FFE9A3' }
    doc.notes.push(note)
    doc.blocks[last].runs[0].n = 'n'
    chapters.repaginate()
    const { top, height } = desk.view.stack.children[2].getBoundingClientRect()
    // The height is kept as a share of the sheet: a passage 300 pixels down a sheet of 1000 gives
    // 0.3. It can be measured only after the run was tied to the note and the chapter repaginated.
    note.y = (piece().top - top) / height
    const seen = [await beside(ids[3])]
    // The cut falls three blocks before the last, so the tied passage moves into the new chapter.
    // Its card has to go from page 2 to page 0, and back to 2 after the undo.
    await treeRoom.splitHere([last - 3, 0])
    seen.push(await beside(desk.view.shownId))
    rooms.tree.doUndo()
    seen.push(await beside(ids[3]))
    return seen
  })
  assert.deepEqual(seen, [[0, 2], [0, 0], [0, 2]])
})

test('another typesetting pours what the author sees at once, and the chapters further down when the window has time', async () => {
  const seen = await sheet.run(async () => {
    const { desk, ids, open, volumes, working, sheets, rest, click } = window as any
    const { dir, title } = working.state.book
    const far = desk.half.paperViews.at(-1)
    desk.half.desk.scrollTop = 0
    await rest(50)
    volumes.get(dir).record.typeset = { bookSize: 16 }
    await working.reloadAll()
    // Both values are read straight after the reload, before another wait lets idle work run: the
    // first chapter already has a visible paragraph, while the far one has nothing known yet.
    const first = desk.half.paperViews[0].stack.querySelector('p[data-block]').getBoundingClientRect().height > 0
    const later = far.known
    while (!desk.half.paperViews.every((view: any) => sheets.settled(view))) await rest(20)
    const bare = [...far.stack.querySelectorAll('.sheet-body')].filter(body => !body.textContent).length
    // Sheets of a long chapter are drawn as they are seen.
    const drawn = async (view: any) => {
      const said: string[] = []
      for (const body of view.stack.querySelectorAll('.sheet-body')) {
        body.scrollIntoView({ block: 'center' })
        while (!body.textContent) await rest(5)
        said.push(body.textContent)
      }
      return said
    }
    // Page breaks and the text of each sheet are taken together, so a line that slipped to another
    // sheet would show as a difference.
    const poured = [JSON.stringify(far.pages), await drawn(far)]
    // The same chapter on paper of its own.
    localStorage.clear()
    await open(title)
    await click(ids[3])
    // The old view may still be settled, so the shown chapter is checked along with it before
    // anything is read.
    while (desk.view.shownDocId !== ids[3] || !sheets.settled()) await rest(20)
    return { first, later, bare, poured, fresh: [JSON.stringify(desk.view.pages), await drawn(desk.view)] }
  })
  assert.deepEqual([seen.first, seen.later, seen.bare], [true, 0, 0])
  // More than three sheets are required, so that the comparison covers real page breaks.
  assert.ok(seen.fresh[1].length > 3)
  assert.deepEqual(seen.poured, seen.fresh)
})
