import { alignOver, formOver, leadOver, type Align, type Form, type MarksOver } from '../../../common/editor'
import { SIZE_DEFAULT } from '../../../common/sizes'
import { faceOf } from '../../page'
import { baseAlign, baseSize, bookFace } from '../sheets'
import { desk } from '../state'
import { isCaret, marksNow, noRange, toolRange } from './range'

// What the tools show: the formats over the selection, or at a bare caret those the next keystroke is written in.

/** Each value stands for all of the selection; null where it disagrees, which shows as nothing at all. */
export interface Reading {
  /** Absent is what the volume or the program says. */
  marks: MarksOver
  size: number | null
  align: Align | null
  /** '' is running text. */
  form: Form | '' | null
  /** '' is the volume's. */
  lead: number | '' | null
  /** Whether a passage is held. */
  held: boolean
  /** Why nothing can be formatted where the author is, as a text; null where it can. */
  barred: string | null
}

export let reading: Reading = { marks: {}, size: SIZE_DEFAULT, align: 'justify', form: '', lead: '', held: false, barred: null }

/** Reads the selection anew. Where there is none to format, the last reading stays beside the reason. */
export function readHere(): void {
  const range = toolRange()
  if (!range) {
    reading = { ...reading, barred: noRange() }
    return
  }
  const doc = desk.view.openDoc!
  const marks = marksNow(range)
  reading = {
    marks, size: marks.s === null ? null : marks.s ?? baseSize(), align: alignOver(doc, ...range, baseAlign()),
    form: formOver(doc, ...range), lead: leadOver(doc, ...range), held: !isCaret(range), barred: null,
  }
}

/** A chapter the caret is not in yet shows what its volume says. */
export function readVolume(): void {
  reading = { marks: {}, size: baseSize(), align: baseAlign(), form: '', lead: '', held: false, barred: noRange() }
}

/** The face to name, or null where several stand. One that is gone is drawn in the default face, and named so. */
export function faceRead(): string | null {
  if (reading.marks.f === null) return null
  const id = reading.marks.f ?? bookFace()
  return faceOf(id) ? id : 'merriweather'
}

/** The sort in force by its tool's id. */
export const formRead = (): Form | 'text' | null => reading.form === '' ? 'text' : reading.form
