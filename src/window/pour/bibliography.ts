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

/** Lays what has no room on the sheet where a list begins onto further ones at the end of its stack. */
export function partBibliography(stack: HTMLElement, list: HTMLElement): void {
  const rows = [...list.querySelectorAll<HTMLElement>('.bibrow')]
  let body = list.querySelector('.sheet-body') ?? list.parentElement!
  /** The first row on the sheet. */
  let first = 0
  while (first < rows.length) {
    const foot = body.getBoundingClientRect().bottom + 1
    const over = rows.findIndex((row, at) => at >= first && row.getBoundingClientRect().bottom > foot)
    // Under a text the title goes along with its first row. Elsewhere a row that is too tall for any sheet stands alone on one.
    const whole = over === 0 && body === list.parentElement && list.previousElementSibling !== null
    const next = whole ? 0 : Math.max(over, first + 1)
    if (over < 0 || next === rows.length) return
    const leaf = stack.appendChild(el('div', 'sheet bibliography'))
    leaf.contentEditable = 'false'
    body = leaf.appendChild(el('div', 'sheet-body'))
    body.append(...whole ? [list] : rows.slice(next))
    first = next
  }
}
