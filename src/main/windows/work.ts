import type { Page } from '../shell/contract'

// A page that is waited for may be slow rather than dead: whatever it asks for shows that it lives. So a wait counts its
// silence and not its work, which on a slow disk takes as long as it takes.

const watchers: ((page: Page) => void)[] = []

/** Hears each time a request of a page begins and ends to be served. */
export const onWork = (fn: (page: Page) => void): void => { watchers.push(fn) }

export function atWork(page: Page): void {
  for (const fn of watchers) fn(page)
}
