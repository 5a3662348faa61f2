import { join } from 'node:path'
import { sourceKey, sourceSane, type Source } from '../../common/cite'
import { messageOf } from '../../common/records'
import { heldIn, writeJson } from '../files'
import { isRow } from './disk'
import { known } from './list'

// The sources a project cites, in one file beside its record, for all of its volumes. It is read anew for every question:
// a sync client may have brought another one a moment ago.

const FORMAT = 1
const { compare } = new Intl.Collator('de')

/** One citation of a source. */
export type CitedIn = { book: string; chapter: string; source: string }

interface Listed {
  sources: Source[]
  /** Entries this build does not know, from a later one: kept as they stand. */
  strange: unknown[]
}

/** What the file lists; null where it cannot be read as such, and then nothing is written over it. */
function listed(file: string, toWrite = false): Listed | null {
  const held = heldIn(file, toWrite)
  if (held === undefined) return { sources: [], strange: [] }
  if (!isRow(held)) return null
  const { format, sources = [] } = held
  if ((typeof format === 'number' && format > FORMAT) || !Array.isArray(sources)) return null
  const read = sources.map(entry => ({ entry, source: sourceSane(entry) }))
  return { sources: read.flatMap(({ source }) => source ?? []), strange: read.filter(({ source }) => !source).map(({ entry }) => entry) }
}

const sourcesFile = (dir: string) => join(dir, 'sources.json')

function write(file: string, { sources, strange }: Listed): boolean {
  const sorted = sources.toSorted((a, b) => compare(sourceKey(a), sourceKey(b)) || (a.id < b.id ? -1 : 1))
  try {
    writeJson(file, { format: FORMAT, sources: [...sorted, ...strange] })
    return true
  } catch (error) {
    console.error(`${file} is not writable: ${messageOf(error)}`)
    return false
  }
}

export function listSources(dir: unknown): Source[] {
  return known(dir) ? listed(sourcesFile(dir))?.sources ?? [] : []
}

/** Lays a source into the project's file, in the place of the one with its id. Null where there is nothing to do. */
export function saveSource(dir: unknown, raw: unknown): boolean | null {
  const source = sourceSane(raw)
  if (!known(dir) || !source) return null
  const file = sourcesFile(dir)
  const all = listed(file, true)
  return all !== null && write(file, { ...all, sources: [...all.sources.filter(({ id }) => id !== source.id), source] })
}

/** Takes a source out, unless one of the spots names it: those come back then. */
export function dropSource(dir: unknown, id: unknown, spots: readonly CitedIn[] = []): boolean | null | { used: CitedIn[] } {
  if (!known(dir)) return null
  const file = sourcesFile(dir)
  const all = listed(file, true)
  if (!all) return false
  const left = all.sources.filter(source => source.id !== id)
  if (left.length === all.sources.length) return null
  const used = Array.isArray(spots) ? spots.filter(spot => spot?.source === id) : []
  return used.length ? { used } : write(file, { ...all, sources: left })
}
