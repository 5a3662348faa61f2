import { blockText, compare, insert, listOf, ruleTyped, setDepth, SOFT, splitBlock, text, typeset, type Place } from '../../../common/editor'
import { rooms } from '../rooms'
import { desk } from '../state'
import { onStack } from '../views'
import { armedMarks } from './armed'
import { layCaret } from './caret'
import { composing } from './composition'
import { onEdge, tableEdge } from './cursor'
import { applyEdit, besideClosed, emptied, IMAGE_MARKS, isClosed, splitUnder, TABLE_MARKS, type Change } from './edits'
import { footLineOf } from './places'
import { aidsAt, autotyped, correctTyped, layRule, listTypedNow, marksShown, typingOn } from './autocorrect'
import { closeStep, closeWhereMoved, deleteGoesOn, markDelete, openStep, resumeDeleteStep, WORD_EDGE } from './steps'
import { stretchOf, type Taken } from './stretch'
import { redoText, undoText } from './undoing'

// Every input on a sheet is announced before the browser would carry it out. It never does: the announcement says what the
// author wants and over which stretch, and the edit is made on the chapter.

/** The hold beside a table that the keystroke under way set off from, or that it leads to. It is read before the edit, which draws the table anew. */
let fromEdge: 'head' | 'tail' | null = null

type Edit = (at: Place, event: InputEvent) => Place
const stay: Edit = at => at

/** What each kind of input does at the place the removal of its stretch left. Every other kind is swallowed. */
const EDITS: Readonly<Record<string, Edit>> = {
  insertText: (at, { data }) => insert(desk.view.openDoc!, at, data && data.length > 1 ? dictated(at, data) : data ?? '', armedMarks(at)),
  insertParagraph: enter,
  insertLineBreak: at => insert(desk.view.openDoc!, at, SOFT),
  deleteContentBackward: stay,
  deleteContentForward: stay,
  deleteWordBackward: stay,
  deleteWordForward: stay,
}

/** Words that are spoken or expanded come at once. */
const dictated = (at: Place, words: string) => typeset(words, blockText(desk.view.openDoc!.blocks[at[0]]).slice(0, at[1]), aidsAt(at))

function enter(at: Place): Place {
  const doc = desk.view.openDoc!
  const block = doc.blocks[at[0]]
  if (block.form === 'table') {
    if (!fromEdge) return insert(doc, at, SOFT)
    const place = splitBlock(doc, at)
    const blank = doc.blocks[fromEdge === 'head' ? place[0] - 1 : place[0]]
    for (const mark of [...TABLE_MARKS, 'source'] as const) delete blank[mark]
    return place
  }
  // A second Enter in an empty point is how a list ends.
  if (listOf(block) && !blockText(block)) {
    setDepth(doc, at, at, -1)
    return at
  }
  // Above a ticked task opens one that is not.
  return splitUnder(at, block.image ? IMAGE_MARKS : at[1] ? [] : ['done'])
}

const LETTER = /^\p{L}$/u

/** Whether the key now down sends its strokes by itself: a Backspace held is one step, however long. */
let repeats = false
onStack('keydown', event => { repeats = event.repeat }, true)

onStack('beforeinput', event => {
  if (composing() || event.isComposing) return
  event.preventDefault()
  const { inputType } = event
  if (inputType === 'historyUndo') return undoText()
  if (inputType === 'historyRedo') return redoText()
  const { openDoc, pages } = desk.view
  if (!Object.hasOwn(EDITS, inputType) || !openDoc || !pages.length) return
  const note = footLineOf(document.activeElement) ?? footLineOf(getSelection()!.anchorNode)
  if (note) return rooms.footnotes.footInput(note, event)
  const stretch = stretchOf(event)
  if (stretch) carryOut(event, stretch)
})

function carryOut(event: InputEvent, [a, b, edge]: Taken): void {
  const doc = desk.view.openDoc!
  const { inputType } = event
  const deletes = inputType.startsWith('delete')
  const { isCollapsed } = getSelection()!
  fromEdge = isCollapsed ? edge ?? tableEdge() : null

  // The browser tells of a step of the caret later than of a key that follows it fast.
  closeWhereMoved()
  const holding = inputType === 'deleteContentBackward' && repeats && deleteGoesOn()
  const passed = deletes ? text(doc, a, b) : event.data ?? ''
  if (holding) resumeDeleteStep()
  openStep(deletes ? 'delete' : 'type', undefined, [a[0], b[0]])
  // A picture or scene rule that is selected alone gives way.
  const alone = !isCollapsed && compare(a, b) === 0 && isClosed(doc.blocks[a[0]])
  const edit: Change = at => EDITS[inputType](alone ? emptied(at) : at, event)
  const sweeps = deletes && !isCollapsed
  const besides = (inputType === 'insertText' || inputType === 'insertLineBreak') && isCollapsed && isClosed(doc.blocks[a[0]])
  const end = applyEdit(a, b, sweeps ? at => emptied(edit(at)) : besides ? besideClosed(edit) : edit)

  // From beside a table a key leads outwards or nowhere, never into a cell.
  if (fromEdge && (deletes || inputType === 'insertParagraph') && doc.blocks[end[0]].form === 'table') {
    if (onEdge(end[0], fromEdge)) layCaret()
  }
  if (inputType === 'insertText') replace(end, event.data ?? '')
  else if (inputType === 'insertParagraph') void correctTyped(autotyped(end))
  rooms.blocks.insertsAsk()

  // A space, a mark or a break ends the step it belongs to, typed or deleted, so that undo walks word by word.
  const closes = !holding && (!passed || WORD_EDGE.test(passed))
  if (closes) closeStep()
  markDelete(closes && inputType === 'deleteContentBackward')
}

function replace(end: Place, typed: string): void {
  const after = autotyped(end)
  // A letter ends no word, and begins neither list nor rule.
  if (LETTER.test(typed)) return
  if (typingOn('rule') && ruleTyped(desk.view.openDoc!, after)) layRule(after[0])
  else listTypedNow(after)
  void correctTyped(after)
  void marksShown(after)
}
