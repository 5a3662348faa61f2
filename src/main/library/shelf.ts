import { TONGUE, type Doc, type Run } from '../../common/editor'
import { failed, type Failure, type Made, type Or, type TreeEntry } from '../../common/records'
import { chapterIds, isSection } from '../../common/tree'
import { languageOf } from '../../common/volume'
import { addChapters, readChapter } from './chapters'
import { isRow, readRow, refuse } from './disk'
import { knownBook, recordFile } from './list'
import { addImage, imageFile } from './pictures'
import { readSecond, secondsOf } from './secondversions'
import { LEVELS, sieveTree } from './tree'

// What was copied in the chapter tree. The shelf holds the texts themselves, read when they were copied: whatever
// becomes of the chapters afterwards, a paste brings what the author saw. Nothing of it ever crosses to a window.

interface Shelf {
  book: string
  nodes: TreeEntry[]
  docs: Map<string, Doc>
  /** What lay beside the chapters that were cut out, newest first. */
  seconds: Map<string, Doc[]>
}
let shelf: Shelf | null = null

export const shelfHolds = (): boolean => shelf !== null

/**
 * Copies entries with all they hold onto the shelf, each chapter with the text its author sees: `seen` names the second
 * version that stands in. What is cut goes there `whole`, every version of it. Where a chapter does not read, the shelf
 * keeps what it held.
 */
export function copyEntries(bookDir: unknown, nodes: unknown, seen?: unknown, whole?: unknown): Or<{ copied: true }> {
  const taken = shelve(bookDir, nodes, seen, whole === true)
  if (failed(taken)) return taken
  shelf = taken
  return { copied: true }
}

/** Makes new chapters of what lies on the shelf; `depth` is how many sections the chosen place lies in. */
export const pasteEntries = (bookDir: unknown, depth: unknown) => unshelve(bookDir, shelf, depth)

/** Copies and pastes in one, the shelf left as it is. */
export function duplicateEntries(bookDir: unknown, nodes: unknown, depth: unknown, seen?: unknown): ReturnType<typeof unshelve> {
  const taken = shelve(bookDir, nodes, seen, false)
  return failed(taken) ? taken : unshelve(bookDir, taken, depth)
}

function shelve(bookDir: unknown, given: unknown, seen: unknown, whole: boolean): Or<Shelf> {
  if (!knownBook(bookDir)) return refuse('unknown')
  const nodes = sieveTree(given)
  if (!nodes.length) return refuse('field')
  const docs = new Map<string, Doc>()
  const seconds = new Map<string, Doc[]>()
  for (const id of chapterIds(nodes)) {
    const second = isRow(seen) && Object.hasOwn(seen, id) ? seen[id] : null
    const chapter = second ? readSecond(bookDir, id, second) : readChapter(bookDir, id)
    if (failed(chapter)) return chapter
    docs.set(id, chapter.doc)
    if (whole) seconds.set(id, othersOf(bookDir, id, second))
  }
  return { book: bookDir, nodes, docs, seconds }
}

/** The texts of all versions of a chapter but the one taken as its own, null for its file. */
function othersOf(bookDir: string, id: string, taken: unknown): Doc[] {
  const versions = secondsOf(bookDir, id)
  const names = failed(versions) ? [] : versions.map(({ name }) => name).filter(name => name !== taken)
  const found = [...taken ? [readChapter(bookDir, id)] : [], ...names.map(name => readSecond(bookDir, id, name))]
  return found.flatMap(read => failed(read) ? [] : read.doc)
}

/** How many levels of sections the entries make. */
const depthOf = (nodes: TreeEntry[]): number => Math.max(0, ...nodes.map(node => isSection(node) ? 1 + depthOf(node.items) : 0))

function unshelve(bookDir: unknown, held: Shelf | null, depth: unknown): Made | (Failure & Made) | Failure {
  if (!knownBook(bookDir)) return refuse('unknown')
  if (!held) return refuse('field')
  const place = Number.isInteger(depth) && (depth as number) > 0 ? depth as number : 0
  if (place + depthOf(held.nodes) > LEVELS) return refuse('deep')

  let tongue: string | null = null
  if (held.book !== bookDir) {
    // The pictures first: no chapter is made that would show one that is not there.
    const refused = copyPictures(held, bookDir)
    if (refused) return refused
    const source = languageOf(readRow(recordFile(held.book)))
    if (source !== languageOf(readRow(recordFile(bookDir)))) tongue = source
  }
  const joined = (nodes: TreeEntry[]): object[] => nodes.map(node => {
    if (isSection(node)) return { ...node, items: joined(node.items) }
    const inTongue = (doc: Doc) => tongue === null ? doc : marked(doc, tongue)
    return { ...node, ...inTongue(held.docs.get(node.id) as Doc), seconds: held.seconds.get(node.id)?.map(inTongue) ?? [] }
  })
  return addChapters(bookDir, joined(held.nodes))
}

function copyPictures(held: Shelf, bookDir: string): Failure | null {
  const shown = [...held.docs.values(), ...[...held.seconds.values()].flat()].flatMap(doc => [...doc.blocks, ...doc.textures].map(carrier => carrier.image))
  for (const image of new Set(shown)) {
    if (!image) continue
    const file = imageFile(held.book, image)
    const copied = file ? addImage(bookDir, file) : refuse('copy')
    if (failed(copied)) return copied
    // A picture is named by its content: under another name, the file is no longer the one the chapter shows.
    if (copied.name !== image) return refuse('copy')
  }
  return null
}

/** The document with its language written on all text that says none, as it would take on the new volume's. */
function marked(doc: Doc, tongue: string): Doc {
  const mark = (runs: Run[]) => runs.map(run => run[TONGUE] ? run : { ...run, [TONGUE]: tongue })
  return {
    ...doc,
    blocks: doc.blocks.map(block => ({ ...block, runs: mark(block.runs) })),
    footnotes: doc.footnotes.map(note => note.runs ? { ...note, runs: mark(note.runs) } : note),
  }
}
