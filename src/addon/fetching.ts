import { isRow } from '../common/row'
import { fewAtOnce } from './pace'

// The network and bytes as an add-on's code sees them, beside a page and in a worker process alike.

type Fn = (...args: any[]) => unknown
/** Asks the program for an act of this name. */
type Ask = (act: string, ...args: any[]) => Promise<any>

/** The program's bytes as an add-on knows them; anything else as it is. */
export function bufferOf(value: unknown): unknown {
  if (!(value instanceof Uint8Array)) return value
  const { buffer, byteOffset, byteLength } = value
  return byteLength === buffer.byteLength ? buffer : buffer.slice(byteOffset, byteOffset + byteLength)
}

const letters = new TextEncoder()
/** A text that becomes a file. As bytes the program only passes it on, however long it is. */
export const asBytes = (data: unknown): unknown => typeof data === 'string' ? letters.encode(data) : data

/** `mark` makes a name that no other call of this add-on has: every surface hears of every download. */
export function fetching(ask: Ask, mark: () => string) {
  const progress = new Map<unknown, Fn>()
  const [reads, fetches] = [fewAtOnce(), fewAtOnce()]

  async function download(address: unknown, path: unknown, options: unknown): Promise<unknown> {
    const { onProgress, ...rest } = isRow(options) ? options : {}
    if (onProgress !== undefined && typeof onProgress !== 'function') throw new TypeError('addon.net.download() wants onProgress as a function of { loaded, total }')
    // A function cannot cross. As null its field arrives, and is refused by its name.
    const crossing = isRow(options) ? Object.fromEntries(Object.entries(rest).map(([name, value]) => [name, typeof value === 'function' ? null : value]))
      : typeof options === 'function' ? null : options
    const call = mark()
    if (onProgress) progress.set(call, onProgress as Fn)
    try {
      return await ask('netDownload', address, path, crossing, call)
    } finally {
      progress.delete(call)
    }
  }

  return {
    read: (...asked: unknown[]) => reads(async () => bufferOf(await ask('filesRead', ...asked))),
    write: (path: unknown, data: unknown) => ask('filesWrite', path, asBytes(data)),
    net: {
      fetch: (address: unknown, options: unknown) => fetches(async () => {
        const answer = await ask('netFetch', address, isRow(options) ? { ...options, body: asBytes(options.body) } : options)
        return { ...answer, body: bufferOf(answer.body) }
      }),
      download,
      stopDownload: (path: unknown) => ask('netStop', path),
    },
    /** Hears how far a download of this add-on is, whoever began it. */
    hearProgress({ call, loaded, total }: { call: unknown; loaded: number; total: number | null }): void {
      progress.get(call)?.({ loaded, total })
    },
  }
}
