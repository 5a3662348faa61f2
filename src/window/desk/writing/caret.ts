import type { Place } from '../../../common/editor'
import { clockOf, onKey, onSelection } from '../../page'
import { rooms } from '../rooms'
import { LINE_EDGE, rangeNear, topOf } from '../sheets'
import { desk, type Half } from '../state'
import { onDesk, onStack } from '../views'
import { elementOf, footLineOf, inText, lineOf, PIECE, placeDom } from './places'
import { caretSpot, layerScale, rectsOf } from './spot'
import './caret.css'

// The caret and the selection as the author sees them. The browser keeps its own for moving and composing; its caret is
// see-through, and a bar is laid over the sheets in its place.

/** The bar is this much taller than the line's own caret, where the leading has room for it. */
const CARET_GROW = 1.25
/** So long after the last input the bar blinks again, in milliseconds. */
const CARET_STEADY = 500
/** A selected line end has no width; its strip is this share of the line's height wide. */
const EMPTY_SEL = 0.3
/** A caret that moves by key keeps so much of the desk below it in view, for the lines to come. */
const ROOM_BELOW = 0.25
/** The most frames that a hold on the desk waits for the selection to change. */
const STILL_MOST = 60

/** Draws the caret and what belongs to it. Every road that redraws or moves text ends here. */
export function layCaret(): void {
  edited = null
  rooms.checks.spellSoon()
  const scale = layerScale()
  layEmptySel(scale)
  layHold(scale)
  const { caret, caretPin, desk: surface } = desk.half
  const spot = caretSpot(scale)
  inSight = false
  caret.hidden = !spot
  if (!spot) return
  // Whole device pixels, or the bar would lose its colour to the columns beside it.
  const dots = devicePixelRatio || 1
  const snap = (length: number) => Math.round(length * dots) / dots
  const whole = (length: number) => Math.max(1, Math.round(length * dots)) / dots
  const height = whole(tallIn(roomHere() * scale, spot.line))
  const pin = caretPin.getBoundingClientRect()
  const [left, top] = [snap(spot.left), snap(spot.middle - height / 2)]
  const { clientWidth, clientHeight } = surface
  const seen = surface.getBoundingClientRect()
  const edge = seen.left + (seen.width - clientWidth) / 2
  inSight = surface.scrollWidth <= clientWidth && left >= edge && left + 1 < edge + clientWidth && top >= seen.top && top + height + ROOM_BELOW * clientHeight <= seen.top + clientHeight
  caret.style.transform = `translate(${left - pin.left}px, ${top - pin.top}px)`
  const size = [`${whole(1)}px`, `${height}px`]
  if (caret.style.width !== size[0] || caret.style.height !== size[1]) [caret.style.width, caret.style.height] = size
  beat()
}

/** Whether the caret was laid where the desk need not roll to show it and the lines to come. */
let inSight = false

/** How tall the bar stands in a line with so much room; never shorter than the line's own caret, however tight the leading. */
const tallIn = (room: number, line: number) => room ? Math.min(line * CARET_GROW, Math.max(line, room)) : line * CARET_GROW

const leadOf = (element: Element) => parseFloat(getComputedStyle(element).lineHeight) || 0

function roomHere(): number {
  const node = getSelection()!.anchorNode
  return leadOf(lineOf(node) ?? footLineOf(node) ?? desk.view.stack)
}

/** Half a blink, in milliseconds, and how many of them follow on the last move. Then the bar stands, and the window rests. */
const BLINK = 530
const BLINKS = 20
const motionless = matchMedia('(prefers-reduced-motion: reduce)')
let blinksLeft = 0
const blinking = clockOf(blink)

/**
 * The blink begins anew: whoever has moved the caret sees it at once. While one types there is none. It is kept by a timer:
 * an animation without end has the window draw every frame of the screen, all evening long.
 */
