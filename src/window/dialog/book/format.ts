import { FORMAT_MM, ownSize } from '../../../common/volume'
import { number, t } from '../../page'

// How the dialogs name a page format and its measure.

export const MM_INCH = 25.4

const isFixed = (format: string): format is keyof typeof FORMAT_MM => Object.hasOwn(FORMAT_MM, format)

/** The measure of a format, in inches too where those are whole; null for an own size that is none. */
export function sizeSaid(format: string, own?: unknown): string | null {
  const size = isFixed(format) ? FORMAT_MM[format] : ownSize(own)
  if (!size) return null
  const said = (key: string, [width, height]: readonly number[], more = {}) => t(key, { width: number(width), height: number(height), ...more })
  const mm = said('dialog.book.size', size)
  const inches = size.map(side => side / MM_INCH)
  return inches.every(side => Math.abs(side - Math.round(side)) < 1e-6) ? said('dialog.book.sizeInch', inches.map(Math.round), { mm }) : mm
}

/** The name of a format with its measure. */
export function sizeLabel(format: string, own?: unknown): string {
  const name = t(`set.pageFormat.${format}`)
  const size = sizeSaid(format, own)
  return size ? t('dialog.book.format', { name, size }) : name
}

/** The name of a format in a line of facts: only an own size needs its measure. */
export const formatSaid = (format: string, own?: unknown): string => isFixed(format) ? t(`set.pageFormat.${format}`) : sizeLabel(format, own)
