import type { Note } from '../../../common/editor'
import { el, lang, markShown } from '../../page'
import { desk } from '../state'
import { inPane } from '../views'
import { noteCard } from './card'
import { fieldStands, putDown } from './field'
import { cardOf, chooseNotes, chosen, drawnNow, idAt, isWriting, keepDrawn, markChosen, notesShown } from './layer'
import { layLight } from './light'
import { layNotes } from './places'
import { tiedNotes, tintTies } from './ties'

/** What each card was drawn from. One that would look the same stays as it is, with the focus and all that it holds. */
const looks = new WeakMap<HTMLElement, string>()
/** The card is not what it was drawn as: the next painting draws it anew. */
export const spoilt = (card: HTMLElement): void => { looks.delete(card) }

const lookOf = ({ id, text, title, colour, shut, fold }: Note, tied: boolean) =>
  JSON.stringify([id, text, title, colour && markShown(colour), shut, fold, tied, lang])

/** Draws the cards of the chapter in force in the order of its notes, the last one on top, and lays them. */
export function paintNotes(): void {
  const { half: { noteLayer }, view } = desk
  const focused = noteLayer.contains(document.activeElement) ? idAt(document.activeElement) : null
  // Sheets that are poured anew take nobody's pen away.
  const writes = fieldStands()
  if (!writes) putDown()
  const tied = tiedNotes()
  const before = drawnNow()?.cards
  const cards = new Map<string, HTMLElement>()
  for (const note of notesShown()) {
    const look = lookOf(note, tied.has(note.id))
    const stands = before?.get(note.id)
    const written = writes && stands && isWriting(stands)
    const card = written || (stands && looks.get(stands) === look) ? stands! : noteCard(note, tied.has(note.id))
    if (!written) looks.set(card, look)
    const width = note.w ? `${note.w}px` : ''
    if (card.style.width !== width) card.style.width = width
    cards.set(note.id, card)
  }
  keepDrawn({ view, cards })
  arrange([boxIn(noteLayer), ...cards.values()])
  tintTies()
  if ([...chosen].some(id => !cards.has(id))) chooseNotes([...chosen].filter(id => cards.has(id)))
  else markChosen()
  layNotes()
  const card = cardOf(focused)
  if (card && !card.contains(document.activeElement)) card.focus({ preventScroll: true })
  layLight()
  queueMicrotask(paintAstray)
}

/** Work in a chapter that is not the one its half has in force leaves the wrong cards there. */
function paintAstray(): void {
  for (const half of desk.halves) inPane(half, () => { if (drawnNow()?.view !== desk.view) paintNotes() })
}

/** The box that chooses cards lies under all of them. */
export const boxIn = (layer: HTMLElement): HTMLElement => {
  const stands = layer.querySelector<HTMLElement>(':scope > .notebox')
  if (stands) return stands
  const box = el('div', 'notebox')
  box.hidden = true
  return box
}

/** Gives the layer exactly these children. The one with the focus is not moved, or it would lose it. */
function arrange(wanted: readonly HTMLElement[]): void {
  const { noteLayer } = desk.half
  if (wanted.length === noteLayer.childElementCount && wanted.every((card, at) => noteLayer.children[at] === card)) return
  const at = wanted.findIndex(card => card.contains(document.activeElement))
  if (at < 0 || wanted[at].parentElement !== noteLayer) return noteLayer.replaceChildren(...wanted)
  const stay = new Set<Element>(wanted)
  for (const child of [...noteLayer.children]) if (!stay.has(child)) child.remove()
  wanted[at].before(...wanted.slice(0, at))
  wanted[at].after(...wanted.slice(at + 1))
}
