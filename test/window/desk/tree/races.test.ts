/*
 * Drives the chapter tree through undo, redo, split, cut and delete while the disk is slow or
 * refuses, and checks that no text is lost or stands twice. All tests share one page, opened
 * before the first and closed after the last. A test lays a fresh volume, then hands sheet.run a
 * function that acts through what the page hangs on window, waits until the page has come to rest,
 * and returns plain values to compare. Ids travel as arguments. Settings of the fake disk outlive
 * a test, so the next volume puts them back.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import type { Sheet } from '../../../kit/sheet'
import { openWindow } from '../page'

let sheet: Sheet
before(async () => { sheet = await openWindow('tree/window') })
after(() => sheet.close())
// splice(0) empties the list as it hands it over, so the lines gathered during one test are
// printed once and do not turn up again after the next.
afterEach(() => { console.log(sheet.lines.splice(0).join('\n')) })

/** A volume of chapters with these texts, open on the desk over a disk that answers at once. Answers their ids. */
const volume = (title: string, ...texts: string[]): Promise<string[]> => sheet.run(async (title, texts) => {
  const { lay, chapterOf, working, open, disk, author, rooms, hear } = window as any
  // Several tests end with a disk that still refuses a file or answers late, or with a hook left
  // on the author. These three lines put that back before anything is laid; without them, the
  // first write of the next test could fail.
  disk.wait = () => 0
  disk.refuses = () => false
  Object.assign(author, { says: true, meanwhile() {} })
  const ids = lay(title, texts.map(text => chapterOf(text)))
  // The shelf is read anew after the laying and before the opening, since open goes by the title
  // of a volume that was not there a moment ago.
  await working.rooms.shelf.reloadBooks()
  await open(title)
  // These helpers are bound to the title given here, and each call of volume replaces them. In a
  // test that lays two volumes, dir and textOf therefore mean the one laid last.
  Object.assign(window, {
    dir: `/Winter/${title}`,
    rest: (ms: number) => new Promise(done => setTimeout(done, ms)),
    // Sends a key press to the row of a chapter. The row takes the focus first, so whatever had it
    // before, the text included, has lost it when the key arrives. Modifiers come in through more,
    // as in { ctrlKey: true }.
    key(id: string, key: string, more = {}) {
      rooms.tree.focusRow(id)
      document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }))
    },
    // Writes at the very start of whatever text desk.view shows at that moment: 'New ' typed into
    // 'Two.' gives 'New Two.'. A made-up key press would insert nothing by itself, so the text
    // goes in as a beforeinput event. Positions are pairs of block and offset. The words are not
    // saved when this returns.
    async typed(text: string) {
      const { desk } = window as any
      desk.view.stack.focus({ preventScroll: true })
      rooms.writing.setCursor([0, 0])
      desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: text, bubbles: true, cancelable: true }))
    },
    // Reads the file on the fake disk, not the paper, so it shows what was really written. Runs
    // are joined without a gap and blocks with a slash; a chapter without a file gives null, which
    // differs from an empty text.
    textOf: (id: string) => (window as any).volumes.get(`/Winter/${title}`).files.get(id)?.doc.blocks.map((block: any) => block.runs.map((run: any) => run.t).join('')).join('/') ?? null,
    titles: () => (window as any).tree.chapterTree.map((node: any) => node.title),
  })
  hear('clip.onChanged', true)
  return ids
}, title, texts)

test('words typed a moment before a chapter leaves the order lie in the bin, and come back with it', async () => {
  const [a] = await volume('Typed', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async a => {
    const { key, typed, still, textOf, click, rooms, tree, desk, volumes, dir, bin } = window as any
    await click(a)
    // Ctrl+D doubles the chapter, and the copy stands right after its source, hence index 1 below.
    // Undoing this step is what later takes the copy out of the order.
    key(a, 'd', { ctrlKey: true })
    await still()
    const copy = tree.chapterTree[1].id
    await click(copy)
    await typed('New ')
    // Within the pause after which it would have been saved.
    rooms.tree.doUndo()
    await still()
    // Three places are checked after the undo: the copy has no file left, the paper has gone back
    // to the source, and the newest entry of the bin holds the words that had not been saved when
    // the step was undone.
    const gone = [textOf(copy), desk.view.shownId === a, bin.at(-1).doc.blocks[0].runs[0].t]
    rooms.tree.doRedo()
    await still()
    // A text goes into seconds when its chapter's file was changed by somebody else in the
    // meantime. Zero there means the way into the bin and back was not mistaken for such a clash.
    return [gone, textOf(copy), volumes.get(dir).seconds.size]
  }, a), [[null, true, 'New One.'], 'New One.', 0])
})

test('a chapter whose last words the disk refuses is neither deleted, cut nor doubled while another one is being written', async () => {
  const [a, b] = await volume('Unwritten', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, typed, still, textOf, click, disk, titles, chapters } = window as any
    await click(b)
    // The refusal hits the file of the second chapter alone. Its 'New ' stays unsaved while the
    // first chapter is on the paper and has unsaved words of its own, so two texts are owed at
    // once.
    disk.refuses = (file: string) => file.endsWith(b)
    await typed('New ')
    await click(a)
    await typed('More ')
    const seen = []
    // Delete, cut and double are tried in turn on the chapter with the unwritten words. Going on
    // with any of them would work from the old file, so the order must read the same after all
    // three.
    for (const [name, more] of [['Delete', {}], ['x', { ctrlKey: true }], ['d', { ctrlKey: true }]] as const) {
      chapters.chooseOnly(b)
      key(b, name, more)
      await still()
      seen.push(titles().join())
    }
    // Once the disk takes the file again, the held words must still be there to be written: both
    // chapters end with what was typed into them.
    disk.refuses = () => false
    await chapters.saveChapter()
    return [...seen, textOf(a), textOf(b)]
  }, a, b), [...Array(3).fill('Unwritten 1,Unwritten 2'), 'More One.', 'New Two.'])
})

test('steps that follow each other faster than the disk leave one file with the text', async () => {
  const [a, b] = await volume('Fast', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, still, textOf, click, rooms, tree, disk, volumes, dir } = window as any
    await click(b)
    key(b, 'Delete')
    await still()
    // The wait starts after the deletion is done. Each later step then begins while the answers to
    // the one before are still 30 ms away.
    disk.wait = () => 30
    // The steps are started without waiting for one another. From the deleted state they go back,
    // gone, back, gone, back, so the odd number ends with the chapter in the order, its text in
    // its file and on the paper.
    for (const step of ['doUndo', 'doRedo', 'doUndo', 'doRedo', 'doUndo']) rooms.tree[step]()
    await still()
    return [textOf(a), textOf(b), tree.chapterTree.length, volumes.get(dir).seconds.size, document.querySelector('.stack')!.textContent!.includes('Two.')]
  }, a, b), ['One.', 'Two.', 2, 0, true])
})

