/*
 * Checks what an add-on describes as a row for a context menu or the menu bar, and turns it into
 * the entry that is laid. Both kinds go the same way: `rowOne` judges the common fields, the code
 * here judges where the row stands, and `rowShape` judges icon and items. The two judges are
 * handed to `rowPoint`, and the functions exported at the end come from the points it returns. A
 * description that breaks a rule throws an error naming the call, so no half-judged entry is
 * returned.
 */
import { ELEMENT_KIND } from '../../../common/editor'
import { CONTEXT_ELEMENT, CONTEXT_OWN, CONTEXT_PLACES, MENU_OWN, type AddedContextRow, type AddedMenuRow, type ContextList } from '../../../common/menus'
import { isRow } from '../../../common/row'
import { MOST_ROWS, refusal, rowOne, rowShape } from './judging'
import { addKey } from './keys'
import { rowPoint, type Judged } from './rows'

// The rows that add-ons lay into the program's menus. They only add: no row of the program's goes or moves, and there is no
// menu that an add-on opens by itself.

/** These open in the window of projects, where no script of an add-on's runs. */
const PROJECT_PLACES: readonly string[] = ['library.tile', 'library.surface']
/**
 * Only those of the program's lists that have `takes` set accept rows of add-ons; the refusal in
 * `groupOf` names the same ones.
 */
const GROUPS = CONTEXT_OWN.filter(({ takes }) => takes)

const CONTEXT = 'context.add()'
const wrongContext = refusal(CONTEXT)
/**
 * Either a listed place or the element prefix followed by a kind; the prefix is cut off first, so
 * `ELEMENT_KIND` tests the kind alone.
 */
const isPlace = (place: string): boolean => CONTEXT_PLACES.some(one => one === place) || (place.startsWith(CONTEXT_ELEMENT) && ELEMENT_KIND.test(place.slice(CONTEXT_ELEMENT.length)))

/**
 * A single place becomes a list of one, so "library.tile" gives ["library.tile"]. A missing `on`
 * becomes [undefined] and fails the string test, which has to come before `isPlace` calls string
 * methods.
 */
function placesOf(on: unknown): string[] {
  const places = Array.isArray(on) ? on : [on]
  if (places.length < 1 || places.length > MOST_ROWS || new Set(places).size < places.length || !places.every(one => typeof one === 'string')) {
    throw wrongContext(`on is a place, or a list of 1 to ${MOST_ROWS} different places`)
  }
  const strange = places.find(place => !isPlace(place))
  if (strange !== undefined) throw wrongContext(`"${strange}" is no place a menu opens at — ${CONTEXT_PLACES.join(', ')} or element:<kind>`)
  return places
}

function groupOf(group: unknown, on: readonly string[], items: unknown): string {
  const list = GROUPS.find(({ id }) => id === group)
  if (!list) throw wrongContext(`there is no group "${group}" — the program's are ${GROUPS.map(({ id }) => id).join(' and ')}, and a list of the add-on's own is an entry with items`)
  // The group has to exist at every place of the row: one place without it refuses the whole row.
  const away = on.find(place => !list.on.some(one => one === place))
  if (away !== undefined) throw wrongContext(`group "${list.id}" stands at ${list.on.join(' and ')}, not at ${away}`)
  if (items !== undefined) throw wrongContext('an entry with items stands in no group — a list inside edit or move would be a third level')
  return list.id
}

type ContextRow = Judged & { on: string[]; group?: string }

function contextEntry(description: unknown, editor: boolean): ContextRow {
  const judging = { call: CONTEXT, fields: ['on', 'id', 'label', 'icon', 'group', 'checked', 'when', 'items'], editor }
  const { given, entry } = rowOne(description, judging)
  const on = placesOf(given.on)
  const group = given.group === undefined ? undefined : groupOf(given.group, on, given.items)
  const items = rowShape(given, judging)
  // Asked only for editor scripts; one such place among several is enough to refuse the row.
  const away = editor ? on.find(place => PROJECT_PLACES.includes(place)) : undefined
  if (away !== undefined) throw wrongContext(`${away} opens in the window of projects, where no editor.js runs — lay it from addon.js or panel.js`)
  // An absent group or a null from `rowShape` spreads to nothing, so the entry has no such field.
  return { ...entry, on, ...group && { group }, ...items && { items } }
}

const context = rowPoint<Omit<ContextList, 'id'>, ContextRow>({
  name: 'context', point: 'context', call: CONTEXT, file: 'addonmenus.json', door: 'contextAdd', own: CONTEXT_OWN, judge: contextEntry,
})

const BAR = 'menu.add()'
const wrongBar = refusal(BAR)
type BarRow = Judged & { menu: string }

function barEntry(description: unknown, editor: boolean): BarRow {
  const judging = { call: BAR, fields: ['menu', 'id', 'label', 'icon', 'key', 'checked', 'when', 'items'], editor }
  const { given, entry } = rowOne(description, judging)
  const menu = MENU_OWN.find(({ id }) => id === given.menu)?.id
  if (!menu) throw wrongBar(`there is no menu "${given.menu}" in the bar — it has ${MENU_OWN.map(({ id }) => id).join(', ')}, and an add-on lays no menu of its own`)
  // Only the clash with items is judged here; the form of the key is left to `addKey`, and the key
  // is not part of the returned entry.
  if (given.key !== undefined && given.items !== undefined) throw wrongBar('an entry with items has no key — each item runs, not the row that opens them')
  const items = rowShape(given, judging)
  return { ...entry, menu, ...items && { items } }
}

const menu = rowPoint<Omit<(typeof MENU_OWN)[number], 'id'>, BarRow>({
  name: 'menu', point: 'menu', call: BAR, file: 'addonmenubar.json', door: 'menuAdd', own: MENU_OWN, judge: barEntry,
  // A key that runs the row is a shortcut like any other, under the row's own name.
  along(owner, description, where, kind) {
    // Just these three fields are passed on, since `addKey` refuses others such as `menu` or
    // `icon`. The shortcut counts towards the add-on's limit there, and a refusal names
    // `menu.add()`.
    if (isRow(description) && description.key !== undefined) addKey(owner, { id: description.id, key: description.key, label: description.label }, where, kind, BAR)
  },
})

export const addContext = context.lay
export const addMenu = menu.lay
export const runContext = context.run
export const runMenu = menu.run
/**
 * A row without a group is handed on with null, not with a missing field.
 */
export const contextEntries = () => context.entries(({ on, group = null }): Pick<AddedContextRow, 'on' | 'group'> => ({ on, group }))
export const menuEntries = () => menu.entries((row): Pick<AddedMenuRow, 'menu'> => ({ menu: row.menu }))
