import { createHash } from 'node:crypto'
import { mkdir, open, readdir, readFile, rm, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { Stats } from 'node:fs'
import { turns } from '../../../common/turns'
import { errorKind, renameSync } from '../../files'
import { ground } from './ground'
import { placeOf } from './places'

// A folder whose files belong to somebody who may not fill the disk or reach beyond it: an add-on's data, and the language
// packages. Every file is written whole at the folder's root and moved to its place in one step.

/** The most one file holds, well below what one message may carry. */
export const MOST_FILE = 128 * 1024 * 1024
/** The most a folder holds: a full disk is a manuscript that cannot be saved. */
export const MOST_FOLDER = 1024 * 1024 * 1024
export const MOST_FOLDER_FILES = 10_000
/** At most this often a listener hears how far a file is, in ms. */
const TELL_EVERY = 400
/** How many files are looked at together: all of a full folder at once would hold the author up. */
const AT_ONCE = 64

/** A file on its way in, with the process that writes it. */
const PART = /\.(\d+)-\d+\.part$/i
let parts = 0

export type Listed = { name: string; kind: 'file'; size: number } | { name: string; kind: 'folder' }

export interface Files {
  /** Null where nothing stands. */
  read(path: string): Promise<Uint8Array | null>
  write(path: string, bytes: Uint8Array): Promise<void>
  /** `fill` writes the part whose path it gets, of at most `room` bytes, and refuses it by throwing. `size` is held against the room beforehand. */
  put<T>(path: string, fill: (part: string, room: number) => Promise<T>, call?: string, size?: number): Promise<T>
  /** One level; '' is the folder itself. Null where nothing stands. */
  list(path: string): Promise<Listed[] | null>
  /** Moves a file, or a folder with all in it, to the recycle bin; what is too much for that is gone for good. */
  remove(path: string): Promise<boolean>
}

// What fails is told apart by its kind: a TypeError for a wrong path, a RangeError for a limit, an Error for the disk. The
// system's own message names the author's folders, so only its code goes out.

async function disk<T>(call: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    throw new Error(`${call}: the disk refused: ${errorKind(error) ?? 'unknown'}`)
  }
}

/** What stands at a path, or null. */
async function standing(path: string): Promise<Stats | null> {
  try {
    return await stat(path)
  } catch (error) {
    if (['ENOENT', 'ENOTDIR'].includes(errorKind(error) ?? '')) return null
    throw error
  }
}

// The last look at a folder and the move into it are one step: two files that arrive together would not see each other.
const settling = new Map<string, ReturnType<typeof turns>>()
function oneByOne<T>(root: string, work: () => Promise<T>): Promise<T> {
  if (!settling.has(root)) settling.set(root, turns())
  return settling.get(root)!(work)
}

/** How often a folder was taken away. What was on its way into it then does not bring it back. */
const taken = new Map<string, number>()

/** Does what takes a whole folder away. */
export function takeAway<T>(root: string, work: () => Promise<T>): Promise<T> {
  taken.set(root, (taken.get(root) ?? 0) + 1)
  return oneByOne(root, work)
}

/** What of a folder went to the recycle bin in this run, in bytes. Past a certain amount it is written to be thrown away. */
const binned = new Map<string, number>()
const MOST_BINNED = 256 * 1024 * 1024

