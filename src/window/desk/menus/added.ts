import { MENU_OWN, type AddedMenuRow, type MenuId } from '../../../common/menus'
import { api, keyHint, run } from '../../page'
import { addedRows, type Menu } from '../../page/addedrows'
import { state } from '../../working'

// The rows that add-ons lay into the menus of the title bar, at their foot.

/** As they were last told; a menu that stands open keeps what it was opened with. */
let held: readonly AddedMenuRow[] = []

async function read(): Promise<void> {
  const entries = await api.menu.entries()
  held = entries.filter(({ owner }) => owner !== undefined) as unknown as AddedMenuRow[]
}
const follow = () => void run('The entries of the menu bar', read())
api.menu.onChanged(follow)
follow()

export function barMenu(id: MenuId, { items, onPick }: Menu): Menu {
  const takes: readonly string[] = MENU_OWN.find(menu => menu.id === id)!.takes
  const { rows, over } = addedRows('menu', takes.includes(state.view) ? held.filter(({ menu }) => menu === id) : [], { menu: id })
  if (!rows.length) return { items, onPick }
  return {
    items: [...items, { separator: true }, ...rows.map(({ entry, row }) => row.items ? row : { ...row, shortcut: keyHint(entry.id) })],
    onPick: over(onPick),
  }
}
