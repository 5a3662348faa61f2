/*
 * Hands out a registry that calls the listeners of an event in the order they were added.
 */
import type { Off } from './contract'

/** Listeners by event name. One that throws is logged and never keeps the others from hearing. */
export interface Listeners<Events extends Record<keyof Events, unknown[]>> {
  on<E extends keyof Events>(event: E, fn: (...args: Events[E]) => void): Off
  emit<E extends keyof Events>(event: E, ...args: Events[E]): void
}

export function listeners<Events extends Record<keyof Events, unknown[]>>(): Listeners<Events> {
  const held = new Map<keyof Events, Set<{ fn: (...args: any[]) => void }>>()
  return {
    on(event, fn) {
      // A wrapper of its own lets the same function be added twice and taken away singly.
      const entry = { fn }
      const set = held.get(event) ?? new Set()
      held.set(event, set.add(entry))
      return () => { set.delete(entry) }
    },
    emit(event, ...args) {
      // Walks a copy: one removed meanwhile is still called this round, one added is not.
      for (const { fn } of [...held.get(event) ?? []]) {
        try { fn(...args) } catch (fault) { console.error(fault) }
      }
    },
  }
}
