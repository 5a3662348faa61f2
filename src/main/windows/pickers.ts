import { nameWith } from '../files/names'
import type { Page, Window } from '../shell/contract'
import { desktop, windowOf } from './desktop'

// The system's own dialogs, over the window that asks. This process has no texts: the page names the filter.

const LABEL_MOST = 60
const PICTURES = ['jpg', 'jpeg', 'png', 'webp']
const FONTS = ['ttf', 'otf', 'woff2']

const label = (given: unknown, fallback: string) =>
  typeof given === 'string' && given ? given.slice(0, LABEL_MOST) : fallback

/** The windows that a picker now stands over. */
const picked = new Set<Window>()
export const underPicker = (window: Window): boolean => picked.has(window)

async function over<T>(owner: Window, pick: () => Promise<T>): Promise<T> {
  picked.add(owner)
  try {
    return await pick()
  } finally {
    picked.delete(owner)
  }
}

/** The files that the author chose or let go over a window in this run. No page has any other read as a document. */
const given = new Set<string>()
export const isGiven = (path: unknown): boolean => given.has(path as string)
export const give = (paths: readonly string[]): void => { for (const path of paths) given.add(path) }

/** Every filter is one, so that no file the caller takes is hidden behind a second. */
async function files(from: Page, name: string, extensions: string[], many: boolean): Promise<string[]> {
  const owner = windowOf(from)
  const chosen = owner ? await over(owner, () => desktop().system.pickFiles(owner, { label: name, extensions, many })) : []
  give(chosen)
  return chosen
}

export async function pickFolder(from: Page, startIn?: unknown): Promise<string | null> {
  const owner = windowOf(from)
  return owner ? over(owner, () => desktop().system.pickFolder(owner, typeof startIn === 'string' && startIn ? startIn : undefined)) : null
}

export const pickImage = async (from: Page, name?: unknown): Promise<string | null> =>
  (await files(from, label(name, 'Image'), PICTURES, false))[0] ?? null

export const pickFont = (from: Page, name?: unknown): Promise<string[]> => files(from, label(name, 'Font'), FONTS, true)

export const pickAddon = (from: Page, name?: unknown): Promise<string[]> => files(from, label(name, 'ZIP'), ['zip'], true)

export async function pickWord(from: Page, name?: unknown, extensions?: unknown): Promise<string[]> {
  const taken = Array.isArray(extensions) ? extensions.filter(ext => typeof ext === 'string' && /^[a-z0-9]{1,16}$/.test(ext)) : []
  return taken.length ? files(from, label(name, 'Documents'), taken, true) : []
}

/** Where a file is to be saved; the proposed name holds nothing that a file name may not. */
export function pickSave(owner: Window, name: unknown, given: unknown, extension: string): Promise<string | null> {
  const proposed = fileName(name)
  return over(owner, () => desktop().system.pickSave(owner, {
    name: proposed && nameWith(proposed, `.${extension}`), label: label(given, extension.toUpperCase()), extension,
  }))
}

export const fileName = (title: unknown): string =>
  typeof title === 'string' ? title.replace(/[\p{Cc}/\\<>:"|?*]/gu, '-').replace(/[. ]+$/, '') : ''
