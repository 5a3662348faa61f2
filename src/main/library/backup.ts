import { constants, existsSync, lstatSync, readdirSync, readFileSync, realpathSync } from 'node:fs'
import { cp, lstat, rename, rm, statfs, writeFile } from 'node:fs/promises'
import { basename, dirname, join, relative, resolve, sep } from 'node:path'
import { messageOf, type Or } from '../../common/records'
import { CHAPTER_MOST, errorKind, isAway, makeFolderLater, PICTURE_MOST, readLater, renameSync, RECORD_MOST, whileThere } from '../files'
import { stampOf, timeOf, two } from './backupname'
import { isRow, namesIn, refuse } from './disk'
import { hooks } from './hooks'
import { known } from './list'
import { projectFile } from './projects'
import { volumesIn } from './volumes'

// A backup is a whole copy of the project folder, named after the minute it was taken. All files that are written
// anew while the author works are read in one go, so that the copy is one state of the project; laying them down on
// what may be a slow drive then holds nobody up.

export interface Plan { markdown: boolean; text: boolean }

const HOMES = { md: 'markdown', txt: 'text' } as const
const HOUR = 3_600_000
const DAY = 24 * HOUR
/** For a folder that a file manager or a scanner still holds. */
const GONE = { recursive: true, force: true, maxRetries: 3, retryDelay: 50 } as const

/** The folder that holds a project's backups. */
const homeOf = (dir: string, backupDir: string): string => join(backupDir, basename(resolve(dir)))

/** Whether a project's backups would lie in the project itself, each holding all the ones before. */
export function backsUpIntoItself(dir: string, backupDir: string): boolean {
  return !isAway(backupDir) && (realKey(homeOf(dir, backupDir)) + sep).startsWith(realKey(dir) + sep)
}

/** The path with its links followed, as far as it stands. */
function realKey(path: string): string {
  try {
    return realpathSync(path).toLowerCase()
  } catch {
    const parent = dirname(path)
    return parent === path ? path.toLowerCase() : join(realKey(parent), basename(path).toLowerCase())
  }
}

/** A name no backup has. Within one minute the seconds only ever rise, so a later backup never has an earlier name. */
function freeName(home: string, now: Date): string | null {
  const stamp = stampOf(now)
  const standing = namesIn(home).filter(name => name.startsWith(stamp) && timeOf(name) !== null)
  if (!standing.length) return stamp
  const highest = Math.max(...standing.map(name => name === stamp ? -1 : Number(name.slice(-2))))
  const second = Math.max(now.getSeconds(), highest + 1)
  return second < 60 ? `${stamp}-${two(second)}` : null
}

/** Only its name makes a folder a backup. Under this one, a copy that is broken off is never taken for one. */
const temporaryOf = (folder: string) => `${folder}.${process.pid}.tmp`
/** The same for one that is being deleted. What refuses to go is tried again at each tidying, on whichever device. */
const GOING = '.gone.tmp'

/** Copies a project into the folder for backups and answers where the copy lies. */
export async function snap(dir: unknown, backupDir: string, plan: Plan): Promise<Or<{ folder: string }>> {
  if (!known(dir)) return refuse('unknown')
  try {
    return await whileThere(backupDir, () => copyInto(dir, backupDir, plan))
  } catch (error) {
    return refuse('write', error)
  }
}

async function copyInto(dir: string, backupDir: string, plan: Plan): Promise<Or<{ folder: string }>> {
  if (backsUpIntoItself(dir, backupDir)) return refuse('inside')
  const home = homeOf(dir, backupDir)
  const name = freeName(home, new Date())
  if (name === null) return refuse('busy')
  const folder = join(home, name)
  const temporary = temporaryOf(folder)
  try {
    await rm(temporary, GONE)
    await copyProject(resolve(dir), temporary)
    await layTexts(dir, temporary, plan)
    renameSync(temporary, folder)
    return { folder }
  } catch (error) {
    await rm(temporary, GONE).catch(() => {})
    return refuse(errorKind(error) === 'ENOSPC' ? 'full' : 'write', error)
  }
}

/** The most that is held in memory to be one state, in bytes. No author's texts weigh as much; what a stranger's have beyond it is copied like pictures. */
const STATE_MOST = 512 * 1024 * 1024

