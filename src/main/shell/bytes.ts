import { extname } from 'node:path'
import { PICTURE_MOST, readLater } from '../files'
import type { Answer } from './contract'

/** A request of a page as Chromium holds it until somebody answers it. */
export interface Request { requestId: string; request: { url: string }; frameId: string; resourceType: string }
type Send = (method: string, params: object) => Promise<unknown>

/** Fulfils a held request; without an answer the page hears "not found". */
export async function fulfil(send: Send, requestId: string, answer: Answer | null): Promise<void> {
  const headers = answer ? { 'Content-Type': answer.type, 'Cache-Control': 'no-store', ...(answer.policy ? { 'Content-Security-Policy': answer.policy } : {}) } : {}
  await send('Fetch.fulfillRequest', {
    requestId, responseCode: answer ? 200 : 404,
    responseHeaders: Object.entries(headers).map(([name, value]) => ({ name, value })),
    body: answer ? Buffer.from(answer.body).toString('base64') : '',
  }).catch(() => {})   // the page went while it waited
}

/** Drops a held request. A page whose own address is dropped this way stays as it is. */
export function drop(send: Send, requestId: string): void {
  send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {})
}

const FILE = '/~file/'
const TYPES: Record<string, string> = {
  '.png': 'image/png', '.jpg': 'image/jpeg', '.jpeg': 'image/jpeg', '.webp': 'image/webp', '.gif': 'image/gif', '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf', '.otf': 'font/otf', '.woff2': 'font/woff2',
}

/**
 * Local pictures and typefaces on the pages' own origins. A page gets only what lies at or below a path that the
 * program handed out: it may build the address of a picture from that of its folder, but reach no other file.
 */
export function localFiles(): { address(path: string): string; answer(path: string): Promise<Answer | null> } {
  const handed = new Set<string>()
  const slashed = (path: string) => path.replaceAll('\\', '/').replace(/\/+$/, '')
  const allowed = (path: string) => {
    for (let at = path; at; at = at.slice(0, Math.max(0, at.lastIndexOf('/')))) if (handed.has(at)) return true
    return false
  }
  return {
    address(path) {
      const plain = process.platform === 'win32' ? slashed(path) : path.replace(/\/+$/, '')
      handed.add(plain)
      // The address stands in style sheets too, where a quote or a bracket would end it.
      return FILE + plain.split('/').map(part => encodeURIComponent(part).replace(/['()]/g, sign => `%${sign.charCodeAt(0).toString(16)}`)).join('/')
    },
    async answer(path) {
      const file = path.slice(FILE.length)
      const type = TYPES[extname(file).toLowerCase()]
      if (!type || file.split('/').includes('..') || !allowed(file)) return null
      // What lies below a folder that was handed out may come from a stranger, and lead out of it by a link.
      const body = await readLater(file, PICTURE_MOST, handed.has(file)).catch(() => null)
      return body && { type, body }
    },
  }
}

export const isLocalFile = (path: string) => path.startsWith(FILE)
