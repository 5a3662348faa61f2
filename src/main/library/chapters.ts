import { randomUUID } from 'node:crypto'
import { lstatSync } from 'node:fs'
import { blockText, empty, extent, write } from '../../common/editor'
import { failed, type ChapterRead, type ChapterWritten, type Failure, type Made, type Or, type TreeEntry, type TreeWritten } from '../../common/records'
import { chapterIds } from '../../common/tree'
import { binFile, chapterFile, docIn, layChapter, sieveDoc } from './chapterfile'
import { isRow, mtimeOf, refuse, writeTimed } from './disk'
import { knownBook } from './list'
import { laySecond, putSeconds, writeOwn } from './secondversions'
import { readTree, writeTree } from './tree'
import { touchBook } from './volumes'

/** A chapter's document. One never written in has no file yet: it is empty, and its time is 0. */
export function readChapter(bookDir: unknown, id: unknown): Or<ChapterRead> {
  const file = knownBook(bookDir) && chapterFile(bookDir, id)
  if (!file) return refuse('unknown')
  // The time first: a change that lands in between must not lend its time to the old text.
  const mtime = mtimeOf(file)
  const stamp = stampOf(file)
  const found = mtime === 0 ? { doc: empty() } : docIn(file)
  if (!failed(found)) sound.set(file, stamp)
  return failed(found) ? found : { doc: found.doc, ...extent(found.doc), mtime }
}

/**
 * Writes a chapter while its author writes. `mtime` is the time the window last read or wrote. Where the file is no
 * longer that one, or does not read, it stays as it lies and the text goes into a second version beside it: always
 * the same one while `clash` hands back what the last answer said of it.
 */
export function writeChapter(bookDir: unknown, id: unknown, given: unknown, mtime: unknown, clash?: unknown): Or<ChapterWritten> {
  const file = knownBook(bookDir) && chapterFile(bookDir, id)
  if (!file) return refuse('unknown')
  const sieved = sieveDoc(given)
  if (failed(sieved)) return sieved
  const data = write(sieved.doc)
  try {
    const since = Number(mtime) || 0
    const time = mayReplace(file, since) ? writeTimed(file, data, since) : null
    if (time !== null) {
      if (time) sound.set(file, stampOf(file))
      touchBook(bookDir)
      return { mtime: time, ...extent(sieved.doc) }
    }
    const second = writeOwn(bookDir, id as string, clash, data) ?? laySecond(bookDir, id as string, data)
    return { conflict: second.name, clash: second, ...extent(sieved.doc) }
  } catch (error) {
    // Its folder may have gone a moment ago.
    return knownBook(bookDir) ? refuse('write', error) : refuse('unknown')
  }
}

/** By what a file is known again that was sound when it was last read or written here. */
const sound = new Map<string, string>()
function stampOf(file: string): string {
  try {
    const { ino, mtimeMs, size } = lstatSync(file)
    return `${ino} ${mtimeMs} ${size}`
  } catch {
    return ''
  }
}

/** Whether a chapter's file is still the one that was read at that time, and reads. */
function mayReplace(file: string, mtime: number): boolean {
  if (mtimeOf(file) !== mtime) return false
  const stamp = stampOf(file)
  return mtime === 0 || (stamp !== '' && stamp === sound.get(file)) || !failed(docIn(file))
}

/** Makes a chapter's file, empty or with the text given; the window puts it into its tree. `named` hears its id before the file stands. */
export function createChapter(bookDir: unknown, given?: unknown, named?: (id: string) => void): Or<{ id: string }> {
  if (!knownBook(bookDir)) return refuse('unknown')
  const sieved = given ? sieveDoc(given) : { doc: empty() }
  if (failed(sieved)) return sieved
  try {
    return { id: layChapter(bookDir, sieved.doc, named) }
  } catch (error) {
    return refuse('write', error)
  }
}

/** What belongs to the document or lies beside it, or is one reader's place in the old one, and never a new chapter's entry. */
const NOT_CARRIED = ['blocks', 'notes', 'textures', 'footnotes', 'elements', 'seconds', 'id', 'place', 'caret']

/**
 * Makes chapters out of entries that carry their documents, sections nested as given, all under new ids. What an entry
 * names as its `seconds` is laid beside it. A failure comes with the entries made before it, since their files stand.
 */
export function addChapters(bookDir: unknown, entries: unknown): Made | (Failure & Made) | Failure {
  if (!knownBook(bookDir)) return refuse('unknown')
  if (!Array.isArray(entries) || !entries.length) return refuse('field')
  const made: TreeEntry[] = []
  const fault = grow(bookDir, entries, made)
  if (fault) return { ...fault, made }
  touchBook(bookDir)
  return { made }
}

function grow(bookDir: string, entries: unknown[], made: TreeEntry[]): Failure | null {
  for (const entry of entries) {
    const fields = isRow(entry) ? entry : {}
    if (fields.type === 'section') {
      const items: TreeEntry[] = []
      made.push({ ...fields, type: 'section', id: randomUUID(), title: String(fields.title ?? ''), items })
      const fault = grow(bookDir, Array.isArray(fields.items) ? fields.items : [], items)
      if (fault) return fault
      continue
    }
    const sieved = sieveDoc(fields)
    if (failed(sieved)) return sieved
    try {
      const carried = Object.fromEntries(Object.entries(fields).filter(([key]) => !NOT_CARRIED.includes(key)))
      const id = layChapter(bookDir, sieved.doc)
      made.push({ ...carried, type: 'chapter', id, title: String(fields.title ?? ''), ...extent(sieved.doc) })
      const put = putSeconds(bookDir, id, Array.isArray(fields.seconds) ? fields.seconds : [])
      if (failed(put)) return put
    } catch (error) {
      return refuse('write', error)
    }
  }
  return null
}

/** Lays the empty chapters of a template into a volume that was just made. */
export function layDocs(bookDir: string, docs: unknown[]): Or<TreeWritten> {
  const answer = addChapters(bookDir, docs.map(marks => ({ ...(isRow(marks) ? marks : {}), ...empty() })))
  return 'error' in answer ? answer : writeTree(bookDir, answer.made)
}

/** Sends a chapter's file to the recycle bin; one never written in has none. */
export async function trashChapter(bookDir: unknown, id: unknown): Promise<Or<{ trashed: boolean }>> {
  const file = knownBook(bookDir) && chapterFile(bookDir, id)
  if (!file) return refuse('unknown')
  return binFile(file)
}

const PREVIEW_BLOCKS = 8
const PREVIEW_CHARS = 400

/** The first lines of a binder, for its tile. */
export function preview(bookDir: unknown): { count: number; lines: string[] } {
  const read = readTree(bookDir)
  if (failed(read)) return { count: 0, lines: [] }
  const ids = chapterIds(read.tree)
  const first = ids.length ? readChapter(bookDir, ids[0]) : refuse('empty')
  const lines = failed(first) ? [] : first.doc.blocks.slice(0, PREVIEW_BLOCKS).map(block => blockText(block).trim().slice(0, PREVIEW_CHARS))
  return { count: ids.length, lines: lines.filter(line => line) }
}
