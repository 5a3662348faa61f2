import { answers } from '../../page/standin'
import { disk, journal, volumes } from '../fixture'
import '../window'
import type { Doc } from '../../../../src/common/editor'
import type { Or, TreeEntry, TreeWritten } from '../../../../src/common/records'
import { chapterIds, mergeTrees, rowsOf } from '../../../../src/common/tree'
import * as treeRoom from '../../../../src/window/desk/tree'
import { heldText } from '../../../../src/window/desk/tree/files'

// What the tree asks of the disk beside the chapters' writes: the bin, second versions, the shelf, and an order that
// another device may have changed meanwhile.

const copy = <T>(value: T): T => structuredClone(value)
const refused = { error: { code: 'trash', message: 'held' } }
const rest = async () => { await new Promise(done => setTimeout(done, disk.wait())) }
let made = 0

/** What lies in the bin, newest last, and what a question is answered. */
const bin: { id: string; doc: Doc }[] = []
const asked: { title: string; body: string; values: Record<string, string> }[] = []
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
  journal.push(`${id} to the bin`)
  if (disk.refuses(`${dir}/${id}/bin`)) return refused
  const file = files.get(id)
  if (file) bin.push({ id, doc: file.doc })
  return { trashed: files.delete(id) }
}
answers['manuscript.trashSeconds'] = () => ({ docs: [] })
answers['manuscript.putSeconds'] = () => ({ put: true })

const write = answers['manuscript.write'] as (...args: unknown[]) => Promise<Or<TreeWritten>>
answers['manuscript.write'] = async (dir: string, sent: TreeEntry[], open: string | null, halves: unknown, since: { tree: TreeEntry[]; mtime: number }) => {
  const volume = volumes.get(dir)!
  if (since.mtime === volume.mtime) return write(dir, sent, open, halves)
  const answer = await write(dir, mergeTrees(since.tree, sent, volume.tree), open, halves)
  return 'error' in answer ? answer : { ...answer, merged: true }
}

let shelf: { nodes: TreeEntry[]; docs: Map<string, Doc> } | null = null
const take = (dir: string, nodes: TreeEntry[]) => ({ nodes: copy(nodes), docs: new Map(chapterIds(nodes).map(id => [id, copy(volumes.get(dir)!.files.get(id)!.doc)])) })
const lay = (dir: string, { nodes, docs }: NonNullable<typeof shelf>) => {
  const fresh = copy(nodes)
  for (const node of rowsOf(fresh)) {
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
answers['clip.paste'] = async (dir: string) => { await rest(); return lay(dir, shelf!) }
answers['clip.duplicate'] = async (dir: string, nodes: TreeEntry[]) => { await rest(); return lay(dir, take(dir, nodes)) }

/** Another device changes the order. */
const elsewhere = (dir: string, change: (tree: TreeEntry[]) => void) => {
  const volume = volumes.get(dir)!
  const theirs = copy(volume.tree)
  change(theirs)
  Object.assign(volume, { tree: theirs, mtime: volume.mtime + 0.5 })
}

Object.assign(window, { treeRoom, heldText, bin, asked, author, elsewhere })
