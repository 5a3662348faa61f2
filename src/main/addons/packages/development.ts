import { existsSync, realpathSync, watch, type FSWatcher } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { failed, messageOf } from '../../../common/records'
import { folderOf } from './ground'
import { leaving } from './permissions'
import { list } from './shelf'

// Whoever writes an add-on lays its folder, or a link to it, into the folder of add-ons. While such an add-on is switched
// on its files are followed.

/** An editor saves a file in several steps; an add-on has changed once they have been quiet this long, in ms. */
const QUIET = 250
const watches = new Map<string, () => void>()

/** Brings the watches in line with the shelf; `changed` is called with an add-on whose files have changed. */
export function watchDev(changed: (id: string) => void): void {
  const shelf = list()
  // One with a broken manifest too: its mending is what is waited for. But none whose folder is about to move.
  const wanted = failed(shelf) ? [] : shelf.addons.filter(({ name, on, grew, dev }) => (on || grew) && dev && !leaving.has(name)).map(({ name }) => name)
  for (const id of [...watches.keys()]) if (!wanted.includes(id)) unwatch(id)
  for (const id of wanted) if (!watches.has(id)) follow(id, changed)
}

function follow(id: string, changed: (id: string) => void): void {
  let timer: NodeJS.Timeout | undefined
  const refused = (error: unknown) => console.error(`addon "${id}" cannot be watched: ${messageOf(error)}`)
  try {
    // Behind a link the files lie elsewhere.
    const close = watchBelow(realpathSync(folderOf(id)), () => {
      clearTimeout(timer)
      timer = setTimeout(changed, QUIET, id).unref()
    }, error => {
      if (error) refused(error)
      unwatch(id)
    })
    watches.set(id, () => {
      clearTimeout(timer)
      close()
    })
  } catch (error) {
    refused(error)
  }
}

/** Hears of every change below a folder until the answered function is called; `gone` where there is nothing more to hear. */
function watchBelow(root: string, changed: () => void, gone: (error?: unknown) => void): () => void {
  if (process.platform === 'linux') return watchEach(root, changed, gone)
  const watcher = watch(root, { recursive: true, persistent: false }, changed)
  watcher.on('error', () => gone())
  return () => watcher.close()
}

/**
 * The same where the system watches single folders only. Node would lay a watch on each file there, all in one breath: the
 * packages in a working copy would hold the program up for seconds.
 */
function watchEach(root: string, changed: () => void, gone: (error?: unknown) => void): () => void {
  const watchers = new Map<string, FSWatcher>()
  const leave = (folder: string) => {
    for (const [path, watcher] of watchers) {
      if (path !== folder && !path.startsWith(folder + sep)) continue
      watcher.close()
      watchers.delete(path)
    }
  }
  let over = false
  const enter = async (folder: string): Promise<void> => {
    if (over) return
    const watcher = watch(folder, { persistent: false }, (event, name) => {
      if (!existsSync(root)) return gone()
      changed()
      if (event !== 'rename' || !name) return
      // It came, went or was replaced.
      leave(join(folder, name))
      void enterBelow(join(folder, name))
    })
    watcher.on('error', () => leave(folder))
    // The walk may meet a folder that has just told of itself.
    watchers.get(folder)?.close()
    watchers.set(folder, watcher)
    for (const entry of await readdir(folder, { withFileTypes: true })) if (entry.isDirectory()) await enterBelow(join(folder, entry.name))
  }
  // It may be a file, or have gone again.
  const enterBelow = (path: string) => enter(path).catch(() => leave(path))
  enter(root).catch(gone)
  return () => {
    over = true
    leave(root)
  }
}

/** Ends the watch of an add-on; a folder that is watched cannot be moved on every system. */
export function unwatch(id: string): void {
  watches.get(id)?.()
  watches.delete(id)
}