test('a text that could not be written back is tried again, and never replaced by an empty one', async () => {
  const [, b] = await volume('Held', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async b => {
    const { key, still, textOf, click, rooms, disk, chapters } = window as any
    await click(b)
    key(b, 'Delete')
    await still()
    // The deletion has gone through, and now the file of that chapter cannot be written back. The
    // undo still shows the text on the paper while textOf gives null, which is the first half of
    // the expected answer.
    disk.refuses = (file: string) => file.endsWith(b)
    rooms.tree.doUndo()
    await still()
    const seen = [textOf(b), document.querySelector('.stack')!.textContent!.includes('Two.')]
    rooms.tree.doRedo()
    await still()
    rooms.tree.doUndo()
    // The refusal is lifted right after the second undo has been called and before anything is
    // awaited, so that the text held since the first attempt can reach the disk. An empty chapter
    // in its place would show up as '' instead of 'Two.'.
    disk.refuses = () => false
    await still()
    await chapters.saveChapter()
    return [...seen, textOf(b)]
  }, b), [null, true, 'Two.'])
})

test('an undo of a move keeps what was counted since', async () => {
  const [a, b] = await volume('Counts', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, typed, still, click, rooms, tree, chapters } = window as any
    await click(a)
    // The move comes before the typing, so the order that the undo goes back to was taken when the
    // first chapter had one word. 'One.' and the three typed words make 4, and that number has to
    // survive the undo.
    key(a, 'ArrowDown', { altKey: true })
    await typed('Three more words ')
    await chapters.saveChapter()
    await still()
    rooms.tree.doUndo()
    // The order is read straight after doUndo, with no wait between: the tree in memory has to be
    // right at once, before the disk has answered.
    return tree.chapterTree.map((node: any) => [node.id === a ? 'a' : node.id === b && 'b', node.words])
  }, a, b), [['a', 4], ['b', 1]])
})

test('a deletion counts the words typed last, asks, and takes the chapter off the paper', async () => {
  const [a, b] = await volume('Asked', 'One.', '')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, typed, still, click, desk, asked, tree } = window as any
    await click(b)
    await typed('Two words')
    // Emptying the array in place keeps the list that the page itself writes into. What it holds
    // afterwards was asked by this deletion.
    asked.length = 0
    key(b, 'Delete')
    await still()
    // The chapter was empty on the disk, so the '2' in the question can come only from words typed
    // and not yet saved. The other three checks find the remaining chapter open in the tree, on
    // the desk and on the paper.
    return [asked.map(({ body, values }: any) => [body, values.words]), tree.openId === a, desk.view.shownId === a, document.querySelector('.stack')!.textContent!.includes('One.')]
  }, a, b), [[['dialog.trash.body', '2']], true, true, true])
})

test('a deletion asked for twice in one breath asks once', async () => {
  const [a] = await volume('Twice', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async a => {
    const { key, click, still, asked, titles } = window as any
    await click(a)
    const before = asked.length
    key(a, 'Delete')
    // The second press falls while the first deletion is still under way. It must add no second
    // question and must not pass on to the neighbour, so 'Twice 2' stays.
    key(a, 'Delete')
    await still()
    return [asked.length - before, titles()]
  }, a), [1, ['Twice 2']])
})

test('what another device adds while the question stands survives the undo', async () => {
  const [a, b] = await volume('Merged', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, still, click, rooms, tree, author, elsewhere, volumes, dir, titles } = window as any
    await click(b)
    // Acts as the other device while the question is open. It adds a file and an entry and renames
    // the first chapter on the disk, then starts a save without waiting for it, so that the merge
    // of both orders runs alongside the deletion.
    author.meanwhile = () => {
      volumes.get(dir).files.set('theirs', { doc: volumes.get(dir).files.get(a).doc, mtime: 5 })
      elsewhere(dir, (tree: any[]) => { tree.push({ type: 'chapter', id: 'theirs', title: 'Theirs' }); tree[0].title = 'Renamed' })
      void rooms.tree.saveTree()
    }
    key(b, 'Delete')
    await still()
    const then = titles()
    rooms.tree.doUndo()
    await still()
    // The undo puts the deleted chapter back between its old neighbours instead of restoring the
    // whole earlier order: the new name and the foreign entry are both kept, in memory as well as
    // on the disk.
    return [then, titles(), volumes.get(dir).files.has('theirs'), volumes.get(dir).tree.map((node: any) => node.title), tree.loading]
  }, a, b), [['Renamed', 'Theirs'], ['Renamed', 'Merged 2', 'Theirs'], true, ['Renamed', 'Merged 2', 'Theirs'], false])
})

test('an order that the disk refused stands again when its volume is opened again', async () => {
  await volume('Other', 'One.')
  const [, b] = await volume('Refused', 'One.', 'Two.', 'Three.')
  assert.deepEqual(await sheet.run(async b => {
    const { key, still, click, open, disk, titles, volumes, dir, elsewhere } = window as any
    await click(b)
    // The refusal hits the file that holds the order. The deletion changes the order in memory
    // while the disk keeps all three entries.
    disk.refuses = (file: string) => file.endsWith('/index')
    key(b, 'Delete')
    await still()
    await open('Other')
    // The order on the disk still has three entries because the write was refused, so index 2 is
    // the third chapter. On reopening, the deletion that was never written and this foreign title
    // have to be brought together: 'Refused 1' and 'Theirs'.
    elsewhere(dir, (tree: any[]) => { tree[2].title = 'Theirs' })
    await open('Refused')
    const seen = titles()
    disk.refuses = () => false
    // Leaving the volume a second time, now with a disk that takes writes, has to bring the merged
    // order into the file.
    await open('Other')
    await still()
    return [seen, volumes.get(dir).tree.map((node: any) => node.title)]
  }, b), [['Refused 1', 'Theirs'], ['Refused 1', 'Theirs']])
})

test('a chapter made while another is on its way to the bin stays when that is taken back', async () => {
  const [a, b] = await volume('Meanwhile', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, still, click, disk, rooms, treeRoom, titles, textOf } = window as any
    await click(a)
    disk.wait = () => 20
    // The deletion is not waited for. With answers 20 ms away, the new entry joins the order while
    // the other chapter is still on its way to the bin; an undo that laid back the order from
    // before the deletion would lose it.
    key(b, 'Delete')
    await treeRoom.newEntry('chapter')
    await still()
    rooms.tree.doUndo()
    await still()
    return [titles(), textOf(b)]
  }, a, b), [['Meanwhile 1', 'Meanwhile 2', 'New document'], 'Two.'])
})

test('who writes on while chapters are deleted or duplicated stays in the text, and a new chapter takes what follows its name', async () => {
  const [a, b, c] = await volume('Written', 'One.', 'Two.', 'Three.')
  assert.deepEqual(await sheet.run(async (a, b, c) => {
    const { key, still, click, disk, treeRoom, desk, tree, textOf, chapters, rest } = window as any
    await click(a)
    disk.wait = () => 20
    const seen = []
    for (const [id, name, more] of [[b, 'Delete', {}], [c, 'd', { ctrlKey: true }]]) {
      // Here the chosen rows and the paper come apart on purpose: the first chapter stays open
      // while another one is made the choice by hand, so the step works on a chapter that nobody
      // is writing in.
      chapters.chooseOnly(a)
      tree.chosen.clear()
      tree.chosen.add(id)
      key(id, name, more)
      // 5 ms is less than the 20 ms the disk takes, so the focus moves into the text while the
      // step is still running. When the step ends, it must not pull the focus back to the tree.
      await rest(5)
      desk.view.stack.focus({ preventScroll: true })
      await still()
      seen.push(desk.view.stack.contains(document.activeElement))
    }
    void treeRoom.newEntry('chapter')
    // The new entry is not awaited, since its file is still on the way. The loop goes on as soon
    // as the field for the name is there, and Enter then closes it early.
    while (!document.querySelector('.tname-input')) await rest(0)
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    // Its sheet is still on the way, and the browser writes into whatever has the focus.
    document.execCommand('insertText', false, 'Four')
    await still()
    desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: ' five.', bubbles: true, cancelable: true }))
    await chapters.saveChapter()
    // 'Four' was written before the new sheet had come and ' five.' after it. Both have to end up
    // in the new chapter, in that order, which is the last one in the tree.
    return [...seen, textOf(tree.chapterTree.at(-1).id)]
  }, a, b, c), [true, true, 'Four five.'])
})

