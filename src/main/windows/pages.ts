import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { extname, join, sep } from 'node:path'
import { HOME } from '../place'
import * as settings from '../settings'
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
  "default-src 'none'", "script-src 'self'", `style-src 'self' ${own}`, "font-src 'self'", "img-src 'self' blob:", 'connect-src blob:',
  "base-uri 'none'", "form-action 'none'", "require-trusted-types-for 'script'", 'trusted-types clipdoc',
].join('; ')

const SHARED = ['/fonts/', '/assets/']
const folderOf = (path: string) => SHARED.some(start => path.startsWith(start)) ? HOME : join(HOME, 'pages')
const fileOf = (path: string) => join(folderOf(path), path)

/**
 * A page with its styles in it: asked for one by one, they would hold up its first frame. Its script is better read and compiled beside
 * the page's own thread. The policy names the very texts. A word that lets them pass would let pass whatever a script beside the page
 * wrote under it.
 */
async function wholePage(file: string): Promise<Answer> {
  const html = await readFile(file, 'utf8')
  const sheets = await Promise.all([...html.matchAll(/<link rel="stylesheet" href="(.+?)">/g)].map(async ([tag, sheet]) => [tag, await readFile(fileOf(sheet!), 'utf8')] as const))
  const page = sheets.reduce((page, [tag, text]) => page.replace(tag, () => `<style>${text}</style>`), html)
  const own = sheets.map(([, text]) => `'sha256-${createHash('sha256').update(text).digest('base64')}'`)
  return { type: TYPES['.html']!, body: Buffer.from(page), policy: policy(own.join(' ')) }
}

/** What a page reads its texts from: they are longer than all its questions' other answers together, and would hold those up. */
const TEXTS = fileOf('/texts.js')

async function textsNow(): Promise<Answer> {
  const { lang } = settings.all()
  return { type: TYPES['.js']!, body: `texts = ${JSON.stringify([lang, await readFile(join(HOME, 'texts', `${lang}.json`), 'utf8')])}` }
}

async function answerOf(file: string): Promise<Answer> {
  if (extname(file) === '.html') return wholePage(file)
  if (file === TEXTS) return textsNow()
  return { type: TYPES[extname(file)] ?? 'application/octet-stream', body: await readFile(file) }
}

/** What was read before the page asked for it. */
const ahead = new Map<string, Promise<Answer>>()
const FIRST_FACES = ['Roboto-latin', 'SourceSerif4-latin', 'MaterialSymbolsRounded']

/** Reads a page, its script and the typefaces it begins with, while Chromium is still on its way up. */
export function readAhead(page: string): void {
  for (const file of [`/${page}.html`, `/${page}.js`, '/texts.js', ...FIRST_FACES.map(face => `/fonts/${face}.woff2`)].map(fileOf)) {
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
