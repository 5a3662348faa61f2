import { citeShelf, type Shelf, type Source } from '../../../common/cite'
import { isChapter } from '../../../common/tree'
import { api, run } from '../../page'
import { state } from '../../working'
import { treeNode } from '../order'
import { rooms } from '../rooms'
import { atHome, dropCount, pourFigures } from '../sheets'
import { everyView, viewAnywhere } from '../views'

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
  const project = state.project?.dir ?? null
  const was = shelf
  await loadSources(project, true)
  for (const view of everyView()) atHome(view, pourFigures)
  if (!project || project !== shelfOf) return
  // One that is new is cited nowhere yet, and one that is cited cannot go.
  for (const source of shelf.values()) {
    const old = was.get(source.id)
    if (old && JSON.stringify(old) !== JSON.stringify(source)) await recount(project, source.id)
  }
}

/** A citation that grows or shrinks can move the pages of chapters that nobody has open, and the numbers behind them. */
async function recount(project: string, source: string): Promise<void> {
  for (const { book, chapter } of await api.sources.usage(project, source)) {
    const node = book === state.book?.dir ? treeNode(chapter) : null
    if (isChapter(node) && !viewAnywhere(chapter)) dropCount(node)
  }
  rooms.tree.paintExtent()
}
api.sources.onChanged(() => void run('Reading the sources again', followSources()))
