import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join, sep } from 'node:path'
import { extent, FORMAT, read, write, type Doc } from '../../common/editor'
import type { Extent, Or } from '../../common/records'
import { CHAPTER_MOST, writeJson } from '../files'
import { isRow, readRow, refuse } from './disk'
import { ground } from './ground'

// A chapter is one file in its volume's `manuscript` folder, named by its id: the document and nothing else.

/** What may name a chapter. "index" would be the tree's own file, also where the system ignores case. */
export const ID = /^(?!index$)[a-z0-9._-]{1,120}$/i
/** What a second version's name ends in; the number of one stands before it, so that no chapter is ever read out of it. */
export const CONFLICT = '.konflikt.json'

export const manuscriptOf = (bookDir: string): string => join(bookDir, 'manuscript')

/** The path of a chapter's file, or null for an id that names none inside the volume's manuscript. */
export function chapterFile(bookDir: string, id: unknown, suffix = '.json'): string | null {
  if (typeof id !== 'string' || !ID.test(id)) return null
  const home = manuscriptOf(bookDir)
  const file = join(home, id + suffix)
  return file.startsWith(home + sep) ? file : null
}

/** The document of a chapter's file, or why it does not read. */
export const docIn = (file: string): Or<{ doc: Doc }> => read(readRow(file, CHAPTER_MOST))

/** A document from a window, an import or the shelf, through the same sieve as a file's. */
export const sieveDoc = (given: unknown): Or<{ doc: Doc }> => read(isRow(given) ? { ...given, format: FORMAT } : given)

/** How long the chapter is; nothing where its file is missing or does not read. */
export function chapterExtent(bookDir: string, id: string): Extent {
  const file = chapterFile(bookDir, id)
  const found = file && docIn(file)
  return found && 'doc' in found ? extent(found.doc) : { words: 0, chars: 0, tight: 0 }
}

/** Writes a document as a new chapter and answers its id, which `named` hears before the file stands. */
export function layChapter(bookDir: string, doc: Doc, named?: (id: string) => void): string {
  const id = randomUUID()
  named?.(id)
  writeJson(chapterFile(bookDir, id) as string, write(doc))
  return id
}

/** Sends a file to the recycle bin; one that is gone already is no failure. */
export async function binFile(file: string): Promise<Or<{ trashed: boolean }>> {
  if (!existsSync(file)) return { trashed: false }
  try {
    await ground.system.bin(file)
    return { trashed: true }
  } catch (error) {
    return refuse('trash', error)
  }
}
