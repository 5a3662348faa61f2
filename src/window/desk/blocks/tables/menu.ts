/*
 * Builds the menu rows for the table cell under a node. The drawn line gives the block's index and
 * the cell gives a place in its text, which `cellNow` turns into row and column. Each entry keeps
 * these numbers from when the menu was built and hands them to a step once chosen.
 */
import { blockText, colWidths, tableRows } from '../../../../common/editor'
import { t } from '../../../page'
import type { FloatingItem } from '../../../page/floating'
import { desk } from '../../state'
import { dropBlank, lineOf } from '../../writing'
import { cellNow, tableStep, widthStep } from './edits'

/** The rows of the cell at a node of the drawn sheets; null outside of a table's cells. */
export function cellMenu(node: Element): FloatingItem[] | null {
  const cell = node.closest<HTMLElement>('.cell')
  // Without a cell this is 0 and not NaN, so it is `spot` that turns such a node away.
  const index = Number(cell && lineOf(cell)?.dataset.block)
  const table = desk.view.openDoc?.blocks[index]
  // With three columns, cell 7 gives row 2 and column 1, both counted from 0.
  const spot = cell && cellNow([index, Number(cell.dataset.at)])
  if (!spot || !table) return null
  const { row, col, cols } = spot
  const entry = (id: string, icon: string, act: () => void) => ({ id: `:${id}`, icon, label: t(`table.${id}`), act })
  return [
    entry('rowAbove', 'add_row_above', () => tableStep(index, 'addRow', row)),
    entry('rowBelow', 'add_row_below', () => tableStep(index, 'addRow', row + 1)),
    ...tableRows(blockText(table), cols).length > 1 ? [entry('rowDrop', 'delete', () => tableStep(index, 'dropRow', row))] : [],
    { separator: true },
    entry('colBefore', 'add_column_left', () => tableStep(index, 'addCol', col)),
    entry('colAfter', 'add_column_right', () => tableStep(index, 'addCol', col + 1)),
    ...cols > 1 ? [entry('colDrop', 'delete', () => tableStep(index, 'dropCol', col))] : [],
    ...colWidths(table) ? [{ separator: true } as const, entry('colsEven', 'view_column', () => widthStep(index, null))] : [],
    { separator: true },
    // An add-on may have put a paragraph above it while the menu stood.
    entry('drop', 'delete', () => { if (desk.view.openDoc?.blocks[index]?.form === 'table') dropBlank(index) }),
  ]
}