/** The file interface of one folder. */
export function files(root: string): Files {
  const placed = (path: string, call: string): string => {
    const place = placeOf(root, path)
    if (!place) throw new TypeError(`${call}: a path is relative, "/" between its parts, at most 8 parts and 120 characters, and no part a Windows file name refuses`)
    if (path.split('/').some(part => PART.test(part))) throw new TypeError(`${call}: a name ending in ".<digits>-<digits>.part" is kept for a file on its way in`)
    return place
  }

  /** The bytes there is room for beside what stands, `arriving` counted in; the file at `place` goes with the move. */
  async function room(place: string, call: string, arriving: { count: number; size: number }): Promise<number> {
    const [old, { count, size }] = await disk(call, () => Promise.all([standing(place), weigh(root)]))
    if (old && !old.isFile()) throw new TypeError(`${call}: a folder stands there`)
    const free = MOST_FOLDER - size + (old?.size ?? 0)
    if (arriving.size > free) throw new RangeError(`${call}: the folder would hold more than ${MOST_FOLDER} bytes`)
    if (count + arriving.count - (old ? 1 : 0) > MOST_FOLDER_FILES) throw new RangeError(`${call}: the folder holds ${MOST_FOLDER_FILES} files, the most it may`)
    return free
  }

  const own: Files = {
    async read(path) {
      const call = 'files.read()'
      const place = placed(path, call)
      const found = await disk(call, () => standing(place))
      if (!found) return null
      if (!found.isFile()) throw new TypeError(`${call}: that is a folder, not a file`)
      if (found.size > MOST_FILE) throw new RangeError(`${call}: ${found.size} bytes, and ${MOST_FILE} is the most one call carries`)
      return disk(call, () => readFile(place))
    },

    async write(path, bytes) {
      const call = 'files.write()'
      placed(path, call)
      if (bytes.length > MOST_FILE) throw new RangeError(`${call}: ${bytes.length} bytes, and ${MOST_FILE} is the most one file holds`)
      await own.put(path, part => disk(call, () => pour([bytes], part, { most: bytes.length })), call, bytes.length)
    },

    async put(path, fill, call = 'files.put()', size = 0) {
      const place = placed(path, call)
      const before = taken.get(root)
      const inFolder = <T>(work: () => Promise<T>) => oneByOne(root, () => {
        if (taken.get(root) !== before) throw new Error(`${call}: the folder has been removed`)
        return work()
      })
      const free = await room(place, call, { count: 1, size })
      const part = join(root, `${basename(place)}.${process.pid}-${++parts}.part`)
      await inFolder(() => disk(call, () => mkdir(root, { recursive: true })))
      try {
        const answer = await fill(part, free)
        await inFolder(async () => {
          // The part lies there by now and is weighed with the rest.
          await room(place, call, { count: 0, size: 0 })
          await disk(call, async () => {
            await mkdir(dirname(place), { recursive: true })
            renameSync(part, place)
          })
        })
        return answer
      } finally {
        await rm(part, { force: true }).catch(() => {})
      }
    },

    async list(path) {
      const call = 'files.list()'
      const place = path === '' ? root : placed(path, call)
      const found = await disk(call, () => standing(place))
      if (!found) return path === '' ? [] : null
      if (!found.isDirectory()) throw new TypeError(`${call}: that is a file, not a folder`)
      const entries = await disk(call, () => readdir(place, { withFileTypes: true }))
      const listed = await Promise.all(entries.map(async (entry): Promise<Listed[]> => {
        const { name } = entry
        if (entry.isDirectory()) return [{ name, kind: 'folder' }]
        if (path === '' && PART.test(name)) return []
        return [{ name, kind: 'file', size: (await stat(join(place, name)).catch(() => null))?.size ?? 0 }]
      }))
      return listed.flat().sort((a, b) => a.name < b.name ? -1 : 1)
    },

    async remove(path) {
      const call = 'files.remove()'
      const place = placed(path, call)
      const found = await disk(call, () => standing(place))
      if (!found) return false
      const size = (binned.get(root) ?? 0) + (found.isFile() ? found.size : (await disk(call, () => weigh(place))).size)
      if (size > MOST_BINNED) await disk(call, () => rm(place, { recursive: true, force: true }))
      else {
        await disk(call, () => ground.bin(place))
        binned.set(root, size)
      }
      return true
    },
  }
  return own
}

/** How many files lie in a folder and what they weigh. Parts that no running process writes any more go on the way. */
export async function weigh(root: string): Promise<{ count: number; size: number }> {
  const found = await readdir(root, { withFileTypes: true, recursive: true }).catch(error => {
    if (errorKind(error) === 'ENOENT') return []
    throw error
  })
  const weights: number[] = []
  const inner = found.filter(entry => entry.isFile())
  for (let at = 0; at < inner.length; at += AT_ONCE) {
    const together = await Promise.all(inner.slice(at, at + AT_ONCE).map(async ({ parentPath, name }) => {
      const file = join(parentPath, name)
      if (parentPath === root && isWreck(name) && await rm(file).then(() => true, () => false)) return []
      return [(await stat(file).catch(() => null))?.size ?? 0]
    }))
    weights.push(...together.flat())
  }
  return { count: weights.length, size: weights.reduce((sum, size) => sum + size, 0) }
}

function isWreck(name: string): boolean {
  const writer = PART.exec(name)
  if (!writer) return false
  try {
    process.kill(Number(writer[1]), 0)
    return false
  } catch (error) {
    return errorKind(error) === 'ESRCH'
  }
}

interface Pouring { most: number; tell?: (size: number) => void; call?: string }

/** Writes a body into a new file as it arrives, and flushes it. Past `most` bytes it throws. */
export async function pour(pieces: AsyncIterable<Uint8Array> | Iterable<Uint8Array>, part: string, { most, tell = () => {}, call = 'files.put()' }: Pouring): Promise<{ size: number; sha256: string }> {
  const file = await open(part, 'wx')
  try {
    const sum = createHash('sha256')
    let size = 0
    let told = -Infinity
    for await (const piece of pieces) {
      size += piece.length
      if (size > most) throw new RangeError(`${call}: more than ${most} bytes arrived`)
      sum.update(piece)
      await file.writeFile(piece)
      if (performance.now() - told < TELL_EVERY) continue
      told = performance.now()
      tell(size)
    }
    await file.sync()
    tell(size)
    return { size, sha256: sum.digest('hex') }
  } finally {
    await file.close()
  }
}
