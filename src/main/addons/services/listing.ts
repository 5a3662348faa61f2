import type { Plain } from '../../../common/port'
import { failed, type TreeEntry, type TreeRead } from '../../../common/records'
import { isRow } from '../../../common/row'
import { rowsOf } from '../../../common/tree'
import { bookTitle, idOf, layHooks, listBooks, listProjects, readTree } from '../../library'
import { opened, serves } from '../host'
import { provide } from '../points/offers'
import { askWorking } from './asking'
import { askedInBook } from './place'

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

/** An entry with all it holds, without where the author last stood in each chapter and how many sheets it takes. */
function seen({ caret: _caret, pages: _pages, pagesKey: _key, ...entry }: TreeEntry): TreeEntry {
  return (entry.type === 'section' ? { ...entry, items: (entry.items as TreeEntry[]).map(seen) } : entry) as TreeEntry
}
const alone = ({ items: _items, ...entry }: TreeEntry): object => entry

/** The tree of the open volume. `call` is what a refusal names. */
export function treeOf(book: string, call: string): Omit<TreeRead, 'halves' | 'mtime'> {
  const read = readTree(book)
  if (failed(read)) throw new Error(`${call} cannot be answered: the open book is not one this program knows`)
  const { halves: _halves, mtime: _mtime, tree, ...more } = read
  return { ...more, tree: tree.map(seen) }
}

serves('tree', async () => {
  const { book } = await askedInBook('tree')
  return { ...treeOf(book, 'addon:tree'), title: bookTitle(book) }
})

/** The open volume by its id, and its entries in reading order. */
async function treeEntries(call: string): Promise<{ book: string | null; entries: object[] }> {
  const place = await standing()
  if (!place) throw new Error(`${call} cannot be answered: the window did not say where it stands`)
  if (!place.book) return { book: null, entries: [] }
  return { book: idOf(place.book), entries: rowsOf(treeOf(place.book, call).tree).map(alone) }
}
serves('treeRows', () => treeEntries('addon:treeRows'))
provide('chapters', async () => {
  const { book, entries } = await treeEntries('use("program").call("chapters")')
  return { book, chapters: entries }
}, 'writing:read')

layHooks({
  chapterOpened: entryOf => opened(() => {
    const entry = entryOf()
    return entry && alone(seen(entry)) as Plain
  }),
})
