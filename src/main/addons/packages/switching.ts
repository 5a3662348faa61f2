import type { Manifest } from '../../../common/addons'
import { messageOf, type Failure, type Fall, type Or } from '../../../common/records'
import { refuse } from '../../library/disk'
import { drop } from '../services/register'
import { takeAway } from './files'
import { dataOf, folderOf, ground, stands } from './ground'
import { asidesOf } from './mending'
import { CODES, needsIn } from './manifest'
import { folders, readOne, usable } from './shelf'
import { asksMore, change, entries, entryOf, put, switchedOn } from './switches'

/**
 * What an add-on that is to be switched on asks for, where the author has not been shown it: whoever laid its folder by hand
 * went past that question. Null where there is nothing to ask; `seen` are the permissions they have just agreed to.
 */
export function unseen(name: unknown, seen: unknown): Manifest | null {
  if (!usable(name)) return null
  const held = entries()
  const { on, at } = entryOf(held, name)
  const reading = readOne(name)
  if (!reading.ok) return null
  const { manifest } = reading
  if ((on || at === manifest.version) && !asksMore(held, name, manifest.needs)) return null
  return manifest.needs.every(({ need }) => Array.isArray(seen) && seen.includes(need)) ? null : manifest
}

/**
 * The author's switch. On goes only what can run; off goes everything, in whatever state its folder is. With `agreed` the
 * version that stands is the one whose permissions they know. `fell` is why the program turned it.
 */
export function toggle(name: unknown, on: unknown, agreed = false, fell?: Fall): Or<{ name: string; on: boolean }> {
  if (!usable(name)) return refuse(CODES.name)
  if (typeof on !== 'boolean') return refuse('field')
  try {
    if (!stands(folderOf(name))) return refuse('unknown')
  } catch (error) {
    return refuse('disk', error)
  }
  const reading = on ? readOne(name) : null
  if (reading && !reading.ok) return { error: reading.error }
  const fault = change(all => put(all, name, { on, fell, ...reading?.ok && { needs: needsIn(reading.manifest), ...agreed && { at: reading.manifest.version } } }))
  if (fault) return fault
  if (!on) drop(name)
  return { name, on }
}

export type Removed = { name: string; error?: Failure['error'] }

/**
 * Moves an add-on and its files to the recycle bin. Whatever has a folder can go, also under a name that no add-on may
 * have; a fault beside the name says what stayed of one that is gone.
 */
export async function remove(name: unknown): Promise<Or<Removed>> {
  try {
    if (!folders().includes(name as string)) return refuse('unknown')
  } catch (error) {
    return refuse('disk', error)
  }
  const id = name as string
  // A program that ends before the entry goes would leave it switched on, for whatever folder of this name comes next.
  const on = switchedOn(id)
  if (on) change(all => put(all, id, { on: false }))
  try {
    // A version before it that still lies there would come back in its place.
    for (const aside of asidesOf(id)) await ground.bin(aside).catch(error => { if (stands(aside)) throw error })
    await ground.bin(folderOf(id))
  } catch (error) {
    // In its old place among the others: nothing was switched.
    if (on) change(all => { if (all[id]) all[id].on = true })
    return refuse('trash', error)
  }
  // It would go on filling the disk, and no bin holds it.
  await ground.forget?.(id).catch(error => console.error(`What "${id}" had stored could not be cleared: ${messageOf(error)}`))
  const kept = await binFiles(id)
  drop(id)
  const { error } = change(all => { delete all[id] }) ?? kept ?? {}
  return error ? { name: id, error } : { name: id }
}

/** An add-on's own files follow its folder. */
async function binFiles(id: string): Promise<Failure | null> {
  try {
    await takeAway(dataOf(id), async () => { if (stands(dataOf(id))) await ground.bin(dataOf(id)) })
    return null
  } catch (error) {
    return refuse('trash', error)
  }
}
