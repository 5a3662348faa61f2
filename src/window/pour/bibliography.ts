import { el } from '../page/elements'
import { drawRuns } from './runs'

/** The list of sources: a sheet of its own, or a stretch that follows the last text of a sheet's body. */
export function bibliographyNode(title: string, entries: readonly string[], ownPage: boolean): HTMLElement {
  const rows = entries.map(entry => {
    const row = el('p', 'bibrow')
    drawRuns(row, [{ t: entry }])
    return row
  })
  const node = el('div', ownPage ? 'sheet bibliography' : 'bibflow')
  node.contentEditable = 'false'
  if (!ownPage) {
    node.append(el('p', 'heading form-h1', title), ...rows)
    return node
  }
  const head = node.appendChild(el('div', 'chead'))
  head.append(el('div', 'ctitle', title))
  node.appendChild(el('div', 'sheet-body')).append(...rows)
  return node
}
