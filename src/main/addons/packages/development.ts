import { realpathSync, watch } from 'node:fs'
import { failed } from '../../../common/records'
import { messageOf } from '../../library/disk'
import { folderOf } from './ground'
import { list } from './shelf'

// Whoever writes an add-on lays its folder, or a link to it, into the folder of add-ons. While such an add-on is switched
// on its files are followed.

/** An editor saves a file in several steps; an add-on has changed once they have been quiet this long, in ms. */
const QUIET = 250
const watches = new Map<string, () => void>()

/** Brings the watches in line with the shelf; `changed` is called with an add-on whose files have changed. */
export function watchDev(changed: (id: string) => void): void {
  const shelf = list()
  // One with a broken manifest too: its mending is what is waited for.
  const wanted = failed(shelf) ? [] : shelf.addons.filter(({ on, grew, dev }) => (on || grew) && dev).map(({ name }) => name)
  for (const id of [...watches.keys()]) if (!wanted.includes(id)) unwatch(id)
  for (const id of wanted) if (!watches.has(id)) follow(id, changed)
}

function follow(id: string, changed: (id: string) => void): void {
  let timer: NodeJS.Timeout | undefined
  try {
    // Behind a link the files lie elsewhere.
    const watcher = watch(realpathSync(folderOf(id)), { recursive: true, persistent: false }, () => {
      clearTimeout(timer)
      timer = setTimeout(changed, QUIET, id).unref()
    })
    watcher.on('error', () => unwatch(id))
    watches.set(id, () => {
      clearTimeout(timer)
      watcher.close()
    })
  } catch (error) {
    console.error(`addon "${id}" cannot be watched: ${messageOf(error)}`)
  }
}

/** Ends the watch of an add-on; a folder that is watched cannot be moved on every system. */
export function unwatch(id: string): void {
  watches.get(id)?.()
  watches.delete(id)
}
