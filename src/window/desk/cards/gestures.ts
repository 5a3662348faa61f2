import { writes } from '../../page'
import { caretBack } from '../chapters'
import { onNotes } from '../views'
import { beginCarry, beginWidening, carries, walk, widen } from './dragging'
import { sayChosen } from './boxing'
import type { Deed } from './card'
import { dropNotes, foldNote, meantWith, openTint, shutNote } from './changing'
import { putDown } from './field'
import { cardAt, cardOf, chooseNotes, chosen, drawnNow, isWriting } from './layer'
import { writeNote, writeTitle } from './writing'

// Presses and keys on the cards. A press on the text opens it, two on the title open that, and the head carries the card.

/** Two presses on a title open it only when they lie so close together, in milliseconds. */
const TWICE = 500
/** What Shift puts on a step by key. */
const STRIDE = 10

const DEEDS: Readonly<Record<Deed, (id: string) => void>> = { fold: foldNote, tint: openTint, eye: shutNote }

/** What a press on a card began on. None once it has become a carry, or when the last press was elsewhere. */
let pressed: { id: string; on: Element } | null = null
/** The first of two presses on a title. */
let tap: { id: string; at: number } | null = null
/** The press under way does what it does; the browser makes nothing of it. */
let taken = false

window.addEventListener('pointerdown', ({ target }) => {
  taken = false
  if (!cardAt(target)) pressed = null
}, true)

onNotes('pointerdown', event => {
  const on = event.target as Element
  const card = cardAt(on)
  if (event.button !== 0 || !card) return
  const id = card.dataset.note!
  pressed = { id, on }
  const head = on.closest('.notehead')
  const busy = (isWriting(card) && !head) || on.closest('button, input') !== null
  if (event.shiftKey && !busy) {
    taken = true
    const others = [...chosen].filter(other => other !== id)
    chooseNotes(chosen.has(id) ? others : [...others, id])
    card.focus({ preventScroll: true })
    return sayChosen()
  }
  const withChoice = !busy && chosen.has(id) && head !== null
  if (!withChoice) chooseNotes([])
  if (busy) return
  const grip = on.closest('.notegrip')
  // Draws every card anew that was written in, this one too.
  putDown()
  if (!cardOf(id) || (!grip && !head)) return
  taken = true
  if (grip) beginWidening(id, event)
  else beginCarry(id, event, withChoice)
})

// The focus and the marking of words come with the mouse's own press. A right one leaves the passage held on the sheet alone.
onNotes('mousedown', event => {
  if (taken || event.button === 2 || (event.target as Element).closest('[data-does]')) event.preventDefault()
})

onNotes('click', event => {
  const button = (event.target as Element).closest<HTMLElement>('[data-does]')
  if (!button) return
  event.stopPropagation()
  DEEDS[button.dataset.does as Deed](cardAt(button)!.dataset.note!)
})

onNotes('pointerup', event => {
  const card = cardAt(event.target)
  if (event.button !== 0 || !card || isWriting(card)) return
  const id = card.dataset.note!
  const first = tap
  tap = null
  if (event.shiftKey || pressed?.id !== id || carries()) return
  const { on } = pressed
  if (on.closest('.notetitle')) {
    if (first?.id === id && event.timeStamp - first.at < TWICE) writeTitle(id)
    else tap = { id, at: event.timeStamp }
    return
  }
  if (on.closest('.notehead, .notegrip')) return
  // The author has marked words of the note.
  const selection = getSelection()!
  if (!selection.isCollapsed && card.contains(selection.anchorNode)) return
  writeNote(id)
})

const STEPS: Readonly<Record<string, readonly [across: number, down: number]>> = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1] }

/** Deletes what the card stands for; the next card takes the focus, and after the last one the text. */
function dropFrom(id: string): void {
  const going = new Set(meantWith(id))
  const ids = [...drawnNow()!.cards.keys()]
  const stays = (other: string) => !going.has(other)
  const next = ids.slice(ids.indexOf(id)).find(stays) ?? ids.findLast(stays)
  dropNotes(going)
  const card = cardOf(next)
  if (card) card.focus({ preventScroll: true })
  else caretBack()
}

onNotes('keydown', event => {
  const target = event.target as Element
  const card = cardAt(target)
  if (!card || isWriting(card)) return
  const id = card.dataset.note!
  const { key } = event
  // What is typed on a card goes on in it. The letter itself comes after its key, into the field.
  if (writes(event) && target === card) return writeNote(id)
  const step = STEPS[key]
  const by = event.shiftKey ? STRIDE : 1
  if (key === 'F2') writeTitle(id)
  // On a button of the head it presses that.
  else if (key === 'Enter' && !target.closest('button')) writeNote(id)
  else if (key === 'Delete') dropFrom(id)
  else if (key === 'Escape' && chosen.size) chooseNotes([])
  else if (!step) return
  else if (!event.ctrlKey) walk(id, step[0] * by, step[1] * by)
  else if (step[0]) widen(id, step[0] * by)
  event.preventDefault()
  if (key !== 'F2' && key !== 'Enter') event.stopPropagation()
})
