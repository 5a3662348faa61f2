import { blockLength, DEPTH_MOST, LISTS, setDepth, setForm, SINGLES, type Block, type Place } from '../../../../common/editor'
import { desk } from '../../state'
import { applyMarks, cursorPlace, elementOf, selectionRange } from '../../writing'
import { tickAt } from '../ticks'
import { openWeb } from '../weblinks'

// The keys of lists: points go in and out, tasks are ticked. And what a key takes off a paragraph where nothing is left to
// delete in front of the caret.

const isOne = (list: readonly unknown[], { form }: Block) => list.includes(form)

/** Moves the list points of the selection a level in or out; false where a Tab means something else. */
function shiftPoints(by: 1 | -1): boolean {
  const range = selectionRange()
  if (!range || (getSelection()!.isCollapsed && range[0][1] > 0)) return false
  const points = desk.view.openDoc!.blocks.slice(range[0][0], range[1][0] + 1).filter(block => isOne(LISTS, block))
  if (points.some(({ depth = 0 }) => by < 0 || depth < DEPTH_MOST)) applyMarks(...range, doc => setDepth(doc, ...range, by))
  return points.length > 0
}

/** At the head of a list point, and of an empty heading or quotation, Backspace takes off what the paragraph is. */
function takeSort(): boolean {
  const place = cursorPlace()
  if (!place || place[1] > 0 || !getSelection()!.isCollapsed) return false
  const block = desk.view.openDoc!.blocks[place[0]]
  const at: Place = [place[0], 0]
  if (isOne(LISTS, block)) applyMarks(at, at, doc => setDepth(doc, at, at, -1))
  else if (isOne(SINGLES, block) && !blockLength(block)) applyMarks(at, at, doc => setForm(doc, at, at, ''))
  else return false
  return true
}

/** Ctrl and Enter tick the task, or else open the address under the caret. */
function actHere(): boolean {
  const place = cursorPlace()
  if (place && desk.view.openDoc!.blocks[place[0]].form === 'todo') {
    tickAt(place[0])
    return true
  }
  const link = elementOf(getSelection()!.focusNode)?.closest<HTMLElement>('.weblink')
  if (link) openWeb(link)
  return Boolean(link)
}

/** Carries a key of the lists out; false where it is none of theirs. */
export function listKey({ key, shiftKey, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean {
  if (altKey || metaKey) return false
  if (key === 'Enter' && ctrlKey && !shiftKey) return actHere()
  if (ctrlKey) return false
  if (key === 'Tab') return shiftPoints(shiftKey ? -1 : 1)
  return key === 'Backspace' && !shiftKey && takeSort()
}
