import { onKey, t } from '../../page'
import { floatingBack } from '../../page/floating'
import { state } from '../../working'
import { titleById } from '../../working/addons/shelf'
import { movePassage, passageCame } from '../chapters'
import { rooms } from '../rooms'
import { desk } from '../state'
import { tookBack } from './autocorrect'
import { closeStep, textRedone, textSteps, textUndone, type TextStep } from './steps'

// Taking text back and bringing it forward again. The undo keys belong to the place where the focus stands: the sheet, the
// chapters' column, or neither, which leaves them to the window's own steps. What happened last plays no part.

export const undoText = (): void => walk('undo')
export const redoText = (): void => walk('redo')

/** The steps that take a passage out of a chapter to put it into another, or put it in there. */
const moves = new WeakSet<TextStep>()
const noteMove = (steps: readonly TextStep[]) => { if (steps.length) moves.add(steps.at(-1)!) }
/** Takes a passage out of the chapter in force, as one step. */
export function cutPassage(change: () => unknown): void {
  movePassage(change)
  noteMove(textUndone())
}
/** Puts one in that may come out of another chapter. */
export function pastePassage(change: () => unknown): void {
  change()
  noteMove(textUndone())
  void passageCame()
}

function walk(way: 'undo' | 'redo'): void {
  closeStep()
  const steps = textSteps()
  const [from, to] = way === 'undo' ? [steps.back, steps.ahead] : [steps.ahead, steps.back]
  const step = from.at(-1)
  if (way === 'undo') tookBack(step)
  const go = () => tell(way === 'undo' ? 'step.undone' : 'step.redone', steps[way]())
  if (!step || !moves.has(step)) return go()
  movePassage(go)
  noteMove(to)
}

/** The author's own typing goes without a word; what an add-on wrote is named. */
function tell(key: string, step: TextStep | false): void {
  if (step && step.by) rooms.tree.toldStep(key, { what: t('step.addonEdit', { name: titleById(step.by) }) })
}

/** So soon after a step by key or button another one is likely, in milliseconds. */
const MORE = 1000
let walked = -Infinity
export const walkOn = (): void => { walked = performance.now() }
/**
 * Whether the author is walking through the steps. An add-on that answers every change with one of its own would put a step
 * in front of each, and theirs would never be reached.
 */
export const walking = (): boolean => performance.now() - walked < MORE

type StepPlace = 'sheet' | 'tree'

const PLACE_STEPS: Readonly<Record<StepPlace, { undo(): void; redo(): void; back(): readonly unknown[]; ahead(): readonly unknown[] }>> = {
  sheet: { undo: undoText, redo: redoText, back: textUndone, ahead: textRedone },
  tree: { undo: () => rooms.tree.doUndo(), redo: () => rooms.tree.doRedo(), back: () => rooms.tree.undone(), ahead: () => rooms.tree.redone() },
}
/** The places a key asks, in order. A click on a chapter's row leaves the focus there, and the author goes on undoing text. */
const STEP_REACH: Readonly<Record<StepPlace, readonly StepPlace[]>> = { tree: ['tree', 'sheet'], sheet: ['sheet'] }

/** The place an element belongs to, or null for the window's steps and for a field that has a history of its own. */
export function placeOf(element: Element | null): StepPlace | null {
  // A list belongs to what it was opened from, the colour picker too, and either may have been opened out of the other.
  for (let turn = 0; turn < 4; turn++) {
    if (element?.closest('.picker')) element = rooms.tools.pickerBack()
    else if (element?.closest('.floating')) element = floatingBack()
    else break
  }
  if (!element || ((element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) && element.value)) return null
  if (element.closest('.tnode')) return 'tree'
  const onSheet = element === document.body || (element.closest('.workspace') && !element.closest('.side, .toolbar, .menubar'))
  // With the last chapter taken back, no row is left to hold the focus.
  return !onSheet ? null : desk.view.openDoc ? 'sheet' : 'tree'
}

onKey(event => {
  const key = event.key.toLowerCase()
  if (!event.ctrlKey || event.altKey || state.view !== 'manuscript' || (key !== 'z' && key !== 'y')) return
  const forward = key === 'y' || event.shiftKey
  const place = placeOf(document.activeElement)
  const asked = place && STEP_REACH[place].map(one => PLACE_STEPS[one]).find(steps => (forward ? steps.ahead() : steps.back()).length)
  if (!asked) return
  event.preventDefault()
  walkOn()
  forward ? asked.redo() : asked.undo()
})