test('a cut that the bin refuses is not said to be done', async () => {
  const [, b] = await volume('Cut', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async b => {
    const { key, still, click, disk, titles, asked } = window as any
    await click(b)
    disk.refuses = (file: string) => file.endsWith('/bin')
    key(b, 'x', { ctrlKey: true })
    await still()
    // The live region may say that the chapter is on the shelf, which is true, but not that it was
    // cut. The notice about the bin lands in the same list as the questions, hence asked.at(-1).
    return [document.querySelector('#live')!.textContent!.trim(), titles(), asked.at(-1).title]
  }, b), ['“Cut 2” is on the shelf', ['Cut 1', 'Cut 2'], 'notice.tree.trash.title'])
})

test('the halves of a split are joined only where the joined text is written', async () => {
  const [a] = await volume('Split', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, disk, titles, textOf, tree, treeRoom, desk } = window as any
    await click(a)
    // The position is block 0, offset 4, so 'One two.' parts into 'One ' and 'two.'. The blank
    // stays with the first half, which is why joining needs to add nothing between them.
    await treeRoom.splitHere([0, 4])
    await still()
    const other = tree.chapterTree[1].id
    const halves = [textOf(a), textOf(other)]
    // The joined text goes into the file of the first half, and that is the file refused here. If
    // the second half were dropped before this write succeeded, 'two.' would stand nowhere.
    disk.refuses = (file: string) => file.endsWith(a)
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    rooms.tree.doUndo()
    desk.view.stack.focus({ preventScroll: true })
    await still()
    // The order goes back by itself, and whoever writes by then goes on writing.
    const refused = [titles().length, textOf(a), textOf(other), desk.view.stack.contains(document.activeElement)]
    disk.refuses = () => false
    // The same step is taken back once more. The refused attempt must therefore have left the
    // split among the steps that can be undone. This time the second file goes and one chapter
    // remains.
    rooms.tree.doUndo()
    await still()
    return [halves, refused, titles().length, textOf(a), textOf(other), document.querySelector('.stack')!.textContent!.includes('One two.')]
  }, a), [['One ', 'two.'], [2, 'One ', 'two.', true], 1, 'One two.', null, true])
})

test('halves are joined whole when the deletion of one is undone in the same breath, and when the other lies in the bin', async () => {
  const [a] = await volume('Breath', 'One two.', 'Three.')
  assert.deepEqual(await sheet.run(async a => {
    const { key, still, click, rooms, disk, textOf, titles, tree, treeRoom } = window as any
    const halve = async () => {
      await click(a)
      await treeRoom.splitHere([0, 4])
      document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
      await still()
      return tree.chapterTree[1].id
    }
    // The second half is deleted so that the next two undos depend on each other: the first brings
    // 'two.' back out of the bin, and the second needs that text to join 'One ' with it.
    key(await halve(), 'Delete')
    await still()
    disk.wait = () => 20
    rooms.tree.doUndo()
    rooms.tree.doUndo()
    await still()
    const first = [titles().length, textOf(a)]
    // Redoing both steps parts the text again and deletes the second half, leaving 'One ' in the
    // first file. The two undos after it make it whole again, so the chain holds in both
    // directions.
    rooms.tree.doRedo()
    rooms.tree.doRedo()
    await still()
    first.push(textOf(a))
    rooms.tree.doUndo()
    rooms.tree.doUndo()
    await still()
    first.push(textOf(a))
    // The split is taken back while its chapter is on the way to the bin.
    await halve()
    await click(a)
    key(a, 'Delete')
    // Waiting for rest would be too late here. The loop stops as soon as the file of the first
    // half is gone, so the undo falls between the disk's work and the end of the deletion.
    while (textOf(a) !== null) await new Promise(done => setTimeout(done))
    rooms.tree.doUndo()
    await still()
    // undone() lists the steps that can still be taken back. Running it down to empty also takes
    // back the split, at a moment when its first half is only just returning from the bin.
    while (rooms.tree.undone().length) rooms.tree.doUndo()
    await still()
    return [first, titles().length, textOf(a)]
  }, a), [[2, 'One two.', 'One ', 'One two.'], 2, 'One two.'])
})

test('halves are joined and parted whole while the paper is reading the first one', async () => {
  const [a, b] = await volume('Reading', 'One two.', 'Three.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { still, rest, click, rooms, disk, textOf, treeRoom, volumes, dir } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    const seen = []
    // The undo is tried first and the redo on what it left, so the joining and the parting both
    // meet a paper that is still reading the first chapter.
    for (const step of [rooms.tree.doUndo, rooms.tree.doRedo]) {
      // Each answer comes after the one before: the order's, the paper's and the step's.
      let asked = 0
      // The wait grows by 20 ms with each question: 20, 40, 60. The loop below lets the step begin
      // once two questions are out, so its own answers arrive after the text that the paper asked
      // for, which is by then out of date.
      disk.wait = () => ++asked * 20
      void click(a)
      while (asked < 2) await rest(0)
      step()
      await still()
      disk.wait = () => 0
      // The file and the paper are compared separately, as the late answer could leave the old
      // text on the paper over a right file. The text of the stack begins with the chapter's name,
      // hence 'Reading 1One two.'.
      seen.push([textOf(a), document.querySelector('.stack')!.textContent!.trim()])
      // Turning to the other chapter with a quick disk takes the first one off the paper, so the
      // next round has to read it again.
      await click(b)
      await still()
    }
    return [seen, volumes.get(dir).seconds.size]
  }, a, b), [[['One two.', 'Reading 1One two.'], ['One ', 'Reading 1One']], 0])
})

test('a second half that the bin refuses never makes its text stand twice', async () => {
  const [a] = await volume('Stays', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, disk, textOf, tree, treeRoom } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    const seen = []
    // The bin refuses throughout, so the second half cannot be put away when the halves are
    // joined. The order has to leave it out all the same; otherwise the first state would read
    // 'One two.|two.'.
    disk.refuses = (file: string) => file.endsWith('/bin')
    for (const step of [rooms.tree.doUndo, rooms.tree.doRedo, rooms.tree.doUndo, rooms.tree.doRedo]) {
      step()
      await still()
      seen.push(tree.chapterTree.map(({ id }: any) => textOf(id)).join('|'))
    }
    return seen
  }, a), ['One two.', 'One |two.', 'One two.', 'One |two.'])
})

