import type { TreeEntry } from '../../../common/records'
import { failed } from '../../../common/records'
import { isRow } from '../../../common/row'
import { idOf, knownBook, listBooks, listProjects, readTree } from '../../library'
import { serves } from '../host'
import { askWorking } from './asking'

// What add-ons may know of the shelf and of the open volume's tree: ids and titles, and never a folder.

/** Where the author stands, by folder; null where the window does not say. */
async function standing(): Promise<{ book: string | null; project: string | null } | null> {
  const said = await askWorking('place')
  const folder = (value: unknown) => typeof value === 'string' && value ? value : null
  return isRow(said) ? { book: folder(said.book), project: folder(said.project) } : null
}

serves('libraryList', async () => {
  const place = await standing()
  return listProjects().filter(({ broken }) => !broken).map(({ id, dir, name }) => ({
    id, title: name, open: dir === place?.project,
    books: listBooks(dir).map(book => ({ id: book.id, kind: book.kind, title: book.title, open: book.dir === place?.book })),
  }))
})

/** An entry without what it holds, and without where the author last stood in it and how many sheets it takes. */
function stripped(entry: TreeEntry): object {
  const { items, caret, pages, pagesKey, ...rest } = entry as TreeEntry & Record<string, unknown>
  return rest
}
const flat = (entries: readonly TreeEntry[]): object[] =>
  entries.flatMap(entry => [stripped(entry), ...entry.type === 'section' ? flat(entry.items) : []])

/** The open volume by its id, and its entries in reading order. `call` is what a refusal names. */
export async function treeEntries(call: string): Promise<{ book: string | null; entries: object[] }> {
  const place = await standing()
  if (!place) throw new Error(`${call} cannot be answered: the window did not say where it stands`)
  if (!place.book) return { book: null, entries: [] }
  const read = knownBook(place.book) ? readTree(place.book) : null
  if (!read || failed(read)) throw new Error(`${call} cannot be answered: the open book is not one this program knows`)
  return { book: idOf(place.book), entries: flat(read.tree) }
}
serves('treeRows', () => treeEntries('addon:treeRows'))
