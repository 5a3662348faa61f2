import { existsSync, mkdirSync, rmSync } from 'node:fs'
import { basename, isAbsolute, join, relative, resolve } from 'node:path'
import { checkName, LINE_MOST, MAX_NAME } from '../../common/names'
import { failed, messageOf, type Or, type ProjectSummary } from '../../common/records'
import { kindOf } from '../../common/volume'
import { isAway, makeFolder, writeJson } from '../files'
import { openPlace, put } from '../settings'
import { timeOf } from './backupname'
import { coverAddress } from './covers'
import { isRow, layFolder, readRow, refuse, unreadable } from './disk'
import { FIELD, stamp, text, timeIn, title, writeFields, type FieldTable, type Written } from './fields'
import { ground } from './ground'
import { changePaths, idOf, known, listedAs, pathKey, paths, same, standsAs } from './list'
import { volumesIn } from './volumes'

export const projectFile = (dir: string): string => join(dir, 'project.json')

/** What a window may write into `project.json`. */
const PROJECT_FIELDS: FieldTable = { name: title, author: text(LINE_MOST) }

/** The projects of the library, the one written in last first; those that cannot be read stand at the end. */
export function listProjects(): ProjectSummary[] {
  const { compare } = new Intl.Collator()
  return paths().map(readProject).sort((one, other) =>
    Number(one.broken !== null) - Number(other.broken !== null)
    || (one.broken === null ? other.modified - one.modified : compare(one.dir, other.dir)))
}

/** One project as its tile shows it. */
export function readProject(dir: string): ProjectSummary {
  const id = idOf(dir)
  const away = isAway(dir)
  const record = away ? null : readRow(projectFile(dir))
  if (!record) return { id, dir, broken: !away && existsSync(dir) ? 'unreadable' : 'missing' } as ProjectSummary
  const books = volumesIn(dir).filter(volume => kindOf(volume.record) === 'book')
  const own = coverAddress(dir, record.cover)
  return {
    id, dir,
    broken: null,
    name: typeof record.name === 'string' && record.name ? record.name.slice(0, MAX_NAME) : basename(dir),
    author: typeof record.author === 'string' ? record.author.slice(0, LINE_MOST) : '',
    books: books.length,
    cover: own ?? (books.length ? coverAddress(books[0].dir, books[0].record?.cover) : null),
    ownCover: own !== null,
    modified: timeIn(record.modified),
  }
}

/** Makes a project folder and takes it into the library. */
export function createProject(fields: unknown): Or<{ dir: string }> {
  const { name, author, parent } = isRow(fields) ? fields : {}
  const folder = String(name ?? '')
  const within = typeof parent === 'string' && isAbsolute(parent) ? parent : ''
  const fault = checkName(folder, { parent: within })
  if (fault) return { error: fault }
  if (!within || isAway(within)) return refuse('noParent')
  try {
    makeFolder(within)
  } catch (error) {
    return refuse('noParent', error)
  }
  const dir = join(within, folder)
  if (existsSync(dir)) return refuse('exists')
  const now = stamp()
  try {
    layFolder(dir, home => {
      mkdirSync(join(home, 'books'))
      writeJson(projectFile(home), { format: 1, name: folder, author: typeof author === 'string' ? author : '', created: now, modified: now })
    })
  } catch (error) {
    return refuse('write', error)
  }
  // An entry of this folder may be left over from a project that was moved away.
  const isLeft = (path: string) => pathKey(path) === pathKey(dir) && standsAs(path) === standsAs(dir)
  const written = changePaths(before => [...before.filter(path => !isLeft(path)), dir])
  if (!failed(written)) return { dir }
  rmSync(dir, { recursive: true, force: true })
  return written
}

/** Takes a folder that holds a project into the library; one that is there already answers as it is listed. */
export function addProject(dir: unknown): Or<{ dir: string; duplicate?: true }> {
  if (!holdsProject(dir)) return refuse('noProject')
  const listed = listedAs(dir)
  if (listed !== undefined) return { dir: listed, duplicate: true }
  const written = changePaths(before => [...before, dir])
  if (failed(written)) return written
  becomeOwn(dir)
  return { dir }
}

/** A backup that the author takes in is a project like any other from now on. By when it was made, no tidying takes it for a copy. */
function becomeOwn(dir: string): void {
  const file = projectFile(dir)
  const record = timeOf(basename(resolve(dir))) === null ? null : readRow(file)
  try {
    if (record) writeJson(file, { ...record, created: stamp() })
  } catch (error) {
    console.warn(`A backup stays one: ${messageOf(error)}`)
  }
}

const holdsProject = (dir: unknown): dir is string => typeof dir === 'string' && dir !== '' && !isAway(dir) && existsSync(projectFile(dir))

/** Whether a folder of that name stands in the parent already; asked while a name is typed. */
export function folderTaken(parent: unknown, name: unknown): boolean {
  return typeof parent === 'string' && !isAway(parent) && !checkName(String(name ?? ''), { parent }) && existsSync(join(parent, String(name)))
}

export function setProject(dir: unknown, fields: unknown): Or<Written> {
  if (!known(dir)) return refuse('unknown')
  if (!isRow(fields)) return FIELD
  const record = readRow(projectFile(dir))
  return record ? writeFields(projectFile(dir), record, PROJECT_FIELDS, fields) : unreadable(projectFile(dir))
}

/** Names a project anew; its folder keeps its own name. */
export function renameProject(dir: string, name: string): Or<{ dir: string; name: string }> {
  const written = setProject(dir, { name })
  return failed(written) ? written : { dir, name }
}

/** Takes a project out of the library, its folder to the recycle bin only where that is asked for. */
export async function removeProject(dir: unknown, toTrash: unknown): Promise<Or<{ dir: string; trashed: boolean }>> {
  if (!known(dir)) return refuse('unknown')
  const trashed = Boolean(toTrash)
  const listed = listedAs(dir)
  try {
    if (trashed) await ground.system.bin(dir)
  } catch (error) {
    return refuse('trash', error)
  }
  // No step where the folder went: its entry alone brings nothing back out of the bin.
  const written = changePaths(before => before.filter(path => path !== listed), !trashed)
  return failed(written) ? written : { dir, trashed }
}

/** Points the entry of a project that was moved at its new folder. */
export function relocateProject(oldDir: unknown, newDir: unknown): Or<{ dir: string }> {
  if (!known(oldDir)) return refuse('unknown')
  if (!holdsProject(newDir)) return refuse('noProject')
  const listed = listedAs(oldDir)
  const written = changePaths(before => {
    const others = before.filter(path => path !== listed)
    return others.some(path => same(path, newDir)) ? others : before.map(path => path === listed ? newDir : path)
  })
  if (failed(written)) return written
  becomeOwn(newDir)
  const { project, book } = openPlace()
  if (project !== null && same(project, oldDir)) {
    put({ lastPlace: { project: newDir, book: book && join(newDir, relative(project, book)) } }, false)
  }
  return { dir: newDir }
}
