/*
 * Keeps two tables by message kind, one with the single function that answers and one with the
 * list of those that hear.
 */
import type { Page, Plain } from './contract'

type Door = (from: Page, ...args: Plain[]) => Plain | Promise<Plain>
type Ear = (from: Page, ...args: Plain[]) => void

/** Who answers and who hears the messages of pages, by their kind. */
export interface Doors {
  answer(kind: string, fn: Door): void
  hear(kind: string, fn: Ear): void
  ask(from: Page, kind: string, args: Plain[]): Promise<Plain>
  tell(from: Page, kind: string, args: Plain[]): void
}

export function openDoors(): Doors {
  const doors = new Map<string, Door>()
  const ears = new Map<string, Ear[]>()
  return {
    answer(kind, fn) {
      if (doors.has(kind)) throw new Error(`"${kind}" is answered already`)
      doors.set(kind, fn)
    },
    hear(kind, fn) { ears.set(kind, [...ears.get(kind) ?? [], fn]) },
    // Being async, it turns a missing door and one that throws alike into a rejected promise.
    async ask(from, kind, args) {
      const door = doors.get(kind)
      if (!door) throw new Error(`nobody answers "${kind}"`)
      return door(from, ...args)
    },
    tell(from, kind, args) {
      // A new array is laid with each hear, so an ear added during this loop first hears the next
      // message.
      for (const fn of ears.get(kind) ?? []) {
        try { fn(from, ...args) } catch (fault) { console.error(`"${kind}" failed:`, fault) }
      }
    },
  }
}
