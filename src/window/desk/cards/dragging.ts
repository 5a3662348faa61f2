import { wideOf, type Note } from '../../../common/editor'
import { dragCursor } from '../sheets'
import { desk } from '../state'
import { onNotes } from '../views'
import { noteStep, noteWalk } from './changing'
import { cardOf, chosen, hanging, noteOf } from './layer'
import { paintNotes } from './painting'
import { anchorsAt, boxOf, heldTravel, layerCorner, layNotes, putAt, type CardBox, type Corner } from './places'

// Cards on the pointer: carried by their heads, alone or as a choice, or drawn wider by the grip. The notes are written when
// the hand lets go, as one step.

/** So far the pointer travels before a press is a carry, in pixels. */
const GRAB = 4

type Carry = { kind: 'carry'; x: number; y: number; carried: boolean; group: { id: string; card: HTMLElement; from: CardBox }[] }
type Widening = { kind: 'wide'; id: string; card: HTMLElement; wide: number; x: number }
let drag: Carry | Widening | null = null

/** Where the layer stood in the window when the carry began: the desk may roll under the hand. */
let layerWas: Corner = { left: 0, top: 0 }

function take(card: HTMLElement, event: PointerEvent, kind: 'move' | 'wide'): void {
  dragCursor(kind)
  card.setPointerCapture(event.pointerId)
  card.focus({ preventScroll: true })
}

/** Takes a card up by its head, and the choice with it where the press means all of it. */
export function beginCarry(id: string, event: PointerEvent, withChoice: boolean): void {
  const ids = withChoice ? [id, ...[...chosen].filter(other => other !== id)] : [id]
  const group = ids.flatMap(id => {
    const card = cardOf(id)
    return card ? [{ id, card, from: boxOf(card) }] : []
  })
  drag = { kind: 'carry', x: event.clientX, y: event.clientY, carried: false, group }
  layerWas = layerCorner()
  for (const { card } of group) hanging.add(card)
  take(cardOf(id)!, event, 'move')
}

export function beginWidening(id: string, event: PointerEvent): void {
  const card = cardOf(id)!
  drag = { kind: 'wide', id, card, wide: card.offsetWidth, x: event.clientX }
  hanging.add(card)
  card.classList.add('sizing')
  take(card, event, 'wide')
}

/** Whether the press under way has become a carry, and its release is no click. */
export const carries = (): boolean => drag?.kind === 'carry' && drag.carried

onNotes('pointermove', ({ clientX, clientY }) => {
  if (!drag) return
  if (drag.kind === 'wide') {
    drag.card.style.width = `${wideOf(drag.wide + clientX - drag.x)}px`
    return
  }
  const { x, y, group } = drag
  if (!drag.carried) {
    if (Math.abs(clientX - x) < GRAB && Math.abs(clientY - y) < GRAB) return
    drag.carried = true
    for (const { card } of group) card.classList.add('held')
  }
  const layer = layerCorner()
  const [across, down] = heldTravel(group.map(({ from }) => from), clientX - x + layerWas.left - layer.left, clientY - y + layerWas.top - layer.top)
  for (const { card, from } of group) putAt(card, { left: from.left + across, top: from.top + down })
})

/** Lets go of what the hand holds and writes what has moved. */
function letGo(): void {
  if (!drag) return
  const done = drag
  drag = null
  hanging.clear()
  dragCursor(null)
  if (done.kind === 'wide') {
    done.card.classList.remove('sizing')
    if (!done.card.isConnected) return
    const wide = done.card.offsetWidth
    if (wide !== done.wide) wideTo(done.id, wide, false)
    return
  }
  for (const { card } of done.group) card.classList.remove('held')
  const [{ card, from }] = done.group
  // Drawn anew meanwhile: every card lies where its note says.
  if (!card.isConnected) return layNotes()
  if (card.offsetLeft === from.left && card.offsetTop === from.top) return layNotes()
  layTo(done.group.map(({ id, card }) => ({ id, left: card.offsetLeft, top: card.offsetTop })), false)
}
// On the window: a card drawn anew under the hand hears of no release.
for (const type of ['pointerup', 'pointercancel'] as const) window.addEventListener(type, letGo)

/** Gives notes the anchors of these corners of the layer and brings them to the front, as one step. */
function layTo(moves: readonly (Corner & { id: string })[], walking: boolean): void {
  const layer = layerCorner()
  const anchors = anchorsAt(moves.map(({ left, top }) => ({ left: left + layer.left, top: top + layer.top })))
  const laid = anchors.map((anchor, at) => ({ id: moves[at].id, anchor })).filter(({ id }) => noteOf(id))
  if (!laid.length) return
  let risen = false
  const change = () => {
    for (const { id, anchor } of laid) Object.assign(noteOf(id)!, anchor)
    risen = rise(new Set(laid.map(({ id }) => id)))
  }
  if (!walking) return noteStep(change)
  noteWalk(change)
  if (risen) paintNotes()
  else layNotes()
}

/** What the hand has moved lies over the rest from then on. Answers whether the order changed. */
function rise(ids: ReadonlySet<string>): boolean {
  const doc = desk.view.openDoc!
  const moved = (note: Note) => ids.has(note.id)
  if (doc.notes.slice(-ids.size).every(moved)) return false
  doc.notes = [...doc.notes.filter(note => !moved(note)), ...doc.notes.filter(moved)]
  return true
}

function wideTo(id: string, wide: number, walking: boolean): void {
  const w = wideOf(wide)
  const card = cardOf(id)
  if (!card || w === null || noteOf(id)?.w === w) return
  const change = () => { noteOf(id)!.w = w }
  if (!walking) return noteStep(change)
  noteWalk(change)
  card.style.width = `${w}px`
}

/** Moves a card by key. */
export function walk(id: string, across: number, down: number): void {
  const card = cardOf(id)
  if (!card) return
  const box = boxOf(card)
  const [x, y] = heldTravel([box], across, down)
  if (x || y) layTo([{ id, left: box.left + x, top: box.top + y }], true)
}

/** Widens a card by key. */
export const widen = (id: string, by: number): void => wideTo(id, (cardOf(id)?.offsetWidth ?? NaN) + by, true)
