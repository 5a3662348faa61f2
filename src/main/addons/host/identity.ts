import type { Frame, Page, Window } from '../../shell/contract'
import type { HeldFrame } from './described'

// Which surfaces stand, and whose a page is. An add-on never names itself: every door reads the caller off the page that
// a message came from, so that none can speak with another's rights.

/** Where an add-on's page can stand. The words stand in its log, too. */
export const KINDS = ['workspace', 'panel', 'dialog', 'overlay'] as const
export type Kind = (typeof KINDS)[number]
/** An overlay may write its log and end itself, and ask nothing. */
export const ASKING: readonly Kind[] = ['workspace', 'panel', 'dialog']

export interface Surface {
  id: string
  kind: Kind
  view: Frame
  /** The window it really hangs in. */
  parent: Window
  /** What a workspace last said of the frame around it. */
  frame: HeldFrame | null
  /** Out of sight, or to come up there: its page runs, and the author is elsewhere. */
  away: boolean
  /** When the program last gave it the keyboard, which is no grab of its own. */
  given: number
  /** Takes off what was hung on others for it. */
  off(): void
}

/** At most one surface of each kind an add-on, and one overlay in all. */
export const surfaces: Record<Kind, Map<string, Surface>> = { workspace: new Map(), panel: new Map(), dialog: new Map(), overlay: new Map() }

/** Those of these kinds whose page can still be spoken to. */
export const standing = (kinds: readonly Kind[] = ASKING): Surface[] =>
  kinds.flatMap(kind => [...surfaces[kind].values()]).filter(({ view }) => view.page.live)

/** The surface a page is, or null: a page that has gone is nobody's. */
export const whoOf = (page: Page, kinds: readonly Kind[] = KINDS): Surface | null =>
  standing(kinds).find(({ view }) => view.page === page) ?? null
