import { setMark, type Note, type Range } from '../../../common/editor'
import { settings } from '../../working'
import { caretBack, caretInto } from '../chapters'
import { footCaretTo, footRange } from '../footnotes'
import { desk } from '../state'
import { heldPassage } from '../tools'
import { applyMarks, cursorPlace, inSizeField, oneStep, pen, setRange } from '../writing'
import { setNote, showNotes } from './changing'
import { putDown } from './field'
import { noteOf } from './layer'
import { paintNotes } from './painting'
import { anchorsAt, fitNote } from './places'
import { untie } from './ties'
import { writeNote } from './writing'

/** From the desk's right edge to a card made beside the sheet: its width and a gap. */
const ASIDE = 232
/** From the desk's top to a card made with no passage held. */
const ASIDE_TOP = 32

/** Leads back to where the author writes now: a place of the text or one in a footnote. */
function wayBack(): () => unknown {
  const note = footRange()
  const caret = cursorPlace()
  if (note) return () => footCaretTo(note.id, note.from, note.to) || caretBack()
  return caret ? () => caretInto(caret) : caretBack
}

/** Makes a note with its corner at a point of the window, tied to the passage held, and lets the author write in it. */
export async function newNote(x: number, y: number): Promise<void> {
  const { view } = desk
  const doc = view.openDoc
  if (!doc) return
  const held = heldPassage()
  const back = wayBack()
  putDown()
  // Whoever makes a note wants to see it.
  if (settings.notesOff) await showNotes(true)
  if (desk.view !== view || view.openDoc !== doc) return
  const [anchor] = anchorsAt([{ left: x, top: y }])
  if (!anchor) return
  const note: Note = { id: crypto.randomUUID(), text: '', ...anchor }
  const { id } = note
  if (held) {
    setNote(note, 'colour', pen.lastColour.m)
    applyMarks(...held, doc => {
      // In the list first: the pour asks for the colour of the tie.
      doc.notes.push(note)
      setMark(doc, ...held, 'n', id)
    })
  } else {
    // Nothing to save yet: the disk would keep an empty card that the author may give up.
    oneStep(() => doc.notes.push(note))
  }
  paintNotes()
  writeNote(id, true, back)
  // Only now: with its field open the card is taller.
  fitNote(id)
}

/** Makes a note beside the sheet, at the height of the passage held. */
export function newNoteAside(): Promise<void> {
  const { right, top } = desk.half.desk.getBoundingClientRect()
  const held = heldPassage()
  if (held && inSizeField()) setRange(...held)
  const at = held ? getSelection()!.getRangeAt(0).getBoundingClientRect().top : top + ASIDE_TOP
  return newNote(right - ASIDE, at)
}

/** Ties a note to a passage. It points at one alone: the old one lets go. */
export function tieNote(id: string, range: Range): void {
  putDown()
  if (!noteOf(id)) return
  applyMarks(...range, doc => {
    untie(doc, id)
    setMark(doc, ...range, 'n', id)
    const note = noteOf(id)!
    if (!note.colour) setNote(note, 'colour', pen.lastColour.m)
  })
  paintNotes()
}
