import type { Failure, Or } from '../../../common/records'
import { refuse } from '../../library/disk'
import { drop } from '../services/register'
import { dataOf, folderOf, ground, stands } from './ground'
import { CODES } from './manifest'
import { folders, readOne, usable } from './shelf'
import { change, put } from './switches'

/** The author's switch. On goes only what can run; off goes everything, in whatever state its folder is. */
export function toggle(name: unknown, on: unknown): Or<{ name: string; on: boolean }> {
  if (!usable(name)) return refuse(CODES.name)
  if (typeof on !== 'boolean') return refuse('field')
  if (!stands(folderOf(name))) return refuse('unknown')
  const reading = on ? readOne(name) : null
  if (reading && !reading.ok) return { error: reading.error }
  const fault = change(all => put(all, name, { on }))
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
  try {
    await ground.bin(folderOf(id))
  } catch (error) {
    return refuse('trash', error)
  }
  const kept = stands(dataOf(id)) ? await ground.bin(dataOf(id)).then(() => null, error => refuse('trash', error)) : null
  drop(id)
  const { error } = change(all => { delete all[id] }) ?? kept ?? {}
  return error ? { name: id, error } : { name: id }
}
