import type { Plain } from '../../../common/port'
import type { Page } from '../../shell/contract'
import { allows, mustHave } from './acts'
import { surfaceDoor } from './doors'
import { follow } from './following'
import { ASKING, KINDS, whoOf } from './identity'

// What surfaces hear of the author's work. Every event carries the author's words, so it goes only to those that may read
// them, and nothing is worked out where nobody listens.

const HEARD = ['chapter', 'selection', 'change'] as const
export type Heard = (typeof HEARD)[number]

/** For each event the pages that listen, with the add-on each belongs to. */
const hearers: Record<Heard, Map<Page, string>> = { chapter: new Map(), selection: new Map(), change: new Map() }
const isHeard = (event: unknown): event is Heard => HEARD.includes(event as Heard)

surfaceDoor('hear', ASKING, ({ id, view }, event) => {
  if (!isHeard(event)) throw new TypeError(`hear knows no event "${event}"`)
  mustHave(id, 'writing:read')
  hearers[event].set(view.page, id)
})
surfaceDoor('unhear', KINDS, ({ view }, event) => { if (isHeard(event)) hearers[event].delete(view.page) })

export const listened = (event: Heard): boolean => hearers[event].size > 0

/** Hands an event to every page that listens and still may. */
export function heard(event: Heard, what: Plain): void {
  for (const [page, id] of hearers[event]) {
    if (whoOf(page, ASKING)?.id === id && allows(id, 'writing:read')) page.send(`heard.${event}`, what)
    else hearers[event].delete(page)
  }
}

/** The author went into a chapter; its entry is read only where somebody listens. */
export function opened(entryOf: () => Plain): void {
  const entry = listened('chapter') ? entryOf() : null
  if (entry) heard('chapter', entry)
}

const forget = (gone: (id: string) => boolean) => {
  for (const pages of Object.values(hearers)) for (const [page, id] of pages) if (gone(id)) pages.delete(page)
}
export const forgetHearers = (): void => forget(() => true)
follow({ dropped: id => forget(other => other === id) })
