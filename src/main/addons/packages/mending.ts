import { readdirSync } from 'node:fs'
import { renameSync } from '../../files'
import { messageOf } from '../../library/disk'
import { addonsFolder, folderOf, ground, stands } from './ground'

// While an update takes its place, the version before it stands aside, under a name that is no add-on's.

// An id has exactly one dot, so this is never the folder that an archive of `maps.24` is written into.
const ASIDE = /^([^.]+\.[^.]+)\.(\d+)\.part$/

/** A free name beside an add-on's folder, for the version that an update replaces. */
export function asideOf(id: string): string {
  let count = 1
  while (stands(folderOf(`${id}.${count}.part`))) count++
  return folderOf(`${id}.${count}.part`)
}

/** What a program that was killed in the middle of an update left aside goes back where nothing stands, else to the recycle bin. */
export function mendInstalls(): void {
  for (const name of asideNames()) {
    const [, id] = ASIDE.exec(name)!
    try {
      if (stands(folderOf(id))) void ground.bin(folderOf(name)).catch(() => {})
      else renameSync(folderOf(name), folderOf(id))
    } catch (error) {
      console.error(`The add-on "${id}" could not be put back: ${messageOf(error)}`)
    }
  }
}

/** The last one laid aside first. */
function asideNames(): string[] {
  try {
    return readdirSync(addonsFolder()).filter(name => ASIDE.test(name)).sort((a, b) => Number(ASIDE.exec(b)![2]) - Number(ASIDE.exec(a)![2]))
  } catch {
    return []
  }
}
