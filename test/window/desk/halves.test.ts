/*
 * Works two halves of the desk in one window: opening a chapter beside another, swapping, closing,
 * and bringing the halves back with their volume. The tests share the window, so they lay volumes
 * under titles of their own. `openVolume` lays and opens one, and `stands` puts the halves into a
 * line of text to compare. An opening goes on after its call, which is why `chapters.showing` is
 * awaited before the desk is read.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Sheet } from '../../kit/sheet'
import { openWindow } from './page'

let sheet: Sheet
before(async () => { sheet = await openWindow() })
after(() => sheet.close())

/** Opens a volume of three chapters of some pages each. */
const openVolume = (title: string) => sheet.run(async title => {
  // The old volume of that title is deleted first. `Writes` is opened twice, and the second pass
  // would otherwise meet what the first left.
  const { lay, longChapter, working, open, chapters, volumes } = window as any
  volumes.delete(`/Winter/${title}`)
  lay(title, [longChapter(3000), longChapter(2000), longChapter(2500)])
  await working.rooms.shelf.reloadBooks()
  await open(title)
  await chapters.showing
}, title)
/** What stands on the desk: the chapters of each half, the one in force in brackets. */
const stands = () => sheet.run(() => {
  const { desk } = window as any
  // `A-0 | [A-1]` reads as one chapter in each half, with the right one in force; several papers
  // in a half are parted by a space.
  return desk.halves.map((half: any) => half.paperViews.map((view: any) => view === desk.view ? `[${view.shownId}]` : view.shownId).join(' ')).join(' | ')
})
const rest = (ms = 60) => new Promise(done => setTimeout(done, ms))

test('a volume opened while the other half is still being measured keeps its own order', async () => {
  const written = await sheet.run(async () => {
    const { lay, longChapter, chapterOf, working, open, chapters, sheets, told, halves, desk } = window as any
    // The second chapter is very long, so that measuring it still goes on when the other volume
    // comes.
    lay('Left', [chapterOf('One.'), longChapter(30000)])
    lay('Opened', [chapterOf('One.')])
    await working.rooms.shelf.reloadBooks()
    await open('Left')
    await chapters.showing
    halves.openHalf('Left-1', 'right')
    await chapters.showing
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
    // Held here because `desk.view` means another view once the half is switched.
    const long = desk.view
    halves.switchHalf()
    // Emptied so that just the writes which the opening brings about are looked at.
    told.length = 0
    // Not awaited yet: the change to `long` has to fall in the middle of the opening.
    const opened = open('Opened')
    // A typeface has come late.
    long.known = 1
    await opened
    await chapters.showing
    return told.filter(([kind]: [string]) => kind === 'manuscript.write').map(([, dir, tree]: any) => `${dir} ${tree.map((node: any) => node.id)}`)
  })
  // `\1` asks that the first id begin with the title of the volume written to. `/Winter/Opened
  // Opened-0` passes, while `/Winter/Opened Left-0,Left-1` would stay in the list and fail.
  assert.deepEqual(written.filter((order: string) => !/^\/Winter\/(\w+) \1-0/.test(order)), [])
  assert.deepEqual(sheet.lines, [])
})

