import { blockLength, blockText, compare, insert, SOFT, typeset, type Place } from '../../../common/editor'
import { HOLD, HOLLOW, hollowNode, isHollow, redrawLine, SOFT_HOLD } from '../../pour'
import { onKey } from '../../page'
import { rooms } from '../rooms'
import { settle, sheetOf } from '../sheets'
import { desk } from '../state'
import { onStack } from '../views'
import { armedMarks, disarm } from './armed'
import { behindElement, selectionRange, setCursor } from './cursor'
import { applyEdit, besideClosed, emptied, isClosed } from './edits'
import { openingOf } from './dropcap'
import { beginsSoft, elementOf, lineOf, numberAt, textsIn } from './places'
import { drawStill, redraw } from './redraw'
import { aidsAt } from './autocorrect'
import { closeStep, holdStep, openStep } from './steps'

// Characters built out of several keystrokes: accents, emoji, every word of an input method. Only the browser knows the
// keyboard and draws what is half built, so until the end nothing of the program touches the sheet. Then what was written is
// read off the one paragraph it stands in and goes into the chapter as one edit.

interface Composition {
  /** Where the caret stood, what was selected taken out. */
  where: Place
  /** The drawn box the browser writes in, and its text before. */
  box: HTMLElement
  was: string
  behind: boolean
}
let current: Composition | null = null
let running = false

/** Whether a character is being composed. */
export const composing = (): boolean => running

// A key within a composition belongs to the input method.
onKey(event => {
  if (event.isComposing && desk.view.stack.contains(event.target as Node)) event.stopImmediatePropagation()
}, true)

/** The characters of a box as the chapter has them. The browser may write into a hold, beside the character that is none. */
function writtenIn(box: HTMLElement): string {
  let written = ''
  for (const text of textsIn(box)) {
    if (!isHollow(text)) written += text.data.replaceAll(HOLD, ' ').replaceAll(SOFT_HOLD, SOFT)
    else if (!text.parentElement!.classList.contains('source')) written += text.data.replaceAll(HOLLOW, '')
  }
  return written
}

onStack('compositionstart', () => {
  current = null
  running = true
  const { openDoc, pages } = desk.view
  const range = openDoc && pages.length ? selectionRange() : null
  if (!range) {
    const selection = getSelection()
    // Over sheets without a text the browser would take them out of the page as well.
    if (selection?.rangeCount && selection.getRangeAt(0).commonAncestorContainer === desk.view.stack) selection.collapseToStart()
    return
  }
  let [where] = range
  /** What is selected goes first, by the chapter: the browser would take whole sheets out of the page with it. */
  const takeOut = (a: Place, b: Place) => {
    openStep('compose', where)
    where = drawStill(() => applyEdit(a, b, at => isClosed(openDoc!.blocks[at[0]]) ? emptied(at) : at))
    disarm()
  }
  if (compare(...range) !== 0) {
    const stretch = rooms.blocks.linkAtom(...range)
    if (stretch === false) return
    takeOut(...stretch ?? range)
  } else if (!getSelection()!.isCollapsed) {
    // A picture or scene rule alone, or a break that no place of the chapter tells.
    if (isClosed(openDoc!.blocks[where[0]])) takeOut(where, where)
    else setCursor(where)
  } else if (elementOf(getSelection()!.focusNode)!.matches('.form-table')) {
    // Between the cells of a table the browser would write beside all of them.
    setCursor(where)
  }
  const behind = behindElement()
  standInText(where)
  const { focusNode } = getSelection()!
  const box = elementOf(focusNode)?.closest<HTMLElement>('.cell, .tedge') ?? lineOf(focusNode)
  if (!box) return
  holdStep(true)
  current = { where, box, was: writtenIn(box), behind }
})

/**
 * Beside a picture there is no text, and the browser would write into the next paragraph's. At the head of the text behind an
 * element, and beside an opening letter, it loses the character it is building, and never says that it has ended. A blank without
 * width it takes away as it writes beside it. In a hold none of this happens; the pour takes that away.
 */
