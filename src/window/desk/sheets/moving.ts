import { clamp } from '../../../common/number'
import { kindOf } from '../../../common/volume'
import { el } from '../../page'
import { change, settings, state } from '../../working'
import { deskcol, firstDesk } from '../frame'
import { rooms } from '../rooms'
import { desk } from '../state'
import { inPane } from '../views'
import './moving.css'

// Where the paper lies across the desk: a share of the free room, from -1 at the left to 1 at the right, kept for books
// and for binders. The author lays it by moving the pointer; no button is held, and the next press sets it down.

/** So near to the middle the paper snaps to it, in pixels of the desk. */
const SHEET_SNAP = 20

/** While the paper is being moved: the share it had, the one asked for, and the one shown, which the snap may hold back. */
let mover: { was: number; want: number; shift: number } | null = null

deskcol.append(el('div', 'middleline'))

type Layout = typeof settings.layout
const levelOf = (layout: Layout | undefined) => layout?.manuscript?.[kindOf(state.book)]

export const sheetShift = (): number => levelOf(settings.layout)?.sheetShift ?? 0

const paddings = (surface: HTMLElement): [left: number, right: number] => {
  const { paddingLeft, paddingRight } = getComputedStyle(surface)
  return [parseFloat(paddingLeft) || 0, parseFloat(paddingRight) || 0]
}

/** What the paper leaves free of the desk's width. */
function freeRoom(): number {
  const { desk: surface, paper } = desk.half
  const [left, right] = paddings(surface)
  return Math.max(0, surface.clientWidth - left - right - paper.offsetWidth)
}

/** Whether there is a paper to move: two halves lie against the line between them. */
export const movable = (): boolean => desk.halves.length < 2 && freeRoom() >= 1

const show = (shift: number) => {
  const { style } = desk.half.desk
  // Every write lays the desk out anew.
  if (style.getPropertyValue('--shift') !== String(shift)) style.setProperty('--shift', String(shift))
  rooms.cards.layNotes()
}

/** Puts the share in force, and lays the notes, which move with the sheets. */
export function paintShift(): void {
  if (!mover) show(movable() ? sheetShift() : 0)
  const { desk: surface, paper } = desk.half
  const widths = `${surface.clientWidth} ${paper.offsetWidth}`
  if (widths === rolledFor.get(surface)) return
  rolledFor.set(surface, widths)
  rollToLines(surface, desk.view.stack)
}

/** The widths of each desk and its paper when it was last rolled to the lines. An author who rolls it further is left alone. */
const rolledFor = new WeakMap<HTMLElement, string>()
/** Between the beginning of a line and the desk's edge, where no more of the line has room. */
export const LINE_EDGE = 16

/** Rolls a desk sideways whose sheets are too wide for it: the lines lie in the middle, or at least begin in view. */
export function rollToLines(surface: HTMLElement, stack: HTMLElement): void {
  const body = stack.querySelector('.sheet-body')
  if (!body || surface.scrollWidth <= surface.clientWidth) return
  const sheets = stack.getBoundingClientRect()
  const margin = body.getBoundingClientRect().left - sheets.left
  const free = surface.clientWidth - (sheets.width - 2 * margin)
  const from = surface.getBoundingClientRect().left + surface.clientLeft
  surface.scrollLeft += sheets.left + margin - from - Math.max(free / 2, LINE_EDGE)
}

/** The share at which the paper's middle stands under a place of the window. */
function shiftFor(x: number): number {
  const room = freeRoom()
  if (room <= 0) return 0
  const surface = desk.half.desk
  const [left, right] = paddings(surface)
  const middle = surface.getBoundingClientRect().left + surface.clientLeft + left + (surface.clientWidth - left - right) / 2
  return clamp((x - middle) / (room / 2), -1, 1)
}

