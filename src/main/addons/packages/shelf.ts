import { existsSync, readdirSync, statSync, type Dirent } from 'node:fs'
import { join } from 'node:path'
import { isAddonId, type Manifest } from '../../../common/addons'
import type { Fall, Or } from '../../../common/records'
import { errorKind, readRegular } from '../../files'
import { refuse } from '../../library/disk'
import { addonsFolder, folderOf, ground } from './ground'
import { CODES, readManifest, type Reading, type Refusal } from './manifest'
import { isDevice } from './places'
import { asksMore, entries, entryOf, fallOf, type Entries, type Entry } from './switches'

// Which add-ons there are. Nothing is held: a folder laid by hand, a manifest edited in place and a switch turned by
// another program count at the next question.

/** Whether an id can name an add-on's folder. Windows lays down a folder that is named like a device, and never bins it. */
export const usable = (id: unknown): id is string => typeof id === 'string' && isAddonId(id) && !isDevice(id)

/** An add-on's folder, whether the add-on runs or not; `error` says why it does not. */
export interface ShelfRow extends Entry {
  name: string
  /** Nobody installed it: whoever writes it laid its folder here. */
  dev: boolean
  /** Switched on, and yet it stands still: its files ask for more than the author has agreed to. */
  grew?: boolean
  fell?: Fall
  verified: boolean
  manifest: Manifest | null
  error: Refusal | null
}

/** The names of the add-ons' folders. Throws where they cannot be listed: that is no empty shelf. */
export function folders(): string[] {
  try {
    return readdirSync(addonsFolder(), { withFileTypes: true }).filter(isFolder).map(({ name }) => name).filter(name => !name.endsWith('.part')).sort()
  } catch (error) {
    if (errorKind(error) === 'ENOENT') return []
    throw error
  }
}

const isFolder = (entry: Dirent): boolean => entry.isDirectory() || (entry.isSymbolicLink() && leadsToFolder(folderOf(entry.name)))

function leadsToFolder(link: string): boolean {
  try {
    return statSync(link).isDirectory()
  } catch {
    return false
  }
}

const MOST_MANIFEST = 1024 * 1024

/** The manifest of an installed add-on. */
export function readOne(id: string): Reading {
  let text: string
  try {
    // Whoever lays a folder here by hand may have it from a stranger.
    text = readRegular(join(folderOf(id), 'addon.json'), MOST_MANIFEST, true).toString()
  } catch {
    return { ok: false, error: { code: isOld(id) ? CODES.old : CODES.noJson } }
  }
  return readManifest(text, programVersion(), ground.speaking())
}

/** A program that cannot say which one it is runs nothing that asks for a later one. */
export const programVersion = (): string => /^\d+\.\d+\.\d+$/.test(ground.version) ? ground.version : '0.0.0'

/** Whether a folder was built for a version of the program that read another manifest. */
const isOld = (name: string): boolean => existsSync(join(folderOf(name), 'calvenor.json'))

/** A row for every folder. */
export function list(): Or<{ addons: ShelfRow[] }> {
  try {
    const held = entries()
    return { addons: folders().map(name => usable(name) ? rowOf(name, held, readOne(name)) : unusable(name)) }
  } catch (error) {
    return refuse('disk', error)
  }
}

export function rowOf(name: string, held: Entries, reading: Reading): ShelfRow {
  const entry = entryOf(held, name)
  const fell = entry.on ? null : fallOf(held, name)
  const grew = entry.on && reading.ok && asksMore(held, name, reading.manifest.needs)
  return {
    name, ...entry, ...grew && { on: false, grew }, ...fell && { fell }, dev: entry.from === null, verified: entry.from === 'catalog',
    manifest: reading.manifest ?? null, error: reading.ok ? null : reading.error,
  }
}

function unusable(name: string): ShelfRow {
  return { name, on: false, from: null, at: null, dev: false, verified: false, manifest: null, error: { code: isOld(name) ? CODES.old : CODES.name } }
}
