import { readdirSync } from 'node:fs'
import { messageOf } from '../../../common/records'
import { renameSync } from '../../files'
import { addonsFolder, folderOf, ground, stands } from './ground'

// While an update takes its place, the version before it stands aside, under a name that is no add-on's.

// An id has exactly one dot, so this is never the folder that an archive of `maps.24` is written into.
const ASIDE = /^([^.]+\.[^.]+)\.(\d+)\.part$/

/** A free name beside an add-on's folder, for the version that an update replaces. The last one has the highest number. */
export const asideOf = (id: string): string => folderOf(`${id}.${(asides().find(one => one.id === id)?.count ?? 0) + 1}.part`)

/** The versions of an add-on that still stand aside: the recycle bin refused them. */
export const asidesOf = (id: string): string[] => asides().filter(one => one.id === id).map(({ name }) => folderOf(name))

/** What a program that was killed in the middle of an update left aside goes back where nothing stands, else to the recycle bin. */
export function mendInstalls(): void {
  for (const { name, id } of asides()) {
    try {
      if (stands(folderOf(id))) void ground.bin(folderOf(name)).catch(() => {})
      else renameSync(folderOf(name), folderOf(id))
    } catch (error) {
      console.error(`The add-on "${id}" could not be put back: ${messageOf(error)}`)
    }
  }
}

/** The last one laid aside first. */
function asides(): { name: string; id: string; count: number }[] {
  try {
    return readdirSync(addonsFolder()).flatMap(name => {
      const [, id, count] = ASIDE.exec(name) ?? []
      return id ? [{ name, id, count: Number(count) }] : []
    }).sort((a, b) => b.count - a.count)
  } catch {
    return []
  }
}
