/*
 * Turns the loose options of a fetch or a download into a checked, normalised form, or throws a
 * TypeError that begins with the name of the call. Both kinds first pass one shared check for
 * unknown option names, and then each value is judged. No state is kept and nothing is sent, so a
 * bad option fails before a request takes its turn.
 */
import { isRow } from '../../../common/row'

// What an add-on may ask of the network, held to its form before anything goes out.

export interface Request { method: string; headers: Record<string, string>; body: unknown; as?: 'text' }

const METHODS = ['GET', 'HEAD', 'POST', 'PUT', 'PATCH', 'DELETE']
const FIELDS = ['method', 'headers', 'body', 'as']
/** What belongs to the connection and not to a call. */
const CONNECTION = ['connection', 'content-length', 'expect', 'keep-alive', 'transfer-encoding', 'upgrade']

/**
 * Only names are checked here, values are left to the caller. `stray` words the end of the
 * refusal, which names the first unknown option alone.
 */
function fields(call: string, options: unknown, known: readonly string[], stray: (name: string) => string): Record<string, unknown> {
  if (options === undefined || options === null) return {}
  if (!isRow(options)) throw new TypeError(`${call}: the options are an object`)
  const unknown = Object.keys(options).find(name => !known.includes(name))
  if (unknown !== undefined) throw new TypeError(`${call}: there is no option "${unknown}"${stray(unknown)}`)
  return options
}

/** The options of a fetch; none is a GET without headers. */
export function form(options?: unknown): Request {
  const call = 'net.fetch()'
  const wrong = (why: string) => new TypeError(`${call}: ${why}`)
  const { method: asked = 'GET', headers = {}, body, as } = fields(call, options, FIELDS, () => `; there are ${FIELDS.join(', ')}`)
  // Anything but a string becomes '', which is in no list and so is refused below; 'post' becomes
  // 'POST'.
  const method = typeof asked === 'string' ? asked.toUpperCase() : ''
  if (!METHODS.includes(method)) throw wrong(`method is one of ${METHODS.join(', ')}`)
  if (!isRow(headers) || Object.values(headers).some(value => typeof value !== 'string')) throw wrong('headers is an object of strings')
  const held = heldHeaders(headers as Record<string, string>)
  if (!held) throw wrong('a header name or value that HTTP does not allow')
  // `Headers` gives its names in lower case, so 'Content-Length' is found in the lower-case list
  // too.
  const own = [...held.keys()].find(name => CONNECTION.includes(name))
  if (own) throw wrong(`the header "${own}" is not a call's to set (${CONNECTION.join(', ')} are the program's)`)
  // An empty string counts as a body here; only undefined and null do not.
  if (body !== undefined && body !== null && (method === 'GET' || method === 'HEAD')) throw wrong(`a ${method} carries no body`)
  if (as !== undefined && as !== 'text') throw wrong(`as is 'text' or nothing, not ${JSON.stringify(as)}`)
  return { method, headers: Object.fromEntries(held), body, ...as && { as } }
}

function heldHeaders(headers: Record<string, string>): Headers | null {
  try {
    return new Headers(headers)
  } catch {
    return null
  }
}

/** The options of a download: at most the checksum the file must have. */
export function downloadForm(options?: unknown): { sha256?: string } {
  const call = 'net.download()'
  const { sha256 } = fields(call, options, ['sha256'], name => name === 'signal'
    ? ': an AbortSignal does not cross into the program; stop a download with addon.net.stopDownload(path)'
    : '; there are onProgress and sha256')
  if (sha256 === undefined) return {}
  if (typeof sha256 !== 'string' || !/^[0-9a-f]{64}$/i.test(sha256)) throw new TypeError(`${call}: sha256 is the checksum as 64 hexadecimal characters`)
  // The finished download is compared with this text exactly, so capitals must go first.
  return { sha256: sha256.toLowerCase() }
}
