import { blockLength, type Place } from '../../../common/editor'
import { hotkey, onKey } from '../../page'
import { sheetOf } from '../sheets'
import { desk } from '../state'
import { onStack } from '../views'
import { applyEdit, cursorPlace, dropBlank, followCaret, isClosed, lineOf, oneStep, onEdge, PIECE, setCursor, tableEdge } from '../writing'
import { markDrop } from './dropmark'
import { blockHost, drawnBox, standBeside } from './hosts'
import { pickElement } from './picking'

// A picture or scene rule on its way to another place in the chapter, in the author's hand or by the keys that move what is
// chosen; by these a table too, from beside it. It comes to stand between two paragraphs and parts none.

/** The movement in pixels of the window from which a press is a drag. */
const MOVE_START = 6
/** A hair is thin; a press so near to it means it. */
const NEAR = 4

/** Moves the paragraph at `index` in front of the one at `to`, as one step. */
function moveElement(index: number, to: number): void {
  const { blocks } = desk.view.openDoc!
  if (to === index || to === index + 1 || to < 0 || to > blocks.length) return
  const moved = structuredClone(blocks[index])
  const at: Place = to ? [to - 1, blockLength(blocks[to - 1])] : [0, 0]
  const edge = tableEdge()
  oneStep(() => {
    applyEdit(at, at, () => {
      blocks.splice(to, 0, moved)
      return [to, 0]
    })
    dropBlank(to < index ? index + 1 : index)
  }, [index, 0])
  const now = to < index ? to : to - 1
  desk.view.pickedAt = null
  if (moved.image) pickElement(now)
  else if (!edge || !onEdge(now, edge)) setCursor([now, 0])
  followCaret()
}

onStack('keydown', event => {
  const by = { moveUp: -1, moveDown: 2 }[hotkey(event) ?? '']
  const index = by && getSelection()!.isCollapsed ? cursorPlace()?.[0] : undefined
  if (index === undefined || !(isClosed(desk.view.openDoc?.blocks[index]) || tableEdge())) return
  event.preventDefault()
  moveElement(index, index + by!)
})

/** What the pointer holds; `to` is where it would go, null until it has left the place of the press. */
let held: { index: number; x: number; y: number; to: number | null } | null = null

onStack('pointerdown', event => {
  const target = event.target as Element
  const line = lineOf(target)
  const host = line && !target.closest('.grip, .source') && blockHost(line)
  if (!host || event.button !== 0 || event.ctrlKey || event.shiftKey) return
  const { left, right, top, bottom } = drawnBox(host)
  const { clientX: x, clientY: y } = event
  if (x >= left - NEAR && x <= right + NEAR && y >= top - NEAR && y <= bottom + NEAR) held = { index: Number(line.dataset.block), x, y, to: null }
})
// A selection begun on the element would run after the pointer. So the press puts the caret beside it and begins none.
onStack('mousedown', event => {
  const host = held && event.button === 0 ? blockHost(lineOf(event.target as Element)!) : null
  if (!host) return
  event.preventDefault()
  if (event.detail > 1) return
  desk.view.stack.focus({ preventScroll: true })
  standBeside(host, false)
})

document.addEventListener('pointermove', event => {
  if (!held) return
  const { clientX: x, clientY: y } = event
  if (held.to === null && Math.hypot(x - held.x, y - held.y) < MOVE_START) return
  desk.view.stack.classList.add('carrying')
  const gap = gapUnder(x, y)
  held.to = gap?.to ?? held.index
  // In the gaps beside it the element would stay where it is.
  markDrop(gap && gap.to !== held.index && gap.to !== held.index + 1 ? { ...gap, top: gap.top - 1, height: 2 } : null)
})

interface Gap { to: number; left: number; top: number; width: number }

/** The gap between two paragraphs nearest to a point of the window, and the paragraph it lies in front of. */
function gapUnder(x: number, y: number): Gap | null {
  const body = document.elementFromPoint(x, y)?.closest('.sheet')?.querySelector('.sheet-body')
  if (!body || !desk.view.stack.contains(body)) return null
  const { pages, openDoc } = desk.view
  const { to: [last, offset] } = pages[sheetOf(body)!]
  const gaps: Gap[] = [...body.querySelectorAll<HTMLElement>(PIECE)].flatMap(line => {
    const block = Number(line.dataset.block)
    const { left, width, top, bottom } = line.getBoundingClientRect()
    const ends = block < last || offset === blockLength(openDoc!.blocks[block])
    return [...line.dataset.at === '0' ? [{ to: block, left, width, top }] : [], ...ends ? [{ to: block + 1, left, width, top: bottom }] : []]
  })
  return gaps.sort((one, other) => Math.abs(one.top - y) - Math.abs(other.top - y))[0] ?? null
}

function letGo(moves: boolean): void {
  if (!held) return
  const { index, to } = held
  held = null
  if (to === null) return
  markDrop()
  desk.view.stack.classList.remove('carrying')
  // The click that ends the drag is none.
  const swallow = (event: Event) => { event.stopPropagation(); event.preventDefault() }
  addEventListener('click', swallow, { capture: true, once: true })
  setTimeout(() => removeEventListener('click', swallow, true))
  if (moves) moveElement(index, to)
}
document.addEventListener('pointerup', () => letGo(true))
document.addEventListener('pointercancel', () => letGo(false))
onKey(event => {
  if (event.key !== 'Escape' || held?.to == null) return
  event.preventDefault()
  event.stopPropagation()
  letGo(false)
}, true)