test('a second half that could not be joined comes back out of the bin where the author has gone on, and goes with the first', async () => {
  const [a] = await volume('Gone on', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { key, still, click, rooms, disk, textOf, tree, treeRoom } = window as any
    const texts = () => tree.chapterTree.map(({ id }: any) => textOf(id))
    await click(a)
    // The split is made in a copy, so that there is an earlier step, the doubling, which takes the
    // whole copy away when it is undone at the end.
    key(a, 'd', { ctrlKey: true })
    await still()
    const copy = tree.chapterTree[1].id
    await click(copy)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    key(tree.chapterTree[2].id, 'Delete')
    await still()
    // The file of the copy is refused, so the second undo cannot write the joined text. The move
    // right after it counts as the author going on, and both halves must then stand in the order
    // with their texts, above the source.
    disk.refuses = (file: string) => file.endsWith(copy)
    rooms.tree.doUndo()
    rooms.tree.doUndo()
    key(copy, 'ArrowUp', { altKey: true })
    await still()
    const seen = [texts()]
    disk.refuses = () => false
    // With the disk willing again, everything is taken back. Undoing the doubling has to remove
    // the second half together with the first, and the source alone is left.
    while (rooms.tree.undone().length) rooms.tree.doUndo()
    await still()
    return [...seen, texts()]
  }, a), [['One ', 'two.', 'One two.'], ['One two.']])
})

test('words typed a moment before a split is taken back are joined too, where both halves are on the paper', async () => {
  const [a] = await volume('Both', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, typed, textOf, tree, treeRoom, chapters, desk, volumes, dir } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    chapters.chooseAlso(a)
    await chapters.followOpen()
    // Both halves lie on the paper in two views. Entering the second one sends the typed words
    // into the second half, which reads 'New two.' but is not saved when the undo comes. The
    // joined text must take them from the view: 'One New two.'.
    chapters.enterView(desk.half.paperViews[1])
    await typed('New ')
    const seen = [desk.half.paperViews.length]
    rooms.tree.doUndo()
    await still()
    seen.push(tree.chapterTree.map(({ id }: any) => textOf(id)).join('|'), volumes.get(dir).seconds.size)
    return seen
  }, a), [2, 'One New two.', 0])
})

test('who presses into the text while halves are being joined writes in the whole chapter', async () => {
  const [a] = await volume('Pressed', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, disk, textOf, treeRoom, desk, chapters } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    // The slow disk keeps the joining open for a while. The press and the insertion that follow
    // fall into that gap, when the paper may still hold the first half alone.
    disk.wait = () => 30
    rooms.tree.doUndo()
    desk.view.stack.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
    document.execCommand('insertText', false, 'New ')
    await still()
    await chapters.saveChapter()
    // 'New ' in front of the whole sentence shows that neither side won over the other: the joined
    // text did not wipe out the typed words, nor did saving the typed words bring back 'One '
    // alone.
    return textOf(a)
  }, a), 'New One two.')
})

test('what is typed into joined halves stands where it was typed when the split is redone', async () => {
  const [a] = await volume('Again', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, typed, textOf, tree, treeRoom } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    rooms.tree.doUndo()
    await still()
    // Four characters are added in front of the place of the split. Parting again at the old
    // offset 4 would give 'New ' and 'One two.'; the place has to move along to 8.
    await typed('New ')
    rooms.tree.doRedo()
    await still()
    return tree.chapterTree.map(({ id }: any) => textOf(id))
  }, a), ['New One ', 'two.'])
})

test('what was typed into joined halves never leaves the disk while the split is redone, and stays whole where the second half is refused', async () => {
  const [a] = await volume('Redone', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, textOf, tree, treeRoom, disk, volumes, dir, chapters } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    const other = tree.chapterTree[1].id
    rooms.tree.doUndo()
    await still()
    // The cursor goes exactly to the seam of the joined text, which becomes 'One New two.'. When
    // the split is redone, words typed there belong to the second half.
    rooms.writing.setCursor([0, 4])
    document.activeElement!.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: 'New ', bubbles: true, cancelable: true }))
    await chapters.saveChapter()
    // The second half has to be written before the first is shortened. With its file refused, the
    // redo must leave the joined text whole, and it is tried again further down.
    disk.refuses = (file: string) => file.endsWith(other)
    rooms.tree.doRedo()
    await still()
    const seen = [tree.chapterTree.map(({ id }: any) => textOf(id)).join('|')]
    disk.refuses = () => false
    const { files } = volumes.get(dir)
    const { set } = files
    // Every write from here on is followed by a look at both files. If 'New' is in neither of
    // them, even for one write, 'gone' joins the answer. The original set is called with files as
    // its this, because it was taken off the object.
    files.set = (...file: unknown[]) => {
      set.apply(files, file)
      if (![a, other].some(id => textOf(id)?.includes('New'))) seen.push('gone')
    }
    rooms.tree.doRedo()
    await still()
    return [...seen, tree.chapterTree.map(({ id }: any) => textOf(id)).join('|'), files.size]
  }, a), ['One New two.', 'One |New two.', 2])
})

test('a split that is redone while the disk refuses its second half leaves no text standing twice, whether the author stays, goes on or leaves', async () => {
  // Three ends for one refused redo. Who stays gets the joined text back. Who moves a chapter or
  // leaves the volume keeps the split, and its halves are parted once the disk allows it. After
  // the move, the expected order has the second half in front of the first.
  for (const [way, left] of [['stay', ['One two.', 'Three.']], ['move', ['two.', 'One ', 'Three.']], ['leave', ['One ', 'two.', 'Three.']]] as const) {
    const [a, b] = await volume(`Owed, and ${way}`, 'One two.', 'Three.')
    assert.deepEqual(await sheet.run(async (a, b, way) => {
      const { still, click, open, rooms, textOf, tree, treeRoom, disk, key, working } = window as any
      await click(a)
      await treeRoom.splitHere([0, 4])
      document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
      await still()
      const other = tree.chapterTree[1].id
      rooms.tree.doUndo()
      await still()
      disk.refuses = (file: string) => file.endsWith(other)
      disk.wait = () => 10
      rooms.tree.doRedo()
      if (way === 'move') key(b, 'ArrowUp', { altKey: true })
      if (way === 'leave') working.goto('books')
      await still()
      disk.refuses = () => false
      // The volume is left and opened again before the texts are compared, so nothing that was
      // merely held in memory for the open volume can pass for a written file.
      working.goto('books')
      await open(`Owed, and ${way}`)
      await still()
      return tree.chapterTree.map(({ id }: any) => textOf(id))
    }, a, b, way), left, way)
  }
})

