/*
 * Builds the buttons of the shelf from volume records and ties keys, clicks, drops and menu rows
 * to the functions that carry them out. A tile takes its name, preview and count from the shelf's
 * lists as they are when it is built, so a changed list shows only once tiles are built anew. The
 * menu is put together at the press, after two answers have come, and therefore looks the tile up
 * again by its folder.
 */
import type { VolumeKind, VolumeRecord } from '../../../common/records'
import { acceptDrop, api, coverRows, el, hotkey, importTable, keyHint, run, t, tileFoot } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { state } from '..'
import { card, face, openMenu, signFace } from './card'
import { acceptBook } from './dragging'
import { moveBook, neighbour, tileOf } from './placing'
import { bookMeta, bookName } from './names'
import { deleteBook, editBook, exportFromTile, importInto, newBook, openBook, startBookRename } from './opening'
import { books, previews } from './shelf'

/** The tile that makes a volume, first among its kind. */
export function newBookTile(kind: VolumeKind): HTMLElement {
  const tile = el('button', 'pcard')
  tile.type = 'button'
  tile.append(signFace('add', 'cover new'), el('span', 'pname', t('books.new', null, kind)))
  tile.addEventListener('click', () => void run('New volume', newBook(kind)))
  return tile
}

/**
 * A tile keeps no index: a move is reckoned from the shelf's order at the moment of the key.
 * `rename` names `tile` before it is assigned, which works only because it is called later.
 */
export function bookTile(book: VolumeRecord): HTMLElement {
  const { dir, kind, cover, id } = book
  const name = bookName(book, books, state.project)
  const tile = card({
    open: () => void run('Opening the book', openBook(book)),
    rename: () => startBookRename(tile, book),
    remove: () => void run('Deleting the book', deleteBook(book)),
    menu: (x, y) => void run('The menu', bookMenu(book, x, y)),
    key(event) {
      // A key that is no move gives no step and the answer false. At the end of a row the answer
      // is still true, though moveBook finds no neighbour there and writes nothing.
      const step = MOVES[hotkey(event) ?? '']
      if (step) void moveBook(book, step)
      return Boolean(step)
    },
  })
  tile.dataset.book = dir
  tile.draggable = true
  tile.append(
    kind === 'binder' ? leafFace(book, name) : face(cover, name),
    el('span', 'pname', name),
    tileFoot(bookMeta(book, previews.get(dir)?.count), id),
  )
  acceptDrop(tile, book, paths => importInto(book, paths))
  acceptBook(tile, book)
  return tile
}

/** The keys that move a chapter out of a section and into one move a volume along its row. */
const MOVES: Record<string, 1 | -1 | undefined> = { moveOut: -1, moveIn: 1 }

/** A binder shows the first page of what is in it, unless it has a cover. */
function leafFace({ dir, cover }: VolumeRecord, name: string): HTMLElement {
  const stack = el('span', 'leafstack')
  // A binder without a preview counts as an empty one and gets the blank leaf.
  const lines = previews.get(dir)?.lines ?? []
  if (cover || !lines.length) stack.append(face(cover, name, cover ? 'cover' : 'cover leaf blank'))
  else {
    const text = el('span', 'ltext')
    text.append(...lines.map(line => el('span', '', line)))
    stack.appendChild(el('span', 'cover leaf')).append(text)
  }
  return stack
}

async function bookMenu(book: VolumeRecord, x: number, y: number): Promise<void> {
  const [reads, writes] = await Promise.all([importTable(), api.export.formats()])
  // The shelf may have been painted meanwhile.
  const tile = tileOf(book.dir)
  if (!tile) return
  const moves: FloatingItem[] = []
  // Neighbours are of the same kind, so the first binder gets no move to the front even with books
  // before it. Of two binders the first has only `back`, the second only `front`.
  if (neighbour(book, -1)) moves.push({ id: 'front', icon: 'arrow_back', label: t('menu.moveFront'), shortcut: keyHint('moveOut'), act: () => moveBook(book, -1) })
  if (neighbour(book, 1)) moves.push({ id: 'back', icon: 'arrow_forward', label: t('menu.moveBack'), shortcut: keyHint('moveIn'), act: () => moveBook(book, 1) })
  const documents: FloatingItem[] = []
  if (reads.length) documents.push({ id: 'import', icon: 'download', label: t('import.menu'), act: () => importInto(book) })
  if (writes.length) documents.push({ id: 'export', icon: 'upload', label: t('export.menu'), act: () => exportFromTile(book) })
  // One separator object serves in up to three places. Each optional group brings its own, so an
  // empty group never leaves two lines side by side.
  const line: FloatingItem = { separator: true }
  openMenu(x, y, ['books.tile', { volume: book.kind ?? 'book', title: bookName(book, books, state.project), id: book.id }], [
    { id: 'open', icon: 'menu_book', label: t('menu.open'), act: () => openBook(book) },
    { id: 'rename', icon: 'edit', label: t('menu.rename'), shortcut: keyHint('rename'), act: () => startBookRename(tile, book) },
    { id: 'edit', icon: 'tune', label: t('menu.editBook'), act: () => editBook(book) },
    ...coverRows(book, Boolean(book.cover)),
    ...(moves.length ? [line, ...moves] : []),
    ...(documents.length ? [line, ...documents] : []),
    line,
    { id: 'delete', icon: 'delete', label: t('menu.deleteBook'), shortcut: keyHint('remove'), danger: true, act: () => deleteBook(book) },
  ], tile)
}