test('a chapter opens beside another; halves swap sides and close, each keeping its place', async () => {
  await openVolume('A')
  assert.equal(await stands(), '[A-0]')
  await sheet.run(async () => { const { halves, chapters } = window as any; halves.openHalf('A-1', 'right'); await chapters.showing })
  assert.equal(await stands(), 'A-0 | [A-1]')
  // The chapter stands already, in either half.
  assert.deepEqual(await sheet.run(() => ['A-0', 'A-1', 'gone'].map(id => (window as any).halves.openHalf(id, 'left'))), [false, false, false])
  const tops = () => sheet.run(() => (window as any).desk.halves.map(({ desk }: any) => desk.scrollTop))
  // Different heights, 300 and 400, show after a swap whether each half took its own along.
  await sheet.run(() => { const { desk } = window as any; desk.halves.forEach((half: any, at: number) => { half.desk.scrollTop = 300 + at * 100 }) })
  assert.equal(await sheet.run(() => new Set((window as any).desk.halves.map(({ desk }: any) => desk.offsetWidth)).size), 1, 'both are equally wide')
  await sheet.run(() => (window as any).halves.swapHalves())
  assert.equal(await stands(), '[A-1] | A-0')
  assert.deepEqual(await tops(), [400, 300])
  await sheet.run(() => (window as any).halves.swapHalves())
  assert.deepEqual(await tops(), [300, 400])

  await sheet.press('F6')
  assert.equal(await stands(), '[A-0] | A-1')
  // The first desk's half goes; the other one moves in with all it has.
  await sheet.run(() => { const { desk, halves } = window as any; halves.closeHalf(desk.halves[0]) })
  assert.equal(await stands(), '[A-1]')
  assert.deepEqual(await tops(), [400])
  // With one half left, no close button, gap or class of the divided desk may remain.
  assert.equal(await sheet.run(() => document.querySelectorAll('.halfclose, .half + *:not(.annex), .halfgap, .halved, .mirrored').length), 0)
})

test('who closes the half they write in writes on in the one that stays', async () => {
  for (const side of ['right', 'left']) {
    await openVolume('Writes')
    // The place of the button is brought out of the page, so that the click comes from the mouse
    // and moves the focus as it would for an author.
    const [x, y] = await sheet.run(async side => {
      const { halves, chapters, desk, rooms } = window as any
      halves.openHalf('Writes-1', side)
      await chapters.showing
      desk.view.stack.focus()
      rooms.writing.setCursor([0, 1])
      const { left, right } = desk.half.desk.getBoundingClientRect()
      // Both halves have such a button; the wanted one begins within the desk of the half in
      // force.
      const own = [...document.querySelectorAll('.halfclose')].find(button => {
        const box = button.getBoundingClientRect()
        return box.left >= left && box.left < right
      })!
      // The columns beside the desks make room for the second one, and the button goes along.
      for (let was = -1, rests = 0; rests < 5; was = own.getBoundingClientRect().left) {
        await new Promise(done => requestAnimationFrame(done))
        // A move sets the count back to 0, so the button must stand still for five frames in a
        // row. Measured earlier, its place would be wrong by the time of the click.
        rests = was === own.getBoundingClientRect().left ? rests + 1 : 0
      }
      const box = own.getBoundingClientRect()
      return [box.left + box.width / 2, box.top + box.height / 2]
    }, side)
    await sheet.click(x, y)
    await sheet.type('Q')
    assert.equal(await stands(), '[Writes-0]')
    // The letter must reach the chapter that stays, without a click into it first.
    assert.match(await sheet.run(() => (window as any).desk.view.openDoc.blocks[0].runs[0].t), /Q/)
  }
})

test('the halves come back with their volume, and go with it', async () => {
  await openVolume('B')
  await openVolume('C')
  await sheet.run(async () => {
    const { volumes, open, chapters } = window as any
    // Written straight into the volume's record, as if it had been left with two halves and `B-2`
    // in force.
    Object.assign(volumes.get('/Winter/B'), { open: 'B-2', halves: ['B-0', 'B-2'] })
    // The author is writing, and so the caret is in the text that comes.
    chapters.caretBack()
    await open('B')
    await chapters.showing
  })
  await rest()
  assert.equal(await stands(), 'B-0 | [B-2]')
  assert.equal(await sheet.run(() => (window as any).desk.view.stack.contains(document.activeElement)), true, 'the next key goes into the chapter that was open')
  await sheet.run(async () => { const { open, chapters } = window as any; await open('C'); await chapters.showing })
  assert.equal(await stands(), '[C-0]')
  // Opening `C` with a single half must not overwrite what `B` remembers.
  assert.deepEqual(await sheet.run(() => (window as any).volumes.get('/Winter/B').halves), ['B-0', 'B-2'])
  await rest()
  assert.deepEqual(sheet.lines, [])
})
