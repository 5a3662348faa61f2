import type { Rect } from '../shell/contract'
import { desktop } from './desktop'

/** Whether something other than the program's own main script drives this process. */
export const aside = (): boolean => /\.[cm]?js$/.test(ENTRY) && !/[\\/]main\.cjs$/.test(ENTRY)
const ENTRY = process.argv[1] ?? ''

/** Whether this is an unattended run, driven by a script and not by an author. */
export const checking = (): boolean => aside() || process.env.CALVENOR_CHECK === 'on'

/** An unattended run that must not take the author's screen, keyboard or focus. */
export const quiet = (): boolean => checking() && process.env.CALVENOR_FOCUS !== 'on'

/** The room a window may fill. Every window lies on the one stage, so there is one such room. */
export const workArea = (): Rect => desktop().displays()[0].workArea

/** A rectangle cut down to the area where it is larger, then moved into it as little as it takes. */
export function within(rect: Rect, area: Rect): Rect {
  const width = Math.min(rect.width, area.width)
  const height = Math.min(rect.height, area.height)
  return {
    x: Math.max(area.x, Math.min(rect.x, area.x + area.width - width)),
    y: Math.max(area.y, Math.min(rect.y, area.y + area.height - height)),
    width, height,
  }
}