/** Lets the paper follow the pointer, beginning under `fromX`. */
export function startMove(fromX?: number): void {
  if (mover || !movable()) return
  const was = sheetShift()
  mover = { was, want: was, shift: was }
  for (const element of [desk.half.desk, deskcol]) element.classList.add('moving')
  dragCursor('move')
  if (Number.isFinite(fromX)) layShift(shiftFor(fromX!))
  document.addEventListener('pointermove', onMove)
  document.addEventListener('pointerdown', swallow, true)
  document.addEventListener('mousedown', landMove, true)
  document.addEventListener('keydown', moveKey, true)
}

function layShift(next: number): void {
  if (!mover) return
  const snapped = Math.abs(next * freeRoom() / 2) < SHEET_SNAP
  // The wish is kept apart from what is shown, so that single steps add up to a way out of the snap.
  mover.want = next
  mover.shift = snapped ? 0 : next
  deskcol.classList.toggle('snapped', snapped)
  show(mover.shift)
}

const onMove = (event: PointerEvent) => layShift(shiftFor(event.clientX))

function moveKey(event: KeyboardEvent): void {
  if (!mover) return
  const step = (event.shiftKey ? 10 : 1) * 2 / (freeRoom() || 1)
  const { want } = mover
  const act = {
    ArrowLeft: () => layShift(Math.max(-1, want - step)),
    ArrowRight: () => layShift(Math.min(1, want + step)),
    Home: () => layShift(0),
    Enter: () => landMove(),
    Escape: cancelMove,
  }[event.key]
  if (!act) return
  swallow(event)
  act()
}

function swallow(event: Event): void {
  // A cancelled pointer press would keep the mouse's own from coming, and the caret would go all the same.
  if (event.type !== 'pointerdown') event.preventDefault()
  event.stopImmediatePropagation()
}

/** Sets the paper down. The press that does it does nothing else. */
function landMove(event?: Event): void {
  if (!mover) return
  if (event) {
    swallow(event)
    // What the browser makes of the same press comes later.
    const rest = ['click', 'auxclick', 'contextmenu']
    for (const type of rest) document.addEventListener(type, swallow, true)
    document.addEventListener('pointerup', () => setTimeout(() => {
      for (const type of rest) document.removeEventListener(type, swallow, true)
    }), { capture: true, once: true })
  }
  const laid = mover.shift
  stopMove()
  void layTo('sheetShift', laid, laid === 0)
}

function cancelMove(): void {
  if (!mover) return
  const { was } = mover
  stopMove()
  show(was)
}

function stopMove(): void {
  mover = null
  for (const element of [desk.half.desk, deskcol]) element.classList.remove('moving', 'snapped')
  dragCursor(null)
  document.removeEventListener('pointermove', onMove)
  document.removeEventListener('pointerdown', swallow, true)
  document.removeEventListener('mousedown', landMove, true)
  document.removeEventListener('keydown', moveKey, true)
}

/** Writes one value of how the author lays out the desk for this kind of volume, or takes it away. What is default is not written. */
export function layTo(key: 'sheetShift', value: number | null, drop = false): Promise<void> {
  const kind = kindOf(state.book)
  const { [key]: _, ...level } = levelOf(settings.layout) ?? {}
  const { [kind]: __, ...kinds } = settings.layout?.manuscript ?? {}
  const laid = drop ? level : { ...level, [key]: value! }
  const manuscript = Object.keys(laid).length ? { ...kinds, [kind]: laid } : kinds
  return change('layout', Object.keys(manuscript).length ? { manuscript } : {})
}

const CURSORS = { move: 'grabbing', wide: 'ew-resize', split: 'col-resize', none: 'not-allowed' }

/** One pointer over the whole window for as long as a gesture lasts. */
export function dragCursor(kind: keyof typeof CURSORS | null): void {
  const root = document.documentElement
  if (!kind) {
    delete root.dataset.drag
    root.style.removeProperty('--drag')
    return
  }
  root.dataset.drag = kind
  root.style.setProperty('--drag', CURSORS[kind])
}

// The first desk may be home to either half.
new ResizeObserver(() => {
  const half = desk.halves.find(one => one.desk === firstDesk)
  if (half) inPane(half, paintShift)
}).observe(firstDesk)
