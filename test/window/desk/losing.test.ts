/*
 * Tries to lose text by acting in any order over a disk that refuses, and checks that each word
 * ends up in the chapter it was typed into. `wander` runs a whole random session inside the window
 * and answers with what went wrong, which the first test compares with nothing at all for a row of
 * seeds. The other two tests hold the disk shut and follow the question put to the author before
 * the window closes. The window is the hurried one, where a wait takes a twentieth of its time.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Sheet } from '../../kit/sheet'
import { openWindow } from './page'

let sheet: Sheet
before(async () => { sheet = await openWindow('hurry') })
after(() => sheet.close())

/**
 * An author who types, clicks, waits and goes away in any order, over a disk that is slow, often refuses and sometimes
 * does not answer. Answers every word that is not where it was typed in the end, every text that went beside its
 * chapter, and every paper on which something else stood than was being written.
 */
async function wander(seed: number, steps: number): Promise<{ typed: number; lost: string[]; beside: number; astray: string[]; done: string[] }> {
  // Handed to `sheet.run` and carried out in the window, so it reaches nothing of this module,
  // just its arguments and what hangs on `window`.
  const { lay, chapterOf, longChapter, volumes, disk, journal, desk, sheets, chapters, halves, working, rooms, answers, told, hear, open, click, tree } = window as any
  let state = seed
  const chance = (below: number) => {
    // `| 0` keeps the state within 32 bits, and `>>> 0` below makes the number unsigned, since a
    // negative remainder would be no index.
    state = Math.imul(state ^ state >>> 15, 1 | state) + 0x6D2B79F5 | 0
    return ((state ^ state >>> 14) >>> 0) % below
  }
  const pick = <T>(list: readonly T[]): T => list[chance(list.length)]
  // Makes up for the hurried clock: `rest(5)` asks for 100 ms, of which a twentieth, 5 ms, is
  // waited.
  const rest = (ms: number) => new Promise(done => setTimeout(done, ms * 20))
  // The seed is part of the title, so volumes of earlier runs in the same window are not met
  // again.
  const titles = ['A', 'B'].map(name => name + seed)
  for (const title of titles) lay(title, [chapterOf('One.'), chapterOf('Two.', 'More.'), longChapter(1200), chapterOf('')])
  await working.rooms.shelf.reloadBooks()
  await open(titles[0])
  disk.wait = () => chance(8)
  // One write in three is refused.
  disk.refuses = () => chance(3) === 0
  let calm = false
  // The real answers are kept, to be called through and to be put back at the end.
  const asked = ['manuscript.chapter', 'manuscript.writeChapter', 'manuscript.read', 'manuscript.write', 'sources.cited'].map(kind => [kind, answers[kind]])
  for (const [kind, answer] of asked) {
    answers[kind] = (...args: unknown[]) => {
      // One call in twelve fails until `calm` is set; from then on each goes through.
      if (calm || chance(12)) return answer(...args)
      journal.push(`${args[1]} got no answer to ${kind}`)
      return Promise.reject(new Error('no answer'))
    }
  }

  const textOf = ({ blocks }: any): string => blocks.map((block: any) => block.runs.map((run: any) => run.t).join('')).join('\n')
  // Leaves word characters and full stops, so spaces, soft hyphens and note signs make no
  // difference between paper and document.
  const letters = (text: string) => text.replace(/[^\w.]+/g, '')
  const astray = new Set<string>()
  const look = (act: string) => {
    const views = desk.halves.flatMap((half: any) => half.paperViews)
    // Checked for both names, as a view may already be meant for one chapter while the text of
    // another stands in it.
    for (const name of ['shownId', 'shownDocId']) {
      const ids = views.flatMap((view: any) => view[name] ?? [])
      if (new Set(ids).size < ids.length) astray.add(`after ${act} a chapter stands twice: ${ids}`)
    }
    for (const view of views) {
      const { stack, openDoc, shownDocId } = view
      const drawn = [...stack.querySelectorAll('.sheet-body')].map(body => letters([...body.querySelectorAll('p[data-block]')].map(line => line.textContent).join('')))
      // A settled view must show the whole text, sheet after sheet. While sheets are still undrawn
      // or unlaid, it is enough that each drawn piece occurs in the text.
      const text = letters(openDoc ? textOf(openDoc) : '')
      // Sheets out of sight may still have to be drawn, and those behind them to be laid.
      if (drawn.includes('') || !sheets.settled(view) ? !drawn.every(one => text.includes(one)) : drawn.join('') !== text) astray.add(`after ${act} ${shownDocId} is drawn otherwise`)
    }
  }

  const expected: [chapter: string, word: string][] = []
  const done: string[] = []
  const any = () => pick(tree.chapterTree as { id: string }[])?.id
  const acts: Record<string, () => unknown> = {
    type() {
      const { view } = desk
      if (!view.openDoc || working.state.view !== 'manuscript') return
      view.stack.focus({ preventScroll: true })
      if (!rooms.writing.setCursor([chance(view.openDoc.blocks.length), 0])) return
      // The closing `x` keeps numbers apart: `w1x` is not found in `w12x`, as `w1` would be.
      const word = `w${expected.length}x`
      // The word is booked to the chapter whose text is on the paper at this moment, and must be
      // found there at the end.
      const into = desk.view.shownDocId
      view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: word, bubbles: true, cancelable: true }))
      journal.push(`${into} typed ${word} in view of ${view.shownId}, ${view.chapterMtime}`)
      expected.push([into, word])
    },
    // `void` leaves the click running, so that the next act falls into the middle of it. `also`,
    // `leave` and `open` do the same with their work.
    click: () => { void click(any()) },
    also: () => { chapters.chooseAlso(any()); void chapters.followOpen() },
    half: () => halves.openHalf(any(), pick(['left', 'right'])),
    close: () => halves.closeHalf(pick(desk.halves)),
    swap: () => halves.swapHalves(),
    over: () => halves.switchHalf(),
    blur: () => { window.dispatchEvent(new Event('blur')) },
    async leave() {
      working.goto('books')
      await rest(chance(10))
      void open(pick(titles))
    },
    open: () => { void open(pick(titles)) },
    wait: () => rest(chance(60)),
    many() { chapters.chooseOnly(any()); chapters.chooseRange(any()); rooms.tree.markChosen() },
    one() { chapters.paperToOne(); rooms.tree.markChosen() },
    pour: () => chapters.repaginate(),
    zoom: () => sheets.zoomSheet(pick([50, 100, 160])),
    away: () => working.goto('addons'),
    back: () => working.state.book && working.goto('manuscript'),
  }
  // With the seventeen names of `acts` added, the list has 31 entries, nine of them `type`.
  const often = ['type', 'type', 'type', 'type', 'type', 'type', 'type', 'type', 'back', 'click', 'click', 'wait', 'wait', 'wait']
  for (let step = 0; step < steps; step++) {
    const act = pick([...often, ...Object.keys(acts)])
    done.push(act)
    // The dash marks an act, so that the report of a lost word can pick these lines along with
    // those of its chapter.
    journal.push(`- ${act}`)
    await acts[act]()
    look(act)
    // Half of the steps follow one another without a pause.
    if (chance(2)) await rest(chance(4))
  }
  // From here the disk takes everything and calls are answered, so a word still missing afterwards
  // is lost and not merely late.
  disk.refuses = () => false
  calm = true
  // Emptied first, so that an earlier `window.flushed` cannot pass for the answer to this close.
  told.length = 0
  hear('window.onFlush', 'close')
  for (let tries = 0; tries < 400 && !told.some(([kind, go]: [string, boolean]) => kind === 'window.flushed' && go); tries++) await rest(5)

  // The last look asks for whole texts where the views are settled, so they get time to become so.
  for (let tries = 0; tries < 100 && !desk.halves.every((half: any) => half.paperViews.every((view: any) => sheets.settled(view))); tries++) await rest(5)
  look('the end')

  // Without this the next seed would wrap the failing answers once more.
  for (const [kind, answer] of asked) answers[kind] = answer
  for (const title of titles) {
    // For `A3` the order must read `A3 1,A3 2,A3 3,A3 4`, since no act moves a chapter.
    const order = volumes.get(`/Winter/${title}`).tree.map((node: { title: string }) => node.title).join()
    if (order !== [1, 2, 3, 4].map(at => `${title} ${at}`).join()) astray.add(`the order of ${title} became ${order}`)
  }
  // Files of all volumes by chapter id. A word is looked for in its own chapter alone, so one that
  // landed in another counts as lost.
  const files = new Map([...volumes.values()].flatMap((volume: any) => [...volume.files]))
  return {
    typed: expected.length, done, astray: [...astray],
    lost: expected.filter(([id, word]) => !textOf((files.get(id) as any).doc).includes(word)).flatMap(([id, word]) => [`${word} in ${id}`, ...journal.filter((line: string) => line.startsWith(`${id} `) || line.startsWith('- '))]),
    beside: titles.reduce((sum, title) => sum + volumes.get(`/Winter/${title}`).seconds.size, 0),
  }
}

