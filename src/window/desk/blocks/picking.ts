import { blockLength, compare, elementOf, splitBlock, type Place, type Range } from '../../../common/editor'
import { elementKindOf } from '../../../common/elements'
import { onSelection } from '../../page'
import { floatingStands } from '../../page/floating'
import { desk } from '../state'
import { onStack } from '../views'
import { applyEdit, cursorPlace, footLineOf, lineOf, oneStep, openBlank, PIECE, selectionRange, setCursor, setRange } from '../writing'
import { carriesLine, drawnBox, heightOfLine, holdsWhole, HOST, hostUnder, placeOfHost, rowBoxOf, standBeside } from './hosts'
import { closedKind, elementHere, lengthOf, openKind } from './kinds'
import './picking.css'

// What the pointer does to elements: a click puts the caret beside one, a double click takes it whole. What a selection takes
// along is drawn as taken. One picture at a time can be the picked one and wears its grips; the caret stands beside it.

/** How near a click has to come to a drawing to hit it, in pixels of the window. */
const NEAR = 4

const hostsIn = (root: ParentNode) => root.querySelectorAll<HTMLElement>(HOST)

/** Makes the picture at a paragraph the picked one, with the caret in front of it. */
export function pickElement(index: number): void {
  const { view } = desk
  if (!closedKind(index) || view.pickedAt === index) return
  view.pickedAt = index
  setCursor([index, 0])
  layPicked()
}

export function dropPicked(): void {
  if (desk.view.pickedAt === null) return
  desk.view.pickedAt = null
  layPicked()
}

function layPicked(): void {
  const { stack, openDoc } = desk.view
  for (const host of stack.querySelectorAll(`${PIECE} > ${HOST}:not([data-element])`)) {
    const line = lineOf(host)!
    const index = Number(line.dataset.block)
    closedKind(index)?.spec.block!.pick?.(line, openDoc!.blocks[index])
  }
}

/** Puts the caret on the side of an element that was clicked, and does what its kind does at a click on its drawing. */
function clickElement(host: HTMLElement, { clientX: x, clientY: y }: MouseEvent): void {
  const box = drawnBox(host)
  const { top, bottom } = box.height ? box : heightOfLine(host, box)
  const hit = x >= box.left - NEAR && x <= box.right + NEAR && y >= top - NEAR && y <= bottom + NEAR
  const apart = carriesLine(host) || host.dataset.stand === 'apart'
  const { left, right } = apart && !(hit && carriesLine(host)) ? rowBoxOf(host) : box
  const behind = x > (left + right) / 2
  const [block, offset] = placeOfHost(host)!
  if (apart) standBeside(host, behind)
  else setCursor([block, offset + Number(behind)])
  const { element: id, kind = '' } = host.dataset
  const spec = hit && id ? elementKindOf(kind) : null
  const entry = spec?.pour ? { id: id!, kind } : elementOf(desk.view.openDoc, id ?? '')
  if (entry) spec?.click?.(entry, host)
}

/** A figure hangs on the end of its word, and a click there means to write on behind it. */
function passFigures(): void {
  const place = cursorPlace()
  if (!place) return
  const [block, from] = place
  let offset = from
  const isFigure = (found = elementHere(block, offset)) => found !== null && found.spec?.stand !== 'apart'
  while (isFigure()) offset++
  if (offset !== from) setCursor([block, offset])
}

/** Where a chapter ends in something the caret cannot write behind, a click under it opens a paragraph there. */
function openUnder({ clientY }: MouseEvent): void {
  const { openDoc: doc, stack } = desk.view
  const last = doc!.blocks.length - 1
  const line = [...stack.querySelectorAll<HTMLElement>(`p[data-block="${last}"]`)].at(-1)
  if (line && clientY > line.getBoundingClientRect().bottom && endsApart(last)) openBelow(last)
}

/** Whether a paragraph is a table or ends in an element set apart. */
const endsApart = (index: number) => openKind(index) !== null || elementHere(index, lengthOf(index) - 1)?.spec?.stand === 'apart'

/** Opens a blank paragraph under another one and puts the caret into it. */
export function openBelow(index: number): void {
  const doc = desk.view.openDoc!
  const end: Place = [index, blockLength(doc.blocks[index])]
  oneStep(() => applyEdit(end, end, at => openKind(index) ? openBlank(index, true) : splitBlock(doc, at)))
}

/** What the first press of a double click met. It may roll the desk, and the second one then meets something else. */
let pressed: HTMLElement | null = null

/** A press met an element that the selection takes. The browser lets the selection go only after the click. */
let onTaken = false

onStack('pointerdown', event => { onTaken = !event.shiftKey && hostUnder(event)?.classList.contains('picked') === true })

onStack('click', event => {
  // The second press of a double click takes the element instead.
  if (!desk.view.openDoc || event.detail > 1) return
  const host = pressed = hostUnder(event)
  if (event.button !== 0 || !onTaken && !getSelection()!.isCollapsed) return
  if (host && placeOfHost(host)) clickElement(host, event)
  else if (!host && !footLineOf(event.target as Node)) {
    passFigures()
    if (!lineOf(event.target as Node)) openUnder(event)
  }
})

onStack('dblclick', event => {
  const host = desk.view.openDoc ? pressed?.isConnected ? pressed : hostUnder(event) : null
  const place = host && placeOfHost(host)
  if (!host || !place) return
  event.preventDefault()
  const [block, offset] = place
  if (closedKind(block)?.spec.block!.pick) pickElement(block)
  else if (carriesLine(host)) getSelection()!.selectAllChildren(lineOf(host)!)
  else setRange(place, [block, offset + 1])
})

const reaches = ([from, to]: Range, [block, offset]: Place, length: number) => compare(from, [block, offset]) <= 0 && compare([block, offset + length], to) <= 0

/** Whether an element may still be marked. A caret marks none, and comes with every letter. */
let marked = false

/** Marks the elements the selection takes whole. */
export function markTaken(): void {
  const { stack, openDoc } = desk.view
  if (!marked && getSelection()?.isCollapsed) return
  marked = false
  for (const host of document.querySelectorAll(`${HOST}.picked`)) if (!stack.contains(host)) host.classList.remove('picked')
  const hosts = hostsIn(stack)
  if (!hosts.length) return
  const selection = getSelection()
  const range = openDoc && selection?.rangeCount && !selection.isCollapsed && stack.contains(selection.anchorNode) ? selectionRange() : null
  for (const host of hosts) {
    const place = range && placeOfHost(host)
    const taken = place && (carriesLine(host) && range[0][0] === range[1][0] ? holdsWhole(host, selection!) : reaches(range, place, carriesLine(host) ? 0 : 1))
    if (host.classList.toggle('picked', Boolean(taken))) marked = true
  }
}

onSelection(() => {
  markTaken()
  const { pickedAt } = desk.view
  // A field in the picture's own menu has the selection until the menu closes.
  if (pickedAt !== null && !floatingStands() && (cursorPlace()?.[0] !== pickedAt || !closedKind(pickedAt))) dropPicked()
})
