import { tenth } from './number'

/** The type sizes the size list offers, in points. Any size within the bounds may be typed. */
export const SIZES = [8, 8.5, 9, 9.5, 10, 10.5, 11, 12, 14, 16, 18, 24] as const
export const SIZE_DEFAULT = 10
const SIZE_MIN = 5
const SIZE_MAX = 72

/** What a person typed into a number field, with either decimal sign; null for anything but a plain number. */
export function readNumber(raw: unknown): number | null {
  const text = String(raw).trim().replace(',', '.')
  return /^[0-9]+(\.[0-9]+)?$/.test(text) ? Number(text) : null
}

/** A typed size to one decimal. One beyond the bounds is refused, never moved onto them. */
export function readSize(raw: unknown): number | null {
  const size = readNumber(raw)
  return size === null || size < SIZE_MIN || size > SIZE_MAX ? null : tenth(size)
}
