import type { TreeEntry } from '../records'
import { carries, isChapter, isSection } from './walks'

/** An entry, the section it stands in, and the list, that section's or the tree's own. */
interface Standing { node: TreeEntry; section: string | null; list: TreeEntry[] }
type Entries = Map<string, Standing>

/** Every entry by its id, in reading order. */
function entriesIn(list: TreeEntry[], section: string | null = null, entries: Entries = new Map()): Entries {
  for (const node of list) {
    entries.set(node.id, { node, section, list })
    if (isSection(node)) entriesIn(node.items ?? [], node.id, entries)
  }
  return entries
}

const FOUND = ['type', 'id', 'title', 'words', 'chars', 'tight', 'place']

/** Whether the entry is all that can be told from a chapter's file alone: nobody gave it a title, a place or a mark. */
export const foundOnly = (node: TreeEntry): boolean =>
  isChapter(node) && !node.title && !node.place && Object.keys(node).every(key => FOUND.includes(key) || node[key] === undefined)

/** The longest sequence that both orders of the same entries share. Of two that changed places, the one that stood first before is passed over. */
function keptOrder(before: string[], after: string[]): Set<string> {
  const places = new Map(after.map((id, index) => [id, index]))
  const placeOf = (id: string) => places.get(id)!
  /** The entries by how long the longest sequence is that begins with each; in each list the one furthest down before stands first. */
  const heads: string[][] = []
  for (const id of before.toReversed()) {
    let [longer, most] = [0, heads.length]
    while (longer < most) {
      const middle = (longer + most) >> 1
      if (placeOf(heads[middle].at(-1)!) > placeOf(id)) longer = middle + 1
      else most = middle
    }
    if (heads[longer]) heads[longer].push(id)
    else heads.push([id])
  }
  const kept = new Set<string>()
  let last = -1
  for (const ids of heads.toReversed()) {
    const next = ids.find(id => placeOf(id) > last)!
    kept.add(next)
    last = placeOf(next)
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
function layEntry(tree: TreeEntry[], laid: Entries, { node, section, list: theirs }: Standing, entry: TreeEntry) {
  const into = section === null ? null : laid.get(section)?.node
  const list = isSection(into) ? into.items : tree
  laid.set(entry.id, { node: entry, section, list })
  // Its section is not here.
  if (into !== null && !isSection(into)) return void list.push(entry)
  let above = theirs.indexOf(node) - 1
  while (above >= 0 && laid.get(theirs[above].id)?.list !== list) above--
  list.splice(above < 0 ? 0 : list.indexOf(laid.get(theirs[above].id)!.node) + 1, 0, entry)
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
  const laid = entriesIn(tree)

  for (const [id, standing] of there) {
    const { node, section } = standing
    if (!start.has(id) && !here.has(id)) {
      layEntry(tree, laid, standing, blendEntry(undefined, node, undefined))
    } else if (movedThere.has(id) && !movedHere.has(id)) {
      const { node: entry, list } = laid.get(id)!
      if (section !== null && carries(entry, section)) continue
      list.splice(list.indexOf(entry), 1)
      layEntry(tree, laid, standing, entry)
    }
  }
  return tree
}
