import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { extent, write, type Doc, type StoredChapter } from '../../common/editor'
import { failed, messageOf, type Clash, type Extent, type Or, type SecondVersion, type TreeChapter } from '../../common/records'
import { renameSync, writeJson } from '../files'
import { binFile, chapterFile, CONFLICT, docIn, ID, layChapter, manuscriptOf, sieveDoc } from './chapterfile'
import { brokenOff, copiedFrom, setAside } from './copies'
import { isRow, mtimeOf, namesIn, refuse, writeTimed } from './disk'
import { knownBook } from './list'
import { chapterIdsOf } from './tree'
import { touchBook } from './volumes'

// A second version lies beside its chapter where a save found another file than the one read: written on another
// device, or broken. Other devices lay theirs under the same names. None is written over by anybody but its maker.

const NONE: Extent = { words: 0, chars: 0, tight: 0 }

const suffixOf = (count: number): string => count === 1 ? CONFLICT : `.${count}${CONFLICT}`

/** Whether what follows a chapter's id in a file name makes it a second version. The first has no number, none a leading nought. */
function isSuffix(rest: string): boolean {
  const count = rest === CONFLICT ? 1 : Number(rest.slice(1, -CONFLICT.length))
  return Number.isSafeInteger(count) && count > 0 && suffixOf(count) === rest
}

/** The path of a second version, or null for a name that is none of this chapter's. */
function secondFile(bookDir: string, id: unknown, name: unknown): string | null {
  if (typeof id !== 'string' || typeof name !== 'string' || !name.startsWith(id)) return null
  const suffix = name.slice(id.length)
  return isSuffix(suffix) ? chapterFile(bookDir, id, suffix) : null
}

/** Lays a chapter's next second version under the first name that is free. Throws where it cannot be written. */
export function laySecond(bookDir: string, id: string, data: StoredChapter): Clash {
  for (let count = 1; ; count++) {
    const file = chapterFile(bookDir, id, suffixOf(count)) as string
    if (!existsSync(file) && writeJson(file, data, true)) return { name: id + suffixOf(count), mtime: mtimeOf(file) }
  }
}

/** Writes into the second version that this window laid in the same clash; null where somebody else has written into it since. */
export function writeOwn(bookDir: string, id: string, clash: unknown, data: StoredChapter): Clash | null {
  const { name, mtime } = isRow(clash) ? clash : {}
  const file = secondFile(bookDir, id, name)
  if (!file || typeof mtime !== 'number' || !mtime) return null
  const time = writeTimed(file, data, mtime)
  return time === null ? null : { name: name as string, mtime: time }
}

/** What tells a chapter's text from any other; null for a file that does not read. */
function printOf(file: string): string | null {
  const found = docIn(file)
  return failed(found) ? null : createHash('sha256').update(JSON.stringify(write(found.doc))).digest('hex')
}

/**
 * What a sync client kept as the copy of a chapter that two devices had written is a second version of it, and so is a save
 * that ended with the program. It is named as one from now on. What says no more than the chapter or another version is none, nor is
 * a save before the chapter's last.
 */
function takeCopies(bookDir: string): void {
  const home = manuscriptOf(bookDir)
  const names = namesIn(home)
  let named: Set<string> | null = null
  /** What the versions of a chapter say, and the last number one of them has. A client may have kept thousands. */
  const held = new Map<string, { said: Set<string | null>; count: number }>()
  for (const name of names) {
    const id = copiedFrom(name) ?? brokenOff(name)
    // One that was once taken for a chapter has its own place in the book.
    if (!id || (named ??= new Set(chapterIdsOf(bookDir))).has(name.slice(0, -'.json'.length))) continue
    const text = printOf(join(home, name))
    if (text === null) continue
    const versions = held.get(id) ?? { said: new Set(names.filter(other => other === `${id}.json` || secondFile(bookDir, id, other)).map(other => printOf(join(home, other)))), count: 1 }
    held.set(id, versions)
    const isPast = !copiedFrom(name) && mtimeOf(join(home, name)) <= mtimeOf(join(home, `${id}.json`))
    if (isPast || versions.said.has(text)) {
      // Once the author has written on, or deleted the chapter, it would pass for news.
      setAside(join(home, name))
      continue
    }
    try {
      while (existsSync(join(home, id + suffixOf(versions.count)))) versions.count++
      renameSync(join(home, name), join(home, id + suffixOf(versions.count)))
      versions.said.add(text)
    } catch (error) {
      console.warn(`${name} could not be taken for a second version: ${messageOf(error)}`)
    }
  }
}

/** The chapter a second version belongs to, or null for any other file. An id may itself hold a dot and a number. */
function ownerOf(name: string, known: ReadonlySet<string>): string | null {
  if (!name.endsWith(CONFLICT)) return null
  const rest = name.slice(0, -CONFLICT.length)
  const dot = rest.lastIndexOf('.')
  const numbered = !known.has(rest) && dot >= 0 && isSuffix(name.slice(dot))
  const owner = numbered ? rest.slice(0, dot) : rest
  return ID.test(owner) ? owner : null
}