function standInText([, offset]: Place): void {
  const selection = getSelection()!
  const { focusNode: node, focusOffset } = selection
  // In front of the character of a soft break it would write on the line above.
  if (node instanceof Text && !focusOffset && beginsSoft(node)) return selection.collapse(node, 1)
  const hold = hollowNode()
  const line = lineOf(node)
  if (node instanceof Text && line && offset - numberAt(line) <= (openingOf(node) || brokenAt(line))) {
    node.splitText(focusOffset).before(hold)
    return selection.collapse(hold.firstChild, 1)
  }
  const before = node instanceof Element ? node.childNodes[focusOffset - 1] : focusOffset || node!.previousSibling ? null : node!.parentElement!.previousSibling
  if (node instanceof Element && (node.matches('.image') || !line?.textContent)) node.insertBefore(hold, node.childNodes[focusOffset] ?? null)
  // Not behind a tick or a table's grips, which are no part of the text: the hold would stand outside of it.
  else if (before instanceof Element && before.matches('.elementmark[contenteditable=false]')) before.after(hold)
  else return
  selection.collapse(hold.firstChild, 1)
}

/** How many blanks without width a piece begins with: the one that its page broke at. */
const brokenAt = (line: HTMLElement): number => line.dataset.at !== '0' && line.textContent!.startsWith(' ') ? 1 : -1

onStack('compositionend', event => end(event.data))
// A browser that has lost a character writes on without a word about its end.
onStack('beforeinput', event => { if (running && !event.isComposing && event.inputType !== 'insertCompositionText') end('') }, true)

function end(data: string): void {
  const held = current
  current = null
  running = false
  holdStep(false)
  // The pour that was held off meanwhile.
  settle()
  if (held && desk.view.openDoc) land(held, data)
  closeStep()
}

/** What the browser wrote, as a stretch of the chapter and the text in its place. It may have taken back the word before the caret. */
function readBack({ where, box, was }: Composition, data: string): [from: Place, to: Place, added: string] {
  if (!box.isConnected) return [where, where, data]
  const now = writtenIn(box)
  const [block] = where
  const at = numberAt(box)
  const most = Math.min(was.length, now.length)
  let head = 0
  while (head < Math.min(most, where[1] - at) && was[head] === now[head]) head++
  let tail = 0
  while (tail < most - head && was.at(-1 - tail) === now.at(-1 - tail)) tail++
  return [[block, at + head], [block, at + was.length - tail], now.slice(head, now.length - tail)]
}

function land(held: Composition, data: string): void {
  const doc = desk.view.openDoc!
  const [from, to, added] = readBack(held, data)
  const nothing = !added && compare(from, to) === 0
  const stretch = nothing ? false : rooms.blocks.linkAtom(from, to)
  if (stretch === false) {
    // The sheet is drawn again as the chapter has it.
    redraw(held.where, held.where, () => held.where)
    setCursor(held.where)
    return
  }
  const [a, b] = stretch ?? [from, to]
  const text = typeset(added, blockText(doc.blocks[a[0]]).slice(0, a[1]), aidsAt(a))
  drawBefore(held.box)
  openStep('compose', held.where)
  applyEdit(a, b, besideClosed(at => insert(doc, at, text, armedMarks(at)), held.behind))
}

/** Draws the line as it was before the browser wrote in it. The edit measures by how much it grows, and a sheet may end elsewhere then. */
function drawBefore(box: HTMLElement): void {
  const { openDoc, pages, drawing, stack } = desk.view
  const line = stack.contains(box) ? lineOf(box) : null
  const index = Number(line?.dataset.block)
  const block = openDoc!.blocks[index]
  if (!line || !block || block.form === 'table' || isClosed(block)) return
  const { to } = pages[sheetOf(line)!]
  redrawLine(line, block, index, numberAt(line), to[0] === index ? to[1] : blockLength(block), drawing, openDoc!.blocks)
}
