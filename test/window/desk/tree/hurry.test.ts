/*
 * Lets an author act at random on a volume over a slow disk that refuses writes, and checks that
 * nothing written is lost. The function wander runs inside the page: it draws acts from a seed,
 * then lets the disk accept everything, takes all steps back and redoes them. At each of these
 * three stops it counts the words and compares the order with the files. Each word is unique, so
 * it can be followed through splits, moves and copies. The tests at the end run it for four
 * manners and a range of seeds, and want no faults.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Sheet } from '../../../kit/sheet'
import { openWindow } from '../page'

let sheet: Sheet
before(async () => { sheet = await openWindow('tree/hurry') })
after(() => sheet.close())

/** What the author does beside writing, moving, splitting, making, taking back and redoing. */
type Manner = 'deletes' | 'copies' | 'shares the volume with another device' | 'changes between volumes'

/**
 * An author who works in any order over a disk that is slow and often refuses, who then takes every step back and redoes
 * it. Answers by name what went wrong.
 */
async function wander(seed: number, steps: number, manner: Manner): Promise<{ typed: number; faults: Record<string, string[]>; journal: string[] }> {
  // The function is carried over into the page, where nothing from this module can be reached.
  // What it needs comes from its arguments or from window.
  const { lay, chapterOf, volumes, disk, journal, desk, chapters, halves, working, rooms, open, tree, treeRoom, heldText, author, told, hear, elsewhere, still } = window as any
  const { chance, pick } = (window as any).chanceFrom(seed) as { chance(below: number): number; pick<T>(list: readonly T[]): T }
  const rest = (ms: number) => new Promise(done => setTimeout(done, ms * 20))
  const [copies, shares, leaves] = ['copies', 'shares the volume with another device', 'changes between volumes'].map(one => one === manner)
  const words: string[] = []
  // On an empty list push returns 1, so the first word is w0x, the next w1x. The closing x keeps
  // w1x from being found inside w10x when words are counted.
  const word = () => `w${words.push(`w${words.length}x`) - 1}x`
  const [title, other] = [`${manner.slice(0, 2)}${seed}`, `${manner.slice(0, 2)}${seed}b`]
  const dir = `/Winter/${title}`
  lay(title, [chapterOf(`${word()} One.`), chapterOf(`${word()} Two.`, `${word()} More.`), chapterOf(`${word()} Three.`), chapterOf(word())])
  // These first five words are there before any step, so after every undo they must stand in the
  // volume again.
  const original = [...words]
  if (leaves) lay(other, [chapterOf('One.'), chapterOf('Two.')])
  const from = journal.length
  await working.rooms.shelf.reloadBooks()
  await open(title)
  hear('clip.onChanged', true)
  disk.wait = () => chance(8)
  // What the bin refuses lies on in its folder, and the author is told so.
  disk.refuses = (file: string) => (copies || !file.endsWith('/bin')) && chance(4) === 0
  author.says = true
  const volume = volumes.get(dir)

  const theirs: string[] = []
  const chapterIds = (nodes = tree.chapterTree): string[] => nodes.flatMap((node: any) => node.items ? chapterIds(node.items) : node.id)
  // Returns an act that looks up the rows only when it runs, as the tree changes in between. It
  // chooses one row, in three of four draws another one too, and sends the key, if there is one,
  // to the focused row.
  const press = (key: string, more = {}) => () => {
    const rows = [...document.querySelectorAll<HTMLElement>('.tnode')].map(row => row.dataset.id!)
    if (!rows.length) return
    const id = pick(rows)
    chapters.chooseOnly(id)
    if (!chance(4)) chapters.chooseAlso(pick(rows))
    rooms.tree.markChosen()
    rooms.tree.focusRow(id)
    if (key) document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }))
  }
  const [alt, ctrl] = [{ altKey: true }, { ctrlKey: true }]
  const acts: Record<string, () => unknown> = {
    type() {
      const { view } = desk
      if (!view.openDoc || !view.stack.isContentEditable || working.state.view !== 'manuscript') return
      view.stack.focus({ preventScroll: true })
      if (!rooms.writing.setCursor([chance(view.openDoc.blocks.length), 0])) return
      // The same text that word() will hand out next. It is entered in the list only after the
      // document is seen to contain it, so that typing the page did not take is not reported as
      // lost later.
      const typed = `w${words.length}x`
      const into = view.shownDocId
      view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: `${typed} `, bubbles: true, cancelable: true }))
      if (!JSON.stringify(desk.view.openDoc.blocks).includes(typed)) return
      // The line begins with the document's id. That is how look finds documents that have since
      // left the order.
      journal.push(`${into} typed ${word()}`)
    },
    click: press(''), up: press('ArrowUp', alt), down: press('ArrowDown', alt), in: press('ArrowRight', alt), out: press('ArrowLeft', alt),
    undo: () => rooms.tree.doUndo(),
    redo: () => rooms.tree.doRedo(),
    split: () => (window as any).splitSomewhere({ chance, pick }),
    make: () => void treeRoom.newEntry(pick(['chapter', 'section'])),
    half: () => halves.openHalf(pick(chapterIds()), pick(['left', 'right'])),
    close: () => halves.closeHalf(pick(desk.halves)),
    wait: () => rest(chance(60)),
    ...!shares && { remove: press('Delete') },
    ...copies && { copy: press('c', ctrl), cut: press('x', ctrl), paste: press('v', ctrl), double: press('d', ctrl) },
    ...shares && {
      theirs() {
        const id = `${title}-theirs-${theirs.length}`
        theirs.push(id)
        // The file is laid first and the chapter then put into the other device's order, at a
        // random place in a section or at the top. In half the draws a top entry also goes to the
        // end.
        volume.files.set(id, { doc: chapterOf('Theirs.'), mtime: 5 })
        elsewhere(dir, (tree: any[]) => {
          const into = pick([tree, ...tree.filter(node => node.items).map(node => node.items)])
          into.splice(chance(into.length + 1), 0, { type: 'chapter', id, title: 'Theirs' })
          if (chance(2)) tree.push(...tree.splice(chance(tree.length), 1))
        })
      },
    },
    ...leaves && {
      // Opening is not waited for, so the next acts fall into the change of volumes.
      async leave() { working.goto('books'); await rest(chance(10)); void open(pick([title, other])) },
      open() { void open(pick([title, other])) },
    },
  }
  // Added to the plain list of acts to make these more frequent: type has five places in all,
  // undo, redo and wait too, and split three.
  const often = ['type', 'type', 'type', 'type', 'split', 'split', 'undo', 'undo', 'undo', 'undo', 'redo', 'redo', 'redo', 'redo', 'wait', 'wait', 'wait', 'wait']
  const end = async () => {
    await still()
    // Emptied before the request to flush, so that an earlier answer cannot end the waiting. The
    // loop then goes on until the page says that it has flushed and may go, or asks for the
    // window's control.
    told.length = 0
    hear('window.onFlush', 'close')
    while (!told.some(([kind, go]: [string, unknown]) => kind === 'window.flushed' ? go : kind === 'window.control')) await rest(5)
    await still()
  }
  for (let step = 0; step < steps; step++) {
    const act = pick([...often, ...Object.keys(acts)])
    journal.push(`- ${act}`)
    await acts[act]()
    // The field of a new entry takes the focus, and gives it back with the next press.
    const field = document.querySelector('.tname-input')
    if (field && chance(2)) field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    if (chance(2)) await rest(chance(4))
  }
  // From here on the disk takes everything, so what was held back can be written before the first
  // look.
  disk.refuses = () => false
  if (leaves) await open(title)
  await end()
  if (shares) await rooms.tree.saveTree()

  const textOf = (doc: any) => JSON.stringify(doc?.blocks ?? '')
  /** How often a word stands in the chapters of the order. */
  const inTree = (word: string) => chapterIds().map(id => textOf(volume.files.get(id)?.doc)).join().split(word).length - 1
  const faults: Record<string, string[]> = {}
  const look = (when: string) => {
    const named = chapterIds()
    const everyFile = [...volumes.values()].flatMap((one: any) => [...one.files])
    // Gathers the ids of all documents known from this run's journal or from any volume's files,
    // to search those outside the order before a word is called lost.
    const ids = new Set<string>([...journal.slice(from).map((line: string) => line.split(' ')[0]), ...everyFile.map(([id]) => id)])
    // What the bin refused, and what was made for a volume left meanwhile, comes back when the volume is read again.
    const elsewhere = [...ids].filter(id => !named.includes(id)).map(id => textOf(heldText(id))).join() + (copies || leaves ? everyFile.map(([, { doc }]) => textOf(doc)).join() : '')
    Object.assign(faults, {
      [`lost ${when}`]: words.filter(word => !inTree(word) && !elsewhere.includes(word)),
      // Every copy is a step too, and gone when all are taken back.
      [`twice ${when}`]: copies && when !== 'after every undo' ? [] : words.filter(word => inTree(word) > 1),
      [`without an entry ${when}`]: copies || leaves ? [] : [...volume.files.keys()].filter(id => !named.includes(id)),
      [`without a file ${when}`]: named.filter(id => !volume.files.has(id)),
      [`taken from the other device ${when}`]: theirs.filter(id => !named.includes(id)),
    })
  }
  look('at the end')
  const stood = words.map(word => `${word} ${inTree(word)}`)
  let back = 0
  // Counts the steps taken back, so that exactly as many are redone below.
  for (; rooms.tree.undone().length; back++) {
    rooms.tree.doUndo()
    if (chance(2)) await rest(chance(20))
  }
  await end()
  look('after every undo')
  // A half whose volume was left before the disk took it in lies there, and comes back when the volume is read again.
  const besides = leaves ? [...volume.files.values()].map(({ doc }: any) => textOf(doc)).join() : ''
  faults['not back after every undo'] = original.filter(word => inTree(word) !== 1 && !besides.includes(word))
  for (; back; back--) {
    rooms.tree.doRedo()
    if (chance(2)) await rest(chance(20))
  }
  await end()
  look('after every redo')
  // Compares how often each word stands now with the count before the undos. A word that is gone,
  // doubled or newly back shows up here.
  faults['elsewhere after every redo'] = words.map(word => `${word} ${inTree(word)}`).filter(word => !stood.includes(word))
  return { typed: words.length - original.length, faults: Object.fromEntries(Object.entries(faults).filter(([, list]) => list.length)), journal: journal.slice(from) }
}

/**
 * The range of seeds can be set from the environment, to repeat one failed seed or to try many;
 * without it seeds 1 to 3 are run.
 */
const [FROM, TO] = [Number(process.env.FROM ?? 1), Number(process.env.SEEDS ?? 3)]
for (const manner of ['deletes', 'copies', 'shares the volume with another device', 'changes between volumes'] as const) {
  test(`an author who ${manner} loses no word and no chapter, in whatever order, with writes refused`, { timeout: 280_000 }, async () => {
    let typed = 0
    for (let seed = FROM; seed <= TO; seed++) {
      const seen = await sheet.run(wander, seed, 60, manner)
      typed += seen.typed
      // The message carries the seed and the whole journal of acts, which is what is needed to
      // follow a failure.
      assert.deepEqual(seen.faults, {}, `seed ${seed}\n${seen.journal.join('\n')}\n${sheet.lines.filter(line => !line.includes('unwritten')).slice(-5).join('\n')}`)
    }
    // Guards against a run that passes because hardly anything was typed: with seeds 1 to 3 there
    // must be more than 4 words.
    assert.ok(typed > 2 * (TO - FROM), `only ${typed} words were typed`)
  })
}
