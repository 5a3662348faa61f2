import { setMark, type Doc, type Note } from '../../../common/editor'
import { markShown } from '../../page'
import { settings } from '../../working'
import { desk } from '../state'
import { noteOf } from './layer'

// The tie between a note and a passage is a mark on the passage's runs, and nothing else. Its colour belongs to the note, so
// that no line moves when it changes: the drawn pieces are coloured where they stand.

const inkOf = (note: Note | undefined): string | null => settings.notesOff || !note || note.shut ? null : note.colour ?? null
/** The colour a note's passage is drawn in, null for none. */
export const noteInk = (id: string): string | null => inkOf(noteOf(id))

/** The notes that some run of the chapter in force carries. */
export function tiedNotes(): Set<string> {
  const tied = new Set<string>()
  for (const { runs } of desk.view.openDoc?.blocks ?? []) for (const { n } of runs) if (n) tied.add(n)
  return tied
}

/** Colours the drawn passages of the chapter in force as their notes say now. */
export function tintTies(): void {
  const { openDoc, stack } = desk.view
  if (!openDoc?.notes.length) return
  const inks = new Map(openDoc.notes.map(note => [note.id, inkOf(note)]))
  for (const piece of stack.querySelectorAll<HTMLElement>('[data-tie]')) {
    const ink = inks.get(piece.dataset.tie!)
    const shown = ink ? markShown(ink) : ''
    if (piece.style.getPropertyValue('--tie') !== shown) piece.style.setProperty('--tie', shown)
    if (piece.classList.contains('tie') !== Boolean(ink)) piece.classList.toggle('tie', Boolean(ink))
  }
}

/** Takes a note's tie off its passage, in the chapter and where it is drawn. No step of its own. */
export function untie(doc: Doc, id: string): void {
  doc.blocks.forEach(({ runs }, index) => {
    let at = 0
    for (const { n, t } of runs) {
      if (n === id) setMark(doc, [index, at], [index, at + t.length], 'n', null)
      at += t.length
    }
  })
  for (const piece of desk.view.stack.querySelectorAll<HTMLElement>('[data-tie]')) {
    if (piece.dataset.tie !== id) continue
    piece.classList.remove('tie')
    piece.style.removeProperty('--tie')
    delete piece.dataset.tie
  }
}
