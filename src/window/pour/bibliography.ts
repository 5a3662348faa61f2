import { el } from '../page/elements'
import { PLAIN } from './drawing'
import { drawRuns } from './runs'
import { fitHead } from './sheets'

/** The list of sources: a sheet of its own, or a stretch that follows the last text of a sheet's body. Without a title it stands under the sheet's own head. */
export function bibliographyNode(title: string, entries: readonly string[], ownPage: boolean): HTMLElement {
  const rows = entries.map(entry => {
    const row = el('p', 'bibrow')
    drawRuns(row, [{ t: entry }], PLAIN)
    return row
  })
  const node = el('div', ownPage ? 'sheet bibliography' : 'bibflow')
  node.contentEditable = 'false'
  if (!ownPage) {
    node.append(...title ? [el('p', 'heading form-h1', title)] : [], ...rows)
    return node
  }
  const head = node.appendChild(el('div', 'chead'))
  head.append(el('div', 'ctitle', title))
  node.appendChild(el('div', 'sheet-body')).append(...rows)
  return node
}

/** Lays what has no room on the sheet where a list begins onto further ones at the end of its stack. All rows are measured at once. */
export function partBibliography(stack: HTMLElement, list: HTMLElement): void {
  const head = list.querySelector<HTMLElement>(':scope > .chead')
  if (head) fitHead(head)
  const rows = [...list.querySelectorAll<HTMLElement>('.bibrow')]
  const boxes = rows.map(row => row.getBoundingClientRect())
  const foot = (list.querySelector('.sheet-body') ?? list.parentElement!).getBoundingClientRect().bottom
  /** The first row without room between its own foot and `bottom`; one too tall for any sheet stands alone on one. */
  const endFrom = (first: number, bottom: number) => {
    const over = boxes.findIndex((box, at) => at >= first && box.bottom > bottom + 1)
    return over < 0 ? rows.length : over
  }
  let first = endFrom(0, foot)
  // Under a text the title goes along with its first row.
  const above = first || !list.matches('.bibflow') ? null : list.previousElementSibling
  if (!above) first = Math.max(first, 1)
  let room = 0
  while (first < rows.length) {
    const leaf = stack.appendChild(el('div', 'sheet bibliography'))
    leaf.contentEditable = 'false'
    const body = leaf.appendChild(el('div', 'sheet-body'))
    room ||= body.getBoundingClientRect().height
    const top = first || !above ? boxes[first].top : above.getBoundingClientRect().bottom
    const end = Math.max(first + 1, endFrom(first, top + room))
    body.append(...first ? rows.slice(first, end) : [list])
    first = end
  }
}
