/*
 * Builds the separator that an author drags to share the room between rows and stage. Pointer,
 * double click and keys all end in `move`, which clamps the width, keeps it in the shared `view`
 * and lays out the column at once, while the stage is redrawn at most once per frame. The settings
 * are written only when a drag ends or a jump is made, not on the moves between.
 */
import { clamp } from '../../../../common/number'
import { ROWS_DEFAULT, ROWS_MAX, ROWS_MIN } from '../../../../common/zoom'
import { api, el, t } from '../../../page'
import { drawStage } from '../stage'
import { view } from '../state'

/** The air beside the rows, in pixels. */
const ROWS_PAD = 26

/** The line between the rows and the stage, by which the author shares the room between them. */
export function rowsHandle(column: HTMLElement): HTMLElement {
  const handle = el('div', 'split')
  handle.tabIndex = 0
  handle.setAttribute('role', 'separator')
  handle.setAttribute('aria-orientation', 'vertical')
  handle.setAttribute('aria-label', t('set.split'))
  handle.setAttribute('aria-valuemin', String(ROWS_MIN))
  handle.setAttribute('aria-valuemax', String(ROWS_MAX))

  const lay = () => {
    const { rowsWidth } = view
    column.style.width = `${rowsWidth + 2 * ROWS_PAD}px`
    handle.setAttribute('aria-valuenow', String(rowsWidth))
    handle.classList.toggle('atend', rowsWidth === ROWS_MIN || rowsWidth === ROWS_MAX)
  }
  let frame = 0
  const move = (wanted: number) => {
    const width = clamp(Math.round(wanted), ROWS_MIN, ROWS_MAX)
    if (width === view.rowsWidth) return
    view.rowsWidth = width
    lay()
    // While a frame is pending, further moves ask for no second one. The id goes back to 0 before
    // drawing, or no later move could ask again.
    frame ||= requestAnimationFrame(() => { frame = 0; drawStage() })
  }
  // Lost, it only means that the next dialog starts with another width.
  const remember = () => void api.settings.set('dialogRows', view.rowsWidth).catch(() => {})
  lay()

  handle.addEventListener('pointerdown', event => {
    if (event.button) return
    event.preventDefault()
    handle.setPointerCapture(event.pointerId)
    document.documentElement.dataset.drag = 'split'
  })
  handle.addEventListener('pointermove', event => {
    // Undoes the padding that `lay` adds: with the column at 100 and the pointer at 552, the width
    // wanted is 552 - 100 - 52 = 400.
    if (handle.hasPointerCapture(event.pointerId)) move(event.clientX - column.getBoundingClientRect().left - 2 * ROWS_PAD)
  })
  // Comes after a release and after a cancelled drag alike, so the mark on the page never outlasts
  // the drag.
  handle.addEventListener('lostpointercapture', () => {
    delete document.documentElement.dataset.drag
    remember()
  })
  const jump = (width: number) => { move(width); remember() }
  handle.addEventListener('dblclick', () => jump(ROWS_DEFAULT))
  handle.addEventListener('keydown', event => {
    const width = { Home: ROWS_DEFAULT, ArrowLeft: view.rowsWidth - 10, ArrowRight: view.rowsWidth + 10 }[event.key]
    if (width === undefined) return
    event.preventDefault()
    jump(width)
  })
  return handle
}
