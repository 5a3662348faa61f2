import { failed, type Or, type TreeEntry, type TreeRead, type TreeWritten } from '../../../common/records'
import { chapterIds, isSection, mergeTrees, rowsOf } from '../../../common/tree'
import { turns } from '../../../common/turns'
import { api, notice, run } from '../../page'
import { state } from '../../working'
import { halvesNow } from '../halves'
import { orders, tree } from '../order'
import { rooms } from '../rooms'
import { filesStand } from './files'
import { paintTree } from './rows'
import { KEPT_FIELDS, rekeyed, stepsMoved, stepsTake } from './steps'

// The one road by which a volume's order reaches the disk, and by which what another device changed in it comes back.

/** What an order is compared with: the tree this window last read or wrote of the file, and the file's time then. */
interface Base { tree: TreeEntry[]; mtime: number }
const treeBases = new Map<string, Base>()

/** An order as it stands on a desk. It goes on changing until its turn comes. */
interface Order { dir: string; title: string; live: TreeEntry[]; open: string | null; halves: string[] }
/** What did not reach the disk, by volume. It is tried again before the volume is read and before the program ends. */
const unsent = new Map<string, Order>()
/** What the author agreed to lose of it rather than keep the window open. */
const agreed = new Map<string, string>()

/** A changed order that stands in no file, and is not to be lost with the author's consent. Where one stopped reading is no change. */
export const lostOrder = (): { title: string } | null => [...unsent.values()].find(({ dir, live }) =>
  shapeOf(live) !== shapeOf(treeBases.get(dir)?.tree ?? []) && shapeOf(live) !== agreed.get(dir)) ?? null

export function letOrdersGo(): void {
  for (const { dir, live } of unsent.values()) agreed.set(dir, shapeOf(live))
}

const shapeOf = (nodes: readonly TreeEntry[]): string =>
  JSON.stringify(nodes, (key, value) => (KEPT_FIELDS as readonly string[]).includes(key) ? undefined : value)

/** A project was found again in another folder: its orders, and the steps that lead back in them, go on there. */
export async function ordersMoved(there: (dir: string) => string): Promise<void> {
  stepsMoved(there)
  for (const [dir, order] of rekeyed(orders, there)) orders.set(dir, order)
  await inTurn(async () => {
    for (const [dir, base] of rekeyed(treeBases, there)) treeBases.set(dir, base)
    for (const [dir, order] of rekeyed(unsent, there)) unsent.set(dir, { ...order, dir })
  })
  await treeWritten()
}

/** The volume whose counts wait for their turn to be written. */
let countsOf: string | null = null
/** One order is written at a time: a second one would take the first for another device's. */
const inTurn = turns()

/** No turn comes any more: the queue begins anew. What was on its way is still to be sent. */
export function beginOrders(): void {
  countsOf = null
  inTurn.anew()
}

/** Settles when every order was written or refused, those too that have come meanwhile. */
export async function treeWritten(): Promise<void> {
  for (const [dir, order] of unsent) inTurn(async () => { if (unsent.get(dir) === order) await sendTree(order) }).catch(() => {})
  for (let waited; waited !== inTurn.over();) await (waited = inTurn.over())
}

/** Takes an order that was just read as what the next write is compared with. What of it never reached the disk is laid into it. */
export function tookRead(dir: string, read: TreeRead): void {
  const base = treeBases.get(dir)
  const order = unsent.get(dir)
  const stored = structuredClone(read.tree)
  // A file that no order names hangs on the foot of it, also where the order is the one that was written last.
  if (base && (base.mtime !== read.mtime || chapterIds(stored).length > chapterIds(base.tree).length)) stepsTake(dir, base.tree, stored)
  if (base && order) {
    read.tree = mergeTrees(base.tree, order.live, stored)
    unsent.set(dir, { ...order, live: read.tree })
  }
  treeBases.set(dir, { tree: stored, mtime: read.mtime })
  orders.set(dir, read.tree)
  filesStand(dir, read.tree)
}

/** Queues a write of the open volume's order; null where there is none, or while it is still being read. */
export function queueOrder(): Promise<Or<TreeWritten> | null> {
  const dir = state.book?.dir
  if (!dir || tree.loading) return Promise.resolve(null)
  const order = { dir, title: state.book!.title, live: tree.chapterTree, open: tree.openId, halves: halvesNow() }
  orders.set(dir, order.live)
  return inTurn(() => {
    if (countsOf === dir) countsOf = null
    return sendTree(order)
  })
}

async function sendTree(order: Order): Promise<Or<TreeWritten>> {
  const { dir, live, open, halves } = order
  // Copied only now, so that it carries every change up to this moment.
  const sent = structuredClone(live)
  // Until the answer says otherwise, and where none comes.
  unsent.set(dir, order)
  const answer = await api.manuscript.write(dir, sent, open, halves, treeBases.get(dir)!)
  if (failed(answer)) return answer
  unsent.delete(dir)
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
  filesStand(state.book!.dir, tree.chapterTree)
  paintTree()
  void run('Counting second versions', rooms.halves.fetchSeconds())
}

/** Writes the order after a change of it. One that is lost is a window, not a strip. */
export async function saveTree(): Promise<void> {
  const answer = await run('Writing the order', queueOrder())
  if (failed(answer)) await notice('notice.tree.write.title', 'notice.tree.write.body', { message: answer.error.message ?? '' }, true, state.book?.kind)
}

/**
 * Writes what the program itself has counted. Where that fails no window comes over an author who is writing: the order stays
 * unsent, goes with the next change, and is asked about at the end.
 */
export function saveCounts(): void {
  const dir = state.book?.dir
  // A write that waits for its turn takes all that is counted until then.
  if (!dir || tree.loading || countsOf === dir) return
  countsOf = dir
  void run('Writing the order', queueOrder())
}
