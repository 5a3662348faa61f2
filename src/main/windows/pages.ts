import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { extname, join, sep } from 'node:path'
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
const policy = (own: string) => [
  "default-src 'none'", `script-src 'self' ${own}`, `style-src 'self' ${own}`, "font-src 'self'", "img-src 'self' blob:", 'connect-src blob:',
  "base-uri 'none'", "form-action 'none'", "require-trusted-types-for 'script'", 'trusted-types clipdoc',
].join('; ')

const SHARED = ['/fonts/', '/assets/']
const folderOf = (path: string) => SHARED.some(start => path.startsWith(start)) ? HOME : join(HOME, 'pages')
const fileOf = (path: string) => join(folderOf(path), path)

/** Up to this length a script comes within its page. A longer one is better read beside the page's own thread. */
const WITHIN_MOST = 150_000

/**
 * A page with its styles and its script in it: asked for one by one, they would hold up its first frame. The policy names the very
 * texts. A word that lets them pass would let pass whatever a script beside the page wrote under it.
 */
async function wholePage(file: string): Promise<Answer> {
  const html = await readFile(file, 'utf8')
  const own: string[] = []
  const within = (tag: string, text: string) => {
    own.push(`'sha256-${createHash('sha256').update(text).digest('base64')}'`)
    return `<${tag}>${text}</${tag}>`
  }
  const parts = await Promise.all([...html.matchAll(/<link rel="stylesheet" href="(.+?)">|<script src="(.+?)"><\/script>/g)].map(async ([tag, sheet, script]) => {
    const text = await readFile(fileOf((sheet ?? script)!), 'utf8')
    if (sheet) return [tag, within('style', text)] as const
    // This would begin a comment there, and the page would not find the script's end.
    return [tag, text.length > WITHIN_MOST ? tag : within('script', `${text.replaceAll('<!--', '\\x3C!--')}\n//# sourceURL=${script}`)] as const
  }))
  const page = parts.reduce((page, [tag, whole]) => page.replace(tag, () => whole), html)
  return { type: TYPES['.html']!, body: Buffer.from(page), policy: policy(own.join(' ')) }
}

const answerOf = async (file: string): Promise<Answer> => extname(file) === '.html' ? wholePage(file)
  : { type: TYPES[extname(file)] ?? 'application/octet-stream', body: await readFile(file) }

/** What was read before the page asked for it. */
const ahead = new Map<string, Promise<Answer>>()
const FIRST_FACES = ['Roboto-latin', 'SourceSerif4-latin', 'MaterialSymbolsRounded']

/** Reads a page and the typefaces it begins with, while Chromium is still on its way up. */
export function readAhead(page: string): void {
  for (const file of [`/${page}.html`, ...FIRST_FACES.map(face => `/fonts/${face}.woff2`)].map(fileOf)) {
    const answer = answerOf(file)
    answer.catch(() => {})
    ahead.set(file, answer)
  }
}

/** Answers a page's request out of the program's own folder: pages at the root, typefaces and pictures beside them. */
export async function servePage(from: Page, path: string): Promise<Answer | null> {
  atWork(from)
  const file = fileOf(path)
  if (!file.startsWith(folderOf(path) + sep)) return null
  try {
    const answer = await (ahead.get(file) ?? answerOf(file))
    ahead.delete(file)
    return answer
  } catch {
    return null
  }
}
