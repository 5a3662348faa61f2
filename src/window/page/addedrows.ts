import type { AddedContextRow, AddedItem, AddedRow, ContextPlace } from '../../common/menus'
import type { Plain } from '../../common/port'
import { api } from './api'
import type { Entry, FloatingItem } from './floating'
import { run } from './run'
import { contextSaid } from './texts'

// The rows that add-ons lay into the program's menus, as a window draws and runs them. They only add: what stands in a menu
// without them stands there with them, too.

/** What the function of a row is told: where the menu stands, in places and names and never in text. */
export type Told = Record<string, Plain>
type Family = 'context' | 'menu'

const LINE: FloatingItem = { separator: true }
const hookOf = (family: Family, { name }: AddedRow, item: AddedItem | null, asked: string) => `${family}:${name}${item ? `/${item.id}` : ''}:${asked}`

/** A row as it stands now, or null. What its script is asked it answers at once, or the row does not stand. */
function drawn(family: Family, entry: AddedRow, item: AddedItem | null, told: Told): Entry | null {
  const { label, icon, when, checked } = item ?? entry
  const asked = (what: string) => api.editor.ask(entry.owner, hookOf(family, entry, item, what), told)
  if (when) {
    const stands = asked('when')
    if (!stands.ok || !stands.value) return null
  }
  const row: Entry = { id: `:${entry.id}${item ? `/${item.id}` : ''}`, label: contextSaid(label), icon }
  if (checked === 'ask') {
    const state = asked('checked')
    if (!state.ok) return null
    row.on = state.value
  } else if (typeof checked === 'boolean') row.on = checked
  if (!item && entry.items) {
    const items = entry.items.flatMap(one => drawn(family, entry, one, told) ?? [])
    return items.length ? { ...row, items } : null
  }
  row.act = click => {
    // Only the author's own hand picks: scripts share this page.
    if (!click.isTrusted) return
    if (entry.editor) api.editor.call(entry.owner, hookOf(family, entry, item, 'run'), told)
    else return api[family].run(entry.id, item?.id ?? null, told)
  }
  return row
}

/** Several rows of one menu, each with the entry it was drawn from. */
export const addedRows = <R extends AddedRow>(family: Family, entries: readonly R[], told: Told): { entry: R; row: Entry }[] =>
  entries.flatMap(entry => {
    const row = drawn(family, entry, null, told)
    return row ? [{ entry, row }] : []
  })

/** The rows that add-ons lay into menus of a family, as they were last told; an open menu keeps what it was opened with. */
export function followRows<R extends AddedRow>(family: Family): () => readonly R[] {
  let held: readonly R[] = []
  const read = async () => {
    const entries = await api[family].entries()
    held = entries.filter(({ owner }) => owner !== undefined) as unknown as R[]
  }
  const follow = () => void run(`The add-ons' rows for "${family}"`, read())
  api[family].onChanged(follow)
  follow()
  return () => held
}
const held = followRows<AddedContextRow>('context')

/** A context menu with the rows that add-ons lay at its place: in the program's list that they name, else at the foot. */
export function contextMenu(place: ContextPlace, more: Told, items: readonly FloatingItem[]): readonly FloatingItem[] {
  const rows = addedRows('context', held().filter(({ on }) => on.includes(place)), { on: place, ...more })
  if (!rows.length) return items
  const heads = new Map(items.flatMap(item => 'items' in item && item.items && item.id ? [[item.id, [] as Entry[]]] : []))
  const foot: Entry[] = []
  for (const { entry: { group }, row } of rows) (heads.get(group ?? '') ?? foot).push(row)
  return [
    ...items.map(item => {
      const more = heads.get(item.id ?? '')
      return more?.length ? { ...item as Entry, items: [...(item as Entry).items!, LINE, ...more] } : item
    }),
    ...foot.length && items.length ? [LINE] : [],
    ...foot,
  ]
}
