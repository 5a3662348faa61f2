import { createHmac, randomBytes } from 'node:crypto'
import { existsSync, statSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import { IMAGE_HOME } from '../../common/editor'
import { failed, messageOf, type Or } from '../../common/records'
import { isAway, neverOnTheWay, readJson, rescue, standing, writeJson } from '../files'
import { doing, openPlace, steps, type Step } from '../settings'
import { isLink, refuse, type Row } from './disk'
import { ground } from './ground'

// The library is a list of folders and nothing more. Whatever else is known of a project is read from its folder,
// so the list can never go stale against it.

const listFile = () => join(ground.data, 'library.json')
const keyFile = () => join(ground.data, 'libraryid.json')

/** The form in which two paths of one folder are equal, on every system. */
export const pathKey = (path: string): string => resolve(path).toLowerCase()

/** What the system knows a folder by, '' where none stands. */
export function standsAs(path: string): string {
  const found = isAway(path) ? undefined : statSync(path, { bigint: true, throwIfNoEntry: false })
  return found ? `${found.dev} ${found.ino}` : ''
}

/** Whether two paths mean one folder. Where the system minds the case, two that differ in nothing else may both stand. */
export function same(one: string, other: string): boolean {
  if (resolve(one) === resolve(other)) return true
  if (pathKey(one) !== pathKey(other)) return false
  const [mine, theirs] = [standsAs(one), standsAs(other)]
  return !mine || !theirs || mine === theirs
}

/** The project folders in the order they were taken in, each as it was named then. */
export const paths = (): string[] => listed().paths

/** The list as it was last read or written in this run. */
let last: { file: string; paths: string[] } = { file: '', paths: [] }

/**
 * The list, and whether its file is broken. While it is, and where it has gone, the last one known holds: whatever
 * happens to this file must not keep the author's chapter off the disk.
 */
function listed(): { paths: string[]; broken: boolean } {
  const file = listFile()
  const projects = (readJson(file, null) as Row | null)?.projects
  if (Array.isArray(projects)) {
    last = { file, paths: projects.filter((path): path is string => typeof path === 'string' && path !== '') }
    return { paths: last.paths, broken: false }
  }
  return { paths: last.file === file ? last.paths : [], broken: existsSync(file) }
}

/** How a folder stands in the library: under this very name, or as it was spelled then. */
export function listedAs(dir: string): string | undefined {
  const listed = paths()
  return listed.find(path => resolve(path) === resolve(dir)) ?? listed.find(path => same(path, dir))
}

/** Whether a folder is a project of the library whose drive answers: the fence before every write into one. */
export const known = (dir: unknown): dir is string => typeof dir === 'string' && dir !== '' && listedAs(dir) !== undefined && !isAway(dir)

/** The folder of a project in the library, its `books` and each volume there. */
const isBooks = (folder: string): boolean => basename(folder).toLowerCase() === 'books' && listedAs(dirname(folder)) !== undefined
neverOnTheWay(folder => Boolean(ground.data) && (listedAs(folder) !== undefined || isBooks(folder) || isBooks(dirname(folder))))

export const recordFile = (bookDir: string): string => join(bookDir, 'book.json')

/**
 * Whether a folder is a volume of a project in the library: the fence before every read of one and every write into it. One
 * whose record has gone is still one by its order, and takes what its author writes.
 */
export function knownBook(dir: unknown): dir is string {
  if (typeof dir !== 'string' || !dir) return false
  const books = dirname(resolve(dir))
  return basename(books).toLowerCase() === 'books' && known(dirname(books)) && (existsSync(recordFile(dir)) || existsSync(join(dir, 'manuscript/index.json')))
    // A stranger's project could lead to the author's own files by a link, out of the book or into it.
    && ![books, dir, join(dir, 'manuscript'), join(dir, IMAGE_HOME)].some(isLink)
}

interface PathsStep extends Step { kind: 'paths'; paths: string[] }

/**
 * Writes the list of projects anew and answers what it was. The change is handed the entries of the very reading
 * that is judged here: a file that does not read is moved aside, never written over.
 */
export function changePaths(change: (before: string[]) => string[], step = true): Or<{ before: string[] }> {
  const file = listFile()
  // Only a file that stays broken is: another program may be writing it.
  standing(file, true, true)
  const { paths: before, broken } = listed()
  if (broken) {
    try {
      console.warn(`library.json was unusable and is now ${basename(rescue(file))}.`)
    } catch (error) {
      console.warn(`library.json could not be moved aside: ${messageOf(error)}`)
      return refuse('write', error)
    }
  }
  const after = change(before)
  try {
    writeJson(file, { format: 1, projects: after })
    last = { file, paths: after }
  } catch (error) {
    console.warn(`library.json is not writable: ${messageOf(error)}`)
    return refuse('write', error)
  }
  if (step && JSON.stringify(before) !== JSON.stringify(after)) steps.push<PathsStep>({ kind: 'paths', paths: before })
  return { before }
}

doing<PathsStep>('paths', step => {
  // The project the author is writing in stays: without its entry, no chapter of it could be written any more.
  const open = openPlace().project
  let idle = false
  const written = changePaths(before => {
    const kept = open && !step.paths.some(path => same(path, open)) && before.find(path => same(path, open))
    const after = kept ? [...step.paths, kept] : step.paths
    idle = String(after) === String(before)
    return after
  }, false)
  return failed(written) ? false : { ...step, paths: written.before, idle }
})

let ids = { file: '', key: '' }

/** The one name of a project or volume folder that add-ons get to see: 16 hex digits, the same while it stays there. */
export function idOf(dir: string): string {
  return createHmac('sha256', keyOfIds()).update(pathKey(dir)).digest('hex').slice(0, 16)
}

function keyOfIds(): string {
  const file = keyFile()
  if (ids.file === file) return ids.key
  const stored = (readJson(file, null) as Row | null)?.key
  const key = typeof stored === 'string' && /^[0-9a-f]{64}$/.test(stored) ? stored : randomBytes(32).toString('hex')
  if (key !== stored) {
    try {
      writeJson(file, { format: 1, key })
    } catch (error) {
      console.warn(`libraryid.json could not be written: ${messageOf(error)}`)
    }
  }
  ids = { file, key }
  return key
}