function beat(): void {
  const { caret } = desk.half
  if (caret.classList.contains('out')) caret.classList.remove('out')
  blinksLeft = BLINKS
  blinking.set(BLINK + Math.max(0, struck + CARET_STEADY - performance.now()))
}

function blink(): void {
  const { caret } = desk.half
  // The next time it is laid it begins anew.
  if (!blinksLeft || caret.hidden || motionless.matches) return
  caret.classList.toggle('out')
  blinksLeft--
  blinking.set(BLINK)
}

/** So soon after a keystroke the next one is likely, in milliseconds. */
const TYPING_PAUSE = 300
let struck = -Infinity
/** Whether the author struck a key a moment ago. */
export const typing = (): boolean => performance.now() - struck < TYPING_PAUSE

onStack('beforeinput', () => {
  struck = performance.now()
  beat()
})

interface Box { left: number; top: number; width: number; height: number }

/** Lays strips over the text, given in pixels of the window. */
function layStrips(layer: HTMLElement, scale: number, boxes: readonly Box[]): void {
  if (!boxes.length) {
    if (layer.firstChild) layer.replaceChildren()
    return
  }
  const origin = desk.half.caretLayer.getBoundingClientRect()
  layer.replaceChildren(...boxes.map(({ left, top, width, height }) => {
    const strip = document.createElement('div')
    Object.assign(strip.style, {
      left: `${(left - origin.left) / scale}px`, top: `${(top - origin.top) / scale}px`, width: `${width / scale}px`, height: `${height / scale}px`,
    })
    return strip
  }))
}

/** The selected ends of empty lines, under which the browser paints next to nothing. */
function layEmptySel(scale: number): void {
  const selection = getSelection()
  const range = selection?.rangeCount && !selection.isCollapsed ? selection.getRangeAt(0) : null
  const { stack } = desk.view
  // A scene rule taken alone shows it by its hair.
  const ours = range && stack.contains(range.startContainer) && !footLineOf(range.startContainer) && !elementOf(range.commonAncestorContainer)?.closest('.rule')
    ? rangeNear(range) : null
  // An empty paragraph answers with its whole box, so it is asked for its line.
  const empty = ours ? [...stack.querySelectorAll(`${PIECE} > br:last-child`)].filter(end => ours.intersectsNode(end)) : []
  const boxes = ours ? [...ours.getClientRects()] : []
  // Where the selection begins behind a word or ends before one, that has no width either, but lies against what is selected.
  const isEdge = ({ left, top, height }: DOMRect) => boxes.some(box =>
    box.width && box.height < 2 * height && box.left <= left + 1 && box.right >= left - 1 && box.top < top + height / 2 && box.bottom > top + height / 2)
  const ends = [...boxes.filter(box => !box.width && !isEdge(box)), ...empty.flatMap(end => [...rectsOf(end.parentElement!)].slice(-1))]
    .filter(({ width, height }) => height && !width)
  layStrips(desk.half.emptySel, scale, ends.map(({ left, top, height }) => ({ left, top, height, width: EMPTY_SEL * height })))
}

/** A passage that stays marked while a field of the toolbar has the focus, and with it the browser's selection. */
let holdAt: readonly [Place, Place] | null = null

export function holdPassage(range: readonly [Place, Place]): void {
  holdAt = range
  layHold(layerScale())
}
export function dropHold(): void {
  holdAt = null
  layHold(layerScale())
}

export const inSizeField = (): boolean => document.activeElement?.classList.contains('sizeinput') === true

function layHold(scale: number): void {
  const anchor = getSelection()?.anchorNode ?? null
  if (holdAt && !inSizeField() && anchor && desk.view.stack.contains(anchor)) holdAt = null
  const range = holdAt && heldRange(...holdAt)
  if (!range || range.collapsed) {
    CSS.highlights.delete('hold')
    return layStrips(desk.half.holdSel, scale, [])
  }
  const parts = inText(range)
  CSS.highlights.set('hold', new Highlight(...parts))
  layStrips(desk.half.holdSel, scale, parts.flatMap(part => leadingOf(part, scale)))
}

