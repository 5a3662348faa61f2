import { isChapter, isSection } from '../../../common/tree'
import { el, onKey, run } from '../../page'
import { openHalf, type Side } from '../halves'
import { deskcol } from '../frame'
import { chosenNodes, mayEnter, tree, treeLocate, treeNode, withInner } from '../order'
import { dragCursor } from '../sheets'
import { desk } from '../state'
import { viewAnywhere } from '../views'
import { dropLine, hand, side } from './column'
import { treeMove, type TreePlace } from './moving'
import { drawnRows, groupOf, markChosen, rowOf } from './rows'

// Entries carried with the pointer, to another place in the tree or onto one side of the desk. Pointer events and no drag
// of the browser's own, so that one pointer shows throughout.

/** So far a press travels before it carries, and so near to the column's edge the rows begin to roll, in pixels. */
const DRAG_START = 4
const SCROLL_EDGE = 24
/** How far they roll at each look, and how often a resting hand is looked at, in milliseconds. */
const SCROLL_STEP = 12
const LOOK = 16

export interface DropTarget extends TreePlace {
  /** What the line is drawn against, and on which edge; null for the end of the tree. */
  mark: HTMLElement | null
  edge: 'top' | 'bottom'
  level: number
}

let treePress: { id: string; x: number; y: number; pointerId: number } | null = null
let dragging: { ids: string[]; target: DropTarget | null; side: Side | null; at: { x: number; y: number }; roll: ReturnType<typeof setInterval> } | null = null

/** The press under way has carried entries; the click that the browser may make of it means nothing. */
export let treeDragged = false

/** The row at a height of the window: the one hit, or where the pointer is beside or between rows the next one down. */
export function rowUnder(y: number, hit: EventTarget | null): HTMLElement | null {
  const row = hit instanceof Element ? hit.closest<HTMLElement>('.tnode') : null
  return row ?? drawnRows().find(one => one.getBoundingClientRect().bottom >= y) ?? null
}

/** Where something dropped at that height would land. It depends on the pointer alone, never on what is carried. */
export function dropTarget(y: number, hit: EventTarget | null): DropTarget {
  const row = rowUnder(y, hit)
  const id = row?.dataset.id
  const at = id ? treeLocate(id) : null
  if (!row || !id || !at) return { parent: null, index: tree.chapterTree.length, mark: null, edge: 'bottom', level: 0 }
  const { top, height } = row.getBoundingClientRect()
  const upper = y < top + height / 2
  const level = Number(row.dataset.level)
  const node = at.list[at.index]
  if (!isSection(node)) return { parent: at.parent, index: at.index + Number(!upper), mark: row, edge: upper ? 'top' : 'bottom', level }
  return upper
    ? { parent: at.parent, index: at.index, mark: groupOf(id), edge: 'top', level }
    : { parent: node, index: 0, mark: row, edge: 'bottom', level: level + 1 }
}

side.addEventListener('pointerdown', event => {
  treeDragged = false
  const id = (event.target as Element).closest<HTMLElement>('.tnode')?.dataset.id
  if (event.button !== 0 || hand.naming || !id) return
  treePress = { id, x: event.clientX, y: event.clientY, pointerId: event.pointerId }
})

// A quick hand is out of the column before the first move is told.
window.addEventListener('pointermove', event => {
  const at = { x: event.clientX, y: event.clientY }
  if (dragging) {
    dragging.at = at
    return look()
  }
  if (!treePress || (Math.abs(at.x - treePress.x) < DRAG_START && Math.abs(at.y - treePress.y) < DRAG_START)) return
  const { pointerId } = treePress
  lift(treePress.id, at)
  look()
  // Last, so that the entries are carried also where the pointer cannot be held.
  side.setPointerCapture(pointerId)
})

function lift(id: string, at: { x: number; y: number }): void {
  treePress = null
  if (!tree.chosen.has(id)) {
    tree.chosen.clear()
    for (const inner of withInner([id])) tree.chosen.add(inner)
    tree.anchorId = tree.focusId = id
    markChosen()
  }
  const ids = chosenNodes().map(node => node.id)
  hand.carried = new Set(ids)
  side.classList.add('dragging')
  for (const one of ids) rowOf(one)?.classList.add('lifted')
  dragCursor('move')
  treeDragged = true
  dragging = { ids, target: null, side: null, at, roll: setInterval(look, LOOK) }
}

