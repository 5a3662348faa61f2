import { isAddonId } from '../../../common/addons'

// The one place in this process where the program and the add-ons lay down what they contribute: a table for each point,
// in which every entry knows whose it is. Windows draw from these tables and nobody keeps a list beside them.

/** The owner of what the program itself contributes. */
export const PROGRAM = 'program'
const PROGRAM_NAME = /^[a-z][A-Za-z0-9-]{0,63}$/
const ADDON_NAME = /^[a-z0-9][a-z0-9-]{0,63}$/

/** Never changed once it is made: laying an id again makes a new entry in the old one's place. */
export type Entry<V> = {
  /** The program's own go by their bare name, an add-on's by its id, a slash and the name. */
  id: string
  owner: string
  name: string
  value: V
  /** The words it won, where what it shows are words. */
  held?: string[]
}

export interface Point<V> {
  /** Answers the entry's id, or null where what the author would see of it is taken. */
  add(owner: string, name: string, value: V): string | null
  /** Takes an entry away on behalf of its owner; false where there is none. */
  remove(by: string, id: string): boolean
  drop(owner: string): void
  dropAdded(): void
  list(): Entry<V>[]
}

/** What the author sees of an entry: one thing that no second entry may show, or words that no second owner may hold. */
type Handle<V> = (value: V) => string | string[] | null | undefined

const points = new Map<string, Point<any>>()

let report: (owner: string, text: string) => void = () => {}
/** Who tells an add-on what it lost to an earlier one. */
export const onClash = (tell: typeof report): void => { report = tell }

function lost(owner: string, text: string): void {
  if (owner === PROGRAM) console.error(text)
  else report(owner, text)
}

/** The table of a point, made when it is first asked for. */
export function point<V>(name: string, { handle }: { handle?: Handle<V> } = {}): Point<V> {
  if (!points.has(name)) points.set(name, newPoint(name, handle ?? (() => null)))
  return points.get(name)!
}

function newPoint<V>(point: string, handle: Handle<V>): Point<V> {
  const entries = new Map<string, Entry<V>>()
  const taken = (seen: string, holder: string, id: string) => `${point} "${seen}" is taken by ${holder}, so ${id} does not get it`

  return {
    add(owner, name, value) {
      if (owner !== PROGRAM && !isAddonId(owner)) throw new Error(`${point}: "${owner}" is not an owner`)
      if (!(owner === PROGRAM ? PROGRAM_NAME : ADDON_NAME).test(name)) throw new Error(`${point}: "${name}" is not a name for an entry`)
      const id = owner === PROGRAM ? name : `${owner}/${name}`
      const entry: Entry<V> = { id, owner, name, value }
      const seen = handle(value)
      if (Array.isArray(seen)) {
        const others = [...entries.values()].filter(other => other.owner !== owner)
        entry.held = [...new Set(seen)].filter(word => {
          const holder = others.find(({ held }) => held?.includes(word))
          if (holder) lost(owner, taken(word, holder.id, id))
          return !holder
        })
      } else if (seen) {
        const holder = [...entries.values()].find(other => other.id !== id && handle(other.value) === seen)
        if (holder) {
          lost(owner, taken(seen, holder.id, id))
          return null
        }
      }
      entries.set(id, entry)
      return id
    },
    remove(by, id) {
      const entry = entries.get(id)
      if (entry && entry.owner !== by) throw new Error(`${point}: "${id}" belongs to ${entry.owner}, not to ${by}`)
      return entries.delete(id)
    },
    drop(owner) {
      for (const entry of entries.values()) if (entry.owner === owner) entries.delete(entry.id)
    },
    dropAdded() {
      for (const entry of entries.values()) if (entry.owner !== PROGRAM) entries.delete(entry.id)
    },
    list: () => [...entries.values()],
  }
}

/** Takes away everything an add-on put anywhere. The program's own stays, whatever a folder is called. */
export function drop(owner: string): void {
  if (owner !== PROGRAM) for (const point of points.values()) point.drop(owner)
}

/** The same for every add-on at once, in all but the named points. */
export function dropAdded(but: readonly string[] = []): void {
  for (const [name, point] of points) if (!but.includes(name)) point.dropAdded()
}
