import type { Plain } from '../common/port'
import { isRow, type Row } from '../common/row'

// What an add-on lays into the program's own places: shortcuts, and rows of menus, toolbar and insert list. The program holds
// what it shows of them. What each does stays in this page, and a press comes back to it by the name it was laid under.

type Fn = (...args: Plain[]) => unknown
type Ask = (door: string) => (...args: Plain[]) => Promise<Plain>
interface Road {
  ask: Ask
  hear(message: string, fn: (...what: any[]) => void): void
  /** Calls a function of the add-on's for a press of the author's. */
  press(fn: Fn | undefined, ...args: Plain[]): void
}

/** What each call of the add-on's is named in a refusal, the form it wants, and the host's door. */
const POINTS = {
  menu: ['addon.menu.add()', '{ menu, id, label, icon, run }', 'menuAdd'],
  context: ['addon.writing.context.add()', '{ on, id, label, icon, run }', 'contextAdd'],
  tools: ['addon.writing.tools.add()', '{ id, label, icon, group, run }', 'toolAdd'],
  inserts: ['addon.writing.inserts.add()', '{ id, label, icon, also, run }', 'insertAdd'],
} as const
type Point = keyof typeof POINTS

/** Takes the functions off a row, or off an item of its list, and answers what can cross. */
function describe(call: string, { run, ...row }: Row, runs: Map<string, Fn>, key: string, list = false): Row {
  const wrong = (why: string) => new TypeError(`${call}${why}`)
  if (row.when !== undefined) throw wrong(': when is asked only in editor.js, which runs in the window the menu opens in; an entry of a surface always stands where it is laid')
  if (typeof row.checked === 'function') throw wrong(': checked is true or false in a surface, and a function only in editor.js')
  if (list && run !== undefined) throw wrong(': an entry with items has no run of its own, each item has one')
  if (!list && typeof run !== 'function') throw wrong(' wants run, the function the entry calls')
  if (typeof run === 'function') runs.set(key, run as Fn)
  return Object.fromEntries(Object.entries(row).map(([field, value]) => [field, typeof value === 'function' ? null : value]))
}

/** A row with its list as it crosses, and the functions under the names their picks come back with. */
function crossing(point: Point, row: unknown): { row: Row; runs: Map<string, Fn> } {
  const [call, form] = POINTS[point]
  if (!isRow(row)) throw new TypeError(`${call} wants an entry: ${form}`)
  const runs = new Map<string, Fn>()
  const described = describe(call, row, runs, String(row.id), row.items !== undefined)
  if (row.items !== undefined) {
    described.items = Array.isArray(row.items)
      ? row.items.map((item: unknown) => isRow(item) ? describe(call, item, runs, `${row.id}/${item.id}`) : item)
      : null
  }
  return { row: described, runs }
}

/** Puts a function, or nothing, under a name; answers what puts back what was there. */
function swap(held: Map<string, Fn>, name: string, fn: Fn | undefined): () => void {
  const before = held.get(name)
  const put = (one: Fn | undefined) => { if (one) held.set(name, one); else held.delete(name) }
  put(fn)
  return () => put(before)
}

export function layings({ ask, hear, press }: Road) {
  const shortcuts = new Map<string, Fn>()
  hear('shortcut', name => press(shortcuts.get(name)))

  // Every function is held before the program is asked: a press may come the moment the entry stands there.
  async function addKey(shortcut: Plain): Promise<void> {
    const { run, ...described } = isRow(shortcut) ? shortcut : {} as Row
    if (typeof run !== 'function') throw new TypeError('addon.keys.add() wants run, the function the shortcut calls')
    const back = swap(shortcuts, String(described.id), run as Fn)
    try {
      await ask('keyAdd')(described as Plain)
    } catch (fault) {
      back()
      throw fault
    }
  }

  function rows(point: Point) {
    const held = new Map<string, Fn>()
    hear(`picked.${point}`, (name, item, ctx) => press(held.get(item === null ? name : `${name}/${item}`), ctx))
    const door = ask(POINTS[point][2])
    return async (given: Plain): Promise<void> => {
      const { row, runs } = crossing(point, given)
      // An item that the row no longer has goes, too.
      const own = [...held.keys()].filter(key => key === row.id || key.startsWith(`${row.id}/`))
      const back = [...new Set([...own, ...runs.keys()])].map(key => swap(held, key, runs.get(key)))
      const run = runs.get(String(row.id))
      if (point === 'menu' && row.key !== undefined && run) back.push(swap(shortcuts, String(row.id), () => run({ menu: row.menu as Plain })))
      try {
        await door(row as Plain)
      } catch (fault) {
        for (const undo of back) undo()
        throw fault
      }
    }
  }

  return {
    keys: { add: addKey }, menu: { add: rows('menu') },
    writing: { context: { add: rows('context') }, tools: { add: rows('tools') }, inserts: { add: rows('inserts') } },
  }
}
