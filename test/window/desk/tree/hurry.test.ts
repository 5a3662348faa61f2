import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Sheet } from '../../../kit/sheet'
import { openWindow } from '../page'

let sheet: Sheet
before(async () => { sheet = await openWindow('tree/hurry') })
after(() => sheet.close())

/**
 * An author who types, moves, splits, deletes, takes back and redoes in any order, over a disk that is slow and often
 * refuses. Answers every word that is neither in a chapter of the tree nor in the text held of one that went, every word
 * that stands twice, and every file that no entry names.
 */
async function wander(seed: number, steps: number): Promise<{ typed: number; lost: string[]; twice: string[]; stray: string[]; done: string[]; journal: string[] }> {
  const { lay, chapterOf, volumes, disk, journal, desk, chapters, working, rooms, open, tree, treeRoom, heldText, author, told, hear } = window as any
  let state = seed
  const chance = (below: number) => {
    state = Math.imul(state ^ state >>> 15, 1 | state) + 0x6D2B79F5 | 0
    return ((state ^ state >>> 14) >>> 0) % below
  }
  const pick = <T>(list: readonly T[]): T => list[chance(list.length)]
  const rest = (ms: number) => new Promise(done => setTimeout(done, ms * 20))
  const title = `T${seed}`
  lay(title, [chapterOf('One.'), chapterOf('Two.', 'More.'), chapterOf('Three.'), chapterOf('')])
  await working.rooms.shelf.reloadBooks()
  await open(title)
  disk.wait = () => chance(8)
  // What the bin refuses lies on in its folder, and the author is told so.
  disk.refuses = (file: string) => !file.endsWith('/bin') && chance(4) === 0
  author.says = true
  const volume = volumes.get(`/Winter/${title}`)

  const words: string[] = []
  const done: string[] = []
  const chapterIds = (nodes = tree.chapterTree): string[] => nodes.flatMap((node: any) => node.items ? chapterIds(node.items) : node.id)
  const key = (name: string, more = {}) => document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true, ...more }))
  const onRow = () => {
    const id = pick([...document.querySelectorAll<HTMLElement>('.tnode')].map(row => row.dataset.id!))
    chapters.chooseOnly(id)
    rooms.tree.markChosen()
    rooms.tree.focusRow(id)
  }
  const acts: Record<string, () => unknown> = {
    type() {
      const { view } = desk
      if (!view.openDoc || !view.stack.isContentEditable) return
      view.stack.focus({ preventScroll: true })
      if (!rooms.writing.setCursor([chance(view.openDoc.blocks.length), 0])) return
      const word = `w${words.length}x`
      const into = desk.view.shownDocId
      view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: `${word} `, bubbles: true, cancelable: true }))
      if (!JSON.stringify(desk.view.openDoc.blocks).includes(word)) return
      journal.push(`${into} typed ${word}`)
      words.push(word)
    },
    click: onRow,
    remove() { onRow(); key('Delete') },
    up() { onRow(); key('ArrowUp', { altKey: true }) },
    down() { onRow(); key('ArrowDown', { altKey: true }) },
    undo: () => rooms.tree.doUndo(),
    redo: () => rooms.tree.doRedo(),
    split() {
      const { openDoc } = desk.view
      if (!openDoc) return
      const block = chance(openDoc.blocks.length)
      const text = openDoc.blocks[block].runs.map((run: any) => run.t).join('')
      // Never through a word that is looked for.
      void treeRoom.splitHere([block, pick([0, text.indexOf(' ') + 1, text.lastIndexOf(' ') + 1])])
    },
    make: () => void treeRoom.newEntry(pick(['chapter', 'section'])),
    wait: () => rest(chance(60)),
  }
  const often = ['type', 'type', 'type', 'type', 'undo', 'undo', 'redo', 'wait', 'wait', 'wait']
  for (let step = 0; step < steps; step++) {
    const act = pick([...often, ...Object.keys(acts)])
    done.push(act)
    journal.push(`- ${act}`)
    await acts[act]()
    // The field of a new entry takes the focus, and gives it back with the next press.
    const field = document.querySelector('.tname-input')
    if (field && chance(2)) field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    if (chance(2)) await rest(chance(4))
  }
  disk.refuses = () => false
  await rest(40)
  told.length = 0
  hear('window.onFlush', 'close')
  for (let tries = 0; tries < 400 && !told.some(([kind, go]: [string, boolean]) => kind === 'window.flushed' && go); tries++) await rest(5)
  await rest(10)

  const named = chapterIds()
  const textOf = (doc: any) => JSON.stringify(doc?.blocks ?? '')
  const inFiles = (word: string) => named.filter(id => textOf(volume.files.get(id)?.doc).includes(word)).length
  const held = [...new Set([...journal.map((line: string) => line.split(' ')[0]), ...volume.files.keys()])].filter(id => !named.includes(id)).map(id => textOf(heldText(id))).join()
  const lost = words.filter(word => !inFiles(word) && !held.includes(word))
  return {
    typed: words.length, done, twice: words.filter(word => inFiles(word) > 1),
    lost, stray: [...volume.files.keys()].filter(id => !named.includes(id)),
    journal: journal.slice(journal.findIndex((line: string) => line.startsWith(`${title}-`))),
  }
}

test('no order of deeds, undoes and refused writes loses a word, doubles it or leaves a file without an entry', { timeout: 110_000 }, async () => {
  let typed = 0
  for (let seed = Number(process.env.FROM ?? 1); seed <= Number(process.env.SEEDS ?? 10); seed++) {
    const { done, journal, ...seen } = await sheet.run(wander, seed, 60)
    typed += seen.typed
    assert.deepEqual({ ...seen, typed: 0 }, { typed: 0, lost: [], twice: [], stray: [] }, `seed ${seed}: ${done.join(' ')}\n${journal.join('\n')}\n${sheet.lines.filter(line => !line.includes('unwritten')).slice(-5).join('\n')}`)
  }
  assert.ok(typed > 60, `only ${typed} words were typed`)
})
