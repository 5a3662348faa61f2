import { clamp } from '../../../common/number'
import { chaptersIn } from '../../../common/tree'
import { SHEET_BASE, UI_BASE, ZOOM_DEFAULT } from '../../../common/zoom'
import { kindOf } from '../../../common/volume'
import { run } from '../../page'
import { settings, state } from '../../working'
import { tree } from '../order'
import { rooms } from '../rooms'
import { desk, type View } from '../state'
import './dots'
import { paintShift } from './moving'
import { sheetsOf } from './typesetting'

// How large the sheets stand. They are laid out in their real millimetres and shown through one scale, so a zoom breaks
// no line anew; the paper is told the size that the scaled sheets take.

/** Between two chapters on one paper, in pixels of the desk. */
const CHAPTER_GAP = 56
/** Between two sheets of one, in pixels of the stack. */
const SHEET_GAP = 20

/** From the sheet's own millimetres to the desk: the interface's base is taken back out, the author's scale is on top. */
export const sheetFactor = (): number => SHEET_BASE[kindOf(state.book)] / UI_BASE * (settings.sheetScale ?? ZOOM_DEFAULT) / 100

/** The scale of a stack by that factor, its own dots taken back out. */
export const stackScale = (factor: number): string => `scale(calc(${factor} * var(--dots)))`

/** Where the stacks begin on their paper. In whole pixels, as the desk rolls: fractions would add up. */
const tops = new WeakMap<HTMLElement, number>()
/** By what scale and place each was laid last. With hundreds of them, a write to each takes a while though it says the same. */
const lay = new WeakMap<HTMLElement, string>()

const wishedColumns = () => settings.sheetColumns ?? 1

/**
 * Fits the paper of the half in force to its chapters, one under the other. Called wherever sheets came, went or changed
 * size. All are measured before any is moved, or the page would be laid out anew for each of them.
 */
export function fitPaper(): void {
  const { paper, paperViews, caretLayer } = desk.half
  const factor = sheetFactor()
  rooms.footnotes.bibliographiesOn()
  // A hidden desk measures nothing; it is fitted when it comes back.
  const stacks = paperViews.map(({ stack }) => stack).filter(stack => stack.childElementCount && stack.offsetWidth)
  if (!stacks.length) return
  for (const stack of stacks) {
    const [wished, cols] = [wishedColumns(), Math.min(wishedColumns(), stack.childElementCount)].map(String)
    if (stack.dataset.cols !== wished) stack.dataset.cols = wished
    // A write has every sheet below styled anew.
    if (stack.style.getPropertyValue('--cols') !== cols) stack.style.setProperty('--cols', cols)
  }
  const sizes = stacks.map(({ offsetWidth, offsetHeight }) => [offsetWidth * factor, offsetHeight * factor])
  let top = 0
  stacks.forEach((stack, at) => {
    const { style } = stack
    tops.set(stack, Math.round(top))
    const first = stack === paperViews[0].stack
    const lies = `${factor} ${!first && top}`
    if (lies !== lay.get(stack)) {
      Object.assign(style, { transform: stackScale(factor), position: first ? '' : 'absolute', left: first ? '' : '0', top: first ? '' : `calc(${top}px * var(--dots))` })
      lay.set(stack, lies)
    }
    top += sizes[at][1] + CHAPTER_GAP
  })
  caretLayer.style.transform = `scale(${factor})`
  desk.half.scale = factor
  // What lies on the sheets and keeps its size on the screen divides by it. A write restyles every sheet.
  if (paper.style.getPropertyValue('--sheet-scale') !== String(factor)) paper.style.setProperty('--sheet-scale', String(factor))
  paper.style.width = `${Math.round(Math.max(...sizes.map(([width]) => width)))}px`
  paper.style.height = `${Math.round(top - CHAPTER_GAP)}px`
  rooms.writing.layCaret()
  paintShift()
}

