import { autotype, blockText, clamp, compare, footAdd, insert, remove, typeset, type Doc, type Place, type Replacement } from '../../../common/editor'
import { el } from '../../page'
import { drawPiece } from '../../pour'
import { markDirty } from '../chapters'
import { rooms } from '../rooms'
import { sheetOf } from '../sheets'
import { desk } from '../state'
import {
  aidsAt, backOverSpace, caretKeyed, closeStep, closeWhereMoved, cutStep, fixTyped, followCaret, footLineOf, holdCaretStill, nextTo, noteCorrected, openStep, remeasure, setCursor,
} from '../writing'
import { layAnchor } from './anchoring'
import { anchorPlace, difference, footCaretTo, footRange, linesOf, typedNote, type TypedNote } from './feetlines'

// Footnotes are written where they are read: at the foot of the sheet that carries their figure. The line with the focus is the
// one written in. To the chapter's edits a note is a document of one paragraph.

/** Puts the caret into a note where the author writes on. */
function enterFoot(id: string, offset: number): void {
  caretKeyed()
  if (footCaretTo(id, offset)) followCaret()
}

export function layFootnote(place: Place, listed = false): void {
  const doc = desk.view.openDoc
  if (!doc) return
  // The figure belongs to a word and never stands beside a space.
  const at = backOverSpace(clamp(doc, place))
  enterFoot(layAnchor(at, listed, here => footAdd(doc, here), place), 0)
}

/** Puts the caret at the end of a note's words. A citation is left alone. */
export function footJump(id: string): void {
  const note = typedNote(id)
  if (note) enterFoot(id, blockText(note).length)
}

type Edit = (note: Doc, from: Place, to: Place, data: string) => Place

/** Takes out what is selected, or the letter beside the caret. */
const takes = (back: boolean): Edit => (note, from, to) => remove(note, ...from[1] === to[1] ? nextTo(from, back, false, note)! : [from, to] as const)

const EDITS: Readonly<Record<string, Edit>> = {
  insertText: (note, from, to, data) => insert(note, remove(note, from, to), data),
  deleteContentBackward: takes(true),
  deleteContentForward: takes(false),
  deleteWordBackward: takes(true),
}

/** Carries an input out in the line of a note. The browser never writes there by itself. */
export function footInput(line: HTMLElement, { inputType, data }: Pick<InputEvent, 'inputType' | 'data'>): void {
  const range = footRange(line)
  if (!range || !Object.hasOwn(EDITS, inputType)) return
  // At either end of a note there may be nothing to take out. That is no step.
  const edge = inputType === 'deleteContentForward' ? textOf(range.id).length : 0
  if (inputType !== 'insertText' && range.from === range.to && range.from === edge) return
  const words = inputType === 'insertText' && data && data.length > 1 ? setInFoot(range.id, range.from, data) : data ?? ''
  const change = (note: Doc) => EDITS[inputType](note, [0, range.from], [0, range.to], words)
  editFoot(range.id, inputType.startsWith('delete') ? 'footdelete' : 'foottype', change)
  if (inputType === 'insertText') aid(range.id)
}

/** What comes into a note at once, with the quotation marks of its language. */
export function setInFoot(id: string, from: number, words: string): string {
  const at = anchorPlace(id)
  return at ? typeset(words, textOf(id).slice(0, from), aidsAt(at)) : words
}

const textOf = (id: string) => blockText(typedNote(id) ?? { runs: [] })
const docOf = (entry: TypedNote): Doc => ({ blocks: [{ runs: entry.runs }], notes: [], textures: [], footnotes: [] })

/** Writes for the author what is written for them in the text, each exchange as a step of its own. */
function aid(id: string): void {
  const entry = typedNote(id)
  const at = anchorPlace(id)
  const caret = footRange()?.from
  if (!entry || !at || caret === undefined) return
  const aids = aidsAt(at)
  const found = autotype(docOf(entry), [0, caret], aids)
  if (found) exchange(id, found, caret + found.text.length - (found.to[1] - found.from[1]))
  void correct(id, footRange()?.from ?? caret, aids.lang!)
}

function exchange(id: string, { from, to, text }: Replacement, caret: number): void {
  closeStep()
  editFoot(id, 'auto', note => {
    insert(note, remove(note, from, to), text)
    return [0, caret]
  })
  closeStep()
}

