import { endOf, blockText, compare, copyData, elementIdOf, sameData, type Block, type Doc, type Place } from '../../../common/editor'
import { stepsOf, type Steps } from '../../../common/steps'
import { clockOf, onSelection } from '../../page'
import { markDirty } from '../chapters'
import { rooms } from '../rooms'
import { paintPapers } from '../sheets'
import { desk } from '../state'
import { pen, type Pen } from './armed'
import { followCaret } from './caret'
import { cursorPlace, keepSelection, setCursor } from './cursor'
import { domPlace, footLineOf } from './places'
import { redraw, remeasure } from './redraw'

// The text steps of each chapter. A step holds a state of the chapter and no operation: the paragraphs its changes reached, as
// they stood before the first of them, and all of the document that is no paragraph. Putting it back answers the same for
// what it replaced. Typing and deleting are one step a word; everything else is one step whatever its size.

/** What goes on while its step is open: a second change joins it only where it is of the same kind. What is done as a whole is 'one'. */
export type StepKind = 'type' | 'delete' | 'compose' | 'foottype' | 'footdelete' | 'auto' | 'notewalk' | 'edit' | 'one'

export interface TextStep {
  /** The stretch of paragraphs the step carries, and how many of them stand in the chapter now. */
  at: number
  removed: number
  blocks: Block[]
  /** The whole chapter, as long as no change has said how far it reaches. */
  full: boolean
  rest: Omit<Doc, 'blocks' | 'notes'> & Partial<Pick<Doc, 'notes'>>
  /** Where the caret goes when the step is put back. */
  place: Place | null
  pen: Pen
  /** The add-on that wrote it. */
  by?: string
}

/** A chapter's steps. They are true of the file of this time and no other: 0 before the first, NaN after a write that reached no disk. */
export interface TextStack { readonly steps: Steps<TextStep, TextStep | false>; mtime: number }

/** The quiet after which an open step closes, in milliseconds. */
export const STEP_QUIET = 1500
/** What is no part of a word: the end of one, for the keystroke and for the quiet alike. */
export const WORD_EDGE = /[^\p{L}\p{N}]/u

const textStacks = new Map<string | null, TextStack>()

/** The steps of a chapter, made on the first ask; null is the stack of no chapter. */
export function textStackOf(chapter: string | null): TextStack {
  let stack = textStacks.get(chapter)
  if (!stack) textStacks.set(chapter, stack = { steps: stepsOf(applyTextStep), mtime: 0 })
  return stack
}

/** The steps of the chapter in force. */
export const textSteps = () => textStackOf(desk.view.openDoc ? desk.view.shownDocId : null).steps
export const textUndone = (): readonly TextStep[] => textSteps().back
export const textRedone = (): readonly TextStep[] => textSteps().ahead

let stepKind: StepKind | null = null
/** The open step, on top of its stack. */
let growing: TextStep | null = null
const quiet = clockOf(quietClose)
/** The document the open step belongs to. Work in another chapter may be what closes it. */
let growsIn: Doc | null = null
/** Where the last change left the caret. */
let stepPlace: Place | null = null
/** The same for a caret that stands in no text of the chapter, as a position of the page. */
let stepCaret: readonly [Node | null, number] | null = null
/** The step that a Backspace closed at a word's end; null at every other time. */
let deleteClosed: TextStep | null = null
/** While characters are composed the caret moves without the author's doing, and the step waits for their end. */
let held = false

export function keepStepPlace(place: Place | null): void {
  stepPlace = place
  stepCaret = null
}
export const forgetStepPlace = (): void => keepStepPlace(null)
/** The caret was put where it stands by the program, in a footnote: that closes no step. */
export function keepStepCaret(): void {
  const selection = getSelection()
  stepCaret = selection && [selection.focusNode, selection.focusOffset]
}
export const holdStep = (on: boolean): void => { held = on }

/** What each list beside the paragraphs, and each of its entries, was last copied as. */
const copies = new WeakMap<object, object>()

/** A copy for a step, which nobody changes. Steps share the notes and footnotes that stayed the same between them. */
function kept<T extends object>(live: T): T {
  const last = copies.get(live)
  if (last && sameData(last, live)) return last as T
  const copy = Array.isArray(live) ? live.map(kept) as T : copyData(live)
  copies.set(live, copy)
  return copy
}

/** The same for the chapter, which goes on changing it. */
function live<T extends object>(copy: T): T {
  const own = Array.isArray(copy) ? copy.map(live) as T : copyData(copy)
  copies.set(own, copy)
  return own
}

const eachList = <T extends object>(rest: T, change: <List extends object>(list: List) => List): T =>
  Object.fromEntries(Object.entries(rest).map(([name, list]) => [name, list && change(list)])) as T

const copyPen = ({ armed, armedAt, lastColour }: Pen): Pen => ({ armed: armed && { ...armed }, armedAt, lastColour: { ...lastColour } })

