import type { Note } from '../../../common/editor'
import { settings } from '../../working'
import { desk, type View } from '../state'

// The note layer of each half: which chapter's cards lie on it, how to find one, and what the author has chosen of them.

/** The chapter whose cards a layer shows, and its cards by their notes' ids. Other chapters on the same paper show none. */
export interface Drawn { view: View; cards: ReadonlyMap<string, HTMLElement> }
const drawn = new WeakMap<HTMLElement, Drawn>()

export const drawnNow = (): Drawn | undefined => drawn.get(desk.half.noteLayer)
export const keepDrawn = (now: Drawn): void => { drawn.set(desk.half.noteLayer, now) }

export const noteOf = (id: string | null | undefined): Note | undefined => desk.view.openDoc?.notes.find(note => note.id === id)
export const cardOf = (id: string | null | undefined): HTMLElement | undefined => id ? drawnNow()?.cards.get(id) : undefined
/** The notes whose cards are to be seen. */
export const notesShown = (): readonly Note[] => settings.notesOff ? [] : desk.view.openDoc?.notes ?? []

/** The card at a node, and the id of its note. */
export const cardAt = (node: EventTarget | null): HTMLElement | null => node instanceof Element ? node.closest<HTMLElement>('.note') : null
export const idAt = (node: EventTarget | null): string | null => cardAt(node)?.dataset.note ?? null

export const isWriting = (card: Element): boolean => card.classList.contains('writing')

/** Cards that hang on the pointer. Nobody else lays them meanwhile. */
export const hanging = new Set<HTMLElement>()

/** The notes that the next gesture means together, in the order they were chosen. */
export let chosen: ReadonlySet<string> = new Set()

export function chooseNotes(ids: Iterable<string>): void {
  chosen = new Set(ids)
  markChosen()
}

/** Shows the choice on the cards that stand. The box that chooses is drawn over the very cards it measures. */
export function markChosen(): void {
  for (const [id, card] of drawnNow()?.cards ?? []) {
    const on = chosen.has(id)
    if (card.classList.contains('chosen') === on) continue
    card.classList.toggle('chosen', on)
    if (on) card.setAttribute('aria-current', 'true')
    else card.removeAttribute('aria-current')
  }
}
