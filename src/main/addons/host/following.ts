import type { Page } from '../../shell/contract'
import type { Kind } from './identity'

/**
 * What a contribution point does as add-ons come, change and go. Each is called for every point, in the order in which
 * the points began to follow.
 */
export interface Follower {
  /** A surface is about to load. What it laid in an earlier start and was kept goes: its page lays it anew. */
  built(id: string, kind: Kind): void
  /** A surface's page has gone, and with it every function that was held there. */
  gone(page: Page, id: string): void
  /** An add-on's worker process has gone. */
  ended(id: string): void
  /** An add-on is off, on its way out, or another version takes its place. The register is cleared of it already. */
  dropped(id: string): void
  /** It may run again: what it kept for the next start can be laid. */
  woken(id: string): void
  /** It is being removed, and with it what it kept for the next start. */
  forgotten(id: string): void
  /** The program has started, or all add-ons are built anew and the register holds none of theirs: lays what was kept. */
  begun(): void
  /** The author is in another volume. */
  entered(): void
  /** A setting of the program was written. */
  set(): void
  /** The interface speaks another language: what was picked in the old one is told anew. */
  spoken(): void
}

const followers: Partial<Follower>[] = []

export const follow = (follower: Partial<Follower>): void => { followers.push(follower) }

/** Tells every point; one that fails costs the others nothing. */
export function tellPoints<E extends keyof Follower>(event: E, ...args: Parameters<Follower[E]>): void {
  for (const follower of followers) {
    try {
      (follower[event] as ((...args: Parameters<Follower[E]>) => void) | undefined)?.(...args)
    } catch (fault) {
      console.error(`A contribution point failed at "${event}":`, fault)
    }
  }
}
