/*
 * Runs a file dialog as a window of the program's own. Asking opens the window and notes its page
 * together with the wish and the current folder; the page then lists, makes folders and chooses
 * through named doors, and each door finds its dialog by the page that calls. Choosing either
 * settles the promise, moves to another folder or sends back something to tell the author.
 * Settling ends the window, and the end of the window clears the note and uncovers the owner.
 */
import { existsSync, readFileSync } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, dirname, extname, join, resolve } from 'node:path'
import { makeFolderLater } from '../../files'
import { HOME } from '../../place'
import type { Answer, Page, Plain, Window } from '../contract'
import type { Doors } from '../doors'
import type { Frames } from '../frames'
import { scriptText } from '../scripts'
import type { Listing, Verdict, Wish } from '../signs'

const NAME = 'picker'
/**
 * Size at zoom 1. At 1.5 the window would be 930 by 660, but it never grows beyond the bounds of
 * the outermost owner.
 */
const SIZE = { width: 620, height: 440 }

export interface Picker {
  /**
   * Gives an empty list when the dialog is dismissed, and also when the owner has gone before the
   * window could open.
   */
  ask(owner: Window, wish: Wish): Promise<string[]>
  /** The picker's own page; null for any other page. */
  serve(from: Page, path: string): Answer | null
}

/**
 * The layer's own dialog for files and folders: a window over the one that asks. It stands in where the desktop has
 * no dialog that can be started, and in every unattended run, where it is driven like any other page.
 */
export function openPicker(frames: Pick<Frames, 'window' | 'language' | 'colours'>, doors: Doors, start: () => string): Picker {
  // The open dialogs by their pages. A page that is not in here gets null from the doors and from
  // serve, so the entry must exist before the page loads.
  const standing = new Map<Page, { wish: Wish; folder: string; colours: string; settle(paths: string[]): void; warned: string }>()

  const listed = async (wish: Wish, folder: string): Promise<Listing> => {
    // A folder that cannot be read is listed as empty, and names that begin with a dot are left
    // out.
    const entries = (await readdir(folder, { withFileTypes: true }).catch(() => [])).filter(entry => !entry.name.startsWith('.'))
    // A link to a folder is one to the author, who may keep their documents on another disk.
    const isFolder = await Promise.all(entries.map(entry => entry.isSymbolicLink()
      ? stat(join(folder, entry.name)).then(found => found.isDirectory(), () => false) : entry.isDirectory()))
    // The position in the list links an entry to its kind, so both arrays must keep the same
    // order. Numeric sorting puts "Part 2" before "Part 10".
    const names = (wanted: boolean) => entries.filter((_, at) => isFolder[at] === wanted)
      .map(entry => entry.name).sort((a, b) => a.localeCompare(b, undefined, { numeric: true }))
    // A wish for a folder has no endings and so lists no files. Names are lowered before
    // comparing, "A.JPG" to "jpg", so the wish's extensions have to be in small letters.
    const endings = wish.kind === 'files' ? wish.extensions : wish.kind === 'save' ? [wish.extension] : []
    return { folder, folders: names(true), files: names(false).filter(name => endings.includes(extname(name).slice(1).toLowerCase())) }
  }

  doors.answer('picker.list', async (from, to) => {
    const pick = standing.get(from)
    if (!pick) return null
    // The step is taken from the current folder, so ".." goes up and a full path jumps there;
    // without a text the same folder is listed anew.
    if (typeof to === 'string') pick.folder = resolve(pick.folder, to)
    return await listed(pick.wish, pick.folder) as unknown as Plain
  })
  doors.answer('picker.folder', async (from, name) => {
    const pick = standing.get(from)
    if (!pick) return null
    // Only the last part of the name counts: "a/b" makes "b" in the current folder.
    const title = basename(String(name))
    const made = join(pick.folder, title)
    const verdict = async (): Promise<Verdict> => {
      try { await makeFolderLater(made) } catch { return { told: 'unmade', name: title } }
      // Reached only when the folder was made; after a failure the dialog stays where it was.
      pick.folder = made
      return { listing: await listed(pick.wish, made) }
    }
    return await verdict() as unknown as Plain
  })
  doors.answer('picker.choose', async (from, ...names) => {
    const pick = standing.get(from)
    return pick ? await chosen(pick, names.map(String)) as unknown as Plain : null
  })
  doors.hear('picker.cancel', from => standing.get(from)?.settle([]))

  // Judges the chosen names. An answer of done means the promise is settled; a listing or a told
  // message leaves the dialog open for another try.
  const chosen = async (pick: { wish: Wish; folder: string; settle(paths: string[]): void; warned: string }, names: string[]): Promise<Verdict> => {
    const { wish } = pick
    const paths = names.map(name => resolve(pick.folder, name))
    const kinds = await Promise.all(paths.map(path => stat(path).then(found => found.isDirectory() ? 'folder' : 'file', () => 'none')))
    // For a folder wish, no name at all means the current folder itself. For the other kinds, a
    // folder as first name is opened instead of chosen.
    if (wish.kind === 'folder' ? paths.length === 0 : kinds[0] === 'folder') {
      if (wish.kind === 'folder') { pick.settle([pick.folder]); return { done: true } }
      pick.folder = paths[0]
      return { listing: await listed(wish, pick.folder) }
    }
    if (wish.kind === 'save') {
      // With the extension "md", "Draft" becomes "Draft.md" before the checks, so the question
      // about replacing concerns the file that will be written.
      const path = extname(paths[0]).toLowerCase() === `.${wish.extension}` ? paths[0] : `${paths[0]}.${wish.extension}`
      if (!existsSync(dirname(path))) return { told: 'missing', name: basename(dirname(path)) }
      // The first try on an existing file only warns and remembers its path; the same path again
      // counts as consent. A different existing file brings a new warning.
      if (existsSync(path) && pick.warned !== path) { pick.warned = path; return { told: 'replace', name: basename(path) } }
      pick.settle([path])
      return { done: true }
    }
    // A name that is gone, or is of the wrong kind, stops the whole choice, and the first such
    // name is told.
    const missing = kinds.findIndex(kind => kind !== (wish.kind === 'folder' ? 'folder' : 'file'))
    if (missing >= 0) return { told: 'missing', name: names[missing] }
    pick.settle(wish.kind === 'files' && wish.many ? paths : paths.slice(0, 1))
    return { done: true }
  }

  return {
    ask: async (owner, wish) => {
      const texts = JSON.parse(readFileSync(join(HOME, 'texts', `${(await frames.language(owner)).startsWith('de') ? 'de' : 'en'}.json`), 'utf8'))
      const colours = await frames.colours(owner)
      // The owner may have closed during the waits above. From here to the new window nothing
      // waits, so the check still holds when the window is made.
      if (!owner.live) return []
      const zoom = owner.page.zoom()
      let main = owner
      while (main.owner) main = main.owner
      const room = main.bounds()
      const window = frames.window({
        name: NAME, owner, script: scriptText('picker'), ground: 'Canvas', abilities: { resize: true, minimise: false, maximise: false },
        given: { wish: wish as unknown as Plain, texts: Object.fromEntries(Object.entries(texts).filter(([key]) => /^(picker\.|dialog\.cancel$)/.test(key))) as Plain },
        size: { width: Math.min(Math.round(SIZE.width * zoom), room.width), height: Math.min(Math.round(SIZE.height * zoom), room.height) },
      })
      // A start folder that is missing or no longer exists gives way to the usual start, then to
      // the home folder, then to the root.
      const asked = wish.kind === 'folder' && wish.start ? resolve(wish.start) : ''
      const chosen = new Promise<string[]>(done => {
        standing.set(window.page, {
          wish, colours, folder: asked && existsSync(asked) ? asked : [start(), homedir()].find(existsSync) ?? '/', warned: '',
          // The paths must be handed over before the window ends: its end settles with an empty
          // list, and a promise keeps the first value it gets.
          settle(paths) { done(paths); window.end() },
        })
        // However it ends, the one who asked hears of it.
        window.on('ended', () => { standing.delete(window.page); owner.cover(null); done([]) })
      })
      // The cover takes its colour from the owner's "--veil" value, or an empty text where there
      // is none.
      owner.cover(() => window.forward(), /--veil:([^;]+)/.exec(colours)?.[1] ?? '')
      window.page.on('gone', () => window.end())
      window.page.setZoom(zoom)
      // The window shows only once its page has loaded; if loading fails it ends, and the asker
      // gets an empty list.
      window.page.load('/').then(() => { window.show(); window.forward() }, () => window.end())
      return chosen
    },
    serve: (from, path) => !standing.has(from) || path !== '/' ? null : {
      type: 'text/html; charset=utf-8', policy: "default-src 'none'; style-src 'unsafe-inline'; font-src 'self'",
      body: `<!doctype html><html><meta charset="utf-8"><style>${STYLE} :root { ${standing.get(from)!.colours} }</style><body></body></html>`,
    },
  }
}

