import { colsOf, colWidths, type Block } from '../../../../common/editor'
import { el, t } from '../../../page'
import { fillSlots, widthsInto } from '../../../pour'
import { desk } from '../../state'
import { onStack } from '../../views'
import { holdCaretStill, lineOf, onEdge, layCaret } from '../../writing'
import { MARK_START } from '../picturegrips'
import { evenWidths, pullTo, type Pulled } from './splits'
import { tableStep, widthStep } from './edits'
import './tables.css'

// What hangs on a drawn table: a grip that adds a column and one that adds a row, and the boundaries by which columns are
// drawn wider. Nothing of it is text, and the press on it leaves the caret alone.

const GRIPS = { col: 'addCol', row: 'addRow' } as const

/** In front of the last hold, which stays the table's last place for the caret. */
function hangIn(line: HTMLElement, node: HTMLElement): void {
  node.contentEditable = 'false'
  line.insertBefore(node, line.querySelector(':scope > .tedge-tail'))
}

/** Hangs everything onto a drawn piece of a table, after each pour and each change of signs. What stands is kept. */
function tableGrips(line: HTMLElement, block: Block): void {
  for (const way of ['col', 'row'] as const) {
    const grip = line.querySelector<HTMLElement>(`:scope > .tgrip-${way}`)
    // Where the table goes on overleaf, the next row would not come here.
    if (way === 'row' && !line.querySelector(':scope > .tedge-tail')) grip?.remove()
    else if (!grip) hangIn(line, gripNode(way))
  }
  measure(line)
  laySplits(line, colWidths(block) ?? evenWidths(colsOf(block)))
}

function gripNode(way: keyof typeof GRIPS): HTMLElement {
  const grip = el('span', `tgrip tgrip-${way}`)
  const name = t(`table.${GRIPS[way]}`)
  grip.dataset.grip = way
  grip.dataset.tip = name
  grip.tabIndex = -1
  grip.setAttribute('role', 'button')
  grip.setAttribute('aria-label', name)
  return grip
}

/** Tells grips, boundaries and holds where the cells lie on their sheet, without the caption above them. */
function measure(line: HTMLElement): void {
  const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = line
  const top = line.querySelector<HTMLElement>(':scope > .cell')?.offsetTop ?? offsetTop
  const height = offsetTop + offsetHeight - top
  for (const [name, value] of [['--tx', offsetLeft], ['--ty', top], ['--tw', offsetWidth], ['--th', height]] as const) line.style.setProperty(name, `${value}px`)
}

/** The one that is being dragged stays the same node. */
function laySplits(line: HTMLElement, shares: readonly number[]): void {
  const splits = [...line.querySelectorAll<HTMLElement>(':scope > .tsplit')]
  for (const split of splits.splice(shares.length - 1)) split.remove()
  while (splits.length < shares.length - 1) {
    const split = el('span', 'tsplit')
    split.setAttribute('aria-hidden', 'true')
    hangIn(line, split)
    splits.push(split)
  }
  let at = 0
  splits.forEach((split, col) => {
    at += shares[col]
    split.dataset.col = String(col)
    split.style.setProperty('--at', String(at))
  })
}

const part = ({ target }: Event, selector: string) => (target as Element).closest<HTMLElement>(selector)
const tableOf = (node: Element) => Number(lineOf(node)?.dataset.block ?? NaN)

onStack('mousedown', event => {
  if (part(event, '.tgrip, .tsplit')) return event.preventDefault()
  // In the margin the browser would take the nearest cell.
  const hold = event.button === 0 && desk.view.openDoc ? part(event, '.tedge') : null
  if (!hold) return
  event.preventDefault()
  desk.view.stack.focus({ preventScroll: true })
  if (onEdge(tableOf(hold), hold.dataset.hold as 'head' | 'tail')) layCaret()
})

onStack('click', event => {
  const grip = part(event, '.tgrip')
  if (!grip) return
  // The caret goes to the table's head, which may stand sheets above.
  if (grip.dataset.grip === 'col') holdCaretStill()
  tableStep(tableOf(grip), GRIPS[grip.dataset.grip as keyof typeof GRIPS], Infinity)
})

/** The boundary in the author's hand; without new shares until it was moved. */
let pulling: Pulled & { index: number; x: number; stack: HTMLElement; split: HTMLElement; now: number[] | null } | null = null

onStack('pointerdown', event => {
  const split = event.button === 0 ? part(event, '.tsplit') : null
  const index = split ? tableOf(split) : NaN
  const block = desk.view.openDoc?.blocks[index]
  if (!split || block?.form !== 'table') return
  const { left, width } = lineOf(split)!.getBoundingClientRect()
  const { stack } = desk.view
  pulling = { index, x: event.clientX, stack, split, left, width, col: Number(split.dataset.col), shares: colWidths(block) ?? evenWidths(colsOf(block)), now: null }
  split.setPointerCapture(event.pointerId)
  for (const element of [split, stack]) element.classList.add('pulling')
})

document.addEventListener('pointermove', event => {
  if (!pulling || (!pulling.now && Math.abs(event.clientX - pulling.x) < MARK_START)) return
  pulling.now = pullTo(pulling, event.clientX)
  for (const line of pulling.stack.querySelectorAll<HTMLElement>(`p[data-block="${pulling.index}"]`)) {
    widthsInto(line, pulling.now)
    laySplits(line, pulling.now)
    measure(line)
  }
  layCaret()
})

function dropPull(): void {
  if (!pulling) return
  const { index, stack, split, now } = pulling
  pulling = null
  for (const element of [split, stack]) element.classList.remove('pulling')
  if (now && stack === desk.view.stack) widthStep(index, now)
}
document.addEventListener('pointerup', dropPull)
document.addEventListener('pointercancel', dropPull)

fillSlots({ tableGrips })
