import type { AddedItem } from '../../../common/menus'
import { isIcon, isItemName } from '../../../common/addons'
import { isRow, type Row } from '../../../common/row'
import { isLabel } from '../host'

// What every row of an add-on's has to say, whether it stands in a menu, in the toolbar or in the insert list. A refusal names
// the call that was made and the part of what it was handed.

/** The most places and items of a row, and the most rows of one add-on at a point. */
export const MOST_ROWS = 20
const ITEM_FIELDS = ['id', 'label', 'icon', 'checked', 'when']

export interface Judging {
  call: string
  /** Every field the row may carry, in the order in which a refusal lists them. */
  fields: readonly string[]
  /** Whether a script in the window's page lays it, which can be asked while a menu opens. */
  editor: boolean
  what?: string
}

export const refusal = (call: string) => (why: string): TypeError => new TypeError(`${call}: ${why}`)

/** Judges what a row and an item of its list have in common. */
export function rowOne(description: unknown, { call, fields, editor, what = 'the entry' }: Judging): { given: Row; entry: AddedItem } {
  const wrong = refusal(call)
  if (!isRow(description)) throw wrong(`${what} is not an entry`)
  const stray = Object.keys(description).find(field => !fields.includes(field))
  if (stray !== undefined) throw wrong(`${what} carries a field "${stray}" that is not ${fields.join(', ')} or run`)
  const { id, label, icon, when, checked } = description
  if (typeof id !== 'string' || !isItemName(id)) throw wrong(`${what} has no id — a-z, 0-9 and "-", 2 to 64 characters`)
  if (!isLabel(label)) throw wrong(`${what} has no label of 1 to 40 harmless characters, in one language or as { de: …, en: … }`)
  const entry: AddedItem = { id, label: label as AddedItem['label'] }
  if (icon !== undefined) {
    if (typeof icon !== 'string' || !isIcon(icon)) throw wrong(`${what} has an icon that is not a Material Symbols name`)
    entry.icon = icon
  }
  if (when !== undefined) {
    if (!editor || when !== true) throw wrong(`${what} carries when, which only an editor.js can answer while the menu opens`)
    entry.when = true
  }
  if (checked !== undefined) {
    if (typeof checked !== 'boolean' && !(editor && checked === 'ask')) throw wrong(`checked of ${what} is true or false, and a function only in editor.js`)
    entry.checked = checked
  }
  return { given: description, entry }
}

/** Judges the icon, which a row has to have, and the list it may open. */
export function rowShape({ icon, items, checked }: Row, { call, editor }: Judging): AddedItem[] | null {
  const wrong = refusal(call)
  if (icon === undefined) throw wrong('the entry has no icon — a name out of Material Symbols Rounded')
  if (items === undefined) return null
  if (!Array.isArray(items) || items.length < 1 || items.length > MOST_ROWS) throw wrong(`items is a list of 1 to ${MOST_ROWS} entries`)
  if (checked !== undefined) throw wrong('a row that opens a list is no switch, so an entry with items has no checked')
  const list = items.map((item: unknown, at) => rowOne(item, { call, fields: ITEM_FIELDS, editor, what: `items[${at}]` }).entry)
  if (new Set(list.map(({ id }) => id)).size < list.length) throw wrong('two items carry the same id')
  return list
}
