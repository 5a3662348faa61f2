import type { Plain } from '../common/port'
import { recordEdits } from '../common/addonedits'

export { recordEdits }

/** The member by which an add-on writes: all that its function says crosses at once, and is written whole or not at all. */
export function editWith(ask: (door: string) => (...args: Plain[]) => Promise<Plain>) {
  const edit = ask('edit')
  return async (write: unknown): Promise<void> => { await edit(await recordEdits('addon.writing.edit()', write) as Plain) }
}
