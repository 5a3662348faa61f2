import { el, iconSpan } from '../../page'
import { treecol } from '../frame'
import './tree.css'

// The boxes of the tree column: the volume's name at its head, the rows, which roll, and the volume's extent at its foot.

/** The rows of the chapter tree. */
export const side = el('div', 'side')
side.setAttribute('role', 'tree')
side.setAttribute('aria-multiselectable', 'true')
side.dataset.tLabel = 'tree.label'

const button = (className: string) => {
  const made = el('button', className)
  made.type = 'button'
  return made
}

export const bookButton = button('bookbutton')
export const bookEdit = button('bookedit')
bookEdit.append(iconSpan('edit'))
export const bookWords = el('span', 'bookwords')
const bookName = el('div', 'bookname')
const title = el('h1', 'booktitle')
title.append(bookButton)
bookName.append(title, bookEdit, bookWords)

export const bookExtent = el('div', 'bookextent')
bookExtent.hidden = true

/** Where a drop will land. */
export const dropLine = el('div', 'dropline')
/** The box an author draws over the rows to choose them. */
export const marquee = el('div', 'marquee')
dropLine.hidden = marquee.hidden = true
/** Stands behind the last row. Only a list that is longer than its column gets room below it, and with that a scroll bar. */
export const listEnd = el('div')
side.append(listEnd, dropLine, marquee)
export function markLong(): void {
  const { bottom, height } = side.getBoundingClientRect()
  if (height) side.classList.toggle('long', listEnd.getBoundingClientRect().top + side.scrollTop > bottom)
}
new IntersectionObserver(markLong, { root: side }).observe(listEnd)

treecol.append(bookName, side, bookExtent)

/** What must outlast a repaint: a name being typed, and the rows being carried. */
export const hand: { naming: boolean; carried: ReadonlySet<string> } = { naming: false, carried: new Set() }