/** The chapter in force as a step: whole, or `count` paragraphs from `at` on. */
function textSnapshot(place: Place | null = cursorPlace(), at = 0, count = -1): TextStep {
  const { blocks, ...rest } = desk.view.openDoc!
  const full = count < 0
  const were = copyData(full ? blocks : blocks.slice(at, at + count))
  return { at, removed: were.length, blocks: were, full, rest: eachList(rest, kept), place, pen: copyPen(pen) }
}

/**
 * Opens a step, or goes on with the open one of this kind. Who knows the paragraphs that its first change reaches names them,
 * the first and the last: a keystroke need not copy the whole chapter.
 */
export function openStep(kind: StepKind, place?: Place | null, reach?: readonly [first: number, last: number]): void {
  if (stepKind !== kind) closeStep()
  if (!growing) {
    growing = textSteps().push(reach ? textSnapshot(place, reach[0], reach[1] + 1 - reach[0]) : textSnapshot(place))
    growsIn = desk.view.openDoc
    stepKind = kind
  }
  quiet.set(STEP_QUIET)
}

/** Nothing done from here on joins the open step. */
export function closeStep(): void {
  quiet.stop()
  if (growing?.full && growsIn) narrow(growing, growsIn.blocks)
  stepKind = growing = growsIn = null
}

let joined = false
/** From here on until it is let go, all that is done is one step: a number is typed into a field, and each of its values sets at once. */
export function joinSteps(on: boolean): void {
  closeStep()
  joined = held = on
}

/** Does something as exactly one step of its own. */
export function oneStep(change: () => unknown, place?: Place | null): void {
  if (!joined) closeStep()
  openStep('one', place)
  try {
    change()
  } finally {
    if (!joined) closeStep()
  }
}

/** The open step is an add-on's. None changes notes, and the author may be typing in one: its words are not the step's. */
export function signStep(by: string): void {
  if (!growing) return
  growing.by = by
  delete growing.rest.notes
}

/** Closes an add-on's step. The author did nothing there, and what they have taken back in other paragraphs can still come again. */
export function closeSigned(): void {
  const step = growing
  closeStep()
  if (!step) return
  const count = step.blocks.length
  const grown = step.removed - count
  const were = new Map(step.rest.elements?.map(entry => [entry.id, entry]))
  const said = desk.view.openDoc!.elements?.filter(entry => !sameData(were.get(entry.id), entry)) ?? []
  // Each step is true of the chapter that the one before it leaves.
  let { at } = step
  textSteps().recall(next => {
    const { rest, place } = next
    const below = next.at >= at + count
    if ((count || grown) && !below && next.at + next.removed > at) return false
    if (below) next.at += grown
    else at += next.blocks.length - next.removed
    if (place && place[0] >= at + count) next.place = [place[0] + grown, place[1]]
    if (said.length) rest.elements = [...new Map([...rest.elements ?? [], ...copyData(said)].map(entry => [entry.id, entry])).values()]
    return true
  })
}

/** Ends the open step by putting the chapter back to where it began. Nothing of it can be redone, and all that could be before can. */
export function abandonStep(): void {
  const step = growing
  closeStep()
  if (!step) return
  textSteps().drop()
  restoreText(step)
}

/**
 * Widens the open step to the paragraphs a change from `a` to `b` is about to reach. Called before the change, while they still
 * are what they were when the step opened.
 */
export function cutStep(a: Place, b: Place): void {
  const step = growing
  if (!step) return
  const { blocks } = desk.view.openDoc!
  const last = blocks.length - 1
  const first = Math.min(a[0], last)
  const behind = Math.min(Math.max(b[0], first), last) + 1
  if (step.full) {
    Object.assign(step, { at: first, removed: behind - first, blocks: step.blocks.slice(first, behind), full: false } satisfies Partial<TextStep>)
    return
  }
  const head = Math.min(step.at, first)
  const stop = Math.max(step.at + step.removed, behind)
  step.blocks.unshift(...copyData(blocks.slice(head, step.at)))
  step.blocks.push(...copyData(blocks.slice(step.at + step.removed, stop)))
  step.at = head
  step.removed = stop - head
}

/** The change added so many paragraphs to the stretch of the open step. */
export function stretchStep(count: number): void {
  if (growing) growing.removed += count
}

/** Cuts a step that never said how far it reaches down to the paragraphs that differ now. There may be none. */
function narrow(step: TextStep, now: readonly Block[]): void {
  const was = step.blocks
  const most = Math.min(was.length, now.length)
  let head = 0
  while (head < most && sameData(was[head], now[head])) head++
  let tail = 0
  while (tail < most - head && sameData(was.at(-1 - tail), now.at(-1 - tail))) tail++
  // Paragraphs that only came or only went take a neighbour along: a stretch of none has no place in the chapter.
  if (was.length !== now.length && head + tail === most) head ? head-- : tail--
  Object.assign(step, { at: head, removed: now.length - head - tail, blocks: was.slice(head, was.length - tail), full: false } satisfies Partial<TextStep>)
}