test('no order of clicks, waits and refused writes loses a word or writes it into another chapter', { timeout: Number(process.env.CALVENOR_TIMEOUT ?? 110_000) }, async () => {
  let typed = 0
  for (let seed = Number(process.env.FROM ?? 1); seed <= Number(process.env.SEEDS ?? 12); seed++) {
    const { done, ...seen } = await sheet.run(wander, seed, 60)
    typed += seen.typed
    // `typed` is set to 0 on both sides, as its number differs from seed to seed and is summed
    // above.
    assert.deepEqual({ ...seen, typed: 0 }, { typed: 0, lost: [], beside: 0, astray: [] }, `seed ${seed}: ${done.join(' ')}\n${sheet.lines.slice(-20).join('\n')}`)
  }
  // Guards against runs that lose nothing because hardly anything was typed.
  assert.ok(typed > 50, `only ${typed} words were typed`)
})

test('the question before the end stands until the disk takes the text', async () => {
  const seen = await sheet.run(async () => {
    const { lay, chapterOf, disk, desk, chapters, working, rooms, hear, open } = window as any
    lay('Full', [chapterOf('One.')])
    await working.rooms.shelf.reloadBooks()
    await open('Full')
    await chapters.showing
    // Nothing can be written, so the close has to end in a question.
    disk.refuses = () => true
    rooms.writing.setCursor([0, 0])
    desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: 'x', bubbles: true, cancelable: true }))
    hear('window.onFlush', 'close')
    const buttons = () => document.querySelectorAll('.strip:not([hidden]) .stripbtn').length
    while (!buttons()) await new Promise(done => setTimeout(done, 50))
    const asked = buttons()
    // This save is refused and must leave both buttons standing; the one after the disk gives way
    // clears them.
    await chapters.saveChapter()
    const left = buttons()
    disk.refuses = () => false
    await chapters.saveChapter()
    return [asked, left, buttons()]
  })
  assert.deepEqual(seen, [2, 2, 0])
})

