/*
 * Answers what the tree asks about the bin, second versions and the shelf from the in-memory
 * `volumes`. Binned documents move into `bin`, pasted ones are laid down under new ids, and
 * questions land in `asked` and are answered from `author`. The answers are then wrapped so that
 * `waiting` counts promises still open, which `still` consults before a test goes on. The wrapping
 * has to follow the last assignment to `answers`, since an answer set later would not be counted.
 */
import { answers } from '../../page/standin'
import { disk, journal, volumes } from '../fixture'
import '../window'
import { empty, type Doc } from '../../../../src/common/editor'
import type { TreeEntry } from '../../../../src/common/records'
import { chapterIds, rowsOf } from '../../../../src/common/tree'
import { binnedText, showing, written } from '../../../../src/window/desk/chapters'
import { rooms } from '../../../../src/window/desk/rooms'
import * as treeRoom from '../../../../src/window/desk/tree'
import * as writing from '../../../../src/window/desk/writing'

// What the tree asks of the disk beside the chapters' writes: the bin, second versions, the shelf, and an order that
// another device may have changed meanwhile.

const copy = <T>(value: T): T => structuredClone(value)
const refused = { error: { code: 'trash', message: 'held' } }
const rest = async () => { await new Promise(done => setTimeout(done, disk.wait())) }
let made = 0

/** What lies in the bin, newest last, and what a question is answered. */
const bin: { id: string; doc: Doc }[] = []
const asked: { title: string; body: string; values: Record<string, string> }[] = []
/**
 * `meanwhile` runs once the question is recorded and before the delay, so a test can change
 * something while the dialog is open.
 */
const author = { says: true as unknown, meanwhile: () => {} }
answers['dialog.open'] = async (spec: (typeof asked)[0]) => {
  asked.push(spec)
  author.meanwhile()
  await rest()
  return author.says
}

answers['manuscript.trash'] = async (dir: string, id: string) => {
  await rest()
  const { files } = volumes.get(dir)!
  // Journalled before the refusal is decided, so a refused attempt shows up as well.
  journal.push(`${id} to the bin`)
  if (disk.refuses(`${dir}/${id}/bin`)) return refused
  const file = files.get(id)
  if (file) bin.push({ id, doc: file.doc })
  return { trashed: files.delete(id) }
}
answers['manuscript.trashSeconds'] = (dir: string, id: string) => {
  const { seconds } = volumes.get(dir)!
  const own = [...seconds].filter(([name]) => name.startsWith(`${id}~`)).reverse()
  for (const [name] of own) seconds.delete(name)
  return { docs: own.map(([, { doc }]) => doc), names: own.map(([name]) => name) }
}
answers['manuscript.putSeconds'] = (dir: string, id: string, docs: Doc[]) => ({
  put: docs.map(doc => {
    // The counter moves on after both uses: with `made` at 3 this gives `~put3` and the time 1003.
    const [name, mtime] = [`${id}~put${made}`, 1000 + made++]
    volumes.get(dir)!.seconds.set(name, { doc: copy(doc), mtime })
    return { name, mtime }
  }),
})

let shelf: { nodes: TreeEntry[]; docs: Map<string, Doc> } | null = null
/**
 * Copies, so that later writing in the volume does not reach the shelf. A chapter without a file
 * is taken as an empty document.
 */
const take = (dir: string, nodes: TreeEntry[]) => ({ nodes: copy(nodes), docs: new Map(chapterIds(nodes).map(id => [id, copy(volumes.get(dir)!.files.get(id)?.doc ?? empty())])) })
const lay = (dir: string, { nodes, docs }: NonNullable<typeof shelf>) => {
  const fresh = copy(nodes)
  for (const node of rowsOf(fresh)) {
    // Looked up under the old id, which the next line overwrites.
    const doc = docs.get(node.id)
    node.id = `laid-${made++}`
    if (doc) volumes.get(dir)!.files.set(node.id, { doc: copy(doc), mtime: 1000 + made })
  }
  return { made: fresh }
}
answers['clip.has'] = () => false
answers['clip.copy'] = (dir: string, nodes: TreeEntry[]) => {
  shelf = take(dir, nodes)
  return { copied: true }
}
answers['clip.paste'] = async (dir: string) => { await rest(); return shelf ? lay(dir, shelf) : { made: [] } }
answers['clip.duplicate'] = async (dir: string, nodes: TreeEntry[]) => { await rest(); return lay(dir, take(dir, nodes)) }

/** Another device changes the order. */
const elsewhere = (dir: string, change: (tree: TreeEntry[]) => void) => {
  const volume = volumes.get(dir)!
  const theirs = copy(volume.tree)
  change(theirs)
  // The time moves along with the order, so the one read before no longer matches.
  Object.assign(volume, { tree: theirs, mtime: volume.mtime + 0.5 })
}

/** Settles when the disk has answered everything and nothing waits for its turn, however slow the machine is. */
let waiting = 0
for (const [kind, fn] of Object.entries(answers)) {
  answers[kind] = (...args) => {
    const answer = fn(...args)
    if (answer instanceof Promise) {
      waiting++
      void answer.finally(() => { waiting-- })
    }
    return answer
  }
}
async function still(): Promise<void> {
  for (let turns = 0; turns < 10; turns++) {
    await Promise.all([written(), rooms.tree.treeWritten(), showing])
    await new Promise(done => setTimeout(done))
    // One open answer starts the count again, so the quiet turns have to come in a row.
    if (waiting) turns = 0
  }
}

/** The text of a chapter that lies in the bin. */
const heldText = (id: string) => [...volumes.keys()].map(dir => binnedText(dir, id)).find(Boolean) ?? null

Object.assign(window, { still, treeRoom, writing, heldText, bin, asked, author, elsewhere })
