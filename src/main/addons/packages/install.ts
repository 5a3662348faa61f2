import { readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { setImmediate as pause } from 'node:timers/promises'
import { messageOf, type Failure } from '../../../common/records'
import { renameSync, writeFile } from '../../files'
import { refuse } from '../../library/disk'
import { addonsFolder, folderOf, ground, stands } from './ground'
import { alone, take, type Refused } from './inspect'
import { asideOf } from './mending'
import { needsIn } from './manifest'
import { placeOf } from './places'
import { rowOf, type ShelfRow } from './shelf'
import { change, entries, put } from './switches'

export type Installed = { addon: ShelfRow; error?: Failure['error'] }

/** Lays down exactly the archive that the author was shown. `clear` makes way for it, once it is sure to come. */
export function install(ticket: unknown, clear: (name: string) => Promise<void> = async () => {}): Promise<Installed | Refused> {
  return alone(async () => {
    const offer = take(ticket)
    if (!offer) return refuse('stale')
    const { name, manifest, from, files, source } = offer
    await clear(name)
    const part = `${folderOf(name)}.part`
    let before: string | null
    try {
      rmSync(part, { recursive: true, force: true })
      for (const [path, bytes] of files) {
        writeFile(placeOf(part, path)!, bytes)
        // Each file is flushed to the disk, and the author writes on meanwhile.
        await pause()
      }
      // Where none stands, one of this name may have been taken away by hand, and another's pages would find what it kept there.
      if (!stands(folderOf(name))) await ground.forget?.(name).catch(error => console.error(`What "${name}" once stored could not be cleared: ${messageOf(error)}`))
      before = moveIn(part, name)
    } catch (error) {
      try { rmSync(part, { recursive: true, force: true }) } catch {}
      return refuse('disk', error)
    }
    const fault = change(all => put(all, name, {
      on: before === null || all[name]?.on === true, from, at: manifest.version, needs: needsIn(manifest), fell: undefined,
    }))
    const addon = rowOf(name, fault ? {} : entries(), { ok: true, manifest })
    // An archive that still lies there is offered again, so it goes only once the switch is written.
    const binned = [...before ? [before] : [], ...source && !fault ? [source] : []]
    const refused = (await Promise.all(binned.map(toBin))).find(Boolean)
    const { error } = fault ?? refused ?? {}
    return error ? { addon, error } : { addon }
  })
}

const toBin = (path: string): Promise<Failure | null> => ground.bin(path).then(() => null, error => refuse('trash', error))

/** Moves a whole folder into its place. Where an older one stands there it steps aside, and back where the move fails. */
function moveIn(part: string, id: string): string | null {
  const target = folderOf(id)
  if (!stands(target)) {
    renameSync(part, target)
    return null
  }
  const aside = asideOf(id)
  renameSync(target, aside)
  try {
    renameSync(part, target)
  } catch (error) {
    renameSync(aside, target)
    throw error
  }
  return aside
}

/** The archives that lie in the folder of add-ons and wait to be taken in. */
export function archives(): string[] {
  try {
    return readdirSync(addonsFolder(), { withFileTypes: true })
      .filter(entry => entry.isFile() && /\.zip$/i.test(entry.name)).map(({ name }) => join(addonsFolder(), name)).sort()
  } catch {
    return []
  }
}
