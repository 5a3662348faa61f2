import { IMAGE_LEAST, RATIO } from '../../../common/editor'
import { clamp } from '../../../common/number'

// How a picture grows under a grip. Every length is a share of the text block's width, so no zoom enters a result, and
// every result is reckoned from the press, so nothing rounded adds up on the way.

/** The eight grips, clockwise. A corner changes both axes, a side one. */
export const GRIP_WAYS = ['nw', 'n', 'ne', 'e', 'se', 's', 'sw', 'w'] as const
export type GripWay = typeof GRIP_WAYS[number]
/** By which sign a movement of the pointer is growth: outwards at every grip. */
const GRIP_X: Readonly<Record<GripWay, number>> = { nw: -1, n: 0, ne: 1, e: 1, se: 1, s: 0, sw: -1, w: -1 }
const GRIP_Y: Readonly<Record<GripWay, number>> = { nw: -1, n: -1, ne: -1, e: 0, se: 1, s: 1, sw: 1, w: 0 }

/** The largest side of a ratio. */
const RATIO_MOST = 9999
/** With so many parts a ratio is exact to three decimals. */
const RATIO_PARTS = 1000
const LEAST = IMAGE_LEAST / 100

/** A picture's width as a share of the text block, its width over its height, and the ratio to write where that was changed. */
export interface Size { share: number; shape: number; ratio: string | null }

/** The picture at the press, and where that was in the window. */
export interface Pressed {
  way: GripWay
  x: number
  y: number
  share: number
  shape: number
  /** The text block's width in pixels of the window. */
  block: number
  /** A centred picture grows to both sides. */
  factor: 1 | 2
}

/** What the picture becomes with the pointer at this point. */
export function gripTo({ way, x: fromX, y: fromY, share, shape, block, factor }: Pressed, x: number, y: number): Size {
  const dx = (x - fromX) * GRIP_X[way] * factor / block
  const dy = (y - fromY) * GRIP_Y[way] / block
  const high = share / shape
  if (GRIP_X[way] && GRIP_Y[way]) {
    const grow = Math.abs(dx) >= Math.abs(dy) ? dx : dy * shape
    return { share: clamp(share + grow, LEAST, 1), shape, ratio: null }
  }
  const wide = GRIP_X[way] ? clamp(share + dx, LEAST, 1) : share
  const now = wide / (GRIP_X[way] ? high : Math.max(LEAST, high + dy))
  return { share: wide, shape: now, ratio: ratioPair(now) }
}

const gcd = (a: number, b: number): number => b ? gcd(b, a % b) : a

/** A proportion as a ratio of two whole numbers, or null where it is none. */
export function ratioPair(shape: number): string | null {
  if (!Number.isFinite(shape) || shape <= 0) return null
  const steep = shape < 1 ? 1 / shape : shape
  const under = clamp(Math.floor(RATIO_MOST / steep), 1, RATIO_PARTS)
  const over = clamp(Math.round(steep * under), 1, RATIO_MOST)
  const common = gcd(over, under)
  const pair = [over / common, under / common]
  return (shape < 1 ? pair.reverse() : pair).join(':')
}

/** A ratio as an author types it, with any of the usual signs between its sides; '' for none, null where it is no ratio. */
export function typedRatio(text: string): string | null {
  const ratio = text.replace(/\s/g, '').replace(/[xX×/]/, ':')
  return !ratio || RATIO.test(ratio) ? ratio : null
}
