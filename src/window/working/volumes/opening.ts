import type { BookAsked } from '../../../common/dialogs'
import { failed, type VolumeKind, type VolumeRecord } from '../../../common/records'
import { api, askDialog, notice, pickWords, renameInPlace, run, showStrip } from '../../page'
import { goto, reload, rooms, state } from '..'
import { focusBook } from './placing'
import { freeBookName } from './names'
import { books, kindsOf, reloadBooks } from './shelf'

// What an author does with volumes: open, make, edit, fill, write out and throw away.

/** The opening of a volume that is in force; of several the last one wins. */
let openingNow: Promise<void> = Promise.resolve()

/**
 * Opens a volume on the desk. `bare` is for one that an import is about to fill. Answers whether it is the one that
 * stands there in the end.
 */
export async function openBook(book: VolumeRecord, bare = false): Promise<boolean> {
  // Before anything moves, so that what is unwritten goes into the files of the volume being left.
  void run('Keeping the place', rooms.desk.keepPlace())
  await rooms.desk.saveChapter()
  state.book = book
  openingNow = toDesk(bare)
  for (let waited; waited !== openingNow;) await (waited = openingNow)
  return state.book?.dir === book.dir
}

async function toDesk(bare: boolean): Promise<void> {
  if (!await rooms.desk.loadManuscript(bare)) return
  goto('manuscript')
  await rooms.desk.restoreHalves()
}

/** Reads again what no broadcast tells of: a volume made, and the project's count of them. */
async function readAgain(): Promise<void> {
  await reloadBooks()
  await reload()
}

/** Makes a volume, which starts from the settings of the last one of its kind. It is not opened. */
export async function newBook(make: VolumeKind = 'book'): Promise<void> {
  const { project } = state
  if (project) await bookDialog({ make, dir: project.dir, last: kindsOf(make).at(-1) ?? null })
}

/** Asks for a volume's settings. `pages` is how many sheets it stands on, where the desk has counted them. */
export async function editBook(book: VolumeRecord, pages = 0): Promise<void> {
  await bookDialog({ dir: state.project!.dir, book, pages })
}

async function bookDialog(spec: BookAsked): Promise<void> {
  const answer = await askDialog('book', spec)
  if (!answer?.dir) return
  await readAgain()
  // What an author does next is open it; the tile may also stand below the window's edge.
  focusBook(answer.dir)
}

/** Brings documents into a volume; without paths the author picks them. */
export async function importInto(book: VolumeRecord, paths?: string[]): Promise<void> {
  if (await openBook(book)) await (paths ? rooms.desk.importFiles(paths) : rooms.desk.pickAndImport())
}

export async function exportFromTile(book: VolumeRecord): Promise<void> {
  if (await openBook(book)) await rooms.desk.runExport(state.book ?? book, { hasSelection: false, hasOpen: false, chapters: [], openId: null })
}

/** Makes a volume out of documents. The import is planned first, so that dismissing it leaves no empty volume. */
export async function importAsNew(kind: VolumeKind, given?: string[]): Promise<void> {
  const paths = given ?? await pickWords()
  if (!paths.length || !state.project) return
  const plan = await rooms.desk.planImport(paths, true)
  if (!plan) return
  const made = await api.books.create(state.project.dir, freeBookName(paths, kind, books), kind)
  if (failed(made)) {
    const { code, message } = made.error
    await notice('notice.books.create.title', 'notice.books.create.body', { message: message ?? code }, true, kind)
    return
  }
  await readAgain()
  const book = books.find(({ dir }) => dir === made.dir)
  if (book && await openBook(book, true)) await rooms.desk.applyImport(paths, plan)
}

/** The folder keeps its name; the tile's text is painted by the broadcast after the write. */
export function startBookRename(tile: HTMLElement, { dir, title, kind }: VolumeRecord): void {
  renameInPlace(tile, title, 'dialog.book.name', kind, wanted => api.books.set(dir, { title: wanted }), wanted => ['books', 'set', dir, { title: wanted }])
}

export async function deleteBook({ dir, title, kind }: VolumeRecord): Promise<void> {
  const sure = await askDialog('confirm', {
    of: kind, title: 'dialog.trashBook.title', body: 'dialog.trashBook.body', values: { name: title },
    confirm: 'dialog.trashBook.confirm', severe: true,
  })
  if (!sure) return
  const answer = await api.books.trash(dir)
  if (failed(answer)) await notice('notice.books.trash.title', 'notice.books.trash.body', { message: answer.error.message ?? '' }, true, kind)
  else showStrip('strip.trashedBook', { name: title })
}
