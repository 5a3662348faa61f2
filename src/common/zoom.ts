import { clamp } from './number'

// Scales and the sizes of windows and columns. Everything in points of the interface, before any zoom.

/** Both scales, the whole interface and the paper alone, are percentages on these stops. */
export const ZOOM_MIN = 50
export const ZOOM_MAX = 200
export const ZOOM_STEP = 10
export const ZOOM_DEFAULT = 100

/** What 100 % of the interface is as a zoom factor of its window. */
export const UI_BASE = 1.3
/** What 100 % of the paper is against print size. */
export const SHEET_BASE = { book: 1.25, binder: 1 } as const

/** The least surface of the two main windows: both rails, the narrowest tree, and a desk for the narrowest page. */
export const MIN_WIDTH = 828
export const MIN_HEIGHT = 480

/** The width of a dialog window, unless its page asks for another. */
export const DIALOG_WIDTH = 452
/** The least size of a dialog window in its wide layout; the height holds for both layouts. */
export const DIALOG_MIN_WIDTH = 880
export const DIALOG_MIN_HEIGHT = 540
/** The width of the volume, tools and panels dialogs, and the least one of a dialog in its plain layout. */
export const BOOK_WIDTH = 820

/** The column of rows in the volume dialog's wide layout. */
export const ROWS_DEFAULT = 540
export const ROWS_MIN = 380
export const ROWS_MAX = 600

/** The chapter tree and the annex alike; a width of 0 is a column that is shut. */
export const SIDE_MIN = 180
export const SIDE_MAX = 400

/** A scale on its stop. What is no number counts as the default. */
export function clampZoom(value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return ZOOM_DEFAULT
  return clamp(Math.round(value / ZOOM_STEP) * ZOOM_STEP, ZOOM_MIN, ZOOM_MAX)
}

/** The next stop up or down. */
export const stepZoom = (current: unknown, direction: 1 | -1): number => clampZoom(clampZoom(current) + direction * ZOOM_STEP)

/** The scale a zoom key leads to. */
export const zoomBy = (current: unknown, way: 'in' | 'out' | 'reset'): number => way === 'reset' ? ZOOM_DEFAULT : stepZoom(current, way === 'in' ? 1 : -1)

/** The zoom factor of a window or surface at an interface scale. */
export const zoomFactor = (scale?: unknown): number => UI_BASE * clampZoom(scale) / 100

/** The least surface of a main window at an interface scale. */
export function minimumSize(scale?: unknown): { width: number; height: number } {
  const factor = zoomFactor(scale)
  return { width: Math.round(MIN_WIDTH * factor), height: Math.round(MIN_HEIGHT * factor) }
}
