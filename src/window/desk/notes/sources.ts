import { citeShelf, type Shelf, type Source } from '../../../common/cite'
import { api, run } from '../../page'
import { state } from '../../working'
import { atHome, pourFigures } from '../sheets'
import { desk } from '../state'
import { everyView } from '../views'

// The sources of the open project, for every chapter on the desk. Citations are drawn out of them, so they are read before a
// project's first sheet is.

export let shelf: Shelf = new Map()
let shelfOf: string | null = null
/** The read on its way, which all chapters that open together wait for. */
let reading: Promise<unknown> = Promise.resolve()
let readingFor: string | null = null

async function readShelf(project: string | null): Promise<void> {
  const list = project ? await api.sources.list(project) : []
  // Another project was opened meanwhile.
  if (readingFor !== project) return
  shelf = citeShelf(list as unknown as Source[])
  shelfOf = project
}

export function loadSources(project: string | null, again = false): Promise<unknown> {
  if (!again && project === readingFor) return project === shelfOf ? Promise.resolve() : reading
  readingFor = project
  return reading = readShelf(project)
}

/** A source has changed somewhere: every citation of it says so at once. */
async function followSources(): Promise<void> {
  await loadSources(state.project?.dir ?? null, true)
  for (const view of [...everyView().filter(one => one !== desk.view), desk.view]) atHome(view, pourFigures)
}
api.sources.onChanged(() => void run('Reading the sources again', followSources()))
