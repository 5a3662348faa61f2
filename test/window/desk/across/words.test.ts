/*
 * Plays random sessions in a window whose disk delays and refuses, and looks for words that are
 * stored nowhere. `wander` runs inside the window, takes its tools from there and lets one seed
 * steer its choices. It wraps the maps that stand for the disk so that it can look after each
 * change, and at the end it has the window close and searches what remains. The test at the bottom
 * runs several seeds on the same window, each with a book title of its own, and gathers their
 * failures into one message.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Sheet } from '../../../kit/sheet'
import { openWindow } from '../page'

let sheet: Sheet
before(async () => { sheet = await openWindow('across/hurry') })
after(() => sheet.close())

/**
 * An author who writes in the text, in footnotes and in note cards, and works in the tree, while another device writes the same
 * chapters and the disk is slow and refuses. Answers the words, the author's own and the other device's, that stand nowhere, and
 * those that had been saved and would have gone with the program, had it ended between two changes of the disk.
 */
async function wander(seed: number, steps: number): Promise<{ words: number; lost: string[]; between: string[]; journal: string[] }> {
  const { lay, chapterOf, volumes, disk, journal, desk, working, rooms, chapters, hear, told, still, hand, bin, open, TREE, chapterIds } = window as any
  const { chance, pick } = (window as any).chanceFrom(seed) as { chance(below: number): number; pick<T>(list: readonly T[]): T }
  // Pauses count in units of 20 ms: `rest(59)`, the longest that `wait` can ask for, sets a timer
  // of 1180 ms.
  const rest = (ms: number) => new Promise(done => setTimeout(done, ms * 20))
  const title = `W${seed}`
  const dir = `/Winter/${title}`
  lay(title, [chapterOf('One.', 'Old bridge.'), chapterOf('Two.', 'More.'), chapterOf('Three.'), chapterOf('')])
  // The journal belongs to the window and grows from seed to seed, so the answer is cut from this
  // mark on.
  const from = journal.length
  await working.rooms.shelf.reloadBooks()
  await open(title)
  disk.wait = () => chance(8)
  // Refusals begin after the book has been opened, and fall on about one question in four. The bin
  // is exempt.
  disk.refuses = (file: string) => !file.endsWith('/bin') && chance(4) === 0
  const volume = volumes.get(dir)
  const words: string[] = []
  // The closing `x` keeps one word from being found inside another: `w1` would stand in `w12`, but
  // `w1x` does not stand in `w12x`.
  const fresh = (kind: string) => `${kind}${words.length}x`
  const saved = new Set<string>()
  const between = new Set<string>()
  /** What an author finds on the disk now: chapters, second versions and the bin. */
  const onDisk = () => JSON.stringify([[...volume.files.values()], [...volume.seconds.values()], bin])
  // The look has to follow each single change, because a move that deletes first and writes
  // afterwards would seem whole again by the time both are done.
  for (const files of [volume.files, volume.seconds]) {
    for (const change of ['set', 'delete']) {
      const carryOut = files[change]
      files[change] = (...args: unknown[]) => {
        const answer = carryOut.apply(files, args)
        const texts = onDisk()
        // A word counts here from the first time it is seen on the disk. One that is typed and not
        // yet written may be absent; one that was there and is gone is noted, once. `push` answers
        // the new length, which is never 0, so `add` runs too.
        for (const word of words) {
          if (texts.includes(word)) saved.add(word)
          else if (saved.has(word) && !between.has(word)) journal.push(`${word} stood nowhere after ${change} ${args[0]}`) && between.add(word)
        }
        return answer
      }
    }
  }
  const textNow = () => JSON.stringify(desk.view.openDoc)
  const type = (word: string) => {
    const into = desk.view.shownDocId
    desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: `${word} `, bubbles: true, cancelable: true }))
    // A word the editor did not take is not counted, or it would be reported as lost later.
    if (!textNow().includes(word)) return
    words.push(word)
    journal.push(`${into} typed ${word}`)
  }
  const writable = () => desk.view.openDoc && desk.view.stack.isContentEditable && working.state.view === 'manuscript'
  const place = () => {
    desk.view.stack.focus({ preventScroll: true })
    // Answers what `setCursor` answers, and the acts that call it give up when that is falsy.
    return rooms.writing.setCursor([chance(desk.view.openDoc.blocks.length), 0])
  }
  const acts: Record<string, () => unknown> = {
    type() { if (writable() && place()) type(fresh('w')) },
    foot() {
      if (!writable() || !place()) return
      rooms.footnotes.layFootnote(rooms.writing.cursorPlace())
      type(fresh('n'))
    },
    async card() {
      if (!writable() || !place()) return
      await rooms.cards.newNoteAside()
      const field = document.querySelector<HTMLTextAreaElement>('.notefield')
      if (!field) return
      const word = fresh('c')
      field.value = word
      field.dispatchEvent(new InputEvent('input', { bubbles: true }))
      if (!textNow().includes(word)) return
      words.push(word)
      journal.push(`${desk.view.shownDocId} noted ${word}`)
    },
    theirs() {
      const id = pick([...volume.files.keys()] as string[])
      const word = fresh('f')
      // The word is entered before the file is set, so the look that `set` sets off already marks
      // it as saved.
      words.push(word)
      const { doc } = structuredClone(volume.files.get(id))
      doc.blocks[0].runs.push({ t: word })
      // `words.length` has just grown, so each write of the other device bears a later time than
      // its last one.
      volume.files.set(id, { doc, mtime: 100_000 + words.length })
      journal.push(`${id} took ${word} of another device`)
    },
    tree() {
      const act = pick((TREE as string[]).filter(name => name !== 'set' && name !== 'split'))
      journal.push(`- ${act}`)
      // Not awaited, so the next steps run while the tree is still at work. A failure goes into
      // the journal and does not end the session.
      void Promise.resolve(hand(act, chance(1000), chance(1000))).catch(fault => journal.push(`- ${act} failed: ${fault}`))
    },
    split: () => (window as any).splitSomewhere({ chance, pick }),
    undo: () => rooms.tree.doUndo(),
    redo: () => rooms.tree.doRedo(),
    remove() {
      const id = pick(chapterIds() as string[])
      if (!id) return
      chapters.chooseOnly(id)
      rooms.tree.markChosen()
      rooms.tree.focusRow(id)
      document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: pick(['Delete', 'Delete', 'x', 'v', 'd']), ctrlKey: chance(2) > 0, bubbles: true, cancelable: true }))
    },
    wait: () => rest(chance(60)),
    blur: () => { window.dispatchEvent(new Event('blur')) },
    // The opening is not awaited either, and the next acts may meet a half-opened book; `writable`
    // holds back those that type.
    async leave() { working.goto('books'); await rest(chance(10)); void open(title) },
  }
  const often = ['type', 'type', 'type', 'type', 'foot', 'card', 'theirs', 'tree', 'tree', 'split', 'undo', 'undo', 'redo', 'redo', 'wait', 'wait', 'wait', 'wait']
  for (let step = 0; step < steps; step++) {
    // The list has 18 entries and the 12 acts are added once each, so `type` is drawn 5 times in
    // 30 and `leave` once.
    const act = pick([...often, ...Object.keys(acts)])
    journal.push(`- ${act}`)
    await acts[act]()
    const field = document.querySelector('.tname-input')
    // In about half the cases an open name field is confirmed; otherwise it stays open while the
    // next act runs.
    if (field && chance(2)) field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    if (chance(2)) await rest(chance(4))
  }
  disk.refuses = () => false
  await still()
  // Emptied first, so that no earlier message can end the loop below. A `window.flushed` whose
  // second part is false does not end it either.
  told.length = 0
  hear('window.onFlush', 'close')
  while (!told.some(([kind, go]: [string, unknown]) => kind === 'window.flushed' ? go : kind === 'window.control')) await rest(5)
  await still()
  // The journal's lines on typed and noted words begin with the chapter's id, and those ids are
  // used here to ask for `binned` also where a chapter has no file any more.
  const texts = JSON.stringify([[...volumes.values()].map((one: any) => [[...one.files.values()], [...one.seconds.values()]]), bin, [...new Set([...journal.map((line: string) => line.split(' ')[0]), ...volume.files.keys()])].map(id => chapters.known(dir, id).binned)])
  return { words: words.length, lost: words.filter(word => !texts.includes(word)), between: [...between], journal: journal.slice(from) }
}

test('no word is lost in the text, a footnote, a note card or on another device, whatever the author does in the tree', { timeout: Number(process.env.CALVENOR_TIMEOUT ?? 280_000) }, async () => {
  const found: string[] = []
  const first = Number(process.env.FROM ?? 1)
  let words = 0
  // `SEEDS` is the last seed and not their number: by default 1, 2 and 3 run, and with `FROM` 10
  // it is 10 to 12.
  for (let seed = first; seed <= Number(process.env.SEEDS ?? first + 2); seed++) {
    const seen = await sheet.run(wander, seed, 60)
    words += seen.words
    if (seen.lost.length || seen.between.length || sheet.lines.some(line => /TypeError|RangeError/.test(line))) found.push(`seed ${seed}: ${seen.lost}; between two writes ${seen.between}\n${seen.journal.join('\n')}\n${sheet.lines.slice(-8).join('\n')}`)
    // Emptied so that an error is not charged to the next seed as well.
    sheet.lines.length = 0
  }
  assert.equal(found.length, 0, found.join('\n######\n'))
  // Without this the test would pass if hardly anything had been typed.
  assert.ok(words > 20, `only ${words} words`)
})