test('who agrees to lose one text is asked again about the next', async () => {
  const seen = await sheet.run(async () => {
    const { lay, chapterOf, working, open, click, chapters, desk, rooms, disk, told, hear } = window as any
    lay('Z', [chapterOf('One.'), chapterOf('Two.')])
    await working.rooms.shelf.reloadBooks()
    await open('Z')
    await chapters.showing
    // The index is still taken, so what fails is the text of the chapters.
    disk.refuses = (file: string) => !file.endsWith('index')
    const type = () => {
      rooms.writing.setCursor([0, 0])
      desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: 'x', bubbles: true, cancelable: true }))
    }
    const end = async (why: string) => {
      // The button of an earlier question may still be there; a new question is told from it by
      // being another element.
      const before = document.querySelector('.strip .quiet')
      told.length = 0
      hear('window.onFlush', why)
      // `window.flushed` counts when it says to go, the other two by being told at all.
      const ends = () => told.some(([kind, go]: [string, boolean]) => kind === 'window.flushed' ? go : kind === 'window.control' || kind === 'update.go')
      // Where the disk is slow the window is held first, and the question comes when all has been tried.
      const question = () => document.querySelector('.strip:not([hidden]) .quiet')
      while (!ends() && (!question() || question() === before)) await new Promise(done => setTimeout(done, 20))
      const strip = document.querySelector('.strip')!
      // Five characters are the quoted title, `“Z 1”`, which shows what text the question is
      // about.
      return { asks: ends() ? 'ends' : strip.querySelector('.stripsaid')!.textContent!.slice(0, 5), go: () => (strip.querySelector('.quiet + button') as HTMLElement).click() }
    }
    type()
    const first = await end('update')
    first.go()
    const started = told.some(([kind]: string[]) => kind === 'update.go')
    // The loss of this text was agreed to, so the same end comes without a second question.
    const second = await end('update')
    // Another chapter with a refused text of its own: the earlier consent must not cover it.
    await click('Z-1')
    type()
    const third = await end('close')
    disk.refuses = () => false
    return [first.asks, started, second.asks, third.asks, (await end('close')).asks]
  })
  assert.deepEqual(seen, ['“Z 1”', true, 'ends', '“Z 2”', 'ends'])
})