/** Drawn like the page that asks; where that has no colours, in the system's. */
const STYLE = `
@font-face { font-family: Roboto; src: url(/fonts/Roboto-latin.woff2); font-weight: 100 900 }
:root { color-scheme: light dark; --base: Canvas; --page: Canvas; --ink: CanvasText; --accent: AccentColor; --line: color-mix(in srgb, var(--ink) 16%, transparent) }
* { box-sizing: border-box }
body { margin: 0; height: 100vh; display: flex; flex-direction: column; font: 13px/20px Roboto, system-ui, sans-serif; border: 1px solid var(--line); background: var(--base); color: var(--ink) }
header { display: flex; align-items: center; gap: 10px; padding: 12px 16px; app-region: drag }
header > h1 { flex: 1; margin: 0; font: inherit; font-weight: 500; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; direction: rtl; text-align: left }
header > h1 > bdi { unicode-bidi: isolate }
button, input { font: inherit; color: inherit; padding: 5px 13px; border: 1px solid var(--line); border-radius: 8px; background: var(--page); app-region: no-drag }
button { font-weight: 500 }
button:hover { background: color-mix(in srgb, var(--ink) 8%, var(--page)) }
button.first { background: var(--accent); color: var(--page); border-color: transparent }
button.first:hover { background: color-mix(in srgb, var(--accent) 86%, var(--page)) }
:focus-visible { outline: 2px solid var(--accent); outline-offset: 1px }
input:focus-visible { border-color: var(--accent); outline-width: 1px; outline-offset: 0 }
ul { flex: 1; margin: 0 16px; padding: 6px; overflow: auto; list-style: none; border: 1px solid var(--line); border-radius: 8px; background: var(--page) }
li { padding: 4px 10px; border-radius: 5px; cursor: default; white-space: nowrap; overflow: hidden; text-overflow: ellipsis }
li.folder::before { content: '▸ '; opacity: .6 }
li[aria-selected=true] { background: color-mix(in srgb, var(--accent) 20%, transparent) }
@media (forced-colors: active) { li[aria-selected=true] { forced-color-adjust: none; background: Highlight; color: HighlightText } }
li.none { opacity: .7 }
p { margin: 0; padding: 6px 16px 0; min-height: 26px }
footer { display: flex; gap: 8px; padding: 8px 16px 14px }
footer > input { flex: 1; min-width: 0 }
`