/** Puts a step back into the chapter in force and answers the one that takes it back again. */
function applyTextStep(step: TextStep): TextStep | false {
  if (!desk.view.openDoc) return false
  // A footnote that goes with its figure is left for the text.
  const place = cursorPlace() ?? (step.place && behindFigure())
  const reverse: TextStep = { ...textSnapshot(place, step.at, step.removed), removed: step.blocks.length, ...step.by && { by: step.by } }
  if (step.by) delete reverse.rest.notes
  // A step of a footnote knows no place of the text: the caret stays where it is, in the note or elsewhere.
  if (step.place) restoreText(step)
  else keepSelection(() => restoreText(step))
  return reverse
}

/** The place behind the figure of the footnote that the caret stands in. */
function behindFigure(): Place | null {
  const id = footLineOf(getSelection()?.anchorNode ?? null)?.dataset.foot
  const figure = id === undefined ? null : desk.view.stack.querySelector(`.footmark[data-foot="${CSS.escape(id)}"]`)
  const at = domPlace(figure, 0)
  return at && [at[0], at[1] + 1]
}

function restoreText({ at, removed, blocks, rest, place, pen: penWas }: TextStep): void {
  const { view, half } = desk
  const doc = view.openDoc!
  const { scrollTop } = half.desk
  const { blocks: _, ...were } = doc
  markDirty()
  const put = () => { Object.assign(doc, eachList(rest, live)) }
  if (removed || blocks.length) redraw([at, 0], endOf(doc, at + removed - 1), () => {
    doc.blocks.splice(at, removed, ...copyData(blocks))
    put()
    return endOf(doc, at + blocks.length - 1)
  })
  else put()
  redrawEntries(doc, were)
  if (!sameData(were.textures, doc.textures)) paintPapers()
  rooms.checks.clearWaves()
  rooms.cards.paintNotes()
  half.desk.scrollTop = scrollTop

  if (place) setCursor(place)
  keepStepPlace(place)
  followCaret()
  // After the caret, whose move lets go what is armed.
  Object.assign(pen, copyPen(penWas))
  rooms.tools.readTools()
}

/** Draws the paragraphs again whose footnotes or elements say something else than before, though their own text is the same. */
function redrawEntries(doc: Doc, were: Omit<Doc, 'blocks'>): void {
  const changed = new Set<unknown>()
  for (const [old, now] of [[were.footnotes, doc.footnotes], [were.elements, doc.elements]] as const) {
    if (old === now || sameData(old, now)) continue
    const said = new Map<string, unknown>(old?.map(entry => [entry.id, entry]))
    for (const entry of now ?? []) if (!sameData(said.get(entry.id), entry)) changed.add(entry.id)
  }
  if (!changed.size) return
  const holds = (block: Block) => block.runs.some(run => changed.has(run.o) || changed.has(elementIdOf(run) ?? undefined))
  const first = doc.blocks.findIndex(holds)
  const last = doc.blocks.findLastIndex(holds)
  if (first >= 0) remeasure([first, 0], endOf(doc, last))
}

/** Notes how a keystroke that closed its own step left the stack, so that a held Backspace finds it again. */
export function markDelete(closed: boolean): void {
  deleteClosed = closed ? textSteps().back.at(-1) ?? null : null
}

/** Whether that step is still the newest. An add-on may have written since. */
const closedLast = (): boolean => deleteClosed !== null && textSteps().back.at(-1) === deleteClosed

/** Whether the run of a Backspace that is being held is unbroken. */
export const deleteGoesOn = (): boolean => stepKind === 'delete' || closedLast()

/** Takes the step up again that the first press of a held Backspace closed. */
export function resumeDeleteStep(): void {
  if (growing || !closedLast()) return
  stepKind = 'delete'
  growing = deleteClosed
}

/** A pause inside a word never parts the word. */
function quietClose(): void {
  if (!held && ((stepKind !== 'type' && stepKind !== 'delete') || atWordEdge())) closeStep()
}

function atWordEdge(): boolean {
  const place = cursorPlace()
  const block = place && desk.view.openDoc?.blocks[place[0]]
  const before = block && place[1] > 0 ? blockText(block)[place[1] - 1] : undefined
  return before === undefined || WORD_EDGE.test(before)
}

/** Closes the step where the author has put the caret somewhere else. What the program does leaves it exactly where it noted. */
export function closeWhereMoved(): void {
  if (!growing || held) return
  const selection = getSelection()
  // A selection may end where the last word did, as that of the whole sheet does. The word stays when what is typed over it all goes.
  if (selection?.isCollapsed === false) return closeStep()
  if (stepCaret && selection?.focusNode === stepCaret[0] && selection?.focusOffset === stepCaret[1]) return
  const place = cursorPlace()
  if (!place || !stepPlace || compare(place, stepPlace) !== 0) closeStep()
}
onSelection(closeWhereMoved)
