import type { Off } from '../../shell/contract'
import { note } from './acts'
import { surfaceEar } from './doors'
import type { Surface } from './identity'
import { pressedAt } from './pressing'

/** How often a page may take the keyboard from the author before it is taken down. */
const MOST_GRABS = 3
const grabs = new Map<Surface, () => void>()
/** How long after a press on what it laid elsewhere a page may take it once, in ms. */
const PRESS_MS = 5000
const followed = new Map<string, number>()

// A page says that it came to the keyboard without a press of the author's in it.
surfaceEar('grabbed', surface => {
  const now = performance.now()
  if (now - surface.given < 1000) return
  const press = pressedAt(surface.id)
  if (now - press > PRESS_MS || followed.get(surface.id) === press) return grabs.get(surface)?.()
  followed.set(surface.id, press)
})

/**
 * What lies beside or over the sheet takes no keyboard from the author who writes there: the next words would be the
 * add-on's. Only a press leads into it, or the key that leads from field to field.
 */
export function guardKeys(surface: Surface, takeDown: (surface: Surface) => void): Off {
  const { id, kind, parent, view } = surface
  const end = () => {
    note(id, 'error', kind, 'this surface was taken down: it took the keyboard from the author again and again')
    takeDown(surface)
  }
  view.page.on('snatching', end)
  if (kind !== 'panel' && kind !== 'overlay') return () => {}
  let lost = -Infinity
  let taken = -Infinity
  let count = 0
  // The two pages tell in no certain order, and not at once, that one lost what the other took.
  const compare = () => {
    if (Math.abs(lost - taken) > 1000 || !view.live) return
    lost = taken = -Infinity
    if (++count === MOST_GRABS) end()
    parent.page.giveKeys(true)
  }
  const off = parent.page.on('keys', (has, tabbed) => {
    if (has || tabbed) return
    lost = performance.now()
    compare()
  })
  grabs.set(surface, () => {
    taken = performance.now()
    compare()
  })
  return () => { off(); grabs.delete(surface) }
}
