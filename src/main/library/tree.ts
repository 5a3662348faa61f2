import { statSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { Place } from '../../common/editor'
import { TITLE_MOST } from '../../common/names'
import { failed, messageOf, type Extent, type Or, type TreeChapter, type TreeEntry, type TreeRead, type TreeSection, type TreeWritten } from '../../common/records'
import { chaptersIn, foundOnly, isSection, mergeTrees, nodeOf, openOf, ROLES, rowsOf, whereIn } from '../../common/tree'
import { checksOf } from '../../common/volume'
import { rescue, standing } from '../files'
import { chapterExtent, chapterFile, CONFLICT, docIn, ID, manuscriptOf } from './chapterfile'
import { copiedFrom, copiedOrders, namedAsOrder, setAside } from './copies'
import { isRow, mtimeOf, namesIn, refuse, writeTimed, type Row } from './disk'
import { knownBook } from './list'

// `manuscript/index.json` is the only record of which chapters a volume has, in which order and under which titles.
// Every tree passes one sieve, in and out, and none is written over one that was not read: what another device
// wrote meanwhile is merged, and what does not read is moved aside.

/** How deep sections nest at most, and how many entries an order has: what is beyond them is found by its files. */
export const LEVELS = 10
const ENTRIES_MOST = 20_000
const PAGES_KEY = /^[0-9a-z]{1,16}$/

type Problem = TreeRead['problems'][number]

const treeFile = (bookDir: string): string => join(manuscriptOf(bookDir), 'index.json')

/**
 * A tree as it may stand in the file. The first of two entries with one id wins, and a section that lies too deep
 * steps out to the foot with all it holds. Notes the ids it met and the problems it found.
 */
export function sieveTree(raw: unknown, met = new Set<string>(), problems = new Set<Problem>()): TreeEntry[] {
  const foot: TreeSection[] = []
  /** What lies in them. A file may nest deeper than any call of this can. */
  const theirs: unknown[] = []
  const sieve = (entries: unknown, level: number): TreeEntry[] => {
    const list: TreeEntry[] = []
    for (const entry of Array.isArray(entries) ? entries as unknown[] : []) {
      if (!isRow(entry) || typeof entry.id !== 'string' || !ID.test(entry.id) || met.has(entry.id) || met.size >= ENTRIES_MOST) continue
      met.add(entry.id)
      if (entry.type !== 'section') {
        list.push(chapterOf(entry, entry.id))
        continue
      }
      const section: TreeSection = { type: 'section', id: entry.id, title: titleIn(entry), items: [] }
      if (level > LEVELS) {
        problems.add('deep')
        foot.push(section)
        theirs.push(entry.items)
        continue
      }
      list.push(section)
      section.items = sieve(entry.items, level + 1)
    }
    return list
  }
  const tree = sieve(raw, 1)
  for (let at = 0; at < foot.length; at++) foot[at]!.items = sieve(theirs[at], 2)
  return [...tree, ...foot]
}

const rowOf = (value: unknown): Row | null => isRow(value) ? value : null
const titleIn = (entry: Row): string => typeof entry.title === 'string' ? entry.title.slice(0, TITLE_MOST) : ''
const countIn = (value: unknown): number => typeof value === 'number' && value > 0 && Number.isFinite(value) ? Math.round(value) : 0

/** A chapter's entry in the order of the file. A mark that is not set is absent. */
function chapterOf(entry: Row, id: string): TreeChapter {
  const chapter: TreeChapter = {
    type: 'chapter', id, title: titleIn(entry),
    words: countIn(entry.words), place: countIn(entry.place), chars: countIn(entry.chars), tight: countIn(entry.tight),
  }
  if (entry.unnumbered === true) chapter.unnumbered = true
  const role = ROLES.find(role => role === entry.role)
  if (role) chapter.role = role
  const caret = caretIn(entry.caret)
  if (caret) chapter.caret = caret
  if (typeof entry.pages === 'number' && entry.pages >= 1 && Number.isFinite(entry.pages)) {
    chapter.pages = Math.round(entry.pages)
    if (typeof entry.pagesKey === 'string' && PAGES_KEY.test(entry.pagesKey)) chapter.pagesKey = entry.pagesKey
  }
  for (const mark of ['unprinted', 'titled', 'arabic']) if (entry[mark] === true) chapter[mark] = true
  const checks = checksOf(entry)
  if (checks) chapter.checks = checks
  return chapter
}

function caretIn(value: unknown): Place | null {
  if (!Array.isArray(value) || value.length !== 2 || !value.every(part => Number.isFinite(part) && part >= 0)) return null
  return [Math.round(value[0]), Math.round(value[1])]
}

/** The two chapters of a desk in halves, left first, or null where they are not two of the tree with the open one among them. */
function halvesIn(value: unknown, tree: TreeEntry[], open: string | null): [string, string] | null {
  if (!Array.isArray(value) || value.length !== 2 || open === null || !value.includes(open)) return null
  const [left, right] = value.map(id => openOf(id, tree))
  return left !== null && right !== null && left !== right ? [left, right] : null
}

interface Stored { stored: Row | null; tree: TreeEntry[]; found: string[]; problems: Set<Problem>; mtime: number }

/** The tree as its file holds it, and the chapter files that it does not name. */
function storedTree(bookDir: string): Stored {
  const file = treeFile(bookDir)
  const met = new Set<string>()
  const problems = new Set<Problem>()
  // The time first: a change that lands in between must not lend its time to the old tree.
  const mtime = mtimeOf(file)
  const { state, value } = standing(file, true)
  // While a sync client lays the file anew, no title is gone: the order stands as it was last.
  const stored = state === 'sound' || state === 'missing' ? rowOf(value) : null
  const reads = Array.isArray(stored?.tree)
  const tree = sieveTree(stored?.tree, met, problems)
  const home = manuscriptOf(bookDir)
  const found = namesIn(home)
    .filter(name => name.endsWith('.json') && !name.endsWith(CONFLICT) && copiedFrom(name) === null)
    .filter(name => !namedAsOrder(name) || !failed(docIn(join(home, name))))
    .map(name => name.slice(0, -'.json'.length))
    .filter(id => ID.test(id) && !met.has(id))
    .sort()
  if (reads || state === 'missing') return { stored, tree, found, problems, mtime }
  // No file has the time 0. A write that starts from this tree therefore never takes the file for the one it read:
  // a file that reads again by then is merged with all its titles, not written over.
  return { stored: null, tree, found, problems: problems.add('unreadable'), mtime: 0 }
}

/**
 * An order with the titles and places that a copy gives to chapters nobody has placed here yet. All else in it may be long out of
 * date and only shows where those belong. A chapter without a file was deleted, and so was one of `before` that is here no more.
 */
function joined(bookDir: string, mine: TreeEntry[], copy: TreeEntry[], before: TreeEntry[]): TreeEntry[] {
  const names = new Set(namesIn(manuscriptOf(bookDir)))
  const here = new Map(rowsOf(mine).map(node => [node.id, node]))
  const gone = new Set(rowsOf(before).map(({ id }) => id).filter(id => !here.has(id)))
  const comes = (node: TreeEntry) => !isSection(node) && names.has(`${node.id}.json`) && !gone.has(node.id) && (!here.has(node.id) || foundOnly(here.get(node.id)!))
  const told = (nodes: TreeEntry[]): TreeEntry[] => nodes.flatMap(node => {
    const known = here.get(node.id)
    if (!isSection(node)) return comes(node) ? node : known ?? []
    const items = told(node.items)
    return isSection(known) ? { ...known, items } : rowsOf(items).some(comes) ? { ...node, items } : items
  })
  return rowsOf(copy).some(comes) ? sieveTree(mergeTrees(chaptersIn(mine).filter(foundOnly), mine, told(copy))) : mine
}

/** The ids of all chapters of a volume, those its tree does not name among them. */
export function chapterIdsOf(bookDir: string): string[] {
  const { tree, found } = storedTree(bookDir)
  return [...chaptersIn(tree).map(chapter => chapter.id), ...found]
}

/** A volume's tree. Chapter files it does not name hang on its foot, untitled. Nothing is ever written. */
export function readTree(bookDir: unknown): Or<TreeRead> {
  if (!knownBook(bookDir)) return refuse('unknown')
  const { stored, tree, found, problems, mtime } = storedTree(bookDir)
  const counted = counting(bookDir)
  for (const id of found) tree.push({ type: 'chapter', id, title: '', ...counted(id) })
  countMissing(tree, counted)
  const open = openOf(stored?.open, tree)
  const halves = halvesIn(stored?.halves, tree, open)
  return { tree, open, ...(halves && { halves }), problems: [...problems], mtime }
}

/** These chapters may fill other sheets than before: they are counted anew when their volume is opened. */
export function uncount(bookDir: string, ids: ReadonlySet<string>): void {
  const { stored, tree, mtime } = storedTree(bookDir)
  const counted = chaptersIn(tree).filter(chapter => chapter.pagesKey && ids.has(chapter.id))
  if (!stored || !counted.length) return
  for (const chapter of counted) delete chapter.pagesKey
  try {
    writeTimed(treeFile(bookDir), { ...stored, tree }, mtime)
  } catch (error) {
    console.warn(`index.json is not writable: ${messageOf(error)}`)
  }
}

/** So many bytes of chapters are read to be counted, far more than any series has. What a stranger's volume holds beyond that waits until it is written. */
const COUNT_MOST = 256 * 1024 * 1024

function counting(bookDir: string): (id: string) => Extent {
  let room = COUNT_MOST
  return id => {
    try {
      room -= statSync(chapterFile(bookDir, id)!).size
      if (room > 0) return chapterExtent(bookDir, id)
    } catch { /* No file, or none that the system gives out. */ }
    return { words: 0, chars: 0, tight: 0 }
  }
}

/** Measures the chapters that were last counted before characters were; the next write of the tree carries them. */
function countMissing(tree: TreeEntry[], counted: (id: string) => Extent): void {
  for (const chapter of chaptersIn(tree)) {
    if (!chapter.words || chapter.chars) continue
    const { chars, tight }: Extent = counted(chapter.id)
    Object.assign(chapter, { chars, tight })
  }
}

/**
 * Writes a volume's tree. `since` is what the window last read or wrote of it; where the file has changed from that,
 * the two are merged and the answer says so. Without it nothing is compared.
 */
export function writeTree(bookDir: unknown, tree: unknown, open?: unknown, halves?: unknown, since?: unknown): Or<TreeWritten> {
  if (!knownBook(bookDir)) return refuse('unknown')
  const mine = sieveTree(tree)
  try {
    // What another device lays there during the write is merged in the next turn.
    for (let turn = 0; turn < TURNS; turn++) {
      const written = mergeAndWrite(bookDir, mine, open, halves, since)
      if (written) return written
    }
    return refuse('write', new Error('index.json is being written without a pause.'))
  } catch (error) {
    return refuse('write', error)
  }
}

/** Changes an order that no window has open. Nothing is written where `change` answers false. */
function changeOrder(bookDir: string, change: (tree: TreeEntry[]) => boolean): Or<object> {
  const read = readTree(bookDir)
  if (failed(read)) return read
  const since = { tree: structuredClone(read.tree), mtime: read.mtime }
  return change(read.tree) ? writeTree(bookDir, read.tree, read.open, read.halves, since) : {}
}

/** Gives an entry another title where no window has the order open, unless it has gone from there or got a new one meanwhile. */
export const nameEntry = (bookDir: string, id: string, title: string, was: string): Or<object> => changeOrder(bookDir, tree => {
  const node = nodeOf(tree, id)
  if (node?.title !== was) return false
  node.title = title
  return true
})

/** Takes an entry out of such an order. */
export const dropEntry = (bookDir: string, id: string): Or<object> => changeOrder(bookDir, tree => {
  const at = whereIn(tree, id)
  return at !== null && at.list.splice(at.index, 1).length > 0
})

/** How often a write begins anew where another device's comes in between. */
const TURNS = 8

/** Null where the file is no longer the one that was merged. */
function mergeAndWrite(bookDir: string, mine: TreeEntry[], open: unknown, halves: unknown, since: unknown): TreeWritten | null {
  const file = treeFile(bookDir)
  let time = mtimeOf(file)
  const { state, value } = standing(file, true)
  const stored = state === 'sound' || state === 'missing' ? rowOf(value) : null
  if (!Array.isArray(stored?.tree) && state !== 'missing') {
    if (!Object.is(mtimeOf(file), time)) return null
    console.warn(`index.json was unreadable and is now ${basename(rescue(file))}.`)
    time = 0
  }
  let result = mine
  const before = isRow(since) && Array.isArray(since.tree) ? sieveTree(since.tree) : null
  if (Array.isArray(stored?.tree) && before && isRow(since) && Number.isFinite(since.mtime) && since.mtime !== time) {
    const theirs = sieveTree(stored.tree)
    // Their missing counts would look taken away.
    countMissing(theirs, counting(bookDir))
    result = sieveTree(mergeTrees(before, mine, theirs))
  }
  const copies = copiedOrders(bookDir)
  for (const copy of copies) result = joined(bookDir, result, sieveTree(copy.tree), before ?? [])
  // What is open is this window's own affair: another device's desk says nothing about it.
  const opened = openOf(open, result)
  const halved = halvesIn(halves, result, opened)
  const merged = result !== mine && JSON.stringify(result) !== JSON.stringify(mine)
  const mtime = writeTimed(file, { format: 1, open: opened, ...(halved && { halves: halved }), tree: result }, time)
  if (mtime !== null) copies.forEach(copy => setAside(copy.file))
  return mtime === null ? null : { tree: result, open: opened, mtime, ...(merged && { merged }) }
}
