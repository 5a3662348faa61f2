/*
 * Lays add-on rows behind a menu's own rows each time withAdded is called, which openMenu does at
 * every opening.
 */
import { MENU_OWN, type AddedMenuRow, type MenuId } from '../../../common/menus'
import { keyHint } from '../../page'
import { addedRows, followRows } from '../../page/addedrows'
import type { FloatingItem } from '../../page/floating'
import { state } from '../../working'

// The rows that add-ons lay into the menus of the title bar, at their foot.

const held = followRows<AddedMenuRow>('menu')

export function withAdded(id: MenuId, items: readonly FloatingItem[]): readonly FloatingItem[] {
  const takes: readonly string[] = MENU_OWN.find(menu => menu.id === id)!.takes
  // In a view the menu does not take, an empty list goes in.
  const rows = addedRows('menu', takes.includes(state.view) ? held().filter(({ menu }) => menu === id) : [], { menu: id })
  // No rows, no separator: the given list comes back itself.
  return rows.length ? [...items, { separator: true }, ...rows.map(({ entry, row }) => row.items ? row : { ...row, shortcut: keyHint(entry.id) })] : items
}
