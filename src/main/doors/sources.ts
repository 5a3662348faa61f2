import type { Doors } from '../../common/bridge'
import { citedIn } from '../../common/editor'
import { failed } from '../../common/records'
import { chapterIds } from '../../common/tree'
import { chapterFile, dropSource, inSlices, known, listBooks, listSources, mtimeOf, readChapter, readTree, saveSource, uncount, type CitedIn } from '../library'
import { openPlace } from '../settings'
import type { Page } from '../shell/contract'
import { told } from './told'

/** How often a chapter cites each source, by its file's path and time: most chapters are as they were when they were last asked. */
const held = new Map<string, { mtime: number; cited: ReadonlyMap<string, number> }>()

function citedBy(bookDir: string, id: string): ReadonlyMap<string, number> | null {
  const file = chapterFile(bookDir, id)
  const known = file && held.get(file)
  if (known && known.mtime === mtimeOf(file)) return known.cited
  const read = readChapter(bookDir, id)
  if (failed(read)) return null
  const cited = citedIn(read.doc)
  if (file) held.set(file, { mtime: read.mtime, cited })
  return cited
}

/** What a volume's chapters cite, in tree order, null for one that does not read; none for a folder that is no volume of the library. */
function* citations(bookDir: unknown): Generator<{ book: string; chapter: string; cited: ReadonlyMap<string, number> | null }> {
  const read = readTree(bookDir)
  if (failed(read)) return
  const book = bookDir as string
  for (const chapter of chapterIds(read.tree)) yield { book, chapter, cited: citedBy(book, chapter) }
}

function* citationsOf(dir: string) {
  for (const { dir: book } of listBooks(dir)) yield* citations(book)
}

/**
 * Every place a project cites a source. A chapter that does not read counts as citing it: what may point at a source
 * keeps it from being removed.
 */
function sourceUsage(dir: unknown, source: unknown): CitedIn[] {
  if (!known(dir) || typeof source !== 'string' || !source) return []
  return Array.from(citationsOf(dir)).flatMap(({ book, chapter, cited }) => Array(cited ? cited.get(source) ?? 0 : 1).fill({ book, chapter, source }))
}

/** The sources a volume's other chapters cite; the desk knows its own chapter better than the disk does. */
async function sourcesCited(bookDir: unknown, except: unknown): Promise<string[]> {
  const ids = new Set<string>()
  for await (const { chapter, cited } of inSlices(citations(bookDir))) {
    if (chapter !== except) for (const source of cited?.keys() ?? []) ids.add(source)
  }
  return [...ids]
}

/** A citation that grows or shrinks can move the pages of volumes that nobody has open. The window sees to the open one. */
async function recount(dir: string, source: string): Promise<void> {
  const moved = new Map<string, Set<string>>()
  for await (const { book, chapter, cited } of inSlices(citationsOf(dir))) {
    if (!cited || cited.has(source)) moved.set(book, (moved.get(book) ?? new Set()).add(chapter))
  }
  for (const [book, chapters] of moved) if (book !== openPlace().book) uncount(book, chapters)
}

export const sourceDoors: Doors<Page>['sources'] = {
  list: (_from, dir) => listSources(dir),
  usage: (_from, dir, id) => sourceUsage(dir, id),
  cited: (_from, bookDir, except) => sourcesCited(bookDir, except),
  save(_from, dir, source) {
    const stood = listSources(dir).find(({ id }) => id === (source as { id?: unknown } | null)?.id)
    const saved = saveSource(dir, source)
    // Beside the answer: every chapter of the project may be read for it.
    if (saved && stood) recount(dir as string, stood.id).catch(fault => console.error('Sheets could not be counted anew:', fault))
    return told(saved, 'sources.onChanged')
  },
  /** What is cited on disk now stays, whatever the window knows; it may know of citations not yet written. */
  drop(_from, dir, id, using) {
    const found = sourceUsage(dir, id)
    const spots = found.length || !Array.isArray(using) ? found : using as CitedIn[]
    return told(dropSource(dir, id, spots), 'sources.onChanged')
  },
}
