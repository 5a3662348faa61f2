import type { Note } from '../../../common/editor'
import { el, t } from '../../page'
import { setsMarks } from '../../page/marks'
import { markDirty } from '../chapters'
import { desk } from '../state'
import { aidsHere } from '../writing'
import { foldNote, noteStep, setNote, takeNote } from './changing'
import { openField, putDown } from './field'
import { cardOf, noteOf, notesShown } from './layer'
import { paintNotes, spoilt } from './painting'

// Writing in a card. What is typed is in the chapter at once, so that a save, a chapter's change or the window's end finds it
// there; it becomes a step when the field is put down.

/** Kept free under an open field, in pixels. */
const ROOM_BELOW = 10

interface Part { of(note: Note): string; put(note: Note, said: string): void }
const TEXT: Part = { of: note => note.text, put(note, said) { note.text = said } }
const TITLE: Part = { of: note => note.title ?? '', put: (note, said) => setNote(note, 'title', said) }

/**
 * Lets the author type in a field that stands in a card. A fresh note was made by this very gesture: its words belong to the
 * step that made it, and without them it goes again, and the author is `back` where they wrote.
 */
function write(id: string, card: HTMLElement, field: HTMLInputElement | HTMLTextAreaElement, part: Part, fresh: boolean, back?: () => unknown): void {
  const { view } = desk
  const doc = view.openDoc
  /** The note, as long as its chapter stands: a copy of the chapter has notes of the same ids. */
  const here = () => desk.view.openDoc === doc ? noteOf(id) : undefined
  const was = part.of(noteOf(id)!)
  field.value = was
  const shown = field.value
  let touched = false
  card.classList.add('writing')
  spoilt(card)

  openField(keep => {
    // Its chapter has left the desk, with all that was typed.
    if (!here()) return
    const said = field.value.trim()
    const typed = field.value !== shown && said !== was
    const put = (text: string) => part.put(noteOf(id)!, text)
    if (typed && said && !keep) {
      // What Escape takes is the author's own. One undo brings it back.
      put(said)
      noteStep(() => fresh ? takeNote(id) : put(was))
    } else if (typed && keep && !fresh) {
      put(was)
      noteStep(() => put(said))
    } else {
      put(fresh ? said : was)
      if (fresh && !keep) takeNote(id)
      // Even an empty note is one, and one that goes may have been saved already.
      if (fresh || touched) markDirty()
      paintNotes()
    }
    if (!keep) back?.()
  }, () => desk.view === view ? here() !== undefined && notesShown().includes(here()!) : view.openDoc === doc)

  field.addEventListener('input', () => {
    const note = here()
    if (!note) return
    touched = true
    part.put(note, field.value)
    markDirty()
  })
  setsMarks(field, aidsHere)
  field.addEventListener('keydown', event => {
    const { key } = event as KeyboardEvent
    event.stopPropagation()
    // An input method takes Enter and Escape for itself while it composes.
    if ((event as KeyboardEvent).isComposing || (key !== 'Enter' && key !== 'Escape')) return
    if (key === 'Enter' && (event as KeyboardEvent).shiftKey && field instanceof HTMLTextAreaElement) return
    event.preventDefault()
    putDown(key === 'Enter')
  })
  field.addEventListener('blur', () => { if (field.isConnected) putDown() })
}

function fieldOf<Tag extends 'input' | 'textarea'>(tag: Tag, className: string, label: string, hint: string): HTMLElementTagNameMap[Tag] {
  const field = el(tag, className)
  field.setAttribute('aria-label', t(label))
  ;(field as HTMLInputElement).placeholder = t(hint)
  return field
}

/** Opens the text of a card. A folded one is opened first, as a step of its own. */
export function writeNote(id: string, fresh = false, back?: () => unknown): void {
  if (noteOf(id)?.fold) foldNote(id)
  putDown()
  const card = cardOf(id)
  if (!noteOf(id) || !card) return
  const field = fieldOf('textarea', 'notefield', 'note.field', 'note.placeholder')
  card.classList.add('writing')
  card.querySelector('.notehead')!.after(field)
  while (field.nextSibling) field.nextSibling.remove()
  const room = desk.half.desk.getBoundingClientRect().bottom - field.getBoundingClientRect().top - ROOM_BELOW
  field.style.maxHeight = `${Math.max(0, Math.floor(room))}px`
  write(id, card, field, TEXT, fresh, back)
  field.focus({ preventScroll: true })
  // In a text that stands, the first key must not wipe it.
  const end = field.value.length
  field.setSelectionRange(fresh ? 0 : end, end)
  field.scrollTop = field.scrollHeight
}

/** Opens the title of a card, folded or not. All of it is selected: a title is more often replaced than added to. */
export function writeTitle(id: string): void {
  putDown()
  const card = cardOf(id)
  const title = card?.querySelector('.notetitle')
  if (!noteOf(id) || !card || !title) return
  const field = fieldOf('input', 'notetitlefield', 'note.title', 'note.titlehint')
  title.replaceWith(field)
  write(id, card, field, TITLE, false)
  field.focus({ preventScroll: true })
  field.select()
}