test('words typed in a second half that no file takes go into the first one with it, and stand nowhere else', async () => {
  // The first round types into a half that was just split off, the second into one from a redo
  // that could not write its text. The round is handed to the assertion as its message, to tell
  // which of them failed.
  for (const redone of [false, true]) {
    const [a, b] = await volume(`Refused ${redone}`, 'One two.', 'Three.')
    assert.deepEqual(await sheet.run(async (a, b, redone) => {
      const { still, click, open, rooms, textOf, tree, treeRoom, disk, key, working, typed, dir } = window as any
      await click(a)
      await treeRoom.splitHere([0, 4])
      document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
      await still()
      const other = tree.chapterTree[1].id
      if (redone) {
        rooms.tree.doUndo()
        await still()
      }
      disk.refuses = (file: string) => file.endsWith(other)
      if (redone) {
        disk.wait = () => 10
        rooms.tree.doRedo()
        // The author has gone on, so the split stays though its text could not be parted.
        key(b, 'ArrowUp', { altKey: true })
        await still()
      }
      await click(other)
      await typed('New ')
      await still()
      // In the second round the move lies on top of the split, so one more undo is needed before
      // the split itself is reached.
      if (redone) rooms.tree.doUndo()
      rooms.tree.doUndo()
      await still()
      disk.refuses = () => false
      working.goto('books')
      await open(dir.slice('/Winter/'.length))
      await still()
      return tree.chapterTree.map(({ id }: any) => textOf(id))
    }, a, b, redone), ['One New two.', 'Three.'], String(redone))
  }
})

test('words typed while the halves of a split are being joined stay in their chapter, though it leaves the paper at once', async () => {
  const [a, b] = await volume('Left', 'One two.', 'Three.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { still, click, rooms, typed, disk, textOf, treeRoom, chapters, desk, volumes, dir } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    await click(a)
    chapters.chooseAlso(b)
    await chapters.followOpen()
    // Two views are open before the undo and one right after the click, which is not awaited. The
    // chapter being joined has therefore left the paper before the disk has answered, and 'New '
    // must reach its file without a view to take it from.
    const seen = [desk.half.paperViews.length]
    disk.wait = () => 30
    rooms.tree.doUndo()
    await typed('New ')
    void click(b)
    seen.push(desk.half.paperViews.length)
    await still()
    return [...seen, textOf(a), volumes.get(dir).seconds.size]
  }, a, b), [2, 1, 'New One two.', 0])
})

test('a chapter whose head grows is poured again', async () => {
  const [a] = await volume('Heads', 'It snowed. '.repeat(900))
  assert.ok(await sheet.run(async a => {
    const { rest, click, working, desk, rooms, sheets, key } = window as any
    working.state.book.chapterHead = 'both'
    working.state.book.typeset = {}
    await click(a)
    while (desk.view.known < 3) await rest(20)
    // One pixel is allowed for rounding. Text that was poured for a smaller head would overflow
    // the sheet by more than that.
    const fits = () => { const body = document.querySelector('.sheet-body')!; return body.scrollHeight <= body.clientHeight + 1 }
    // Where the first page ends, turned into text so that two readings are compared by their
    // content and not as objects.
    const first = () => String(desk.view.pages[0].to)
    rooms.tree.paintTree()
    while (!sheets.settled()) await rest(20)
    const before = first()
    key(a, 'F2')
    const field = document.querySelector<HTMLTextAreaElement>('.tname-input')!
    // More than the room that every head keeps.
    field.value = 'A name longer than most. '.repeat(12)
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    while (first() === before || !sheets.settled()) await rest(20)
    return fits()
  }, a))
})

test('the rows of the chapters on the paper are lit, and no other once a step has changed it', async () => {
  const [a, b, c] = await volume('Lit', 'One.', 'Two.', 'Three.')
  assert.deepEqual(await sheet.run(async (a, b, c) => {
    const { key, click, still, chapters, rooms } = window as any
    // The rows come in the order of the page, so the answer also shows which row stands first. A
    // row counts when it has at least one of the three classes.
    const lit = () => [...document.querySelectorAll<HTMLElement>('.tnode:is(.open, .onpaper, .chosen)')].map(row => row.dataset.id)
    await click(a)
    key(a, 'ArrowDown', { altKey: true })
    chapters.chooseOnly(b)
    chapters.chooseAlso(c)
    rooms.tree.markChosen()
    await still()
    const several = lit()
    // Undoing the move brings the paper back to the chapter that was moved. The rows of the other
    // two, lit by hand in between, must go dark along with it.
    rooms.tree.doUndo()
    await still()
    return [several, lit()]
  }, a, b, c), [[b, c], [a]])
})

test('a chapter opened on the right is the choice', async () => {
  const [a, b] = await volume('Right', 'One.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { still, click, tree, desk } = window as any
    await click(a)
    document.querySelectorAll('.tnode')[1].dispatchEvent(new MouseEvent('click', { altKey: true, bubbles: true, detail: 1 }))
    await still()
    // The state is gathered first and the right half closed afterwards, so that the tests that
    // follow find one half again. The row on the left keeps 'aside', while the one on the right
    // carries the choice.
    const seen = [[...tree.chosen].map(id => id === b), tree.anchorId === b, desk.halves.map((half: any) => half.viewNow.shownId === b), [...document.querySelectorAll('.tnode')].map(row => row.className)]
    ;(window as any).halves.closeHalf(desk.halves[1])
    return seen
  }, a, b), [[true], true, [false, true], ['tnode aside', 'tnode chosen open onpaper']])
})

test('the count of sheets ends when the desk is left, and counts nothing that lies hidden', async () => {
  const ids = await volume('Counted', 'One.', 'It snowed. '.repeat(4000))
  assert.deepEqual(await sheet.run(async ([, long]) => {
    const { rest, working, tree, rooms } = window as any
    const node = tree.chapterTree.find(({ id }: any) => id === long)
    // Its count may have ended before this began.
    while (!document.querySelector('.counting .sheet + .sheet')) {
      delete node.pages
      rooms.tree.countOwed()
      await rest(1)
    }
    working.goto('books')
    while (document.querySelector('.counting')) await rest(5)
    // Null shows that the broken-off count left no number behind. A part of the sheets taken for
    // the whole would be worse than none, as nothing would ask for it again.
    const left = node.pages ?? null
    await (window as any).open('Counted')
    const now = tree.chapterTree.find(({ id }: any) => id === long)
    while (!now.pages) await rest(20)
    const counted = now.pages
    await (window as any).click(long)
    while (!(window as any).sheets.settled()) await rest(20)
    // The number counted out of sight has to equal the pages on the desk once the chapter is laid
    // out there; more than 10 makes sure the long text was really poured.
    return [left, counted > 10 && counted === (window as any).desk.view.pages.length, rooms !== null]
  }, ids), [null, true, true])
})

test('what was counted of a volume is kept, though its author leaves before the rest is', async () => {
  const ids = await volume('Half counted', 'One.', 'Two.', 'It snowed. '.repeat(12_000))
  assert.deepEqual(await sheet.run(async ([, short, long]) => {
    const { rest, working, tree, volumes, dir } = window as any
    const node = (id: string) => tree.chapterTree.find((node: any) => node.id === id)
    // Waits for the moment when the short chapter has its count and the long one is at its second
    // sheet or beyond. Leaving then has one finished number to keep and one unfinished to drop,
    // hence [1, 1, null].
    while (!node(short).pagesKey || !document.querySelector('.counting .sheet + .sheet')) await rest(1)
    const counted = Boolean(node(long).pagesKey)
    working.goto('books')
    await (window as any).chapters.written()
    await rest(100)
    return [counted, volumes.get(dir).tree.map(({ pages }: any) => pages ?? null)]
  }, ids), [false, [1, 1, null]])
})

