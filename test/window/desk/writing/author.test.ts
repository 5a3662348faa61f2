/*
 * Plays an author on the desk with seeded dice: acts drawn at random send keys, pointer events and
 * drags to the page. Most acts take a snapshot with `see`, do something, and let `done` compare a
 * second snapshot with what the text must then be; acts that must leave the chapters as they were
 * compare their blocks through `alike`. After each turn the paper is checked against the document,
 * and at the end the undo history is run back until the chapters equal their start. What was done
 * is kept in `log`, which a failure prints along with its seed.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { dice, openDesk, type Desk } from './page'

let desk: Desk
/** What the pointer holds of a text that is dragged. */
let carried: unknown = null
before(async () => {
  desk = await openDesk()
  // Only "bridge" counts as misspelt, which gives `correct` words to find in the sentences below.
  await desk.run(() => { Object.assign((window as any).answers, {
    'books.image': () => ({ name: '0123456789abcdef.png' }), 'books.picture': () => null,
    'spelling.wrong': (_dir: string, _langs: string[], words: string[]) => words.filter(word => word === 'bridge'),
  }) })
  // With interception on, the browser reports a drag that the pointer begins and does not carry it
  // out. Its data is kept in `carried`, and the acts send the drop or the cancel themselves.
  await desk.order('Input.setInterceptDrags', { enabled: true })
  desk.onEvent((method, { data }) => { if (method === 'Input.dragIntercepted') carried = data })
})
after(() => desk.close())

/** Where the author writes: the words there as one line, without breaks and cells, and the stretch of it that is selected. */
interface Seen {
  chapter: string
  /**
   * One of 'card', 'note ' with the footnote's id, 'text', 'link', 'layer' or 'nowhere'. With the
   * last two `said` is empty and both offsets are 0.
   */
  where: string
  said: string
  /**
   * Offsets count letters of `said`, so breaks and cell borders are not counted in the text.
   */
  from: number
  to: number
  /** The words of the chapter's text, whatever is written in. */
  text: string
  /** All that the author has written: the text, the footnotes of its figures, the cards. */
  all: string
}

/**
 * The order of the questions matters: a focused card field answers first, then a footnote on the
 * paper, and only then the selection in the text. An expectation may slice `said` at `from` and
 * `to` whichever of these it was.
 */
const see = (): Promise<Seen> => desk.run(() => {
  const { desk: { view, half }, writing, footRange, rooms } = window as any
  const doc = view.openDoc
  const bare = (text: string) => text.replace(/[\u001F\u2028]/g, '')
  const textOf = (runs: { t: string }[]) => runs.map(run => run.t).join('')
  const chapter = view.shownDocId
  const text = doc.blocks.map((block: any) => bare(textOf(block.runs))).join('')
  // A footnote counts only while some run points to it through `o`. One whose figure has gone from
  // the text is left out, even if it still stands in `doc.footnotes`.
  const anchored = new Set(doc.blocks.flatMap((block: any) => block.runs.map((run: any) => run.o)))
  const notes = doc.footnotes.filter((note: any) => anchored.has(note.id)).map((note: any) => textOf(note.runs ?? []))
  const all = [text, ...notes, ...doc.notes.map((note: any) => note.text)].join(' | ')
  const field = document.activeElement as HTMLTextAreaElement
  if (field?.matches('.notefield')) return { where: 'card', said: field.value, from: field.selectionStart, to: field.selectionEnd, chapter, text, all }
  const foot = view.stack.contains(field) && footRange()
  if (foot) return { where: `note ${foot.id}`, said: textOf(doc.footnotes.find((note: any) => note.id === foot.id).runs), from: foot.from, to: foot.to, chapter, text, all }
  const range = field === view.stack ? writing.selectionRange() : null
  if (!range) return { where: half.noteLayer.contains(field) ? 'layer' : 'nowhere', said: '', from: 0, to: 0, chapter, text, all }
  // `linkAtom` may answer with another range, which is then taken as the selection. When it
  // answers false the place is reported as 'link' and the range stays as it was.
  const [a, b] = rooms.blocks.linkAtom(...range) || range
  // Turns a place of block and offset into an offset in the joined text. With blocks "abc" and
  // "de", a break and "f", the place [1, 3] is just behind the break and gives 5, as the break is
  // dropped.
  const at = ([block, offset]: [number, number]) => bare(doc.blocks.slice(0, block).map((one: any) => textOf(one.runs)).join('') + textOf(doc.blocks[block].runs).slice(0, offset)).length
  return { where: rooms.blocks.linkAtom(...range) === false ? 'link' : 'text', said: text, from: at(a), to: at(b), chapter, text, all }
})

/** Until the desk has rolled to the caret, of which the browser tells a frame or two later. */
const still = () => desk.run(async () => {
  const surface = (window as any).desk.half.desk
  for (let frames = 0, was = NaN; frames < 4; was = surface.scrollTop) {
    await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
    frames = surface.scrollTop === was ? frames + 1 : 0
  }
})