/** How many second versions the chapters of a volume have, and those whose chapter is gone. */
export function seconds(bookDir: unknown): Or<{ counts: Record<string, number>; lone: { id: string; count: number; words: number }[] }> {
  if (!knownBook(bookDir)) return refuse('unknown')
  takeCopies(bookDir)
  const names = namesIn(manuscriptOf(bookDir)).filter(name => name.endsWith(CONFLICT))
  if (!names.length) return { counts: {}, lone: [] }
  const known = new Set(chapterIdsOf(bookDir))
  const owned = new Map<string, string[]>()
  for (const name of names) {
    const owner = ownerOf(name, known)
    const theirs = owner !== null && owned.get(owner)
    if (theirs) theirs.push(name)
    else if (owner !== null) owned.set(owner, [name])
  }
  const all = [...owned]
  return {
    counts: Object.fromEntries(all.filter(([id]) => known.has(id)).map(([id, { length }]) => [id, length])),
    lone: all.filter(([id]) => !known.has(id)).map(([id, names]) => ({ id, count: names.length, words: versionsOf(bookDir, id, names)[0]?.words ?? 0 })),
  }
}

/** A chapter's second versions, newest first. */
export function secondsOf(bookDir: unknown, id: unknown): Or<SecondVersion[]> {
  if (!knownBook(bookDir) || !chapterFile(bookDir, id)) return refuse('unknown')
  takeCopies(bookDir)
  return versionsOf(bookDir, id as string)
}

function versionsOf(bookDir: string, id: string, names = namesIn(manuscriptOf(bookDir))): SecondVersion[] {
  const versions: SecondVersion[] = []
  for (const name of names) {
    const file = secondFile(bookDir, id, name)
    if (!file) continue
    const found = docIn(file)
    versions.push({ name, mtime: mtimeOf(file), ...(failed(found) ? { ...NONE, unreadable: true } : extent(found.doc)) })
  }
  return versions.sort((one, other) => other.mtime - one.mtime)
}

export function readSecond(bookDir: unknown, id: unknown, name: unknown): Or<{ doc: Doc; mtime: number }> {
  const file = knownBook(bookDir) && secondFile(bookDir, id, name)
  if (!file) return refuse('unknown')
  const mtime = mtimeOf(file)
  const found = docIn(file)
  return failed(found) ? found : { doc: found.doc, mtime }
}

/** Makes a second version a chapter of its own; the second version stays until it is thrown away. */
export function keepSecond(bookDir: unknown, id: unknown, name: unknown): Or<{ made: TreeChapter }> {
  const found = readSecond(bookDir, id, name)
  if (failed(found)) return found
  try {
    const made: TreeChapter = { type: 'chapter', id: layChapter(bookDir as string, found.doc), title: '', ...extent(found.doc) }
    touchBook(bookDir)
    return { made }
  } catch (error) {
    return refuse('write', error)
  }
}

/** Throws a second version away as it was shown; one written since then stays. */
export async function trashSecond(bookDir: unknown, id: unknown, name: unknown, mtime: unknown): Promise<Or<{ trashed: boolean }>> {
  const file = knownBook(bookDir) && secondFile(bookDir, id, name)
  if (!file) return refuse('unknown')
  const now = mtimeOf(file)
  return now !== 0 && now !== mtime ? refuse('changed') : binFile(file)
}

/** Throws all second versions of a chapter away with it, and answers their documents for the way back, with their names. */
export async function trashSeconds(bookDir: unknown, id: unknown): Promise<Or<{ docs: Doc[]; names: string[] }>> {
  const versions = secondsOf(bookDir, id)
  if (failed(versions)) return versions
  const docs: Doc[] = []
  const names: string[] = []
  for (const { name } of versions) {
    const found = readSecond(bookDir, id, name)
    if (failed(found)) continue
    const binned = await binFile(secondFile(bookDir as string, id, name) as string)
    if (failed(binned) || !binned.trashed) continue
    docs.push(found.doc)
    names.push(name)
  }
  return { docs, names }
}

/**
 * Lays the documents `trashSeconds` answered beside their chapter again, the newest last so that it stays the newest.
 * Answers where each lies now, in the order given.
 */
export function putSeconds(bookDir: unknown, id: unknown, docs: unknown): Or<{ put: (Clash | null)[] }> {
  if (!knownBook(bookDir) || !chapterFile(bookDir, id) || !Array.isArray(docs)) return refuse('unknown')
  try {
    const put = docs.toReversed().map(given => {
      const sieved = sieveDoc(given)
      return failed(sieved) ? null : laySecond(bookDir, id as string, write(sieved.doc))
    })
    return { put: put.toReversed() }
  } catch (error) {
    return refuse('write', error)
  }
}