test('chapters that stand in the order without their words are counted before anybody opens them', async () => {
  // Laid without chapters, just to put the disk back and set up the helpers. The volume under test
  // is laid by hand below, because its entries have to be changed before it is opened.
  await volume('Counted before')
  assert.deepEqual(await sheet.run(async () => {
    const { rest, lay, chapterOf, volumes, working, open } = window as any
    lay('By hand', ['One.', 'Two words.', 'Three more words.'].map(text => chapterOf(text)))
    const volume = volumes.get('/Winter/By hand')
    // All counts go to zero while the files keep their texts. The words shown later, 1, 2 and 3
    // with 6 for the book, can therefore come only from reading the files; the characters follow
    // as 4, 10 and 17.
    for (const node of volume.tree) Object.assign(node, { words: 0, chars: 0, tight: 0 })
    await working.rooms.shelf.reloadBooks()
    await open('By hand')
    while (!volume.tree.every(({ pages }: any) => pages)) await rest(5)
    return [[...document.querySelectorAll<HTMLElement>('.tnode')].map(row => row.dataset.words), document.querySelector('.bookwords')!.textContent, volume.tree.map(({ chars }: any) => chars)]
  }), [['1', '2', '3'], '6', [4, 10, 17]])
})

test('what could not be joined stands on when the split before it is taken back too', async () => {
  const [a] = await volume('Twice cut', 'One two three.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, disk, textOf, tree, treeRoom, chapters } = window as any
    const texts = () => tree.chapterTree.map(({ id }: any) => textOf(id))
    const named = () => document.querySelector('.tname-input')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await click(a)
    await treeRoom.splitHere([0, 4])
    named()
    await still()
    const b = tree.chapterTree[1].id
    await click(b)
    await treeRoom.splitHere([0, 4])
    named()
    await still()
    const seen = [texts()]
    // The later split is to be joined into the file of the middle chapter, which is refused. The
    // new section counts as going on, so the three texts stay apart, and the section shows up as
    // null because it has no file.
    disk.refuses = (file: string) => file.endsWith(b)
    rooms.tree.doUndo()
    treeRoom.newEntry('section')
    named()
    await still()
    disk.refuses = () => false
    await chapters.saveChapter()
    await still()
    seen.push(texts())
    while (rooms.tree.undone().length) {
      rooms.tree.doUndo()
      await still()
    }
    // After all is taken back, the first split is joined to 'One two '. 'three.' remains a chapter
    // of its own: its joining failed and was given up, and it must not vanish with the undo of the
    // split before it.
    seen.push(texts())
    return seen
  }, a), [['One ', 'two ', 'three.'], ['One ', 'two ', 'three.', null], ['One two ', 'three.']])
})

test('two splits taken back at once join all three texts, though the disk refuses the first of them', async () => {
  const [a] = await volume('Nested', 'One two three.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, rooms, disk, textOf, tree, treeRoom, chapters } = window as any
    const halve = async (id: string) => {
      await click(id)
      await treeRoom.splitHere([0, 4])
      document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
      await still()
      return tree.chapterTree.at(-1).id
    }
    const b = await halve(a)
    await halve(b)
    await click(a)
    // The inner join would write to the middle chapter, which is refused, and the outer one writes
    // to the first. Both undos come at once, so the outer one must take the text of the inner as
    // it should read, 'two three.', and not as it lies on the disk.
    disk.refuses = (file: string) => file.endsWith(b)
    rooms.tree.doUndo()
    rooms.tree.doUndo()
    await still()
    disk.refuses = () => false
    await chapters.saveChapter()
    return tree.chapterTree.map(({ id }: any) => textOf(id))
  }, a), ['One two three.'])
})

test('a split taken back twice while its volume is being left leaves its text once, whatever is taken back later', async () => {
  await volume('Elsewhere', 'One.')
  const [a, b] = await volume('Gone', 'One two.', 'Three.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { key, still, click, open, rooms, disk, textOf, tree, treeRoom, working } = window as any
    await click(b)
    key(b, 'ArrowUp', { altKey: true })
    await click(a)
    await treeRoom.splitHere([0, 4])
    document.querySelector('.tname-input')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await still()
    await click(b)
    await still()
    let refusals = 1
    // The count goes down only for the file of the first half, since && stops before it for
    // others. The first write there is refused and later ones are taken, so the first of the three
    // steps fails and the last can succeed.
    disk.refuses = (file: string) => file.endsWith(a) && refusals-- > 0
    disk.wait = () => 10
    for (const step of ['doUndo', 'doRedo', 'doUndo']) rooms.tree[step]()
    // A further move and the leaving of the volume follow without a pause, so the steps finish
    // when their volume is no longer on the desk.
    key(a, 'ArrowUp', { altKey: true })
    working.goto('books')
    await still()
    await open('Gone')
    await still()
    const seen = [tree.chapterTree.map(({ id }: any) => textOf(id))]
    // What is taken back after the return must not join or part the text a second time. Both
    // readings hold 'One two.' once.
    while (rooms.tree.undone().length) rooms.tree.doUndo()
    await still()
    return [...seen, tree.chapterTree.map(({ id }: any) => textOf(id))]
  }, a, b), [['One two.', 'Three.'], ['One two.', 'Three.']])
})

test('a split is redone over nothing that another device has put into the second half\'s file', async () => {
  const [a] = await volume('Foreign half', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, textOf, tree, treeRoom, rooms, volumes, dir, chapterOf } = window as any
    await click(a)
    await treeRoom.splitHere([0, 4])
    await still()
    const half = tree.chapterTree[1].id
    rooms.tree.doUndo()
    await still()
    const { files, seconds } = volumes.get(dir)
    // After the joining, the second half has no file. A foreign one is put under the same id
    // before the redo, which then must not write over it: 'two.' goes to the second versions
    // instead.
    files.set(half, { doc: chapterOf('Theirs.'), mtime: 90_000 })
    rooms.tree.doRedo()
    await still()
    const text = ({ doc }: any) => doc.blocks.map(({ runs }: any) => runs.map((run: any) => run.t).join('')).join('/')
    return [textOf(a), textOf(half), [...seconds.values()].map(text)]
  }, a), ['One ', 'Theirs.', ['two.']])
})

test('a split whose volume is left meanwhile lays no second copy of the text into it', async () => {
  await volume('Aside', 'One.')
  const [a] = await volume('Given up', 'One two.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, open, disk, textOf, tree, treeRoom } = window as any
    await click(a)
    disk.wait = () => 10
    void treeRoom.splitHere([0, 4])
    // The split is not awaited, and the volume is left while the disk still has 10 ms to answer.
    // It has to be given up whole: a second half laid down after that would hold 'two.' beside a
    // chapter that still says 'One two.'.
    await open('Aside')
    await open('Given up')
    await still()
    return tree.chapterTree.map(({ id }: any) => textOf(id))
  }, a), ['One two.'])
})

