import { blockLength, blockText, cellAt, compare, tableCells, type Place } from '../../../common/editor'
import { caretBack } from '../chapters'
import { workspace } from '../frame'
import { bodyOf, sheetOf } from '../sheets'
import { desk } from '../state'
import { onStack } from '../views'
import { keepsCaret } from './caret'
import { selectionRange, setCursor, setRange } from './cursor'
import { backOverSpace, elementOf, lineOf } from './places'
import { chapterSelected, holdsBoxes, selectBoxes, selectChapter } from './whole'

// What the desk adds to the selection, which the browser makes and moves by itself.

/** The text of the sheet that was selected last. Its sheet may be measured anew before the chapter is asked for, and end elsewhere then. */
let sheetText = ''
const selectedText = () => `${desk.view.shownDocId} ${selectionRange()}`

// The sheet first, then the chapter.
onStack('keydown', event => {
  if (!event.ctrlKey || event.altKey || event.shiftKey || event.key.toLowerCase() !== 'a') return
  const selection = getSelection()
  if (!selection?.rangeCount || !desk.view.stack.contains(selection.focusNode)) return
  event.preventDefault()
  const sheet = sheetOf(selection.focusNode!)
  const body = sheet === null ? null : bodyOf(sheet)
  if (!body || selectedText() === sheetText || holdsBoxes([body, body]) || chapterSelected()) return selectChapter()
  selectBoxes([body, body])
  sheetText = selectedText()
})

/** What acts on the selection leaves it standing, and so does what only makes room for the text. */
const ACTS = '.toolbar, .headtab, .toolbox, .findbar, .halfclose, .halfswap, #zoomtag'
/** What takes a selection of its own. */
const HOMES = '.stack, .notetext'

// A press anywhere else in the workspace puts down what was selected, since nothing there takes a selection of its own.
document.addEventListener('pointerdown', event => {
  const target = event.target as Element
  if (event.button !== 0 || !workspace.contains(target) || target.closest(ACTS) || keepsCaret(event)) return
  const selection = getSelection()
  const home = elementOf(selection?.anchorNode ?? null)?.closest(HOMES)
  if (!home || home.contains(target)) return
  // Beside the chapters' rows a press leaves the keyboard where it is. Without a caret the next word would go to the chapter's head.
  if (target.closest('.side') && !target.closest('.tnode')) selection!.collapse(selection!.focusNode, selection!.focusOffset)
  else selection!.removeAllRanges()
}, true)

// Where a press puts no caret, as on the chapter's title, whoever comes from elsewhere is back where they wrote. The browser would
// have them at the chapter's head.
onStack('mousedown', ({ target, button }) => {
  if (button !== 0 || lineOf(target as Node) || desk.view.stack.contains(document.activeElement)) return
  if (getComputedStyle(target as Element).userSelect === 'none') caretBack()
}, true)

// With the space behind a word, a mark set on it would stand behind the space too. Beside the end of a paragraph the browser
// takes its break, and what is typed then would join the next one.
onStack('dblclick', event => {
  const range = (event.target as Element).closest('.grip') ? null : selectionRange()
  if (!range) return
  const [from, to] = range
  if (to[0] === from[0] + 1 && !to[1] && from[1] === blockLength(desk.view.openDoc!.blocks[from[0]])) return void setCursor(from)
  const end = backOverSpace(to)
  if (end !== to && compare(end, from) > 0) setRange(from, end)
})

// The browser takes the head of the next paragraph along, and with it the break and whatever stands there.
onStack('click', event => {
  const range = event.detail === 3 ? selectionRange() : null
  if (!range) return
  const [from, to] = range
  const last: Place = to[0] > from[0] && !to[1] ? [to[0] - 1, Infinity] : to
  // The pointer may have been drawn on over further paragraphs.
  setRange(around(from)[0], around(last[0] > from[0] ? last : from)[1])
})

/** The paragraph or the cell that a place stands in, from end to end. */
function around([block, offset]: Place): [Place, Place] {
  const paragraph = desk.view.openDoc!.blocks[block]
  if (paragraph.form !== 'table') return [[block, 0], [block, blockLength(paragraph)]]
  const text = blockText(paragraph)
  const [from, to] = tableCells(text)[cellAt(text, offset)]
  return [[block, from], [block, to]]
}