async function copyProject(dir: string, target: string): Promise<void> {
  const folders = ['']
  const state: [path: string, bytes: Uint8Array][] = []
  const rest: string[] = []
  let held = 0
  for (const entry of readdirSync(dir, { recursive: true, withFileTypes: true })) {
    const path = relative(dir, join(entry.parentPath, entry.name))
    if (path.split(sep).some(name => name.endsWith('.tmp'))) continue
    const size = entry.isFile() && entry.name.endsWith('.json') ? lstatSync(join(dir, path)).size : Infinity
    if (entry.isDirectory()) folders.push(path)
    else if (size <= CHAPTER_MOST && (held += size) <= STATE_MOST) state.push([path, readFileSync(join(dir, path))])
    // A pipe or a device holds nothing that could be copied.
    else if (entry.isFile() || entry.isSymbolicLink()) rest.push(path)
  }
  for (const path of folders) await makeFolderLater(join(target, path))
  for (const [path, bytes] of state) await writeFile(join(target, path), bytes)
  for (const path of rest) await copyRest(join(dir, path), join(target, path))
}

/** The bytes a drive still takes. A file can claim any size and take no room itself; its copy would fill the drive on which the author writes. */
async function roomAt(folder: string): Promise<number> {
  const { bavail, bsize } = await statfs(folder)
  return bavail * bsize
}

/** Pictures never change under their name. One that has gone since, like a cover replaced by another, is no loss. */
async function copyRest(source: string, target: string): Promise<void> {
  try {
    const { size } = await lstat(source)
    if (size > PICTURE_MOST && size > await roomAt(dirname(target))) throw Object.assign(new Error(`there is no room for ${size} bytes, '${source}'`), { code: 'ENOSPC' })
    await cp(source, target, { recursive: true, verbatimSymlinks: true, mode: constants.COPYFILE_FICLONE })
  } catch (error) {
    if (errorKind(error) !== 'ENOENT' || existsSync(source)) throw error
  }
}

/** Lays the reading copies beside the project's own files: a folder a format, in it one a volume. */
async function layTexts(dir: string, target: string, { markdown, text }: Plan): Promise<void> {
  const formats = [markdown && 'md' as const, text && 'txt' as const].filter(format => format !== false)
  for (const volume of formats.length ? volumesIn(dir) : []) {
    for await (const { format, name, text } of hooks.chapterTexts(volume.dir, formats)) {
      const home = join(target, HOMES[format], volume.folder)
      await makeFolderLater(home)
      await writeFile(join(home, name), text)
    }
  }
}

interface Backup { name: string; at: number }

/**
 * Deletes the backups of a project that are too many or too old, for good, and answers their names. The one just
 * taken always stays, whatever the clock says: a journey west makes it older than the others by name.
 */
export async function tidy(dir: string, backupDir: string, fresh: string, sweep: 'count' | 'age', limit: number): Promise<string[]> {
  const home = homeOf(dir, backupDir)
  const others = (await backupsOf(dir, home)).filter(({ name }) => name !== fresh)
  const old = sweep === 'age' ? outdated(others, limit * DAY) : others.slice(limit - 1)
  const unremoved = (error: unknown) => console.warn(`A backup folder could not be removed: ${messageOf(error)}`)
  for (const { name } of old) await rename(join(home, name), join(home, name + GOING)).catch(unremoved)
  const going = namesIn(home).filter(name => name.endsWith(GOING) && timeOf(name.slice(0, -GOING.length)) !== null)
  for (const name of going) await rm(join(home, name), GONE).catch(unremoved)
  return old.map(({ name }) => name)
}

/**
 * A project's own backups, newest first. Another project whose folder bears the same name keeps its own here too, and
 * one that the author took into the library is a project by now.
 */
async function backupsOf(dir: string, home: string): Promise<Backup[]> {
  const created = await createdIn(dir)
  const backups: Backup[] = []
  for (const name of namesIn(home)) {
    const at = timeOf(name)
    const folder = join(home, name)
    if (at !== null && created !== null && !known(folder) && await createdIn(folder) === created) backups.push({ name, at })
  }
  return backups.sort((one, other) => other.at - one.at)
}

/** When the project in a folder was made, which tells it from every other; null where that does not read. */
async function createdIn(dir: string): Promise<string | null> {
  try {
    const record: unknown = JSON.parse(String(await readLater(projectFile(dir), RECORD_MOST)))
    return isRow(record) && typeof record.created === 'string' ? record.created : null
  } catch {
    return null
  }
}

/** Beyond the reach, and all but one of an hour after the first hour, and of a day after the first day; newest first. */
function outdated(backups: Backup[], reach: number): Backup[] {
  const now = Date.now()
  const kept = new Set<string>()
  return backups.filter(({ at }) => {
    const age = now - at
    if (age > reach) return true
    if (age <= HOUR) return false
    const span = age <= DAY ? `hour ${Math.floor(at / HOUR)}` : `day ${Math.floor(at / DAY)}`
    if (kept.has(span)) return true
    kept.add(span)
    return false
  })
}
