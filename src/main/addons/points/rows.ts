import type { AddedItem, AddedRow } from '../../../common/menus'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import { follow, runs, sendPress } from '../host'
import { point, PROGRAM, type Entry } from '../services/register'
import { MOST_ROWS } from './judging'
import { keptIn, type LaidBy } from './kept'
import { keptBy, laidByPages, layDoor, mayStand, WAIT_MS, waitingPresses, type Laid, type Where } from './presses'
import { tellsWindows } from './telling'

// Add-ons lay rows into context menus, the menu bar, the toolbar and the insert list. The four are alike in all but what a row
// says of itself: each has a table, a file that keeps what surfaces laid, and a road on which a press goes to its page.

/** A row as it was judged. */
export type Judged = AddedItem & { items?: AddedItem[] }

interface Kind<Own, Added> {
  name: 'context' | 'menu' | 'tools' | 'inserts'
  /** The point's name in the register. */
  point: string
  /** What a refusal names. */
  call: string
  /** The file in the user-data folder that keeps what surfaces laid. */
  file: string
  /** The door at which surfaces lay theirs. */
  door: string
  /** What the program lays, before any add-on. */
  own: readonly (Own & { id: string })[]
  /** The words of a row that no second owner may have; without it nothing collides. */
  words?(row: Own | Added): string[]
  /** Judges what an add-on handed in, and answers it as it is held. */
  judge(description: unknown, editor: boolean): Added
  /** What else a row lays, once it is judged and has room; where that is refused nothing is laid. */
  along?(owner: string, description: unknown, where: Where, kind: LaidBy | null): void
}

export function rowPoint<Own extends object, Added extends Judged>(what: Kind<Own, Added>) {
  const { call, judge, along } = what
  const table = point<Own | Added & Laid>(what.point, { handle: what.words })
  for (const { id, ...value } of what.own) table.add(PROGRAM, id, value as unknown as Own)
  const kept = keptIn(what.file)
  const presses = waitingPresses<{ item: string | null; ctx: Plain }>(`the ${call} entry`)

  const added = () => table.list().filter(({ owner }) => owner !== PROGRAM) as Entry<Added & Laid>[]
  const unlaid = (owner: string, kind: LaidBy | null) => (entry: Entry<Added & Laid>) => entry.owner === owner && entry.value.where === null && entry.value.kind === kind

  function lay(owner: string, description: unknown, where: Where, kind: LaidBy | null = null): void {
    const row = judge(description, where === 'editor')
    // What this surface laid in an earlier start stands until it has laid its rows again, and takes no room from them.
    const stale = unlaid(owner, kind)
    const others = added().filter(entry => entry.owner === owner && entry.name !== row.id && !stale(entry))
    if (others.length >= MOST_ROWS) throw new RangeError(`${call}: an add-on has at most ${MOST_ROWS} entries`)
    along?.(owner, description, where, kind)
    table.add(owner, row.id, { ...row, where, kind })
    if (kind) {
      const list = [...kept.of(owner, kind)]
      const at = list.findIndex(one => isRow(one) && one.id === row.id)
      list.splice(at < 0 ? list.length : at, 1, row)
      kept.put(owner, kind, list)
    }
    const press = where && where !== 'editor' ? presses.take(`${owner}/${row.id}`) : undefined
    if (press) send(where as Exclude<Where, 'editor' | null>, row.id, press.what.item, press.what.ctx)
    again()
  }

  const send = (page: Exclude<Where, 'editor' | null>, name: string, item: string | null, ctx: Plain): void => sendPress(page, `picked.${what.name}`, name, item, ctx)

  /** Lays what surfaces kept, wherever nothing of that name stands. */
  function relay(): void {
    const known = new Set(table.list().map(({ id }) => id))
    for (const { owner, kind, entries } of kept.all()) {
      const missing = entries.filter(one => !isRow(one) || !known.has(`${owner}/${one.id}`))
      if (!missing.length || !mayStand(owner, kind)) continue
      for (const one of missing) {
        try {
          const row = judge(one, false)
          table.add(owner, row.id, { ...row, where: keptBy(owner, kind), kind })
          // The other surface of this add-on may have laid it, too.
          known.add(`${owner}/${row.id}`)
        } catch {
          // An older version of the add-on or of the program kept it. Its page lays its own when it runs.
        }
      }
    }
  }

  const tell = tellsWindows(`${what.name}.onChanged`)
  function again(): void {
    relay()
    tell()
  }

  /** The author picked a row, or an item of its list; what a script in the page laid has run there. */
  function run(id: unknown, item: unknown, ctx: Plain): void {
    const entry = added().find(one => one.id === id)
    if (!entry || !runs(entry.owner)) return
    const { name, value: { where, items } } = entry
    const of = item ?? null
    if (of !== null && !items?.some(one => one.id === of)) return
    if (where === null) void presses.wait(entry, { item: of as string | null, ctx })
    else if (where !== 'editor') send(where, name, of as string | null, ctx)
  }

  layDoor(what.door, lay)

  follow({
    ...laidByPages(table, kept, again),
    built(id, kind) {
      if (kind !== 'workspace' && kind !== 'panel') return
      if (kept.of(id, kind).length) kept.put(id, kind, [])
      const stale = added().filter(unlaid(id, kind))
      if (!stale.length) return
      // A row that went and came back would shift all that follow it. So each has a while to be laid again in its place.
      setTimeout(() => {
        const left = table.list().filter(entry => stale.includes(entry as Entry<Added & Laid>))
        for (const entry of left) table.remove(id, entry.id)
        if (left.length) again()
      }, WAIT_MS).unref()
    },
  })

  return {
    lay, run,
    /** The table as a window takes it: the program's rows, and those of add-ons with the labels in every language they have. */
    entries: <A extends object>(more: (row: Added, entry: Entry<Added & Laid>) => A): (Own & { id: string } | AddedRow & A)[] =>
      table.list().map(({ id, owner, name, value, held }) => {
        if (owner === PROGRAM) return { id, ...value as Own }
        const { where, kind, ...row } = value as Added & Laid
        const { label, icon, checked = null, when = false, items = null } = row as unknown as Judged
        return { id, owner, name, label, icon, editor: where === 'editor', when, checked, items, ...more(row as unknown as Added, { id, owner, name, value: value as Added & Laid, held }) }
      }),
  }
}