test('a chapter that arrives while another view stands over the desk is laid on all its sheets when the author is back', async () => {
  const [, long] = await volume('Away', 'One.', 'It snowed. '.repeat(4000))
  assert.deepEqual(await sheet.run(async long => {
    const { rest, click, working, chapters, desk, sheets, disk } = window as any
    disk.wait = () => 20
    void click(long)
    working.goto('addons')
    // Ten times longer than the disk needs, so the text has come while the desk lies hidden. It
    // must not count as shown then, because sheets measured out of sight would come out wrong.
    await rest(200)
    const early = desk.view.shownDocId === long
    working.goto('manuscript')
    await chapters.showing
    while (!sheets.settled()) await rest(20)
    return [early, desk.view.pages.length > 10]
  }, long), [false, true])
})

test('a chapter left right after a page was pasted into it, before its sheets are measured, has its count of sheets right', async () => {
  const [other, long] = await volume('Pasted', 'One.', 'It snowed. '.repeat(4000))
  assert.deepEqual(await sheet.run(async (long, other) => {
    const { rest, click, still, rooms, desk, sheets, tree } = window as any
    const count = async () => {
      await click(long)
      while (desk.view.shownDocId !== long || !sheets.settled()) await rest(20)
      return desk.view.pages.length
    }
    const before = await count()
    desk.view.stack.focus({ preventScroll: true })
    rooms.writing.setCursor([0, 0])
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Snow fell.\n'.repeat(60))
    desk.view.stack.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    // Read straight after the paste to prove that the sheets were still unmeasured when the
    // chapter was left. If this were true, the test would not reach the case it is for.
    const now = sheets.settled()
    await click(other)
    await still()
    // A write of the order may lay its entries anew.
    const node = () => tree.chapterTree.find(({ id }: any) => id === long)
    // The deadline lets a count that never comes end in a failed comparison instead of a loop
    // without end.
    const until = Date.now() + 30_000
    while (!(node().pages > before && node().pagesKey) && Date.now() < until) await rest(50)
    const counted = node().pages
    // The chapter is opened once more and its sheets are counted on the desk. Zero means that the
    // number kept in the order agrees with them.
    return [now, counted - await count()]
  }, long, other), [false, 0])
})

test('chapters on their way to the bin stay there, though another device changes the order meanwhile', async () => {
  const ids = await volume('Cleared', 'One.', 'Two.', 'Three.', 'Four.')
  assert.deepEqual(await sheet.run(async ids => {
    const { key, still, click, rooms, rest, disk, elsewhere, dir, tree, volumes, textOf } = window as any
    await click(ids[3])
    // Three chapters are chosen while the fourth stays on the paper, so the deletion takes none of
    // them from under the author.
    for (const id of ids.slice(0, 3)) tree.chosen.add(id)
    tree.chosen.delete(ids[3])
    disk.wait = () => 10
    key(ids[0], 'Delete')
    // Goes on once the first file is gone and the others may still be under way. The order on the
    // disk has all four entries at that point, which is why index 3 can be renamed. Merging that
    // order must not bring the three back.
    while (textOf(ids[0])) await rest(1)
    elsewhere(dir, (order: any[]) => { order[3].title = 'Last' })
    await rooms.tree.saveTree()
    await still()
    return [tree.chapterTree.map(({ title }: any) => title), [...volumes.get(dir).files.keys()]]
  }, ids), [['Last'], [ids[3]]])
})

test('the second version of a chapter that comes back out of the bin is written over by nothing that was typed into the other text', async () => {
  const ids = await volume('Beside', 'One.', 'Two.', 'Three.', 'Four.')
  assert.deepEqual(await sheet.run(async ids => {
    const { key, typed, still, click, rest, rooms, chapters, answers, elsewhere, dir, tree, desk, volumes, chapterOf, textOf } = window as any
    const [id] = ids
    const { files, seconds } = volumes.get(dir)
    // The file gets a foreign text and a later time, so the next save finds it changed. 'Mine
    // One.' then goes to the second versions and 'Theirs.' stays in the file. The chapter must
    // have a file when this is called.
    const theirs = (text: string) => files.set(id, { doc: chapterOf(text), mtime: files.get(id).mtime + 0.5 })
    await click(id)
    theirs('Theirs.')
    await typed('Mine ')
    await chapters.saveChapter()

    // Deleted with two more, for the last of which the bin never answers. Meanwhile the paper reads what is held of it.
    const { 'manuscript.trash': trash } = answers
    // Takes the place of the bin's answer. For the first chapter it opens that chapter while it is
    // being deleted; for the third it waits until the paper shows the first and then fails, so the
    // deletion of the three ends halfway. Other calls go through to the real answer.
    answers['manuscript.trash'] = async (dir: string, one: string) => {
      if (one === ids[2]) {
        while (desk.view.shownDocId !== id) await rest(1)
        throw new Error('no answer')
      }
      if (one === id) void click(id)
      return trash(dir, one)
    }
    await click(ids[3])
    for (const one of ids.slice(0, 3)) tree.chosen.add(one)
    tree.chosen.delete(ids[3])
    key(id, 'Delete')
    while (files.has(id)) await rest(1)
    await still()
    // The usual answer is put back, as it would otherwise stay in the page for the tests that
    // follow.
    answers['manuscript.trash'] = trash
    const held = [textOf(id), desk.view.openDoc.blocks[0].runs[0].t]

    elsewhere(dir, (order: any[]) => { order[3].title = 'Last' })
    await rooms.tree.saveTree()
    await still()
    // This reads the time of the present file, so the chapter must have come back out of the bin
    // by now. The text on the paper is outdated once more, and 'More Theirs.' needs a second
    // version of its own beside 'Mine One.'.
    theirs('Newer.')
    await typed('More ')
    await chapters.saveChapter()
    return [held, textOf(id), [...seconds.values()].map((file: any) => file.doc.blocks[0].runs[0].t).sort()]
  }, ids), [[null, 'Theirs.'], 'Newer.', ['Mine One.', 'More Theirs.']])
})

test('a note written after a passage was cut out does not wait for the passage', async () => {
  const [a] = await volume('Cut', 'One. Moved.')
  assert.deepEqual(await sheet.run(async a => {
    const { still, click, writing, desk, volumes, chapters } = window as any
    await click(a)
    desk.view.stack.focus({ preventScroll: true })
    // Offsets 4 to 11 cover ' Moved.' with the blank before it, which leaves 'One.'.
    writing.setRange([0, 4], [0, 11])
    desk.view.stack.dispatchEvent(new ClipboardEvent('cut', { clipboardData: new DataTransfer(), bubbles: true, cancelable: true }))
    const file = () => { const { doc } = volumes.get('/Winter/Cut').files.get(a); return [doc.blocks[0].runs[0].t, doc.notes.length] }
    // The first save after a cut leaves the file as it was, so the passage is on the disk until it
    // has a new place. The note added next is a change of another kind: saving it writes the
    // shortened text too.
    await chapters.saveTyped()
    const before = file()
    desk.view.openDoc.notes.push({ id: 'n', text: 'Ask the ferryman.', page: 0, x: 0, y: 0 })
    chapters.markDirty()
    await chapters.saveTyped()
    await still()
    return [before, file()]
  }, a), [['One. Moved.', 0], ['One.', 1]])
})

