import { join } from 'node:path'
import { isRow } from '../../../common/row'
import { readJson, writeJson } from '../../files'
import { ground } from '../packages'

// What the surfaces of add-ons laid is kept from one start of the program to the next. A surface is built when the author
// first wants it, and until then what it laid stands already.

/** The surfaces whose pages lay something that the author presses. */
export const LAID_BY = ['workspace', 'panel'] as const
export type LaidBy = (typeof LAID_BY)[number]

/** How long a change waits for others, in ms: a page that starts lays one thing after the other, and a write takes its time. */
const QUIET = 200

type Lists = Partial<Record<LaidBy, unknown[]>>
interface Held { path: string; addons: Map<string, Lists>; late?: NodeJS.Timeout }

export interface Kept {
  /** Everything that is kept, as it stands in the file: nothing of it has been judged. */
  all(): { owner: string; kind: LaidBy; entries: readonly unknown[] }[]
  of(owner: string, kind: LaidBy): readonly unknown[]
  put(owner: string, kind: LaidBy, entries: readonly unknown[]): void
  forget(owner: string): void
}

/** What is kept in this file of the user-data folder. One that does not read holds nothing. */
export function keptIn(name: string): Kept {
  let held: Held | null = null

  function read(): Held {
    const path = join(ground.data, name)
    if (held?.path === path) return held
    if (held?.late) write(held)
    const file = readJson(path, null)
    const addons = isRow(file) && isRow(file.addons) ? Object.entries(file.addons) : []
    return held = { path, addons: new Map(addons.filter((entry): entry is [string, Lists] => isRow(entry[1]))) }
  }

  function write(what: Held): void {
    clearTimeout(what.late)
    what.late = undefined
    try {
      writeJson(what.path, { format: 1, addons: Object.fromEntries(what.addons) })
    } catch (error) {
      console.error(`${name} could not be written:`, (error as Error).message)
    }
  }
  process.once('exit', () => { if (held?.late) write(held) })

  function changed(what: Held): void {
    what.late ??= setTimeout(write, QUIET, what).unref()
  }

  const of = (owner: string, kind: LaidBy): readonly unknown[] => {
    const list = read().addons.get(owner)?.[kind]
    return Array.isArray(list) ? list : []
  }
  return {
    all: () => [...read().addons.keys()].flatMap(owner => LAID_BY.map(kind => ({ owner, kind, entries: of(owner, kind) }))),
    of,
    put(owner, kind, entries) {
      const what = read()
      what.addons.set(owner, { ...what.addons.get(owner), [kind]: [...entries] })
      changed(what)
    },
    forget(owner) {
      const what = read()
      if (what.addons.delete(owner)) changed(what)
    },
  }
}
