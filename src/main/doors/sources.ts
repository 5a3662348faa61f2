import type { Doors } from '../../common/bridge'
import { citedIn } from '../../common/editor'
import { failed, type ChapterRead, type Or } from '../../common/records'
import { chapterIds } from '../../common/tree'
import { dropSource, known, listBooks, listSources, readChapter, readTree, saveSource, uncount, type CitedIn } from '../library'
import { openPlace } from '../settings'
import type { Page } from '../shell/contract'
import { told } from './told'

/** Reads a volume's chapters in tree order; none for a folder that is no volume of the library. */
function* chaptersOf(bookDir: unknown): Generator<[id: string, read: Or<ChapterRead>]> {
  const read = readTree(bookDir)
  if (failed(read)) return
  for (const id of chapterIds(read.tree)) yield [id, readChapter(bookDir, id)]
}

/**
 * Every place a project cites a source. A chapter that does not read counts as citing it: what may point at a source
 * keeps it from being removed.
 */
function sourceUsage(dir: unknown, id: unknown): CitedIn[] {
  if (!known(dir) || typeof id !== 'string' || !id) return []
  const spots: CitedIn[] = []
  for (const { dir: book } of listBooks(dir)) {
    for (const [chapter, read] of chaptersOf(book)) {
      const times = failed(read) ? 1 : citedIn(read.doc).get(id) ?? 0
      for (let time = 0; time < times; time++) spots.push({ book, chapter, source: id })
    }
  }
  return spots
}

/** The sources a volume's other chapters cite; the desk knows its own chapter better than the disk does. */
function sourcesCited(bookDir: unknown, except: unknown): string[] {
  const ids = new Set<string>()
  for (const [id, read] of chaptersOf(bookDir)) {
    if (id !== except && !failed(read)) for (const source of citedIn(read.doc).keys()) ids.add(source)
  }
  return [...ids]
}

/** A citation that grows or shrinks can move the pages of volumes that nobody has open. The window sees to the open one. */
function recount(dir: unknown, id: string): void {
  const spots = sourceUsage(dir, id).filter(({ book }) => book !== openPlace().book)
  for (const book of new Set(spots.map(spot => spot.book))) uncount(book, new Set(spots.flatMap(spot => spot.book === book ? spot.chapter : [])))
}

export const sourceDoors: Doors<Page>['sources'] = {
  list: (_from, dir) => listSources(dir),
  usage: (_from, dir, id) => sourceUsage(dir, id),
  cited: (_from, bookDir, except) => sourcesCited(bookDir, except),
  save(_from, dir, source) {
    const stood = listSources(dir).find(({ id }) => id === (source as { id?: unknown } | null)?.id)
    const saved = saveSource(dir, source)
    // After the answer: every chapter of the project is read for it.
    if (saved && stood) setImmediate(recount, dir, stood.id)
    return told(saved, 'sources.onChanged')
  },
  /** What is cited on disk now stays, whatever the window knows; it may know of citations not yet written. */
  drop(_from, dir, id, using) {
    const found = sourceUsage(dir, id)
    const spots = found.length || !Array.isArray(using) ? found : using as CitedIn[]
    return told(dropSource(dir, id, spots), 'sources.onChanged')
  },
}
