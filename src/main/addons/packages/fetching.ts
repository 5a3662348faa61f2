import { readFile, stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { messageOf, type Failure, type Or } from '../../../common/records'
import { isRow } from '../../../common/row'
import { unzip } from '../../files'
import { refuse } from '../../library/disk'
import { wordOf } from '../services/net'
import { CODES } from './manifest'

// An archive comes from the one download place that this build names, or off the author's disk. It is held in memory, so
// that nothing half-arrived ever lies anywhere. No address to fetch comes from a window or out of what was fetched.

/** The most an archive weighs, on the wire and on the disk, and the most the catalogue does. */
const MOST = 32 * 1024 * 1024
const MOST_CATALOG = 1024 * 1024
/** How long a request may take, in ms. An archive is fetched while no other can come in. */
const DEADLINE = 5 * 60_000

/** Where the catalogue lies, and where an add-on's archive does, `{tag}` standing for its id; '' where no place is named. */
export const catalogAddress = (): string => process.env.CALVENOR_ADDON_CATALOG ?? ''
const archiveAddress = (id: string): string => (process.env.CALVENOR_ADDON_ASSET ?? '').replaceAll('{repo}', '').replaceAll('{tag}', id)

/** The page that explains a refusal, `{code}` standing for its code; null where this build names none. */
export const codePage = (code: unknown): string | null =>
  (Object.values(CODES) as unknown[]).includes(code) && process.env.CALVENOR_ADDON_CODES?.replaceAll('{code}', code as string) || null

export interface Archive {
  files: Map<string, Uint8Array>
  /** Entries that are links on the system that packed them. */
  links: Set<string>
  /** What a refusal calls the archive. */
  repo: string
  from: 'catalog' | 'file'
}
/** `zip` is why the archive would not open. */
export interface Broke { error: Failure['error'] & { repo?: string; zip?: unknown } }

class TooLarge extends Error {}
const MISSING = 'HTTP 404'

/** The body of an address, held to `most` bytes by what the answer claims and by what arrives. */
async function grab(address: string, most: number, stopped?: AbortSignal): Promise<Buffer> {
  const wait = Number(process.env.CALVENOR_ADDON_WAIT)
  const late = AbortSignal.timeout(wait > 0 ? wait : DEADLINE)
  const answer = await fetch(address, { headers: { 'user-agent': 'Calvenor-Writing' }, signal: stopped ? AbortSignal.any([late, stopped]) : late })
  const claimed = Number(answer.headers.get('content-length')) || 0
  if (!answer.ok || !answer.body || claimed > most) {
    await answer.body?.cancel()
    if (answer.ok && answer.body) throw new TooLarge(`the answer claims ${claimed} bytes`)
    throw new Error(`HTTP ${answer.status}`)
  }
  const pieces: Uint8Array[] = []
  let size = 0
  for await (const piece of answer.body) {
    size += piece.length
    if (size > most) throw new TooLarge(`the answer is larger than ${most} bytes`)
    pieces.push(piece)
  }
  return Buffer.concat(pieces)
}

/** Fetches the newest archive of an add-on, unless that is given up. */
export async function load(id: string, stopped?: AbortSignal): Promise<Archive | Broke> {
  const address = archiveAddress(id)
  if (!address) return { error: { code: 'noRelease', repo: id } }
  try {
    return open(await grab(address, MOST, stopped), id, 'catalog')
  } catch (error) {
    if (stopped?.aborted) return { error: { code: 'stopped', repo: id } }
    const message = wordOf(error)
    if (error instanceof TooLarge) return { error: { code: CODES.tooLarge, repo: id, message } }
    return { error: message === MISSING ? { code: 'noRelease', repo: id } : { code: 'net', repo: id, message } }
  }
}

export async function fromDisk(path: string): Promise<Archive | Broke> {
  const repo = basename(path)
  try {
    const stats = await stat(path)
    if (!stats.isFile()) return { error: { code: 'disk', repo, message: `${repo} is not a file` } }
    return stats.size > MOST ? { error: { code: CODES.tooLarge, repo } } : open(await readFile(path), repo, 'file')
  } catch (error) {
    return { error: { code: 'disk', repo, message: messageOf(error) } }
  }
}

const ZIP_CODES: Record<string, string> = { tooMany: CODES.tooMany, tooBig: CODES.tooBig }

function open(bytes: Uint8Array, repo: string, from: Archive['from']): Archive | Broke {
  const opened = unzip(bytes)
  return 'error' in opened ? { error: { code: ZIP_CODES[opened.error.code] ?? 'zip', repo, zip: opened.error } } : { ...opened, repo, from }
}

/** What is on offer, unjudged. Where this build names no catalogue nobody is asked, and nothing is. */
export async function fetchCatalog(): Promise<Or<{ addons: unknown[] }>> {
  const address = catalogAddress()
  if (!address) return { addons: [] }
  let body: Buffer
  try {
    body = await grab(address, MOST_CATALOG)
  } catch (error) {
    const message = wordOf(error)
    return message === MISSING ? refuse('noCatalog') : refuse('net', message)
  }
  try {
    const catalog: unknown = JSON.parse(body.toString().replace(/^\uFEFF/, ''))
    return isRow(catalog) && Array.isArray(catalog.addons) ? { addons: catalog.addons } : refuse('form')
  } catch {
    return refuse('net', 'the catalog is not JSON')
  }
}
