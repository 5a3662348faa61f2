import type { TreeEntry } from '../records'
import { carries, isChapter, isSection, nodeOf, rowsOf, whereIn } from './walks'

interface Standing { node: TreeEntry; section: string | null }
type Entries = Map<string, Standing>

/** Every entry by its id, with the section it stands in, in reading order. */
function entriesIn(tree: readonly TreeEntry[], section: string | null = null, entries: Entries = new Map()): Entries {
  for (const node of tree) {
    entries.set(node.id, { node, section })
    if (isSection(node)) entriesIn(node.items ?? [], node.id, entries)
  }
  return entries
}

const FOUND = ['type', 'id', 'title', 'words', 'chars', 'tight', 'place']

/** Whether the entry is all that can be told from a chapter's file alone: nobody gave it a title, a place or a mark. */
export const foundOnly = (node: TreeEntry): boolean =>
  isChapter(node) && !node.title && !node.place && Object.keys(node).every(key => FOUND.includes(key) || node[key] === undefined)

/** The longest sequence both orders share. Of two that changed places, the one that stood first before is passed over. */
function keptOrder(before: string[], after: string[]): Set<string> {
  if (before.every((id, index) => id === after[index])) return new Set(before)
  const length = Array.from({ length: before.length + 1 }, () => new Uint32Array(after.length + 1))
  for (let i = before.length - 1; i >= 0; i--) {
    for (let j = after.length - 1; j >= 0; j--) {
      length[i][j] = before[i] === after[j] ? length[i + 1][j + 1] + 1 : Math.max(length[i + 1][j], length[i][j + 1])
    }
  }
  const kept = new Set<string>()
  for (let i = 0, j = 0; i < before.length && j < after.length;) {
    if (before[i] === after[j]) {
      kept.add(before[i])
      i++
      j++
    } else if (length[i + 1][j] >= length[i][j + 1]) i++
    else j++
  }
  return kept
}

/** The entries one side moved. Only those all versions hold are compared, so a neighbour gone or new moves nobody. */
function movedIn(was: Entries, now: Entries, common: ReadonlySet<string>): Set<string> {
  const moved = new Set([...common].filter(id => was.get(id)!.section !== now.get(id)!.section))
  const stayed = (entries: Entries) => {
    const lists = new Map<string | null, string[]>()
    for (const [id, { section }] of entries) {
      if (!common.has(id) || moved.has(id)) continue
      const list = lists.get(section)
      if (list) list.push(id)
      else lists.set(section, [id])
    }
    return lists
  }
  const before = stayed(was)
  for (const [section, after] of stayed(now)) {
    const kept = keptOrder(before.get(section)!, after)
    for (const id of after) if (!kept.has(id)) moved.add(id)
  }
  return moved
}

const sameField = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other)

/** One entry without what it holds: each field from the side that changed it since `start`, from mine where both did. */
function blendEntry(start: TreeEntry | undefined, mine: TreeEntry, theirs: TreeEntry | undefined): TreeEntry {
  const other = theirs?.type === mine.type ? theirs : mine
  const blend: Record<string, unknown> = {}
  for (const key of Object.keys({ ...mine, ...other })) {
    const value = sameField(mine[key], start?.[key]) ? other[key] : mine[key]
    if (key !== 'items' && value !== undefined) blend[key] = structuredClone(value)
  }
  if (isSection(mine)) blend.items = []
  return blend as unknown as TreeEntry
}

/** Lays an entry into the tree as it stands in theirs: behind the nearest one above it that stands here too. */
function layEntry(tree: TreeEntry[], theirs: TreeEntry[], entry: TreeEntry) {
  const there = whereIn(theirs, entry.id)!
  const section = there.parent && nodeOf(tree, there.parent.id)
  if (there.parent && !isSection(section)) {
    tree.push(entry)
    return
  }
  const list = isSection(section) ? section.items : tree
  const above = there.list.slice(0, there.index).findLast(node => list.some(({ id }) => id === node.id))
  list.splice(above ? list.findIndex(({ id }) => id === above.id) + 1 : 0, 0, entry)
}

/**
 * Two versions of a tree as one, matched by id against the version both come from. No entry is lost: what the
 * other side removed stays, what was removed here stays away, and where both changed one thing, mine holds.
 * Answers a fresh tree; each of the three must hold every id at most once.
 */
export function mergeTrees(base: TreeEntry[], mine: TreeEntry[], theirs: TreeEntry[]): TreeEntry[] {
  const start = entriesIn(base)
  // An entry that came back bare is no news: the other side had only found the chapter's file.
  const told = theirs.filter(node => {
    const before = start.get(node.id)
    return !(before && foundOnly(node) && (before.section !== null || !foundOnly(before.node)))
  })
  const here = entriesIn(mine)
  const there = entriesIn(told)
  const common = new Set([...there.keys()].filter(id => start.has(id) && here.has(id)))
  const movedHere = movedIn(start, here, common)
  const movedThere = movedIn(start, there, common)

  const blended = (nodes: TreeEntry[]): TreeEntry[] => nodes.map(node => {
    const entry = blendEntry(start.get(node.id)?.node, node, there.get(node.id)?.node)
    if (isSection(node) && isSection(entry)) entry.items = blended(node.items ?? [])
    return entry
  })
  const tree = blended(mine)

  for (const node of rowsOf(told)) {
    if (!start.has(node.id) && !here.has(node.id)) {
      layEntry(tree, told, blendEntry(undefined, node, undefined))
    } else if (movedThere.has(node.id) && !movedHere.has(node.id)) {
      const { list, index } = whereIn(tree, node.id)!
      const { section } = there.get(node.id)!
      if (section !== null && carries(list[index], section)) continue
      const [entry] = list.splice(index, 1)
      layEntry(tree, told, entry)
    }
  }
  return tree
}
