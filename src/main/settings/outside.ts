import { watch } from 'node:fs'
import { folder } from './store'

/** A file is looked at once it has been left alone this long, in ms. */
const QUIET = 250

/**
 * Watches the user-data folder for files that other programs write into: each name with what follows a change of it.
 * The program's own writes are heard too. Answers what ends the watch; it keeps nothing alive by itself.
 */
export function watchOutside(files: Record<string, () => void>): () => void {
  const waiting = new Map<string, NodeJS.Timeout>()
  const follow = (name: string) => {
    try {
      files[name]()
    } catch (error) {
      console.error(`${name} was changed and cannot be followed:`, error)
    }
  }
  const failed = (error: unknown) => console.error(`The settings cannot be watched: ${(error as Error).message}`)
  try {
    // The folder and not the files: a whole-file write ends in a rename, and a watch on the file would end with it.
    const watcher = watch(folder(), { persistent: false }, (_event, name) => {
      if (name === null || !Object.hasOwn(files, name)) return
      clearTimeout(waiting.get(name))
      waiting.set(name, setTimeout(follow, QUIET, name).unref())
    })
    watcher.on('error', error => {
      failed(error)
      watcher.close()
    })
    return () => {
      watcher.close()
      for (const timer of waiting.values()) clearTimeout(timer)
    }
  } catch (error) {
    failed(error)
    return () => {}
  }
}
