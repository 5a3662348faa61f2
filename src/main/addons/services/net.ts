import { errorKind } from '../../files'
import { MOST_FILE, pour, type Files } from '../packages/files'
import { inTurn } from './netturns'

export { downloadForm, form } from './netforms'
export { AT_ONCE, inTurn } from './netturns'

// The one road to the internet for add-ons, and for the word lists of the program. Every hop is https, and nothing goes
// out but by a call. What did not arrive is thrown with a fixed word in its message, never answered as something empty.

/** The most an answer, a request or a downloaded file holds. */
export const MOST = MOST_FILE
/** How long one fetch may take with all its redirects and its body, in ms. */
const WHOLE_MS = 20 * 60_000
const MOST_HOPS = 20
const MOVED = [301, 302, 303, 307, 308]

const FETCH = 'net.fetch()'
const DOWNLOAD = 'net.download()'

/** Hears each request before it goes out. */
export type Tell = (request: string) => void

/** An address as it may stand in a log: keys and passwords ride in what is left out. */
export function sayable(address: unknown): string {
  const { protocol, host, pathname } = URL.canParse(String(address)) ? new URL(String(address)) : {} as Partial<URL>
  // Anything else may be a password that was put in the wrong place.
  if (protocol !== 'https:' && protocol !== 'http:') return 'no web address'
  return `${protocol}//${host}${pathname}`
}

/** What a call failed with, as it may stand there too: an address that is none is quoted in its refusal. */
export const sayableFault = (message: string): string => message.replace(/(?<=^net\.\w+\(\): ).* is no address$/s, 'that is no address')

/** What a failed request says of itself. The client's own message is only that it failed; the reason lies beneath. */
export function wordOf(error: unknown): string {
  const { message, cause } = error as Error
  return errorKind(cause) ?? ((cause as Error | undefined)?.message || message)
}

function judged(call: string, address: unknown, base?: URL): URL {
  if (!URL.canParse(String(address), base?.href)) throw new TypeError(`${call}: ${JSON.stringify(address)} is no address`)
  const url = new URL(String(address), base)
  if (url.protocol !== 'https:') {
    throw new TypeError(`${call}: ${base ? `a redirect to ${url.protocol} is refused, every hop is https:` : `only https: addresses, not ${url.protocol}`}`)
  }
  if (url.username || url.password) throw new TypeError(`${call}: an address with a user or a password in it is refused; send it in a header`)
  return url
}

/** What this road refuses begins with the call it belongs to; nothing that the wire or the disk says does. */
const isRefusal = (error: unknown, call: string): boolean => (error as Error).message.startsWith(`${call}:`)

interface Sent { method: string; headers: Headers; body: Uint8Array<ArrayBuffer> | null }

/** Follows an address to its answer, whose body is unread. */
async function hops(call: string, from: URL, first: Sent, signal: AbortSignal, tell: Tell): Promise<Response> {
  let url = from
  let sent = first
  for (let hop = 0; ; hop++) {
    signal.throwIfAborted()
    tell(`${sent.method} ${sayable(url)}`)
    const answer = await fetch(url, { ...sent, redirect: 'manual', signal })
    const next = MOVED.includes(answer.status) ? answer.headers.get('location') : null
    if (next === null) return answer
    await answer.body?.cancel()
    if (hop === MOST_HOPS) throw new Error(`${call}: more than ${MOST_HOPS} redirects`)
    const to = judged(call, next, url)
    sent = carriedOn(sent, answer.status, to.origin !== url.origin)
    url = to
  }
}

/** What says who is asking goes to the site it was meant for, and to no other. */
const PERSONAL = ['authorization', 'proxy-authorization', 'cookie', 'host']
const OF_A_BODY = ['content-type', 'content-length', 'content-encoding', 'content-language', 'content-location']

function carriedOn({ method, headers, body }: Sent, status: number, elsewhere: boolean): Sent {
  const asks = status === 303 ? method !== 'HEAD' : (status === 301 || status === 302) && method === 'POST'
  const kept = new Headers(headers)
  for (const name of [...elsewhere ? PERSONAL : [], ...asks ? OF_A_BODY : []]) kept.delete(name)
  return asks ? { method: 'GET', headers: kept, body: null } : { method, headers: kept, body }
}

/** The client of the network gives up after five minutes of silence. */
const SILENT = ['UND_ERR_HEADERS_TIMEOUT', 'UND_ERR_BODY_TIMEOUT']

function inWords(call: string, error: unknown): Error {
  const word = wordOf(error)
  return new Error(SILENT.includes(word) ? `${call}: timeout: nothing arrived for too long (${word})` : `${call}: offline: ${word}`)
}

const lengthOf = (answer: Response): number | null => Number(answer.headers.get('content-length')) || null

export interface Fetched { status: number; headers: Record<string, string>; body: Buffer }
interface Fetching { method?: string; headers?: Record<string, string>; body?: Uint8Array<ArrayBuffer> | null; most?: number; stopped?: AbortSignal | null }