/** Without blanks and figures. */
const bare = (text: string) => text.replaceAll(/[ \uFFFC]/g, '')
/**
 * `replace` looks for "old man", "THE" and "bridge" in here, and `correct` for "bridge". Other
 * wording would leave those acts little to work on.
 */
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

test('whatever an author does with real keys, each word stands where they wrote it, and once', { timeout: 600_000 }, async () => {
  // A failure names its seed; setting SEED to it starts from the same dice. A SEED of 0 counts as
  // unset and falls back to the clock.
  const first = Number(process.env.SEED) || Date.now() % 100_000
  for (let seed = first; seed < first + (Number(process.env.SEEDS) || 2); seed++) {
    const roll = dice(seed * 7919)
    const one = <T>(...of: readonly T[]): T => of[roll(of.length)]
    // Counted in base 25 and spelt with the letters other than q: 0 gives "qaq", 25 gives "qbaq".
    // As q stands only at the two ends, no word can lie within another, and splitting a text at a
    // word counts how often it occurs.
    let words = 0
    /** No two are alike, and none is part of another. */
    const fresh = () => `q${[...(words++).toString(25)].map(digit => 'abcdefghijklmnoprstuvwxyz'[parseInt(digit, 25)]).join('')}q`
    const footnotes: { id: string; runs: { t: string }[] }[] = []
    // Adds the footnote and returns the run that anchors it. The two are tied by the id alone.
    const note = () => {
      footnotes.push({ id: `f${footnotes.length}`, runs: [{ t: `${fresh()} ${SENTENCE.repeat(roll(4))}`.trim() }] })
      return { t: '\uFFFC', o: footnotes.at(-1)!.id }
    }
    // Three times in four the chapter has 5 to 39 paragraphs, otherwise up to 404, so that long
    // chapters come up too.
    const blocks = Array.from({ length: 5 + roll(one(35, 35, 35, 400)) }, () => {
      const form = one(undefined, undefined, undefined, undefined, 'ul', 'todo', 'h1', 'quote')
      // Built before the block is chosen, so a table, a rule, a picture or an empty paragraph in
      // the next step leaves behind footnotes that nothing anchors. `see` does not count those. A
      // spread of `false` adds nothing, which leaves three runs in four without `i`.
      const runs = [{ t: `${fresh()} ${SENTENCE.repeat(roll(5))}`, ...!roll(4) && { i: true } }, ...roll(5) ? [] : [note()], ...roll(4) ? [] : [{ t: ` ${fresh()}\u2028${fresh()}` }], ...roll(6) ? [] : [{ t: fresh(), j: `V-1` }]]
      // Ten of fourteen candidates are the ordinary paragraph; the table, the rule, the picture
      // and the empty paragraph have one each. The table's text has four cells, the third of them
      // empty.
      return one<object>({ form: 'table', runs: [{ t: `${fresh()}\u001F${fresh()} ${SENTENCE}\u001F\u001F${fresh()}` }] }, { rule: true, runs: [{ t: '' }] }, { image: '0123456789abcdef.png', ratio: '4:1', runs: [{ t: '' }] }, { runs: [{ t: '' }] }, ...Array(10).fill({ ...form && { form }, runs }))
    })
    await desk.run(async (blocks, footnotes, side) => {
      // The first chapter is the generated one. The second opens beside it in two runs of five,
      // and the third is where `leave` writes.
      const { show, halves, chapters, tree } = window as any
      await show({ blocks, footnotes }, { blocks: [{ runs: [{ t: 'Beside it.' }] }, { runs: [{ t: 'And on.' }] }] }, { blocks: [{ runs: [{ t: 'Elsewhere.' }] }] })
      if (!side) return
      halves.openHalf(tree.chapterTree[1].id, side)
      await chapters.showing
    }, blocks as any, footnotes, one('', '', '', 'left', 'right'))
    // The setting goes straight into the book's state, so `repaginate` has to be called by hand.
    await desk.run(dropCap => {
      const { working, chapters } = window as any
      Object.assign(working.state.book, { typeset: { dropCap } })
      chapters.repaginate()
    }, roll(2) > 0)
    /** The paragraphs of every chapter, as they stand on the paper or else in their file. */
    const chapters = () => desk.run(async () => {
      const { desk, volumes, chapters } = window as any
      await chapters.showing
      // Saved first, so that a chapter no longer on the paper is read from an up-to-date file.
      await chapters.saveChapter()
      const views = desk.halves.flatMap((half: any) => half.paperViews)
      // The open document goes before the file. Only the blocks are kept, not footnotes or cards,
      // and the results stand in the order of the volume's files. `leave` relies on that order
      // when it takes index 2 for the third chapter.
      return [...volumes.get(desk.view.dir).files].map(([id, { doc }]: any) => JSON.stringify((views.find((view: any) => view.shownDocId === id)?.openDoc ?? doc).blocks))
    })
    const start = await chapters()
    /** Clicks a chapter in the column; with Alt it opens beside the other one. */
    const open = async (at: number, modifiers = 0) => {
      // The row is scrolled into view before it is measured, because the mouse events below go to
      // coordinates in the window and not to an element.
      const spot = await desk.run(at => {
        const row = document.querySelectorAll('.tnode')[at]
        row.scrollIntoView({ block: 'nearest' })
        const { left, top, width, height } = row.getBoundingClientRect()
        return [left + width / 2, top + height / 2] as [number, number]
      }, at)
      for (const type of ['mousePressed', 'mouseReleased']) await desk.order('Input.dispatchMouseEvent', { type, x: spot[0], y: spot[1], button: 'left', clickCount: 1, modifiers })
      await desk.run(() => (window as any).chapters.showing)
    }

    const log: string[] = []
    // Sixteen log entries are enough to see how a failure came about. Acts append their details to
    // the last entry, so each turn has to push its name before the act runs.
    const told = (what: string) => `seed ${seed}: ${what}, after\n${log.slice(-16).join('\n')}\n${desk.said.join('\n')}`
    const done = async (what: string, before: Seen, expected: (now: Seen) => boolean) => {
      const now = await see()
      if (!expected(now)) {
        // Finds the first letter in which the two texts differ and shows 30 letters before it and
        // 40 from it on. In a long chapter the whole text would bury the difference.
        let at = 0
        while (at < before.said.length && before.said[at] === now.said[at]) at++
        const near = (text: string) => JSON.stringify(text.slice(Math.max(0, at - 30), at + 40))
        assert.fail(told(`${what} in ${before.where} ${before.from}–${before.to} ${near(before.said)} gave ${now.where} ${now.from}–${now.to} ${near(now.said)}`))
      }
      return now
    }
    /** Every chapter is still what it was. */
    const alike = async (were: readonly string[], what: string) => {
      const now = await chapters()
      // Chapters are compared by index, so both lists must come from `chapters()` with the same
      // files in the same order. -1 means that none differs.
      const chapter = were.findIndex((text, at) => text !== now[at])
      if (chapter < 0) return
      const at = [...were[chapter]].findIndex((letter, at) => letter !== now[chapter][at])
      assert.fail(told(`${what}: chapter ${chapter} has ${now[chapter].slice(Math.max(0, at - 60), at + 60)} for ${were[chapter].slice(Math.max(0, at - 60), at + 60)}`))
    }
    // `buttons` tells which buttons are held during the event: 1 while the left one is down, 0 at
    // its release. A move sent with 0 would be a mere hover and select nothing.
    const mouse = (type: string, [x, y]: [number, number], buttons: number) => desk.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons, clickCount: 1 })
    // Acts are drawn by their key. One that finds no fitting place returns early and the turn is
    // spent. `go`, `press`, `step`, `drag` and `jump` compare nothing themselves and leave that to
    // the check after the turn.
    const acts: Record<string, () => Promise<unknown>> = {
      /** Goes somewhere: to any word, and as often to the edges of sheets and paragraphs. */
      async go() {
        const went = await desk.run((one, other, far) => {
          const { desk, writing } = window as any
          const views = desk.halves.flatMap((half: any) => half.paperViews)
          const view = views[one % views.length]
          view.stack.focus({ preventScroll: true })
          const { blocks } = view.openDoc
          const length = (block: number) => blocks[block].runs.reduce((sum: number, run: any) => sum + run.t.length, 0)
          const place = (one: number, other: number): [number, number] => {
            const edge = view.pages[one % view.pages.length].to
            // One place in three lies at the end of a page, up to two letters to either side:
            // `other` at 9 gives 9 % 5 - 2, two letters past it. The clamp keeps the offset within
            // the paragraph.
            if (other % 3 === 0) return [edge[0], Math.max(0, Math.min(length(edge[0]), edge[1] + other % 5 - 2))]
            const block = one % blocks.length
            // Picks the start, the end or some letter of the paragraph. With `other` at 100 and 30
            // letters, 100 % 7 % 3 is 2, which takes the third choice, and 100 % 31 gives offset
            // 7.
            return [block, [0, length(block), other % (1 + length(block))][other % 7 % 3]]
          }
          const from = place(one, other)
          // 0 sets a caret and comes up half the time. 1 selects to a second random place, which
          // may lie before the first, and 2 selects one to nine letters onwards.
          if (far === 0) writing.setCursor(from)
          else writing.setRange(from, far === 1 ? place(other, one) : [from[0], from[1] + 1 + other % 9])
          return writing.selectionRange()
        }, roll(1000), roll(1000), one(0, 0, 0, 1, 2, 2))
        log.push(`  went to ${JSON.stringify(went)}`)
      },
      /** Presses somewhere on the paper. */
      async press() {
        const at = await desk.run((across, down) => {
          const { left, top, width, height } = document.querySelector('.desk')!.getBoundingClientRect()
          const [x, y] = [left + width * (0.3 + 0.5 * across), top + height * down]
          const under = document.elementFromPoint(x, y)
          // Null when the point is off the paper or on a chapter link; then nothing is clicked.
          return under?.closest('.stack') && !under.closest('.chapterlink') ? [x, y] as [number, number] : null
        }, roll(1000) / 1000, roll(1000) / 1000)
        if (!at) return
        const times = one(1, 1, 1, 2, 3)
        await desk.click(...at, times)
        log[log.length - 1] += ` ${times} times at ${at} ${await desk.run((x, y) => document.elementFromPoint(x, y)?.className, ...at)}`
      },
      async step() {
        await desk.keys(one('ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Home', 'End', 'Shift+ArrowRight', 'Shift+ArrowDown', 'Shift+End', 'Shift+Home', 'Ctrl+ArrowLeft', 'PageDown', 'Ctrl+End', 'Ctrl+Home', 'Tab'))
        // Where Tab means nothing in the text it leads to the next button.
        await desk.run(() => { if (document.activeElement instanceof HTMLButtonElement) (window as any).desk.view.stack.focus() })
      },
      async word() {
        const before = await see()
        if (before.where === 'nowhere' || before.where === 'layer') return
        const word = fresh()
        // Where an accented letter is put in: nowhere in two cases of five, else at the start,
        // after the first letter or at the end.
        const accented = one(-1, -1, 0, 1, word.length)
        // Runs one step past the last letter, so that the accent can also come at the end. For
        // "qaq" with the accent at 1 the keys give "qéaq", at 3 "qaqé".
        for (let at = 0; at <= word.length; at++) {
          if (at === accented) {
            // The accent stands as an unfinished composition until `insertText` puts the finished
            // letter in its place. Neither the bare accent nor a second "é" may stay behind.
            await desk.order('Input.imeSetComposition', { text: '´', selectionStart: 1, selectionEnd: 1 })
            if (roll(2)) await desk.order('Input.imeSetComposition', { text: 'é', selectionStart: 1, selectionEnd: 1 })
            await desk.order('Input.insertText', { text: 'é' })
          }
          if (at < word.length) await desk.type(word[at])
        }
        const said = accented < 0 ? word : `${word.slice(0, accented)}é${word.slice(accented)}`
        log[log.length - 1] += ` ${said}`
        // The word replaces what was selected and the caret stands right behind it: "abcd" with 1
        // to 3 selected and "qaq" typed gives "aqaqd" and the caret at 4. Within a link the text
        // has to stay as it is.
        await done(said, before, now => now.where === before.where && (before.where === 'link' ? now.said === before.said
          : now.said === before.said.slice(0, before.from) + said + before.said.slice(before.to) && now.from === before.from + said.length && now.to === now.from))
      },
      async remove() {
        const before = await see()
        const key = one('Backspace', 'Delete', 'Ctrl+Backspace', 'Ctrl+Delete')
        await desk.keys(key)
        log[log.length - 1] += ` ${key}`
        const { said, from, to } = before
        await done(key, before, now => {
          // Ending up in another place is accepted if the key was pressed in 'nowhere' or 'layer'.
          // From a card or a link the words are still compared below.
          if (now.where !== before.where && before.where !== 'card' && before.where !== 'link') return before.where === 'nowhere' || before.where === 'layer'
          if (from !== to) return now.said === said.slice(0, from) + said.slice(to)
          // Without a selection the test can't know beforehand how much a key takes, so the loss
          // is measured and then judged.
          const gone = said.length - now.said.length
          // It goes as one thing.
          if (before.where === 'link') return now.said === said.slice(0, now.from) + said.slice(now.from + gone) && now.from <= from && now.from + gone >= from
          // Backspace takes what lies before the caret, Delete what lies after it. With the caret
          // at 12 and one letter gone, the stretch starts at 11 or at 12.
          const at = key.endsWith('Backspace') ? from - gone : from
          // With Ctrl the stretch may not hold a blank between two other letters: "man " passes,
          // "old man" does not. Without Ctrl fewer than eight letters may go. Nothing gone is fine
          // too, as at either end of the text. Last, the rest must join up exactly where the
          // stretch was cut out.
          return gone >= 0 && (key.startsWith('Ctrl') ? !/\S\s+\S/.test(said.slice(at, at + gone).replaceAll(/V\d+ 1/g, '')) : gone < 8) && now.said === said.slice(0, at) + said.slice(at + gone)
        })
      },
      async break() {
        const before = await see()
        const key = one('Enter', 'Shift+Enter')
        await desk.keys(key)
        log[log.length - 1] += ` ${key}`
        // Neither the new paragraph nor the break shows in the joined text, so just the selected
        // words may be missing.
        await done(key, before, now => before.where !== 'text' || now.text === before.said.slice(0, before.from) + before.said.slice(before.to))
      },
      async foot() {
        const before = await see()
        if (before.where !== 'text' || before.from !== before.to) return
        // Either a note has opened and the command is gone from the text, or the command stands
        // there as plain letters. `bare` drops blanks and figures, so the typed blank and the new
        // figure do not disturb the comparison.
        await desk.keys(one('« /footn» Enter', '«/footn» Enter'))
        // Within a word and in a list a slash is one.
        await done('/footn', before, now => bare(now.text) === bare(now.where.startsWith('note ') ? before.text : `${before.text.slice(0, before.from)}/footn${before.text.slice(before.from)}`))
      },
      /** Begins a character and gives it up, or builds a word as an input method does. */
      async compose() {
        const before = await see()
        if (before.where !== 'text' && !before.where.startsWith('note ')) return
        // Each pair holds the stages of a composition and what is committed in the end: an accent
        // given up, a word taken as built, and a word changed for another sign on committing.
        const steps = one<[string[], string]>([['´'], ''], [['k', 'か', 'かk', 'かき'], 'かき'], [['k', 'か'], '課'])
        // When nothing is to be committed, an empty composition at the end takes the unfinished
        // letter away again.
        for (const text of [...steps[0], ...steps[1] ? [] : ['']]) await desk.order('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
        if (steps[1]) await desk.order('Input.insertText', { text: steps[1] })
        log[log.length - 1] += ` ${steps[0].at(-1)} for ${JSON.stringify(steps[1])}`
        // Only the committed text may remain. A stage such as "かk" that stayed in the document
        // would show here.
        await done('composed', before, now => now.where === before.where && now.said === before.said.slice(0, before.from) + steps[1] + before.said.slice(before.to) && now.from === before.from + steps[1].length)
      },
      /** Selects with the pointer. */
      async drag() {
        const at = await desk.run((...parts) => {
          const { left, top, width, height } = document.querySelector('.desk')!.getBoundingClientRect()
          // `parts` holds two pairs, across and down, so 0 and 2 are where each begins. Across,
          // the points keep to the middle third of the desk or so.
          const points = [0, 2].map(at => [left + width * (0.35 + 0.3 * parts[at]), top + height * parts[at + 1]] as [number, number])
          return points.every(([x, y]) => document.elementFromPoint(x, y)?.closest('.sheet-body') && !document.elementFromPoint(x, y)!.closest('.chapterlink, .tick, .form-table')) ? points : null
        }, ...[1, 2, 3, 4].map(() => roll(1000) / 1000))
        if (!at) return
        // Cleared before the press, so that data of an earlier drag is not taken for this one.
        carried = null
        await mouse('mousePressed', at[0], 1)
        await mouse('mouseMoved', at[1], 1)
        // It began on what was selected, which the pointer takes along.
        if (carried) await desk.order('Input.dispatchDragEvent', { type: 'dragCancel', x: at[1][0], y: at[1][1], data: carried })
        await mouse('mouseReleased', at[1], 0)
        log[log.length - 1] += ` ${at.join(' to ')} ${JSON.stringify(await desk.run(() => (window as any).range()))}`
      },
      /** Drags what is selected to another place. Text is no thing to be carried: it stays. */
      async carry() {
        const before = await see()
        const at = await desk.run((one, ...parts) => {
          if (getSelection()!.isCollapsed) return null
          const { left, top, width, height } = document.querySelector('.desk')!.getBoundingClientRect()
          // The middle of one of the selection's own boxes, so that the press lands on selected
          // text and the browser starts a drag, not a new selection.
          const boxes = [...getSelection()!.getRangeAt(0).getClientRects()].map(box => [box.left + box.width / 2, box.top + box.height / 2] as [number, number])
          const from = boxes[one % boxes.length]
          return from && document.elementFromPoint(...from)?.closest('.sheet-body') ? [from, [left + width * parts[0], top + height * parts[1]] as [number, number]] : null
        }, roll(1000), roll(1000) / 1000, roll(1000) / 1000)
        if (!at) return
        carried = null
        await mouse('mousePressed', at[0], 1)
        // Two short moves with the button held let the browser see a drag begin. If none does,
        // `carried` stays null and there is no drop, only the release.
        for (const away of [4, 12]) await mouse('mouseMoved', [at[0][0] + away, at[0][1]], 1)
        const data = carried
        if (data) for (const type of ['dragEnter', 'dragOver', 'drop']) await desk.order('Input.dispatchDragEvent', { type, x: at[1][0], y: at[1][1], data })
        await mouse('mouseReleased', at[1], 0)
        log[log.length - 1] += ` ${at.join(' to ')} ${data ? 'dropped' : ''}`
        // The pointer may come up over the other half and bring another chapter to the front; the
        // two texts are then not comparable.
        await done('dropped', before, now => now.chapter !== before.chapter || now.text === before.text)
      },
      /** Moves a picture or scene rule, by the pointer or by keys. */
      async haul() {
        // Sorted, so the order does not count: a moved block passes, while a lost, doubled or
        // altered one fails.
        const blocks = () => desk.run(() => (window as any).desk.view.openDoc.blocks.map((block: any) => JSON.stringify(block)).sort() as string[])
        const at = await desk.run((one, ...parts) => {
          const { left, top, width, height } = document.querySelector('.desk')!.getBoundingClientRect()
          const spots = [...(window as any).desk.view.stack.querySelectorAll('p.image > .elementmark, p.rule > .elementmark') as HTMLElement[]].flatMap(thing => {
            const box = thing.getBoundingClientRect()
            const spot = [box.left + box.width / 2, box.top + box.height / 2] as [number, number]
            return thing.parentElement!.contains(document.elementFromPoint(...spot)) ? [spot] : []
          })
          return spots.length ? [spots[one % spots.length], [left + width * parts[0], top + height * parts[1]] as [number, number]] : null
        }, roll(1000), roll(1000) / 1000, roll(1000) / 1000)
        if (!at) return
        const were = await blocks()
        const key = one('', 'Alt+ArrowUp', 'Alt+ArrowDown')
        await mouse('mousePressed', at[0], 1)
        // Without a key the thing is dragged, halfway first and then to the end. With one it is
        // pressed and released on the spot, and the key then moves it.
        if (!key) for (const part of [0.5, 1]) await mouse('mouseMoved', [0, 1].map(axis => at[0][axis] + (at[1][axis] - at[0][axis]) * part) as [number, number], 1)
        await mouse('mouseReleased', key ? at[0] : at[1], 0)
        if (key) await desk.keys(key)
        log[log.length - 1] += ` ${at.join(' to ')} ${key}`
        assert.deepEqual(await blocks(), were, told('a thing was moved'))
      },
      async format() {
        const before = await see()
        // 0 to 2 set a character style, 3 the size, 4 to 7 the paragraph's form.
        const how = roll(8)
        await desk.run(how => {
          const { tools, writing } = window as any
          if (!writing.selectionRange()) return
          if (how < 3) tools.formatTo(['b', 'i', 'u'][how])
          else if (how === 3) tools.sizeTo(14)
          else tools.formTo(['h1', 'ul', 'quote', 'text'][how - 4])
        }, how)
        log[log.length - 1] += ` ${how}`
        await done('a format', before, now => bare(now.text) === bare(before.text))
      },
      async link() {
        const before = await see()
        if (before.where !== 'text' || before.from !== before.to) return
        await desk.keys('« /docu»')
        // The menu does not offer the link everywhere. Where it is missing, the typed command
        // stays as text and the act ends.
        if (!await desk.run(() => document.querySelector('.floating [data-row=chapterlink]') !== null)) return
        await desk.keys('Enter')
        await still()
        await desk.keys('«V» Enter')
        const title = await desk.run(() => (window as any).tree.chapterTree[0].title as string)
        // The command must be gone, with the first chapter's title in its place. Blanks are
        // ignored on both sides, so the one typed before the slash does not matter.
        await done('a link', before, now => bare(now.text) === bare(before.text.slice(0, before.from) + title + before.text.slice(before.from)))
      },
      async jump() {
        await desk.run(one => {
          const marks = document.querySelectorAll<HTMLElement>('.footmark')
          if (marks.length) (window as any).rooms.footnotes.footJump(marks[one % marks.length].dataset.foot)
        }, roll(1000))
      },
      async card() {
        const before = await see()
        await desk.run(() => (window as any).rooms.cards.newNoteAside())
        const word = fresh()
        await desk.type(`${word} and more`)
        const key = one('Enter', 'Escape')
        await desk.keys(key)
        log[log.length - 1] += ` ${word} ${key}`
        // Escape gives the card's words up and undoing has to bring them back, so the word is
        // expected exactly once either way.
        if (key === 'Escape') await desk.keys('Ctrl+z')
        await done('a card', before, now => (now.chapter !== before.chapter || now.text === before.text) && now.all.split(word).length === 2)
      },
      /** Writes on in a card that stands, with second thoughts. */
      async recard() {
        const before = await see()
        // The card is measured and then clicked by coordinates, so the desk must have stopped
        // rolling before.
        await still()
        const at = await desk.run(one => {
          const texts = [...document.querySelectorAll('.notetext')].map(text => text.getBoundingClientRect())
          // Without cards the box is undefined; the empty object keeps this from throwing, and the
          // length below makes the result null.
          const { left, top, width, height } = texts[one % texts.length] ?? {}
          const spot = [left + width / 2, top + height / 2] as [number, number]
          return texts.length && document.elementFromPoint(...spot)?.matches('.notetext') ? spot : null
        }, roll(1000))
        if (!at) return
        await desk.click(...at)
        const word = fresh()
        await desk.type(word)
        const key = one('Enter', 'Escape')
        await desk.keys(key)
        log[log.length - 1] += ` ${word} ${key}`
        if (key === 'Escape') await desk.keys('Ctrl+z')
        await done('a card', before, now => (now.chapter !== before.chapter || now.text === before.text) && now.all.split(word).length === 2)
      },
      async paste() {
        const before = await see()
        const word = fresh()
        const [text, html] = one([word, ''], [`${word}\n${word}x`, ''], [word, `<p>${word}</p><p><b>${word}x</b></p>`], [word, `<table><tr><td>${word}</td><td>${word}x</td></tr></table>`])
        // What the joined text must gain. Paragraphs and cells add no letters there, so the three
        // forms with two parts all give the word, the word again and an x.
        const whole = html || text.includes('\n') ? `${word}${word}x` : word
        await desk.run((text, html) => {
          const clipboardData = new DataTransfer()
          clipboardData.setData('text/plain', text)
          if (html) clipboardData.setData('text/html', html)
          const node = getSelection()!.focusNode
          ;(node instanceof Element ? node : node?.parentElement ?? document.body).dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
        }, text, html)
        log[log.length - 1] += ` ${JSON.stringify(html || text)}`
        await done('a paste', before, now => before.where !== 'text' || bare(now.text) === bare(before.said.slice(0, before.from) + whole + before.said.slice(before.to)))
      },
      async cut() {
        const before = await see()
        if (before.where !== 'text' || before.from === before.to) return
        await desk.run(() => {
          const { desk: { view } } = window as any
          // The cut fills a new DataTransfer, which is kept on the window so that the paste gets
          // the very same one back.
          for (const type of ['cut', 'paste']) view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData: (window as any).held = type === 'cut' ? new DataTransfer() : (window as any).held, bubbles: true, cancelable: true }))
        })
        // A picture among it is copied first.
        await desk.run(() => new Promise<void>(done => setTimeout(done, 30)))
        await done('cut and pasted again', before, now => bare(now.text) === bare(before.text))
      },
      /** Takes all there is and types over it, and thinks better of it. */
      async whole() {
        const before = await see()
        if (before.where !== 'text' && !before.where.startsWith('note ')) return
        const were = await chapters()
        const [word, times] = [fresh(), one(1, 3)]
        await desk.keys(`${times}*Ctrl+a`)
        const taken = await see()
        await desk.type(word)
        log[log.length - 1] += ` ${times} ${word}`
        // The sheet first, then the chapter.
        await done(`${word} over all`, taken, now => now.where === before.where && now.said === taken.said.slice(0, taken.from) + word + taken.said.slice(taken.to) && (times === 1 || now.said === word))
        // Ends the step, so that a single Ctrl+z takes back the typing and what it replaced, and
        // nothing done before it.
        await desk.run(() => { (window as any).writing.closeStep() })
        await desk.keys('Ctrl+z')
        await alike(were, 'typed over all and taken back')
      },
      /** Finds words in the chapter and puts others in their place. */
      async replace() {
        const before = await see()
        // A card keeps its keys.
        if (before.where === 'card') return
        // Paragraph by paragraph: a word that a break has parted is none.
        const said = () => desk.run(() => (window as any).desk.view.openDoc.blocks.map(({ runs }: any) => runs.map((run: any) => run.t).join('')).join('\n') as string)
        const text = await said()
        // "THE" tests that case is ignored, and the fresh word stands nowhere, which makes the
        // case without a match.
        const [was, word, every] = [one('old man', 'THE', 'bridge', fresh()), fresh(), roll(2)]
        await desk.keys(`Ctrl+f «${was}»`)
        await desk.run(() => { if ((window as any).rooms && document.querySelector('.findfold')!.getAttribute('aria-expanded') !== 'true') document.querySelector<HTMLElement>('.findfold')!.click() })
        const at = (selector: string) => desk.run(selector => {
          const { left, top, width, height } = document.querySelector(selector)!.getBoundingClientRect()
          return [left + width / 2, top + height / 2] as [number, number]
        }, selector)
        // Three clicks select what the field still holds from an earlier search, so that typing
        // replaces it.
        await desk.click(...await at('.findline + .findline input'), 3)
        await desk.type(word)
        await desk.run(() => new Promise(done => setTimeout(done, 200)))
        await desk.click(...await at(`.findline + .findline .btn:nth-of-type(${1 + every})`))
        await desk.keys('Escape')
        log[log.length - 1] += ` ${was} by ${word}${every ? ' everywhere' : ''}`
        const needle = new RegExp(was, 'gi')
        const now = await said()
        // Everywhere: the same as a replacement by the pattern. One place: the new word stands
        // once, and putting the old one back gives the former text. That is compared in lower
        // case, because "THE" may have stood there as "the" or "The".
        await done('replaced', before, () => every ? now === text.replace(needle, word) : !needle.test(text) ? now === text : now.split(word).length === 2 && now.replace(word, was).toLowerCase() === text.toLowerCase())
      },
      /** Takes a correction out of the menu over a marked word. */
      async correct() {
        const before = await see()
        const word = fresh()
        const at = await desk.run((one, word) => {
          (window as any).answers['spelling.suggest'] = () => [word]
          const spots: [number, number][] = []
          for (const piece of document.querySelectorAll('.sheet-body p')) {
            const walker = document.createTreeWalker(piece, NodeFilter.SHOW_TEXT)
            while (walker.nextNode()) {
              const text = walker.currentNode as Text
              for (const { index } of text.data.matchAll(/bridge/g)) {
                // Measures the second letter, whose middle lies well inside the word. A spot is
                // kept only if its own paragraph is what the pointer would hit there.
                const range = document.createRange()
                range.setStart(text, index + 1)
                range.setEnd(text, index + 2)
                const { left, top, width, height } = range.getBoundingClientRect()
                const spot = [left + width / 2, top + height / 2] as [number, number]
                if (piece.contains(document.elementFromPoint(...spot))) spots.push(spot)
              }
            }
          }
          return spots[one % spots.length] ?? null
        }, roll(1000), word)
        if (!at) return
        for (const type of ['mousePressed', 'mouseReleased']) await desk.order('Input.dispatchMouseEvent', { type, x: at[0], y: at[1], button: 'right', buttons: 2, clickCount: 1 })
        const offered = await desk.run(async word => {
          for (let frames = 0; frames < 20; frames++) {
            if (document.querySelector('.floating .fl-entry')) break
            await new Promise(done => requestAnimationFrame(done))
          }
          return document.querySelector(`.floating [data-row=${word}]`) !== null
        }, word)
        log[log.length - 1] += ` ${at} ${offered ? word : ''}`
        // Taken after the right click, which may itself have changed something. Choosing the
        // correction may then alter just the one word.
        const here = await see()
        await desk.keys(offered ? 'Enter' : 'Escape')
        await done('a correction', before, now => offered ? now.all.split(word).length === 2 && now.all.replace(word, 'bridge') === here.all : now.all === here.all)
      },
      /** Writes in another chapter and comes back. */
      async leave() {
        const home = await desk.run(() => { const { desk, tree } = window as any; return tree.chapterTree.findIndex((node: any) => node.id === desk.view.shownId) as number })
        const were = await chapters()
        await open(2)
        const word = fresh()
        for (const letter of word) await desk.press(letter, letter)
        const there = (await chapters())[2]
        await open(home)
        log[log.length - 1] += ` ${word}`
        assert.equal(there.split(word).length, 2, told('written elsewhere'))
        // The third chapter is allowed its new word; the others must match what they were before
        // leaving.
        await alike(were.with(2, there), 'left and come back')
        await desk.keys('Escape')
      },
      /** Gives the chapter another title. */
      async rename() {
        const before = await see()
        const [home, was] = await desk.run(() => {
          const { desk, tree } = window as any
          const at = tree.chapterTree.findIndex((node: any) => node.id === desk.view.shownId)
          return [at, tree.chapterTree[at].title] as [number, string]
        })
        // The row is clicked first, so that F2 goes to the column and not to the text.
        await open(home)
        const title = `V${fresh()}`
        await desk.keys(`F2 «${title}» Enter`)
        await desk.run(() => new Promise(done => setTimeout(done, 20)))
        await desk.keys('Escape')
        log[log.length - 1] += ` ${was} ${title}`
        // Links in the text carry the chapter's title, so the old one must have been replaced
        // wherever it stood.
        await done('a title', before, now => now.text === before.text.replaceAll(was, title))
      },
      /** Goes from half to half, changes them over, closes one, opens one. */
      async halve() {
        const were = await chapters()
        const two = await desk.run(() => (window as any).desk.halves.length === 2)
        // With two halves a key moves between them, changes them or closes one. With a single half
        // an Alt-click opens a chapter beside it. None of this may touch a word.
        const key = two ? one('F6', 'F6', 'F6', 'F5', 'Ctrl+w') : ''
        if (key) await desk.keys(key)
        else await open(roll(3), 1)
        await desk.keys('Escape')
        log[log.length - 1] += ` ${key}`
        await alike(were, 'between the halves')
      },
      async back() {
        const said = () => desk.run(() => JSON.stringify((window as any).desk.view.openDoc))
        const steps = () => desk.run(() => (window as any).writing.textUndone().length as number)
        await desk.keys('Escape')
        await desk.run(() => { const { desk, writing } = window as any; writing.closeStep(); desk.view.stack.focus() })
        // Never more than there are steps, so that as many Ctrl+y lead back to the same state.
        const [before, times] = [await said(), Math.min(1 + roll(6), await steps())]
        for (let time = 0; time < times; time++) await desk.keys('Ctrl+z')
        log[log.length - 1] += ` ${times} steps`
        // One time in three the steps stay taken back, so later acts also write on from an earlier
        // state.
        if (!roll(3)) return
        for (let time = 0; time < times; time++) await desk.keys('Ctrl+y')
        assert.equal(await said(), before, told('brought forward again it is another'))
      },
    }
    // Added to one entry for each act, this makes typing seven of the 37 entries and going
    // somewhere four, so that words keep coming between the rarer acts.
    const often = ['go', 'go', 'go', 'press', 'step', 'step', 'word', 'word', 'word', 'word', 'word', 'word']
    for (let turn = 0; turn < (Number(process.env.TURNS) || 60); turn++) {
      const act = one(...often, ...Object.keys(acts))
      log.push(act)
      await acts[act]()
      const wrong = await desk.run(async () => {
        const { desk, disagreement, sheets } = window as any
        const wrong = disagreement()
        // A disagreement that also holds against `view.known` is reported at once. If it does not,
        // the paper may merely lag behind, so the sheets are left to settle and the question is
        // put again.
        if (!wrong || disagreement(desk.view.known)) return wrong
        while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
        return disagreement()
      })
      assert.equal(wrong, '', told(wrong))
    }
    await desk.keys('Escape')
    for (let at = 0; at < start.length; at++) {
      await open(at)
      await desk.run(() => {
        const { desk, writing, sheets } = window as any
        // Undoing works on the view it is run in, so it is repeated in each open view until no
        // step is left.
        for (const view of desk.halves.flatMap((half: any) => half.paperViews)) sheets.withView(view, () => { while (writing.textUndone().length) writing.undoText() })
      })
    }
    // However the acts were mixed, undoing all steps has to give back the blocks with which the
    // run began.
    await alike(start, 'all taken back')
    assert.deepEqual(desk.said, [], told('complaints'))
  }
})
