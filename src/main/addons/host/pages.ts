import { readFile } from 'node:fs/promises'
import { extname, join, resolve, sep } from 'node:path'
import { HOME } from '../../place'
import type { Answer, Page } from '../../shell/contract'
import { folderOf } from '../packages'
import { whoOf, type Kind } from './identity'

// What the pages of add-ons can load: the program's shells and typefaces at fixed paths, and otherwise files out of the
// add-on's own folder. Every add-on is an origin of its own, so `'self'` names this folder and nothing else.

/**
 * No connections, frames, media or workers of any kind, and no text that becomes markup or a script: the page builds its
 * document out of elements.
 */
const POLICY = [
  "default-src 'none'", "script-src 'self'", "style-src 'self'", "font-src 'self'", "img-src 'self'",
  "base-uri 'none'", "form-action 'none'", "require-trusted-types-for 'script'", "trusted-types 'none'",
].join('; ')

const TYPES: Record<string, string> = {
  '.html': 'text/html', '.css': 'text/css', '.js': 'text/javascript', '.png': 'image/png', '.jpg': 'image/jpeg', '.jpeg': 'image/jpeg',
  '.gif': 'image/gif', '.webp': 'image/webp', '.svg': 'image/svg+xml', '.woff2': 'font/woff2',
}

/** What every page starts from. Its parts in the program's look are dressed by a sheet of their own. */
const SHEET = `[hidden] { display: none !important; }
html, body { height: 100%; margin: 0; }
*, ::before, ::after { box-sizing: border-box; }
body { background: transparent; }
`

/** The script stands in the markup: under the policy none can be given a source later. */
const shell = (entry: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<title>Calvenor Writing</title>
<link rel="stylesheet" href="/addonhost.css">
<link rel="stylesheet" href="/addonviews.css">
<body><script src="/${entry}" defer></script></body>
</html>
`

/** The page each kind of surface loads, and the add-on's script it runs. */
export const SHELLS: Record<Kind, { path: string; entry: string }> = {
  workspace: { path: '', entry: 'addon.js' },
  panel: { path: 'panel.html', entry: 'panel.js' },
  overlay: { path: 'overlay.html', entry: 'overlay.js' },
  dialog: { path: 'dialog.html', entry: 'dialog.js' },
}

/** The typefaces that the interface is set in. */
const FONTS = ['MaterialSymbolsRounded.woff2', ...['Roboto', 'SourceSerif4'].flatMap(name => [`${name}-latin.woff2`, `${name}-latin-ext.woff2`])]
const font = (name: string) => async (): Promise<Answer> => ({ type: TYPES['.woff2'], body: await readFile(join(HOME, 'fonts', name)) })
async function partsSheet(): Promise<Answer> {
  const sheets = ['fonts/interface.css', 'pages/addonviews.css'].map(name => readFile(join(HOME, name), 'utf8'))
  return { type: TYPES['.css'], body: (await Promise.all(sheets)).join('') }
}

/** The program's own, which no file of an add-on can stand in for. */
const OURS = new Map<string, () => Answer | Promise<Answer>>([
  ...Object.values(SHELLS).map(({ path, entry }) => [path, () => ({ type: TYPES['.html'], body: shell(entry), policy: POLICY })] as const),
  ['addonhost.css', () => ({ type: TYPES['.css'], body: SHEET })],
  ['addonviews.css', partsSheet],
  ...FONTS.map(name => [`fonts/${name}`, font(name)] as const),
])

/** Every page that was ever built for an add-on: none of them gets a file of the program's by another road. */
const built = new WeakSet<Page>()
export const markBuilt = (page: Page): void => { built.add(page) }
export const isAddonPage = (page: Page): boolean => built.has(page)

/** Answers a request of an add-on's page; null is "not found", whatever the reason. */
export async function serveSurface(from: Page, path: string): Promise<Answer | null> {
  const surface = whoOf(from)
  if (!surface) return null
  const asked = path.replace(/^\/+/, '')
  const own = OURS.get(asked)
  try {
    return own ? await own() : await ofAddon(surface.id, asked)
  } catch {
    return null
  }
}

async function ofAddon(id: string, asked: string): Promise<Answer | null> {
  const folder = folderOf(id)
  const file = resolve(folder, asked)
  const type = TYPES[extname(file).toLowerCase()]
  if (!type || asked.includes('\0') || !file.startsWith(folder + sep)) return null
  return { type, body: await readFile(file), ...(type === TYPES['.html'] ? { policy: POLICY } : {}) }
}
