import { failed, type Or, type TreeEntry, type TreeRead, type TreeWritten } from '../../../common/records'
import { isSection, mergeTrees, rowsOf } from '../../../common/tree'
import { api, notice, run } from '../../page'
import { state } from '../../working'
import { halvesNow } from '../halves'
import { tree } from '../order'
import { rooms } from '../rooms'
import { paintTree } from './rows'
import { stepsTake } from './steps'

// The one road by which a volume's order reaches the disk, and by which what another device changed in it comes back.

/** What an order is compared with: the tree this window last read or wrote of the file, and the file's time then. */
interface Base { tree: TreeEntry[]; mtime: number }
const treeBases = new Map<string, Base>()

/** One write at a time: a second one would take the first for another device's. Never stands rejected. */
let treeWriting: Promise<unknown> = Promise.resolve()
export const treeWritten = async (): Promise<void> => void await treeWriting

export function tookRead(dir: string, { tree: read, mtime }: TreeRead): void {
  const base = treeBases.get(dir)
  if (base && base.mtime !== mtime) stepsTake(dir, base.tree, read)
  treeBases.set(dir, { tree: structuredClone(read), mtime })
}

/** Queues a write of the open volume's order; null where there is none, or while it is still being read. */
export function writeTree(): Promise<Or<TreeWritten> | null> {
  const dir = state.book?.dir
  if (!dir || tree.loading) return Promise.resolve(null)
  const { chapterTree: live, openId } = tree
  const halves = halvesNow()
  const written = treeWriting.then(() => sendTree(dir, live, openId, halves))
  treeWriting = written.catch(() => {})
  return written
}

async function sendTree(dir: string, live: readonly TreeEntry[], open: string | null, halves: string[]): Promise<Or<TreeWritten>> {
  // Copied only now, so that it carries every change up to this moment.
  const sent = structuredClone(live) as TreeEntry[]
  const answer = await api.manuscript.write(dir, sent, open, halves, treeBases.get(dir)!)
  if (failed(answer)) return answer
  treeBases.set(dir, { tree: answer.tree, mtime: answer.mtime })
  if (!answer.merged) return answer
  stepsTake(dir, sent, answer.tree)
  if (state.book?.dir === dir && !tree.loading) tookTree(sent, answer.tree)
  return answer
}

/** Lays what another device changed into the tree on the desk, where the author has gone on meanwhile. */
function tookTree(sent: TreeEntry[], theirs: TreeEntry[]): void {
  const held = new Map(rowsOf(tree.chapterTree).map(node => [node.id, node]))
  // An entry stays the same record: a name being typed finds it again.
  const into = (nodes: readonly TreeEntry[]): TreeEntry[] => nodes.map(node => {
    const entry = held.get(node.id) ?? node
    for (const key of Object.keys(entry)) if (!(key in node)) delete entry[key]
    Object.assign(entry, node)
    if (isSection(entry)) entry.items = into(entry.items)
    return entry
  })
  tree.chapterTree.splice(0, Infinity, ...into(mergeTrees(sent, tree.chapterTree, theirs)))
  paintTree()
  void run('Counting second versions', rooms.halves.fetchSeconds())
}

/** Writes the order after a change of it. One that is lost is a window, not a strip. */
export async function saveTree(): Promise<void> {
  const answer = await run('Writing the order', writeTree())
  if (failed(answer)) await notice('notice.tree.write.title', 'notice.tree.write.body', { message: answer.error.message ?? '' }, true, state.book?.kind)
}
