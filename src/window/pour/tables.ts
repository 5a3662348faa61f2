import { blockText, cellAligns, cellAt, colWidths, colsOf, sliceRuns, tableCells, type Block } from '../../common/editor'
import { el } from '../page/elements'
import { captionNode } from './captions'
import { edgeNode, hollowNode } from './holds'
import { drawRuns } from './runs'

/**
 * Draws the rows of a table between two offsets, as a grid. The separators are not drawn: each cell says where its
 * text begins. Rows keep the numbers they have in the whole table.
 */
export function drawTable(line: HTMLElement, block: Block, start: number, end: number): void {
  const text = blockText(block)
  const cols = colsOf(block)
  const cells = tableCells(text)
  const aligns = cellAligns(block) ?? []
  const begins = start === 0
  const ends = end >= text.length
  const first = begins ? 0 : cellAt(text, start)
  const behind = ends ? cells.length : cellAt(text, end)

  const head = cells[first][0]
  // Each cell looks its runs up among those of the piece: a long table has thousands.
  const runs = sliceRuns(block.runs, head, cells[behind - 1]?.[1] ?? head)
  const drawn: Node[] = begins ? [edgeNode('head', 0)] : []
  for (let index = first; index < behind; index++) {
    const [from, to] = cells[index]
    const cell = cellNode(index, first, cols, from)
    if (aligns[index]) cell.style.textAlign = aligns[index]
    drawRuns(cell, sliceRuns(runs, from - head, to - head))
    if (!cell.firstChild) cell.append(hollowNode())
    drawn.push(cell)
  }
  if (ends) {
    // A short last row stays short in the chapter; on paper it is closed.
    for (let index = behind; index % cols; index++) {
      const filler = cellNode(index, first, cols, text.length)
      filler.classList.add('filler')
      filler.append(hollowNode())
      drawn.push(filler)
    }
    drawn.push(edgeNode('tail', text.length))
  }
  const caption = begins ? captionNode(block, Number(line.dataset.block)) : null
  if (caption) drawn.push(caption)
  line.replaceChildren(...drawn)
  line.style.setProperty('--cols', String(cols))
  widthsInto(line, colWidths(block))
}

/** Takes the rows from an offset on off a drawn table. */
export function cutTable(line: HTMLElement, end: number): void {
  for (const node of Array.from(line.children) as HTMLElement[]) if (Number(node.dataset.at) >= end) node.remove()
}

/** `first` is the piece's first cell: what stands in its first row or column draws the table's outer line. */
function cellNode(index: number, first: number, cols: number, at: number): HTMLElement {
  const cell = el('span', 'cell')
  cell.dataset.at = String(at)
  cell.dataset.row = String(Math.floor(index / cols))
  if (index - first < cols) cell.classList.add('top')
  if (index % cols === 0) cell.classList.add('fore')
  return cell
}

/** Lays a table's columns by their shares of the measure, or evenly. Needs no pour, so a column can be dragged. */
export function widthsInto(line: HTMLElement, shares: readonly number[] | null): void {
  if (shares) line.style.setProperty('--widths', shares.map(share => `minmax(0, ${share}fr)`).join(' '))
  else line.style.removeProperty('--widths')
}
