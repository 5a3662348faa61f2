import { clamp } from '../../common/number'
import { SIDE_MAX, SIDE_MIN } from '../../common/zoom'
import { el } from '../page'
import { change, settings } from '../working'
import { caretBack } from './chapters'
import { workspace } from './frame'
import { dragCursor } from './sheets'
import './column.css'

// The two columns that frame the desk: how wide each stands, and whether it does. A width outlives the shutting of its
// column for as long as the program runs.

/** The width a column opens at where it has none. */
const SIDE_DEFAULT = 220
/** Drawn narrower than this a column shuts. */
const SIDE_GONE = SIDE_DEFAULT / 2
const SIDE_STEP = 10

/** What a desk keeps beside the columns: less, and no line can be read. */
const DESK_LEAST = 320
/** What always stands: the program's rail and that of the annex. */
const RAILS = 2 * 58

interface Standing {
  /** The width the author gave it, 0 where they shut it. */
  wanted(): number
  /** The width there is room for. */
  shown: number
  draw(): void
}
/** The one the author opened last stands last. */
const standing: Standing[] = []
/** Whether that one stands however narrow the window is: a second desk that came after it takes the room. */
let asked = true
let desks = 1

/**
 * Shares out the window's width. Where it is too narrow for both columns beside the desk, the one that was opened earlier
 * gives way until there is room again. Answers the columns whose width is another now, which are still to be drawn.
 */
function share(): Standing[] {
  const changed: Standing[] = []
  let free = innerWidth - RAILS - DESK_LEAST * desks
  let alone = asked
  for (const column of standing.toReversed()) {
    const wanted = column.wanted()
    const width = Math.min(wanted, free >= SIDE_MIN ? free : alone ? SIDE_MIN : 0)
    free -= width
    if (wanted) alone = false
    if (width !== column.shown) changed.push(column)
    column.shown = width
  }
  return changed
}
const drawAll = (columns: Iterable<Standing>): void => { for (const column of columns) column.draw() }

window.addEventListener('resize', () => {
  const changed = share()
  // The class restyles the whole workspace.
  if (!changed.length) return
  // They go with the window's edge at once, as with the hand.
  const held = workspace.classList.contains('dragging')
  workspace.classList.add('dragging')
  drawAll(changed)
  workspace.getBoundingClientRect()
  workspace.classList.toggle('dragging', held)
})

/** Says how many desks stand side by side. */
export function leaveRoom(count: 1 | 2): void {
  if (count === desks) return
  desks = count
  asked = count === 1
  drawAll(share())
}

/** The focus mode has taken the columns away. The setting says so before anything is drawn. */
export const sideLocked = (): boolean => settings.focusMode === true

export interface ColumnParts {
  /** What a shut column takes out of reach. */
  inner: HTMLElement
  /** Holds the width; 0 means shut. */
  setting: 'sidebarWidth' | 'annexWidth'
  /** The text that names the handle. */
  label: string
  /** The arrow that points away from the desk, and widens. */
  wider: 'ArrowLeft' | 'ArrowRight'
  /** Stands on the workspace while the column is shut. */
  shutClass: string
  /** The style property that takes the width. */
  property: string
  /** The width at which the column reaches the pointer. */
  widthAt(x: number): number
  /** What stands in the column follows it. */
  painted?(): void
}

export interface Column {
  /** The line between the column and the desk, by which it is drawn. */
  readonly handle: HTMLElement
  readonly isOpen: () => boolean
  /** Draws the column as it stands. The first time it takes its width from the settings, which from then on only follow it. */
  paint(): void
  /** Opens or shuts it at the width it had. Nothing moves while the focus mode has the columns. */
  setOpen(open: boolean): void
}

export function sideColumn({ inner, setting, label, wider, shutClass, property, widthAt, painted }: ColumnParts): Column {
  let held: number | null = null
  let open = true
  const column: Standing = { wanted: () => open && held || 0, shown: 0, draw }
  // The tree's room loads before the annex's, and in a narrow window it is the tree that an author finds at the start.
  standing.unshift(column)

  const handle = el('div', 'split')
  handle.dataset.tLabel = label
  for (const [name, value] of Object.entries({ role: 'separator', 'aria-orientation': 'vertical', 'aria-valuemin': 0, 'aria-valuemax': SIDE_MAX })) {
    handle.setAttribute(name, String(value))
  }

  function paint(): void {
    if (held === null) {
      open = settings[setting] !== 0
      held = settings[setting] || SIDE_DEFAULT
    }
    drawAll(new Set([...share(), column]))
  }

  function draw(): void {
    const { shown } = column
    const away = !shown || sideLocked()
    workspace.classList.toggle(shutClass, !shown)
    workspace.style.setProperty(property, `${shown || held}px`)
    // What cannot be seen cannot be reached by Tab; whoever was in it goes on writing.
    const leaves = away && !inner.inert && inner.contains(document.activeElement)
    inner.inert = away
    if (leaves) caretBack()
    handle.tabIndex = sideLocked() ? -1 : 0
    handle.setAttribute('aria-valuenow', String(away ? 0 : shown))
    handle.classList.toggle('atlimit', !away && (shown === SIDE_MIN || shown === SIDE_MAX))
    painted?.()
  }

  /** What an author opens or draws has the room before the other one. */
  function take(to: boolean, width = held!): void {
    open = to
    held = width
    if (open) {
      asked = true
      standing.push(...standing.splice(standing.indexOf(column), 1))
    }
    paint()
  }

  const store = () => void change(setting, open ? held! : 0)
  function keep(to: boolean, width?: number): void {
    take(to, width)
    store()
  }

  handle.addEventListener('pointerdown', event => {
    if (sideLocked()) return
    event.preventDefault()
    handle.setPointerCapture(event.pointerId)
    for (const element of [handle, workspace]) element.classList.add('dragging')
    dragCursor('split')
  })
  handle.addEventListener('pointermove', ({ clientX }) => {
    if (!handle.classList.contains('dragging')) return
    const wanted = widthAt(clientX)
    const wide = wanted >= SIDE_GONE
    take(wide, wide ? clamp(Math.round(wanted), SIDE_MIN, SIDE_MAX) : held!)
  })
  const letGo = ({ pointerId }: PointerEvent) => {
    if (!handle.classList.contains('dragging')) return
    for (const element of [handle, workspace]) element.classList.remove('dragging')
    dragCursor(null)
    if (handle.hasPointerCapture(pointerId)) handle.releasePointerCapture(pointerId)
    store()
  }
  handle.addEventListener('pointerup', letGo)
  handle.addEventListener('pointercancel', letGo)
  handle.addEventListener('dblclick', () => { if (!sideLocked()) keep(true, column.shown ? SIDE_DEFAULT : held!) })

  handle.addEventListener('keydown', event => {
    if (sideLocked() || event.ctrlKey || event.altKey || event.shiftKey) return
    const { shown } = column
    if (event.key === 'Home') keep(true, SIDE_DEFAULT)
    else if (event.key === wider) keep(true, shown ? Math.min(SIDE_MAX, held! + SIDE_STEP) : held!)
    else if (['ArrowLeft', 'ArrowRight'].includes(event.key) && shown) keep(shown > SIDE_MIN, Math.max(SIDE_MIN, shown - SIDE_STEP))
    else return
    event.preventDefault()
  })

  return { handle, isOpen: () => column.shown > 0, paint, setOpen(to) { if (!sideLocked()) keep(to) } }
}
