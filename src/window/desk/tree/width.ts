import { clamp } from '../../../common/number'
import { SIDE_MAX, SIDE_MIN } from '../../../common/zoom'
import { el } from '../../page'
import { change, settings, viewBox } from '../../working'
import { treecol, workspace } from '../frame'
import { dragCursor } from '../sheets'

// How wide the tree column stands, and whether it does. Its width outlives its shutting for as long as the program runs.

/** The width it opens at where it has none. */
const SIDE_DEFAULT = 220
/** Drawn narrower than this it shuts. */
const SIDE_GONE = SIDE_DEFAULT / 2
const SIDE_STEP = 10

let sideWidth: number | null = null
let sideOpen = true

/** The focus mode has taken the columns away. The setting says so before anything is drawn. */
const sideLocked = () => settings.focusMode === true

const split = el('div', 'split')
split.dataset.tLabel = 'tree.width'
for (const [name, value] of Object.entries({ role: 'separator', 'aria-orientation': 'vertical', 'aria-valuemin': 0, 'aria-valuemax': SIDE_MAX })) {
  split.setAttribute(name, String(value))
}
treecol.after(split)

/** Draws the column as it stands. The first time it takes its width from the settings, which from then on only follow it. */
export function paintSide(): void {
  if (sideWidth === null) {
    sideOpen = settings.sidebarWidth !== 0
    sideWidth = settings.sidebarWidth || SIDE_DEFAULT
  }
  const away = !sideOpen || sideLocked()
  workspace.classList.toggle('collapsed', !sideOpen)
  workspace.style.setProperty('--treew', `${sideWidth}px`)
  // What cannot be seen cannot be reached by Tab.
  treecol.inert = away
  split.tabIndex = sideLocked() ? -1 : 0
  split.setAttribute('aria-valuenow', String(away ? 0 : sideWidth))
  split.classList.toggle('atlimit', !away && (sideWidth === SIDE_MIN || sideWidth === SIDE_MAX))
}

function keepSide(open: boolean, width = sideWidth!): void {
  sideOpen = open
  sideWidth = width
  paintSide()
  void change('sidebarWidth', open ? width : 0)
}

/** Shows or hides the column. */
export function switchSide(): void {
  if (!sideLocked()) keepSide(!sideOpen)
}

split.addEventListener('pointerdown', event => {
  if (sideLocked()) return
  event.preventDefault()
  split.setPointerCapture(event.pointerId)
  for (const element of [split, workspace]) element.classList.add('dragging')
  dragCursor('split')
})

split.addEventListener('pointermove', event => {
  if (!split.classList.contains('dragging')) return
  const wanted = event.clientX - viewBox('manuscript').getBoundingClientRect().left
  sideOpen = wanted >= SIDE_GONE
  if (sideOpen) sideWidth = clamp(Math.round(wanted), SIDE_MIN, SIDE_MAX)
  paintSide()
})

function letGo(event: PointerEvent): void {
  if (!split.classList.contains('dragging')) return
  for (const element of [split, workspace]) element.classList.remove('dragging')
  dragCursor(null)
  if (split.hasPointerCapture(event.pointerId)) split.releasePointerCapture(event.pointerId)
  keepSide(sideOpen)
}
split.addEventListener('pointerup', letGo)
split.addEventListener('pointercancel', letGo)

split.addEventListener('dblclick', () => {
  if (!sideLocked()) keepSide(true, sideOpen ? SIDE_DEFAULT : sideWidth!)
})

split.addEventListener('keydown', event => {
  if (sideLocked() || event.ctrlKey || event.altKey || event.shiftKey) return
  const width = sideWidth!
  const act = {
    Home: () => keepSide(true, SIDE_DEFAULT),
    ArrowRight: () => keepSide(true, sideOpen ? Math.min(SIDE_MAX, width + SIDE_STEP) : width),
    ArrowLeft: sideOpen ? () => keepSide(width > SIDE_MIN, Math.max(SIDE_MIN, width - SIDE_STEP)) : undefined,
  }[event.key]
  if (!act) return
  event.preventDefault()
  act()
})
