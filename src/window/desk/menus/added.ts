import { MENU_OWN, type AddedMenuRow, type MenuId } from '../../../common/menus'
import { keyHint } from '../../page'
import { addedRows, followRows, type Menu } from '../../page/addedrows'
import { state } from '../../working'

// The rows that add-ons lay into the menus of the title bar, at their foot.

const held = followRows<AddedMenuRow>('menu')

export function barMenu(id: MenuId, { items, onPick }: Menu): Menu {
  const takes: readonly string[] = MENU_OWN.find(menu => menu.id === id)!.takes
  const { rows, over } = addedRows('menu', takes.includes(state.view) ? held().filter(({ menu }) => menu === id) : [], { menu: id })
  if (!rows.length) return { items, onPick }
  return {
    items: [...items, { separator: true }, ...rows.map(({ entry, row }) => row.items ? row : { ...row, shortcut: keyHint(entry.id) })],
    onPick: over(onPick),
  }
}
