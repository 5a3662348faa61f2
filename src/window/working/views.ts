import type { ProjectSummary } from '../../common/records'
import { breakName } from '../../common/typeset'
import { langsOf } from '../../common/volume'
import { api, forgetPress, run } from '../page'
import { closeFloating } from '../page/floating'
import { change, paint } from './paint'
import { rooms } from './rooms'
import { palettes, projects, settings, state, takeProjects, type Place, type ViewName } from './state'

// The ways between the views. Whatever must be read for a view is read before it is entered, and every way ends in
// `goto`, so no view stands empty for a frame.

/** From the outside in. The add-ons stand over the work and are no rung. */
const LADDER = ['library', 'books', 'manuscript'] as const

/** The folders last worked in, by the view they lead into; looked up again in the list that stands when they are used. */
export const lastOpen: { books: string | null; manuscript: string | null } = { books: null, manuscript: null }

/** The place left by the last change of view. */
let cameFrom: Place | null = null

/** The one way into a view. Whether it can be entered is the caller's to ask; `library` is the chooser's window. */
export function goto(view: ViewName | 'library'): void {
  closeFloating()
  void run('Keeping the place', rooms.desk.keepPlace())
  if (view === 'library') return api.library.switch()
  if (view !== state.view) cameFrom = { view: state.view, addon: state.addon }
  const saved = run('Saving', rooms.desk.saveChapter())
  if (view === 'books' && state.book) {
    lastOpen.manuscript = state.book.dir
    state.book = null
    void run('Reading the shelf again', saved.then(tellWritten))
  }
  state.view = view
  // The desk gives the text its caret back only where nothing else has the keyboard, and the sign has done its part.
  if (view === 'manuscript') document.activeElement?.closest<HTMLElement>('.railbtn')?.blur()
  // Two keys: the settings refuse a place with anything else in it.
  void change('lastPlace', { project: state.project?.dir ?? null, book: state.book?.dir ?? null })
  void change('lastView', { view, addon: view === 'addon' ? state.addon : null })
  paint()
}

/** Lets the shelf's tiles tell of what was just written: their times, and the first page of a binder. */
async function tellWritten(): Promise<void> {
  await rooms.shelf.reloadBooks()
  rooms.shelf.paint()
}

/** Back to the place left last. It in turn leads back here, so two presses go to and fro. */
export async function goBack(): Promise<void> {
  if (!cameFrom) return
  const { view } = cameFrom
  if (view === 'addons' || view === 'addon') return stepUp(cameFrom)
  if (view === 'books') { if (state.project) goto('books') }
  else if (state.book) goto('manuscript')
  // The way over the shelf closed the volume.
  else await stepIn('manuscript')
}

/** One rung in: opens the project or the volume last worked in, where it still answers. */
export async function stepIn(view: 'books' | 'manuscript'): Promise<void> {
  if (view === 'books') {
    const project = projects.find(({ dir }) => dir === lastOpen.books)
    if (project && !project.broken) await openProject(project)
    return
  }
  const book = rooms.shelf.books().find(({ dir }) => dir === lastOpen.manuscript)
  if (book) await rooms.shelf.openBook(book)
}

/** Back to the storey above the work: the add-ons, or the workspace of one. */
export async function stepUp({ view, addon }: { view?: string | null; addon?: string | null }): Promise<void> {
  if (view === 'addons') await rooms.addons.openAddons()
  if (view !== 'addon' || !addon) return
  try {
    await rooms.workspace.openAddon(addon)
  } catch (fault) {
    // Switched off or gone since; whatever stood before still stands.
    console.error('the add-on one left in did not open:', (fault as Error)?.message ?? fault)
  }
}

export async function openProject(project: ProjectSummary): Promise<void> {
  state.project = project
  await rooms.shelf.reloadBooks()
  goto('books')
}

/** Reads the projects again and paints. */
export async function reload(): Promise<void> {
  takeProjects(await api.library.list())
  state.project = projects.find(({ dir }) => dir === state.project?.dir) ?? state.project
  paint()
}

/** Reads projects and volumes again after a change on disk. Only a change of paper or of breaks pours the sheets. */
export async function reloadAll(): Promise<void> {
  // The start reads all of it by itself.
  if (!palettes.length) return
  const breaks = breakName(state.book, settings.bookFont)
  const checked = () => JSON.stringify([state.book?.checks ?? {}, langsOf(state.book)])
  const checks = checked()
  await reload()
  await rooms.shelf.reloadBooks()
  const { book } = state
  if (book) state.book = rooms.shelf.books().find(({ dir }) => dir === book.dir) ?? book
  // An empty shelf would look as if the work were gone. The library says what became of its folder, and finds it again.
  if (state.view === 'books' && state.project?.broken) return goto('library')
  paint()
  // A pour lays the typesetting itself, once the text that stands in the old one is off the sheets.
  if (breaks !== breakName(state.book, settings.bookFont)) rooms.desk.repaginate()
  else rooms.desk.paintTypeset()
  if (checks !== checked()) rooms.desk.checksSwitched()
}

/** A project picked in the chooser. The one that is open already stays as it was left. */
async function openChosen(dir: string, byPointer: boolean): Promise<void> {
  forgetPress()
  // One made a second ago is not in the list held here.
  await reload()
  const project = projects.find(entry => entry.dir === dir)
  if (!project || project.broken) return
  if (dir !== state.project?.dir) {
    // What had the keyboard goes with the other project.
    ;(document.activeElement as HTMLElement | null)?.blur()
    await openProject(project)
    return rooms.shelf.focusVolume(null, !byPointer)
  }
  // It may be a new one, in the folder of one that went to the recycle bin.
  await rooms.shelf.reloadBooks()
  const { book } = state
  if (book && !rooms.shelf.books().some(({ dir }) => dir === book.dir)) goto('books')
  else rooms.shelf.paint()
}

/** A project that was moved has been found again. Where it is the open one, the window goes on in it as it stands. */
async function followFound(from: string, to: string): Promise<void> {
  const there = (dir: string) => dir === from || /^[\\/]/.test(dir.slice(from.length)) && dir.startsWith(from) ? to + dir.slice(from.length) : dir
  for (const view of ['books', 'manuscript'] as const) lastOpen[view] = lastOpen[view] && there(lastOpen[view])
  if (state.project) state.project = { ...state.project, dir: there(state.project.dir) }
  if (state.book) state.book = { ...state.book, dir: there(state.book.dir) }
  rooms.desk.folderMoved(there)
  await reloadAll()
}

/** The mouse's own back and forward buttons walk the ladder. */
function thumb(button: number): void {
  const at = LADDER.indexOf(state.view as typeof LADDER[number])
  if (at < 0) return
  if (button === 3) goto(LADDER[at - 1])
  const inner = LADDER[at + 1]
  if (button === 4 && inner && inner !== 'library') void run('Thumb', stepIn(inner))
}

/** Lays the listeners that lead to another view. */
export function watchWays(veiled: () => boolean): void {
  api.library.onOpen((dir, byPointer) => void run('Opening', openChosen(dir, byPointer)))
  api.library.onFound((from, to) => void run('Following a project', followFound(from, to)))
  api.library.onChanged(() => void run('Reloading', reloadAll()))
  window.addEventListener('mouseup', event => { if (!veiled()) thumb(event.button) })
}
