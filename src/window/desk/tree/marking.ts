import { clamp } from '../../../common/number'
import { chooseInside, paperToOne, wantChosen } from '../chapters'
import { tree } from '../order'
import { desk } from '../state'
import { hand, marquee, side } from './column'
import { sayChosen } from './gestures'
import { drawnRows, focusRow, markChosen } from './rows'

// Choosing rows with a box drawn over them, from the empty surface beside or below.

/** So far the pointer travels up or down before a press becomes a box, in pixels. */
const MARK_START = 4

/** The box under way: the height of its press, and once it is drawn the band it covers in the window. */
let marking: { from: number; band: { top: number; bottom: number } | null; frame: number } | null = null

side.addEventListener('pointerdown', event => {
  const onBar = event.offsetX > side.clientWidth && event.target === side
  if (event.button !== 0 || hand.naming || onBar || (event.target as Element).closest('.tnode, .tlone')) return
  marking = { from: event.clientY, band: null, frame: 0 }
  side.setPointerCapture(event.pointerId)
})

side.addEventListener('pointermove', event => {
  if (!marking) return
  // What has rolled out of sight is neither drawn over nor chosen.
  const column = side.getBoundingClientRect()
  const ends = [marking.from, event.clientY].map(y => clamp(y, column.top, column.bottom))
  const band = { top: Math.min(...ends), bottom: Math.max(...ends) }
  if (!marking.band && band.bottom - band.top < MARK_START) return
  marking.band = band
  marquee.hidden = false
  marquee.style.top = `${band.top - column.top + side.scrollTop}px`
  marquee.style.height = `${band.bottom - band.top}px`
  marking.frame ||= requestAnimationFrame(choose)
})

function choose(): void {
  if (!marking?.band) return
  marking.frame = 0
  chooseInside(drawnRows(), marking.band)
  markChosen()
}

function end(event: PointerEvent): void {
  if (!marking) return
  if (side.hasPointerCapture(event.pointerId)) side.releasePointerCapture(event.pointerId)
  if (marking.frame) {
    cancelAnimationFrame(marking.frame)
    choose()
  }
  const drawn = marking.band !== null
  marking = null
  marquee.hidden = true
  if (!drawn && !tree.chosen.size && desk.half.paperViews.length > 1) {
    // The author has left the chapters.
    paperToOne()
    markChosen()
  }
  if (!drawn || !tree.chosen.size) return
  tree.focusId = tree.anchorId
  // Only now, so that nothing is read that the box merely passed.
  wantChosen()
  markChosen()
  if (tree.focusId) focusRow(tree.focusId)
  sayChosen()
}
side.addEventListener('pointerup', end)
side.addEventListener('pointercancel', end)
