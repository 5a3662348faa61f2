// Drawn paragraphs. A line is one piece of one paragraph on one sheet: a `p` that says which paragraph
// (`data-block`) and at which offset the piece begins (`data-at`). Everyone finds places on the paper by these two.
import { HEADS, SOFT, blockText, headSign, listOf, listSign, sliceRuns, type Block, type Doc } from '../../common/editor'
import { el } from '../page/elements'
import { t } from '../page/texts'
import { figureSign } from './captions'
import type { Drawing } from './drawing'
import { drawImage } from './pictures'
import { drawRule } from './rules'
import { drawRuns, isPlain, plainText } from './runs'
import { slots } from './slots'
import { cutTable, drawTable } from './tables'

const isHead = (block: Block) => (HEADS as readonly unknown[]).includes(block.form)
/** A paragraph that can part between two words: neither a table nor a picture or rule in place of text. */
export const isText = (block: Block): boolean => !block.image && !block.rule && block.form !== 'table'

/**
 * A new line for the piece of a paragraph between two offsets. Whatever changes its height is on it when it comes
 * back. `blocks` serves the outline numbers alone.
 */
export function drawLine(block: Block, index: number, start: number, end: number, drawing: Drawing, blocks?: readonly Block[]): HTMLParagraphElement {
  const line = el('p')
  if (index === 0 || start > 0) line.className = 'flush'
  line.dataset.block = String(index)
  line.dataset.at = String(start)
  drawPiece(line, block, start, end, drawing)
  // Here and not with the runs: a trial with nothing in it must not be measured a line high.
  if (!line.firstChild) line.append(el('br'))

  if (block.align) {
    line.dataset.align = block.align
    line.style.textAlign = block.align
  }
  if (block.lineHeight) line.style.lineHeight = String(block.lineHeight)
  if (block.rule) line.classList.add('rule')
  if (block.image) line.classList.add('image')
  if (!block.form) return line
  line.classList.add(`form-${block.form}`)
  if (isHead(block)) line.classList.add('heading')
  if (listOf(block)) line.classList.add('point')
  if (isHead(block) && start === 0 && blocks) {
    const sign = headSign(blocks, index, drawing.headLead)
    if (sign) line.dataset.mark = sign
  }
  if (block.depth) line.dataset.depth = String(block.depth)
  if (block.done) line.classList.add('done')
  return line
}

/**
 * Has a line on the paper show its paragraph, of which nothing but the runs is another now, between two offsets. Answers the line
 * that stands there then. Where only words have changed, the browser is told which: it shapes no others, and whoever holds a place
 * in the text keeps it.
 */
export function redrawLine(line: HTMLElement, block: Block, index: number, start: number, end: number, drawing: Drawing, blocks: readonly Block[]): HTMLElement {
  const [text] = line.childNodes
  const bare = isText(block) && line.dataset.at === String(start) && text instanceof Text && !text.nextSibling
  const plain = bare ? plainText(sliceRuns(block.runs, start, end), start > 0) : null
  if (plain !== null) {
    retype(text as Text, plain)
    goesOn(line, block, start, end)
    return line
  }
  const drawn = drawLine(block, index, start, end, drawing, blocks)
  const tick = line.querySelector(':scope > .tick')
  if (tick) drawn.prepend(tick.cloneNode(true))
  if (line.dataset.mark) drawn.dataset.mark = line.dataset.mark
  const texts: [old: Text, now: Text][] = []
  if (!pairTexts(line, drawn, texts)) {
    line.replaceWith(drawn)
    return drawn
  }
  for (const { name } of [...line.attributes]) if (!drawn.hasAttribute(name)) line.removeAttribute(name)
  for (const { name, value } of drawn.attributes) if (line.getAttribute(name) !== value) line.setAttribute(name, value)
  for (const [old, now] of texts) retype(old, now.data)
  return line
}

/** Pairs the texts below two nodes; false where more than these is different. */
function pairTexts(old: Node, now: Node, texts: [Text, Text][]): boolean {
  let [one, other] = [old.firstChild, now.firstChild]
  for (; one && other; [one, other] = [one.nextSibling, other.nextSibling]) {
    if (one instanceof Text && other instanceof Text) texts.push([one, other])
    else if (!(one instanceof Element && one.isEqualNode(other)) && !(one.cloneNode().isEqualNode(other.cloneNode()) && pairTexts(one, other, texts))) return false
  }
  return one === other
}

function retype(text: Text, data: string): void {
  const was = text.data
  if (was === data) return
  const most = Math.min(was.length, data.length)
  let head = 0
  while (head < most && was.charCodeAt(head) === data.charCodeAt(head)) head++
  let tail = 0
  while (tail < most - head && was.charCodeAt(was.length - 1 - tail) === data.charCodeAt(data.length - 1 - tail)) tail++
  text.replaceData(head, was.length - head - tail, data.slice(head, data.length - tail))
}