/** Looks where the hand is. A resting one is looked at too, since the rows roll under it. */
function look(): void {
  if (!dragging || overDesk()) return
  const { ids, at: { x, y } } = dragging
  const column = side.getBoundingClientRect()
  if (x < column.left || x > column.right || y < column.top || y > column.bottom) return showTarget(null)
  if (y - column.top < SCROLL_EDGE) side.scrollTop -= SCROLL_STEP
  else if (column.bottom - y < SCROLL_EDGE) side.scrollTop += SCROLL_STEP
  const target = dropTarget(y, document.elementFromPoint(x, y))
  showTarget(mayEnter(ids, target.parent) ? target : null)
}

/** Draws the line where the entries would land, and lights the section that would take them. */
function showTarget(target: DropTarget | null): void {
  if (dragging) dragging.target = target
  side.querySelector('.tgroup.into')?.classList.remove('into')
  const last = tree.chapterTree.at(-1)
  const mark = target && (target.mark ?? groupOf(last?.id) ?? rowOf(last?.id))
  dropLine.hidden = !mark
  if (!target || !mark) return
  groupOf(target.parent?.id)?.classList.add('into')
  const edge = mark.getBoundingClientRect()[target.edge]
  dropLine.style.top = `${Math.round(edge - side.getBoundingClientRect().top + side.scrollTop - 1)}px`
  dropLine.style.setProperty('--level', String(target.level))
}

// ---- Over the desk ----

const zones = { left: el('div', 'dropzone'), right: el('div', 'dropzone') }
const deskZones = el('div', 'dropzones')
deskZones.hidden = true
deskZones.append(zones.left, zones.right)
deskcol.append(deskZones)

/** Whether the hand is over the desk. One chapter that stands on no paper can be opened there, on the side it is held over. */
function overDesk(): boolean {
  const { ids, at: { x, y } } = dragging!
  const boxes = desk.halves.map(half => half.desk.getBoundingClientRect())
  const [first, last] = [boxes[0], boxes.at(-1)!]
  const over = x >= first.left && x <= last.right && y >= first.top && y <= first.bottom
  const node = treeNode(ids[0])
  const opens = over && ids.length === 1 && isChapter(node) && !viewAnywhere(node.id)
  // Where the halves meet, or the middle of a single desk.
  const middle = boxes.length > 1 ? (first.right + last.left) / 2 : (first.left + first.right) / 2
  dragging!.side = opens ? (x < middle ? 'left' : 'right') : null
  dragCursor(over && !opens ? 'none' : 'move')
  deskZones.hidden = !opens
  if (opens) {
    const column = deskcol.getBoundingClientRect()
    Object.assign(deskZones.style, { left: `${first.left - column.left}px`, top: `${first.top - column.top}px`, width: `${last.right - first.left}px`, height: `${first.height}px` })
    zones.left.style.width = `${middle - first.left}px`
    for (const name of ['left', 'right'] as const) zones[name].classList.toggle('lit', name === dragging!.side)
  }
  if (over) showTarget(null)
  return over
}

// ---- The end ----

function letGo(event: PointerEvent): void {
  if (side.hasPointerCapture(event.pointerId)) side.releasePointerCapture(event.pointerId)
  treePress = null
  drop(event.type === 'pointerup')
}
window.addEventListener('pointerup', letGo)
window.addEventListener('pointercancel', letGo)

function drop(moved: boolean): void {
  if (!dragging) return
  const { ids, target, side: half, roll } = dragging
  clearInterval(roll)
  showTarget(null)
  dragging = null
  hand.carried = new Set()
  side.classList.remove('dragging')
  for (const row of side.querySelectorAll('.lifted')) row.classList.remove('lifted')
  deskZones.hidden = true
  dragCursor(null)
  if (!moved) return
  if (half) openHalf(ids[0], half)
  else if (target) void run('Moving', treeMove(ids, target, 'tree.move.drag'))
}

onKey(event => {
  if (!dragging || event.key !== 'Escape') return
  event.preventDefault()
  event.stopImmediatePropagation()
  drop(false)
}, true)
