import { isChapter } from '../../../common/tree'
import { el, iconSpan, t } from '../../page'
import { state } from '../../working'
import { caretBack, chooseOnly, dropView, enterView, followOpen, markPlace, oweCaret, saveTyped, showing, takeHalvesAsked, writeOrder } from '../chapters'
import { leaveRoom } from '../column'
import { deskcol, deskrow, firstBox, firstDesk, halfBox, newHalf } from '../frame'
import { treeNode } from '../order'
import { rooms } from '../rooms'
import { paintShift, watchSheets } from '../sheets'
import { desk, type Half } from '../state'
import { allStacks, eachPane, everyView, inPane, layDeskHandlers, layStackHandlers, viewAnywhere } from '../views'
import './halves.css'

// Two chapters side by side, each on a desk of its own. The first desk stays in the window for good; the second half is a
// box to its left or right, which goes with the half.

export type Side = 'left' | 'right'

/** What stands in the window only while there are two halves. */
interface Beside {
  half: Half
  box: HTMLElement
  gap: HTMLElement
  firstClose: HTMLElement
  watch: ResizeObserver
}
let beside: Beside | null = null

/** A button that never takes the focus: the caret stays in the text. */
export function quietButton(className: string, icon: string, label: string, act: () => unknown): HTMLButtonElement {
  const button = el('button', className)
  button.type = 'button'
  button.dataset.tLabel = button.dataset.tTitle = label
  button.setAttribute('aria-label', t(label))
  button.dataset.tip = t(label)
  button.append(iconSpan(icon))
  button.addEventListener('mousedown', event => event.preventDefault())
  button.addEventListener('click', act)
  return button
}

/** The button at a half's upper corner. */
export const closeButton = (close: () => unknown): HTMLButtonElement => quietButton('halfclose', 'close', 'half.close', close)

/** Lays the desk row out for one desk or for two, by plain classes: a style derived from what stands there would be worked out anew at every measurement of a pour. */
export function layHalved(on: boolean): void {
  for (const element of [deskrow, deskcol]) element.classList.toggle('halved', on)
  const left = desk.halves[0].desk
  for (const surface of new Set([firstDesk, ...desk.halves.map(half => half.desk)])) surface.classList.toggle('mirrored', on && surface === left)
  leaveRoom(on ? 2 : 1)
}

/** Makes the second half, empty and not in force. */
function addHalf(side: Side): Half {
  rooms.halves.closeSecond()
  const half = newHalf()
  const [view] = half.paperViews
  view.stack.setAttribute('aria-label', t('desk.text'))
  layStackHandlers(view.stack)
  layDeskHandlers(half)
  const box = halfBox(half.desk)
  box.append(closeButton(() => closeHalf(half)))
  const gap = el('div', 'halfgap')
  gap.append(quietButton('halfswap', 'swap_horiz', 'half.swap', swapHalves))
  const firstClose = closeButton(() => closeHalf(desk.halves.find(one => one !== half)!))
  firstBox.append(firstClose)
  const watch = new ResizeObserver(() => inPane(half, paintShift))
  watch.observe(half.desk)
  beside = { half, box, gap, firstClose, watch }
  placeBox(side)
  desk.halves = side === 'left' ? [half, ...desk.halves] : [...desk.halves, half]
  layHalved(true)
  return half
}

function placeBox(side: Side): void {
  const { box, gap } = beside!
  if (side === 'left') firstBox.before(box, gap)
  else firstBox.after(gap, box)
}

/** Opens a chapter on one side. Answers false, and changes nothing, where it is none or stands on a paper already. */
export function openHalf(chapter: string, side: Side): boolean {
  if (!state.book || !isChapter(treeNode(chapter)) || viewAnywhere(chapter)) return false
  const half = desk.halves.length < 2 ? addHalf(side) : desk.halves[side === 'left' ? 0 : 1]
  const held = document.activeElement as HTMLElement | null
  if (desk.view.stack.contains(held)) {
    // Whoever was writing goes on in the chapter that opens.
    held!.blur()
    oweCaret()
  }
  enterView(half.viewNow)
  chooseOnly(chapter)
  rooms.tree.markChosen()
  void followOpen()
  return true
}

