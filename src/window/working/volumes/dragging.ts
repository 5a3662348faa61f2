import type { VolumeRecord } from '../../../common/records'
import { carriesFile, el } from '../../page'
import { placeBook } from './placing'
import { placeOf } from './order'
import { books } from './shelf'

// A volume's tile dragged to another place among its kind. A line in the gap between two tiles shows where it will land.

let draggingBook: VolumeRecord | null = null

const bookLine = el('div', 'dropline-v')
bookLine.hidden = true
/** From a tile's edge to the middle of the gap beside it. */
const BOOK_GAP = 6

export function acceptBook(tile: HTMLElement, book: VolumeRecord): void {
  /** Whether a tile of the kind is what hangs over this one. */
  const takes = (event: DragEvent) => !carriesFile(event) && draggingBook?.kind === book.kind

  tile.addEventListener('dragstart', event => {
    draggingBook = book
    event.dataTransfer!.effectAllowed = 'move'
    event.dataTransfer!.setData('text/plain', book.title)
    // The picture that travels with the pointer is taken first, of the tile at full strength.
    requestAnimationFrame(() => { if (draggingBook === book) tile.classList.add('lifted') })
  })
  tile.addEventListener('dragover', event => {
    if (!draggingBook || carriesFile(event)) return
    event.preventDefault()
    event.dataTransfer!.dropEffect = takes(event) ? 'move' : 'none'
    if (takes(event)) showBookLine(tile, beforeCard(event, tile))
  })
  tile.addEventListener('dragleave', ({ relatedTarget }) => {
    if (!tile.parentElement?.contains(relatedTarget as Node | null)) bookLine.hidden = true
  })
  tile.addEventListener('drop', event => {
    if (!takes(event)) return
    event.preventDefault()
    const moved = draggingBook!
    const at = placeOf(books, book)
    const to = beforeCard(event, tile) ? at : at + 1
    clearBookDrag()
    if (at >= 0) void placeBook(moved, to)
  })
  tile.addEventListener('dragend', clearBookDrag)
}

function beforeCard({ clientX }: DragEvent, tile: HTMLElement): boolean {
  const { left, width } = tile.getBoundingClientRect()
  return clientX < left + width / 2
}

function showBookLine(tile: HTMLElement, before: boolean): void {
  const grid = tile.parentElement!
  if (bookLine.parentElement !== grid) grid.append(bookLine)
  bookLine.style.left = `${before ? tile.offsetLeft - BOOK_GAP : tile.offsetLeft + tile.offsetWidth + BOOK_GAP}px`
  bookLine.style.top = `${tile.offsetTop}px`
  bookLine.style.height = `${tile.offsetHeight}px`
  bookLine.hidden = false
}

function clearBookDrag(): void {
  draggingBook = null
  bookLine.hidden = true
  for (const lifted of document.querySelectorAll('.lifted')) lifted.classList.remove('lifted')
}
