import { readFile } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import { HOME } from '../place'
import type { Answer, Page } from '../shell/contract'
import { atWork } from './work'

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8', '.js': 'text/javascript; charset=utf-8', '.css': 'text/css; charset=utf-8',
  '.json': 'application/json', '.woff2': 'font/woff2', '.png': 'image/png', '.jpg': 'image/jpeg', '.webp': 'image/webp', '.svg': 'image/svg+xml',
}

/**
 * What a page of the program may load: its own files and nothing else. Text becomes markup only through the one
 * policy of the clipboard's reader.
 */
const POLICY = [
  "default-src 'none'", "script-src 'self'", "style-src 'self'", "font-src 'self'", "img-src 'self' blob:", 'connect-src blob:',
  "base-uri 'none'", "form-action 'none'", "require-trusted-types-for 'script'", 'trusted-types clipdoc',
].join('; ')

const SHARED = ['/fonts/', '/assets/']

/** Answers a page's request out of the program's own folder: pages at the root, typefaces and pictures beside them. */
export async function servePage(from: Page, path: string): Promise<Answer | null> {
  atWork(from)
  const folder = SHARED.some(start => path.startsWith(start)) ? HOME : join(HOME, 'pages')
  const file = normalize(join(folder, path))
  if (!file.startsWith(folder + sep)) return null
  try {
    const body = await readFile(file)
    const ending = extname(file)
    return { type: TYPES[ending] ?? 'application/octet-stream', body, ...(ending === '.html' ? { policy: POLICY } : {}) }
  } catch {
    return null
  }
}
