import type { Note } from '../../../common/editor'
import { change, settings } from '../../working'
import { markDirty } from '../chapters'
import { rooms } from '../rooms'
import { desk } from '../state'
import { closePicker, openPicker, pickerOn } from '../tools'
import { oneStep, openStep, pen } from '../writing'
import { putDown } from './field'
import { cardOf, chosen, noteOf } from './layer'
import { paintNotes } from './painting'
import { tiedNotes, untie } from './ties'

// A note is the author's own words, so every change of notes is a text step of the chapter: one gesture, one step, however
// many notes it touches.

/** Changes notes as one step. Words still being typed in a card belong to what was there before. */
export function noteStep(change: () => unknown): void {
  putDown()
  oneStep(change)
  markDirty()
  paintNotes()
}

/** The same for a card moved by key: presses that follow one another are one step. The caller lays the cards. */
export function noteWalk(change: () => unknown): void {
  putDown()
  openStep('notewalk')
  change()
  markDirty()
}

/** Gives a field a value, or takes it away: no field states its default. */
export function setNote<Key extends 'title' | 'colour' | 'shut' | 'fold'>(note: Note, key: Key, value: Note[Key] | null | '' | false): void {
  if (value) note[key] = value as Note[Key]
  else delete note[key]
}

const focusOn = (id: string, part: string) => cardOf(id)?.querySelector<HTMLElement>(part)?.focus({ preventScroll: true })

export function foldNote(id: string): void {
  if (!noteOf(id)) return
  noteStep(() => {
    const note = noteOf(id)!
    setNote(note, 'fold', !note.fold)
  })
  focusOn(id, '.notefold')
}

/** The tied ones among these notes: only they have an eye. */
export function tiedOf(ids: Iterable<string>): Note[] {
  const tied = tiedNotes()
  return [...ids].filter(id => tied.has(id)).flatMap(id => noteOf(id) ?? [])
}

/** One switch for the markers of several notes: while any of them shows, all are hidden. */
export function shutNotes(ids: readonly string[]): void {
  const shut = tiedOf(ids).some(note => !note.shut)
  if (tiedOf(ids).length) noteStep(() => { for (const note of tiedOf(ids)) setNote(note, 'shut', shut) })
}

export function shutNote(id: string): void {
  shutNotes([id])
  focusOn(id, '.noteeye')
}

/** Opens the colours of a note under its button; a second press closes them. */
export function openTint(id: string): void {
  const buttonOf = () => cardOf(id)?.querySelector<HTMLElement>('.notetint')
  const stands = buttonOf()
  if (stands && pickerOn(stands)) return void closePicker()
  // The picker takes the focus, which would end the field and draw this very button anew.
  putDown()
  const note = noteOf(id)
  if (!note || !buttonOf()) return
  openPicker({
    anchor: buttonOf, which: 'm', current: note.colour, own: settings.markColours ?? [], stay: false,
    onPick(colour) {
      if (!noteOf(id)) return
      noteStep(() => setNote(noteOf(id)!, 'colour', colour))
      // After the step, which remembers the colour that the highlighter wore before.
      pen.lastColour = { ...pen.lastColour, m: colour }
      rooms.tools.readTools()
    },
    onKeep: own => void change('markColours', own),
  })
}

/** Takes a note and its tie out of the chapter, with no step of its own. */
export function takeNote(id: string): void {
  const doc = desk.view.openDoc!
  doc.notes = doc.notes.filter(note => note.id !== id)
  untie(doc, id)
}

export function dropNotes(ids: Iterable<string>): void {
  const gone = [...ids].filter(noteOf)
  if (gone.length) noteStep(() => gone.forEach(takeNote))
}

/** The notes a gesture on this card means: the whole choice where the card is part of one. */
export const meantWith = (id: string): string[] => chosen.has(id) && chosen.size > 1 ? [...chosen] : [id]

/** Shows or hides all cards and ties; settles when the setting is in force. */
export const showNotes = (on: boolean): Promise<void> => change('notesOff', !on)
