import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Manifest, Need } from '../../../common/addons'
import { failed } from '../../../common/records'
import { folderOf } from './ground'
import { needsIn } from './manifest'
import { list, readOne, usable } from './shelf'
import { asksMore, entries, entryOf } from './switches'

// The one authority on what an add-on's code may reach. Each question reads the switch and the manifest from the disk, so
// an add-on that is switched off is refused at its very next act, and nothing has to be told. None of them ever throws.

/** Add-ons on their way to the recycle bin: they count as switched off for everything that could start their code again. */
export const leaving = new Set<string>()

/** The manifest of an add-on that runs; null for one that is off, refused or not there, or asks for more than was agreed to. */
export function manifestOf(id: string): Manifest | null {
  const held = entries()
  if (!usable(id) || leaving.has(id) || !entryOf(held, id).on) return null
  const reading = readOne(id)
  return reading.ok && !asksMore(held, id, reading.manifest.needs) ? reading.manifest : null
}

/** What it may reach. Null and an empty list both deny everything: it does not run, or it asks for nothing. */
export const needsOf = (id: string): Need[] | null => {
  const manifest = manifestOf(id)
  return manifest && needsIn(manifest)
}
export const panelOf = (id: string): Manifest['panel'] | null => manifestOf(id)?.panel ?? null
export const hasWorker = (id: string): boolean => manifestOf(id)?.worker === true

/** Whether nobody installed it; it need not run, nor be there. */
export const devOf = (id: string): boolean => usable(id) && entryOf(entries(), id).from === null

/** The script of an add-on that runs in the sheet, at the root of its folder. */
const EDITOR = 'editor.js'
const MOST_EDITOR = 1024 * 1024

function bringsEditor(id: string): boolean {
  try {
    return statSync(join(folderOf(id), EDITOR)).isFile()
  } catch {
    return false
  }
}

/** The add-ons whose script runs in the sheet, and those that bring one without the permission to read what stands there. */
export function editors(): { run: string[]; refused: string[] } {
  const shelf = list()
  const bring = (failed(shelf) ? [] : shelf.addons).filter(({ name, on, error }) => on && !error && !leaving.has(name) && bringsEditor(name))
  const reads = (row: typeof bring[number]) => row.manifest!.needs.some(({ need }) => need === 'writing:read')
  return { run: bring.filter(reads).map(({ name }) => name), refused: bring.filter(row => !reads(row)).map(({ name }) => name) }
}

/** The text of that script, or null where it may not run or goes to no page. */
export function editorSource(id: string): string | null {
  if (!needsOf(id)?.includes('writing:read') || !bringsEditor(id)) return null
  try {
    const source = readFileSync(join(folderOf(id), EDITOR), 'utf8')
    return source.length > MOST_EDITOR ? null : source
  } catch {
    return null
  }
}
