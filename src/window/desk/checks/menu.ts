import { blockText } from '../../../common/editor'
import { t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { openOver, sheetRows } from '../blocks'
import { rooms } from '../rooms'
import { layTo, movable, sheetOf, sheetShift, startMove } from '../sheets'
import { desk } from '../state'
import { heldPassage, toolRange, tongueRows } from '../tools'
import { splitHere } from '../tree'
import type { Position } from '../writing'
import { overCell, overSheets } from './places'

// The one menu over the sheets. A thing on the paper brings rows of its own and stands alone with them. A marked word brings
// its corrections, on top of the rows of its table's cell or of the sheet's own.

/** Where a menu was asked for. What its rows do they do there, wherever the pointer is by then. */
export interface MenuPoint {
  x: number
  y: number
  over?: number
  /** What lies there, and the position in the drawn text; null beside the text. */
  node: Element
  at: Position | null
}

/** Opens the menu at a spot: `own` is what was found there, `cell` the rows of a table's cell around it. */
export function openSheetMenu(spot: MenuPoint, own: readonly FloatingItem[] | null, cell: readonly FloatingItem[] | null): void {
  const rows = lined(cell ? [own ?? [], cell] : [[...own ?? [], ...textRows(spot)], paperRows(spot)])
  openOver(own ? besideLine(spot) : spot, (cell ? overCell : overSheets)(spot.node, rows))
}

/** Under or over the line that was pointed at: whoever chooses a correction still reads the word. */
function besideLine(spot: MenuPoint): MenuPoint {
  if (!spot.at || spot.over !== undefined) return spot
  const letter = document.createRange()
  letter.selectNodeContents(spot.at[0])
  if (spot.at[0] instanceof Text) {
    const at = Math.max(0, Math.min(spot.at[1], spot.at[0].length - 1))
    letter.setStart(spot.at[0], at)
    letter.setEnd(spot.at[0], at + 1)
  }
  const { top, bottom } = letter.getBoundingClientRect()
  return bottom > top ? { ...spot, y: Math.round(bottom) + 4, over: Math.round(top) - 4 } : spot
}

/** Groups of rows with a line between any two. */
export const lined = (groups: readonly (readonly FloatingItem[])[]): FloatingItem[] =>
  groups.filter(group => group.length).flatMap((group, at) => at ? [{ separator: true } as const, ...group] : [...group])

/** What can be done at the place in the text that the author holds. */
function textRows({ x, y, node }: MenuPoint): FloatingItem[] {
  const doc = desk.view.openDoc
  const range = doc && toolRange()
  const passage = range !== null && (range[0][0] !== range[1][0] || range[0][1] !== range[1][1])
  const rows: FloatingItem[] = []
  if (doc) rows.push({ id: ':note', icon: 'sticky_note_2', label: t(heldPassage() ? 'menu.noteHere' : 'menu.newNote'), act: () => rooms.cards.newNote(x, y) })
  if (range && !passage && desk.view.stack.contains(node)) {
    rows.push({ id: ':split', icon: 'content_cut', label: t('menu.splitHere'), act: () => splitHere(range[0]) })
  }
  // In a paragraph without text there is nothing that could speak a language.
  if (range && (passage || blockText(doc.blocks[range[0][0]]))) {
    rows.push({ id: ':tongue:?', icon: 'language', label: t('tongue.menu'), items: tongueRows() })
  }
  return rows
}

/** What can be done with the paper, and with the sheet that lies there. */
function paperRows({ x, node }: MenuPoint): FloatingItem[] {
  const sheet = desk.view.openDoc ? sheetOf(node) : null
  return [
    ...movable() ? [{ id: ':move', icon: 'drag_pan', label: t('menu.moveSheet'), act: () => startMove(x) }] : [],
    ...movable() && sheetShift() ? [{ id: ':middle', icon: 'filter_center_focus', label: t('menu.centreSheet'), act: () => layTo('sheetShift', null, true) }] : [],
    ...sheet === null ? [] : sheetRows(sheet),
  ]
}