async function correct(id: string, caret: number, lang: string): Promise<void> {
  const doc = desk.view.openDoc
  const typed = await fixTyped(docOf(typedNote(id)!), [0, caret], lang)
  const now = footRange()
  // The author may have written on, or be elsewhere.
  if (!typed || rooms.writing.composing() || desk.view.openDoc !== doc || now?.id !== id || now.from !== now.to || textOf(id).slice(typed.from[1], typed.to[1]) !== typed.word) return
  exchange(id, typed.fix, now.from)
  noteCorrected(typed.word)
}

/** Changes a note as part of the open step of this kind. The caret goes where the change answers. */
export function editFoot(id: string, kind: 'foottype' | 'footdelete' | 'auto', change: (note: Doc) => Place): void {
  const entry = typedNote(id)
  const at = anchorPlace(id)
  if (!entry || !at) return
  closeWhereMoved()
  openStep(kind, null)
  // Of the text itself nothing changes.
  cutStep(at, at)
  const note = docOf(entry)
  const [, offset] = change(note)
  entry.runs = note.blocks[0].runs
  drawNote(entry, at)
  markDirty()
  caretBackTo(id, offset)
  followCaret()
}

/** Puts the caret back into a note that was drawn anew. With its figure it may have gone overleaf, to a sheet that is still to be measured. */
function caretBackTo(id: string, from: number, to?: number): void {
  const at = footCaretTo(id, from, to) ? null : anchorPlace(id)
  if (!at) return
  redrawn(() => remeasure(at, at))
  footCaretTo(id, from, to)
}

/** A line that is drawn anew loses the focus, which ends nothing. */
let redrawing = false
function redrawn<T>(work: () => T): T {
  redrawing = true
  try {
    return work()
  } finally {
    redrawing = false
  }
}

const SAME = 0.01

/** Draws a note after a change: its line alone where that is as high as it was, else all sheets on which it moves the text. */
function drawNote(note: TypedNote, at: Place): void {
  const lines = linesOf(note.id)
  const [line] = lines
  // One that goes on overleaf is named on its box.
  if (lines.length === 1 && line.dataset.at === '0' && !line.parentElement!.dataset.carry?.split(' ').includes(encodeURIComponent(note.id))) {
    const { height } = line.getBoundingClientRect()
    drawPiece(line, note, 0, blockText(note).length, desk.view.drawing)
    if (!line.firstChild) line.append(el('br'))
    if (Math.abs(line.getBoundingClientRect().height - height) < SAME) return
  }
  // The rest of it overleaf too, though the sheet before may end where it did.
  const last = desk.view.pages[sheetOf(lines.at(-1) ?? null) ?? -1]?.from ?? at
  redrawn(() => remeasure(at, compare(last, at) > 0 ? last : at))
}

/**
 * Does something that may draw the sheets anew, and has the caret in the note it stood in. Where that took back or brought
 * forward what was written there, it stands behind it.
 */
export function keepFoot<T>(work: () => T): T {
  const held = footRange()
  const line = footLineOf(document.activeElement)
  if (!held || !line) return work()
  const was = textOf(held.id)
  const done = redrawn(work)
  const now = textOf(held.id)
  if (now === was && line.isConnected) return done
  if (now === was) {
    // The author may be reading elsewhere.
    holdCaretStill()
    caretBackTo(held.id, held.from, held.to)
  } else {
    const { to, end } = difference(was, now)
    // An exchange in front of the caret, of marks or letters, leaves it where the author writes.
    caretBackTo(held.id, to === end && held.from >= to ? held.from : end)
  }
  return done
}

/** Ends writing in a note, by default the one with the focus. Every keystroke is in the chapter already. */
export function footDone(line = footLineOf(document.activeElement)): void {
  if (!line?.isContentEditable) return
  closeStep()
  line.contentEditable = 'false'
}

/** The focus has left a line. */
export function footLeft(line: HTMLElement, to: EventTarget | null): void {
  if (redrawing || !document.hasFocus()) return
  // A note may go on in its line overleaf.
  if (to instanceof Node && footLineOf(to)?.dataset.foot === line.dataset.foot) line.contentEditable = 'false'
  else footDone(line)
}

/** Leaves a note for the text, behind its figure. */
export function leaveFoot(line: HTMLElement): void {
  const at = anchorPlace(line.dataset.foot!)
  footDone(line)
  if (!at) return
  desk.view.stack.focus({ preventScroll: true })
  setCursor([at[0], at[1] + 1])
}