/** One request, answered whole; a status such as 404 is an answer. */
export async function reach(address: unknown, { method = 'GET', headers = {}, body = null, most = MOST, stopped = null }: Fetching = {}, tell: Tell = () => {}): Promise<Fetched> {
  const url = judged(FETCH, address)
  if (body && body.length > most) throw new RangeError(`${FETCH}: the body is ${body.length} bytes, and ${most} is the most`)
  const whole = Number(process.env.CALVENOR_NET_WAIT) || WHOLE_MS
  const deadline = AbortSignal.timeout(whole)
  try {
    const answer = await hops(FETCH, url, { method, headers: new Headers(headers), body }, stopped ? AbortSignal.any([deadline, stopped]) : deadline, tell)
    return { status: answer.status, headers: Object.fromEntries(answer.headers), body: await bodyOf(answer, most) }
  } catch (error) {
    if (isRefusal(error, FETCH)) throw error
    if (stopped?.aborted) throw new Error(`${FETCH}: stopped before the answer came`)
    throw deadline.aborted ? new Error(`${FETCH}: timeout: the call took more than ${whole / 1000} s`) : inWords(FETCH, error)
  }
}

async function bodyOf(answer: Response, most: number): Promise<Buffer> {
  // An answer to a HEAD claims the length of what it does not carry.
  if (!answer.body) return Buffer.alloc(0)
  const claimed = lengthOf(answer) ?? 0
  if (claimed > most) {
    await answer.body.cancel()
    throw new RangeError(`${FETCH}: the answer claims ${claimed} bytes, and ${most} is the most`)
  }
  const pieces: Uint8Array[] = []
  let size = 0
  for await (const piece of answer.body) {
    size += piece.length
    if (size > most) throw new RangeError(`${FETCH}: the answer is larger than ${most} bytes`)
    pieces.push(piece)
  }
  return Buffer.concat(pieces)
}

/** `ended` answers whether the download ended without its file. */
interface Running { stop: AbortController; ended: Promise<boolean> }
/** By caller and then by path, in lower case: some systems take two spellings for one file. */
const downloads = new Map<string, Map<string, Running>>()
const keyOf = (path: unknown): string => String(path).toLowerCase()

interface Downloading {
  folder: Files
  path: string
  who: string
  sha256?: string
  stopped?: AbortSignal | null
  /** How much has arrived, of how much where the answer said so. */
  tell?: (loaded: number, total: number | null) => void
}

/** Lays the body of an address into a caller's folder as it arrives. What stood at the path stays until the new file is whole. */
export async function download(address: unknown, given: Downloading, tell: Tell = () => {}): Promise<{ size: number; sha256: string }> {
  const url = judged(DOWNLOAD, address)
  const { who, path, stopped } = given
  const key = keyOf(path)
  const own = downloads.get(who) ?? new Map<string, Running>()
  if (own.has(key)) throw new Error(`${DOWNLOAD}: ${JSON.stringify(path)} is being downloaded already`)
  const stop = new AbortController()
  const signal = stopped ? AbortSignal.any([stop.signal, stopped]) : stop.signal
  const work = inTurn(`download ${who}`, () => laidDown(url, given, signal, tell), signal)
  own.set(key, { stop, ended: work.then(() => false, () => true) })
  downloads.set(who, own)
  try {
    return await work
  } catch (error) {
    if (signal.aborted) throw new Error(`${DOWNLOAD}: stopped before the file was whole`)
    if (isRefusal(error, DOWNLOAD)) throw error
    throw (error as NodeJS.ErrnoException).syscall ? new Error(`${DOWNLOAD}: the disk refused: ${errorKind(error) ?? 'unknown'}`) : inWords(DOWNLOAD, error)
  } finally {
    own.delete(key)
    if (!own.size) downloads.delete(who)
  }
}

function laidDown(url: URL, { folder, path, sha256, tell: progress = () => {} }: Downloading, signal: AbortSignal, tell: Tell): Promise<{ size: number; sha256: string }> {
  return folder.put(path, async (part, room) => {
    const answer = await hops(DOWNLOAD, url, { method: 'GET', headers: new Headers(), body: null }, signal, tell)
    const total = lengthOf(answer)
    const refusal = refusalOf(answer, total ?? 0, room)
    if (refusal) {
      await answer.body?.cancel()
      throw refusal
    }
    const laid = await pour(answer.body ?? [], part, { most: Math.min(room, MOST), tell: loaded => progress(loaded, total), call: DOWNLOAD })
    if (sha256 && laid.sha256 !== sha256) throw new Error(`${DOWNLOAD}: sha256: the file arrived as ${laid.sha256}, not ${sha256}; nothing was laid down`)
    return laid
  }, DOWNLOAD)
}

function refusalOf({ ok, status }: Response, claimed: number, room: number): Error | null {
  if (!ok) return new Error(`${DOWNLOAD}: status ${status}: nothing was laid down`)
  if (claimed > MOST) return new RangeError(`${DOWNLOAD}: the file claims ${claimed} bytes, and ${MOST} is the most one file holds`)
  return claimed > room ? new RangeError(`${DOWNLOAD}: the file claims ${claimed} bytes, and the folder has room for ${room}`) : null
}

/** Stops a download; true once it has let go of its path without its file, false where there was none or it was whole first. */
export async function stopDownload(who: string, path: string): Promise<boolean> {
  const running = downloads.get(who)?.get(keyOf(path))
  running?.stop.abort()
  return running ? running.ended : false
}

/** Fulfilled once every download of a caller has let go of its file. */
export const downloadsDone = async (who: string): Promise<void> =>
  void await Promise.all([...downloads.get(who)?.values() ?? []].map(({ ended }) => ended))
