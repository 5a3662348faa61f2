// Tooltips look and come alike in the program's pages and in those of add-ons.

const TIP_GAP = 8
const TIP_EDGE = 8
/** In milliseconds. */
export const TIP_DELAY = 400
/** In UTF-16 units; a longer text stands in several lines. */
export const TIP_WIDE = 48

/** Centred under its element, slid in at the window's edges; above it only where there is no room below. */
export function placeTip(
  at: { left: number; top: number; bottom: number; width: number },
  size: { width: number; height: number },
  viewport: { width: number; height: number },
  gap = TIP_GAP,
): { left: number; top: number } {
  const below = at.bottom + gap
  const fits = below + size.height + TIP_EDGE <= viewport.height
  return {
    left: Math.max(TIP_EDGE, Math.min(at.left + (at.width - size.width) / 2, viewport.width - TIP_EDGE - size.width)),
    top: fits ? below : Math.max(TIP_EDGE, at.top - gap - size.height),
  }
}
