import { dirname, isAbsolute, resolve } from 'node:path'
import type { Manifest } from '../../../common/addons'
import { errorKind } from '../../files'
import { refuse } from '../../library/disk'
import { fromDisk, load, type Archive } from './fetching'
import { addonsFolder, folderOf, ground, stands } from './ground'
import { mendInstalls } from './mending'
import { CODES, needsIn, newer, readManifest, type Refusal } from './manifest'
import { placeOf, shown } from './places'
import { checkArchive, sealFits } from './seal'
import { programVersion, readOne, usable } from './shelf'
import { asksMore, entries, entryOf } from './switches'

// The first half of the road by which an add-on comes in. Everything a stranger's archive can be judged by is judged here,
// before a byte of it touches the disk, and the archive is held until the author has answered.

/**
 * An update's: the version the author agreed to, the one that stands, whether the permissions must be shown again, and whether it
 * is the older of the two.
 */
type Replacing = { at: string | null; version: string | null; grew: boolean; older: boolean }

export type Offer = {
  ticket: number
  name: string
  manifest: Manifest
  from: Archive['from']
  /** A seal was judged, and held. */
  sealed: boolean
  replacing: Replacing | null
  /** Whether the author must be shown what the add-on may do, and agree. */
  asks: boolean
}

/** An offer with the files it lays, by their path within the add-on's folder. */
interface Held extends Offer {
  files: [path: string, bytes: Uint8Array][]
  /** The archive, where it lies in the folder of add-ons itself: it goes once the add-on stands. */
  source: string | null
}
export interface Refused { error: Refusal & { repo?: string }; manifest?: Manifest | null }

const MOST_MANIFEST = 64 * 1024
/** An archive is kept in memory no longer than this, in ms. */
const OFFER_STANDS = 10 * 60_000

let running = false
/** One archive comes in at a time: two of one add-on would share a folder on their way. */
export async function alone<T>(work: () => Promise<T>): Promise<T | Refused> {
  if (running) return refuse('busy')
  running = true
  try {
    mendInstalls()
    return await work()
  } catch (error) {
    // A disk that will not even say what lies there.
    if (errorKind(error) === undefined) throw error
    return refuse('disk', error)
  } finally {
    running = false
  }
}

let held: (Held & { timer: NodeJS.Timeout }) | null = null
let offers = 0

function letGo(): void {
  clearTimeout(held?.timer)
  held = null
}

/** Hands the held archive out; its ticket is spent then, whatever follows. */
export function take(ticket: unknown): Held | null {
  const offer = held?.ticket === ticket ? held : null
  if (offer) letGo()
  return offer
}

/** The add-on that the held archive brings. */
export const offeredBy = (ticket: unknown): string | null => held !== null && held.ticket === ticket ? held.name : null

/** Fetches and judges an archive: an add-on's by its id, else the one at a path on this disk. */
export async function inspect(url: unknown, name: unknown = null, stopped?: AbortSignal): Promise<{ offer: Offer } | Refused> {
  if (name !== null && !usable(name)) return { error: { code: CODES.name, field: 'name' } }
  return alone(async () => {
    if (name === null && !(typeof url === 'string' && isAbsolute(url) && /\.zip$/i.test(url))) return refuse('broke')
    const archive = await (name === null ? fromDisk(url as string) : load(name, stopped))
    if ('error' in archive) return archive
    const judged = judge(archive, name)
    if ('error' in judged) return judged
    letGo()
    const source = name === null && resolve(dirname(url as string)) === resolve(addonsFolder()) ? url as string : null
    held = { ...judged, source, ticket: ++offers, timer: setTimeout(letGo, OFFER_STANDS).unref() }
    const { ticket, manifest, from, sealed, replacing, asks } = held
    return { offer: { ticket, name: held.name, manifest, from, sealed, replacing, asks } }
  })
}

function judge({ files, links, repo, from }: Archive, wanted: string | null): Omit<Held, 'ticket' | 'source'> | Refused {
  const root = rootOf([...files.keys()])
  if (root === null) return { error: { code: CODES.noManifest, repo } }
  const below = [...files].filter(([path]) => path.startsWith(root)).map(([path, bytes]): [string, Uint8Array] => [path.slice(root.length), bytes])
  const isLink = (path: string) => links.has(root + path)

  const seal = ground.seals ? checkArchive(new Map(below.map(([path, bytes]) => [path, isLink(path) ? null : bytes])), 'desktop') : null
  if (seal && !seal.ok) return { error: { code: seal.code } }
  const json = files.get(`${root}addon.json`)!
  if (json.length > MOST_MANIFEST) return { error: { code: CODES.form } }
  const reading = readManifest(Buffer.from(json).toString(), programVersion(), ground.speaking())
  if (!reading.ok) return { error: reading.error, manifest: reading.manifest ?? null }
  const { manifest } = reading
  const fits = seal ? sealFits(seal.seal, manifest) : null
  if (fits && !fits.ok) return { error: { code: fits.code } }
  const { id: name } = manifest
  if (!usable(name)) return { error: { code: CODES.name, field: 'id' } }
  if (wanted !== null && name !== wanted) return { error: { code: CODES.mismatch, field: wanted } }

  const replacing = stands(folderOf(name)) ? replacedOne(manifest, from) : null
  const stray = strayIn(below.map(([path]) => path), folderOf(name), isLink)
  if (stray !== undefined) return { error: { code: CODES.entry, field: shown(stray) } }
  return { name, manifest, from, sealed: seal !== null, replacing, asks: !replacing || replacing.grew, files: below }
}

/** Where in an archive the add-on lies: at its top, or in the one folder that everything was wrapped in; else null. */
function rootOf(paths: string[]): string | null {
  if (paths.includes('addon.json')) return ''
  const wrapped = paths.filter(path => /^[^/]+\/addon\.json$/.test(path))
  return wrapped.length === 1 ? wrapped[0].slice(0, -'addon.json'.length) : null
}

/** A path as systems that ignore case compare it. Some take letters for one that differ in lower case, such as ſ and s. */
const plain = (path: string): string => path.normalize('NFC').toLowerCase().toUpperCase()

/** The first entry that cannot be laid down: one that leads out, a link, one within a file, or a second one of a name. */
function strayIn(paths: string[], folder: string, isLink: (path: string) => boolean): string | undefined {
  const files = new Set(paths.map(plain))
  const seen = new Set<string>()
  return paths.find(path => {
    if (!placeOf(folder, path) || isLink(path)) return true
    const name = plain(path)
    const twice = seen.has(name)
    seen.add(name)
    return twice || name.split('/').some((_, depth, parts) => depth > 0 && files.has(parts.slice(0, depth).join('/')))
  })
}

/**
 * What an update would replace. Its permissions are shown again unless the author has agreed to all of them, for an add-on
 * out of the catalogue and for one that comes from there now: a stranger's archive may carry any id.
 */
function replacedOne({ id, needs, version }: Manifest, from: Archive['from']): Replacing {
  const standing = readOne(id).manifest
  const held = entries()
  const entry = entryOf(held, id)
  const agreed = standing && entry.at === standing.version && entry.from === 'catalog' && from === 'catalog' && !asksMore(held, id, standing.needs)
    ? needsIn(standing) : null
  return { at: entry.at, version: standing?.version ?? null, grew: !agreed || needs.some(({ need }) => !agreed.includes(need)), older: standing ? newer(standing.version, version) : false }
}