test('of many chapters that are taken back and redone at once, those whose files still lie there stay out of the bin', async () => {
  const ids = await volume('Many', ...Array.from({ length: 30 }, (_, at) => `Text ${at}.`))
  const [binned, texts] = await sheet.run(async ids => {
    const { chapters, key, disk, bin, rooms, rest, still, textOf, tree } = window as any
    chapters.chooseOnly(ids[0])
    for (const id of ids.slice(1)) chapters.chooseAlso(id)
    key(ids[0], 'd', { ctrlKey: true })
    await still()
    disk.wait = () => 20
    // The bin is not emptied between tests, so the difference is what counts.
    const before = bin.length
    rooms.tree.doUndo()
    // 10 ms is half of the disk's wait. The redo therefore starts while the 30 copies are still on
    // their way to the bin, and those not yet moved can stay where they are.
    await rest(10)
    rooms.tree.doRedo()
    await still()
    return [bin.length - before, tree.chapterTree.map(({ id }: any) => textOf(id))]
  }, ids)
  // How many had gone by then depends on timing, so there is a bound and no exact number. The
  // texts are compared sorted, each expected twice, whatever order the chapters stand in.
  assert.ok(binned < 20, String(binned))
  assert.deepEqual(texts.toSorted(), ids.flatMap((_, at) => [`Text ${at}.`, `Text ${at}.`]).toSorted())
})

test('an order that is changed while the window closes is waited for, and nobody is asked about it', async () => {
  await volume('Closing', 'One.')
  assert.deepEqual(await sheet.run(async () => {
    const { disk, told, hear, tree, rooms, rest, still } = window as any
    disk.wait = () => 40
    void rooms.tree.saveTree()
    told.length = 0
    hear('window.onFlush', 'close')
    // A new change every 15 ms against writes of 40 ms means that the order is changed again
    // before the last write has ended. The window may report that it is done once, after the last
    // of the six, and with true.
    for (let at = 0; at < 6; at++) {
      tree.chapterTree[0].title = `Chapter ${at}`
      void rooms.tree.saveTree()
      await rest(15)
    }
    await still()
    return told.filter(([kind]: [string]) => kind === 'window.flushed')
  }), [['window.flushed', true]])
})

test('a passage that is cut out while another one is still coming is known until it has come, too', async () => {
  const [a, b] = await volume('Soon', 'One. Moved.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b) => {
    const { still, click, writing, desk, disk, told, halves } = window as any
    let held: DataTransfer
    // A cut gets a fresh clipboard and a paste uses the one from the last cut, so a passage can be
    // carried from one half to the other. With one offset given, the range is just a cursor.
    const clip = (type: string, from: number, to = from) => {
      if (type === 'cut') held = new DataTransfer()
      desk.view.stack.focus({ preventScroll: true })
      writing.setRange([0, from], [0, to])
      desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData: held, bubbles: true, cancelable: true }))
    }
    // Takes the newest message about a cut and the passage in its fourth place; null means that no
    // passage is held any more.
    const known = () => told.filter(([kind]: [string]) => kind === 'manuscript.cut').at(-1)[3]?.said ?? null
    await click(a)
    clip('cut', 4, 11)
    writing.undoText()
    writing.redoText()
    await still()
    const seen = [known()]
    halves.openHalf(b, 'right')
    await still()
    disk.wait = () => 30
    clip('paste', 0)
    halves.switchHalf()
    // The pasted passage is still 30 ms away when another is cut in the other half. Its arrival
    // must clear its own entry and not the newer one, so 'One.' is still known at the end.
    clip('cut', 0, 4)
    await still()
    return [...seen, known()]
  }, a, b), [' Moved.', 'One.'])
})

test('a passage on its way into another chapter is on the disk all the while, there and back, whatever volume that is in', async () => {
  const [c] = await volume('There', 'Three.')
  const [a, b] = await volume('Here', 'One. Moved.', 'Two.')
  assert.deepEqual(await sheet.run(async (a, b, c) => {
    const { still, rest, click, open, writing, desk, volumes, chapters, disk } = window as any
    const said = ({ doc }: any) => doc.blocks.map((block: any) => block.runs.map((run: any) => run.t).join('')).join('/')
    // Joins the files of both volumes in a fixed order, so one string shows where the passage is
    // and how often.
    const files = () => ['/Winter/Here', '/Winter/There'].flatMap(dir => [...volumes.get(dir).files.values()].map(said)).join('|')
    const gone: string[] = []
    for (const dir of ['/Winter/Here', '/Winter/There']) {
      const map = volumes.get(dir).files
      const { set } = map
      // After each write both volumes are searched for the passage. A moment when it stands in no
      // file at all is noted, and the list has to be empty at the end.
      map.set = (id: string, file: unknown) => {
        set.call(map, id, file)
        if (!files().includes('Moved.')) gone.push(`${id}: ${files()}`)
      }
    }
    let held: DataTransfer
    const clip = (type: string) => {
      if (type === 'cut') held = new DataTransfer()
      desk.view.stack.dispatchEvent(new ClipboardEvent(type, { clipboardData: held, bubbles: true, cancelable: true }))
    }
    const at = (from: number, to = from) => {
      desk.view.stack.focus({ preventScroll: true })
      writing.setRange([0, from], [0, to])
    }
    const seen = []
    await click(a)
    // What was typed a moment before is saved all the same.
    at(4)
    desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: ' More.', bubbles: true, cancelable: true }))
    // ' More.' has pushed the passage on by six characters, from 4 to 10, so the cut runs from 10
    // to 17. Those words are not saved yet, and they must reach the file although the cut itself
    // is held back.
    at(10, 17)
    clip('cut')
    await click(b)
    await still()
    seen.push(files())
    // The author looks at the chapter once more before they go on.
    await click(a)
    seen.push(document.querySelector('.sheet-body')!.textContent)
    await click(b)
    at(4)
    clip('paste')
    // Taken back before it is saved, and once more when it stands nowhere else.
    for (let times = 0; times < 2; times++) {
      writing.undoText()
      await still()
      writing.redoText()
      await still()
    }
    seen.push(files())
    // Undoing the paste here and the cut in the other chapter brings the passage home: 'One. More.
    // Moved.' again, and 'Two.' without it.
    writing.undoText()
    await click(a)
    writing.undoText()
    await still()
    await chapters.saveChapter()
    seen.push(files())
    // The disk refuses a write just now, and takes it when it is tried again.
    disk.refuses = (file: string) => file.endsWith(a)
    at(17)
    desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: ' Yes.', bubbles: true, cancelable: true }))
    void chapters.saveChapter()
    // The disk answers at once here, so 50 ms are enough for the save to have been refused before
    // the passage is cut. The owed ' Yes.' and the cut then have to be written together.
    await rest(50)
    at(10, 17)
    clip('cut')
    disk.refuses = () => false
    await still()
    await open('There')
    await click(c)
    // Offset 6 is the end of 'Three.' in the other volume. The passage now has to be written there
    // before the file in the first volume may lose it.
    at(6)
    clip('paste')
    await still()
    return [...seen, files(), gone, volumes.get('/Winter/Here').seconds.size]
  }, a, b, c), [
    'One. More. Moved.|Two.|Three.', 'One. More.', 'One. More.|Two. Moved.|Three.', 'One. More. Moved.|Two.|Three.', 'One. More. Yes.|Two.|Three. Moved.', [], 0,
  ])
})
