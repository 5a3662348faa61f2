import { insert, remove, SOFT } from '../../../common/editor'
import { drawPiece, HOLD, SOFT_HOLD } from '../../pour'
import { desk } from '../state'
import { onStack } from '../views'
import { footLineOf, lineOf, textsIn } from '../writing'
import { editFoot, footInput, footLeft, leaveFoot, setInFoot } from './feet'
import { difference, footCaretTo, footRange, typedNote } from './feetlines'
import './feet.css'

// What the author's hands do in the notes at a sheet's foot.

const lineUnder = (node: EventTarget | null): HTMLElement | null => {
  const line = footLineOf(node as Node | null)
  return line && typedNote(line.dataset.foot) ? line : null
}

// A line takes what is typed before the browser looks where the press puts the caret.
onStack('mousedown', ({ target, button }) => {
  if (button !== 0) return
  const line = lineUnder(target)
  if (line) {
    line.contentEditable = 'true'
    return
  }
  // Where a press puts no caret, as on the chapter's title, the browser would leave it at the chapter's head.
  const left = lineUnder(document.activeElement)
  if (left && !lineOf(target as Node)) leaveFoot(left)
}, true)

onStack('focusout', ({ target, relatedTarget }) => {
  const line = lineUnder(target)
  if (line) footLeft(line, relatedTarget)
})

onStack('keydown', event => {
  const line = lineUnder(document.activeElement)
  if (!line || event.isComposing) return
  const { key, ctrlKey, altKey } = event
  if (key === 'Enter' || key === 'Escape') {
    event.preventDefault()
    event.stopPropagation()
    leaveFoot(line)
  } else if (key.toLowerCase() === 'a' && ctrlKey && !altKey) {
    // All of the note, and not of the sheet.
    event.preventDefault()
    event.stopPropagation()
    footCaretTo(line.dataset.foot!, Number(line.dataset.at), Infinity)
  }
}, true)

// ---- The clipboard, which takes the words alone ----

function copyFoot(event: ClipboardEvent): HTMLElement | null {
  const line = lineUnder(document.activeElement)
  if (!line) return null
  event.preventDefault()
  event.stopPropagation()
  const words = getSelection()!.toString().replaceAll(HOLD, ' ').replaceAll(SOFT_HOLD, '')
  if (words) event.clipboardData?.setData('text/plain', words)
  return words ? line : null
}
onStack('copy', copyFoot, true)
onStack('cut', event => {
  const line = copyFoot(event)
  if (line) footInput(line, { inputType: 'deleteContentBackward', data: null })
}, true)
onStack('paste', event => {
  const line = lineUnder(document.activeElement)
  if (!line) return
  event.preventDefault()
  event.stopPropagation()
  // A blank at either end parts the words from those around them; the end of a copied line does not.
  const words = event.clipboardData?.getData('text/plain').replace(/^[\r\n]+|[\r\n]+$/g, '').replace(/\s+/g, ' ')
  if (words) footInput(line, { inputType: 'insertText', data: words })
}, true)

// ---- Characters built out of several keystrokes. The browser writes them, and the note takes them from its line. ----

/** The line as it stood when a character was begun. */
let composed: { line: HTMLElement; id: string; was: string; at: number } | null = null

const written = (line: HTMLElement) => [...textsIn(line)].map(({ data }) => data).join('').replaceAll(HOLD, ' ').replaceAll(SOFT_HOLD, SOFT)

onStack('compositionstart', () => {
  const line = lineUnder(document.activeElement)
  const range = line && footRange(line)
  composed = line && range && { line, id: range.id, was: written(line), at: range.from }
})

onStack('compositionend', () => {
  const held = composed
  composed = null
  const note = typedNote(held?.id)
  if (!held || !note) return
  const { line, id, was, at } = held
  const now = written(line)
  const head = Number(line.dataset.at)
  // As it was measured, so that the note finds out whether it has grown.
  drawPiece(line, note, head, head + was.length, desk.view.drawing)
  const { from, to, end } = difference(was, now, at - head)
  const words = setInFoot(id, head + from, now.slice(from, end))
  editFoot(id, 'foottype', doc => insert(doc, remove(doc, [0, head + from], [0, head + to]), words))
})