/** Whether the paper was fitted for another number of columns than the author wishes now. */
export const columnsMoved = (): boolean => {
  const { cols } = desk.view.stack.dataset
  return cols !== undefined && cols !== String(wishedColumns())
}

/** Where the caret of the half in force stands on the screen, or null where the desk does not show it. */
export function caretSeen(): DOMRect | null {
  const { top, bottom } = desk.half.desk.getBoundingClientRect()
  const bar = desk.half.caret.getBoundingClientRect()
  return bar.width && bar.top >= top && bar.bottom <= bottom ? bar : null
}

/**
 * Fits the paper to another number of columns. The sheet that the author reads stays where it is on the screen: the one with
 * the caret, where that is in view, else the one at the middle.
 */
export function fitColumns(): void {
  const { desk: surface, paperViews } = desk.half
  const seen = surface.getBoundingClientRect()
  const { left, top, width, height } = caretSeen() ?? seen
  const away = (box: DOMRect) => Math.hypot(...[[left + width / 2, box.left, box.right], [top + height / 2, box.top, box.bottom]].map(([at, from, to]) => at - clamp(at, from, to)))
  const boxes = paperViews.flatMap(({ stack }) => sheetsOf(stack)).map(sheet => ({ sheet, box: sheet.getBoundingClientRect() }))
  const read = boxes.reduce<typeof boxes[0] | null>((nearest, one) => nearest && away(nearest.box) <= away(one.box) ? nearest : one, null)
  fitPaper()
  if (!read) return
  const now = read.sheet.getBoundingClientRect()
  surface.scrollTop += now.top - read.box.top
  if (now.left < seen.left || now.right > seen.right) surface.scrollLeft += now.left - Math.max(read.box.left, seen.left)
}

/** The other chapters, too, are found on the sheet where the author left them. Before the paper is fitted. */
export function placesToColumns(): void {
  const { stack } = desk.view
  if (!state.book || !stack.offsetWidth) return
  const was = Number(stack.dataset.cols)
  const row = (stack.firstElementChild?.getBoundingClientRect().height ?? 0) + SHEET_GAP * sheetFactor()
  for (const chapter of chaptersIn(tree.chapterTree)) {
    if (!chapter.place) continue
    const sheet = Math.floor(chapter.place / row) * was
    chapter.place = Math.round(Math.floor(sheet / wishedColumns()) * row + chapter.place % row)
  }
  void run('Writing the places', rooms.tree.queueOrder())
}

/** Where a chapter begins on its paper, in pixels of the desk. */
export const topOf = (view: View): number => tops.get(view.stack) ?? 0

/** Changes what stands on the paper, fits it, and rolls the desk along so that a chapter stays where it was on the screen. */
export function fitAround(view: View | null, change?: () => void): void {
  const surface = desk.half.desk
  const away = view ? surface.scrollTop - topOf(view) : 0
  change?.()
  fitPaper()
  if (view) surface.scrollTop = topOf(view) + away
}

/** The chapter at the middle of the desk of the half in force, or the nearest one. */
export function viewAtDeskMiddle(): View | null {
  const box = desk.half.desk.getBoundingClientRect()
  const middle = box.top + box.height / 2
  const away = ({ stack }: View) => {
    const { top, bottom } = stack.getBoundingClientRect()
    return top > middle ? top - middle : bottom < middle ? middle - bottom : 0
  }
  return desk.half.paperViews.reduce<View | null>((nearest, view) => nearest && away(nearest) <= away(view) ? nearest : view, null)
}

/**
 * Which of several chapters on one paper is to stay where it is on the screen while others grow: the one whose caret the author
 * sees, else the one at the middle. To be asked before they do, since new sheets lie over the chapters below until the paper is
 * fitted.
 */
export function viewRead(): View | null {
  const { paperViews } = desk.half
  if (paperViews.length < 2) return null
  return caretSeen() && paperViews.find(({ stack }) => stack.contains(getSelection()!.anchorNode)) || viewAtDeskMiddle()
}
