import { endOf } from '../../../common/editor'
import { el, number, run } from '../../page'
import { state } from '../../working'
import { editBook } from '../../working/volumes'
import { tk, tree } from '../order'
import { rooms } from '../rooms'
import { reach } from '../sheets'
import { desk } from '../state'
import { bookButton, bookEdit, bookExtent as strip, bookWords } from './column'
import { bookExtent, bookPages, treeWords } from './figures'

// What stands above and below the rows: the volume's name with all its words, and how long the book is.

export function paintBookname(): void {
  const { book } = state
  const edit = tk('dialog.book.editTitle')
  bookButton.textContent = bookButton.dataset.tip = book?.title ?? ''
  bookEdit.dataset.tip = edit
  bookEdit.setAttribute('aria-label', edit)
  bookButton.disabled = bookEdit.disabled = !book
  bookWords.textContent = book ? number(tree.chapterTree.reduce((sum, node) => sum + treeWords(node), 0)) : ''
}

export function paintExtent(): void {
  strip.hidden = !state.book
  if (!state.book) return
  const pages = bookPages()
  const lines = [tk('tree.extentWords', { count: number(bookExtent().words) })]
  if (pages !== null) lines.push(tk(`tree.extentPages.${pages === 1 ? 'one' : 'many'}`, { count: number(pages) }))
  strip.replaceChildren(...lines.map(line => el('span', 'extentline', line)))
  rooms.tree.countOwed()
}

/** The dialog warns with the number of sheets that a new pour would move, so all of them have to stand. */
function edit(): void {
  const { book } = state
  if (!book) return
  const { openDoc, pages } = desk.view
  if (openDoc) reach(endOf(openDoc))
  void run('Editing the volume', editBook(book, openDoc ? Math.max(pages.length, desk.view.pages.length) : 0))
}
bookButton.addEventListener('click', edit)
bookEdit.addEventListener('click', edit)