/** A picture, and what an add-on draws, may be another though all that is written on it is the same. */
const OPAQUE = '.elementmark:not([data-foot])'

/**
 * Lays a line below another one, or first in its box, and answers the one that stands there then. Where the very same stands further
 * down from an earlier fill, that stays and what is above it goes: the page lays it out no more.
 */
export function layBelow(box: Element, above: Element | undefined, line: HTMLElement): HTMLElement {
  const next = above ? above.nextElementSibling : box.firstElementChild
  for (let old = line.querySelector(OPAQUE) ? null : next; old; old = old.nextElementSibling) {
    if (!old.isEqualNode(line)) continue
    while (old.previousElementSibling !== (above ?? null)) old.previousElementSibling!.remove()
    return old as HTMLElement
  }
  box.insertBefore(line, next)
  return line
}

/** Takes off what an earlier fill has left below the last line of a box. */
export function endWith(box: Element, last: Element): void {
  while (box.lastElementChild !== last) box.lastElementChild!.remove()
}

/** Draws another piece of the paragraph into its line. */
export function drawPiece(line: HTMLElement, block: Block, start: number, end: number, drawing: Drawing): void {
  if (block.image) drawImage(line, block, drawing)
  else if (block.rule) drawRule(line, block)
  else if (block.form === 'table') drawTable(line, block, start, end, drawing)
  else {
    drawRuns(line, sliceRuns(block.runs, start, end), drawing, start > 0)
    goesOn(line, block, start, end)
  }
}

/** The same as drawing the piece anew, where the line holds a longer one that begins at `start`. */
export function cutPiece(line: HTMLElement, block: Block, start: number, end: number, drawing: Drawing): void {
  if (block.form === 'table') return cutTable(line, block, start, end, drawing)
  const text = line.firstChild
  const bare = isText(block) && block.runs.length === 1 && isPlain(block.runs[0]) && text instanceof Text && !text.nextSibling
  if (!bare) return drawPiece(line, block, start, end, drawing)
  text.deleteData(end - start, text.length)
  goesOn(line, block, start, end)
}

/**
 * A piece that goes on overleaf ends on a full line, which is justified like the others. Not where the author ended a line
 * in it: the page would stretch that one too. Lines that the author ends, as in a poem or a letter, all begin alike.
 */
function goesOn(line: HTMLElement, block: Block, start: number, end: number) {
  const text = blockText(block)
  line.classList.toggle('verse', text.includes(SOFT))
  const on = end < text.length && !text.slice(start + 1, end + 1).includes(SOFT)
  line.classList.toggle('onward', on)
  // A paragraph's own alignment holds over the volume's, which the style sheet knows.
  if (block.align) line.style.textAlignLast = on && block.align === 'justify' ? 'justify' : 'auto'
}

/**
 * Hangs what takes no room onto every line below a node: signs and numbers, tick boxes, the desk's handles. Called when
 * a sheet is filled, and again whenever they may have changed on sheets that were not; `noted` where the notes' numbers may have, too.
 */
export function layMarks(root: ParentNode, doc: Doc, drawing: Drawing, noted = true): void {
  for (const line of root.querySelectorAll<HTMLElement>('p[data-block]')) {
    const index = Number(line.dataset.block)
    const block: Block | undefined = doc.blocks[index]
    const begins = line.dataset.at === '0'
    const sign = !block || !begins ? '' : isHead(block) ? headSign(doc.blocks, index, drawing.headLead) : listSign(doc.blocks, index)
    if (sign) tell(line, 'mark', sign)
    else if (line.hasAttribute('data-mark')) delete line.dataset.mark
    const caption = (block?.image || block?.form === 'table') && line.querySelector<HTMLElement>(':scope > .source[data-mark]')
    if (caption) tell(caption, 'mark', figureSign(block, index, drawing))
    layTick(line, begins && block?.form === 'todo', block?.done === true)
    if (block?.form === 'table') slots.tableGrips?.(line, block)
    if (block?.image) slots.imageGrips?.(line, block)
  }
  if (noted) for (const mark of root.querySelectorAll<HTMLElement>('.footmark, .footline[data-num]')) {
    const number = drawing.footNumbers.get(mark.dataset.foot!)
    if (number) tell(mark, 'num', String(number))
  }
}

/** The browser takes whatever is written for a change, and styles anew what it may concern. */
function tell(node: HTMLElement, name: 'mark' | 'num', sign: string): void {
  if (node.dataset[name] !== sign) node.dataset[name] = sign
}

function layTick(line: HTMLElement, wanted: boolean, done: boolean) {
  const first = line.firstElementChild
  let tick = first?.classList.contains('tick') ? first : null
  if (!wanted) return tick?.remove()
  if (!tick) {
    const made = el('span', 'tick')
    made.setAttribute('role', 'checkbox')
    made.setAttribute('aria-label', t('desk.done'))
    made.contentEditable = 'false'
    made.tabIndex = -1
    line.prepend(made)
    tick = made
  }
  tick.setAttribute('aria-checked', String(done))
}
