import { blockText, cellAligns, cellAt, colWidths, colsOf, sliceRuns, tableCells, type Block } from '../../common/editor'
import { el } from '../page/elements'
import { captionNode } from './captions'
import type { Drawing } from './drawing'
import { edgeNode, hollowNode } from './holds'
import { drawRuns } from './runs'

/**
 * Draws the rows of a table between two offsets, as a grid. The separators are not drawn: each cell says where its
 * text begins. Rows keep the numbers they have in the whole table. A row taller than a sheet is cut inside a cell: what
 * is behind the cut follows overleaf in its own columns.
 */
export function drawTable(line: HTMLElement, block: Block, start: number, end: number, drawing: Drawing): void {
  const text = blockText(block)
  const cols = colsOf(block)
  const cells = tableCells(text)
  const aligns = cellAligns(block) ?? []
  const begins = start === 0
  const ends = end >= text.length
  const first = begins ? 0 : cellAt(text, start)
  const top = first - first % cols
  const last = cellAt(text, end)
  const behind = ends ? cells.length : last + Number(cells[last][0] < end)

  // Each cell looks its runs up among those of the piece: a long table has thousands.
  const runs = sliceRuns(block.runs, start, end)
  const drawn: Node[] = begins ? [edgeNode('head', 0)] : []
  const fill = (index: number, at: number) => {
    const filler = cellNode(index, top, cols, at)
    filler.classList.add('filler')
    filler.append(hollowNode())
    drawn.push(filler)
  }
  for (let index = top; index < first; index++) fill(index, start)
  for (let index = first; index < behind; index++) {
    const [from, to] = cells[index]
    const at = Math.max(from, start)
    const cell = cellNode(index, top, cols, at)
    if (aligns[index]) cell.style.textAlign = aligns[index]
    drawRuns(cell, sliceRuns(runs, at - start, Math.min(to, end) - start), drawing, at > from)
    if (!cell.firstChild) cell.append(hollowNode())
    drawn.push(cell)
  }
  // A short last row stays short in the chapter; on paper it is closed.
  for (let index = behind; index % cols; index++) fill(index, Math.min(end, text.length))
  if (ends) drawn.push(edgeNode('tail', text.length))
  const caption = begins ? captionNode(block, Number(line.dataset.block), drawing) : null
  if (caption) drawn.push(caption)
  line.replaceChildren(...drawn)
  line.style.setProperty('--cols', String(cols))
  widthsInto(line, colWidths(block))
}

/** The same as drawing a table anew, where the line holds a longer piece of it that begins at `start`. */
export function cutTable(line: HTMLElement, block: Block, start: number, end: number, drawing: Drawing): void {
  if (!line.querySelector(`:scope > .fore[data-at="${end}"]`)) return drawTable(line, block, start, end, drawing)
  for (const node of Array.from(line.children) as HTMLElement[]) if (Number(node.dataset.at) >= end) node.remove()
}

/** `top` is where the piece's first row begins: what stands in its first row or column draws the table's outer line. */
function cellNode(index: number, top: number, cols: number, at: number): HTMLElement {
  const cell = el('span', 'cell')
  cell.dataset.at = String(at)
  cell.dataset.row = String(Math.floor(index / cols))
  if (index - top < cols) cell.classList.add('top')
  if (index % cols === 0) cell.classList.add('fore')
  return cell
}

/** Lays a table's columns by their shares of the measure, or evenly. Needs no pour, so a column can be dragged. */
export function widthsInto(line: HTMLElement, shares: readonly number[] | null): void {
  if (shares) line.style.setProperty('--widths', shares.map(share => `minmax(0, ${share}fr)`).join(' '))
  else line.style.removeProperty('--widths')
}
