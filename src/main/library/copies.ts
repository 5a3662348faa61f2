import { basename, join } from 'node:path'
import { messageOf } from '../../common/records'
import { errorKind, rescue } from '../files'
import { CONFLICT, manuscriptOf } from './chapterfile'
import { namesIn, readRow } from './disk'

// Files beside a volume's own that hold words of the author's. Where two devices wrote one file, a sync client keeps both,
// the second with "(conflicted copy)", a number or the device's name behind its own.

/** An id as the program makes them, and behind it what no file of the program's own has in its name. */
const CHAPTER = /^([\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12})(?![\da-z]).+\.json$/i
/** A chapter on its way into its file. */
const HALFWAY = /^([\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12})\.json\.(\d+)\.tmp$/i
const ORDER = /^index(?![\da-z]).+\.json$/i

/** The chapter a file is a copy of, or null for any other file. */
export function copiedFrom(name: string): string | null {
  const id = CHAPTER.exec(name)?.[1]
  return id && name !== `${id}.json` && !name.endsWith(CONFLICT) ? id : null
}

/** The chapter of which a save was broken off with the program, right before this file took its place; null for any other file. */
export function brokenOff(name: string): string | null {
  const [, id, pid] = HALFWAY.exec(name) ?? []
  return id && !runs(Number(pid)) ? id : null
}

function runs(id: number): boolean {
  try {
    return process.kill(id, 0)
  } catch (error) {
    return errorKind(error) !== 'ESRCH'
  }
}

/** Whether a file is named like a copy of a volume's order. One that is still being laid does not read as one yet. */
export const namedAsOrder = (name: string): boolean => ORDER.test(name) && name !== 'index.json'

/** So many copies of an order are read for one write. Where a client has kept hundreds, the next ones take the others. */
const AT_ONCE = 20

/** Copies of a volume's order, each with its tree as it stands there. */
export function copiedOrders(bookDir: string): { file: string; tree: unknown[] }[] {
  const home = manuscriptOf(bookDir)
  return namesIn(home).filter(namedAsOrder).flatMap(name => {
    const tree = readRow(join(home, name))?.tree
    return Array.isArray(tree) ? { file: join(home, name), tree } : []
  }).slice(0, AT_ONCE)
}

/** Keeps a copy as it lies, under a name that is not read again. Where another program holds it the next one who reads it does. */
export function setAside(file: string): void {
  try {
    rescue(file)
  } catch (error) {
    console.warn(`${basename(file)} could not be moved aside: ${messageOf(error)}`)
  }
}
