// Where a floating surface stands in its window. Every number is a pixel of the page.

/** The gap a floating surface keeps from every edge of the window. */
export const FLOAT_MARGIN = 8
/** The title bar moves the window and swallows its presses, so nothing floats over it; 2 px part a menu from its button. */
export const FLOAT_TOP = 42

export interface Surface { width: number; height: number }
export interface Corner { left: number; top: number }

/**
 * One axis: the wished start, or the flipped one where the far edge would be crossed, held inside the window. Where
 * the surface is larger than the window, the near limit wins.
 */
function fitFloating(wished: number, flipped: number, size: number, room: number, near: number): number {
  const last = room - FLOAT_MARGIN - size
  return Math.max(near, Math.min(last, wished <= last ? wished : flipped))
}

/**
 * The place of a list opened at a point. At the far edges it flips to the other side of its point, since pushed
 * along the edge it would lie over what it was opened at. `flipX` is where a submenu starts on its head's other side,
 * `over` where a list under a line of text or a control ends above it: such a list rolls rather than lie over that.
 */
export function placeFloating({ x, y, width, height, viewport, flipX = x - width, over }: Surface & {
  x: number; y: number; viewport: Surface; flipX?: number; over?: number
}): Corner & { maxHeight: number } {
  const last = viewport.height - FLOAT_MARGIN
  const maxHeight = Math.max(0, over === undefined ? last - FLOAT_TOP : Math.max(last - y, over - FLOAT_TOP))
  const shown = Math.min(height, maxHeight)
  return {
    left: fitFloating(x, flipX, width, viewport.width, FLOAT_MARGIN),
    top: fitFloating(y, (over ?? y) - shown, shown, viewport.height, FLOAT_TOP),
    maxHeight,
  }
}

/** The place of a dragged surface: pulled to the edges, never flipped under the pointer. */
export const dragFloating = ({ left, top, width, height, viewport }: Surface & Corner & { viewport: Surface }): Corner => ({
  left: fitFloating(left, left, width, viewport.width, FLOAT_MARGIN),
  top: fitFloating(top, top, height, viewport.height, FLOAT_TOP),
})
