import { make } from './elements'
import { isInner } from './hull'

// Items carried to another place in their view. They stay where they are until the add-on has heard the new order and
// builds the view again.

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>
/** `at` is the place in the order, `beside` the item at which that is shown, on its far side where it is `after`. */
interface Landing { at: number; beside: number; after: boolean }

/** Where something dropped at a point lands: before the first box whose middle is beyond the point. */
export function landing(boxes: readonly Box[], x: number, y: number, across: boolean): Landing {
  const [start, end] = across ? rowAt(boxes, y) : [0, boxes.length]
  for (let at = start; at < end; at++) {
    const { left, top, right, bottom } = boxes[at]!
    if (across ? (left + right) / 2 > x : (top + bottom) / 2 > y) return { at, beside: at, after: false }
  }
  return { at: end, beside: end - 1, after: true }
}

/** The row of a grid at a height: the first that ends below it, else the last. A row ends where the next box stands further left. */
function rowAt(boxes: readonly Box[], y: number): [start: number, end: number] {
  let start = 0
  let foot = -Infinity
  for (const [at, { left, bottom }] of boxes.entries()) {
    if (at && left <= boxes[at - 1]!.left) {
      if (foot > y) return [start, at]
      start = at
      foot = -Infinity
    }
    foot = Math.max(foot, bottom)
  }
  return [start, boxes.length]
}

/** The order after one was put down at a landing that was found while it still stood in its place; null where it changes nothing. */
export function moved<T>(order: readonly T[], from: number, landed: number): T[] | null {
  const to = landed > from ? landed - 1 : landed
  if (to === from || to < 0 || to >= order.length) return null
  const next = [...order]
  next.splice(to, 0, ...next.splice(from, 1))
  return next
}

/** The keys that move an entry of the chapter tree, and a volume on the shelf. */
const STEPS: Readonly<Record<string, [across: boolean, landing: number]>> = { ArrowUp: [false, -1], ArrowDown: [false, 2], ArrowLeft: [true, -1], ArrowRight: [true, 2] }

/** Lets the items of a holder be carried, and moved by Alt and an arrow. `move` hears which was put down at which landing. */
export function carry(holder: HTMLElement, items: readonly HTMLElement[], across: boolean, move: (from: number, landed: number) => void): void {
  const drop = holder.appendChild(make('div', 'vdrop'))
  drop.hidden = true
  let held: HTMLElement | null = null
  let land: Landing | null = null
  const letGo = () => {
    held?.classList.remove('vlifted')
    held = land = null
    drop.hidden = true
  }

  for (const item of items) {
    item.draggable = true
    // A press in a field chooses text.
    item.addEventListener('pointerdown', event => { item.draggable = !isInner(event, item) })
    item.addEventListener('dragstart', event => {
      if (!(event.target instanceof Element) || event.target.closest('[draggable=true]') !== item) return
      held = item
      event.dataTransfer!.setData('text/plain', item.dataset.vid ?? '')
      event.dataTransfer!.effectAllowed = 'move'
      // The picture that travels with the pointer is taken first, of the item at full strength.
      requestAnimationFrame(() => { if (held === item) item.classList.add('vlifted') })
    })
    item.addEventListener('dragend', letGo)
    item.addEventListener('keydown', event => {
      const { key, target, altKey, ctrlKey, shiftKey } = event
      const step = target === item && altKey && !ctrlKey && !shiftKey && STEPS[key]
      if (!step || step[0] !== across) return
      event.preventDefault()
      move(items.indexOf(item), items.indexOf(item) + step[1])
    })
  }

  holder.addEventListener('dragover', event => {
    if (!held) return
    event.preventDefault()
    event.dataTransfer!.dropEffect = 'move'
    land = landing(items.map(item => item.getBoundingClientRect()), event.clientX, event.clientY, across)
    draw(drop, items[land.beside]!, land.after, across)
  })
  holder.addEventListener('dragleave', ({ relatedTarget }) => {
    if (!holder.contains(relatedTarget as Node | null)) drop.hidden = true
  })
  holder.addEventListener('drop', event => {
    if (!held || !land) return
    event.preventDefault()
    const [from, { at }] = [items.indexOf(held), land]
    letGo()
    move(from, at)
  })
}

/** Draws the line at an edge of an item, two pixels thick. */
function draw(line: HTMLElement, { offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement, after: boolean, across: boolean): void {
  const [left, top, width, height] = across
    ? [offsetLeft + (after ? offsetWidth : 0) - 1, offsetTop, 2, offsetHeight]
    : [offsetLeft, offsetTop + (after ? offsetHeight : 0) - 1, offsetWidth, 2]
  Object.assign(line.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` })
  line.hidden = false
}
