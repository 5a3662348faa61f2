import { blockText, compare, elementAt, splitBlock } from '../../../common/editor'
import { floatingStands } from '../../page/floating'
import { desk } from '../state'
import { onStack } from '../views'
import { applyEdit, cursorPlace, footLineOf, isClosed, lineOf, oneStep, PIECE, selectionRange, setCursor, setRange } from '../writing'
import { imageGrips } from './grips'
import { carriesLine, drawnBox, heightOfLine, holdsWhole, HOST, hostUnder, placeOfHost, rowBoxOf, standBeside } from './hosts'
import './picking.css'

// What the pointer does to elements: a click puts the caret beside one, a double click takes it whole. What a selection takes
// along is drawn as taken. One picture at a time can be the picked one and wears its grips; the caret stands beside it.

/** How near a click has to come to a drawing to hit it, in pixels of the window. */
const NEAR = 4

const hostsIn = (root: ParentNode) => root.querySelectorAll<HTMLElement>(HOST)

/** Makes the picture at a paragraph the picked one, with the caret in front of it. */
export function pickElement(index: number): void {
  const { view } = desk
  if (!view.openDoc?.blocks[index]?.image || view.pickedAt === index) return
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
  for (const picture of stack.querySelectorAll(`${PIECE} > .pict`)) {
    const line = lineOf(picture)!
    const block = openDoc?.blocks[Number(line.dataset.block)]
    if (block) imageGrips(line, block)
  }
}

const standsApart = (host: HTMLElement | null) => Boolean(host) && (carriesLine(host!) || host!.dataset.stand === 'apart')
const hostOf = (id: string) => desk.view.stack.querySelector<HTMLElement>(`${HOST}[data-element="${CSS.escape(id)}"]`)

/** Puts the caret on the side of an element that was clicked; answers whether the click hit its drawing. */
function clickBeside(host: HTMLElement, { clientX: x, clientY: y }: MouseEvent): boolean {
  const box = drawnBox(host)
  const { top, bottom } = box.height ? box : heightOfLine(host, box)
  const hit = x >= box.left - NEAR && x <= box.right + NEAR && y >= top - NEAR && y <= bottom + NEAR
  const apart = standsApart(host)
  const { left, right } = apart && !(hit && carriesLine(host)) ? rowBoxOf(host) : box
  const behind = x > (left + right) / 2
  const [block, offset] = placeOfHost(host)!
  if (apart) standBeside(host, behind)
  else setCursor([block, offset + Number(behind)])
  return hit
}

/** A figure hangs on the end of its word, and a click there means to write on behind it. */
function passFigures(): void {
  const place = cursorPlace()
  if (!place) return
  const [block, from] = place
  let offset = from
  for (;;) {
    const element = elementAt(desk.view.openDoc!, block, offset)
    if (!element || standsApart(hostOf(element.id))) break
    offset++
  }
  if (offset !== from) setCursor([block, offset])
}

/** Where a chapter ends in something the caret cannot write behind, a click under it opens a paragraph there. */
function openUnder({ clientY }: MouseEvent): void {
  const { openDoc: doc, stack } = desk.view
  const last = doc!.blocks.length - 1
  const line = [...stack.querySelectorAll<HTMLElement>(`p[data-block="${last}"]`)].at(-1)
  if (line && clientY > line.getBoundingClientRect().bottom && endsApart(last)) openBelow(last)
}

/** Whether a paragraph ends in an element set apart. */
function endsApart(index: number): boolean {
  const doc = desk.view.openDoc!
  const block = doc.blocks[index]
  if (isClosed(block)) return true
  const element = elementAt(doc, index, blockText(block).length - 1)
  return Boolean(element && standsApart(hostOf(element.id)))
}

/** Opens a blank paragraph under another one and puts the caret into it. */
export function openBelow(index: number): void {
  const doc = desk.view.openDoc!
  const end = [index, blockText(doc.blocks[index]).length] as const
  oneStep('paragraph', () => applyEdit([...end], [...end], at => splitBlock(doc, at)))
}

onStack('click', event => {
  // The second press of a double click takes the element instead.
  if (!desk.view.openDoc || event.detail > 1 || event.button !== 0 || !getSelection()!.isCollapsed) return
  const host = hostUnder(event)
  if (host && placeOfHost(host)) clickBeside(host, event)
  else if (!host && !footLineOf(event.target as Node)) {
    passFigures()
    if (!lineOf(event.target as Node)) openUnder(event)
  }
})

onStack('dblclick', event => {
  const host = desk.view.openDoc ? hostUnder(event) : null
  const place = host && placeOfHost(host)
  if (!host || !place) return
  event.preventDefault()
  const [block, offset] = place
  if (desk.view.openDoc!.blocks[block].image) pickElement(block)
  else if (carriesLine(host)) getSelection()!.selectAllChildren(lineOf(host)!)
  else setRange(place, [block, offset + 1])
})

/** Marks the elements the selection takes whole. */
function markTaken(): void {
  const { stack, openDoc } = desk.view
  for (const host of document.querySelectorAll(`${HOST}.picked`)) if (!stack.contains(host)) host.classList.remove('picked')
  const hosts = hostsIn(stack)
  if (!hosts.length) return
  const selection = getSelection()
  const range = openDoc && selection?.rangeCount && !selection.isCollapsed && stack.contains(selection.anchorNode) ? selectionRange() : null
  for (const host of hosts) {
    const place = range && placeOfHost(host)
    const taken = place && (carriesLine(host) ? holdsWhole(host, selection!) : compare(range![0], place) <= 0 && compare([place[0], place[1] + 1], range![1]) <= 0)
    host.classList.toggle('picked', Boolean(taken))
  }
}

document.addEventListener('selectionchange', () => {
  markTaken()
  const { pickedAt, openDoc } = desk.view
  // A field in the picture's own menu has the selection until the menu closes.
  if (pickedAt !== null && !floatingStands() && (cursorPlace()?.[0] !== pickedAt || !isClosed(openDoc?.blocks[pickedAt]))) dropPicked()
})
