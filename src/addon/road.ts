import type { Plain } from '../common/port'

/** What the members of `addon` are made with: the way from an add-on's page to the program and back. */
export interface Road {
  /** A member that asks the program, by the name of the door that answers it. */
  ask(door: string): (...args: Plain[]) => Promise<Plain>
  /** Hears every message of this name from the page's start on. */
  hear(message: string, fn: (...what: any[]) => void): void
  /** Holds a function for every message of this name; answers what lets it go again. */
  listen(message: string, fn: (...what: Plain[]) => void): () => void
  /** Calls a function of the add-on's for a press of the author's. */
  press(fn: ((...args: Plain[]) => unknown) | undefined, ...args: Plain[]): void
  /** Whether the author is pressing something just now. */
  isPressing(): boolean
  log: Record<'debug' | 'info' | 'warn' | 'error', (...parts: unknown[]) => void>
}

/** A member that takes a function to call at every message of this name; `wants` is said of anything else. */
export const hearing = (road: Road, message: string, wants: string) => (fn: unknown): (() => void) => {
  if (typeof fn !== 'function') throw new TypeError(wants)
  return road.listen(message, (...what) => fn(...what))
}
