import { WIDTH_LEAST } from '../../../../common/editor'
import { clamp } from '../../../../common/number'

/** Every column's share where they are even. */
export const evenWidths = (cols: number): number[] => Array(cols).fill(1 / cols)

/** A boundary in the author's hand: the column left of it, the shares at the press and where the table lay then. */
export interface Pulled { col: number; shares: readonly number[]; left: number; width: number }

/**
 * The shares with the boundary at a point of the window. Only the two columns beside it change. Columns that were added may
 * have left a pair with less than twice the least share; then each keeps half of what there is.
 */
export function pullTo({ col, shares, left, width }: Pulled, x: number): number[] {
  const before = shares.slice(0, col).reduce((sum, share) => sum + share, 0)
  const pair = shares[col] + shares[col + 1]
  const least = Math.min(WIDTH_LEAST, pair / 2)
  const share = clamp((x - left) / width - before, least, pair - least)
  return shares.with(col, share).with(col + 1, pair - share)
}