/** Closes one of two halves; what was typed in it is written first. */
export function closeHalf(half: Half): void {
  const stays = desk.halves.find(one => one !== half)
  if (!beside || !stays || !desk.halves.includes(half)) return
  // Whoever was writing there goes on in the half that stays.
  const writing = half.desk.contains(document.activeElement)
  if (half === desk.half) enterView(stays.viewNow)
  else void saveTyped()
  inPane(half, markPlace)
  markPlace()
  const { scrollTop } = stays.desk
  const moves = half.desk === firstDesk
  leave(half)
  if (moves) {
    firstDesk.replaceChildren(stays.paper, stays.noteLayer)
    stays.desk = firstDesk
  }
  takeApart()
  // Only now, with one half left, so that the file names no pair.
  void writeOrder()
  if (moves) {
    firstDesk.scrollTop = scrollTop
    allStacks(watchSheets)
  }
  if (moves || writing) caretBack()
  paintShift()
  rooms.tree.markChosen()
}

function leave(half: Half): void {
  half.paperViews.forEach(dropView)
  desk.halves = desk.halves.filter(one => one !== half)
}

function takeApart(): void {
  beside!.watch.disconnect()
  for (const part of [beside!.box, beside!.gap, beside!.firstClose]) part.remove()
  beside = null
  layHalved(false)
}

/** The second half goes, since another volume is being opened. What was typed in it goes to its own files. */
export function forgetHalves(): void {
  rooms.halves.closeSecond()
  if (!beside) return
  const { half } = beside
  desk.half = desk.halves.find(one => one !== half)!
  leave(half)
  takeApart()
}

/** The caret goes into the other half, to where it stood there. */
export function switchHalf(): void {
  const other = desk.halves.find(half => half !== desk.half)
  if (!other) return
  enterView(other.viewNow)
  rooms.tree.markChosen()
  caretBack()
}

/** The halves change sides. Nothing is poured, and every desk stays rolled as it was. */
export function swapHalves(): void {
  if (!beside) return
  // A moved element loses its place and the focus within it.
  const rolled = desk.halves.map(({ desk: surface }) => {
    const { scrollTop: top, scrollLeft: left, scrollWidth, clientWidth } = surface
    return { surface, top, left, over: scrollWidth - clientWidth }
  })
  const writing = desk.view.stack.contains(document.activeElement)
  markPlace()
  placeBox(desk.halves[0] === beside.half ? 'right' : 'left')
  desk.halves = desk.halves.toReversed()
  layHalved(true)
  // The left desk counts its way sideways from its right end, in negative numbers. The same part of each sheet stays in view.
  for (const { surface, top, left, over } of rolled) surface.scrollTo(surface.matches('.mirrored') ? left - over : left + over, top)
  eachPane(paintShift)
  if (writing) caretBack()
  void writeOrder()
}

/** The chapters of the two halves, left and right, as the volume's file names them; none where there is one half. */
export const halvesNow = (): string[] => desk.halves.length < 2 ? [] : desk.halves.flatMap(half => half.viewNow.shownId ?? [])

/** Opens the second half again that the volume was left with. Where anything has changed since, the desk stays as it is. */
export async function restoreHalves(): Promise<void> {
  const asked = takeHalvesAsked()
  if (!asked) return
  await showing
  const { dir, open, halves: [left, right] } = asked
  if (state.book?.dir !== dir || desk.halves.length > 1 || !open || desk.view.shownId !== open) return
  const other = open === left ? right : left
  if (!openHalf(other, open === left ? 'right' : 'left')) return
  await showing
  const view = viewAnywhere(open)
  if (!view || state.book?.dir !== dir) return
  enterView(view)
  rooms.tree.markChosen()
  // The caret went along into the chapter opened last; the author goes on where they stopped.
  if (everyView().some(({ stack }) => stack.contains(document.activeElement))) caretBack()
}

/** Closes the half in which the author does not write. */
export function closeOther(): void {
  const other = desk.halves.find(half => half !== desk.half)
  if (other) closeHalf(other)
}