function heldRange(from: Place, to: Place): Range | null {
  const start = placeDom(from)
  const end = placeDom(to)
  if (!start || !end) return null
  const range = document.createRange()
  range.setStart(...start)
  range.setEnd(...end)
  return range
}

/** What lies above and below the letters of each line. A highlight leaves it bare, a selection does not. */
function leadingOf(range: Range, scale: number): Box[] {
  const lines: { left: number; right: number; top: number; bottom: number }[] = []
  const boxes = [...range.getClientRects()].filter(({ width, height }) => width && height).sort((one, other) => one.top - other.top)
  for (const { left, right, top, bottom } of boxes) {
    const last = lines.at(-1)
    if (!last || (top + bottom) / 2 >= last.bottom) lines.push({ left, right, top, bottom })
    else Object.assign(last, { left: Math.min(last.left, left), right: Math.max(last.right, right), top: Math.min(last.top, top), bottom: Math.max(last.bottom, bottom) })
  }
  const lead = leadOf(elementOf(range.startContainer)!) * scale
  return lines.flatMap(({ left, right, top, bottom }) => {
    const height = Math.max(0, (lead - (bottom - top)) / 2)
    return height ? [top - height, bottom].map(edge => ({ left, top: edge, width: right - left, height })) : []
  })
}

/** Where a list or field at the writing place opens: under the line, or above it at the window's foot. */
export function byCaret(): { x: number; y: number; over: number } {
  const { left, top, bottom } = caretBox()
  return { x: Math.round(left), y: Math.round(bottom) + 4, over: Math.round(top) - 4 }
}

function caretBox(): DOMRect {
  const bar = desk.half.caret.getBoundingClientRect()
  if (bar.width) return bar
  const selection = getSelection()
  const marked = selection?.rangeCount ? selection.getRangeAt(0).getBoundingClientRect() : null
  return marked && (marked.width || marked.height) ? marked : desk.half.caretLayer.getBoundingClientRect()
}

/** Whether the last thing that could move the caret was a key. A caret put by a click is where the author looks already. */
let caretByKey = false
// Before the change of the selection that they explain. One that asks for a menu moves no caret, and the browser may only then
// tell of the press that put it where it is.
onKey(({ key, shiftKey }) => {
  if (key === 'ContextMenu' || (key === 'F10' && shiftKey)) return
  caretByKey = true
  // Where a key leads the desk follows, though the program put the caret somewhere a moment ago.
  caretStill = null
}, true)
addEventListener('pointerdown', () => { caretByKey = false }, true)
export const byKey = (): boolean => caretByKey
/** The caret goes where the author writes on, whatever brought it there. */
export const caretKeyed = (): void => { caretByKey = true }

/** While set, the desk does not roll to the caret. `told` once a change of the selection has come since. */
let caretStill: { from: readonly unknown[]; told: boolean } | null = null

/** Rolls the desk until the caret is in view, unless it is held still. */
export function followCaret(): void {
  const { desk: surface, caret } = desk.half
  if (caret.hidden) return
  // On the bar and not on the desk, whose every sheet would be styled anew.
  caret.style.scrollMarginBottom = caretByKey ? `${surface.clientHeight * ROOM_BELOW}px` : ''
  caret.style.scrollMarginLeft = caretByKey ? `${wayToHead()}px` : ''
  if (caretStill) return
  caret.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' })
  if (caretByKey && !typing()) showHead()
}

/** The selection as an edit left it, its caret laid. The browser tells of it a task later. */
let edited: readonly unknown[] | null = null
// A key or a press may send the caret to the other side of a line break, which is the same position.
onKey(() => { edited = null }, true)
addEventListener('pointerdown', () => { edited = null }, true)

/** The same after an edit, whose caret was laid just now. It is not laid again when the browser tells of it. */
export function followEdit(): void {
  if (!inSight) followCaret()
  edited = desk.half.caret.hidden ? null : selectionNow()
}

