import { alignOver, formOver, setAlign, setForm, setMark, text, type Align, type Form, type Range } from '../../../common/editor'
import { run, userFont } from '../../page'
import { floatingHolds } from '../../page/floating'
import { loadFaces } from '../../pour'
import { askChapterLink, askImage } from '../blocks'
import { rooms } from '../rooms'
import { baseAlign, baseSize, bookFace } from '../sheets'
import { desk } from '../state'
import { applyEdit, applyMarks, inSizeField, oneStep, pen, ruleAt, setCursor, type Armed } from '../writing'
import { isCaret, marksNow, toolRange } from './range'

// How the author changes what text looks like. Each command acts on the range it finds when it runs, and does nothing, with
// no step, where the chapter says already what is wanted. A mark at a bare caret is armed for the next keystroke.

export type Flag = 'b' | 'i' | 'u' | 'd'

/** Arms marks for what is typed next at the caret; null takes one off. It is a step: undo brings back what was armed before. */
export function arm(marks: Armed, place: Range[0]): void {
  oneStep(() => {
    pen.armed = { ...pen.armed, ...marks }
    pen.armedAt = place
  }, place)
  // Putting the caret back would take the focus out of a surface that is at work.
  if (!rooms.tools.pickerBack() && !floatingHolds() && !inSizeField()) setCursor(place)
  rooms.tools.readTools()
}

/** Sets one mark over a range, or arms it. Null is the default of the level above, which is never written. */
function markTo(range: Range, mark: 'b' | 'i' | 'u' | 'd' | 'f' | 's' | 'c' | 'm', value: string | number | true | null): void {
  if (isCaret(range)) return arm({ [mark]: value }, range[0])
  applyMarks(...range, doc => setMark(doc, ...range, mark, value))
}

export function formatTo(mark: Flag): void {
  const range = toolRange()
  if (!range) return
  const now = marksNow(range)
  const value = now[mark] !== true
  if (!missingCut(now, mark, value)) markTo(range, mark, value || null)
}

export function alignTo(align: Align): void {
  const range = toolRange()
  const doc = desk.view.openDoc!
  if (!range || alignOver(doc, ...range, baseAlign()) === align) return
  applyMarks(...range, doc => setAlign(doc, ...range, align, baseAlign()))
}

/** Gives the paragraphs a sort. One they all have is taken off again; 'text' is ordinary text. */
export function formTo(id: Form | 'text'): void {
  const range = toolRange()
  if (!range) return
  const now = formOver(desk.view.openDoc!, ...range)
  const wanted = id === 'text' || id === now ? '' : id
  if (wanted !== now) applyMarks(...range, doc => setForm(doc, ...range, wanted))
}

/** What goes in beside the words and never in their place: the first three in front of them, a note and a citation behind. */
const INSERTS: Readonly<Record<string, (range: Range) => unknown>> = {
  rule: ([at]) => oneStep(() => applyEdit(at, at, ruleAt), at),
  image: ([at]) => run('Inserting a picture', askImage(at)),
  chapterlink: ([at]) => askChapterLink(at),
  footnote: range => isCaret(range) || rooms.footnotes.layFootnote(range[1]),
  source: range => isCaret(range) || rooms.footnotes.askSource(range[1]),
}

export function insertThing(id: keyof typeof INSERTS): void {
  const range = toolRange()
  if (range) INSERTS[id](range)
}

export function sizeTo(size: number): void {
  const range = toolRange()
  if (!range) return
  const now = marksNow(range).s
  if (now === null || (now ?? baseSize()) !== size) markTo(range, 's', size === baseSize() ? null : size)
}

/** Sets a face, once it has come: a sheet is measured in the face it is drawn in. */
export async function fontTo(id: string): Promise<void> {
  const range = toolRange()
  const { view } = desk
  const doc = view.openDoc
  if (!range || !doc) return
  const now = marksNow(range).f
  if (now !== null && (now ?? bookFace()) === id) return
  const said = text(doc, ...range)
  await loadFaces([doc], view.stack.querySelector('.sheet-body')!, view.drawing.imageHome, id)
  // The range is true of the chapter it was read in and of no other, and the author may have written on there.
  if (desk.view !== view || view.openDoc !== doc) return
  const still = isCaret(range) ? toolRange() : range
  if (still && isCaret(still) === isCaret(range) && text(doc, ...still) === said) markTo(still, 'f', id === bookFace() ? null : id)
}

/** Sets the ink or the highlighter; null is the sheet's own ink, or no highlighter. */
export function colourTo(which: 'c' | 'm', colour: string | null, held?: Range): void {
  const range = held ?? toolRange()
  if (!range) return
  const now = marksNow(range)[which]
  if (now === null || (now ?? null) !== colour) markTo(range, which, colour)
}

/** The cut that a face of the author's own lacks for a mark about to be set, or null. A shipped face has all four. */
export function missingCut(marks: ReturnType<typeof marksNow>, mark: Flag, value: boolean): 'bold' | 'italic' | 'bolditalic' | null {
  if (!value || (mark !== 'b' && mark !== 'i') || marks.f === null) return null
  const files = userFont(marks.f ?? bookFace())?.files
  if (!files) return null
  const bold = mark === 'b' || marks.b === true
  const base = mark === 'i' || marks.i === true ? 'italic' : 'regular'
  const exact = !bold ? base : base === 'italic' ? 'bolditalic' : 'bold'
  // A variable face draws its own bold, but no slant.
  return exact === 'regular' || files[exact] || (bold && files[base]?.variable) ? null : exact
}