/** From the caret to the head of its line, where a desk too narrow for the sheet has room for both: a line is read from there. */
function wayToHead(): number {
  const { desk: surface, caret } = desk.half
  const line = surface.scrollWidth > surface.clientWidth ? lineOf(getSelection()!.focusNode) : null
  const way = line ? caret.getBoundingClientRect().left - line.getBoundingClientRect().left + LINE_EDGE : 0
  return way + LINE_EDGE < surface.clientWidth ? way : 0
}

/** Above a chapter's first line nothing can be stepped into; a caret that comes there brings the chapter's head into view. */
function showHead(): void {
  const { desk: surface, caret } = desk.half
  const top = topOf(desk.view)
  if (surface.scrollTop <= top) return
  const first = desk.view.stack.querySelector(`.sheet.opens ${PIECE}`)
  const bar = caret.getBoundingClientRect()
  if (!first || bar.top > first.getBoundingClientRect().top + bar.height / 2) return
  const room = surface.getBoundingClientRect().bottom - bar.bottom
  surface.scrollTop = Math.max(top, surface.scrollTop - room + bar.height)
}

const selectionNow = (): readonly unknown[] => {
  const selection = getSelection()
  return [selection?.anchorNode, selection?.anchorOffset, selection?.focusNode, selection?.focusOffset]
}
const isSelected = (selection: readonly unknown[]): boolean => selectionNow().every((value, at) => value === selection[at])

/**
 * The program is about to put the caret somewhere: the desk does not roll after it. The browser tells of the change a frame
 * or more later, so a place restored afterwards would be lost again. What is answered ends this hold, and no later one.
 */
export function holdCaretStill(): () => void {
  const hold = { from: selectionNow(), told: false }
  caretStill = hold
  let frames = 0
  const look = () => requestAnimationFrame(() => requestAnimationFrame(() => {
    if (caretStill !== hold) return
    frames += 2
    const unmoved = isSelected(hold.from)
    if (hold.told || unmoved || frames >= STILL_MOST) caretStill = null
    else look()
  }))
  look()
  return () => { if (caretStill === hold) caretStill = null }
}

/** Whether a press leaves the caret where it stands: on the bare desk beside the paper. */
export function keepsCaret({ target }: Event): boolean {
  const { desk: surface, paper }: Half = desk.half
  if (!(target instanceof Node) || !surface.contains(target) || paper.contains(target) || elementOf(target)?.closest('.note')) return false
  const selection = getSelection()
  return document.activeElement === desk.view.stack && Boolean(selection?.rangeCount) && selection!.isCollapsed
}
// The focus goes with what the browser makes of the press, which cancelling the pointer's own does not prevent.
onDesk('mousedown', event => { if (event.button === 0 && keepsCaret(event)) event.preventDefault() })
// A press between the controls around the desk means nothing, and leaves the author to write on.
addEventListener('mousedown', event => {
  const target = event.target instanceof Element ? event.target : null
  const between = target?.closest('.titlebar, .rail') && !target.closest('button, input, [tabindex]')
  if (between && document.activeElement === desk.view.stack) event.preventDefault()
})

onSelection(() => {
  if (caretStill) caretStill.told = true
  if (edited && isSelected(edited)) return
  layCaret()
  followCaret()
})
/** Both sides of a line break are one position: of a step from one to the other the browser tells nobody. */
function layWhereUnmoved(): void {
  const from = selectionNow()
  requestAnimationFrame(() => { if (isSelected(from)) layCaret() })
}
onStack('mousedown', layWhereUnmoved)
onStack('keydown', ({ key }) => { if (/^(Home|End|ArrowUp|ArrowDown)$/.test(key)) layWhereUnmoved() })
// The focus can leave without any change of the selection.
onStack('focus', layCaret)
onStack('blur', layCaret)
addEventListener('resize', layCaret)
